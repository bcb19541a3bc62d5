namespace Grellix.Domain;

/// <summary>The named properties that the code reads and writes.</summary>
public static class GameProperties
{
    public static class Ints
    {
        /// <summary>By the creature and its helpers.</summary>
        public static readonly IntGamePropertyName UnitsCatched = "Units_Catched";

        /// <summary>Loads, not units: how often somebody has sold at home.</summary>
        public static readonly IntGamePropertyName CargoSold = "Cargo_Sold";

        /// <summary>So often a hand has pointed to the upgrades.</summary>
        public static readonly IntGamePropertyName UpgradesShown = "Upgrades_Shown";

        public static readonly IntGamePropertyName Level = "Level";
        public static readonly IntGamePropertyName CavesAdaptation = "Caves_Adaptation";
        public static readonly IntGamePropertyName UpgradesOpened = "Upgrades_Opened";
        public static readonly IntGamePropertyName HoursSinceFirstOpen = "first_open_hours";
        public static readonly IntGamePropertyName Playtime = "Playtime";
        public static readonly IntGamePropertyName MainTutorialCurrentStage = "Main_Tutorial_Current_Stage";
        public static readonly IntGamePropertyName ThirdWorldMaxArea = new("ThirdWorldMaxArea", 9);

        /// <summary>The last version that has greeted the player.</summary>
        public static readonly IntGamePropertyName WelcomedIn = "Welcomed_In";

        /// <summary>So often the player was told that all tentacles are busy.</summary>
        public static readonly IntGamePropertyName BusyTentaclesExplained = "Busy_Tentacles_Explained";

        /// <summary>So often somebody was too far away, and said so.</summary>
        public static readonly IntGamePropertyName TooFarExplained = "Too_Far_Explained";

        /// <summary>More than 0: the player was told that animals keep away from who stands.</summary>
        public static readonly IntGamePropertyName ShynessExplained = "Shyness_Explained";

        /// <summary>So often he has run against the sea, and was told that he can't swim.</summary>
        public static readonly IntGamePropertyName SeaExplained = "Sea_Explained";

        public static readonly IntGamePropertyName CheatTargetLevel = new("Cheat_Target_Level", 1);
    }

    public static class Booleans
    {
        public static readonly BoolGamePropertyName UpgradesButtonUnlocked = "Button_Unlocked_Upgrades";
        public static readonly BoolGamePropertyName ShopIapButtonUnlocked = "Button_Unlocked_Store";

        /// <summary>The same saved property as the shop: unlocking either unlocks both.</summary>
        public static readonly BoolGamePropertyName SkinsButtonUnlocked = "Button_Unlocked_Store";

        public static readonly BoolGamePropertyName HomePointerUnlocked = "Pointer_Unlocked_Home";
        public static readonly BoolGamePropertyName QuestPointerUnlocked = "Pointer_Unlocked_Quest";
        public static readonly BoolGamePropertyName UnitPointerUnlocked = "Pointer_Unlocked_Unit";
        public static readonly BoolGamePropertyName UpgradesTutorial = "Upgrades_Tutorial";
        public static readonly BoolGamePropertyName IgnoreCameras = "Ignore_Cameras";
        public static readonly BoolGamePropertyName BypassNewCollectScreen = "Bypass_New_Collect_Screen";
        public static readonly BoolGamePropertyName CheatPlayerDisableCatching = "Cheat_Player_Disable_Catching";
        public static readonly BoolGamePropertyName CardsButtonUnlocked = "Cards_Unlocked";
        public static readonly BoolGamePropertyName UnitZoneGlobalTimerSkipUnlocked = "UnitZoneGlobalTimerSkip_Unlocked";
        public static readonly BoolGamePropertyName IsOldGPSSystem = "Is_Old_GPS_System";
        public static readonly BoolGamePropertyName PlayerImmortality = "Player_Immortality";
        public static readonly BoolGamePropertyName OpenQuestGates = "OpenQuestGates";
        public static readonly BoolGamePropertyName ShowZeroStats = "ShowZeroStats";
        public static readonly BoolGamePropertyName LaboratoryWorking = "LaboratoryWorking";
        public static readonly BoolGamePropertyName CheatSkipPopups = "Cheat_SkipPopups";
        public static readonly BoolGamePropertyName CheatSkipLevelUpPresentation = "Cheat_Skip_LevelUp_Presentation";

        /// <summary>The player has looked at the plans, so no sign tells of them any more.</summary>
        public static readonly BoolGamePropertyName PlansSeen = "Plans_Seen";

        /// <summary>Ranks have begun, and the player has yet to read what they are.</summary>
        public static readonly BoolGamePropertyName RanksUnexplained = "Ranks_Unexplained";

        /// <summary>The player has opened these pages.</summary>
        public static readonly BoolGamePropertyName MissionsSeen = "Missions_Seen", RanksSeen = "Ranks_Seen";

        /// <summary>Games from before find the boat sooner.</summary>
        public static readonly BoolGamePropertyName BoatComesLater = "Boat_Comes_Later";

        /// <summary>The player was told that wet arms let go.</summary>
        public static readonly BoolGamePropertyName WetArmsExplained = "Wet_Arms_Explained";

        /// <summary>The player was told how one catches several of a herd.</summary>
        public static readonly BoolGamePropertyName HerdsExplained = "Herds_Explained";

        /// <summary>The player was told how a giant strikes.</summary>
        public static readonly BoolGamePropertyName GiantsExplained = "Giants_Explained";

        /// <summary>The player was told that thieves tire.</summary>
        public static readonly BoolGamePropertyName ThievesExplained = "Thieves_Explained";

        /// <summary>The player was told that a helper has taken his load.</summary>
        public static readonly BoolGamePropertyName LoadTakenSeen = "Load_Taken_Seen";

        /// <summary>The player was told that the spice stall has raised what a sale paid.</summary>
        public static readonly BoolGamePropertyName SpicesSeen = "Spices_Seen";

        /// <summary>Somebody or something has hurt the player's creature, so it knows what health is for.</summary>
        public static readonly BoolGamePropertyName WasHurt = "Was_Hurt";

        /// <summary>The same in another place than the first one, where he is another creature.</summary>
        public static readonly BoolGamePropertyName WasHurtAway = "Was_Hurt_Away";

        /// <summary>Which letters of a new version were sent.</summary>
        public static class MailBox
        {
            public static readonly BoolGamePropertyName PatchCompensation_3_0_21 = "PatchCompensation_3_0_21";
            public static readonly BoolGamePropertyName PatchUpdate_Reactor = "PatchUpdate_Reactor";
            public static readonly BoolGamePropertyName PatchCompensation_3_0_28 = "PatchCompensation_3_0_28";
        }
    }

    public static class Floats
    {
        public static readonly FloatGamePropertyName ResourceMultiplier = new("Resource_Multiplier", 1);
        public static readonly FloatGamePropertyName ExpMultiplier = new("Exp_Multiplier", 1);
        public static readonly FloatGamePropertyName ScaleMultiplier = new("Scale_Multiplier", 1);
        public static readonly FloatGamePropertyName AllResourceMultiplier = new("All_Resource_Multiplier", 1);
        public static readonly FloatGamePropertyName AllAscendMultiplier = new("All_Ascend_Multiplier", 1);
        public static readonly FloatGamePropertyName MineProductionMultiplier = new("Mine_Production_Multiplier", 1);
        public static readonly FloatGamePropertyName ExchangerResetTimeDivider = new("Exchanger_Reset_Time_Divider", 1);
        public static readonly FloatGamePropertyName InvestigationSpeed = new("Investigation_Speed", 1);
        public static readonly FloatGamePropertyName ProductionSpeed = new("Production_Speed", 1);
        public static readonly FloatGamePropertyName ProductionCapacity = new("Production_Capacity", 1);
        public static readonly FloatGamePropertyName RollingOfferStarsMultiplier = new("RollingOfferStars_Multiplier", 1);
    }
}
