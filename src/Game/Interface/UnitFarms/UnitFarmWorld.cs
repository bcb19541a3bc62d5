namespace Grellix.Game;

/// <summary>Over a building with beds: it sells them first, then it is a shop.</summary>
public sealed record UnitFarmWorldWidget(ConstructionUiDynamicData Data) : ConstructionWorldWidget(Data);

public sealed class UnitFarmWorldState : BuildState<UnitFarmWorldWidget>
{
    readonly Computed<bool> isUnlocked;

    public UnitFarmWorldState(ConstructionsModel constructions, UnitFarmsModel farms) =>
        isUnlocked = new Computed<bool>(Lifetime, () => constructions.Get(Widget.Data.ConstructionKey).Farms.TrueForAll(key => farms.TryGet(key, out var farm) && farm.IsUnlocked));

    protected override Widget Build(BuildContext context) => isUnlocked.Value ? new MarketWorldWidget(Widget.Data) : new UnitFarmUnlockWorldWidget(Widget.Data);
}

/// <summary>Sells all beds of a building that are still locked.</summary>
public sealed record UnitFarmUnlockWorldWidget(ConstructionUiDynamicData Data) : ConstructionWorldWidget(Data);

public interface IUnitFarmUnlockWorldState : IViewState
{
    string ConstructionKey { get; }

    WidgetState CostState { get; }
}

public sealed class UnitFarmUnlockWorldState : ViewState<UnitFarmUnlockWorldWidget>, IUnitFarmUnlockWorldState
{
    readonly World world;
    readonly UpgradeConstructionsModel buildings;
    readonly ChildHolder stateHolder;

    public UnitFarmUnlockWorldState(UnitFarmsModel farms, CurrenciesModel currencies, UpgradeConstructionsModel buildings, World world)
    {
        this.world = world;
        this.buildings = buildings;
        stateHolder = Child(() => farms.GetUnlockPrice(ConstructionKey) is { Count: > 0 } price
            ? new CostButtonWidget(price, "UnitFarm") { Interactable = currencies.CanPay(price), Building = ConstructionKey, OnBuy = Unlock }
            : new EmptyWidget());
    }

    public override string View => UiConstants.Views.World.UnitFarmUnlockView;

    public string ConstructionKey => Widget.Data.ConstructionKey;

    public WidgetState CostState => stateHolder.State;

    /// <summary>A first level that costs nothing comes with them.</summary>
    void Unlock()
    {
        world.Execute(new UnlockUnitFarmsCommand(ConstructionKey));
        if (buildings.Get(ConstructionKey) is { Model.Lvl: 0, UpgradePrices.Count: 0, UpgradeAvailability.Type: UpgradeAvailabilityType.Available }) world.Execute(new UpgradeConstructionCommand(ConstructionKey, 1));
    }
}

public sealed class UnitFarmUnlockWorldView : AutoView<IUnitFarmUnlockWorldState>
{
    public ViewPanel costPanel = new();
}
