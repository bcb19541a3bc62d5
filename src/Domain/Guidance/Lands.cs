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

    public static string At(Vector3 position, string location) =>
        location != CoreConstants.Locations.MAIN ? location
        : CoreConstants.LocationZones.LandAt(position) is var land && land != CoreConstants.LocationZones.DEFAULT ? land
        : position.X > StepsBorder && position.Z < LandingBorder ? Steps : Home;

    /// <summary>It is seen later than the other one.</summary>
    public static bool IsBeyond(string land, string other) => Array.IndexOf(order, land) > Array.IndexOf(order, other);
}
