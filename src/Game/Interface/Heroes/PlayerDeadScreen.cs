namespace Grellix.Game;

/// <summary>Tells that the creature has died, and what that costs.</summary>
public sealed record PlayerDeadScreenWidget : Widget
{
    public Action? OnRespawn { get; set; }
}

public interface IPlayerDeadScreenState : IViewState
{
    void Respawn();
}

public sealed class PlayerDeadScreenState : ViewState<PlayerDeadScreenWidget>, IPlayerDeadScreenState
{
    public override string View => UiConstants.Views.PlayerDeadScreen;

    public void Respawn()
    {
        Later("MinigamesSystem"); // a run on a planet that is in progress ends: ResetStateCompletely(true)
        Widget.OnRespawn?.Invoke();
    }
}

public sealed class PlayerDeadScreenView : AutoView<IPlayerDeadScreenState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("respawn_clicked", () => State.Respawn())];
}
