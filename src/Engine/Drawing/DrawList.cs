using System.Numerics;
using System.Runtime.InteropServices;

namespace Grellix.Engine;

/// <summary>One copy of a mesh: the rows of its matrix, its colour, and what it glows with (alpha: how much has dissolved).</summary>
[StructLayout(LayoutKind.Sequential)]
public struct Instance
{
    public Vector4 X, Y, Z;
    public uint Color, Glow;

    public const int Size = 56;

    /// <summary>Solid things can't have dissolved. This tells that one belongs to the place.</summary>
    public const uint IsScenery = 0xFF000000;

    public static Instance Of(in Matrix4x4 matrix, uint color = uint.MaxValue, uint glow = 0) => new()
    {
        X = new Vector4(matrix.M11, matrix.M21, matrix.M31, matrix.M41),
        Y = new Vector4(matrix.M12, matrix.M22, matrix.M32, matrix.M42),
        Z = new Vector4(matrix.M13, matrix.M23, matrix.M33, matrix.M43),
        Color = color,
        Glow = glow,
    };
}

/// <summary>All copies of one mesh, drawn in one call.</summary>
public sealed class DrawCall(Mesh mesh)
{
    Instance[] instances = new Instance[4];

    public Mesh Mesh { get; } = mesh;

    public int Count { get; private set; }

    public ReadOnlySpan<Instance> Instances => instances.AsSpan(0, Count);

    internal void Add(in Instance instance)
    {
        if (Count == instances.Length) Array.Resize(ref instances, Count * 2);
        instances[Count++] = instance;
    }

    internal void Clear() => Count = 0;
}

/// <summary>A part of a mesh on the ground.</summary>
public readonly record struct GroundCall(Mesh Mesh, int FirstIndex, int IndexCount);

/// <summary>What one camera sees in this frame, as the window draws it: solid things, the ground, glass, overlays.</summary>
public sealed class DrawList
{
    /// <summary>What is left of a thing that hides what is kept in sight.</summary>
    const float LeastSeen = 0.6f;

    /// <summary>The radius of what can still be seen. Animations make things tiny to hide them.</summary>
    const float LeastPixels = 0.5f;

    readonly Dictionary<Mesh, DrawCall> solid = [], glass = [], seenThrough = [], veiled = [];
    readonly List<(Vector2 At, float Reach, float Strength)> shadows = [];
    readonly Vector4[] sides = new Vector4[5];
    readonly MeshStream loose, ground, marks = new(), overlay = new(), faded = new(), veil = new();
    Vector3 eye, forward;
    float pixelsPerUnit, opacity = 1, sway; // of what is added now
    bool isFlat;

    internal DrawList() => (loose, ground) = (new MeshStream(), new MeshStream());

    /// <summary>Gathers still things, whoever will look at them.</summary>
    internal DrawList(MeshStream merged) => (loose, ground, IsMerging) = (merged, merged, true);

    /// <summary>From the world to the picture.</summary>
    public Matrix4x4 Matrix { get; private set; }

    public Vector3 Eye => eye;

    public Vector3 Forward => forward;

    /// <summary>Of the picture, for what turns towards the camera.</summary>
    public Vector3 Right { get; private set; }

    public Vector3 Up { get; private set; }

    /// <summary>Takes lit triangles in the world's space, of what has another form in each frame.</summary>
    public Mesh Loose => (IsVeiled ? veil : opacity < 1 ? faded : loose).Next;

    /// <summary>Takes triangles on the ground. Their <see cref="Vertex.Picture"/> runs from 0 inside to 1 where the shape has faded away.</summary>
    public Mesh Ground => (IsAbove ? marks : ground).Next;

    /// <summary>Takes triangles with a piece of <see cref="WorldPictures"/> each, in the world's space.</summary>
    public Mesh Overlay => overlay.Next;

    /// <summary>What stands behind all things, if there is more than a colour.</summary>
    public Mesh Sky { get; } = new();

    /// <summary>In the order to draw them, and before all that follows.</summary>
    public List<DrawCall> Solids { get; } = [];

    public List<GroundCall> Grounds { get; } = [];

    public List<DrawCall> Glasses { get; } = [];

    /// <summary>Whether it gathers what stands still, and so is always seen from the same side.</summary>
    internal bool IsMerging { get; }

    /// <summary>Whether what is added now belongs to the place, though it moves.</summary>
    internal bool IsScenery { get; set; }

    /// <summary>Whether what is added now is the creature, while one looks through it.</summary>
    internal bool IsVeiled { get; set; }

    /// <summary>Whether what is added now lies on the ground, but is seen through all that stands there.</summary>
    internal bool IsAbove { get; set; }

    /// <summary>Flat shapes that nothing hides.</summary>
    public ReadOnlySpan<Mesh> Marks => marks.Used;

    public ReadOnlySpan<Mesh> Overlays => overlay.Used;

    /// <summary>Solid things that hide what is kept in sight. They are like one pane of glass: one sees their nearest sides, and through these whatever is behind.</summary>
    public List<DrawCall> Faded { get; } = [];

    /// <summary>The creature, while one looks through it at what is behind.</summary>
    public List<DrawCall> Veiled { get; } = [];

    public int CallCount => Solids.Count + Grounds.Count + Glasses.Count + Marks.Length * 2 + Overlays.Length + Faded.Count * 2 + Veiled.Count * 2 + (Sky.IndexCount > 0 ? 1 : 0);

    public int TriangleCount
    {
        get
        {
            var count = Sky.TriangleCount;
            foreach (var call in Solids) count += call.Mesh.TriangleCount * call.Count;
            foreach (var call in Grounds) count += call.IndexCount / 3;
            foreach (var call in Glasses) count += call.Mesh.TriangleCount * call.Count;
            foreach (var mesh in Marks) count += mesh.TriangleCount * 2;
            foreach (var mesh in Overlays) count += mesh.TriangleCount;
            foreach (var call in Faded) count += call.Mesh.TriangleCount * 2;
            foreach (var call in Veiled) count += call.Mesh.TriangleCount * call.Count * 2;
            return count;
        }
    }

    /// <summary>Adds a copy of the mesh, if it can be seen.</summary>
    public void Add(Mesh mesh, in Matrix4x4 matrix, Color color, Material? material = null)
    {
        if (IsMerging)
        {
            Append(mesh, matrix, color);
            return;
        }

        var (center, radius) = (Vector3.Transform(mesh.Bounds.Center, matrix), mesh.Bounds.Radius * Largest(matrix));
        if (!Sees(center, radius) || Pixels(center, radius) < LeastPixels) return;

        var glow = material?.Glow ?? 0;
        var isSolid = color.A >= 0.999f && glow >> 24 == 0;
        if (isSolid && (opacity < 1 || sway > 0 || matrix.GetDeterminant() < 0)) Append(mesh, matrix, ColorOfLoose(color));
        else if (isSolid) Add(mesh, Instance.Of(matrix, color.Packed, IsScenery ? glow | Instance.IsScenery : glow), IsVeiled ? veiled : solid, IsVeiled ? Veiled : Solids);
        else Add(mesh, Instance.Of(matrix, color.WithAlpha(color.A * Seen).Packed, glow), glass, Glasses);
    }

    /// <summary>The same for a solid one of which there is no other copy.</summary>
    public void AddLoose(Mesh mesh, in Matrix4x4 matrix, Color color, Material material)
    {
        if (IsMerging || Sees(Vector3.Transform(mesh.Bounds.Center, matrix), mesh.Bounds.Radius * Largest(matrix)))
            Append(mesh, matrix, ColorOfLoose(color + material.GetColor("_Emission").WithAlpha(0)));
    }

    /// <summary>Copies have no room for how far the wind bends them, but corners have.</summary>
    void Append(Mesh mesh, in Matrix4x4 matrix, Color color)
    {
        var to = Loose;
        var first = to.VertexCount;
        to.Append(mesh, matrix, color);
        if (sway == 0) return;
        foreach (ref var vertex in to.UsedVertices[first..]) vertex.Picture.X = sway * vertex.Position.Y * MathF.Max(vertex.Position.Y, 0) / 100;
    }

    /// <summary>How much is seen of what is added now.</summary>
    float Seen => LeastSeen + (1 - LeastSeen) * opacity;

    /// <summary>Loose things are solid, and all in one mesh. So their alpha can tell that they belong to the place. All that is seen through does.</summary>
    Color ColorOfLoose(Color color) => IsScenery && opacity == 1 ? color.WithAlpha(0) : color;

    /// <summary>How many pixels a length at this place covers.</summary>
    public float Pixels(Vector3 at, float length)
    {
        if (IsMerging) return length * 17; // from the usual distance of the camera, on a high screen
        return isFlat ? length * pixelsPerUnit : length * pixelsPerUnit / Math.Max(Vector3.Dot(at - eye, forward), 1);
    }

    /// <summary>Of any length.</summary>
    public Vector3 WayToEye(Vector3 from) => isFlat ? -forward : eye - from;

    public bool Sees(Vector3 center, float radius)
    {
        if (IsMerging) return true;
        foreach (ref var side in sides.AsSpan())
            if (side.X * center.X + side.Y * center.Y + side.Z * center.Z + side.W < -radius) return false;
        return true;
    }

    public bool Sees(Bounds bounds)
    {
        if (bounds.IsEmpty) return false;
        if (IsMerging) return true;
        var (center, half) = (bounds.Center, bounds.Size / 2);
        foreach (ref var side in sides.AsSpan())
        {
            var outward = new Vector3(side.X, side.Y, side.Z);
            if (Vector3.Dot(outward, center) + side.W < -Vector3.Dot(Vector3.Abs(outward), half)) return false;
        }

        return true;
    }

    /// <summary>How much light falls where a thing throws its shadow. What others have taken there isn't taken again: a crowd would stand on a black hole.</summary>
    internal float FindLight(Vector2 at, float reach, float strength)
    {
        var light = 1f;
        foreach (var (other, size, taken) in shadows)
        {
            var lap = Math.Clamp((reach + size - Vector2.Distance(at, other)) / (2 * MathF.Min(reach, size)), 0, 1);
            light *= 1 - lap * taken * MathF.Min(size * size / (reach * reach), 1);
        }

        shadows.Add((at, reach, MathF.Min(light * strength, 1)));
        return light;
    }

    internal void Draw(Renderer renderer) => Draw(renderer, renderer.Opacity);

    internal void Draw(Renderer renderer, float opacity)
    {
        (this.opacity, sway) = (opacity, renderer.Sway);
        var (solid, flat) = (faded.Next, overlay.Next);
        var (firstSolid, firstFlat) = (solid.VertexCount, flat.VertexCount);
        renderer.Draw(this);
        if (opacity < 1)
        {
            Fade(solid, firstSolid);
            Fade(flat, firstFlat);
        }

        (this.opacity, sway) = (1, 0);
    }

    void Fade(Mesh mesh, int first)
    {
        foreach (ref var vertex in mesh.UsedVertices[first..]) vertex.Color = vertex.Color & 0xFFFFFF | (uint)((vertex.Color >> 24) * Seen) << 24;
    }

    internal void Begin(Camera camera, float pictureHeight)
    {
        Clear();
        Matrix = camera.Matrix;
        eye = camera.Transform.Position;
        (forward, Right, Up) = (camera.Transform.Forward, camera.Transform.Right, camera.Transform.Up);
        isFlat = camera.height > 0;
        pixelsPerUnit = isFlat ? pictureHeight / camera.height : pictureHeight / 2 / MathF.Tan(camera.angle * MathF.PI / 360);

        var m = Matrix;
        var x = new Vector4(m.M11, m.M21, m.M31, m.M41);
        var y = new Vector4(m.M12, m.M22, m.M32, m.M42);
        var z = new Vector4(m.M13, m.M23, m.M33, m.M43);
        var w = new Vector4(m.M14, m.M24, m.M34, m.M44);
        (sides[0], sides[1], sides[2], sides[3], sides[4]) = (w + x, w - x, w + y, w - y, w + z);
        foreach (ref var side in sides.AsSpan()) side /= new Vector3(side.X, side.Y, side.Z).Length();
    }

    /// <summary>Adds a mesh that already stands in the world's space, if it can be seen.</summary>
    internal bool AddMerged(Mesh mesh, bool isSeenThrough)
    {
        if (!Sees(mesh.Bounds)) return false;
        Add(mesh, Instance.Of(Matrix4x4.Identity, Color.White.WithAlpha(isSeenThrough ? LeastSeen : 1).Packed, Instance.IsScenery), isSeenThrough ? seenThrough : solid, isSeenThrough ? Faded : Solids);
        return true;
    }

    internal void End()
    {
        loose.Close();
        ground.Close();
        marks.Close();
        overlay.Close();
        foreach (var mesh in faded.Used) mesh.ForgetUnseen();
        faded.Close();
        veil.Close();
        foreach (var mesh in loose.Used) Add(mesh, Instance.Of(Matrix4x4.Identity), solid, Solids);
        foreach (var mesh in faded.Used) Add(mesh, Instance.Of(Matrix4x4.Identity, glow: Instance.IsScenery), seenThrough, Faded);
        foreach (var mesh in veil.Used) Add(mesh, Instance.Of(Matrix4x4.Identity), veiled, Veiled);
        foreach (var mesh in ground.Used) Grounds.Add(new GroundCall(mesh, 0, mesh.IndexCount));
    }

    static void Add(Mesh mesh, in Instance instance, Dictionary<Mesh, DrawCall> calls, List<DrawCall> used)
    {
        ref var call = ref CollectionsMarshal.GetValueRefOrAddDefault(calls, mesh, out _);
        call ??= new DrawCall(mesh);
        if (call.Count == 0) used.Add(call);
        call.Add(instance);
    }

    void Clear()
    {
        Forget(solid, Solids);
        Forget(glass, Glasses);
        Forget(seenThrough, Faded);
        Forget(veiled, Veiled);
        Grounds.Clear();
        shadows.Clear();
        Sky.Clear();
        loose.Clear();
        ground.Clear();
        marks.Clear();
        overlay.Clear();
        faded.Clear();
        veil.Clear();
    }

    static void Forget(Dictionary<Mesh, DrawCall> calls, List<DrawCall> used)
    {
        // Meshes that are gone would stay here for ever.
        if (calls.Count > used.Count * 2 + 64) calls.Clear();
        foreach (var call in used) call.Clear();
        used.Clear();
    }

    static float Largest(in Matrix4x4 m) => MathF.Sqrt(MathF.Max(
        m.M11 * m.M11 + m.M12 * m.M12 + m.M13 * m.M13,
        MathF.Max(m.M21 * m.M21 + m.M22 * m.M22 + m.M23 * m.M23, m.M31 * m.M31 + m.M32 * m.M32 + m.M33 * m.M33)));
}
