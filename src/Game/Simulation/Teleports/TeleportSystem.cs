using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>On a hero: it goes there in the next frame.</summary>
public struct TeleportRequestComponent
{
    /// <summary>The teleport that it uses. None: it is moved, and no more.</summary>
    public string teleportKey;
    public Vector3 targetPoint;
}

/// <summary>On a hero: what sparkles around it since it was teleported last.</summary>
public struct HeroTeleportEffectsComponent
{
    public Particles? TeleportEffect;
}

public sealed class HeroTeleportEffectsProvider : EntityProvider<HeroTeleportEffectsComponent>;

/// <summary>Moves heroes over distances that nobody walks.</summary>
public sealed partial class TeleportSystem(
    World world, TemplateCache templates, TeleportsModel teleports, LocationsModel locations, GameData gameData, HeroesModel heroesModel, MinigamesModel minigames,
    HeroSkinsModel skins, MinigamesSystem runs, PlayerHeroSpawnSystem playerSpawn, SoundtrackPlaySystem soundtrack, BlockInputSystem input) : GameSystem
{
    const float EffectDelay = 1, EffectRest = 0.2f;

    readonly Filter requests = world.Filter.With<PositionComponent>().With<TeleportRequestComponent>().Build();
    readonly Filter heroes = world.Filter.With<HeroComponent>().Build();
    readonly Filter legs = world.Filter.With<GrellixLegComponent>().Build();

    /// <summary>The share of its health that the hero had before its last journey. Some teleports give it back.</summary>
    public float MostRecentTeleportHealthScaled { get; set; } = 1;

    /// <summary>What the loading screen shows meanwhile.</summary>
    public Journey? Journey { get; private set; }

    /// <param name="way">Which loading picture goes with it.</param>
    public void SetOut(string way) => Journey = new(way, skins.Costume ?? skins.DefaultPlayerBodySkinKey, Clock.UnscaledTime);

    /// <summary>The loading screen that is still up goes on as it is.</summary>
    public void Arrive() => Journey = null;

    public override void Update(float dt)
    {
        foreach (var entity in requests)
        {
            var request = entity.Get<TeleportRequestComponent>();
            entity.Remove<TeleportRequestComponent>();
            Move(entity, request.targetPoint);
            if (!teleports.TryGet(request.teleportKey, out var teleport)) continue;
            if (teleport.HasHealthRestoreEffect) world.Execute(new SetHeroHealthCommand(locations.Current.PlayerGuid!, MostRecentTeleportHealthScaled));
            if (teleport.GrellixEffectWhenTeleport is { } name && entity.Has<HeroTeleportEffectsComponent>() && templates.TryGet(name, out var effect)) Play(effect, entity).Forget();
        }
    }

    public void TeleportHero(string teleportKey, string heroGuid, Vector3 position, ref Entity heroEntity)
    {
        foreach (var hero in heroes)
        {
            if (hero.Get<HeroComponent>().model.Guid != heroGuid) continue;
            hero.Set(new TeleportRequestComponent { teleportKey = teleportKey, targetPoint = position });
            heroEntity = hero;
        }

        foreach (var leg in legs) leg.Set<GrellixLegForceReStepMarker>();
    }

    public NavAgent? GetAgent(string heroGuid)
    {
        foreach (var hero in heroes)
            if (hero.Get<HeroComponent>().model.Guid == heroGuid && hero.TryGet<NavMeshAgentComponent>(out var walker)) return walker.agent;
        return null;
    }

    internal static void Move(Entity entity, Vector3 target)
    {
        ref var position = ref entity.Get<PositionComponent>().position;
        position = target with { Y = position.Y };
        if (entity.TryGet<TransformComponent>(out var own)) own.transform.Position = position;
        if (!entity.TryGet<NavMeshAgentComponent>(out var walker)) return;
        walker.agent.Enabled = false;
        walker.agent.Transform.Position = position;
        walker.agent.Enabled = true; // it stands on the ground there
    }

    static async Task Play(Template template, Entity hero)
    {
        ref var current = ref hero.Get<HeroTeleportEffectsComponent>().TeleportEffect;
        if (current is { IsAlive: true } && current.Object.Template == template) return;
        var instance = template.Instantiate(hero.Get<SceneObjectComponent>().sceneObject.Transform);
        if (instance.Get<Particles>() is not { } effect) return;
        current = effect;
        await Wait.Seconds(EffectDelay);
        if (!effect.IsAlive) return;
        effect.Play();
        instance.Destroy(effect.seconds + EffectRest);
    }
}
