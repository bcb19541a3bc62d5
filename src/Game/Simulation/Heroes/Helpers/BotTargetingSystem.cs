using System.Numerics;

namespace Grellix.Game;

/// <summary>A catcher looks for prey.</summary>
public readonly record struct BotTargetRequestedEventData(Entity botEntity);

public readonly record struct BotTargetFoundEventData(Entity botEntity, Entity targetUnitEntity);

/// <summary>Gives each catcher that asks a unit of its own, mostly a near one.</summary>
public sealed class BotTargetingSystem(World world, FishingRodsHuntSystem tentacles) : GameSystem
{
    readonly Filter units = world.Filter.With<UnitComponent>().With<PositionComponent>()
        .Without<UnitFsmStates.Spawning>().Without<UnitCatchingMarker>().Without<UnitDeadMarker>().Without<BotHuntTargetMarker>().Build();
    readonly ComponentStore<UnitComponent> components = world.Store<UnitComponent>();
    readonly ComponentStore<UnitZoneForBotMarker> reserved = world.Store<UnitZoneForBotMarker>();
    readonly EventStream<BotTargetRequestedEventData> requests = world.Events<BotTargetRequestedEventData>();
    readonly List<(Entity Unit, float Weight)> candidates = [];

    public override void Update(float dt)
    {
        foreach (var request in requests)
            if (request.botEntity.IsAlive) FindTarget(request.botEntity);
    }

    /// <summary>A bot hunts only calm units that pay exactly what it looks for.</summary>
    public static bool IsSpecial(UnitModel unit, HeroModel hero)
    {
        var cost = unit.CurrentCost;
        if (unit.BehaviourType != UnitBehaviourType.normal || unit.HasCatchingCamera || unit.HasMaxCatchingTime) return true;
        if (hero.CurrenciesTarget is not { } targets || cost.Count > targets.Count) return true;
        foreach (var currency in targets)
            if (!cost.ContainsKey(currency)) return true;
        return false;
    }

    void FindTarget(Entity bot)
    {
        var hero = bot.Get<HeroComponent>();
        var avoided = bot.Get<BotComponent>().avoided;
        candidates.Clear();
        foreach (var entity in units)
        {
            ref var unit = ref components.Get(entity);
            if (!unit.spawnerEntity.IsAlive || !reserved.Has(unit.spawnerEntity) || !unit.spawnerEntity.Has<UnitZoneKeepVisibleMarker>()) continue;
            if (entity == avoided || entity.Has<BotHuntTargetMarker>() || IsSpecial(unit.model, hero.model)) continue;
            if (entity.Has<UnitExtraCurrencyComponent>() && entity.Has<PlayerNearbyMarker>()) continue; // what a feast hides there is left to the player while he can get it
            if (!hero.model.HasEnoughCargoFor(unit.model.Size) || !tentacles.CanTake(entity)) continue;
            var way = entity.Get<PositionComponent>().position - hero.position;
            candidates.Add((entity, 1 / (new Vector2(way.X, way.Z).Length() + 0.01f)));
        }

        if (candidates.Count == 0) return;
        var target = RandomUtils.GetRandomElementWithIntervals(candidates, static candidate => candidate.Weight).Unit;
        target.Set(new BotHuntTargetMarker { catcherGuid = hero.model.Guid }); // at once, or the next one who asks would get it, too
        world.PublishNextFrame(new BotTargetFoundEventData(bot, target));
    }
}
