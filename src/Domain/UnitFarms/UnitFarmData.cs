/*
 * Holds the changing state of one farm, read through UnitFarmModel and its crops and changed by
 * the farm commands.
 */
namespace Grellix.Domain;

/// <summary>One unit farm.</summary>
public sealed class UnitFarmData : UdObject
{
    public readonly UdValue<int> RespawnUnitCount;
    /// <summary>
    /// Start of the current interval; also set when the record is created and when a full farm
    /// loses a unit.
    /// </summary>
    public readonly UdValue<GameTime> LastSpawnTime;
    public readonly UdValue<bool> IsUnlocked;

    /// <summary>Units on the farm, by unit.</summary>
    public readonly UdDictValue<int> CropUnitsCount;

    public UnitFarmData(UdArgs args) : base(args)
    {
        RespawnUnitCount = Child("respawn_unit_count");
        LastSpawnTime = Child("last_spawn_time");
        IsUnlocked = Child("is_unlocked");
        CropUnitsCount = Child("crop_units_count");
    }
}
