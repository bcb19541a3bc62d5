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
    /// <summary>Does the action in this step of every frame until the lifetime ends. A step that throws is logged, the others still run.</summary>
    public static void On(FrameStep step, Lifetime lifetime, Action action) => throw new NotImplementedException();

    public static void Turn(double seconds) => throw new NotImplementedException();

    /// <summary>Runs the action on the main thread, in order. Any thread may post, also before the first frame.</summary>
    public static void Post(Action action) => throw new NotImplementedException();
}
