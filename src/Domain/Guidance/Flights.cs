using System.Numerics;

namespace Grellix.Domain;

/// <summary>What comes next on the way to the planets of the open sky.</summary>
public sealed class Flights(
    Lifetime lifetime, IWays ways, Surroundings surroundings, Sources sources, PreyFinder prey, Tomorrow tomorrow, MinigameEventsModel skies, TimedEventsModel events,
    CurrenciesModel currencies, HeroesModel heroes, ConstructionsModel constructions, LocationsModel locations, LookupCollection<MinigameDef> planets, GameData gameData)
{
    /// <summary>So long the line leads to the first flight. Its button stays.</summary>
    const double SecondsToSetOut = 180;

    readonly TicketWait tickets = new(lifetime, () => skies.TryFindActive(out var sky) ? sky : null, currencies, heroes, sources);

    /// <summary>What he was out for when the first flight was thought of last, and since when the line leads there.</summary>
    (string Quest, string? First)? errand;
    double? invitedAt;

    /// <summary>For whoever has never flown and sets out for a new goal: it costs nothing, and nobody knows yet what the launch pad is for. Whoever is in a newer land isn't called back for it.</summary>
    public NextStep? FindFirst(NextStep step)
    {
        var isNew = errand != (errand = (step.Quest, step.Before?.Key));
        if (gameData.HasSeenMinigameTutorial.Value || tickets.Missing > 0 || Lands.OfGoal(surroundings.Land) != Lands.Home || ToPad() is not { } flight) return null;
        if (isNew) invitedAt ??= Clock.Time;
        return Clock.Time < invitedAt + SecondsToSetOut ? flight : null;
    }

    /// <summary>A Comet that has landed while the next flight needs it, or the flight itself.</summary>
    /// <param name="isNear">He leaves no land for a Comet.</param>
    public NextStep? FindReady(bool isNear = false) => RingOfComets is { } ring ? isNear && !IsNear(ring) ? null : ToComet(ring) : tickets.Missing == 0 ? ToPad() : null;

    /// <summary>For whoever has nothing else to do: the next Comet, or what tomorrow brings. Until then he earns what is paid in his land.</summary>
    public NextStep? FindNext()
    {
        if (!HasPad) return null;
        var land = surroundings.Land;
        foreach (var currency in LoadModel.Everyday)
            if (prey.FindBest(currency, land).Ring is { } ring) return Until(FindNearest(ring, currency), currency);
        return prey.FindBest(CurrencyKeys.Money).Ring is { } best ? Until(best, CurrencyKeys.Money) : null;

        // At a border nobody is called from a herd to another one of the same kind.
        UnitZoneModel FindNearest(UnitZoneModel best, string currency) => sources.RingsOf(currency)
            .Where(ring => ring.UnitKey == best.UnitKey && prey.IsOpen(ring)).MinBy(ring => Vector3.Distance(ring.Pos, ways.Here)) ?? best;

        NextStep Until(UnitZoneModel ring, string currency) => new(StepKind.Sky, "", ring.UnitKey)
        {
            Task = tickets.Missing > 0 ? new(StepTexts.COMETS) : tomorrow.Words,
            Hint = new(StepTexts.UNTIL_THEN, currency),
            Icon = ring.UnitKey,
            Place = StepFinder.PlaceOf(ring),
        };
    }

    /// <summary>To the planet at whose end a giant waits: now, or once its sky opens. Nothing if he lives elsewhere. A sky that is won makes room for the next one, so until then nobody can say on which day that comes.</summary>
    public NextStep? FindTo(string giant)
    {
        if (skies.AllValues.FirstOrDefault(sky => sky.Planets.Exists(planet => planets.Get(planet.planet).finalBossKey == giant)) is not { } home) return null;
        if (!skies.TryFindActive(out var open) || open.GalaxyConquered) return FindNext() is { } next ? next with { Wait = tomorrow.SkyOf(home.TimedEventKey) } : null;
        if (open != home)
        {
            var opens = tomorrow.DaysTo(home.TimedEventKey) is null ? tomorrow.SkyOf(home.TimedEventKey) : new(StepTexts.AFTER_SKY, open.TimedEventKey);
            return FindNext() is { } other ? other with { Wait = opens } : null;
        }

        return (FindReady() ?? FindNext()) is { } step ? tickets.Missing > 0 ? step with { Wait = new(StepTexts.CATCH_COMETS, "", tickets.Missing) } : step : null;
    }

    bool IsNear(UnitZoneModel ring) => Lands.Of(ring) == surroundings.Land && ways.To(ring).Door is null;

    bool HasPad => events.Values.Exists(one => skies.GetByEventKey(one.Key) is not null && constructions.TryGet(one.Construction ?? "", out var pad) && pad.IsActive);

    NextStep ToComet(UnitZoneModel ring) =>
        new(StepKind.Sky, "", ring.UnitKey) { Task = new(StepTexts.COMET), Hint = new(StepTexts.TICKETS, "", tickets.Missing), Icon = ring.UnitKey, Place = StepFinder.PlaceOf(ring) };

    NextStep? ToPad()
    {
        if (!skies.TryFindActive(out var sky) || sky.NextPlanet is not { } next) return null;
        if (events.Get(sky.TimedEventKey).Construction is not { Length: > 0 } key || !constructions.TryGet(key, out var pad)) return null;
        var place = StepFinder.PlaceOf(pad);
        if (!ways.To(place).IsOpen) return null;
        var step = new NextStep(StepKind.Sky, "", key) { Task = new(StepTexts.FLY, next.planet), Icon = key };
        return locations.Current.IsMain ? step with { Hint = new(gameData.HasSeenMinigameTutorial.Value ? StepTexts.FROM_HERE : StepTexts.IN_CAPSULE) } : step with { Place = place }; // nobody goes to the pad to fly: a tap on the line is enough
    }

    /// <summary>Where one has landed, if there is a way.</summary>
    UnitZoneModel? RingOfComets => tickets.Missing > 0 && skies.TryFindActive(out var sky) && sky.NextPlanet is { } next
        ? sources.RingsOf(next.costCurrency).Find(ring => ring is { IsActive: true, HasActiveUnits: true } && ways.To(ring).IsOpen) : null;
}
