namespace Grellix.Game;

/// <summary>The player is in the biome that it follows.</summary>
public struct InBiomZoneMarker;

/// <summary>A part of the creature's skin that comes only when it has grown.</summary>
public struct HeroVisualComponent
{
    public SceneObject root;

    /// <summary>With "showByProgress": the adaptation from which on it is seen, from 0 to 1.</summary>
    public float visibleProgress;
    public bool showByProgress;
}

public sealed class HeroVisualProvider : EntityProvider<HeroVisualComponent>;

/// <summary>Tells all that follows a biome whether the player is in it.</summary>
public sealed class BiomTrackerSystem(World world) : GameSystem
{
    readonly Filter outside = world.Filter.With<BiomZoneTrackerComponent>().With<PositionComponent>().Without<InBiomZoneMarker>().Build();
    readonly Filter inside = world.Filter.With<BiomZoneTrackerComponent>().With<PositionComponent>().With<InBiomZoneMarker>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in inside)
            if (!entity.Get<BiomZoneTrackerComponent>().model.PlayerInZone) entity.Remove<InBiomZoneMarker>();
        foreach (var entity in outside)
            if (entity.Get<BiomZoneTrackerComponent>().model.PlayerInZone) entity.Set<InBiomZoneMarker>();
    }
}

/// <summary>In a biome one is as large as one has adapted to it.</summary>
public sealed class BiomZoneScaleSystem(World world) : GameSystem
{
    EntityStates<Entity>? scaled;

    public override void Wake() => scaled = EntityStates(
        world.Filter.With<BiomScaleMarker>().With<BiomZoneTrackerComponent>().With<InBiomZoneMarker>().With<ScaleComponent>().Build(),
        static entity => entity,
        static (entity, _) =>
        {
            if (entity.IsAlive && entity.Has<ScaleComponent>()) entity.Get<ScaleComponent>().scale = 1;
        });

    public override void Update(float dt)
    {
        scaled!.Process();
        foreach (var entry in scaled)
        {
            var entity = entry.Entity;
            entity.Get<ScaleComponent>().scale = entity.TryGet<ScaleFormulaValueComponent>(out var own) ? own.value : entity.Get<BiomZoneTrackerComponent>().model.AdaptationRatio * (entity.TryGet<HeroComponent>(out var hero) ? hero.model.Def.visualScale : 1);
        }
    }
}

/// <summary>The better the creature has adapted, the more of its body is there. Elsewhere it is whole.</summary>
public sealed class BiomHeroSkinVisualSystem(World world) : GameSystem
{
    const int MIN_SKIN_ELEMENTS_COUNT = 3;

    readonly Filter heroes = world.Filter.With<HeroSkinComponent<HeroSkinBodyKey>>().With<BiomZoneTrackerComponent>().With<BiomHeroVisualMarker>().Build();

    public override void Update(float dt)
    {
        foreach (var hero in heroes)
        {
            if (hero.Get<HeroSkinComponent<HeroSkinBodyKey>>().skinElements is not { Count: > 0 } elements) continue;
            var (grown, isInside) = (hero.Get<BiomZoneTrackerComponent>().model.AdaptationRatio, hero.Has<InBiomZoneMarker>());
            var budget = (int)MathF.Ceiling(grown * elements.Count) + MIN_SKIN_ELEMENTS_COUNT;
            foreach (var element in elements)
            {
                if (!element.IsAlive || !element.TryGet<HeroVisualComponent>(out var part)) continue;
                var isShown = !isInside || (part.showByProgress ? grown >= part.visibleProgress : budget-- > 0);
                if (part.root.Active != isShown) part.root.Active = isShown;
            }
        }
    }
}
