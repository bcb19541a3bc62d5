/*
 * Runs the frames of one thread. Turn waits for the chosen rate, asks the clocks how many frames
 * the passed time needs, runs the steps before Draw for each of them and Draw once at the end.
 * Actions join a step through On; Post and Resume fill two locked queues that the Posted and Tasks
 * steps empty. Current makes a thread's loop on first use, while Nearest also looks for the loop
 * of the thread that started the work or of the program, which TakeThread has set.
 */
namespace Grellix.Engine;

/// <summary>What turns on one thread: the steps of the frame, its clocks, and all that waits for them.</summary>
sealed class FrameLoop
{
    const int MostRounds = 100;

    /// <summary>Frames per second at most while nobody plays, and while nobody sees it either.</summary>
    const int RestingRate = 30, MinimisedRate = 20;

    /// <summary>Work goes on at once, and who only waits leaves the processor to others.</summary>
    const int HurriedRate = 1000;

    /// <summary>Whoever has touched nothing for so long doesn't play.</summary>
    const double SecondsUntilRest = 60;

    [ThreadStatic] static FrameLoop? current;
    static readonly AsyncLocal<FrameLoop?> starter = new();
    static FrameLoop? main;

    readonly List<Registration>[] steps = new List<Registration>[Enum.GetValues<FrameStep>().Length];
    readonly MainThreadContext context;
    readonly Lock gate = new();
    /// <summary>
    /// Each pair is swapped under the gate: callers fill the first list while this thread runs
    /// through the second, so actions run without the lock held and both lists are reused.
    /// </summary>
    List<Action> posted = [], running = [];
    List<Resumption> resumptions = [], resuming = [];
    double lastTouch;
    bool isTurning;

    static FrameLoop() => TaskScheduler.UnobservedTaskException += (_, failure) =>
    {
        failure.SetObserved();
        foreach (var exception in failure.Exception.InnerExceptions) Log.Exception(exception, "A task that nobody awaits failed");
    };

    FrameLoop()
    {
        context = new MainThreadContext(this);
        for (var i = 0; i < steps.Length; i++) steps[i] = [];
        On(FrameStep.Posted, Lifetime.Eternal, RunPosted);
        // Input, Contacts and Posted come before this step, so they still see the times of the
        // frame before.
        On(FrameStep.Clock, Lifetime.Eternal, Clock.Tick);
        On(FrameStep.Tasks, Lifetime.Eternal, Waits.Resume);
        // Registered after Waits.Resume, so whatever that queues here goes on in the same frame.
        On(FrameStep.Tasks, Lifetime.Eternal, ResumeTasks);
        On(FrameStep.Reactions, Lifetime.Eternal, Reactive.RunFrame);
        On(FrameStep.Interface, Lifetime.Eternal, static () => ViewUpdates.Current.Run());
    }

    public static FrameLoop Current => current ??= new FrameLoop();

    /// <summary>This thread's own, else that of the thread which started the work, else the program's.</summary>
    public static FrameLoop Nearest => current ?? starter.Value ?? main ?? Current;

    public Clocks Clock { get; } = new();

    public WaitList Waits { get; } = new();

    public int Rate { get; set; } = Frame.UsualRate;

    public int ScreenRate { get; set; }

    public bool IsHurried { get; set; }

    public bool IsQuitting { get; set; }

    public Storage Storage { get; set; } = new(null);

    public bool IsOnThisThread => current == this;

    public IDisposable TakeThread()
    {
        var outer = SynchronizationContext.Current;
        SynchronizationContext.SetSynchronizationContext(context);
        starter.Value = this;
        main ??= this;
        return new Taken(() =>
        {
            SynchronizationContext.SetSynchronizationContext(outer);
            starter.Value = null;
            if (main == this) main = null;
        });
    }

    public void On(FrameStep step, Lifetime lifetime, Action action)
    {
        if (lifetime.IsEnded) return;
        var registration = new Registration { Action = action };
        steps[(int)step].Add(registration);
        lifetime.Register(() => registration.Action = null);
    }

    public void Turn(double? seconds)
    {
        // Checked before the try, so a nested call that throws here doesn't clear the flag of the
        // outer turn.
        if (isTurning) throw new InvalidOperationException("A frame can't be turned within a frame");
        isTurning = true;
        var outer = SynchronizationContext.Current;
        if (outer != context) SynchronizationContext.SetSynchronizationContext(context);
        try
        {
            if (seconds is null && ChooseRate() is > 0 and var rate) Clock.WaitForFrame(rate, IsHurried ? 0 : ScreenRate);
            // A picture that took 0.1 seconds gives three frames of about 0.033 each, since 0.1 /
            // 0.04 is rounded up. A turn by hand is one frame.
            for (var frames = Clock.Begin(seconds); frames > 0; frames--)
            {
                Clock.FrameNumber++;
                for (var step = FrameStep.Input; step < FrameStep.Draw; step++) Do(step);
            }

            Do(FrameStep.Draw);
        }
        finally
        {
            isTurning = false;
            if (outer != context) SynchronizationContext.SetSynchronizationContext(outer);
        }
    }

    /// <summary>The rate for what the player does with the window right now.</summary>
    public int ChooseRate()
    {
        if (IsHurried) return HurriedRate;
        if (Input.IsAnythingHeld || !WindowEvents.HasFocus) lastTouch = Clock.UnscaledTime; // also who comes back has a minute
        var isPlayed = WindowEvents.HasFocus && Clock.UnscaledTime - lastTouch < SecondsUntilRest;
        int? most = WindowEvents.IsPaused ? MinimisedRate : isPlayed ? null : RestingRate;
        // Zero stands for no limit: at Rate 0 a played game gets 0 and Turn doesn't wait, while a
        // resting one gets 30. At Rate 24 resting changes nothing, as 24 is below 30.
        return Rate == 0 ? most ?? 0 : Math.Min(Rate, most ?? Rate);
    }

    public void Post(Action action)
    {
        lock (gate) posted.Add(action);
    }

    /// <summary>Goes on in the next task step.</summary>
    public void Resume(Resumption resumption)
    {
        lock (gate) resumptions.Add(resumption);
    }

    void Do(FrameStep step)
    {
        var registrations = steps[(int)step];
        // Counted beforehand, so an action registered during the step first runs the next time.
        // One whose lifetime ends before its turn is skipped, and its empty entry stays until the
        // loop is over so that no index shifts.
        var count = registrations.Count;
        var hasGaps = false;
        for (var i = 0; i < count; i++)
        {
            if (registrations[i].Action is { } action)
            {
                try
                {
                    action();
                }
                catch (Exception exception)
                {
                    Log.Exception(exception, $"Something failed in the frame's step {step}");
                }
            }
            else
            {
                hasGaps = true;
            }
        }

        if (hasGaps) registrations.RemoveAll(static registration => registration.Action is null);
    }

    void RunPosted()
    {
        // What these actions post lands in the other list and runs in the next frame.
        lock (gate) (posted, running) = (running, posted);
        foreach (var action in running)
        {
            try
            {
                action();
            }
            catch (Exception exception)
            {
                Log.Exception(exception, "A posted call failed");
            }
        }

        running.Clear();
    }

    /// <summary>Who is woken by another one goes on in the same frame, but not without end.</summary>
    void ResumeTasks()
    {
        // If A wakes B and B wakes C, they run in three rounds of one step. After 100 rounds the
        // rest stays queued for the next frame.
        for (var round = 0; round < MostRounds; round++)
        {
            lock (gate) (resumptions, resuming) = (resuming, resumptions);
            if (resuming.Count == 0) return;
            foreach (var resumption in resuming) resumption.Run();
            resuming.Clear();
        }
    }

    /// <summary>
    /// A class, so that the lifetime's callback can empty the same entry that the list holds.
    /// </summary>
    sealed class Registration
    {
        public Action? Action;
    }

    sealed class Taken(Action release) : IDisposable
    {
        public void Dispose() => release();
    }
}
