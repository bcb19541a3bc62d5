using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>An element of the interface that stays over a point of the world. Its pivot stays there; it is anchored in the middle of its canvas.</summary>
public struct WorldViewComponent
{
    public Element transform;
    public Func<Vector3> targetFunc;
    public Element canvas;

    /// <summary>Is read: it keeps away from the edges of the screen, from what stands there, and from the player's creature.</summary>
    public bool isSign;

    /// <summary>Only the first is open.</summary>
    public SignRank rank;

    /// <summary>Doesn't stand before the creature's face, but over its head, or at the feet of what is nearer.</summary>
    public bool sparesFace;

    /// <summary>How high these feet are, if it may fly.</summary>
    public Func<float>? feet;

    /// <summary>It is a bar that stands beside the others.</summary>
    public bool keepsApart;

    /// <summary>It is a price, or what somebody pays: seen whole, or not at all.</summary>
    public bool isForSale;

    /// <summary>How far aside it has made way, and how far it should. None before it is placed for the first time.</summary>
    public (Vector2 Now, Vector2 Goal)? aside;

    /// <summary>Where its thing was on the canvas when that was chosen.</summary>
    public Vector2 chosenAt;

    /// <summary>How much of what is for sale is seen: it fades before what matters more. Of a bar, how far it has gone out of the creature's face.</summary>
    public float share;
}

/// <summary>Keeps signs over their things.</summary>
public sealed class WorldViewUpdateSystem(World world) : GameSystem
{
    /// <summary>So much of the screen's edges belongs to buttons and counters.</summary>
    const float Side = 150, Top = 228, Bottom = 30;

    /// <summary>The lower right corner of the big aim, which stands beside the upper left buttons.</summary>
    static readonly Vector2 aim = new(372, 420);

    /// <summary>So far what a herd pays hops up: it stays below the line.</summary>
    const float Hop = 24;

    /// <summary>So far a sum goes up while it is read.</summary>
    const float Rise = 110;

    /// <summary>What lies behind a column of buttons isn't clear to anybody.</summary>
    const float FreeSide = 120, Flicker = 24;

    /// <summary>The same while the view is away, between the dark edges.</summary>
    const float FilmSide = 24, FilmTop = 80, FilmBottom = 284;

    /// <summary>Of the player's creature.</summary>
    const float PlayerHeight = 17, FaceBottom = 0.5f, FaceWidth = 13, BelowGround = -1.5f;

    /// <summary>Of the canvas. What is higher goes over the head.</summary>
    const float RoomAtFeet = 140;

    /// <summary>In units of the world.</summary>
    const float Fading = 3, BeforeThing = 10, BeforePlayer = 7;

    /// <summary>So much of the canvas is one unit across and one upwards, where the creature stands.</summary>
    static readonly Vector2 perUnit = new(18, 11);

    /// <summary>What stands one unit farther away is seen as high as what is so many units taller.</summary>
    internal const float HeightPerDistance = 1.33f;

    /// <summary>Of what is left, a sign goes so much aside in a second.</summary>
    const float AsideSpeed = 7;

    /// <summary>So far its thing moves on the canvas before another way aside is chosen.</summary>
    const float Still = 40;

    /// <summary>A sign that would have to stand farther from its thing than it is high, and farther than this, closes.</summary>
    const float LeastReach = 160;

    /// <summary>From here on he stands beside a thing that is shut up. Its offer is for nobody else.</summary>
    const float BesideCage = 11;

    /// <summary>So long it stays open for who has tapped that thing, whatever else he does there.</summary>
    const double SecondsAsked = 8;

    /// <summary>So long a card that would hide his prey stays away: they run to and fro.</summary>
    const double SecondsClear = 1.5;

    /// <summary>What is for sale steps aside by so much of its own size before it is shown, and before it goes.</summary>
    const float LeastSeen = 0.25f, LeastGone = 0.45f;

    /// <summary>A sign's tail lies so far over the sign, and so far from its corners.</summary>
    const float TailOverlap = 14, TailRoom = 60;

    /// <summary>So much is free between a card and its building.</summary>
    const float BeforeWalls = 30;

    /// <summary>Below it the hold is shown.</summary>
    const float AboveHold = 260;

    /// <summary>The upper edge of each building's card. Above the hold the highest of them has room there.</summary>
    const float CardTop = 600;

    /// <summary>Around the middle of the lower edge, and above the hold, the thumb steers, and news are read. No button lies there.</summary>
    const float StickWidth = 280, AboveStick = 510;

    /// <summary>Of a bar over an animal, with the room around it.</summary>
    static readonly Vector2 bar = new(116, 34);

    /// <summary>A bar without words is lower.</summary>
    const float WithWords = 100;

    /// <summary>Half of what a catch adds to the load, with the way that it sinks.</summary>
    static readonly Vector2 loadGain = new(85, 80);

    /// <summary>Half of a pointer, with the distance below it.</summary>
    static readonly Vector2 pointer = new(64, 74);

    /// <summary>Half of a bubble that is for sale, and of its price.</summary>
    static readonly Vector2 bubble = new(84, 60);

    /// <summary>The creature is as wide as it is high. What stands on its head doesn't hide it.</summary>
    const float HalfOfPlayer = 0.45f;

    /// <summary>So far its face and its arms hang below the place where it stands.</summary>
    const float BelowFeet = 70;

    /// <summary>What is for sale comes and goes so many times in a second.</summary>
    const float FadeSpeed = 5;

    /// <summary>The bar of the player's creature stands so far over it, and is so wide. All others make way.</summary>
    const float OwnBar = 24, OwnBarWidth = 200;

    /// <summary>Where nobody sees it.</summary>
    public static readonly Vector2 OutOfSight = new(0, 100_000);

    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build();
    readonly Filter beside = world.Filter.With<UnitComponent>().With<PlayerNearbyMarker>().Build();
    readonly Filter views = world.Filter.With<WorldViewComponent>().Build();
    readonly Filter houses = world.Filter.With<ConstructionComponent>().With<InLocationZoneMarker>().Without<ConstructionInactiveMarker>().Build();
    readonly Filter carded = world.Filter.With<ConstructionComponent>().With<OpenSignMarker>().Build();
    readonly Filter bubbles = world.Filter.With<BoosterSpawnerItemComponent>().Build();
    readonly SignRoom room = new(world);
    readonly SignKey key = new();

    /// <summary>Of this frame and of the last one. The first is that of the player's creature.</summary>
    List<(Vector2 At, float Width)> bars = [], lastBars = [];

    /// <summary>What is only read and stays, in this frame.</summary>
    readonly List<(Vector2 At, Vector2 Half)> texts = [];

    /// <summary>Bars over which words stand, such as why an animal gets away: all of them in the last frame, and what was found so far in this one.</summary>
    List<(Vector2 At, Vector2 Half)> words = [], nextWords = [];

    /// <summary>What can be tapped in the world: all of it in the last frame, and what was found so far in this one.</summary>
    List<(Vector2 At, Vector2 Half)> buttons = [], nextButtons = [];

    /// <summary>The numbers that fly off a catch or a sale, in the same way.</summary>
    List<(Vector2 At, Vector2 Half)> numbers = [], nextNumbers = [];

    /// <summary>The creature, and the giants beside it.</summary>
    readonly List<(Vector2 At, Vector2 Half)> bodies = [], giants = [];

    Entity open;
    double askedAt = double.NegativeInfinity, clearUntil;

    /// <summary>The sign that will be open, as far as the views of this frame have been looked through.</summary>
    (SignRank Rank, float Way, Entity Sign) first;

    /// <summary>What the player does in this frame. Until that is over, prices or signs wait.</summary>
    bool isChasing, isPassing, isFighting, isBusy, isAdmiring;

    /// <summary>The things for which signs make way are found once a frame, if a sign needs that.</summary>
    bool hasLooked;

    /// <summary>He sees the card of a building: no film and no reward keeps it back.</summary>
    public bool IsCardOpen => IsOpen(SignRank.Building);

    /// <summary>He reads what a gate asks for.</summary>
    public bool IsGateOpen => IsOpen(SignRank.Gate);

    public bool IsBoxOpen => IsOpen(SignRank.Cage);

    /// <summary>Something in the place says what to do there. Whatever else would speak of it waits.</summary>
    public bool IsSignOpen => open.IsAlive && !IsCardOpen;

    bool HasAskedForBox => Clock.Time < askedAt + SecondsAsked;

    /// <summary>The player has tapped what is shut up beside him: nothing keeps its offer back.</summary>
    public void OpenBox() => askedAt = Clock.Time;

    public override void Update(float dt)
    {
        (buttons, nextButtons) = (nextButtons, buttons);
        (numbers, nextNumbers) = (nextNumbers, numbers);
        (words, nextWords) = (nextWords, words);
        (bars, lastBars) = (lastBars, bars);
        nextButtons.Clear();
        nextNumbers.Clear();
        nextWords.Clear();
        if (views.IsEmpty || Camera.Main is not { } camera) return;
        var head = players.TryFirst(out var player) ? camera.ToViewport(HeadOf(player)).Y : 0; // who stands behind a thing is seen below its sign
        (isChasing, isPassing, isFighting) = world.System<ConstructionUiDynamicDataSystem>() is { } signs ? (signs.IsChasing, signs.IsPassing, signs.IsFightingGiant) : default;
        isBusy = isFighting || App.Current.Navigator is { Top.Name: NavigatorRoutes.DropsMenu }; // no sign is read through what he has earned
        isAdmiring = isBusy || world.System<ConstructionLevelVisualSystem>() is { IsAdmired: true };
        (first, hasLooked) = (default, false);
        bars.Clear();
        texts.Clear();
        FindBubbles(camera);
        FindBodies(player, camera);
        foreach (var entity in views)
        {
            ref var view = ref entity.Get<WorldViewComponent>();
            var place = view.targetFunc();
            var target = SpareCreature(ref view, place, dt);
            var seen = camera.ToViewport(target);
            if (IsStanding(view)) seen.Y = seen.Z > 0 ? MathF.Max(seen.Y, head) : head;
            var canvas = new Vector2(view.canvas.Bounds.Width, view.canvas.Bounds.Height);
            var thing = new Vector2(canvas.X * (seen.X - 0.5f), canvas.Y * (0.5f - seen.Y));
            var free = thing + view.transform.Size * (new Vector2(0.5f) - view.transform.pivot);

            // Each step begins where the one before has put the view, and takes room from those that follow. Only the last can tell whether a sign has gone too far from its thing.
            var at = KeepFromEdges(view, free, canvas, IsInView(seen));
            at = PlaceSign(ref view, at, thing, target, canvas, camera, dt);
            if (view.isForSale) at = PlacePrice(ref view, at, place, canvas, player, camera, dt);
            if (view.keepsApart) at = StepBeside(ref view, at, canvas, IsInView(seen), player, camera, dt);
            if (view.rank != SignRank.None && !Showing.IsFilm) at = HideUnlessOpen(entity, view, at, free, place, player, camera);

            if (entity == open && view.rank != SignRank.Building && at != OutOfSight && FindPart(view.transform, "Tail") is { } tail)
                Point(tail, view.transform, at, ToCanvas(camera, place).X);
            if (view.isForSale && view.transform is { IsInert: false, IsShown: true, Opacity: > 0 }) nextButtons.Add((at, view.transform.Size / 2));
            if (view.keepsApart && view.transform.Size.Y > WithWords) nextWords.Add((at, view.transform.Size / 2));
            if (view is { isForSale: false, isSign: false, keepsApart: false }) nextNumbers.Add((at, view.transform.Size / 2 + new Vector2(0, Rise / 2)));

            if (at == view.transform.at) continue;
            view.transform.at = at;
            view.transform.ChangeLook();
        }

        open = first.Sign;
        if (IsCardOpen && HidesPrey(camera)) world.System<ConstructionUiDynamicDataSystem>().RunOn();
        if (open.IsAlive) key.Read(open.Get<WorldViewComponent>().transform);
    }

    /// <summary>Over its thing, and not below it.</summary>
    static bool IsStanding(in WorldViewComponent view) => view.isSign && view.transform.pivot.Y > 0;

    /// <summary>Where in the world a view belongs, so that it doesn't hide the player's creature.</summary>
    Vector3 SpareCreature(ref WorldViewComponent view, Vector3 thing, float dt)
    {
        if (view.isSign) return IsStanding(view) ? thing : SinkBelowPlayer(thing);
        if (!view.sparesFace) return thing;
        var share = ShareBeforeFace(thing, view.transform.Size);
        if (view.keepsApart) share = view.share = Maths.Step(view.share, share > (view.share > 0.5f ? 0.25f : 0.75f) ? 1 : 0, FadeSpeed * dt); // halfway it would cover the animal's own face
        return Vector3.Lerp(thing, SpareFace(thing, view.transform.Size.Y, view.feet?.Invoke() ?? 0), share);
    }

    /// <summary>A sign is whole, and so is a word, or nobody reads it.</summary>
    static Vector2 KeepFromEdges(in WorldViewComponent view, Vector2 at, Vector2 canvas, bool isInView)
    {
        var size = view.transform.Size;
        if (view.isSign && !Showing.IsViewAway) return Keep(at, size, canvas, Side, Side, Top, Bottom);
        if (!isInView) return at; // else it would lie over what is shown
        if (view.isSign) return Keep(at, size, canvas, FilmSide, FilmSide, FilmTop, FilmBottom);
        return view is { sparesFace: true, keepsApart: false, isForSale: false, rank: SignRank.None } ? Keep(at, size, canvas, Side, Side, Top, AboveHold) : at;
    }

    /// <summary>The card of a building has its own place. Others make way for what they would cover, and what rises for a moment for the open one.</summary>
    Vector2 PlaceSign(ref WorldViewComponent view, Vector2 at, Vector2 thing, Vector3 target, Vector2 canvas, Camera camera, float dt)
    {
        var size = view.transform.Size;
        if (view.rank == SignRank.Building) return AboveLoad(size, canvas);
        if ((IsStanding(view) || view.rank == SignRank.Cage) && !Showing.IsViewAway)
        {
            if (!hasLooked) room.Look(camera, canvas);
            hasLooked = true;
            at = MakeWay(ref view, at, thing, target, Vector2.Max((canvas - size) / 2 - new Vector2(Side, Top), default), dt);
        }

        if (!view.isSign || view.rank != SignRank.None) return at;
        at.Y = StepBesideSign(at, size / 2);
        if (!Showing.IsViewAway) at.Y = MathF.Max(at.Y, Top + Rise + (size.Y - canvas.Y) / 2); // else it would rise behind the line
        return !Showing.IsViewAway && IsBesideAim(at.Y - Rise, size, canvas) ? Keep(at, size, canvas, aim.X, Side, Top, Bottom) : at;
    }

    /// <summary>It fades where something else matters more.</summary>
    Vector2 PlacePrice(ref WorldViewComponent view, Vector2 at, Vector3 place, Vector2 canvas, Entity player, Camera camera, float dt)
    {
        var price = view.transform;
        if (view.rank == SignRank.Fog && player.IsAlive) at = StepBesidePlayer(at, price, FindOwnBar(player, camera, canvas));
        (at, var isWhole) = ShowWhole(view, at, canvas);
        var isSeen = isWhole && !isFighting // who isn't seen takes no room
            && (price.IsInert ? !isChasing && !(view is { sparesFace: true, rank: SignRank.None } && IsOverPrey(at, price.Size / 2, camera)) && HasRoom(at, price.Size / 2, player, camera) : view.rank switch
            {
                SignRank.None => !IsUnderSign(at, price.Size / 2),
                SignRank.Herd => !IsOverAny(nextButtons, at, price.Size / 2), // a bubble there has its own price
                SignRank.Fog => !IsOverAny(words, at, price.Size / 2),
                _ => true,
            });
        view.share = Maths.Step(view.share, isSeen ? 1 : 0, FadeSpeed * dt);
        price.Opacity = IsInView(camera.ToViewport(place)) ? view.share : 0; // nobody would know whose it is
        return at;
    }

    /// <summary>Of all signs that have something to say here, the one of the highest rank is open in the next frame, and of several the nearest.</summary>
    Vector2 HideUnlessOpen(Entity entity, in WorldViewComponent view, Vector2 at, Vector2 free, Vector3 place, Entity player, Camera camera)
    {
        var (sign, rank) = (view.transform, view.rank);
        var isWanted = rank is SignRank.Building or SignRank.Fog || !(isPassing || isChasing) || rank == SignRank.Cage && HasAskedForBox; // fog is named before it hurts him
        var isWithThing = rank switch
        {
            SignRank.Building => true,
            SignRank.Cage => HasAskedForBox || IsBeside(player, place),
            _ => !view.isSign || Vector2.Distance(free, at) <= MathF.Max(sign.Size.Y, LeastReach),
        };
        var isSilent = rank == SignRank.Building ? isBusy || (!Showing.IsViewAway && (HidesNew(at, sign.Size / 2, camera) || IsInWay(at, sign.Size / 2, isOpen: entity == open))) : isAdmiring; // he may want the next level
        if (!isWanted || !isWithThing || isSilent) return OutOfSight;

        var way = player.IsAlive ? Vector3.DistanceSquared(place, player.Get<PositionComponent>().position) : 0;
        if (sign is { IsShown: true, Opacity: > 0 } && (rank > first.Rank || rank == first.Rank && way < first.Way)) first = (rank, way, entity);
        if (entity != open)
        {
            if (sign.at != OutOfSight) sign.Vanish();
            return OutOfSight;
        }

        if (sign.at == OutOfSight && rank == SignRank.Building) sign.Surprise(); // a tap was meant for what lay there
        else if (sign.at == OutOfSight) sign.PopIn();
        return at;
    }

    static bool IsBeside(Entity player, Vector3 cage) => !player.IsAlive || Vector3.Distance(player.Get<PositionComponent>().position with { Y = 0 }, cage with { Y = 0 }) < BesideCage;

    /// <summary>A pointer that lies on a house seems to speak of that one.</summary>
    public bool IsOnHouse(Vector3 place)
    {
        if (Camera.Main is not { } camera) return false;
        var at = ToCanvas(camera, place);
        foreach (var entity in houses)
            if (SignRoom.BoxOf(entity, camera, ScreenLayers.Size) is { } box && IsOver(((box.From + box.To) / 2, (box.To - box.From) / 2), at, pointer * new Vector2(0.5f, 1))) return true;
        return false;
    }

    /// <summary>A pointer makes way for all that is there: the open sign, news, what can be tapped, words over an animal, the buttons and counters at the edges, giants, and the creature itself.</summary>
    public bool IsTaken(Vector3 place) => Camera.Main is { } camera && ToCanvas(camera, place) is var at
        && (IsBehindSign(at, pointer) || (UINotificationMessageView.Read is { } news && IsOver(news, at, pointer)) || IsOverAny(buttons, at, pointer) || IsOverAny(words, at, pointer) || IsOverAny(bodies, at, pointer)
            || Vector2.Distance(at, Keep(at, 2 * pointer, ScreenLayers.Size, Side, Side, Top, AboveHold)) > 1);

    /// <summary>The health of an animal stands where this would sink into the load.</summary>
    public bool IsOnBar(Vector3 gain) => Camera.Main is { } camera && IsOverBar(bars, ToCanvas(camera, gain) - new Vector2(0, loadGain.Y), loadGain);

    /// <summary>The pointer to the goal stands where a number would rise.</summary>
    public bool IsOnPointer(Vector3 gain) => Camera.Main is { } camera && players.TryFirst(out var player) && player.TryGet<ShownPointerComponent>(out var shown)
        && shown.place is { } place && IsOver((ToCanvas(camera, place), pointer), ToCanvas(camera, gain) - new Vector2(0, Rise / 2), new Vector2(Rise / 2));

    static bool IsOverBar(List<(Vector2 At, float Width)> animals, Vector2 at, Vector2 half)
    {
        for (var i = 1; i < animals.Count; i++)
            if (IsOver((animals[i].At, new Vector2(animals[i].Width, bar.Y) / 2), at, half)) return true;
        return false;
    }

    /// <summary>The open sign hides what a pointer would show there.</summary>
    public bool IsBehindSign(Vector3 place) => IsBehindSign(place, pointer);

    bool IsBehindSign(Vector3 place, Vector2 around) => Camera.Main is { } camera && IsBehindSign(ToCanvas(camera, place), around);

    bool IsBehindSign(Vector2 at, Vector2 around) =>
        open.IsAlive && open.TryGet<WorldViewComponent>(out var view) && view.isSign && IsOver((view.transform.at, view.transform.Size / 2), at, around);

    /// <summary>Whoever builds from behind a house has it at the lower edge, below its own card. A part of its foot may be hidden.</summary>
    bool HidesNew(Vector2 at, Vector2 half, Camera camera) =>
        world.System<ConstructionLevelVisualSystem>() is { New: { IsAlive: true } house } && house.Has<OpenSignMarker>()
        && SignRoom.BoxOf(house, camera, ScreenLayers.Size) is { } box && IsOver((at, half), (box.From + box.To) / 2, (box.To - box.From) / 4);

    /// <summary>Of his hunt or fight, or before a giant for whom he waits. Whoever has tapped the building wants to read its card all the same.</summary>
    bool IsInWay(Vector2 at, Vector2 half, bool isOpen)
    {
        if (world.System<ConstructionUiDynamicDataSystem>() is not { HasAsked: false } signs) return false;
        var around = half + new Vector2(isOpen ? 0 : Flicker);
        if (signs.Hunted is not { } prey || Camera.Main is not { } camera) clearUntil = 0;
        else if (IsOver((ToCanvas(camera, prey), pointer), at, around)) clearUntil = Clock.Time + SecondsClear;
        return signs.IsBusy || IsOverAny(giants, at, around) || Clock.Time < clearUntil;
    }

    /// <summary>So far down the view has to go that the building whose card is open is seen above it.</summary>
    /// <param name="ahead">How far it is moved now.</param>
    /// <param name="most">No farther than this.</param>
    public float FindWayAboveCard(Vector3 ahead, float most)
    {
        if (Showing.IsViewAway || Camera.Main is not { } camera || !open.IsAlive || !open.TryGet<WorldViewComponent>(out var view) || view.rank != SignRank.Building
            || !carded.TryFirst(out var house) || !world.System<ConstructionUiDynamicDataSystem>().HasToSay(house)) return 0;
        var down = 0f;
        while (down < most && SignRoom.BoxOf(house, camera, ScreenLayers.Size, ahead + down * Vector3.UnitZ) is { } box
            && IsOver((view.transform.at, view.transform.Size / 2), (box.From + box.To) / 2, (box.To - box.From) / 2 + new Vector2(0, BeforeWalls))) down++;
        return MathF.Min(down, most);
    }

    /// <summary>So far the view has to go up, or down if it is less than 0, that an animal is seen between what stands at the upper and the lower edge.</summary>
    /// <param name="prey">The animal, in the picture.</param>
    /// <param name="ahead">How far the view is moved now.</param>
    /// <param name="most">If that isn't enough, it doesn't move.</param>
    public float FindWayToShow(Entity prey, Vector3 ahead, float most)
    {
        if (Showing.IsViewAway || Camera.Main is not { } camera || !prey.IsAlive || !prey.TryGet<UnitComponent>(out var unit) || !IsInView(camera.ToViewport(unit.position))) return 0;
        var (top, bottom) = (Top - ScreenLayers.Size.Y / 2, ScreenLayers.Size.Y / 2 - AboveHold);
        var (up, down) = (0f, 0f);
        while (up <= most && ToCanvas(camera, unit.position + unit.healthBarOffset + ahead - up * Vector3.UnitZ).Y < top) up++;
        while (up == 0 && down <= most && ToCanvas(camera, unit.position + ahead + down * Vector3.UnitZ).Y > bottom) down++;
        return up > most || down > most ? 0 : up - down;
    }

    /// <summary>The creature, who fights it, or somebody whom it could catch, is seen in a part of the picture.</summary>
    /// <param name="from">Its upper left corner on the canvas.</param>
    /// <param name="to">The lower right one.</param>
    /// <param name="isNow">Of those only whom the line or a pointer means, or its arms reach: others pass.</param>
    public bool IsHuntedIn(Vector2 from, Vector2 to, bool isNow)
    {
        if (Showing.IsViewAway || Camera.Main is not { } camera || !players.TryFirst(out var player)) return false;
        var (at, half) = ((from + to - ScreenLayers.Size) / 2, (to - from) / 2);
        if (IsOver(BodyOf(camera, player.Get<PositionComponent>().position, HeadOf(player)), at, half)) return true;
        var hero = player.Get<HeroComponent>();
        var (wanted, reach, isFull) = (world.System<ConstructionUiDynamicDataSystem>()?.Wanted ?? default, hero.model.CatchingRadius.ToFloatUnsafe(), hero.model.IsFull);
        foreach (var entity in beside)
        {
            var unit = entity.Get<UnitComponent>();
            var isFought = unit.model.FightsBack && entity.Has<UnitInDangerMarker>();
            var isRare = entity.Has<SpecialUnitWorldPointMarker>(); // a pointer leads to it
            if ((isFought || isRare || (!isFull && (!isNow || entity == wanted || Vector3.Distance(unit.position, hero.position) < reach))) && IsOverPrey(entity, at, half, camera, isFought)) return true;
        }

        return false;
    }

    bool IsOverPrey(Vector2 at, Vector2 half, Camera camera)
    {
        foreach (var entity in beside)
            if (IsOverPrey(entity, at, half, camera)) return true;
        return false;
    }

    bool IsOverPrey(Entity entity, Vector2 at, Vector2 half, Camera camera, bool isFought = false) =>
        entity.Get<UnitComponent>() is var unit && IsOver(BodyOf(camera, unit.position, unit.position + unit.healthBarOffset), at, half)
        && (isFought || world.System<ConstructionUnitSaleSystem>()?.IsOutOfHisPower(unit.model) == false);

    /// <summary>Whoever runs to the animal that the line names no longer reads the card over it.</summary>
    bool HidesPrey(Camera camera) => world.System<ConstructionUiDynamicDataSystem>() is { IsRunning: true, HasAsked: false } signs
        && signs.Wanted is { IsAlive: true } prey && prey.TryGet<UnitComponent>(out var unit) && IsUnderSign(ToCanvas(camera, unit.position), default);

    /// <summary>The open one, whatever it belongs to.</summary>
    bool IsUnderSign(Vector2 at, Vector2 half) => open.IsAlive && open.TryGet<WorldViewComponent>(out var view) && IsOver((view.transform.at, view.transform.Size / 2), at, half);

    /// <summary>What rises for a moment begins above the card of a building, or stays below any other open sign, also when it has risen.</summary>
    float StepBesideSign(Vector2 at, Vector2 half)
    {
        if (!IsUnderSign(at, half + new Vector2(0, IsCardOpen ? 0 : Rise))) return at.Y;
        var sign = open.Get<WorldViewComponent>().transform;
        return IsCardOpen ? sign.at.Y - sign.Size.Y / 2 - half.Y : MathF.Max(at.Y, sign.at.Y + sign.Size.Y / 2 + half.Y + Rise);
    }

    /// <summary>What is only read gives way to the creature, its pointer, the open sign, news and all that can be tapped, and to what was read there before.</summary>
    bool HasRoom(Vector2 at, Vector2 half, Entity player, Camera camera)
    {
        if (IsBehindSign(at, half) || IsOverAny(buttons, at, half) || IsOverAny(texts, at, half) || (UINotificationMessageView.Read is { } news && IsOver(news, at, half))) return false;
        if (IsOverAny(bodies, at, half + new Vector2(0, BelowFeet)) || IsOverAny(numbers, at, half) || IsOverBar(lastBars, at, half)) return false;
        if (player.IsAlive && player.TryGet<ShownPointerComponent>(out var shown) && shown.place is { } place && IsOver((ToCanvas(camera, place), pointer), at, half)) return false;
        texts.Add((at, half));
        return true;
    }

    void FindBodies(Entity player, Camera camera)
    {
        bodies.Clear();
        giants.Clear();
        if (player.IsAlive) Add(player.Get<PositionComponent>().position, HeadOf(player));
        foreach (var entity in beside)
        {
            var unit = entity.Get<UnitComponent>();
            if (unit.model.Def.isBoss)
            {
                Add(unit.position, unit.position + unit.healthBarOffset);
                giants.Add(bodies[^1]);
            }

            if (entity.TryGet<UnitSlippedMarker>(out var slipped) && Clock.Time < slipped.until) // over its bar stands why nobody catches it
                texts.Add((ToCanvas(camera, UnitAsideComponent.PositionOf(entity) + unit.healthBarOffset) - new Vector2(0, bar.Y), bar * new Vector2(1, 2)));
        }

        void Add(Vector3 foot, Vector3 top) => bodies.Add(BodyOf(camera, foot, top));
    }

    static (Vector2 At, Vector2 Half) BodyOf(Camera camera, Vector3 foot, Vector3 top)
    {
        var (low, high) = (ToCanvas(camera, foot), ToCanvas(camera, top));
        return ((low + high) / 2, new Vector2(HalfOfPlayer * (low.Y - high.Y)));
    }

    void FindBubbles(Camera camera)
    {
        foreach (var place in bubbles)
        {
            var item = place.Get<BoosterSpawnerItemComponent>();
            if (!item.spawnItem.Active) continue;
            nextButtons.Add((ToCanvas(camera, item.bubble.Transform.Position), bubble));
            nextButtons.Add((ToCanvas(camera, item.price.Transform.Position), bubble));
        }
    }

    static bool IsOverAny(List<(Vector2 At, Vector2 Half)> others, Vector2 at, Vector2 half)
    {
        foreach (var other in others)
            if (IsOver(other, at, half)) return true;
        return false;
    }

    static bool IsOver((Vector2 At, Vector2 Half) other, Vector2 at, Vector2 half)
    {
        var away = Vector2.Abs(at - other.At) - other.Half;
        return away.X < half.X && away.Y < half.Y;
    }

    bool IsOpen(SignRank rank) => open.IsAlive && open.TryGet<WorldViewComponent>(out var view) && view.rank == rank;

    static Vector2 ToCanvas(Camera camera, Vector3 place) => camera.ToViewport(place) is { Z: > 0 } seen ? new Vector2(seen.X - 0.5f, 0.5f - seen.Y) * ScreenLayers.Size : OutOfSight;

    /// <summary>A point of the world is in the free part of the picture: not at its edges, nor behind what stands there, nor behind the open sign.</summary>
    /// <param name="place">The point.</param>
    /// <param name="wasHidden">Then it must be a little more in sight, so that what depends on it doesn't flicker.</param>
    public bool IsClearlySeen(Vector3 place, bool wasHidden) => IsSeen(place, wasHidden, FreeSide, Top, AboveHold);

    /// <summary>The same, but it may be high up or far below.</summary>
    public bool IsBetweenButtons(Vector3 place, bool wasHidden) => IsSeen(place, wasHidden, FreeSide, 0, 0);

    /// <summary>The same, but it may be at the edges too.</summary>
    public bool IsSeen(Vector3 place, bool wasHidden) => IsSeen(place, wasHidden, 0, 0, 0);

    bool IsSeen(Vector3 place, bool wasHidden, float side, float top, float bottom)
    {
        if (Camera.Main?.ToViewport(place) is not { } seen || !IsInView(seen)) return false;
        var (at, size, edge) = (new Vector2(seen.X, 1 - seen.Y) * ScreenLayers.Size, ScreenLayers.Size, wasHidden ? Flicker : 0);
        return at.X > side + edge && at.X < size.X - side - edge && at.Y > top + edge && at.Y < size.Y - bottom - edge && !IsBehindSign(place, new Vector2(edge));
    }

    /// <summary>
    /// The card of a building stands above the load, where the thumb is, whichever side of the building the player has come to: there it hides neither his creature nor what lies beside it.
    /// As its upper edge stays, no button moves under a finger when a line more hangs below it, or when he walks on.
    /// </summary>
    static Vector2 AboveLoad(Vector2 card, Vector2 canvas) => new(0, canvas.Y / 2 - MathF.Max(CardTop - card.Y / 2, AboveHold + card.Y / 2));

    /// <summary>What a sign would cover moves it aside.</summary>
    Vector2 MakeWay(ref WorldViewComponent view, Vector2 at, Vector2 seen, Vector3 thing, Vector2 most, float dt)
    {
        if (view.transform.Size.X < 1) return at; // nobody has laid it out yet
        var (now, goal) = view.aside ?? default;
        if (view.aside is null || Vector2.Distance(seen, view.chosenAt) > Still)
        {
            goal = room.FindWayAside(at, view.transform.Size, thing, most, goal);
            view.chosenAt = seen;
        }

        now = view.aside is null || Vector2.Distance(now, goal) < 1 ? goal : Vector2.Lerp(now, goal, MathF.Min(AsideSpeed * dt, 1));
        view.aside = (now, goal);
        return new Vector2(Math.Clamp(at.X + now.X, -most.X, most.X), MathF.Max(at.Y + now.Y, MathF.Min(at.Y, -most.Y)));
    }

    /// <summary>Also in the views that it holds.</summary>
    static Element? FindPart(Element sign, string name)
    {
        if (sign.name == name) return sign;
        for (var i = 0; i < sign.children.Count; i++)
            if (FindPart(sign.children[i], name) is { } found) return found;
        return null;
    }

    /// <summary>The tail hangs where the sign is nearest to its thing.</summary>
    static void Point(Element tail, Element sign, Vector2 at, float thing)
    {
        var middle = at.X - sign.Size.X / 2 + tail.Bounds.MidX;
        for (var part = tail.Parent; part is not null && part != sign; part = part.Parent) middle += part.Bounds.Left;
        var most = MathF.Max((tail.Parent?.Bounds.Width ?? 0) / 2 - TailRoom, 0);
        var place = new Vector2(MathF.Round(Math.Clamp(thing - middle, -most, most)), -TailOverlap);
        if (tail.at == place) return;
        tail.at = place;
        tail.ChangeLook();
    }

    static Vector2 FindOwnBar(Entity player, Camera camera, Vector2 canvas)
    {
        var scale = player.TryGet<ScaleComponent>(out var own) ? own.scale : 1;
        var seen = camera.ToViewport(player.Get<PositionComponent>().position + Vector3.UnitY * (OwnBar * scale));
        return new Vector2(canvas.X * (seen.X - 0.5f), canvas.Y * (0.5f - seen.Y) - bar.Y / 2);
    }

    /// <summary>A bar lies over none of those before it. The first is that of the player's creature.</summary>
    Vector2 StepBeside(ref WorldViewComponent view, Vector2 at, Vector2 canvas, bool isInView, Entity player, Camera camera, float dt)
    {
        if (bars.Count == 0 && player.IsAlive) bars.Add((FindOwnBar(player, camera, canvas), OwnBarWidth));
        var goal = at;
        for (var i = 0; i < bars.Count; i++)
        {
            var (other, width) = bars[i];
            var least = (width + bar.X) / 2;
            if (MathF.Abs(goal.X - other.X) >= least || MathF.Abs(goal.Y - other.Y) >= bar.Y) continue;
            goal.X = other.X + (at.X < other.X ? -least : least);
        }

        bars.Add((goal, bar.X));
        var now = view.aside is { Now.X: var last } ? last + (goal.X - at.X - last) * MathF.Min(AsideSpeed * dt, 1) : goal.X - at.X;
        view.aside = (new Vector2(now, 0), default);
        at.X += now;
        return isInView ? Keep(at, view.transform.Size, canvas, 0, 0, 0, 0) : at; // its words are whole
    }

    /// <summary>A price stands beside the creature, its bar and what flies off it.</summary>
    Vector2 StepBesidePlayer(Vector2 at, Element price, Vector2 ownBar)
    {
        var (body, half) = (bodies[0], price.Size / 2);
        if (at.Y + half.Y < ownBar.Y - Rise || at.Y - half.Y > body.At.Y + body.Half.Y) return at;
        var (way, least) = (at.X - body.At.X, MathF.Max(OwnBarWidth / 2, body.Half.X) + half.X);
        if (MathF.Abs(way) >= least) return at;
        if (MathF.Abs(way) < Flicker) way = price.at.X - body.At.X; // it stays on its side
        return at with { X = body.At.X + (way < 0 ? -least : least) };
    }

    /// <summary>A price that is half behind the buttons can't be read, and the press that is meant for it does something else. So it is seen, or it isn't: nothing stays half there.</summary>
    (Vector2 At, bool IsWhole) ShowWhole(in WorldViewComponent view, Vector2 at, Vector2 canvas)
    {
        var price = view.transform;
        var top = price.IsInert ? Top + Hop : Top;
        var whole = Keep(at, price.Size, canvas, Side, Side, top, AboveHold);
        if (IsBesideAim(whole.Y, price.Size, canvas)) whole = Keep(at, price.Size, canvas, aim.X, Side, top, AboveHold);
        if (!price.IsInert && MathF.Abs(whole.X) < (StickWidth + price.Size.X) / 2) whole = Keep(whole, price.Size, canvas, Side, Side, Top, AboveStick);
        var way = Vector2.Abs(whole - at) / Vector2.Max(price.Size, Vector2.One);
        return (whole, view.rank == SignRank.Cage || MathF.Max(way.X, way.Y) < (view.share > 0 ? LeastGone : LeastSeen)); // whoever stands beside a thing knows of what its sign speaks, wherever there is room for that
    }

    static bool IsBesideAim(float height, Vector2 own, Vector2 canvas) => height - own.Y / 2 < aim.Y - canvas.Y / 2;

    static bool IsInView(Vector3 seen) => seen is { Z: > 0, X: > 0 and < 1, Y: > 0 and < 1 };

    /// <summary>Within the canvas, so far from its edges.</summary>
    static Vector2 Keep(Vector2 at, Vector2 own, Vector2 canvas, float left, float right, float above, float below)
    {
        var (first, last) = (left + (own.X - canvas.X) / 2, (canvas.X - own.X) / 2 - right);
        if (first > last) first = last = (first + last) / 2;
        var (top, bottom) = (above + (own.Y - canvas.Y) / 2, (canvas.Y - own.Y) / 2 - below);
        return new Vector2(Math.Clamp(at.X, first, last), Math.Clamp(at.Y, top, MathF.Max(top, bottom)));
    }

    /// <summary>1 if a view that stands there covers the face. Around it this fades, so that nothing jumps.</summary>
    float ShareBeforeFace(Vector3 thing, Vector2 size)
    {
        if (!players.TryFirst(out var player)) return 0;
        var scale = player.TryGet<ScaleComponent>(out var own) ? own.scale : 1;
        var way = thing - player.Get<PositionComponent>().position;
        size /= perUnit;
        var aside = (FaceWidth * scale + size.X) / 2 - MathF.Abs(way.X);
        var above = way.Y + way.Z * HeightPerDistance + size.Y - FaceBottom * scale;
        return Math.Clamp(MathF.Min(aside, above) / Fading + 1, 0, 1);
    }

    /// <summary>Over the head, or at the feet of what stands before it, if there is room for it.</summary>
    Vector3 SpareFace(Vector3 thing, float height, float feet)
    {
        if (height >= RoomAtFeet || !players.TryFirst(out var player) || player.Get<PositionComponent>().position is var place && thing.Z >= place.Z) return LiftOverPlayer(thing);
        var belowFace = (place.Z - thing.Z) * HeightPerDistance - height / perUnit.Y;
        return thing with { Y = MathF.Max(MathF.Min(feet + BelowGround, belowFace), BelowGround) };
    }

    /// <summary>A sign that hangs begins at the feet of the thing, or of who stands before it.</summary>
    Vector3 SinkBelowPlayer(Vector3 sign)
    {
        var front = sign.Z - BeforeThing;
        if (players.TryFirst(out var player)) front = MathF.Min(front, player.Get<PositionComponent>().position.Z - BeforePlayer);
        return sign with { Y = 0, Z = front };
    }

    internal static Vector3 HeadOf(Entity player) =>
        player.Get<PositionComponent>().position + Vector3.UnitY * (PlayerHeight * (player.TryGet<ScaleComponent>(out var own) ? own.scale : 1));

    /// <summary>Who stands behind a thing is seen below it.</summary>
    Vector3 LiftOverPlayer(Vector3 sign)
    {
        if (!players.TryFirst(out var player)) return sign;
        var head = HeadOf(player);
        return sign with { Y = MathF.Max(sign.Y, head.Y + (head.Z - sign.Z) * HeightPerDistance) };
    }
}
