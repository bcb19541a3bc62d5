using System.Numerics;

namespace Grellix.Game;

/// <summary>
/// Whoever stays where he is, be it to read a page, is soon noticed from farther away than his tentacles reach: those that flee keep away from him until he takes
/// a few steps, and new ones come out beyond. Calm ones come to him, but no longer than they bring him <see cref="ShareOfHunting"/>: then they keep away, too.
/// So standing never pays like hunting, however long and strong his arms are.
/// </summary>
public sealed class LoiteringSystem(World world, UnitsModel units, CurrenciesModel currencies, FogAreasModel fog) : GameSystem
{
    /// <summary>Of what his hunting brings, rest brings so much.</summary>
    const double ShareOfHunting = 0.3;

    /// <summary>They forget what he has caught beyond that, or how long he has caught nobody.</summary>
    const double MostAhead = 30, MostBehind = 2;

    /// <summary>Whoever has gone no farther for so long stays there, however much he fidgets.</summary>
    const double SecondsUntilNoticed = 3;

    /// <summary>Whoever only rests elsewhere and comes back to his spot is still known there, and noticed sooner.</summary>
    const double SecondsKnown = 30, SecondsUntilKnown = 0.5;

    /// <summary>Who has gone no farther is still where he was. Whoever is fast gets farther with a tap to and fro.</summary>
    const float FewSteps = 6, SecondsOfTap = 0.15f;

    /// <summary>Who looks no farther around himself is calm, and doesn't notice him. So a land can keep a herd for those who rest.</summary>
    const float LeastAttention = 8;

    /// <summary>Who is caught sooner is the first prey, and always there for him.</summary>
    const float SecondsOfCalm = 1;

    /// <summary>So near to him who is calm comes, as a share of where others would run away.</summary>
    const float CuriousShare = 0.6f;

    const float BeyondReach = 1.2f, WidestShore = 2, FarthestGroundOfHome = 100;

    /// <summary>Longer taps lead farther, and always back: so long he runs from their middle to one side, the middle is that of about so many seconds, and then it soon shows.</summary>
    const float SecondsToSide = 0.23f, SecondsOfTaps = 0.7f;
    const double SecondsOfTapping = 2;

    /// <summary>Whoever goes in small steps, and looks between them, doesn't stand.</summary>
    const double SecondsBetweenSteps = 1.1;

    /// <summary>Whoever hunts stops for shorter moments.</summary>
    const double SecondsToStand = 0.5;

    /// <summary>Whoever stops for so long while he holds a prize does something else. It takes longer to catch.</summary>
    const double SecondsToForget = 2;

    /// <summary>Who hunts on a planet stops for no longer.</summary>
    const double SecondsBeforeGiant = 1.5;

    /// <summary>Who only slides on ice stands, too.</summary>
    const float LeastSpeed = 1;

    /// <summary>So long after each few steps he still comes running.</summary>
    const double SecondsOfRush = 0.7;

    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly EventStream<FogAreaCellUnlockedEvent> cleared = world.Events<FogAreaCellUnlockedEvent>();
    readonly EventStream<UnitCatchEvent> catches = world.Events<UnitCatchEvent>();
    Vector3 spot, middle;
    double since, movedAt, tapsSince;

    /// <summary>So many seconds he would have to hunt for what rest has brought him beyond its share.</summary>
    double ahead;

    /// <summary>Where he has stood before, the last one first: between two visits he may stand somewhere to rest.</summary>
    (Vector3 Place, double LeftAt) last = (default, double.NegativeInfinity), lastButOne = (default, double.NegativeInfinity);

    /// <summary>From so far away he is noticed at least. 0: he moves.</summary>
    public float Radius { get; private set; }

    /// <summary>He is noticed, and goes nowhere either: whoever runs in circles has earned what he holds.</summary>
    public bool IsStanding { get; private set; }

    /// <summary>He has stood here before, and since then only where he has rested: whoever hurts him now needn't wait until he stands again.</summary>
    public bool IsBack { get; private set; }

    /// <summary>He doesn't even look after what only time would free.</summary>
    public bool HasForgotten { get; private set; }

    /// <summary>Long enough that a giant hits him well, wherever that is.</summary>
    public bool HasStopped => Clock.Time > movedAt + SecondsBeforeGiant;

    /// <summary>So long that it is no look between two runs any more.</summary>
    public bool HasStoodLong => Clock.Time > movedAt + SecondsUntilNoticed;

    /// <summary>He moves, but gets nowhere.</summary>
    public bool IsFidgeting { get; private set; }

    /// <summary>He takes no step.</summary>
    public bool IsResting => Clock.Time > movedAt + SecondsToStand;

    /// <summary>He comes running, or did so just now.</summary>
    public bool IsRushing => Clock.Time < since + SecondsOfRush;

    public override void Update(float dt)
    {
        var rests = Radius > 0 || IsResting;
        (Radius, IsStanding, IsBack, HasForgotten, IsFidgeting) = (0, false, false, false, false);
        if (!players.TryFirst(out var player) || player.Get<HeroComponent>() is not { active: true } hero) return;
        if (hero.velocity.LengthSquared() > LeastSpeed * LeastSpeed) movedAt = Clock.Time;
        if (hero.model.IsMinigamePlayer) return;
        ahead = Math.Max(ahead - dt * (rests ? ShareOfHunting : 1), -MostBehind);
        if (rests) CountCatches(hero.model);
        HasForgotten = Clock.Time > movedAt + SecondsToForget;
        var place = hero.position with { Y = 0 };
        if (!cleared.IsEmpty) since = tapsSince = movedAt = Clock.Time; // those behind the fog see him for the first time
        var speed = hero.model.MovementSpeed.ToFloatUnsafe();
        if (Vector3.Distance(place, spot) > MathF.Max(FewSteps, speed * SecondsOfTap))
        {
            if (Clock.Time > since + SecondsUntilNoticed) (last, lastButOne) = ((spot, Clock.Time), last);
            (spot, since) = (place, Clock.Time);
        }

        middle = Vector3.Lerp(middle, place, MathF.Min(dt / SecondsOfTaps, 1));
        var isStill = Clock.Time > movedAt + SecondsBetweenSteps;
        if (isStill || Vector3.Distance(place, middle) > speed * SecondsToSide) tapsSince = Clock.Time;
        IsFidgeting = Clock.Time > since + SecondsUntilNoticed || Clock.Time > tapsSince + SecondsOfTapping;
        var isBack = IsKnown(lastButOne, place);
        if (!IsFidgeting && !((isBack || IsKnown(last, place)) && Clock.Time > since + SecondsUntilKnown)) return;
        IsBack = isBack && Clock.Time > since + SecondsUntilKnown;
        (Radius, IsStanding) = (hero.model.CatchingRadius.ToFloatUnsafe() * BeyondReach, IsFidgeting || isStill);
    }

    void CountCatches(HeroModel hero)
    {
        foreach (var one in catches)
            if (one.heroGuid == hero.Guid && units.Get(one.unitKey) is { IgnoreInGps: false } unit) ahead = Math.Min(ahead + SecondsToEarn(hero, unit), MostAhead);
    }

    /// <summary>By what it pays best.</summary>
    double SecondsToEarn(HeroModel hero, UnitModel unit)
    {
        var most = 0.0;
        foreach (var (key, amount) in unit.CurrentCost)
            if (currencies.Get(key).EarnedAtBest is var perMinute && perMinute > BigDouble.Zero) most = Math.Max(most, (amount * hero.GetExtraCurrencyPercent(key) * 60 / perMinute).ToDoubleUnsafe());
        return most;
    }

    static bool IsKnown((Vector3 Place, double LeftAt) old, Vector3 place) => Clock.Time < old.LeftAt + SecondsKnown && Vector3.DistanceSquared(place, old.Place) < FewSteps * FewSteps;

    /// <summary>From so far away somebody runs from him because of that.</summary>
    public float RadiusFor(UnitModel unit) => IsNoticedBy(unit) ? Radius : 0;

    public bool IsNoticedBy(UnitModel unit) => unit.BehaviourType == UnitBehaviourType.escaper && unit.DetectionRadius >= LeastAttention;

    /// <summary>He stands, and they flee from him: neither his grip nor that they don't know him yet slows them down. Calm ones run as ever.</summary>
    public bool IsStandingAmong(UnitModel unit) => IsStanding && IsNoticedBy(unit);

    /// <summary>Whether new ones come out where he isn't, and none strolls to him.</summary>
    public bool IsAvoidedBy(UnitModel unit) => IsNoticedBy(unit) || ((ahead > 0 || unit.IgnoreInGps) && IsCalm(unit));

    static bool IsCalm(UnitModel unit) => unit.BehaviourType == UnitBehaviourType.escaper || (unit.BehaviourType == UnitBehaviourType.normal && unit.Def.minCatchTimeSeconds >= SecondsOfCalm);

    /// <summary>Those that let him rest are curious: whoever would graze near him comes within his reach, also if he only stands beside their ring.</summary>
    public void Lure(UnitModel unit, ref Vector3 place)
    {
        if (Radius <= 0 || unit.BehaviourType != UnitBehaviourType.escaper || unit.DetectionRadius <= 0 || IsAvoidedBy(unit) || App.Current.Navigator is { Count: > 1 }) return; // behind a page nobody is caught, and they would pile up
        var (way, near) = ((place - spot) with { Y = 0 }, Radius * CuriousShare);
        if (way.Length() is var length && length > near && length < Radius * 2) place = spot + way * (near / length);
    }

    /// <summary>In fog nobody sees him: whoever clears it finds the herd there.</summary>
    public bool Reaches(Vector3 place) => Vector3.DistanceSquared(place with { Y = 0 }, spot) < Radius * Radius && !fog.IsCatchingLockedAtPosition(place);

    /// <summary>Moves a place to where he isn't.</summary>
    /// <returns>Whether there is one on the same land.</returns>
    public bool KeepAway(Vector3 home, ref Vector3 place)
    {
        if (!Reaches(place)) return true;
        place = spot + Maths.Direction((place - spot) with { Y = 0 }) * Radius;
        return world.Ground.PieceAt(place, WidestShore) is >= 0 and var piece && piece == world.Ground.PieceAt(home, FarthestGroundOfHome);
    }
}
