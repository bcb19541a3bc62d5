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

    const float WidestShore = 2, FarthestGroundOfHome = 100;

    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly EventStream<UnitCatchEvent> catches = world.Events<UnitCatchEvent>();

    /// <summary>So many seconds he would have to hunt for what rest has brought him beyond its share.</summary>
    double ahead;

    public override void Update(float dt)
    {
        if (!players.TryFirst(out var player) || player.Get<HeroComponent>().model is not { IsMinigamePlayer: false } hero) return;
        var rests = loitering.Radius > 0 || loitering.IsResting;
        ahead = Math.Max(ahead - dt * (rests ? ShareOfHunting : 1), rests ? -MostBehind : 0);
        if (!rests) return;
        foreach (var one in catches)
            if (one.heroGuid == hero.Guid && units.Get(one.unitKey) is { IgnoreInGps: false } unit) ahead = Math.Min(ahead + SecondsToEarn(hero, unit), MostAhead);
    }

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

    float Distance => loitering.Radius * ClearlyAway;

    /// <summary>In fog nobody sees him: whoever clears it finds the herd there.</summary>
    public bool Reaches(Vector3 place) => Vector3.DistanceSquared(place with { Y = 0 }, loitering.Spot) < Distance * Distance && !fog.IsCatchingLockedAtPosition(place);

    /// <summary>Moves a place to where he isn't.</summary>
    /// <returns>Whether there is one on the same land.</returns>
    public bool KeepAway(Vector3 home, ref Vector3 place)
    {
        if (!Reaches(place)) return true;
        place = loitering.Spot + Maths.Direction((place - loitering.Spot) with { Y = 0 }) * Distance;
        return world.Ground.PieceAt(place, WidestShore) is >= 0 and var piece && piece == world.Ground.PieceAt(home, FarthestGroundOfHome);
    }
}
