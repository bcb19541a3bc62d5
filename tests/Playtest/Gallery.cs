using System.Numerics;
using Grellix.Domain;
using Grellix.Engine.Desktop;
using Grellix.Engine.Shapes;
using Grellix.Framework;
using Grellix.Game;
using SkiaSharp;

namespace Grellix.Playtest;

/// <summary>All buildings at their last level, or all animals, side by side as the game's camera sees them.</summary>
static class Gallery
{
    const string Layer = "Gallery";

    const int PerLine = 8, Cell = 240;

    /// <summary>What stands so far from a building and has levels of its own is another thing.</summary>
    const float Apart = 20;

    /// <summary>Round each thing.</summary>
    const float Air = 1.12f;

    /// <summary>Nearly: so one sees a side of an animal, too.</summary>
    static readonly Quaternion towardsCamera = Quaternion.CreateFromAxisAngle(Vector3.UnitY, 160 * MathF.PI / 180);

    static readonly Color meadow = new(0.56f, 0.82f, 0.51f);

    public static void SaveBuildings(GameWindow window, string file) =>
        Save(window, file, 24, [.. App.Current!.Container.Get<ConstructionsModel>().AllValues.Select(static one => (one.Template, one.VisualScale, 0f, (int?)null)).DistinctBy(static one => one.Template).Where(static one => IsSeen(one.Template))]);

    /// <summary>One after the other, also those that aren't built yet: does each level change something that one sees?</summary>
    public static void SaveLevels(GameWindow window, string file) =>
        Save(window, file, 24, [.. App.Current!.Container.Get<ConstructionsModel>().AllValues.Where(static one => one.Def.maxLvl > 1).DistinctBy(static one => one.Template)
            .SelectMany(static one => Enumerable.Range(1, one.Def.maxLvl).Select(level => (one.Template, one.VisualScale, 0f, (int?)level)))]);

    public static void SaveAnimals(GameWindow window, string file) =>
        Save(window, file, 8, [.. App.Current!.Container.Get<UnitsModel>().AllValues.Select(static one => (one.Template, one.VisualScale, one.SpawnRotationY, (int?)null)).DistinctBy(static one => one.Template)]);

    /// <param name="window">In which the game runs.</param>
    /// <param name="file">Of the picture. What stands in it is written beside it, or whoever shall guess would read it.</param>
    /// <param name="least">So many metres are seen at least.</param>
    /// <param name="things">Templates, how large they are in the game, how they are turned, in degrees, and at which level. Without one, the last.</param>
    static void Save(GameWindow window, string file, float least, (string Template, float Scale, float Turn, int? Level)[] things)
    {
        var camera = Camera.Main!;
        var (angle, middle) = (camera.angle, camera.GroundAt(new Vector2(0.5f))!.Value);
        (camera.layers, camera.background) = ([Layer], meadow);
        var windows = Targets.ObjectOf("Player").GetAllBelow<KeptInSight>().ToList();
        foreach (var one in windows) one.Enabled = false;
        using var sheet = new SKBitmap(Cell * PerLine, Cell * ((things.Length + PerLine - 1) / PerLine));
        using var canvas = new SKCanvas(sheet);
        using var font = new SKFont(SKTypeface.Default, 20);
        using var ink = new SKPaint { IsAntialias = true };
        for (var i = 0; i < things.Length; i++)
        {
            var thing = Template.At(things[i].Template).Instantiate(middle, Quaternion.CreateFromAxisAngle(Vector3.UnitY, things[i].Turn * MathF.PI / 180));
            if (thing.Get<UnitConfig>() is { hasRotation: true }) thing.Transform.Rotation = towardsCamera;
            thing.Transform.LocalScale *= things[i].Scale;
            var others = new List<SceneObject>();
            foreach (var part in thing.Transform.Children)
                if ((part.LocalPosition with { Y = 0 }).Length() > Apart && part.Object.Get<ConditionActivator>() is not null) others.Add(part.Object);
            Plant(things[i].Template, thing);
            Prepare(thing, things[i].Level);
            foreach (var other in others) other.Active = false;
            var (low, high) = Measure(thing, camera);
            var way = Vector3.Transform(new Vector3((low + high) / 2, 1), camera.Transform.Rotation);
            thing.Transform.Position += (middle - camera.Transform.Position + way * (camera.Transform.Position.Y / way.Y)) with { Y = 0 };
            (low, high) = Measure(thing, camera);
            var half = Vector2.Max(high, -low);
            for (var frame = 0; frame < 30; frame++) RenderWorld.Current.Update(); // what stands still is drawn as it is after a moment
            camera.angle = MathF.Atan(MathF.Max(MathF.Max(half.X, half.Y) * Air, least / 2 / Vector3.Distance(camera.Transform.Position, middle))) * 360 / MathF.PI;
            using var picture = window.DrawWorld(Cell * 4, Cell * 4);
            thing.Destroy();

            var (left, top) = (i % PerLine * Cell, i / PerLine * Cell);
            using var image = SKImage.FromBitmap(picture);
            canvas.Save();
            canvas.Translate(left, top + Cell); // its rows run upwards
            canvas.Scale(1, -1);
            canvas.DrawImage(image, SKRect.Create(Cell, Cell), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Nearest));
            canvas.Restore();
            canvas.DrawText($"{i + 1}", left + 6, top + 22, SKTextAlign.Left, font, ink);
        }

        (camera.angle, camera.layers, camera.background) = (angle, [], null);
        foreach (var one in windows) one.Enabled = true;
        using (var stream = File.Create(file)) sheet.Encode(stream, SKEncodedImageFormat.Png, 100);
        File.WriteAllLines(System.IO.Path.ChangeExtension(file, ".txt"), things.Select(static (one, i) => $"{i + 1} {one.Template} {one.Level}".TrimEnd()));
    }

    /// <summary>Some are only a place at which something can be done.</summary>
    static bool IsSeen(string template)
    {
        var thing = Template.At(template).Instantiate(default, Quaternion.Identity);
        var isSeen = thing.GetAllBelow<Renderer>().Any();
        thing.Destroy();
        return isSeen;
    }

    /// <summary>In the beds beside a building grows what one finds there in the game.</summary>
    static void Plant(string template, SceneObject thing)
    {
        var container = App.Current!.Container;
        foreach (var farm in container.Get<UnitFarmsModel>().Values)
        {
            if (!container.Get<ConstructionsModel>().TryGet(farm.ConstructionKey, out var building) || building.Template != template) continue;
            for (var cell = 0; cell < farm.SizeX * farm.SizeZ; cell++)
            {
                var crop = container.Get<UnitsModel>().Get(farm.Crops[cell % farm.Crops.Count].UnitKey);
                var plant = Template.At(crop.Template).Instantiate(thing.Transform).Transform;
                plant.LocalPosition = farm.IndexToPosition(cell) - building.Pos;
                plant.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, crop.SpawnRotationY * MathF.PI / 180);
                plant.LocalScale *= crop.VisualScale;
            }
        }
    }

    static void Prepare(SceneObject thing, int? level)
    {
        if (thing.Get<ConstructionVisualLevelProvider>() is { component: var looks })
        {
            if (looks.levels.Count > 0 && looks.beforeBuildObject is { } before) before.Active = false;
            var shown = Math.Min(level ?? int.MaxValue, looks.levels.Count) - 1;
            for (var i = 0; i < looks.levels.Count; i++) looks.levels[i].Active = i == shown;
        }

        foreach (var later in thing.GetAllBelow<ConditionActivator>()) later.target.Active = IsReached(later.condition, level) != later.inverse;
        foreach (var mended in thing.GetAllBelow<QuesterObjectsProvider>().SelectMany(static one => one.component.questObjects))
        {
            mended.activeRoot.Active = true;
            if (mended.inactiveRoot is { } broken) broken.Active = false;
        }

        foreach (var part in thing.GetAllBelow<QuestObjectProvider>()) part.component.root.Active = !part.component.deactivateOnFinishQuest;
        foreach (var end in thing.GetAllBelow<SequencePlayer>().Where(static one => one.playOnStart))
        {
            end.Time = end.Length;
            end.Evaluate();
        }

        // how far something is belongs to the player, not to the building
        if (thing.Get<MinesProvider>() is { component.bar: var bar }) bar.Active = false;
        if (thing.Get<TimedEventBaseProgressProvider>() is { component.progressBarParent.Transform.Parent: { } track }) track.Object.Active = false;
        foreach (var light in thing.GetAllBelow<FlatShape>().Where(static one => one is not Shadow && one.color.A < 1)) light.Enabled = false; // reaches beyond the picture
        if (thing.Get<PortalProvider>() is { } portal) portal.component.portalSuccessRoot.Active = true;
        if (thing.Get<UnitConfig>() is { } unit) Template.At("Misc/Shadow").Instantiate(thing.Transform).Transform.LocalScale = new Vector3(unit.shadowScale);
        foreach (var animator in thing.GetAllBelow<Animator>())
        {
            animator.SetFlag("armored", true); // as one meets it
            animator.SetNumber("armor", 1);
            animator.Move(0); // begins
            animator.Move(0.5f);
        }

        Move(thing);
    }

    /// <summary>Most conditions ask for a level of the building itself.</summary>
    static bool IsReached(string condition, int? level) => level is null || condition.Split("_Level >= ") is not [_, var least] || !int.TryParse(least, out var number) || level >= number;

    static void Move(SceneObject one)
    {
        one.Layer = Layer;
        foreach (var child in one.Transform.Children) Move(child.Object);
    }

    /// <summary>Where its edges are seen, 1 before the camera.</summary>
    static (Vector2 Low, Vector2 High) Measure(SceneObject thing, Camera camera)
    {
        var (low, high) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        var (eye, rotation) = (camera.Transform.Position, camera.Transform.Rotation);
        foreach (var part in thing.GetAllBelow<Renderer>())
        {
            if (part is Particles or FlatShape || part.Bounds is not { IsEmpty: false } box) continue;
            for (var corner = 0; corner < 8; corner++)
            {
                var point = new Vector3((corner & 1) == 0 ? box.Min.X : box.Max.X, (corner & 2) == 0 ? box.Min.Y : box.Max.Y, (corner & 4) == 0 ? box.Min.Z : box.Max.Z);
                var seen = Vector3.Transform(point - eye, Quaternion.Inverse(rotation));
                var at = new Vector2(seen.X, seen.Y) / seen.Z;
                (low, high) = (Vector2.Min(low, at), Vector2.Max(high, at));
            }
        }

        return (low, high);
    }
}
