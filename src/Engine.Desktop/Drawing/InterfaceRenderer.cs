using Raylib_cs;
using SkiaSharp;

namespace Grellix.Engine.Desktop;

/// <summary>
/// Keeps a picture of the interface in a texture and lays it over the world. Only what has changed is painted again:
/// with a graphics card by Skia in the OpenGL context that Raylib draws with, else in memory.
/// </summary>
sealed class InterfaceRenderer : IDisposable
{
    /// <summary>Without a graphics card only squares of this size are drawn that hold something: a whole screen of nothing is dear.</summary>
    const int Tile = 64;

    readonly GRGlInterface? gl;
    readonly GRContext? context;
    readonly List<Rectangle> covered = [];
    readonly Shader shader;
    List<Rectangle>[] coveredRows = [];
    Texture2D texture;
    SKSurface? surface;
    ScreenPicture? picture;
    SKBitmap? memory;
    bool isStale;

    public unsafe InterfaceRenderer(bool hasCard)
    {
        if (!hasCard)
        {
            // In memory Skia is several times as fast with its own order of colours, and OpenGL has another one.
            fixed (byte* source = ShaderProgram.Source("interface.frag")) shader = Raylib.LoadShaderFromMemory(null, (sbyte*)source);
            return;
        }

        gl = GRGlInterface.Create();
        context = GRContext.CreateGl(gl) ?? throw new InvalidOperationException("Skia can't use this OpenGL driver");
    }

    public unsafe void Resize(int width, int height)
    {
        Free();
        ScreenLayers.Resize(width, height);
        texture = new Texture2D
        {
            Id = Rlgl.LoadTexture(null, width, height, PixelFormat.UncompressedR8G8B8A8, 1),
            Width = width,
            Height = height,
            Mipmaps = 1,
            Format = PixelFormat.UncompressedR8G8B8A8,
        };
        if (context is null)
        {
            memory = new SKBitmap(new SKImageInfo(width, height, SKColorType.Bgra8888, SKAlphaType.Premul));
            surface = SKSurface.Create(memory.Info, memory.GetPixels(), memory.RowBytes);
            surface.Canvas.Clear(SKColors.Transparent);
            picture = new ScreenPicture(surface.Canvas, width, height);
            coveredRows = [.. Enumerable.Range(0, (height + Tile - 1) / Tile).Select(static _ => new List<Rectangle>())];
            return;
        }

        context.ResetContext();
        using var target = new GRBackendTexture(width, height, false, new GRGlTextureInfo(0x0DE1, texture.Id, 0x8058));
        surface = SKSurface.Create(context, target, GRSurfaceOrigin.TopLeft, SKColorType.Rgba8888)
            ?? throw new InvalidOperationException("Skia can't paint into a texture of this OpenGL driver");
        surface.Canvas.Clear(SKColors.Transparent);
        picture = new ScreenPicture(surface.Canvas, width, height);
        covered.Add(new Rectangle(0, 0, width, height));
    }

    /// <summary>Lays the interface over what the window shows.</summary>
    public void Draw()
    {
        if (isStale || ScreenLayers.NeedsPaint) Paint();
        if (ScreenLayers.All.Count == 0) return;

        Raylib.BeginBlendMode(BlendMode.AlphaPremultiply);
        if (context is null) Raylib.BeginShaderMode(shader);
        foreach (var part in covered) Raylib.DrawTextureRec(texture, part, part.Position, Raylib_cs.Color.White);
        if (context is null) Raylib.EndShaderMode();
        Raylib.EndBlendMode();
    }

    /// <summary>The interface as it is now, over what the canvas holds.</summary>
    public void PaintInto(SKCanvas canvas)
    {
        ScreenLayers.Paint(canvas);
        isStale = true; // the layers believe that the window shows this, too
    }

    public void Dispose()
    {
        Free();
        if (context is null) Raylib.UnloadShader(shader);
        context?.Dispose();
        gl?.Dispose();
    }

    void Paint()
    {
        isStale = false;
        Rlgl.DrawRenderBatchActive();
        context?.ResetContext();
        var changed = picture!.Update();
        surface!.Flush();
        if (context is null)
        {
            if (changed.Count > 0) Upload(changed);
            return;
        }

        context.Flush();
        Restore();
    }

    /// <summary>Hands the rows that have changed to OpenGL, and notes where in them something is.</summary>
    unsafe void Upload(IReadOnlyList<SKRectI> changed)
    {
        var (width, height) = (texture.Width, texture.Height);
        var pixels = new ReadOnlySpan<uint>((void*)memory!.GetPixels(), width * height);
        covered.Clear();
        for (var (y, row) = (0, 0); y < height; y += Tile, row++)
        {
            var rows = Math.Min(Tile, height - y);
            if (IsAny(changed, y, rows))
            {
                Rlgl.UpdateTexture(texture.Id, 0, y, width, rows, PixelFormat.UncompressedR8G8B8A8, (void*)(memory.GetPixels() + y * width * 4));
                FindCovered(pixels, y, rows, coveredRows[row]);
            }

            covered.AddRange(coveredRows[row]);
        }
    }

    void FindCovered(ReadOnlySpan<uint> pixels, int y, int rows, List<Rectangle> found)
    {
        found.Clear();
        var width = texture.Width;
        var start = -1;
        for (var x = 0; x < width + Tile; x += Tile)
        {
            var holds = x < width && HoldsSomething(pixels, x, y, Math.Min(Tile, width - x), rows);
            if (holds && start < 0) start = x;
            if (holds || start < 0) continue;
            found.Add(new Rectangle(start, y, Math.Min(x, width) - start, rows));
            start = -1;
        }
    }

    static bool IsAny(IReadOnlyList<SKRectI> changed, int y, int rows)
    {
        for (var i = 0; i < changed.Count; i++)
            if (changed[i].Top < y + rows && changed[i].Bottom > y)
                return true;
        return false;
    }

    bool HoldsSomething(ReadOnlySpan<uint> pixels, int x, int y, int width, int height)
    {
        for (var row = y; row < y + height; row++)
            if (pixels.Slice(row * texture.Width + x, width).ContainsAnyExcept(0u))
                return true;
        return false;
    }

    /// <summary>Raylib remembers what it has set, so it wouldn't set again what Skia has changed.</summary>
    void Restore()
    {
        Rlgl.DisableFramebuffer();
        Rlgl.Viewport(0, 0, texture.Width, texture.Height);
        Rlgl.DisableVertexArray();
        Rlgl.DisableShader();
        Rlgl.DisableScissorTest();
        Rlgl.DisableDepthTest();
        Rlgl.ActiveTextureSlot(0);
        Gl.ReleaseSampler(0); // with Skia's, which may ask for smaller copies of a picture, all others would be black
        Rlgl.ColorMask(true, true, true, true);
        Rlgl.EnableColorBlend();
        Rlgl.SetBlendFactors(1, 0, 0x8006); // any other mode, so that the next one is really set
        Rlgl.SetBlendMode(BlendMode.Custom);
        Rlgl.SetBlendMode(BlendMode.Alpha);
    }

    void Free()
    {
        picture?.Dispose();
        surface?.Dispose();
        memory?.Dispose();
        (surface, memory) = (null, null);
        covered.Clear();
        if (texture.Id != 0) Rlgl.UnloadTexture(texture.Id);
        texture = default;
    }
}
