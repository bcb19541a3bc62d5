/*
 * Lists the views, saves a picture of one, or opens a window with it, depending on the arguments.
 * Assets are opened before all of these, and the localizations are set before a view is shown.
 * What is shown hangs on a lifetime, and ending that makes room for showing it anew. The exit code
 * is 0, or 1 if the view or a screen is missing.
 */
using System.Numerics;
using Grellix.Engine.Desktop;
using Grellix.Framework;
using SkiaSharp;

namespace Grellix.Playtest;

/// <summary>Shows one view with its preview values, and draws it anew whenever a template is saved.</summary>
static class ViewViewer
{
    static readonly Color meadow = new(0.56f, 0.82f, 0.51f);

    /// <param name="name">See <see cref="ViewPreview.Show"/>. Without one, all views are listed.</param>
    /// <param name="picture">Saves it in a file instead of opening a window.</param>
    public static int Run(string? name, string? picture)
    {
        GC.KeepAlive(typeof(Game.UiConstants)); // its assembly holds the views
        Assets.Open(Assets.HomeFolder);
        if (name is null)
        {
            foreach (var (view, templates) in ViewPreview.All)
                Console.WriteLine($"{(templates.Length > 0 ? "drawn   " : "fallback")}  {view}  {string.Join(", ", templates)}");
            return 0;
        }

        LocalizationService.Configure(Assets.Find<LocalizationPage>("Localizations").Select(Assets.Load<LocalizationPage>));
        var lifetime = new LifetimeController();
        if (!ViewPreview.Show(name, lifetime.Lifetime))
        {
            Console.Error.WriteLine($"There is neither a template nor a view '{name}'");
            return 1;
        }

        if (picture is not null)
        {
            Save(picture);
            return 0;
        }

        // Asked only after the picture is dealt with, so saving one needs no screen.
        var graphics = GraphicsCheck.Start().GetAwaiter().GetResult();
        if (graphics == Graphics.None)
        {
            Console.Error.WriteLine("There is no screen to show it on. --picture FILE saves a picture instead.");
            return 1;
        }

        using var window = new GameWindow($"{Host.Product} · {name}", new Vector2(540, 960), graphics);
        new SceneObject("Meadow").Add<Camera>(static camera => camera.background = meadow);
        Frame.On(FrameStep.Tasks, Lifetime.Eternal, () =>
        {
            // Runs as a task of the frame and does nothing until a template has changed. The old
            // lifetime ends before the view is shown again, and the captured variable takes the
            // new one, so the next change ends the latest showing.
            if (!Engine.Templates.ViewTemplate.ReloadChanged()) return;
            lifetime.End();
            lifetime = new LifetimeController();
            ViewPreview.Show(name, lifetime.Lifetime);
        });
        window.Run();
        return 0;
    }

    static void Save(string picture)
    {
        using var surface = SKSurface.Create(new SKImageInfo(540, 960));
        ScreenLayers.Resize(540, 960);
        // Sixty turns of 1/60 make one second of frame time before the one painting, after the
        // size is set.
        for (var i = 0; i < 60; i++) Frame.Turn(1 / 60.0);
        surface.Canvas.Clear(new SKColorF(meadow.R, meadow.G, meadow.B));
        ScreenLayers.Paint(surface.Canvas);
        using var data = surface.Snapshot().Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(picture, data.ToArray());
    }
}
