namespace Grellix.Game.Tests;

public class UpgradesMenuTests
{
    /// <summary>The stall has two levels for 10 coins each, and each gives one more health.</summary>
    [Fact]
    public void A_row_says_what_the_next_level_gives_and_sells_it() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("workshops");
        var screen = new TestInterface(place.App.App, place.App.Get);
        var row = screen.Show<UpgradesMenuItemState>(new UpgradesMenuItemWidget("Stall"));
        place.App.Write(static data => data.Currencies.Lookup["Money"].Amount.Value = 15);
        TestInterface.Turn();
        Assert.Equal((0, 2, 0, 1), (row.Lvl, row.MaxLvl, row.CurrentValue, row.NextValue));

        TestInterface.Tap("10");
        Assert.Equal((1, 1, 2, 5), (row.Lvl, row.CurrentValue, row.NextValue, place.App.Get<CurrenciesModel>().Get("Money").Amount));
        TestInterface.Tap("10"); // too dear
        Assert.Equal(1, row.Lvl);

        place.App.Write(static data => data.Currencies.Lookup["Money"].Amount.Value = 15);
        TestInterface.Turn();
        TestInterface.Tap("10");
        Assert.Equal(2, row.Lvl);
        Assert.Null(ScreenLayers.Find("10"));
    });
}
