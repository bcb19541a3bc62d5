using System.Numerics;
using Raylib_cs;
using SkiaSharp;

namespace Grellix.Engine.Desktop;

/// <summary>The window: shows the world with the interface over it, and turns the frames until the player closes it.</summary>
public sealed class GameWindow : IDisposable
{
    const float Shape = 9 / 16f;

    /// <summary>The last save and the cloud have so long.</summary>
    const int SecondsToEnd = 30;

    /// <summary>The pause between two pictures while frames are hurried.</summary>
    const double HurriedSeconds = 0.05;

    /// <summary>In a smaller window nobody could read anything.</summary>
    static readonly (int Width, int Height) least = (360, 640);

    readonly LifetimeController lifetime = new();
    readonly WorldRenderer world;
    readonly MemoryPicture memory = new();
    readonly PassingLight light = new();
    readonly InterfaceRenderer @interface;
    readonly WindowInput input;
    readonly bool hasCard;
    Vector2 size;
    bool isShown;
    double lastDrawn = double.NegativeInfinity;

    /// <param name="title">What stands above it.</param>
    /// <param name="size">In pixels. If none is given, it is upright and as high as the screen allows.</param>
    /// <param name="graphics">What <see cref="GraphicsCheck"/> has found.</param>
    public GameWindow(string title, Vector2? size, Graphics graphics)
    {
        if (graphics == Graphics.None) throw new InvalidOperationException("No window can be opened: this machine has no screen or no OpenGL 3.3");

        // Several samples a pixel are for graphics cards only. A minimised game must go on long enough to save.
        hasCard = graphics == Graphics.Card;
        if (!hasCard) GraphicsCheck.SpareProcessors();
        Raylib.SetConfigFlags(ConfigFlags.ResizableWindow | ConfigFlags.AlwaysRunWindow | ConfigFlags.HiddenWindow | (hasCard ? ConfigFlags.Msaa4xHint | ConfigFlags.VSyncHint : 0));
        GraphicsCheck.OpenWindow((int)(size?.X ?? 540), (int)(size?.Y ?? 960), title);
        Raylib.SetTraceLogLevel(TraceLogLevel.Warning);
        Raylib.SetWindowMinSize(least.Width, least.Height);
        if (size is null) FitToScreen();

        input = new WindowInput();
        Raylib.SetTraceLogLevel(TraceLogLevel.Error); // a missing sound device is no warning
        SoundDevice.Open(lifetime.Lifetime);
        Raylib.SetTraceLogLevel(TraceLogLevel.Warning);
        world = new WorldRenderer();
        @interface = new InterfaceRenderer(hasCard);
        FollowSize();
        Frame.On(FrameStep.Draw, lifetime.Lifetime, Draw);
    }

    /// <summary>Whether frames are shown. Who plays a script switches it off for the frames that nobody looks at.</summary>
    public bool IsDrawing { get; set; } = true;

    /// <summary>The player has closed the window, or the game wants to end.</summary>
    public bool IsClosing => WindowEvents.IsQuitRequested || Host.IsQuitting;

    public int DrawCallCount => world.CallCount;

    public int TriangleCount => world.TriangleCount;

    /// <summary>Shows a picture beside the title and in the lists of the system.</summary>
    public static unsafe void SetIcon(SKBitmap picture)
    {
        if (OperatingSystem.IsMacOS()) return; // there it belongs to the program's file

        var info = picture.Info.WithAlphaType(SKAlphaType.Unpremul);
        var pixels = new byte[info.BytesSize];
        fixed (byte* data = pixels)
        {
            picture.PeekPixels().ReadPixels(info, (nint)data, info.RowBytes);
            Raylib.SetWindowIcon(new Image { Data = data, Width = info.Width, Height = info.Height, Mipmaps = 1, Format = PixelFormat.UncompressedR8G8B8A8 });
        }
    }

    /// <summary>Until the player closes the window.</summary>
    public void Run()
    {
        while (!IsClosing || !MayClose())
        {
            ReadDevices();
            Frame.Turn();
        }

        IsDrawing = false;
        EndAnyway();
        WindowEvents.Quit();
    }

    /// <summary>It goes at once: what is still written needs no window, and takes its time on a busy machine. For a question it comes back.</summary>
    static bool MayClose()
    {
        Raylib.SetWindowState(ConfigFlags.HiddenWindow);
        if (WindowEvents.MayClose()) return true;
        Raylib.ClearWindowState(ConfigFlags.HiddenWindow);
        return false;
    }

    /// <summary>Turns one frame of this length.</summary>
    public void Turn(double seconds)
    {
        ReadDevices();
        Frame.Turn(seconds);
    }

    /// <summary>Saves what the window shows as a PNG file, with smooth edges on any machine.</summary>
    public void SavePicture(string file)
    {
        var (width, height) = ((int)size.X, (int)size.Y);
        using var large = DrawWorld(width * 2, height * 2);
        using var picture = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Opaque));
        using (var canvas = new SKCanvas(picture))
        {
            // The rows of OpenGL run upwards.
            canvas.Save();
            canvas.Translate(0, height);
            canvas.Scale(0.5f, -0.5f);
            using var image = SKImage.FromBitmap(large);
            canvas.DrawImage(image, 0, 0, new SKSamplingOptions(SKFilterMode.Linear));
            canvas.Restore();
            @interface.PaintInto(canvas);
        }

        if (System.IO.Path.GetDirectoryName(System.IO.Path.GetFullPath(file)) is { } folder) Directory.CreateDirectory(folder);
        using var stream = File.Create(file);
        picture.Encode(stream, SKEncodedImageFormat.Png, 100);
    }

    public void Dispose()
    {
        lifetime.End();
        @interface.Dispose();
        memory.Dispose();
        world.Dispose();
        Raylib.CloseWindow();
    }

    bool IsSeen => IsDrawing && !WindowEvents.IsPaused;

    /// <summary>Asks the devices without turning a frame. A script does so until what it has sent them is there.</summary>
    public void Poll()
    {
        input.Poll();
        HearClosing();
        FollowSize();
    }

    void ReadDevices()
    {
        if (!IsSeen)
        {
            Poll();
            return;
        }

        input.Read();
        FollowSize();
    }

    void Draw()
    {
        if (!IsSeen || (Frame.IsHurried && Clock.RealTime - lastDrawn < HurriedSeconds)) return;

        lastDrawn = Clock.RealTime;
        DrawOnce();
        if (isShown) return;
        Show();
        DrawOnce(); // what was drawn while it was hidden is lost, and the next frame may take long
    }

    void DrawOnce()
    {
        Raylib.BeginDrawing();
        var isCovered = Frame.IsHurried; // by the loading screen
        if (!hasCard) memory.Show(isCovered ? null : world, light, @interface, (int)size.X, (int)size.Y);
        else
        {
            if (isCovered) Raylib.ClearBackground(Raylib_cs.Color.Black);
            else
            {
                world.Draw((int)size.X, (int)size.Y);
                light.DrawOver((int)size.X, (int)size.Y);
            }

            @interface.Draw();
        }

        Raylib.EndDrawing();
        HearClosing();
    }

    /// <summary>A program that hung at its end would keep the saved game from the next one, and nobody would see it.</summary>
    static void EndAnyway() =>
        Task.Delay(TimeSpan.FromSeconds(SecondsToEnd)).ContinueWith(static _ => Environment.Exit(1), TaskScheduler.Default);

    /// <summary>The window system tells it until the next poll only, and a frame may have two.</summary>
    static void HearClosing()
    {
        if (Raylib.WindowShouldClose()) WindowEvents.RequestQuit();
    }

    /// <summary>The first frame that is drawn shows it by itself. Before that it would be a white box.</summary>
    public void Show()
    {
        if (isShown) return;
        isShown = true;
        Raylib.ClearWindowState(ConfigFlags.HiddenWindow);
    }

    /// <summary>The window system tells a new size only until the next poll, so it is compared.</summary>
    void FollowSize()
    {
        var now = new Vector2(Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        if (now == size || now.X <= 0 || now.Y <= 0) return; // a minimised one may have none

        size = now;
        RenderWorld.Current.PictureSize = size;
        @interface.Resize((int)size.X, (int)size.Y);
        if (hasCard) Frame.ScreenRate = Raylib.GetMonitorRefreshRate(Raylib.GetCurrentMonitor());
    }

    /// <summary>In the middle of the main screen, which needn't be the one on the left.</summary>
    static void FitToScreen()
    {
        const int main = 0;
        var screen = new Vector2(Raylib.GetMonitorWidth(main), Raylib.GetMonitorHeight(main));
        var height = MathF.Min(screen.Y * 0.92f, screen.X / Shape);
        var window = new Vector2(height * Shape, height);
        var place = Raylib.GetMonitorPosition(main) + (screen - window) / 2;
        Raylib.SetWindowSize((int)window.X, (int)window.Y);
        Raylib.SetWindowPosition((int)place.X, (int)place.Y);
    }

    /// <summary>What the cameras see now, without the interface. Its rows run upwards.</summary>
    public unsafe SKBitmap DrawWorld(int width, int height)
    {
        var target = Raylib.LoadRenderTexture(width, height);
        Rlgl.EnableFramebuffer(target.Id);
        RenderWorld.Current.PictureSize = new Vector2(width, height);
        world.Draw(width, height);
        light.DrawOver((int)size.X, (int)size.Y);
        RenderWorld.Current.PictureSize = size;
        Rlgl.DisableFramebuffer();
        Rlgl.Viewport(0, 0, (int)size.X, (int)size.Y);

        var bitmap = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Opaque));
        var pixels = Rlgl.ReadTexturePixels(target.Texture.Id, width, height, PixelFormat.UncompressedR8G8B8A8);
        Buffer.MemoryCopy(pixels, (void*)bitmap.GetPixels(), bitmap.ByteCount, width * height * 4L);
        Raylib.MemFree(pixels);
        Raylib.UnloadRenderTexture(target);
        return bitmap;
    }
}
