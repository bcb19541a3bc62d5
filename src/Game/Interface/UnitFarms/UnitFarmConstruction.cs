namespace Grellix.Game;

/// <summary>The head of a building's page that has beds: its level, and what grows there.</summary>
public sealed record UnitFarmConstructionWidget(string ConstructionKey) : Widget;

public interface IUnitFarmConstructionState : IViewState
{
    string ConstructionKey { get; }

    int Lvl { get; }

    int NextLvl { get; }

    int MaxLvl { get; }

    int CurrentUpgrades { get; }

    int TotalUpgrades { get; }

    bool CanBuild { get; }

    WidgetState BuyButton { get; }

    WidgetState Crops { get; }
}

public sealed class UnitFarmConstructionState : ViewState<UnitFarmConstructionWidget>, IUnitFarmConstructionState
{
    readonly World world;
    readonly Computed<ConstructionModel> model;
    readonly Computed<UpgradeConstructionModel> upgradeModel;
    readonly ChildHolder buyButton, crops;

    public UnitFarmConstructionState(ConstructionsModel constructions, UpgradeConstructionsModel upgrades, UnitFarmsModel farms, World world)
    {
        this.world = world;
        model = new Computed<ConstructionModel>(Lifetime, () => constructions.Get(ConstructionKey));
        upgradeModel = new Computed<UpgradeConstructionModel>(Lifetime, () => upgrades.Get(ConstructionKey));
        buyButton = Child(BuildBuyButton);
        crops = Child(() => new RowWidget { Children = [.. from key in model.Value.Farms from crop in farms.Get(key).Crops select new UnitFarmCropWidget(crop)], Gap = 20 });
    }

    public override string View => UiConstants.Views.UnitFarms.UnitFarmConstructionView;

    public string ConstructionKey => Widget.ConstructionKey;

    public int Lvl => model.Value.Lvl;

    public int NextLvl => model.Value.NextLvl;

    public int MaxLvl => model.Value.MaxLvl;

    public int CurrentUpgrades => upgradeModel.Value.CurrentUpgrades;

    public int TotalUpgrades => (int)upgradeModel.Value.TotalUpgrades;

    public bool CanBuild => model.Value.CanBuild;

    public WidgetState BuyButton => buyButton.State;

    public WidgetState Crops => crops.State;

    Widget BuildBuyButton()
    {
        var availability = upgradeModel.Value.UpgradeAvailability.Type;
        if (availability is UpgradeAvailabilityType.Blocked or UpgradeAvailabilityType.AtMaxLvl) return new EmptyWidget();
        return new CostButtonWidget(upgradeModel.Value.UpgradePrices, "UnitFarmConstruction")
        {
            Interactable = availability == UpgradeAvailabilityType.Available,
            OnBuy = UpgradeConstruction,
        };
    }

    void UpgradeConstruction()
    {
        if (upgradeModel.Value.UpgradeAvailability.Type == UpgradeAvailabilityType.Available) world.Execute(new UpgradeConstructionCommand(ConstructionKey, 1));
    }
}

public sealed class UnitFarmConstructionView : AutoView<IUnitFarmConstructionState>
{
    public ViewPanel buyButton = new(), crops = new();
}

/// <summary>One crop: how often it grows, and what it pays.</summary>
public sealed record UnitFarmCropWidget(UnitFarmCropModel CropModel) : Widget;

public interface IUnitFarmCropState : IViewState
{
    string UnitKey { get; }

    /// <summary>In percent, that it grows and not the crop before it.</summary>
    BigDouble CropChance { get; }

    string CurrencyKey { get; }

    BigDouble CostAmount { get; }
}

public sealed class UnitFarmCropState(UnitsModel units) : ViewState<UnitFarmCropWidget>, IUnitFarmCropState
{
    public override string View => UiConstants.Views.UnitFarms.UnitFarmCropView;

    public string UnitKey => Widget.CropModel.UnitKey;

    public BigDouble CropChance => Widget.CropModel.Probability * 100;

    public string CurrencyKey => Cost.Key ?? CurrencyKeys.Money;

    public BigDouble CostAmount => Cost.Value;

    KeyValuePair<string, BigDouble> Cost => units.Get(UnitKey).CurrentCost.FirstOrDefault();
}

public sealed class UnitFarmCropView : AutoView<IUnitFarmCropState>;
