using System.Numerics;

namespace Grellix.Game;

/// <summary>Finds the armoured units in front of a hero.</summary>
public sealed class BlasterTargetingSystem(World world) : GameSystem
{
    readonly Filter armored = world.Filter.With<UnitComponent>().With<UnitArmorActiveMarker>().With<PositionComponent>().Build();

    /// <summary>At least as far as the arms, or shells would stay shut within the hero's ring.</summary>
    public static float RangeOf(Entity blasterEntity)
    {
        var range = blasterEntity.Get<BlasterComponent>().model.Range.ToFloatUnsafe();
        return blasterEntity.TryGet<HeroComponent>(out var hero) ? MathF.Max(range, hero.model.CatchingRadius.ToFloatUnsafe()) : range;
    }

    /// <summary>Fills the list, and says whether anything is in it.</summary>
    public bool GetBlasterTargets(Entity blasterEntity, List<Entity> targets)
    {
        targets.Clear();
        if (!blasterEntity.TryGet<VisualRootComponent>(out var look)) return false;
        var blaster = blasterEntity.Get<BlasterComponent>().model;
        var position = blasterEntity.Get<PositionComponent>().position;
        var (range, half) = (RangeOf(blasterEntity), blaster.Angle.ToFloatUnsafe() / 2);
        var forward = look.visualRoot.Forward with { Y = 0 };
        foreach (var unit in armored)
        {
            var way = (unit.Get<PositionComponent>().position - position) with { Y = 0 };
            if (way.LengthSquared() <= range * range && (way == default || Maths.Degrees(forward, way) <= half)) targets.Add(unit);
        }

        targets.Sort((one, other) => DistanceTo(one).CompareTo(DistanceTo(other))); // a single shot is for one that the arms reach
        return targets.Count > 0;

        float DistanceTo(Entity unit) => ((unit.Get<PositionComponent>().position - position) with { Y = 0 }).LengthSquared();
    }
}

/// <summary>Fires volleys at them.</summary>
public sealed class BlasterShootSystem(World world, BlasterTargetingSystem targeting, ISoundEffectService sounds) : GameSystem
{
    /// <summary>So many more crack at once of a kind that doesn't know him yet: whoever has just bought a single shot has his arms full.</summary>
    const float ExtraAtFirst = 2;

    readonly Filter blasters = world.Filter.With<BlasterComponent>().With<PositionComponent>().Build();
    readonly List<Entity> targets = [];

    public override void Update(float dt)
    {
        foreach (var entity in blasters)
        {
            ref var blaster = ref entity.Get<BlasterComponent>();
            if (blaster.duration > 0)
            {
                blaster.duration -= dt;
                continue;
            }

            blaster.duration = blaster.model.Cooldown.ToFloatUnsafe();
            if (blaster.model.AttacksCount > BigDouble.Zero) ShootBlaster(ref blaster, entity);
        }
    }

    void ShootBlaster(ref BlasterComponent blaster, Entity blasterEntity)
    {
        if (!targeting.GetBlasterTargets(blasterEntity, targets)) return;
        var model = blaster.model;
        var position = blasterEntity.Get<PositionComponent>().position;
        var range = model.Range.ToFloatUnsafe();
        var shots = 0;
        foreach (var target in targets)
        {
            if (shots >= model.AttacksCount + MathF.Round(ExtraAtFirst * (1 - target.Get<UnitComponent>().model.Wariness))) break;
            var way = (target.Get<PositionComponent>().position - position) with { Y = 0 };
            if (world.Physics.Ray(position, way, MathF.Max(range, way.Length()), Layers.Default, out _)) continue; // also what stands behind the unit is in the way
            world.PublishNextFrame(new BlasterProjectileSpawnRequestedEventData
            {
                damage = RandomUtils.Roll(model.CriticalDamageChance) ? model.Damage * model.CriticalDamageMultiplier : model.Damage,
                position = position,
                flightDuration = model.FlightDuration,
                target = target,
                template = model.ProjectileTemplate,
            });
            blaster.lastShootTime = (float)Clock.Time;
            shots++;
        }

        if (shots > 0) sounds.PlayOneShot(SoundKeys.Horn);
    }
}
