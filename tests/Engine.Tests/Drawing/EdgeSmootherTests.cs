/*
 * Tests EdgeSmoother on pictures of two tones made pixel by pixel. A slanting edge is judged by
 * how much dark each line across it holds, since a smooth slope changes that sum evenly while
 * steps would make it jump. Straight and faint edges must come out untouched. Smooth changes the
 * array it is given, so the faint case works on a copy.
 */
namespace Grellix.Engine.Tests;

public class EdgeSmootherTests
{
    const int Width = 100, Height = 40;
    const uint Dark = 0xFF302010, Light = 0xFFF0E0D0;

    /// <summary>An edge that rises by one pixel in eight becomes a slope without steps, whichever way it runs.</summary>
    [Theory]
    [InlineData(false, false), InlineData(true, false), InlineData(false, true), InlineData(true, true)]
    public void A_slanting_edge_has_no_steps(bool isStanding, bool falls)
    {
        var picture = Smooth((x, y) => isStanding ? x < 30 + Rise(y) : y < 15 + Rise(x));

        // How much dark there is across the edge grows or shrinks evenly.
        var sums = Enumerable.Range(8, 24).Select(along => Enumerable.Range(0, isStanding ? Width : Height - 2)
            .Sum(across => 1 - Lightness(isStanding ? picture[along * Width + across] : picture[across * Width + along]))).ToArray();
        // The edge moves one pixel in eight, so each line must hold 1/8 = 0.125 more or less dark
        // than the one before. Unsmoothed, the difference would be 0 seven times and then 1.
        for (var i = 1; i < sums.Length; i++) Assert.Equal(falls ? -0.125f : 0.125f, sums[i] - sums[i - 1], 0.04f);

        int Rise(int along) => falls ? -along / 8 : along / 8;
    }

    [Fact]
    public void Straight_edges_and_faint_ones_stay_as_they_are()
    {
        Assert.All(Smooth((x, _) => x < 70), static color => Assert.True(color is Dark or Light));
        // Neighbours differ by at most 6 of 255 in the lowest byte, too little to count as an
        // edge.
        var faint = Enumerable.Range(0, Width * Height).Select(static i => 0xFF808080 + (uint)(i % 7)).ToArray();
        var picture = faint.ToArray();
        new EdgeSmoother().Smooth(picture, (Width, Height));
        Assert.Equal(faint, picture);
    }

    static uint[] Smooth(Func<int, int, bool> isDark)
    {
        var picture = Enumerable.Range(0, Width * Height).Select(i => isDark(i % Width, i / Width) ? Dark : Light).ToArray();
        new EdgeSmoother().Smooth(picture, (Width, Height));
        return picture;
    }

    /// <summary>
    /// Reads the second lowest byte, which is 0x20 in Dark and 0xE0 in Light, and maps these to 0
    /// and 1. The subtraction is unsigned, so that byte may not be below 0x20.
    /// </summary>
    static float Lightness(uint color) => ((color >> 8 & 255) - 0x20) / (float)(0xE0 - 0x20);
}
