/*
 * Compares the summed levels of a sub-category's upgrades with what a building demands of it. The
 * widget names both keys, the state looks up the two numbers afresh at each read, and the view
 * turns the comparison into a colour.
 */
namespace Grellix.Game;

/// <summary>Says how many levels the upgrades of a sub-category must have together before the next level of a building is sold.</summary>
public sealed record UpgradesSubcategoryRequirementWidget(string ConstructionKey, string SubcategoryKey) : Widget;

public interface IUpgradesSubcategoryRequirementState : IViewState
{
    string SubcategoryKey { get; }

    BigDouble Current { get; }

    BigDouble Target { get; }
}

public sealed class UpgradesSubcategoryRequirementState(UpgradesModel upgrades, UpgradeConstructionsModel constructions) : ViewState<UpgradesSubcategoryRequirementWidget>, IUpgradesSubcategoryRequirementState
{
    public override string View => UiConstants.Views.UpgradesSubcategoryRequirement;

    public string SubcategoryKey => Widget.SubcategoryKey;

    /// <summary>
    /// Added up as long, so that the total can't overflow an int. No upgrades give 0.
    /// </summary>
    public BigDouble Current => upgrades.GetUpgradesBySubcategory(SubcategoryKey).Sum(static upgrade => (long)upgrade.Lvl);

    /// <summary>
    /// A sub-category without an entry demands 0, which even a sum of 0 meets.
    /// </summary>
    public BigDouble Target => constructions.Get(Widget.ConstructionKey).UpgradeSubCategoryRequirements.GetValueOrDefault(SubcategoryKey, BigDouble.Zero);
}

public sealed class UpgradesSubcategoryRequirementView : AutoView<IUpgradesSubcategoryRequirementState>
{
    /// <summary>
    /// Reaching the target is enough: 10 of 10 gets the default colour, 9 of 10 the blocked one.
    /// </summary>
    protected override AutoViewVariableBinding[] Variables =>
        [this.Variable("color_style", () => State.Current >= State.Target ? UiConstants.ColorKeys.Default : UiConstants.ColorKeys.Blocked)];
}
