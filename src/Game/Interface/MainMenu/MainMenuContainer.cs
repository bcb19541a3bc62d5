using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>All that the player sees over the place. Every menu opens above it.</summary>
public sealed record MainMenuContainerWidget : Widget;

public interface IMainMenuContainerState : IViewState
{
    bool MinigameActive { get; }

    /// <summary>Each part of the interface appears at a stage of its own.</summary>
    int VisibilityState { get; }

    float Alpha { get; }

    /// <summary>News stands in the line for words.</summary>
    bool HasNews { get; }

    /// <summary>By the names of their places in the template.</summary>
    IReadOnlyDictionary<string, ChildHolder?> Panels { get; }
}

public sealed class MainMenuContainerState : ViewState<MainMenuContainerWidget>, IMainMenuContainerState
{
    [Inject] readonly TutorialsModel tutorials = null!;
    [Inject] readonly LocationsModel locations = null!;
    [Inject] readonly GameData gameData = null!;

    public MainMenuContainerState() => Panels = new Dictionary<string, ChildHolder?>
    {
        ["MainMenu"] = Show<MainMenuWidget>(),
        ["Joystick"] = Show<MainMenuJoystickWidget>(),
        ["UINotification"] = Show<UINotificationMessageWidget>(),
        ["FreezingEffect"] = Later("FreezingEffectWidget"),
        ["DamageEffect"] = Later("DamageEffectWidget"),
        ["ShopButton"] = Later("MainMenuShopButtonWidget"),
        ["AdOffer"] = Later("AdOfferWidget"),
        ["CargoState"] = Show<MainMenuCargoWidget>(),
        ["HpState"] = Later("MainMenuHpWidget"),
        ["StatsButton"] = Show<MainMenuStatsButtonWidget>(),
        ["SettingsButton"] = Show<MainMenuSettingsButtonWidget>(),
        ["UpgradesButtonState"] = Show<MainMenuUpgradesButtonWidget>(),
        ["SecondaryCurrencies"] = Show<MainMenuSecondaryCurrenciesWidget>(),
        ["RightContainerState"] = Later("MainMenuRightContainerWidget"),
        ["LeftContainerState"] = Later("MainMenuLeftContainerWidget"),
        ["TemperatureNotifier"] = Later("MainMenuTemperatureNotifierWidget"),
        ["TimedLimitedBoostersNotifier"] = Later("MainMenuTimedLimitedBoostersWidget"),
        ["DazuvudOruzerContainer"] = Later("DazuvudOruzerContainerWidget"),
        ["ExpState"] = Later("MainMenuExpContainerWidget"),
        ["MinigamePlayerHpState"] = Later("MinigamePlayerHpWidget"),
        ["MinigameGameplayState"] = Later("MinigameGameplayWidget"),
        ["DailyMissionsContainerState"] = Later("DailyMissionsContainerWidget"),
        ["TimedChest"] = Later("TimedChestButtonWidget"),
        ["CardsButton"] = Later("MainMenuCardsButtonWidget"),
    };

    public override string View => UiConstants.Views.MainMenu.Container;

    public bool MinigameActive => gameData.IsPlayingGalaxySkirmora;

    public int VisibilityState => gameData.IsIntroCinematicActive.Value ? 0 : tutorials.CurrentTutorialUIStage;

    public float Alpha => locations.Current.IsLevelingUp ? 0 : 1;

    public bool HasNews => Panels["UINotification"]!.As<IUINotificationsMessageState>().CurrentMessageKey.Length > 0;

    public IReadOnlyDictionary<string, ChildHolder?> Panels { get; }

    ChildHolder Show<T>() where T : Widget, new() => Child(static () => new T());

    /// <summary>A place that stays empty for now.</summary>
    static ChildHolder? Later(string className) => null;
}

public sealed class MainMenuContainerView : AutoView<IMainMenuContainerState>
{
    readonly List<(Element Place, bool WasShown)> places = [];

    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("minigame_active", () => State.MinigameActive),
        this.Variable("ui_state", () => State.VisibilityState),
        this.Variable("alpha", () => State.Alpha, 1),
    ];

    protected override void Render()
    {
        base.Render();
        Render(State.Panels);
    }

    /// <summary>What the player sees for the first time pops in.</summary>
    protected override void Update()
    {
        if (places.Count == 0 && HasState) places.AddRange(State.Panels.Keys.Select(Element.Find).OfType<Element>().Select(static place => (place, false)));
        for (var i = 0; i < places.Count; i++)
        {
            var (place, wasShown) = places[i];
            if (place.IsShown == wasShown) continue;
            places[i] = (place, !wasShown);
            if (!wasShown && place.height is not { Fills: true }) place.PopIn();
        }
    }
}
