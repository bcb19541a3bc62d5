using System.Numerics;

namespace Grellix.Game;

/// <summary>
/// Who stays among herds is soon noticed from farther away than his tentacles reach: those that flee keep away from him until he takes a few steps, and new ones
/// come out beyond. Calm ones come to him, but no longer than they bring him <see cref="ShareOfHunting"/>: then they keep away, too. So standing never pays like
/// hunting, however long and strong his arms are.
/// </summary>
public sealed class ShynessSystem(World world, LoiteringSystem loitering, UnitsModel units, CurrenciesModel currencies, FogAreasModel fog) : GameSystem
{
    /// <summary>Of what his hunting brings, rest brings at most so much.</summary>
    const double ShareOfHunting = 0.36;

    /// <summary>They forget what he has caught beyond that, and what he has missed, as while a crab carries his load home.</summary>
    const double MostAhead = 30, MostBehind = 5;

    /// <summary>Who looks no farther around himself is calm, and doesn't notice him. So a land can keep a herd for those who rest.</summary>
    const float LeastAttention = 8;

    /// <summary>Who is caught sooner is the first prey, and always there for him.</summary>
    const float SecondsOfCalm = 1;

    /// <summary>So near to him who is calm comes, as a share of where others would run away.</summary>
    const float CuriousShare = 0.6f;

    /// <summary>So many times farther off than they would run from him they graze: one step beyond his reach would look as if that were too short.</summary>
    const float ClearlyAway = 1.12f;

    /// <summary>He has waited so long for somebody when one grows curious. The next one comes sooner. Who is new to it first reads that he has to run.</summary>
    const double SecondsInVain = 3, SecondsOfNewcomer = 5, SecondsToNext = 2;

    /// <summary>Of a herd that is larger the first two come together.</summary>
    const int SmallHerd = 6;

    /// <summary>So long it has for the way, and so long it notices nothing once he holds it.</summary>
    const double SecondsOfWay = 7, SecondsUntilStartled = 1;

    /// <summary>So many times as far as he reaches they see him, and so near one comes.</summary>
    const float FarthestCurious = 2.5f, NearestCurious = 0.4f;

    const float WidestShore = 2, FarthestGroundOfHome = 100;

    /// <summary>From so many one may come.</summary>
    const int Sides = 12;

    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly Filter grazing = world.Filter.With<UnitComponent>().With<PlayerNearbyMarker>().With<UnitFsmStates.Patrol.Idle>().Without<UnitInDangerMarker>().Without<UnitCatchingMarker>().Build();
    readonly Filter curious = world.Filter.With<UnitComponent>().With<UnitCuriousMarker>().Build();
    readonly EventStream<UnitCatchEvent> catches = world.Events<UnitCatchEvent>();

    /// <summary>So many seconds he would have to hunt for what rest has brought him beyond its share.</summary>
    double ahead;

    /// <summary>Since when nobody has come into his reach.</summary>
    double aloneSince;

    /// <summary>One has been curious since he stands there.</summary>
    bool hasCome;

    public override void Update(float dt)
    {
        if (!players.TryFirst(out var player) || player.Get<HeroComponent>().model is not { IsMinigamePlayer: false } hero) return;
        var rests = loitering.Radius > 0 || loitering.IsResting;
        ahead = Math.Max(ahead - dt * (rests ? ShareOfHunting : 1), rests ? -MostBehind : 0);
        SendCurious(player);
        if (!rests) return;
        foreach (var one in catches)
            if (one.heroGuid == hero.Guid && units.Get(one.unitKey) is { IgnoreInGps: false } unit) ahead = Math.Min(ahead + SecondsToEarn(hero, unit), MostAhead);
    }

    /// <summary>Nobody stands there in vain: now and then a single one comes to look at him. It pays far less than running after them.</summary>
    void SendCurious(Entity player)
    {
        foreach (var entity in curious)
        {
            ref var unit = ref entity.Get<UnitComponent>();
            ref var marker = ref entity.Get<UnitCuriousMarker>();
            if (entity.Has<UnitCatchingMarker>() && !marker.isHeld) (marker.isHeld, marker.until) = (true, Clock.Time + SecondsUntilStartled);
            if (loitering.IsStanding && Clock.Time < marker.until) continue;
            if (marker.isHeld) unit.stumbledAt = Clock.Time;
            entity.Remove<UnitCuriousMarker>();
        }

        if (!loitering.IsStanding || App.Current.Navigator is { Count: > 1 }) aloneSince = Clock.Time;
        else if (player.Has<HeroIsFishingMarker>()) aloneSince = Math.Max(aloneSince, Clock.Time - (hasCome ? SecondsInVain - SecondsToNext : 0));
        hasCome &= loitering.IsStanding;
        if (Clock.Time < aloneSince + SecondsInVain || !hasCome && Clock.Time < aloneSince + SecondsOfNewcomer && world.System<WaryHerdSystem>().IsNew) return;
        if (FindCurious(default) is not { IsAlive: true } first) return;
        Send(first);
        if (!hasCome && first.Get<UnitComponent>().spawnerEntity is { IsAlive: true } ring && ring.Get<UnitSpawnerBaseComponent>().units.Count > SmallHerd && FindCurious(first) is { IsAlive: true } second) Send(second);
        (aloneSince, hasCome) = (Clock.Time, true);
    }

    /// <summary>The nearest one that may come, but not this one.</summary>
    Entity FindCurious(Entity other)
    {
        var (nearest, least) = (default(Entity), loitering.Radius * FarthestCurious);
        foreach (var entity in grazing)
        {
            var unit = entity.Get<UnitComponent>();
            if (entity == other || unit.isMinigame || unit.model is not { IsHuntOnlyOnQuest: false, IsPrize: false, IgnoreInGps: false } || !IsAvoidedBy(unit.model)) continue;
            var distance = Vector3.Distance(unit.position with { Y = 0 }, loitering.Spot);
            if (distance < least && !fog.IsCatchingLockedAtPosition(unit.position) && world.Ground.PieceAt(unit.position, WidestShore) == world.Ground.PieceAt(loitering.Spot, WidestShore)) (nearest, least) = (entity, distance);
        }

        return nearest;
    }

    static void Send(Entity one)
    {
        one.Set(new UnitCuriousMarker { until = Clock.Time + SecondsOfWay });
        UnitFsm.PatrolIdleDone(ref one.Get<UnitComponent>().stateMachine);
    }

    /// <summary>Where a curious one goes.</summary>
    public Vector3 PlaceBeside(Vector3 from) => loitering.Spot with { Y = from.Y } + Maths.Direction((from - loitering.Spot) with { Y = 0 }) * (loitering.Radius * NearestCurious);

    /// <summary>By what it pays best.</summary>
    double SecondsToEarn(HeroModel hero, UnitModel unit)
    {
        var most = 0.0;
        foreach (var (key, amount) in unit.CurrentCost)
            if (currencies.Get(key).EarnedAtBest is var perMinute && perMinute > BigDouble.Zero) most = Math.Max(most, (amount * hero.GetExtraCurrencyPercent(key) * (1 + hero.DoubleResourceChance) * 60 / perMinute).ToDoubleUnsafe());
        return most;
    }

    /// <summary>From so far away somebody runs from him because of that.</summary>
    public float RadiusFor(UnitModel unit) => IsNoticedBy(unit) ? loitering.Radius : 0;

    static bool IsNoticedBy(UnitModel unit) => unit.BehaviourType == UnitBehaviourType.escaper && unit.DetectionRadius >= LeastAttention;

    /// <summary>He stands, and they flee from him: neither his grip nor that they don't know him yet slows them down. Calm ones run as ever.</summary>
    public bool IsStandingAmong(UnitModel unit) => loitering.IsStanding && IsNoticedBy(unit);

    /// <summary>He stands, and they don't come to him. Calm ones that are within his reach stay there.</summary>
    public bool IsKeptAway(UnitModel unit, bool isInReach) => loitering.IsStanding && (isInReach ? IsNoticedBy(unit) : IsAvoidedBy(unit));

    /// <summary>He stands, and it has come to him: for a moment it doesn't notice that he holds it. Else it would turn back at the edge of his reach, and all the others with it.</summary>
    public bool Trusts(Entity entity, UnitModel unit) =>
        loitering.IsStanding && unit.BehaviourType == UnitBehaviourType.escaper && !unit.Tires && !IsAvoidedBy(unit) && entity.TryGet<UnitCatchingMarker>(out var held) && held.catchingTime < SecondsUntilStartled;

    /// <summary>Whether new ones come out where he isn't, and none strolls to him.</summary>
    public bool IsAvoidedBy(UnitModel unit) => IsNoticedBy(unit) || ((ahead > 0 || unit.IgnoreInGps) && IsCalm(unit));

    static bool IsCalm(UnitModel unit) => unit.BehaviourType == UnitBehaviourType.escaper || (unit.BehaviourType == UnitBehaviourType.normal && unit.Def.minCatchTimeSeconds >= SecondsOfCalm);

    /// <summary>Those that let him rest are curious: whoever would graze near him comes within his reach, also if he only stands beside their ring.</summary>
    public void Lure(UnitModel unit, ref Vector3 place)
    {
        if (loitering.Radius <= 0 || unit.BehaviourType != UnitBehaviourType.escaper || unit.DetectionRadius <= 0 || IsAvoidedBy(unit) || App.Current.Navigator is { Count: > 1 }) return; // behind a page nobody is caught, and they would pile up
        var (way, near) = ((place - loitering.Spot) with { Y = 0 }, loitering.Radius * CuriousShare);
        if (way.Length() is var length && length > near && length < loitering.Radius * 2) place = loitering.Spot + way * (near / length);
    }

    /// <summary>Whoever only looks between two runs doesn't miss them, and needn't run farther.</summary>
    float Distance => loitering.HasStoodLong ? loitering.Radius * ClearlyAway : loitering.Radius;

    /// <summary>In fog nobody sees him: whoever clears it finds the herd there.</summary>
    public bool Reaches(Vector3 place) => Vector3.DistanceSquared(place with { Y = 0 }, loitering.Spot) < Distance * Distance && !fog.IsCatchingLockedAtPosition(place);

    /// <summary>Moves a place to where he isn't.</summary>
    /// <param name="home">The middle of the ring.</param>
    /// <param name="place">Somewhere in it, and then beyond his reach.</param>
    /// <param name="isEmpty">Nobody is left there. Then one also comes from another side, if behind the ring is only water or rock: whoever waits for it sees it come.</param>
    /// <returns>Whether there is one on the same land.</returns>
    public bool KeepAway(Vector3 home, ref Vector3 place, bool isEmpty = false)
    {
        if (!Reaches(place)) return true;
        var (way, land) = (Maths.Direction((place - loitering.Spot) with { Y = 0 }), world.Ground.PieceAt(home, FarthestGroundOfHome));
        for (var side = 0; side < (isEmpty ? Sides : 1); side++)
        {
            var (sin, cos) = MathF.SinCos((side % 2 == 0 ? side : -side - 1) * MathF.PI / Sides); // the nearest ones first
            place = loitering.Spot + new Vector3(way.X * cos - way.Z * sin, 0, way.X * sin + way.Z * cos) * Distance;
            if (world.Ground.PieceAt(place, WidestShore) is >= 0 and var piece && piece == land) return true;
        }

        return false;
    }
}
