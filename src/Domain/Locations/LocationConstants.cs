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
    }
}
