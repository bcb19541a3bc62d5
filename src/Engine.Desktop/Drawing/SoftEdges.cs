using Raylib_cs;

namespace Grellix.Engine.Desktop;

/// <summary>Draws the world with smooth edges where no graphics card does so. It costs a frame about a tenth.</summary>
sealed class SoftEdges : IDisposable
{
    readonly EdgeSmoother smoother = new();
    RenderTexture2D picture;
    uint[] drawn = [], lit = []; // in memory: there a whole picture is changed faster than by drawing it once more

    /// <summary>Draws into the window.</summary>
    public void Draw(WorldRenderer world, PassingLight light, int width, int height)
    {
        if (picture.Texture.Width != width || picture.Texture.Height != height)
        {
            Dispose();
            picture = Raylib.LoadRenderTexture(width, height);
            Gl.OrderAsWindow(picture.Texture.Id, width, height);
            (drawn, lit) = (new uint[width * height], new uint[width * height]);
        }

        Rlgl.EnableFramebuffer(picture.Id);
        world.Draw(width, height);
        Gl.Read(drawn, width, height);
        smoother.Smooth(drawn, (width, height));
        light.Change(drawn, lit, width, height);
        Gl.Write(picture.Texture.Id, lit, width, height);
        Gl.Show(picture.Id, width, height);
        Rlgl.Viewport(0, 0, width, height);
    }

    public void Dispose()
    {
        if (picture.Id != 0) Raylib.UnloadRenderTexture(picture);
        picture = default;
    }
}
