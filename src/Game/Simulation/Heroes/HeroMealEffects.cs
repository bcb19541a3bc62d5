using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>On a hero: what flies about when it eats.</summary>
public struct HeroEatUnitEffectComponent
{
    public Particles particles;
    public Particles? particlesMiniGame;
    public int particlesCount;
    public int particlesMiniGameCount;
    public float gravityMultiplier;
}

public sealed class HeroEatUnitEffectProvider : EntityProvider<HeroEatUnitEffectComponent>
{
    protected override void OnCreated()
    {
        component.particles.Stop();
        component.particlesMiniGame?.Stop();
        component.gravityMultiplier = component.particles.gravityFactor;
    }
}

/// <summary>A burst for each meal. On larger creatures it falls faster.</summary>
public sealed class HeroPlayEffectOnUnitEatenSystem(World world, GameData gameData) : GameSystem
{
    readonly EventStream<UnitEatenEvent> meals = world.Events<UnitEatenEvent>();

    public override void Update(float dt)
    {
        foreach (var meal in meals)
        {
            var hero = meal.catcherHeroEntityId;
            if (meal.disableEffects || !hero.IsAlive || !hero.TryGet<HeroEatUnitEffectComponent>(out var effect)) continue;
            if (hero.TryGet<ScaleComponent>(out var own)) effect.particles.gravityFactor = own.scale * effect.gravityMultiplier;
            if (gameData.IsPlayingGalaxySkirmora) effect.particlesMiniGame?.Play();
            else effect.particles.Emit(effect.particlesCount);
        }
    }
}

/// <summary>Shows the experience that the player's last catches gave. Not while the creature's health stands over its head, nor on its pointer: the star in the corner counts it as well.</summary>
public sealed class HeroExperienceEffectDynamicDataSystem(World world, UiDynamicContext context, GameData gameData) : GameSystem
{
    /// <summary>Over the creature's head stands what goes into the load. That is as wide for a small one.</summary>
    const float HalfBody = 5, Beside = 8;

    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build();
    readonly EventStream<ExpAddedEvent> gains = world.Events<ExpAddedEvent>();
    PlayedUiData<HeroExperienceEffectDynamicData>? effects;
    GatheredNumber gathered;
    (Vector3 Place, BigDouble Multiplier) last;
    (HeroExperienceEffectDynamicData Data, Vector3 Way)? rising;

    public override void Wake() => effects = new(context, static lifetime => new(lifetime));

    public override void Update(float dt)
    {
        effects!.RemovePlayed();
        if (rising is { } number && players.TryFirst(out var player)) number.Data.WorldPos = player.Get<HeroComponent>().position + number.Way; // else it would lie over those to whom he runs next
        if (gameData.IsPlayingGalaxySkirmora) return;
        foreach (var gain in gains)
        {
            if (gain.isOfHelper) continue; // he has done nothing for it
            gathered.Add(gain.exp);
            last = (gain.position, BigDouble.Max(gain.multiplier, last.Multiplier));
        }

        var whole = gathered.Take(dt, world.System<LoiteringSystem>() is { HasStoodLong: true });
        if (world.System<PlayerHealthUiDynamicDataSystem>() is { IsShown: true })
        {
            effects.End(); // what a blow takes is read there
            return;
        }

        if (whole == BigDouble.Zero) return;
        var place = BesidePlayer(last.Place);
        if (world.System<WorldViewUpdateSystem>()?.IsOnPointer(place) == true) return;
        var data = effects.Take();
        data.WorldPos = place;
        data.Experience = whole;
        data.Multiplier = last.Multiplier;
        data.Scale = world.System<PlayerHeroScaleProvideSystem>().GetPlayerScale();
        effects.Play(data);
        rising = players.TryFirst(out player) ? (data, place - player.Get<HeroComponent>().position) : null;
        last.Multiplier = BigDouble.Zero;
    }

    /// <summary>On the side of the catch.</summary>
    Vector3 BesidePlayer(Vector3 place)
    {
        if (!players.TryFirst(out var player)) return place;
        var hero = player.Get<HeroComponent>();
        return hero.position + (HalfBody * hero.scale + Beside) * (place.X < hero.position.X ? -Vector3.UnitX : Vector3.UnitX);
    }

    public override void Dispose() => effects?.Dispose();
}

/// <summary>Tells now and then that a catch has paid several times its price. Whoever is lucky more often than not knows it by then.</summary>
public sealed class HeroCargoEffectDynamicDataSystem(World world, UiDynamicContext context) : GameSystem
{
    const float SecondsBetween = 10;

    /// <summary>More often it is no news.</summary>
    const double UsualChance = 0.5;

    /// <summary>So far it stands beside the creature, away from the catch: there the experience is counted.</summary>
    static readonly Vector3 beside = new(15, 6, 0);

    /// <summary>In a fight one reads beside it what a blow takes.</summary>
    static readonly Vector3 below = new(0, 0, -14);

    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build();
    readonly EventStream<UnitAddedToCargoEvent> catches = world.Events<UnitAddedToCargoEvent>();
    PlayedUiData<HeroCargoEffectDynamicData>? effects;
    float wait;

    public override void Wake() => effects = new(context, static lifetime => new(lifetime));

    public override void Update(float dt)
    {
        effects!.RemovePlayed();
        wait = MathF.Max(wait - dt, 0);
        if (!players.TryFirst(out var player)) return;
        var hero = player.Get<HeroComponent>();
        if (hero.model.DoubleResourceChance > UsualChance) return;
        foreach (var caught in catches)
        {
            if (caught.multiplier >= 2 && wait == 0) Show(hero, caught.position, caught.multiplier);
        }
    }

    public override void Dispose() => effects?.Dispose();

    void Show(in HeroComponent hero, Vector3 place, int multiplier)
    {
        var isHurt = world.System<PlayerHealthUiDynamicDataSystem>() is { IsShown: true };
        place = hero.position + (isHurt ? below : beside) * hero.scale * (place.X > hero.position.X ? new Vector3(-1, 1, 1) : Vector3.One);
        if (world.System<WorldViewUpdateSystem>()?.IsOnBar(place) == true) return; // the next one will say it
        var data = effects!.Take();
        data.WorldPos = place;
        data.Multiplier = multiplier;
        data.Scale = world.System<PlayerHeroScaleProvideSystem>().GetPlayerScale();
        effects.Play(data);
        wait = SecondsBetween;
    }
}
