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

    [ThreadStatic] static Material? arrowMaterial;

    protected internal override void Draw(DrawList list)
    {
        if (points.Count < 2) return;
        if (arrows > 0) AddArrows(list.Overlay);
        else Ribbon.Add(list, points.Count, this, static (line, index) => (line.Place(index), line.width, line.color));
    }

    Vector3 Place(int index) => inWorld ? points[index] : Vector3.Transform(points[index], Transform.Matrix);

    void AddArrows(Mesh mesh)
    {
        var look = SharedMaterial;
        var (from, to, fade) = (look.GetVector("_FromPos"), look.GetVector("_ToPos"), look.GetNumber("_DistanceThreshold"));
        var piece = WorldPictures.Arrow;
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
                piece.AddTo(mesh, at, Maths.Direction(Vector3.Cross(Vector3.UnitY, way)) * width / 2, way * width / 2, color.WithAlpha(color.A * strength).Packed);
            }

            next -= length;
        }
    }

    static float Away(Vector3 at, Vector4 point) => Vector3.Distance(at, new Vector3(point.X, point.Y, point.Z));
}
