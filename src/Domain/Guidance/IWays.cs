using System.Numerics;

namespace Grellix.Domain;

/// <summary>How one comes to a place.</summary>
/// <param name="Length">So far it is.</param>
/// <param name="Door">The building through which one goes first. None: one walks.</param>
/// <param name="Condition">What opens the first closed gate on the way. Nothing: none is closed. Empty: nobody knows.</param>
/// <param name="Gate">In front of a gate that waits for him: he may open it, and has to go there first.</param>
/// <param name="Teleport">Which of the ways that begin at the door.</param>
public readonly record struct Way(float Length, string? Door = null, string? Condition = null, Vector3? Gate = null, string? Teleport = null)
{
    public bool IsOpen => Condition is null;
}

/// <summary>What the guidance wants to know of the world. Who reads it is told when it changes.</summary>
public interface IWays
{
    /// <summary>Where the player is, to within some steps.</summary>
    Vector3 Here { get; }

    /// <summary>The land to which he has turned: where he is, or was before he went home.</summary>
    string Land { get; }

    /// <summary>So many gates let him through, or will as soon as he comes there.</summary>
    int OpenGates { get; }

    /// <summary>He walks, and has sold nothing just now.</summary>
    bool IsOnWay { get; }

    /// <summary>Somebody is coming for his load.</summary>
    bool AreCarriersComing { get; }

    /// <summary>The home to which he can walk. Empty: there is none.</summary>
    string Home { get; }

    /// <summary>A rare unit in this land. Empty: there is none.</summary>
    string Guest { get; }

    /// <summary>Where the nearest of those stands whom the player is to catch. None: none is in sight.</summary>
    StepPlace? Prey { get; }

    /// <summary>To whom or what he has asked to be led, until he is there. None: to nobody.</summary>
    StepPlace? Asked { get; }

    /// <summary>Whom he had better leave alone for some minutes: they have knocked the creature out, driven it off twice with hardly a catch between, or he has long tried and caught none. Empty: nobody.</summary>
    string Feared { get; }

    /// <summary>Somebody hurts him, or is about to.</summary>
    bool IsInFight { get; }

    /// <summary>A ring of which the player has just heard, until he has met who lives there. Empty: there is none.</summary>
    string News { get; }

    /// <summary>A ring that a compass shows. Empty: there is none.</summary>
    string CompassRing { get; }

    /// <summary>A currency that counts only at home, if the player has come to catch it and has brought hardly any there. Empty: there is none.</summary>
    string Treasure { get; }

    /// <param name="place">The target.</param>
    /// <param name="within">So near is near enough.</param>
    /// <param name="location">In which place of the game it lies.</param>
    Way To(Vector3 place, float within, string location);

    Way To(StepPlace place) => To(place.Position, place.Radius, place.Location);

    Way To(ConstructionModel building) => To(building.Pos, building.Radius, building.Location);

    Way To(UnitZoneModel ring) => To(ring.Pos, PreyFinder.RingRadius, ring.Def.location);

    /// <summary>What opens the closed gates on that way, one after the other. Empty: nobody knows.</summary>
    IEnumerable<string> ClosedTo(Vector3 place, float within, string location);
}
