using System.Numerics;

namespace Grellix.Domain;

public static partial class CoreConstants
{
    public static class Locations
    {
        [KeysOf(typeof(LocationDef))] public const string MAIN = "Main";
        public const string MINIGAME = "Minigame";
    }

    /// <summary>The parts of a location.</summary>
    public static class LocationZones
    {
        public const string DEFAULT = "Default";
        public const string WORLD_3 = "World3";
        public const string WINTER = "Winter";

        /// <summary>All planets.</summary>
        public const string PLANETS = "Planets";

        /// <summary>From here on to the east it is winter.</summary>
        internal const float WINTER_BORDER = 340;

        /// <summary>From here on to the south lies the third world.</summary>
        const float WORLD_3_BORDER = -150;

        public static string At(Vector3 position) => position.Z <= WORLD_3_BORDER ? WORLD_3 : DEFAULT;

        /// <summary>The same, with the snow as a part of its own.</summary>
        public static string LandAt(Vector3 position) => At(position) == DEFAULT && position.X > WINTER_BORDER ? WINTER : At(position);
    }
}
