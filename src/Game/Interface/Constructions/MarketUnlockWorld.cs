/*
 * Chooses which sign stands at a construction and sells its first level. The container reads the
 * construction's level and WorldUIKey, and builds the unlock sign, the medal shop's or the
 * market's. The unlock sign takes price, purchase and needed building from LevelUpWorldState, and
 * adds whether it is locked, payable or calls somebody.
 */
namespace Grellix.Game;

/// <summary>Sells the first level of a construction, and then turns into its sign.</summary>
public sealed record MarketWorldContainerWidget(ConstructionUiDynamicData Data) : ConstructionWorldWidget(Data);

public sealed class MarketWorldContainerState : BuildState<MarketWorldContainerWidget>
{
    readonly Computed<bool> isUnlocked, sellsForMedals;

    public MarketWorldContainerState(ConstructionsModel constructions)
    {
        // A key that isn't found counts as not unlocked, just as level 0 does.
        isUnlocked = new Computed<bool>(Lifetime, () => constructions.TryGet(Widget.Data.ConstructionKey, out var construction) && construction.Lvl > 0);
        sellsForMedals = new Computed<bool>(Lifetime, () =>
            constructions.TryGet(Widget.Data.ConstructionKey, out var construction) && construction.WorldUIKey == CoreConstants.WorldUIKeys.MEDAL_SHOP);
    }

    /// <summary>
    /// The level is asked first, so a medal shop at level 0 still gets the unlock sign.
    /// </summary>
    protected override Widget Build(BuildContext context) =>
        !isUnlocked.Value ? new MarketUnlockWorldWidget(Widget.Data) : sellsForMedals.Value ? new MedalShopWorldWidget(Widget.Data) : new MarketWorldWidget(Widget.Data);
}

public sealed record MarketUnlockWorldWidget(ConstructionUiDynamicData Data) : ConstructionWorldWidget(Data);

public interface IMarketUnlockWorldState : IViewState
{
    string ConstructionKey { get; }

    /// <summary>It can't be built yet.</summary>
    bool IsLocked { get; }

    bool IsPayable { get; }

    /// <summary>The health that the first hit of whoever it calls takes. 0: it calls nobody.</summary>
    BigDouble Blow { get; }

    WidgetState CostState { get; }

    WidgetState NeededBuilding { get; }
}

public sealed class MarketUnlockWorldState(ConstructionsModel constructions, UpgradeConstructionsModel upgrades, World world)
    : LevelUpWorldState<MarketUnlockWorldWidget>(constructions, upgrades, world), IMarketUnlockWorldState
{
    [Inject] readonly UnitZonesModel rings = null!;

    public string ConstructionKey => Key;

    public bool IsLocked => Construction is not { CanBuild: true };

    /// <summary>
    /// Stricter than having a price: with too little currency the cost button is still built, only
    /// not interactable, and this is false.
    /// </summary>
    public bool IsPayable => UpgradeModel is { UpgradeAvailability.Type: UpgradeAvailabilityType.Available };

    /// <summary>
    /// Zero if the zone's key is null, empty or not among the rings.
    /// </summary>
    public BigDouble Blow => Construction?.SpawnUnitZoneZoneKey is { Length: > 0 } key && rings.TryGet(key, out var ring) ? ring.Unit.Damage : BigDouble.Zero;

    public WidgetState CostState => CostButton;

    protected override string LevelView => UiConstants.Views.World.MarketUnlockView;

    /// <summary>
    /// The same view as below the top level, so a construction whose first level is its last
    /// doesn't switch templates here.
    /// </summary>
    protected override string MaxedView => UiConstants.Views.World.MarketUnlockView;

    protected override string ShopName => "MarketUnlock";
}

public sealed class MarketUnlockWorldView : AutoView<IMarketUnlockWorldState>
{
    public ViewPanel costPanel = new();
    public ViewPanel neededBuilding = new();
}
