namespace Grellix.Game;

/// <summary>The head of a building's page that has beds: its level, and what grows there.</summary>
public sealed record UnitFarmConstructionWidget(string ConstructionKey) : Widget;

public sealed class UnitFarmConstructionState(ConstructionsModel constructions, UnitFarmsModel farms) : BuildState<UnitFarmConstructionWidget>
{
    protected override Widget Build(BuildContext context)
    {
        // One kind may grow in several beds. The chance is told of the one where it is rarest.
        var crops = constructions.Get(Widget.ConstructionKey).Farms
            .SelectMany(key => farms.Get(key).Crops)
            .Where(static crop => crop.Probability > BigDouble.Zero)
            .GroupBy(static crop => crop.UnitKey)
            .Select(static beds => new UnitFarmCropWidget(beds.MinBy(static crop => crop.Probability)!));
        return new ColumnWidget
        {
            Children =
            [
                new ConstructionWidget(Widget.ConstructionKey) { ViewReference = UiConstants.Views.UnitFarms.UnitFarmConstructionView },
                new RowWidget { Children = [.. crops], Gap = 20 },
            ],
            Gap = 24,
        };
    }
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

public sealed class UnitFarmCropState(UnitsModel units, HeroesModel heroes) : ViewState<UnitFarmCropWidget>, IUnitFarmCropState
{
    public override string View => UiConstants.Views.UnitFarms.UnitFarmCropView;

    public string UnitKey => Widget.CropModel.UnitKey;

    public BigDouble CropChance => Widget.CropModel.Probability * 100;

    public string CurrencyKey => Cost.Key ?? CurrencyKeys.Money;

    public BigDouble CostAmount => Amounts.RoundDown(Cost.Value * heroes.LocationPlayer.GetExtraCurrencyPercent(CurrencyKey));

    KeyValuePair<string, BigDouble> Cost => units.Get(UnitKey).CurrentCost.FirstOrDefault();
}

public sealed class UnitFarmCropView : AutoView<IUnitFarmCropState>;
