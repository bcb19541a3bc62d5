using System.Numerics;

namespace Grellix.Game;

/// <summary>
/// Those that keep away from a player who stands there show it, so that nobody takes it for a fault: they start when they notice him, and then look at him. Whoever has come for them and holds none also
/// reads at his own creature what to do, whatever else was said before: the nearest one is often at the edge of the screen.
/// </summary>
public sealed class WaryHerdSystem(World world, GamePropertiesModel properties, LoiteringSystem loitering, ShynessSystem shyness, IWays ways, UnitsModel kinds, CurrenciesModel currencies, GuidanceModel guidance) : GameSystem
{
    /// <summary>So many times as far as tentacles reach one sees that it is about him.</summary>
    const float Sight = 2;

    const double SecondsOfStart = 1, SecondsToRead = 4;

    /// <summary>So many of those that start have strokes at their heads, the nearest that stand so far from each other: over a whole herd these would pile up.</summary>
    const int Strokes = 2;
    const float BetweenStrokes = 12;

    /// <summary>After the last one has got away, he sees first that he holds none any more.</summary>
    const double SecondsToMiss = 0.4;

    /// <summary>Only who has held one lately wants them, or has yet to catch the first, or is led to them.</summary>
    const double SecondsOfHunt = 60;

    /// <summary>Who has stood there for longer since he last ran does something else.</summary>
    const double SecondsOfRun = 20;

    /// <summary>He reads it once, and only who has caught fewer that flee. Whoever runs and holds one knows it for good.</summary>
    const int CatchesToKnow = 20;

    /// <summary>So long he has stood among them without holding one, all stops together.</summary>
    const float SecondsInVain = 3;

    /// <summary>Nobody runs across wider water.</summary>
    const float WidestShore = 2;

    /// <summary>So far to each side the words would hide them.</summary>
    const float Words = 18;

    /// <summary>A single one that keeps away is no herd.</summary>
    const int Herd = 2;

    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly Filter free = world.Filter.With<UnitComponent>().With<PlayerNearbyMarker>().Without<UnitCatchingMarker>().Without<UnitIsCatchedMarker>().Without<UnitDeadMarker>().Without<UnitFsmStates.Spawning>().Without<UnitCuriousMarker>().Build();
    readonly Filter held = world.Filter.With<UnitComponent>().With<PlayerNearbyMarker>().With<UnitCatchingMarker>().Build();
    readonly Filter wary = world.Filter.With<UnitWaryMarker>().Build();
    readonly List<(float Distance, Entity Unit)> startled = [];
    readonly List<Vector3> strokes = [];
    double heldAt = double.NegativeInfinity, ranAt = double.NegativeInfinity, toldAt = double.NegativeInfinity, atFeastAt = double.NegativeInfinity;
    float inVain;

    /// <summary>He reads it, until he runs.</summary>
    public bool IsTelling { get; private set; }

    /// <summary>Over his head the words would hide more of them than at his feet.</summary>
    public bool IsBehindHead { get; private set; }

    public override void Update(float dt)
    {
        if (!held.IsEmpty) (heldAt, inVain) = (Clock.Time, 0);
        var isFought = !world.System<HeroRestSystem>().IsSafe;
        IsTelling &= loitering.IsStanding && !isFought && Clock.Time < toldAt + SecondsToRead && !IsElsewhere;
        if (!loitering.IsResting) ranAt = Clock.Time;
        if (!players.TryFirst(out var player)) return;
        var hero = player.Get<HeroComponent>();
        if (kinds.TryGet(ways.Asked?.Unit ?? hero.model.WantedUnit, out var sought) && IsOfFeast(sought)) atFeastAt = Clock.Time;
        if (!loitering.IsStanding)
        {
            foreach (var entity in wary) entity.Remove<UnitWaryMarker>();
            return;
        }

        var (count, above, reach, land) = (0, 0, hero.model.CatchingRadius.ToFloatUnsafe(), world.Ground.PieceAt(hero.position, WidestShore));
        foreach (var entity in free)
        {
            ref var unit = ref entity.Get<UnitComponent>();
            var (distance, way) = (Vector3.Distance(unit.position with { Y = 0 }, hero.position with { Y = 0 }), unit.position - hero.position);
            if (distance < reach * Sight && MathF.Abs(way.X) < Words) above += MathF.Sign(way.Z);
            if (distance > reach * Sight || !shyness.IsKeptAway(unit.model, isInReach: distance < reach)) continue;
            if (!entity.Has<UnitWaryMarker>()) startled.Add((distance, entity));
            if (entity.Has<UnitFsmStates.Patrol.Idle>()) UnitAttacks.Face(entity, hero.position, dt);
            if (IsWanted(unit.model, hero.model) && world.Ground.PieceAt(unit.position, WidestShore) == land && world.System<WorldViewUpdateSystem>()?.IsSeen(unit.position, wasHidden: true) != false) count++;
        }

        Startle();
        if (count < Herd || isFought) return;
        inVain += dt;
        if (!MayTell(hero)) return;
        IsBehindHead = above >= 0;
        Tell();
    }

    /// <summary>He has neither read it nor found out himself.</summary>
    public bool IsNew
    {
        get
        {
            if (properties.Get(GameProperties.Ints.ShynessExplained) > 0) return false;
            var caught = 0;
            foreach (var kind in kinds.AllValues)
                if (kind.BehaviourType == UnitBehaviourType.escaper) caught += kind.CaughtCount;
            return caught < CatchesToKnow;
        }
    }

    /// <summary>Whoever is on his way to those of a feast, or waits for their next swarm, has come for nobody else.</summary>
    bool IsWanted(UnitModel unit, HeroModel hero) => Clock.Time < atFeastAt + SecondsOfHunt ? IsOfFeast(unit) : !unit.WasCaught || unit.Key == hero.WantedUnit || Clock.Time < heldAt + SecondsOfHunt;

    bool IsOfFeast(UnitModel unit)
    {
        foreach (var (currency, _) in unit.Def.cost)
            if (currencies.Get(currency).Def.isEvent) return true;
        return false;
    }

    /// <summary>He has just run there, and reads nothing else. Whoever stands at a building waits for nobody.</summary>
    bool MayTell(in HeroComponent hero) =>
        loitering.IsResting && Clock.Time > heldAt + SecondsToMiss && inVain > SecondsInVain && Clock.Time < ranAt + SecondsOfRun && !hero.model.IsFull && IsNew
        && UINotificationMessageView.Read is null && world.System<RightMomentSystem>() is not { MayHint: false }
        && !IsElsewhere && !Showing.IsViewAway && App.Current.Navigator is not { Count: > 1 };

    /// <summary>He reads a building's card or a gate's sheet, or the line sends him home with his load: then he wants none of them.</summary>
    bool IsElsewhere => world.System<WorldViewUpdateSystem>() is { IsCardOpen: true } or { IsGateOpen: true } || guidance.IsSendingHome;

    void Startle()
    {
        if (startled.Count == 0) return;
        strokes.Clear();
        foreach (var unit in wary)
            if (HasSign(unit, out var sign) && sign.reason == SlipReason.Startled) strokes.Add(unit.Get<UnitComponent>().position);

        startled.Sort(static (one, other) => one.Distance.CompareTo(other.Distance));
        foreach (var (_, unit) in startled)
        {
            unit.Set<UnitWaryMarker>();
            if (unit.TryGet<AnimatorComponent>(out var animated)) animated.animator.SetTrigger("startle");
            if (strokes.Count == Strokes || HasSign(unit, out _) || unit.Get<UnitComponent>().position is var place && strokes.Exists(other => Vector3.Distance(other, place) < BetweenStrokes)) continue;
            unit.Set(new UnitSlippedMarker { reason = SlipReason.Startled, until = Clock.Time + SecondsOfStart });
            strokes.Add(place);
        }

        startled.Clear();
    }

    static bool HasSign(Entity unit, out UnitSlippedMarker sign) => unit.TryGet(out sign) && Clock.Time < sign.until;

    void Tell()
    {
        (IsTelling, toldAt) = (true, Clock.Time);
        world.Execute(new SetIntGamePropertyCommand(GameProperties.Ints.ShynessExplained, 1));
    }
}
