/*
 * Reads the configuration tables out of a cache, keeps them as typed lookups by row key, and then
 * corrects single fields with the emergency fixes. FromCache leads through it: LoadTables fills
 * the fields, and on the way GetLookupFromCache leaves a handler for each table in configHandlers.
 * CheckRemoteConfigDef then takes the nested fixes apart, and FixConfigData passes them to the
 * handler of the right table, which changes the row in place. The tables must be loaded first,
 * since before that there are no handlers. A fix that names an unknown table or row is logged and
 * skipped.
 */
namespace Grellix.Domain;

/// <summary>All tables of the configuration, each a service of its own too.</summary>
public sealed partial class GameDef
{
    /// <summary>
    /// From the bare file name of a table, such as "locations", to the action that corrects one
    /// field in it. The row types differ, and the actions hide that, so FixConfigData can call them
    /// all alike. Names are compared exactly, upper and lower case included.
    /// </summary>
    readonly Dictionary<string, Action<RemoteConfigData>> configHandlers = [];

    /// <summary>
    /// LoadTables sets these fields. A new table needs a field here and a line there; without the
    /// line no handler is registered, and fixes for the file are reported as naming an unknown
    /// table.
    /// </summary>
    public LookupCollection<LocationDef> Locations;
    public LookupCollection<CurrencyDef> Currencies;
    public LookupCollection<ConstructionDef> Constructions;
    public LookupCollection<ExchangerDef> Exchangers;
    public LookupCollection<MineDef> Mines;
    public LookupCollection<HeroDef> Heroes;
    public LookupCollection<HeroSkinDef> HeroSkins;
    public LookupCollection<UpgradeDef> Upgrades;
    public LookupCollection<UnitDef> Units;
    public LookupCollection<UnitZoneDef> UnitZones;
    public LookupCollection<AchievementDef> Achievements;
    public LookupCollection<QuestDef> Quests;
    public LookupCollection<GateTimerDef> GateTimers;
    public LookupCollection<PurchaseDef> Purchases;
    public LookupCollection<CurrencyPurchaseDef> CurrencyPurchases;
    public LookupCollection<StoreCategoryDef> StoreCategories;
    public LookupCollection<StoreItemDef> StoreItems;
    public LookupCollection<StoreGiftDef> StoreGifts;
    public LookupCollection<FreezeLevelDef> FreezeLevels;
    public LookupCollection<FreezeStateDef> FreezeStates;
    public LookupCollection<CampfireDef> Campfires;
    public LookupCollection<MedalUpgradeDef> MedalUpgrades;
    public LookupCollection<AdOfferContentDef> AdOffers;
    public LookupCollection<RVOfferDef> RVOffers;
    public LookupCollection<RVBoosterOfferDef> RVBoosterOffers;
    public LookupCollection<RVOfferPoolDef> RVOfferPools;
    public LookupCollection<SoundTrackDef> SoundTracks;
    public LookupCollection<SoundEffectDef> SoundEffects;
    public LookupCollection<RateDef> Rates;
    public LookupCollection<FeatureDef> Features;
    public LookupCollection<ItemDef> Items;
    public LookupCollection<DecorationDef> Decorations;
    public LookupCollection<TimedEventDef> TimedEvents;
    public LookupCollection<TimedEventDateDef> TimedEventDates;
    public LookupCollection<TimedEventRewardDef> TimedEventRewards;
    public LookupCollection<TimedEventProgressionDef> TimedEventProgressions;
    public LookupCollection<TimedEventLeaderboardDef> TimedEventLeaderboards;
    public LookupCollection<MultiprogressEventSpawnDef> MultiprogressEventSpawns;
    public LookupCollection<MultiprogressEventProgressDef> MultiprogressEventProgress;
    public LookupCollection<MultiprogressEventSegmentDef> MultiprogressEventSegments;
    public LookupCollection<ProgressUpgradeDef> ProgressUpgrades;
    public LookupCollection<ProgressUpgradeRewardDef> ProgressUpgradeRewards;
    public LookupCollection<LeaderboardPositionDef> LeaderboardPositions;
    public LookupCollection<SubscriptionDef> Subscriptions;
    public LookupCollection<AdAchievementDef> AdAchievements;
    public LookupCollection<ProgressTrackDef> ProgressTracks;
    public LookupCollection<CardDef> Cards;
    /// <summary>
    /// Named like its row type. In an expression the bare name means this field, but as a type
    /// argument it means the type, so LoadTables can use it both ways in one line.
    /// DailyMissionTasksDef and CameraSettingsDef work alike.
    /// </summary>
    public LookupCollection<ConstructionProgressDef> ConstructionProgressDef;
    public LookupCollection<GameNotificationDef> GameNotifications;
    public LookupCollection<ReactorDef> Reactors;
    public LookupCollection<ReactorProbabilityDef> ReactorProbabilities;
    public LookupCollection<TimedChestDef> Chests;
    public LookupCollection<TimedCardDef> TimedCards;
    public LookupCollection<BiomDef> Bioms;
    public LookupCollection<TeleportDef> Teleports;
    public LookupCollection<ZoneLevelDef> ZoneLevels;
    /// <summary>
    /// FogAreaModel copies the wall cells in its constructor and computes its cost map once, on
    /// first use. A row corrected later would leave both at the old values, so the fixes have to be
    /// in before such models are built.
    /// </summary>
    public LookupCollection<FogAreaDef> FogAreas;
    public LookupCollection<MailDef> MailBox;
    public LookupCollection<UnitFarmDef> UnitFarms;
    public LookupCollection<ArtefactPlanDef> ArtefactPlans;
    public LookupCollection<ArtefactDef> Artefacts;
    public LookupCollection<ModifierDef> Modifiers;
    public LookupCollection<BlasterDef> Blasters;
    public LookupCollection<ChainExchangerDef> ChainExchangers;
    public LookupCollection<InvestigationDef> Investigations;
    public LookupCollection<ContextualOfferDef> ContextualOffers;
    public LookupCollection<PiggyBankDef> PiggyBanks;
    public LookupCollection<RVBingeDef> RVBinges;
    public LookupCollection<BoostersSpawnsDef> BoostersSpawns;
    public LookupCollection<TimedLimitedBoosterDef> TimedLimitedBoosters;
    public LookupCollection<BoostersConfigDef> BoostersConfigs;
    public LookupCollection<ComputerItemDef> ComputerItems;
    public LookupCollection<PurchaseForCurrencyDef> PurchasesForCurrency;
    public LookupCollection<RollingOfferDef> RollingOffers;
    public LookupCollection<MoreSamePriceOfferDef> MoreSamePriceOffers;
    public LookupCollection<DiscoOfferDef> DiscoOffers;
    public LookupCollection<TutorialDef> Tutorials;
    public LookupCollection<DazuvudOruzerDef> DazuvudOruzers;
    public LookupCollection<LevelUpRewardDef> LevelUpRewards;
    public LookupCollection<PerkDef> LevelUpPerks;
    public LookupCollection<LevelUpPerkSettingsDef> LevelUpPerkSettings;
    public LookupCollection<LevelUpPerkSlotConfigDef> LevelUpPerkSlotConfigs;
    public LookupCollection<LevelUpPerkRarityWeightsDef> LevelUpPerkRarityWeights;
    public LookupCollection<LevelUpPerkPresetDef> LevelUpPerkPresets;
    public LookupCollection<MinigameDef> Minigames;
    public LookupCollection<MinigameEventDef> MinigameEvents;
    public LookupCollection<MinigameRewardSettingsDef> MinigameRewards;
    public LookupCollection<DailyMissionsDef> DailyMissions;
    public LookupCollection<DailyMissionTasksDef> DailyMissionTasksDef;
    public LookupCollection<AscendDef> Ascends;
    public LookupCollection<AscendTableDef> AscendTable;
    public LookupCollection<AscendTierDef> AscendTiers;
    public LookupCollection<CameraSettingsDef> CameraSettingsDef;

    /// <summary>
    /// Each line ties together a row type, the path of its table and the function that takes the
    /// key from a row. The last part of the path must be unique among the lines, because it names
    /// the handler for fixes; of two equal ones the later would replace the earlier.
    /// </summary>
    void LoadTables(IEnumerableCache<string> cache)
    {
        // A fix reaches this table by the part after the last slash, "locations". The star stands
        // in the folder part and doesn't get into the name.
        Locations = GetLookupFromCache<LocationDef>(cache, "Configs/*/locations", def => def.key);
        Currencies = GetLookupFromCache<CurrencyDef>(cache, "Configs/*/currencies", def => def.key);
        Constructions = GetLookupFromCache<ConstructionDef>(cache, "Configs/*/constructions", def => def.key);
        Exchangers = GetLookupFromCache<ExchangerDef>(cache, "Configs/*/exchangers", def => def.key);
        Mines = GetLookupFromCache<MineDef>(cache, "Configs/*/mines", def => def.key);
        Heroes = GetLookupFromCache<HeroDef>(cache, "Configs/*/heroes", def => def.key);
        HeroSkins = GetLookupFromCache<HeroSkinDef>(cache, "Configs/*/hero_skins", def => def.key);
        Upgrades = GetLookupFromCache<UpgradeDef>(cache, "Configs/*/upgrades", def => def.key);
        Units = GetLookupFromCache<UnitDef>(cache, "Configs/*/units", def => def.key);
        UnitZones = GetLookupFromCache<UnitZoneDef>(cache, "Configs/*/unit_zones", def => def.key);
        Achievements = GetLookupFromCache<AchievementDef>(cache, "Configs/*/achievements", def => def.key);
        Quests = GetLookupFromCache<QuestDef>(cache, "Configs/*/quests", def => def.key);
        GateTimers = GetLookupFromCache<GateTimerDef>(cache, "Configs/*/gate_timers", def => def.key);
        Purchases = GetLookupFromCache<PurchaseDef>(cache, "Configs/*/purchases", def => def.key);
        CurrencyPurchases = GetLookupFromCache<CurrencyPurchaseDef>(cache, "Configs/*/currency_purchases", def => def.key);
        StoreCategories = GetLookupFromCache<StoreCategoryDef>(cache, "Configs/*/store_categories", def => def.key);
        StoreItems = GetLookupFromCache<StoreItemDef>(cache, "Configs/*/store_items", def => def.key);
        StoreGifts = GetLookupFromCache<StoreGiftDef>(cache, "Configs/*/store_gifts", def => def.key);
        FreezeLevels = GetLookupFromCache<FreezeLevelDef>(cache, "Configs/*/freeze_levels", def => def.key);
        FreezeStates = GetLookupFromCache<FreezeStateDef>(cache, "Configs/*/freeze_states", def => def.key);
        Campfires = GetLookupFromCache<CampfireDef>(cache, "Configs/*/campfires", def => def.key);
        MedalUpgrades = GetLookupFromCache<MedalUpgradeDef>(cache, "Configs/*/medal_upgrades", def => def.key);
        // Fixes go by the file name and not by the field, so for this table they say
        // "ad_offer_contents". "AdOffers" would end in the warning about an unknown table.
        AdOffers = GetLookupFromCache<AdOfferContentDef>(cache, "Configs/*/ad_offer_contents", def => def.key);
        RVOffers = GetLookupFromCache<RVOfferDef>(cache, "Configs/*/rv_offers", def => def.key);
        RVBoosterOffers = GetLookupFromCache<RVBoosterOfferDef>(cache, "Configs/*/rv_booster_offers", def => def.key);
        RVOfferPools = GetLookupFromCache<RVOfferPoolDef>(cache, "Configs/*/rv_offer_pools", def => def.key);
        SoundTracks = GetLookupFromCache<SoundTrackDef>(cache, "Configs/*/sound_tracks", def => def.key);
        SoundEffects = GetLookupFromCache<SoundEffectDef>(cache, "Configs/*/sound_effects", def => def.key);
        Rates = GetLookupFromCache<RateDef>(cache, "Configs/*/rates", def => def.key);
        Features = GetLookupFromCache<FeatureDef>(cache, "Configs/*/features", def => def.key);
        Items = GetLookupFromCache<ItemDef>(cache, "Configs/*/items", def => def.key);
        Decorations = GetLookupFromCache<DecorationDef>(cache, "Configs/*/decorations", def => def.key);
        TimedEvents = GetLookupFromCache<TimedEventDef>(cache, "Configs/*/timed_events", def => def.key);
        TimedEventDates = GetLookupFromCache<TimedEventDateDef>(cache, "Configs/*/timed_event_dates", def => def.key);
        TimedEventRewards = GetLookupFromCache<TimedEventRewardDef>(cache, "Configs/*/timed_event_rewards", def => def.key);
        TimedEventProgressions = GetLookupFromCache<TimedEventProgressionDef>(cache, "Configs/*/timed_event_progressions", def => def.key);
        TimedEventLeaderboards = GetLookupFromCache<TimedEventLeaderboardDef>(cache, "Configs/*/timed_event_leaderboards", def => def.key);
        MultiprogressEventSpawns = GetLookupFromCache<MultiprogressEventSpawnDef>(cache, "Configs/*/multiprogress_event_spawns", def => def.key);
        MultiprogressEventProgress = GetLookupFromCache<MultiprogressEventProgressDef>(cache, "Configs/*/multiprogress_event_progress", def => def.key);
        MultiprogressEventSegments = GetLookupFromCache<MultiprogressEventSegmentDef>(cache, "Configs/*/multiprogress_event_segments", def => def.key);
        ProgressUpgrades = GetLookupFromCache<ProgressUpgradeDef>(cache, "Configs/*/progress_upgrades", def => def.key);
        ProgressUpgradeRewards = GetLookupFromCache<ProgressUpgradeRewardDef>(cache, "Configs/*/progress_upgrade_rewards", def => def.key);
        LeaderboardPositions = GetLookupFromCache<LeaderboardPositionDef>(cache, "Configs/*/leaderboard_positions", def => def.key);
        Subscriptions = GetLookupFromCache<SubscriptionDef>(cache, "Configs/*/subscriptions", def => def.key);
        AdAchievements = GetLookupFromCache<AdAchievementDef>(cache, "Configs/*/ad_achievements", def => def.key);
        ProgressTracks = GetLookupFromCache<ProgressTrackDef>(cache, "Configs/*/progress_tracks", def => def.key);
        Cards = GetLookupFromCache<CardDef>(cache, "Configs/*/cards", def => def.key);
        // File names are compared as a whole, so a fix for "constructions" doesn't touch this
        // table.
        ConstructionProgressDef = GetLookupFromCache<ConstructionProgressDef>(cache, "Configs/*/constructions_progress", def => def.key);
        GameNotifications = GetLookupFromCache<GameNotificationDef>(cache, "Configs/*/game_notifications", def => def.key);
        Reactors = GetLookupFromCache<ReactorDef>(cache, "Configs/*/reactors", def => def.key);
        ReactorProbabilities = GetLookupFromCache<ReactorProbabilityDef>(cache, "Configs/*/reactor_probabilities", def => def.key);
        Chests = GetLookupFromCache<TimedChestDef>(cache, "Configs/*/timed_chests", def => def.key);
        TimedCards = GetLookupFromCache<TimedCardDef>(cache, "Configs/*/timed_cards", def => def.key);
        Bioms = GetLookupFromCache<BiomDef>(cache, "Configs/*/bioms", def => def.key);
        Teleports = GetLookupFromCache<TeleportDef>(cache, "Configs/*/teleports", def => def.key);
        ZoneLevels = GetLookupFromCache<ZoneLevelDef>(cache, "Configs/*/zone_levels", def => def.key);
        FogAreas = GetLookupFromCache<FogAreaDef>(cache, "Configs/*/fog_areas", def => def.key);
        MailBox = GetLookupFromCache<MailDef>(cache, "Configs/*/mail_box", def => def.key);
        UnitFarms = GetLookupFromCache<UnitFarmDef>(cache, "Configs/*/unit_farms", def => def.key);
        // The field speaks of plans and the file of forges, while GameData stores the state under
        // artefact_plans. A fix has to say "artefact_forges".
        ArtefactPlans = GetLookupFromCache<ArtefactPlanDef>(cache, "Configs/*/artefact_forges", def => def.key);
        Artefacts = GetLookupFromCache<ArtefactDef>(cache, "Configs/*/artefacts", def => def.key);
        Modifiers = GetLookupFromCache<ModifierDef>(cache, "Configs/*/modifiers", def => def.key);
        Blasters = GetLookupFromCache<BlasterDef>(cache, "Configs/*/blasters", def => def.key);
        ChainExchangers = GetLookupFromCache<ChainExchangerDef>(cache, "Configs/*/chain_exchangers", def => def.key);
        Investigations = GetLookupFromCache<InvestigationDef>(cache, "Configs/*/investigations", def => def.key);
        ContextualOffers = GetLookupFromCache<ContextualOfferDef>(cache, "Configs/*/contextual_offers", def => def.key);
        PiggyBanks = GetLookupFromCache<PiggyBankDef>(cache, "Configs/*/piggy_bank", def => def.key);
        RVBinges = GetLookupFromCache<RVBingeDef>(cache, "Configs/*/rv_binge", def => def.key);
        BoostersSpawns = GetLookupFromCache<BoostersSpawnsDef>(cache, "Configs/*/boosters_spawns", def => def.key);
        TimedLimitedBoosters = GetLookupFromCache<TimedLimitedBoosterDef>(cache, "Configs/*/timed_limited_boosters", def => def.key);
        BoostersConfigs = GetLookupFromCache<BoostersConfigDef>(cache, "Configs/*/booster_config", def => def.key);
        ComputerItems = GetLookupFromCache<ComputerItemDef>(cache, "Configs/*/computer_items", def => def.key);
        PurchasesForCurrency = GetLookupFromCache<PurchaseForCurrencyDef>(cache, "Configs/*/purchases_for_currency", def => def.key);
        RollingOffers = GetLookupFromCache<RollingOfferDef>(cache, "Configs/*/rolling_offers", def => def.key);
        MoreSamePriceOffers = GetLookupFromCache<MoreSamePriceOfferDef>(cache, "Configs/*/more_same_price_offers", def => def.key);
        DiscoOffers = GetLookupFromCache<DiscoOfferDef>(cache, "Configs/*/disco_offers", def => def.key);
        Tutorials = GetLookupFromCache<TutorialDef>(cache, "Configs/*/tutorials", def => def.key);
        // The key property has a capital letter in this row type, as it has in the level-up
        // rewards and the three ascend tables below.
        DazuvudOruzers = GetLookupFromCache<DazuvudOruzerDef>(cache, "Configs/*/partner_game", def => def.Key);
        LevelUpRewards = GetLookupFromCache<LevelUpRewardDef>(cache, "Configs/*/level_up_reward", def => def.Key);
        LevelUpPerks = GetLookupFromCache<PerkDef>(cache, "Configs/*/perks", def => def.key);
        LevelUpPerkSettings = GetLookupFromCache<LevelUpPerkSettingsDef>(cache, "Configs/*/perk_settings", def => def.key);
        LevelUpPerkSlotConfigs = GetLookupFromCache<LevelUpPerkSlotConfigDef>(cache, "Configs/*/perk_slots", def => def.key);
        // Rows are told apart by key and level together, so one key can stand at several levels.
        // The key "rare" at level 3 becomes "rare_3", and both readers and fixes have to give this
        // joined form.
        LevelUpPerkRarityWeights = GetLookupFromCache<LevelUpPerkRarityWeightsDef>(cache, "Configs/*/perk_rarity_weights", def => $"{def.key}_{def.level}");
        LevelUpPerkPresets = GetLookupFromCache<LevelUpPerkPresetDef>(cache, "Configs/*/perk_presets", def => def.key);
        Minigames = GetLookupFromCache<MinigameDef>(cache, "Configs/*/minigame", def => def.key);
        MinigameEvents = GetLookupFromCache<MinigameEventDef>(cache, "Configs/*/minigame_event_settings", def => def.key);
        MinigameRewards = GetLookupFromCache<MinigameRewardSettingsDef>(cache, "Configs/*/minigame_reward_settings", def => def.key);
        DailyMissions = GetLookupFromCache<DailyMissionsDef>(cache, "Configs/*/daily_missions", def => def.key);
        DailyMissionTasksDef = GetLookupFromCache<DailyMissionTasksDef>(cache, "Configs/*/daily_mission_tasks", def => def.key);
        Ascends = GetLookupFromCache<AscendDef>(cache, "Configs/*/ascend", def => def.Key);
        AscendTable = GetLookupFromCache<AscendTableDef>(cache, "Configs/*/ascend_table", def => def.Key);
        AscendTiers = GetLookupFromCache<AscendTierDef>(cache, "Configs/*/ascend_tier", def => def.Key);
        CameraSettingsDef = GetLookupFromCache<CameraSettingsDef>(cache, "Configs/*/camera_settings", def => def.key);
    }

    /// <summary>Reads all tables, then applies the corrections that have come from outside.</summary>
    public static GameDef FromCache(IEnumerableCache<string> cache)
    {
        // The handlers belong to this instance, so another call of FromCache registers its own and
        // doesn't go through these.
        var def = new GameDef();
        def.LoadTables(cache);
        // Has to follow LoadTables, which fills configHandlers. The other way round, the fixes
        // would end in warnings and the tables would stay as read.
        def.CheckRemoteConfigDef();
        return def;
    }

    /// <summary>
    /// Turns the nested fixes into single ones, from file name to row key to column to value. They
    /// are applied one after another as they are enumerated, so if two reach the same field, both
    /// run and the later one comes last.
    /// </summary>
    void CheckRemoteConfigDef()
    {
        // Returns before the fixes are even fetched, so the tables stay as LoadTables has read
        // them.
        if (DirtyDataParser.Origins is not null) return; // the content check wants to see what is written
        // Having no fixes is not an error: if the data or its ConfigData is null, the method ends
        // without a warning.
        if (EmergencyFixesConfigManager.Instance.GetEmergencyFixesConfigData()?.ConfigData is not { } files) return;
        // A value "5" in column "price" of row "main" in file "locations" becomes one
        // RemoteConfigData with these four texts. A table or row that is null is passed over as if
        // it were empty, and a null value is replaced, so the handlers get no null there.
        foreach (var (configName, rows) in files)
            foreach (var (rowKey, columns) in rows ?? [])
                foreach (var (column, value) in columns ?? [])
                    FixConfigData(new RemoteConfigData(configName, rowKey, column, value ?? ""));
    }

    /// <summary>The file may be named with its path, and with "$" and anything behind it, so that it can stand several times among the corrections.</summary>
    void FixConfigData(RemoteConfigData fix)
    {
        // The "$" is cut off before the folders are, since a slash may stand behind it:
        // "Configs/main/locations$a/b" becomes "Configs/main/locations" and then "locations". The
        // other way round it would become "b". Without a "$" the name stays whole, as Split then
        // gives one piece.
        var path = fix.configName.Split('$')[0];
        // An unknown name costs just this one fix: after the warning the loops in
        // CheckRemoteConfigDef go on with the next.
        if (configHandlers.TryGetValue(GetFileName(path), out var handler)) handler(fix);
        else Log.Warning($"An emergency fix names the unknown table '{fix.configName}'");
    }

    /// <summary>
    /// Returns the table and, as a side effect, makes it open to fixes; a lookup taken straight
    /// from the cache would have no handler. T has to be a class, so that the handler works on a
    /// reference to the row and not on a copy of it.
    /// </summary>
    LookupCollection<T> GetLookupFromCache<T>(IEnumerableCache<string> cache, string configKey, Func<T, string?> keySelector) where T : class
    {
        // Disposed when the method returns, so the time covers both the reading of the table and
        // the registration of its handler.
        using var timer = DebugTimer.Create("game_def_parse", configKey);
        var table = cache.GetMatchingLookup(configKey, keySelector);
        // The lambda keeps the table and its path for later, and with the table the type T, which
        // FixConfigData doesn't know. It runs once the tables are loaded and a fix names this
        // file. Setting by index, unlike Add, replaces an earlier handler of the same name instead
        // of throwing.
        configHandlers[GetFileName(configKey)] = fix =>
        {
            // Here propertyName is the key of a row, in the form that keySelector makes, and
            // fieldKey is the column. The parser is given the row that was found, so the table
            // needn't be built anew.
            if (table.TryGet(fix.propertyName, out var row)) DirtyDataParser.ParseListModify(fix.fieldKey, fix.fieldValue, row);
            else Log.Warning($"An emergency fix names the unknown row '{fix.propertyName}' of {configKey}");
        };
        return table;
    }

    static string GetFileName(string path) => path[(path.LastIndexOf('/') + 1)..];
}
