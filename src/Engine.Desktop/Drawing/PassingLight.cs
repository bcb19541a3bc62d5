using System.Numerics;
using Raylib_cs;

namespace Grellix.Engine.Desktop;

/// <summary>
/// Large light and shade over the world: clouds pass before the sun, and the picture is a little darker at its corners and away from the sun.
/// It is worked out at the corners of a coarse net, so it costs nearly nothing.
/// </summary>
sealed class PassingLight
{
    const int Columns = 9, Rows = 16;

    /// <summary>Units a second.</summary>
    static readonly Vector2 wind = new(5, -2.2f);

    /// <summary>What is left of the light below a cloud, and in the corners.</summary>
    static readonly Vector3 shade = new(0.9f, 0.885f, 0.92f), corner = new(0.86f, 0.86f, 0.94f);

    readonly Raylib_cs.Color[] net = new Raylib_cs.Color[(Columns + 1) * (Rows + 1)];

    /// <summary>Draws the picture in this light.</summary>
    /// <param name="picture">Its rows run upwards.</param>
    /// <param name="width">Of the window.</param>
    /// <param name="height">Of the window, too.</param>
    public void Draw(Texture2D picture, int width, int height)
    {
        Update();
        Rlgl.SetTexture(picture.Id);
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

        void Add(int column, int row)
        {
            var (light, x, y) = (net[row * (Columns + 1) + column], (float)column / Columns, (float)row / Rows);
            Rlgl.Color4ub(light.R, light.G, light.B, 255);
            Rlgl.TexCoord2f(x, 1 - y);
            Rlgl.Vertex2f(x * width, y * height);
        }
    }

    /// <summary>Changes what has been drawn.</summary>
    public void DrawOver(int width, int height)
    {
        Raylib.BeginBlendMode(BlendMode.Multiplied);
        Draw(new Texture2D { Id = Rlgl.GetTextureIdDefault() }, width, height);
        Raylib.EndBlendMode();
    }

    void Update()
    {
        var camera = RenderWorld.Current.Sky is { stars: > 0 } ? null : Camera.Main; // in space there are no clouds
        var passed = wind * (float)(Clock.Time % 100_000);
        for (var row = 0; row <= Rows; row++)
            for (var column = 0; column <= Columns; column++)
            {
                var (x, y) = ((float)column / Columns, (float)row / Rows);
                var light = Vector3.Lerp(Vector3.One, corner, FindCorner(x, y));
                if (camera?.GroundAt(new Vector2(x, 1 - y)) is { } at) light *= Vector3.Lerp(Vector3.One, shade, FindCloud(new Vector2(at.X, at.Z) - passed));
                net[row * (Columns + 1) + column] = new Raylib_cs.Color((byte)(light.X * 255), (byte)(light.Y * 255), (byte)(light.Z * 255), (byte)255);
            }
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
