using Grellix.Engine.Templates;

namespace Grellix.Game;

public enum QuestElementType
{
    Default = 0,
    Upgrades = 1,
    World = 2,
    Gate = 3,
    Part = 4,
}

/// <summary>A tile for one goal of a quest, or for one of its rewards.</summary>
/// <param name="QuestKey">The quest.</param>
/// <param name="GoalKey">What the goal is about, or what is given.</param>
/// <param name="GoalType">The kind of goal.</param>
public sealed record QuestElementWidget(string QuestKey, string GoalKey, GoalType GoalType) : Widget
{
    /// <summary>Of a reward. The amounts of a goal are followed.</summary>
    public BigDouble? RewardAmount { get; init; }

    /// <summary>Of a reward that works for a while.</summary>
    public int RewardSeconds { get; init; }

    /// <summary>What it does, if its picture alone doesn't say so.</summary>
    public string RewardUse { get; init; } = "";

    /// <summary>The piece that is counted is done, whatever its goal says by now.</summary>
    public bool? IsDone { get; init; }

    /// <summary>Its turn hasn't come yet, so only its shape is seen.</summary>
    public bool IsLater { get; init; }

    /// <summary>Whether what is carried counts.</summary>
    public bool WithCargo { get; init; }

    public QuestElementType ElementType { get; init; }

    public bool UseSmallTemplate { get; init; }

    public bool IsInToastView { get; init; }

    /// <summary>For rows of two colours.</summary>
    public bool IsEven { get; init; }

    /// <summary>Leads to where the goal can be brought forward.</summary>
    public Action? OnExpand { get; init; }

    /// <summary>Hears where the icon is, so that coins can fly to it.</summary>
    public IViewPositionRegistry? CurrenciesRegistry { get; init; }
}

public interface IQuestElementState : IViewState
{
    string GoalKey { get; }

    GoalType GoalType { get; }

    BigDouble Amount { get; }

    BigDouble Target { get; }

    /// <summary>From 0 to 1.</summary>
    float Percentage { get; }

    /// <summary>Who grows for a part of a big quest sees that part. Empty: it is none.</summary>
    string PartKey { get; }

    string Style { get; }

    bool IsReward { get; }

    int RewardSeconds { get; }

    string RewardUse { get; }

    bool IsEven { get; }

    bool GoalIsComplete { get; }

    bool IsLater { get; }

    /// <summary>In a word, where a part comes from whose turn is later.</summary>
    string Origin { get; }

    /// <summary>The line at the top is about this part of the big quest.</summary>
    bool IsNow { get; }

    /// <summary>Until the repair is over that the goal only waits for.</summary>
    int RepairSeconds { get; }

    bool GoalCanExpand { get; }

    bool GoalCanExpandSpecial { get; }

    /// <summary>The picture of the goal's building. A quest with one goal may have one of its own.</summary>
    string ConstructionIconKey { get; }

    IViewPositionRegistry? CurrenciesRegistry { get; }

    void Expand();
}

public sealed class QuestElementState : ViewState<QuestElementWidget>, IQuestElementState
{
    const string CaveMarket = "caves_market", LockedCaveMarket = "caves_terarrium_market_locked";

    [Inject] readonly QuestsModel quests = null!;
    [Inject] readonly QuestGoalsModel questGoals = null!;
    [Inject] readonly ConstructionsModel constructions = null!;
    [Inject] readonly ConstructionsProgressModel repairs = null!;

    public override string View => Widget switch
    {
        { UseSmallTemplate: true } => UiConstants.Views.Quests.QuestElementSmallView,
        _ when quests.TryGet(Widget.QuestKey, out var quest) && !string.IsNullOrEmpty(quest.Def.questElementTemplate) => quest.Def.questElementTemplate,
        { ElementType: QuestElementType.Upgrades } => UiConstants.Views.Quests.QuestUpgradesElementView,
        { ElementType: QuestElementType.Part } => UiConstants.Views.Quests.QuestPartElementView,
        { ElementType: QuestElementType.World } => UiConstants.Views.Quests.QuestWorldElementView,
        { ElementType: QuestElementType.Gate } => UiConstants.Views.Quests.QuestGateElementView,
        _ => UiConstants.Views.Quests.QuestElementView,
    };

    public string GoalKey => Widget.GoalKey;

    public GoalType GoalType => Widget.GoalType;

    public BigDouble Amount => Widget.RewardAmount ?? (Widget.WithCargo ? Goal?.CurrentAmountWithCargo : Goal?.CurrentAmountWithoutCargo) ?? BigDouble.Zero;

    public BigDouble Target => IsReward ? BigDouble.Zero : Goal?.TargetAmount ?? 0;

    public float Percentage => Target > BigDouble.Zero ? Math.Clamp((Amount / Target).ToFloatUnsafe(), 0, 1) : 1;

    public string PartKey => GoalType == GoalType.BiomAdaptation && quests.TryGet(Widget.QuestKey, out var quest) ? quest.QuestGoalKey ?? "" : "";

    public string Style => Widget.IsInToastView || GoalIsComplete ? UiConstants.ColorKeys.Default : "Locked";

    public bool IsReward => Widget.RewardAmount is not null;

    public int RewardSeconds => Widget.RewardSeconds;

    public string RewardUse => Widget.RewardUse;

    public bool IsEven => Widget.IsEven;

    public bool GoalIsComplete => Widget.IsDone ?? Amount >= Target;

    public bool IsLater => Widget.IsLater;

    public string Origin => IsLater ? LocalizationService.Localize($"QUEST_FROM_{GoalKey}", LocalizationService.Localize("QUEST_PART_LATER")) : "";

    public bool IsNow => !IsLater && !GoalIsComplete && Goal is { } goal && QuestGuide.IsInLine(goal);

    public int RepairSeconds => GoalType == GoalType.Quest && quests.TryGet(GoalKey, out var quest) && quest.IsMainQuestAtQuester
        && repairs.TryGet(quest.ConstructionFinish, out var repair) && repair.InProgress ? repair.SecondsUntilFinish : 0;

    public bool GoalCanExpand => !GoalIsComplete && Widget.OnExpand is not null;

    public bool GoalCanExpandSpecial => GoalKey != CaveMarket || (constructions.TryGet(LockedCaveMarket, out var locked) && !locked.IsActive);

    public string ConstructionIconKey =>
        questGoals.TryGet(Widget.QuestKey, out var quest) && quest is { GoalsCount: 1, Model.SpecialConstructionIconKey: { Length: > 0 } special } ? special : GoalKey;

    public IViewPositionRegistry? CurrenciesRegistry => Widget.CurrenciesRegistry;

    QuestGoalModel.GoalModel? Goal =>
        questGoals.TryGet(Widget.QuestKey, out var quest) ? quest.Goals.Find(goal => goal.Key == GoalKey && goal.Type == GoalType) : null;

    public void Expand()
    {
        if (GoalCanExpand && GoalCanExpandSpecial) Widget.OnExpand!();
    }
}

public sealed class QuestElementView : AutoView<IQuestElementState>
{
    public Element? currencyIcon;

    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("goal_is_currency", () => State.GoalType == GoalType.Currency),
        this.Variable("goal_is_quest", () => State.GoalType == GoalType.Quest || State.PartKey.Length > 0),
        this.Variable("goal_is_construction_level", () => State.GoalType == GoalType.ConstructionLevel),
        this.Variable("goal_is_biom_adaptation", () => State.GoalType == GoalType.BiomAdaptation && State.PartKey.Length == 0),
        this.Variable("goal_is_upgrade_category", () => State.GoalType == GoalType.UpgradeCategories),
        this.Variable("goal_is_location_level", () => State.GoalType == GoalType.LocationLevel),
        this.Variable("is_now", () => State.IsNow),
        this.Variable("is_next", () => !State.IsLater && !State.GoalIsComplete && !State.IsNow),
        this.Variable("is_percent", () => State.GoalType == GoalType.BiomAdaptation),
        this.Variable("goal_type", () => State.GoalType.ToString(), GoalType.Currency),
        this.Variable("goal_amount", () => State.Amount, 2),
        this.Variable("goal_need", () => State.Target, 5),
        this.Variable("Percentage", () => State.Percentage, 0.4f),
        this.Variable("goal_progress_ratio", () => State.Percentage, 0.4f),
        this.Variable("repair_seconds", () => State.RepairSeconds),
        // Each icon of a template has a key, also where another one is shown.
        this.Variable("goal_currency_key", () => KeyOf(GoalType.Currency, "Money"), "Money"),
        this.Variable("goal_quest_key", () => State.PartKey.Length > 0 ? State.PartKey : KeyOf(GoalType.Quest, "Quest_Main")),
        this.Variable("goal_biom_key", () => KeyOf(GoalType.BiomAdaptation, "caves_biom")),
        this.Variable("goal_category_key", () => KeyOf(GoalType.UpgradeCategories, "caves_market")),
        this.Variable("special_construction_icon_key", () => State.ConstructionIconKey),
    ];

    protected override AutoViewEventBinding[] Events => [this.Event("expand", () => State.Expand())];

    protected override void Update()
    {
        if (HasState && currencyIcon is not null) State.CurrenciesRegistry?.Set(State.GoalKey, currencyIcon.Position);
    }

    protected override void Deactivate()
    {
        State.CurrenciesRegistry?.TryClear(State.GoalKey);
        base.Deactivate();
    }

    string KeyOf(GoalType type, string otherwise) => State.GoalType == type ? State.GoalKey : otherwise;
}
