using System.Numerics;

namespace Grellix.Engine.Shapes;

/// <summary>A soft line in the world, or a row of arrows that run along it.</summary>
public sealed class Line : Renderer
{
    public List<Vector3> points = [];

    /// <summary>The points are places in the world, wherever the object is.</summary>
    public bool inWorld;
    public float width = 0.5f;

    /// <summary>More than 0: arrows at this distance from each other.</summary>
    public float arrows;

    /// <summary>Of the arrows, in units per second.</summary>
    public float speed = 4;

    /// <summary>So much of the arrows is seen through what stands before them. The creature hides them all the same.</summary>
    public float seenThrough;

    public override Bounds Bounds
    {
        get
        {
            var bounds = Bounds.None;
            foreach (var point in points) bounds = bounds.With(point);
            if (bounds.IsEmpty) return bounds;
            bounds = new Bounds(bounds.Min - new Vector3(width), bounds.Max + new Vector3(width));
            return inWorld ? bounds : bounds.Transformed(Transform.Matrix);
        }
    }

    protected override Material UsualMaterial => arrows > 0 ? arrowMaterial ??= Material.ForArrows() : base.UsualMaterial;

    protected internal override DrawPass Pass => DrawPass.Overlay;

    /// <summary>So near to the eye nothing stands before an arrow. It is drawn there once more, as much smaller as it is nearer.</summary>
    const float BeforeAll = 0.3f;

    /// <summary>As many times as wide as its body the creature is with its arms.</summary>
    const float Arms = 2;

    [ThreadStatic] static Material? arrowMaterial;

    protected internal override void Draw(DrawList list)
    {
        if (points.Count < 2) return;
        if (arrows > 0) AddArrows(list.Overlay, list.Eye);
        else Ribbon.Add(list, points.Count, this, static (line, index) => (line.Place(index), line.inWorld ? line.width : line.width * line.Transform.Scale.X, line.color));
    }

    Vector3 Place(int index) => inWorld ? points[index] : Vector3.Transform(points[index], Transform.Matrix);

    void AddArrows(Mesh mesh, Vector3 eye)
    {
        var look = SharedMaterial;
        var (from, to, fade) = (look.GetVector("_FromPos"), look.GetVector("_ToPos"), look.GetNumber("_DistanceThreshold"));
        var (piece, body) = (WorldPictures.Arrow, RenderWorld.Current.BodyInSight);
        var next = look.GetNumber("_Animate") != 0 ? (float)(Clock.Time * speed % arrows) : 0;
        for (var i = 1; i < points.Count; i++)
        {
            var (start, end) = (Place(i - 1), Place(i));
            var length = Vector3.Distance(start, end);
            var way = Maths.Direction(end - start);
            for (; next < length; next += arrows)
            {
                var at = start + way * next;
                var strength = fade <= 0 ? 1 : Math.Clamp(MathF.Min(Away(at, from), Away(at, to)) / fade, 0, 1);
                var (across, up) = (Maths.Direction(Vector3.Cross(Vector3.UnitY, way)) * width / 2, way * width / 2);
                piece.AddTo(mesh, at, across, up, color.WithAlpha(color.A * strength).Packed);
                if (seenThrough > 0 && !IsBehind(body, eye, at)) piece.AddTo(mesh, Vector3.Lerp(eye, at, BeforeAll), across * BeforeAll, up * BeforeAll, color.WithAlpha(color.A * strength * seenThrough).Packed);
            }

            next -= length;
        }
    }

    static bool IsBehind(Vector4 body, Vector3 eye, Vector3 at)
    {
        var (middle, sight) = (new Vector3(body.X, body.Y, body.Z), Maths.Direction(at - eye));
        return Vector3.Distance(middle, eye + sight * Vector3.Dot(middle - eye, sight)) < body.W * Arms;
    }

    static float Away(Vector3 at, Vector4 point) => Vector3.Distance(at, new Vector3(point.X, point.Y, point.Z));
}
