namespace Grellix.Domain;

/// <summary>One advertising milestone that is reported once.</summary>
[DDEObject]
public sealed class AdAchievementDef
{
    [DDE("key")] public string key;
    [DDE("impressions", 0)] public int impressions;
    [DDE("revenue", 0f)] public float revenue;
    [DDE("ecpm", 0f)] public float ecpm;
    [DDE("play_time", 0f)] public float playTime;
    [DDE("time_from_start", float.MaxValue)] public float timeFromStart;
    [DDE("parameter_value", null)] public string? parameterValue;
    [DDE("adjust_event_code", null)] public string? adjustEventCode;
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
