namespace Grellix.Domain;

/// <summary>What the next flight of a sky still lacks, and when somebody lands who brings it.</summary>
public sealed class TicketWait(Lifetime lifetime, Func<MinigameEventModel?> sky, CurrenciesModel currencies, HeroesModel heroes, Sources sources)
{
    readonly Computed<int> missing = new(lifetime, () =>
        sky()?.NextPlanet is { } next ? BigDouble.Max(next.cost - currencies.Get(next.costCurrency).Amount - heroes.CarriedHome(next.costCurrency), BigDouble.Zero).RoundToIntUnsafe() : 0);

    readonly Computed<bool> isCarrying = new(lifetime, () => sky()?.NextPlanet is { } next && heroes.CarriedHome(next.costCurrency) > BigDouble.Zero);

    readonly Computed<int> seconds = new(lifetime, () =>
        sky()?.NextPlanet is { } next && sources.RingsOf(next.costCurrency).Find(static ring => ring.IsActive) is { } ring ? (int)Math.Ceiling(ring.SecondsToSpawn) : 0);

    public int Missing => missing.Value;

    /// <summary>Some are in the load. They count at the launch pad.</summary>
    public bool IsCarrying => isCarrying.Value;

    /// <summary>0: one is there.</summary>
    public int Seconds => seconds.Value;
}
