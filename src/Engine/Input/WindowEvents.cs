namespace Grellix.Engine;

/// <summary>What happens to the program's window. Minimised means paused, closed means quitting.</summary>
public static class WindowEvents
{
    [ThreadStatic] static State? state;

    static State Current => state ??= new State();

    public static bool HasFocus => Current.HasFocus;

    public static bool IsPaused => Current.IsPaused;

    /// <summary>The game wants to end. The window then closes after the frame, as if the player had closed it.</summary>
    public static bool IsQuitRequested => Current.IsQuitRequested;

    public static void OnFocus(Lifetime lifetime, Action<bool> action) => Listen(Current.FocusListeners, lifetime, action);

    public static void OnPaused(Lifetime lifetime, Action<bool> action) => Listen(Current.PauseListeners, lifetime, action);

    /// <summary>Asked before the window closes. Whoever says no keeps it open, and tells the player why.</summary>
    public static void OnClosing(Lifetime lifetime, Func<bool> mayClose)
    {
        if (lifetime.IsEnded) return;
        var listeners = Current.ClosingListeners;
        listeners.Add(mayClose);
        lifetime.Register(() => listeners.Remove(mayClose));
    }

    /// <summary>Called once, before the program ends.</summary>
    public static void OnQuitting(Lifetime lifetime, Action action) => Listen(Current.QuitListeners, lifetime, _ => action());

    public static void SetFocus(bool hasFocus)
    {
        if (Current.HasFocus == hasFocus) return;
        Current.HasFocus = hasFocus;
        Tell(Current.FocusListeners, hasFocus);
    }

    public static void SetPaused(bool isPaused)
    {
        if (Current.IsPaused == isPaused) return;
        Current.IsPaused = isPaused;
        Tell(Current.PauseListeners, isPaused);
    }

    public static void RequestQuit() => Current.IsQuitRequested = true;

    /// <summary>Whether a window that is to close may do so now. Otherwise the wish is forgotten.</summary>
    public static bool MayClose()
    {
        Current.IsQuitRequested = false;
        return Current.ClosingListeners.TrueForAll(static mayClose => mayClose());
    }

    /// <summary>Between two frames, when the window closes.</summary>
    public static void Quit()
    {
        if (Current.IsQuitting) return;
        Current.IsQuitting = true;
        Tell(Current.QuitListeners, true);
    }

    static void Listen(List<Action<bool>> listeners, Lifetime lifetime, Action<bool> action)
    {
        if (lifetime.IsEnded) return;
        listeners.Add(action);
        lifetime.Register(() => listeners.Remove(action));
    }

    static void Tell(List<Action<bool>> listeners, bool value)
    {
        foreach (var listener in listeners.ToArray())
        {
            try
            {
                listener(value);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, "A listener of the window failed");
            }
        }
    }

    sealed class State
    {
        public readonly List<Action<bool>> FocusListeners = [], PauseListeners = [], QuitListeners = [];
        public readonly List<Func<bool>> ClosingListeners = [];
        public bool HasFocus = true, IsPaused, IsQuitting, IsQuitRequested;
    }
}
