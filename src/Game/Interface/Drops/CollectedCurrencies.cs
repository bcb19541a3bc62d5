namespace Grellix.Game;

/// <summary>
/// The currencies of one opened reward on their way to the counters, which rise as the icons land. However its screen
/// ends, nothing stays held back.
/// </summary>
public sealed class CollectedCurrencies : IDisposable
{
    const int AmountPerIcon = 2, MostIcons = 35;

    /// <summary>By then an icon has landed, whatever became of it.</summary>
    const float LongestFlight = 5;

    readonly World world;
    readonly UiDynamicContext context;
    readonly LifetimeController lifetime = new();
    readonly List<DelayedCurrencyVisualization> held = [];
    readonly List<UniversalCurrencyUiDynamicData> icons = [];
    readonly double end = Clock.UnscaledTime + LongestFlight;

    public CollectedCurrencies(World world, UiDynamicContext context, CurrenciesModel currencies, IEnumerable<Drop> drops)
    {
        (this.world, this.context) = (world, context);
        var collected = drops.Where(drop => drop.ItemTypeIs("currency") && drop.AmountTypeIs(DropAmountType.BigDouble) && currencies.TryGet(drop.ItemKey, out _));
        foreach (var same in collected.GroupBy(static drop => drop.ItemKey!))
        {
            Keys.Add(same.Key);
            Hold(currencies.Get(same.Key), same.Select(static drop => drop.BigDoubleAmount).Sum());
        }
    }

    /// <summary>Each currency once, in the order of the reward.</summary>
    public List<string> Keys { get; } = [];

    /// <summary>How many icons are in the air.</summary>
    public int Flying => icons.Count;

    /// <summary>Whether everything has landed. Each one that has lets its counter rise.</summary>
    public bool HaveLanded
    {
        get
        {
            var isOver = Clock.UnscaledTime >= end;
            for (var i = icons.Count - 1; i >= 0; i--)
                if (icons[i].IsPlayed || isOver)
                    Land(i);
            return held.TrueForAll(one => one.IsDisposed || isOver);
        }
    }

    /// <summary>Its screen is there: the icons start.</summary>
    public void Start()
    {
        foreach (var amount in held)
        {
            if (amount.HasWorldEffect) world.PublishNextFrame(new SpawnWorldCurrencyEffectRequestedEvent(amount));
            else icons.Add(new UniversalCurrencyUiDynamicData(amount, lifetime.Lifetime));
        }

        foreach (var icon in icons) context.Add(icon);
    }

    public bool Has(UniversalCurrencyUiDynamicData icon) => icons.Contains(icon);

    public void Dispose()
    {
        while (icons.Count > 0) Land(icons.Count - 1);
        foreach (var amount in held) amount.Dispose();
        lifetime.End();
    }

    void Hold(CurrencyModel currency, BigDouble total)
    {
        if (!string.IsNullOrEmpty(currency.WorldEffectTemplate))
        {
            var whole = currency.AddAnimatedCurrency(total);
            whole.HasWorldEffect = true;
            held.Add(whole);
            return;
        }

        foreach (var piece in total.CutForIcons(AmountPerIcon, MostIcons)) held.Add(currency.AddAnimatedCurrency(piece));
    }

    void Land(int index)
    {
        var icon = icons[index];
        icons.RemoveAt(index);
        context.Remove(icon);
        icon.Currency.Dispose();
    }
}
