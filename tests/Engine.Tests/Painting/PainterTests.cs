/*
 * Paints through ScreenLayers into memory and checks the resulting pixels and the bytes allocated.
 * A test wraps its painting in a Layer, which ScreenLayers calls back with a Painter. Painted
 * makes this round once for a fresh bitmap, while the allocation test adds its layer itself so
 * that it can paint the same one repeatedly. The layers are bound to life and ScreenLayers is
 * shared, so life must end after the painting and not before.
 */
using System.Numerics;
using SkiaSharp;

namespace Grellix.Engine.Tests;

public class PainterTests
{
    readonly LifetimeController life = new();

    [Fact]
    public void Pictures_are_tinted_filled_and_clipped() => OwnThread.Run(() =>
    {
        Pictures.Define("Test square", """<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 10 10"><rect width="10" height="10" fill="#fff"/></svg>""");
        using var picture = Painted(static painter =>
        {
            painter.Picture("Test square", SKRect.Create(0, 0, 100, 100), InterfaceColors.Alert, 0.5f);
            painter.Picture("Test square", SKRect.Create(100, 0, 100, 100), null, 0.25f, PictureFill.Around);
            using (painter.Clip(SKRect.Create(200, 0, 50, 100)))
            using (painter.Group(SKRect.Create(200, 0, 100, 100), 0.5f))
            {
                painter.Box(SKRect.Create(200, 0, 100, 100), Color.White);
                painter.Box(SKRect.Create(200, 0, 100, 100), Color.White);
            }
        });
        // At half, the tinted square shows at y 75 but not at y 25, so it fills from the bottom; a
        // quarter Around covers the upper right. The two white boxes lie on each other in a group
        // at half opacity and still give alpha 80, because the group is faded once as a whole. The
        // point at 275 lies outside the clip, which ends at 250.
        var places = new[] { (50, 25), (50, 75), (175, 25), (125, 75), (225, 50), (275, 50) };
        Assert.Equal(["#00000000", "#ffff6b6b", "#ffffffff", "#00000000", "#80ffffff", "#00000000"], places.Select(place => picture.GetPixel(place.Item1, place.Item2).ToString()));
    });

    [Fact]
    public void Painting_the_same_again_allocates_nothing() => OwnThread.Run(() =>
    {
        var look = new TextLook();
        using var number = new TextBlock(look);
        void Paint(Painter painter)
        {
            painter.Panel(SKRect.Create(10, 10, 300, 100), PanelLook.Pill);
            painter.Bar(SKRect.Create(10, 120, 300, 40), 0.4f, InterfaceColors.Progress);
            painter.Text("68 / 100", SKRect.Create(10, 120, 300, 40), look);
            Span<char> digits = stackalloc char[8];
            12345.TryFormat(digits, out var length);
            number.Set(digits[..length]);
            painter.Text(number, SKRect.Create(10, 10, 300, 100));
        }

        using var surface = SKSurface.Create(new SKImageInfo(400, 400));
        ScreenLayers.Add(new Layer(Paint), 0, life.Lifetime);
        // The first paintings may fill caches, so they are left out of the measurement.
        for (var i = 0; i < 3; i++) ScreenLayers.Paint(surface.Canvas);

        // Even an object of 24 bytes in each painting would come to 50 * 24 = 1200 bytes and fail.
        Assert.InRange(Allocated.By(() =>
        {
            for (var i = 0; i < 50; i++) ScreenLayers.Paint(surface.Canvas);
        }), 0, 1000); // one object a painting would be more
        life.End();
    });

    SKBitmap Painted(Action<Painter> paint)
    {
        ScreenLayers.Resize(1080, 1920);
        ScreenLayers.Add(new Layer(paint), 0, life.Lifetime);
        var bitmap = new SKBitmap(new SKImageInfo(400, 400));
        using var canvas = new SKCanvas(bitmap);
        ScreenLayers.Paint(canvas);
        life.End();
        return bitmap;
    }

    sealed class Layer(Action<Painter> paint) : ScreenLayer
    {
        public override bool HasChanged => true;

        public override void Paint(Painter painter) => paint(painter);
    }
}
