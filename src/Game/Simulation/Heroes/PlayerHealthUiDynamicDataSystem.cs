using System.Numerics;

namespace Grellix.Game;

/// <summary>What the player's creature has left.</summary>
public sealed class PlayerHealthUiDynamicData(Lifetime lifetime) : IUiDynamicData
{
    readonly Atom<BigDouble> health = new(lifetime, default), maxHealth = new(lifetime, default);

    public Lifetime Lifetime => lifetime;

    public BigDouble Health { get => health.Value; set => health.Value = value; }

    public BigDouble MaxHealth { get => maxHealth.Value; set => maxHealth.Value = value; }

    public Vector3 WorldPos { get; set; }

    public float Scale { get; set; }
}

/// <summary>Shows it over the creature's head, from a blow until it has come back: nobody looks at the corner of the screen then. With the first blow at home one is told where it is safe, and what heals when half is gone.</summary>
public sealed class PlayerHealthUiDynamicDataSystem(World world, UiDynamicContext context, GameData gameData) : GameSystem
{
    const float LingerSeconds = 9;

    readonly EventStream<HeroDamagedEvent> hits = world.Events<HeroDamagedEvent>();
    TimedUiData<PlayerHealthUiDynamicData>? bar;
    bool isWarned, isAdvised;

    public override void Wake() => bar = new(world, context, static lifetime => new(lifetime));

    public override void Update(float dt)
    {
        foreach (var hit in hits)
        {
            if (!hit.targetEntityId.IsAlive || !hit.targetEntityId.Has<PlayerHeroMarker>()) continue;
            if (hit.visualEffect) Tell(ref isWarned, UiConstants.Messages.UNITS_ATTACK);
            if (hit.targetEntityId.Get<HeroComponent>().model.IsHurt) Tell(ref isAdvised, UiConstants.Messages.HEALTH_LOW);
            bar!.Show(hit.targetEntityId, LingerSeconds, static (player, data) => Fill(player, data));
        }

        world.Commit();
        bar!.Update(dt, static (player, data) => Fill(player, data));
    }

    public override void Dispose() => bar?.Dispose();

    void Tell(ref bool wasTold, string message)
    {
        if (gameData.IsPlayingGalaxySkirmora) return; // nowhere there
        if (!wasTold) world.PublishNextFrame(new UINotificationMessageEventData(message));
        wasTold = true;
    }

    static bool Fill(Entity player, PlayerHealthUiDynamicData data)
    {
        var hero = player.Get<HeroComponent>().model;
        (data.Health, data.MaxHealth) = (hero.CurrentHealth, hero.Health);
        data.WorldPos = player.Get<PositionComponent>().position;
        data.Scale = player.TryGet<ScaleComponent>(out var own) ? own.scale : 1;
        return !hero.IsDead && hero.CurrentHealth < hero.Health;
    }
}
