/*
 * Checks the cells that StepsTo lights for a prize from each of the twelve starts, even one whose
 * own prize is gone.
 */
namespace Grellix.Game.Tests;

public class OfferWheelTests
{
    /// <summary>Three laps over what is left, then on to the prize.</summary>
    [Theory]
    [InlineData("0 1 2 3 4 5 6 7 8 9 10 11", 7)]
    [InlineData("2 5 6 11", 5)]
    [InlineData("9", 9)]
    public void The_light_jumps_over_the_prizes_that_are_left_and_stops_at_the_one_that_is_won(string cells, int won)
    {
        List<int> left = [.. cells.Split(' ').Select(int.Parse)];
        for (var start = 0; start < 12; start++)
        {
            var steps = DiscoOfferAnimationController.StepsTo(won, left, start);
            Assert.Equal(won, steps[^1]);
            // With one cell left both bounds are 4: three laps of one step, and one more onto the
            // prize.
            Assert.InRange(steps.Count, 3 * left.Count + 1, 4 * left.Count);
            for (var i = 1; i < steps.Count; i++) Assert.Equal(left[(left.IndexOf(steps[i - 1]) + 1) % left.Count], steps[i]);
        }
    }
}
