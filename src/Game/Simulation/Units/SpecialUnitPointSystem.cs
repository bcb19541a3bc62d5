using System.Numerics;

namespace Grellix.Game;

/// <summary>The special unit to which the player is shown the way.</summary>
public struct SpecialUnitWorldPointMarker;

/// <summary>On the player: a special unit is shown, with a pointer of this template.</summary>
public struct HasActiveSpecialMarker
{
    public string template;
}

/// <summary>Chooses that special unit.</summary>
public sealed class SpecialUnitPointSystem(World world) : GameSystem
{
    /// <summary>Another one must be so much nearer, in squared distances, that the choice never jumps to and fro.</summary>
    const float Difference = 2500;

    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build();
    readonly Filter units = world.Filter.With<UnitComponent>().With<CanContainSpecialUnitWorldPointMarker>().Build();
    readonly Filter points = world.Filter.With<UnitComponent>().With<SpecialUnitWorldPointMarker>().Build();

    public override void Update(float dt)
    {
        if (!players.TryFirst(out var player)) return;
        if (points.TryFirst(out var current) && !IsWanted(current)) current.Remove<SpecialUnitWorldPointMarker>();
        if ((current.IsAlive && IsWanted(current)) || TryChoose(out current))
        {
            var template = current.Get<UnitComponent>().model.SpecialWorldPointerTemplate!;
            if (!player.TryGet<HasActiveSpecialMarker>(out var shown)) player.Set(new HasActiveSpecialMarker { template = template });
            else if (shown.template != template) player.Remove<HasActiveSpecialMarker>(); // and comes back with the other one
        }
        else
        {
            player.Remove<HasActiveSpecialMarker>();
            return;
        }

        var position = player.Get<HeroComponent>().model.Position;
        var distance = Distance(current, position);
        foreach (var unit in units)
        {
            if (unit == current || !IsWanted(unit) || distance - Distance(unit, position) <= Difference) continue;
            current.Remove<SpecialUnitWorldPointMarker>();
            unit.Set<SpecialUnitWorldPointMarker>();
            return;
        }
    }

    bool TryChoose(out Entity chosen)
    {
        foreach (var unit in units)
        {
            if (!unit.Get<UnitComponent>().model.IsSpecialPointerAvailable || !IsWanted(unit)) continue;
            unit.Set<SpecialUnitWorldPointMarker>();
            chosen = unit;
            return true;
        }

        chosen = default;
        return false;
    }

    /// <summary>Those that only a quest wants are shown until it has enough.</summary>
    static bool IsWanted(Entity unit) => unit.Get<UnitComponent>().model is { IsHuntOnlyOnQuest: false } or { IsCurrentCostContainsAnyQuestCurrency: true };

    static float Distance(Entity unit, Vector3 player) => Vector3.DistanceSquared(unit.Get<UnitComponent>().position, player);
}
