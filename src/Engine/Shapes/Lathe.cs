using System.Numerics;

namespace Grellix.Engine.Shapes;

/// <summary>A profile turned about the y axis: cups, roofs, trunks, bells.</summary>
public sealed class Lathe : Renderer
{
    /// <summary>Distance from the axis and height, from the bottom up. A repeated point is a sharp edge.</summary>
    public List<Vector2> points = [];

    /// <summary>Whether the profile is a curve through its points.</summary>
    public bool smooth = true;

    /// <summary>0: as many as its size needs.</summary>
    public int sides;

    /// <summary>There is only one of it: it needs no draw call of its own, but its corners are moved in each frame.</summary>
    public bool single;

    Mesh? mesh;
    int builtShape = -1;

    public override Bounds Bounds => Mesh.Bounds.Transformed(Transform.Matrix);

    Mesh Mesh
    {
        get
        {
            if (mesh is not null && builtShape == Shape) return mesh;
            builtShape = Shape;
            var widest = points.Count > 0 ? points.Max(static point => point.X) : 0;
            return mesh = Meshes.Lathe(points, smooth, sides > 0 ? sides : Math.Clamp((int)(3 + 6.5f * MathF.Sqrt(widest)), 6, 40));
        }
    }

    protected internal override void Draw(DrawList list)
    {
        if (single) list.AddLoose(Mesh, Transform.Matrix, color, SharedMaterial);
        else list.Add(Mesh, Transform.Matrix, color, SharedMaterial);
    }
}
