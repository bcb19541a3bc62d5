/*
 * Defines the analytics events about currencies, upgrades, investigations and reactors, and the
 * number helpers they share. TransactionEvent works out its balance and name once, when it is
 * constructed, so it must be created before the currency changes. The records instead build Args
 * from their properties at each read. Some of them use the key of the upgraded thing as the
 * argument's name, others as its value. AnalyticsNumbers turns big numbers into 64-bit ones, adds
 * without wrapping round, and writes text that doesn't depend on the device's language.
 */
using System.Globalization;

namespace Grellix.Domain;

/// <summary>One change of one currency. Made before the amount changes, so that the balance is the one afterwards.</summary>
public sealed class TransactionEvent(
    string transactionId, string? shopName, long currencyDelta, string currencyKey, BigDouble currentAmount, int currencyCategory, string? reason, string? reasonExtra) : IAnalyticsEvent
{
    public const string CURRENCY_TRANSACTION_KEY = "currency_transaction";
    public const string ITEM_TRANSACTION_KEY = "item_transacion"; // the back ends know it by this spelling

    /// <summary>
    /// Reads key, amount and category from the model right now; later changes of the model don't
    /// reach the event.
    /// </summary>
    public TransactionEvent(string transactionId, string? shopName, long currencyDelta, CurrencyModel currency, string? reason, string? reasonExtra)
        : this(transactionId, shopName, currencyDelta, currency.Key, currency.Amount, (int)currency.Category, reason, reasonExtra)
    {
    }

    public string TransactionId { get; } = transactionId;
    public string? ShopName { get; } = shopName;
    public long CurrencyDelta { get; } = currencyDelta;
    /// <summary>
    /// The delta is signed and the amount loses its fraction first: 100.9 with a delta of -30 gives
    /// 100 - 30 = 70. Add holds the sum at the limits of a long, so a huge balance can't turn
    /// negative.
    /// </summary>
    public long CurrencyBalance { get; } = AnalyticsNumbers.Add(currencyDelta, AnalyticsNumbers.ToLong(currentAmount));
    public string CurrencyName { get; } = currencyKey;
    public string? Reason { get; } = reason;
    public string? Reason_Extra { get; } = reasonExtra;

    /// <summary>
    /// Quest and TreasureKey currencies are reported as items; every other category goes under the
    /// currency name.
    /// </summary>
    public string Name { get; } = (CurrencyCategory)currencyCategory is CurrencyCategory.Quest or CurrencyCategory.TreasureKey ? ITEM_TRANSACTION_KEY : CURRENCY_TRANSACTION_KEY;

    public AnalyticsArgCollection Args => new AnalyticsArgCollection()
        .Add("transaction_id", TransactionId)
        .Add("shop_name", ShopName)
        .Add("currency_delta", CurrencyDelta)
        .Add("currency_balance", CurrencyBalance)
        .Add("currency_name", CurrencyName)
        .Add("reason", Reason)
        .Add("reason_extra", Reason_Extra);

    /// <summary>An id for all currencies that one operation moves.</summary>
    public static string NewId() => Guid.NewGuid().ToString();
}

public sealed record CurrencyTransactionAnalyticsEvent(string? Placement, string? Currency, long Amount) : IAnalyticsEvent
{
    public string Name => "CurrencyTransaction";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("placement", Placement).Add("currency", Currency).Add("amount", Amount);
}

/// <summary>
/// The amount is sent as a number, not as text.
/// </summary>
public sealed record SpentHardCurrencyAnalyticsEvent(string? PurchaseKey, string? CategoryKey, string? Currency, long Amount) : IAnalyticsEvent
{
    public string Name => "SpentHardCurrency";
    /// <summary>
    /// The purchase key is prefixed with its category, without a separator: "chest" and "_big" give
    /// "chest_big". A null part counts as empty text.
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection()
        .Add("purchase_key", CategoryKey + PurchaseKey).Add("category_key", CategoryKey).Add("currency", Currency).Add("amount", Amount);
}

public sealed record BuyPurchaseForCurrencyAnalyticsEvent(string? PurchaseKey, string? CategoryKey) : IAnalyticsEvent
{
    public string Name => "BuyPurchaseForCurrency";
    /// <summary>
    /// Joins the keys in the same order as SpentHardCurrencyAnalyticsEvent, so that both events
    /// name a purchase alike.
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("purchase_key", CategoryKey + PurchaseKey).Add("category_key", CategoryKey);
}

public sealed record CurrencyTopUpPurchasesAnalyticsEvent(string? Currency, string? ShopName, string? Reason, string? ReasonExtra) : IAnalyticsEvent
{
    /// <summary>
    /// The reported name differs from the type's, so search for this text when tracing a report.
    /// </summary>
    public string Name => "CurrencyTopUpShow";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection()
        .Add("Currency", Currency).Add("shop_name", ShopName).Add("reason", Reason).Add("reason_extra", ReasonExtra);
}

public sealed record UpgradeAnalyticsEvent(string? UpgradeKey, int UpgradeLvl, double OldValue, double NewValue, int RvAvailable) : IAnalyticsEvent
{
    public string Name => "upgrade";
    /// <summary>
    /// The two values go out as text with two decimals, while the level and RvAvailable stay
    /// numbers.
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection()
        .Add("upgrade_name", UpgradeKey)
        .Add("upgrade_level", UpgradeLvl)
        .Add("value", AnalyticsNumbers.TwoDecimals(NewValue))
        .Add("old_value", AnalyticsNumbers.TwoDecimals(OldValue))
        .Add("rv_available", RvAvailable);
}

public sealed record MedalUpgradeAnalyticsEvent(string CategoryKey, int Count) : IAnalyticsEvent
{
    public string Name => "MedalsUpgrade";
    /// <summary>
    /// The category is the argument's name, which is why it can't be nullable: "gold" with a count
    /// of 3 is sent as gold = "3".
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add(CategoryKey, AnalyticsNumbers.Text(Count));
}

public sealed record ProgressUpgradeAnalyticsEvent(string? UpgradeKey) : IAnalyticsEvent
{
    public string Name => "ProgressUpgrade";
    /// <summary>
    /// Here the key is the value under a fixed argument name, so null is allowed.
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("ProgressUpgradeKey", UpgradeKey);
}

public sealed record EventUpgradeAnalyticsEvent(string? UpgradeKey) : IAnalyticsEvent
{
    public string Name => "EventUpgrade";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("EventUpgradeKey", UpgradeKey);
}

/// <summary>
/// Has the shape of the medal event: the construction names the argument, and the level is its
/// text.
/// </summary>
public sealed record ConstructionUpgradeAnalyticsEvent(string ConstructionKey, int UpgradeLvl) : IAnalyticsEvent
{
    public string Name => "ConstructionUpgrade";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add(ConstructionKey, AnalyticsNumbers.Text(UpgradeLvl));
}

/// <summary>
/// Uses the same argument name as the upgrade event of that construction; only Name shows whether
/// the number is a level or a prestige count.
/// </summary>
public sealed record ConstructionPrestigeAnalyticsEvent(string ConstructionKey, int PrestigeCount) : IAnalyticsEvent
{
    public string Name => "ConstructionPrestige";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add(ConstructionKey, AnalyticsNumbers.Text(PrestigeCount));
}

public sealed record UpgradeInvestigationAnalyticsEvent(string InvestigationKey, int InvestigationLvl) : IAnalyticsEvent
{
    public string Name => "UpgradeInvestigation";
    /// <summary>
    /// An investigation's level is filed under its own key, unlike starting and pausing, which send
    /// the key as a value.
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add(InvestigationKey, AnalyticsNumbers.Text(InvestigationLvl));
}

public sealed record StartInvestigationAnalyticsEvent(string? InvestigationKey) : IAnalyticsEvent
{
    public string Name => "StartInvestigation";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("InvestigationKey", InvestigationKey);
}

public sealed record PauseInvestigationAnalyticsEvent(string? InvestigationKey) : IAnalyticsEvent
{
    public string Name => "PauseInvestigation";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("InvestigationKey", InvestigationKey);
}

public sealed record StartManualMineAnalyticsEvent(string? MineKey, BigDouble Amount, BigDouble MaxCapacity) : IAnalyticsEvent
{
    public string Name => "Reactor_StartManualMine";
    /// <summary>
    /// BigString writes the amounts as text, so they aren't squeezed into 64 bits as in
    /// TransactionEvent.
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection()
        .Add("MineKey", MineKey).Add("Amount", BigString.ToString(Amount)).Add("MaxCapacity", BigString.ToString(MaxCapacity));
}

public sealed record StartFirstPhaseReactorAnalyticsEvent(string ReactorKey, bool Result) : IAnalyticsEvent
{
    public string Name => "StartFirstPhaseReactor";
    /// <summary>
    /// The reactor names the argument, and the outcome is its value, "True" or "False".
    /// </summary>
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add(ReactorKey, Result.ToString());
}

public sealed record StartSecondPhaseReactorAnalyticsEvent(string ReactorKey, bool Result) : IAnalyticsEvent
{
    public string Name => "StartSecondPhaseReactor";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add(ReactorKey, Result.ToString());
}

/// <summary>
/// Result holds the phase, not a success code: 2 is sent as Phase = "2".
/// </summary>
public sealed record ReactorPhaseFailedAnalyticsEvent(int Result) : IAnalyticsEvent
{
    public string Name => "Reactor_Phase_Failed";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("Phase", AnalyticsNumbers.Text(Result));
}

/// <summary>
/// Takes the phase in Result like its failed counterpart, so the two can be compared phase by
/// phase.
/// </summary>
public sealed record ReactorPhaseSuccessAnalyticsEvent(int Result) : IAnalyticsEvent
{
    public string Name => "Reactor_Phase_Success";
    public AnalyticsArgCollection Args => new AnalyticsArgCollection().Add("Phase", AnalyticsNumbers.Text(Result));
}

/// <summary>How numbers are reported.</summary>
public static class AnalyticsNumbers
{
    /// <summary>Without the fraction. What 64 bits can't hold becomes the nearest number that they can.</summary>
    public static long ToLong(BigDouble amount) => (long)amount.ToDoubleUnsafe();

    /// <summary>A box of several rewards has no amount.</summary>
    public static long ReportedAmount(this Drop drop) => drop.AmountType switch
    {
        DropAmountType.Int => drop.IntAmount,
        DropAmountType.BigDouble => ToLong(drop.BigDoubleAmount),
        _ => 0,
    };

    /// <summary>
    /// Adds two numbers, but stops at the limit of a long when the true sum lies beyond it.
    /// </summary>
    public static long Add(long one, long other)
    {
        // The sum must be allowed to wrap here, even in a build that checks arithmetic, because
        // the next line detects overflow from the wrapped value.
        var sum = unchecked(one + other);
        // An XOR is negative when the signs differ, so the AND is negative only if the sum's sign
        // differs from both inputs, which means overflow. For long.MaxValue + 1 the sum wraps to
        // long.MinValue, both XORs are negative, and one is positive, so long.MaxValue is
        // returned. For 5 + -3 the sum 2 agrees with 5, and 2 is returned.
        return ((one ^ sum) & (other ^ sum)) >= 0 ? sum : one < 0 ? long.MinValue : long.MaxValue;
    }

    /// <summary>
    /// Ints widen to long without loss, so counts and levels can use it as well.
    /// </summary>
    public static string Text(long number) => number.ToString(CultureInfo.InvariantCulture);

    /// <summary>
    /// Rounds to two places and always writes both, but no zero before the point: 12.346 gives
    /// "12.35", 3 gives "3.00" and 0.5 gives ".50".
    /// </summary>
    public static string TwoDecimals(double number) => number.ToString("#.00", CultureInfo.InvariantCulture);
}
