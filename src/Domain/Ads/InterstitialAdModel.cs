namespace Grellix.Domain;

/// <summary>Whether the player may see interstitial ads, and has ever seen one. Conditions of the configuration can ask it, too.</summary>
public sealed class InterstitialAdModel(
    Lifetime lifetime, GameData gameData, AppSharedFormulaContext formulaContext, IAdvertising advertising, World world, SubscriptionsModel subscriptions)
    : Model(lifetime)
{
    const int QuietMinutes = 180;

    public bool InterstitialShown => gameData.InterstitialShown.Value;

    public bool HasSubscription => subscriptions.AnySubscriptionActive;

    public bool NoAdsItemOwned => gameData.Items.HasItem(CoreConstants.NO_ADS_ITEM);

    public bool CanShowInterstitial => !NoAdsItemOwned && !HasSubscription;

    /// <summary>Nobody is interrupted in his first hours.</summary>
    public bool MayInterrupt => CanShowInterstitial && gameData.Playtime.Minutes.Value >= QuietMinutes;

    /// <summary>The item that removes ads is offered only to those who have seen one and still get them.</summary>
    public bool ShowNoAdsItem => InterstitialShown && CanShowInterstitial;

    public override void Initialize()
    {
        base.Initialize();
        formulaContext.RegisterVariable("InterstitialShown", () => InterstitialShown ? 1 : 0);
        formulaContext.RegisterVariable("NoAdsItemOwned", () => NoAdsItemOwned ? 1 : 0);
        formulaContext.RegisterVariable("ShowNoAdsItem", () => ShowNoAdsItem ? 1 : 0);
        advertising.OnInterstitialResult += result =>
        {
            if (result is not AdNotAvailable) world.Execute(new SetInterstitialShownCommand());
        };
    }
}

public readonly record struct SetInterstitialShownCommand : ICommand;

public sealed class SetInterstitialShownCommandHandler(GameData gameData) : ICommandHandler<SetInterstitialShownCommand>
{
    public void Execute(CommandContext context, SetInterstitialShownCommand command) => gameData.InterstitialShown.Value = true;
}
