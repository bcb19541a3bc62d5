using System.Numerics;

namespace Grellix.Game;

/// <summary>Whether the player's creature stays where it is, be it to read a page, or only fidgets there. So nobody lives from standing on red ground or among herds.</summary>
public sealed class LoiteringSystem(World world) : GameSystem
{
    /// <summary>Whoever has gone no farther for so long stays there, however much he fidgets.</summary>
    const double SecondsUntilNoticed = 3;

    /// <summary>Whoever only rests elsewhere and comes back to his spot is still known there, and noticed sooner.</summary>
    const double SecondsKnown = 30, SecondsUntilKnown = 0.5;

    /// <summary>Who has gone no farther is still where he was. Whoever is fast gets farther with a tap to and fro.</summary>
    const float FewSteps = 6, SecondsOfTap = 0.15f;

    const float BeyondReach = 1.2f;

    /// <summary>Longer taps lead farther, and always back: so long he runs from their middle to one side, the middle is that of about so many seconds, and then it soon shows.</summary>
    const float SecondsToSide = 0.23f, SecondsOfTaps = 0.7f;
    const double SecondsOfTapping = 2;

    /// <summary>Whoever goes in small steps, and looks between them, doesn't stand.</summary>
    const double SecondsBetweenSteps = 1.1, SecondsOfPause = 1.2;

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

    /// <summary>Whoever turns the same way all the time runs in a circle. So much of it counts, the older the less, and so wide it must be at least: as far as he runs in that many seconds.</summary>
    const float SecondsOfCircle = 1.5f, LeastCircle = 0.05f;

    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly EventStream<FogAreaCellUnlockedEvent> cleared = world.Events<FogAreaCellUnlockedEvent>();
    Vector3 middle;

    /// <summary>Where he was when he last went a few steps.</summary>
    Vector3 start;
    double since, movedAt, tapsSince;

    /// <summary>The area that his way goes round, to the left or to the right. Whoever taps to and fro goes round none.</summary>
    float circled;
    Vector3 lastPlace;

    /// <summary>Where he has stood before, the last one first: between two visits he may stand somewhere to rest.</summary>
    (Vector3 Place, double LeftAt) last = (default, double.NegativeInfinity), lastButOne = (default, double.NegativeInfinity);

    /// <summary>The middle of where he stays, also if he taps to and fro. Whoever is fast may stop far from where he last went a few steps.</summary>
    public Vector3 Spot { get; private set; }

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

    /// <summary>He runs in a circle, however small it is.</summary>
    public bool IsCircling => MathF.Abs(circled) > LeastCircle;

    /// <summary>Among those that fight back: there even small circles are a way to move.</summary>
    public bool IsStandingInFight => IsStanding && !IsCircling;

    /// <summary>He takes no step.</summary>
    public bool IsResting => Clock.Time > movedAt + SecondsToStand;

    /// <summary>Longer than between the short steps of who looks around: he may be told to run.</summary>
    public bool HasPaused => Clock.Time > movedAt + SecondsOfPause;

    /// <summary>He comes running, or did so just now.</summary>
    public bool IsRushing => Clock.Time < since + SecondsOfRush;

    public override void Update(float dt)
    {
        (Radius, IsStanding, IsBack, HasForgotten, IsFidgeting) = (0, false, false, false, false);
        if (!players.TryFirst(out var player) || player.Get<HeroComponent>() is not { active: true } hero) return;
        if (hero.velocity.LengthSquared() > LeastSpeed * LeastSpeed) movedAt = Clock.Time;
        if (hero.model.IsMinigamePlayer) return;
        HasForgotten = Clock.Time > movedAt + SecondsToForget;
        var place = hero.position with { Y = 0 };
        if (!cleared.IsEmpty) since = tapsSince = movedAt = Clock.Time; // those behind the fog see him for the first time
        var speed = hero.model.MovementSpeed.ToFloatUnsafe();
        var fewSteps = MathF.Max(FewSteps, speed * SecondsOfTap);
        if (Vector3.Distance(place, start) > fewSteps)
        {
            if (Clock.Time > since + SecondsUntilNoticed) (last, lastButOne) = ((start, Clock.Time), last);
            (start, since) = (place, Clock.Time);
        }

        middle = Vector3.Lerp(middle, place, MathF.Min(dt / SecondsOfTaps, 1));
        var (arm, step) = ((place - middle) / speed, (place - lastPlace) / speed);
        lastPlace = place;
        circled = circled * MathF.Max(1 - dt / SecondsOfCircle, 0) + (step.LengthSquared() < 1 ? arm.X * step.Z - arm.Z * step.X : 0);
        Spot = Vector3.Distance(middle, start) > fewSteps ? start : middle; // it comes after who has just arrived
        var isStill = Clock.Time > movedAt + SecondsBetweenSteps;
        if (isStill || Vector3.Distance(place, middle) > speed * SecondsToSide) tapsSince = Clock.Time;
        IsFidgeting = Clock.Time > since + SecondsUntilNoticed || Clock.Time > tapsSince + SecondsOfTapping;
        var isBack = IsKnown(lastButOne, place);
        if (!IsFidgeting && !((isBack || IsKnown(last, place)) && Clock.Time > since + SecondsUntilKnown)) return;
        IsBack = isBack && Clock.Time > since + SecondsUntilKnown;
        (Radius, IsStanding) = (hero.model.CatchingRadius.ToFloatUnsafe() * BeyondReach, IsFidgeting || isStill);
    }

    static bool IsKnown((Vector3 Place, double LeftAt) old, Vector3 place) => Clock.Time < old.LeftAt + SecondsKnown && Vector3.DistanceSquared(place, old.Place) < FewSteps * FewSteps;
}
