using System.Numerics;

namespace Grellix.Engine.Shapes;

/// <summary>A profile turned about the y axis: cups, roofs, trunks, bells.</summary>
public sealed class Lathe : Renderer
{
    /// <summary>Distance from the axis and height, from the bottom up. A repeated point is a sharp edge.</summary>
    public List<Vector2> points = [];

    /// <summary>Whether the profile is a curve through its points.</summary>
    public bool smooth = true;
    public int sides = 24;

    Mesh? mesh;
    int builtShape = -1;

    public override Bounds Bounds => Mesh.Bounds.Transformed(Transform.Matrix);

    Mesh Mesh
    {
        get
        {
            if (mesh is not null && builtShape == Shape) return mesh;
            builtShape = Shape;
            return mesh = Meshes.Lathe(points, smooth, sides);
        }
    }

    protected internal override void Draw(DrawList list) => list.Add(Mesh, Transform.Matrix, color, SharedMaterial);
}
