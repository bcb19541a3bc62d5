/*
 * Holds the state of one place's round, which BoosterSpawnModel reads and writes.
 */
using System.Numerics;

namespace Grellix.Domain;

/// <summary>One place that spawns boosters to pick up.</summary>
public sealed class BoostersSpawnsData : UdObject
{
    public readonly UdValue<bool> IsActive;
    public readonly UdValue<bool> IsExpired;
    public readonly UdValue<bool> IsSpawned;
    public readonly UdValue<bool> IsClaimed;
    public readonly UdValue<Vector3> SpawnedPosition;
    public readonly UdValue<GameTime> StartDate;
    /// <summary>
    /// Written only when a round finishes, so it keeps its value through the next start.
    /// </summary>
    public readonly UdValue<GameTime> LastFinishDate;
    public readonly UdValue<bool> ShowDebugRadius;

    public BoostersSpawnsData(UdArgs args) : base(args)
    {
        // The names tie the fields to their stored values, so a renamed one would no longer find
        // what was saved under the old name.
        IsActive = Child("is_active");
        IsExpired = Child("is_expired");
        IsSpawned = Child("is_spawned");
        IsClaimed = Child("is_claimed");
        SpawnedPosition = Child("spawned_position");
        StartDate = Child("start_date");
        LastFinishDate = Child("last_finish_date");
        ShowDebugRadius = Child("show_debug_radius");
    }
}
