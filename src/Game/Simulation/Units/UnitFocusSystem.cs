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

    /// <summary>Those to which one can walk from there come first.</summary>
    public Entity GetClosestFocusUnit(string unitKey, Vector3 position)
    {
        Entity closest = default;
        var best = (IsFar: true, Distance: float.PositiveInfinity);
        foreach (var entity in units)
        {
            var unit = entity.Get<UnitComponent>();
            if (unit.model.Key != unitKey) continue;
            var found = (!world.Ground.CanWalkToUnit(position, unit.position), Vector3.Distance(unit.position, position));
            if (found.CompareTo(best) < 0) (closest, best) = (entity, found);
        }

        return closest;
    }

    public Entity GetFocusConstruction(string constructionKey) => constructions.GetFocusConstruction(constructionKey);
}
