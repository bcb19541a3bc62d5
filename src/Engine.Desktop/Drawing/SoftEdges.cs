using Raylib_cs;

namespace Grellix.Engine.Desktop;

/// <summary>Draws the world with soft edges where no graphics card does so. It rests while frames come late.</summary>
sealed unsafe class SoftEdges : IDisposable
{
    /// <summary>Of a frame, on average. The game itself makes 30 a second when nobody touches it.</summary>
    const float LateSeconds = 1 / 26f;

    const double RestSeconds = 20;

    /// <summary>The newest frame counts so much in the average.</summary>
    const float Weight = 0.04f;

    Shader shader;
    RenderTexture2D picture;
    float frameSeconds;
    double restUntil = Clock.RealTime + RestSeconds; // the start has enough to do

    /// <summary>Asked once a frame.</summary>
    public bool HasTime()
    {
        frameSeconds += (Clock.UnscaledDeltaTime - frameSeconds) * Weight;
        if (Clock.RealTime < restUntil) return false;
        if (frameSeconds <= LateSeconds) return true;
        (frameSeconds, restUntil) = (0, Clock.RealTime + RestSeconds);
        return false;
    }

    /// <summary>Draws into the window.</summary>
    public void Draw(WorldRenderer world, int width, int height)
    {
        if (picture.Texture.Width != width || picture.Texture.Height != height) Prepare(width, height);

        Rlgl.EnableFramebuffer(picture.Id);
        world.Draw(width, height);
        Rlgl.DisableFramebuffer();
        Rlgl.Viewport(0, 0, width, height);

        Rlgl.DisableColorBlend();
        Raylib.BeginShaderMode(shader);
        Raylib.DrawTextureRec(picture.Texture, new Rectangle(0, 0, width, -height), default, Raylib_cs.Color.White); // the rows of OpenGL run upwards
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
