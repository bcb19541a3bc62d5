namespace Grellix.Domain;

// A pack that is sold one day at a time. Days change at midnight of universal time.
public sealed partial class ContextualOfferModel
{
    public bool IsDayBased => Def.isDayBased;
    public int DayBasedTotalDays => Def.totalDays;

    /// <summary>Its first day was bought. From then on it runs until the last one is.</summary>
    public bool IsActiveDayBased => Data.IsActiveDayBased.Value;

    public GameTime StartTimeDayBased => Data.StartTimeDayBased.Value;

    /// <summary>How many days were bought.</summary>
    public int DayBasedCurrentSavedDayIndex => Data.CurrentDayIndex.Value;

    public string[]? DayBasedFollowingDayStoreItemKeys => Def.dayBasedFollowingDaysStoreItemKeys?.Split(',', StringSplitOptions.TrimEntries);

    public bool IsDayBasedTimeRunOut => !IsActiveDayBased && TimeBeforeEnd <= TimeSpan.Zero;
    public bool DayBasedIsCurrentDayBeyondTotalDays => GetCurrentDayIndex() + 1 >= DayBasedTotalDays;
    public bool DayBasedIsCurrentDaySameAsSavedDay => GetCurrentDayIndex() == DayBasedCurrentSavedDayIndex;
    public bool DayBasedCanClaim => DayBasedIsCurrentDayBeyondTotalDays || DayBasedIsCurrentDaySameAsSavedDay;

    /// <summary>The next day can be bought: the first one at any time, each other from its midnight on.</summary>
    public bool IsNextDayOpen => DayBasedCurrentSavedDayIndex == 0 || (IsActiveDayBased && DayBasedCanClaim);

    /// <summary>It still comes by itself: until its third day, if it has three.</summary>
    public bool IsWithinItsDays => !IsActiveDayBased || DaysSinceFirst < DayBasedTotalDays;

    public int DayBasedSecondsUntilNextAvailableClaim => secondsToNextDay.Value;

    /// <summary>What the next day sells.</summary>
    public string DayBasedCurrentStoreItem
    {
        get
        {
            if (DayBasedFollowingDayStoreItemKeys is { } following) return DayBasedCurrentSavedDayIndex == 0 ? StoreItemKey : following[Math.Min(DayBasedCurrentSavedDayIndex, following.Length) - 1];
            Log.Error($"DayBasedFollowingDayStoreItemKeys is null. This must be only used for day-based contextual offers. if using for this check DDE configuration for this offer={Key}");
            return StoreItemKey;
        }
    }

    /// <summary>Midnights since the first day was bought. Only a clock that was put back makes it negative.</summary>
    int DaysSinceFirst => time.TotalDays(time.Now) - time.TotalDays(StartTimeDayBased);

    /// <summary>From 0. -1 as long as nothing was bought.</summary>
    public int GetCurrentDayIndex() => IsActiveDayBased ? Math.Clamp(DaysSinceFirst, 0, Math.Max(DayBasedTotalDays - 1, 0)) : -1;

    public bool GetIsDayClaimed(int dayIndex) => dayIndex < DayBasedCurrentSavedDayIndex;

    public bool GetIsDayAvailable(int dayIndex) => dayIndex <= GetCurrentDayIndex() || DayBasedIsCurrentDayBeyondTotalDays;

    public int DayBasedTimeRemainingUntilNextClaim() => IsActiveDayBased ? (int)Math.Max((time.Tomorrow - time.Now).TotalSeconds, 0) : 0;

    /// <summary>The item of a day, from 0; nothing if it has fewer.</summary>
    public StoreItemModel? GetDayStoreItem(int dayIndex)
    {
        if (dayIndex == 0) return StoreItem;
        return DayBasedFollowingDayStoreItemKeys is { } following && dayIndex <= following.Length ? storeItems.Get(following[dayIndex - 1]) : null;
    }
}
