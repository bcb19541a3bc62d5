using Raylib_cs;

namespace Grellix.Engine.Desktop;

/// <summary>Draws the world with soft edges where no graphics card does so. It costs a frame about a fifth.</summary>
sealed unsafe class SoftEdges : IDisposable
{
    Shader shader;
    RenderTexture2D picture;

    /// <summary>Draws into the window.</summary>
    public void Draw(WorldRenderer world, PassingLight light, int width, int height)
    {
        if (picture.Texture.Width != width || picture.Texture.Height != height) Prepare(width, height);

        Rlgl.EnableFramebuffer(picture.Id);
        world.Draw(width, height);
        Rlgl.DisableFramebuffer();
        Rlgl.Viewport(0, 0, width, height);

        Rlgl.DisableColorBlend();
        Raylib.BeginShaderMode(shader);
        light.Draw(picture.Texture, width, height);
        Raylib.EndShaderMode();
        Rlgl.EnableColorBlend();
    }

    public void Dispose()
    {
        if (picture.Id == 0) return;
        Raylib.UnloadRenderTexture(picture);
        Raylib.UnloadShader(shader);
    }

    void Prepare(int width, int height)
    {
        if (picture.Id != 0) Raylib.UnloadRenderTexture(picture);
        else
            fixed (byte* source = ShaderProgram.Source("softEdges.frag")) shader = Raylib.LoadShaderFromMemory(null, (sbyte*)source);
        picture = Raylib.LoadRenderTexture(width, height);
    }
}
