namespace Grellix.Domain;

/// <summary>What comes next on the way to the planets of the open sky.</summary>
public sealed class Flights(Lifetime lifetime, IWays ways, MinigameEventsModel skies, TimedEventsModel events, CurrenciesModel currencies, HeroesModel heroes, Sources sources, ConstructionsModel constructions, LocationsModel locations)
{
    readonly TicketWait tickets = new(lifetime, () => skies.TryFindActive(out var sky) ? sky : null, currencies, heroes, sources);

    /// <summary>A Comet that has landed, if the player is in its land and the next flight needs it.</summary>
    public NextStep? FindComet(string quest) =>
        RingOfComets is { HasActiveUnits: true } ring && Lands.At(ring.Pos, ring.Def.location) == Lands.At(ways.Here, locations.Current.Key) && ways.To(ring.Pos, PreyFinder.RingRadius, ring.Def.location) is { IsOpen: true, Door: null }
            ? new(StepKind.Sky, quest, ring.UnitKey) { Task = new(StepTexts.COMET), Hint = new(StepTexts.TICKETS, "", tickets.Missing), Icon = ring.UnitKey, Place = StepFinder.PlaceOf(ring) } : null;

    /// <summary>For whoever has nothing else to do: the flight itself, or the place where Comets land.</summary>
    public NextStep? FindAny()
    {
        if (FindComet("") is { } comet) return comet;
        if (!skies.TryFindActive(out var sky) || sky.GalaxyConquered || events.Get(sky.TimedEventKey).Construction is not { Length: > 0 } key || !constructions.TryGet(key, out var pad)) return null;
        var (place, isReady) = (StepFinder.PlaceOf(pad), tickets.Missing == 0);
        return ways.To(place.Position, place.Radius, place.Location).IsOpen
            ? new(StepKind.Sky, "", key) { Task = new(isReady ? StepTexts.FLY : StepTexts.COMETS), Hint = isReady ? default : new(StepTexts.TICKETS, "", tickets.Missing), Icon = key, Place = place } : null;
    }

    UnitZoneModel? RingOfComets => tickets.Missing > 0 && skies.TryFindActive(out var sky) && sky.NextPlanet is { } next ? sources.RingsOf(next.costCurrency).Find(static ring => ring.IsActive) : null;
}
