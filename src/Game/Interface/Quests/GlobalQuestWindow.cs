/*
 * Holds the quest page and the rank page side by side and lets the player switch between them.
 * GlobalQuestWindowState owns a child for each, while the view alone knows which tab is shown.
 * There are two ways out: Close, for the close control and the back key, reports to analytics and
 * then calls Leave; the children call Leave directly. Both end in the widget's OnClose.
 */
namespace Grellix.Game;

/// <summary>Quests and ranks on one page, in two tabs that both stay as they were left.</summary>
public sealed record GlobalQuestWindowWidget : Widget
{
    public Action? OnClose { get; init; }
}

public interface IGlobalQuestWindowState : IViewState
{
    /// <summary>Nobody sets it: the tab of the quests says so itself.</summary>
    bool GetMainQuestCanStart { get; }

    bool ShowNothingAvailable { get; }

    string? CurrentMainQuestKey { get; }

    WidgetState QuestState { get; }

    WidgetState AscendState { get; }

    void Close();
}

public sealed class GlobalQuestWindowState : ViewState<GlobalQuestWindowWidget>, IGlobalQuestWindowState
{
    readonly QuestsModel quests;
    readonly IAnalytics analytics;
    readonly ChildHolder questState, ascendState;

    public GlobalQuestWindowState(QuestsModel quests, IAnalytics analytics)
    {
        (this.quests, this.analytics) = (quests, analytics);
        questState = Child(() => new QuestReworkWindowWidget { OnClose = Leave }); // the back key may ask a tab first
        ascendState = Child(() => new AscendPopupWidget { OnClose = Leave });
    }

    public override string View => UiConstants.Views.Quests.GlobalQuestWindowView;

    public bool GetMainQuestCanStart => false;

    /// <summary>
    /// Asks the quests anew on each read; true as soon as not one is available.
    /// </summary>
    public bool ShowNothingAvailable => !quests.GetAllAvailableQuests().Any();

    public string? CurrentMainQuestKey => null;

    public WidgetState QuestState => questState.State;

    public WidgetState AscendState => ascendState.State;

    public void Close()
    {
        // Sent before leaving, and only from here: when a tab closes the page through Leave, no
        // click on the exit button is reported.
        analytics.Send(new UIInteractionAnalyticsEvent("popUp", "quests_menu", "exit-button-click", "close", false));
        Leave();
    }

    void Leave() => Widget.OnClose?.Invoke();

    /// <summary>
    /// Registered without asking for an OnClose, so the back key reaches Close, and its event is
    /// sent, even where the widget has nothing to call.
    /// </summary>
    protected override void InitState() => Context.Route?.OnBack(Lifetime, Close);
}

public sealed class GlobalQuestWindowView : AutoView<IGlobalQuestWindowState>
{
    public enum ViewState
    {
        QUESTS = 0,
        ASCEND = 1,
    }

    public ViewPanel questPanel = new(), ascendPanel = new();
    /// <summary>
    /// Kept in the view, so a new view begins with the quests. The go_to events only set this
    /// value, and shows_ranks follows it; neither child depends on it, which is why a switch leaves
    /// both as they are.
    /// </summary>
    readonly Atom<ViewState> tab = new(ViewState.QUESTS);

    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("main_quest_can_start", () => State.GetMainQuestCanStart),
        this.Variable("current_main_quest_key", () => State.CurrentMainQuestKey, "Quest_Main"),
        this.Variable("shows_ranks", () => tab.Value == ViewState.ASCEND),
    ];

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("close", () => State.Close()),
        this.Event("go_to_ascend", () => tab.Value = ViewState.ASCEND),
        this.Event("go_to_quest", () => tab.Value = ViewState.QUESTS),
    ];
}
