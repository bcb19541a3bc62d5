namespace Grellix.Game;

/// <summary>A coin on its way to a counter. Only when it has arrived the counter shows what it is worth.</summary>
public class DelayedCurrencyUiDynamicData(DelayedCurrencyVisualization currency, Lifetime lifetime) : IPlayedUiDynamicData
{
    readonly Atom<bool> isPlayed = new(lifetime, false);

    public Lifetime Lifetime => lifetime;

    public DelayedCurrencyVisualization Currency => currency;

    public bool IsPlayed { get => isPlayed.Value; set => isPlayed.Value = value; }
}
