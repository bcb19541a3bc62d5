namespace Grellix.Engine;

/// <summary>Meshes that are filled one after the other, as many as the triangles need. Their memory is kept.</summary>
public sealed class MeshStream
{
    // No single shape is larger than this.
    const int Reserve = 8192;

    readonly List<Mesh> meshes = [new()];
    int last;

    public ReadOnlySpan<Mesh> Used => System.Runtime.InteropServices.CollectionsMarshal.AsSpan(meshes)[..(IsEmpty ? 0 : last + 1)];

    public bool IsEmpty => last == 0 && meshes[0].IndexCount == 0;

    /// <summary>One with room for another shape.</summary>
    public Mesh Next
    {
        get
        {
            if (meshes[last].VertexCount <= Mesh.MaxVertices - Reserve) return meshes[last];
            if (++last == meshes.Count) meshes.Add(new Mesh());
            return meshes[last];
        }
    }

    public void Clear()
    {
        foreach (var mesh in meshes) mesh.Clear();
        last = 0;
    }

    /// <summary>Takes the triangles of another one, in no more memory than they need.</summary>
    public void Copy(MeshStream other)
    {
        last = other.last;
        while (meshes.Count <= last) meshes.Add(new Mesh());
        for (var i = 0; i <= last; i++) meshes[i].Copy(other.meshes[i]);
    }

    /// <summary>All triangles are in.</summary>
    public void Close()
    {
        foreach (var mesh in Used) mesh.Changed();
    }
}
