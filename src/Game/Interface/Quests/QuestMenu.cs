namespace Grellix.Game;

/// <summary>All quests of a giver, a card each. One that is alone gets a large window.</summary>
/// <param name="QuestKeys">The quests to be shown.</param>
/// <param name="QuesterKey">The building that gives them.</param>
public sealed record QuestMenuWidget(IReadOnlyList<string> QuestKeys, string QuesterKey) : Widget
{
    /// <summary>Comes into view.</summary>
    public string? FirstSeen { get; init; }

    public Action? OnClose { get; init; }
}

public sealed class QuestMenuState : BuildState<QuestMenuWidget>
{
    const int FramesToAppear = 20;

    readonly ScrollController scrolling = new();
    bool isClosed;

    [Inject] readonly QuestsModel quests = null!;
    [Inject] readonly QuestGoalsModel questGoals = null!;
    [Inject] readonly ConstructionsModel constructions = null!;
    [Inject] readonly World world = null!;
    [Inject] readonly IAdvertising advertising = null!;
    [Inject] readonly IAnalytics analytics = null!;

    protected override void InitState()
    {
        if (Widget.FirstSeen is { } key) ShowCard(key).Forget();
    }

    protected override Widget Build(BuildContext context)
    {
        var main = Widget.QuestKeys.FirstOrDefault(key => quests.Get(key).IsMainQuestAtQuester);
        if (main is null && Widget.QuestKeys is [var only]) return BuildWindow(only);

        return new PopupWidget($"{Widget.QuesterKey}_Title")
        {
            OnClose = Close,
            Content = new ColumnWidget
            {
                Gap = 20,
                Children =
                [
                    main is null ? new EmptyWidget() : BuildCard(main),
                    QuestTiles.List(main is null ? [.. Widget.QuestKeys.Select(BuildCard)] : [.. FindParts(main)], scrolling),
                ],
            },
        };
    }

    /// <summary>Those whose turn it is. One that can't be sought yet has no card, but says what comes first.</summary>
    IEnumerable<Widget> FindParts(string main)
    {
        var parts = (from piece in QuestGuide.PiecesOf(questGoals.Get(main))
                     let part = piece.Goal.Key
                     let quest = questGoals.Get(part) is { Goals: [{ Type: GoalType.Quest, Key: var only }] } ? only : part
                     select (Part: part, Quest: quest, IsDue: !piece.IsDone && QuestGuide.HasTurn(piece.Goal))).ToList();
        return
        [
            .. Widget.QuestKeys.Where(key => key != main && !parts.Exists(part => part.Quest == key && !part.IsDue)).Select(BuildCard),
            .. from one in parts where one.IsDue && !Widget.QuestKeys.Contains(one.Quest) select new QuestPartWidget(one.Part, one.Quest) { Key = one.Part, IsNameOnly = true, OnShow = () => Show(one.Part) },
        ];
    }

    PopupWidget BuildWindow(string key) => new(quests.Get(key).TitleKey)
    {
        // Who hasn't taken it yet, or can hand it in, uses the window's own buttons.
        ShowClose = quests.Get(key).IsStarted && !questGoals.Get(key).CanFinish,
        OnClose = CloseWindow,
        Content = new QuestWindowWidget(key) { OnClose = CloseWindow },
    };

    Widget BuildCard(string key) => constructions.TryGet(quests.Get(key).ConstructionFinish, out var building) && building.FeatureType == FeatureType.Winter
        ? new QuestWinterWidget(key) { Key = key, OnShow = () => Show(key) }
        : new QuestRocketWidget(key) { Key = key, OnClose = CloseIfAllIsTaken, OnShow = () => Show(key), OnShowPart = Show };

    void Show(string key)
    {
        Close();
        QuestGuide.LeadTo(questGoals.Get(key));
    }

    /// <summary>Whoever has claimed one reward finds the next one below it.</summary>
    void CloseIfAllIsTaken()
    {
        if (!Widget.QuestKeys.Any(key => quests.Get(key) is { IsFinished: false, IsMainQuestAtQuester: false } && questGoals.Get(key).CanFinish)) Close();
    }

    void CloseWindow()
    {
        if (isClosed) return;
        advertising.ShowInterstitial(Widget.QuesterKey).Forget();
        analytics.Send(new DialogueAnalyticsEvent("popUp", $"QUEST_{Widget.QuesterKey}", "close_button", "closed"));
        Close();
    }

    void Close()
    {
        if (isClosed) return;
        isClosed = true;
        world.TakeQuests(Widget.QuesterKey);
        world.InitiateFlowOfTap(new QuestFocusUnitFlow()).Forget();
        Widget.OnClose?.Invoke();
    }

    async Task ShowCard(string key)
    {
        for (var i = 0; i < FramesToAppear && !Lifetime.IsEnded; i++)
        {
            await Wait.NextFrame();
            if (scrolling.ScrollTo(key, seconds: 1)) return;
        }
    }
}

/// <summary>Opens the menu of a building that gives quests.</summary>
public readonly record struct OpenQuestFlow(string QuesterKey) : IFlow;

public sealed class OpenQuestFlowRunner(QuestsModel quests, QuestGoalsModel questGoals) : IFlowRunner<OpenQuestFlow>
{
    public async Task Execute(FlowContext context, OpenQuestFlow flow)
    {
        // The list opens it from other places, too.
        var shown = quests.AllValues.FindAll(quest => quest.IsEnabled && (quest.ConstructionStart == flow.QuesterKey || quest.ConstructionFinish == flow.QuesterKey)
            && ((quest.ShowAlways && (quest.IsMainQuest || !quest.IsFinished)) || (!quest.IsFinished && (quest.IsActive || quest.IsMainQuestAtQuester) && IsHere(quest))));
        // What is made of other quests stands aside for all that can be worked on. Alone it is what the sign has promised.
        if (shown.FindAll(quest => quest.ShowAlways || quest.IsMainQuestAtQuester || QuestGuide.IsShown(questGoals.Get(quest.QuestKey))) is { Count: > 0 } workable) shown = workable;
        shown = [.. shown.OrderByDescending(quest => questGoals.Get(quest.QuestKey).CanFinish)];
        if (shown.Count == 0) return; // its frame would be empty
        var running = shown.FindLast(static quest => quest is { IsInProgress: true, IsMainQuest: false, IsMainQuestAtQuester: false });
        await NavigatorRoutes.PushQuestMenu(context.RootNavigator, [.. shown.Select(static quest => quest.QuestKey)], flow.QuesterKey, running?.QuestKey);

        bool IsHere(QuestModel quest) => (quest.IsStarted ? quest.ConstructionFinish : quest.ConstructionStart) == flow.QuesterKey;
    }
}
