/*
 * Checks when the callbacks of flying currency icons are called, and that drawing many icons
 * allocates nothing once it has settled. Both tests start icons with CurrencyFeedbackUI.ShowAt and
 * move time on with Turn, one sixtieth of a second per frame.
 */
using System.Numerics;
using SkiaSharp;

namespace Grellix.Game.Tests;

public class CurrencyFeedbackTests
{
    [Fact]
    public void Batches_that_belong_together_are_done_with_the_last_of_them() => OwnThread.Run(() =>
    {
        Assets.Open(Assets.HomeFolder);
        List<string> done = [];
        // Without icons there is nothing to wait for: the callback comes within the call.
        Fly("none", 0, "a");
        Assert.Equal(["none"], done);

        Fly("first", 1, "task");
        Fly("forgotten", 1, "other");
        Turn(20);
        // Keys are compared without regard to case, so "first" now waits for these 500 icons too.
        Fly("second", 500, "TASK");
        // Takes the place of "forgotten", whose callback never comes.
        Fly("last", 1, "other", overwrites: true);
        Turn(25);
        Assert.Equal(["none"], done);
        Turn(100);
        // Sorted, so the order in which they ended doesn't matter.
        Assert.Equal(["first", "last", "none", "second"], done.Order());
        Assert.DoesNotContain(CurrencyFeedbackUI.Instance, ScreenLayers.All);

        void Fly(string name, int count, string key, bool overwrites = false) =>
            CurrencyFeedbackUI.ShowAt(null, new Vector2(100, 100), 0.6f, count, CurrencyKeys.Money, () => done.Add(name), overwrites, key);
    });

    [Fact]
    public void Many_icons_in_the_air_allocate_nothing() => OwnThread.Run(() =>
    {
        Assets.Open(Assets.HomeFolder);
        using var surface = SKSurface.Create(new SKImageInfo(540, 960));
        for (var i = 0; i < 4; i++) CurrencyFeedbackUI.ShowAt(null, new Vector2(100, 100), 3, 40, CurrencyKeys.Money, doneKey: $"{i}");
        Draw(150);
        // One of three rounds of ten frames must allocate 0 bytes.
        Assert.Contains(0, Enumerable.Range(0, 3).Select(_ => // a method that is compiled anew costs some bytes once
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            Draw(10);
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }));

        void Draw(int frames)
        {
            for (var i = 0; i < frames; i++)
            {
                Turn(1);
                ScreenLayers.Paint(surface.Canvas);
            }
        }
    });

    static void Turn(int frames)
    {
        for (var i = 0; i < frames; i++) Frame.Turn(1 / 60d);
    }
}
