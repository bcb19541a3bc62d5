using System.Numerics;

namespace Grellix.Bench;

/// <summary>Someone whose loads are taken away at once, so that only his hunting counts.</summary>
sealed class Hunter
{
    const double FullEnough = 0.6, SecondsOfTheWayBack = 12, LongestWalk = 10;
    const float Near = 3, WidestTap = 15;

    /// <summary>So much of the world he sees, and so near to each other they stand in a crowd.</summary>
    const float Sight = 45, Crowd = 12;

    readonly PlayedPlace place;
    readonly double frameSeconds;
    readonly GroundPath path = new();
    readonly Filter units;
    double load, earned, caughtAt;
    bool isResting;
    int turn = 1;

    public Hunter(PlayedPlace place, string currency, double frameSeconds)
    {
        (this.place, this.frameSeconds) = (place, frameSeconds);
        units = place.World.Filter.With<UnitComponent>().With<PositionComponent>().Without<UnitIsCatchedMarker>().Build();
        Hero = place.App.Get<HeroesModel>().LocationPlayer;
        place.World.Events<UnitCatchEvent>().Subscribe(place.App.Lifetime, catches =>
        {
            foreach (var one in catches)
            {
                if (one.heroGuid != Hero.Guid) continue;
                (LongestWait, caughtAt) = (Math.Max(LongestWait, Clock.Time - caughtAt), Clock.Time);
                if (place.App.Get<UnitsModel>().Get(one.unitKey) is { IgnoreInGps: false } unit)
                    load += (unit.CurrentCost.GetValueOrDefault(currency, BigDouble.Zero) * Hero.GetExtraCurrencyPercent(currency)).ToDoubleUnsafe();
            }
        });
    }

    public HeroModel Hero { get; }

    /// <summary>Else the cold counts, too. It goes by the clock on the wall.</summary>
    public bool IsWarm { get; init; } = true;

    public int Deaths { get; private set; }

    /// <summary>After so many seconds.</summary>
    public double FirstDeath { get; private set; }

    /// <summary>The longest time without a catch.</summary>
    public double LongestWait { get; private set; }

    public double Earn(double warm, double seconds, Action steer)
    {
        var (begins, away) = (Clock.Time + warm, 0.0);
        (load, earned, Deaths, FirstDeath, LongestWait, caughtAt) = (0, 0, 0, double.PositiveInfinity, 0, Clock.Time);
        for (var frame = 0; Clock.Time < begins + seconds; frame++)
        {
            if (Clock.Time < begins) (load, earned) = (0, 0);
            if (frame % Math.Max(1, (int)(1 / (6 * frameSeconds))) == 0)
            {
                if (Clock.Time < away) place.Hold();
                else steer();
                if (IsWarm && place.App.Data.FreezeStates.Lookup.TryGetValue(FreezeStateKeys.Grellix, out var cold)) cold.ColdDamageAmount.Value = BigDouble.Zero;
            }

            if (!IsWarm) Clock.UtcNow += TimeSpan.FromSeconds(frameSeconds);
            Frame.Turn(frameSeconds);
            if (Hero.IsDead)
            {
                if (Clock.Time >= away)
                {
                    away = Clock.Time + SecondsOfTheWayBack;
                    if (Deaths++ == 0) FirstDeath = Clock.Time - begins + warm;
                }

                GoHome();
            }

            if (Clock.Time < away) load = 0;
            else if (Hero.CurrentCargo >= Hero.CargoSize * FullEnough) Sell();
        }

        LongestWait = Math.Max(LongestWait, Clock.Time - caughtAt);
        Sell();
        GoHome();
        return earned * 60 / seconds;
    }

    /// <summary>Goes there, and catches what he can on his way.</summary>
    public void WalkTo(Vector3 spot)
    {
        var end = Clock.Time + LongestWalk;
        while (Vector3.Distance(Hero.Position, spot) > Near && Clock.Time < end)
        {
            Walk(spot);
            Frame.Turn(frameSeconds);
        }

        place.Hold();
    }

    void Sell()
    {
        (earned, load) = (earned + load, 0);
        place.App.Execute(new EmptyCargoHeroCommand(Hero.Guid));
    }

    void GoHome()
    {
        place.Hold();
        place.App.Execute(new EmptyCargoHeroCommand(Hero.Guid));
        place.App.Execute(new SetHeroHealthCommand(Hero.Guid));
    }

    /// <summary>Goes with those that his tentacles hold, or to the nearest. Round those that fight he runs in circles, and rests in time.</summary>
    public void Follow(UnitZoneModel ring)
    {
        var prey = FindPrey(ring);
        Walk(ring.Unit.BehaviourType == UnitBehaviourType.attacker ? Dodge(ring, prey) : prey);
    }

    /// <summary>Runs round whoever he hunts, at this distance, and looks at nothing else.</summary>
    public void Circle(UnitZoneModel ring, float distance) => Walk(RoundOf(FindPrey(ring), distance));

    /// <summary>Where the shore ends his way he turns back.</summary>
    Vector3 RoundOf(Vector3 prey, float distance)
    {
        var way = Hero.Position - prey;
        for (var i = 0; i < 6; i++)
        {
            var (sin, cos) = MathF.SinCos(MathF.Atan2(way.Z, way.X) + turn * (0.9f + i / 2 * 0.7f));
            var goal = prey + new Vector3(cos, 0, sin) * distance;
            if (place.World.Ground.Nearest(goal, 4, out var open) && Vector3.Distance(open, Hero.Position) > Near) return open;
            turn = -turn;
        }

        return prey;
    }

    /// <summary>The middle of those he holds, or the nearest one.</summary>
    public Vector3 FindPrey(UnitZoneModel ring)
    {
        var (held, count, nearest, least) = (Vector3.Zero, 0, ring.Pos, float.MaxValue);
        foreach (var entity in units)
        {
            var unit = entity.Get<UnitComponent>();
            var position = entity.Get<PositionComponent>().position with { Y = 0 };
            if (unit.model.Key != ring.UnitKey || Vector3.Distance(position, ring.Pos) > ring.Def.maxPatrolArea * 4) continue;
            if (unit.targetedRods.Count > 0) (held, count) = (held + position, count + 1);
            if (Vector3.Distance(position, Hero.Position) is var distance && distance < least) (least, nearest) = (distance, position);
        }

        return count > 0 ? held / count : nearest;
    }

    /// <summary>Runs into the middle of where most of them are, and doesn't look on his way.</summary>
    public void RunIntoCrowd(UnitZoneModel ring)
    {
        var (middle, most) = (ring.Pos, 0f);
        foreach (var entity in units)
        {
            if (entity.Get<UnitComponent>().model.Key != ring.UnitKey || Distance(entity, Hero.Position) > Sight) continue;
            var (sum, count) = (Vector3.Zero, 0);
            foreach (var other in units)
                if (other.Get<UnitComponent>().model.Key == ring.UnitKey && Distance(other, entity.Get<PositionComponent>().position with { Y = 0 }) < Crowd)
                    (sum, count) = (sum + other.Get<PositionComponent>().position with { Y = 0 }, count + 1);
            if (count > most) (most, middle) = (count, sum / count);
        }

        Walk(middle);

        static float Distance(Entity entity, Vector3 from) => Vector3.Distance(entity.Get<PositionComponent>().position with { Y = 0 }, from);
    }

    /// <summary>Stands on red ground or beside it, walks off when he is hurt, and comes back to his spot when he is well again.</summary>
    public void Stand(UnitZoneModel ring, Vector3 spot)
    {
        isResting = Hero.IsHurt || isResting && Hero.CurrentHealth < Hero.Health;
        Walk(isResting ? OutOf(ring, spot == ring.Pos ? Vector3.UnitX : spot - ring.Pos) : spot);
    }

    /// <summary>Leaves red ground on this side when he is hurt, until he is well again.</summary>
    public bool Recovers(UnitZoneModel ring, Vector3 way)
    {
        isResting = ring.Unit.Def.visibleAttackZone && (Hero.IsHurt || isResting && Hero.CurrentHealth < Hero.Health);
        if (isResting) Walk(OutOf(ring, way));
        return isResting;
    }

    /// <summary>Rests if he has to, or walks back to his spot once he has got so far away from it.</summary>
    bool GoesBack(UnitZoneModel ring, Vector3 spot, double farthest)
    {
        if (Recovers(ring, spot - ring.Pos)) return true;
        if (Vector3.Distance(Hero.Position, spot) <= farthest) return false;
        Walk(spot);
        return true;
    }

    /// <summary>Stands there as well, but never keeps still: a touch in one direction, and soon one in another.</summary>
    public void Fidget(UnitZoneModel ring, Vector3 spot, Random random)
    {
        if (GoesBack(ring, spot, Near)) return;
        if (random.Next(3) == 0) place.Hold(directions[random.Next(directions.Length)]);
        else place.Hold();
    }

    /// <summary>Taps left and right in turn, and stays where he is all the same. Whoever is fast gets some steps away with each tap.</summary>
    public void Tap(UnitZoneModel ring, Vector3 spot)
    {
        if (!GoesBack(ring, spot, WidestTap)) place.Hold(Hero.Position.X > spot.X ? KeyCode.Left : KeyCode.Right);
    }

    /// <summary>Longer taps, each of which leads him some steps to one side, and the next one back.</summary>
    public void TapLonger(UnitZoneModel ring, Vector3 spot, double seconds)
    {
        if (!GoesBack(ring, spot, Hero.MovementSpeed.ToFloatUnsafe() * seconds + Near)) place.Hold((int)(Clock.Time / seconds) % 2 == 0 ? KeyCode.Left : KeyCode.Right);
    }

    /// <summary>Where nobody notices him, and he holds nobody.</summary>
    Vector3 OutOf(UnitZoneModel ring, Vector3 way) => ring.Pos + Maths.Direction(way) * (ring.Def.maxPatrolArea + MathF.Max(ring.Unit.DetectionRadius, Hero.CatchingRadius.ToFloatUnsafe()) + 8);

    Vector3 Dodge(UnitZoneModel ring, Vector3 prey)
    {
        var way = Hero.Position - prey;
        if (Hero.IsHurt) return OutOf(ring, way);
        return RoundOf(prey, Hero.CatchingRadius.ToFloatUnsafe() * 0.65f);
    }

    /// <summary>Holds the keys that lead there.</summary>
    public void Walk(Vector3 goal)
    {
        var ground = place.World.Ground;
        ground.Nearest(goal, 100, out goal);
        if (ground.Path(Hero.Position, goal, path))
        {
            var ahead = path.Corners.FindLastIndex(corner => !ground.Blocked(Hero.Position, corner));
            while (ahead < path.Corners.Count - 1 && (ahead < 0 || Vector3.Distance(path.Corners[ahead], Hero.Position) < 2.5f)) ahead++;
            if (ahead >= 0) goal = path.Corners[ahead];
        }

        var way = goal - Hero.Position;
        if (way.Length() < 2) place.Hold();
        else place.Hold(directions[(int)MathF.Round(MathF.Atan2(way.Z, way.X) / MathF.Tau * 8) & 7]);
    }

    static readonly KeyCode[][] directions =
    [
        [KeyCode.Right], [KeyCode.Right, KeyCode.Up], [KeyCode.Up], [KeyCode.Up, KeyCode.Left],
        [KeyCode.Left], [KeyCode.Left, KeyCode.Down], [KeyCode.Down], [KeyCode.Down, KeyCode.Right],
    ];
}
