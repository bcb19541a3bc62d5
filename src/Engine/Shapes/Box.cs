/*
 * Draws a rounded box from a mesh that it keeps between draws and places by its transform.
 */
using System.Numerics;

namespace Grellix.Engine.Shapes;

/// <summary>A box around its place, with rounded edges.</summary>
public sealed class Box : Renderer
{
    public Vector3 size = Vector3.One;
    public float round = 0.1f;

    /// <summary>As for a <see cref="Lathe"/>.</summary>
    public bool single;

    (Vector3 Size, float Round) built;
    Mesh? mesh;

    public override Bounds Bounds => new Bounds(-size / 2, size / 2).Transformed(Transform.Matrix);

    protected internal override void Draw(DrawList list)
    {
        // A changed size or rounding rebuilds the mesh at the next draw; moving, turning or
        // scaling the object doesn't.
        if (mesh is null || built != (size, round)) (mesh, built) = (Meshes.Box(size, round), (size, round));
        if (single) list.AddLoose(mesh, Transform.Matrix, color, SharedMaterial);
        else list.Add(mesh, Transform.Matrix, color, SharedMaterial);
    }
}
