using System.Numerics;

namespace Grellix.Domain;

/// <summary>Chooses whom to catch for something.</summary>
public sealed class PreyFinder(
    IWays ways, Sources sources, UnitZonesModel rings, HeroesModel heroes, ConstructionsModel constructions, FogAreasModel fog, BlastersModel blasters,
    ITemperatureMapProvider temperatures, CampfiresModel fires, ITimeService time)
{
    /// <summary>Around the middle of a ring.</summary>
    public const float RingRadius = 20;

    /// <summary>A way of such a length counts as a minute. One walks faster, but has to look for them, and comes back.</summary>
    const float WayPerMinute = 300;

    /// <summary>Below it one freezes within a trip.</summary>
    const float Cold = -25;

    /// <summary>Rings of a single unit that comes so seldom belong to guests.</summary>
    const float GuestSeconds = 100;

    /// <summary>Whoever flees costs some of the time.</summary>
    const double EscaperShare = 0.8;

    /// <summary>Who plays doesn't catch all the time.</summary>
    const double Diligence = 0.4;

    const double SecondsToAim = 0.3;

    /// <summary>Of those who fight back his hands are judged by about so many, and by a few more that he would have caught.</summary>
    const double Judged = 100, Doubt = 5;

    /// <summary>Whoever hunts some isn't sent to others for a little more, however far they have run from the middle of their ring.</summary>
    public const double BonusOfNear = 1.6;
    const float NearRing = 45;

    /// <summary>At such a distance they have to pay twice as much as those beside him, and nowhere more than so many times as much.</summary>
    const float WayOfLoad = 150;
    const double MostForWay = 3;

    /// <summary>From here his arms reach the first of them.</summary>
    public const float BesideRing = 30;

    /// <summary>He stays with them until he is so many times as far away, or none is left, or between two rings the line would change with every few steps.</summary>
    const float StaysNear = 1.5f;

    /// <summary>Who bites may cost a whole load, so harmless ones that pay nearly as much come first, unless he bears twice as many bites as he must, or knows them well.</summary>
    const double ShareOfBiters = 0.36;

    /// <summary>Whoever has caught so many of them knows how to get away, and needs only so much of that health.</summary>
    const int CatchesToKnow = 10;
    const double ShareOfKnown = 0.5;

    /// <summary>Whoever is on his way to some isn't turned round by others, unless those are so much nearer.</summary>
    const float ShareOfSought = 0.5f;

    /// <summary>Nor by others that pay only so much more.</summary>
    const double BonusOfSought = 1.3;

    /// <summary>So long he stays with those to whom he was led, whoever pays more meanwhile.</summary>
    const double SecondsToStay = 60;

    /// <summary>Nobody is sent past a herd where a mission takes no longer than so many times the least.</summary>
    const double MostOfSoonest = 2;

    /// <summary>A catch that just succeeds often fails.</summary>
    const float SafeShare = 0.8f;

    /// <summary>A herd bites so often within a few seconds.</summary>
    const int BitesToBear = 24;

    /// <summary>Whoever has just caught the last of a herd stays: the next ones are there before he has read of others.</summary>
    const float SecondsToStayFor = 3;

    /// <summary>The same kind may live in two rings. Whoever has come so much nearer to the other one is led there: he sees those already.</summary>
    UnitZoneModel? FindTwin(UnitZoneModel? last, string currency)
    {
        if (last is null) return null;
        var length = Vector3.Distance(ways.Here, last.Pos) * ShareOfSought;
        return sources.RingsOf(currency).Find(ring => ring != last && ring.UnitKey == last.UnitKey && Vector3.Distance(ways.Here, ring.Pos) is var way && way < NearRing && way < length && ring.HasActiveUnits && CanMeet(ring));
    }

    /// <summary>Until the one is empty to which he was led, he hears of the other only once he stands in it.</summary>
    bool IsTwinOf(UnitZoneModel? last, UnitZoneModel ring) =>
        last is not null && last != ring && last.UnitKey == ring.UnitKey && IsLeft(last) && IsOpen(last) && Vector3.Distance(ways.Here, ring.Pos) > RingRadius;

    /// <summary>Whoever stands beside them has the next ones at once.</summary>
    bool IsLeft(UnitZoneModel ring) => ring.HasActiveUnits || ring.SpawnTimeSeconds < SecondsToStayFor && Vector3.Distance(ways.Here, ring.Pos) < BesideRing;

    /// <summary>To whom the player was led last, for each currency, errand or mission.</summary>
    readonly Dictionary<string, UnitZoneModel> sought = [];

    /// <summary>For each errand, until when it stays with them, and how many of them he had caught when he was led there.</summary>
    readonly Dictionary<string, (GameTime Until, int Caught)> stays = [];

    /// <summary>How many of those who fight back he has caught lately, and how many his arms could have caught meanwhile.</summary>
    readonly Dictionary<string, (double Caught, double Possible)> fights = [];

    /// <summary>The ring that pays most to somebody who goes along with its units, way home included. Who bites or lives in the cold comes last until he was caught once, who could easily knock the creature out even then, and who has just done so last of all.</summary>
    /// <param name="currency">What they pay.</param>
    public (UnitZoneModel? Ring, double PerMinute) FindBest(string currency) => FindBest(sources.RingsOf(currency), ring => sources.PayOf(ring.Unit, currency));

    /// <summary>The same for a little of it: nobody goes far, so the way counts. Whoever is on his way to some goes on until others are clearly better, or a prize crosses his way: it is soon gone, and nobody saves up with it.</summary>
    /// <param name="quest">For which he needs it.</param>
    /// <param name="currency">What they pay.</param>
    /// <param name="missing">So much.</param>
    public (UnitZoneModel? Ring, double PerMinute) FindBest(string quest, string currency, double missing)
    {
        var errand = $"{quest} {currency}";
        var last = sought.GetValueOrDefault(errand);
        if (FindTwin(last, currency) is { } twin) last = sought[errand] = twin;
        var extra = heroes.LocationPlayerOrNone?.GetExtraCurrencyPercent(currency).ToDoubleUnsafe() ?? 1;
        var found = FindBest(sources.RingsOf(currency).Where(static ring => !ring.Unit.IsPrize), ring => sources.PayOf(ring.Unit, currency), missing / extra, last);
        var news = last is { HasActiveUnits: true } && Vector3.Distance(ways.Here, last.Pos) < BesideRing ? null : FindNew(currency, found.Ring); // nobody is turned round where he has just arrived
        var around = news is null && found.Ring is { } other ? FindAround(last, other, currency) : null;
        if ((found.Ring = news ?? around ?? found.Ring) is not { } best || best == last) return found;
        var isFirst = last is { Unit.WasCaught: true } && !best.Unit.WasCaught; // he may just have paid for them
        if (news is null && around is null && !isFirst && last is not null && IsThere(last, best) && CanMeet(last) && IsToStay(errand, last)) return (last, found.PerMinute);
        (sought[errand], stays[errand]) = (best, (time.Now.Add(TimeSpan.FromSeconds(SecondsToStay)), best.Unit.CaughtCount));
        return found;
    }

    /// <summary>Whoever is near them and has caught none yet is still out for them, however long that takes.</summary>
    bool IsToStay(string errand, UnitZoneModel last) => stays.TryGetValue(errand, out var stay)
        && (time.InFuture(stay.Until) || last.Unit.CaughtCount == stay.Caught && Vector3.Distance(ways.Here, last.Pos) < NearRing);

    static bool IsThere(UnitZoneModel ring, UnitZoneModel other) => ring.HasActiveUnits || ring.UnitKey != other.UnitKey && ring.SpawnTimeSeconds < SecondsToStayFor;

    /// <summary>Whoever stands among some that pay no less is left alone, however few he catches.</summary>
    UnitZoneModel? FindAround(UnitZoneModel? last, UnitZoneModel best, string currency)
    {
        var (around, most, sought) = (default(UnitZoneModel), sources.PayOf(best.Unit, currency), last is null ? 0 : sources.PayOf(last.Unit, currency));
        foreach (var ring in sources.RingsOf(currency))
        {
            if (ring.Unit.IsPrize || Vector3.Distance(ways.Here, ring.Pos) > (ring == last ? NearRing : BesideRing)) continue;
            if (ring != last && IsHard(ring)) continue;
            if (sources.PayOf(ring.Unit, currency) is var pay && pay >= most && (ring == last || pay > sought) && IsThere(ring, best) && CanMeet(ring)) (around, most) = (ring, pay);
        }

        return around;
    }

    /// <summary>Of whom he has just heard, if each of them pays more than those to whom he would go, or those are just these.</summary>
    UnitZoneModel? FindNew(string currency, UnitZoneModel? best) =>
        rings.TryGet(ways.News, out var ring) && CanMeet(ring) && (ring == best || sources.PayOf(ring.Unit, currency) > (best is null ? 0 : sources.PayOf(best.Unit, currency))) ? ring : null;

    /// <summary>The same in a single land.</summary>
    public (UnitZoneModel? Ring, double PerMinute) FindBest(string currency, string land) =>
        FindBest(sources.RingsOf(currency).Where(ring => Lands.Of(ring) == land), ring => sources.PayOf(ring.Unit, currency));

    /// <summary>The same among the harmless ones whom he has caught before.</summary>
    public (UnitZoneModel? Ring, double PerMinute) FindKnown(string currency, string land) =>
        FindBest(sources.RingsOf(currency).Where(ring => ring.Unit is { WasCaught: true } unit && unit.Damage <= BigDouble.Zero && Lands.Of(ring) == land), ring => sources.PayOf(ring.Unit, currency));

    /// <summary>They live in his land, and he can go there and catch some.</summary>
    public bool CanMeet(UnitZoneModel ring) => ring.Unit.Key != ways.Feared && !IsTooStrong(ring.Unit)
        && (IsOpen(ring) || Vector3.Distance(ways.Here, ring.Pos) < NearRing && IsLeftHere(ring)) && Lands.Of(ring) == Lands.At(ways.Here, ring.Def.location);

    /// <summary>The one that teaches most.</summary>
    public (UnitZoneModel? Ring, double PerMinute) FindTeacher() => FindBest(rings.AllValues, static ring => ring.IsMiniGameZone ? 0 : ring.Unit.Exp.ToDoubleUnsafe());

    /// <summary>The nearest of these in the land where he stands, unless so many of them take much longer there than elsewhere; or else the one where he catches most of them. Whoever could hurt him comes last here, too.</summary>
    public (UnitZoneModel? Ring, double PerMinute) FindNear(string mission, double missing, Func<UnitModel, bool> isWanted)
    {
        var here = rings.LocationValues.FindAll(ring => !ring.IsMiniGameZone && isWanted(ring.Unit) && Lands.Of(ring) == Lands.At(ways.Here, ring.Def.location));
        var soonest = here.Where(ring => IsOpen(ring) && !IsHard(ring)).Select(ring => MinutesFor(missing, ring, 1) + MinutesTo(ring)).DefaultIfEmpty(double.PositiveInfinity).Min();
        var found = (from ring in here
                     let length = ways.To(ring).Length * (sought.GetValueOrDefault(mission) == ring ? ShareOfSought : 1)
                     orderby ring.UnitKey == ways.Feared, IsHard(ring), MinutesFor(missing, ring, 1) > soonest * MostOfSoonest, length
                     select FindBest([ring], static _ => 1)).FirstOrDefault(static near => near.Ring is not null);
        if (found.Ring is not { } nearest) return FindBest(rings.AllValues, ring => !ring.IsMiniGameZone && isWanted(ring.Unit) ? 1 : 0);
        sought[mission] = nearest;
        return found;
    }

    /// <summary>Of all rings where these live the nearest in his land. None: he can meet them nowhere there.</summary>
    public UnitZoneModel? FindNearest(string unit) => rings.LocationValues.FindAll(ring => ring.UnitKey == unit && ring.HasActiveUnits && CanMeet(ring)).MinBy(ring => ways.To(ring).Length);

    /// <summary>Among whom he stands, if they pay it. None: for more of it he has to go somewhere.</summary>
    public UnitZoneModel? FindHere(string currency)
    {
        var (nearest, least) = (default(UnitZoneModel), NearRing);
        foreach (var ring in sources.RingsOf(currency))
            if (!ring.Unit.IsPrize && Vector3.Distance(ways.Here, ring.Pos) is var distance && distance < least && sources.PayOf(ring.Unit, currency) > 0 && IsLeft(ring) && CanMeet(ring)) (nearest, least) = (ring, distance);
        return nearest;
    }

    /// <summary>The nearest whom a quest wants, until none is left there. The fog comes last.</summary>
    public UnitZoneModel? FindNearest(string quest, string currency)
    {
        var (best, bestRank) = (default(UnitZoneModel), (IsEmpty: true, IsHidden: true, Length: float.PositiveInfinity));
        foreach (var ring in sources.RingsOf(currency))
        {
            if ((!ring.IsActive && ring.Unit.HuntOnlyOnQuest != quest) || ring.ManualSpawn || !ring.IsUnlocked || ring.Unit.IsTooLarge) continue;
            if (ways.To(ring) is not { IsOpen: true } way) continue;
            var length = way.Length * (sought.GetValueOrDefault(currency) == ring ? ShareOfSought : 1);
            if ((IsEmpty: !ring.HasActiveUnits, IsHidden: fog.IsCatchingLockedAtPosition(ring.Pos), length) is var rank && rank.CompareTo(bestRank) < 0) (best, bestRank) = (ring, rank);
        }

        if (best is not null) sought[currency] = best;
        return best;
    }

    /// <summary>How much of it one gets there in a minute, for as long as he likes.</summary>
    public double PerMinute(UnitZoneModel ring, double pay) => Math.Min(PerMinuteAtFirst(ring, pay), Refill(ring, pay)); // giants come one by one, and so does what grazes calmly

    static double Refill(UnitZoneModel ring, double pay) => pay * 60 / ring.SecondsForEach * Diligence;

    /// <summary>Until he has so much of it: at first all of them are there, later on he waits for others.</summary>
    double MinutesFor(double missing, UnitZoneModel ring, double pay)
    {
        var (atFirst, refill) = (PerMinuteAtFirst(ring, pay), Refill(ring, pay));
        var full = atFirst > refill ? ring.MaxUnitCount * pay / (atFirst - refill) : double.PositiveInfinity;
        return missing <= full * atFirst ? missing / atFirst : full + (missing - full * atFirst) / refill;
    }

    /// <summary>So soon he has caught so much of it, if he does nothing else: whole herds wait for him.</summary>
    public double MinutesToCatch(string currency, double amount)
    {
        var least = double.PositiveInfinity;
        foreach (var ring in sources.RingsOf(currency))
            if (sources.PayOf(ring.Unit, currency) is > 0 and var pay && IsOpen(ring)) least = Math.Min(least, MinutesFor(amount, ring, pay) * Diligence);
        return least;
    }

    double PerMinuteAtFirst(UnitZoneModel ring, double pay)
    {
        var hero = heroes.LocationPlayer;
        var catches = Math.Max(1, Math.Floor((hero.CargoSize / BigDouble.Max(ring.Unit.Size, 1)).ToDoubleUnsafe()));
        var seconds = (2 * DistanceHome(ring.Pos) / hero.MovementSpeed.ToDoubleUnsafe()) + (catches * SecondsForEach(ring.Unit, hero));
        return catches * pay / seconds * 60 * Diligence * ShareOfCaught(ring.Unit) * (ring.Unit.BehaviourType == UnitBehaviourType.escaper ? EscaperShare : 1);
    }

    static double SecondsForEach(UnitModel unit, HeroModel hero) => SecondsToAim + (unit.SecondsToCatch(hero.CatchingSpeed) / hero.RodsCount.ToDoubleUnsafe());

    /// <summary>He fights them. Whoever runs past them, or has to rest again and again, catches far fewer than his arms could, and had better hunt others.</summary>
    /// <param name="unit">Who fights back.</param>
    /// <param name="seconds">Since he was last told of them.</param>
    /// <param name="caught">So many meanwhile.</param>
    public void Judge(UnitModel unit, double seconds, int caught)
    {
        var (before, possible) = fights.GetValueOrDefault(unit.Key);
        var kept = possible > Judged ? 0.5 : 1;
        fights[unit.Key] = ((before * kept) + caught, (possible * kept) + (seconds / SecondsForEach(unit, heroes.LocationPlayer)));
    }

    double ShareOfCaught(UnitModel unit) => fights.TryGetValue(unit.Key, out var fight) ? Math.Min((fight.Caught + Doubt) / (fight.Possible + Doubt), 1) : 1;

    (UnitZoneModel? Ring, double PerMinute) FindBest(IEnumerable<UnitZoneModel> candidates, Func<UnitZoneModel, double> payOf, double missing = double.PositiveInfinity, UnitZoneModel? last = null)
    {
        var (best, bestRank, most, mostRank) = (default(UnitZoneModel), (IsSafe: false, IsEasy: false, PerMinute: 0.0), 0.0, (IsSafe: false, IsEasy: false, PerMinute: 0.0));
        foreach (var ring in candidates)
        {
            if (payOf(ring) is not (> 0 and var pay) || IsTwinOf(last, ring)) continue;
            var (isNear, isOpen) = (Vector3.Distance(ways.Here, ring.Pos) < NearRing * (ring == last && ring.HasActiveUnits ? StaysNear : 1), IsOpen(ring));
            if (!isOpen && !(isNear && IsLeftHere(ring))) continue;
            var share = ring.Unit.Damage > BigDouble.Zero ? Math.Min((IsKnown(ring.Unit) ? 1 : ShareOfBiters) * Bearing(ring.Unit), 1) : 1;
            var perMinute = PerMinute(ring, pay);
            var rank = (IsSafe: ring.UnitKey != ways.Feared, IsEasy: !IsHard(ring), PerMinute: perMinute * share);
            if (isOpen && rank.CompareTo(mostRank) > 0) (most, mostRank) = (perMinute, rank); // the same wherever he stands, or a goal would come and go with each step
            if (isNear) rank.PerMinute *= BonusOfNear;
            if (double.IsFinite(missing) && MinutesFor(missing, ring, pay) / share is var minutes) rank.PerMinute = missing / (isNear ? minutes : WithWay(minutes, ways.To(ring).Length));
            if (ring == last) rank.PerMinute *= BonusOfSought;
            if (rank.CompareTo(bestRank) > 0) (best, bestRank) = (ring, rank);
        }

        return (best, most);
    }

    /// <summary>However much he needs: each load is worth only so long a way, unless they pay far more than those around him.</summary>
    static double WithWay(double minutes, float length) => Math.Max(minutes * Math.Clamp(1 + length / WayOfLoad, BonusOfNear, MostForWay), minutes + length / WayPerMinute);

    double MinutesTo(UnitZoneModel ring) => ways.To(ring).Length / WayPerMinute;

    /// <summary>He can go there and catch somebody. Guests aren't counted on, nor is anybody sent into the cold for a few that are soon gone.</summary>
    public bool IsOpen(UnitZoneModel ring) => !ring.IsGlobalCleared && !(ring.HasGlobalCooldown && IsCold(ring.Pos)) && CanHuntIn(ring);

    /// <summary>Those few count for whoever is there already, until he has caught the last one.</summary>
    bool IsLeftHere(UnitZoneModel ring) => ring is { HasGlobalCooldown: true, ActiveUnitCount: > 0 } && CanHuntIn(ring);

    bool CanHuntIn(UnitZoneModel ring) => ring is { IsActive: true, IsUnlocked: true, ManualSpawn: false } && !IsForGuests(ring) && !ring.Unit.IsHuntOnlyOnQuest && CanCatch(ring.Unit)
        && ways.To(ring).IsOpen && !fog.IsCatchingLockedAtPosition(ring.Pos);

    bool IsHard(UnitZoneModel ring) => IsTooStrong(ring.Unit) || !ring.Unit.WasCaught && (ring.Unit.Damage > BigDouble.Zero || IsCold(ring.Pos));

    public bool IsTooStrong(UnitModel unit) => unit.Damage > BigDouble.Zero && Bearing(unit) < 1;

    /// <summary>With so much of it he bears them.</summary>
    public BigDouble HealthFor(UnitModel unit) => heroes.LocationPlayer.Health / Bearing(unit);

    static bool IsKnown(UnitModel unit) => unit.CaughtCount >= CatchesToKnow;

    /// <summary>So many times as much as he must he bears of those who bite.</summary>
    double Bearing(UnitModel unit)
    {
        var hero = heroes.LocationPlayer;
        var bites = unit.Damage * BitesToBear * (IsKnown(unit) ? ShareOfKnown : 1);
        return (hero.Health * (unit.IgnoreDamageResist ? 1 : BigDouble.Max(hero.UnitDamageResistPercent, 1)) / bites).ToDoubleUnsafe();
    }

    bool IsCold(Vector3 place)
    {
        if (temperatures.GetTemperature(place) >= Cold) return false;
        foreach (var fire in fires.Values)
            if (fire.Construction.Lvl > 0 && Vector3.Distance(fire.Construction.Pos, place) < fire.HeatRadius.ToFloatUnsafe()) return false;
        return true;
    }

    static bool IsForGuests(UnitZoneModel ring) => !string.IsNullOrEmpty(ring.Unit.SpecialWorldPointerTemplate) || (ring.MaxUnitCount < 2 && ring.SpawnTimeSeconds > GuestSeconds);

    bool CanCatch(UnitModel unit) => !unit.IsTooLarge
        && (!unit.HasMaxCatchingTime || unit.SecondsToCatch(heroes.LocationPlayer.CatchingSpeed) <= SafeShare * unit.MaxCatchTimeSeconds)
        && !IsShielded(unit);

    /// <summary>Nothing that he has breaks its shell.</summary>
    public bool IsShielded(UnitModel unit) => unit.MaxArmor > BigDouble.Zero && !blasters.Values.Any(static blaster => blaster.AttacksCount > BigDouble.Zero);

    float DistanceHome(Vector3 place)
    {
        var least = float.PositiveInfinity;
        foreach (var building in constructions.LocationValues)
            if (building is { IsHomeBuilding: true, IsActive: true, Lvl: > 0 }) least = MathF.Min(least, Vector3.Distance(building.Pos, place));
        return float.IsFinite(least) ? least : 0;
    }
}
