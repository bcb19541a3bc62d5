using System.Globalization;
using System.Numerics;
using Grellix.Engine.Templates;
using SkiaSharp;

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

    /// <summary>What the tap does then: some rewards wait on a page.</summary>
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

    /// <summary>A building's card is open that has nothing to do with it. Then it only names the goal.</summary>
    bool StepsBack { get; }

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

    /// <summary>So long he reads that something is done which has no reward of its own, while nothing lies over it.</summary>
    const float SecondsOfDone = 2.5f;

    /// <summary>Before he reads the next price he tries what he has bought: until his next catch, or so long.</summary>
    const float SecondsToTry = 15;

    /// <summary>After that it is no news any more.</summary>
    const double SecondsOfNews = 10;

    readonly GameData gameData;
    readonly QuestGoalsModel questGoals;
    readonly Computed<QuestGoalModel?> goalModel;
    readonly Computed<NextStep?> step;
    readonly Computed<Line> line;
    readonly Atom<bool> isThere = new(false);
    readonly Atom<StepWords?> done = new(null);

    /// <summary>The quests that he can do, and that aren't done yet.</summary>
    string[] open = [];

    /// <summary>What he has done and hasn't read yet. The first one stands there if <see cref="done"/> does.</summary>
    readonly List<(StepWords Words, double At)> successes = [];

    StepWording? wording;
    QuestModel? before;
    NextStep? shown;
    (NextStep? Step, int Caught) said;

    /// <summary>The line names only the land, which he has never seen.</summary>
    bool isSentToSnow;

    /// <summary>The reward that he has read at a home, and what he was out for then.</summary>
    (NextStep? Step, QuestModel? Goal) offered;

    float read;

    /// <summary>So many he had caught when he began to read it.</summary>
    int caughtBefore;

    /// <summary>What it has brought him.</summary>
    string gained = "";

    Predicate<(StepWords Words, double At)>? isOver;

    BigDouble purse;
    double changed = double.NegativeInfinity;

    [Inject] readonly GuidanceModel guidance = null!;
    [Inject] readonly FollowedQuest followed = null!;
    [Inject] readonly IWays ways = null!;
    [Inject] readonly PlayerNavAidSystem arrows = null!;
    [Inject] readonly Warmth warmth = null!;
    [Inject] readonly PartFoundSystem parts = null!;
    [Inject] readonly ConstructionsModel constructions = null!;
    [Inject] readonly ConstructionsProgressModel builds = null!;
    [Inject] readonly QuestGiversModel givers = null!;
    [Inject] readonly QuestsModel quests = null!;
    [Inject] readonly CurrenciesModel currencies = null!;
    [Inject] readonly UnitsModel units = null!;
    [Inject] readonly BotsModel bots = null!;
    [Inject] readonly InvestigationsModel investigations = null!;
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

    /// <summary>For a moment it names what he has just done, with a tick. Nothing is to be taken for it.</summary>
    public bool SaysSuccess => Guest is null && done.Value is not null;

    public bool QuestIsDone => Guest is null && done.Value is null && Step is { Kind: StepKind.HandIn };

    public bool CanTake => Guest is null && done.Value is null && Step is { Kind: StepKind.HandIn } step && (step.IsClaim ? !ways.IsInFight : isThere.Value) && !parts.IsBuiltInByItself(step.Part);

    public string TakeText => Step is { Mission: not null } ? UiConstants.Guidance.OPEN : questGoals.TryGet(Step?.Part ?? "", out var done) && QuestGuide.HasChoice(done) ? UiConstants.Guidance.CHOOSE : Step is { Part: var part } && Wording.SayGiven(part).Length > 0 ? UiConstants.PopupButtonKeys.HAND_IN : UiConstants.Guidance.CLAIM;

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

    bool IsShort => Step is { Kind: StepKind.Pay, Place.Building: { Length: > 0 } building } step && Context.OpenBuilding() == building && !QuestIsDone && !CanTake && !IsInterrupted && Shown is null && Guest is null && ReadyHere(step) is null;

    /// <summary>What he can take, has just done or needs at once is read all the same.</summary>
    public bool StepsBack => Context.OpenBuilding() is { Length: > 0 } open && Asks(open) && Step is { } step && !QuestIsDone && !CanTake && !SaysSuccess
        && step.Kind is not (StepKind.Rest or StepKind.Warm) && guidance.Target?.Key != open && !IsAbout(Shown ?? step.Place, open) && !IsAbout(Goal?.Place, open) && step.About != open && Goal?.About != open;

    /// <summary>One at its top level has only a small sign.</summary>
    bool Asks(string building) => !constructions.TryGet(building, out var model) || !model.CanBeUpgraded || !model.AtMaxLvl;

    static bool IsAbout(StepPlace? place, string building) => place?.Building == building;

    /// <summary>What the first row names until it is done. A wound or a full load changes only the second one. What he carries for somebody else is no part of it.</summary>
    NextStep? Goal => IsInterrupted ? guidance.Own : Step;

    bool IsInterrupted => guidance.Own is { Kind: not StepKind.None, IsClaim: false } && Step is { Kind: StepKind.Rest or StepKind.Warm or StepKind.Unload } or { Task.Key: StepTexts.STRONGER };

    /// <summary>The player has been shown the way to something else. Until he comes there the line speaks only of that, but a reward comes first.</summary>
    StepPlace? Shown => !CanTake && Guest is null ? guidance.Asked : null;

    /// <summary>Somebody rare, to whom the pointer leads. What is done can wait for him. Beside any other goal he would read as a part of it.</summary>
    UnitModel? Guest => Goal is { Kind: StepKind.HandIn } && guidance.Guest is { Length: > 0 } guest ? units.Get(guest) : null;

    /// <summary>How far he is with a giant, or how long the guest stays.</summary>
    static string SayStateOf(UnitModel guest) => SayHealthOf(guest) is { Length: > 0 } health ? health : guest.HasLifetime && TimeSpan.FromSeconds(Math.Ceiling(guest.CurrentLifetime)) is var left ? $"{left:m\\:ss}" : "";

    /// <summary>Of a giant who comes singly: how far he is. Nothing: nobody has hurt him yet.</summary>
    static string SayHealthOf(UnitModel giant) => giant is { IsGiant: true, IsPrize: true } && giant.ActiveUnitZones.FirstOrDefault(static ring => ring.Data.Wound.Value > 0) is { } ring
        ? string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize(UiConstants.Guidance.HEALTH_LEFT), LocalizationService.Localize(giant.Key), ring.HealthLeft) : "";

    StepWording Wording => wording ??= new StepWording(questGoals, currencies);

    public QuestToastState QuestToastState =>
        gameData.IsPlayingGalaxySkirmora ? QuestToastState.None : !IsTrackingQuest ? QuestToastState.Out : QuestIsDone ? QuestToastState.Done : QuestToastState.In;

    public Action? OnReplay { get; set; }

    /// <summary>He stands at the home that takes it, whatever else he is out for. What he can pay there for his goal comes first, and whoever only passes by with something for another building goes on with that.</summary>
    NextStep? ToTakeHere => guidance.Next is { Kind: StepKind.Pay, Place.Building: { Length: > 0 } paid } && Context.OpenBuilding() == paid ? null : Context.OpenBuilding() is { Length: > 0 } home && constructions.TryGet(home, out var building) && building.AdditionalWorldUIKeys.Contains(CoreConstants.WorldUIKeys.BASE)
        && givers.Get(home) is { Notice: QuestNotice.CanFinish, Quest: { } done } && guidance.StepOf(done.QuestKey) is { Kind: StepKind.HandIn } step && !(guidance.Own is { Kind: StepKind.HandIn, IsClaim: false } own && own.Part != step.Part) ? step : null;

    /// <summary>One tap gives it anywhere, so it stays until he has it or chooses another goal. Only what he needs at once, or has asked for, comes before it.</summary>
    NextStep? Offered => offered is ({ IsClaim: true } step, var goal) && questGoals.TryGet(step.Part, out var done) && done.CanHandInAnywhere && !(followed.IsChosen && followed.Quest != goal)
        && guidance is { Asked: null, Next: not { Kind: StepKind.Rest or StepKind.Warm } } ? step : null;

    /// <summary>While a page lies over it, it stays as it is, unless he spends there what it speaks of: then it would name an old price. What is done there says so at once, and a wait goes on.</summary>
    NextStep? FindStep()
    {
        if (shown is not null && guidance.IsBetweenGoals) return shown; // a page may open just then, and would keep what is next only for this moment
        if (shown is { Kind: not StepKind.Wait } && Context.IsCovered() && !guidance.IsReached(shown) && purse <= (purse = PurseFor(shown))) return shown;
        if (guidance.Next is { IsClaim: true } claim) shown = claim;
        else if (ToTakeHere is { } here) (shown, offered) = (here, (here, followed.Quest));
        else shown = Offered ?? guidance.Next;
        purse = PurseFor(shown);
        return shown;
    }

    BigDouble PurseFor(NextStep? step) => currencies.TryGet(step?.Prices?.Keys.FirstOrDefault() ?? step?.Currency ?? "", out var currency) ? currency.Amount : BigDouble.Zero;

    Line Say() => Step is not { } step || Goal is not { } goal ? new("")
        : Guest is null && done.Value is { } isDone ? new(StepWording.LineOf(isDone), isDone.Key == StepTexts.DONE ? LocalizationService.Localize(UiConstants.Guidance.REWARD_IN_LIST) : IsToTry ? gained : AfterThis, "done")
        : Shown is { } fire && warmth.IsAt(fire) ? new(Wording.TitleInLine(goal), StepWording.WayTo(fire), goal.Icon, fire.Key == goal.Icon ? "" : fire.Key) // he only warms himself on the way
        : Shown is { } shown ? new(arrows.IsToSell ? StepWording.SellAt(shown.Key) : StepWording.WayTo(shown), LocalizationService.Localize(UiConstants.Guidance.BACK), shown.Key)
        : Guest is { } guest ? new(StepWording.LineOf(new(StepTexts.HUNT, guest.Key)), SayStateOf(guest), guest.Key)
        : IsInterrupted && goal.Kind == StepKind.HandIn && units.TryGet(ways.Guest, out var boss) && boss.Def.isBoss ? new(StepWording.LineOf(new(StepTexts.HUNT, boss.Key)), Wording.TitleOf(step), boss.Key, step.Icon) // the fight goes on
        : IsInterrupted ? new(Wording.TitleInLine(goal), Wording.TitleOf(step), goal.Icon, step.Icon == goal.Icon ? "" : step.Icon)
        : new(TitleOf(step), DetailOf(step), step.Icon, step.Place is { Unit: { Length: > 0 } unit } && unit != step.Icon ? unit : "", step.Share);

    /// <summary>One tap takes all that is done, and its reward stands below.</summary>
    string TitleOf(NextStep step) => (CanTake || step.IsClaim) && step.Mission is null && World.Default.ListTaken(step).Count is > 1 and var done ? StepWording.SayDone(done) : Wording.TitleInLine(step);

    /// <summary>What comes next is another price, for which he has to go somewhere. So he first reads what he has got for this one.</summary>
    bool IsToTry => done.Value is not null && gained.Length > 0 && guidance is { Asked: null, AfterReward: null, Next: { Kind: StepKind.Earn or StepKind.Pay } next }
        && next.Place?.Building != Context.OpenBuilding();

    string AfterThis => guidance.Asked is null && (guidance.AfterReward ?? guidance.Next) is { Kind: not StepKind.HandIn } after ? Wording.SayNext(after) : "";

    string DetailOf(NextStep step) => step.IsClaim && ways.IsInFight ? LocalizationService.Localize(UiConstants.Guidance.REWARD_LATER)
        : CanTake && questGoals.TryGet(step.Part, out var done) && QuestGuide.HasChoice(done) ? QuestGuide.SayChoice(done, Wording.RewardOf(step, [step.Part]))
        : CanTake || step.IsClaim || step.Kind == StepKind.HandIn && parts.IsBuiltInByItself(step.Part) ? Wording.RewardOf(step, step.Mission is null ? World.Default.ListTaken(step) : [])
        : step is { Kind: not StepKind.Earn, Place: { } place } && step == guidance.Next && guidance.Target is { Key.Length: > 0 } target && target.Key != place.Key ? StepWording.WayThrough(target, place)
        : ReadyHere(step) is { } ready ? LocalizationService.Localize(ready.NeedsTap ? UiConstants.Guidance.READY_HERE : UiConstants.Guidance.READY_BY_ITSELF)
        : ShopHere(step) is { } shop ? string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize(UiConstants.Guidance.TAP_HERE), LocalizationService.Localize(shop))
        : step is { Count.Target: <= 1, Place.Unit: { Length: > 0 } prey } && SayHealthOf(units.Get(prey)) is { Length: > 0 } health ? health
        : Wording.DetailInLine(step);

    /// <summary>He stands where he can grow now, or where that begins.</summary>
    ConstructionProgressModel? ReadyHere(NextStep step) =>
        step is { Kind: StepKind.Pay, Hint.Key: StepTexts.READY, Place.Building: { Length: > 0 } building } && Context.OpenBuilding() == building && builds.TryGet(building, out var build) ? build : null;

    /// <summary>He stands where he can buy it, and only has to open that.</summary>
    string? ShopHere(NextStep step) => step is { Kind: StepKind.Buy, Prices: not null, Place.Building: { Length: > 0 } building } && Context.OpenBuilding() == building ? building : null;

    protected override void InitState()
    {
        Frame.On(FrameStep.Interface, Lifetime, () => isThere.Value = Step is { Hint.Key: not StepTexts.TAKES } step && QuestGuide.IsWhereItIsHandedIn(step)); // a repair only begins
        Reaction.On(Lifetime, () => CanTake && Step is { Mission: null, Part: var part } && questGoals.TryGet(part, out _) ? part : "", part =>
        {
            if (part.Length > 0) World.Default.Execute(new PromiseQuestRewardsCommand(part));
            else if (before is not null) changed = Clock.UnscaledTime;
        });
        Reaction.On(Lifetime, () => Step is { Kind: StepKind.HandIn, IsClaim: false, Part: var part } ? part : "", part =>
        {
            if (part.Length > 0) OnReplay?.Invoke();
        });
        Frame.On(FrameStep.Interface, Lifetime, SaySuccess);
        Reaction.On(Lifetime, () => Goal, Notice);
        Reaction.On(Lifetime, () => string.Join(' ', quests.GetAllAvailableQuests().Where(quest => !questGoals.Get(quest.QuestKey).CanClaimInList).Select(static quest => quest.QuestKey)), NoticeDone);
        World.Default.Events<ConstructionUpgradedEvent>().Subscribe(Lifetime, levels =>
        {
            foreach (var level in levels)
                if (constructions.Get(level.constructionKey) is var building) Succeed(new(building.Lvl > 1 ? StepTexts.LEVEL : StepTexts.BUILD, building.Key, building.Lvl));
        });
        Reaction.On(Lifetime, () => followed.Quest, quest =>
        {
            if (before is not null && !followed.IsChosen) changed = Clock.UnscaledTime;
            if (before is { IsFinished: false } && quest is not null && !followed.IsChosen) OnReplay?.Invoke();
            before = quest;
        });
    }

    /// <summary>He has met whom the news named, bought the crab that he was told to buy, or started the research. Levels say so themselves.</summary>
    void Notice(NextStep? now)
    {
        var (before, caught) = said;
        var wasSentToSnow = isSentToSnow;
        isSentToSnow = now is not null && StepWording.IsInNewSnow(now);
        if (wasSentToSnow && !isSentToSnow && ways.Land == CoreConstants.LocationZones.WINTER) Succeed(new(StepTexts.SNOW));
        said = (now, now is { Kind: StepKind.Meet } ? units.Get(now.About).CaughtCount : 0);
        if (before is { Kind: StepKind.Meet } && now != before && units.Get(before.About).CaughtCount > caught) Succeed(new(StepTexts.HUNT, before.About));
        else if (before is { Task.Key: StepTexts.HIRE } && bots.CatchersCount > 0) Succeed(before.Task);
        else if (before is { Task.Key: StepTexts.RESEARCH or StepTexts.TRY, About: var about }
            && investigations.AllValues.Find(research => research.IsActive && (research.ConstructionKey == about || research.UpgradeKeys.Contains(about))) is { } begun) Succeed(new(StepTexts.RUNS, begun.FirstUpgradeModel.UpgradeDisplayKey));
    }

    /// <summary>He has gathered all that a quest wants, and the line doesn't offer its reward at once. Levels and upgrades say so themselves.</summary>
    void NoticeDone(string now)
    {
        var before = open;
        open = now.Split(' ');
        foreach (var key in before.Except(open))
            if (questGoals.TryGet(key, out var quest) && quest.CanClaimInList && quest.Goals.TrueForAll(static goal => goal.Type == GoalType.Currency) && (followed.IsChosen || !quest.CanHandInAnywhere || quest.Given.Count > 0)) Succeed(new(StepTexts.DONE, quest.Model.DescriptionKey));
    }

    /// <summary>Of several levels of a building that he buys at once he reads the last one.</summary>
    void Succeed(StepWords words)
    {
        if (successes.RemoveAll(one => one.Words.Key != StepTexts.HUNT && one.Words.About == words.About) > 0) done.Value = null;
        successes.Add((words, Clock.Time));
    }

    /// <summary>One after the other, each until he has read it. A reward that stands there for just this says so itself, and all others wait. Whoever was away meanwhile has other things to do.</summary>
    void SaySuccess()
    {
        if (successes.Count == 0) return;
        if (successes.RemoveAll(isOver ??= one => Clock.Time > one.At + SecondsOfNews || IsSaidByReward(one.Words)) > 0) done.Value = null;
        if (successes.Count == 0 || Context.IsCovered() || Showing.IsViewAway || Guest is not null) return;
        if (done.Value is null) read = 0;
        else if ((read += Clock.UnscaledDeltaTime) < SecondsOfDone || read < SecondsToTry && successes.Count == 1 && IsToTry && CountCaught() == caughtBefore) return;
        else
        {
            done.Value = null;
            successes.RemoveAt(0);
        }

        if (successes is not [var (words, _), ..]) return;
        gained = StepWording.GainedBy(words);
        (done.Value, read, caughtBefore) = (words, 0, CountCaught());
        if (words.Key == StepTexts.DONE) OnReplay?.Invoke();
    }

    int CountCaught()
    {
        var count = 0;
        foreach (var unit in units.AllValues) count += unit.CaughtCount;
        return count;
    }

    bool IsSaidByReward(StepWords words)
    {
        if (Step is not { Kind: StepKind.HandIn, Part: var part } || !questGoals.TryGet(part, out var ended)) return false;
        if (ended.Model.DescriptionKey == words.About) return true;
        foreach (var goal in ended.Goals)
            if (goal.Key == words.About) return true;
        return false;
    }

    public void FocusQuest()
    {
        if (CanTake) changed = Clock.UnscaledTime;
        else if (Showing.IsFilm || Clock.UnscaledTime < changed + SecondsToSee) return; // he taps a film away
        analytics.Send(new QuestAnalyticsEvent(gameData.TrackedQuestKey.Value, QuestAnalyticsEvent.Action.directions_helper_main, gameData.TrackedQuestId.Value));
        if (Shown is not null) arrows.TurnBack();
        if (Step is { } ready && ReadyHere(ready) is not null)
        {
            World.Default.InitiateFlowOfTap(new HeroEvolutionFlow(ready.About)).Forget();
            return;
        }

        if (Step is { } purchase && ShopHere(purchase) is { } shop)
        {
            World.Default.InitiateFlowOfTap(new OpenConstructionFlow(shop)).Forget();
            return;
        }

        if (Step is { Kind: StepKind.Pay, Place.Building: { Length: > 0 } building } && Context.OpenBuilding() == building && CostButtonState.PointAt(building)) return; // he stands there
        if ((Guest is { } guest ? new(StepKind.Hunt, "", guest.Key) { Place = new(ways.Here, 0, Unit: guest.Key) } : Step is { IsClaim: true } && ways.IsInFight ? guidance.AfterReward : Step) is { } step) QuestGuide.LeadTo(step);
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
    const float Corner = 40;

    [ThreadStatic] static Element? line;

    bool isTaking;

    /// <summary>Where it can be read now. None: a page lies over it, or it says nothing.</summary>
    public static (SKRect Box, float Corner)? Place
    {
        get
        {
            if (line is not { Layer: not null, IsShown: true, Opacity: > 0 } || App.Current.Navigator is not { Count: 1 }) return null;
            var (start, end) = (line.ToCanvas(default), line.ToCanvas(new Vector2(line.Bounds.Width, line.Bounds.Height)));
            return (new SKRect(start.X, start.Y, end.X, end.Y), Corner);
        }
    }

    protected override void Activate()
    {
        base.Activate();
        line = Element;
    }

    protected override void Deactivate()
    {
        if (line == Element) line = null;
        base.Deactivate();
    }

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
