namespace Grellix.Framework;

/// <summary>Ties subscriptions to lifetimes. On an ended one nothing happens.</summary>
public static class LifetimeExtensions
{
    /// <summary>Opens now and closes at the end, also if the opening fails half-way.</summary>
    public static void Bracket(this Lifetime lifetime, Action opening, Action closing)
    {
        ArgumentNullException.ThrowIfNull(opening);
        ArgumentNullException.ThrowIfNull(closing);
        if (lifetime.IsEnded) return;
        lifetime.Register(closing);
        opening();
    }

    public static void Bracket<T>(this Lifetime lifetime, Action<T> opening, Action<T> closing, T state)
    {
        ArgumentNullException.ThrowIfNull(opening);
        ArgumentNullException.ThrowIfNull(closing);
        lifetime.Bracket(() => opening(state), () => closing(state));
    }

    /// <summary>Adds a handler to an event until the lifetime ends.</summary>
    public static void RegisterToEvent<T>(this Lifetime lifetime, Action<T> subscribe, Action<T> unsubscribe, T arg) =>
        lifetime.Bracket(subscribe, unsubscribe, arg);
}
