namespace Grellix.Game;

/// <summary>The health of the creature.</summary>
public sealed record MainMenuHpWidget : Widget;

public interface IMainMenuHpState : IViewState
{
    BigDouble CurrentHealth { get; }

    /// <summary>The most that it can have.</summary>
    BigDouble TotalHealth { get; }
}

public sealed class MainMenuHpState : ViewState<MainMenuHpWidget>, IMainMenuHpState
{
    readonly HeroesModel heroes;

    public MainMenuHpState(HeroesModel heroes)
    {
        this.heroes = heroes;
        Later("AscendsModel"); // whose rank, medal and button stand beside the health
    }

    public override string View => UiConstants.Views.MainMenu.HpView;

    public BigDouble CurrentHealth => heroes.LocationPlayerOrNone?.CurrentHealth ?? BigDouble.Zero;

    public BigDouble TotalHealth => heroes.LocationPlayerOrNone?.Health ?? BigDouble.Zero;
}

public sealed class MainMenuHpView : AutoView<IMainMenuHpState>
{
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("current_health", () => State.CurrentHealth, 400),
        this.Variable("total_health", () => State.TotalHealth, 1000),
    ];
}
