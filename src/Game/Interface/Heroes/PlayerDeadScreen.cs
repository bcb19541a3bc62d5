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

public sealed class PlayerDeadScreenState(MinigamesModel minigames, MinigamesSystem runs) : ViewState<PlayerDeadScreenWidget>, IPlayerDeadScreenState
{
    public override string View => UiConstants.Views.PlayerDeadScreen;

    public void Respawn()
    {
        if (minigames.HasActiveGame) runs.ResetStateCompletely(isDead: true);
        Widget.OnRespawn?.Invoke();
    }
}

public sealed class PlayerDeadScreenView : AutoView<IPlayerDeadScreenState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("respawn_clicked", () => State.Respawn())];
}
