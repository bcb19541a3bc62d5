using System.Numerics;
using static Grellix.Domain.CoreConstants;

namespace Grellix.Game;

/// <summary>Shows where a quest that the player has tapped goes on, if need be the way to another world.</summary>
public readonly record struct QuestFocusManualFlow(string QuestKey) : IFlow;

public sealed class QuestFocusManualFlowRunner(
    QuestsModel quests, QuestGoalsModel goals, ConstructionFocusSystem focus, ConstructionsModel constructions, UnitZonesModel zones,
    ReactorsModel reactors, GameData gameData) : QuestFocusRunner, IFlowRunner<QuestFocusManualFlow>
{
    const int DELAY_FRAME_COUNT = 10;
    const string CavesPortal = "caves_portal", Portal = "Portal", Reactor = "Reactor";

    public async Task Execute(FlowContext context, QuestFocusManualFlow flow)
    {
        if (!quests.TryGet(flow.QuestKey, out var quest) || !goals.TryGet(flow.QuestKey, out var goal))
        {
            Log.Warning($"Failed to find quest with key {flow.QuestKey}");
            return;
        }

        await using var view = new Showing(context);
        await view.CloseMenus();
        if (quest.IsInProgress && !goal.CanFinish && !goal.HasEnoughWithCargo) await ShowWhatToDo(context, quest);
        else await ShowWhereToHandIn(context, quest);
    }

    async Task ShowWhatToDo(FlowContext context, QuestModel quest)
    {
        if (QuestGuide.IsShutOut(goals.Get(quest.QuestKey)) && FindGateToEarn() is { IsAlive: true } gate)
        {
            await Show(context, gate, UiConstants.FocusMessages.GateToEarn);
            return;
        }

        if (await TryShow(context, quest, start: true, FindUnfinished(quest) ?? FindHomeOf(quest.Def.biomGoal))) return;
        if (quest.FocusUnitsOnStart is [{ Length: > 0 } unit, ..])
        {
            await TryShowUnit(context, quest, unit, start: true);
            return;
        }

        if (await TryShow(context, quest, start: true, quest.FocusConstructionOnStart)) return;
        if (FindPrey(quest) is { } ring)
        {
            var caller = constructions.AllValues.Find(building => building.Def.spawnUnitZoneKey == ring.Key); // they come when they are called
            if (caller is null ? await TryShowUnit(context, quest, ring.UnitKey, start: true) : await TryShow(context, quest, start: true, caller.Key)) return;
        }

        await TryShow(context, quest, start: true, quest.ConstructionStart);
    }

    /// <summary>A closed one that opens by what the player earns.</summary>
    Entity FindGateToEarn()
    {
        foreach (var gate in gates.GetGateEntities())
            if (!gate.Get<GateComponent>().isOpened && gate.Has<GateZoneComponent>()) return gate;
        return default;
    }

    /// <summary>The first building that still lacks a level.</summary>
    string? FindUnfinished(QuestModel quest) => quest.ConstructionGoals.Keys.FirstOrDefault(key => !goals.Get(quest.QuestKey).Goals.Exists(goal => goal.Key == key && goal.HasEnoughWithCargo));

    /// <summary>Where one grows used to a biome.</summary>
    string? FindHomeOf(Dictionary<string, int> bioms) => constructions.AllValues.Find(building => building.Biom is { } biom && bioms.ContainsKey(biom))?.Key;

    /// <summary>Where those live who pay what is still missing, or who teach most if the quest asks for a level. Open rings to which one can walk come first.</summary>
    UnitZoneModel? FindPrey(QuestModel quest)
    {
        var player = heroes.LocationPlayer.Position;
        var rings = zones.LocationValues.Where(static ring => !ring.Unit.IsHuntOnlyOnQuest)
            .OrderByDescending(ring => ring is { IsActive: true, IsUnlocked: true } && World.Default.Ground.CanWalk(player, ring.Pos, FarthestGround));
        return goals.Get(quest.QuestKey).Goals.Find(static goal => !goal.HasEnoughWithCargo) switch
        {
            { Type: GoalType.Currency, Key: var currency } => rings.ThenBy(ring => Vector3.Distance(player, ring.Pos)).FirstOrDefault(ring => ring.Unit.Def.cost.ContainsKey(currency)),
            { Type: GoalType.LocationLevel } => rings.ThenByDescending(static ring => ring.Unit.Exp).FirstOrDefault(),
            _ => null,
        };
    }

    async Task ShowWhereToHandIn(FlowContext context, QuestModel quest)
    {
        if (!quest.IsStarted && await TryShow(context, quest, start: true, quest.ConstructionStart)) return; // it is to be taken there

        // What its end will show belongs to its end.
        if (!quest.IsFinished && !IsElsewhere(constructions.TryGet(quest.ConstructionFinish ?? "", out var giver) && giver.Def.locationZone == LocationZones.WORLD_3) && FindConstruction(quest.ConstructionFinish) is { IsAlive: true } target)
        {
            await Show(context, target);
            return;
        }

        if (quest.QuestUnitFocusedOnFinish)
        {
            await TryShow(context, quest, start: false, quest.FocusConstructionOnFinish, quest.ConstructionFinish);
            return;
        }

        if (await TryShowUnit(context, quest, quest.FocusUnitOnFinish!, start: false)) return;
        if (Find(quest.FocusConstructionOnFinish, quest.ConstructionFinish).Entity.IsAlive)
            await TryShow(context, quest, start: true, quest.FocusConstructionOnStart, quest.ConstructionStart);
    }

    /// <summary>The first of these constructions that stands.</summary>
    (Entity Entity, string Key) Find(params string?[] keys)
    {
        foreach (var key in keys)
            if (FindConstruction(key) is { IsAlive: true } found) return (found, key!);
        return default;
    }

    async Task<bool> TryShow(FlowContext context, QuestModel quest, bool start, params string?[] keys)
    {
        var (target, key) = Find(keys);
        if (!target.IsAlive) return false;
        if (IsElsewhere(constructions.TryGet(key, out var construction) && construction.Def.locationZone == LocationZones.WORLD_3)) await ShowPortal(context);
        else await Show(context, target, start ? quest.Def.focusConstructionOnStartMessage : quest.Def.focusConstructionOnFinishMessage);
        context.Execute(new FinishQuestFocusCommand(quest.QuestKey, Unit: false, start));
        context.Execute(new FinishConstructionProgressFocusCommand(key));
        return true;
    }

    async Task<bool> TryShowUnit(FlowContext context, QuestModel quest, string unitKey, bool start)
    {
        if (IsElsewhere(zones.AllValues.Any(zone => zone.UnitKey == unitKey && zone.Def.locationZone == LocationZones.WORLD_3)))
        {
            await ShowPortal(context);
            return true;
        }

        Wake(unitKey);
        await Wait.Frames(DELAY_FRAME_COUNT);
        try
        {
            if (!await TryShowUnit(context, unitKey)) return await TryShowLockedRing(context, unitKey);
            context.Execute(new FinishQuestFocusCommand(quest.QuestKey, Unit: true, start));
            return true;
        }
        finally
        {
            LetSleep(unitKey);
        }
    }

    bool IsElsewhere(bool isInWorld3) => isInWorld3 != (gameData.CurrentLocationZone.Value == LocationZones.WORLD_3);

    async Task ShowPortal(FlowContext context)
    {
        var key = gameData.CurrentLocationZone.Value == LocationZones.WORLD_3 ? CavesPortal : reactors.IsPortalActive ? Portal : Reactor;
        if (focus.GetFocusConstruction(key) is { IsAlive: true } portal) await Show(context, portal);
        else Log.Warning($"Failed to find portal entity for focusing: {key}");
    }
}
