namespace Grellix.Domain;

/// <summary>One zone in which units live: how many there are and when the next come.</summary>
public sealed class UnitZoneData : UdObject
{
    public readonly UdValue<int> UnitCount;
    public readonly UdValue<int> RespawnUnitCount;

    /// <summary>Units left for the next respawn of the whole zone.</summary>
    public readonly UdValue<int> GlobalRespawnUnitCount;

    /// <summary>Start of the running interval, as is <see cref="LastGlobalRespawnTime"/> for the whole zone.</summary>
    public readonly UdValue<GameTime> LastSpawnTime;

    public readonly UdValue<GameTime> LastGlobalRespawnTime;
    public readonly UdValue<int> GlobalRespawnesCount;
    public readonly UdValue<bool> IsUnlocked;

    /// <summary>What a giant who lives there has lost, as a share of his health. Of several it is the weakest.</summary>
    public readonly UdValue<float> Wound;

    public UnitZoneData(UdArgs args) : base(args)
    {
        UnitCount = Child("count");
        RespawnUnitCount = Child("respawn_count");
        GlobalRespawnUnitCount = Child("global_respawn_count");
        LastSpawnTime = Child("last_spawn");
        LastGlobalRespawnTime = Child("global_respawn_time");
        GlobalRespawnesCount = Child("global_respawnes");
        IsUnlocked = Child("is_unlocked");
        Wound = Child("wound");
    }
}
