using System.Globalization;
using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>On the template of a pointer. It stands on a circle around the creature and shows the way to something far away.</summary>
public sealed class WorldPointerConfig : Script
{
    /// <summary>Moves around the creature.</summary>
    public Transform root = null!;

    /// <summary>Turns to the target.</summary>
    public Transform arrow = null!;

    public Label distanceTxt = null!;

    /// <summary>Says what lies there. That of quests shows the building.</summary>
    public Picture icon = null!;

    /// <summary>Of the circle, in the creature's own units.</summary>
    public float radius;
}

/// <summary>On the player's creature: where its pointer stands, if there is one.</summary>
public struct ShownPointerComponent
{
    public Vector3? place;
}

/// <summary>
/// Shows the player where the line at the top leads: home, to a ring, or to where a quest goes on. A rare unit beside him comes before that. Never to two of
/// them, and only while one doesn't see it, or has to go round. Who has nothing to do is shown the way home from afar, and on planets only giants count, and the green while they strike all around. Whoever follows arrows on the ground needs no pointer.
/// </summary>
public sealed class HeroWorldPointersSystem(
    World world, TemplateCache templates, GamePropertiesModel properties, TutorialsModel tutorials, BiomsModel bioms, QuestsModel quests, LocationsModel locations,
    GameData gameData, PlayerNavAidSystem arrows, GuidanceModel guidance)
    : GameSystem
{
    const float Speed = 5;

    /// <summary>What a pointer shows that leads out of a giant's blow.</summary>
    const string Safety = "heart";

    /// <summary>Before the creature there is less room: below it stand its load and the stick.</summary>
    const float Nearer = 0.7f;

    /// <summary>So far to the sides it may stand, as a part of the circle: at the edges of a narrow window there are columns of buttons.</summary>
    const float Farthest = 0.6f;

    /// <summary>Of a pointer that doesn't lead, would hide who is being caught, or stands beside a building's card. It shrinks and grows so much in a second.</summary>
    const float SmallSize = 0.6f, SizeSpeed = 2;

    /// <summary>Who needn't go home is shown the way only from another land.</summary>
    const float FarFromHome = 132;

    /// <summary>In so many steps of this angle a pointer makes way for a sign, and for a house only so far that it still stands on the side to which it leads.</summary>
    const float StepAside = MathF.PI / 8;

    const int MostAside = 6, MostBesideHouse = 3;

    /// <summary>To a small creature mushrooms are as high as its camera. So the pointer stands so near before that, and looks the same.</summary>
    const float NearEye = 0.3f;

    /// <summary>So high is the middle of what one looks for, and so far before it its near side: who sees that has found it.</summary>
    const float Middle = 3, NearSide = 9;

    /// <summary>So much higher is a unit that flies.</summary>
    const float Flying = 6;

    readonly Filter players = world.Filter.With<PlayerHeroMarker>().Build();
    readonly Filter houses = world.Filter.With<ConstructionComponent>().Build();
    readonly Filter bases = world.Filter.With<ConstructionComponent>().With<BasePointMarker>().Build();
    readonly Filter besidePlayer = world.Filter.With<ConstructionComponent>().With<PlayerNearbyMarker>().Build();
    readonly Filter carded = world.Filter.With<ConstructionComponent>().With<OpenSignMarker>().Build();
    readonly Filter questTargets = world.Filter.With<PositionComponent>().With<QuestPointerTargetMarker>().Build();
    readonly Filter units = world.Filter.With<UnitComponent>().With<UnitWorldPointMarker>().Build();
    readonly Filter giants = world.Filter.With<UnitComponent>().With<GiantMarker>().Without<UnitIsCatchedMarker>().Without<UnitDeadMarker>().Build();
    readonly Filter rings = world.Filter.With<UnitZoneComponent>().With<UnitZoneWorldPointMarker>().Build();
    readonly Filter specialUnits = world.Filter.With<UnitComponent>().With<SpecialUnitWorldPointMarker>().Build();

    /// <summary>So often the way is sought.</summary>
    const float SecondsPerWay = 0.5f;

    /// <summary>A corner of the way that is so near counts as passed.</summary>
    const float AtCorner = 10;

    /// <summary>So many times as long as another the way may be on which he is.</summary>
    const float ClearlyLonger = 1.2f;

    /// <summary>So far along the way the pointer looks, as long as only land lies between: a house beside him turns nobody round.</summary>
    const float Ahead = 60, StepAhead = 6;

    /// <summary>So far from open ground a tree or a stone stands at most.</summary>
    const float LargestTree = 4;

    /// <summary>Of the ring around a building in which one buys.</summary>
    const float HouseShare = 0.7f;

    const float LargestBuilding = 30;

    readonly GroundPath path = new();
    EntityStates<Pointer>? toHome, toQuest, toUnit, toSpecialUnit, toRing;

    bool IsInCaves => bioms.TryGet(BiomKeys.Caves, out var caves) && caves.PlayerInZone;

    public override void Wake()
    {
        toHome = Pointers(world.Filter.With<PlayerHeroMarker>().With<PositionComponent>().With<SceneObjectComponent>().Build(), static _ => "Misc/WorldPointer");
        toQuest = Pointers(world.Filter.With<PlayerHeroMarker>().With<PositionComponent>().With<SceneObjectComponent>().Build(), static _ => "Misc/QuestWorldPointer");
        toUnit = Pointers(world.Filter.With<PlayerHeroMarker>().With<PositionComponent>().With<SceneObjectComponent>().Build(), static _ => "Misc/QuestWorldPointer");
        toSpecialUnit = Pointers(
            world.Filter.With<PlayerHeroMarker>().With<PositionComponent>().With<SceneObjectComponent>().With<HasActiveSpecialMarker>().Build(),
            static player => player.Get<HasActiveSpecialMarker>().template);
        toRing = Pointers(
            world.Filter.With<PlayerHeroMarker>().With<PositionComponent>().With<SceneObjectComponent>().With<HasActiveUnitZoneMarker>().Build(),
            static player => player.Get<HasActiveUnitZoneMarker>().template);
    }

    public override void Update(float dt)
    {
        if (tutorials is { IsAnyTutorialActive: true, CurrentTutorialModel.WorldPointersUnlocked: false }) return;
        toHome!.Process();
        toQuest!.Process();
        toUnit!.Process();
        toSpecialUnit!.Process();
        toRing!.Process();
        if (!players.TryFirst(out var creature)) return;
        creature.Set(new ShownPointerComponent());

        var (kind, isOnPlanet, isReading) = (guidance.Next?.Kind, gameData.IsPlayingGalaxySkirmora, App.Current.Navigator is { Count: > 1 });
        var isViewAway = Showing.IsViewElsewhere || Camera.Main?.Object.Get<CameraBrain>() is { IsOnItsWay: true };
        var isHidden = isOnPlanet || isReading || isViewAway || arrows.IsLeading || locations.CurrentOrNone is { IsLevelingUp: true };
        var showsUnits = !isHidden && !IsInCaves && properties.Get(GameProperties.Booleans.UnitPointerUnlocked);
        var guest = Find(specialUnits, showsUnits && guidance.Guest.Length > 0);
        foreach (var entry in toSpecialUnit)
        {
            entry.Record.IsLarge = guest.IsAlive && guest.Get<UnitComponent>().model.IsPrize;
            TurnToUnit(entry.Record, entry.Entity, guest, dt);
            isHidden |= guest.IsAlive;
        }

        var leadsToQuest = kind is not (null or StepKind.Rest or StepKind.Unload or StepKind.Compass);
        var quest = Find(questTargets, !isHidden && leadsToQuest && properties.Get(GameProperties.Booleans.QuestPointerUnlocked));
        var unit = isOnPlanet ? isReading ? default : FindPlanetGiant() : Find(units, showsUnits && !isHidden && kind is null);
        if (unit.IsAlive && !MayHunt(unit)) unit = default;
        var isHomeNext = kind == StepKind.Unload;
        var isIdle = kind is null && !unit.IsAlive;
        var home = Find(bases, !isHidden && (isHomeNext || isIdle) && besidePlayer.IsEmpty && properties.Get(GameProperties.Booleans.HomePointerUnlocked));

        foreach (var entry in toHome)
        {
            entry.Record.IsSmall = !isHomeNext;
            if (home.IsAlive) TurnToBuilding(entry.Record, entry.Entity, home, home.Get<ConstructionComponent>().model.Key, isHomeNext ? 0 : FarFromHome, dt);
            else entry.Record.Hide();
        }

        foreach (var entry in toQuest)
        {
            if (quest.IsAlive) TurnToBuilding(entry.Record, entry.Entity, quest, quest.Get<QuestPointerTargetMarker>().picture, 0, dt);
            else entry.Record.Hide();
        }

        foreach (var entry in toUnit)
        {
            var blow = unit.IsAlive && unit.TryGet<BlowComponent>(out var one) && one is { IsQuake: true, hasLanded: false } ? one : default;
            if (unit.IsAlive) entry.Record.Config.icon.picture = blow.IsQuake ? Safety : unit.Get<UnitComponent>().model.Key;
            if (blow.IsQuake) Turn(entry.Record, entry.Entity, blow.Refuge, 0, blow.Reaches(entry.Entity.Get<PositionComponent>().position), dt);
            else TurnToUnit(entry.Record, entry.Entity, unit, dt);
        }

        var ring = Find(rings, !isHidden && kind == StepKind.Compass);
        foreach (var entry in toRing)
        {
            if (ring.IsAlive) TurnToPlace(entry.Record, entry.Entity, ring.Get<UnitZoneComponent>().position, 0, dt);
            else entry.Record.Hide();
        }
    }

    /// <summary>Some are hunted only while a quest asks for them.</summary>
    bool MayHunt(Entity unit) => unit.Get<UnitComponent>().model is not { IsHuntOnlyOnQuest: true } wanted || quests.TryGet(wanted.HuntOnlyOnQuest, out var hunt) && hunt.IsInProgress;

    /// <summary>Those of home are still in the world, thousands of metres away.</summary>
    Entity FindPlanetGiant()
    {
        foreach (var giant in giants)
            if (giant.Get<UnitComponent>().isMinigame) return giant;
        return default;
    }

    static Entity Find(Filter targets, bool isUnlocked) => isUnlocked && targets.TryFirst(out var target) ? target : default;

    EntityStates<Pointer> Pointers(Filter players, Func<Entity, string> template) => EntityStates(
        players,
        player => new Pointer(SceneObjectPool.Instantiate(templates.Get(template(player)), default, Quaternion.Identity, player.Get<SceneObjectComponent>().sceneObject.Transform)),
        static (_, pointer) => pointer.Release());

    void TurnToBuilding(Pointer pointer, Entity player, Entity target, string picture, float least, float dt)
    {
        pointer.Config.icon.picture = picture;
        if (target.Has<PlayerNearbyMarker>() || target.Has<OpenSignMarker>()) pointer.Hide(); // he stands there
        else TurnToPlace(pointer, player, target.Get<PositionComponent>().position, least, dt);
    }

    /// <param name="pointer">Which one.</param>
    /// <param name="player">Around whom it stands.</param>
    /// <param name="place">The target.</param>
    /// <param name="least">From nearer nobody asks for it.</param>
    /// <param name="dt">Since the last frame.</param>
    void TurnToPlace(Pointer pointer, Entity player, Vector3 place, float least, float dt)
    {
        var from = player.Get<PositionComponent>().position;
        var nearSide = place + NearSide * Maths.Direction(from - place);
        var isHidden = IsNeeded(pointer, place) && (IsBeside(pointer, place) || IsNeeded(pointer, nearSide));
        var isFar = Vector3.Distance(from, place) > least;
        if (!isFar || pointer.Target != place) (pointer.NextWay, pointer.Target, pointer.Bend, pointer.Rest) = (0, place, place, 0);
        if (isFar && Clock.Time >= pointer.NextWay)
        {
            pointer.NextWay = Clock.Time + SecondsPerWay;
            var (bend, whole) = FindBend(from, place, isHidden && pointer.Bend != place);
            if (!IsOtherWay(pointer, from, bend, whole)) (pointer.Bend, pointer.Rest) = (bend, MathF.Max(0, whole - Vector3.Distance(from, bend)));
        }

        pointer.SeesTarget = world.System<WorldViewUpdateSystem>().IsSeen(nearSide + Middle * Vector3.UnitY, wasHidden: !pointer.SeesTarget);
        var (left, towards) = (Vector3.Distance(from, pointer.Bend) + pointer.Rest, pointer.SeesTarget ? place : pointer.Bend); // with its picture it would seem to mean another one than he sees
        Turn(pointer, player, towards, left - Vector3.Distance(from, towards), isFar && (isHidden || pointer.Bend != place), dt);
    }

    /// <summary>Round a pond both sides are equally long: whoever has been sent to one isn't turned back after some steps.</summary>
    static bool IsOtherWay(Pointer pointer, Vector3 from, Vector3 bend, float whole) => pointer.Rest > 0 && Vector3.Dot(bend - from, pointer.Bend - from) < 0
        && Vector3.Distance(from, pointer.Bend) is > AtCorner and var length && length + pointer.Rest < whole * ClearlyLonger;

    /// <summary>Where one has to go first, for example to a pier, and how long the whole way is. Without a detour that is the target itself.</summary>
    /// <param name="from">The creature's place.</param>
    /// <param name="to">The target.</param>
    /// <param name="isOnDetour">Who was sent to a pier is led along the way to the end, though the line then passes near it.</param>
    (Vector3 Bend, float Whole) FindBend(Vector3 from, Vector3 to, bool isOnDetour)
    {
        if (!world.Ground.Nearest(to, LargestBuilding, out var door) || !world.Ground.Path(from, door, path)) return (to, Vector3.Distance(from, to));
        var (whole, bend) = (path.Length + Vector3.Distance(path.Corners[^1], to), to);
        if (!isOnDetour && IsOverLand(from, door)) return (to, whole);
        for (var ahead = AtCorner; ahead < MathF.Min(path.Length, Ahead); ahead += StepAhead)
        {
            var place = path.At(ahead);
            if (ahead > AtCorner && Vector3.Distance(from, place) > AtCorner && !IsOverLand(from, place)) break;
            bend = place;
        }

        return (bend, whole);
    }

    /// <summary>Around trees and houses everybody finds the way, but not over water.</summary>
    bool IsOverLand(Vector3 from, Vector3 to)
    {
        for (var (walked, length) = (0f, Vector3.Distance(from, to)); walked < length; walked += LargestTree)
            if (Vector3.Lerp(from, to, walked / length) is var point && !world.Ground.Nearest(point, LargestTree, out _) && !IsInHouse(point)) return false;
        return true;
    }

    bool IsInHouse(Vector3 point)
    {
        foreach (var house in houses)
            if (house.Get<ConstructionComponent>() is var building && Vector3.Distance(building.position, point) < building.model.Radius * HouseShare) return true;
        return false;
    }

    /// <summary>Also round the water, but it moves: only the way there is sought now and then.</summary>
    void TurnToUnit(Pointer pointer, Entity player, Entity unit, float dt)
    {
        if (!unit.IsAlive)
        {
            pointer.Hide();
            return;
        }

        var (from, place) = (player.Get<PositionComponent>().position, unit.Get<PositionComponent>().position);
        var isHidden = gameData.IsPlayingGalaxySkirmora ? !world.System<WorldViewUpdateSystem>().IsSeen(place + Middle * Vector3.UnitY, pointer.IsShown)
            : IsNeeded(pointer, place) || IsNeeded(pointer, place + Flying * Vector3.UnitY);
        if (Clock.Time >= pointer.NextWay)
        {
            pointer.NextWay = Clock.Time + SecondsPerWay;
            var (bend, whole) = FindBend(from, place, isOnDetour: false);
            (pointer.Target, pointer.Bend, pointer.Rest) = (place, bend, MathF.Max(0, whole - Vector3.Distance(from, bend)));
        }

        var isRound = pointer.Bend != pointer.Target;
        Turn(pointer, player, isRound ? pointer.Bend : place, isRound ? pointer.Rest : 0, isHidden, dt);
    }

    /// <summary>What one sees needs none, however far it is. What is near may be beside the picture, or behind the line at the top.</summary>
    bool IsNeeded(Pointer pointer, Vector3 target) => !world.System<WorldViewUpdateSystem>().IsClearlySeen(target + Middle * Vector3.UnitY, pointer.IsShown);

    /// <summary>Its middle lies behind the buttons at the side, or not even in the picture.</summary>
    bool IsBeside(Pointer pointer, Vector3 target) => !world.System<WorldViewUpdateSystem>().IsBetweenButtons(target + Middle * Vector3.UnitY, pointer.IsShown);

    /// <param name="pointer">Which one.</param>
    /// <param name="player">Around whom it stands.</param>
    /// <param name="bend">Towards it the pointer leads.</param>
    /// <param name="rest">So far it is from there. With each step in that direction the whole way is shorter.</param>
    /// <param name="isShown">Whether it is needed.</param>
    /// <param name="dt">Since the last frame.</param>
    void Turn(Pointer pointer, Entity player, Vector3 bend, float rest, bool isShown, float dt)
    {
        var way = bend - player.Get<PositionComponent>().position;
        var isSmall = !gameData.IsPlayingGalaxySkirmora && !pointer.IsLarge && (pointer.IsSmall || !carded.IsEmpty || world.System<ConstructionUiDynamicDataSystem>() is { IsHunting: true });
        pointer.Size = Maths.Step(pointer.Size, isSmall ? SmallSize : 1, SizeSpeed * dt);
        var angle = FindFreeAngle(pointer, way);
        isShown &= angle is not null;
        if (angle is { } free) pointer.Turn(way, free, dt * Speed);
        pointer.Show(way.Length() + rest, isShown, world.System<CameraDynamicOffsetSystem>().Widening, player.Get<HeroComponent>().scale < 1 ? NearEye : 1);
        if (isShown) player.Set(new ShownPointerComponent { place = pointer.SeenAt(pointer.Config.arrow.Position) });
    }

    /// <summary>Where something else stands the pointer makes way on its circle, and still shows the way. If there is no room at all, it waits.</summary>
    float? FindFreeAngle(Pointer pointer, Vector3 way) => FindFreeAngle(pointer, way, isBesideHouses: true) ?? FindFreeAngle(pointer, way, isBesideHouses: false);

    float? FindFreeAngle(Pointer pointer, Vector3 way, bool isBesideHouses)
    {
        var angle = MathF.Atan2(way.X, way.Z);
        var side = pointer.Aside < 0 ? -StepAside : StepAside;
        for (var step = 0; step <= (isBesideHouses ? MostBesideHouse : MostAside); step++)
            foreach (var aside in (ReadOnlySpan<float>)[step * side, -step * side])
                if (pointer.PlaceAt(angle + aside) is var place && world.System<WorldViewUpdateSystem>() is var views
                    && !views.IsTaken(place) && !(isBesideHouses && views.IsOnHouse(place))) return angle + (pointer.Aside = aside);
        return null;
    }

    sealed class Pointer
    {
        readonly SceneObject instance;
        readonly Dictionary<int, string> texts = []; // a target that runs changes it many times a second
        readonly Vector3 fullScale;
        float nearness = 1;
        int distance = -1;
        bool hasTurned;

        public Pointer(SceneObject instance)
        {
            this.instance = instance;
            instance.Transform.LocalPosition = default; // it was taken from the pool at the origin of the place
            Config = instance.Get<WorldPointerConfig>() ?? throw new InvalidOperationException($"'{instance.Name}' has no WorldPointerConfig");
            fullScale = Config.root.LocalScale;
            Size = 1;
        }

        public WorldPointerConfig Config { get; }

        public Vector3 Target { get; set; }

        /// <summary>Towards it the pointer leads: the target, or where a detour goes on.</summary>
        public Vector3 Bend { get; set; }

        /// <summary>So far it is from there to the target.</summary>
        public float Rest { get; set; }

        /// <summary>The target's near side is in the picture, though maybe behind a button.</summary>
        public bool SeesTarget { get; set; }

        public double NextWay { get; set; }

        /// <summary>So far it has made way for a sign, on its circle.</summary>
        public float Aside { get; set; }

        public bool IsSmall { get; set; }

        /// <summary>Also in a hunt: what it leads to is soon gone.</summary>
        public bool IsLarge { get; set; }

        /// <summary>A small one says nothing but the direction.</summary>
        public float Size
        {
            get;
            set
            {
                if (field == value) return;
                field = value;
                Config.root.LocalScale = fullScale * value;
                Config.distanceTxt.Enabled = value >= 1;
            }
        }

        public void Release()
        {
            Size = 1;
            SceneObjectPool.Destroy(instance);
        }

        public bool IsShown => instance.Active;

        /// <summary>When it comes back, it shows the new way at once.</summary>
        public void Hide() => instance.Active = hasTurned = false;

        /// <param name="way">The arrow points along it.</param>
        /// <param name="angle">Where on the circle it stands.</param>
        /// <param name="share">Of the turn, in this frame.</param>
        public void Turn(Vector3 way, float angle, float share)
        {
            var direction = Maths.Direction(way);
            if (!hasTurned) share = 1;
            hasTurned = true;
            Config.root.LocalPosition = Maths.BlendDirections(Config.root.LocalPosition, direction == default ? default : OnCircle(angle), share);
            if (direction != default) Config.arrow.Rotation = Maths.Blend(Config.arrow.Rotation, Maths.LookRotation(direction), share);
        }

        /// <summary>In the world, so high up as it is seen: nearer to the camera, and so farther from the creature than its circle.</summary>
        public Vector3 PlaceAt(float angle) => SeenAt(instance.Transform.ToWorld(OnCircle(angle)) + Config.arrow.Position - Config.root.Position);

        /// <summary>Where one of usual height stands that looks the same.</summary>
        public Vector3 SeenAt(Vector3 place) => nearness < 1 && Camera.Main is { } camera ? camera.Transform.Position + (place - camera.Transform.Position) / nearness : place;

        Vector3 OnCircle(float angle)
        {
            var (x, z) = MathF.SinCos(angle);
            return new Vector3(x, 0, z < 0 ? z * Nearer : z) * Config.radius * (Farthest / MathF.Max(MathF.Abs(x), Farthest));
        }

        public void Show(float length, bool isShown, float scale, float share)
        {
            instance.Active = hasTurned = isShown;
            nearness = Camera.Main is null ? 1 : share;
            instance.Transform.LocalScale = new Vector3(scale * nearness);
            instance.Transform.LocalPosition = nearness < 1 && instance.Transform.Parent is { } creature ? creature.ToLocal(Camera.Main!.Transform.Position) * (1 - nearness) : default;
            if (!isShown || Maths.Round(length) == distance) return;
            distance = Maths.Round(length);
            if (!texts.TryGetValue(distance, out var text)) texts[distance] = text = string.Create(CultureInfo.InvariantCulture, $"{distance}M.");
            Config.distanceTxt.text = text;
        }
    }
}
