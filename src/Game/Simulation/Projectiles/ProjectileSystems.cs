using System.Numerics;

namespace Grellix.Game;

/// <summary>Something that a unit has thrown at the player's creature.</summary>
public struct ProjectileComponent
{
    public Entity thrower;
    public BigDouble damage;

    /// <summary>It hasn't hit yet.</summary>
    public bool active;

    /// <summary>Whoever is nearer is hit.</summary>
    public float size;

    /// <summary>Until it lies on the ground.</summary>
    public float secondsLeft;
}

/// <summary>A unit throws.</summary>
public struct ProjectileSpawnRequestedEventData
{
    public Entity thrower;
    public BigDouble damage;
    public Vector3 velocity;
    public Vector3 position;
    public float size;

    /// <summary>By so much it looks larger than usual.</summary>
    public float growth;

    /// <summary>So far it flies.</summary>
    public float range;
    public string template;
}

public readonly record struct ProjectileDestroyRequestedEventData(Entity projectileEntity);

/// <summary>While the player reads a page nothing flies at him: it would pile up before his face. On a planet the world stands meanwhile.</summary>
public sealed class ProjectilesSpawnSystem(World world, TemplateCache templates, GameData gameData) : GameSystem
{
    readonly Filter flying = world.Filter.With<ProjectileComponent>().Build();
    readonly EventStream<ProjectileSpawnRequestedEventData> throws = world.Events<ProjectileSpawnRequestedEventData>();
    readonly EventStream<ProjectileDestroyRequestedEventData> ends = world.Events<ProjectileDestroyRequestedEventData>();

    public override void Update(float dt)
    {
        foreach (var end in ends) Shots.Remove(end.projectileEntity);
        if (App.Current.Navigator is { Count: > 1 } && !gameData.IsPlayingGalaxySkirmora)
        {
            foreach (var entity in flying) Shots.Remove(entity);
            return;
        }

        foreach (var shot in throws)
        {
            var entity = Shots.Make(world, templates.Get(shot.template), shot.position);
            var transform = entity.Get<TransformComponent>().transform;
            (transform.Rotation, transform.LocalScale) = (Maths.LookRotation(shot.velocity), new Vector3(1 + shot.growth));
            entity.Set(new VelocityComponent { velocity = shot.velocity });
            entity.Set(new ProjectileComponent { thrower = shot.thrower, damage = shot.damage, active = true, size = shot.size, secondsLeft = shot.range / shot.velocity.Length() });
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
            world.PublishNextFrame(new HeroDamageRequestedEvent(player.entity, shot.thrower, shot.damage, ignoreResist: false, visualEffect: true, isThrown: true));
            world.PublishNextFrame(new ProjectileDestroyRequestedEventData(entity));
            sounds.PlayOneShot(SoundKeys.Splat);
        }
    }
}

/// <summary>What has missed falls at the end of its range and breaks. What is far from the player is taken away.</summary>
public sealed class ProjectilesVisibilitySystem(World world, HeroesModel heroes, TemplateCache templates) : GameSystem
{
    const string Pieces = "FX/Pieces";
    const float MAX_DISTANCE = 100, Height = 2, SecondsToFall = 0.3f, SecondsOfPieces = 1;

    readonly Filter flying = world.Filter.With<ProjectileComponent>().With<PositionComponent>().Build();
    readonly Filter players = world.Filter.With<PlayerHeroMarker>().Build();

    public override void Update(float dt)
    {
        if (flying.IsEmpty || players.IsEmpty) return;
        var player = heroes.LocationPlayer.Position;
        foreach (var entity in flying)
        {
            var position = entity.Get<PositionComponent>().position;
            var way = position - player;
            ref var shot = ref entity.Get<ProjectileComponent>();
            shot.secondsLeft -= dt;
            if (shot.secondsLeft <= 0 || way.X * way.X + way.Z * way.Z > MAX_DISTANCE * MAX_DISTANCE) world.PublishNextFrame(new ProjectileDestroyRequestedEventData(entity));
            else if (shot.active && shot.secondsLeft < SecondsToFall) entity.Get<VelocityComponent>().velocity.Y = -Height / SecondsToFall;
            if (shot.secondsLeft > 0 || !shot.active) continue;
            shot.active = false;
            Shots.Make(world, templates.Get(Pieces), position + new Vector3(0, Height, 0)).Set(new ProjectileComponent { secondsLeft = SecondsOfPieces });
        }
    }
}
