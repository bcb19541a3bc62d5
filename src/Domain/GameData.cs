/*
 * Holds the player's saved state as a tree of named children: repositories of keyed entries,
 * single values and a few special stores, bound to their names in one long constructor. Below it
 * stand small readers that combine several children, such as the player's level, the tracked quest
 * or the player's place. The position reader goes from CurrentLocation to its entry in Locations,
 * takes a hero's guid from there and looks that up in Heroes. ForgetFormerQuests is the one method
 * here that removes entries. The intro flag lives in memory beside the saved children.
 */
using System.Numerics;

namespace Grellix.Domain;

/// <summary>The whole saved game. Each feature has its child here, in the order of the file.</summary>
public sealed class GameData : UdObject, IGameData
{
    /// <summary>
    /// The fields are readonly, so a repository or value object stays the same from construction
    /// on, and what changes is its content.
    /// </summary>
    public readonly UdRepo<LevelUpRewardData> LevelUpReward;
    public readonly UdRepo<LocationData> Locations;
    public readonly UdRepo<CurrencyData> Currencies;
    public readonly UdRepo<ConstructionData> Constructions;
    public readonly UdRepo<ExchangerData> Exchangers;
    public readonly UdRepo<UpgradeData> Upgrades;
    public readonly UdRepo<MedalUpgradeData> MedalUpgrades;
    public readonly UdRepo<MineData> Mines;
    /// <summary>
    /// It offers HeroByGuid, through which the position readers below find a hero.
    /// </summary>
    public readonly HeroRepoData Heroes;
    public readonly HeroSkinsRepoData HeroSkinsRepo;
    public readonly UdUserStatsRepo UserStats;
    public readonly UdRepo<UnitData> Units;
    public readonly UdRepo<UnitZoneData> UnitZones;
    public readonly UdGamePropertiesData Properties;
    public readonly UdDropRepo Drops;
    public readonly UdRepo<QuestData> Quests;
    public readonly UdPlaytimeRepo Playtime;
    public readonly UdPurchasesRepo Purchases;
    public readonly UdRepo<GateTimerData> GateTimers;
    public readonly UdRepo<FreezeStateData> FreezeStates;
    public readonly UdRepo<CampfireData> Campfires;
    public readonly UdRepo<RateData> Rates;
    public readonly UdItemsData Items;
    public readonly UdRepo<DecorationData> Decorations;
    public readonly UdRepo<TimedEventData> TimedEvents;
    public readonly UdRepo<TimedEventRewardData> TimedEventRewards;
    public readonly UdRepo<TimedEventProgressionData> TimedEventProgressions;
    public readonly UdRepo<ProgressUpgradeData> ProgressUpgrades;
    public readonly UdRepo<ProgressUpgradeRewardData> ProgressUpgradeRewards;
    public readonly UdRepo<MoreSamePriceOfferData> MoreSamePriceOffers;
    public readonly UdRepo<DiscoOfferData> DiscoOffers;
    public readonly UdRepo<TimedEventLeaderboardData> TimedEventLeaderboards;
    public readonly UdRepo<MultiprogressEventSpawnData> MultiprogressEventSpawns;
    public readonly UdRepo<MultiprogressEventProgressData> MultiprogressEventProgress;
    public readonly UdRepo<MultiprogressEventSegmentData> MultiprogressEventSegments;
    public readonly UdRepo<BiomData> Bioms;
    public readonly UdRepo<TeleportData> Teleports;
    /// <summary>
    /// May be null. GetPlayerLocation compares it with WORLD_3 before it looks at any position, so
    /// there this value outranks the coordinates.
    /// </summary>
    public readonly UdValue<string?> CurrentLocationZone;
    public readonly UdValue<GameTime> LastUnstuck;
    public readonly UdRepo<UnitFarmData> UnitFarms;
    public readonly UdRepo<BlasterData> Blasters;
    public readonly UdRepo<ChainExchangerData> ChainExchangers;
    public readonly UdRepo<InvestigationData> Investigations;
    public readonly UdRepo<ArtefactPlanData> ArtefactPlans;
    public readonly UdRepo<ArtefactData> Artefacts;
    public readonly UdRepo<ComputerItemData> ComputerItems;
    public readonly UdRepo<PurchaseForCurrencyData> PurchasesForCurrency;
    public readonly UdRepo<SubscriptionData> Subscriptions;
    public readonly UdRepo<CurrencyPurchaseData> CurrencyPurchases;
    public readonly UdRepo<StoreGiftData> Gifts;
    public readonly UdAdAchievementsRepo AdAchievements;
    public readonly UdProgressTracksRepo ProgressTracks;
    public readonly UdFeaturesRepo Features;
    public readonly UdRepo<StoreItemData> StoreItems;
    public readonly UdRepo<CardData> Cards;
    public readonly UdRepo<ConstructionProgressData> ConstructionsProgress;
    public readonly UdRepo<ReactorData> Reactors;
    public readonly UdRepo<ReactorProbabilityData> ReactorProbabilities;
    public readonly UdRepo<TimedChestData> TimedChests;
    public readonly UdRepo<TimedCardData> TimedCards;
    public readonly UdRepo<ZoneLevelData> ZoneLevels;
    /// <summary>
    /// FogAreaModel asks its data for cells by the index x + z * cellCountX. If the configured
    /// width changes, the same index means another cell: 23 is (3, 2) at width 10, but (11, 1) at
    /// width 12.
    /// </summary>
    public readonly UdRepo<FogAreaData> FogAreas;
    /// <summary>
    /// The key of an entry in Locations, or null. It decides which hero TryGetPlayerPosition takes,
    /// whether IsInWinter can be true, and which fog areas FogAreasModel lists, since that compares
    /// the Location of an area with this value.
    /// </summary>
    public readonly UdValue<string?> CurrentLocation;
    public readonly UdValue<string?> DesiredLocation;
    public readonly UdRepo<MailData> MailBox;
    public readonly UdRepo<ContextualOfferData> ContextualOffers;
    public readonly UdRepo<RollingOfferData> RollingOffers;
    public readonly UdRepo<PiggyBankData> PiggyBanks;
    public readonly UdRepo<RVBingeData> RVBinges;
    public readonly UdRepo<BoostersSpawnsData> BoostersSpawns;
    public readonly UdRepo<TimedLimitedBoosterData> TimedLimitedBoosters;
    public readonly UdRepo<BoostersConfigData> BoosterConfigs;
    public readonly UdRepo<TutorialData> TutorialsData;
    public readonly UdRepo<DazuvudOruzerData> DazuvudOruzer;
    public readonly UdValue<bool> InterstitialShown;
    public readonly UdValue<bool> DazuvudOruzerUser;
    public readonly UdValue<GameTime> RVUpgradesLastUpdateTime;
    public readonly UdValue<GameTime> RVUpgradesLastFinishDate;
    public readonly UdValue<int> RVUpgradesWatchedCounter;
    public readonly UdValue<int> RVUpgradesWatchedCAP;
    /// <summary>
    /// IsPlayingGalaxySkirmora reads and writes this same value, and IsPlayingMinigame goes through
    /// it, so there is no second flag to keep in step.
    /// </summary>
    public readonly UdValue<bool> IsOnAnotherPlanet;
    public readonly UdValue<bool> HasSeenMinigameTutorial;
    public readonly UdValue<bool> HasSeenIntroCinematic;
    public readonly UdRepo<MinigameData> MinigamesData;
    public readonly UdRepo<MinigameEventData> MinigameEventsData;
    public readonly UdRepo<MinigameRewardSettingsData> MinigameRewardsSettingsData;
    public readonly UdValue<int> GlobalMinigameIndex;
    public readonly UdValue<bool> HasLevelReward;
    public readonly LevelUpPerkSelectionData LevelUpPerkSelection;
    public readonly UdValue<bool> AscendUnlocked;
    public readonly UdRepo<DailyMissionsData> DailyMissionsData;
    public readonly UdRepo<DailyMissionTasksData> DailyMissionTasksData;
    public readonly UdRepo<AscendData> Ascend;
    public readonly UdRepo<AscendTierData> AscendTier;
    /// <summary>
    /// The checks further down treat null and empty alike as no quest. ForgetFormerQuests resets
    /// this key and AutoTrackedQuestKey together.
    /// </summary>
    public readonly UdValue<string> TrackedQuestKey;
    public readonly UdValue<int> TrackedQuestId;
    public readonly UdValue<string> LastTrackedQuestKey;
    public readonly UdValue<string> AutoTrackedQuestKey;

    /// <summary>The quest that the player was out for when he last left each land.</summary>
    public readonly UdDictValue<string> LeftQuestKeys;
    public readonly UdValue<GameTime> LastLoginDate;
    public readonly UdValue<int> ContextualEventsCompletedCount;
    public readonly UdValue<int> LastAscendTierClaimed;

    /// <summary>What was carried over from a game of years ago, by the names of the marks that follow in the preferences.</summary>
    public readonly UdListValue<string> OldEntries;

    /// <summary>
    /// The strings passed to Child name the places in the save and are independent of the field
    /// names. Renaming a field leaves the save alone, but a changed string points to another child,
    /// and what was stored under the former string would no longer be read through the field.
    /// </summary>
    public GameData(UdArgs args) : base(args)
    {
        // The lambda builds one entry of the repository. Its args hide the constructor's args, so
        // an entry is bound to the place that the repository gives it and not to the root of the
        // save.
        LevelUpReward = new(Child("level_up_reward_data"), static args => new LevelUpRewardData(args));
        Locations = new(Child("locations"), static args => new LocationData(args));
        Currencies = new(Child("currencies"), static args => new CurrencyData(args));
        Constructions = new(Child("constructions"), static args => new ConstructionData(args));
        Exchangers = new(Child("exchangers"), static args => new ExchangerData(args));
        Upgrades = new(Child("upgrades"), static args => new UpgradeData(args));
        MedalUpgrades = new(Child("medal_upgrades"), static args => new MedalUpgradeData(args));
        Mines = new(Child("mines"), static args => new MineData(args));
        // No factory is passed here, since HeroRepoData takes just its place in the save. The same
        // goes for UserStats, Drops, Items and the other stores with a type of their own.
        Heroes = new(Child("heroes"));
        HeroSkinsRepo = new(Child("hero_skins"));
        UserStats = new(Child("user_stats"));
        Units = new(Child("units"), static args => new UnitData(args));
        UnitZones = new(Child("unit_zones"), static args => new UnitZoneData(args));
        Properties = new(Child("properties"));
        Drops = new(Child("drops"));
        Quests = new(Child("quests"), static args => new QuestData(args));
        Playtime = new(Child("playtime"));
        Purchases = new(Child("purchases"));
        GateTimers = new(Child("gate_timers"), static args => new GateTimerData(args));
        FreezeStates = new(Child("freeze_states"), static args => new FreezeStateData(args));
        Campfires = new(Child("campfires"), static args => new CampfireData(args));
        Rates = new(Child("rates"), static args => new RateData(args));
        Items = new(Child("items"));
        Decorations = new(Child("decorations"), static args => new DecorationData(args));
        TimedEvents = new(Child("timed_events"), static args => new TimedEventData(args));
        TimedEventRewards = new(Child("timed_event_rewards"), static args => new TimedEventRewardData(args));
        TimedEventProgressions = new(Child("timed_event_progressions"), static args => new TimedEventProgressionData(args));
        ProgressUpgrades = new(Child("progress_upgrades"), static args => new ProgressUpgradeData(args));
        ProgressUpgradeRewards = new(Child("progress_upgrade_rewards"), static args => new ProgressUpgradeRewardData(args));
        MoreSamePriceOffers = new(Child("more_same_price_offer"), static args => new MoreSamePriceOfferData(args));
        DiscoOffers = new(Child("disco_offer"), static args => new DiscoOfferData(args));
        TimedEventLeaderboards = new(Child("timed_event_leaderboards"), static args => new TimedEventLeaderboardData(args));
        MultiprogressEventSpawns = new(Child("multiprogress_event_spawns"), static args => new MultiprogressEventSpawnData(args));
        MultiprogressEventProgress = new(Child("multiprogress_event_progresses"), static args => new MultiprogressEventProgressData(args));
        MultiprogressEventSegments = new(Child("multiprogress_event_segments"), static args => new MultiprogressEventSegmentData(args));
        // Stored as biom_zones but configured in the table bioms, so a search for one name doesn't
        // find the other.
        Bioms = new(Child("biom_zones"), static args => new BiomData(args));
        Teleports = new(Child("teleports"), static args => new TeleportData(args));
        // Single values are converted straight from Child to the type of the field, with neither a
        // factory nor a starting value.
        CurrentLocationZone = Child("current_location_zone");
        LastUnstuck = Child("last_unstuck");
        UnitFarms = new(Child("unit_farms"), static args => new UnitFarmData(args));
        Blasters = new(Child("blasters"), static args => new BlasterData(args));
        ChainExchangers = new(Child("chain_exchangers"), static args => new ChainExchangerData(args));
        Investigations = new(Child("investigations"), static args => new InvestigationData(args));
        ArtefactPlans = new(Child("artefact_plans"), static args => new ArtefactPlanData(args));
        Artefacts = new(Child("artefacts"), static args => new ArtefactData(args));
        ComputerItems = new(Child("computer_items"), static args => new ComputerItemData(args));
        PurchasesForCurrency = new(Child("purchases_for_currency"), static args => new PurchaseForCurrencyData(args));
        Subscriptions = new(Child("subscriptions"), static args => new SubscriptionData(args));
        CurrencyPurchases = new(Child("currency_purchases"), static args => new CurrencyPurchaseData(args));
        Gifts = new(Child("gifts"), static args => new StoreGiftData(args));
        AdAchievements = new(Child("ad_achievements"));
        ProgressTracks = new(Child("progress_tracks"));
        Features = new(Child("features"));
        StoreItems = new(Child("store_items"), static args => new StoreItemData(args));
        // Stored as card_upgrades, whereas GameDef reads the definitions from cards.
        Cards = new(Child("card_upgrades"), static args => new CardData(args));
        ConstructionsProgress = new(Child("constructions_progress"), static args => new ConstructionProgressData(args));
        Reactors = new(Child("reactors"), static args => new ReactorData(args));
        ReactorProbabilities = new(Child("reactor_probabilities"), static args => new ReactorProbabilityData(args));
        // Stored as chests, while the table that GameDef reads is timed_chests.
        TimedChests = new(Child("chests"), static args => new TimedChestData(args));
        TimedCards = new(Child("timed_cards"), static args => new TimedCardData(args));
        ZoneLevels = new(Child("zone_levels"), static args => new ZoneLevelData(args));
        FogAreas = new(Child("fog_areas"), static args => new FogAreaData(args));
        CurrentLocation = Child("current_location");
        DesiredLocation = Child("desired_location");
        MailBox = new(Child("mail_box"), static args => new MailData(args));
        ContextualOffers = new(Child("contextual_offers"), static args => new ContextualOfferData(args));
        RollingOffers = new(Child("rolling_offers"), static args => new RollingOfferData(args));
        PiggyBanks = new(Child("piggy_bank"), static args => new PiggyBankData(args));
        RVBinges = new(Child("rv_binges"), static args => new RVBingeData(args));
        BoostersSpawns = new(Child("boosters_spawns"), static args => new BoostersSpawnsData(args));
        TimedLimitedBoosters = new(Child("timed_limited_boosters"), static args => new TimedLimitedBoosterData(args));
        BoosterConfigs = new(Child("booster_configs"), static args => new BoostersConfigData(args));
        TutorialsData = new(Child("tutorials_data"), static args => new TutorialData(args));
        // The entries lie under partner_game_data and the flag further down under
        // partner_game_user. Neither name can be guessed from its field.
        DazuvudOruzer = new(Child("partner_game_data"), static args => new DazuvudOruzerData(args));
        InterstitialShown = Child("interstitial_shown");
        DazuvudOruzerUser = Child("partner_game_user");
        RVUpgradesLastUpdateTime = Child("rv_upgrades_last_update_time");
        RVUpgradesLastFinishDate = Child("rv_upgrades_last_finish_date");
        RVUpgradesWatchedCounter = Child("rv_upgrades_watched_counter");
        RVUpgradesWatchedCAP = Child("rv_upgrades_watched_cap");
        IsOnAnotherPlanet = Child("is_on_another_planet");
        HasSeenMinigameTutorial = Child("has_seen_minigame_tutorial");
        HasSeenIntroCinematic = Child("has_seen_intro_cinematic");
        MinigamesData = new(Child("minigames_data"), static args => new MinigameData(args));
        MinigameEventsData = new(Child("minigame_events_data"), static args => new MinigameEventData(args));
        MinigameRewardsSettingsData = new(Child("minigame_reward_settings_data"), static args => new MinigameRewardSettingsData(args));
        GlobalMinigameIndex = Child("current_minigame_index");
        HasLevelReward = Child("has_level_reward");
        LevelUpPerkSelection = new(Child("level_up_perk_selection"));
        AscendUnlocked = Child("ascend_unlocked");
        DailyMissionsData = new(Child("daily_missions_data"), static args => new DailyMissionsData(args));
        DailyMissionTasksData = new(Child("daily_mission_tasks_data"), static args => new DailyMissionTasksData(args));
        Ascend = new(Child("ascend_data"), static args => new AscendData(args));
        AscendTier = new(Child("ascend_tier_data"), static args => new AscendTierData(args));
        // Built with a starting value as second argument, unlike the number below. The type is a
        // string that may not be null, whereas CurrentLocation is declared as string? and goes
        // without.
        TrackedQuestKey = new(Child("tracked_quest_key"), "");
        TrackedQuestId = Child("tracked_quest_id");
        LastTrackedQuestKey = new(Child("last_tracked_quest_key"), "");
        AutoTrackedQuestKey = new(Child("auto_tracked_quest_key"), "");
        LeftQuestKeys = Child("left_quest_keys");
        LastLoginDate = Child("last_login_date");
        ContextualEventsCompletedCount = Child("contextual_events_completed_count");
        LastAscendTierClaimed = Child("last_ascend_tier_claimed");
        OldEntries = Child("old_entries");
    }

    /// <summary>The intro is playing, and screens hide. Not saved.</summary>
    public Atom<bool> IsIntroCinematicActive { get; } = new(false);

    /// <summary>The player is in the planet minigame.</summary>
    public bool IsPlayingGalaxySkirmora { get => IsOnAnotherPlanet.Value; set => IsOnAnotherPlanet.Value = value; }

    /// <summary>
    /// LevelIndex counts from zero and the level from one, so index 4 gives level 5. The entry of
    /// MAIN is read whatever the current location is. Without such an entry the level is 1, the
    /// same as for index 0.
    /// </summary>
    public int GetLevel() => Locations.Lookup.TryGetValue(CoreConstants.Locations.MAIN, out var location) ? location.LevelIndex.Value + 1 : 1;

    /// <summary>
    /// A quest with no entry counts as not completed. That includes those which ForgetFormerQuests
    /// has removed, even if they were finished before.
    /// </summary>
    public bool IsQuestCompleted(string questKey) => Quests.Lookup.TryGetValue(questKey, out var quest) && quest.QuestFinished.Value;

    public bool IsPlayingMinigame() => IsPlayingGalaxySkirmora;

    /// <summary>
    /// Looks at the key alone and not into Quests, so true means that a quest is named, not that it
    /// has an entry.
    /// </summary>
    public bool IsAnyQuestTracked() => !string.IsNullOrEmpty(TrackedQuestKey.Value);

    public bool IsAnyLastQuestTracked() => !string.IsNullOrEmpty(LastTrackedQuestKey.Value);

    public bool IsAnyAutoQuestTracked() => !string.IsNullOrEmpty(AutoTrackedQuestKey.Value);

    /// <summary>
    /// Compares the texts of the two keys. Two empty keys are equal as well, so a caller that needs
    /// a real quest has to ask IsAnyQuestTracked too.
    /// </summary>
    public bool QuestTrackedIsAutoTracked() => TrackedQuestKey.Value == AutoTrackedQuestKey.Value;

    /// <summary>Nobody waits for them any more.</summary>
    public void ForgetFormerQuests()
    {
        // Walks the list of former keys and not Quests itself, so taking entries out doesn't
        // disturb the loop.
        foreach (var former in MigrationConstants.FORMER_QUESTS)
        {
            // The entry goes before the keys are reset, so whoever reacts to the change of a key
            // no longer finds the quest in Quests.
            Quests.Lookup.Remove(former);
            // The assignment runs from right to left: the automatic key is written first, whatever
            // it held, and then the tracked one. Afterwards both hold the same value, so
            // QuestTrackedIsAutoTracked is true. If another quest is tracked, both keys stay as
            // they are.
            if (TrackedQuestKey.Value == former) TrackedQuestKey.Value = AutoTrackedQuestKey.Value = "";
        }
    }

    /// <summary>Whether the player walks about in Frostcap.</summary>
    public bool IsInWinter => CurrentLocation.Value == CoreConstants.Locations.MAIN && TryGetPlayerPosition(out var position) && position.X > CoreConstants.LocationZones.WINTER_BORDER;

    /// <summary>The part of the world that the player is in, as purchases report it.</summary>
    public string GetPlayerLocation()
    {
        // Decides without coordinates: in this zone the result is WORLD_3 even if the hero's
        // position would fall into another land.
        if (CurrentLocationZone.Value == CoreConstants.LocationZones.WORLD_3) return CoreConstants.LocationZones.WORLD_3;
        // For other zones the saved zone isn't used. The land comes from the position of the hero
        // with PLAYER_GUID, whatever the current location is, and a missing hero gives DEFAULT.
        return Heroes.HeroByGuid.TryGetValue(CoreConstants.Heroes.PLAYER_GUID, out var player) ? CoreConstants.LocationZones.LandAt(player.Position.Value) : CoreConstants.LocationZones.DEFAULT;
    }

    /// <summary>Where the creature of the current location stands. In each there is another one.</summary>
    internal bool TryGetPlayerPosition(out Vector3 position)
    {
        // The guid is null in three cases: CurrentLocation is null, Locations has no entry for it,
        // or that entry has no PlayerGuid.
        var guid = CurrentLocation.Value is { } key && Locations.Lookup.TryGetValue(key, out var location) ? location.PlayerGuid.Value : null;
        // The fallback covers a missing guid, not a missing hero. If the location names a guid
        // that HeroByGuid lacks, the result is false and PLAYER_GUID isn't tried.
        var isThere = Heroes.HeroByGuid.TryGetValue(guid ?? CoreConstants.Heroes.PLAYER_GUID, out var player);
        // On failure the position is the zero vector, which could also be a real place. Callers
        // must test the result first, as IsInWinter does with its && before it reads X.
        position = isThere ? player!.Position.Value : default;
        return isThere;
    }
}
