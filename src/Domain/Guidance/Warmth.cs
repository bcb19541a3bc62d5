using System.Numerics;

namespace Grellix.Domain;

/// <summary>Where somebody gets warm whose arms are too stiff to catch anybody. It costs nothing there.</summary>
public sealed class Warmth(
    IWays ways, Surroundings surroundings, HeroesModel heroes, FreezeStatesModel states, CampfiresModel fires, ConstructionsModel constructions, ITemperatureMapProvider temperatures)
{
    /// <summary>From this level of cold on hardly anybody is caught. Who has gone to warm himself stays until he is warm.</summary>
    const int Stiff = 3;

    bool isStiff;

    /// <summary>To the nearest warm place. Nothing as long as his arms are good for something.</summary>
    public NextStep? Find(string quest)
    {
        isStiff = heroes.LocationPlayerOrNone is { IsDead: false, FreezeStateKey: { } key } && states.TryGet(key, out var state) && state.CurrentFreezeLevel.level >= (isStiff ? 1 : Stiff)
            && surroundings.Land == CoreConstants.LocationZones.WINTER;
        return isStiff && FindNearest() is { } nearest ? new(StepKind.Warm, quest, nearest.Key) { Task = new(StepTexts.WARM), Icon = nearest.Key, Place = StepFinder.PlaceOf(nearest) } : null;
    }

    /// <summary>The nearest home or fire that is warm enough, and to which he can walk.</summary>
    public ConstructionModel? FindNearest()
    {
        var (nearest, least) = (default(ConstructionModel), float.PositiveInfinity);
        foreach (var building in constructions.LocationValues)
            if (building is { IsActive: true, Lvl: > 0 } && (building.IsHomeBuilding || IsWarmFire(building)) && Vector3.Distance(building.Pos, ways.Here) is var distance && distance < least
                && ways.To(building) is { IsOpen: true, Door: null }) (nearest, least) = (building, distance);
        return nearest;
    }

    /// <summary>The way leads to where he gets warm.</summary>
    public bool IsAt(StepPlace place) => surroundings.Land == CoreConstants.LocationZones.WINTER && place.Building.Length > 0 && FindNearest()?.Key == place.Building;

    /// <summary>In the worst frost a small fire isn't enough.</summary>
    bool IsWarmFire(ConstructionModel building) => fires.TryGet(building.Key, out var fire)
        && temperatures.GetTemperature(building.Pos) + fire.HeatPower.ToFloatUnsafe() > states.Get(heroes.LocationPlayer.FreezeStateKey!).BearableTemperature;
}
