using System.Numerics;

namespace Grellix.Game;

/// <summary>How far beside its place a unit is drawn.</summary>
public struct UnitAsideComponent
{
    public Vector3 offset;

    /// <summary>The same if planets had no edge. The bites of who stands are measured from there, and fights are tuned to that.</summary>
    public Vector3 free;

    /// <summary>Where one sees it.</summary>
    public static Vector3 PositionOf(Entity unit) =>
        unit.Get<PositionComponent>().position + (unit.TryGet<UnitAsideComponent>(out var aside) ? aside.offset : default);
}

/// <summary>
/// Units that would hide the face of the player's creature are drawn beside it: large ones, and those that fly. So are all that would be hidden behind its back. And no two are drawn before each other, or nobody could count who bites.
/// </summary>
/// <remarks>Only for the eye: who hunts one would otherwise drive it before him.</remarks>
public sealed class UnitAsideSystem(World world) : GameSystem
{
    /// <summary>From the creature's place, at its usual size: the middle of the face, how far it reaches above and below, and how much farther to the sides.</summary>
    static readonly Vector3 face = new(0, 8, -5);
    const float FaceRadius = 3, FaceSide = 1;

    /// <summary>The middle of a unit's body, at its usual size.</summary>
    const float BodyHeight = 2;

    /// <summary>Of the player's creature, from the front, with the upper halves of its arms.</summary>
    const float PlayerHeight = 18, PlayerRadius = 6.5f;

    /// <summary>So far before its place it still bends over whoever stands there.</summary>
    const float Belly = 6;

    /// <summary>Smaller than so many times the creature's size, who walks never stands before its face.</summary>
    const float LeastSize = 1.2f;

    /// <summary>So much of a giant's room stays out of his circle: with a hand he may reach into it.</summary>
    const float ShareBesideCircle = 0.7f;

    /// <summary>Who is so many times as large as another one may stand before it.</summary>
    const float MostTimes = 1.7f;

    /// <summary>Of what is in the way, so much is left behind in a second; and so much of the way back is made.</summary>
    const float Haste = 16, HasteBack = 5;

    /// <summary>From any place off a planet there is some of its land within it.</summary>
    const float FarthestGround = 100;

    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<HeroComponent>().With<PositionComponent>().With<ScaleComponent>().Build();
    readonly Filter near = world.Filter.With<UnitComponent>().With<PositionComponent>().With<ScaleComponent>().With<TransformComponent>().With<PlayerNearbyMarker>().Build();
    readonly ComponentStore<PositionComponent> positions = world.Store<PositionComponent>();
    readonly ComponentStore<ScaleComponent> scales = world.Store<ScaleComponent>();
    readonly ComponentStore<TransformComponent> transforms = world.Store<TransformComponent>();
    readonly ComponentStore<UnitAsideComponent> asides = world.Store<UnitAsideComponent>();
    readonly ComponentStore<UnitFsmStates.JumpingToHero> eaten = world.Store<UnitFsmStates.JumpingToHero>();
    readonly ComponentStore<UnitCatchingMarker> held = world.Store<UnitCatchingMarker>();
    readonly ComponentStore<UnitInDangerMarker> roused = world.Store<UnitInDangerMarker>();
    readonly ComponentStore<UnitAttackZoneVisibleMarker> biters = world.Store<UnitAttackZoneVisibleMarker>();
    readonly ComponentStore<UnitHitsBackMarker> hitBack = world.Store<UnitHitsBackMarker>();
    readonly ComponentStore<UnitComponent> units = world.Store<UnitComponent>();
    readonly List<(Entity Unit, Vector3 Seen, Vector3 Free, float Size, float Room, bool IsCalm)> crowd = [];

    public override void Update(float dt)
    {
        if (Camera.Main is not { } camera || !players.TryFirst(out var player)) return;
        var (place, size) = (positions.Get(player).position, scales.Get(player).root.LocalScale.Y);
        var middle = place + face * size;
        var run = Maths.Direction(player.Get<HeroComponent>().velocity with { Y = 0 });
        var sight = Maths.Direction(camera.Transform.Position - middle);
        FindCrowd();
        foreach (var unit in near)
        {
            var (position, unitSize, room) = (positions.Get(unit).position, scales.Get(unit).scale, RoomOf(unit));
            var isShifted = asides.TryGet(unit, out var aside);
            var isFighting = held.Has(unit) || (biters.Has(unit) && roused.Has(unit));
            var isLarge = isShifted || isFighting || unitSize >= size * LeastSize || position.Y > 0;

            var (last, fromFree) = (aside.offset, aside.offset - aside.free);
            var isShoved = IsShoved(unit, position - place, aside.free, run);
            var goesHome = aside.free != default && !held.Has(unit) && !roused.Has(unit) && FindWay(position) == default; // also past others, or he would wait behind them far from his place
            var isLeft = isShoved || goesHome || eaten.Has(unit);
            var way = isLeft ? default : FindWay(position + aside.free);
            if (way != default) aside.free += way * MathF.Min(Haste * dt, 1);
            else if (aside.free != default)
            {
                var back = aside.free.Length() < 0.05f ? default : aside.free * (1 - MathF.Min((isShoved ? Haste : HasteBack) * dt, 1));
                if (isLeft || FindWay(position + back) == default) aside.free = back;
            }

            if (!isShifted && aside.free == default) continue;
            aside.offset = aside.free + fromFree * (1 - MathF.Min(HasteBack * dt, 1));
            if (units.Get(unit).isMinigame && !eaten.Has(unit))
            {
                if (KeepOnLand(position, aside.free) != aside.free) aside.offset = last + FindWay(position + last, isFree: false) * MathF.Min(Haste * dt, 1); // along the shore
                aside.offset = KeepOnLand(position, aside.offset);
            }

            asides.Set(unit, aside);
            transforms.Get(unit).transform.Position += aside.offset;

            Vector3 FindWay(Vector3 seen, bool isFree = true)
            {
                var way = FindRoom(unit, seen, isFree, unitSize, sight) + LeaveCircle(unit, seen, room);
                var covered = isLarge ? Covered(seen, unitSize, room, middle, size, sight) : 0;
                if (covered > 0)
                {
                    var away = Maths.Direction((seen - place) with { Y = 0 });
                    return way + (away == default ? -Vector3.UnitZ : away) * covered;
                }

                var hidden = Hidden(seen, unitSize, room, place, size, sight);
                return way + new Vector3(seen.X < place.X ? -hidden : hidden, 0, 0);
            }
        }
    }

    /// <summary>He has run past it, and it is still drawn before him: he would push it along as far as he runs. On planets fights are tuned to that.</summary>
    bool IsShoved(Entity unit, Vector3 fromPlayer, Vector3 aside, Vector3 run) =>
        Vector3.Dot(fromPlayer, run) < 0 && Vector3.Dot(fromPlayer + aside, run) > 0 && !units.Get(unit).isMinigame;

    /// <summary>A planet ends in a void or in deep water, where nobody could stand.</summary>
    Vector3 KeepOnLand(Vector3 position, Vector3 offset)
    {
        var seen = (position + offset) with { Y = 0 };
        return world.Ground.Nearest(seen, FarthestGround, out var open) ? offset + (open - seen) : offset;
    }

    /// <summary>Where they were drawn last.</summary>
    void FindCrowd()
    {
        crowd.Clear();
        foreach (var unit in near)
            if (!eaten.Has(unit) && units.Get(unit).model.BehaviourType != UnitBehaviourType.none)
                crowd.Add((unit, UnitAsideComponent.PositionOf(unit), positions.Get(unit).position + (asides.TryGet(unit, out var aside) ? aside.free : default), scales.Get(unit).scale, RoomOf(unit), IsCalm(unit)));
    }

    /// <summary>Who is calm and on foot finds room by himself, unless he has just stopped where another one rests. He may stand behind that one, but not if his kind hits back.</summary>
    bool IsCalm(Entity unit) => !held.Has(unit) && !roused.Has(unit) && !hitBack.Has(unit) && positions.Get(unit).position.Y <= 0;

    /// <summary>How much room a unit takes on the screen, from its middle.</summary>
    float RoomOf(Entity unit) => scales.Get(unit).scale * units.Get(unit).outline;

    /// <summary>The way out of others of its size that are before or behind it on the screen, or of calm ones in whom it stands.</summary>
    Vector3 FindRoom(Entity unit, Vector3 seen, bool isFree, float unitSize, Vector3 sight)
    {
        var way = Vector3.Zero;
        var isFirst = true;
        var (room, isCalm) = (RoomOf(unit), IsCalm(unit));
        foreach (var (other, otherSeen, otherFree, otherSize, otherRoom, isOtherCalm) in crowd)
        {
            if (other == unit)
            {
                isFirst = false;
                continue;
            }

            var least = room + otherRoom;
            var gap = seen - (isFree ? otherFree : otherSeen);
            if (isCalm != isOtherCalm || MathF.Abs(gap.X) >= least || unitSize > MostTimes * otherSize || otherSize > MostTimes * unitSize) continue;
            if (!isCalm) gap -= sight * Vector3.Dot(gap, sight);
            var missing = least - gap.Length();
            if (missing <= 0) continue;
            var away = Maths.Direction(gap with { Y = 0 });
            way += (away == default ? isFirst ? Vector3.UnitX : -Vector3.UnitX : away) * (missing / 2);
        }

        return isFirst ? default : way; // it is none of them
    }

    /// <summary>Until he leaps, a giant stands beside the circle in which he will strike: one must see it, and who is in it.</summary>
    static Vector3 LeaveCircle(Entity giant, Vector3 seen, float room)
    {
        if (!GiantBlowSystem.IsAiming(giant, out var blow)) return default;
        var way = (seen - blow.place) with { Y = 0 };
        return Maths.Direction(way) * MathF.Max(blow.radius + room * ShareBesideCircle - way.Length(), 0);
    }

    /// <summary>How far the face of a unit is behind the creature or below its belly, from the side.</summary>
    static float Hidden(Vector3 unit, float unitSize, float unitRoom, Vector3 player, float size, Vector3 sight)
    {
        var below = MathF.Max(player.Z - unit.Z, 0) / (Belly * size);
        if (below >= 1 || sight.Z >= 0) return 0;
        var before = unit + Vector3.UnitY * (BodyHeight * unitSize) + sight * (MathF.Min(player.Z - unit.Z, 0) / sight.Z);
        var room = (PlayerRadius * size + unitRoom) * MathF.Sqrt(1 - below * below);
        return before.Y > PlayerHeight * size + unitRoom ? 0 : MathF.Max(room - MathF.Abs(before.X - player.X), 0);
    }

    /// <summary>How far a unit reaches over the face, as seen along the line of sight.</summary>
    static float Covered(Vector3 unit, float unitSize, float unitRoom, Vector3 middle, float size, Vector3 sight)
    {
        var way = unit + Vector3.UnitY * (BodyHeight * unitSize) - middle;
        var before = Vector3.Dot(way, sight);
        if (before < -unitRoom) return 0;
        var aside = way - sight * before;
        aside.X -= Math.Clamp(aside.X, -FaceSide * size, FaceSide * size);
        return unitRoom + FaceRadius * size - aside.Length();
    }
}
