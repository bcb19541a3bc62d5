using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Engine;

/// <summary>All that is visible in this thread's world. It needs no window: <see cref="See"/> tells what one would draw.</summary>
public sealed class RenderWorld
{
    [ThreadStatic] static RenderWorld? current;

    readonly List<Renderer> solids = [], overlays = [];
    readonly List<(float Distance, Renderer Renderer)> seenOverlays = [];
    readonly List<Camera> cameras = [];
    readonly MergedScenery scenery = new();
    readonly GroundPicture ground = new();
    readonly DrawList list = new();
    readonly HidingThings hiding;
    Dusk? evening; // also while it goes again
    float darkness;
    double lastLook;
    int numbers;

    public static RenderWorld Current => current ??= new RenderWorld();

    /// <summary>In pixels. The window sets it.</summary>
    public Vector2 PictureSize { get; set; } = new(1080, 1920);

    /// <summary>Those that are switched on, in the order to draw them.</summary>
    public IReadOnlyList<Camera> Cameras => cameras;

    /// <summary>Values for the whole world: the colour of shadows on the ground, and how far they lie from their things.</summary>
    public Material Values { get; } = new("_ShadowColor", "_Shadow");

    /// <summary>Whether solid things shine and have a rim of light. Otherwise they are lit from corner to corner.</summary>
    public bool HasFineLight { get; set; } = true;

    /// <summary>The newest of each that is switched on.</summary>
    public Sun? Sun => Suns is [.., var last] ? last : null;

    public Haze? Haze => Hazes is [.., var last] ? last : null;

    public Sky? Sky => Skies is [.., var last] ? last : null;

    /// <summary>What <see cref="Dusk"/> leaves of all light now.</summary>
    public Color Daylight { get; private set; } = Color.White;

    /// <summary>What nothing may hide, or nothing.</summary>
    public KeptInSight? KeptInSight => AllKeptInSight is [.., var last] ? last : null;

    /// <summary>Its middle and radius, as the camera sees it.</summary>
    public Vector4 BodyInSight => hiding.Body;

    /// <summary>How far one sees through what hides that, from 0 to 1.</summary>
    public float Clearness => hiding.Clearness;

    /// <summary>How much is seen of the body that is kept in sight: less than 1 while one looks through it. Where something hides it, it is whole.</summary>
    public float Veil => hiding.Clearness > 0 ? 1 : KeptInSight?.Opacity ?? 1;

    /// <summary>What isn't seen through now, though it may hide that.</summary>
    public SceneObject? KeptWhole
    {
        get => hiding.Whole;
        set => hiding.Whole = value;
    }

    /// <summary>A part of it hides what is kept in sight, so one looks through it.</summary>
    public bool IsSeenThrough(SceneObject thing) => hiding.IsFaded(thing);

    internal List<Sun> Suns { get; } = [];

    internal List<Haze> Hazes { get; } = [];

    internal List<KeptInSight> AllKeptInSight { get; } = [];

    internal List<Sky> Skies { get; } = [];

    internal List<Dusk> Dusks { get; } = [];

    RenderWorld()
    {
        hiding = new HidingThings(solids, scenery);
        Values.Set("_ShadowColor", new Color(0.05f, 0.13f, 0.23f, 0.43f));
        Values.Set("_Shadow", new Vector4(0.52f, 0, -0.26f, 0));
    }

    /// <summary>Once a frame, before the first camera looks.</summary>
    public void Update()
    {
        cameras.Sort(static (a, b) => a.order != b.order ? a.order.CompareTo(b.order) : a.Number.CompareTo(b.Number));
        var passed = (float)(Clock.Time - lastLook); // frames that nobody sees aren't drawn
        lastLook = Clock.Time;
        hiding.Update(KeptInSight, passed);
        scenery.Update();
        ground.Update();
        LetEveningComeAndGo(passed);
    }

    /// <summary>What this camera sees. The list is filled anew by the next call.</summary>
    public DrawList See(Camera camera)
    {
        list.Begin(camera, PictureSize.Y);
        if (Sky is { HasPicture: true } sky && camera == cameras[0] && camera.background is null)
        {
            sky.Draw(list.Sky, camera);
            list.Sky.Changed();
        }

        var veiled = Veil < 1 ? KeptInSight?.Transform.Parent : null;
        foreach (var renderer in solids)
        {
            if (!Shows(camera, renderer.Object.Layer)) continue;
            list.IsScenery = renderer.IsScenery;
            list.IsVeiled = veiled is not null && renderer.Transform.IsSameOrBelow(veiled);
            list.Draw(renderer);
        }

        list.IsVeiled = false;

        list.IsScenery = true;
        scenery.Draw(list, camera);
        list.IsScenery = false;
        ground.Draw(list, camera);

        seenOverlays.Clear();
        foreach (var renderer in overlays)
        {
            var bounds = renderer.Bounds;
            if (Shows(camera, renderer.Object.Layer) && list.Sees(bounds))
                seenOverlays.Add((Vector3.Dot(bounds.Center - list.Eye, list.Forward), renderer));
        }

        seenOverlays.Sort(static (a, b) => b.Distance.CompareTo(a.Distance));
        foreach (var (_, renderer) in seenOverlays) list.Draw(renderer);
        list.End();
        return list;
    }

    void LetEveningComeAndGo(float passed)
    {
        if (Dusks is [.., var last]) evening = last;
        if (evening is null) return;

        var change = passed / MathF.Max(evening.seconds, 1e-3f);
        darkness = Math.Clamp(Dusks.Count > 0 ? darkness + change : darkness - change, 0, 1);
        Daylight = Color.Lerp(Color.White, evening.color, darkness * darkness * (3 - 2 * darkness));
        if (darkness == 0) evening = null;
    }

    internal static bool Shows(Camera camera, string layer) => camera.layers.Count == 0 || camera.layers.Contains(layer);

    internal int NextNumber() => numbers++;

    internal void Add(Camera camera)
    {
        camera.Number = NextNumber();
        cameras.Add(camera);
    }

    internal void Remove(Camera camera) => cameras.Remove(camera);

    internal void Add(Renderer renderer)
    {
        switch (renderer.Pass)
        {
            case DrawPass.Ground:
                ground.Add(renderer);
                break;
            case DrawPass.Overlay:
                overlays.Add(renderer);
                break;
            case DrawPass.Solid when renderer.Object.IsStill:
                scenery.Add(renderer);
                break;
            default:
                solids.Add(renderer);
                break;
        }
    }

    internal void Remove(Renderer renderer)
    {
        if (renderer.Merged is not null) scenery.Remove(renderer);
        else if (renderer.Pass == DrawPass.Ground) ground.Remove(renderer);
        else
        {
            var others = renderer.Pass == DrawPass.Overlay ? overlays : solids;
            var place = others.LastIndexOf(renderer); // whole scenes go from the last object to the first
            if (place >= 0) others.RemoveAt(place);
        }
    }
}
