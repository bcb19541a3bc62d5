/*
 * Shows the player the units and constructions that quests point to, and records each showing so
 * that it isn't due again. Each runner keeps a computed flag that says whether a quest still has
 * something due, and its Execute goes on to ShowAll only if that holds and a single page is open.
 * ShowAll then walks over a copied list of quests, asks before each showing whether the moment
 * allows it, and executes a finish command afterwards. The runners partly cover the same quests: a
 * finished quest's unit or construction can be shown by two of them, and the shared marks on the
 * quest keep the second from repeating it.
 */
namespace Grellix.Game;

/// <summary>Shows, once, where a quest that has begun or ended leads.</summary>
public readonly record struct QuestFocusFlow : IFlow;

/// <summary>Shows all units of a quest that names several.</summary>
public readonly record struct QuestFocusUnitFlow : IFlow;

/// <summary>Shows what a finished quest has opened here.</summary>
public readonly record struct QuestFocusConstructionFlow : IFlow;

public sealed class QuestFocusFlowRunner(Lifetime lifetime, QuestsModel quests, QuestGiversModel givers) : QuestFocusRunner, IFlowRunner<QuestFocusFlow>
{
    /// <summary>
    /// Wider than what ShowAll can do at once: a quest whose turn hasn't come keeps this true. A
    /// finished quest counts until both its marks are set, so with the unit seen and the
    /// construction not, it is still due.
    /// </summary>
    readonly Computed<bool> isAnythingDue = new(lifetime, () => quests.AllValues.Exists(static quest =>
        quest.IsStarted && !quest.QuestConstructionFocusedOnStart || QuestGuide.ShowsUnit(quest)
        || quest.IsFinished && !(quest.QuestUnitFocusedOnFinish && quest.QuestConstructionFocusedOnFinish) || HasAllParts(quest)));

    public Task Execute(FlowContext context, QuestFocusFlow flow) =>
        isAnythingDue.Value && context.RootNavigator.Count == 1 ? ShowAll(context) : Task.CompletedTask; // not behind a page

    async Task ShowAll(FlowContext context)
    {
        // The lists are copied because the commands in the loop change the very marks that are
        // filtered on. The list of finished quests is made only after this loop, so it also holds
        // one that finishes during these showings.
        foreach (var quest in quests.AllValues.Where(static quest => quest.IsStarted).ToList())
        {
            if (!Leads(quest)) continue; // its turn comes with the line at the top
            // The moment is asked anew before each showing, since the one before may have taken a
            // while. The unit must also be the one that the next step of the guidance names.
            if (moment.MayFly && QuestGuide.ShowsUnit(quest) && guidance.Next?.Place?.Unit == quest.FocusUnitOnStart) await ShowUnit(context, quest, quest.FocusUnitOnStart!, start: true);
            if (moment.MayFly && !quest.QuestConstructionFocusedOnStart) await ShowConstruction(context, quest, start: true);
        }

        // Whom one can catch then waits until he has enjoyed its reward. A new way is what he has worked for: he sees it right after that.
        foreach (var quest in quests.AllValues.Where(static quest => quest.IsFinished).ToList())
        {
            if (moment.MayFly && !quest.QuestUnitFocusedOnFinish) await ShowUnit(context, quest, quest.FocusUnitOnFinish!, start: false);
            if (moment.MayShowWayOf(quest.QuestKey) && !quest.QuestConstructionFocusedOnFinish) await ShowConstruction(context, quest, start: false);
        }

        foreach (var quest in quests.AllValues.Where(HasAllParts).ToList())
            if (moment.MayFly) await ShowWhole(context, quest);
    }

    static bool HasAllParts(QuestModel quest) => quest is { IsFinished: false, QuestConstructionFocusRequested: true };

    /// <summary>Who has begun the repair already knows.</summary>
    async Task ShowWhole(FlowContext context, QuestModel quest)
    {
        // The request is finished below even if there was nothing to show, so it gets one try.
        if (guidance.IsAimReady && FindConstruction(quest.ConstructionFinish) is { IsAlive: true } target) await Show(context, target, UiConstants.FocusMessages.AllParts);
        context.Execute(new FinishQuestFocusRequestCommand(quest.QuestKey));
    }

    /// <summary>A ring that is far away needs some frames to wake. Until its units are there, it stays awake, and the next pass finds them.</summary>
    async Task ShowUnit(FlowContext context, QuestModel quest, string unitKey, bool start)
    {
        Wake(unitKey);
        var leads = start && Leads(quest);
        // Three things count as done: a starting unit he already knows, a unit that was shown, or
        // else its locked ring. If all fail, the quest stays unmarked for a later pass. A
        // finishing unit is shown even if he knows it.
        if (!(start && IsKnown(unitKey)) && !await TryShowUnit(context, unitKey, leads) && !await TryShowLockedRing(context, unitKey)) return;
        context.Execute(new FinishQuestFocusCommand(quest.QuestKey, Unit: true, start));
        LetSleep(unitKey);
    }

    async Task ShowConstruction(FlowContext context, QuestModel quest, bool start)
    {
        var key = start ? quest.FocusConstructionOnStart : quest.FocusConstructionOnFinish;
        // Leaving here sets no mark, so it is tried again. A start needs only a living target, a
        // finish also his land and the right moment to teach.
        if (FindConstruction(key) is not { IsAlive: true } target || !start && !(IsInHisLand(key) && MayTeach(context, quest))) return;
        // After a finish, what matters is the giver at that construction: the quest that needs him
        // comes first, then his own.
        var leads = Leads(start ? quest : givers.Get(key!) is var giver && giver.NeededBy is { } needs ? needs : giver.Quest);
        await Show(context, target, start ? quest.Def.focusConstructionOnStartMessage : quest.Def.focusConstructionOnFinishMessage, leads: leads);
        context.Execute(new FinishQuestFocusCommand(quest.QuestKey, Unit: false, start));
        context.Execute(new FinishConstructionProgressFocusCommand(key!));
    }
}

public sealed class QuestFocusUnitFlowRunner(Lifetime lifetime, QuestsModel quests, UnitFocusSystem units) : QuestFocusRunner, IFlowRunner<QuestFocusUnitFlow>
{
    readonly Computed<bool> isAnythingDue = new(lifetime, () => quests.AllValues.Exists(static quest =>
        IsDue(quest) || quest is { IsFinished: true, QuestUnitFocusedOnFinish: false }));

    public Task Execute(FlowContext context, QuestFocusUnitFlow flow) =>
        isAnythingDue.Value && context.RootNavigator.Count == 1 ? ShowAll(context) : Task.CompletedTask;

    /// <summary>A single one is shown as soon as the line at the top leads there.</summary>
    static bool IsDue(QuestModel quest) => QuestGuide.ShowsUnit(quest) && quest.FocusUnitsOnStart.Length > 1;

    async Task ShowAll(FlowContext context)
    {
        // A quest that doesn't lead yet is passed over unmarked and remains due.
        foreach (var quest in quests.AllValues.Where(IsDue).ToList())
            if (moment.MayFly && Leads(quest)) await Show(context, quest, quest.FocusUnitsOnStart, start: true);
        foreach (var quest in quests.AllValues.Where(static quest => quest is { IsFinished: true, QuestUnitFocusedOnFinish: false }).ToList())
            if (moment.MayFly) await Show(context, quest, [quest.FocusUnitOnFinish!], start: false);
    }

    async Task Show(FlowContext context, QuestModel quest, string[] unitKeys, bool start)
    {
        foreach (var key in unitKeys) Wake(key);
        // One living unit is enough to begin. With none, nothing is marked and the woken units
        // aren't put back to sleep.
        if (!unitKeys.Any(key => units.GetFocusUnit(key).IsAlive)) return;

        await using var view = new Showing(context);
        view.BlockInput();
        foreach (var key in unitKeys)
        {
            if (await view.FlyTo(units.GetFocusUnit(key))) await view.Say(UiConstants.FocusMessages.QuestTarget);
            // The mark belongs to the whole quest, so it is set with the first unit, even if the
            // flight there didn't succeed.
            context.Execute(new FinishQuestFocusCommand(quest.QuestKey, Unit: true, start));
            LetSleep(key);
        }
    }
}

public sealed class QuestFocusConstructionFlowRunner(Lifetime lifetime, QuestsModel quests, ConstructionFocusSystem constructions) : QuestFocusRunner, IFlowRunner<QuestFocusConstructionFlow>
{
    readonly Computed<bool> isAnythingDue = new(lifetime, () => quests.AllValues.Exists(IsDue));

    public Task Execute(FlowContext context, QuestFocusConstructionFlow flow) =>
        isAnythingDue.Value && context.RootNavigator.Count == 1 ? ShowAll(context) : Task.CompletedTask;

    static bool IsDue(QuestModel quest) => quest is { IsFinished: true, QuestConstructionFocusedOnFinish: false };

    async Task ShowAll(FlowContext context)
    {
        foreach (var quest in quests.AllValues.Where(IsDue).ToList())
        {
            var target = constructions.GetFocusConstruction(new FocusConstruction(quest.FocusConstructionOnFinish!, ConstructionFocusType.Construction, InLocation: true));
            // Passes over this quest only. It stays due, and the others still get their turn.
            if (!target.IsAlive || !moment.MayFly || !IsInHisLand(quest.FocusConstructionOnFinish) || !MayTeach(context, quest)) continue;
            await Show(context, target, UiConstants.FocusMessages.Opened);
            context.Execute(new FinishQuestFocusRequestCommand(quest.QuestKey));
            context.Execute(new FinishQuestFocusCommand(quest.QuestKey, Unit: false, Start: false)); // or it would be shown again
        }
    }
}
