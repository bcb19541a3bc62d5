namespace Grellix.Game;

/// <summary>One of the icons into which a collected reward bursts.</summary>
public sealed class UniversalCurrencyUiDynamicData(DelayedCurrencyVisualization currency, Lifetime lifetime) : DelayedCurrencyUiDynamicData(currency, lifetime);
