/*
 * Takes one app from a fresh save through a shown interstitial to the purchase of NoAds, and
 * checks at each step whether ads may be shown and the offer formula holds.
 */
namespace Grellix.Domain.Tests;

public class InterstitialAdModelTests
{
    [Fact]
    public void Conditions_follow_what_the_player_has_seen_and_bought()
    {
        using var app = new TestApp<GameData>(args => new GameData(args));
        // The command is executed below, so its handler must be registered first.
        app.App.RegisterCommandHandler(typeof(SetInterstitialShownCommand), new SetInterstitialShownCommandHandler(app.Data));
        var model = app.Get<InterstitialAdModel>();
        var offer = new FormulaPredicate("ShowNoAdsItem AND NOT(NoAdsItemOwned)");
        Assert.Equal((true, false), (model.CanShowInterstitial, offer.Calc(app.Get<AppSharedFormulaContext>())));

        app.Execute(new SetInterstitialShownCommand());
        Assert.True(offer.Calc(app.Get<AppSharedFormulaContext>()));

        app.Write(data => data.Items.UnlockedItems.Create("NoAds").IsCollected.Value = true);
        // The interstitial was shown earlier, but owning the item ends both the ads and the offer.
        Assert.Equal((false, false), (model.CanShowInterstitial, model.ShowNoAdsItem));
    }
}
