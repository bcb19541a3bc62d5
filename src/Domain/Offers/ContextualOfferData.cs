/*
 * Holds the state of one contextual offer, each value bound in the constructor to a named child of
 * its record. The offer commands write the end, the claims, the days and the popup time here. A
 * run by days has its own flag and start time beside the plain ones, so code that begins or ends
 * an offer must mind both pairs.
 */
namespace Grellix.Domain;

/// <summary>One contextual offer, its day-by-day schedule and its points bar.</summary>
public sealed class ContextualOfferData : UdObject
{
    public readonly UdValue<bool> IsActive;
    public readonly UdValue<bool> IsActiveDayBased;
    public readonly UdValue<GameTime> StartTime;
    /// <summary>
    /// Set to now when the first day is bought. Mending sets it to now plus (1 - day index) days,
    /// so index 3 puts it two days back.
    /// </summary>
    public readonly UdValue<GameTime> StartTimeDayBased;
    /// <summary>
    /// Set when an offer ends, but only if it is not repeatable; a repeatable one gets false.
    /// </summary>
    public readonly UdValue<bool> IsExpired;
    public readonly UdValue<int> StartLevel;
    /// <summary>
    /// Goes up by one with each card or step, and back to 0 when the offer ends or its steps are
    /// reset.
    /// </summary>
    public readonly UdValue<int> CumulativeRewardClaims;

    /// <summary>Index of the present pool of 12 cells.</summary>
    public readonly UdValue<int> CurrentDiscoOfferPool;

    public readonly UdValue<GameTime> LastPopupTime;
    public readonly UdValue<int> PointsAccumulated;

    /// <summary>Claimed cells of the present pool, joined by commas.</summary>
    public readonly UdValue<string> DiscoOfferClaimedIndexes;

    public readonly UdValue<int> PointsProgressCurrentLevel;
    public readonly UdValue<int> CurrentDayIndex;
    public readonly UdValue<int> CurrentDayIndexForShownZentharCosmetics;

    public ContextualOfferData(UdArgs args) : base(args)
    {
        // These names identify the children in the record, so a renamed one would no longer find
        // its earlier value.
        IsActive = Child("is_active");
        IsActiveDayBased = Child("is_active_d_based");
        StartTime = Child("start_time");
        StartTimeDayBased = Child("start_time_day_based");
        IsExpired = Child("is_expired");
        StartLevel = Child("start_level");
        CumulativeRewardClaims = Child("cumulative_reward_claims");
        CurrentDiscoOfferPool = Child("disco_offer_pool");
        LastPopupTime = Child("last_popup_time");
        PointsAccumulated = Child("points_accumulated");
        DiscoOfferClaimedIndexes = new(Child("disco_offers_claimed_indexes"), "");
        PointsProgressCurrentLevel = Child("points_progress_current_level");
        CurrentDayIndex = Child("contextual_offer_curr_day_index");
        CurrentDayIndexForShownZentharCosmetics = Child("contextual_offer_curr_day_index_shown_cosmetics");
    }

    /// <summary>Spins, steps, board, won cells and bought days. The stars of the bar stay.</summary>
    public void ClearProgress()
    {
        // IsActive, IsExpired and the start times are not touched, so clearing progress does not
        // by itself end a plain offer.
        CumulativeRewardClaims.Value = 0;
        CurrentDiscoOfferPool.Value = 0;
        DiscoOfferClaimedIndexes.Value = "";
        IsActiveDayBased.Value = false;
        CurrentDayIndex.Value = 0;
        CurrentDayIndexForShownZentharCosmetics.Value = 0;
    }
}
