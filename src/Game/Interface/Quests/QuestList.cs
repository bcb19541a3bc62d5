using System.Globalization;
using System.Numerics;

namespace Grellix.Game;

/// <summary>The big aim, and below it all that can be done now.</summary>
public sealed record QuestReworkWindowWidget : Widget
{
    public Action? OnClose { get; init; }
}

public interface IQuestReworkWindowState : IViewState
{
    bool GetMainQuestCanStart { get; }

    bool ShowNothingAvailable { get; }

    /// <summary>What the quests are for, or a page beside them that he has yet to open.</summary>
    string About { get; }

    /// <summary>What the line at the top says, if no quest of the list has these words. Empty: one has.</summary>
    string OtherStep { get; }

    bool HasOtherStep { get; }

    /// <summary>What he can look forward to. Empty as long as the rocket is the big aim: then each day has its own. Nor does it repeat what a quest says.</summary>
    string Tomorrow { get; }

    /// <summary>The big aim, or the key of all of them.</summary>
    string CurrentMainQuestKey { get; }

    /// <summary>It still lacks parts.</summary>
    bool IsAimOpen { get; }

    /// <summary>A tap on it opens the page of its parts.</summary>
    bool HasAimPage { get; }

    /// <summary>It has all its parts.</summary>
    bool IsAimWhole { get; }

    /// <summary>What it waits for then.</summary>
    string AimStep { get; }

    /// <summary>Away from the island: its next part, and where that is. The list there doesn't name it before the player has been in that land.</summary>
    string NextPart { get; }

    WidgetState QuestProgressState { get; }

    WidgetState ActiveQuestsState { get; }

    /// <summary>So many open the first gate.</summary>
    BigDouble GateQuests { get; }

    BigDouble DoneQuests { get; }

    WidgetState Tabs { get; }

    void Close();

    void OpenAim();

    /// <summary>Leads to that part.</summary>
    void ShowNextPart();

    /// <summary>Leads to what else there is to do.</summary>
    void ShowOther();
}

public sealed class QuestReworkWindowState : ViewState<QuestReworkWindowWidget>, IQuestReworkWindowState
{
    const string NoMainQuest = "Quest_Main";

    readonly QuestsModel quests;
    readonly QuestGoalsModel questGoals;
    readonly GuidanceModel guidance;
    readonly ChildHolder questProgressState, activeQuestsState, tabs;
    readonly List<string> rows = [];

    [Inject] readonly World world = null!;
    [Inject] readonly IAnalytics analytics = null!;
    [Inject] readonly CurrenciesModel currencies = null!;
    [Inject] readonly Tomorrow tomorrow = null!;
    [Inject] readonly LocationsModel locations = null!;
    [Inject] readonly TaskPages pages = null!;

    public QuestReworkWindowState(QuestsModel quests, QuestGoalsModel questGoals, GuidanceModel guidance)
    {
        this.guidance = guidance;
        this.quests = quests;
        this.questGoals = questGoals;
        questProgressState = Child(BuildMainGoals);
        activeQuestsState = Child(BuildQuests);
        tabs = Child(() => new TaskTabsWidget(TaskTab.Quests, Close));
    }

    public override string View => UiConstants.Views.Quests.QuestReworkWindowView;

    public bool GetMainQuestCanStart => guidance.Aim?.CanStart == true;

    public bool ShowNothingAvailable => !QuestGuide.ListAll().Any();

    public string About => $"QUESTS_ABOUT_{pages.New}";

    public string OtherStep => Other is { } step ? Say(step) : "";

    /// <summary>Also what pays for itself before he goes on with his quest, or somebody whom he is to meet first. All else is said in the quest's own row.</summary>
    NextStep? Other => guidance.Next is { Kind: StepKind.Meet or StepKind.Compass or StepKind.Deliver } first ? first
        : guidance.Own is { Kind: not StepKind.None } step && (ShowNothingAvailable || step is { Quest: "", Kind: not StepKind.Sky } or { IsToEarnFaster: true }) ? step : null;

    public bool HasOtherStep => OtherStep.Length > 0;

    public string Tomorrow => quests.AllValues.Exists(static quest => quest is { IsMainQuest: true, IsFinished: true }) && !QuestGuide.ListAll().Any(quest => guidance.StepOf(quest.QuestKey).Wait == tomorrow.Words) ? StepWording.Say(tomorrow.Words) : "";

    public string CurrentMainQuestKey => guidance.Aim?.QuestKey ?? NoMainQuest;

    public bool IsAimOpen => guidance.Aim is not null && !IsAimWhole;

    public bool HasAimPage => QuestGuide.PageOfAim is not null;

    public bool IsAimWhole => guidance.Aim is { } aim && questGoals.Get(aim.QuestKey).CanFinish;

    public string AimStep => IsAimWhole && guidance.Aim is { } aim ? new StepWording(questGoals, currencies).TitleOf(guidance.StepOf(aim.QuestKey)) : "";

    public string NextPart => IsAimOpen && !locations.Current.IsMain && QuestGuide.NextPiece is { } part && QuestGuide.LandOf(part.QuestKey) is { Length: > 0 } land ? $"{QuestGuide.NameOf(part)}: {land}" : "";

    public WidgetState QuestProgressState => questProgressState.State;

    public WidgetState ActiveQuestsState => activeQuestsState.State;

    public BigDouble GateQuests => quests.GetGateUnlockRequiredCount();

    public BigDouble DoneQuests => BigDouble.Min(quests.GetCompletedQuestsCount(), GateQuests);

    public WidgetState Tabs => tabs.State;

    public void Close()
    {
        Report("exit-button-click", "close");
        Widget.OnClose?.Invoke();
    }

    public void OpenAim()
    {
        if (QuestGuide.PageOfAim is not { } page) return;
        Close();
        world.InitiateFlowOfTap(new OpenQuestFlow(page)).Forget();
    }

    public void ShowNextPart()
    {
        if (QuestGuide.NextPiece is { } part) ShowPart(part.QuestKey);
    }

    public void ShowOther()
    {
        if (Other is not { } step) return;
        Close();
        QuestGuide.LeadTo(step);
    }

    protected override void InitState()
    {
        Context.Route?.OnBack(Lifetime, Close);
        if (ShowNothingAvailable) world.Execute(new QuestReworkTrackCommand("", Track: false, ResetLastTracked: true));
        Report("nav-button-click", "open");
    }

    protected override void Dispose()
    {
        QuestPanelWidget.GlobalKey.Current?.IsNewQuestWindowActive = false;
        QuestReworkToastWidget.GlobalKey.Current?.OnReplay?.Invoke();
    }

    string Say(NextStep step)
    {
        var wording = new StepWording(questGoals, currencies);
        return step.Kind != StepKind.Sky && wording.DetailWithPurpose(step) is { Length: > 0 } detail ? $"{wording.TitleInLine(step)}\n{detail}" : wording.TitleInLine(step);
    }

    Widget BuildMainGoals()
    {
        if (guidance.Aim is not { } quest || !questGoals.TryGet(quest.QuestKey, out var goals)) return new EmptyWidget();
        var pieces = QuestGuide.PiecesOf(goals).ToList();
        var count = pieces.Count;
        if (count < 2)
        {
            Log.Error("Right now first element in quest rework window widget has to have the main quest rendered.");
            return new EmptyWidget();
        }

        return new GridFlowWidget
        {
            Children =
            [
                .. pieces.Select(piece => new ContainerWidget
                {
                    LeastSize = new Vector2(80),
                    GreatestSize = new Vector2(count < 6 ? 100 : 80, 80),
                    Child = new QuestElementWidget(piece.Goal.QuestKey, piece.Goal.Key, piece.Goal.Type) { UseSmallTemplate = true, IsDone = piece.IsDone, OnExpand = piece.Goal.Type == GoalType.Quest && !HasAimPage ? () => ShowPart(piece.Goal.Key) : null }, // else a tap anywhere on the card opens their page
                }),
            ],
            MostPerLine = count <= 8 ? 8 : 4,
            MainAlignment = Alignment.Center,
            CrossAlignment = Alignment.Center,
            CrossSize = AxisSize.Greatest,
            Gap = new Vector2(12),
        };
    }

    /// <summary>Each keeps its place as long as the page is open, also when its reward is taken. What is new comes last.</summary>
    Widget BuildQuests()
    {
        var open = QuestGuide.ListAll().Select(static quest => quest.QuestKey).ToList();
        rows.RemoveAll(key => !open.Contains(key) && !quests.Get(key).IsFinished);
        rows.AddRange(open.Except(rows).ToList());
        return QuestTiles.List([.. rows.Select(static (key, i) => new QuestReworkItemWidget(i + 1, key) { Key = key }), .. FindGiants()]);
    }

    /// <summary>Those of the big aim whose sky comes later: in its card they are only pictures.</summary>
    IEnumerable<Widget> FindGiants() => guidance.Aim is { IsMainQuestAtQuester: false } aim
        ? from piece in QuestGuide.PiecesOf(questGoals.Get(aim.QuestKey))
          let part = piece.Goal.Key
          where !piece.IsDone && piece.Goal.Type == GoalType.Quest && questGoals.Get(part).GoalsCount == 0 && !rows.Contains(part)
          select new QuestPartWidget(part, part) { Key = part, OnShow = () => ShowPart(part) }
        : [];

    void ShowPart(string key)
    {
        Close();
        QuestGuide.LeadTo(questGoals.Get(key));
    }

    void Report(string source, string action) => analytics.Send(new UIInteractionAnalyticsEvent("popUp", "quests_menu", source, action, false));
}

public sealed class QuestReworkWindowView : AutoView<IQuestReworkWindowState>
{
    public ViewPanel mainQuestPanel = new(), activeQuestsPanel = new(), tabs = new();

    protected override AutoViewVariableBinding[] Variables => [this.Variable("main_quest_can_start", () => State.GetMainQuestCanStart)];

    protected override AutoViewEventBinding[] Events => [this.Event("close", () => State.Close()), this.Event("show_other", () => State.ShowOther()), this.Event("show_aim", QuestGuide.LeadToAim), this.Event("open_aim", () => State.OpenAim()), this.Event("show_next_part", () => State.ShowNextPart())];

    protected override void Render()
    {
        base.Render();
        mainQuestPanel.Render(State.QuestProgressState);
    }
}

/// <summary>One quest of the list. It can be followed, or shown in the place.</summary>
/// <param name="Id">Its place in the list, for reports.</param>
/// <param name="QuestKey">The quest.</param>
public sealed record QuestReworkItemWidget(int Id, string QuestKey) : Widget;

public interface IQuestReworkItemState : IViewState
{
    string QuestKey { get; }

    /// <summary>The text's name.</summary>
    string Description { get; }

    /// <summary>The same for the text that says why.</summary>
    string About { get; }

    /// <summary>In which land its goal lies. Empty: in this one.</summary>
    string Land { get; }

    bool IsActive { get; }

    bool Tracked { get; }

    float Progress { get; }

    /// <summary>The bar belongs to the number at the picture. Without one there is none.</summary>
    bool IsFilling { get; }

    BigDouble Current { get; }

    BigDouble Target { get; }

    /// <summary>What to do for it now, or how far it is, in one line.</summary>
    string Brief { get; }

    /// <summary>All that there is to say is said. Else the row is as short as it can be.</summary>
    bool IsOpen { get; }

    /// <summary>What to do for it now.</summary>
    string Step { get; }

    /// <summary>There is a place to see. A sky that is closed has none.</summary>
    bool CanShow { get; }

    /// <summary>What that leads to. Nobody has to read all that lies between. Empty: it is the only step.</summary>
    string Later { get; }

    bool HasLater { get; }

    /// <summary>It is done, and a tap brings its reward.</summary>
    bool CanClaim { get; }

    /// <summary>He has its reward. The row stays, so that the next one doesn't come under his finger.</summary>
    bool IsTaken { get; }

    /// <summary>The text of that button: whether he gets this one or all of them, or gives something for it.</summary>
    string ClaimText { get; }

    /// <summary>What a second button pays after a film. Empty: there is none.</summary>
    string ForFilm { get; }

    /// <summary>In place of so much.</summary>
    BigDouble UsualPay { get; }

    /// <summary>What he gives for the reward, or that it is done.</summary>
    string Done { get; }

    /// <summary>What it pays, done or not.</summary>
    string Reward { get; }

    /// <summary>The same in pictures and numbers.</summary>
    string Prize { get; }

    /// <summary>It is done, but has to be brought somewhere.</summary>
    bool IsToBring { get; }

    /// <summary>The name of the building that it is brought to.</summary>
    string Receiver { get; }

    WidgetState QuestIconState { get; }

    /// <summary>Says all of it, or no more.</summary>
    void Open();

    void Focus();

    void ClaimForFilm();

    void Track();

    void RemoveTrack();
}

public sealed class QuestReworkItemState : ViewState<QuestReworkItemWidget>, IQuestReworkItemState
{
    readonly ChildHolder questIconState;
    readonly Atom<bool> isOpen, isPaidForFilm;

    [Inject] readonly QuestGoalsModel questGoals = null!;
    [Inject] readonly GuidanceModel guidance = null!;
    [Inject] readonly CurrenciesModel currencies = null!;
    [Inject] readonly GameData gameData = null!;
    [Inject] readonly World world = null!;
    [Inject] readonly IAnalytics analytics = null!;

    [Inject] readonly QuestSteps steps = null!;
    [Inject] readonly StepFinder finder = null!;

    public QuestReworkItemState()
    {
        isOpen = new(Lifetime, false);
        isPaidForFilm = new(Lifetime, false);
        questIconState = Child(() => IsInNewSnow ? new QuestElementWidget(QuestKey, CurrencyKeys.SnowFlake, GoalType.Currency) { IsDone = false } : Named is { } named ? new QuestElementWidget(QuestKey, named.Key, named.Type) { WithCargo = true, IsDone = IsTaken ? true : null } : new QuestElementWidget(QuestKey, QuestKey, GoalType.Quest) { IsDone = CanClaim || IsTaken });
    }

    public override string View => UiConstants.Views.Quests.QuestReworkItemView;

    /// <summary>Of several goals the title names the last one, and the others lead there.</summary>
    QuestGoalModel.GoalModel? Named => Goals?.Goals.LastOrDefault();

    public string QuestKey => Widget.QuestKey;

    public bool Tracked => gameData.TrackedQuestKey.Value == QuestKey;

    public string Description => IsInNewSnow ? UiConstants.Guidance.TO_SNOW : Goals is { } goals ? QuestGuide.TitleOf(goals.Model) : "";

    /// <summary>Nobody knows yet what stands there, so it is named as in the line at the top.</summary>
    bool IsInNewSnow => !IsTaken && StepWording.IsInNewSnow(guidance.StepOf(QuestKey));

    public string About => QuestGuide.AboutOf(QuestKey);

    public string Land => IsToChoose || IsTaken ? "" : QuestGuide.LandOf(QuestKey);

    public bool IsActive => Goals?.Model is { IsActive: true, IsEnabled: true, IsInProgress: true };

    public float Progress => IsTaken ? 1 : Named is { TargetAmount: > 0 } named ? QuestGuide.ShareOf(named) : Goals?.Progress ?? 0;

    public bool IsFilling => Named is { } named && QuestGuide.IsCounted(named) && !IsInNewSnow;

    public BigDouble Current => Goals?.GoalCurrentAmountWithCargo ?? BigDouble.Zero;

    public BigDouble Target => Goals?.GoalTargetAmount ?? BigDouble.Zero;

    public bool IsOpen => isOpen.Value;

    /// <summary>What the line at the top says, if that comes before what the quest is named after, such as a crab or a size to grow to. Empty: the title says it.</summary>
    string LineOnWay => guidance.Own is { IsToEarnFaster: false, Kind: not StepKind.HandIn } step && step.Quest == QuestKey && new StepWording(questGoals, currencies) is var wording
        && (wording.TitleInLine(step), wording.QuestOf(QuestKey)) is var (line, own) && !line.Contains(own, StringComparison.OrdinalIgnoreCase) && !own.Contains(line, StringComparison.OrdinalIgnoreCase)
            ? $"{line}\n{wording.DetailInLine(step)}".TrimEnd() : "";

    public string Brief
    {
        get
        {
            if (CanClaim || IsTaken) return Done;
            if (IsInNewSnow) return LocalizationService.Localize(UiConstants.Guidance.IN_EAST);
            if (IsToBring) return string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize(UiConstants.Guidance.BRING_TO_SHORT), Receiver);
            if (LineOnWay is { Length: > 0 } line) return line;
            var step = guidance.StepOf(QuestKey);
            if (HasLater && QuestGuide.HasOwnRow(step)) return Later;
            return Land.Length > 0 && step.Kind != StepKind.Sell ? Land : new StepWording(questGoals, currencies).Shorten(step, Step);
        }
    }

    public string Step
    {
        get
        {
            if (IsTaken) return "";
            var (step, wording) = (guidance.StepOf(QuestKey), new StepWording(questGoals, currencies));
            return step switch { { Kind: StepKind.None } => "", { Task.Key: StepTexts.STRONGER } => wording.TitleOf(step), { Kind: StepKind.Sell, IsFirst: true, Task.Key: not null } => StepWording.SayAfterSale(step), { Wait.Key: not null } => StepWording.Say(step.Wait), { Kind: StepKind.Sky } => wording.TitleOf(step), _ when StepWording.IsGrowing(step) => $"{wording.TitleOf(step)}\n{wording.DetailOf(step)}", _ when wording.IsBeforeBuilding(step) => wording.DetailInLine(step), { IsToEarnFaster: true } => $"{wording.DetailOf(steps.Count(steps.Of(QuestKey)))}\n{wording.TitleOf(step)}", { Order: { All: > 0, Number: var number } } => $"{StepWording.LineOf(StepWording.NextLevelOf(step) ?? finder.WordsOf(Way[number - 1].Deed))}\n{wording.DetailInLine(step)}", _ when step.IsFirst || step.Task.Key is not null && wording.HasSeveralGoals(step.Quest) => $"{wording.TitleOf(step)}. {wording.DetailOf(step)}", _ => wording.DetailOf(step) };
        }
    }

    public bool CanShow => !IsTaken && guidance.StepOf(QuestKey).Wait.Key is null or StepTexts.CATCH_COMETS;

    public string Later => CanClaim || IsTaken || IsToBring ? "" : StepWording.LaterOf(QuestKey);

    public bool HasLater => Later.Length > 0;

    /// <summary>A single thing that comes first is said by the step itself.</summary>
    IReadOnlyList<(Deed Deed, bool IsDone)> Way => guidance.StepOf(QuestKey) is { Order.All: > 0 } step ? steps.WayTo(step.Quest) : [];

    public bool IsTaken => Goals?.Model.IsFinished == true;

    public bool CanClaim => !IsTaken && Goals is { } goals && (goals.CanClaimInList || goals.HasEnoughWithCargo && QuestGuide.IsWhereItIsHandedIn(guidance.StepOf(QuestKey)));

    public string Done => IsTaken ? LocalizationService.Localize(UiConstants.Guidance.TAKEN) : Given.Length > 0 ? Given : LocalizationService.Localize(UiConstants.Guidance.DONE);

    string Given => new StepWording(questGoals, currencies).SayGiven(QuestKey);

    bool HasChoice => Goals is { } goals && QuestGuide.HasChoice(goals);

    /// <summary>It can pay more for a film, and is handed in from anywhere.</summary>
    bool IsToChoose => Goals is { CanFinish: true, Model: { AllowRv: true, CanStart: true } };

    public string ForFilm => HasChoice ? $"+{FilmPay.SayWithPicture()}" : "";

    public BigDouble UsualPay => Usual.Amount;

    QuestReward FilmPay => new(FilmCurrency, Goals?.Model.RvReward ?? 0);

    QuestReward Usual => Goals?.Model.DropRewards.OfType<CurrencyDropDef>().FirstOrDefault() is { } pay ? world.Describe(pay) : default;

    string FilmCurrency => Goals?.Model.DropRewards.OfType<CurrencyDropDef>().FirstOrDefault()?.currency ?? "";

    public string ClaimText => Given.Length > 0 ? UiConstants.PopupButtonKeys.HAND_IN : Goals is { CanHandInAnywhere: true } && QuestGuide.ListReady().Skip(1).Any() ? UiConstants.Guidance.CLAIM_ALL : UiConstants.Guidance.CLAIM;

    public string Reward => WithSteps(PlainReward, isShort: false);

    string PlainReward => IsInNewSnow || Goals is not { Model.DropRewards.Count: > 0 } goals ? "" : new StepWording(questGoals, currencies) is var words && HasChoice
        ? QuestGuide.SayChoice(goals, words.RewardOf(QuestKey)) : AsPaid(words.RewardInWords(QuestKey), static reward => reward.Say());

    /// <summary>Nothing is paid for only going there.</summary>
    public string Prize => IsInNewSnow ? "" : WithSteps(AsPaid(AsPaid(new StepWording(questGoals, currencies).RewardInPictures(QuestKey), static reward => reward.SayWithPicture()), static reward => reward.Say()), isShort: true);

    /// <summary>Of many steps only the last one brings it, so he also reads what he gets before. Several pictures have a line of their own.</summary>
    string WithSteps(string reward, bool isShort) => reward.Length == 0 || !HasLater || Goals?.Goals is not [{ Type: GoalType.BiomAdaptation }] ? reward
        : Say(UiConstants.Guidance.ON_WAY, new StepWording(questGoals, currencies).RewardOnWay(QuestKey)) is { Length: > 0 } before ? isShort ? before : $"{before}\n{Say(UiConstants.Guidance.AT_END, reward)}"
        : Say(UiConstants.Guidance.AT_END, isShort && reward.Contains("  ", StringComparison.Ordinal) ? $"\n{reward}" : reward);

    static string Say(string text, string reward) => reward.Length > 0 ? string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize(text), reward) : "";

    string AsPaid(string said, Func<QuestReward, string> say) => isPaidForFilm.Value ? said.Replace(say(Usual), say(FilmPay), StringComparison.Ordinal) : said;

    public bool IsToBring => !IsTaken && Goals is { HasEnoughWithCargo: true, Model: { ConstructionFinish: not null, CanStart: true } } && !CanClaim && guidance.StepOf(QuestKey).Kind != StepKind.Sell;

    public string Receiver => LocalizationService.Localize(Goals?.Model.ConstructionFinish ?? "");

    public WidgetState QuestIconState => questIconState.State;

    QuestGoalModel? Goals => questGoals.TryGet(QuestKey, out var found) ? found : null;

    public override void ViewMounted()
    {
        if (Goals?.Model is not { } quest) return;
        if (!quest.SeenInUI) world.Execute(new QuestEnableSeenInUICommand(quest));
        if (Reward.Length > 0) world.Execute(new PromiseQuestRewardsCommand(QuestKey));
        world.Execute(new RememberStepsCommand(QuestKey));

        // Who has read it needs nobody who calls for it. Where somebody shows the way at its beginning, that waits until it is asked for.
        if (quest is { IsStarted: false, ConstructionStart: { } place, FocusUnitOnStart: null or "" } && place == quest.ConstructionFinish) world.TakeQuests(place);
    }

    public void Track()
    {
        world.Execute(new QuestReworkTrackCommand(QuestKey, Track: true));
        Report(QuestAnalyticsEvent.Action.tracking_toggle_on);
    }

    public void RemoveTrack()
    {
        world.Execute(new NotNowCommand());
        Report(QuestAnalyticsEvent.Action.tracking_toggle_off);
    }

    public void Open() => isOpen.Value = !isOpen.Value;

    public void Focus()
    {
        if (IsTaken) return;
        Report(QuestAnalyticsEvent.Action.directions_helper_menu);
        if (IsToChoose) world.Claim(QuestKey);
        else if (Goals is { } goals && !(CanClaim && world.ClaimListed(goals))) QuestGuide.LeadTo(goals);
    }

    public void ClaimForFilm()
    {
        if (HasChoice) WatchFilm().Forget();
    }

    async Task WatchFilm()
    {
        if (await world.ClaimForFilm(QuestKey, FilmCurrency)) isPaidForFilm.Value = true;
    }

    void Report(QuestAnalyticsEvent.Action action) => analytics.Send(new QuestAnalyticsEvent(QuestKey, action, Widget.Id));
}

public sealed class QuestReworkItemView : AutoView<IQuestReworkItemState>
{
    public ViewPanel iconPanel = new();

    protected override AutoViewVariableBinding[] Variables => [this.Variable("is_tracked", () => State.Tracked)];

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("open", () => State.Open()),
        this.Event("focus", () => State.Focus()),
        this.Event("claim_for_film", () => State.ClaimForFilm()),
        this.Event("track", () => State.Track()),
        this.Event("remove_track", () => State.RemoveTrack()),
    ];

    protected override void Render()
    {
        base.Render();
        iconPanel.Render(State.QuestIconState);
    }
}
