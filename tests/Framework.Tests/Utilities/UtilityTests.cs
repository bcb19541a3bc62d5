/*
 * Checks small helpers for drawing at random, cutting text, picking a single element and packing
 * bytes, each by its results at the edges of its input.
 */
namespace Grellix.Framework.Tests;

public class UtilityTests
{
    [Fact]
    public void Weights_and_percentages_decide_how_often_something_is_drawn()
    {
        // A fixed seed, so that the counts don't change from run to run.
        Chance.Seed(3);
        var (byWeight, byPercent) = (new int[3], new int[3]);
        for (var i = 0; i < 10_000; i++)
        {
            byWeight[RandomUtils.GetRandomElementWithIntervals([0, 1, 2], index => new float[] { 1, 0, 3 }[index])]++;
            byPercent[RandomUtils.Roll([20, 50, 10])]++; // what is left of 100 falls to the first
        }

        // Weights 1, 0 and 3 add up to 4, so the first gets a quarter, about 2500, and a weight of
        // zero is never drawn.
        Assert.InRange(byWeight[0], 2300, 2700);
        Assert.Equal(0, byWeight[1]);
        // 20 + 50 + 10 leaves 20, which makes 40 percent for the first, about 4000.
        Assert.InRange(byPercent[0], 3800, 4200);
        Assert.InRange(byPercent[1], 4800, 5200);
    }

    [Theory]
    [InlineData(250, 100, new[] { 100, 100, 50 })]
    [InlineData(200, 100, new[] { 100, 100 })]
    [InlineData(50, 100, new[] { 50 })]
    [InlineData(0, 100, new int[0])]
    [InlineData(50, 0, new int[0])]
    public void A_text_is_cut_into_pieces(int length, int chunkSize, int[] pieces) =>
        Assert.Equal(pieces, new string('x', length).Split(chunkSize).Select(piece => piece.Length));

    [Fact]
    public void Only_a_single_element_counts()
    {
        Assert.Equal(5, new[] { 5 }.SingleOrDefaultIfMultiple());
        Assert.Equal(0, new[] { 5, 6 }.SingleOrDefaultIfMultiple());
        Assert.Equal(6, new[] { 5, 6 }.SingleOrDefaultIfMultiple(number => number > 5));
        // Returns only if the search stops at the second element.
        Assert.Equal(0, Endless().SingleOrDefaultIfMultiple());

        static IEnumerable<int> Endless()
        {
            while (true) yield return 1;
        }
    }

    [Fact]
    public void Unpacking_ends_at_its_limit()
    {
        // The limit is inclusive: three bytes pass a limit of 3, while a million fail at 999,999.
        Assert.Equal("abc", GZipTool.GZipDecompressString(GZipTool.GZipCompressString("abc"), 3));
        var bomb = GZipTool.Compress(new byte[1_000_000]);
        Assert.Equal(1_000_000, GZipTool.Decompress(bomb, 1_000_000).Length);
        Assert.Throws<InvalidDataException>(() => GZipTool.Decompress(bomb, 999_999));
    }
}
