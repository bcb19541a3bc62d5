using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>Gives each building the look of its level, and plays an effect when it reaches the next one.</summary>
public sealed class ConstructionLevelVisualSystem(World world) : GameSystem
{
    /// <summary>Marks stand so much higher than the building, and before it, so that no roof hides them.</summary>
    const float MarkHeight = 1, MarkBefore = 4;

    /// <summary>Higher on the screen the counters would hide them: there they slide down before the roof. How far that is for the whole screen, in units of the world.</summary>
    const float HighestMark = 0.86f, ScreenHeight = 150;

    /// <summary>So long nothing lies over a new look.</summary>
    const float SecondsToAdmire = 2;

    /// <summary>So long it is whole, though the creature may stand behind it.</summary>
    const float SecondsWhole = 6;

    static readonly Bounds usualWalls = new(new Vector3(-9), new Vector3(9));

    readonly Filter constructions = world.Filter.With<ConstructionComponent>().With<ConstructionVisualLevelComponent>().Build();
    readonly EventStream<ConstructionUpgradedEvent> upgrades = world.Events<ConstructionUpgradedEvent>();
    readonly List<Renderer> parts = [];
    SceneObject? pendingEffect;
    float untilAdmired, untilFading;

    /// <summary>The player sees what he has just bought.</summary>
    public bool IsAdmired => untilAdmired > 0;

    /// <summary>It has just been built, and nobody has seen it before.</summary>
    public Entity New { get; private set; }

    public override void Update(float dt)
    {
        foreach (var construction in constructions)
        {
            ref var looks = ref construction.Get<ConstructionVisualLevelComponent>();
            var model = construction.Get<ConstructionComponent>().model;
            if (ShowLevel(ref looks, model.Lvl) is { } look)
            {
                Measure(construction, look, ref looks);
                construction.Get<SceneObjectComponent>().sceneObject.Get<ConstructionConfig>()?.walls?.Enabled = model.Lvl > 0 || model.Category == ConstructionCategory.Campfire; // one goes round a fireplace
            }

            if (looks.top > 0) PlaceMarks(construction, looks.top);
        }

        foreach (var upgrade in upgrades)
        {
            if (!world.System<ConstructionGeneratorSystem>().TryFind(upgrade.constructionKey, out var construction)) continue;
            (RenderWorld.Current.KeptWhole, untilAdmired, untilFading) = (construction.Get<SceneObjectComponent>().sceneObject, SecondsToAdmire, SecondsWhole);
            New = construction.Get<ConstructionComponent>().model.Lvl == 1 ? construction : default;
            if (!construction.TryGet<ConstructionVisualLevelComponent>(out var looks)) continue;
            var index = construction.Get<ConstructionComponent>().model.Lvl - 1;
            if (index >= 0 && index < looks.levelVfx.Count) pendingEffect = looks.levelVfx[index] ?? pendingEffect;
        }

        if (App.Current.Navigator is { Count: > 1 }) return; // a page covers it
        if (IsAdmired && (untilAdmired -= dt) <= 0) New = default;
        if (untilFading > 0 && (untilFading -= dt) <= 0) RenderWorld.Current.KeptWhole = null;
        if (pendingEffect is null) return;
        if (pendingEffect.IsAlive)
        {
            pendingEffect.Active = true;
            pendingEffect.Get<Particles>()?.Play();
        }

        pendingEffect = null;
    }

    public override void Dispose() => (pendingEffect, untilAdmired, untilFading, RenderWorld.Current.KeptWhole, New) = (null, 0, 0, null, default);

    /// <returns>The new look, if it has changed.</returns>
    internal static SceneObject? ShowLevel(ref ConstructionVisualLevelComponent looks, int level)
    {
        if (looks.activeLevel == level) return null;
        looks.activeLevel = level;
        if (looks.beforeBuildObject is { } before) before.Active = level == 0;
        var look = Math.Min(level, looks.levels.Count); // more levels than looks: the last one stays
        for (var i = 0; i < looks.levels.Count; i++) looks.levels[i].Active = look == i + 1;
        return look > 0 ? looks.levels[look - 1] : looks.beforeBuildObject;
    }

    void Measure(Entity construction, SceneObject look, ref ConstructionVisualLevelComponent looks)
    {
        var (place, scale) = (construction.Get<ConstructionComponent>().position, construction.Get<SceneObjectComponent>().sceneObject.Transform.Scale.X);
        (looks.top, looks.walls) = (0, usualWalls);
        parts.Clear();
        look.GetAllBelow(parts, inactive: true);
        foreach (var part in parts)
        {
            if (part is Particles || part.Bounds is not { IsEmpty: false } box) continue;
            looks.top = MathF.Max(looks.top, box.Max.Y - place.Y + (box.Center.Z - place.Z) * WorldViewUpdateSystem.HeightPerDistance);
            looks.walls = looks.walls.With(new Bounds((box.Min - place) / scale, (box.Max - place) / scale));
        }
    }

    /// <summary>How far a building reaches from its middle. A site is as large as the house will be, and a boat as most.</summary>
    public static Bounds WallsOf(Entity building)
    {
        var scale = building.TryGet<ScaleComponent>(out var own) ? own.scale : 1;
        var walls = building.TryGet<ConstructionVisualLevelComponent>(out var looks) && looks.top > 0 ? looks.walls : usualWalls;
        return new(walls.Min * scale, walls.Max * scale);
    }

    /// <summary>They cover neither roof nor face.</summary>
    static void PlaceMarks(Entity construction, float top)
    {
        var notifier = construction.TryGet<ConstructionNotifierComponent>(out var own) && own.notifierObject.Active ? own.notifierObject : null;
        var quests = construction.TryGet<QuestNotifierComponent>(out var quest) && quest.markerRoot is { Active: true } root ? root : null;
        if (notifier is null && quests is null) return;

        var mark = construction.Get<ConstructionComponent>().position + new Vector3(0, top + MarkHeight + MarkBefore * WorldViewUpdateSystem.HeightPerDistance, -MarkBefore);
        var over = (Camera.Main?.ToViewport(mark).Y ?? 0) - HighestMark;
        if (over > 0) mark.Y -= MathF.Min(over * ScreenHeight, top * 0.7f);
        notifier?.Transform.Position = mark;
        quests?.Transform.Position = mark;
    }
}
