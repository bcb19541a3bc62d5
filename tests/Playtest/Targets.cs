using System.Numerics;
using System.Text.RegularExpressions;

namespace Grellix.Playtest;

/// <summary>
/// Finds what a script points to: a point of the canvas ("540,1500"), the nearest object of that name in the world, or an
/// element of the interface by its name or text. What stands in quotes is sought in the interface only. One can also walk to
/// a "place 250,-30" of the world.
/// </summary>
static partial class Targets
{
    const string Place = "place ";

    public static Vector2 PointOf(string target)
    {
        if (IsPoint(target))
        {
            var comma = target.IndexOf(',');
            return new Vector2(Words.Number(target[..comma]), Words.Number(target[(comma + 1)..]));
        }

        var point = Find(target) ?? throw new PlaytestException($"There is no {target} on the screen");
        if (point.X >= 0 && point.Y >= 0 && point.X <= ScreenLayers.Size.X && point.Y <= ScreenLayers.Size.Y) return point;
        throw new PlaytestException($"{target} lies outside the picture, at {point:0}");
    }

    /// <summary>Where something is on the canvas, or nothing.</summary>
    public static Vector2? Find(string target)
    {
        var isText = target is ['"', _, .., '"'];
        if (!isText && FindObject(target) is { } one && Camera.Main is { } camera && camera.ToViewport(one.Transform.Position) is { Z: > 0 } seen)
            return new Vector2(seen.X, 1 - seen.Y) * ScreenLayers.Size;
        return ScreenLayers.Find(isText ? target[1..^1] : target) is { } box ? new Vector2(box.MidX, box.MidY) : null;
    }

    /// <param name="name">Its name.</param>
    /// <param name="nearTo">The nearest to this place, or else to the middle of the picture.</param>
    public static SceneObject ObjectOf(string name, Vector3? nearTo = null) =>
        FindObject(name, nearTo) ?? throw new PlaytestException($"There is no {name} in the world");

    /// <summary>A place in the world that may move.</summary>
    public static Func<Vector3> PlaceOf(string target, Vector3 nearTo)
    {
        if (target.StartsWith(Place, StringComparison.Ordinal))
        {
            var numbers = target[Place.Length..].Split(',');
            var open = new Vector3(Words.Number(numbers[0]), 0, Words.Number(numbers[1]));
            return () => open;
        }

        if (IsPoint(target))
        {
            var point = PointOf(target) / ScreenLayers.Size;
            var place = Camera.Main?.GroundAt(new Vector2(point.X, 1 - point.Y)) ?? throw new PlaytestException($"There is no ground at {target}");
            return () => place;
        }

        var one = ObjectOf(target, nearTo);
        var last = one.Transform.Position;
        return () => last = one is { IsAlive: true, IsActiveInScene: true } ? one.Transform.Position : last;
    }

    public static SceneObject? FindObject(string name, Vector3? nearTo = null)
    {
        var middle = nearTo ?? Camera.Main?.GroundAt(new Vector2(0.5f)) ?? default;
        var found = new List<SceneObject>();
        foreach (var scene in Scenes.All) Gather(scene.Children, name, found);
        return found.MinBy(one => Vector3.DistanceSquared(one.Transform.Position, middle));
    }

    static void Gather(TransformChildren children, string name, List<SceneObject> found)
    {
        foreach (var child in children)
        {
            if (!child.Object.Active) continue;
            if (child.Object.Name == name) found.Add(child.Object);
            Gather(child.Children, name, found);
        }
    }

    static bool IsPoint(string target) => PointForm().IsMatch(target);

    [GeneratedRegex(@"^-?[\d.]+,-?[\d.]+$")]
    private static partial Regex PointForm();
}
