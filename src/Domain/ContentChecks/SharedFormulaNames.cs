/*
 * Builds the names of the variables that formulas may read, from fixed names, table rows and
 * properties found by reflection. Of joins them: the entries in all come first, then names that
 * need a filter or a column other than the key. OfStart gives the smaller part that exists before
 * the models. Its names are also in Of, so a new one has to be entered in both. GameProperties
 * reads static fields, which runs the initializers of their types, and gives an empty string for a
 * field that isn't one of the three property types.
 */
using System.Reflection;

namespace Grellix.Domain;

/// <summary>What every formula of the configuration can read. Whoever registers a variable in the shared context enters it here.</summary>
static class SharedFormulaNames
{
    /// <summary>A name, or what stands before and behind each key of a table.</summary>
    static readonly (string Prefix, Type? Table, string Suffix)[] all =
    [
        ("IsNewUser", null, ""),
        ("F_", typeof(FeatureDef), ""),

        ("paid_user", null, ""),
        ("bot_catchers_count", null, ""),
        ("bot_delivers_count", null, ""),
        ("bot_winter_catchers_count", null, ""),
        ("is_in_snow", null, ""),
        ("is_in_other_land", null, ""),
        ("wants_room", null, ""),
        ("double_pay_chance", null, ""),
        ("HasRemoteConfig", null, ""),
        ("PU", null, ""),
        ("NPU", null, ""),
        ("HPU", null, ""),
        ("BlackMarketLevel", null, ""),

        ("InterstitialShown", null, ""),
        ("NoAdsItemOwned", null, ""),
        ("ShowNoAdsItem", null, ""),

        ("gps_", typeof(CurrencyDef), ""),
        ("best_", typeof(CurrencyDef), ""),
        ("pace_", typeof(CurrencyDef), ""),
        ("earned_", typeof(CurrencyDef), ""),
        ("bonus_Money", null, ""),
        ("grip", null, ""),
        ("owned_", typeof(CurrencyDef), ""),
        ("total_collected_", typeof(CurrencyDef), ""),
        ("collected_before_reset_", typeof(CurrencyDef), ""),
        ("", typeof(MineDef), "_In_Progress"),
        ("", typeof(MineDef), "_Is_Full"),
        ("", typeof(ConstructionDef), "_Built"),
        ("", typeof(ConstructionDef), "_Level"),
        ("fully_upgraded_", typeof(ConstructionDef), ""),
        ("", typeof(ZoneLevelDef), "_Opened"),
        ("", typeof(UnitDef), "_Caught"),
        ("", typeof(UnitDef), "_Caught_Again"),

        ("ContextualEventsCompletedCount", null, ""),
        ("", typeof(MultiprogressEventSegmentDef), ""),

        ("CompletedQuestsCount", null, ""),
        ("Gate_Quest_Unlock_Required_Count", null, ""),
        ("", typeof(QuestDef), CoreConstants.Quests.Postfixes.FINISHED),
        ("", typeof(QuestDef), CoreConstants.Quests.Postfixes.STARTED),

        ("", typeof(DailyMissionTasksDef), "_claimed"),
        ("", typeof(AscendDef), "_claimed"),

        ("", typeof(ReactorDef), "_Started"),
        ("", typeof(PerkDef), "_Offered"),
        ("", typeof(PerkDef), "_Taken"),
        ("", typeof(ItemDef), ""),
        ("BoosterActive_", typeof(TimedLimitedBoosterDef), ""),

        ("time", null, ""),
        ("lvl", null, ""),
        ("newLvl", null, ""),
        ("gps_needed", null, ""),
        ("RVBinge_", typeof(RVBingeDef), "_active"),
        ("RVs_per_day", null, ""),
        ("Event_Day_Highest_Purchase", null, ""),

        ("CO_", typeof(ContextualOfferDef), "_active"),
        ("Is_Sale", null, ""),
        ("Resource_Collected_", typeof(CurrencyDef), ""),
        ("Upgrade_Purchased_", typeof(UpgradeDef), ""),
        ("Upgrade_Type_Purchased_", typeof(ConstructionDef), ""),

        ("Cards_Want_Parts", null, ""),
        ("Owns_Any_Purchasable_Skin", null, ""),
        ("Skin_Owned_", typeof(HeroSkinDef), ""),
        ("Skin_Worn_", typeof(HeroSkinDef), ""),
    ];

    /// <summary>
    /// A row becomes a name by prefix, key and suffix: an RVBingeDef row with the key 'a' gives
    /// RVBinge_a_active. Without a table the suffix is ignored, so a fixed name has to stand whole
    /// in the prefix. Offers that share a group give the same group name again, and nothing here
    /// removes repeated or empty names. The sequence is lazy: going through it a second time reads
    /// the rows, types and fields again, so whoever looks up many names should put them into a set
    /// first.
    /// </summary>
    public static IEnumerable<string> Of(CheckedTables tables) => all
        .SelectMany(one => one.Table is null ? [one.Prefix] : tables.Tables[one.Table].Table.AllItems.Select(row => one.Prefix + row.Key + one.Suffix))
        .Concat(tables.Def.Upgrades.Items.Where(static def => UpgradeModel.IsBasicKey(def.key)).Select(static def => $"upgrade_cost_{def.key}"))
        .Concat(tables.Def.Upgrades.Items.Where(static def => !string.IsNullOrEmpty(def.construction)).Select(static def => $"upgrade_tier_not_capped_{def.key}"))
        .Concat(tables.Def.ContextualOffers.Items.Select(static def => $"Group_Start_Level_{def.group}"))
        .Concat(tables.Def.TimedEvents.Items.SelectMany(TimedEventModel.VariablesOf))
        .Concat(GameProperties());

    /// <summary>Those that have their values before the first model is made: toggles and properties.</summary>
    public static IEnumerable<string> OfStart(CheckedTables tables) =>
        tables.Tables[typeof(FeatureDef)].Table.AllItems.Select(static row => $"F_{row.Key}").Append("IsNewUser").Concat(GameProperties());

    /// <summary>Every game property that the code names.</summary>
    static IEnumerable<string> GameProperties() => CodeAssemblies.All
        .SelectMany(static assembly => assembly.GetTypes())
        .Where(static type => !type.ContainsGenericParameters)
        .SelectMany(static type => type.GetFields(BindingFlags.Static | BindingFlags.Public | BindingFlags.DeclaredOnly))
        .Select(static field => field.FieldType == typeof(BoolGamePropertyName) ? ((BoolGamePropertyName)field.GetValue(null)!).Name
            : field.FieldType == typeof(IntGamePropertyName) ? ((IntGamePropertyName)field.GetValue(null)!).Name
            : field.FieldType == typeof(FloatGamePropertyName) ? ((FloatGamePropertyName)field.GetValue(null)!).Name
            : "");
}
