using Grellix.Engine.Desktop;
using Grellix.Engine.Shapes;
using Grellix.Game;
using SkiaSharp;

namespace Grellix.Playtest;

/// <summary>Compares pictures of the place, without animals, arms and sparks: with the player's creature, without it, and the creature alone.</summary>
static class Sight
{
    const string Body = "Seen body", Eyes = "Seen eyes", LeftOut = "Left out", Nothing = "Nothing";

    const int Width = 270, Height = 480;

    /// <summary>Of 255. Who looks so much like the place behind him can't be told from it.</summary>
    const int LeastDifference = 17;

    /// <summary>An eye through which more of another thing is seen can't be read.</summary>
    const int MostOnEye = 70;

    /// <param name="Body">How much of it is seen, from 0 to 1. 0 also while the view is with something else.</param>
    /// <param name="Eyes">How much of what it shows of them is seen.</param>
    /// <param name="Face">Which share of the body they are. Little, if it has turned away.</param>
    public readonly record struct Seen(float Body, float Eyes, float Face);

    public static Seen Measure(GameWindow window)
    {
        var former = new Dictionary<SceneObject, string>(); // what collides asks for layers, too
        foreach (var unit in World.Default.Filter.With<UnitComponent>().With<SceneObjectComponent>().Build()) Move(unit.Get<SceneObjectComponent>().sceneObject, LeftOut, former);
        foreach (var crab in World.Default.Filter.With<BotComponent>().With<SceneObjectComponent>().Build()) Move(crab.Get<SceneObjectComponent>().sceneObject, LeftOut, former);
        var player = Targets.ObjectOf("Player");
        Move(player, LeftOut, former);
        foreach (var part in player.GetAllBelow<CreatureBody>())
        {
            Move(part.body.Object, Body, former);
            foreach (var eye in part.eyes) Move(eye.Parent!.Object, Eyes, former);
        }

        var layers = new HashSet<string>();
        foreach (var scene in Scenes.All)
            foreach (var child in scene.Children)
                Gather(child.Object, layers, former);
        layers.ExceptWith([LeftOut, Body, Eyes]);

        var camera = Camera.Main!;
        var creature = RenderWorld.Current.KeptInSight;
        var opacity = creature?.Opacity ?? 1;
        if (creature is not null) creature.Opacity = 1; // beside a building one looks through him on purpose
        using var all = Draw([.. layers, Body, Eyes]);
        using var alone = Draw([Body, Eyes]);
        using var empty = Draw([Nothing]);
        var isWhole = IsWhole(all.GetPixelSpan(), alone.GetPixelSpan(), empty.GetPixelSpan());
        using var blind = isWhole ? null : Draw([Body]);
        using var without = isWhole ? null : Draw([.. layers]);
        camera.layers = [];
        if (creature is not null) creature.Opacity = opacity;
        foreach (var (one, layer) in former) one.Layer = layer;
        return isWhole ? new Seen(1, 1, 1) : Compare(all.GetPixelSpan(), alone.GetPixelSpan(), blind!.GetPixelSpan(), empty.GetPixelSpan(), without!.GetPixelSpan());

        SKBitmap Draw(List<string> shown)
        {
            camera.layers = shown;
            return window.DrawWorld(Width, Height);
        }
    }

    /// <summary>Nothing stands before him, as nearly always. This saves two pictures.</summary>
    static bool IsWhole(ReadOnlySpan<byte> all, ReadOnlySpan<byte> alone, ReadOnlySpan<byte> empty)
    {
        var (body, other) = (0, 0);
        for (var i = 0; i < all.Length; i += 4)
        {
            if (Difference(alone, empty, i) == 0) continue;
            body++;
            if (Difference(all, alone, i) > LeastDifference) other++;
        }

        return other * 100 < body;
    }

    static Seen Compare(ReadOnlySpan<byte> all, ReadOnlySpan<byte> alone, ReadOnlySpan<byte> blind, ReadOnlySpan<byte> empty, ReadOnlySpan<byte> without)
    {
        var (body, bodySeen, eyes, eyesSeen) = (0, 0, 0, 0);
        for (var i = 0; i < all.Length; i += 4)
        {
            if (Difference(alone, empty, i) == 0) continue;
            var isEye = Difference(alone, blind, i) > LeastDifference;
            var isSeen = IsSeen(all, alone, without, i);
            body++;
            if (isSeen) bodySeen++;
            if (isEye) eyes++;
            if (isEye && isSeen && Difference(all, alone, i) <= MostOnEye) eyesSeen++;
        }

        return body == 0 ? default : new Seen((float)bodySeen / body, eyes == 0 ? 1 : (float)eyesSeen / eyes, (float)eyes / body);
    }

    /// <summary>Behind a thing he is seen as a shade on it. A thing of his colour before him looks like him, but it does so without him, too.</summary>
    static bool IsSeen(ReadOnlySpan<byte> all, ReadOnlySpan<byte> alone, ReadOnlySpan<byte> without, int i) =>
        Difference(alone, without, i) < LeastDifference || Difference(all, without, i) >= LeastDifference;

    static int Difference(ReadOnlySpan<byte> one, ReadOnlySpan<byte> other, int i) =>
        Math.Max(Math.Abs(one[i] - other[i]), Math.Max(Math.Abs(one[i + 1] - other[i + 1]), Math.Abs(one[i + 2] - other[i + 2])));

    static void Move(SceneObject one, string layer, Dictionary<SceneObject, string> former)
    {
        former.TryAdd(one, one.Layer);
        one.Layer = layer;
        foreach (var child in one.Transform.Children) Move(child.Object, layer, former);
    }

    static void Gather(SceneObject one, HashSet<string> layers, Dictionary<SceneObject, string> former)
    {
        if (one.Get<Particles>() is not null) // a spark passes
        {
            former.TryAdd(one, one.Layer);
            one.Layer = LeftOut;
        }

        layers.Add(one.Layer);
        foreach (var child in one.Transform.Children) Gather(child.Object, layers, former);
    }
}
