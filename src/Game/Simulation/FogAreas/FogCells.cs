/*
 * Makes one entity for each fogged cell of the active areas and lets the other systems work on
 * these entities through markers. One marker follows the camera's view and decides which cells
 * have a scene object; the other follows the model's unlock state and, together with the player's
 * nearness, decides which show a price. Unlock events lead to a fresh look at the model, which
 * removes emptied cells and renews the unlock markers.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>One patch of fog.</summary>
public struct FogAreaCellComponent
{
    public FogAreaModel model;
    /// <summary>
    /// Comes from the model's GetCellIdx and is only meaningful together with that model, which is
    /// asked by it whether the cell is empty or blocked.
    /// </summary>
    public int fogAreaCellIdx;

    /// <summary>Its middle, and half its size.</summary>
    public Vector3 position, extend;
}

/// <summary>The camera sees it.</summary>
public struct FogAreaCellVisibleMarker;

/// <summary>A neighbour is free, so it can be bought.</summary>
public struct FogAreaCanUnlockMarker;

/// <summary>Lays the fog over the place.</summary>
public sealed class FogAreaGeneratorSystem(World world, FogAreasModel areas) : GameSystem
{
    /// <summary>So far from its edge the player sees what a cell costs.</summary>
    const float SignDistance = 20;

    readonly Filter cells = world.Filter.With<FogAreaCellComponent>().Build();

    public override void Wake()
    {
        foreach (var area in areas.LocationValues)
            if (area.IsActive) Cover(area);
    }

    public override void Dispose()
    {
        foreach (var cell in cells) cell.Destroy();
    }

    void Cover(FogAreaModel area)
    {
        var size = area.CellSize;
        for (var x = 0; x < area.CellCountX; x++)
        {
            for (var z = 0; z < area.CellCountZ; z++)
            {
                var idx = area.GetCellIdx(x, z);
                // Cells already cleared get no entity, so their fog doesn't return when the place
                // is entered again.
                if (area.IsCellEmpty(idx)) continue;
                // The half steps lead to the middle of the cell: with a width of 10, x = 2 lies 25
                // from the corner. Height stays that of the corner.
                var position = area.CornerPosition + size * new Vector3(x + 0.5f, 0, z + 0.5f);
                var cell = world.CreateEntity();
                cell.Set(new FogAreaCellComponent { model = area, fogAreaCellIdx = idx, position = position, extend = size / 2 });
                // Measured from the middle, so the longer side is added to the sign distance: a
                // cell of 10 by 14 reacts within 34.
                cell.Set(new PlayerNearbyTrackerComponent { position = position, activationDistance = MathF.Max(size.X, size.Z) + SignDistance });
            }
        }
    }
}

/// <summary>Takes away the fog that has been bought.</summary>
public sealed class FogAreaEmptyCellDeletionSystem(World world, ISoundEffectService sounds) : GameSystem
{
    readonly EventStream<FogAreaCellUnlockedEvent> unlocked = world.Events<FogAreaCellUnlockedEvent>();
    readonly Filter cells = world.Filter.With<FogAreaCellComponent>().Build();

    public override void Update(float dt)
    {
        // The events only say that something changed; which cells go is asked of the model.
        // Several unlocks in one update thus make one sound and one pass.
        if (unlocked.IsEmpty) return;
        sounds.PlayOneShot(SoundKeys.FogLifts);
        foreach (var cell in cells)
            if (cell.Get<FogAreaCellComponent>() is var fog && fog.model.IsCellEmpty(fog.fogAreaCellIdx)) cell.Destroy();
    }
}

/// <summary>Knows which fog the camera sees. It comes a little sooner than it goes.</summary>
public sealed class FogAreaCellVisibilitySystem(World world) : GameSystem
{
    /// <summary>
    /// Two margins keep a cell at the edge of the view from flickering: a hidden one must meet the
    /// narrow margin to appear, a shown one must leave the wide one to vanish.
    /// </summary>
    const float MarginToCome = 0.1f, MarginToGo = 1;

    readonly Filter cells = world.Filter.With<FogAreaCellComponent>().Build();
    readonly Filter cameras = world.Filter.With<MainCameraComponent>().Build();

    public override void Update(float dt)
    {
        // Without a main camera the markers stay as they were.
        if (cells.IsEmpty || !cameras.TryFirst(out var entity)) return;
        var view = GroundBox.SeenBy(entity.Get<MainCameraComponent>());
        foreach (var cell in cells)
        {
            var (fog, isSeen) = (cell.Get<FogAreaCellComponent>(), cell.Has<FogAreaCellVisibleMarker>());
            // The marker is touched only when the answer differs from the present state, so cells
            // that stay in or out of view cause no change.
            if (view.Meets(fog.position, fog.extend, isSeen ? MarginToGo : MarginToCome) == isSeen) continue;
            if (isSeen) cell.Remove<FogAreaCellVisibleMarker>();
            else cell.Set<FogAreaCellVisibleMarker>();
        }
    }
}

/// <summary>Shows fog where the camera is.</summary>
public sealed class FogAreaCellSpawnSystem(World world, TemplateCache templates) : GameSystem
{
    /// <summary>
    /// Built in Wake, which must therefore run before the first Update.
    /// </summary>
    EntityStates<SceneObject>? shown;

    /// <summary>
    /// The first delegate takes a cell's object from the pool, using its area's template; the
    /// second gives it back.
    /// </summary>
    public override void Wake() => shown = EntityStates(
        world.Filter.With<FogAreaCellComponent>().With<FogAreaCellVisibleMarker>().Build(),
        cell => SceneObjectPool.Instantiate(templates.Get(cell.Get<FogAreaCellComponent>().model.Template), cell.Get<FogAreaCellComponent>().position, Quaternion.Identity),
        static (_, instance) => SceneObjectPool.Destroy(instance));

    public override void Update(float dt) => shown!.Process();
}

/// <summary>Marks the fog that can be bought next.</summary>
public sealed class FogAreaCanUnlockMarkSystem(World world) : GameSystem
{
    readonly EventStream<FogAreaCellUnlockedEvent> unlocked = world.Events<FogAreaCellUnlockedEvent>();
    readonly Filter cells = world.Filter.With<FogAreaCellComponent>().Build();

    /// <summary>
    /// No event tells of the state at the start, so it is read here. Only cells that exist by now
    /// are marked; later ones would wait for the next unlock.
    /// </summary>
    public override void Wake() => Mark();

    public override void Update(float dt)
    {
        if (!unlocked.IsEmpty) Mark();
    }

    void Mark()
    {
        foreach (var cell in cells)
        {
            var fog = cell.Get<FogAreaCellComponent>();
            // Only Blocked takes the marker away; any other availability sets it.
            if (fog.model.GetCellUnlockAvailability(fog.fogAreaCellIdx) == FogAreaCellUnlockAvailabilityType.Blocked) cell.Remove<FogAreaCanUnlockMarker>();
            else cell.Set<FogAreaCanUnlockMarker>();
        }
    }
}

/// <summary>Shows the price of fog that can be bought.</summary>
public sealed class FogAreaCellUiDynamicDataSystem(World world, UiDynamicContext context) : TrackedUiDataSystem<FogAreaCellUiDynamicData>(
    context, world.Filter.With<FogAreaCellComponent>().With<PlayerNearbyMarker>().With<FogAreaCanUnlockMarker>().Build(), static _ => new())
{
    /// <summary>
    /// The position is the cell's middle, so that is where the panel stands.
    /// </summary>
    protected override void Fill(Entity entity, FogAreaCellUiDynamicData data)
    {
        var fog = entity.Get<FogAreaCellComponent>();
        (data.FogAreaKey, data.FogAreaCellIdx, data.WorldPos) = (fog.model.Key, fog.fogAreaCellIdx, fog.position);
    }
}
