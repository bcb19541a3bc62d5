/*
 * Turns construction models into scene objects with entities: the active ones of the location on
 * waking, later those named by a ConstructionGenerateRequestedEvent. Both paths go through
 * TryCreate, which passes over a key that already stands and logs an exception, so that one bad
 * building doesn't keep the others from being put up. CreateConstruction gives the entity the
 * components by which other systems pick it. Those systems ask TryFind for a building by its key.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Puts up the buildings of the place, and knows which ones stand.</summary>
public sealed class ConstructionGeneratorSystem(
    World world, TemplateCache templates, ConstructionsModel constructions, BiomsModel bioms, CampfiresModel campfires, ConstructionsProgressModel builds,
    TimedEventsModel events, TimedEventProgressionsModel tracks, GameData gameData) : GameSystem
{
    readonly EventStream<ConstructionGenerateRequestedEvent> requests = world.Events<ConstructionGenerateRequestedEvent>();
    readonly Dictionary<string, Entity> standing = [];
    /// <summary>
    /// Null until the first Update, so a building put up in Wake gets InLocationZoneMarker here
    /// only if its definition names no zone.
    /// </summary>
    string? currentLocation;

    public override void Wake()
    {
        foreach (var model in constructions.LocationValues)
            if (model.IsActive) TryCreate(model);
    }

    public override void Update(float dt)
    {
        // Read before the requests, as CreateConstruction compares each new building's zone with
        // it.
        currentLocation = gameData.CurrentLocationZone.Value;
        foreach (var request in requests)
            if (constructions.TryGet(request.constructionKey, out var model)) TryCreate(model);
    }

    public override void Dispose()
    {
        standing.Clear();
        currentLocation = null;
    }

    /// <summary>
    /// Entries of destroyed buildings stay in the dictionary, so a dead entity has to count as
    /// missing. Its key can then be built again, which overwrites the entry.
    /// </summary>
    public bool TryFind(string key, out Entity construction) => standing.TryGetValue(key, out construction) && construction.IsAlive;

    void TryCreate(ConstructionModel model)
    {
        // The same key may be requested twice before it stands; the second request ends here.
        if (TryFind(model.Key, out _)) return;
        try
        {
            CreateConstruction(model);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"The construction '{model.Key}' can't be put up");
        }
    }

    void CreateConstruction(ConstructionModel model)
    {
        var instance = templates.Get(model.Template).Instantiate(model.Pos, Quaternion.Identity);
        // Taken before the model's scale is applied: a template of scale 2 with a VisualScale of
        // 1.5 stands at 3, while ScaleComponent keeps 2 and 1.5 apart.
        var baseScale = instance.Transform.LocalScale;
        instance.Transform.LocalScale = baseScale * model.VisualScale;
        var config = instance.Get<ConstructionConfig>();
        // A template may bring its own entity with components already on it, such as
        // ConstructionProgressComponent, which is looked for below but not added here.
        var entity = EntityProvider.TryGetEntity(instance, out var own) ? own : world.CreateEntity();
        standing[model.Key] = entity;

        entity.Set(new SceneObjectComponent { sceneObject = instance });
        entity.Set(new PositionComponent { position = model.Pos });
        entity.Set(new ConstructionComponent
        {
            worldUiOffset = config?.worldUiOffset ?? default,
            position = model.Pos,
            model = model,
            labelModel = constructions.OpenedBy(model),
        });
        entity.Set(new ScaleComponent { baseScale = baseScale, scale = model.VisualScale, root = instance.Transform });
        if (model.HasFocusScale) entity.Set(new FocusScaleComponent { scale = model.FocusScale });
        if (model.SaleConstructionKey == ConstructionModel.HomeKey)
        {
            entity.Set<BaseMarker>();
            entity.Set<UpgradesConstructionComponent>();
        }

        entity.Set(new PlayerNearbyTrackerComponent { position = model.Pos, activationDistance = model.Radius });
        if (config?.virtualCamera is { } view) entity.Set(new ConstructionVirtualCameraComponent { virtualCamera = view });
        if (string.IsNullOrEmpty(model.Def.locationZone) || model.Def.locationZone == currentLocation) entity.Set<InLocationZoneMarker>();
        world.PublishNextFrame(new ConstructionCreatedEvent(model.Key));
        TaggingHelper.TryToTagEntity(entity, model.Pos, model.Key);

        if (model.Category == ConstructionCategory.Quest) entity.Set<ConstructionQuestComponent>();
        if (model.Category == ConstructionCategory.Campfire) entity.Set(new CampfireComponent { model = campfires.Get(model.Key) });
        if (model.Category == ConstructionCategory.EventBase && events.TryFind(model.Key, static (key, one) => one.Construction == key, out var timedEvent) && tracks.TryGet(timedEvent.Progression, out var track))
            entity.Set(new TimedEventBaseComponent { model = track });
        // Without a model the building never counts as in progress.
        if (entity.Has<ConstructionProgressComponent>() && builds.TryGet(model.Key, out var build)) entity.Get<ConstructionProgressComponent>().model = build;
        if (model.Biom is { } biom)
        {
            entity.Set<BiomScaleMarker>();
            entity.Set(new BiomZoneTrackerComponent { model = bioms.Get(biom) });
        }

        // Only buildings with a formula get this, and ConstructionScaleFormulaSystem refreshes no
        // others.
        if (model.Def.scaleExpression is not null) entity.Set(new ScaleFormulaValueComponent { value = model.VisualScale });
    }
}
