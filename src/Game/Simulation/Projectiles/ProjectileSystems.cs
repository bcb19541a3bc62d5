using System.Numerics;

namespace Grellix.Game;

/// <summary>Something that a unit has thrown at the player's creature.</summary>
public struct ProjectileComponent
{
    public BigDouble damage;

    /// <summary>It hasn't hit yet.</summary>
    public bool active;

    /// <summary>Whoever is nearer is hit.</summary>
    public float size;
}

/// <summary>A unit throws.</summary>
public struct ProjectileSpawnRequestedEventData
{
    public BigDouble damage;
    public Vector3 velocity;
    public Vector3 position;
    public float size;
    public string template;
}

public readonly record struct ProjectileDestroyRequestedEventData(Entity projectileEntity);

public sealed class ProjectilesSpawnSystem(World world, TemplateCache templates) : GameSystem
{
    readonly Filter flying = world.Filter.With<ProjectileComponent>().Build();
    readonly EventStream<ProjectileSpawnRequestedEventData> throws = world.Events<ProjectileSpawnRequestedEventData>();
    readonly EventStream<ProjectileDestroyRequestedEventData> ends = world.Events<ProjectileDestroyRequestedEventData>();

    public override void Update(float dt)
    {
        foreach (var end in ends) Shots.Remove(end.projectileEntity);
        foreach (var shot in throws)
        {
            var entity = Shots.Make(world, templates.Get(shot.template), shot.position);
            entity.Get<TransformComponent>().transform.Rotation = Maths.LookRotation(shot.velocity);
            entity.Set(new VelocityComponent { velocity = shot.velocity });
            entity.Set(new ProjectileComponent { damage = shot.damage, active = true, size = shot.size });
        }
    }

    public override void Dispose()
    {
        foreach (var entity in flying) entity.Destroy();
    }
}

/// <summary>Lets what was thrown hit the creature that is steered.</summary>
public sealed class ProjectilesDamageSystem(World world, HeroesModel heroes, ISoundEffectService sounds) : GameSystem
{
    readonly Filter flying = world.Filter.With<ProjectileComponent>().With<PositionComponent>().Build();

    public override void Update(float dt)
    {
        if (flying.IsEmpty) return;
        var player = heroes.LocationPlayer;
        var position = player.Position;
        foreach (var entity in flying)
        {
            ref var shot = ref entity.Get<ProjectileComponent>();
            if (!shot.active || Vector3.DistanceSquared(entity.Get<PositionComponent>().position, position) >= shot.size * shot.size) continue;
            shot.active = false;
            world.PublishNextFrame(new HeroDamageRequestedEvent(player.entity, default, shot.damage, ignoreResist: false, visualEffect: true));
            world.PublishNextFrame(new ProjectileDestroyRequestedEventData(entity));
            sounds.PlayOneShot(SoundKeys.Splat);
        }
    }
}

/// <summary>Takes away what has missed and is far from the player.</summary>
public sealed class ProjectilesVisibilitySystem(World world, HeroesModel heroes) : GameSystem
{
    const float MAX_DISTANCE = 100;

    readonly Filter flying = world.Filter.With<ProjectileComponent>().With<PositionComponent>().Build();
    readonly Filter players = world.Filter.With<PlayerHeroMarker>().Build();

    public override void Update(float dt)
    {
        if (flying.IsEmpty || players.IsEmpty) return;
        var player = heroes.LocationPlayer.Position;
        foreach (var entity in flying)
        {
            var way = entity.Get<PositionComponent>().position - player;
            if (way.X * way.X + way.Z * way.Z > MAX_DISTANCE * MAX_DISTANCE) world.PublishNextFrame(new ProjectileDestroyRequestedEventData(entity));
        }
    }
}
