/*
 * Adds up the changes of one currency by their source. Amounts arrive in two ways, as collect
 * events from World.Default and as analytics events through Send, and both end in Note, which
 * keeps a sum for each source. ToString lists these sums, largest first, behind the current
 * balance.
 */
namespace Grellix.Bench;

/// <summary>Notes what pays a currency and what it is paid for, so that one sees whether a reward is worth having beside all others, and whether hunting is.</summary>
sealed class CurrencyLog : IAnalyticsAdapter
{
    readonly Dictionary<string, long> sums = [];
    readonly CurrencyModel purse;

    public CurrencyLog(WholeGame game, string currency = CurrencyKeys.HardCurrency)
    {
        purse = game.Get<CurrenciesModel>().Get(currency);
        game.Get<IAnalyticsRegistration>().RegisterAdapter(this);
        World.Default.Events<HeroCollectCurrencyEventData>().Subscribe(game.Lifetime, catches =>
        {
            // The cast cuts off fractions, so a single amount of 0.9 becomes 0 and is not noted.
            foreach (var one in catches) Note(one.key, one.isPlayer ? "catches" : "helpers", (long)one.amount.ToDoubleUnsafe());
        });
    }

    public string Name => purse.Key;

    public void Send(BakedAnalyticsEvent evt)
    {
        // Other events give a default tuple, whose currency is null and so does not match the
        // purse's key in Note.
        var (currency, shop, reason, amount) = evt.SourceEvent switch
        {
            TransactionEvent change => (change.CurrencyName, change.ShopName, change.Reason, change.CurrencyDelta),
            IAPCurrencyTransactionEvent change => (change.CurrencyName, change.ShopName, change.Reason, change.CurrencyAmount),
            _ => default,
        };
        Note(currency, $"{shop} {reason}", amount);
    }

    public void Flush()
    {
    }

    void Note(string? currency, string source, long amount)
    {
        if (currency == purse.Key && amount != 0) sums[source] = sums.GetValueOrDefault(source) + amount;
    }

    public override string ToString() => $"{purse.Amount} {purse.Key}, {purse.Gps.ToDoubleUnsafe():0} a minute: {string.Join(", ", sums.OrderByDescending(static pair => pair.Value).Select(static pair => $"{pair.Key} {pair.Value:+0;-0}"))}";
}
