using System.Numerics;

namespace Grellix.Game;

/// <summary>It fights alone against the player: a boss, or one whose steps shake the ground.</summary>
public struct GiantMarker
{
    /// <summary>On a planet: when he strikes all around next.</summary>
    public double nextQuake;

    /// <summary>So often he has reared up.</summary>
    public int blows;
}

/// <summary>A giant strikes, or has just done so and is dazed.</summary>
public struct BlowComponent
{
    public Entity hero;
    public Vector3 place;
    public float radius;

    /// <summary>Since he reared up, and until he strikes.</summary>
    public float seconds, warning;
    public bool hasLanded;

    /// <summary>He strikes all around, but for a third of the circle in this direction.</summary>
    public Vector3 gap;

    /// <summary>He strikes all around, but for a circle of this radius in the middle.</summary>
    public float eye;

    /// <summary>He strikes in two lines that cross. This direction lies between them.</summary>
    public Vector3 between;

    public readonly bool IsQuake => gap != default || eye > 0;

    /// <summary>Well within what a quake leaves.</summary>
    public readonly Vector3 Refuge => place + gap * StepsIntoGap;

    const float StepsIntoGap = 10;

    public readonly bool Reaches(Vector3 point)
    {
        var way = (point - place) with { Y = 0 };
        if (way.Length() >= radius) return false;
        if (eye > 0) return way.Length() > eye;
        if (between == default) return gap == default || Vector3.Dot(Maths.Direction(way), gap) < 0.5f;
        var (along, aside) = (MathF.Abs(Vector3.Dot(way, between)), MathF.Abs(between.X * way.Z - between.Z * way.X));
        return MathF.Abs(along - aside) < radius * GiantBlowSystem.LineShare * MathF.Sqrt(2);
    }
}

/// <summary>A blow throws the creature back.</summary>
public struct KnockComponent
{
    public Vector3 velocity;
    public float secondsLeft;
}

/// <summary>
/// A giant rears up, and a circle fills on the ground where the creature stands. Then he strikes there, and whoever has left it isn't hurt. Afterwards he is dazed
/// for a while, and tentacles hold him best. Giants of planets now and then strike all around. Nobody outruns that, but it has a gap, and not where one runs on to.
/// Some have pincers, and strike in two lines that cross. Others leave an eye in the middle of the storm in place of the gap.
/// </summary>
public sealed class GiantBlowSystem(World world, TemplateCache templates, ISoundEffectService sounds) : GameSystem
{
    /// <summary>Time to leave the circle. At the end of it he leaps there.</summary>
    const float SecondsToLeave = 0.95f, SecondsOfLeap = 0.3f;

    /// <summary>Before the first quake, and from each to the next warning.</summary>
    const float BeforeQuakes = 3, BetweenQuakes = 3.8f;

    /// <summary>So many times as long the first blows of a giant warn who has never fought one.</summary>
    const float Patience = 1.5f;

    /// <summary>A quake reaches as far as one runs in that time. Friendly giants leave more, so whoever only runs on gets away, too.</summary>
    const float SecondsOfRun = 1.7f;

    /// <summary>So far one can run into the gap.</summary>
    const float RoomInGap = 6;

    /// <summary>The circle, as a share of how far he reaches: it is seen on all sides of the creature. Whoever runs is out of it in half a second.</summary>
    const float Width = 1;

    /// <summary>One of a smaller giant would be hidden under the creature. At home that wears crowns and wings, so there the circle is wider, and leaves more time.</summary>
    const float Narrowest = 11, NarrowestAtHome = 12, MoreSecondsAtHome = 0.5f;

    /// <summary>Who has become fast has to run for as long: at home the circle is at least as wide as he runs in that time.</summary>
    const float SecondsOut = 0.2f;

    /// <summary>Lines that cross reach so far. Half their width is that share of it. Who doesn't run along one is out of them as soon as out of a circle.</summary>
    const float Line = 26, MoreSecondsInLines = 0.2f;

    public const float LineShare = 0.22f;

    /// <summary>The eye of a storm, how far behind who runs its middle lies, and how far from the giant, who would hide it.</summary>
    const float Eye = 13, WayToEye = 16, EyeFromGiant = 18;

    /// <summary>He strikes at who is so much farther away than he reaches.</summary>
    const float Leap = 5;

    /// <summary>He lands beside the middle, so that both are seen.</summary>
    const float Beside = 3;

    const float LeapAcceleration = 500;

    /// <summary>At home several giants strike one after the other, so far apart: whoever reads that he had better get away still can.</summary>
    const float BetweenGiants = 0.6f;

    /// <summary>So fast, and for so long, who is hit flies back. It isn't a step of his own: he stays in the giant's reach.</summary>
    const float KnockSpeed = 34, KnockSeconds = 0.16f;

    /// <summary>Who runs away from him beyond that share of his tentacles' reach is followed by nearly as fast a giant.</summary>
    const float NearEnough = 0.6f, Haste = 0.85f;

    readonly Filter striking = world.Filter.With<UnitComponent>().With<BlowComponent>().With<PositionComponent>().Without<UnitIsCatchedMarker>().Without<UnitDeadMarker>().Build();
    EntityStates<Picture>? pictures;

    /// <summary>Until then another one at home waits.</summary>
    double nextAtHome;

    sealed record Picture(SceneObject Circle, Transform Filling)
    {
        public List<SceneObject> Effects { get; } = [];
    }

    public override void Wake() => pictures = EntityStates(striking, Show, static (_, picture) =>
    {
        foreach (var part in picture.Effects.Append(picture.Circle))
            if (part.IsAlive) SceneObjectPool.Destroy(part);
    });

    public override void Dispose() => nextAtHome = 0;

    public override void Update(float dt)
    {
        pictures!.Process();
        var isOver = false;
        foreach (var entry in pictures)
        {
            var entity = entry.Entity;
            ref var blow = ref entity.Get<BlowComponent>();
            blow.seconds += dt;
            if (blow.hasLanded)
            {
                if (entity.TryGet<UnitFsmStates.Patrol>(out var rest) && rest.calmSecondsLeft > 0) continue;
                entity.Remove<BlowComponent>();
                isOver = true;
                continue;
            }

            var share = MathF.Min(blow.seconds / blow.warning, 1);
            var size = blow.eye > 0 ? 1 - share * (1 - blow.eye / blow.radius) : share; // a storm closes around its eye
            entry.Record.Filling.LocalScale = new Vector3(size, 1, size);
            if (share >= 1) Strike(entity, ref blow, entry.Record);
            else Aim(entity, blow, dt);
        }

        if (!isOver) return;
        world.Commit();
        pictures.Process(); // so that the next blow, which may begin in the next frame, is a new one
    }

    /// <summary>If he is near enough.</summary>
    public static void TryBegin(World world, Entity entity, float distance, in UnitInDangerMarker danger)
    {
        ref var unit = ref entity.Get<UnitComponent>();
        var reach = unit.model.MeleeDistance;
        if (distance > reach + Leap || !unit.isMinigame && world.System<GiantAdviceSystem>().IsBeingRead || TryBeginQuake(world, entity, danger)) return;
        var place = danger.dangerPosition with { Y = 0 };
        if (unit.model.Def.strikesCrosswise)
        {
            var way = Maths.Direction((place - unit.position) with { Y = 0 });
            Begin(entity, new() { hero = danger.dangerHeroEntityId, place = place, radius = Line, warning = SecondsToLeave + MoreSecondsInLines, between = way == default ? Vector3.UnitZ : way });
            return;
        }

        var (radius, warning) = (Narrowest, SecondsToLeave);
        if (!unit.isMinigame)
        {
            var blows = world.System<GiantBlowSystem>();
            if (Clock.Time < blows.nextAtHome) return;
            (radius, warning) = (MathF.Max(NarrowestAtHome, danger.dangerHeroEntityId.Get<HeroComponent>().model.MovementSpeed.ToFloatUnsafe() * SecondsOut), SecondsToLeave + MoreSecondsAtHome);
            blows.nextAtHome = Clock.Time + warning + BetweenGiants;
        }

        Begin(entity, new() { hero = danger.dangerHeroEntityId, place = place, radius = MathF.Max(reach * Width, radius), warning = warning });
    }

    /// <summary>Whether one that throws strikes, or begins to.</summary>
    public static bool IsStriking(World world, Entity entity) =>
        entity.Has<BlowComponent>() || entity.Has<GiantMarker>() && entity.TryGet<UnitInDangerMarker>(out var danger) && TryBeginQuake(world, entity, danger);

    /// <summary>Whether it is time to strike all around, and does it. The first one comes when he has shown how he fights.</summary>
    static bool TryBeginQuake(World world, Entity entity, in UnitInDangerMarker danger)
    {
        ref var giant = ref entity.Get<GiantMarker>();
        var def = entity.Get<UnitComponent>().model.Def;
        if (def.quakeShare is null || Clock.Time < giant.nextQuake) return false;
        var isFirst = giant.nextQuake == 0;
        giant.nextQuake = Clock.Time + (isFirst ? BeforeQuakes : def.quakeSeconds + BetweenQuakes);
        if (isFirst) return false;
        var (hero, place) = (danger.dangerHeroEntityId, danger.dangerPosition with { Y = 0 });
        var gap = FindGap(world, hero, place, entity.Get<UnitComponent>().position with { Y = 0 }, def.quakeHasEye);
        var radius = hero.Get<HeroComponent>().model.MovementSpeed.ToFloatUnsafe() * SecondsOfRun;
        Begin(entity, def.quakeHasEye
            ? new() { hero = hero, place = place + gap * WayToEye, eye = Eye, warning = def.quakeSeconds, radius = radius + WayToEye }
            : new() { hero = hero, place = place, gap = gap, warning = def.quakeSeconds, radius = radius });
        return true;
    }

    static void Begin(Entity entity, BlowComponent blow)
    {
        UnitAttacks.StopWalking(entity);
        if (entity.Get<GiantMarker>().blows++ < entity.Get<UnitComponent>().model.Def.slowBlows) blow.warning *= Patience;
        entity.Set(blow);
        if (entity.TryGet<AnimatorComponent>(out var animated)) animated.animator.SetTrigger("strike");
    }

    /// <summary>Behind him: whoever runs on, in circles, too, doesn't come there. For who stands it is on the giant's side. If there is no ground, it is beside that.</summary>
    static Vector3 FindGap(World world, Entity hero, Vector3 place, Vector3 giant, bool isEye)
    {
        var room = isEye ? WayToEye : RoomInGap;
        var run = hero.TryGet<VelocityComponent>(out var moving) ? Maths.Direction(moving.velocity with { Y = 0 }) : default;
        var behind = -(run != default ? run : Maths.Direction((place - giant) with { Y = 0 }));
        for (var turn = 0; turn <= 6; turn++)
        {
            for (var hand = -1; hand <= 1; hand += 2)
            {
                var gap = Vector3.Transform(behind, Quaternion.CreateFromAxisAngle(Vector3.UnitY, turn * hand * MathF.PI / 6));
                if (!world.Ground.Blocked(place, place + gap * room) && !(isEye && Vector3.Distance(place + gap * room, giant) < EyeFromGiant)) return gap;
            }
        }

        return isEye ? default : behind; // around him
    }

    /// <summary>He has reared up to leap, and hasn't leapt yet.</summary>
    public static bool IsAiming(Entity entity, out BlowComponent blow) => entity.TryGet(out blow) && !blow.IsQuake && blow.seconds < blow.warning - SecondsOfLeap;

    /// <summary>So fast he must be to stay with who runs in wide circles.</summary>
    public static float SpeedToFollow(Entity hero, float distance) =>
        hero.IsAlive && hero.Get<HeroComponent>().model is var model && distance > model.CatchingRadius.ToFloatUnsafe() * NearEnough ? model.MovementSpeed.ToFloatUnsafe() * Haste : 0;

    static void Aim(Entity entity, in BlowComponent blow, float dt)
    {
        var way = (blow.place - entity.Get<UnitComponent>().position) with { Y = 0 };
        var (left, distance) = (blow.warning - blow.seconds, way.Length() - Beside);
        UnitAttacks.Face(entity, blow.place, dt);
        if (left > SecondsOfLeap || distance <= 0 || blow.IsQuake)
        {
            entity.Set(new DesiredSpeedComponent());
            return;
        }

        entity.Set(new DesiredSpeedComponent { value = distance / MathF.Max(left, dt) });
        entity.Set(new AccelerationComponent { value = LeapAcceleration });
        if (!entity.Has<NavigationInProgressMarker>()) entity.Set(new StartNavigationRequestComponent { targetPoint = blow.place - Maths.Direction(way) * Beside });
    }

    Picture Show(Entity entity)
    {
        var blow = entity.Get<BlowComponent>();
        var (template, direction) = blow.eye > 0 ? ("FX/Storm", default) : blow.gap != default ? ("FX/Quake", blow.gap) : blow.between != default ? ("FX/Pincers", blow.between) : ("FX/Blow", default);
        var circle = SceneObjectPool.Instantiate(templates.Get(template), blow.place, direction == default ? Quaternion.Identity : Maths.LookRotation(direction));
        circle.Transform.LocalScale = new Vector3(blow.radius, 1, blow.radius);
        if (blow.eye > 0) circle.Find("Eye")!.Transform.LocalScale = new Vector3(blow.eye / blow.radius, 1, blow.eye / blow.radius);
        var filling = circle.Find("Filling")!.Transform;
        filling.LocalScale = new Vector3(0, 1, 0);
        return new(circle, filling);
    }

    void Strike(Entity entity, ref BlowComponent blow, Picture picture)
    {
        blow.hasLanded = true;
        ref var unit = ref entity.Get<UnitComponent>();
        var model = unit.model;
        if (blow.hero.IsAlive && blow.hero.Get<PositionComponent>().position is var place && blow.Reaches(place) && !UnitDangerCheckSystem.IsOutrun(unit, place))
        {
            var damage = blow.IsQuake && model.Def.quakeShare is { } share ? blow.hero.Get<HeroComponent>().model.Health * share : model.Damage;
            world.PublishNextFrame(new HeroDamageRequestedEvent(blow.hero, entity, damage, model.IgnoreDamageResist || blow.IsQuake, model.HasDamageEffect));
            if (unit.targetedRods.Count > 0) unit.hitCount++;
            Knock(blow.hero, unit, picture);
        }

        if (model.Def.attackSoundKey is { } sound) sounds.PlayOneShot(sound);
        picture.Circle.Active = false;
        picture.Effects.Add(SceneObjectPool.Instantiate(templates.Get("FX/Giant step"), blow.eye > 0 ? unit.position with { Y = 0 } : blow.place, Quaternion.Identity));
        picture.Effects.Add(SceneObjectPool.Instantiate(templates.Get("FX/Dazed"), unit.position + unit.healthBarOffset, Quaternion.Identity));
        UnitAttacks.StopWalking(entity);
        UnitFsm.BlowDone(ref unit.stateMachine);
    }

    /// <summary>Nobody is thrown out of the giant's place: he would go home, though the player hasn't run away.</summary>
    void Knock(Entity hero, in UnitComponent giant, Picture picture)
    {
        var place = hero.Get<PositionComponent>().position;
        var velocity = Maths.Direction((place - giant.position) with { Y = 0 }) * KnockSpeed;
        if (!UnitDangerCheckSystem.IsOutrun(giant, place + velocity * KnockSeconds)) hero.Set(new KnockComponent { velocity = velocity, secondsLeft = KnockSeconds });
        picture.Effects.Add(SceneObjectPool.Instantiate(templates.Get("FX/Knock"), place, Quaternion.Identity));
        sounds.PlayOneShot(SoundKeys.Crack);
    }
}

/// <summary>A giant at home stays as tired as one has left him until he is caught, though he leaves the world when nobody sees him, and the game may be closed meanwhile.</summary>
public sealed class GiantWoundsSystem(World world) : GameSystem
{
    /// <summary>While he is held not each moment is written down.</summary>
    const float Step = 0.01f;

    readonly Filter giants = world.Filter.With<UnitComponent>().With<GiantMarker>().Without<UnitIsCatchedMarker>().Without<UnitDeadMarker>().Build();
    readonly Filter caught = world.Filter.With<UnitComponent>().With<GiantMarker>().With<UnitIsCatchedMarker>().Build();
    readonly Dictionary<UnitZoneModel, (float Wound, bool IsHeld)> rings = [];

    public override void Update(float dt)
    {
        if (giants.IsEmpty && caught.IsEmpty) return;
        rings.Clear();
        foreach (var entity in caught)
            if (RingOf(entity.Get<UnitComponent>()) is { } ring) rings[ring] = default;
        foreach (var entity in giants)
        {
            var giant = entity.Get<UnitComponent>();
            if (RingOf(giant) is not { } ring) continue;
            var (wound, isHeld) = rings.GetValueOrDefault(ring);
            rings[ring] = (MathF.Max(wound, 1 - (giant.currentHealth / giant.model.MaxHealth).ToFloatUnsafe()), isHeld || giant.targetedRods.Count > 0);
        }

        foreach (var (ring, (wound, isHeld)) in rings)
            if (MathF.Abs(wound - ring.Data.Wound.Value) is var change && (isHeld ? change >= Step : change > 0)) world.Execute(new SetWoundUnitZoneCommand(ring, wound));
    }

    /// <summary>With how much of his health he comes back. Of several only the first one was hurt.</summary>
    public static BigDouble HealthOf(UnitModel unit, Entity spawner) =>
        unit is { IsGiant: true, IsMinigameBoss: false } && spawner.Get<UnitSpawnerBaseComponent>().units.Count == 0 && spawner.TryGet<UnitZoneComponent>(out var ring) ? unit.MaxHealth * (1 - ring.model.Data.Wound.Value) : unit.MaxHealth;

    static UnitZoneModel? RingOf(in UnitComponent giant) => !giant.isMinigame && giant.spawnerEntity.IsAlive && giant.spawnerEntity.TryGet<UnitZoneComponent>(out var ring) ? ring.model : null;
}

/// <summary>Tells somebody who fights a giant what he does wrong, and nothing while all is well.</summary>
public sealed class GiantAdviceSystem(World world, LoiteringSystem loitering, GamePropertiesModel properties, CurrenciesModel currencies) : GameSystem
{
    /// <summary>So long one reads, and so long he may try it before the same is said again.</summary>
    const double SecondsToRead = 3, SecondsToTry = 15;

    /// <summary>Beyond the reach of his tentacles, though he is near.</summary>
    const float SecondsToNotice = 2;

    const float Sight = 70;

    /// <summary>So far before his tentacles reach him one hears how a giant fights.</summary>
    const float Ahead = 12;

    /// <summary>And so far before that, what he has to lose there, if his load is so full.</summary>
    const float AheadWithLoad = 30;
    const double ShareAtStake = 0.25;

    readonly Filter giants = world.Filter.With<UnitComponent>().With<GiantMarker>().With<PositionComponent>().Without<UnitIsCatchedMarker>().Without<UnitDeadMarker>().Build();
    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly EventStream<HeroDamageRequestedEvent> hits = world.Events<HeroDamageRequestedEvent>();
    readonly HashSet<string> explained = [], warned = [];
    (string Advice, double Time) last = ("", double.NegativeInfinity);
    float free;
    Entity fought;

    /// <summary>No arm holds the giant or reaches him.</summary>
    public bool IsTooFar => free > 0;

    /// <summary>The player reads how a giant fights, or what he has to lose, or is about to. Who runs fast is there before he has: until then giants at home don't strike.</summary>
    public bool IsBeingRead { get; set; }

    /// <summary>A giant is after the player, or may still hit him.</summary>
    public bool IsFighting => fought.IsAlive;

    /// <summary>The giant is about to strike all around, so only the green is safe, and no other advice is true.</summary>
    public bool IsQuakeComing => fought.IsAlive && fought.TryGet<BlowComponent>(out var blow) && blow is { IsQuake: true, hasLanded: false };

    /// <summary>Where the green is, as long as <see cref="IsQuakeComing"/>.</summary>
    public Vector3 Refuge => fought.Get<BlowComponent>().Refuge;

    /// <summary>Where he is, as long as <see cref="IsFighting"/>.</summary>
    public Vector3 PlaceOfOpponent => fought.Get<PositionComponent>().position;

    /// <summary>Whoever reads how a giant fights sees of whom that speaks.</summary>
    public bool IsGiantInSight => players.TryFirst(out var player) && FindOpponent(player.Get<HeroComponent>(), AheadWithLoad) is { IsAlive: true } giant
        && world.System<WorldViewUpdateSystem>().IsSeen(giant.Get<UnitComponent>().position, wasHidden: false);

    public override void Update(float dt)
    {
        if (giants.IsEmpty || !players.TryFirst(out var player)) return;
        var hero = player.Get<HeroComponent>();
        if (hero.model.IsDead) fought = default; // he wakes up far away, but hasn't run there
        if (!hero.active || hero.model.IsDead || App.Current.Navigator is { Count: > 1 }) return;
        if (hero.model.CurrentCargo < hero.model.CargoSize * ShareAtStake) warned.Clear(); // the next load is at stake, too
        else if (!hero.model.IsMinigamePlayer) WarnOfLoss(hero);

        if (FindOpponent(hero, Ahead) is { IsAlive: true } next && next.Get<UnitComponent>() is var opponent && world.System<WorldViewUpdateSystem>().IsSeen(opponent.position, wasHidden: true) && IsNew(opponent.model))
        {
            if (!properties.Get(GameProperties.Booleans.GiantsExplained)) world.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.GiantsExplained, true));
            Say(UiConstants.Messages.GIANT_RULE); // after the first blow it is too late
            return;
        }

        if (FindOpponent(hero) is not { IsAlive: true } giant)
        {
            free = 0;
            if (fought.IsAlive && UnitDangerCheckSystem.IsOutrun(fought.Get<UnitComponent>(), hero.position))
            {
                if (IsInReach(hero.position)) return;
                Say(UiConstants.Messages.GIANT_LEAVES);
            }

            fought = default;
            return;
        }

        fought = giant;

        ref var unit = ref giant.Get<UnitComponent>();
        free = unit.targetedRods.Count > 0 || FishingRodsHuntSystem.DistanceTo(hero, giant.Get<PositionComponent>().position) <= hero.model.CatchingRadius ? 0 : free + dt; // a blow empties his arms, too
        var advice = IsQuakeComing ? giant.Get<BlowComponent>().Reaches(hero.position) ? UiConstants.Messages.GIANT_QUAKE : ""
            : IsHit(player) ? UiConstants.Messages.GIANT_STRIKES
            : loitering.HasStopped && free == 0 ? unit.model is { WasCaught: true, IsMinigameBoss: false } ? "" : UiConstants.Messages.GIANT_WAITS // who has caught one knows
            : free > SecondsToNotice ? UiConstants.Messages.GIANT_FAR : "";
        var isOfBlow = advice is UiConstants.Messages.GIANT_STRIKES or UiConstants.Messages.GIANT_QUAKE;
        if (hero.model.IsInPeril && !isOfBlow) return; // the line at the top sends him away
        if (advice.Length == 0 || Clock.Time < last.Time + (advice == last.Advice ? SecondsToTry : isOfBlow ? 0 : SecondsToRead)) return; // a blow is over at once
        Say(advice);
    }

    /// <summary>Before he comes into his reach. Others may be nearer, so each one is asked. From a single one, who waits, arrows lead home at once.</summary>
    void WarnOfLoss(in HeroComponent hero)
    {
        var sight = hero.model.CatchingRadius.ToFloatUnsafe() + AheadWithLoad;
        foreach (var entity in giants)
        {
            if (entity.Has<UnitInDangerMarker>() || entity.Get<UnitComponent>().model is not { IsTooLarge: false } giant || Vector3.Distance(entity.Get<PositionComponent>().position, hero.position) > sight || !warned.Add(giant.Key)) continue;
            var load = UINotificationsMessageState.SayLoad(hero.model, currencies);
            if (load.Length == 0) continue;
            world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.GIANT_STAKE, load));
            if (giant.IsPrize) world.System<PlayerNavAidSystem>().LeadHome();
            return;
        }
    }

    /// <summary>At home one hears it of each kind until one has caught it: the last fight may have been days ago. On planets it is always the same.</summary>
    bool IsNew(UnitModel giant) => giant.IsMinigameBoss ? !properties.Get(GameProperties.Booleans.GiantsExplained) : giant is { WasCaught: false, IsTooLarge: false } && explained.Add(giant.Key);

    void Say(string advice)
    {
        last = (advice, Clock.Time);
        world.PublishNextFrame(new UINotificationMessageEventData(advice));
    }

    public override void Dispose() => (last, free, fought, IsBeingRead) = (("", double.NegativeInfinity), 0, default, false);

    /// <summary>The boss whom the player fights, or will in a moment. None: there is nobody.</summary>
    public UnitModel? Boss => !giants.IsEmpty && players.TryFirst(out var player) && FindOpponent(player.Get<HeroComponent>(), Ahead) is { IsAlive: true } giant
        && giant.Get<UnitComponent>().model is { Def.isBoss: true } boss ? boss : null;

    /// <summary>A blow is under way, or another giant would come after him here.</summary>
    bool IsInReach(Vector3 place)
    {
        foreach (var entity in giants)
            if (entity.TryGet<BlowComponent>(out var blow) && !blow.hasLanded || entity.Get<UnitComponent>() is var giant && !UnitDangerCheckSystem.IsOutrun(giant, place) && !UnitDangerCheckSystem.IsBeyondRedLine(giant, place)) return true;
        return false;
    }

    /// <summary>At home only who has been held fights. Of several, one whom he has never caught comes first: of that one he has most to learn.</summary>
    /// <param name="hero">Who fights him.</param>
    /// <param name="ahead">Or will in a moment: his arms would reach the giant from so much farther away.</param>
    Entity FindOpponent(in HeroComponent hero, float ahead = float.NegativeInfinity)
    {
        var (soon, known) = (hero.model.CatchingRadius.ToFloatUnsafe() + ahead, default(Entity));
        foreach (var entity in giants)
        {
            if (Vector3.Distance(entity.Get<PositionComponent>().position, hero.position) >= (hero.model.IsMinigamePlayer || entity.Has<UnitInDangerMarker>() ? Sight : soon)) continue;
            if (!entity.Get<UnitComponent>().model.WasCaught) return entity;
            if (!known.IsAlive) known = entity;
        }

        return known;
    }

    /// <summary>By a blow in a yellow ring.</summary>
    bool IsHit(Entity player)
    {
        foreach (var hit in hits)
            if (hit.targetEntityId == player && hit.attackerEntityId.IsAlive && hit.attackerEntityId.Has<GiantMarker>() && hit.attackerEntityId.TryGet<BlowComponent>(out var blow) && !blow.IsQuake) return true;
        return false;
    }
}

/// <summary>Whoever wakes after a boss has brought him down finds arrows back to him: he still waits there. The line names his den meanwhile. What is done is handed in first.</summary>
public sealed class WayBackToGiantSystem(World world, HeroDamageSystem damage, PlayerNavAidSystem arrows, GuidanceModel guidance, Sources sources) : GameSystem
{
    readonly EventStream<PlayerRespawnEvent> respawns = world.Events<PlayerRespawnEvent>();
    readonly Filter giants = world.Filter.With<UnitComponent>().With<GiantMarker>().Without<UnitIsCatchedMarker>().Without<UnitDeadMarker>().Build();

    public override void Update(float dt)
    {
        if (respawns.IsEmpty || damage.Killer is not { Def.isBoss: true } killer || guidance.Own is { Kind: StepKind.HandIn, IsClaim: false }) return;
        foreach (var entity in giants)
            if (entity.Get<UnitComponent>() is var giant && giant.model == killer && giant.spawnerEntity.IsAlive && giant.spawnerEntity.TryGet<UnitZoneComponent>(out var home))
                arrows.LeadTo(home.position, sources.CallerOf(home.model)?.Key ?? "", isOwnWish: true);
    }
}
