using System.Numerics;
using SkiaSharp;

namespace Grellix.Game.Tests;

public class WindowSizeTests
{
    [Fact]
    public void After_each_change_of_size_the_picture_is_that_of_a_fresh_start() => WholeGame.Play([game =>
    {
        OpenDialog(game);
        foreach (var (width, height) in ((int, int)[])[(1920, 1080), (360, 640), (500, 640), (961, 959), (600, 1200)])
        {
            Resize(width, height);
            var changed = Paint(width, height);
            WholeGame.Play([other =>
            {
                Resize(width, height);
                OpenDialog(other);
                Assert.True(changed.AsSpan().SequenceEqual(Paint(width, height)), $"{width}x{height} looks different");
            }]);
        }
    }]);

    static void OpenDialog(WholeGame game)
    {
        for (var i = 0; i < 30; i++) Frame.Turn(1 / 60d);
        _ = NavigatorRoutes.PushSettingsMenu(game.App.FlowContext.RootNavigator);
        for (var i = 0; i < 60; i++) Frame.Turn(1 / 60d);
    }

    static void Resize(int width, int height)
    {
        RenderWorld.Current.PictureSize = new Vector2(width, height);
        ScreenLayers.Resize(width, height);
    }

    static byte[] Paint(int width, int height)
    {
        for (var i = 0; i < 3; i++) Frame.Turn(0); // the clock stands still, so nothing else moves
        using var picture = new SKBitmap(width, height);
        using var canvas = new SKCanvas(picture);
        ScreenLayers.Paint(canvas);
        return picture.Bytes;
    }
}
