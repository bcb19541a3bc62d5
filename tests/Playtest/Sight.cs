using Grellix.Engine.Desktop;
using Grellix.Engine.Shapes;
using Grellix.Game;
using SkiaSharp;

namespace Grellix.Playtest;

/// <summary>Compares a picture of the place, without animals, arms and sparks, with one of the player's body alone.</summary>
static class Sight
{
    const string Body = "Seen body", LeftOut = "Left out", Nothing = "Nothing";

    const int Width = 540, Height = 960;

    /// <summary>Of 255. What is seen through a thing counts.</summary>
    const int MostDifference = 76;

    public static float Measure(GameWindow window)
    {
        foreach (var unit in World.Default.Filter.With<UnitComponent>().With<SceneObjectComponent>().Build()) Move(unit.Get<SceneObjectComponent>().sceneObject, LeftOut);
        var player = Targets.ObjectOf("Player");
        Move(player, LeftOut);
        foreach (var part in player.GetAllBelow<CreatureBody>()) Move(part.Object, Body);
        var layers = new HashSet<string>();
        foreach (var scene in Scenes.All)
            foreach (var child in scene.Children)
                Gather(child.Object, layers);
        layers.Remove(LeftOut);

        var camera = Camera.Main!;
        camera.layers = [.. layers];
        using var all = window.DrawWorld(Width, Height);
        camera.layers = [Body];
        using var alone = window.DrawWorld(Width, Height);
        camera.layers = [Nothing];
        using var empty = window.DrawWorld(Width, Height);
        camera.layers = [];

        var (whole, seen) = (0, 0);
        ReadOnlySpan<byte> one = all.GetPixelSpan(), other = alone.GetPixelSpan(), none = empty.GetPixelSpan();
        for (var i = 0; i < one.Length; i += 4)
        {
            if (IsSame(other, none, i)) continue;
            whole++;
            if (IsSame(one, other, i)) seen++;
        }

        return whole == 0 ? 0 : (float)seen / whole;
    }

    static bool IsSame(ReadOnlySpan<byte> one, ReadOnlySpan<byte> other, int i) =>
        Math.Abs(one[i] - other[i]) <= MostDifference && Math.Abs(one[i + 1] - other[i + 1]) <= MostDifference && Math.Abs(one[i + 2] - other[i + 2]) <= MostDifference;

    static void Move(SceneObject one, string layer)
    {
        one.Layer = layer;
        foreach (var child in one.Transform.Children) Move(child.Object, layer);
    }

    static void Gather(SceneObject one, HashSet<string> layers)
    {
        if (one.Get<Particles>() is not null) one.Layer = LeftOut; // a spark passes
        layers.Add(one.Layer);
        foreach (var child in one.Transform.Children) Gather(child.Object, layers);
    }
}
