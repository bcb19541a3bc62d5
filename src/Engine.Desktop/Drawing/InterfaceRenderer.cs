using System.Numerics;
using Raylib_cs;
using SkiaSharp;

namespace Grellix.Engine.Desktop;

/// <summary>
/// Paints the interface with Skia into a texture, in the OpenGL context that Raylib draws with, and lays it over the
/// world. Only what has changed is painted again.
/// </summary>
sealed class InterfaceRenderer : IDisposable
{
    readonly GRGlInterface gl = GRGlInterface.Create();
    readonly GRContext context;
    Texture2D texture;
    SKSurface? surface;

    public InterfaceRenderer() => context = GRContext.CreateGl(gl) ?? throw new InvalidOperationException("Skia can't use this OpenGL driver");

    public void Resize(int width, int height)
    {
        Free();
        ScreenLayers.Resize(width, height);
        unsafe
        {
            texture = new Texture2D
            {
                Id = Rlgl.LoadTexture(null, width, height, PixelFormat.UncompressedR8G8B8A8, 1),
                Width = width,
                Height = height,
                Mipmaps = 1,
                Format = PixelFormat.UncompressedR8G8B8A8,
            };
        }

        context.ResetContext();
        using var target = new GRBackendTexture(width, height, false, new GRGlTextureInfo(0x0DE1, texture.Id, 0x8058));
        surface = SKSurface.Create(context, target, GRSurfaceOrigin.TopLeft, SKColorType.Rgba8888)
            ?? throw new InvalidOperationException("Skia can't paint into a texture of this OpenGL driver");
    }

    /// <summary>Lays the interface over what the window shows.</summary>
    public void Draw()
    {
        if (ScreenLayers.NeedsPaint) Paint();
        if (ScreenLayers.All.Count == 0) return;

        Raylib.BeginBlendMode(BlendMode.AlphaPremultiply);
        Raylib.DrawTexture(texture, 0, 0, Raylib_cs.Color.White);
        Raylib.EndBlendMode();
    }

    public void Dispose()
    {
        Free();
        context.Dispose();
        gl.Dispose();
    }

    void Paint()
    {
        Rlgl.DrawRenderBatchActive();
        context.ResetContext();
        surface!.Canvas.Clear(SKColors.Transparent);
        ScreenLayers.Paint(surface.Canvas);
        surface.Flush();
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
        Rlgl.ColorMask(true, true, true, true);
        Rlgl.EnableColorBlend();
        Rlgl.SetBlendFactors(1, 0, 0x8006); // any other mode, so that the next one is really set
        Rlgl.SetBlendMode(BlendMode.Custom);
        Rlgl.SetBlendMode(BlendMode.Alpha);
    }

    void Free()
    {
        surface?.Dispose();
        surface = null;
        if (texture.Id != 0) Rlgl.UnloadTexture(texture.Id);
        texture = default;
    }
}
