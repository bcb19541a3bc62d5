namespace Grellix.Game.Tests;

public class MedalShopTests
{
    /// <summary>Silver's other upgrades are at their end, so chance can only pick this one.</summary>
    [Fact]
    public void Medals_buy_levels_and_each_that_was_won_shows_its_own_gain() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        var screen = new TestInterface(place.App.App, place.App.Get);
        place.App.Write(static data =>
        {
            data.Constructions.Lookup["medal_shop"].Lvl.Value = 1;
            data.Currencies.Lookup["Metall2"].Amount.Value = 55;
            foreach (var other in new[] { "Power", "Return", "Second" }) data.Upgrades.Lookup[$"Medal_Charm_{other}"].Lvl.Value = 10;
        });
        var speed = place.App.Get<UpgradesModel>().Get("Medal_Speed");
        var menu = screen.Show<MedalShopMenuState>(new MedalShopMenuWidget("medal_shop", "Metall2"));
        TestInterface.Turn();
        Assert.Equal("Metall2", menu.CurrentCategory.Value);

        TestInterface.Tap("Five");
        TestInterface.Turn();
        Assert.Equal((5, 10), (speed.Lvl, place.App.Get<CurrenciesModel>().Get("Metall2").Amount));
        Assert.Equal(2.5, speed.CurrentBoostValue);
        Assert.Equal((1.5, 2), (speed.BoostValueBefore(2), speed.BoostValueBefore(1)));
        Assert.NotNull(ScreenLayers.Find("1.5"));

        TestInterface.Tap("Tap to go on");
        TestInterface.Turn();
        TestInterface.Tap("One");
        TestInterface.Turn();
        Assert.Equal((6, 0), (speed.Lvl, place.App.Get<CurrenciesModel>().Get("Metall2").Amount));
    });
}
