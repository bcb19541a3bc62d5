/*
 * Holds the saved state of one shop item, each value bound to a named child.
 */
namespace Grellix.Domain;

/// <summary>One item of the shop.</summary>
public sealed class StoreItemData : UdObject
{
    /// <summary>
    /// Default means that no countdown has begun; StoreItemModel.HasEndLifeTime tests for that.
    /// </summary>
    public readonly UdValue<GameTime> EndLifeTime;
    public readonly UdValue<bool> HasBeenSeen;
    public readonly UdValue<int> BuyCount;

    public StoreItemData(UdArgs args) : base(args)
    {
        EndLifeTime = Child("end_life_time");
        HasBeenSeen = Child("has_been_seen");
        BuyCount = Child("buy_count");
    }
}
