using System.Numerics;
using System.Runtime.InteropServices;

namespace Grellix.Engine;

/// <summary>One corner of a mesh, as the graphics card reads it.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct Vertex
{
    public Vector3 Position;
    public Vector3 Normal;
    public Vector2 Picture;
    public uint Color;

    public const int Size = 36;
}

/// <summary>Triangles with shared corners. Whoever changes them calls <see cref="Changed"/>.</summary>
public sealed class Mesh
{
    /// <summary>Indices are 16 bits wide.</summary>
    public const int MaxVertices = 65_535;

    public Vertex[] Vertices = [];
    public ushort[] Indices = [];

    public int VertexCount { get; private set; }

    public int IndexCount { get; private set; }

    public int TriangleCount => IndexCount / 3;

    public Bounds Bounds { get; private set; } = Bounds.None;

    /// <summary>Rises with each change; the window then hands the mesh to the graphics card again.</summary>
    public int Version { get; private set; }

    public Span<Vertex> UsedVertices => Vertices.AsSpan(0, VertexCount);

    public Span<ushort> UsedIndices => Indices.AsSpan(0, IndexCount);

    /// <summary>Forgets the triangles and keeps the memory.</summary>
    public void Clear() => (VertexCount, IndexCount) = (0, 0);

    /// <summary>Becomes like another one, in no more memory than that needs.</summary>
    public void Copy(Mesh other)
    {
        if (other.VertexCount > Vertices.Length) Vertices = new Vertex[other.VertexCount];
        if (other.IndexCount > Indices.Length) Indices = new ushort[other.IndexCount];
        other.UsedVertices.CopyTo(Vertices);
        other.UsedIndices.CopyTo(Indices);
        (VertexCount, IndexCount) = (other.VertexCount, other.IndexCount);
        Changed();
    }

    public int Add(Vector3 position, Vector3 normal, uint color = uint.MaxValue, Vector2 picture = default)
    {
        if (VertexCount == Vertices.Length) Array.Resize(ref Vertices, Math.Max(64, VertexCount * 2));
        Vertices[VertexCount] = new Vertex { Position = position, Normal = normal, Color = color, Picture = picture };
        return VertexCount++;
    }

    /// <summary>A triangle that is seen from where its corners run clockwise.</summary>
    public void AddTriangle(int a, int b, int c)
    {
        if (IndexCount + 3 > Indices.Length) Array.Resize(ref Indices, Math.Max(192, IndexCount * 2));
        Indices[IndexCount++] = (ushort)a;
        Indices[IndexCount++] = (ushort)b;
        Indices[IndexCount++] = (ushort)c;
    }

    /// <summary>Adds a copy of another mesh, moved and tinted.</summary>
    public void Append(Mesh other, in Matrix4x4 matrix, Color color)
    {
        var first = VertexCount;
        Matrix4x4.Invert(matrix, out var inverse);
        var turned = Matrix4x4.Transpose(inverse);
        foreach (ref var vertex in other.UsedVertices)
        {
            var tint = vertex.Color == uint.MaxValue ? color.Packed : (Color.Unpack(vertex.Color) * color).Packed;
            Add(Vector3.Transform(vertex.Position, matrix), Vector3.Normalize(Vector3.TransformNormal(vertex.Normal, turned)), tint, vertex.Picture);
        }

        var isMirrored = matrix.GetDeterminant() < 0;
        var indices = other.UsedIndices;
        for (var i = 0; i < indices.Length; i += 3)
            AddTriangle(first + indices[i], first + indices[isMirrored ? i + 2 : i + 1], first + indices[isMirrored ? i + 1 : i + 2]);
    }

    /// <summary>Forgets the triangles that nobody sees: the ground hides them, or they look away from wherever the camera may be.</summary>
    public void ForgetUnseen()
    {
        var kept = 0;
        for (var i = 0; i < IndexCount; i += 3)
        {
            var (a, b, c) = (Indices[i], Indices[i + 1], Indices[i + 2]);
            var (first, second, third) = (Vertices[a].Position, Vertices[b].Position, Vertices[c].Position);
            if (first.Y < 0 && second.Y < 0 && third.Y < 0) continue;
            if (LooksAway(Vector3.Cross(second - first, third - first))) continue;
            (Indices[kept], Indices[kept + 1], Indices[kept + 2]) = (a, b, c);
            kept += 3;
        }

        IndexCount = kept;
    }

    /// <summary>The camera never turns sideways, and looks at most steeply down. Between these four ways lie all from it to a thing in the picture.</summary>
    static bool LooksAway(Vector3 normal)
    {
        var sideways = MathF.Abs(normal.X) * 1.09f;
        return normal.Z * 0.23f - normal.Y * 1.08f > sideways && normal.Z * 1.06f + normal.Y * 0.3f > sideways;
    }

    /// <summary>The triangles are as they shall be drawn.</summary>
    public void Changed()
    {
        if (VertexCount > MaxVertices) throw new InvalidOperationException($"A mesh of {VertexCount} corners is too large, {MaxVertices} are allowed");

        var bounds = Bounds.None;
        foreach (ref var vertex in UsedVertices) bounds = bounds.With(vertex.Position);
        Bounds = bounds;
        Version++;
    }

    /// <summary>Normals that point away from the triangles around each corner.</summary>
    public void SmoothNormals()
    {
        var vertices = UsedVertices;
        foreach (ref var vertex in vertices) vertex.Normal = default;
        for (var i = 0; i < IndexCount; i += 3)
        {
            ref var a = ref vertices[Indices[i]];
            ref var b = ref vertices[Indices[i + 1]];
            ref var c = ref vertices[Indices[i + 2]];
            var normal = Vector3.Cross(b.Position - a.Position, c.Position - a.Position);
            a.Normal += normal;
            b.Normal += normal;
            c.Normal += normal;
        }

        foreach (ref var vertex in vertices)
            vertex.Normal = vertex.Normal.LengthSquared() > 1e-12f ? Vector3.Normalize(vertex.Normal) : Vector3.UnitY;
    }
}
