using System.Numerics;

namespace Grellix.Game;

/// <summary>Finds units, and the constructions that go with them, for those who want to show them.</summary>
public sealed class UnitFocusSystem(World world, ConstructionFocusSystem constructions) : GameSystem
{
    readonly Filter units = world.Filter.With<UnitComponent>().Build();

    /// <summary>Some unit of this kind, or none.</summary>
    public Entity GetFocusUnit(string unitKey)
    {
        foreach (var unit in units)
            if (unit.Get<UnitComponent>().model.Key == unitKey) return unit;
        return default;
    }

    public Entity GetClosestFocusUnit(string unitKey, Vector3 position)
    {
        Entity closest = default;
        var best = float.PositiveInfinity;
        foreach (var entity in units)
        {
            var unit = entity.Get<UnitComponent>();
            var distance = Vector3.Distance(unit.position, position);
            if (unit.model.Key == unitKey && distance < best) (closest, best) = (entity, distance);
        }

        return closest;
    }

    public Entity GetFocusConstruction(string constructionKey) => constructions.GetFocusConstruction(constructionKey);

    /// <summary>A tentacle holds it, but has not caught it yet.</summary>
    public static bool NeedToFocusCatching(Entity entity) => entity.IsAlive && !entity.Has<UnitIsCatchedMarker>() && entity.Has<UnitCatchingMarker>();
}
