/*
 * Writes a giant's caught count into the save data, then compares the health ratio and metal price
 * of its unit model.
 */
namespace Grellix.Domain.Tests;

public class ReturningGiantsTests
{
    /// <summary>
    /// Each catch up to the fourth adds 0.2 strength and 3 metal: 6 + 4 * 3 = 18.
    /// </summary>
    [Theory]
    [InlineData(0, 1, 6)]
    [InlineData(1, 1.2, 9)]
    [InlineData(4, 1.8, 18)]
    [InlineData(9, 1.8, 18)] // nobody grows for ever
    public void A_giant_that_was_caught_comes_back_stronger_and_with_more_metal(int caught, double strength, int metal)
    {
        using var game = new GuidedGame();
        game.Write(data => data.Units.Lookup.GetOrCreate("old_knocker", out _).CaughtCount.Value = caught);
        var giant = game.Get<UnitsModel>().Get("old_knocker");
        Assert.Equal((strength, metal), (Math.Round((giant.MaxHealth / giant.Health).ToDoubleUnsafe(), 3), giant.CurrentCost["Metall1"].RoundToIntUnsafe()));
    }
}
