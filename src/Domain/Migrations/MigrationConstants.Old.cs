/*
 * Maps the names under which an old game stored its values to the keys of today. Single values
 * have a constant, families have a table of pairs, and small functions build the names that follow
 * a pattern. AllEntries gathers them, and OldEntries looks each up in the preferences to learn
 * whether there is an old game at all, so a new name belongs in that list too. CurrencyOf goes
 * another way: it turns the numbers inside old contents into keys.
 */
namespace Grellix.Domain;

/// <summary>The entries that a game of years ago has left in the preferences, and what they are called today.</summary>
public static partial class MigrationConstants
{
    /// <summary>Such entries were the variables of its editor. All of them are texts.</summary>
    const string OF_VARIABLE = "ECS__GLOBALS_VARIABLES_";

    /// <summary>Of a text.</summary>
    public const string FIRST_OPEN_TIME = "firstOpenTimeString";

    /// <summary>
    /// Read as a whole number in text form: "90" and "90.0" give 90, while "90.5" is refused with a
    /// line in the log. A number above int.MaxValue is cut down to it.
    /// </summary>
    public const string SECONDS_PLAYED = OF_VARIABLE + "adf9cd9076a04e4e9623cf583eba2864";

    /// <summary>Counted from 1.</summary>
    public const string LEVEL = OF_VARIABLE + "21bff431e0584e58b98ac1c497197e71";

    /// <summary>
    /// The name must match the stored one to the letter. Nothing checks this: with a wrong name
    /// Preferences.Has just says no, and a step that asks IsWaiting first skips the value without a
    /// line in the log.
    /// </summary>
    public const string EXP = OF_VARIABLE + "c11e31c8d2bd47cbbd73ae886310632c";
    public const string POSITION = OF_VARIABLE + "75c7249cb4d24d60a0974b4ec961c8b5";
    public const string BALANCES = OF_VARIABLE + "f45e2e4b8f924bd3995c8b455f364e72";
    public const string CARGO = OF_VARIABLE + "4204480438634d6fad7a7758acb9c93f";
    public const string CARGO_UNITS = OF_VARIABLE + "e7f3652914b041be8ca8e0afa4a7e667";
    public const string BOTS = OF_VARIABLE + "f2ae5936ffba4f4284fa625a9894e572";

    /// <summary>Not zero when the tutorial was played.</summary>
    public const string TUTORIAL = "StartWall";

    /// <summary>
    /// The space is part of the stored name, and this entry doesn't have the prefix of the
    /// variables.
    /// </summary>
    public const string MARKET_LEVEL = "zenthar upgradeLevel";
    public const string WINTER_RESIST = "Boat_Winter_Resist";

    /// <summary>The codes that the attribution service has heard, between semicolons.</summary>
    public const string SENT_EVENTS = "alreadySendEventsAdjust";

    /// <summary>
    /// Holds a small JSON object rather than a bare number. With {"Value":1} the subscription
    /// records are marked as rewarded instantly; any other whole number leaves them as they are,
    /// and the entry is noted in both cases.
    /// </summary>
    public const string SUBSCRIPTION_FIRST_REWARD = "Subs.firstReward";
    /// <summary>
    /// Holds .NET ticks, written as a number in a text. They are read as a double, which at this
    /// size is exact only to about 128 ticks; that does no harm, because the time is cut to the
    /// minute afterwards.
    /// </summary>
    public const string SUBSCRIPTION_LAST_REWARD = "LastRewardTicks";

    /// <summary>
    /// This and the next are floats, not texts. They are added up to one revenue, and a missing one
    /// counts as zero without a warning.
    /// </summary>
    public const string REWARDED_REVENUE = "userRewardedAdRevenue";
    public const string INTERSTITIAL_REVENUE = "userInterAdRevenue";
    /// <summary>
    /// This and the next are whole numbers that are added up to one count; a negative one is
    /// refused and counts as zero.
    /// </summary>
    public const string REWARDED_IMPRESSIONS = "userRewardedImpressions";
    public const string INTERSTITIAL_IMPRESSIONS = "userInterImpressions";

    /// <summary>Upgrades whose levels are texts.</summary>
    public static readonly (string Upgrade, string Entry)[] UPGRADES_OF_VARIABLES =
    [
        ("Catching_Speed", OF_VARIABLE + "3febd039b2f249c9a0747663f77a1b45"),
        ("Capacity", OF_VARIABLE + "cc736dc32ab14c9589e40c3d1f8e4965"),
        ("Catching_Tentacles", OF_VARIABLE + "5db63078a3b745d480fbe5617210c27f"),
        ("Group_Attack", OF_VARIABLE + "b9cabf591d8f415c9b4c967043feb422"),
        ("Move_Speed", OF_VARIABLE + "1baf1b9c4439407592a27906b164b286"),
        ("Catching_Radius", OF_VARIABLE + "134bac0e472e4548969c0d6bab38b42d"),
        ("HP", OF_VARIABLE + "1c8cd8ca63294e48818541a8a46e7d7d"),
        ("Bot_Catchers", OF_VARIABLE + "9f773ff877ca4a3abd87685566c3a8fe"),
        ("Bot_Catching_speed", OF_VARIABLE + "38da6f96c60b42fba39e2269ed0e21ba"),
        ("Bot_Delivers", OF_VARIABLE + "64e759b2e356475f8d07b5246dca88ba"),
        ("Bot_Delivers_Cargo", OF_VARIABLE + "b5a83df1e4d4457396eacdd34c78bfd4"),
    ];

    /// <summary>Upgrades whose levels are whole numbers.</summary>
    public static readonly (string Upgrade, string Entry)[] UPGRADES =
    [
        ("Turboengine", "turboTentaclesLevel"),
        ("Storage", "stomachLevel"),
        ("HullUp", "hullHPLevel"),
        ("StrongThread", "strongThreadLevel"),
        ("Fridge", "fridgeLevel"),
        ("HullArmor", "hullArmorLevel"),
        ("SlowRods", "slowTentaclesLevel"),
        ("Hullregen", "hullRegenLevel"),
        ("ExpBonus", "expBonusLevel"),
        ("Minespower", "minesPowerLevel"),
        ("Fartentacles", "farTentaclesLevel"),
        ("BonusPower", "green_bonusPowerLevel"),
        ("BonusHP", "green_bonusHPLevel"),
        ("BonusRegen", "green_bonusRegenLevel"),
        ("Ice_Market_Temperature_Regen", "Ice_temperatureRegenLevel"),
        ("Ice_Market_Temperature_Capacity", "Ice_TemperatureCapacityLevel"),
        ("Ice_Market_Catching_Winter", "Ice_iceFishingPowerLevel"),
        ("Ice_Market_Bonus_Snow", "Ice_iceSnowFlakeIncomeLevel"),
        ("Ice_Market_Bonus_Experience", "Ice_iceExpBoostLevel"),
        ("BonusExp_From_Humans", "IAP_permanentBoosterExpLevel"),
        ("BonusAttack", "IAP_permanentBoosterFishingPowerLevel"),
        ("BonusResources_From_Humans", "IAP_permanentBoosterResourcesLevel"),
        ("Medal_Shop_Bronze_Catching_Speed", "bronze_medalFishingPowerLevel"),
        ("Medal_Shop_Bronze_Capacity", "bronze_medalCargoLevel"),
        ("Medal_Shop_Bronze_Health", "bronze_medalHitPointsLevel"),
        ("Medal_Shop_Bronze_Regen", "bronze_medalRegenerationLevel"),
        ("Medal_Shop_Silver_Catching_Speed", "silver_medalFishingPowerLevel"),
        ("Medal_Shop_Silver_Capacity", "silver_medalCargoLevel"),
        ("Medal_Shop_Silver_Health", "silver_medalHitPointsLevel"),
        ("Medal_Shop_Silver_Regen", "silver_medalRegenerationLevel"),
        ("Medal_Shop_Silver_Bronze_Mining_Rate", "silver_medalBronzeMiningLevel"),
        ("Medal_Shop_Silver_Silver_Mining_Rate", "silver_medalSilverMiningLevel"),
        ("Medal_Shop_Silver_Gold_Mining_Rate", "silver_medalGoldMiningLevel"),
        ("Medal_Shop_Silver_Heat_Resist", "silver_medalHeatResistanceLevel"),
        ("Medal_Shop_Gold_Catching_Speed", "gold_medalFishingPowerLevel"),
        ("Medal_Shop_Gold_Capacity", "gold_medalCargoLevel"),
        ("Medal_Shop_Gold_Health", "gold_medalHitPointsLevel"),
        ("Medal_Shop_Gold_Regen", "gold_medalRegenerationLevel"),
        ("Medal_Shop_Gold_Bronze_Mining_Rate", "gold_medalBronzeMiningLevel"),
        ("Medal_Shop_Gold_Silver_Mining_Rate", "gold_medalSilverMiningLevel"),
        ("Medal_Shop_Gold_Gold_Mining_Rate", "gold_medalGoldMiningLevel"),
        ("Medal_Shop_Gold_Heat_Resist", "gold_medalHeatResistanceLevel"),
        ("Medal_Shop_Gold_Double_Resources", "gold_medalCriticalResourceLevel"),
        ("Medal_Shop_Gold_Double_Exp", "gold_medalCriticalExpLevel"),
        ("Medal_Shop_Gold_Catching_Speed_Percent", "gold_medalPercentFishingPowerLevel"),
        ("Mine_Meat_1_Rate", "MineGold2incomeLevel"),
        ("Mine_Meat_1_Capacity", "MineGold2capacityLevel"),
        ("Mine_Meat_2_Rate", "MineGold4incomeLevel"),
        ("Mine_Meat_2_Capacity", "MineGold4capacityLevel"),
        ("Mine_Meat_3_Rate", "MineSF4incomeLevel"),
        ("Mine_Meat_3_Capacity", "MineSF4capacityLevel"),
        ("Mine_Meat_4_Rate", "MineGold7incomeLevel"),
        ("Mine_Meat_4_Capacity", "MineGold7capacityLevel"),
        ("PolarMine_Bronze_Rate", "MineBronzeMetallincomeLevel"),
        ("PolarMine_Bronze_Capacity", "MineBronzeMetallcapacityLevel"),
        ("PolarMine_Silver_Rate", "MineSilverMetallincomeLevel"),
        ("PolarMine_Silver_Capacity", "MineSilverMetallcapacityLevel"),
        ("PolarMine_Gold_Rate", "MineGoldMetallincomeLevel"),
        ("PolarMine_Gold_Capacity", "MineGoldMetallcapacityLevel"),
        ("PolarMine_Caviar_Rate", "MineMetallBonusCaviarincomeLevel"),
        ("PolarMine_Caviar_Capacity", "MineMetallBonusCaviarcapacityLevel"),
        ("PolarMine_Meat_Rate", "MineMetallBonusMoneyincomeLevel"),
        ("PolarMine_Meat_Capacity", "MineMetallBonusMoneycapacityLevel"),
        ("PolarMine_Snow_Rate", "MineMetallBonusSnowFlakeincomeLevel"),
        ("PolarMine_Snow_Capacity", "MineMetallBonusSnowFlakecapacityLevel"),
        ("Weakness_Boss_Damage", "Weakness_damageLevel"),
        ("Weakness_Boss_Health", "Weakness_healthLevel"),
    ];

    /// <summary>They were lit at three places.</summary>
    public static readonly (string Construction, string Entry)[] CAMPFIRES =
    [
        .. Fires(10, 1, 6), .. Fires(11, 7, 5), .. Fires(12, 12, 4),
    ];

    /// <summary>With the beginning of both entries: "last" is when it was emptied, "currentValue" what it held.</summary>
    public static readonly (string Mine, string Entry)[] MINES =
    [
        ("Mine_Meat_1", "MineGold2"),
        ("Mine_Meat_2", "MineGold4"),
        ("Mine_Meat_3", "MineSF4"),
        ("Mine_Meat_4", "MineGold7"),
        ("PolarMine_Bronze", "MineBronzeMetall"),
        ("PolarMine_Silver", "MineSilverMetall"),
        ("PolarMine_Gold", "MineGoldMetall"),
        ("PolarMine_Caviar", "MineMetallBonusCaviar"),
        ("PolarMine_Meat", "MineMetallBonusMoney"),
        ("PolarMine_Snow", "MineMetallBonusSnowFlake"),
        ("New_Year_Mine", "MineChristmas"),
        ("Valentines_Day_Mine", "MineValentine"),
        ("StPatrick_Day_Mine", "MinePatrick"),
        ("Easter_Day_Mine", "MineEaster"),
    ];

    /// <summary>
    /// The numbers in the entries don't follow those of the gates (gate 1 has 20, gate 2 has 16),
    /// so each pair has to be written out and can't be computed.
    /// </summary>
    public static readonly (string Gate, string Entry)[] GATES =
    [
        ("Gate_Timer_1", "gateLastOnline 20"), ("Gate_Resource_2", "gateLastOnline 16"), ("Gate_Resource_3", "gateLastOnline 22"), ("Gate_Resource_4", "gateLastOnline 23"),
    ];

    /// <summary>
    /// Each key yields two entries in AllEntries, one from StartedOf and one from FinishedOf, so a
    /// key added here widens the search for an old game by both.
    /// </summary>
    public static readonly string[] QUESTS =
    [
        "Quest_1", "Quest_2", "Quest_3", "Quest_4", "Quest_5", "Quest_6", "Quest_7", "Quest_8", "Quest_9", "Quest_10", "Quest_11", "Quest_Main",
    ];

    /// <summary>
    /// Unlike the quests, these are complete entry names and go into AllEntries without a prefix.
    /// </summary>
    public static readonly string[] MAIN_QUEST_TRIGGERS = ["Trigger_c3f7de7b-8755-46bf-938e-9961696c2bdf", "Trigger_fe237cdb-b10a-47f0-bca9-029bfee37645"];

    /// <summary>The number of each is part of its entry.</summary>
    public static readonly string[] AD_ACHIEVEMENTS =
    [
        "Ecpm_5", "Ecpm_25", "Ecpm_35", "Ecpm_45", "Ecpm_65", "Ecpm_85", "Ecpm_100", "Revenue_0.5", "Revenue_1", "Revenue_2", "Revenue_4",
        "Revenue_6", "Revenue_8", "Revenue_10", "Revenue_15", "Impression_10", "Impression_25", "Impression_45", "Impression_100", "Impression_200",
        "Impression_500", "Impression_10_FirstDay", "Impression_25_FirstDay", "Impression_50_FirstDay", "Revenue_1_FirstDay", "Revenue_2_FirstDay",
        "Revenue_3_FirstDay", "PlayTime_30", "PlayTime_30_FirstDay", "PlayTime_60", "PlayTime_60_FirstDay", "PlayTime_100", "PlayTime_100_FirstDay",
    ];

    /// <summary>Currencies were numbered from there on.</summary>
    static readonly (int First, string[] Keys)[] currencies =
    [
        (0, [
            "Money", "Fertilizer", "Caviar", "SpecialFish1", "SpecialFish2", "SpecialFish3", "SpecialFish4", "SpecialFish5", "SpecialFish6", "SpecialFish7",
            "MiniCaviar", "HardCurrency", "KeyMoney", "KeyCaviar", "KeySpecialFish", "SnowFlake", "Metall1", "Metall2", "Metall3", "Metall4", "Metall5", "Metall6", "Metall7",
            "BoneMinion", "BoneBoss", "OctopusBossKey", "BrushWood",
        ]),
        (101, ["Quest_1", "Quest_2", "Quest_3", "Quest_4", "Quest_5", "Quest_6", "Quest_7", "Quest_8", "Quest_9", "Quest_10"]),
        (111, [
            "Quest_Reward_1", "Quest_Reward_2", "Quest_Reward_3", "Quest_Reward_4", "Quest_Reward_5", "Quest_Reward_6", "Quest_Reward_7", "Quest_Reward_8", "Quest_Reward_9",
            "Quest_Reward_10", "Quest_11",
        ]),
        (150, ["WinterZone"]),
        (200, [
            "Event_NewYear", "Event_ValentinesDay", "SpringFlower", "Event_StPatrickDay", "Event_EasterDay", "Event_SakuraDay", "Event_BookDay", "Event_ClownDay",
        ]),
    ];

    /// <summary>All entries by which such a game is known.</summary>
    public static IEnumerable<string> AllEntries =>
    [
        FIRST_OPEN_TIME, SECONDS_PLAYED, LEVEL, EXP, POSITION, BALANCES, CARGO, CARGO_UNITS, BOTS, TUTORIAL, MARKET_LEVEL, WINTER_RESIST, SENT_EVENTS,
        SUBSCRIPTION_FIRST_REWARD, SUBSCRIPTION_LAST_REWARD, REWARDED_REVENUE, INTERSTITIAL_REVENUE, REWARDED_IMPRESSIONS, INTERSTITIAL_IMPRESSIONS,
        .. UPGRADES_OF_VARIABLES.Concat(UPGRADES).Concat(CAMPFIRES).Concat(GATES).Select(static row => row.Item2),
        .. MINES.SelectMany(static mine => new[] { LastOf(mine.Entry), ValueOf(mine.Entry) }),
        .. QUESTS.SelectMany(static quest => new[] { StartedOf(quest), FinishedOf(quest) }),
        .. MAIN_QUEST_TRIGGERS,
        .. AD_ACHIEVEMENTS.Select(static (_, index) => AchievementOf(index)),
    ];

    /// <summary>
    /// Takes the second column of MINES, not today's key: "MineGold2" gives "MineGold2last".
    /// </summary>
    public static string LastOf(string mine) => mine + "last";

    /// <summary>
    /// Takes the same beginning as LastOf: "MineGold2" gives "MineGold2currentValue".
    /// </summary>
    public static string ValueOf(string mine) => mine + "currentValue";

    /// <summary>
    /// The word stands twice in the result, as in "Quest_Start_Quest_1", because the keys in QUESTS
    /// bring their own.
    /// </summary>
    public static string StartedOf(string quest) => "Quest_Start_" + quest;

    /// <summary>
    /// Also used by EventMigrationCommandHandler with the old keys of track rewards, which needn't
    /// be in QUESTS. A change of the prefix would therefore lose finished quests and taken rewards
    /// alike.
    /// </summary>
    public static string FinishedOf(string quest) => "Quest_Finished_" + quest;

    /// <summary>
    /// The index is the position in AD_ACHIEVEMENTS: 0 stands for "Ecpm_5" and 7 for "Revenue_0.5".
    /// Sorting that table or inserting into its middle would tie the later entries to the wrong
    /// achievements. The spelling is part of the stored name and has to stay.
    /// </summary>
    public static string AchievementOf(int index) => string.Create(BigDouble.Culture, $"impressionAchivement_{index}");

    /// <summary>
    /// Finds today's key for an old currency number by its place in a range: 2 gives "Caviar", 111
    /// gives "Quest_Reward_1" and 121 gives "Quest_11". The order within each list is thus data,
    /// and a key put in the middle would shift all that follow it.
    /// </summary>
    public static string CurrencyOf(int code)
    {
        // The end of a range is exclusive. The first one has 27 keys, so 26 is still "BrushWood"
        // and 27 is outside. The ranges don't overlap, so their order doesn't matter.
        foreach (var (first, keys) in currencies)
            if (code >= first && code < first + keys.Length) return keys[code - first];
        // A number in no range, such as 27 or 150 + 1, comes back as its own digits instead of
        // failing. OldAmounts.Read passes such a key on together with its amount.
        return code.ToString(BigDouble.Culture);
    }

    /// <summary>
    /// Campfires are numbered through in today's keys, but from 1 at each place in the old entries.
    /// Fires(11, 7, 5) gives "Campfire_7" with "11_1_PowerLevel" up to "Campfire_11" with
    /// "11_5_PowerLevel", so first must follow on from the last campfire of the place before.
    /// </summary>
    static IEnumerable<(string, string)> Fires(int place, int first, int count) =>
        Enumerable.Range(0, count).Select(i => ($"Campfire_{first + i}", $"{place}_{i + 1}_PowerLevel"));
}
