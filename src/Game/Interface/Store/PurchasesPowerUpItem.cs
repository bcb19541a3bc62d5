/*
 * Shows the card of an upgrade with its level, its values now and after the next level, and its
 * price. The state looks the upgrade up by the widget's key and derives everything else from that
 * one model. At the highest level it switches to another view and to texts that speak of the
 * present only. A purchase goes through the same OfferPrice step as the other cards paid with a
 * currency, and then starts its own flow.
 */
namespace Grellix.Game;

/// <summary>Sells the next level of an upgrade.</summary>
public sealed record PurchasesPowerUpItemWidget : Widget
{
    public PurchasesPowerUpItemWidget(string? upgradeKey) => UpgradeKey = upgradeKey ?? throw new ArgumentNullException(nameof(upgradeKey));

    public string UpgradeKey { get; }

    /// <summary>It stands in a question, whose answers are the buttons.</summary>
    public bool IsAsked { get; init; }
}

public interface IPurchasesPowerUpItemState : IViewState
{
    string UpgradeDisplayKey { get; }

    string CurrencyKey { get; }

    int Lvl { get; }

    int MaxLvl { get; }

    BigDouble CurrentValue { get; }

    BigDouble NextValue { get; }

    /// <summary>All that the player has of it, from whatever source: as other lists say it.</summary>
    string Total { get; }

    string NextTotal { get; }

    BigDouble Price { get; }

    bool IsPercentUpgrade { get; }

    /// <summary>What each catch pays with its last level, if a larger load changes that, too. Empty: it is about something else.</summary>
    string Pay { get; }

    /// <summary>The same now and after the next level.</summary>
    string MorePay { get; }

    /// <summary>Of the price.</summary>
    string ColorKey { get; }

    void StartPurchase();
}

public sealed class PurchasesPowerUpItemState : ViewState<PurchasesPowerUpItemWidget>, IPurchasesPowerUpItemState
{
    [Inject] readonly UpgradesModel upgrades = null!;
    [Inject] readonly CurrenciesModel currencies = null!;
    [Inject] readonly World world = null!;

    readonly Computed<UpgradeModel> upgrade;

    public PurchasesPowerUpItemState() => upgrade = new Computed<UpgradeModel>(Lifetime, () => upgrades.Get(UpgradeKey));

    /// <summary>
    /// Depends on the level, so the same card changes its view once the last level has been bought.
    /// </summary>
    public override string View => IsFull
        ? UiConstants.Views.Purchases.Items.PowerUpMaxed
        : UiConstants.Views.Purchases.Items.PowerUp;

    public string UpgradeDisplayKey => upgrade.Value.UpgradeDisplayKey;

    string UpgradeKey => Widget.UpgradeKey;

    bool IsFull => upgrade.Value.UpgradeAvailability.Type == UpgradeAvailabilityType.AtMaxLvl;

    /// <summary>
    /// Without any price FirstPrice is the default pair, whose key is null; the hard currency then
    /// stands in.
    /// </summary>
    public string CurrencyKey => FirstPrice.Key ?? CurrencyKeys.HardCurrency;

    /// <summary>
    /// Never above the maximum of the tier: level 12 with a maximum of 10 shows as 10.
    /// </summary>
    public int Lvl => Math.Min(upgrade.Value.Lvl, MaxLvl);

    public int MaxLvl => upgrade.Value.MaxLvlOnTier;

    public BigDouble CurrentValue => upgrade.Value.CurrentBoostValue;

    /// <summary>
    /// The delta is a step and not the new value: 20 with a delta of 5 gives 25.
    /// </summary>
    public BigDouble NextValue => CurrentValue + upgrade.Value.UpgradeDeltaValue;

    /// <summary>
    /// For cargo capacity the numbers come from the change to the player, for other upgrades from
    /// the upgrade itself.
    /// </summary>
    public string Total => Totals.Now;

    public string NextTotal => Totals.Next;

    public BigDouble Price => FirstPrice.Value;

    public bool IsPercentUpgrade => upgrade.Value.BoostIsPercent;

    /// <summary>
    /// Pay is filled only at the highest level and MorePay only below it, so at most one of them
    /// has text.
    /// </summary>
    public string Pay => IsFull && PayOfLoad is { } change ? GainTexts.PayOf(change).Now : "";

    public string MorePay => !IsFull && PayOfLoad is { } change ? GainTexts.DescribePay(change) : "";

    /// <summary>
    /// Null if the upgrade changes nothing on the player or if its change is itself about pay. Both
    /// pay texts are then empty.
    /// </summary>
    HeroChange? PayOfLoad => upgrade.Value.PlayerChange is { IsPay: false } ? upgrade.Value.PayChange : null;

    (string Now, string Next) Totals => upgrade.Value.PlayerChange is { Parameter: HeroParameter.CargoCapacity } load ? GainTexts.NumbersOf(load) : GainTexts.NumbersOf(upgrade.Value, 0, 1);

    /// <summary>
    /// Only the first price counts: it is the one shown, coloured and handed to OfferPrice.
    /// </summary>
    KeyValuePair<string, BigDouble> FirstPrice => upgrade.Value.UpgradePrices.FirstOrDefault();

    public string ColorKey => Widget.IsAsked ? UiConstants.ColorKeys.Asked : currencies.ColorOf(CurrencyKey, Price);

    public void StartPurchase() => world.OfferPrice(UpgradeKey, CurrencyKey, Price, Purchase);

    /// <summary>
    /// The widget is no StoreCardWidget and has no OnBuy or AfterBuy, so the flow gets no callback
    /// for the end.
    /// </summary>
    void Purchase() => world.InitiateFlow(new StartPowerUpPurchaseFlow(UpgradeKey)).Forget();
}

public sealed class PurchasesPowerUpItemView : AutoView<IPurchasesPowerUpItemState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("purchase", () => State.StartPurchase())];
}
