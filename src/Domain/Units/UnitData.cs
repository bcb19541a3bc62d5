/*
 * Holds the lifetime start and the catch history that all units of one kind share.
 */
namespace Grellix.Domain;

/// <summary>One type of unit.</summary>
public sealed class UnitData : UdObject
{
    /// <summary>
    /// Default means that no lifetime runs.
    /// </summary>
    public readonly UdValue<GameTime> SpawnTime;
    public readonly UdValue<bool> CaughtOnce;
    public readonly UdValue<int> CaughtCount;

    public UnitData(UdArgs args) : base(args)
    {
        SpawnTime = Child("spawn_time");
        CaughtOnce = Child("caught_once");
        CaughtCount = Child("caught_count");
    }
}
