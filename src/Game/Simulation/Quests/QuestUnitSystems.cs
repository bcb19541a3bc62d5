/*
 * Shows which units matter to a running quest, sends a walking unit from a finished quest's
 * building to the quest's target, and lets a small runner out of certain caught units.
 * SpawnQuestUnit creates the walking unit. From then on its agent moves the object, while Update
 * follows it, ends the quest's animation on arrival and later removes it. The runner starts from a
 * catch event and is moved by its own system, without an agent. Both systems hold pooled objects
 * for their entities and give them back on arrival or in Dispose.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Marks the units that pay something for a running quest.</summary>
public sealed class QuestUnitNotifySystem(World world) : GameSystem
{
    /// <summary>
    /// ActiveQuestUnitMarker is not part of this filter, so setting or removing it in the loop
    /// below doesn't change which units match.
    /// </summary>
    readonly Filter units = world.Filter.With<UnitComponent>().With<QuestUnitMarker>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in units)
        {
            var unit = entity.Get<UnitComponent>();
            var isShown = unit.model.IsCurrentCostContainsAnyQuestCurrency && !UnitFsm.IsJumpingToHero(unit.stateMachine);
            // The marker remembers what the notifiers were last told, so they are switched only
            // when the answer changes and not in each frame.
            if (isShown == entity.Has<ActiveQuestUnitMarker>()) continue;
            foreach (var notifier in entity.Get<QuestUnitMarker>().notifiers) notifier.Active = isShown;
            if (isShown) entity.Set<ActiveQuestUnitMarker>();
            else entity.Remove<ActiveQuestUnitMarker>();
        }
    }
}

/// <summary>Sends a unit from the building where a quest was handed in to the place that it is about.</summary>
public sealed class QuestUnitSystem(World world, TemplateCache templates, QuestsModel quests, ConstructionsModel constructions) : GameSystem
{
    /// <summary>So near it has arrived.</summary>
    const float Arrival = 5;

    /// <summary>
    /// Counted from the arrival: the unit is hidden at once, but its object and entity stay this
    /// long.
    /// </summary>
    const float SecondsToGo = 2;

    /// <summary>So much farther away than usual the view stays, so that the building and the player's creature are seen, too.</summary>
    const float ViewScale = 2.1f;

    readonly Filter units = world.Filter.With<QuestUnitComponent>().Build();
    readonly GroundPath path = new();

    /// <returns>The unit, or none if the quest has none. Then nothing is left to be shown of it.</returns>
    public Entity? SpawnQuestUnit(string questKey)
    {
        // A quest without a unit ends its animation here at once, unless it is a main quest: for
        // that one no command is sent from here.
        var quest = quests.Get(questKey);
        if (string.IsNullOrEmpty(quest.SpawnQuestUnitOnFinish))
        {
            if (!quest.IsMainQuest) FinishQuestAnimation(questKey);
            return null;
        }

        var start = FindStart(constructions.Get(quest.ConstructionFinish!), quest.QuestUnitTargetPosition);
        var instance = SceneObjectPool.Instantiate(templates.Get(quest.SpawnQuestUnitOnFinish), start, Quaternion.Identity);
        var config = instance.Get<QuestUnitConfig>() ?? throw new InvalidOperationException($"'{quest.SpawnQuestUnitOnFinish}' has no QuestUnitConfig");
        // Update hides this root on arrival, and Dispose gives the object back without showing it
        // again, so it is switched on for each new unit.
        config.visualRoot.Active = true;
        config.agent.movesObject = true; // it has no systems of a usual unit
        config.agent.speed = quest.QuestUnitSpeed;
        config.agent.Enabled = true;
        config.agent.SetDestination(quest.QuestUnitTargetPosition);

        var entity = world.CreateEntity();
        entity.Set(new PositionComponent { position = start });
        entity.Set(new SceneObjectComponent { sceneObject = instance });
        entity.Set(new FocusScaleComponent { scale = new Vector3(ViewScale) });
        // The deadline is twice the time that the way should take: 60 long at speed 6 gives 20
        // seconds. Speeds below 1 count as 1, which also rules out a division by zero. Without a
        // path the length is 0, so the deadline is now and the unit counts as arrived without
        // walking.
        entity.Set(new QuestUnitComponent
        {
            target = quest.QuestUnitTargetPosition,
            transform = instance.Transform,
            visualRoot = config.visualRoot,
            agent = config.agent,
            questKey = questKey,
            latestArrival = (float)Clock.Time + 2 * FindWay(start, quest.QuestUnitTargetPosition) / Math.Max(quest.QuestUnitSpeed, 1),
        });
        return entity;
    }

    public void FinishQuestAnimation(string questKey)
    {
        // The quest's own command goes first, and only then is the goal above it checked, if the
        // quest names one.
        world.Execute(new FinishUnitQuestAnimationCommand(questKey));
        if (quests.Get(questKey).QuestGoalKey is { Length: > 0 } parent) world.Execute(new CheckGoalAchievedCommand(parent));
    }

    public override void Update(float dt)
    {
        foreach (var entity in units)
        {
            // Taken by reference, so that the flag and the time set below stay in the component.
            // In a copy they would be lost, and the quest would end again in each frame.
            ref var unit = ref entity.Get<QuestUnitComponent>();
            // The agent moves only the scene object, so the entity's position is copied from it,
            // also while the unit waits hidden.
            entity.Get<PositionComponent>().position = unit.transform.Position;
            if (!unit.isReachedTarget)
            {
                // Both sides are squared: 4 away gives 16, which is not above 25, so it has
                // arrived. Past its deadline it counts as arrived wherever it stands, so a stuck
                // unit can't hold up the quest.
                if (Vector3.DistanceSquared(unit.transform.Position, unit.target) > Arrival * Arrival && Clock.Time < unit.latestArrival) continue;
                unit.isReachedTarget = true;
                unit.reachedTargetTime = (float)Clock.Time + SecondsToGo;
                unit.visualRoot.Active = false;
                unit.agent.ClearPath();
                FinishQuestAnimation(unit.questKey);
            }
            else if (Clock.Time > unit.reachedTargetTime)
            {
                // Shown again before it goes back to the pool. The entity is destroyed last,
                // because unit still refers to its component.
                unit.visualRoot.Active = true;
                SceneObjectPool.Destroy(unit.transform.Object);
                entity.Destroy();
            }
        }
    }

    public override void Dispose()
    {
        foreach (var entity in units) SceneObjectPool.Destroy(entity.Get<QuestUnitComponent>().transform.Object);
    }

    /// <summary>On open ground behind the building, so that its way is seen.</summary>
    Vector3 FindStart(ConstructionModel building, Vector3 target)
    {
        // Half a radius from the centre, on the side away from the target: with radius 8 and the
        // target to the east, 4 to the west. If no ground is found within a radius of that point,
        // the centre itself is used.
        var behind = building.Pos - Maths.Direction(target - building.Pos) * building.Radius / 2;
        return world.Ground.Nearest(behind, building.Radius, out var beside) ? beside : building.Pos;
    }

    /// <returns>Its length. Who has none has arrived: nobody waits for him.</returns>
    float FindWay(Vector3 from, Vector3 to)
    {
        if (!world.Ground.Path(from, to, path)) return 0;
        var length = 0f;
        // Adds up the legs between corners, so detours count: legs of 3 and 4 make 7, not the 5 of
        // the straight line.
        for (var i = 1; i < path.Corners.Count; i++) length += Vector3.Distance(path.Corners[i - 1], path.Corners[i]);
        return length;
    }
}

/// <summary>Lets something out of a caught unit: it runs back to where that was caught, and is gone.</summary>
public sealed class SpecialQuestUnitSystem(World world, TemplateCache templates, UnitsModel units) : GameSystem
{
    /// <summary>
    /// ArrivalSquared is already squared, unlike Arrival above: the runner is there at about 1.7.
    /// </summary>
    const float Speed = 10, ArrivalSquared = 3;

    readonly Filter freed = world.Filter.With<SpecialQuestUnitComponent>().Build();
    readonly EventStream<UnitCatchEvent> catches = world.Events<UnitCatchEvent>();

    public override void Update(float dt)
    {
        foreach (var caught in catches)
            if (units.Get(caught.unitKey).SpawnSpecialQuestUnitOnDeath is { Length: > 0 } template) Free(template, caught);

        foreach (var entity in freed)
        {
            var one = entity.Get<SpecialQuestUnitComponent>();
            var way = one.target - one.transform.Position;
            // The step is never longer than what is left: at speed 10 a frame of 0.1 seconds
            // allows 1, but with 0.4 to go it moves 0.4. Otherwise a long frame would carry it
            // past the target.
            one.transform.Position += Maths.Direction(way) * MathF.Min(one.speed * dt, way.Length());
            if (Vector3.DistanceSquared(one.transform.Position, one.target) > ArrivalSquared) continue;
            SceneObjectPool.Destroy(one.transform.Object);
            entity.Destroy();
        }
    }

    public override void Dispose()
    {
        foreach (var entity in freed) SceneObjectPool.Destroy(entity.Get<SpecialQuestUnitComponent>().transform.Object);
    }

    // The view stays with the creature: it can't follow two.
    void Free(string template, in UnitCatchEvent caught)
    {
        // It starts at the hero and runs to where the unit was caught. The height is taken out of
        // its facing, so that it doesn't tilt on a slope.
        var way = caught.unitPosition - caught.heroPosition;
        var instance = SceneObjectPool.Instantiate(templates.Get(template), caught.heroPosition, Maths.LookRotation(way with { Y = 0 }));
        var entity = world.CreateEntity();
        entity.Set(new SceneObjectComponent { sceneObject = instance });
        entity.Set(new SpecialQuestUnitComponent { target = caught.unitPosition, speed = Speed, transform = instance.Transform });
    }
}
