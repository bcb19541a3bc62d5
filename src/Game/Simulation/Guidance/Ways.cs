using System.Numerics;
using static Grellix.Domain.CoreConstants;

namespace Grellix.Game;

/// <summary>
/// Knows where the player can go: on foot, through doors, and through which closed gates he can't. It compares pieces of ground and searches no way, and works
/// all out anew only when a gate has moved, a door has opened, or he has gone some steps.
/// </summary>
public sealed class Ways : IWays
{
    /// <summary>So far from open ground the creature may stand.</summary>
    const float Aside = 10;

    /// <summary>And so far from it for a moment, when a building has just risen around it.</summary>
    const float InBuilding = 30;

    /// <summary>So far it goes before ways count as changed.</summary>
    const float Steps = 15;

    /// <summary>Who goes through a door could have walked so far meanwhile.</summary>
    const float DoorLength = 80;

    /// <summary>And so much farther before he rides back to go through another one: somewhere between both he would be turned round.</summary>
    const float AnotherDoor = 250;

    /// <summary>Between two doors that one sees at once.</summary>
    const float SameSpot = 60;

    /// <summary>He rides rather than walks, also if that is somewhat longer, and then only a way on foot that is so much shorter turns him round.</summary>
    const float LikesToRide = 1.15f, ClearlyShorter = 1.5f;

    /// <summary>Any open way is shorter than a closed one, and gates come before doors: one that is closed opens from its other side, or leads where no gate does.</summary>
    const float GateLength = 100000, ClosedDoorLength = 1000000;

    readonly TeleportsModel teleports;
    readonly ConstructionsModel constructions;
    readonly LocationsModel locations;
    readonly World world;
    readonly AppSharedFormulaContext formulas;
    readonly Atom<Vector3> here = new(default);
    readonly Atom<string> home = new(""), land = new(""), guest = new(""), feared = new(""), compassRing = new(""), treasure = new(""), news = new("");
    readonly Atom<StepPlace?> prey = new(null), asked = new(null);
    readonly Atom<bool> isOnWay = new(false), areCarriersComing = new(false), isInFight = new(false);
    readonly Atom<int> gateVersion = new(0);
    readonly List<(Vector3 One, Vector3 Other, float Within, string Condition)> gates = [];
    readonly List<Passage> passages = [];
    readonly Dictionary<(Vector3, float), int> pieces = [];
    readonly Dictionary<string, FormulaPredicate> conditions = [];

    /// <summary>Through which door he is sent to a place. Null: he walks.</summary>
    readonly Dictionary<Vector3, string?> doors = [];
    readonly Computed<int> version, openGates;
    (int Builds, int Gates, string Location) known;
    int start, versions, movedAt;

    public Ways(Lifetime lifetime, World world, TeleportsModel teleports, ConstructionsModel constructions, LocationsModel locations, AppSharedFormulaContext formulas)
    {
        (this.world, this.teleports, this.constructions, this.locations, this.formulas) = (world, teleports, constructions, locations, formulas);
        version = new(lifetime, WorkOut);
        openGates = new(lifetime, CountOpenGates);
    }

    public Vector3 Here => here.Value;

    public string Land { get => land.Value; set => land.Value = value; }

    public int OpenGates => openGates.Value;

    public bool IsInFight { get => isInFight.Value; set => isInFight.Value = value; }

    public string News { get => news.Value; set => news.Value = value; }

    public bool IsOnWay { get => isOnWay.Value; set => isOnWay.Value = value; }

    public bool AreCarriersComing { get => areCarriersComing.Value; set => areCarriersComing.Value = value; }

    public string Home { get => home.Value; set => home.Value = value; }

    public string Guest { get => guest.Value; set => guest.Value = value; }

    public StepPlace? Prey { get => prey.Value; set => prey.Value = value; }

    public StepPlace? Asked { get => asked.Value; set => asked.Value = value; }

    public string Feared { get => feared.Value; set => feared.Value = value; }

    public string CompassRing { get => compassRing.Value; set => compassRing.Value = value; }

    public string Treasure { get => treasure.Value; set => treasure.Value = value; }

    /// <summary>Told in each frame. Where he was a few steps ago a building may stand by now, from which no way leads.</summary>
    public void Move(Vector3 position)
    {
        if (Vector3.DistanceSquared(position, here.Value) > Steps * Steps || movedAt != world.Ground.Builds || IsThroughEastGate(position)) here.Value = position;
        movedAt = world.Ground.Builds;
    }

    /// <summary>Whoever has just passed it isn't sent there any more.</summary>
    bool IsThroughEastGate(Vector3 position) => IsOnFoot(position) && IsOnFoot(here.Value) && LandAt(position) != LandAt(here.Value);

    /// <summary>The gates and crossings of a place.</summary>
    /// <param name="found">For each gate a point on each side, how near to it there is ground, and what opens it. Empty: nobody knows.</param>
    public void SetGates(IEnumerable<(Vector3 One, Vector3 Other, float Within, string Condition)> found)
    {
        gates.Clear();
        gates.AddRange(found);
        gateVersion.Value++;
    }

    public Way To(Vector3 place, float within, string location)
    {
        _ = version.Value;
        if (location != locations.Current.Key) return ToOtherPlace(Lands.At(place, location));
        var direct = Vector3.Distance(here.Value, place);
        if (!world.Ground.IsThere || land.Value.Length == 0) return new(direct); // he is still on his way to this place of the game

        var piece = PieceAt(place, within);
        var best = new Way(float.PositiveInfinity, Condition: "");
        if (piece < 0) return best;
        var (ride, door) = (best, default(Passage));
        foreach (var passage in passages)
        {
            if (piece != passage.ToPiece) continue;
            var length = passage.Length + Vector3.Distance(passage.To, place);
            if (length >= ride.Length) continue;
            var way = new Way(length, passage.FirstDoor?.Construction, passage.FirstCondition, passage.FirstGate, passage.FirstDoor?.Key);
            if (length < best.Length) best = way;
            if (way is { IsOpen: true, Door: not null }) (ride, door) = (way, passage);
        }

        if (piece != start) return best;
        var most = door is not null && PassesBy(door, place) ? 1 / ClearlyShorter : doors.GetValueOrDefault(place) is null && !(door is not null && LeadsBetweenLands(door, place)) ? LikesToRide : ClearlyShorter;
        best = ride.Length > direct * most || IsOnFoot(here.Value) && IsOnFoot(place) ? new(direct) : ride;
        doors[place] = best.Door;
        return best;
    }

    /// <summary>Between home and the Steps nobody goes into the snow for a sledge.</summary>
    static bool IsOnFoot(Vector3 place) => Lands.OfGoal(LandAt(place)) == Lands.Home;

    /// <summary>From all of his land he rides to the other one, or a few steps would turn him round.</summary>
    bool LeadsBetweenLands(Passage door, Vector3 place)
    {
        var (from, to) = (LandAt(here.Value), LandAt(place));
        return from != to && LandAt(door.From) == from && LandAt(door.To) == to;
    }

    /// <summary>It leads into a third land, from which he would have to walk back.</summary>
    static bool PassesBy(Passage door, Vector3 place) => LandAt(door.To) != LandAt(place);

    static string LandAt(Vector3 position) => Lands.At(position, Locations.MAIN);

    public IEnumerable<string> ClosedTo(Vector3 place, float within, string location)
    {
        if (To(place, within, location).Condition is not { } first) return [];
        if (location != locations.Current.Key && ClosedTo(Lands.At(place, location)).ToList() is [var gate, ..] gates && gate == first) return gates;
        var piece = location == locations.Current.Key ? PieceAt(place, within) : -1;
        return piece < 0 ? [first] : passages.Where(passage => passage.ToPiece == piece).MinBy(passage => passage.Length + Vector3.Distance(passage.To, place))?.ListClosed() ?? [first];
    }

    /// <summary>For whoever comes from another place. From home one may ride past all gates.</summary>
    IEnumerable<string> ClosedTo(string land) =>
        teleports.Values.Exists(ride => ride.IsOpen && Lands.At(ride.TargetPosition, Locations.MAIN) == land && constructions.TryGet(ride.Construction, out var door) && door.IsActive && Lands.Of(door) == Lands.Home)
            ? [] : Lands.GatesTo(land).Where(gate => !Holds(gate));

    /// <summary>Where no teleport ends a door leads to other places, as a boat does.</summary>
    Way ToOtherPlace(string land)
    {
        foreach (var boat in constructions.LocationValues)
        {
            if (boat.WorldUIKey != WorldUIKeys.TELEPORT || teleports.Values.Exists(teleport => teleport.Construction == boat.Key)) continue;
            if (!boat.IsActive) return new(GateLength, Condition: boat.Def.activePredicate!.Expression);
            var way = To(boat.Pos, boat.Radius, boat.Location);
            return way with { Length = way.Length + DoorLength, Door = way.Door ?? boat.Key, Condition = way.Condition ?? ClosedTo(land).FirstOrDefault() };
        }

        return new(float.PositiveInfinity, Condition: "");
    }

    /// <summary>How far it is to the end of each passage, and what comes first on the way.</summary>
    int WorkOut()
    {
        var (from, builds) = (here.Value, world.Ground.Builds);
        if (known != (known = (builds, gateVersion.Value, locations.Current.Key))) FindPassages();
        start = world.Ground.PieceAt(from, Aside) is >= 0 and var piece ? piece : world.Ground.PieceAt(from, InBuilding);
        foreach (var passage in passages) passage.Begin(IsOpen(passage));
        foreach (var passage in passages) passage.IsForgotten = passages.Exists(other => other.IsInsteadOf(passage));
        for (var hasChanged = true; hasChanged;)
        {
            hasChanged = false;
            foreach (var passage in passages)
            {
                if (passage.FromPiece < 0) continue;
                if (passage.FromPiece == start) hasChanged |= passage.Reach(Vector3.Distance(from, passage.From), null);
                foreach (var before in passages)
                    if (before.Length < passage.Length && before.ToPiece == passage.FromPiece) hasChanged |= passage.Reach(before.Length + Vector3.Distance(before.To, passage.From), before);
            }
        }

        return ++versions;
    }

    void FindPassages()
    {
        pieces.Clear();
        passages.Clear();
        foreach (var (one, other, within, condition) in gates)
        {
            passages.Add(new Passage(one, other, PieceAt(one, within), PieceAt(other, within), null, condition));
            passages.Add(new Passage(other, one, PieceAt(other, within), PieceAt(one, within), null, condition));
        }

        foreach (var teleport in teleports.Values)
            if (constructions.TryGet(teleport.Construction, out var door) && door.Location == locations.Current.Key && door.WorldUIKey != WorldUIKeys.MINIGAME) // from the launch pad one only flies to planets
                passages.Add(new Passage(door.Pos, teleport.TargetPosition, PieceAt(door.Pos, door.Radius), PieceAt(teleport.TargetPosition, Aside), door, door.Def.activePredicate?.Expression ?? "") { Teleport = teleport });
    }

    bool IsOpen(Passage passage) => passage.Door is { } door ? door.IsActive && passage.Teleport is not { IsOpen: false } : Holds(passage.Condition);

    int CountOpenGates()
    {
        _ = gateVersion.Value;
        var count = 0;
        foreach (var gate in gates)
            if (Holds(gate.Condition)) count++;
        return count;
    }

    bool Holds(string condition)
    {
        if (condition.Length == 0) return false;
        if (!conditions.TryGetValue(condition, out var predicate)) conditions[condition] = predicate = new FormulaPredicate(condition);
        return predicate.Calc(formulas);
    }

    int PieceAt(Vector3 place, float within)
    {
        if (!pieces.TryGetValue((place, within), out var piece)) pieces[(place, within)] = piece = world.Ground.PieceAt(place, within);
        return piece;
    }

    /// <summary>A door or a gate, in one direction.</summary>
    sealed record Passage(Vector3 From, Vector3 To, int FromPiece, int ToPiece, ConstructionModel? Door, string Condition)
    {
        bool isOpen;
        Passage? before;

        public TeleportModel? Teleport { get; init; }

        /// <summary>Nobody opens it only to save steps: as long as it is closed it is no way at all.</summary>
        bool IsShortCut => Teleport is { Def.condition: not null };

        /// <summary>A grander door beside it leads to the same place.</summary>
        public bool IsForgotten { get; set; }

        /// <summary>To its other end.</summary>
        public float Length { get; private set; }

        public TeleportModel? FirstDoor { get; private set; }

        public string? FirstCondition { get; private set; }

        /// <summary>In front of the first one that may open and still stands closed, if no door comes before it.</summary>
        public Vector3? FirstGate { get; private set; }

        public void Begin(bool isOpenNow) => (isOpen, before, Length, FirstDoor, FirstCondition, FirstGate) = (isOpenNow, null, float.PositiveInfinity, null, null, null);

        /// <summary>What has been woken leads where only some door beside it did.</summary>
        public bool IsInsteadOf(Passage other) => isOpen && IsShortCut && other is { Door: not null, IsShortCut: false } && other.To == To && Vector3.Distance(other.From, From) < SameSpot;

        /// <summary>Some door up to here leads to a land that comes earlier.</summary>
        bool LeadsBack => Door is not null && Lands.IsBeyond(LandAt(From), LandAt(To)) || before is { LeadsBack: true };

        /// <summary>What opens the closed ones up to here.</summary>
        public IEnumerable<string> ListClosed() => [.. before?.ListClosed() ?? [], .. isOpen ? Array.Empty<string>() : [Condition]];

        /// <param name="length">To this end.</param>
        /// <param name="last">Through which one has come there.</param>
        public bool Reach(float length, Passage? last)
        {
            if (IsForgotten || (IsShortCut && !isOpen)) return false;
            length += (isOpen, Door) switch { (true, null) => 0, (true, _) => last is { LeadsBack: true } ? DoorLength + AnotherDoor : DoorLength, (false, null) => GateLength, _ => ClosedDoorLength };
            if (length >= Length) return false;
            (Length, before) = (length, last);
            FirstCondition = before?.FirstCondition ?? (isOpen ? null : Condition);
            FirstGate = before?.FirstGate ?? (isOpen && Door is null && FromPiece != ToPiece && before?.FirstDoor is null ? From : null);
            FirstDoor = before?.FirstDoor ?? (FirstCondition is null && FirstGate is null ? Teleport : null); // not what lies behind a closed gate
            return true;
        }
    }
}

/// <summary>Lets the guidance ask for ways.</summary>
public sealed class WaysModule : ScriptableModule
{
    public override void Setup(ModuleSetup module)
    {
        module.Provides<Ways>();
        module.Provides<IWays>();
    }

    public override async Task Install(Resolver resolver)
    {
        var ways = await resolver.Register<Ways>().ToAsync<Ways>();
        resolver.Register<IWays>().To(ways);
    }
}
