/*
 * Turns spawn requests into entities, each tied to a scene object from the pool. SpawnUnit checks
 * the request, places the instance and writes the UnitComponent, then has helpers add what
 * placing, moving, catching and display need. Only after that does it start the state machine,
 * enter the unit in its spawner's list and announce it for the next frame. Outlines are shared
 * between spawns and measured once per template.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Brings the units that are asked for into the world.</summary>
public sealed class UnitSpawnSystem(
    World world, TemplateCache templates, UnitsModel units, UnitZonesModel zones, BiomsModel bioms, ConstructionsModel constructions, ITimeService time)
    : GameSystem
{
    const float FarthestGround = 100, TurnSpeed = 5, ScalePerLevel = 0.2f, NearbyDistance = 100, DifferentMoods = 10;

    /// <summary>Who walks gives way to others somewhat before their outlines meet.</summary>
    const float Air = 1.15f;

    /// <summary>
    /// Kept because measuring tests a grid of 48 by 48 points against the parts of the unit.
    /// </summary>
    readonly Dictionary<Template, float> outlines = [];
    readonly EventStream<UnitSpawnRequestedEventData> requests = world.Events<UnitSpawnRequestedEventData>();

    public override void Update(float dt)
    {
        foreach (var request in requests)
        {
            // Caught for each request by itself, so that one failure doesn't keep the rest from
            // appearing.
            try
            {
                SpawnUnit(request);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, $"The unit '{request.unitKey}' of '{request.spawnerKey}' can't appear");
            }
        }
    }

    void SpawnUnit(in UnitSpawnRequestedEventData request)
    {
        // A spawner that was never set is an error and gets logged, while one that has died since
        // the request is dropped silently further down.
        if (request.unitKey is null || request.spawnerEntity == default)
        {
            Log.Error(request.unitKey is null ? "evt.unitKey == null" : "evt.spawnerEntity == null");
            return;
        }

        if (!request.spawnerEntity.IsAlive) return; // the place was left meanwhile

        var unit = units.Get(request.unitKey);
        var template = templates.Get(unit.Template);
        var rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, (unit.RandomRotationY ? Chance.Whole(0, 360) : unit.SpawnRotationY) * MathF.PI / 180);
        var position = FindPosition(unit, request.position);

        var instance = SceneObjectPool.Instantiate(template, position, rotation);
        // Checked before the additional object and the entity are made, so only the instance has
        // to be given back here.
        if (instance.Get<UnitConfig>() is not { } config)
        {
            Log.Error($"UnitConfig not found for unit '{unit.Key}'");
            SceneObjectPool.Destroy(instance);
            return;
        }

        var additional = string.IsNullOrEmpty(unit.AdditionalObjectTemplate)
            ? null
            : SceneObjectPool.Instantiate(templates.Get(unit.AdditionalObjectTemplate), position, rotation);
        // An instance that brings its own entity keeps it, along with the components already on
        // it, such as an animator's.
        var entity = EntityProvider.TryGetEntity(instance, out var own) ? own : world.CreateEntity();
        config.Entity = entity;
        if (config.VisualSkins.Count > 0) entity.Set(new VisualSkinsComponent { currentIndex = -1, visualSkins = config.VisualSkins });

        // Must come before PlaceInWorld scales the root. The stored radius is thus free of the
        // visual scale, and units that share a template but differ in scale can share it; whoever
        // uses it multiplies by the scale.
        if (!outlines.TryGetValue(template, out var outline)) outlines[template] = outline = UnitOutline.RadiusOf(instance);
        var isMinigame = zones.MinigameKeys.Contains(request.spawnerKey);
        // Both times start at negative infinity, so that the time passed since a stumble or
        // release comes out infinite and not as recent.
        entity.Set(new UnitComponent
        {
            selfEntity = entity,
            spawnerEntity = request.spawnerEntity,
            model = unit,
            spawnerKey = request.spawnerKey,
            stateMachine = new StateMachine(entity),
            currentHealth = GiantWoundsSystem.HealthOf(unit, request.spawnerEntity),
            currentArmor = unit.MaxArmor,
            targetedRods = [],
            isMinigame = isMinigame,
            isMinigameBoss = unit.IsMinigameBoss,
            healthBarOffset = config.HealthBarOffset,
            spawnIndex = request.spawnIndex,
            unitScale = unit.VisualScale,
            outline = outline,
            stumbledAt = double.NegativeInfinity,
            releasedAt = double.NegativeInfinity,
        });
        entity.Set(new SceneObjectComponent { sceneObject = instance, additionalSceneObject = additional });
        PlaceInWorld(entity, unit, config, position, rotation);
        PrepareToMove(entity, unit, config, isMinigame, outline * unit.VisualScale);
        PrepareToBeCaught(entity, unit, config);
        ShowWhatItIs(entity, unit, config);
        if (unit.IsGiant || unit.IsMinigameBoss) entity.Set<GiantMarker>();
        if (unit is { FightsBack: true, Def.visibleAttackZone: false } && !isMinigame) entity.Set<UnitHitsBackMarker>();

        // The count sits on the model and not on the entity, so a new unit resets it for whoever
        // shares that model.
        unit.HitCount = 0;
        // UnitSpawningStateSystem counts this time down, and only while the model lets the unit go
        // idle.
        UnitFsm.Spawn(ref entity.Get<UnitComponent>().stateMachine, unit.SpawningTime);
        // The patrol looks through this list to keep units apart, and UnitDestroySystem takes the
        // unit out again.
        request.spawnerEntity.Get<UnitSpawnerBaseComponent>().units.Add(entity);
        if (unit.HasLifetime)
        {
            entity.Set<LifetimeMarker>();
            // The time is kept by key, so a newcomer also restarts the clock for those of its kind
            // that are already here.
            world.Execute(new SetSpawnTimeUnitCommand(unit.Key, time.Now));
        }

        world.PublishNextFrame(new UnitSpawnedEventData(unit.Key, request.spawnerEntity, entity));
        TaggingHelper.TryToTagEntity(entity, position, unit.Key);
    }

    /// <summary>
    /// Flying units are raised: a request at height 4 with an offset of 3 gives 7. Walkers move to
    /// the nearest ground within 100, at height 0; if there is none, they fall through to the last
    /// case and keep the requested place.
    /// </summary>
    Vector3 FindPosition(UnitModel unit, Vector3 position) => unit.Type switch
    {
        UnitType.flying => position + unit.Def.yOffset * Vector3.UnitY,
        UnitType.ground when world.Ground.Nearest(position, FarthestGround, out var hit) => hit with { Y = 0 },
        _ => position,
    };

    void PlaceInWorld(Entity entity, UnitModel unit, UnitConfig config, Vector3 position, Quaternion rotation)
    {
        var root = config.Transform;
        // Read before the root is scaled, so that ScaleComponent holds both apart: a base of 2 and
        // a visual scale of 1.5 show as 3, yet the base stays 2.
        var baseScale = root.LocalScale;
        root.LocalScale = baseScale * unit.VisualScale;
        entity.Set(new TransformComponent { transform = root });
        entity.Set(new PositionComponent { position = position });
        entity.Set(new ScaleComponent { baseScale = baseScale, scale = unit.VisualScale, root = root });
        entity.Set(new PlayerNearbyTrackerComponent { position = position, activationDistance = NearbyDistance });
        if (unit.HasFocusScale) entity.Set(new FocusScaleComponent { scale = unit.FocusScale });
        // Without a RotationComponent a frightened unit isn't turned towards the hero either.
        if (config.hasRotation)
        {
            entity.Set(new RotationComponent { rotation = rotation });
            entity.Set(new RotationSpeedComponent { value = TurnSpeed });
        }

        if (entity.TryGet<AnimatorComponent>(out var animated))
        {
            animated.animator.Move(0); // begins
            animated.animator.Move(Chance.Number(0, DifferentMoods)); // or all would blink at once
            if (unit.IsAffectedByVisibilitySystem) animated.animator.Object.Active = false; // on again in this frame if it is in view
        }

        // Units that shrink get no shadow source. UnitScaleByHealthSystem keeps writing their
        // scale, so a scale by construction level as well is reported as a conflict.
        if (!unit.ScaleByHealth) entity.Set(new ShadowSourceComponent { shadowScale = unit.VisualScale * config.shadowScale });
        else
        {
            entity.Set<UnitScaleByHealthMarker>();
            if (unit.Def.scaleConstructionLevel is not null) Log.Error($"Incompatible unit scale configuration: '{unit.Key}'");
        }

        if (unit.Def.scaleConstructionLevel is { } construction)
            entity.Set(new UnitConstructionLevelScaleComponent { model = constructions.Get(construction), scalePerLevel = ScalePerLevel });
    }

    static void PrepareToMove(Entity entity, UnitModel unit, UnitConfig config, bool isMinigame, float outline)
    {
        if (config.NavMeshAgent is { } agent)
        {
            // Stopped is cleared too, as a fright may have left it set on an agent whose object is
            // used again.
            agent.Enabled = agent.movesObject = agent.Stopped = false;
            // A radius from the model is taken as it is; otherwise an outline of 2, already
            // scaled, gives 2.3.
            agent.radius = unit.ObstacleAvoidRadius ?? outline * Air;
        }

        switch (unit.Type)
        {
            case UnitType.ground when config.NavMeshAgent is not null:
                entity.Set(new NavMeshAgentComponent { agent = config.NavMeshAgent });
                break;
            // Only logged: the unit still appears, but without an agent component.
            case UnitType.ground:
                Log.Error($"The unit '{unit.Key}' can't walk: the UnitConfig of '{unit.Template}' names no NavMeshAgent");
                break;
            case UnitType.flying:
                entity.Set<FlyingAgentComponent>();
                if (isMinigame) entity.Set<MinigameBoundaryComponent>();
                break;
            case UnitType.none: break;
            default:
                Log.Error($"Unknown unit type {unit.Type}");
                break;
        }
    }

    void PrepareToBeCaught(Entity entity, UnitModel unit, UnitConfig config)
    {
        // This marker keeps the unit out of the filter of UnitSlowdownSpeedOnCatchSystem.
        if (unit.HasSlowdownResist) entity.Set<SlowDownResistMarker>();
        if (config.VirtualCamera is not null) entity.Set(new UnitVirtualCameraComponent { virtualCamera = config.VirtualCamera });
        if (config.TrailRenderer is not null) entity.Set(new AdditionalSpeedVisualComponent { trailRenderer = config.TrailRenderer });
        if (config.RodMaterial is not null) entity.Set(new FishingRodMaterialEffect { material = config.RodMaterial });
        if (unit.HasBiom) entity.Set(new BiomUnitComponent { model = bioms.Get(unit.BiomKey!), adaptation = unit.BiomAdaptation });
        // Both values must be given, and a 0 counts as given.
        if (unit.Def is { stepRadius: { } radius, stepDamage: { } damage }) entity.Set(new UnitStepDamageDealerMarker { radius = radius, damage = damage });
        if (unit.AdBlockBehaviour != UnitAdBlockBehaviour.None) entity.Set<UnitAdBlockedMarker>();
        // Leaves early, so anything added below reaches only units with armor. An armor of 0 isn't
        // null and still gets both markers.
        if (unit.Def.armor is null) return;
        entity.Set<UnitHasArmorMarker>();
        entity.Set<UnitArmorActiveMarker>();
    }

    static void ShowWhatItIs(Entity entity, UnitModel unit, UnitConfig config)
    {
        if (unit.HasWorldPointer) entity.Set<UnitWorldPointMarker>();
        if (!string.IsNullOrEmpty(unit.SpecialWorldPointerTemplate)) entity.Set<CanContainSpecialUnitWorldPointMarker>();
        if (unit.IsCurrencyIconVisible) entity.Set<UnitCurrencyIconMarker>();
        if (unit.Def.visibleAttackZone) entity.Set<UnitAttackZoneVisibleMarker>();
        if (!unit.HasQuestCost) return;
        // The marker keeps the notifiers so that UnitDestroySystem can switch them off when the
        // unit goes.
        entity.Set(new QuestUnitMarker { notifiers = config.Notifiers });
        foreach (var notifier in config.Notifiers) notifier.Transform.LocalScale *= unit.NotifiersScaleFactor;
    }
}
