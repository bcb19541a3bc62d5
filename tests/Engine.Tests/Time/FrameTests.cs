/*
 * Checks what one turn of the frame loop does: order of steps, clocks, pacing, time scale and
 * posted actions. Most tests run in OwnThread.Run and pass Frame.Turn the seconds a frame is to
 * have lasted, so long spans need no waiting; Turn without an argument measures real pacing. Clock
 * and scale are static and carry over from turn to turn, so the order of calls within a test
 * matters. The calculations in Clocks are checked with plain numbers and no frames.
 */
namespace Grellix.Engine.Tests;

public class FrameTests
{
    [Fact]
    public void Steps_run_in_order_whatever_fails_and_until_their_lifetime_ends() => OwnThread.Run(() =>
    {
        using var errors = new LoggedErrors();
        using var life = new LifetimeController();
        var done = "";
        // Registered against the expected order, so only the steps can produce "isd". The second
        // turn adds "id" because the lifetime of "s" has ended, and the throwing handler logs once
        // per turn without stopping the "s" behind it.
        Frame.On(FrameStep.Draw, Lifetime.Eternal, () => done += "d");
        Frame.On(FrameStep.Scripts, Lifetime.Eternal, () => throw new InvalidOperationException("broken"));
        Frame.On(FrameStep.Scripts, life.Lifetime, () => done += "s");
        Frame.On(FrameStep.Input, Lifetime.Eternal, () => done += "i");
        Frame.Turn(0.1);
        life.End();
        Frame.Turn(0.1);

        Assert.Equal("isdid", done);
        Assert.Equal(2, errors.All.Count);
    });

    [Fact]
    public void A_long_frame_carries_a_quarter_of_a_scaled_second() => OwnThread.Run(() =>
    {
        Frame.Turn(3);
        Assert.Equal((0.25f, 3f, 3.0), (Clock.DeltaTime, Clock.UnscaledDeltaTime, Clock.RealTime));
    });

    /// <summary>Otherwise animals would flee too late there.</summary>
    [Theory]
    [InlineData(0.02, 1), InlineData(0.1, 3), InlineData(0.2, 4), InlineData(0.45, 4), InlineData(5, 1)]
    public void Where_pictures_take_long_the_world_moves_in_several_steps(double seconds, int steps) => Assert.Equal(steps, Clocks.FramesFor(seconds));

    /// <summary>What only makes pictures finer follows this, so it must neither come and go nor rest after a single pause.</summary>
    [Fact]
    public void Frames_are_late_after_many_long_ones_and_until_they_are_clearly_faster() => OwnThread.Run(() =>
    {
        // State carries over between these calls: 0.06 is not late when coming from fast frames,
        // but still late after 0.075. Only the return to 1/60 clears it, and a single frame of 3
        // seconds does not set it.
        Assert.False(IsLateAfter(60, 1 / 60.0));
        Assert.False(IsLateAfter(1, 3));
        Assert.False(IsLateAfter(100, 0.06));
        Assert.True(IsLateAfter(100, 0.075));
        Assert.True(IsLateAfter(100, 0.06));
        Assert.False(IsLateAfter(100, 1 / 60.0));

        static bool IsLateAfter(int frames, double seconds)
        {
            for (var i = 0; i < frames; i++) Frame.Turn(seconds);
            return Clock.IsLate;
        }
    });

    [Fact]
    public void Frames_come_no_faster_than_their_rate() => OwnThread.Run(() =>
    {
        Frame.Rate = 50;
        Frame.Turn();
        var start = Clock.RealTime;
        for (var i = 0; i < 10; i++) Frame.Turn(); // the first has perhaps waited already, if the one before was slow
        // At 50 frames a second ten frames take 0.2 seconds; one may come without a wait, which
        // leaves 0.18, and the bound allows a little less.
        Assert.True(Clock.RealTime - start > 0.17);
    });

    /// <summary>A start has dozens of them.</summary>
    [Fact]
    public void Hurried_frames_follow_each_other_at_once() => OwnThread.Run(() =>
    {
        Frame.Rate = 1;
        Frame.IsHurried = true;
        Frame.Turn();
        var start = Clock.RealTime;
        for (var i = 0; i < 10; i++) Frame.Turn();
        // With waiting, ten frames at a rate of 1 would take nine seconds or more.
        Assert.True(Clock.RealTime - start < 5);
    });

    /// <summary>
    /// Resting caps the rate at 30 and leaves a lower 25 alone, but a rate of 0 rests at 30 too, so
    /// it does not count as the lower number.
    /// </summary>
    [Theory]
    [InlineData(60, 60, 30, 20)]
    [InlineData(25, 25, 25, 20)]
    [InlineData(0, 0, 30, 20)]
    public void Fewer_frames_are_turned_while_nobody_plays(int rate, int played, int resting, int minimised) => OwnThread.Run(() =>
    {
        Frame.Rate = rate;
        Assert.Equal(played, FrameLoop.Current.ChooseRate());
        Frame.Turn(61);
        Assert.Equal(resting, FrameLoop.Current.ChooseRate());
        Input.KeyDown(KeyCode.Left);
        // The key press counts once a turn has passed, even one of zero seconds.
        Frame.Turn(0);
        Assert.Equal(played, FrameLoop.Current.ChooseRate());
        Input.KeyUp(KeyCode.Left);
        WindowEvents.SetFocus(false);
        Frame.Turn(61);
        Assert.Equal(resting, FrameLoop.Current.ChooseRate());
        // Regaining focus restores the full rate without a turn or a key.
        WindowEvents.SetFocus(true);
        Assert.Equal(played, FrameLoop.Current.ChooseRate());
        WindowEvents.SetPaused(true);
        Assert.Equal(minimised, FrameLoop.Current.ChooseRate());
    });

    [Theory]
    [InlineData(60, 60, 1)]
    [InlineData(60, 75, 1)]
    [InlineData(60, 144, 2)]
    [InlineData(30, 60, 2)]
    public void Frames_last_whole_pictures_of_the_screen(int rate, int screenRate, int pictures)
    {
        // Starts as if a frame of the right length had just ended, so the first wait is already in
        // step.
        var (began, now) = (-(double)pictures / screenRate, 0.0);
        for (var frame = 1; frame < 100; frame++)
        {
            // A frame that is already due has a negative remainder and must begin now, not in the
            // past.
            began = now + Math.Max(0, Clocks.SecondsLeft(rate, screenRate, now - began));
            // Work takes 0.6 of a picture. For 60 on a 144 Hz screen the start must therefore fall
            // between 0.4 and 1.4 pictures after the last one, so that rounding up lands on the
            // second.
            var ready = began + 0.6 / screenRate;
            now = Math.Ceiling(ready * screenRate) / screenRate; // the screen takes it
            Assert.Equal(frame * pictures, now * screenRate, 0.001);
        }
    }

    [Fact]
    public void The_wall_clock_runs_on_from_where_it_was_set() => OwnThread.Run(() =>
    {
        Frame.Turn(0);
        var time = new DateTime(2031, 5, 1, 0, 0, 0, DateTimeKind.Utc);
        Clock.UtcNow = time;
        Frame.Turn(60);
        Assert.Equal(time.AddSeconds(60), Clock.UtcNow);
        // Equality of DateTime ignores the kind, so it needs its own check.
        Assert.Equal(DateTimeKind.Utc, Clock.UtcNow.Kind);
    });

    [Fact]
    public void Each_pause_counts_once_and_holds_until_its_own_name_resumes() => OwnThread.Run(() =>
    {
        TimeScale.Pause("menu");
        // A repeated name adds nothing: one Resume lifts both, and then only "ad" holds the scale
        // at 0.
        TimeScale.Pause("menu");
        TimeScale.Pause("ad");
        TimeScale.Resume("menu");
        Assert.Equal(0, TimeScale.Value);
        TimeScale.Resume("ad");
        Assert.Equal(1, TimeScale.Value);
    });

    [Fact]
    public void Slow_motion_runs_on_real_time_and_a_new_pause_ends_it() => OwnThread.Run(() =>
    {
        TimeScale.Pause("menu");
        // Started under a pause, it does not use up its second: half a second after the resume the
        // scale is 0.5, and it reaches 1 after another half.
        var first = TimeScale.SlowMotion(1);
        Frame.Turn(0.5);
        Assert.Equal(0, TimeScale.Value);
        TimeScale.Resume("menu");
        Frame.Turn(0.5);
        Assert.Equal(0.5f, TimeScale.Value);
        Frame.Turn(0.5);
        Assert.Equal(1, TimeScale.Value);
        Assert.True(first.Result);

        var second = TimeScale.SlowMotion(1);
        Frame.Turn(0.5);
        TimeScale.Pause("menu");
        TimeScale.Resume("menu");
        // The pause ended the slow motion for good, so the scale is 1 at once and the result below
        // is false.
        Assert.Equal(1, TimeScale.Value);
        Frame.Turn(0.1);
        Assert.False(second.Result);
    });

    [Fact]
    public void Posts_of_four_threads_arrive_on_the_main_thread_each_in_order() => OwnThread.Run(() =>
    {
        var arrived = new List<(int Thread, int Number)>();
        var main = Environment.CurrentManagedThreadId;
        var threads = Enumerable.Range(0, 4).Select(thread => new Thread(() =>
        {
            for (var i = 0; i < 1000; i++)
            {
                // The loop variable is shared by all closures of the loop, so each post needs its
                // own copy.
                var number = i;
                // The list has no lock; a post run on another thread is marked -1 and then missing
                // from the comparison below.
                Frame.Post(() => arrived.Add((Environment.CurrentManagedThreadId == main ? thread : -1, number)));
            }
        })).ToList();
        threads.ForEach(thread => thread.Start());
        while (threads.Any(thread => thread.IsAlive)) Frame.Turn(0);
        Frame.Turn(0);

        // Order is promised only within one thread; posts of different threads may mix freely.
        for (var thread = 0; thread < 4; thread++)
            Assert.Equal(Enumerable.Range(0, 1000), arrived.Where(one => one.Thread == thread).Select(one => one.Number));
    });
}
