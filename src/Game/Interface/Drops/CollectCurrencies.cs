/*
 * Shows received currencies flying to their counters and ends the flow when they have landed. The
 * runner gathers the drops in a CollectedCurrencies, which the screen's widgets share, and waits
 * for the screen to close. Showing the screen starts the collection; one child may show counters,
 * another turns pending currency data into flying icons. The popup view polls the shared object
 * while it updates, and after the last landing the popup closes itself. For the daily missions the
 * icons fly within the missions card instead.
 */
namespace Grellix.Game;

public sealed class OpenCollectCurrenciesScreenFlowRunner(World world, UiDynamicContext context, CurrenciesModel currenciesModel) : IFlowRunner<OpenCollectCurrenciesScreenFlow>
{
    const float SecondsWithoutScreen = 1;

    public async Task Execute(FlowContext flowContext, OpenCollectCurrenciesScreenFlow flow)
    {
        try
        {
            using var collected = new CollectedCurrencies(world, context, currenciesModel, flow.Drops);
            // With nothing to count up no screen is pushed, only a short pause that ignores the
            // game's time scale.
            if (collected.Keys.Count == 0) await Wait.UnscaledSeconds(SecondsWithoutScreen);
            else await NavigatorRoutes.PushCurrenciesCollectPopup(flowContext.RootNavigator, collected, flow.ScreenType);
        }
        finally
        {
            // Runs after collected has been disposed, since the using ends with the try block, and
            // also when the screen fails, so a caller waiting for OnFinish isn't left hanging.
            flow.OnFinish?.Invoke();
        }
    }
}

/// <summary>The counters of what was just received, to which its icons fly.</summary>
public sealed record CollectCurrenciesWidget(CollectedCurrencies Collected, ScreenType ScreenType) : Widget
{
    public Action? OnClose { get; set; }
}

public sealed class CollectCurrenciesWidgetState : BuildState<CollectCurrenciesWidget>
{
    const int MostPerRow = 4;

    /// <summary>Where its counters are, for the icons.</summary>
    public IViewPositionRegistry PositionRegistry { get; } = new ViewPositionRegistry();

    /// <summary>
    /// Starts with the screen and not when the drops are gathered, so the collection doesn't run
    /// ahead of its counters.
    /// </summary>
    protected override void InitState() => Widget.Collected.Start();

    /// <summary>
    /// Other screen types than General get no counters of their own, only the flying icons.
    /// </summary>
    protected override Widget Build(BuildContext context) => new CollectCurrenciesPopupWidget("CURRENCIES_collect_popup", Widget.Collected, PositionRegistry, Widget.ScreenType)
    {
        Content = Widget.ScreenType == ScreenType.General ? BuildCurrencies() : null,
        OnClose = Widget.OnClose,
    };

    /// <summary>
    /// Each counter gets the shared registry, which also goes to the icons as their goal. Six
    /// currencies make a row of four and a row of two.
    /// </summary>
    GridFlowWidget BuildCurrencies() => new()
    {
        Children = [.. Widget.Collected.Keys.Select(key => new CurrencyWidget(key, PositionRegistry) { Key = key, WithAddButton = false })],
        MostPerLine = MostPerRow,
        CrossAlignment = Alignment.Center,
        CrossSize = AxisSize.Greatest,
        Gap = new(20, 20),
    };
}

/// <summary>The frame around the counters. It closes itself when the last icon has landed.</summary>
public sealed record CollectCurrenciesPopupWidget(string PopupKey, CollectedCurrencies Collected, IViewPositionRegistry Counters, ScreenType ScreenType) : Widget
{
    public Widget? Content { get; set; }

    public Action? OnClose { get; set; }
}

public interface ICollectCurrenciesPopupState : IViewState
{
    string PopupKey { get; }

    WidgetState Content { get; }

    WidgetState WorldUi { get; }

    void OnClose();

    void OnCheckDispose();
}

public sealed class CollectCurrenciesPopupState : ViewState<CollectCurrenciesPopupWidget>, ICollectCurrenciesPopupState
{
    const float SecondsToRead = 0.5f;

    readonly ISoundEffectService sounds;
    readonly ChildHolder contentState, worldUiState;
    /// <summary>
    /// How many icons were in the air at the last check.
    /// </summary>
    int flying;
    /// <summary>
    /// Set once closing is under way, so that later updates don't schedule it again.
    /// </summary>
    bool allDisposed;

    public CollectCurrenciesPopupState(ISoundEffectService sounds)
    {
        this.sounds = sounds;
        contentState = Child(() => Widget.Content);
        worldUiState = Child(() => new CollectCurrenciesDynamicWidget(Widget.Collected, Widget.Counters, Widget.ScreenType));
    }

    public override string View => Widget.ScreenType == ScreenType.DailyMissions ? UiConstants.Views.CollectCurrenciesCleanPopup : UiConstants.Views.CollectCurrenciesPopup;

    public string PopupKey => Widget.PopupKey;

    public WidgetState Content => contentState.State;

    public WidgetState WorldUi => worldUiState.State;

    public void OnClose() => Widget.OnClose?.Invoke();

    public void OnCheckDispose()
    {
        if (allDisposed) return;
        var haveLanded = Widget.Collected.HaveLanded;
        // Plays one sound per check however many icons landed: from 3 to 1 is a single sound. It
        // comes before the return below, so the last landing is heard too.
        if (Widget.Collected.Flying < flying) sounds.PlayOneShot(SoundKeys.IconLanded);
        flying = Widget.Collected.Flying;
        if (!haveLanded) return;
        allDisposed = true;
        CloseSoon().Forget();
    }

    async Task CloseSoon()
    {
        // Leaves the final amounts readable for a moment before the screen goes.
        await Wait.UnscaledSeconds(SecondsToRead);
        OnClose();
    }
}

public sealed class CollectCurrenciesPopupView : AutoView<ICollectCurrenciesPopupState>
{
    public ViewPanel contentPanel = new();
    public ViewPanel worldUIPanel = new();

    protected override AutoViewEventBinding[] Events => [this.Event("close_clocked", () => State.OnClose())];

    protected override void Update()
    {
        if (HasState) State.OnCheckDispose();
    }
}

/// <summary>The icons that fly to the counters.</summary>
public sealed record CollectCurrenciesDynamicWidget(CollectedCurrencies Collected, IViewPositionRegistry Counters, ScreenType ScreenType) : Widget;

public sealed class CollectCurrenciesDynamicWidgetState(UiDynamicContext dynamicContext) : BuildState<CollectCurrenciesDynamicWidget>
{
    /// <summary>
    /// An empty registry that stands in as the start when the main menu's cargo isn't there.
    /// </summary>
    readonly IViewPositionRegistry nowhere = new ViewPositionRegistry();
    int acwIndex;
    UnpositionedStackWidget? dynamicUiWidget;

    public AnimatedCurrencyWidget? CreateDelayedCurrency(UniversalCurrencyUiDynamicData data)
    {
        // Currency data that belongs to another collection gets no icon here and is left
        // untouched.
        if (!Widget.Collected.Has(data)) return null;
        if (Widget.ScreenType == ScreenType.DailyMissions)
        {
            // Start and goal both come from the open card, because this screen type shows no
            // counters.
            if (DailyMissionsPopupWidget.GlobalKey.Current is { } card)
                return new AnimatedCurrencyWidget(acwIndex++, data, card.MilestoneCurrencyStartPosition, card.MilestoneCurrency, UseFastAnimation: true);
            // No icon will play this data, so it is marked as played here.
            data.IsPlayed = true; // the card was closed meanwhile
            return null;
        }

        var start = MainMenuCargoWidget.GlobalKey.Current?.PlayerCargoCurrenciesRegistry ?? nowhere;
        return new AnimatedCurrencyWidget(acwIndex++, data, start, Widget.Counters, UseFastAnimation: false);
    }

    /// <summary>
    /// Creates the stack once and returns the same one on later builds, so a rebuild doesn't
    /// subscribe to the data again.
    /// </summary>
    protected override Widget Build(BuildContext context) =>
        dynamicUiWidget ??= new UnpositionedStackWidget { Source = dynamicContext.Get<UniversalCurrencyUiDynamicData>(Lifetime, CreateDelayedCurrency) };
}
