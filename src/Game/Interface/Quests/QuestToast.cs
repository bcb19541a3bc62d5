using System.Numerics;

namespace Grellix.Game;

/// <summary>Says at the top of the screen what to do next. A tap shows where.</summary>
public sealed record QuestReworkToastWidget : Widget
{
    public static readonly GlobalKey<QuestReworkToastState> GlobalKey = new();

    public QuestReworkToastWidget() => Key = GlobalKey;
}

public enum QuestToastState
{
    None = 0,
    In = 1,
    Out = 2,
    Done = 3,
}

public interface IQuestReworkToastState : IViewState
{
    bool IsTrackingQuest { get; }

    string QuestKey { get; }

    /// <summary>The text's name.</summary>
    string QuestDesc { get; }

    float Progress { get; }

    BigDouble Current { get; }

    BigDouble Target { get; }

    /// <summary>The same of the goal to work on. Levels of several buildings make no sum.</summary>
    BigDouble GoalCurrent { get; }

    int GoalTarget { get; }

    bool QuestIsDone { get; }

    /// <summary>A tap gives the reward.</summary>
    bool CanTake { get; }

    /// <summary>What the tap does then: some rewards wait on a page, or a film would pay more.</summary>
    string TakeText { get; }

    bool QuestIsReadyForAccept { get; }

    /// <summary>What to do.</summary>
    string Title { get; }

    /// <summary>How far it is, or what it costs.</summary>
    string Detail { get; }

    string Icon { get; }

    /// <summary>Who brings what is missing, so that nobody must know him by his name. Empty: nobody, or his picture stands there already.</summary>
    string Prey { get; }

    /// <summary>Where he can pay for his goal only that is named: the building's card says the rest.</summary>
    bool HasDetail { get; }

    bool HasPrey { get; }

    /// <summary>From 0 to 1.</summary>
    float Share { get; }

    /// <summary>Something fills up. What only has to be done has no bar.</summary>
    bool IsFilling { get; }

    QuestToastState QuestToastState { get; }

    /// <summary>Plays its entry once more. The view sets it.</summary>
    Action? OnReplay { get; set; }

    void FocusQuest();
}

public sealed class QuestReworkToastState : ViewState<QuestReworkToastWidget>, IQuestReworkToastState
{
    /// <summary>Stands there while nothing was ever followed.</summary>
    const string FirstQuest = "Quest_1";

    const int FirstStage = 1;

    /// <summary>So long after a reward, or once another quest stands there, a tap was meant for what was there before.</summary>
    const double SecondsToSee = 1.2;

    /// <summary>So long it says that something is done which has no reward of its own.</summary>
    const float SecondsOfDone = 2.5f;

    /// <summary>Who has been shown the way to a giant's den goes to the giant.</summary>
    const float AtGoal = 40;

    readonly GameData gameData;
    readonly QuestGoalsModel questGoals;
    readonly Computed<QuestGoalModel?> goalModel;
    readonly Computed<NextStep?> step;
    readonly Computed<Line> line;
    readonly Atom<bool> isThere = new(false);
    readonly Atom<Line?> done = new(null);

    StepWording? wording;
    QuestModel? before;
    NextStep? shown;
    (NextStep? Step, StepWords Words, int Caught) said;

    BigDouble purse;
    double changed = double.NegativeInfinity;

    [Inject] readonly GuidanceModel guidance = null!;
    [Inject] readonly FollowedQuest followed = null!;
    [Inject] readonly IWays ways = null!;
    [Inject] readonly PlayerNavAidSystem arrows = null!;
    [Inject] readonly ConstructionsModel constructions = null!;
    [Inject] readonly QuestGiversModel givers = null!;
    [Inject] readonly CurrenciesModel currencies = null!;
    [Inject] readonly UnitsModel units = null!;
    [Inject] readonly IAnalytics analytics = null!;

    public QuestReworkToastState(GameData gameData, QuestGoalsModel questGoals)
    {
        this.gameData = gameData;
        this.questGoals = questGoals;
        goalModel = new Computed<QuestGoalModel?>(Lifetime, () => questGoals.TryGet(QuestKey, out var found) ? found : null);
        step = new Computed<NextStep?>(Lifetime, FindStep);
        line = new Computed<Line>(Lifetime, Say);
    }

    public override string View => UiConstants.Views.Quests.QuestReworkToastView;

    // Like the rest of the screen it waits until the creature has woken up.
    public bool IsTrackingQuest => !gameData.IsPlayingGalaxySkirmora && Step is not null
        && Context.Find<IMainMenuContainerState>() is not { VisibilityState: < FirstStage };

    public string QuestKey => gameData switch
    {
        _ when gameData.IsAnyQuestTracked() => gameData.TrackedQuestKey.Value!,
        _ when gameData.IsAnyLastQuestTracked() => gameData.LastTrackedQuestKey.Value!,
        _ => FirstQuest,
    };

    public QuestGoalModel? GoalModel => goalModel.Value;

    public string QuestDesc => GoalModel?.Model.DescriptionKey ?? "";

    public float Progress => GoalModel?.Progress ?? 0;

    public BigDouble Current => GoalModel?.GoalCurrentAmountWithCargo ?? BigDouble.Zero;

    public BigDouble Target => GoalModel?.GoalTargetAmount ?? BigDouble.Zero;

    public BigDouble GoalCurrent => GoalModel?.NextGoal?.CurrentAmountWithCargo ?? BigDouble.Zero;

    public int GoalTarget => GoalModel?.NextGoal?.TargetAmount ?? 0;

    public bool QuestIsDone => Guest is null && (Step is { Kind: StepKind.HandIn } || done.Value is not null);

    public bool CanTake => Guest is null && done.Value is null && (Step is { IsClaim: true } || isThere.Value);

    public string TakeText => Step is { Mission: not null } ? UiConstants.Guidance.OPEN
        : isThere.Value && Step is { Part: var part } && questGoals.TryGet(part, out var done) && done.Model.AllowRv ? UiConstants.Guidance.CHOOSE : UiConstants.Guidance.CLAIM;

    public bool QuestIsReadyForAccept => GoalModel?.Model is { CanStart: true, IsStarted: false };

    public string Title => line.Value.Title;

    public string Detail => line.Value.Detail;

    public string Icon => line.Value.Icon;

    public string Prey => line.Value.Prey;

    public bool HasDetail => Detail.Length > 0 && !IsShort;

    public bool HasPrey => Prey.Length > 0 && !IsShort;

    public float Share => line.Value.Share ?? 0;

    public bool IsFilling => line.Value.Share is not null;

    NextStep? Step => step.Value;

    bool IsShort => Step is { Kind: StepKind.Pay, Place.Building: { Length: > 0 } building } step && Context.OpenBuilding() == building && !QuestIsDone && !CanTake && !IsInterrupted && Shown is null && Guest is null && !IsReadyHere(step);

    /// <summary>What the first row names until it is done. A wound or a full load changes only the second one.</summary>
    NextStep? Goal => IsInterrupted ? guidance.Own : Step;

    bool IsInterrupted => guidance.Own is { Kind: not StepKind.None } && (Step is { Kind: StepKind.Rest or StepKind.Warm or StepKind.Unload or StepKind.Deliver } || Step is { Kind: StepKind.Buy } && guidance.IsForLevel);

    /// <summary>The player has been shown the way to something else. Until he comes there the second row speaks of that, but a reward beside it would seem to belong to it.</summary>
    StepPlace? Shown => !CanTake && Guest is null && arrows.Shown is { } place && guidance.Next == guidance.Own && !(guidance.Target is { } goal && (goal.Key == place.Key || place.Unit.Length == 0 && goal.Unit.Length > 0 && Vector3.Distance(goal.Position, place.Position) < AtGoal)) ? place : null;

    /// <summary>Somebody rare, to whom the pointer leads.</summary>
    UnitModel? Guest => guidance.Guest is { Length: > 0 } guest ? units.Get(guest) : null;

    /// <summary>So long it stays.</summary>
    static string SayTimeOf(UnitModel guest) => guest.HasLifetime && TimeSpan.FromSeconds(Math.Ceiling(guest.CurrentLifetime)) is var left ? $"{left:m\\:ss}" : "";

    StepWording Wording => wording ??= new StepWording(questGoals, currencies);

    public QuestToastState QuestToastState =>
        gameData.IsPlayingGalaxySkirmora ? QuestToastState.None : !IsTrackingQuest ? QuestToastState.Out : QuestIsDone ? QuestToastState.Done : QuestToastState.In;

    public Action? OnReplay { get; set; }

    /// <summary>He stands at the home that takes it, whatever else he is out for.</summary>
    NextStep? ToTakeHere => Context.OpenBuilding() is { Length: > 0 } home && constructions.TryGet(home, out var building) && building.AdditionalWorldUIKeys.Contains(CoreConstants.WorldUIKeys.BASE)
        && givers.Get(home) is { Notice: QuestNotice.CanFinish, Quest: { } done } && guidance.StepOf(done.QuestKey) is { Kind: StepKind.HandIn } step ? step : null;

    /// <summary>While a page lies over it, it stays as it is, unless he spends there what it speaks of: then it would name an old price. A wait goes on.</summary>
    NextStep? FindStep()
    {
        if (shown is not null && guidance.IsBetweenGoals) return shown; // a page may open just then, and would keep what is next only for this moment
        if (shown is { Kind: not StepKind.Wait } && Context.IsCovered() && purse <= (purse = PurseFor(shown))) return shown;
        shown = guidance.Next is { IsClaim: true } claim ? claim : ToTakeHere ?? guidance.Next;
        purse = PurseFor(shown);
        return shown;
    }

    BigDouble PurseFor(NextStep? step) => currencies.TryGet(step?.Prices?.Keys.FirstOrDefault() ?? step?.Currency ?? "", out var currency) ? currency.Amount : BigDouble.Zero;

    Line Say() => Step is not { } step || Goal is not { } goal ? new("")
        : Shown is { } shown ? new(Wording.TitleInLine(goal), StepWording.WayTo(shown), goal.Icon, shown.Key == goal.Icon ? "" : shown.Key)
        : Guest is null && done.Value is { } isDone ? isDone
        : Guest is { } rare && goal.Kind == StepKind.HandIn ? new(StepWording.LineOf(new(StepTexts.HUNT, rare.Key)), SayTimeOf(rare), rare.Key) // what is done can wait for him
        : Guest is { } guest ? new(Wording.TitleInLine(goal), $"{StepWording.LineOf(new(StepTexts.HUNT, guest.Key))} {SayTimeOf(guest)}".TrimEnd(), goal.Icon, guest.Key)
        : IsInterrupted ? new(Wording.TitleInLine(goal), Wording.TitleOf(step), goal.Icon, step.Icon == goal.Icon ? "" : step.Icon)
        : new(Wording.TitleInLine(step), DetailOf(step), step.Icon, step.Place is { Unit: { Length: > 0 } unit } && unit != step.Icon ? unit : "", step.Share);

    string DetailOf(NextStep step) => CanTake ? Wording.RewardOf(step)
        : step is { Kind: not StepKind.Earn, Place: { } place } && step == guidance.Next && guidance.Target is { Key.Length: > 0 } target && target.Key != place.Key ? StepWording.WayThrough(target)
        : IsReadyHere(step) ? LocalizationService.Localize(UiConstants.Guidance.READY_HERE)
        : Wording.DetailInLine(step);

    /// <summary>He stands where he can grow now.</summary>
    bool IsReadyHere(NextStep step) => step is { Kind: StepKind.Pay, Hint.Key: StepTexts.READY, Place.Building: { Length: > 0 } building } && Context.OpenBuilding() == building;

    protected override void InitState()
    {
        Frame.On(FrameStep.Interface, Lifetime, () => isThere.Value = Step is { Hint.Key: not StepTexts.TAKES } step && QuestGuide.IsWhereItIsHandedIn(step)); // a repair only begins
        Reaction.On(Lifetime, () => CanTake && Step is { Mission: null, Part: var part } && questGoals.TryGet(part, out _) ? part : "", static part =>
        {
            if (part.Length > 0) World.Default.Execute(new PromiseQuestRewardsCommand(part));
        });
        Reaction.On(Lifetime, () => Step is { Kind: StepKind.HandIn, IsClaim: false, Part: var part } ? part : "", part =>
        {
            if (part.Length > 0) OnReplay?.Invoke();
        });
        Reaction.On(Lifetime, () => Goal, Notice);
        World.Default.Events<ConstructionUpgradedEvent>().Subscribe(Lifetime, levels =>
        {
            foreach (var level in levels) NoticeSite(constructions.Get(level.constructionKey));
        });
        Reaction.On(Lifetime, () => followed.Quest, quest =>
        {
            if (before is not null && !followed.IsChosen) changed = Clock.UnscaledTime;
            if (before is { IsFinished: false } && quest is not null && !followed.IsChosen) OnReplay?.Invoke();
            before = quest;
        });
    }

    /// <summary>What he has just been told to do, if he has done it. A quest that wanted just this says so itself, others wait for a moment.</summary>
    void Notice(NextStep? now)
    {
        var (before, task, caught) = said;
        said = (now, now is null ? default : StepWording.NextLevelOf(now) ?? now.Task, now is { Kind: StepKind.Meet } ? units.Get(now.About).CaughtCount : 0);
        if (before is null || now is null || said.Words == task) return;
        if (now.Kind == StepKind.HandIn && !(task.Key == StepTexts.LEVEL && questGoals.TryGet(now.Part, out var ended) && !ended.Goals.Exists(goal => goal.Key == task.About)))
        {
            done.Value = null;
            return;
        }

        var words = before switch
        {
            { Kind: StepKind.Meet } when units.Get(before.About).CaughtCount > caught => new StepWords(StepTexts.HUNT, before.About),
            { Kind: not StepKind.HandIn } when task.Key is StepTexts.BUILD or StepTexts.LEVEL && constructions.TryGet(task.About, out var building) && building.Lvl >= Math.Max(task.Number, 1) => task,
            _ => default,
        };
        if (words.Key is not null) SayDone(new(StepWording.DoneOf(words), StepWording.BroughtBy(words), before.Icon)).Forget();
    }

    /// <summary>For the level that he has bought another building has waited. He reads so, whatever he is out for.</summary>
    void NoticeSite(ConstructionModel bought)
    {
        var words = new StepWords(StepTexts.LEVEL, bought.Key, bought.Lvl);
        if (Goal is not { Kind: StepKind.HandIn } && StepWording.BroughtBy(words) is { Length: > 0 } news && constructions.AllValues.Exists(site => site is { Lvl: 0, IsActive: true } && site.Def.buildCondition?.Expression == $"{bought.Key}_Level >= {bought.Lvl}"))
            SayDone(new(StepWording.DoneOf(words), news, bought.Key)).Forget();
    }

    async Task SayDone(Line line)
    {
        done.Value = line;
        OnReplay?.Invoke();
        await Wait.Seconds(SecondsOfDone);
        if (!Lifetime.IsEnded && done.Value == line) done.Value = null;
    }

    public void FocusQuest()
    {
        if (CanTake) changed = Clock.UnscaledTime;
        else if (Clock.UnscaledTime < changed + SecondsToSee) return;
        analytics.Send(new QuestAnalyticsEvent(gameData.TrackedQuestKey.Value, QuestAnalyticsEvent.Action.directions_helper_main, gameData.TrackedQuestId.Value));
        if (Guest is null && Step is { } ready && IsReadyHere(ready))
        {
            World.Default.InitiateFlowOfTap(new HeroEvolutionFlow(ready.About)).Forget();
            return;
        }

        if (Guest is null && Step is { Kind: StepKind.Pay, Place.Building: { Length: > 0 } building } && Context.OpenBuilding() == building && CostButtonState.PointAt(building)) return; // he stands there
        if ((Guest is { } guest ? new(StepKind.Hunt, "", guest.Key) { Place = new(ways.Here, 0, Unit: guest.Key) } : Step) is { } step) QuestGuide.LeadTo(step);
    }

    /// <summary>The same tap, as long as it gives something.</summary>
    public void TakeReward()
    {
        if (CanTake) FocusQuest();
    }

    /// <summary>All that stands there speaks of one thing.</summary>
    readonly record struct Line(string Title, string Detail = "", string Icon = "", string Prey = "", float? Share = null);
}

public sealed class QuestReworkToastView : AutoView<IQuestReworkToastState>
{
    bool isTaking;

    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("quest_progress", () => State.Progress, 0.4f),
        this.Variable("quest_current", () => State.Current),
        this.Variable("quest_target", () => State.Target),
        this.Variable("quest_toast_anim_state", () => (int)State.QuestToastState, 1),
    ];

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("focus_quest", () => State.FocusQuest()),
        this.EventInvoker("replay", replay => State.OnReplay = replay),
    ];

    /// <summary>Behind a reward, and behind the page to which that leads, it would still offer what he takes there.</summary>
    protected override void Update()
    {
        isTaking = App.Current.Navigator is { Count: > 1 } pages && (isTaking || pages.Top.Name == NavigatorRoutes.DropsMenu);
        Element.Opacity = isTaking ? 0 : 1;
    }
}
