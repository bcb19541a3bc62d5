namespace Grellix.Game;

/// <summary>How long a plan runs: whole days, each up to a midnight. They are counted by the same walk through the receipts as pocket money.</summary>
static class PlanDays
{
    static readonly Dictionary<string, int> lengths = new() { ["Week_Subscription"] = 7, ["Month_Subscription"] = 30, ["Year_Subscription"] = 365 };

    /// <summary>With today. 0 if it doesn't run.</summary>
    public static int Left(IEnumerable<Receipt> receipts, string plan, DateTime now)
    {
        if (!lengths.TryGetValue(plan, out var length)) return 0;

        var (left, day) = (0, now.Date);
        foreach (var receipt in receipts)
        {
            GoTo(receipt.Time.Date);
            if (receipt.Purchase == plan) left += length;
        }

        GoTo(now.Date);
        return left;

        // A clock that was put back takes no day, and gives none.
        void GoTo(DateTime next)
        {
            left = Math.Max(0, left - Math.Max(0, (next - day).Days));
            day = next;
        }
    }
}
