/*
 * Turns spawn requests into complete hero entities, and switches the player's heroes by key. A
 * spawn finds the model by guid, looks for open ground, instantiates the template and sets the
 * common components, then those of one role: player, minigame player or bot. The living entity is
 * stored in the model, which keeps a second request from building the hero twice. Heroes of the
 * two player roles are also kept in a dictionary, where switch requests find them. These are
 * handled after the spawns, so a hero can be built and switched in one frame.
 */
using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>Builds the heroes that are asked for, and switches those of the player on and off.</summary>
public sealed class HeroSpawnSystem(
    World world, TemplateCache templates, HeroesModel heroes, FreezeStatesModel freezeStates, BiomsModel bioms, BlastersModel blasters) : GameSystem
{
    const float FarthestGround = 1000, ShadowScale = 10, BotShadowScale = 6;

    readonly EventStream<HeroSpawnRequestedEventData> spawnRequests = world.Events<HeroSpawnRequestedEventData>();
    readonly EventStream<HeroDestroyRequestedEventData> switchRequests = world.Events<HeroDestroyRequestedEventData>();
    readonly Dictionary<string, Hero> spawned = [];

    readonly record struct Hero(Entity Entity, SceneObject Object);

    public override void Update(float dt)
    {
        foreach (var request in spawnRequests)
        {
            // Each request has its own try, so one hero that fails is logged and those after it
            // still appear.
            try
            {
                SpawnHero(request);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, $"The hero '{request.key}' can't appear");
            }
        }

        foreach (var request in switchRequests) ActivateHero(request.key, request.enable);
    }

    public override void Dispose() => spawned.Clear();

    void SpawnHero(HeroSpawnRequestedEventData request)
    {
        var model = heroes.GetByGuid(request.guid);
        if (model.entity.IsAlive) return; // asked for in a place that was left at once, and again in this one
        // Ground is searched at height 0 and the saved height is put back. A saved (12, 3, 40) is
        // searched as (12, 0, 40); if (15, 0, 41) is found, the hero stands at (15, 3, 41). With
        // no ground in range it stands where it was saved.
        var position = FindOpenGround(model.Position);
        var instance = templates.Get(model.Template).Instantiate(position, Quaternion.Identity);
        // A template may bring an entity of its own, which is then used instead of a new one.
        var entity = EntityProvider.TryGetEntity(instance, out var own) ? own : world.CreateEntity();
        if (instance.Get<HeroConfig>() is not { } config)
        {
            Log.Error($"No HeroConfig found on the hero '{request.key}'");
            // The hero still appears, with the defaults of the script: an offset of 0 and a height
            // of 10.
            config = new HeroConfig();
        }

        entity.Set(new HeroComponent
        {
            active = true,
            selfEntity = entity,
            model = model,
            currentRods = [],
            config = new() { unitJumpAnimationEndOffsetY = config.unitJumpAnimationEndOffsetY, unitJumpAnimationHeight = config.unitJumpAnimationHeight },
        });
        model.entity = entity;
        // A hero is its own owner, so systems that go from a part to its hero also work for
        // components on the hero itself.
        entity.Set(new OwnerHeroComponent { ownerHeroEntity = entity });
        entity.Set(new SceneObjectComponent { sceneObject = instance });
        entity.Set(new PositionComponent { position = position });
        entity.Set(new VelocityComponent());
        entity.Set(new ScaleComponent { baseScale = Vector3.One, scale = model.Def.visualScale, root = instance.Transform });
        if (model.Def.blasterKey is { Length: > 0 } blaster)
            entity.Set(new BlasterComponent { lastShootTime = float.MinValue, model = blasters.Get(blaster) });

        // The roles exclude each other, and isPlayer wins if both flags are set. They come after
        // the common components, because ConfigurePlayer reads the ScaleComponent.
        if (request.isPlayer) ConfigurePlayer(entity);
        else if (request.isMinigamePlayer) ConfigureMinigamePlayer(entity);
        else ConfigureBot(entity, model);

        // These markers hang on the exact key and not on the role, so a further kind of catcher or
        // deliverer needs its key here.
        if (request.key is "bot_catcher" or "bot_catcher_winter") entity.Set<BotCatcherComponent>();
        else if (request.key is "bot_deliver" or "bot_cave_deliver") entity.Set<BotDeliverComponent>();

        world.PublishNextFrame(new HeroSpawnedEventData(request.key));
        // Bots aren't recorded, so ActivateHero passes them over.
        if (request.isPlayer || request.isMinigamePlayer) spawned.TryAdd(request.key, new Hero(entity, instance));
    }

    /// <summary>A place that was saved may have been built over since.</summary>
    Vector3 FindOpenGround(Vector3 saved) => world.Ground.Nearest(saved with { Y = 0 }, FarthestGround, out var open) ? open with { Y = saved.Y } : saved;

    void ConfigurePlayer(Entity entity)
    {
        Steer(entity);
        entity.Set(new InputComponent { active = true });
        entity.Set(new TemperatureListenerMarker { model = freezeStates.Get(FreezeStateKeys.Grellix) });
        entity.Set<BiomHeroVisualMarker>();
        FollowBioms(entity);
        // At a visual scale of 1.5 the shadow gets 15.
        entity.Set(new ShadowSourceComponent { shadowScale = ShadowScale * entity.Get<ScaleComponent>().scale, scaleWithParent = true });
    }

    void ConfigureMinigamePlayer(Entity entity)
    {
        Steer(entity);
        entity.Set<MinigamePlayerHeroMarker>();
        entity.Set(new InputComponent { active = true });
        entity.Set<BiomHeroVisualMarker>();
        FollowBioms(entity);
    }

    /// <summary>Only one is played at a time: many systems take the first that they find.</summary>
    static void Steer(Entity entity)
    {
        entity.Set<PlayerHeroMarker>();
        entity.Set<CameraTargetMarker>();
    }

    void ConfigureBot(Entity entity, HeroModel model)
    {
        entity.Set(new BotComponent { stateMachine = new StateMachine(entity), selfEntity = entity });
        entity.Set(new SpeedComponent { value = model.MovementSpeed.ToFloatUnsafe() });
        entity.Set(new ShadowSourceComponent { shadowScale = BotShadowScale, scaleWithParent = true });
        if (model.BotZone is not null) FollowBioms(entity);
        // Comes last, since it needs the BotComponent set above. The ref lets it change the stored
        // state machine and not a copy.
        BotFsm.StartWaitIdle(ref entity.Get<BotComponent>().stateMachine);
    }

    /// <summary>It is as large there as the creature has grown.</summary>
    void FollowBioms(Entity entity)
    {
        entity.Set<BiomScaleMarker>();
        entity.Set(new BiomZoneTrackerComponent { model = bioms.Get(BiomKeys.Caves) });
    }

    void ActivateHero(string key, bool enable)
    {
        // A key that is unknown or whose hero is dead is passed over without a message.
        if (!spawned.TryGetValue(key, out var hero) || !hero.Entity.IsAlive) return;
        // This doesn't switch any other hero off; that takes a request of its own.
        if (enable) Steer(hero.Entity);
        else
        {
            hero.Entity.Remove<PlayerHeroMarker>();
            hero.Entity.Remove<CameraTargetMarker>();
        }

        hero.Object.GetBelow<KeptInSight>(inactive: true)?.Enabled = enable; // nothing hides whom he plays, wherever the other one has stayed
        hero.Entity.Get<InputComponent>().active = enable;
        hero.Entity.Get<HeroComponent>().active = enable;
    }
}
