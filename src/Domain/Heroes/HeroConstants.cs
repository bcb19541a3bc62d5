namespace Grellix.Domain;

public static partial class CoreConstants
{
    public static class Heroes
    {
        /// <summary>The player's creature of the first location. Those of other locations have the location's key behind it.</summary>
        public const string PLAYER_GUID = "player";

        /// <summary>The group of the creatures that are steered in places where one collects.</summary>
        public const string PLAYERS = "players";

        public const string MINIGAME_PLAYER_GUID = PLAYER_GUID + Locations.MINIGAME;
        public const string MINIGAME_HERO = "grellix_minigame";
        public const string MINIGAME_BODY = "Default_Body_Minigame";
    }
}
