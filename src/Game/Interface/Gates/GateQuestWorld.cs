/*
 * Puts signs over two sorts of gates: one shows completed quests against the number wanted, the
 * other follows a quest that belongs to the gate. Each sign is a widget record with the gate's
 * data, a state that works its values out from the models at each read, and a view that sees the
 * state only through its interface. A tap on the second sign goes from the view's "open" event to
 * the state's Open, which unlocks the gate, leads to a lone goal or starts a flow.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Over the gate that counts quests: how many there are, and how many it wants.</summary>
public sealed record GateQuestTrackerWorldWidget(GateUiDynamicData Data) : Widget;

public interface IGateQuestTrackerWorldState : IOverWorldState
{
    bool IsBesideSign { get; }

    /// <summary>What lies behind it.</summary>
    string Behind { get; }

    float CurrentGoals { get; }

    float TargetGoals { get; }
}

public sealed class GateQuestTrackerWorldState(QuestsModel quests) : ViewState<GateQuestTrackerWorldWidget>, IGateQuestTrackerWorldState
{
    public override string View => UiConstants.Views.World.GateQuestTrackerWorldView;

    public Vector3 WorldPos => Widget.Data.WorldPos;

    public float Scale => 1;

    public bool IsBesideSign => Context.IsBesideSign();

    public string Behind => GateTitles.BehindOf(GateTitles.Quests);

    /// <summary>
    /// Capped at the target: with 12 quests done and 10 wanted it gives 10.
    /// </summary>
    public float CurrentGoals => MathF.Min(quests.GetCompletedQuestsCount().ToFloatUnsafe(), TargetGoals);

    public float TargetGoals => quests.GetGateUnlockRequiredCount().ToFloatUnsafe();
}

public sealed class GateQuestTrackerWorldView : OverWorldView<IGateQuestTrackerWorldState>
{
    protected override bool GoesWithThing => true;

    protected override bool IsSign => true;

    protected override SignRank Rank => SignRank.Gate;
}

/// <summary>Over a gate that wants a quest of its own.</summary>
public sealed record GateQuestWorldWidget(GateTimerUiDynamicData Data) : Widget;

public interface IGateQuestWorldState : IOverWorldState
{
    string Title { get; }

    /// <summary>What lies behind it.</summary>
    string Behind { get; }

    bool IsVisible { get; }

    /// <summary>The text that says what the quest wants.</summary>
    string QuestTitle { get; }

    float CurrentGoals { get; }

    float TargetGoals { get; }

    /// <summary>What lies behind it isn't there yet.</summary>
    bool IsAreaLocked { get; }

    /// <summary>How large one must be to hold those who live behind it, in per cent. 0: the player is.</summary>
    int SizeToHold { get; }

    /// <summary>All that it wants is there: a tap opens it.</summary>
    bool CanOpen { get; }

    void Open();
}

public sealed class GateQuestWorldState : ViewState<GateQuestWorldWidget>, IGateQuestWorldState
{
    [Inject] readonly World world = null!;
    [Inject] readonly GateTimersModel gates = null!;
    [Inject] readonly QuestGoalsModel goals = null!;
    [Inject] readonly UnitsModel units = null!;
    [Inject] readonly GamePropertiesModel properties = null!;

    public override string View => Model.WorldUiTemplate;

    public GateTimerModel Model => gates.Get(Widget.Data.GateKey);

    public string Title => GateTitles.Of(Widget.Data.GateKey);

    public string Behind => GateTitles.BehindOf(Widget.Data.GateKey);

    public Vector3 WorldPos => Widget.Data.WorldPos;

    public float Scale => 1;

    public bool IsVisible => !Model.IsUnlocked;

    public string QuestTitle => Quest.Model.DescriptionKey;

    public float CurrentGoals => Quest.GoalsCompletedWithoutCargo;

    public float TargetGoals => Quest.GoalsCount;

    /// <summary>
    /// Locked when the gate's area reaches the property's limit, or when the level is missing. With
    /// a limit of 3, area 3 is locked and area 2 isn't; int.MaxValue skips the area test but not
    /// the level test.
    /// </summary>
    public bool IsAreaLocked => Model.Def.thirdWorldMaxArea != int.MaxValue && Model.Def.thirdWorldMaxArea >= properties.Get(GameProperties.Ints.ThirdWorldMaxArea) || !Model.HasRequiredLevel;

    public int SizeToHold => Model.Def.prey is { } prey && units.Get(prey) is { IsTooLarge: true } unit ? unit.SizeToHold : 0;

    /// <summary>
    /// Being able to pay counts only while OpenQuestGates is on, as &amp;&amp; binds before ||;
    /// CanUnlock is enough without it.
    /// </summary>
    public bool CanOpen => !Model.IsUnlocked && (Model.CanUnlock || Model.CanPay && properties.Get(GameProperties.Booleans.OpenQuestGates));

    /// <summary>
    /// Needs a gate with a QuestKey. GateConditionWorldState builds this widget only for such
    /// gates, so null isn't checked here.
    /// </summary>
    QuestGoalModel Quest => goals.Get(Model.QuestKey!);

    public void Open()
    {
        if (Model.IsUnlocked) return;
        if (CanOpen) world.Execute(new UnlockGateTimerCommand(Model.Key));
        else if (Quest is { Goals.Count: 1 } only) QuestGuide.LeadTo(only); // the sign has said what it is
        else world.InitiateFlowOfTap(new OpenGateQuestFlow(Model.Key)).Forget();
    }
}

public sealed class GateQuestWorldView : OverWorldView<IGateQuestWorldState>
{
    protected override bool IsInert => false;

    protected override SignRank Rank => SignRank.Gate;

    /// <summary>
    /// At most one of the two is true, and neither once the gate is unlocked. With a locked area, 3
    /// of 5 goals is still "in_progress" and 5 of 5 turns to "is_area_locked"; with an open area 5
    /// of 5 stays "in_progress".
    /// </summary>
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("in_progress", () => State.IsVisible && (State.CurrentGoals < State.TargetGoals || !State.IsAreaLocked), true),
        this.Variable("is_area_locked", () => State.IsVisible && State.CurrentGoals >= State.TargetGoals && State.IsAreaLocked),
    ];

    protected override AutoViewEventBinding[] Events => [this.Event("open", () => State.Open())];
}
