/*
 * Describes the player's progress to analytics: levels, perk choices, quests, daily missions,
 * ascension, achievements, catches and deaths. As with the interface events, a record carries its
 * values, and Args builds a new collection from them on each read. The level-up record is partial,
 * and its other half holds the texts for perks. The daily mission events share one abstract base
 * that lays out the arguments, while the derived records only settle the name.
 */
namespace Grellix.Domain;

/// <summary>A new level. Its number is the argument's name, so that each level can be counted by itself.</summary>
public sealed partial record LevelUpAnalyticsEvent(int Level, int PlayTimeMinutes) : IAnalyticsEvent
{
    public string Name => "NewLvl";
    /// <summary>
    /// Level 12 after 95 minutes is sent as an argument called "12" with the value 95, so the names
    /// of the arguments aren't a fixed set.
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add(AnalyticsNumbers.Text(Level), PlayTimeMinutes);
}

/// <summary>
/// Reports the level the other way round from the event above: under the fixed key "level_number",
/// with the level as its value.
/// </summary>
public sealed record LevelUpAnalyticsEventForFirebase(int Level) : IAnalyticsEvent
{
    public string Name => "new_level";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("level_number", Level);
}

public sealed record LevelUpPerkTriggeredAnalyticsEvent(int Level, int PlayTimeMinutes) : IAnalyticsEvent
{
    public string Name => "level_up_perk_triggered";
    public AnalyticsArgCollection Args => new();
}

public sealed record LevelUpPerkSelectedAnalyticsEvent(int SlotIndex, string? PerkKey, string? Rarity, string? PaymentType, int Level) : IAnalyticsEvent
{
    public string Name => "level_up_perk_selected";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection()
        .Add("slot_index", SlotIndex).Add("perk_key", PerkKey).Add("rarity", Rarity).Add("payment_type", PaymentType);
}

public sealed record LevelUpPerkClaimAllAnalyticsEvent(int CrystalCost, string? PaymentType, string? PerkKeys, int Level) : IAnalyticsEvent
{
    public string Name => "level_up_perk_claim_all";
    /// <summary>
    /// PerkKeys is a single text, so the caller joins the keys before creating the event.
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("crystal_cost", CrystalCost).Add("payment_type", PaymentType).Add("perk_keys", PerkKeys);
}

public sealed record LevelUpPerkReshuffleAnalyticsEvent(int ReshuffleCount, int CrystalCost, int Level) : IAnalyticsEvent
{
    public string Name => "level_up_perk_reshuffle";
    /// <summary>
    /// The level is carried by the record but isn't among the arguments.
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("reshuffle_count", ReshuffleCount).Add("crystal_cost", CrystalCost);
}

public sealed record QuestAnalyticsEvent(string? QuestKey, QuestAnalyticsEvent.Action QuestAction, int QuestNumber) : IAnalyticsEvent
{
    public string Name => "quest";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("quest_name", QuestKey).Add("action", QuestAction.ToString()).Add("quest_number", QuestNumber);

    /// <summary>Reported by these names.</summary>
    public enum Action
    {
        /// <summary>
        /// The members' names are the reported values, so renaming one changes the data, while
        /// reordering them doesn't.
        /// </summary>
        started,
        completed,
        tracking_toggle_on,
        tracking_toggle_off,
        directions_helper_main,
        directions_helper_menu,
    }
}

/// <summary>
/// Differs from the reward event below just in the name it gives the base, so a claimed reward can
/// be matched to its completed mission by the same arguments.
/// </summary>
public sealed record DailyMissionsFeatureMissionCompleteAnalyticsEvent(
    string? MissionSystemId, string? MissionName, string? MissionType, int MissionNumber, int MenuDay, int DaysAvailable)
    : DailyMissionAnalyticsEvent("mission_completed", MissionSystemId, MissionName, MissionType, MissionNumber, MenuDay, DaysAvailable);

public sealed record DailyMissionsFeatureMissionRewardClaimedAnalyticsEvent(
    string? MissionSystemId, string? MissionName, string? MissionType, int MissionNumber, int MenuDay, int DaysAvailable)
    : DailyMissionAnalyticsEvent("mission_reward_claimed", MissionSystemId, MissionName, MissionType, MissionNumber, MenuDay, DaysAvailable);

/// <summary>
/// Name is a constructor parameter here and fulfils the interface by itself. A new kind of daily
/// mission event needs only a derived record with its own name; an argument added here reaches both
/// existing ones.
/// </summary>
public abstract record DailyMissionAnalyticsEvent(
    string Name, string? MissionSystemId, string? MissionName, string? MissionType, int MissionNumber, int MenuDay, int DaysAvailable) : IAnalyticsEvent
{
    public AnalyticsArgCollection Args => new AnalyticsArgCollection()
        .Add("mission_system_id", MissionSystemId)
        .Add("mission_name", MissionName)
        .Add("mission_type", MissionType)
        .Add("mission_number", MissionNumber)
        .Add("menu_day", MenuDay)
        .Add("days_available", DaysAvailable);
}

public sealed record AscensionMission(string? MissionID, string? MissionName, string? Action, int MissionNumber, int Tier) : IAnalyticsEvent
{
    public string Name => "ascension_mission";
    /// <summary>
    /// Tier is sent as "ascension_tier", the same key the milestone event uses, so both can be
    /// grouped by tier.
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection()
        .Add("ascension_tier", Tier).Add("mission_number", MissionNumber).Add("action", Action).Add("mission_id", MissionID).Add("mission_name", MissionName);
}

public sealed record AscensionMilestone(string? MilestoneName, string? Action, int MilestoneNumber, int Tier) : IAnalyticsEvent
{
    public string Name => "ascension_milestone";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection()
        .Add("ascension_tier", Tier).Add("milestone_number", MilestoneNumber).Add("action", Action).Add("milestone_name", MilestoneName);
}

public sealed record AchievementDoneAnalyticsEvent(string? Achievement, int? Step = null) : IAnalyticsEvent
{
    public string Name => "achievement_done";
    /// <summary>
    /// Step ?? 0 only turns the nullable number into a plain one, because the value is worked out
    /// even when the condition is false. Without a step the 0 isn't meant to be reported; a real
    /// step 0 is.
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("achievement", Achievement).AddIf(Step is not null, "achievement_step", Step ?? 0);
}

public sealed record UnitFirstCaughtAnalyticsEvent(string? UnitKey) : IAnalyticsEvent
{
    public string Name => "UnitFirstCaught";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("unit", UnitKey);
}

public sealed record SpawnLevelBossAnalyticsEvents(string? UnitKey) : IAnalyticsEvent
{
    public string Name => "LevelBoss_Spawn";
    /// <summary>
    /// The key is "Unit" with a capital, while the first catch uses "unit"; the two are different
    /// names to a receiver that minds case.
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("Unit", UnitKey);
}

public sealed record PlayerDeadAnalyticsEvent(string? AttackerId) : IAnalyticsEvent
{
    public string Name => "player_death";
    /// <summary>
    /// Holds who killed the player, not a unit that the player killed.
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("unit_killed", AttackerId);
}

public sealed record PortalOpenedAnalyticsEvent : IAnalyticsEvent
{
    public string Name => "portal_opened";
    /// <summary>
    /// The name says it all, so the collection stays empty.
    /// </summary>
    public AnalyticsArgCollection Args => new();
}

public sealed record DialogueAnalyticsEvent(string? Type, string? UIName, string? Source, string? Action) : IAnalyticsEvent
{
    public string Name => "dialogue_screen";
    /// <summary>
    /// The dialogue's UIName goes out as "shop_name", not as "ui_name" as in the interface events.
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("type", Type).Add("shop_name", UIName).Add("action", Action).Add("source", Source);
}
