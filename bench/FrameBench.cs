/*
 * Checks that frames with 1,000 waits or 1,000 tweens allocate nothing, nor does a short tween
 * from start to end. Run takes the frame thread first and turns the frames itself. Each part
 * clears up before the next, as leftover waits or tweens would count in its bytes.
 */
using System.Numerics;

namespace Grellix.Bench;

static class FrameBench
{
    public static void Run()
    {
        using var main = Frame.TakeThread();
        using var waits = new CancellationTokenSource();
        var woken = 0;
        // The remainder by 4 gives 250 of each kind of wait.
        for (var i = 0; i < 1000; i++) WaitAgainAndAgain(i).Forget();
        Measure.AtMost(0, Measure.Bytes(() => Frame.Turn(1 / 60.0)), "bytes a frame with 1,000 waits");
        Measure.AtMost(0, 1000 - woken, "of them never woken");
        waits.Cancel();
        Frame.Turn(0);

        var things = Enumerable.Range(0, 1000).Select(i => new SceneObject($"{i}").Transform).ToList();
        foreach (var thing in things) thing.MoveTo(Vector3.One, 0.5f).Loop(kind: LoopKind.Yoyo);
        Measure.AtMost(0, Measure.Bytes(() => Frame.Turn(1 / 60.0)), "bytes a frame with 1,000 tweens");
        Measure.AtMost(0, things.Count(static thing => thing.Position == default), "of them at a standstill");

        foreach (var thing in things) Tween.StopAll(thing);
        Measure.AtMost(0, Measure.Bytes(() =>
        {
            // Lasts 0.01 seconds, less than one turn of 1/60, so two turns see it end.
            things[0].ScaleTo(2, 0.01f);
            Frame.Turn(1 / 60.0);
            Frame.Turn(1 / 60.0);
        }), "bytes to start a tween and see it to its end");

        async Task WaitAgainAndAgain(int number)
        {
            for (var isFirst = true; ; isFirst = false)
            {
                var wait = (number % 4) switch
                {
                    0 => Wait.NextFrame(waits.Token),
                    1 => Wait.Seconds(0.05f, waits.Token),
                    2 => Wait.UnscaledSeconds(0.02f, waits.Token),
                    _ => Wait.Frames(3, waits.Token),
                };
                await wait;
                // Only the first waking counts, so woken can't pass 1,000 and hide a wait that
                // never ended.
                if (isFirst) woken++;
            }
        }
    }
}
