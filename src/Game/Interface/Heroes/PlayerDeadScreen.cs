namespace Grellix.Game;

/// <summary>Tells that the creature has died, and what that costs.</summary>
public sealed record PlayerDeadScreenWidget : Widget
{
    public Action? OnRespawn { get; set; }
}

public interface IPlayerDeadScreenState : IViewState
{
    /// <summary>The button that sells it is there.</summary>
    bool IsHealthForSale { get; }

    void Respawn();
}

public sealed class PlayerDeadScreenState(MinigamesModel minigames, MinigamesSystem runs) : ViewState<PlayerDeadScreenWidget>, IPlayerDeadScreenState
{
    [Inject] readonly UpgradesModel upgrades = null!;
    [Inject] readonly TutorialsModel tutorials = null!;
    [Inject] readonly GamePropertiesModel properties = null!;

    public override string View => UiConstants.Views.PlayerDeadScreen;

    public bool IsHealthForSale => tutorials.CurrentTutorialUIStage >= AmplifierWorldState.StageOfUpgrades && properties.Get(GameProperties.Booleans.UpgradesButtonUnlocked)
        && upgrades.MainUpgrades.Exists(static upgrade => upgrade is { IsUnlocked: true, Def.heroUpgrade.health: not null });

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
