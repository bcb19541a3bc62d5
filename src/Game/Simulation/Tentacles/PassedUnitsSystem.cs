using System.Numerics;

namespace Grellix.Game;

/// <summary>Who runs past animals that pay next to nothing leaves them alone, so that there is room for those he is after. Once he stops among them he catches them.</summary>
public sealed class PassedUnitsSystem(World world, UnitsModel kinds) : GameSystem
{
    /// <summary>The best animal that was ever caught pays so many times as much for the same room.</summary>
    const int Better = 4;

    /// <summary>Who has left the place where he was half a second ago so far behind doesn't stop here.</summary>
    const float SecondsBehind = 0.5f, FarBehind = 9;

    const float SecondsLeftAlone = 0.1f;

    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly Filter free = world.Filter.With<UnitComponent>().With<PlayerNearbyMarker>().Without<UnitCatchingMarker>().Without<BotHuntTargetMarker>().Build();

    Vector3 behind;

    public override void Update(float dt)
    {
        if (!players.TryFirst(out var player) || player.Get<HeroComponent>() is not { active: true } hero) return;
        var place = hero.position;
        behind = Vector3.Lerp(behind, place, MathF.Min(dt / SecondsBehind, 1));
        if (Vector3.DistanceSquared(behind, place) < FarBehind * FarBehind) return;

        var reach = hero.model.CatchingRadius.ToFloatUnsafe();
        foreach (var entity in free)
            if (entity.Get<UnitComponent>() is var unit && Vector3.DistanceSquared(unit.position with { Y = place.Y }, place) <= reach * reach && IsPoor(unit.model))
                entity.Set(new BlockFishingTimerMarker { time = SecondsLeftAlone });
    }

    bool IsPoor(UnitModel unit)
    {
        if (!unit.WasCaught) return false;
        var (currency, pay) = unit.PrimaryCurrency;
        foreach (var other in kinds.AllValues)
            if (other.WasCaught && other.PrimaryCurrency is var best && best.Key == currency && best.Amount * unit.Size > pay * other.Size * Better)
                return true;
        return false;
    }
}
