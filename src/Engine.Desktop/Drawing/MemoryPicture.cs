using System.Runtime.Intrinsics;
using Raylib_cs;

namespace Grellix.Engine.Desktop;

/// <summary>
/// What the window shows without a graphics card. The world gets its smooth edges, its clouds and the interface in memory:
/// there a whole picture is changed faster than by drawing over it. The window then only copies it.
/// </summary>
sealed class MemoryPicture : IDisposable
{
    readonly EdgeSmoother smoother = new();
    RenderTexture2D picture;
    uint[] drawn = [], shown = [];

    /// <param name="world">Nothing if the interface covers it.</param>
    /// <param name="light">Lies over it.</param>
    /// <param name="interface">Lies over both.</param>
    /// <param name="width">In pixels.</param>
    /// <param name="height">In pixels, too.</param>
    public void Show(WorldRenderer? world, PassingLight light, InterfaceRenderer @interface, int width, int height)
    {
        if (picture.Texture.Width != width || picture.Texture.Height != height)
        {
            Dispose();
            picture = Raylib.LoadRenderTexture(width, height);
            Gl.OrderAsWindow(picture.Texture.Id, width, height);
            (drawn, shown) = (new uint[width * height + PassingLight.AtOnce], new uint[width * height + PassingLight.AtOnce]);
        }

        if (world is null) shown.AsSpan().Fill(0xFF000000);
        else
        {
            Rlgl.EnableFramebuffer(picture.Id);
            world.Draw(width, height);
            Gl.Read(drawn, width, height);
            if (RenderWorld.Current.HasFineLight && !Clock.IsLate) smoother.Smooth(drawn, (width, height));
            light.Change(drawn, shown, width, height);
        }

        LayOver(@interface.Picture, shown);
        Gl.Write(picture.Texture.Id, shown, width, height);
        Gl.Show(picture.Id, width, height);
        Rlgl.Viewport(0, 0, width, height);
    }

    public void Dispose()
    {
        if (picture.Id != 0) Raylib.UnloadRenderTexture(picture);
        picture = default;
    }

    /// <summary>Eight pixels at a time, and two of their colours at once.</summary>
    /// <param name="over">Its colours are already multiplied with their alpha.</param>
    /// <param name="below">Takes the result.</param>
    static void LayOver(ReadOnlySpan<uint> over, Span<uint> below)
    {
        var two = Vector256.Create(0xFF00FFu);
        for (var x = 0; x <= over.Length - PassingLight.AtOnce; x += PassingLight.AtOnce)
        {
            var top = Vector256.Create(over[x..]);
            if (top == Vector256<uint>.Zero) continue;

            var alpha = top >> 24;
            alpha += alpha >> 7; // 256 covers all
            var left = Vector256.Create((ushort)256) - (alpha | alpha << 16).AsUInt16();
            var eight = Vector256.Create(below[x..]);
            var outer = ((eight & two).AsUInt16() * left).AsUInt32() >> 8 & two;
            var middle = ((eight >> 8 & two).AsUInt16() * left).AsUInt32() & ~two;
            (top + (outer | middle)).CopyTo(below[x..]);
        }
    }
}
