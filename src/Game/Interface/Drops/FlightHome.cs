using System.Numerics;

namespace Grellix.Game;

/// <summary>What was collected with a button flies to its counters: those of the page that is open, or over the place. They rise when it has landed.</summary>
static class FlightHome
{
    const int MostIcons = 12;
    const float Seconds = 0.8f, SecondsUntilPageIsGone = 0.2f;

    /// <param name="world">Hears what has landed.</param>
    /// <param name="currencies">All of them.</param>
    /// <param name="drops">What is no currency stays behind.</param>
    /// <param name="from">Where it lay. None: on a page of its own, which closes now.</param>
    public static void Start(World world, CurrenciesModel currencies, IEnumerable<Drop> drops, Vector2? from = null)
    {
        foreach (var same in drops.Where(static drop => drop.ItemTypeIs("currency") && drop.AmountTypeIs(DropAmountType.BigDouble)).GroupBy(static drop => drop.ItemKey))
            if (currencies.TryGet(same.Key, out var currency)) Start(world, currency, same.Select(static drop => drop.BigDoubleAmount).Sum(), from);
    }

    public static void Start(World world, CurrencyModel currency, BigDouble gain, Vector2? from) => Fly(world, currency.AddAnimatedCurrency(gain), from).Forget();

    static async Task Fly(World world, DelayedCurrencyVisualization gain, Vector2? from)
    {
        await Wait.UnscaledSeconds(SecondsUntilPageIsGone); // by then a first one has its counter, too
        var isOnPage = CurrencyView.Counters.TryGet(gain.Key, out _);
        if (!FindCounter(gain.Key, out var goal))
        {
            gain.Dispose();
            return;
        }

        var middle = ScreenLayers.Size / 2;
        var icons = (int)Math.Clamp(gain.Amount.ToFloatUnsafe(), 1, MostIcons);
        CurrencyFeedbackUI.ShowAt(from ?? middle * new Vector2(1, 0.8f), () => FindCounter(gain.Key, out var now) ? goal = now : goal, Seconds, icons, gain.Key, Land);

        void Land()
        {
            gain.Dispose();
            if (!isOnPage && App.Current.Navigator is { Count: > 1 }) CurrencyFeedbackUI.Say(gain.Key, gain.Amount); // a page covers the counter
            world.Get<ISoundEffectService>().PlayOneShot(SoundKeys.IconLanded);
            world.PublishNextFrame(new DelayedCurrencyReceivedEventData(gain.Key, gain.Category, gain.Amount));
        }
    }

    /// <summary>With the next goal the counters at the top change, and others stand where it was.</summary>
    static bool FindCounter(string currency, out Vector2 place)
    {
        var isFound = CurrencyView.Counters.TryGet(currency, out var counter) || MainMenuWidget.GlobalKey.Current?.CurrenciesRegistry.TryGet(currency, out counter) == true;
        place = ScreenLayers.Size / 2 + new Vector2(counter.X, -counter.Y) * Placing.UnitsPerWorld;
        return isFound;
    }
}
