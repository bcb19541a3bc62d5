/*
 * Renders meshes to an image on the processor. MeshesOf makes a passing instance of a template and
 * collects what its solid renderers draw; Draw scales and turns meshes, projects them without
 * perspective and gives their triangles to Fill, which tests pixels against a depth buffer and
 * asks Lit for their colour. Depth grows away from the viewer, who looks along positive Z, so
 * toEye, the depth test and the start value of infinity belong together.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Grellix.Engine;

/// <summary>Draws meshes into a picture without a graphics card, lit as the world is: for units, heroes and things that the interface shows.</summary>
static class ModelImage
{
    static readonly Vector3 sun = Vector3.Normalize(new Vector3(-0.45f, 0.8f, -0.55f));
    static readonly Vector3 toEye = -Vector3.UnitZ;
    static readonly Vector3 half = Vector3.Normalize(sun + toEye);
    static readonly Vector3 bright = new(1.06f, 0.98f, 0.86f), shade = new(0.52f, 0.5f, 0.72f), sky = new(0.1f, 0.12f, 0.155f), rim = new(0.9f, 0.95f, 1);

    /// <summary>The still form of an object's template: all its bodies, without what lies on the ground.</summary>
    public static Mesh[] MeshesOf(string template)
    {
        var one = Template.At(template).Instantiate();
        try
        {
            var stream = new MeshStream();
            var list = new DrawList(stream);
            foreach (var renderer in one.GetAllBelow<Renderer>())
                if (renderer.Pass == DrawPass.Solid)
                    renderer.Draw(list);
            stream.Close();
            return stream.Used.ToArray();
        }
        finally
        {
            one.Destroy();
        }
    }

    /// <summary>As large as fits into the picture, turned about its middle.</summary>
    public static SKImage Draw(ReadOnlySpan<Mesh> meshes, Quaternion turn, int width, int height)
    {
        // Measured before the turn, so the scale is the same whichever way the model faces.
        var bounds = Bounds.None;
        foreach (var mesh in meshes) bounds = bounds.With(mesh.Bounds);
        var size = bounds.Size;
        // The floor keeps a flat mesh from dividing by zero.
        var scale = MathF.Min(width / MathF.Max(size.X, 1e-5f), height / MathF.Max(size.Y, 1e-5f));
        var middle = bounds.Center;

        // Pixels that no triangle covers stay 0, which is transparent.
        var pixels = new uint[width * height];
        var depths = new float[width * height];
        Array.Fill(depths, float.PositiveInfinity);
        var corners = new List<Corner>();
        foreach (var mesh in meshes)
        {
            corners.Clear();
            foreach (ref var vertex in mesh.UsedVertices)
            {
                var place = Vector3.Transform(vertex.Position - middle, turn) * scale;
                // Y is flipped, as rows count downwards in the picture, and this also turns the
                // winding that Fill checks. Z is kept for the depth test.
                corners.Add(new Corner(new Vector3(width / 2f + place.X, height / 2f - place.Y, place.Z), Vector3.Transform(vertex.Normal, turn), Unpack(vertex.Color)));
            }

            var indices = mesh.UsedIndices;
            var all = CollectionsMarshal.AsSpan(corners);
            for (var i = 0; i + 2 < indices.Length; i += 3) Fill(all[indices[i]], all[indices[i + 1]], all[indices[i + 2]], pixels, depths, width, height);
        }

        return SKImage.FromPixelCopy(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul), MemoryMarshal.AsBytes(pixels.AsSpan()));
    }

    static void Fill(in Corner a, in Corner b, in Corner c, uint[] pixels, float[] depths, int width, int height)
    {
        var area = Area(a.Place, b.Place, c.Place);
        // Triangles without area leave here too, before the divisions below.
        if (area <= 0) return; // seen from behind

        var (left, right) = (MathF.Min(a.Place.X, MathF.Min(b.Place.X, c.Place.X)), MathF.Max(a.Place.X, MathF.Max(b.Place.X, c.Place.X)));
        var (top, bottom) = (MathF.Min(a.Place.Y, MathF.Min(b.Place.Y, c.Place.Y)), MathF.Max(a.Place.Y, MathF.Max(b.Place.Y, c.Place.Y)));
        for (var y = Math.Max((int)top, 0); y < height && y <= bottom; y++)
        {
            for (var x = Math.Max((int)left, 0); x < width && x <= right; x++)
            {
                var point = new Vector3(x + 0.5f, y + 0.5f, 0);
                // Shares of the three corners, which add up to 1: at corner a, u is 1 while v and
                // w are 0. A negative one means that the point lies outside.
                var (u, v) = (Area(b.Place, c.Place, point) / area, Area(c.Place, a.Place, point) / area);
                var w = 1 - u - v;
                if (u < 0 || v < 0 || w < 0) continue;

                var index = y * width + x;
                var depth = a.Place.Z * u + b.Place.Z * v + c.Place.Z * w;
                // At equal depth the triangle drawn first stays.
                if (depth >= depths[index]) continue;
                depths[index] = depth;
                pixels[index] = Lit(a.Normal * u + b.Normal * v + c.Normal * w, a.Color * u + b.Color * v + c.Color * w);
            }
        }
    }

    static uint Lit(Vector3 normal, Vector3 surface)
    {
        normal = Vector3.Normalize(normal);
        // Full shade up to a dot of -0.64, full light from 0.72, and a soft step between: a dot of
        // 0 gives 0.47, smoothed to 0.46.
        var share = Math.Clamp((Vector3.Dot(normal, sun) * 0.5f + 0.5f - 0.18f) / 0.68f, 0, 1);
        var color = surface * (Vector3.Lerp(shade, bright, share * share * (3 - 2 * share)) + sky * MathF.Max(normal.Y, 0));
        // 0 where the surface faces the viewer and 1 at the outline; cubed, the rim fades fast: an
        // edge of 0.5 adds just 0.0275 of its colour.
        var edge = 1 - MathF.Max(Vector3.Dot(normal, toEye), 0);
        color += rim * (edge * edge * edge * 0.22f) + new Vector3(MathF.Pow(MathF.Max(Vector3.Dot(normal, half), 0), 48) * 0.3f);
        return new Color(color.X, color.Y, color.Z).Packed;
    }

    /// <summary>
    /// Twice the signed area; the factor cancels out in the shares.
    /// </summary>
    static float Area(Vector3 a, Vector3 b, Vector3 c) => (b.X - a.X) * (c.Y - a.Y) - (c.X - a.X) * (b.Y - a.Y);

    /// <summary>
    /// Red is in the lowest byte; the highest one is dropped.
    /// </summary>
    static Vector3 Unpack(uint color) => new Vector3(color & 0xff, color >> 8 & 0xff, color >> 16 & 0xff) / 255;

    readonly record struct Corner(Vector3 Place, Vector3 Normal, Vector3 Color);
}
