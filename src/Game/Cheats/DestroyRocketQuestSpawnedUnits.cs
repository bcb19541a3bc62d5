/*
 * Clears the scene of what a rocket quest has put there, for the quest key in the command. Execute
 * destroys the walking units first, then the marked units on the map, and then takes away stale
 * pointers and zone focus. Each step gathers its entities through Collect into the one shared list
 * and only then changes them.
 */
namespace Grellix.Game;

/// <summary>Ends what walks, waits or is pointed at for a part of the rocket.</summary>
public sealed class DestroyRocketQuestSpawnedUnitsCommandHandler(World world, QuestGoalsModel goals, QuestsModel quests) : ICommandHandler<DestroyRocketQuestSpawnedUnitsCommand>
{
    const string RocketQuestKeyPrefix = "Quest_Rocket_", Root = RocketQuestKeyPrefix + "Main";

    /// <summary>
    /// These join the set of walkers at each run, so walkers of all four phases go whichever quest
    /// is named.
    /// </summary>
    static readonly string[] RocketPhaseWalkerKeys = [RocketQuestKeyPrefix + "1", RocketQuestKeyPrefix + "2", RocketQuestKeyPrefix + "3", RocketQuestKeyPrefix + "4"];

    readonly Filter walkers = world.Filter.With<QuestUnitComponent>().Build();
    readonly Filter marked = world.Filter.With<UnitComponent>().With<QuestUnitMarker>().With<SceneObjectComponent>().Build();
    readonly Filter pointedAt = world.Filter.With<UnitWorldPointMarker>().With<UnitComponent>().Build();
    readonly Filter players = world.Filter.With<PlayerHeroMarker>().Build();

    /// <summary>No entity changes while a filter is gone through.</summary>
    readonly List<Entity> found = [];

    public void Execute(CommandContext context, DestroyRocketQuestSpawnedUnitsCommand command) => DestroyUnitsForQuest(context, command.QuestKey, command.ClearStaleHeroCatchPointers);

    void DestroyUnitsForQuest(CommandContext context, string key, bool clearPointers)
    {
        // An unknown key leaves quest null, and the steps below go on without it.
        quests.TryGet(key, out var quest);
        DestroyWalkingQuestUnits(context, key, quest?.QuestGoalKey);
        DestroyMarkedMapRocketUnits(key);
        if (clearPointers)
        {
            // The length check keeps an empty key from matching units whose HuntOnlyOnQuest is
            // empty too.
            StripPointers(unit => key.Length > 0 && unit.HuntOnlyOnQuest == key);
            UnfocusZones(quest);
            foreach (var player in Collect(players, static player => player.Has<HasActiveSpecialMarker>())) player.Remove<HasActiveSpecialMarker>(); // its pointer goes with it
        }

        // Runs whatever the flag says and covers other rocket quests as well; a pointer stays
        // while its quest is unfinished or unknown.
        StripPointers(unit => unit.HuntOnlyOnQuest?.StartsWith(RocketQuestKeyPrefix, StringComparison.Ordinal) == true && quests.TryGet(unit.HuntOnlyOnQuest, out var hunt) && hunt.IsFinished);
        if (quest?.IsFinished == true) UnfocusZones(quest);
    }

    void DestroyWalkingQuestUnits(CommandContext context, string key, string? parent)
    {
        HashSet<string> walking = [key, .. RocketPhaseWalkerKeys];
        // Root is left out, or ending one part would also take the walkers of the whole rocket
        // quest.
        if (!string.IsNullOrEmpty(parent) && parent != Root) walking.Add(parent);
        Collect(walkers, walker => walking.Contains(walker.Get<QuestUnitComponent>().questKey));
        // The command must not lead back into this handler, as Collect would change the list while
        // it is gone through.
        foreach (var walker in found) context.Execute(new FinishUnitQuestAnimationCommand(walker.Get<QuestUnitComponent>().questKey)); // nobody waits until it arrives
        Destroy(found);
    }

    void DestroyMarkedMapRocketUnits(string key)
    {
        // With no goals under this key the set is empty, and only HuntOnlyOnQuest can still match
        // below.
        var wanted = goals.TryGet(key, out var quest) ? quest.Goals.Where(static goal => goal.Type == GoalType.Currency).Select(static goal => goal.Key).ToHashSet() : [];
        Destroy(Collect(marked, entity => entity.Get<UnitComponent>().model is var unit
            && (unit.Def.cost.Keys.Any(wanted.Contains) || unit.Def.costDynamic.Keys.Any(wanted.Contains) || (unit.IsHuntOnlyOnQuest && unit.HuntOnlyOnQuest == key))));
    }

    void StripPointers(Func<UnitModel, bool> isStale)
    {
        foreach (var entity in Collect(pointedAt, entity => isStale(entity.Get<UnitComponent>().model))) entity.Remove<UnitWorldPointMarker>();
    }

    void UnfocusZones(QuestModel? quest)
    {
        foreach (var unit in quest?.FocusUnitsOnStart ?? [])
            if (unit.Length > 0) world.System<UnitZoneFocusSystem>().UnfocusUnitZones(unit);
    }

    void Destroy(List<Entity> entities)
    {
        foreach (var entity in entities)
            if (entity.IsAlive) world.System<UnitDestroySystem>().DestroyUnit(entity);
    }

    /// <summary>
    /// The list returned is the shared one, and the next call empties it, so use it up before
    /// collecting again.
    /// </summary>
    List<Entity> Collect(Filter filter, Func<Entity, bool> isWanted)
    {
        found.Clear();
        foreach (var entity in filter)
            if (isWanted(entity)) found.Add(entity);
        return found;
    }
}
