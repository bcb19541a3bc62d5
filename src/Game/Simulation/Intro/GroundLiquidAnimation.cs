/*
 * Builds a domed disc as a mesh and moves its vertices between a narrow circle and a wavy outline.
 * OnStarted lays out the final shape, keeps it as the end positions, derives the start positions
 * from it and sets the first pose. After that OnFrame calls Spread only when `animateLiquid` has
 * changed, since each spreading moves all vertices and works out the normals anew.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>A puddle that spreads over the ground, while one number goes from 0 to 1. Its mesh is its own.</summary>
[OncePerObject]
public sealed class GroundLiquidAnimation : Script
{
    /// <summary>
    /// With the middle these make 1 + 3 * 22 = 67 vertices: the middle is 0, and a ring counted
    /// from 0 begins at 1 + ring * 22.
    /// </summary>
    const int Rings = 3, Sides = 22;

    /// <summary>From side to side, and from front to back.</summary>
    public Vector2 size = new(12, 10);
    public float height = 0.35f;

    /// <summary>The circle from which it spreads.</summary>
    public float circleRadius = 1;
    public float animateLiquid;

    /// <summary>How much later it starts on the left than on the right.</summary>
    public float xDirectionSpeedOffset;
    public Curve speedCurve = Curves.Smooth;

    /// <summary>It lies there already.</summary>
    public bool startAtFinalPose;

    readonly Mesh mesh = new();
    Vector3[] startPositions = [], endPositions = [];
    float shown = -1;

    protected override void OnStarted()
    {
        mesh.Add(new Vector3(0, height, 0), Vector3.UnitY);
        for (var ring = 1; ring <= Rings; ring++)
            for (var side = 0; side < Sides; side++)
                mesh.Add(RimPoint(side * MathF.Tau / Sides, ring / (float)Rings), Vector3.UnitY);
        for (var side = 0; side < Sides; side++)
        {
            // Wraps round, so that side 21 joins side 0 and the disc closes.
            var next = (side + 1) % Sides;
            mesh.AddTriangle(0, 1 + next, 1 + side);
            for (var ring = 0; ring < Rings - 1; ring++)
            {
                // For ring 0 these are 1 and 23, the first vertices of two neighbouring rings; two
                // triangles fill each gap between them.
                var (inner, outer) = (1 + ring * Sides, 1 + (ring + 1) * Sides);
                mesh.AddTriangle(inner + side, inner + next, outer + next);
                mesh.AddTriangle(inner + side, outer + next, outer + side);
            }
        }

        // A copy, because Spread overwrites the positions in the mesh itself.
        endPositions = [.. mesh.UsedVertices.ToArray().Select(static vertex => vertex.Position)];
        startPositions = [.. endPositions.Select(end => Maths.Direction(end with { Y = 0 }) * circleRadius + end.Y * Vector3.UnitY)];
        Object.Get<MeshRenderer>()!.Mesh = mesh;
        Spread(startAtFinalPose ? 1 : animateLiquid);
    }

    protected override void OnFrame()
    {
        // OnStarted has already spread it fully in this case, so no frame has anything left to do.
        if (startAtFinalPose) Enabled = false;
        else if (shown != animateLiquid) Spread(animateLiquid);
    }

    /// <summary>An uneven outline, flat at its rim.</summary>
    Vector3 RimPoint(float angle, float share)
    {
        var (sin, cos) = MathF.SinCos(angle);
        // Whole multiples of the angle make the outline meet itself after a full turn; the factor
        // stays between 0.74 and 1.26.
        var wave = 1 + 0.13f * MathF.Sin(angle * 2 + 0.8f) + 0.08f * MathF.Sin(angle * 5 + 2) + 0.05f * MathF.Sin(angle * 3);
        return new Vector3(cos * size.X / 2 * wave * share, height * (1 - share * share * share), sin * size.Y / 2 * wave * share);
    }

    void Spread(float progress)
    {
        shown = progress;
        var done = speedCurve(progress);
        var vertices = mesh.UsedVertices;
        for (var i = 0; i < vertices.Length; i++)
        {
            // With an offset of 0.5 the leftmost vertex has a delay of 0.5 and is halfway when
            // `done` is 0.75; on the right the product is negative, so the delay is 0.
            var delay = MathF.Max(-xDirectionSpeedOffset * Maths.Direction(endPositions[i] with { Y = 0 }).X, 0);
            var share = delay >= 1 ? 1 : Math.Clamp((done - delay) / (1 - delay), 0, 1);
            vertices[i].Position = Vector3.Lerp(startPositions[i], endPositions[i], share);
        }

        mesh.SmoothNormals();
        mesh.Changed();
    }
}
