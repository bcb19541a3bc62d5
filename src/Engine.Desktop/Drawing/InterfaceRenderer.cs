using Raylib_cs;
using SkiaSharp;

namespace Grellix.Engine.Desktop;

/// <summary>
/// Keeps a picture of the interface. Only what has changed is painted again: with a graphics card by Skia in the OpenGL
/// context that Raylib draws with, else in memory.
/// </summary>
sealed class InterfaceRenderer : IDisposable
{
    readonly GRGlInterface? gl;
    readonly GRContext? context;
    Texture2D texture;
    SKSurface? surface;
    ScreenPicture? picture;
    SKBitmap? memory;
    bool isStale;

    public InterfaceRenderer(bool hasCard)
    {
        if (!hasCard) return;
        gl = GRGlInterface.Create();
        context = GRContext.CreateGl(gl) ?? throw new InvalidOperationException("Skia can't use this OpenGL driver");
    }

    /// <summary>Without a graphics card: as it is now, blue first, and <see cref="PassingLight.AtOnce"/> pixels more.</summary>
    public unsafe ReadOnlySpan<uint> Picture
    {
        get
        {
            if (isStale || ScreenLayers.NeedsPaint) Paint();
            return ScreenLayers.All.Count == 0 ? [] : new ReadOnlySpan<uint>((void*)memory!.GetPixels(), memory.Width * (memory.Height - 1) + PassingLight.AtOnce);
        }
    }

    public unsafe void Resize(int width, int height)
    {
        Free();
        ScreenLayers.Resize(width, height);
        if (context is null)
        {
            memory = new SKBitmap(new SKImageInfo(width, height + 1, SKColorType.Bgra8888, SKAlphaType.Premul)); // Skia's own order of colours, with which it is several times as fast
            surface = SKSurface.Create(memory.Info.WithSize(width, height), memory.GetPixels(), memory.RowBytes);
        }
        else
        {
            texture = new Texture2D
            {
                Id = Rlgl.LoadTexture(null, width, height, PixelFormat.UncompressedR8G8B8A8, 1),
                Width = width,
                Height = height,
                Mipmaps = 1,
                Format = PixelFormat.UncompressedR8G8B8A8,
            };
            context.ResetContext();
            using var target = new GRBackendTexture(width, height, false, new GRGlTextureInfo(0x0DE1, texture.Id, 0x8058));
            surface = SKSurface.Create(context, target, GRSurfaceOrigin.TopLeft, SKColorType.Rgba8888)
                ?? throw new InvalidOperationException("Skia can't paint into a texture of this OpenGL driver");
        }

        surface.Canvas.Clear(SKColors.Transparent);
        picture = new ScreenPicture(surface.Canvas, width, height);
    }

    /// <summary>With a graphics card: lays it over what the window shows.</summary>
    public void Draw()
    {
        if (isStale || ScreenLayers.NeedsPaint) Paint();
        if (ScreenLayers.All.Count == 0) return;

        Raylib.BeginBlendMode(BlendMode.AlphaPremultiply);
        Raylib.DrawTexture(texture, 0, 0, Raylib_cs.Color.White);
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
        context?.Dispose();
        gl?.Dispose();
    }

    void Paint()
    {
        isStale = false;
        if (context is null)
        {
            picture!.Update();
            surface!.Flush();
            return;
        }

        Rlgl.DrawRenderBatchActive();
        context.ResetContext();
        picture!.Update();
        surface!.Flush();
        context.Flush();
        Restore();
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
        if (texture.Id != 0) Rlgl.UnloadTexture(texture.Id);
        texture = default;
    }
}
