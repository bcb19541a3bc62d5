using System.Numerics;

namespace Grellix.Tests;

/// <summary>
/// Plays as somebody would who knows the place: steers to the zone that pays best, sells when nothing more fits, and buys
/// the cheapest level that can be paid. All it has is one finger on the screen. What it buys when tells how a place is paced.
/// </summary>
public sealed partial class SimulatedPlayer
{
    /// <summary>Whatever stops the time, he soon taps it away.</summary>
    const int MostFramesInPause = 10 * 60 * 60;

    /// <summary>Frames from one look at the place to the next, and from one tap to the next.</summary>
    const int FramesPerLook = 6, FramesPerTap = 30, ClumsyFrames = 60;

    /// <summary>Clumsy hands steer in one of so many looks.</summary>
    const int ClumsyLooks = 3;

    /// <summary>So often he tries it at a sign. Whoever has just caught something beside a building waits some seconds until it opens.</summary>
    const int MostTaps = 20;

    /// <summary>So long a person plays on before he looks around, and so long he does that.</summary>
    const double SecondsToRest = 600, SecondsOfRest = 30;

    /// <summary>So long he sells and goes on at once, until he looks up after a sale.</summary>
    const double SecondsToLookUp = 60, SecondsOfLook = 2;

    /// <summary>By then the card of a door is open, and he has gone through. Else he steps back for so long, and comes again.</summary>
    const double SecondsAtDoor = 4, SecondsBack = 2;

    /// <summary>No finger pushes for less.</summary>
    const double ShortestPush = 0.2;

    const float Arrived = 1, Beside = 5, StickReach = 120, Patience = 300, HornPerSecond = 25, Doubt = 5, Constancy = 30, StepRound = 0.9f, ShareOfReach = 0.65f;

    static readonly Vector2 low = new(540, 1450), high = new(540, 1150);

    readonly Ground ground = World.Default.Ground;
    readonly HeroesModel heroes;
    readonly CurrenciesModel currencies;
    readonly ConstructionsModel constructions;
    readonly UpgradeConstructionsModel buildings;
    readonly UnitZonesModel zones;
    readonly FogAreasModel fog;
    readonly TeleportsModel teleports;
    readonly ConstructionsProgressModel builds;
    readonly UnitFarmsModel farms;
    readonly ProgressUpgradesModel tracks;
    readonly Filter units;
    readonly GroundPath path = new();
    readonly double started = Clock.Time;
    readonly List<PlayerHabit> habits = [];
    readonly Dictionary<string, double> givenUp = [];
    readonly List<Offer> offers = [];
    readonly Dictionary<string, (int First, double Expected)> learned = [];
    readonly NavigatorState navigator;
    readonly WholeGame game;
    UnitZoneModel? hunted;
    ConstructionModel? door;
    TeleportModel? ride;
    Vector2 stick = low, finger, seen;
    Vector3 stood, target, waitsAt;
    double waitsSince, backUntil;
    double chosen, looksAt, setsOffAt, arrivesAt;
    float ahead;
    int taps;
    double looksUpUntil = Clock.Time;
    double restAt = Clock.Time + SecondsToRest, restedFrom;
    bool isSelling, isSteering, isCircling, isOutOfReach;
    float round = StepRound;

    public SimulatedPlayer(WholeGame game)
    {
        this.game = game;
        navigator = game.App.FlowContext.RootNavigator;
        heroes = game.Get<HeroesModel>();
        currencies = game.Get<CurrenciesModel>();
        constructions = game.Get<ConstructionsModel>();
        buildings = game.Get<UpgradeConstructionsModel>();
        zones = game.Get<UnitZonesModel>();
        fog = game.Get<FogAreasModel>();
        teleports = game.Get<TeleportsModel>();
        builds = game.Get<ConstructionsProgressModel>();
        farms = game.Get<UnitFarmsModel>();
        tracks = game.Get<ProgressUpgradesModel>();
        World.Default.Events<ConstructionUpgradedEvent>().Subscribe(game.Lifetime, Note);
        World.Default.Events<HeroCargoSoldEventData>().Subscribe(game.Lifetime, LookUp);
        habits.AddRange(typeof(PlayerHabit).Assembly.GetTypes().Where(static type => type.IsSubclassOf(typeof(PlayerHabit))).OrderBy(static type => type.Name, StringComparer.Ordinal)
            .Select(type => ((PlayerHabit)Activator.CreateInstance(type)!).With(this, game)));
        units = World.Default.Filter.With<UnitComponent>().Without<UnitIsCatchedMarker>().Build();
    }

    /// <summary>What he is after, and where: for somebody who wants to know why he doesn't get on.</summary>
    public override string ToString() => $"{(isSelling ? "sells" : $"hunts {hunted?.UnitKey}")} at {Hero.Position.X:0}, {Hero.Position.Z:0} on the way to {target.X:0}, {target.Z:0} with {Hero.CurrentCargo:0} of {Hero.CargoSize:0}, page {navigator.Top.Name}, wants {string.Join(", ", offers.Select(Describe))}";

    string Describe(Offer offer) => $"{offer.Key} ({string.Join(", ", offer.Prices.Select(price => $"{currencies.Get(price.Key).Amount.ToDoubleUnsafe():0} of {price.Value.ToDoubleUnsafe():0} {price.Key}"))})";

    /// <summary>Each place of the game has one of its own.</summary>
    public HeroModel Hero => heroes.LocationPlayer;

    /// <summary>In the order in which they were made.</summary>
    public List<Purchase> Purchases { get; } = [];

    /// <summary>What he buys before he stops: keys of buildings, and of whatever else his habits know. Without a list: all buildings.</summary>
    public IReadOnlyList<string>? Stretch { get; init; }

    /// <summary>Pays Gems for whatever he would wait for.</summary>
    public bool IsImpatient { get; init; }

    /// <summary>He notices which prey he catches less of than its ring promises, and goes elsewhere. Whoever buys upgrades does, too.</summary>
    public bool Learns { get => field || Rows.Count > 0; init; }

    /// <summary>The upgrades that he buys on the way, and up to which level.</summary>
    public IReadOnlyDictionary<string, int> Rows { get; init; } = new Dictionary<string, int>();

    /// <summary>What he gathers if nothing is for sale.</summary>
    public string Currency { get; init; } = CurrencyKeys.Money;

    /// <summary>The tasks of the day come before what pays best.</summary>
    public bool DoesMissions { get; init; }

    /// <summary>While a feast lasts, he is there. Who follows the line goes there for a while, before anything else.</summary>
    public bool VisitsFeasts { get; init; }

    /// <summary>Steers in eight directions only, and for a third of each second. So somebody plays who has just met the game.</summary>
    public bool IsClumsy { get; init; }

    /// <summary>So long he takes from one look to the next. Half of it he thinks, then he runs blindly to where he saw something. 0: he looks all the time.</summary>
    public double SecondsPerLook { get; init; }

    /// <summary>Now and then he goes home and does nothing for half a minute: he reads, or looks what has changed. Only then a feast explains itself.</summary>
    public bool Rests { get; init; }

    bool isAtRest;

    bool IsResting => Rests && Clock.Time > restAt;

    /// <summary>With what is in his basket he could pay for something that he can't buy yet.</summary>
    public bool CarriesPrice => offers.Exists(offer => !offer.CanPay && offer.Prices.All(price => currencies.Get(price.Key).Amount + Hero.Carried(price.Key) >= price.Value));

    /// <summary>Nothing of his stretch is left to buy.</summary>
    public bool HasEverything => buildings.Values.TrueForAll(building => building.Model.AtMaxLvl || !IsInStretch(building)) && habits.TrueForAll(static habit => habit.HasEverything);

    /// <summary>Plays so long, or until there is nothing left to buy. Who does as he is told goes on: there are still quests and skies.</summary>
    public void Play(double seconds)
    {
        var (end, last, still) = (Clock.Time + seconds, Clock.Time, 0);
        for (var frame = 0; Clock.Time < end && (Obeys || !HasEverything); frame++)
        {
            still = Clock.Time > last ? 0 : still + 1;
            last = Clock.Time;
            if (still > MostFramesInPause) throw new InvalidOperationException($"The game stands still, and he can't go on from '{navigator.Top.Name}'");
            if (frame % FramesPerLook == 0)
            {
                ListOffers();
                Steer(navigator.Count > 1 ? default : SecondsPerLook > 0 ? GoAsSeen() : IsClumsy && frame % ClumsyFrames * ClumsyLooks >= ClumsyFrames ? default : ChooseWay()); // on a page the finger would press what is there
            }

            if (frame % FramesPerTap == 0) Watch?.Invoke();
            if (frame % FramesPerTap == 0 && (habits.Exists(habit => !(Obeys && habit is BuysUpgrades) && habit.Act()) || (Obeys && DoAsTold())))
            {
                Turn();
                continue;
            }

            // Words and pages that nobody cares for are tapped away.
            if (frame % FramesPerTap == 0 && navigator.Count > 1) Tap(stick);
            else if (frame % FramesPerTap == 0 && !IsResting && WhatToBuy() is { } offer && Distance(offer.Pos) < offer.Radius) Buy(offer);
            Turn();
        }

        Steer(default);
        Turn();
    }

    /// <summary>By the price on its sign, if that is there. If it wants something else first, he comes back later.</summary>
    void Buy(Offer offer)
    {
        Steer(default);
        Turn();
        if (offer.Buy is not null) offer.Buy();
        else if (!Tap("costButton")) Tap("costPanel");
        if (++taps < MostTaps) return;
        givenUp[offer.Key] = Clock.Time + Patience;
        taps = 0;
    }

    /// <summary>Taps what is on the screen under that name, or does nothing.</summary>
    /// <returns>Whether it was there.</returns>
    public bool Tap(string element)
    {
        if (ScreenLayers.Find(element) is not { } button) return false;
        Steer(default);
        Tap(new Vector2(button.MidX, button.MidY));
        return true;
    }

    static void Tap(Vector2 place)
    {
        Input.PointerDown(0, place);
        Turn();
        Input.PointerUp(0, place);
        Turn();
    }

    void LookUp(ReadOnlySpan<HeroCargoSoldEventData> sales)
    {
        if (Clock.Time > looksUpUntil + SecondsToLookUp && Hero.CurrentCargo == 0) looksUpUntil = Clock.Time + SecondsOfLook;
    }

    void Note(ReadOnlySpan<ConstructionUpgradedEvent> upgrades)
    {
        foreach (var upgrade in upgrades) Note(upgrade.constructionKey, buildings.Get(upgrade.constructionKey).Model.Lvl);
    }

    /// <summary>A habit has bought something.</summary>
    public void Note(string key, int level)
    {
        taps = 0;
        Purchases.Add(new Purchase(Clock.Time - started, key, level));
    }

    void Steer(Vector2 way)
    {
        if (way == default)
        {
            if (isSteering) Input.PointerUp(0, finger);
            isSteering = false;
            return;
        }

        if (isSteering && Hero.Position == stood)
        {
            Input.PointerUp(0, finger);
            stick = stick == low ? high : low; // a sign lies under the finger
            isSteering = false;
        }

        stood = Hero.Position;
        if (!isSteering) Input.PointerDown(0, stick);
        isSteering = true;
        finger = stick + new Vector2(way.X, -way.Y) * StickReach;
        Input.PointerMoved(0, finger);
    }

    static void Turn() => Frame.Turn(PlayedPlace.Step);

    /// <summary>So far he goes from one look to the next.</summary>
    float StepPerLook => (float)(Hero.MovementSpeed.ToDoubleUnsafe() * FramesPerLook * PlayedPlace.Step);

    Vector2 GoAsSeen()
    {
        if (Clock.Time >= looksAt)
        {
            looksAt = Clock.Time + SecondsPerLook;
            seen = ChooseWay();
            setsOffAt = Clock.Time + SecondsPerLook / 2;
            arrivesAt = Math.Min(setsOffAt + Math.Max(ahead / Hero.MovementSpeed.ToDoubleUnsafe(), ShortestPush), looksAt);
        }

        return Clock.Time >= setsOffAt && Clock.Time < arrivesAt ? seen : default;
    }

    Vector2 ChooseWay()
    {
        if (Clock.Time < looksUpUntil) return default;
        (door, ride, isOutOfReach) = (null, null, false);
        var goal = IsResting ? HomeNear(Hero.Position) : Obeys ? FollowLine() : ChooseGoal();
        if (!Obeys || IsResting)
        {
            ride = CanReach(goal) ? null : RideTo(goal);
            door = ride is null ? null : DoorOf(ride);
        }

        if (door is not null) goal = door.Pos;
        if (Clock.Time < backUntil && constructions.LocationValues.Where(building => building.Pos != goal && CanReach(building.Pos)).MinBy(building => Distance(building.Pos)) is { } other) goal = other.Pos;
        var isThere = IsAtBuilding(goal);
        ground.Nearest(goal, 100, out goal); // nobody stands inside a building
        target = goal;
        if (IsResting && HasRestedAt(goal)) return default;
        if (Distance(goal) <= StepPerLook && !isSelling && !isCircling && !isOutOfReach && isThere && (!Obeys || IsAtSign) && !SeesOtherCard()) return default; // who runs to and fro over a place never stops there, and no sign opens. To sell, one need not stop, and among those who bite nobody does
        if (ground.Path(Hero.Position, goal, path))
        {
            var ahead = path.Corners.FindLastIndex(corner => !ground.Blocked(Hero.Position, corner));
            while (ahead < path.Corners.Count - 1 && (ahead < 0 || Distance(path.Corners[ahead]) < Arrived)) ahead++;
            goal = path.Corners[ahead];
        }

        var way = new Vector2(goal.X - Hero.Position.X, goal.Z - Hero.Position.Z);
        ahead = way.Length();
        if (ahead <= Arrived) return default;
        if (Obeys) way = RoundCorners(way);
        return IsClumsy ? Eighth(way) : Vector2.Normalize(way);
    }

    /// <summary>He has stopped at a door, but the card of the building from which he comes is still open. Then a person steps back and comes again.</summary>
    bool SeesOtherCard()
    {
        if (!IsAtDoor || Vector3.Distance(Hero.Position, waitsAt) > Arrived) (waitsAt, waitsSince) = (Hero.Position, Clock.Time);
        if (Clock.Time < waitsSince + SecondsAtDoor) return false;
        (waitsSince, backUntil) = (Clock.Time, Clock.Time + SecondsBack);
        return true;
    }

    /// <summary>So near that the sign or the door opens, if a building stands there. Fast as he is, he is a step away from it sooner.</summary>
    bool IsAtBuilding(Vector3 place) => constructions.LocationValues.Find(building => building.Pos == place) is not { } building || Distance(place) < building.Radius;

    /// <summary>Whether he has come there, and stays. Then he may step aside by himself, so that the house is seen.</summary>
    bool HasRestedAt(Vector3 home)
    {
        isAtRest |= Distance(home) <= Math.Max(StepPerLook, Beside);
        if (!isAtRest) restedFrom = Clock.Time;
        else if (Clock.Time > restedFrom + SecondsOfRest) (isAtRest, restAt) = (false, Clock.Time + SecondsToRest);
        return restedFrom < Clock.Time;
    }

    static Vector2 Eighth(Vector2 way)
    {
        var (y, x) = MathF.SinCos(MathF.Round(MathF.Atan2(way.Y, way.X) / MathF.Tau * 8) / 8 * MathF.Tau);
        return new Vector2(x, y);
    }

    Vector3 ChooseGoal()
    {
        isSelling = Hero.CurrentCargo > 0 && (isSelling || !Hero.HasEnoughCargoFor(hunted?.Unit.Size ?? 1) || habits.Exists(static habit => habit.WantsHome));
        if (isSelling) return HomeNear(Hero.Position);
        foreach (var habit in habits)
            if (habit.Goal is { } goal)
                return goal;
        if (WhatToBuy() is { } offer) return offer.Pos;

        if (!Learns || hunted is null || Clock.Time > chosen + Constancy || !CanHunt(hunted))
        {
            hunted = zones.LocationValues.Where(CanHunt).MaxBy(Worth);
            chosen = Clock.Time;
        }

        if (hunted is null) return HomeNear(Hero.Position);
        var prey = Distance(hunted.Pos) > hunted.Def.maxPatrolArea + 10 ? hunted.Pos : NearestUnit(hunted) ?? hunted.Pos;
        isOutOfReach = Distance(prey) >= Hero.CatchingRadius.ToFloatUnsafe(); // fast as he is, he would stop a step too early and wait there
        if (Learns && !isOutOfReach) Learn(hunted);
        return hunted.Unit.Def.visibleAttackZone ? OutOfSight(prey, hunted.Unit.DetectionRadius) : prey;
    }

    /// <summary>Who flees or is hard to reach isn't worth what his ring promises.</summary>
    void Learn(UnitZoneModel zone)
    {
        var before = learned.GetValueOrDefault(zone.UnitKey, (zone.Unit.CaughtCount, 0));
        learned[zone.UnitKey] = (before.First, before.Expected + FramesPerLook * (IsClumsy ? ClumsyLooks : 1) * PlayedPlace.Step * Hero.RodsCount.ToDoubleUnsafe() / SecondsToCatch(zone.Unit));
    }

    double Experience(UnitModel unit) => learned.TryGetValue(unit.Key, out var known) ? (unit.CaughtCount - known.First + Doubt) / (known.Expected + Doubt) : 1;

    double SecondsToCatch(UnitModel unit) =>
        Math.Max(unit.Def.minCatchTimeSeconds, (unit.Health / Hero.CatchingSpeed).ToDoubleUnsafe()) + unit.MaxArmor.ToDoubleUnsafe() / HornPerSecond;

    /// <summary>As long arms reach farther than those who bite can see.</summary>
    Vector3 OutOfSight(Vector3 prey, float radius)
    {
        var reach = Hero.CatchingRadius.ToFloatUnsafe();
        var way = (Hero.Position - prey) with { Y = 0 };
        return reach <= radius || way == default ? prey : prey + Vector3.Normalize(way) * ((radius + reach) / 2);
    }

    bool CanHunt(UnitZoneModel zone) => zone is { IsActive: true, IsUnlocked: true, ManualSpawn: false } && Population(zone) > 0 && zone.Unit.PlayerAdaptation >= zone.Unit.BiomAdaptation
        && !fog.IsCatchingLockedAtPosition(zone.Pos) && !habits.Exists(habit => habit.Avoids(zone)) && CanGo(zone.Pos);

    /// <summary>How many he can catch there in a row. Most rings refill meanwhile.</summary>
    static int Population(UnitZoneModel zone) => zone.SpawnTimeSeconds < 10 ? int.MaxValue : zone.UnitCount;

    /// <summary>Where he runs who runs round a giant: whoever stands is hit hardest. Where something is in his way he turns round, and then goes on so: else he would only step to and fro there.</summary>
    public Vector3 Beyond(Vector3 giant)
    {
        var way = Hero.Position - giant;
        var places = Array.ConvertAll<float, Vector3>([round, -round, MathF.PI], step =>
        {
            var (sin, cos) = MathF.SinCos(MathF.Atan2(way.Z, way.X) + step);
            return giant + new Vector3(cos, 0, sin) * (Hero.CatchingRadius.ToFloatUnsafe() * ShareOfReach);
        });
        var free = Array.FindIndex(places, place => IsOnGround(place) && !ground.Blocked(Hero.Position, place));
        if (free < 0) free = Math.Max(Array.FindIndex(places, IsOnGround), 0);
        if (free == 1) round = -round;
        return places[free];
    }

    bool IsOnGround(Vector3 place) => ground.Nearest(place, 100, out var near) && Vector2.Distance(new(place.X, place.Z), new(near.X, near.Z)) < Arrived;

    public bool CanReach(Vector3 place) => ground.PieceAt(place, 100) == ground.PieceAt(Hero.Position, 100);

    /// <summary>He stands before a door that he wants to go through.</summary>
    public bool IsAtDoor => door is not null && Distance(door.Pos) < door.Radius;

    /// <summary>Which of the ways that begin at a door he takes: who does as he is told the one to which the line leads.</summary>
    public string? Ride => Obeys ? Guidance.Teleport : ride?.Key;

    /// <summary>On foot, or through one door.</summary>
    public bool CanGo(Vector3 place) => CanReach(place) || RideTo(place) is not null;

    /// <summary>Of all that end there the one with the least to walk.</summary>
    TeleportModel? RideTo(Vector3 place)
    {
        var piece = ground.PieceAt(place, 100);
        return teleports.Values.Where(teleport => teleport.IsOpen && ground.PieceAt(teleport.TargetPosition, 100) == piece
                && DoorOf(teleport) is { IsActive: true } door && !string.IsNullOrEmpty(door.WorldUIKey) && door.Location == Hero.Def.location && CanReach(door.Pos))
            .MinBy(teleport => Distance(DoorOf(teleport).Pos) + Vector3.Distance(teleport.TargetPosition, place));
    }

    ConstructionModel DoorOf(TeleportModel teleport) => constructions.Get(teleport.Construction);

    /// <summary>The nearest building that empties a load.</summary>
    Vector3 HomeNear(Vector3 place) => constructions.LocationValues.Where(building => building is { IsHomeBuilding: true, IsActive: true, Lvl: > 0 } && CanGo(building.Pos))
        .Select(static building => building.Pos).MinBy(home => Vector3.DistanceSquared(home, place));

    bool IsInStretch(UpgradeConstructionModel building) => Stretch?.Contains(building.Model.Key) != false;

    /// <summary>All that is for sale where he can go, whether he can pay it or not.</summary>
    void ListOffers()
    {
        offers.Clear();
        foreach (var building in buildings.Values)
            if (IsInStretch(building) && !IsLevelOfTrack(building.Model) && (Stretch is null || !builds.TryGet(building.Key, out _)) && building.Model.Location == Hero.Def.location && building.Model.Farms.TrueForAll(key => farms.Get(key).IsUnlocked) && building.UpgradeAvailability.Type is UpgradeAvailabilityType.Available or UpgradeAvailabilityType.NoEnoughCurrency)
                offers.Add(new Offer(building.Key, building.Model.Pos, building.Model.Radius, building.UpgradePrices, building.UpgradeAvailability.Type == UpgradeAvailabilityType.Available, IsSoldInPopup(building.Model) ? () => World.Default.Execute(new UpgradeConstructionCommand(building.Key, 1)) : null));
        foreach (var habit in habits) offers.AddRange(habit.Offers);
        offers.RemoveAll(offer => !CanGo(offer.Pos));
    }

    /// <summary>No sign sells it: it comes with the building's upgrades.</summary>
    bool IsLevelOfTrack(ConstructionModel building) => building.Lvl > 0 && tracks.Values.Exists(track => track.ConstructionKey == building.Key);

    /// <summary>Its sign only opens the popup.</summary>
    static bool IsSoldInPopup(ConstructionModel building) =>
        building.WorldUIKey is CoreConstants.WorldUIKeys.MARKET or CoreConstants.WorldUIKeys.UNIT_FARM || building is { WorldUIKey: CoreConstants.WorldUIKeys.MARKET_UNLOCK, Lvl: > 0 };

    Offer? WhatToBuy() => Obeys ? WhatToBuyAsTold() : offers.Where(offer => offer.CanPay && Clock.Time >= givenUp.GetValueOrDefault(offer.Key)).MinBy(static offer => offer.Prices.Values.DefaultIfEmpty(BigDouble.Zero).Max().ToDoubleUnsafe());

    /// <summary>How much of the next level that can be bought for its currency a zone pays in a second.</summary>
    double Worth(UnitZoneModel zone)
    {
        var unit = zone.Unit;
        var seconds = SecondsToCatch(unit) / Experience(unit);
        var catches = Math.Min(Math.Floor((Hero.CargoSize / BigDouble.Max(unit.Size, 1)).ToDoubleUnsafe()), Population(zone));
        var way = 2 * Vector3.Distance(zone.Pos, HomeNear(zone.Pos)) / Hero.MovementSpeed.ToDoubleUnsafe();
        var worth = 0.0;
        foreach (var (currency, amount) in unit.CurrentCost)
        {
            var owned = currencies.Get(currency).Amount;
            var prices = offers.Select(offer => offer.Prices.GetValueOrDefault(currency)).Where(price => price > owned).ToList();
            if (prices.Count == 0 && currency != Currency) continue;
            var missing = prices.Count == 0 ? 1e15 : Math.Max((prices.Min() - owned).ToDoubleUnsafe(), 1);
            worth += Math.Min(catches * amount.ToDoubleUnsafe() / missing, 1) / (way + catches * seconds / Hero.RodsCount.ToDoubleUnsafe());
        }

        return worth;
    }

    Vector3? NearestUnit(UnitZoneModel zone)
    {
        (Vector3 Place, float Distance)? nearest = null;
        var (held, count) = (Vector3.Zero, 0); // he goes along with what his tentacles hold
        var farthest = zone.Def.maxPatrolArea * (Learns ? 4 : 2); // who has come far runs after those that flee
        foreach (var entity in units)
        {
            var unit = entity.Get<UnitComponent>();
            if (unit.model.Key == zone.UnitKey && unit.targetedRods.Count > 0 && Distance(unit.position) < Hero.CatchingRadius.ToFloatUnsafe() * 1.2f) (held, count) = (held + unit.position, count + 1);
            if (unit.model.Key == zone.UnitKey && Vector3.Distance(unit.position, zone.Pos) < farthest && !(Distance(unit.position) >= nearest?.Distance))
                nearest = (unit.position, Distance(unit.position));
        }

        return count > 0 && zone.Unit.BehaviourType == UnitBehaviourType.escaper ? held / count : nearest?.Place;
    }

    float Distance(Vector3 to) => Vector2.Distance(new Vector2(to.X, to.Z), new Vector2(Hero.Position.X, Hero.Position.Z));

    /// <summary>Something that is for sale in the place.</summary>
    /// <param name="Key">Of what is bought.</param>
    /// <param name="Pos">Where its sign stands.</param>
    /// <param name="Radius">So near he has to be.</param>
    /// <param name="Prices">By currency.</param>
    /// <param name="CanPay">Whether it can be bought now.</param>
    /// <param name="Buy">What he does there. By itself: he taps the price.</param>
    public sealed record Offer(string Key, Vector3 Pos, float Radius, Dictionary<string, BigDouble> Prices, bool CanPay, Action? Buy = null);

    /// <param name="Time">Seconds since the player began.</param>
    /// <param name="Building">Its key.</param>
    /// <param name="Level">The one that was reached.</param>
    public sealed record Purchase(double Time, string Building, int Level)
    {
        public override string ToString() => $"{TimeSpan.FromSeconds(Time):hh\\:mm\\:ss} {Building} {Level}";
    }
}
