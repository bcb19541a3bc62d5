namespace Grellix.Engine;

/// <summary>The steps of one frame, in their order.</summary>
public enum FrameStep
{
    Input,
    Contacts,
    Posted,
    Clock,
    Events,
    Scripts,
    Systems,
    Motion,
    LateSystems,
    CleanupSystems,
    Tasks,
    Agents,
    Reactions,
    Interface,
    Draw,
}

/// <summary>Turns the program, one frame after the other. Tests turn it by hand.</summary>
public static class Frame
{
    public const int UsualRate = 60;

    /// <summary>Makes this thread the main one: `await` resumes here, and posts of other threads arrive here.</summary>
    /// <remarks>The program does this first of all. A test needs it only if other threads take part.</remarks>
    public static IDisposable TakeThread() => FrameLoop.Current.TakeThread();

    /// <summary>Frames per second at most, or 0 for as many as the machine can. Fewer while nobody plays.</summary>
    public static int Rate { get => FrameLoop.Nearest.Rate; set => FrameLoop.Nearest.Rate = Math.Max(0, value); }

    /// <summary>
    /// While something covers the world: frames follow each other at once, few are drawn, and of those only the interface.
    /// So work that is spread over many frames is soon done.
    /// </summary>
    public static bool IsHurried { get => FrameLoop.Nearest.IsHurried; set => FrameLoop.Nearest.IsHurried = value; }

    /// <summary>How often a second the screen takes a picture, if drawing waits for it, else 0. The window tells.</summary>
    /// <remarks>Each frame then lasts whole pictures: 60 a second on a screen that shows 75 would come at 37.</remarks>
    public static int ScreenRate { get => FrameLoop.Nearest.ScreenRate; set => FrameLoop.Nearest.ScreenRate = value; }

    /// <summary>Does the action in this step of every frame until the lifetime ends. A step that throws is logged, the others still run.</summary>
    public static void On(FrameStep step, Lifetime lifetime, Action action) => FrameLoop.Current.On(step, lifetime, action);

    /// <summary>Turns a frame as long as the last one really took. Waits first if that would be too soon for the <see cref="Rate"/>.</summary>
    public static void Turn() => FrameLoop.Current.Turn(null);

    /// <summary>Turns a frame by hand. All clocks, the real one too, move by these seconds.</summary>
    public static void Turn(double seconds) => FrameLoop.Current.Turn(seconds);

    /// <summary>Runs the action on the main thread, in order. Any thread may post, also before the first frame.</summary>
    public static void Post(Action action) => FrameLoop.Nearest.Post(action);
}
