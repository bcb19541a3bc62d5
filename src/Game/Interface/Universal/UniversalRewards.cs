/*
 * Draws the tiles of a reward, one kind for currencies and one for upgrades. Both states pass on
 * the slot from their widget, and the views bind its fields to variables. The upgrade tile also
 * has a tooltip, whose state is tied to the position of the list's scroll controller: a click
 * stores that position, and the tooltip shows as long as the list is still there.
 */
namespace Grellix.Game;

/// <summary>A tile with an amount of a currency.</summary>
public sealed record UniversalCurrencyRewardWidget(RewardSlot Slot) : Widget;

public interface IUniversalCurrencyRewardState : IViewState
{
    RewardSlot Slot { get; }
}

public sealed class UniversalCurrencyRewardState : ViewState<UniversalCurrencyRewardWidget>, IUniversalCurrencyRewardState
{
    public override string View => UiConstants.Views.UniversalWidgets.UniversalCurrencyReward;

    public RewardSlot Slot => Widget.Slot;
}

public sealed class UniversalCurrencyRewardView : AutoView<IUniversalCurrencyRewardState>
{
    /// <summary>
    /// A slot without a key gives an empty text, so the binding doesn't get null.
    /// </summary>
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("key", () => State.Slot.Key ?? "", CurrencyKeys.Money),
        this.Variable("amount", () => State.Slot.Amount),
    ];
}

/// <summary>A tile with an upgrade. A tap tells what it does, until the list around it is moved.</summary>
public sealed record UniversalUpgradeRewardWidget(RewardSlot Slot, ScrollController ScrollController) : Widget;

public interface IUniversalUpgradeRewardState : IViewState
{
    RewardSlot Slot { get; }

    bool ShowTooltip { get; }

    void ToggleTooltip();
}

public sealed class UniversalUpgradeRewardState : ViewState<UniversalUpgradeRewardWidget>, IUniversalUpgradeRewardState
{
    /// <summary>
    /// The scroll position at which the tooltip was opened, or null if it is shut. Storing the
    /// position instead of a flag lets scrolling hide the tooltip without anyone being told of it.
    /// </summary>
    readonly Atom<float?> openedAt = new(null);

    public override string View => UiConstants.Views.UniversalWidgets.UniversalUpgradeReward;

    public RewardSlot Slot => Widget.Slot;

    /// <summary>
    /// Compared exactly, so the smallest move is enough: opened at 120, it is hidden at 120.5.
    /// </summary>
    public bool ShowTooltip => openedAt.Value is { } position && position == Widget.ScrollController.Position;

    /// <summary>
    /// Turns round what is seen, not what is stored. After the list has moved, a tap therefore
    /// opens the tooltip at the new position at once, instead of first clearing the old one.
    /// </summary>
    public void ToggleTooltip() => ToggleTooltip(!ShowTooltip);

    public void ToggleTooltip(bool value) => openedAt.Value = value ? Widget.ScrollController.Position : null;
}

public sealed class UniversalUpgradeRewardView : AutoView<IUniversalUpgradeRewardState>
{
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("key", () => State.Slot.Key ?? "", "cargo"),
        this.Variable("display_key", () => State.Slot.DisplayKey ?? "", "Weathercock"),
        this.Variable("delta_value", () => State.Slot.Amount, 15),
        this.Variable("is_percent", () => State.Slot.UpgradeIsPercent),
    ];

    protected override AutoViewEventBinding[] Events => [this.Event("click", () => State.ToggleTooltip())];
}
