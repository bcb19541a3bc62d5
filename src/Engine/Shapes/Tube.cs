using System.Numerics;

namespace Grellix.Engine.Shapes;

/// <summary>A tapering tube along points, or through objects that move: legs, tentacles, stems, ropes.</summary>
public sealed class Tube : Renderer
{
    const int MaxRings = 64;

    /// <summary>In the object's space.</summary>
    public List<Vector3> points = [];

    /// <summary>Instead of points: the tube follows these objects in each frame.</summary>
    public List<Transform> nodes = [];
    public float radius = 1;

    /// <summary>The radius at the end.</summary>
    public float tip = 0.3f;

    /// <summary>The radius halfway, if the tube swells there or is thin: bushy tails.</summary>
    public float? middle;

    /// <summary>The colour at the end, if it is another one.</summary>
    public Color? tipColor;

    Mesh? mesh;
    int builtShape = -1;
    Color builtColor;

    public override Bounds Bounds
    {
        get
        {
            if (nodes.Count == 0) return Still.Bounds.Transformed(Transform.Matrix);

            var bounds = Bounds.None;
            foreach (var node in nodes) bounds = bounds.With(node.Position);
            var reach = new Vector3(MathF.Max(Widest, tip) * Transform.Scale.X);
            return new Bounds(bounds.Min - reach, bounds.Max + reach);
        }
    }

    Mesh Still
    {
        get
        {
            if (mesh is not null && builtShape == Shape && builtColor == color) return mesh;

            (builtShape, builtColor) = (Shape, color);
            return mesh = Meshes.Built((string.Join(' ', points), radius, middle, tip, color + Glow, (tipColor ?? color) + Glow), _ =>
            {
                var curve = SmoothWay.Through(points.ToArray(), Widest < 0.25f ? 1 : Widest < 0.8f ? 2 : 3);
                var rings = new TubeRing[curve.Length];
                for (var i = 0; i < rings.Length; i++) rings[i] = Ring(curve[i], i / (float)(rings.Length - 1), 1);
                var tube = new Mesh();
                Meshes.AddTube(tube, rings, SidesOf(Widest * 16));
                return tube;
            });
        }
    }

    protected internal override void Draw(DrawList list)
    {
        if (nodes.Count == 0)
        {
            list.Add(Still, Transform.Matrix, Color.White, SharedMaterial); // its corners have the colours
            return;
        }

        var start = nodes[0].Position;
        if (!list.Sees(Bounds)) return;

        var count = Math.Min(nodes.Count, MaxRings);
        var scale = Transform.Scale.X;
        Span<TubeRing> rings = stackalloc TubeRing[count];
        for (var i = 0; i < count; i++) rings[i] = Ring(nodes[i].Position, i / (float)(count - 1), scale);
        if ((rings[0].Center - rings[^1].Center).LengthSquared() < 1e-4f) return; // drawn in

        Meshes.AddTube(list.Loose, rings, SidesOf(list.Pixels(start, Widest * scale)));
    }

    Color Glow => SharedMaterial.GetColor("_Emission").WithAlpha(0);

    float Swelling => middle is { } there ? there - (radius + tip) / 2 : 0;

    float Widest => MathF.Max(radius, middle ?? 0);

    static int SidesOf(float pixels) => pixels < 4 ? 4 : pixels < 6 ? 5 : pixels < 12 ? 7 : pixels < 28 ? 9 : pixels < 44 ? 14 : 20;

    TubeRing Ring(Vector3 center, float share, float scale) =>
        new(center, (radius + (tip - radius) * share + Swelling * 4 * share * (1 - share)) * scale, (Color.Lerp(color, tipColor ?? color, share) + Glow).Packed);
}
