using System.Numerics;

namespace Grellix.Domain;

/// <summary>The land where the player is, and what is near or new to him.</summary>
public sealed class Surroundings(IWays ways, Sources sources, UnitZonesModel rings, LocationsModel locations)
{
    /// <summary>Wherever he has turned to.</summary>
    public string Land => Lands.At(ways.Here, locations.Current.Key);

    /// <summary>Other places of the game have the same coordinates, and nothing there is near.</summary>
    public float DistanceTo(StepPlace place) => place.Location == locations.Current.Key ? Vector3.Distance(place.Position, ways.Here) : float.PositiveInfinity;

    /// <summary>None: it is in another place of the game, or nowhere.</summary>
    public string? LandOf(NextStep step) => (step.End ?? step.Place) is { } place && place.Location == locations.Current.Key ? Lands.Of(place) : null;

    /// <summary>The land to which he has to go in the end. None: it is this one.</summary>
    public string? FindOtherLand(NextStep step) => (step.End ?? step.Place) is { } place && !Lands.IsIn(Lands.OfGoal(Land), place) ? Lands.Of(place) : null;

    /// <summary>Somebody pays it in his land.</summary>
    public bool IsPaidHere(string currency)
    {
        foreach (var ring in sources.RingsOf(currency))
            if (Lands.Of(ring) == Land) return true;
        return false;
    }

    /// <summary>He has caught nobody yet who lives only there.</summary>
    public bool IsNew(string land) => !rings.AllValues.Exists(ring => ring.Unit.WasCaught && Lands.Of(ring) == land
        && rings.AllValues.TrueForAll(other => other.UnitKey != ring.UnitKey || Lands.Of(other) == land));
}
