namespace Grellix.Game;

/// <summary>Says how many levels the upgrades of a sub-category must have together.</summary>
public interface IUpgradesSubcategoryRequirementState : IViewState
{
    string SubcategoryKey { get; }

    BigDouble Current { get; }

    BigDouble Target { get; }
}

public sealed class UpgradesSubcategoryRequirementView : AutoView<IUpgradesSubcategoryRequirementState>
{
    protected override AutoViewVariableBinding[] Variables =>
        [this.Variable("color_style", () => State.Current >= State.Target ? UiConstants.ColorKeys.Default : UiConstants.ColorKeys.Blocked)];
}
