/*
 * Holds the saved state of one jar, which PiggyBankModel reads and changes. The constructor ties
 * each field to a named child of the record.
 */
namespace Grellix.Domain;

/// <summary>One piggy bank.</summary>
public sealed class PiggyBankData : UdObject
{
    public readonly UdValue<bool> IsActive;
    public readonly UdValue<bool> IsExpired;
    public readonly UdValue<bool> IsPurchased;
    /// <summary>
    /// The end is counted from it only for a contextual jar.
    /// </summary>
    public readonly UdValue<GameTime> StartDate;
    public readonly UdValue<BigDouble> CurrentCapacity;
    public readonly UdValue<string?> StoreItemKey;
    /// <summary>
    /// Also holds the mark "explained", where only the key matters.
    /// </summary>
    public readonly UdDict<TimeEventDate> FinishedDates;

    public PiggyBankData(UdArgs args) : base(args)
    {
        IsActive = Child("is_active");
        IsExpired = Child("is_expired");
        IsPurchased = Child("purchased");
        StartDate = Child("start_date");
        CurrentCapacity = Child("current_capacity");
        StoreItemKey = Child("store_item_key");
        FinishedDates = new(Child("dates"), static args => new TimeEventDate(args));
    }
}
