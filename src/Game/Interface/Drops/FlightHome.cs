using System.Numerics;

namespace Grellix.Game;

/// <summary>What was collected with a button flies to the counters over the place. They rise when it has landed.</summary>
static class FlightHome
{
    const int MostIcons = 12;
    const float Seconds = 0.8f, SecondsUntilPageIsGone = 0.2f;

    public static void Start(World world, CurrenciesModel currencies, IEnumerable<Drop> drops)
    {
        foreach (var same in drops.Where(static drop => drop.ItemTypeIs("currency") && drop.AmountTypeIs(DropAmountType.BigDouble)).GroupBy(static drop => drop.ItemKey))
            if (currencies.TryGet(same.Key, out var currency))
                Fly(world, currency.AddAnimatedCurrency(same.Select(static drop => drop.BigDoubleAmount).Sum())).Forget();
    }

    static async Task Fly(World world, DelayedCurrencyVisualization gain)
    {
        await Wait.UnscaledSeconds(SecondsUntilPageIsGone);
        if (MainMenuWidget.GlobalKey.Current?.CurrenciesRegistry.TryGet(gain.Key, out var counter) != true)
        {
            gain.Dispose();
            return;
        }

        var middle = ScreenLayers.Size / 2;
        var icons = (int)Math.Clamp(gain.Amount.ToFloatUnsafe(), 1, MostIcons);
        CurrencyFeedbackUI.ShowAt(middle * new Vector2(1, 0.8f), middle + new Vector2(counter.X, -counter.Y) * Placing.UnitsPerWorld, Seconds, icons, gain.Key, Land);

        void Land()
        {
            gain.Dispose();
            world.Get<ISoundEffectService>().PlayOneShot(SoundKeys.IconLanded);
            world.PublishNextFrame(new DelayedCurrencyReceivedEventData(gain.Key, gain.Category, gain.Amount));
        }
    }
}
