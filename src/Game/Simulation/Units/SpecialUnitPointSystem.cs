using System.Numerics;

namespace Grellix.Game;

/// <summary>The special unit to which the player is shown the way.</summary>
public struct SpecialUnitWorldPointMarker;

/// <summary>On the player: a special unit is shown, with a pointer of this template.</summary>
public struct HasActiveSpecialMarker
{
    public string template;
}

/// <summary>Chooses that special unit: the nearest to which one can walk. Who doesn't stay comes first, then what the quest wants that the player follows.</summary>
public sealed class SpecialUnitPointSystem(World world, GameData gameData) : GameSystem
{
    /// <summary>Another one must be so much nearer that the choice never jumps to and fro.</summary>
    const float Difference = 10;

    /// <summary>Of those that only a quest wants: whoever has begun to chase one goes on with it, while it is so near.</summary>
    const float DifferenceOfChased = 40;

    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build();
    readonly Filter units = world.Filter.With<UnitComponent>().With<CanContainSpecialUnitWorldPointMarker>().Build();
    readonly Filter points = world.Filter.With<UnitComponent>().With<SpecialUnitWorldPointMarker>().Build();

    public override void Update(float dt)
    {
        if (!players.TryFirst(out var player)) return;
        points.TryFirst(out var current);
        var chosen = Choose(player.Get<HeroComponent>().model.Position, current);
        if (chosen != current)
        {
            if (current.IsAlive) current.Remove<SpecialUnitWorldPointMarker>();
            if (chosen.IsAlive) chosen.Set<SpecialUnitWorldPointMarker>();
        }

        var template = chosen.IsAlive ? chosen.Get<UnitComponent>().model.SpecialWorldPointerTemplate : null;
        var isShown = player.TryGet<HasActiveSpecialMarker>(out var shown);
        if (isShown && shown.template != template) player.Remove<HasActiveSpecialMarker>(); // and comes back with the other one
        else if (!isShown && template is not null) player.Set(new HasActiveSpecialMarker { template = template });
    }

    Entity Choose(Vector3 from, Entity current)
    {
        var (best, bestRank, bestDistance) = (default(Entity), 0, 0f);
        foreach (var entity in units)
        {
            var unit = entity.Get<UnitComponent>();
            if (!IsWanted(unit.model, unit.position, from) || !world.Ground.CanWalkToUnit(from, unit.position)) continue;
            var rank = !unit.model.IsHuntOnlyOnQuest && (unit.model.HasLifetime || unit.model.IsPrize) ? 2 : unit.model.IsHuntOnlyOnQuest && unit.model.HuntOnlyOnQuest == gameData.TrackedQuestKey.Value ? 1 : 0;
            var distance = Vector3.Distance(unit.position, from);
            if (entity == current) distance -= unit.model.IsHuntOnlyOnQuest && distance < DifferenceOfChased ? DifferenceOfChased : Difference;
            if (best.IsAlive && (rank == bestRank ? distance >= bestDistance : rank < bestRank)) continue;
            (best, bestRank, bestDistance) = (entity, rank, distance);
        }

        return best;
    }

    /// <summary>Those that only a quest wants are shown until it has enough, others in their own land.</summary>
    static bool IsWanted(UnitModel unit, Vector3 place, Vector3 player) =>
        unit.IsHuntOnlyOnQuest ? unit.IsCurrentCostContainsAnyQuestCurrency : unit.IsSpecialPointerAvailable && CoreConstants.LocationZones.LandAt(place) == CoreConstants.LocationZones.LandAt(player);
}
