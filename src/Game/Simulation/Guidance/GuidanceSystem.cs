using System.Numerics;

namespace Grellix.Game;

/// <summary>Tells the guidance where the player is and what closes his ways, and lets it choose a quest for him.</summary>
public sealed class GuidanceSystem(World world, Ways ways, GuidanceModel guidance, Surroundings surroundings, BasePointSystem homes, HeroesModel heroes, GamePropertiesModel properties, GameData gameData, FogAreasModel fog, CalmSystem calm) : GameSystem
{
    /// <summary>So far from its middle one stands before a gate, or behind it, and so far from there lies open ground.</summary>
    const float BesideGate = 9, GateGround = 4;

    /// <summary>Around the edge of a pier.</summary>
    const float BesidePier = 6;

    /// <summary>So long whoever was knocked out is led to others, or had to get away from them twice with hardly a catch between, or has tried for long and caught none.</summary>
    const double SecondsOfFear = 600;

    /// <summary>With so many times the health he had then he needn't fear them any more.</summary>
    const double Stronger = 1.05;

    /// <summary>Whoever has just bought Health tries it out first.</summary>
    const double SecondsToTryOut = 180;

    /// <summary>In one and the same fight his health may fall below half several times.</summary>
    const double SecondsOfFight = 20;

    /// <summary>Nobody runs straight to a guest, or at once. Who is on his way isn't called back before it is too late.</summary>
    const float Detour = 2;

    /// <summary>So long it takes to see what is meant, and to catch one.</summary>
    const double SecondsToCatch = 20;

    /// <summary>Only of those that are so near somebody hears, until they are so much farther.</summary>
    const float InSight = 45, OutOfSight = 1.5f;

    /// <summary>The prize of a feast is shown to whoever gathers there, also in another ring.</summary>
    const float FromNextRing = 100;

    /// <summary>Prey in the picture is meant from somewhat farther away: nobody passes it by for others that he doesn't see.</summary>
    const float InPicture = 55;

    /// <summary>Whoever rests for so long has stopped, and may be told something else.</summary>
    const float SecondsToStop = 3;

    /// <summary>Who stays in another land for so long has turned to it.</summary>
    const double SecondsToTurn = 120;

    /// <summary>Whom he catches in passing by then is never named: the line would change and change back before he could read it.</summary>
    const double SecondsToPass = 2;

    /// <summary>Between two looks around for prey.</summary>
    const double Pause = 0.5;

    /// <summary>Whoever has caught so many of those who drive him off can deal with them.</summary>
    const int CatchesToKnow = 3;

    /// <summary>By then he has met whom the news has named, or doesn't want to.</summary>
    const double SecondsToMeet = 180;

    /// <summary>Whoever is led to one is led to another only if that is clearly nearer: each strolls or flees its own way, and whoever runs to and fro between two catches neither.</summary>
    const float ShareOfHunted = 0.35f;

    /// <summary>The same while he is far from it: others that are clearly nearer come first.</summary>
    const float ShareOfFar = 0.8f;

    /// <summary>Whoever has begun to catch one goes on with it, also if it flees past others, and the more so the nearer it is to giving up. Once no tentacle holds it and he doesn't see it any more, it has got away.</summary>
    const float ShareOfBegun = 0.3f, ShareOfCaught = 0.1f;

    /// <summary>Whoever stays away from a boss for so long has given him up.</summary>
    const double SecondsToLeaveBoss = 10;

    /// <summary>So soon a crab comes again for the rest of his load.</summary>
    const double SecondsBetweenTrips = 4;

    readonly Filter units = world.Filter.With<UnitComponent>().Without<UnitIsCatchedMarker>().Build();
    readonly Filter gates = world.Filter.With<GateComponent>().Build();
    readonly Filter timedGates = world.Filter.With<GateTimerComponent>().Build();
    readonly Filter guests = world.Filter.With<UnitComponent>().With<SpecialUnitWorldPointMarker>().Build();
    readonly Filter giants = world.Filter.With<UnitComponent>().With<GiantMarker>().Without<UnitIsCatchedMarker>().Without<UnitDeadMarker>().Build();
    readonly Filter compassRings = world.Filter.With<UnitZoneComponent>().With<UnitZoneWorldPointMarker>().Build();

    readonly Filter deliveries = world.Filter.With<BotComponent>().With<BotFsmStates.Delivery>().Build();
    readonly Filter returning = world.Filter.With<BotComponent>().With<BotFsmStates.ReturnHome>().Build();

    readonly EventStream<HeroDamageRequestedEvent> bites = world.Events<HeroDamageRequestedEvent>();
    readonly EventStream<HeroKilledEvent> deaths = world.Events<HeroKilledEvent>();

    string lastBiter = "", sought = "";
    (string Biter, int Caught, double At) drivenOff = ("", 0, double.NegativeInfinity);
    (UnitModel? Boss, double At) fight = (null, double.NegativeInfinity);
    bool wasHurt;
    double fearedUntil, servedAt = double.NegativeInfinity;
    Entity named, near, prey;
    double lookedAt, turnedAt, nearSince;
    BigDouble cargo, healthBefore, lastHealth;
    double strongerAt = double.NegativeInfinity;
    bool knowsGates;

    /// <summary>The nearest animal of the kind that the line names, if it is near.</summary>
    public Entity Prey => prey.IsAlive && ways.Prey is not null ? prey : default;

    public override void Update(float dt)
    {
        if (gameData.IsPlayingGalaxySkirmora || heroes.LocationPlayerOrNone is not { } player) return;
        if (!knowsGates) ways.SetGates(FindGates());
        knowsGates = true;
        ways.Move(player.Position);
        ways.IsOnWay = calm.RestSeconds < SecondsToStop && player.CurrentCargo >= cargo;
        cargo = player.CurrentCargo;
        ways.Land = FindLand(player.Position);
        ways.Home = homes.Home;
        if (!deliveries.IsEmpty || IsAnyCarrying(player.BiomKey)) servedAt = Clock.Time;
        ways.AreCarriersComing = Clock.Time < servedAt + SecondsBetweenTrips;
        ways.Feared = FindFeared(player);
        ways.IsInFight = !world.System<HeroRestSystem>().IsSafe;
        ways.News = world.System<UnitZoneActiveSystem>().Announced is var (news, time, caught) && news.IsActive && Clock.Time < time + SecondsToMeet && news.Unit.CaughtCount == caught ? news.Key : "";
        ways.Guest = FindGuest(player);
        ways.CompassRing = compassRings.TryFirst(out var ring) ? ring.Get<UnitZoneComponent>().key : "";
        if (guidance.HasToThink) world.Execute(new ThinkCommand());
        ways.Prey = FindPrey(player.Position, guidance.Prey);
    }

    /// <summary>It comes again once it has sold that.</summary>
    bool IsAnyCarrying(string? land)
    {
        foreach (var bot in returning)
            if (bot.Get<HeroComponent>().model is { BotBehaviour: BotBehaviour.Deliver } carrier && carrier.BotZone == land && carrier.CurrentCargo > BigDouble.Zero) return true;
        return false;
    }

    public override void Dispose() => (knowsGates, named, near, prey, sought, ways.Prey, ways.Land, fight) = (false, default, default, default, "", null, "", (null, double.NegativeInfinity));

    /// <summary>Whoever goes as far as the snow or Underroot, or comes back from there, has turned at once, and whoever comes to the Steps for the first time, unless he follows a way that he has asked for. From the Steps one goes home for many things.</summary>
    string FindLand(Vector3 position)
    {
        var land = Lands.At(position, gameData.CurrentLocation.Value!);
        var hasAsked = world.System<PlayerNavAidSystem>() is { HasOwnWay: true };
        if (ways.Land.Length == 0 || !hasAsked && (Lands.IsBeyond(land, Lands.Steps) || Lands.IsBeyond(ways.Land, Lands.Steps) || Lands.IsBeyond(land, ways.Land) && surroundings.IsNew(land))) return land;
        if (land == ways.Land || land == Lands.Home) turnedAt = Clock.Time;
        return Clock.Time < turnedAt + SecondsToTurn ? ways.Land : land;
    }

    /// <summary>Only who is near, or was let out by the player, and can be reached in his time is named, as soon as nothing else speaks, and then until he is gone, out of reach, or something better comes. In a fight that is the boss, and a reward waits behind him, too: its pages would cover the fight.</summary>
    string FindGuest(HeroModel player)
    {
        if (FindBoss(player) is { } boss && (ways.IsInFight || guidance.Own is { Kind: StepKind.HandIn })) return boss.Key;
        if (!properties.Get(GameProperties.Booleans.UnitPointerUnlocked) || !guests.TryFirst(out var guest) || guest.Get<UnitComponent>() is not { model.IsHuntOnlyOnQuest: false } unit) return "";
        var (distance, isNamed) = (Vector3.Distance(unit.position, player.Position), named == guest);
        var seconds = distance / player.MovementSpeed.ToDoubleUnsafe();
        var isInReach = !unit.model.HasLifetime || unit.model.CurrentLifetime > (isNamed ? seconds : seconds * Detour + SecondsToCatch);
        var isCalled = guidance.IsLetOut(unit.model.Key); // no surprise, so it needs no right moment
        var isNear = isCalled || guidance.IsFeastPrize(unit.model.Key) || distance < (unit.model.IsPrize ? FromNextRing : InSight * (isNamed ? OutOfSight : 1));
        named = isInReach && isNear && guidance.HasTimeFor(unit.model.Key) && (isNamed || isCalled || unit.model.IsPrize || MayName(guest)) ? guest : default;
        return named.IsAlive ? unit.model.Key : "";
    }

    /// <summary>Whoever runs out of his reach for a moment still fights him.</summary>
    UnitModel? FindBoss(HeroModel player)
    {
        var boss = world.System<GiantAdviceSystem>()?.Boss;
        if (boss is not null && ways.IsInFight) fight = (boss, Clock.Time);
        else if (player.IsDead || Clock.Time > fight.At + SecondsToLeaveBoss || !IsThere(fight.Boss)) fight = (null, double.NegativeInfinity);
        return boss ?? fight.Boss;
    }

    bool IsThere(UnitModel? boss)
    {
        foreach (var giant in giants)
            if (giant.Get<UnitComponent>().model == boss) return true;
        return false;
    }

    bool MayName(Entity guest)
    {
        if (near != guest) (near, nearSince) = (guest, Clock.Time);
        if (Clock.Time < nearSince + SecondsToPass || world.System<RightMomentSystem>() is not { MayCall: true } moment) return false;
        moment.Spoke();
        return true;
    }

    /// <summary>The nearest to whom one can walk. What stands in the picture comes first, also at its edge: nobody is led away from a field full of them. Thieves are known from afar, but nobody walks to another land for one: a door leads there.</summary>
    StepPlace? FindPrey(Vector3 from, string wanted)
    {
        if (wanted.Length == 0) return null;
        if (sought == wanted && Clock.Time < lookedAt + Pause) return ways.Prey;
        (sought, lookedAt) = (wanted, Clock.Time);
        var (hunted, best, land) = (prey, (IsAside: true, Distance: float.PositiveInfinity), LandOf(from));
        prey = default;
        foreach (var entity in units)
        {
            ref var unit = ref entity.Get<UnitComponent>();
            if (unit.model.Key != wanted) continue;
            var away = Vector3.Distance(unit.position, from);
            var isBegun = (unit.targetedRods.Count > 0 || unit.currentHealth < unit.model.MaxHealth) && away < InPicture; // farther away it is a helper who catches it
            var distance = away * (isBegun ? float.Lerp(ShareOfCaught, ShareOfBegun, (unit.currentHealth / unit.model.MaxHealth).ToFloatUnsafe()) : 1);
            var rank = (IsAside: !(isBegun && unit.targetedRods.Count > 0) && (away >= InPicture || !world.System<WorldViewUpdateSystem>().IsSeen(unit.position, wasHidden: entity != hunted)), distance * (entity != hunted ? 1 : away < InPicture ? ShareOfHunted : ShareOfFar));
            if (rank.IsAside && distance * (entity == hunted ? ShareOfHunted : 1) >= InSight && !(unit.model.IsHuntOnlyOnQuest && LandOf(unit.position) == land)) continue;
            if (rank.CompareTo(best) < 0 && world.Ground.CanWalkToUnit(from, unit.position) && !fog.IsCatchingLockedAtPosition(unit.position)) (prey, best) = (entity, rank);
        }

        return prey.IsAlive ? new(prey.Get<UnitComponent>().position, PreyFinder.RingRadius, Unit: wanted) : null;

        string LandOf(Vector3 place) => Lands.OfGoal(Lands.At(place, gameData.CurrentLocation.Value!));
    }

    string FindFeared(HeroModel player)
    {
        foreach (var bite in bites)
            if (bite.targetEntityId.IsAlive && bite.targetEntityId.Has<PlayerHeroMarker>() && bite.attackerEntityId.IsAlive && bite.attackerEntityId.TryGet<UnitComponent>(out var unit)) lastBiter = unit.model.Key;
        foreach (var death in deaths)
            if (death.targetEntityId.IsAlive && death.targetEntityId.Has<PlayerHeroMarker>()) fearedUntil = Clock.Time + SecondsOfFear;
        if (player.IsHurt && !wasHurt && Clock.Time > drivenOff.At + SecondsOfFight && world.Get<UnitsModel>().TryGet(lastBiter, out var biter))
        {
            if (drivenOff.Biter == lastBiter && biter.CaughtCount < drivenOff.Caught + CatchesToKnow) fearedUntil = Clock.Time + SecondsOfFear;
            drivenOff = (lastBiter, biter.CaughtCount, Clock.Time);
        }

        if (lastHealth > BigDouble.Zero && player.Health > lastHealth * Stronger) strongerAt = Clock.Time;
        lastHealth = player.Health;
        if (Clock.Time >= fearedUntil && Clock.Time > strongerAt + SecondsToTryOut && world.System<ChaseAdviceSystem>().Unreachable is { Length: > 0 } fighter)
        {
            (lastBiter, fearedUntil) = (fighter, Clock.Time + SecondsOfFear);
            world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.TOO_TRICKY));
        }

        wasHurt = player.IsHurt;
        if (Clock.Time >= fearedUntil) healthBefore = player.Health;
        else if (player.Health > healthBefore * Stronger) fearedUntil = double.NegativeInfinity; // he tries again
        return Clock.Time < fearedUntil ? lastBiter : "";
    }

    IEnumerable<(Vector3 From, Vector3 To, float Within, string Condition)> FindGates()
    {
        foreach (var gate in gates)
        {
            var data = gate.Get<GateComponent>();
            var condition = gate.TryGet<GateZoneComponent>(out var zone) ? $"{zone.zoneKey}_Opened" : string.Join(" AND ", new[] { data.condition, data.condition2 }.Where(static text => !string.IsNullOrWhiteSpace(text)));
            yield return Beside(data.position, data.door, condition);
        }

        foreach (var gate in timedGates)
        {
            var data = gate.Get<GateTimerComponent>();
            yield return Beside(data.position, data.door, data.model is { IsInfinity: true, QuestKey: { Length: > 0 } quest } ? quest + CoreConstants.Quests.Postfixes.FINISHED : "");
        }

        // Piers and bridges that come with something
        foreach (var activator in Scenes.GetAll<ConditionActivator>(inactive: true))
        {
            if (activator.inverse || activator.target.GetBelow<CrossingProvider>(inactive: true) is not { } crossing) continue;
            yield return (crossing.component.start, crossing.component.end, BesidePier, activator.condition);
        }
    }

    static (Vector3, Vector3, float, string) Beside(Vector3 gate, Transform door, string condition)
    {
        var way = Vector3.Transform(Vector3.UnitX, door.Rotation) * BesideGate;
        return (gate - way, gate + way, GateGround, condition);
    }
}

/// <summary>On the ring to which a compass leads.</summary>
public struct UnitZoneWorldPointMarker;

/// <summary>On the player: that ring is shown, with a pointer of this template.</summary>
public struct HasActiveUnitZoneMarker
{
    public string template;
}
