/*
 * Adds up the Gems that come and go, by source. The constructor registers for analytics events and
 * subscribes to catches for the game's lifetime, so only what happens after it is counted. Both
 * ways end in Note, which drops other currencies, and ToString gives the sums so far.
 */
namespace Grellix.Bench;

/// <summary>Notes what pays Gems and what they are paid for, so that one sees whether a reward is worth having beside all others.</summary>
sealed class GemLog : IAnalyticsAdapter
{
    readonly Dictionary<string, long> sums = [];
    readonly CurrencyModel gems;

    public GemLog(WholeGame game)
    {
        gems = game.Get<CurrenciesModel>().Get(CurrencyKeys.HardCurrency);
        game.Get<IAnalyticsRegistration>().RegisterAdapter(this);
        World.Default.Events<HeroCollectCurrencyEventData>().Subscribe(game.Lifetime, catches =>
        {
            foreach (var one in catches) Note(one.key, "catches", (long)one.amount.ToDoubleUnsafe());
        });
    }

    public string Name => "Gems";

    public void Send(BakedAnalyticsEvent evt)
    {
        // Other events leave a null currency, which Note drops.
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
        // Amounts keep their sign: 30 and -10 from one source make 20.
        if (currency == gems.Key && amount != 0) sums[source] = sums.GetValueOrDefault(source) + amount;
    }

    /// <summary>
    /// The highest sum comes first, with its sign always shown.
    /// </summary>
    public override string ToString() => $"{gems.Amount} Gems: {string.Join(", ", sums.OrderByDescending(static pair => pair.Value).Select(static pair => $"{pair.Key} {pair.Value:+0;-0}"))}";
}
