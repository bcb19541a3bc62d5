using System.Numerics;

namespace Grellix.Domain;

/// <summary>The parts of the world, in the order in which one comes to them.</summary>
public static class Lands
{
    public const string Home = "Home", Steps = "Steps";

    /// <summary>Behind the east gate.</summary>
    const float StepsBorder = 90;

    /// <summary>There the rocket lies, on this side of the gate.</summary>
    const float LandingBorder = 140;

    static readonly string[] order = [Home, Steps, CoreConstants.LocationZones.WINTER, CoreConstants.LocationZones.WORLD_3];

    /// <summary>What opens each of them on the way from home. Whoever asks from another place, as from the Lagoon, sees none of the gates.</summary>
    static readonly Dictionary<string, string[]> gates = new()
    {
        [Steps] = ["CompletedQuestsCount >= Gate_Quest_Unlock_Required_Count"],
        [CoreConstants.LocationZones.WINTER] = ["CompletedQuestsCount >= Gate_Quest_Unlock_Required_Count", "steps_2_Opened", "Snow_Gate"],
        [CoreConstants.LocationZones.WORLD_3] = ["CompletedQuestsCount >= Gate_Quest_Unlock_Required_Count", "steps_2_Opened", "Snow_Gate", "Reactor_1_Started OR cocoon_Level >= 2"],
    };

    public static string[] GatesTo(string land) => gates.GetValueOrDefault(land) ?? [];

    /// <summary>One walks or rides there from home. To the others leads a boat.</summary>
    public static bool IsOnIsland(string land) => order.Contains(land);

    /// <summary>Ways to other lands lead through it.</summary>
    public static bool IsPassed(string land) => land is Home or CoreConstants.LocationZones.WINTER;

    /// <summary>One walks to and fro between home and the Steps, so they have one goal together.</summary>
    public static string OfGoal(string land) => land == Steps ? Home : land;

    /// <summary>The Steps belong to home, but not home to them.</summary>
    public static bool IsIn(string land, StepPlace? place) => place is { } there && Of(there) is var exact && (exact == land || OfGoal(exact) == land);

    public static string Of(ConstructionModel building) => At(building.Pos, building.Location);

    public static string Of(UnitZoneModel ring) => At(ring.Pos, ring.Def.location);

    public static string Of(StepPlace place) => At(place.Position, place.Location);

    public static string At(Vector3 position, string location) =>
        location != CoreConstants.Locations.MAIN ? location
        : CoreConstants.LocationZones.LandAt(position) is var land && land != CoreConstants.LocationZones.DEFAULT ? land
        : position.X > StepsBorder && position.Z < LandingBorder ? Steps : Home;

    /// <summary>It is seen later than the other one.</summary>
    public static bool IsBeyond(string land, string other) => Array.IndexOf(order, land) > Array.IndexOf(order, other);
}
