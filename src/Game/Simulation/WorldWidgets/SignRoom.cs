using System.Numerics;

namespace Grellix.Game;

/// <summary>Knows where signs would cover something: the player's creature and its pointer, the fields of the animals, and other buildings. There they make way.</summary>
sealed class SignRoom(World world)
{
    /// <summary>A building is half as wide, and as high if nobody knows it better.</summary>
    const float HouseWidth = 9, HouseHeight = 13;

    /// <summary>So much of its width and height a sign moves at most: its tail still points at its thing.</summary>
    const float Farthest = 1.1f, Highest = 0.6f;

    /// <summary>Half of the creature's width, and what hangs from a sign over its head.</summary>
    const float PlayerWidth = 7, Pill = 5;

    /// <summary>Of the pointer, with the distance below it.</summary>
    const float PointerWidth = 4, PointerFront = -7, PointerBack = 4;

    /// <summary>So many times worse than anything else it is to cover the creature, or its pointer.</summary>
    const float PriceOfPlayer = 4, PriceOfPointer = 4, PriceOfPrey = 2;

    /// <summary>Of its own house a sign may cover a roof's tip, as below the counters there is little room over it, but not all.</summary>
    const float PriceOfOwnHouse = 0.5f;

    /// <summary>Of whom the player looks for: half as wide, and as high.</summary>
    const float PreyWidth = 4, PreyHeight = 7;

    const int StepsAside = 9, StepsUp = 3;

    /// <summary>What it costs to move by its own size, and what another place must at least be better, in signs that are covered whole.</summary>
    const float PriceOfWay = 0.16f, PriceOfChange = 0.05f;

    readonly Filter fields = world.Filter.With<UnitZoneComponent>().With<UnitZoneActiveMarker>().With<InLocationZoneMarker>().Build();
    readonly Filter houses = world.Filter.With<ConstructionComponent>().Without<ConstructionInactiveMarker>().Build();
    readonly Filter units = world.Filter.With<UnitComponent>().With<PlayerNearbyMarker>().Without<UnitIsCatchedMarker>().Build();
    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build();
    readonly List<(Vector2 From, Vector2 To, Vector3? Own, float Price, float OwnPrice)> taken = [];

    /// <summary>Looks anew what the view shows. Once a frame.</summary>
    public void Look(Camera camera, Vector2 canvas)
    {
        taken.Clear();
        foreach (var entity in fields)
        {
            var field = entity.Get<UnitZoneComponent>();
            var half = field.model.PatrolBox.X;
            Take(field.position, half, -half, new Vector3(0, 0, half), field.position);
        }

        foreach (var entity in houses)
        {
            var place = entity.Get<ConstructionComponent>().position;
            if (BoxOf(entity, camera, canvas) is { } box) taken.Add((box.From, box.To, place, 1, PriceOfOwnHouse));
        }

        if (players.TryFirst(out var player))
        {
            var place = player.Get<PositionComponent>().position;
            Take(place, PlayerWidth, 0, WorldViewUpdateSystem.HeadOf(player) - place + new Vector3(0, Pill, 0), null, PriceOfPlayer);
            if (player.TryGet<ShownPointerComponent>(out var pointer) && pointer.place is { } way) Take(way, PointerWidth, PointerFront, new Vector3(0, 0, PointerBack), null, PriceOfPointer);
            if (player.TryGet<HeroComponent>(out var hero) && hero.model.WantedUnit is { Length: > 0 } wanted)
                foreach (var entity in units)
                    if (entity.Get<UnitComponent>() is var unit && unit.model.Key == wanted) Take(unit.position, PreyWidth, 0, new Vector3(0, PreyHeight, 0), null, PriceOfPrey);
        }

        void Take(Vector3 place, float width, float front, Vector3 top, Vector3? own, float price = 1)
        {
            if (BoxOf(camera, canvas, place, width, front, top) is { } box) taken.Add((box.From, box.To, own, price, 0));
        }
    }

    /// <summary>Where one sees a building on the canvas, or would see it if it stood elsewhere. None: it isn't in the picture.</summary>
    public static (Vector2 From, Vector2 To)? BoxOf(Entity house, Camera camera, Vector2 canvas, Vector3 shift = default)
    {
        var height = house.TryGet<ConstructionVisualLevelComponent>(out var look) && look.top > 0 ? look.top : HouseHeight;
        return BoxOf(camera, canvas, house.Get<ConstructionComponent>().position + shift, HouseWidth, -HouseWidth, new Vector3(0, height, 0));
    }

    static (Vector2 From, Vector2 To)? BoxOf(Camera camera, Vector2 canvas, Vector3 place, float width, float front, Vector3 top)
    {
        var (low, high) = (camera.ToViewport(place + new Vector3(0, 0, front)), camera.ToViewport(place + top));
        if (low.Z <= 0 || high.Z <= 0 || high.Y < 0 || low.Y > 1) return null;
        var (left, right) = (camera.ToViewport(place - new Vector3(width, 0, 0)), camera.ToViewport(place + new Vector3(width, 0, 0)));
        return right.X > 0 && left.X < 1 ? (ToCanvas(left.X, high.Y), ToCanvas(right.X, low.Y)) : null;

        Vector2 ToCanvas(float x, float y) => new(canvas.X * (x - 0.5f), canvas.Y * (0.5f - y));
    }

    static bool IsSame(Vector3 one, Vector3 other) => Vector2.DistanceSquared(new Vector2(one.X, one.Z), new Vector2(other.X, other.Z)) < HouseWidth * HouseWidth;

    /// <summary>How far aside, and above, a sign covers least.</summary>
    /// <param name="at">Its middle, if it stays over its thing.</param>
    /// <param name="size">Its own.</param>
    /// <param name="thing">The place of its thing.</param>
    /// <param name="room">So far from the middle of the canvas it may stand, sideways and upwards.</param>
    /// <param name="now">How far aside it is.</param>
    public Vector2 FindWayAside(Vector2 at, Vector2 size, Vector3 thing, Vector2 room, Vector2 now)
    {
        var (best, lowest) = (now, PriceOf(now) - PriceOfChange);
        for (var i = -StepsAside; i <= StepsAside; i++)
            for (var j = 0; j <= StepsUp; j++)
            {
                var way = size * new Vector2(Farthest * i / StepsAside, -Highest * j / StepsUp);
                if (at.X + way.X >= -room.X && at.X + way.X <= room.X && at.Y + way.Y >= -room.Y && PriceOf(way) is var price && price < lowest) (best, lowest) = (way, price);
            }

        return best;

        float PriceOf(Vector2 way)
        {
            var price = PriceOfWay * (way / size).Length();
            var (from, to) = (at + way - size / 2, at + way + size / 2);
            foreach (var (upper, lower, own, weight, ownWeight) in taken)
            {
                var shared = Vector2.Min(to, lower) - Vector2.Max(from, upper);
                if (shared is not { X: > 0, Y: > 0 }) continue;
                var isOwn = own is { } place && IsSame(place, thing);
                var whole = isOwn ? lower - upper : size;
                price += (isOwn ? ownWeight : weight) * shared.X * shared.Y / (whole.X * whole.Y);
            }

            return price;
        }
    }
}
