/*
 * Keeps running totals of the player's purchases in the preferences, and converts local prices to
 * dollars for them. PylonAnalytics converts a price first and adds it only if that succeeds, so
 * the totals are in dollars throughout. Nothing is cached: each read goes to the preferences.
 */
using System.Globalization;

namespace Grellix.Framework;

/// <summary>All that the player has ever paid. It stands in the preferences and so outlasts a new game.</summary>
public sealed class PurchaseTotals
{
    const string TotalKey = "pylonStoredPurchases";
    const string CountKey = "pylonInAppPurchases";
    const string FirstKey = "pylonFirstPurchaseValue";
    const string LastDateKey = "pylonLastStoredPurchaseDate";

    public float Dollars => Preferences.Get(TotalKey, 0f);

    public int Count => Preferences.Get(CountKey, 0);

    /// <summary>
    /// After purchases of 5 and 10 dollars the total is 15, the count 2 and the first value still
    /// 5, since that is written only while it reads 0.
    /// </summary>
    public void Add(float dollars)
    {
        Preferences.Set(TotalKey, Dollars + dollars);
        if (Preferences.Get(FirstKey, 0f) == 0) Preferences.Set(FirstKey, dollars);
        // Unix seconds as text. The clock's DateTime must be of kind Utc, because DateTimeOffset
        // takes an unspecified kind for local time.
        Preferences.Set(LastDateKey, new DateTimeOffset(Clock.UtcNow).ToUnixTimeSeconds().ToString(CultureInfo.InvariantCulture));
        Preferences.Set(CountKey, Count + 1);
    }
}

/// <summary>What one unit of a currency is worth in US dollars, roughly: reports need no more.</summary>
public static class CurrencyRates
{
    static readonly Dictionary<string, float> dollars = new()
    {
        ["USD"] = 1,
        ["AUD"] = 0.66f,
        ["BRL"] = 0.18f,
        ["CAD"] = 0.73f,
        ["CHF"] = 1.13f,
        ["CNY"] = 0.14f,
        ["CZK"] = 0.043f,
        ["DKK"] = 0.145f,
        ["EUR"] = 1.08f,
        ["GBP"] = 1.27f,
        ["HUF"] = 0.0027f,
        ["INR"] = 0.012f,
        ["JPY"] = 0.0067f,
        ["KRW"] = 0.00073f,
        ["MXN"] = 0.055f,
        ["NOK"] = 0.094f,
        ["NZD"] = 0.6f,
        ["PLN"] = 0.25f,
        ["SEK"] = 0.095f,
        ["TRY"] = 0.03f,
        ["UAH"] = 0.025f,
        ["ZAR"] = 0.054f,
    };

    /// <summary>
    /// Spaces and case don't matter: 10 of " eur " gives 10 * 1.08 = 10.8. On failure the converted
    /// amount is float.MinValue, so callers must check the result before using it.
    /// </summary>
    public static bool TryConvertToDollars(float amount, string? currency, out float converted, out string error)
    {
        converted = float.MinValue;
        error = "";
        currency = (currency ?? "").Trim().ToUpperInvariant();
        // Written as a negation so that NaN is refused too; a test for amount <= 0 would let it
        // through.
        if (!(amount > 0)) error = "Error: amount must be positive";
        else if (!dollars.TryGetValue(currency, out var rate)) error = $"Error: failed to convert amount with currency - {currency}";
        else converted = amount * rate;
        return error.Length == 0;
    }
}
