namespace Grellix.Domain;

/// <summary>One investigation.</summary>
public sealed class InvestigationData : UdObject
{
    public readonly UdValue<ProtectedBigDouble> TotalSpentResourcesAmount;
    public readonly UdValue<ProtectedBigDouble> CurrentProgress;
    public readonly UdValue<bool> IsActive;
    public readonly UdValue<GameTime> StartTime;

    public InvestigationData(UdArgs args) : base(args)
    {
        TotalSpentResourcesAmount = Child("total_spent");
        CurrentProgress = Child("current_progress");
        IsActive = Child("is_active");
        StartTime = Child("start_time");
    }
}
