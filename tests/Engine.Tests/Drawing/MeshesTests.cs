/*
 * Checks that the mesh builders wind their triangles so that the front is outside. Build makes one
 * mesh for each shape name of the theory, and the test compares the side given by the order of the
 * corners with the normals stored in them. A new shape needs both a line of data and a branch in
 * Build.
 */
using System.Numerics;

namespace Grellix.Engine.Tests;

public class MeshesTests
{
    [Theory]
    [InlineData("ball")]
    [InlineData("facing ball")]
    [InlineData("box")]
    [InlineData("sharp box")]
    [InlineData("lathe")]
    [InlineData("tube")]
    [InlineData("mirrored")]
    public void All_triangles_are_seen_from_outside(string shape)
    {
        var mesh = Build(shape);
        Assert.True(mesh.TriangleCount > 10);
        var indices = mesh.UsedIndices;
        for (var i = 0; i < indices.Length; i += 3)
        {
            var (a, b, c) = (mesh.Vertices[indices[i]], mesh.Vertices[indices[i + 1]], mesh.Vertices[indices[i + 2]]);
            var side = Vector3.Cross(b.Position - a.Position, c.Position - a.Position);
            // The normals are summed because those of single corners may lean away on a curved
            // shape. The comparison is strict, so a triangle without area fails as well.
            Assert.True(Vector3.Dot(side, a.Normal + b.Normal + c.Normal) > 0, $"triangle {i / 3} at {a.Position}, {b.Position}, {c.Position}");
        }
    }

    static Mesh Build(string shape)
    {
        if (shape == "ball") return Meshes.Ball(Matrix4x4.Identity, 20);
        var place = Matrix4x4.CreateScale(1, 2, 1);
        if (shape == "facing ball") return Meshes.FacingBall(ref place, 40);
        if (shape == "box") return Meshes.Box(new Vector3(3, 1, 2), 0.2f);
        if (shape == "sharp box") return Meshes.Box(new Vector3(3, 1, 2), 0);
        // Points that stand twice give pieces of no length in the profile; these may not leave
        // empty triangles behind.
        if (shape == "lathe") return Meshes.Lathe([new(2, 0), new(2, 0), new(2, 3), new(2, 3), new(3, 3.2f), new(0, 6)], true, 12);

        var mesh = new Mesh();
        // A scale with one negative factor turns the winding around, so Append has to swap corners
        // to keep the outside in front.
        if (shape == "mirrored") mesh.Append(Meshes.Ball(Matrix4x4.Identity, 20), Matrix4x4.CreateScale(-2, 1, 1), Color.White);
        else Meshes.AddTube(mesh, [new(default, 1, 0), new(new(0, 3, 0), 0.8f, 0), new(new(2, 4, 1), 0.5f, 0), new(new(4, 0, 2), 0.2f, 0)], 8);
        return mesh;
    }
}
