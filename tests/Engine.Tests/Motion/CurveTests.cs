/*
 * Checks that Curves.Parse turns a name, a name with a number, or a list of points into a function
 * of time, and throws FormatException for other text.
 */
namespace Grellix.Engine.Tests;

public class CurveTests
{
    [Theory]
    [InlineData("linear", 0.25f, 0.25f)]
    [InlineData("outQuad", 0.5f, 0.75f)]
    [InlineData("inOutCubic", 0.25f, 0.0625f)]
    [InlineData("outCirc", 0.4f, 0.8f)]
    [InlineData("outBack 0", 0.5f, 0.875f)]
    [InlineData("0 1; 2 3", 1, 2)]
    [InlineData("0 1; 2 3", 5, 3)]
    [InlineData("0 0 0 1; 1 1 1 0", 0.25f, 0.25f)]
    public void Curves_are_read_from_text(string text, float time, float value) => Assert.Equal(value, Curves.Parse(text)(time), 0.0001f);

    [Theory]
    [InlineData("outBac")]
    [InlineData("linear 3")]
    [InlineData("0 0; 0 1")]
    [InlineData("0; 1")]
    [InlineData("")]
    public void What_is_no_curve_is_refused(string text) => Assert.Throws<FormatException>(() => Curves.Parse(text));

    [Fact]
    public void All_named_curves_begin_at_0_and_end_at_1()
    {
        // In, out and inOut times five shapes, plus two single names, make 17 curves.
        var names = new[] { "linear", "smooth" }.Concat(
            from way in new[] { "in", "out", "inOut" }
            from shape in new[] { "Sine", "Quad", "Cubic", "Circ", "Back" }
            select way + shape);
        foreach (var name in names)
        {
            var curve = Curves.Parse(name);
            Assert.Equal((0f, 1f), (MathF.Round(curve(0), 5), MathF.Round(curve(1), 5)));
        }
    }
}
