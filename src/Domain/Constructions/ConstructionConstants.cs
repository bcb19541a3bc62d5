/*
 * Lists the texts by which definitions choose a construction's page header and the signs over it.
 * ConstructionDef ties "header_ui_key" to the first class, and "world_UI_key" and
 * "additional_world_UI_keys" to the second. The tables refer to the texts, so changing one here
 * means changing the tables too.
 */
namespace Grellix.Domain;

public static partial class CoreConstants
{
    /// <summary>What stands at the head of a construction's page.</summary>
    public static class HeaderUIKeys
    {
        /// <summary>
        /// Same text as in WorldUIKeys, but the lists are separate: this one picks a header, that
        /// one a sign.
        /// </summary>
        public const string UNIT_FARM = "UnitFarm";
        public const string BIOM = "Biom";

        /// <summary>Its picture, and what it is for.</summary>
        public const string DESCRIPTION = "Description";
    }

    /// <summary>What stands over a construction, as its definition names it.</summary>
    public static class WorldUIKeys
    {
        public const string BASE = "Base";
        public const string MINE = "Mine";
        public const string MARKET = "Market";
        public const string REACTOR = "Reactor";
        public const string MARKET_UNLOCK = "MarketUnlock";
        public const string MEDAL_SHOP = "MedalShop";
        public const string CAMPFIRE = "Campfire";
        public const string AMPLIFIER = "Amplifier";
        public const string WINTER_BASE = "WinterBase";
        public const string EXCHANGER = "Exchanger";
        public const string CHAIN_EXCHANGER = "ChainExchanger";
        public const string EVENT = "Event";
        /// <summary>
        /// The text differs from the constant's name: a table has to say "OpenMinigame".
        /// </summary>
        public const string MINIGAME = "OpenMinigame";
        public const string MINIGAME_DEBUG = "OpenMinigameDebug";
        public const string LOCKED_CONSTRUCTION = "LockedConstruction";
        public const string PORTAL = "Portal";
        public const string QUESTER = "Quester";
        public const string QUEST_ROCKET = "QuestRocket";
        public const string QUEST_REACTOR = "QuestReactor";
        public const string TELEPORT = "Teleport";
        public const string TELEPORT_ICE = "TeleportIce";
        public const string TELEPORT_UTILITY = "TeleportUtility";
        public const string TELEPORT_LAB = "TeleportLab";
        public const string UNIT_FARM = "UnitFarm";
    }
}
