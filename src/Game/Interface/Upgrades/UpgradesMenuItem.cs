namespace Grellix.Game;

/// <summary>One upgrade: what it gives now, what the next level will give, and its price.</summary>
public sealed record UpgradesMenuItemWidget(string UpgradeKey) : Widget, IUpgradeRow;

public interface IUpgradesMenuItemState : IUpgradeRowState
{
    string Style { get; }

    string BgStyle { get; }

    string UpgradeDisplayKey { get; }

    /// <summary>Of all rows it is the one to buy next.</summary>
    bool IsBest { get; }

    /// <summary>Of all tiers, as the line at the top counts it.</summary>
    int WholeLevel { get; }

    /// <summary>What the crabs earn while the game is closed, what the prey pays, or how good the creature is at it, all in all. Else what the upgrade gives.</summary>
    string Total { get; }

    string NextTotal { get; }

    /// <summary>The key of the text below its name: its level, or what it is good for if nobody could guess that.</summary>
    string NoteText { get; }

    /// <summary>It raises what the crabs earn while the game is closed.</summary>
    bool IsNightWork { get; }

    /// <summary>Whose pay shows what it adds to each catch. Empty: it adds nothing to that.</summary>
    string Prey { get; }

    int UnlocksAtLevel { get; }

    /// <summary>The level of its building that brings more of it. 0: it has reached its end.</summary>
    int GoesOnAtLevel { get; }

    /// <summary>The player's level is high enough.</summary>
    bool IsUnlockedLvlBased { get; }

    WidgetState CostButton { get; }
}

public sealed class UpgradesMenuItemState : UpgradeRowState<UpgradesMenuItemWidget>, IUpgradesMenuItemState
{
    const int Percent = 100;

    /// <summary>Of whom he has caught so many, he knows what they pay.</summary>
    const int CatchesToKnow = 10;

    readonly UpgradesModel upgrades;
    readonly ChildHolder costButton;
    bool hadVideo;

    [Inject] readonly MinesModel mines = null!;
    [Inject] readonly UnitsModel units = null!;
    [Inject] readonly HeroesModel heroes = null!;
    [Inject] readonly NightWork night = null!;
    [Inject] readonly FreezeStatesModel cold = null!;
    [Inject] readonly IAdvertising advertising = null!;
    [Inject] readonly World world = null!;
    [Inject] readonly GuidanceModel guidance = null!;
    [Inject] readonly CurrenciesModel currencies = null!;

    public UpgradesMenuItemState(UpgradesModel upgrades) : base(upgrades)
    {
        this.upgrades = upgrades;
        costButton = Child(BuildCostButton);
    }

    public override string View => Model.UpgradeAvailability.Type switch
    {
        UpgradeAvailabilityType.Blocked => OwnOr(Model.UpgradeBlockedUi, UiConstants.Views.Upgrades.UpgradesMenuBlockedItem),
        UpgradeAvailabilityType.AtMaxLvl => OwnOr(Model.UpgradeMaxedUi, UiConstants.Views.Upgrades.UpgradesMenuMaxedItem),
        _ => OwnOr(Model.UpgradeUi, UiConstants.Views.Upgrades.UpgradesMenuItem),
    };

    public string Style => Model.Style;

    public string BgStyle => Model.BgStyle;

    public string UpgradeDisplayKey => Model.UpgradeDisplayKey;

    public int WholeLevel => Model.Lvl;

    public string Total => Totals.Now;

    public bool IsBest => Model.HasConstruction && upgrades.FindBest(Model.Construction!, guidance, currencies) == UpgradeKey;

    public string NextTotal => Totals.Next;

    public string NoteText => Known($"UPGRADE_FOR_{UpgradeDisplayKey}") ?? "RESEARCH_LEVEL";

    public bool IsNightWork => NightWork.IsRaisedBy(Model) && night.WorthAfter(Model) >= 1;

    public string Prey => Example?.Prey ?? "";

    public int UnlocksAtLevel => Model.UnlocksAtDisplayLevel;

    public int GoesOnAtLevel => Model is { HasConstruction: true, Def.maxLvl: { Count: > 0 } caps } && Model.TierMaxLvl < caps[^1] ? Model.ConstructionModel.Lvl + 1 : 0;

    public bool IsUnlockedLvlBased => Model.IsUnlockedLevelBased;

    public override BigDouble CurrentValue => UpgradeKey switch
    {
        "Mine_Meat_1_Capacity" => Mine.ProductionCapacity,
        "Mine_Meat_1_Rate" => Mine.ProductionRate * Mine.TimeDivider,
        _ => Model.CurrentBoostValue,
    };

    public override BigDouble NextValue => Model.CurrentBoostValue is var value && value == BigDouble.Zero
        ? Model.UpgradeDeltaValue
        : CurrentValue * (value + Model.UpgradeDeltaValue) / value;

    public WidgetState CostButton => costButton.State;

    /// <summary>Of a coat it is the cold that it keeps out.</summary>
    (string Now, string Next) Totals => IsNightWork ? (BigString.ToString(BigDouble.Floor(night.Worth)), BigString.ToString(BigDouble.Floor(night.WorthAfter(Model))))
        : Example is var (_, now, next) ? (now, next)
        : ColdBorne ?? (Change is { } change ? GainTexts.WholeOf(change, Model.BoostIsPercent) : null) ?? (Say(CurrentValue), Say(NextValue));

    /// <summary>Of a load that others carry he feels only what it pays.</summary>
    HeroChange? Change => Model.PayOfCarried is var (now, next) && heroes.LocationPlayerOrNone?.LastingBoosts.Get(HeroParameter.BonusMoneyPercent, BoostTag.None) is { } whole
        ? new HeroChange(HeroParameter.BonusMoneyPercent, whole, whole + next - now)
        : Model.PlayerChange;

    (string Prey, string Now, string Next)? Example
    {
        get
        {
            if (heroes.LocationPlayerOrNone is not { } hero || FindExample(hero) is not ({ } prey, { } currency, var times) || times <= 1) return null;
            var pay = prey.CurrentCost.GetValueOrDefault(currency, BigDouble.Zero) * hero.GetExtraCurrencyPercent(currency);
            return (prey.Key, BigString.ToStringWithContext(pay, pay * times), BigString.ToStringWithContext(pay * times, pay));
        }
    }

    /// <summary>Whom it is about, with what the upgrade costs of all that he pays, else the one that pays him the most Coins. And so many times as much as now he will pay.</summary>
    (UnitModel? Prey, string? Currency, BigDouble Times) FindExample(HeroModel hero)
    {
        if (Model.Def is { unitUpgrade.costMultiplier: { Formula: { } formula } boost } def && (def.unitKey ?? def.unitKeys?.Split(';')[0]) is { } key)
        {
            var prey = units.Get(key);
            var value = prey.Boosts.Get(UnitParameter.CostMultiplier).Primary;
            return (prey, Model.Price.Keys.FirstOrDefault(prey.CurrentCost.ContainsKey) ?? prey.PrimaryCurrency.Key, value.ValueAfter(boost.BoostType, formula.Calc(Model.CurrLvlCtx), formula.Calc(Model.NextLvlCtx)) / value.Value);
        }

        if (Change is not { Parameter: HeroParameter.BonusMoneyPercent } change) return default;
        var known = units.AllValues.Where(static unit => unit is { IgnoreInGps: false, CaughtCount: >= CatchesToKnow, PrimaryCurrency.Key: CurrencyKeys.Money });
        return (known.MaxBy(static unit => unit.PrimaryCurrency.Amount), CurrencyKeys.Money, 1 + (change.Next - change.Now) / (1 + hero.GetParameterValue(HeroParameter.BonusMoneyPercent)));
    }

    (string Now, string Next)? ColdBorne
    {
        get
        {
            if (Model.Def is not { freezeKey: { } key, freezeStateUpgrade.temperatureRegen.Formula: { } regen }) return null;
            return (Say(BigDouble.Zero), Say(regen.Calc(Model.NextLvlCtx) - regen.Calc(Model.CurrLvlCtx)));

            string Say(BigDouble more) => $"−{-cold.Get(key).GetBearableTemperature(more):0}°";
        }
    }

    /// <summary>Times that get shorter and giants that get weaker say by how much, also when they can't get any less. What multiplies says so, as it soon goes beyond 100%.</summary>
    string Say(BigDouble value)
    {
        if (!Model.BoostIsPercent) return $"+{BigString.ToString(value)}";
        var isFactor = Model.BoostInfo.BoostType == BoostType.Multiplicative;
        var change = isFactor ? value - Percent : value;
        var isLess = change < BigDouble.Zero || NextValue < CurrentValue;
        if (isFactor && !isLess) return $"×{BigString.ToString(value / Percent)}";
        return string.Create(BigDouble.Culture, $"{(isLess ? "−" : "+")}{BigDouble.Abs(change).ToDoubleUnsafe():0.#}%");
    }

    MineModel Mine => mines.Get(Model.MineKey!);

    /// <summary>Whoever has just bought a level can have the next one for a video as well, if only the one price is missing. He still can when he comes back with that, or he pays.</summary>
    bool CanPayWithVideo => Model is { UpgradePrices.Count: 1, Lvl: > 0 } && advertising.IsRewardedAvailable
        && (Model.IsRVPromised || (Model is { ShouldShowRV: true, UpgradeAvailability.Type: UpgradeAvailabilityType.NoEnoughCurrency } && Model.Data.TimeAtUpgrade.Value != DateTime.MinValue));

    Widget BuildCostButton()
    {
        if (!IsUnlocked || !IsUnlockedLvlBased || Model.UpgradeAvailability.Type is UpgradeAvailabilityType.Blocked or UpgradeAvailabilityType.AtMaxLvl) return new EmptyWidget();
        if (!CanPayWithVideo) return BuildPrice(hasRoom: true);
        Model.PromiseRV();
        hadVideo = true;
        return new ColumnWidget
        {
            Children =
            [
                BuildPrice(hasRoom: false),
                new RVOfferUpgradesButtonWidget(Model.UpgradePrices, UpgradeKey, Model.Drops) { Interactable = true, PrimaryCurrency = Model.PrimaryCurrency, OnBuy = RVOfferUpgrade },
            ],
            Gap = 6,
        };
    }

    CostButtonWidget BuildPrice(bool hasRoom) => new(Model.UpgradePrices, UpgradeKey)
    {
        FollowsOffer = hadVideo && hasRoom,
        SaysMissing = hasRoom,
        ViewReference = UiConstants.Views.CostButtonOfRow,
        Interactable = Model.UpgradeAvailability.Type == UpgradeAvailabilityType.Available,
        PrimaryCurrency = Model.PrimaryCurrency,
        OnBuy = Upgrade,
    };

    void Upgrade()
    {
        if (Model.UpgradeAvailability.Type != UpgradeAvailabilityType.Available) return;
        world.PublishNextFrame(new SpendCurrenciesOnUpgradeEvent(Model.ConstructionModel.Key, UpgradeKey, Model.UpgradePrices));
        world.Execute(new UpgradeCommand(UpgradeKey, Model.ConstructionModel.Key, false));
    }

    void RVOfferUpgrade() => world.Execute(new UpgradeCommand(UpgradeKey, Model.ConstructionModel.Key, true));

    protected override void InitState()
    {
        if (upgrades.AreWatchedVideosOver) world.Execute(new RVOfferUpgradesCommand(ByPass: true));
    }

    static string? Known(string text) => LocalizationService.HasKey(text, LocalizationService.LANG_EN) ? text : null;

    static string OwnOr(string? own, string usual) => string.IsNullOrEmpty(own) ? usual : own;
}

public sealed class UpgradesMenuItemView : AutoView<IUpgradesMenuItemState>
{
    public ViewPanel costButton = new();
}
