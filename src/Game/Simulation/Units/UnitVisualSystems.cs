/*
 * Carries the state of units over to what the player sees: skins, stages of health, carried loot,
 * size, the time a health bar stays, and the rings of danger. The systems poll components and
 * models on each update, and several compare with what was shown last so that scene objects are
 * touched only on a change. Stages of health rely on their provider, which seeds the remembered
 * values before the first comparison. The danger zones work in two ways: a ring is made when a
 * unit enters the filter and destroyed when it leaves, while the circles of the joint border are
 * collected anew each update.
 */
using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>Shows the body of a unit's visual level.</summary>
public sealed class UnitVisualSkinsSystem(World world) : GameSystem
{
    readonly Filter units = world.Filter.With<UnitComponent>().With<VisualSkinsComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in units)
        {
            ref var skins = ref entity.Get<VisualSkinsComponent>();
            // A level beyond the list keeps the last skin: level 7 with three skins gives index 2.
            // An empty list gives -1, and the loop below has nothing to do.
            var index = Math.Min(entity.Get<UnitComponent>().model.VisualLevel, skins.visualSkins.Count - 1);
            if (index == skins.currentIndex) continue;
            skins.currentIndex = index;
            for (var i = 0; i < skins.visualSkins.Count; i++) skins.visualSkins[i].Active = i == index;
        }
    }
}

/// <summary>On the template of a unit whose looks change as it is drained.</summary>
public struct UnitHealthVisualComponent
{
    /// <summary>The weakest stage first.</summary>
    public List<HealthVisual> visuals;
    public BigDouble lastHealthRatio;
    /// <summary>
    /// Index into visuals, or -1 while no stage fits.
    /// </summary>
    public int currentRoot;
    public Particles? rootChangeEffect;
}

/// <summary>How a unit looks up to this share of its health.</summary>
public sealed class HealthVisual
{
    /// <summary>
    /// Upper bound, itself included. The lower one is the bound of the stage before, or 0 for the
    /// first.
    /// </summary>
    public float healthRatio = 1;
    public SceneObject root = null!;
}

public sealed class UnitHealthVisualProvider : EntityProvider<UnitHealthVisualComponent>
{
    protected override void OnCreated() => component.visuals ??= [];

    /// <summary>
    /// No real share of health is -1, so the first update is sure to call Show. As that share is
    /// higher than -1, it counts as a rise and plays no effect.
    /// </summary>
    protected override void Initialize() => (Data.lastHealthRatio, Data.currentRoot) = (-1, -1);
}

public sealed class UnitHealthVisualSystem(World world) : GameSystem
{
    readonly Filter units = world.Filter.With<UnitComponent>().With<UnitHealthVisualComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in units)
        {
            ref var unit = ref entity.Get<UnitComponent>();
            ref var visual = ref entity.Get<UnitHealthVisualComponent>();
            var ratio = unit.currentHealth / unit.model.MaxHealth;
            if (ratio != visual.lastHealthRatio) Show(ref visual, ratio);
        }
    }

    /// <summary>
    /// Each stage covers the span from the bound before it to its own, so the list must ascend.
    /// With bounds 0.3, 0.7 and 1, a ratio of 0.5 fails the first, fits the second and lies below
    /// the third. At 0 no stage fits, all roots are off and shown stays -1.
    /// </summary>
    static void Show(ref UnitHealthVisualComponent visual, BigDouble ratio)
    {
        var (bound, shown) = (0f, -1);
        for (var i = 0; i < visual.visuals.Count; i++)
        {
            var stage = visual.visuals[i];
            stage.root.Active = ratio > bound && ratio <= stage.healthRatio;
            if (stage.root.Active) shown = i;
            bound = stage.healthRatio;
        }

        // Only a fall into another stage plays the effect; healing switches silently. The
        // remembered values must still be the old ones here, so they are written afterwards.
        if (ratio < visual.lastHealthRatio && shown != visual.currentRoot) visual.rootChangeEffect?.Play();
        visual.currentRoot = shown;
        visual.lastHealthRatio = ratio;
    }
}

/// <summary>On the template of a unit that carries what it pays.</summary>
public struct VisualDropComponent
{
    public SceneObject loot;
}

public sealed class VisualDropProvider : EntityProvider<VisualDropComponent>;

public sealed class UnitVisualDropSystem(World world) : GameSystem
{
    readonly Filter units = world.Filter.With<UnitComponent>().With<VisualDropComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in units)
        {
            var (loot, isThere) = (entity.Get<VisualDropComponent>().loot, entity.Get<UnitComponent>().model.HasDrop);
            if (loot.Active != isThere) loot.Active = isThere;
        }
    }
}

/// <summary>Some units grow with the level of a building.</summary>
public sealed class UnitConstructionLevelScaleSystem(World world) : GameSystem
{
    /// <summary>
    /// Smaller differences are left alone, so rounding doesn't cause a write on every update.
    /// </summary>
    const float LeastChange = 0.0001f;

    readonly Filter units = world.Filter.With<UnitComponent>().With<ScaleComponent>().With<UnitConstructionLevelScaleComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in units)
        {
            var growth = entity.Get<UnitConstructionLevelScaleComponent>();
            // Worked out from the unit's own scale each time, so growth doesn't pile up: 1 with
            // 0.05 per level at level 4 gives 1.2.
            var target = entity.Get<UnitComponent>().unitScale + growth.scalePerLevel * growth.model.Lvl;
            ref var scale = ref entity.Get<ScaleComponent>().scale;
            if (MathF.Abs(scale - target) > LeastChange) scale = target;
        }
    }
}

/// <summary>
/// Counts down the time a health bar stays and takes the marker away on the first update that finds
/// none left: 0.01 with a step of 0.016 becomes -0.006, and the next update removes it.
/// </summary>
public sealed class UnitHealthBarVisibilitySystem(World world) : GameSystem
{
    readonly Filter shown = world.Filter.With<UnitHealthVisibleMarker>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in shown)
        {
            ref var left = ref entity.Get<UnitHealthVisibleMarker>().duration;
            if (left > 0) left -= dt;
            else entity.Remove<UnitHealthVisibleMarker>();
        }
    }
}

/// <summary>Warns of units that attack: whoever is in the ring around one wakes it. One line runs around the rings of all, and around the ground of those that only hit back.</summary>
/// <remarks>On a planet everybody is awake. There the ring shows how far the jaws reach.</remarks>
public sealed class UnitVisualAttackZoneSystem(World world, TemplateCache templates) : GameSystem
{
    /// <summary>So far outside the ground on which the calm ones stroll.</summary>
    public const float Margin = 3;

    readonly Filter attackers = world.Filter.With<UnitComponent>().With<ScaleComponent>().With<UnitAttackZoneVisibleMarker>().Without<UnitIsCatchedMarker>().Build();
    readonly Filter calm = world.Filter.With<UnitComponent>().With<UnitHitsBackMarker>().Without<UnitIsCatchedMarker>().Build();
    EntityStates<SceneObject>? rings;
    JoinedRings? border;

    /// <summary>
    /// Must run before Update, which needs rings. A ring hangs under its unit's transform and may
    /// be gone already when the unit leaves the filter, hence the check.
    /// </summary>
    public override void Wake() => rings = EntityStates(attackers, Show, static (_, ring) =>
    {
        if (ring.IsAlive) SceneObjectPool.Destroy(ring);
    });

    public override void Dispose() => border = null;

    public override void Update(float dt)
    {
        rings!.Process();
        // Cleared before the early return, or the circles of the last update would stay when
        // nobody is left to warn of.
        border?.Circles.Clear();
        if (rings.Count == 0 && calm.IsEmpty) return;
        // Made only once there is something to enclose, then kept until Dispose lets go of it.
        border ??= SceneObjectPool.Instantiate(templates.Get("Misc/Danger border"), default, Quaternion.Identity).Find("Line")!.Get<JoinedRings>()!;
        foreach (var entry in rings)
        {
            var unit = entry.Entity.Get<UnitComponent>();
            border.Circles.Add((new Vector2(unit.position.X, unit.position.Z), RadiusOf(unit)));
        }

        foreach (var entity in calm)
        {
            if (entity.Has<GiantMarker>() && entity.Has<UnitInDangerMarker>()) continue; // while he fights, the circle in which he strikes is the only one
            var home = entity.Get<UnitComponent>().spawnerEntity;
            if (!home.IsAlive || !home.TryGet<UnitZoneComponent>(out var ground)) continue;
            var circle = (new Vector2(ground.position.X, ground.position.Z), ground.model.Def.maxPatrolArea + Margin);
            // Units of one spawner yield exactly the same circle, which is added once.
            if (!border.Circles.Contains(circle)) border.Circles.Add(circle);
        }
    }

    SceneObject Show(Entity entity)
    {
        var unit = entity.Get<SceneObjectComponent>().sceneObject.Transform;
        var ring = SceneObjectPool.Instantiate(templates.Get("Misc/Unit Attack Zone"), unit.Position, unit.Rotation, unit);
        // A local offset is multiplied by the unit's scale, so the height is divided by it first:
        // at height 6 and scale 2, -3 locally is -6 in the world.
        ring.Transform.LocalPosition = new Vector3(0, -unit.Position.Y / unit.LocalScale.Y, 0); // on the ground, also below those that fly
        ring.Transform.LocalRotation = Quaternion.Identity;
        // The ring inherits the unit's scale, so that is divided out: radius 4 at scale 2 gives a
        // local width of 4, which is 8 in the world.
        var width = 2 * RadiusOf(entity.Get<UnitComponent>()) / entity.Get<ScaleComponent>().root.LocalScale.X;
        ring.Transform.LocalScale = new Vector3(width, 1, width);
        return ring;
    }

    /// <summary>
    /// Used for the ring and the border alike, so that both show the same reach.
    /// </summary>
    static float RadiusOf(in UnitComponent unit) => unit.isMinigame ? unit.model.MeleeDistance : unit.model.DetectionRadius;
}
