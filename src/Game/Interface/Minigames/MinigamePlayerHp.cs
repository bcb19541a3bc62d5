using System.Numerics;

namespace Grellix.Game;

/// <summary>The health of the creature on a planet. What it has lost stays a while behind the bar.</summary>
public sealed record MinigamePlayerHpWidget : Widget;

public interface IMinigamePlayerHpState : IViewState
{
    BigDouble CurrentHealth { get; }

    BigDouble CurrentHealthDelayed { get; }

    BigDouble TotalHealth { get; }

    /// <summary>Where it is.</summary>
    Vector3 Place { get; }

    /// <summary>It has just lost some.</summary>
    bool IsLosing { get; }

    /// <summary>What it has just chosen, and what it has of that now.</summary>
    string Gain { get; }

    bool IsVisible { get; }

    bool IsOver { get; }
}

public sealed class MinigamePlayerHpState(HeroesModel heroes, GameData gameData, MinigamesModel minigames, MinigamesSystem runs) : ViewState<MinigamePlayerHpWidget>, IMinigamePlayerHpState
{
    const double DelaySeconds = 1.5;

    readonly Atom<BigDouble> currentHealthDelayed = new(BigDouble.Zero);
    readonly Queue<(double Due, BigDouble Health)> changes = [];

    public override string View => UiConstants.Views.MainMenu.MinigameHpView;

    public BigDouble CurrentHealth => Hero is { } hero ? BigDouble.Max(hero.CurrentHealth - hero.TemporaryDamage, BigDouble.Zero) : BigDouble.Zero;
    public BigDouble CurrentHealthDelayed => currentHealthDelayed.Value;
    public Vector3 Place => Hero?.Position ?? default;
    public bool IsLosing => CurrentHealthDelayed > CurrentHealth;
    public BigDouble TotalHealth => Hero?.Health ?? BigDouble.Zero;
    public string Gain => runs.Gain;
    public bool IsVisible => gameData.IsPlayingGalaxySkirmora;
    public bool IsOver => minigames.CurrentModel?.IsOver != false;

    HeroModel? Hero => heroes.LocationPlayerOrNone;

    protected override void InitState()
    {
        currentHealthDelayed.Value = CurrentHealth;
        Reaction.On(Lifetime, () => Hero?.CurrentHealth ?? BigDouble.Zero, health =>
        {
            changes.Enqueue((Clock.RealTime + DelaySeconds, health));
            if (changes.Count == 1) Replay().Forget();
        });
    }

    /// <summary>By the machine's clock: neither a pause nor slow motion holds it.</summary>
    async Task Replay()
    {
        while (changes.TryPeek(out var change))
        {
            if (change.Due > Clock.RealTime) await Wait.RealSeconds((float)(change.Due - Clock.RealTime));
            if (Lifetime.IsEnded) return;
            currentHealthDelayed.Value = change.Health;
            changes.Dequeue();
        }
    }
}

public sealed class MinigamePlayerHpView : AutoView<IMinigamePlayerHpState>
{
    protected override AutoViewVariableBinding[] Variables => [this.Variable("visibility_state", () => State.IsVisible)];

    /// <summary>Its slot is above the middle of the screen, where the creature isn't always.</summary>
    protected override void Update()
    {
        if (!HasState || !State.IsVisible || Camera.Main?.ToViewport(State.Place) is not { } seen) return;
        Element.at = new Vector2(seen.X - 0.5f, 0.5f - seen.Y) * ScreenLayers.Size;
    }
}
