namespace Grellix.Domain;

/// <summary>One investigation.</summary>
public sealed class InvestigationData : UdObject
{
    public readonly UdValue<ProtectedBigDouble> TotalSpentResourcesAmount;
    public readonly UdValue<ProtectedBigDouble> CurrentProgress;
    public readonly UdValue<bool> IsActive;
    public readonly UdValue<GameTime> StartTime;

    /// <summary>The currency has run out: it goes on as soon as there is some.</summary>
    public readonly UdValue<bool> IsWaiting;

    /// <summary>The player has started it although he saves up the currency for something else. So it doesn't wait for that until its next level, or until there is nothing left.</summary>
    public readonly UdValue<bool> GoesFirst;

    public InvestigationData(UdArgs args) : base(args)
    {
        TotalSpentResourcesAmount = Child("total_spent");
        CurrentProgress = Child("current_progress");
        IsActive = Child("is_active");
        StartTime = Child("start_time");
        IsWaiting = Child("is_waiting");
        GoesFirst = Child("goes_first");
    }
}
