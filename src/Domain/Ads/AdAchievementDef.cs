namespace Grellix.Domain;

/// <summary>One advertising milestone that is reported once.</summary>
[DDEObject]
public sealed class AdAchievementDef
{
    [DDE("key")] public string key;
    /// <summary>Videos seen.</summary>
    [DDE("impressions", 0)] public int impressions;
    /// <summary>Earned with them, in US dollars.</summary>
    [DDE("revenue", 0f)] public float revenue;
    /// <summary>Earned with a thousand of them, in US dollars.</summary>
    [DDE("ecpm", 0f)] public float ecpm;
    /// <summary>Minutes played.</summary>
    [DDE("play_time", 0f)] public float playTime;
    /// <summary>Counts only so many seconds after the first start.</summary>
    [DDE("time_from_start", float.MaxValue)] public float timeFromStart;
    /// <summary>Sent along.</summary>
    [DDE("parameter_value", null)] public string? parameterValue;
    /// <summary>What the attribution service calls it.</summary>
    [DDE("adjust_event_code", null)] public string? adjustEventCode;
    /// <summary>Which event is sent.</summary>
    [DDE("achievement_type")] public AdAchievementType achievementType;
}

public enum AdAchievementType
{
    Revenue = 0,
    Ecpm = 1,
    Impressions = 2,
    Playtime = 3,
    RevenueFirstDay = 4,
    ImpressionsFirstDay = 5,
    PlaytimeFirstDay = 6,
}
