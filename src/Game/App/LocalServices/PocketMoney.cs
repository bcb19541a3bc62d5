namespace Grellix.Game;

/// <summary>
/// Play money that grows by itself. The receipts say all there is to know: the first one, a gift, begins it; each midnight from
/// then on adds a dollar, and each receipt takes its price.
/// </summary>
static class PocketMoney
{
    /// <summary>What receipts name that were written for no purchase.</summary>
    public const string Key = "pocket_money";

    const int Daily = 100, Most = 2000;

    public static int CentsOf(Receipt receipt) => (int)Math.Round(receipt.PriceUsd * 100);

    /// <summary>The gift that begins it.</summary>
    public static Receipt Gift(DateTime now) => Note(now) with { PriceUsd = -1 };

    /// <summary>Notes the day, after which it goes on from there.</summary>
    public static Receipt Note(DateTime now) => new(Key, ProductType.Consumable, 0, now, Guid.NewGuid().ToString());

    /// <summary>What the player has, in cents, and the last day that a receipt knows of. No day before the gift.</summary>
    public static (int Cents, DateTime? LastDay) Reckon(IEnumerable<Receipt> receipts, DateTime now)
    {
        var cents = 0;
        DateTime? day = null;
        foreach (var receipt in receipts.SkipWhile(static receipt => receipt.Purchase != Key))
        {
            Earn(receipt.Time);
            day = receipt.Time.Date;
            cents -= CentsOf(receipt);
        }

        var lastDay = day;
        Earn(now);
        return (cents, lastDay);

        // A clock that was put back adds and takes nothing.
        void Earn(DateTime until)
        {
            var days = (until.Date - (day ?? until.Date)).Days;
            if (days > 0) cents = Math.Max(cents, (int)Math.Min(Most, cents + (long)days * Daily));
        }
    }

    /// <summary>How many midnights it takes until he can pay that.</summary>
    public static int DaysUntil(int price, int cents) => (price - cents + Daily - 1) / Daily;
}
