namespace Grellix.Engine;

/// <summary>Shows a mesh that code has made, and may change in any frame.</summary>
public sealed class MeshRenderer : Renderer
{
    /// <summary>In the object's space. After a change of its triangles call <see cref="Mesh.Changed"/>.</summary>
    public Mesh? Mesh { get; set; }

    public override Bounds Bounds => Mesh?.Bounds.Transformed(Transform.Matrix) ?? Bounds.None;

    protected internal override void Draw(DrawList list)
    {
        if (Mesh is { IndexCount: > 0 } mesh) list.Add(mesh, Transform.Matrix, color, SharedMaterial);
    }
}
