using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>Draws a line of arrows from the player to the nearest of the places that tutorials point at.</summary>
public sealed partial class PlayerNavAidSystem(World world, TemplateCache templates, GameData gameData, GuidanceModel guidance, Ways ways, ConstructionsModel constructions, CurrenciesModel currencies, GamePropertiesModel properties) : GameSystem
{
    /// <summary>How much farther the player must go away before the arrows come back.</summary>
    const float Hysteresis = 1.12f;

    const string ShownWay = "shown way";
    const int CurvePoints = 30;
    const float Arrived = 24;

    /// <summary>Who walks for so long without coming nearer to what lies so far away is shown the way without asking. A step nearer is none.</summary>
    const float SecondsLost = 4, BeyondScreen = 60, StepNearer = 3;

    /// <summary>So many times whoever is to sell his load is shown at once where that is sold. The market looks as if it were there.</summary>
    public const int FirstSales = 8;

    /// <summary>Who is shown a way elsewhere than the line at the top leads comes nearer as long as he wants to go there. Else he walks away for so long, or leaves it for so long.</summary>
    const float SecondsTurned = 4, SecondsLeft = 30, SecondsStayed = 1;

    /// <summary>What he has asked for by its name stays until he is there, whatever he does on his way. So long without a step nearer he has forgotten it.</summary>
    const float SecondsForgotten = 300;

    /// <summary>Whoever has run past a door finds back to it.</summary>
    const float SecondsPastDoor = 15;

    /// <summary>So much longer than the straight line a way round trees and houses may be. Else a river lies between, and he isn't there yet.</summary>
    const float Detour = 2;

    /// <summary>So long, and until he is so far away again, whoever has come to an animal reads its name.</summary>
    const double SecondsThere = 30;
    const float LeftAgain = 45;

    /// <summary>Whoever has been shown the way sees it begin at his feet: for so long the arrows are so much larger.</summary>
    const float SecondsToSet = 4, SecondsToShrink = 1, LargeArrows = 1.5f;

    /// <summary>So far within the reach of a building the arrows end.</summary>
    const float ShareOfReach = 0.9f;

    /// <summary>And so near to that point: he stands there.</summary>
    const float AtBuilding = 6;

    /// <summary>Arrows end beside a building, and prey moves.</summary>
    const float SamePlace = 30;

    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<NavMeshAgentComponent>().With<VelocityComponent>().With<PositionComponent>().Build();
    readonly Filter points = world.Filter.With<ConstructionComponent>().With<BasePointMarker>().Build();
    readonly List<NavSystemTarget> targets = [];
    readonly EventStream<UnitEatenEvent> meals = world.Events<UnitEatenEvent>();
    readonly Dictionary<string, bool> navProximitySuppressed = [];

    sealed class NavSystemTarget
    {
        public required string key;
        public required SceneObject navObj;
        public required Line rend;
        public required Vector3 targetPos;
        public required int resolution;
        public required bool loop;
        public required float radius;
        public required float width;
        public float distance;

        /// <summary>So long the player has seen it, and not only the view that flew along it.</summary>
        public float seen;

        /// <summary>Along the way.</summary>
        public float left = float.PositiveInfinity;

        /// <summary>For which place of the player, and for which ground, the line was drawn.</summary>
        public (Vector3 From, int Build)? drawnFor;
    }

    /// <summary>What the line at the top said when the player was shown the way.</summary>
    NextStep? askedBy;

    bool leadsHome;

    /// <summary>The guest who was there already when the way was shown: he is after something else.</summary>
    string passed = "";

    /// <summary>He has asked for something of his own, whatever the line at the top says.</summary>
    bool isOwnWish;

    /// <summary>What lies behind the door to which the arrows lead. They go on there.</summary>
    (StepPlace Place, string? Door, double Until) behindDoor;

    /// <summary>What the line at the top leads to, how near the player has come to it, and how long he has walked since.</summary>
    (string Key, float Nearest, float Walked) sought;

    /// <summary>The arrows lie there though nobody has asked for them.</summary>
    bool isUnasked;

    /// <summary>The shown way leads elsewhere than the line at the top, how near its end has come, and how long the player has walked and waited since.</summary>
    (bool IsAside, float Nearest, float Walked, float Passed) aside;

    /// <summary>He has come to the animal that he was shown, and by then has caught one, or does something else.</summary>
    double thereUntil;

    /// <summary>So long he may still stand where he can pay for his goal: he stood there when he asked for something else.</summary>
    float untilLeft;

    /// <summary>He has asked who brings so much of it. Once he has that, he needs them no more, and once he carries it, it only has to be sold.</summary>
    (string Currency, BigDouble Amount)? price;

    /// <summary>Until then he still wants that.</summary>
    double priceUntil;

    /// <summary>What he has asked for is in his load, and the arrows lead to where he sells it.</summary>
    public bool IsToSell { get; private set; }

    /// <summary>The building at the end of the arrows, if there is one.</summary>
    ConstructionModel? endBuilding;

    /// <summary>The animals to whom the arrows lead, and where. Nobody: they lead to something else.</summary>
    (string Unit, Vector3 Position) herd = ("", default);

    /// <summary>The building, or whoever lives there, to which the player was shown the way, until he stands there, or has caught one. None: the arrows lead where the line at the top says.</summary>
    public StepPlace? Shown => ways.Asked;

    /// <summary>Empty: it is no building.</summary>
    public string ShownBuilding => Shown?.Building ?? "";

    /// <summary>There are arrows to follow.</summary>
    public bool IsLeading { get; private set; }

    public bool HasShownWay => ShownWayEnd is not null;

    /// <summary>He has asked for them himself.</summary>
    public bool HasOwnWay => isOwnWish && HasShownWay;

    /// <summary>The way ends behind a door, so it stays until he has gone through.</summary>
    bool LeadsThroughDoor => Clock.Time < behindDoor.Until;

    /// <summary>The end of the way that the player has been shown, until he comes there.</summary>
    public Vector3? ShownWayEnd => ShownTarget?.targetPos;

    NavSystemTarget? ShownTarget => targets.Find(static target => target.key == ShownWay);

    /// <summary>Starts to point at a place, unless this key is shown already.</summary>
    /// <param name="key">Names it for <see cref="Hide"/>.</param>
    /// <param name="target">The place.</param>
    /// <param name="resolution">Points of the curve between two corners of the way.</param>
    /// <param name="loop">Whether the curve is closed.</param>
    /// <param name="navTemplate">The line's template. None: the usual arrows.</param>
    /// <param name="hideRadius">So near the player needs no arrows.</param>
    public void Show(string key, Vector3 target, int resolution, bool loop, Template? navTemplate, float hideRadius)
    {
        if (targets.Exists(other => other.key == key)) return;

        var instance = (navTemplate ?? templates.Get("FX/PathArrows")).Instantiate(default, Quaternion.Identity);
        var line = instance.GetBelow<Line>(inactive: true) ?? throw new InvalidOperationException($"'{instance.Template}' has no line");
        targets.Add(new NavSystemTarget
        {
            key = key,
            navObj = instance,
            rend = line,
            width = line.width,
            targetPos = target,
            resolution = resolution,
            loop = loop,
            radius = hideRadius,
        });
        navProximitySuppressed.Remove(key);
    }

    static void Resize(NavSystemTarget target, float dt)
    {
        if (!Showing.IsViewAway) target.seen += dt;
        target.rend.width = target.width * (1 + (LargeArrows - 1) * Math.Clamp((SecondsToSet + SecondsToShrink - target.seen) / SecondsToShrink, 0, 1));
    }

    /// <summary>Whether the player's creature could walk there now. Without ground nothing is said about that.</summary>
    public bool CanWalkTo(Vector3 target, float within) =>
        !world.Ground.IsThere || !players.TryFirst(out var player) || world.Ground.CanWalk(player.Get<PositionComponent>().position, target, within);

    /// <summary>Points to what the player has just been shown, until he comes there, is shown something else, or has something else to do.</summary>
    /// <param name="target">The place.</param>
    /// <param name="building">It stands there, and the line at the top may speak of something else.</param>
    /// <param name="isOwnWish">The arrows stay until he is there, turns away or has something to hand in, also if the line at the top changes.</param>
    /// <param name="behindDoor">Where they go on, if the place is only a door on the way.</param>
    /// <param name="prey">Who lives there, or behind the door.</param>
    /// <param name="price">He needs to go there only until he has so much of it.</param>
    public void LeadTo(Vector3 target, string building = "", bool isOwnWish = false, StepPlace? behindDoor = null, string prey = "", (string Currency, BigDouble Amount)? price = null)
    {
        Hide(ShownWay);
        (this.isOwnWish, passed) = (isOwnWish, guidance.Guest);
        herd = (prey, target);
        this.behindDoor = behindDoor is { } place ? (place, DoorTo(place), Clock.Time + SecondsForgotten) : default;
        (askedBy, leadsHome, isUnasked, untilLeft, aside, this.price) = (guidance.Own, false, false, SecondsTurned, (false, float.PositiveInfinity, 0, 0), price);
        priceUntil = Clock.Time + SecondsForgotten;
        if (!players.TryFirst(out var player) || !CanWalkTo(target, Arrived)) return;
        var position = player.Get<PositionComponent>().position;
        if (Vector3.Distance(position, target) < (behindDoor is null ? Arrived : StepNearer)) return;
        endBuilding = constructions.LocationValues.Find(one => one.Pos == target);
        target = endBuilding is null ? Before(target, position) : EdgeOf(endBuilding, position);
        var near = endBuilding is null ? Arrived : MathF.Min(AtBuilding, Vector3.Distance(position, target) / 2); // whoever sets out beside it may not see it yet
        Show(ShownWay, target, CurvePoints, loop: false, navTemplate: null, near);
        ways.Asked = building.Length > 0 || isOwnWish && prey.Length > 0 ? behindDoor ?? new(target, Arrived, building, prey, gameData.CurrentLocation.Value!) : null;
    }

    /// <summary>Nobody stands inside a building. Its card opens before he is at the wall, and arrows there would lie on its stones. Seen from afar that point may lie on another shore, so it is one of the way.</summary>
    Vector3 EdgeOf(ConstructionModel building, Vector3 from)
    {
        var reach = MathF.Max(building.Radius * ShareOfReach, Arrived / 2);
        if (!world.Ground.Nearest(building.Pos, reach, out var wall) || !world.Ground.Path(from, wall, path) || path.Status != PathStatus.Complete) return Before(building.Pos, from, reach);
        var left = path.Length;
        while (left > 1 && Vector3.Distance(path.At(left - 1), building.Pos) < reach) left--;
        return path.At(left);
    }

    Vector3 Before(Vector3 target, Vector3 from, float reach = Arrived / 2)
    {
        world.Ground.Nearest(target + Maths.Direction(from - target) * reach, Arrived, out var end);
        return end;
    }

    /// <summary>To a building that a window has spoken of. If it is in another land, he goes there when he likes.</summary>
    public void LeadToBuilding(ConstructionModel building)
    {
        if (ways.To(building.Pos, building.Radius, building.Location).Door is null) LeadTo(building.Pos, building.Key, isOwnWish: true);
    }

    /// <summary>To a place for which he has asked, and first to the door on the way.</summary>
    public void LeadOnTo(StepPlace place) => LeadOnTo(place, isOwnWish: true, price: null);

    void LeadOnTo(StepPlace place, bool isOwnWish, (string, BigDouble)? price)
    {
        var door = DoorTo(place);
        LeadTo(door is null ? place.Position : constructions.Get(door).Pos, isOwnWish ? place.Building : "", isOwnWish, door is null ? null : place, place.Unit, price);
    }

    string? DoorTo(StepPlace place) => ways.To(place.Position, place.Radius, place.Location).Door;

    /// <summary>Until the load is sold. Who needn't sell it yet has asked where that is, and reads it until he is there.</summary>
    public void LeadHome()
    {
        if (!points.TryFirst(out var point)) return;
        var (home, isCalled) = (point.Get<ConstructionComponent>(), guidance.Call != HomeCall.None);
        LeadTo(home.position, isCalled ? "" : home.model.Key, isOwnWish: !isCalled);
        leadsHome = isCalled;
    }

    /// <summary>To his goal.</summary>
    public void TurnBack() => Hide(ShownWay);

    public void Hide(string key)
    {
        navProximitySuppressed.Remove(key);
        if (key == ShownWay) (ways.Asked, price, IsToSell) = (null, null, false);
        var at = targets.FindIndex(target => target.key == key);
        if (at < 0) return;
        targets[at].navObj.Destroy();
        targets.RemoveAt(at);
    }

    public override void Update(float dt)
    {
        IsLeading = false;
        if (gameData.IsIntroCinematicActive.Value) return;
        if (IsThroughDoor()) LeadOnTo(behindDoor.Place, isOwnWish, price); // there may be another one
        else if (FindGoalBehindDoor() is { } own) LeadOnTo(own, isOwnWish: false, price: null);
        if (Shown is { } goal && !HasShownWay && !IsStillThere(goal)) ways.Asked = null;
        if (IsPriceInLoad()) LeadToSale();
        LeadWhoIsLost(dt);
        if (targets.Count == 0) return;

        foreach (var player in players)
        {
            var agent = player.Get<NavMeshAgentComponent>().agent;
            var position = player.Get<PositionComponent>().position;
            FollowHerd(position);
            foreach (var target in targets) target.distance = Vector3.Distance(position, target.targetPos);
            if (IsAtEnd(position)) Arrive(player);
            else if (!IsShownWayWanted() || IsLeft(player, dt) || CanPayHere(player, dt) || HasPrice()) Hide(ShownWay);
            targets.Sort(static (one, other) => one.distance != other.distance ? one.distance.CompareTo(other.distance) : string.CompareOrdinal(one.key, other.key));
            for (var i = 0; i < targets.Count; i++)
            {
                if (IsSuppressed(targets[i]) || i > 0 || Waits(targets[i])) Clear(targets[i]);
                else
                {
                    IsLeading = true;
                    Resize(targets[i], dt);
                    Draw(targets[i], position, agent);
                }
            }
        }
    }

    /// <summary>Others of their kind may be nearer by now, and the pointer leads to those.</summary>
    void FollowHerd(Vector3 position)
    {
        if (herd.Unit.Length == 0 || LeadsThroughDoor || ShownTarget is not { } way || guidance.Target is not { } goal || goal.Unit != herd.Unit || Vector3.Distance(goal.Position, herd.Position) < SamePlace) return;
        herd.Position = goal.Position;
        way.targetPos = Before(goal.Position, position);
        (way.left, way.drawnFor) = (float.PositiveInfinity, null);
        aside.Nearest = float.PositiveInfinity;
    }

    bool IsThroughDoor() => LeadsThroughDoor && behindDoor.Place is var place
        && ways.To(place.Position, place.Radius, place.Location) is { IsOpen: true, Gate: null, Door: var next } && next != behindDoor.Door;

    /// <summary>To this place the line at the top has led him, and from here it sends him there through a door.</summary>
    StepPlace? FindGoalBehindDoor() => !LeadsThroughDoor && !isOwnWish && !isUnasked
        && ShownWayEnd is { } end && guidance.Own is { Place: { } own } step && step.IsSameAs(askedBy) && Vector3.Distance(end, own.Position) < SamePlace
        && DoorTo(own) is not null ? own : null;

    bool IsAtEnd(Vector3 position) => !LeadsThroughDoor && ShownTarget is { } way && (IsWithin(way, way.radius) || IsPreyHere(position) || IsCardOpen(endBuilding?.Key ?? ""));

    bool IsPriceInLoad() => price is var (currency, amount) && Clock.Time < priceUntil && players.TryFirst(out var player)
        && player.Get<HeroComponent>().model.Carried(currency) is var carried && carried > BigDouble.Zero && currencies.Get(currency).Amount is var owned && owned < amount && owned + carried >= amount;

    /// <summary>A crab that is coming does that for him.</summary>
    void LeadToSale()
    {
        Hide(ShownWay);
        if (ways.AreCarriersComing) return;
        LeadHome();
        IsToSell = ShownBuilding.Length > 0;
    }

    bool HasPrice() => price is var (currency, amount) && currencies.Get(currency).Amount >= amount;

    /// <summary>Other arrows than these stay until they are followed.</summary>
    void LeadWhoIsLost(float dt)
    {
        var goal = guidance.Target;
        if (isUnasked && ShownWayEnd is { } end && (goal is null || Vector3.Distance(end, goal.Value.Position) > Arrived)) Hide(ShownWay);
        if (goal is not { } place || targets.Count > 0 || !players.TryFirst(out var player) || guidance.Next is not { IsClaim: false, IsToWaitForCrab: false, Kind: StepKind.Unload or > StepKind.Sky } next)
        {
            sought = default;
            return;
        }

        var distance = Vector3.Distance(player.Get<PositionComponent>().position, place.Position);
        if (sought.Key != place.Key || distance < sought.Nearest - StepNearer) sought = (place.Key, distance, 0);
        else if (player.Get<VelocityComponent>().velocity != default) sought.Walked += dt;
        if (next.Kind is StepKind.Unload or StepKind.Sell && distance > Arrived && properties.Get(GameProperties.Ints.CargoSold) < FirstSales)
        {
            if (next.Kind == StepKind.Unload) LeadHome();
            else LeadTo(place.Position);
            return;
        }

        if (sought.Walked < SecondsLost && next.Kind != StepKind.HandIn || distance < BeyondScreen) return; // what he brings is worth a way without wrong turns
        sought = default;
        if (next.Kind == StepKind.Unload) LeadHome();
        else LeadTo(place.Position, prey: place.Unit);
        isUnasked = true;
    }

    public override void Dispose()
    {
        foreach (var target in targets) target.navObj.Destroy();
        targets.Clear();
        navProximitySuppressed.Clear();
        ways.Asked = null;
    }

    bool IsSuppressed(NavSystemTarget target)
    {
        var reach = navProximitySuppressed.GetValueOrDefault(target.key) ? target.radius * Hysteresis : target.radius;
        return navProximitySuppressed[target.key] = IsWithin(target, reach);
    }

    /// <summary>Also along the way.</summary>
    static bool IsWithin(NavSystemTarget target, float reach) => target.distance < reach && (float.IsPositiveInfinity(target.left) || target.left < reach * Detour);

    /// <summary>Whichever of them he sees.</summary>
    bool IsPreyHere(Vector3 position) => ways.Prey is { Unit: var unit } prey && unit == herd.Unit && Vector3.Distance(prey.Position, position) < LeftAgain
        && world.System<WorldViewUpdateSystem>().IsSeen(prey.Position, wasHidden: false);

    /// <summary>From behind a building the end of the arrows may be far.</summary>
    bool IsCardOpen(string key) => world.System<ConstructionGeneratorSystem>().TryFind(key, out var building) && building.Has<OpenSignMarker>();

    /// <summary>He needs no arrows any more, but the line at the top still speaks of an animal. Whoever only runs past a building for which he has asked isn't there yet, but he sells in passing.</summary>
    void Arrive(Entity player)
    {
        var hasSold = ShownBuilding == ways.Home && player.Get<HeroComponent>().model.CurrentCargo == BigDouble.Zero;
        if (isOwnWish && ShownBuilding.Length > 0 && !hasSold && !ways.IsInFight && player.Get<VelocityComponent>().velocity != default) return;
        var (goal, wanted) = (Shown, price);
        if (behindDoor.Until == 0 && world.System<ConstructionGeneratorSystem>().TryFind(ShownBuilding, out var building))
            world.System<ConstructionUiDynamicDataSystem>().Call(building, player.Get<PositionComponent>().position);
        Hide(ShownWay);
        if (goal is { Unit.Length: > 0 }) (ways.Asked, thereUntil, price) = (goal, Clock.Time + SecondsThere, wanted);
    }

    /// <summary>He is about to catch whom he was shown.</summary>
    bool IsStillThere(StepPlace goal) => Clock.Time < thereUntil && players.TryFirst(out var player)
        && Vector3.Distance(player.Get<PositionComponent>().position, goal.Position) <= LeftAgain && !HasCaught(goal.Unit, player);

    /// <summary>Who can carry no more goes home first, who is hurt rests, and a guest doesn't stay, unless he has asked for the way since that one came. Nor can one walk there who has gone through a door meanwhile. There a pointer leads.</summary>
    bool Waits(NavSystemTarget target) => target.key == ShownWay
        && (guidance.Next is { Kind: StepKind.Rest } || guidance.Guest is { Length: > 0 } guest && (isUnasked || guest != passed) || !leadsHome && guidance.Next is { Kind: <= StepKind.Sky } next && next != guidance.Own
            || !CanWalkTo(target.targetPos, Arrived));

    /// <summary>As soon as the line at the top asks for something else than a tap, or that is the end of what they lead to, the arrows go. What he has asked for himself ends only once he has something to hand in, unless the line names it.</summary>
    bool IsShownWayWanted()
    {
        if (isOwnWish) return ShownBuilding.Length > 0 || LeadsThroughDoor || guidance.Own is not { Kind: StepKind.HandIn, IsClaim: false } done || done.IsSameAs(askedBy);
        if (leadsHome) return guidance.Call != HomeCall.None;
        var asksForTap = guidance.Own is { IsClaim: true } claim && claim.Part != askedBy?.Quest;
        return asksForTap || (askedBy is null ? guidance.Own is null : askedBy.IsSameAs(guidance.Own));
    }

    /// <summary>The player was shown something else than the line at the top says, and doesn't go there. From then on both lead to the same place.</summary>
    bool IsLeft(Entity player, float dt)
    {
        if (ShownTarget is not { } way || Showing.IsViewAway || App.Current.Navigator is { Count: > 1 }) return false; // he looks at something else, or chooses what a new level gives
        if (!CanWalkTo(way.targetPos, Arrived)) aside.IsAside = !leadsHome; // he has gone to another land
        else if (!Waits(way)) aside.IsAside = !leadsHome && !(guidance.TargetOfGoal is { } goal && Vector3.Distance(goal.Position, way.targetPos) < SamePlace);
        if (!aside.IsAside || way.left < aside.Nearest - StepNearer) aside = (aside.IsAside, way.left, 0, 0);
        else if (player.Get<VelocityComponent>().velocity != default) aside.Walked += dt;
        aside.Passed += dt;
        var location = gameData.CurrentLocation.Value!;
        if (isOwnWish && Shown is not null && Lands.At(way.targetPos, location) == Lands.At(ways.Here, location)) return aside.Passed > SecondsForgotten;
        return aside.Walked > (LeadsThroughDoor ? SecondsPastDoor : SecondsTurned) || aside.Passed > SecondsLeft
            || (aside.Passed > SecondsStayed && HasCaught(guidance.Own?.Place?.Unit, player));
    }

    /// <summary>He has come to his goal instead, and stops there with the money for it. Whoever asks there for something else has some time to leave.</summary>
    bool CanPayHere(Entity player, float dt)
    {
        var isThere = guidance.Own is { Kind: StepKind.Pay, Place.Building: { Length: > 0 } key }
            && world.System<ConstructionGeneratorSystem>().TryFind(key, out var building) && building.Has<PlayerNearbyMarker>();
        if (!isThere) untilLeft = 0;
        if (!isThere || Showing.IsViewAway || player.Get<VelocityComponent>().velocity != default) return false;
        return (untilLeft -= dt) <= 0;
    }

    /// <summary>He goes on with what the line says. Whom he catches on his way elsewhere he only passes.</summary>
    bool HasCaught(string? prey, Entity player)
    {
        foreach (var meal in meals)
            if (meal.catcherHeroEntityId == player && meal.unitKey == prey) return true;
        return false;
    }
}
