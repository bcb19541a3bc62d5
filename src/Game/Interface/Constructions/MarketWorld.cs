using System.Globalization;

namespace Grellix.Game;

/// <summary>The sign of a construction whose screen sells upgrades and levels.</summary>
public sealed record MarketWorldWidget(ConstructionUiDynamicData Data) : ConstructionWorldWidget(Data);

/// <summary>The sign of the construction that sells for medals.</summary>
public sealed record MedalShopWorldWidget(ConstructionUiDynamicData Data) : ConstructionWorldWidget(Data);

public interface IMarketWorldState : IViewState
{
    string ConstructionKey { get; }

    /// <summary>The key of the text that says what it is for.</summary>
    string UseText => $"CONSTRUCTION_USE_{ConstructionKey}";

    /// <summary>Something can be done there.</summary>
    bool HasNotifier { get; }

    /// <summary>Something waits there that was earned.</summary>
    bool HasReward => false;

    /// <summary>Levels of upgrades that are there, and that there could be.</summary>
    BigDouble UpgradesCount { get; }

    BigDouble UpgradesMax { get; }

    /// <summary>So many of them bring the next level, as the line at the top counts them. 0: none comes with them.</summary>
    BigDouble UpgradesForLevel => 0;

    bool ShowProgress { get; }

    /// <summary>Until its next level is built. 0: it builds none.</summary>
    int SecondsUntilFinish => 0;

    /// <summary>Which research ends first, and when. Empty: none runs.</summary>
    string Research => "";

    bool IsResearching => Research.Length > 0;

    /// <summary>The next level is built and waits for a tap.</summary>
    bool IsReady => false;

    /// <summary>In per cent, if the creature grows there.</summary>
    BigDouble SizeNow => 0;

    /// <summary>The same after its next level. 0: it doesn't grow there, or is fully grown.</summary>
    BigDouble NextSize => 0;

    int NextLevel => 0;

    /// <summary>What the next size brings.</summary>
    string Gift => "";

    /// <summary>It can be looked into, but not used yet.</summary>
    bool IsLocked => false;

    /// <summary>The key of the text that says what it still needs.</summary>
    string LockText => "REACTOR_OPENS";

    /// <summary>Its drum can call somebody who isn't there.</summary>
    bool CanCall => false;

    /// <summary>What growing costs. Whoever stands there pays at once.</summary>
    WidgetState? CostButton => null;

    void Open();
}

public sealed class MarketWorldState : ViewState<MarketWorldWidget>, IMarketWorldState
{
    readonly World world;
    readonly ConstructionsModel constructions;
    readonly ReactorsModel reactors;
    readonly ProgressUpgradesModel progressUpgrades;
    readonly Computed<UpgradeConstructionModel?> upgradeModel;
    readonly Computed<bool> hasNotifier;
    readonly ChildHolder costButton;

    [Inject] readonly ConstructionsProgressModel builds = null!;
    [Inject] readonly UnitZonesModel zones = null!;
    [Inject] readonly ChainExchangersModel exchangers = null!;
    [Inject] readonly ComputerItemsModel parts = null!;
    [Inject] readonly CurrenciesModel currencies = null!;
    [Inject] readonly QuestGiversModel givers = null!;
    [Inject] readonly ConstructionUpgradesNotifierSystem marks = null!;
    [Inject] readonly InvestigationsModel investigations = null!;
    [Inject] readonly ItemsModel items = null!;
    [Inject] readonly BotsModel helpers = null!;

    public MarketWorldState(ConstructionsModel constructions, UpgradeConstructionsModel upgrades, ProgressUpgradesModel progressUpgrades, ReactorsModel reactors, World world)
    {
        (this.world, this.constructions, this.reactors, this.progressUpgrades) = (world, constructions, reactors, progressUpgrades);
        costButton = Child(BuildCostButton);
        upgradeModel = new Computed<UpgradeConstructionModel?>(Lifetime, () => constructions.TryGet(ConstructionKey, out var own) ? upgrades.Get(constructions.OpenedBy(own).Key) : null);
        hasNotifier = new Computed<bool>(Lifetime, () => UpgradeModel is { } model
            && ((model.Key == "Reactor" && reactors.MainReactor.CanStart)
                || marks.HasUpgrade(model.Key)
                || givers.Get(model.Key).CanPayNeeded
                || CanCall
                || HasFreeParts(model.Model)
                || exchangers.Values.Exists(exchanger => exchanger.ConstructionKey == model.Key && exchanger.CanExchange)));
    }

    public override string? View => UpgradeModel?.Model.WorldUiTemplate;

    /// <summary>Of the construction that this one opens, or its own.</summary>
    public UpgradeConstructionModel? UpgradeModel => upgradeModel.Value;

    public string ConstructionKey => Widget.Data.ConstructionKey;

    public string UseText => ConstructionKey == NightWork.Family && helpers.CatchersCount == 0 ? "CONSTRUCTION_NEXT_bot_shop" : $"CONSTRUCTION_USE_{ConstructionKey}";

    public bool HasNotifier => hasNotifier.Value;

    public bool HasReward => UpgradeModel is { } model && progressUpgrades.HasRewardsAt(model.Key);

    public BigDouble UpgradesCount => UpgradeModel?.CurrentUpgrades ?? 0;

    public BigDouble UpgradesMax => UpgradeModel?.AllUpgrades ?? 0;

    public BigDouble UpgradesForLevel => progressUpgrades.Values.Find(track => track.ConstructionKey == UpgradeModel?.Key)?.NextLevel is { progress: var all } && all > UpgradesCount ? all : 0;

    public bool ShowProgress => UpgradeModel is { Model.ShowUpgradesProgress: true };

    public int SecondsUntilFinish => builds.TryGet(ConstructionKey, out var build) && build.InProgress ? Math.Max(build.SecondsUntilFinish, 1) : 0; // also in its last second

    public string Research => !items.Has(InvestigationMenuItemState.SpeedItem) // while that lasts, only its page can say when
        && investigations.AllValues.Where(one => one.IsActive && one.ConstructionKey == UpgradeModel?.Key).MinBy(SecondsOf) is { FirstUpgradeModel: var row } next
        ? string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize("SIGN_RESEARCH"), row.Key, row.Lvl + 1, StepWording.TimeOf(SecondsOf(next))) : "";

    static double SecondsOf(InvestigationModel research) => ((1 - research.TotalProgress) * research.Duration).ToDoubleUnsafe();

    public bool IsReady => builds.TryGet(ConstructionKey, out var build) && build.NeedsTap;

    public BigDouble SizeNow => UpgradeModel is { Model: { Biom: not null } home } ? home.Def.SizeAt(home.Lvl) ?? 0 : 0;

    public BigDouble NextSize => UpgradeModel is { Model: { Biom: not null, AtMaxLvl: false } home } ? home.Def.SizeAt(home.NextLvl) ?? 0 : 0;

    public int NextLevel => UpgradeModel?.Model.NextLvl ?? 0;

    public string Gift => NextSize > 0 ? BiomTexts.GiftOf(ConstructionKey, NextLevel) : "";

    public WidgetState CostButton => costButton.State;

    public bool CanCall => UpgradeModel is { } model && IsSilent(model.Model);

    public bool IsLocked => ConstructionKey == "Reactor" && !reactors.MainReactor.IsActive;

    public string LockText => ReactorItemState.MissingFor("REACTOR_OPENS", constructions);

    /// <summary>Its giant isn't there, so the drum calls him.</summary>
    bool IsSilent(ConstructionModel building) =>
        building is { FeatureType: FeatureType.LevelBosses, SpawnUnitZoneZoneKey: { } zone } && zones.Get(zone).UnitCount < zones.Get(zone).MaxUnitCount;

    bool HasFreeParts(ConstructionModel building) => building.RollPrice == BigDouble.Zero && parts.GetByConstruction(building.Key).Count > 0 && parts.CanRoll(building, currencies);

    bool IsBuilt => builds.TryGet(ConstructionKey, out var build) && build.IsReady;

    Widget BuildCostButton() => NextSize == 0 || IsBuilt || SecondsUntilFinish > 0 || UpgradeModel is not { UpgradeAvailability.Type: UpgradeAvailabilityType.Available or UpgradeAvailabilityType.NoEnoughCurrency } next ? new EmptyWidget()
        : new CostButtonWidget(next.UpgradePrices, ConstructionKey)
        {
            Interactable = next.UpgradeAvailability.Type == UpgradeAvailabilityType.Available,
            Building = ConstructionKey,
            OnBuy = () =>
            {
                if (next.UpgradeAvailability.Type == UpgradeAvailabilityType.Available) HeroGrowth.Begin(world, ConstructionKey).Forget();
            },
        };

    public void Open()
    {
        if (IsBuilt) world.InitiateFlowOfTap(new HeroEvolutionFlow(ConstructionKey)).Forget();
        else if (UpgradeModel is not null) world.InitiateFlowOfTap(new OpenConstructionFlow(ConstructionKey)).Forget();
    }
}

public sealed class MedalShopWorldWidgetState(ConstructionsModel constructions, CurrenciesModel currencies, MedalUpgradesModel medalUpgrades, World world) : ViewState<MedalShopWorldWidget>, IMarketWorldState
{
    public override string? View => Model?.WorldUiTemplate;

    public ConstructionModel? Model => constructions.TryGet(ConstructionKey, out var found) ? found : null;

    public string ConstructionKey => Widget.Data.ConstructionKey;

    public bool HasNotifier => medalUpgrades.Values.Exists(upgrade => upgrade.CanUpgradeCount > 0
        && upgrade.UpgradePrices.TryGetValue(upgrade.SubCategory ?? "", out var price) && price <= currencies.Get(upgrade.SubCategory!).Amount);

    public BigDouble UpgradesCount => medalUpgrades.Values.Sum(static shop => shop.Lvl);

    public BigDouble UpgradesMax => UpgradesCount + medalUpgrades.Values.Sum(static shop => shop.CanUpgradeCount);

    public bool ShowProgress => Model is { ShowUpgradesProgress: true };

    public void Open() => world.InitiateFlowOfTap(new OpenMedalShopFlow(ConstructionKey, null)).Forget();
}

public sealed class MarketWorldView : AutoView<IMarketWorldState>
{
    public ViewPanel costButton = new();

    protected override AutoViewEventBinding[] Events => [this.Event("open_clicked", () => State.Open())];
}
