using System.Numerics;
using System.Runtime.Intrinsics;
using Raylib_cs;

namespace Grellix.Engine.Desktop;

/// <summary>
/// Large light and shade over the world: clouds pass before the sun, and the picture is a little darker at its corners and away from the sun.
/// It is worked out at the corners of a coarse net, so it costs nearly nothing.
/// </summary>
sealed class PassingLight
{
    public const int AtOnce = 8;

    const int Columns = 9, Rows = 16;

    /// <summary>Units a second.</summary>
    static readonly Vector2 wind = new(5, -2.2f);

    /// <summary>What is left of the light below a cloud, and in the corners.</summary>
    static readonly Vector3 shade = new(0.9f, 0.885f, 0.92f), corner = new(0.86f, 0.86f, 0.94f);

    /// <summary>What is left of each colour at the net's corners: 255 * 256 is all of it.</summary>
    readonly Vector4[] net = new Vector4[(Columns + 1) * (Rows + 1)];

    /// <summary>Changes what has been drawn.</summary>
    public void DrawOver(int width, int height)
    {
        var cell = Update(width, height);
        Raylib.BeginBlendMode(BlendMode.Multiplied);
        Rlgl.SetTexture(Rlgl.GetTextureIdDefault());
        Rlgl.Begin(DrawMode.Quads);
        Rlgl.Normal3f(0, 0, 1);
        for (var row = 0; row < Rows; row++)
            for (var column = 0; column < Columns; column++)
            {
                Add(column, row);
                Add(column, row + 1);
                Add(column + 1, row + 1);
                Add(column + 1, row);
            }

        Rlgl.End();
        Rlgl.SetTexture(0);
        Raylib.EndBlendMode();

        void Add(int column, int row)
        {
            var light = net[row * (Columns + 1) + column] / 256;
            Rlgl.Color4ub((byte)light.X, (byte)light.Y, (byte)light.Z, 255);
            Rlgl.Vertex2f(column * cell.Width, row * cell.Height);
        }
    }

    /// <summary>The same for a picture in memory. Without a graphics card that costs far less.</summary>
    /// <param name="picture">Blue comes first. Its rows run upwards.</param>
    /// <param name="lit">Takes the result. Its rows run downwards.</param>
    /// <param name="width">In pixels.</param>
    /// <param name="height">In pixels, too. Both pictures have room for <see cref="AtOnce"/> pixels more.</param>
    public void Change(ReadOnlySpan<uint> picture, Span<uint> lit, int width, int height)
    {
        var cell = Update(width, height);
        for (var y = 0; y < height; y++)
        {
            var row = y / cell.Height * (Columns + 1);
            var from = picture[((height - 1 - y) * width)..];
            var to = lit[(y * width)..];
            var down = (float)(y % cell.Height) / cell.Height;
            var left = Vector4.Lerp(net[row], net[row + Columns + 1], down);
            for (var x = 0; x < width; x += cell.Width)
            {
                row++;
                var right = Vector4.Lerp(net[row], net[row + Columns + 1], down);
                Change(from[x..], to[x..], Math.Min(cell.Width, width - x), left, (right - left) / cell.Width);
                left = right;
            }
        }
    }

    /// <summary>Eight pixels at a time. Those beyond the end are changed once more by who comes next.</summary>
    static void Change(ReadOnlySpan<uint> from, Span<uint> to, int count, Vector4 light, Vector4 step)
    {
        var (outer, outerStep) = Spread(light.Z, step.Z, light.X, step.X);
        var (middle, middleStep) = Spread(light.Y, step.Y, light.W, step.W);
        for (var x = 0; x < count; x += AtOnce, outer += outerStep, middle += middleStep)
        {
            var eight = Vector256.Create(from[x..]);
            var blueAndRed = ((eight & Vector256.Create(0xFF00FFu)).AsUInt16() * (outer >> 8) + Vector256.Create((ushort)255)) >> 8;
            var green = (eight >> 8 & Vector256.Create(0xFF00FFu)).AsUInt16() * (middle >> 8) + Vector256.Create((ushort)255);
            (blueAndRed.AsUInt32() | green.AsUInt32() & Vector256.Create(0xFF00FF00)).CopyTo(to[x..]);
        }
    }

    /// <summary>What is left of two colours in each of eight pixels, and how much that changes until the next eight.</summary>
    static (Vector256<ushort> Light, Vector256<ushort> Step) Spread(float low, float lowStep, float high, float highStep)
    {
        var step = Vector256.Create(Pack(lowStep, highStep)).AsUInt16();
        return (Vector256.Create(Pack(low, high)).AsUInt16() + step * Vector256.Create((ushort)0, 0, 1, 1, 2, 2, 3, 3, 4, 4, 5, 5, 6, 6, 7, 7), step * AtOnce);
    }

    static uint Pack(float low, float high) => (ushort)(int)low | (uint)(int)high << 16;

    /// <returns>The size of the net's cells in pixels.</returns>
    (int Width, int Height) Update(int width, int height)
    {
        var cell = (Width: (width + Columns - 1) / Columns, Height: (height + Rows - 1) / Rows);
        var camera = RenderWorld.Current.Sky is { stars: > 0 } ? null : Camera.Main; // in space there are no clouds
        var passed = wind * (float)(Clock.Time % 100_000);
        for (var row = 0; row <= Rows; row++)
            for (var column = 0; column <= Columns; column++)
            {
                var (x, y) = ((float)column * cell.Width / width, (float)row * cell.Height / height);
                var light = Vector3.Lerp(Vector3.One, corner, FindCorner(x, y));
                if (camera?.GroundAt(new Vector2(x, 1 - y)) is { } at) light *= Vector3.Lerp(Vector3.One, shade, FindCloud(new Vector2(at.X, at.Z) - passed));
                net[row * (Columns + 1) + column] = new Vector4(light, 1) * 255 * 256;
            }

        return cell;
    }

    static float FindCorner(float x, float y)
    {
        var (aside, up) = (x * 2 - 1, y * 2 - 1);
        return Math.Clamp(0.42f * (aside * aside + up * up) - 0.2f + 0.2f * (aside + up), 0, 1);
    }

    static float FindCloud(Vector2 at)
    {
        var thickness = MathF.Sin(at.X * 0.041f + 1.3f * MathF.Sin(at.Y * 0.029f)) + MathF.Sin(at.Y * 0.047f + 1.1f * MathF.Sin(at.X * 0.025f + 1));
        var share = Math.Clamp((thickness - 0.25f) / 0.9f, 0, 1);
        return share * share * (3 - 2 * share);
    }
}
