/*
 * Pushes the rocket quest line forward without play. Quests form a tree through QuestGoalKey,
 * which holds the parent's key: the root, its phases, and the leaves below them. One handler does
 * a single step per command, trying a leaf, then a phase, then the root; the other does a whole
 * phase with its leaves at once. Both share the base class and the same order: grant missing
 * currency, remove spawned units, have the goals checked, and finish the quest only if its goals
 * then allow it.
 */
namespace Grellix.Domain;

/// <summary>Does the next step of the rocket that can be done: a wish, a part, or the whole.</summary>
public readonly record struct CompleteRocketChainQuestCheatCommand : ICommand;

/// <summary>Does all that the next part of the rocket needs, and the part itself.</summary>
public readonly record struct CompleteRocketModuleCheatCommand : ICommand;

/// <summary>Takes out of the world what belongs to a quest that is done without being played.</summary>
/// <param name="QuestKey">The quest.</param>
/// <param name="ClearStaleHeroCatchPointers">Nothing points to its units any more either.</param>
public readonly record struct DestroyRocketQuestSpawnedUnitsCommand(string QuestKey, bool ClearStaleHeroCatchPointers) : ICommand;

/// <summary>What both cheats know of the rocket: a main quest of parts, each of which is made of wishes.</summary>
public abstract class RocketQuestCheat(QuestsModel quests, QuestGoalsModel goals, ConstructionsProgressModel builds, FollowedQuest followed)
{
    /// <summary>
    /// Serves both as the root quest's own key and as the parent key in the QuestGoalKey of its
    /// phases.
    /// </summary>
    protected const string Root = "Quest_Rocket_Main";

    protected QuestsModel Quests { get; } = quests;

    protected QuestGoalsModel Goals { get; } = goals;

    protected static bool HasParts(QuestModel quest) => quest.QuestGoalKeys is { Count: > 0 };

    /// <summary>
    /// A direct child of the root without parts is neither a phase nor a leaf by these tests.
    /// </summary>
    protected static bool IsRocketPhaseQuest(QuestModel quest) => quest.QuestGoalKey == Root && HasParts(quest);

    /// <summary>
    /// This does not prove that the quest belongs to the rocket, since any childless quest under
    /// another parent passes. Combine it with IsRocketChainMember or a check of the parent.
    /// </summary>
    protected static bool IsRocketLeafQuest(QuestModel quest) => !string.IsNullOrEmpty(quest.QuestGoalKey) && quest.QuestGoalKey != Root && !HasParts(quest);

    /// <summary>
    /// Covers three levels: the root, its children and its grandchildren. A quest nested deeper is
    /// not a member.
    /// </summary>
    protected bool IsRocketChainMember(QuestModel quest) => quest.QuestKey == Root || quest.QuestGoalKey == Root || IsChildOfRocketPhase(quest);

    bool IsChildOfRocketPhase(QuestModel quest) => Quests.TryGet(quest.QuestGoalKey, out var parent) && parent.QuestGoalKey == Root;

    /// <summary>By their keys: 10 comes before 9.</summary>
    protected IEnumerable<QuestModel> InOrder(Func<QuestModel, bool> filter) => Quests.AllValues.Where(filter).OrderBy(static quest => quest.QuestKey, StringComparer.Ordinal);

    /// <summary>
    /// False both when the root quest does not exist and when it is already finished, so callers
    /// report the two cases with one message.
    /// </summary>
    protected bool TryFindRoot() => Quests.TryGet(Root, out var root) && !root.IsFinished;

    /// <summary>
    /// Adds just the difference for each currency goal, leaving cargo out of what is held. With a
    /// target of 100 and 30 held, 70 is granted; with 120 held the difference is -20 and nothing is
    /// sent.
    /// </summary>
    protected void GrantCurrencyShortfalls(CommandContext context, string questKey)
    {
        foreach (var goal in Goals.Get(questKey).Goals)
            if (goal.Type == GoalType.Currency && goal.TargetAmount - goal.CurrentAmountWithoutCargo is var missing && missing > BigDouble.Zero)
                context.Execute(new AddCurrencyInstantCheatCommand(goal.Key, missing));
    }

    /// <summary>Starts all wishes that can be worked on.</summary>
    protected void AutoStartEligibleRocketLeaves(CommandContext context)
    {
        // Sorting reads all quests before the first one is started, so starting quests does not
        // disturb the loop. A leaf that becomes eligible through one of these starts waits for the
        // next call.
        foreach (var quest in InOrder(quest => IsRocketChainMember(quest) && IsRocketLeafQuest(quest) && quest is { IsFinished: false, IsStarted: false, IsEnabled: true, IsActive: true }))
            context.Execute(new StartQuestCommand(quest.QuestKey));
    }

    protected void ClearTrackedQuestIfFinished() => followed.ForgetFinished();

    /// <summary>The build that belongs to the quest, if it is one that ends with a build.</summary>
    protected ConstructionProgressModel? FindBuild(QuestModel quest) => quest.IsMainQuestAtQuester && builds.TryGet(quest.ConstructionStart, out var build) ? build : null;

    /// <summary>Gives what the build costs, no more, and begins it.</summary>
    protected static void StartBuild(CommandContext context, ConstructionProgressModel build)
    {
        // A build that is already running must not have its cost granted again.
        if (build.IsStarted) return;
        // The cost is granted before the start command, so that the currency is there when the
        // build begins. What the player already holds is not subtracted.
        foreach (var (currency, amount) in build.StartCost) context.Execute(new AddCurrencyInstantCheatCommand(currency, amount));
        context.Execute(new StartConstructionProgressCommand(build.Key));
    }
}

public sealed class CompleteRocketChainQuestCheatCommandHandler(QuestsModel quests, QuestGoalsModel goals, ConstructionsProgressModel builds, FollowedQuest followed)
    : RocketQuestCheat(quests, goals, builds, followed), ICommandHandler<CompleteRocketChainQuestCheatCommand>
{
    public void Execute(CommandContext context, CompleteRocketChainQuestCheatCommand command)
    {
        if (!TryFindRoot())
        {
            Log.Information("[Rocket cheat] Rocket main quest unavailable or already finished.");
            return;
        }

        if (FindNextRocketQuestKey() is not { } step)
        {
            AutoStartEligibleRocketLeaves(context); // what the developer has made possible since: the next press does it
            Log.Information("[Rocket cheat] No actionable rocket quest — start rocket content first.");
            return;
        }

        GrantCurrencyShortfalls(context, step);
        // Removal comes before the goal check, and its flag also clears pointers to the units. The
        // second removal, after the finish, leaves pointers alone.
        context.Execute(new DestroyRocketQuestSpawnedUnitsCommand(step, true));
        context.Execute(new CheckGoalAchievedCommand(step));
        // The order matters: the build is touched only once the goals can finish, so a quest that
        // is not ready neither receives the build cost nor starts the build.
        if (!Goals.Get(step).CanFinish || !TryFinishBuild(context, Quests.Get(step)))
        {
            Log.Warning($"[Rocket cheat] Quest '{step}' still cannot finish (repair timer, prerequisites, biom, etc.).");
            return;
        }

        context.Execute(new FinishQuestCommand(step));
        context.Execute(new DestroyRocketQuestSpawnedUnitsCommand(step, false));
        ClearTrackedQuestIfFinished();
        // Leaves opened by this step are started now, because the search for the next step accepts
        // only leaves in progress.
        AutoStartEligibleRocketLeaves(context);
        Log.Information($"[Rocket cheat] Completed rocket step: '{step}'.");
    }

    /// <summary>
    /// Null means that no leaf is in progress and neither a phase nor the root can be finished.
    /// </summary>
    string? FindNextRocketQuestKey()
    {
        var chain = InOrder(IsRocketChainMember).ToList();
        // Leaves go first, as phases and the root are taken only when their own goals can already
        // finish. Within each group the first key in ordinal order wins.
        var next = chain.Find(static quest => IsRocketLeafQuest(quest) && quest is { IsEnabled: true, IsActive: true, IsInProgress: true })
            ?? chain.Find(quest => IsRocketPhaseQuest(quest) && CanBeFinished(quest))
            ?? chain.Find(quest => quest.QuestKey == Root && CanBeFinished(quest));
        return next?.QuestKey;
    }

    bool CanBeFinished(QuestModel quest) => quest is { IsFinished: false, IsEnabled: true } && Goals.Get(quest.QuestKey).CanFinish;

    /// <summary>The whole rocket is repaired for hours. The first press begins that.</summary>
    bool TryFinishBuild(CommandContext context, QuestModel quest)
    {
        // A quest without a build, or with a finished one, has nothing to wait for and counts as a
        // success.
        if (FindBuild(quest) is not { IsFinished: false } build) return true;
        StartBuild(context, build);
        // The build stays started although false is returned, so a later command skips the start
        // and tests only whether it can be finished.
        if (!build.CanBeFinished) return false;
        context.Execute(new FinishConstructionProgressCommand(build.Key));
        return true;
    }
}

public sealed class CompleteRocketModuleCheatCommandHandler(QuestsModel quests, QuestGoalsModel goals, ConstructionsProgressModel builds, FollowedQuest followed)
    : RocketQuestCheat(quests, goals, builds, followed), ICommandHandler<CompleteRocketModuleCheatCommand>
{
    public void Execute(CommandContext context, CompleteRocketModuleCheatCommand command)
    {
        if (!TryFindRoot())
        {
            Log.Information("[Rocket module cheat] Rocket main quest unavailable or already finished.");
            return;
        }

        if (InOrder(IsRocketPhaseQuest).FirstOrDefault(static quest => quest is { IsFinished: false, IsEnabled: true }) is not { } phase)
        {
            Log.Information("[Rocket module cheat] No active rocket phase found.");
            return;
        }

        // The list is fixed before any leaf is completed. It includes leaves already finished, so
        // a phase with 5 leaves, 2 of them done earlier, is logged with 5.
        var leaves = InOrder(quest => quest.QuestGoalKey == phase.QuestKey && !HasParts(quest)).ToList();
        foreach (var leaf in leaves)
            if (!leaf.IsFinished) CompleteLeafQuest(context, leaf);
        // Tried even if a leaf was skipped; the phase's own goals then decide whether it can
        // finish.
        CompletePhase(context, phase);
        ClearTrackedQuestIfFinished();
        if (phase.IsFinished) Log.Information($"[Rocket module cheat] Completed module '{phase.QuestKey}' ({leaves.Count} leaves).");
    }

    void CompleteLeafQuest(CommandContext context, QuestModel leaf)
    {
        var key = leaf.QuestKey;
        // An earlier leaf's completion may already have started this one through the automatic
        // start below.
        if (!leaf.IsStarted) context.Execute(new StartQuestCommand(key));
        // The start flags are set even for a leaf that is then skipped; the finish flags follow
        // only after the finish command.
        leaf.Data.QuestUnitFocusedOnStart.Value = leaf.Data.QuestConstructionFocusedOnStart.Value = true;
        if (!TryReachGoals(context, key))
        {
            Log.Warning($"[Rocket module cheat] Leaf '{key}' still cannot finish — skipping.");
            return;
        }

        context.Execute(new FinishQuestCommand(key));
        context.Execute(new FinishUnitQuestAnimationCommand(key));
        leaf.Data.QuestUnitFocusedOnFinish.Value = leaf.Data.QuestConstructionFocusedOnFinish.Value = true;
        context.Execute(new DestroyRocketQuestSpawnedUnitsCommand(key, false));
        AutoStartEligibleRocketLeaves(context);
    }

    void CompletePhase(CommandContext context, QuestModel phase)
    {
        if (phase.IsFinished) return;
        var key = phase.QuestKey;
        if (!phase.IsStarted) context.Execute(new StartQuestCommand(key));
        if (!TryReachGoals(context, key))
        {
            Log.Warning($"[Rocket module cheat] Phase '{key}' still cannot finish (prerequisites, biom, etc.).");
            return;
        }

        CompleteConstructionProgress(context, phase);
        context.Execute(new FinishQuestCommand(key));
        context.Execute(new DestroyRocketQuestSpawnedUnitsCommand(key, false));
    }

    /// <summary>
    /// Reads CanFinish last, after the grants, the removal and the check command have run for this
    /// key. False leaves the granted currency with the player.
    /// </summary>
    bool TryReachGoals(CommandContext context, string key)
    {
        GrantCurrencyShortfalls(context, key);
        context.Execute(new DestroyRocketQuestSpawnedUnitsCommand(key, true));
        context.Execute(new CheckGoalAchievedCommand(key));
        return Goals.Get(key).CanFinish;
    }

    void CompleteConstructionProgress(CommandContext context, QuestModel phase)
    {
        if (FindBuild(phase) is not { IsFinished: false } build) return;
        StartBuild(context, build);
        // Written after StartBuild, so that a finish time set by the start cannot replace it. This
        // way the phase does not wait, unlike the step-by-step handler.
        build.Data.FinishTime.Value = default; // long ago
        context.Execute(new FinishConstructionProgressCommand(build.Key));
    }
}
