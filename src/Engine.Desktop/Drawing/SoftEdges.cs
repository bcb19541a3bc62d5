using Raylib_cs;

namespace Grellix.Engine.Desktop;

/// <summary>Draws the world with smooth edges where no graphics card does so. It costs a frame about a tenth.</summary>
sealed unsafe class SoftEdges : IDisposable
{
    readonly EdgeSmoother smoother = new();
    RenderTexture2D picture;

    /// <summary>Draws into the window.</summary>
    public void Draw(WorldRenderer world, PassingLight light, int width, int height)
    {
        if (picture.Texture.Width != width || picture.Texture.Height != height)
        {
            Dispose();
            picture = Raylib.LoadRenderTexture(width, height);
        }

        Rlgl.EnableFramebuffer(picture.Id);
        world.Draw(width, height);
        Rlgl.DisableFramebuffer();
        Rlgl.Viewport(0, 0, width, height);

        var (id, format) = (picture.Texture.Id, picture.Texture.Format);
        var pixels = Rlgl.ReadTexturePixels(id, width, height, format);
        smoother.Smooth(new Span<uint>(pixels, width * height), (width, height));
        Rlgl.UpdateTexture(id, 0, 0, width, height, format, pixels);
        Raylib.MemFree(pixels);

        Rlgl.DisableColorBlend(); // the picture's alpha only says what lives
        light.Draw(picture.Texture, width, height);
        Rlgl.DrawRenderBatchActive();
        Rlgl.EnableColorBlend();
    }

    public void Dispose()
    {
        if (picture.Id != 0) Raylib.UnloadRenderTexture(picture);
        picture = default;
    }
}
