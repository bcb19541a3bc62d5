namespace Grellix.Game.Tests;

public class CostButtonTests
{
    [Fact]
    public void A_price_turns_payable_with_the_last_coin_and_a_greyed_button_buys_nothing() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("economy");
        var app = place.App;
        var screen = new TestInterface(app.App, app.Get);
        var bought = 0;
        Pay("Money", 99);
        var state = screen.Show<CostButtonState>(new CostButtonWidget(new Dictionary<string, BigDouble> { ["Ore"] = 5, ["Money"] = 100 }, "test")
        {
            PrimaryCurrency = "Money",
            Interactable = true,
            OnBuy = () => bought++,
        });
        Assert.Equal(("Money", "blocked"), (state.PriceCurrencyKey, state.ColorKey));
        Assert.NotNull(ScreenLayers.Find("5"));

        Pay("Money", 100);
        Assert.Equal("default", state.ColorKey);
        TestInterface.Tap("100");
        Assert.Equal(1, bought);
        if (Environment.GetEnvironmentVariable("PICTURES") is { } folder) TestInterface.Save(Path.Combine(folder, "price.png"));

        screen.Navigator.Pop();
        screen.Show<CostButtonState>(new CostButtonWidget(new Dictionary<string, BigDouble> { ["Money"] = 7 }, "test") { OnBuy = () => bought++ });
        TestInterface.Tap("7");
        Assert.Equal(1, bought);

        void Pay(string currency, double amount) => app.Write(data => data.Currencies.Get(currency).Amount.Value = (BigDouble)amount);
    });
}
