/*
 * Sells randomly drawn upgrade levels for one medal currency and lists the upgrades they can go
 * to. A purchase runs from the view's events through Buy, a price check and MedalUpgradeCommand to
 * ShowUpgrades, which gathers the drawn keys and opens one result screen for a whole series. Those
 * keys lie in the Unseen atom shared with the items: the shop fills and empties it, and the items
 * subtract it from their levels until the result screen is done.
 */
namespace Grellix.Game;

/// <summary>Sells one level, or five, to upgrades that chance picks.</summary>
public sealed record MedalShopWidget(string CurrencyKey) : Widget
{
    public Atom<string[]> Unseen { get; init; } = new([]);
}

public interface IMedalShopState : IViewState
{
    string CurrencyKey { get; }

    /// <summary>Levels that are left.</summary>
    int CanUpgradeCount { get; }

    bool CanBuyOne { get; }

    bool CanBuyFive { get; }

    string CostColorOne { get; }

    string CostColorFive { get; }

    BigDouble PriceForOne { get; }

    BigDouble PriceForFive { get; }

    void BuyOneUpgrade();

    void BuyFiveUpgrades();
}

public sealed class MedalShopState(CurrenciesModel currencies, MedalUpgradesModel medalUpgrades, World world) : ViewState<MedalShopWidget>, IMedalShopState
{
    const int Pack = 5;

    /// <summary>Whoever taps again so soon wants the next level, and not to see what he has won.</summary>
    const double SecondsToTapAgain = 0.5;

    /// <summary>
    /// In unscaled seconds. Each purchase moves it on, and the waiting call of ShowUpgrades reads
    /// it anew, so a series keeps that call waiting.
    /// </summary>
    double boughtAt;

    public override string View => UiConstants.Views.MedalShop.MedalShopView;

    public string CurrencyKey => Widget.CurrencyKey;

    public int CanUpgradeCount => Shop.CanUpgradeCount;

    public bool CanBuyOne => CanUpgradeCount > 0 && Currency.IsEnough(PriceForOne);

    public bool CanBuyFive => CanUpgradeCount >= Pack && Currency.IsEnough(PriceForFive);

    public string CostColorOne => ColorOf(PriceForOne);

    public string CostColorFive => ColorOf(PriceForFive);

    /// <summary>
    /// The price table must hold an entry under this shop's own currency, as the lookup has no
    /// fallback.
    /// </summary>
    public BigDouble PriceForOne => Shop.UpgradePrices[CurrencyKey];

    public BigDouble PriceForFive => Shop.FiveUpgradePrices[CurrencyKey];

    MedalUpgradeModel Shop => medalUpgrades.Get(CurrencyKey);

    CurrencyModel Currency => currencies.Get(CurrencyKey);

    public void BuyOneUpgrade() => Buy(1, Shop.UpgradePrices);

    public void BuyFiveUpgrades() => Buy(Pack, Shop.FiveUpgradePrices);

    void Buy(int count, IReadOnlyDictionary<string, BigDouble> prices) => world.InitiateFlowOfTap(new CheckPriceTopUpFlow(Shop.Key, prices, () =>
    {
        // Levels and money are read again here, as both may have changed since the tap. If they no
        // longer suffice, nothing is bought and no screen opens.
        if (count == 1 ? CanBuyOne : CanBuyFive) world.Execute(new MedalUpgradeCommand(Shop.Key, count, keys => ShowUpgrades(keys).Forget()));
    })).Forget();

    /// <summary>Whoever taps quickly or holds the button down buys on, and sees all of it at the end.</summary>
    async Task ShowUpgrades(string?[] keys)
    {
        // Copied before the wait, in case Widget changes to another medal meanwhile. isFirst must
        // be read before the keys are added, or no call would be the first.
        var (currency, unseen, isFirst) = (CurrencyKey, Widget.Unseen, Widget.Unseen.Value.Length == 0);
        boughtAt = Clock.UnscaledTime;
        // Null keys are dropped. A key drawn twice stays in twice, because the items count how
        // often it occurs.
        unseen.Value = [.. unseen.Value, .. keys.OfType<string>()];
        // Only the first call of a series waits and shows. After purchases at 0, 0.3 and 0.6
        // seconds it opens one screen at about 1.1 with the keys of all three.
        if (!isFirst) return;
        try
        {
            await Wait.Until(() => !Input.IsAnythingHeld && Clock.UnscaledTime >= boughtAt + SecondsToTapAgain);
            await world.InitiateFlowOfTap(new OpenMedalUpgradesFlow(currency, unseen.Value));
        }
        finally
        {
            // This also runs if the flow fails. With keys left over, no later call would be the
            // first, and the items would go on showing levels that are too low.
            unseen.Value = [];
        }
    }

    string ColorOf(BigDouble price) => price <= Currency.Amount ? UiConstants.ColorKeys.Default : UiConstants.ColorKeys.Blocked;
}

public sealed class MedalShopView : AutoView<IMedalShopState>
{
    /// <summary>
    /// The 4 goes with Pack: more than 4 levels left means at least 5. Neither variable looks at
    /// the money.
    /// </summary>
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("can_upgrade_one", () => State.CanUpgradeCount > 0),
        this.Variable("can_upgrade_five", () => State.CanUpgradeCount > 4),
    ];

    protected override AutoViewEventBinding[] Events => [this.Event("buy_one", () => State.BuyOneUpgrade()), this.Event("buy_five", () => State.BuyFiveUpgrades())];
}

/// <summary>An upgrade that chance may pick.</summary>
public sealed record MedalUpgradeMenuItemWidget(string UpgradeKey) : Widget
{
    /// <summary>What was won just now, while its cards still run past: nothing here gives it away.</summary>
    public Atom<string[]>? Unseen { get; init; }
}

public interface IMedalUpgradeMenuItemState : IViewState
{
    string UpgradeKey { get; }

    string UpgradeDisplayKey { get; }

    /// <summary>Its own name, if the nest sells the same.</summary>
    string NameKey { get; }

    string MedalType { get; }

    int Lvl { get; }

    /// <summary>-1 if it has no end.</summary>
    int MaxLvl { get; }

    int RequiredTier { get; }

    float Progress { get; }

    string Total { get; }

    string NextTotal { get; }
}

public sealed class MedalUpgradeMenuItemState(UpgradesModel upgrades) : ViewState<MedalUpgradeMenuItemWidget>, IMedalUpgradeMenuItemState
{
    /// <summary>
    /// The maxed view would betray a win that is still unseen, so the usual one stays until Unseen
    /// is back at 0.
    /// </summary>
    public override string View => UpgradeModel.UpgradeAvailability.Type == UpgradeAvailabilityType.AtMaxLvl && Unseen == 0
        ? UiConstants.Views.Upgrades.MedalUpgradeMaxedView
        : UiConstants.Views.Upgrades.MedalUpgradeItemView;

    public UpgradeModel UpgradeModel => upgrades.Get(Widget.UpgradeKey);

    public string UpgradeKey => Widget.UpgradeKey;

    public string UpgradeDisplayKey => UpgradeModel.UpgradeDisplayKey;

    /// <summary>
    /// Asks for the English text whatever language is set, so the choice of key doesn't vary with
    /// the player's language.
    /// </summary>
    public string NameKey => LocalizationService.HasKey(UpgradeKey, LocalizationService.LANG_EN) ? UpgradeKey : UpgradeDisplayKey;

    public string MedalType => UpgradeModel.SubCategory ?? "";

    /// <summary>
    /// Capped first, then reduced by what is unseen: level 7 with two unseen wins shows 5.
    /// </summary>
    public int Lvl => Math.Min(UpgradeModel.Lvl, UpgradeModel.TierMaxLvl) - Unseen;

    public int MaxLvl => UpgradeModel.TierMaxLvl is var most and < int.MaxValue ? most : -1;

    public int RequiredTier => UpgradeModel.Def.requiredConstructionLevel;

    /// <summary>
    /// Stays 0 without an end (-1) and for a maximum of 0, which would otherwise divide by zero.
    /// Level 5 of 10 gives 0.5.
    /// </summary>
    public float Progress => MaxLvl > 0 ? (float)Lvl / MaxLvl : 0;

    /// <summary>
    /// With two unseen wins the offsets are -2 and -1, so the numbers match the level shown by Lvl.
    /// </summary>
    public string Total => GainTexts.NumbersOf(UpgradeModel, -Unseen, 1 - Unseen).Now;

    public string NextTotal => GainTexts.NumbersOf(UpgradeModel, -Unseen, 1 - Unseen).Next;

    int Unseen => Widget.Unseen?.Value.Count(key => key == UpgradeKey) ?? 0;
}

public sealed class MedalUpgradeMenuItemView : AutoView<IMedalUpgradeMenuItemState>;
