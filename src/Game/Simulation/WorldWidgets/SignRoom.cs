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

    /// <summary>At its plot, in units of the canvas: what it costs to cover all of its own house, or only others, and to stand askew, by the distance of the middles. So much better than over the creature it must be.</summary>
    const float PriceOfOwnPlot = 420, PriceOfOthers = 160, PriceOfAskew = 0.15f, LeastGain = 120;

    /// <summary>So much of a house that is built must be seen beside its sign. A site may lie behind it.</summary>
    const float LeastOfHouse = 0.5f;

    /// <summary>The lowest part of the free room is near the thumb: that costs so much for each unit that reaches into it.</summary>
    const float NearThumb = 90, PriceOfThumb = 2;

    /// <summary>So far from its plot a sign stands at most, and in such steps it looks for room.</summary>
    const float LongestGap = 60, Grid = 16;

    readonly Filter fields = world.Filter.With<UnitZoneComponent>().With<UnitZoneActiveMarker>().With<InLocationZoneMarker>().Build();
    readonly Filter houses = world.Filter.With<ConstructionComponent>().Without<ConstructionInactiveMarker>().Build();
    readonly Filter units = world.Filter.With<UnitComponent>().With<PlayerNearbyMarker>().Without<UnitIsCatchedMarker>().Build();
    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build();
    readonly List<(Vector2 From, Vector2 To, Vector3? Own, float Price, float OwnPrice)> taken = [];
    int firstPrey, creature;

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
            var height = entity.TryGet<ConstructionVisualLevelComponent>(out var look) && look.top > 0 ? look.top : HouseHeight;
            Take(entity.Get<ConstructionComponent>().position, HouseWidth, -HouseWidth, new Vector3(0, height, 0), entity.Get<ConstructionComponent>().position, ownPrice: PriceOfOwnHouse);
        }

        firstPrey = creature = taken.Count;
        if (players.TryFirst(out var player))
        {
            var place = player.Get<PositionComponent>().position;
            Take(place, PlayerWidth, 0, WorldViewUpdateSystem.HeadOf(player) - place + new Vector3(0, Pill, 0), null, PriceOfPlayer);
            if (player.TryGet<ShownPointerComponent>(out var pointer) && pointer.place is { } way) Take(way, PointerWidth, PointerFront, new Vector3(0, 0, PointerBack), null, PriceOfPointer);
            firstPrey = taken.Count;
            if (player.TryGet<HeroComponent>(out var hero) && hero.model.WantedUnit is { Length: > 0 } wanted)
                foreach (var entity in units)
                    if (entity.Get<UnitComponent>() is var unit && unit.model.Key == wanted) Take(unit.position, PreyWidth, 0, new Vector3(0, PreyHeight, 0), null, PriceOfPrey);
        }

        void Take(Vector3 place, float width, float front, Vector3 top, Vector3? own, float price = 1, float ownPrice = 0)
        {
            var (low, high) = (camera.ToViewport(place + new Vector3(0, 0, front)), camera.ToViewport(place + top));
            if (low.Z <= 0 || high.Z <= 0 || high.Y < 0 || low.Y > 1) return;
            var (left, right) = (camera.ToViewport(place - new Vector3(width, 0, 0)), camera.ToViewport(place + new Vector3(width, 0, 0)));
            if (right.X > 0 && left.X < 1) taken.Add((ToCanvas(left.X, high.Y), ToCanvas(right.X, low.Y), own, price, ownPrice));
        }

        Vector2 ToCanvas(float x, float y) => new(canvas.X * (x - 0.5f), canvas.Y * (0.5f - y));
    }

    /// <summary>Where a building or a field lies on the canvas.</summary>
    public (Vector2 From, Vector2 To) FindBox(Vector3 thing)
    {
        foreach (var (from, to, own, _, _) in taken)
            if (own is { } place && IsSame(place, thing)) return (from, to);
        return default;
    }

    /// <summary>The free place that is nearest to a building, for a sign that would have to stand far above it. Of the creature only the head must be seen. None if it isn't clearly better there.</summary>
    /// <param name="size">Of the sign, with what hangs from it.</param>
    /// <param name="thing">The place of the building.</param>
    /// <param name="above">Where it would stand otherwise.</param>
    /// <param name="free">What isn't taken by counters and buttons.</param>
    /// <param name="head">Of the creature.</param>
    /// <param name="isTaken">Whether something that can be tapped lies there.</param>
    public Vector2? FindNear(Vector2 size, Vector3 thing, Vector2 above, (Vector2 From, Vector2 To) free, (Vector2 From, Vector2 To) head, Func<Vector2, Vector2, bool> isTaken)
    {
        var (own, half) = (FindBox(thing), size / 2);
        if (own == default || GapTo(above) < LeastGain) return null;
        var most = 1f;
        foreach (var entity in houses)
            if (entity.Get<ConstructionComponent>() is { model.Lvl: > 0, position: var place } && IsSame(place, thing)) most = 1 - LeastOfHouse;
        var (best, lowest) = (default(Vector2?), PriceOf(above) - LeastGain);
        var (from, to) = (Vector2.Max(free.From, own.From - size - new Vector2(LongestGap)) + half, Vector2.Min(free.To, own.To + size + new Vector2(LongestGap)) - half);
        for (var y = from.Y; y <= to.Y; y += Grid)
            for (var x = from.X; x <= to.X; x += Grid)
                if (new Vector2(x, y) is var at && !Covers(at, half, head) && GapTo(at) <= LongestGap && PriceOf(at) is var price && price < lowest && !isTaken(at, half)) (best, lowest) = (at, price);
        return best;

        float GapTo(Vector2 at) => Vector2.Max(Vector2.Max(own.From - at, at - own.To) - half, default).Length();

        float PriceOf(Vector2 at)
        {
            var price = GapTo(at) + PriceOfAskew * Vector2.Distance(at, (own.From + own.To) / 2) + PriceOfThumb * MathF.Max(at.Y + half.Y - free.To.Y + NearThumb, 0);
            for (var i = 0; i < taken.Count; i++)
            {
                var (upper, lower, place, weight, _) = taken[i];
                var shared = Vector2.Min(at + half, lower) - Vector2.Max(at - half, upper);
                if (i == creature || shared is not { X: > 0, Y: > 0 }) continue;
                var isOwn = place is { } its && IsSame(its, thing);
                var whole = isOwn ? lower - upper : size;
                var share = shared.X * shared.Y / (whole.X * whole.Y);
                if (isOwn && share > most) return float.PositiveInfinity;
                price += (isOwn ? PriceOfOwnPlot : PriceOfOthers * weight) * share;
            }

            return price;
        }
    }

    public static bool Covers(Vector2 at, Vector2 half, (Vector2 From, Vector2 To) box) => Vector2.Min(at + half, box.To) - Vector2.Max(at - half, box.From) is { X: > 0, Y: > 0 };

    static bool IsSame(Vector3 one, Vector3 other) => Vector2.DistanceSquared(new Vector2(one.X, one.Z), new Vector2(other.X, other.Z)) < HouseWidth * HouseWidth;

    /// <summary>Somebody whom the player looks for has run behind a sign.</summary>
    public bool HidesPrey(Vector2 at, Vector2 size)
    {
        for (var i = firstPrey; i < taken.Count; i++)
            if (Vector2.Min(at + size / 2, taken[i].To) - Vector2.Max(at - size / 2, taken[i].From) is { X: > 0, Y: > 0 }) return true;
        return false;
    }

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
