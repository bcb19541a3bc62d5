/*
 * Offers to free a stuck creature, but only once the pause since the last time is over. The state
 * works out the wait from LastUnstuck, and a tap closes the page and starts the flow.
 */
namespace Grellix.Game;

/// <summary>The way out for a creature that can't move any more. Its load is lost.</summary>
public sealed record SettingsUnstuckButtonWidget : Widget;

public interface ISettingsUnstuckButtonState : IViewState
{
    bool CanUnstack { get; }

    int SecondsUntilAvailable { get; }

    void Unstack();
}

public sealed class SettingsUnstuckButtonState(ITimeService time, GameData gameData, World world) : ViewState<SettingsUnstuckButtonWidget>, ISettingsUnstuckButtonState
{
    public override string View => UiConstants.Views.Settings.SettingsUnstuckButton;

    public bool CanUnstack => SecondsUntilAvailable == 0;

    /// <summary>
    /// Rounded up, so 0.2 seconds left still count as 1 and the button opens only when no part of
    /// the pause remains.
    /// </summary>
    public int SecondsUntilAvailable => (int)Math.Ceiling(time.SecondsLeft(gameData.LastUnstuck.Value, UnstuckPlayerFlow.PauseSeconds));

    public void Unstack()
    {
        // Checked here too, so a tap that arrives during the pause does nothing.
        if (!CanUnstack) return;
        Context.Route?.Close(); // so that one sees what happens
        world.InitiateFlowOfTap(new UnstuckPlayerFlow()).Forget();
    }
}

public sealed class SettingsUnstuckButtonView : AutoView<ISettingsUnstuckButtonState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("unstack", () => State.Unstack())];
}
