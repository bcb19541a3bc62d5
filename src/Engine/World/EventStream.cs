namespace Grellix.Engine;

/// <summary>The events of one type.</summary>
public abstract class EventStream
{
    private protected EventStream()
    {
    }

    internal abstract bool Turn();

    internal abstract void Tell();
}

/// <summary>What was published last frame, readable by everybody during this one, in order of publication.</summary>
public sealed class EventStream<T> : EventStream where T : struct
{
    readonly World world;
    T[] current = new T[4], next = new T[4];
    int currentCount, nextCount;
    (Lifetime Lifetime, Action<ReadOnlySpan<T>> Action)[] subscribers = []; // replaced, never changed

    internal EventStream(World world) => this.world = world;

    public ReadOnlySpan<T> Current => current.AsSpan(0, currentCount);

    public bool IsEmpty => currentCount == 0;

    public ReadOnlySpan<T>.Enumerator GetEnumerator() => Current.GetEnumerator();

    /// <summary>Called once at the start of each frame that has something to read.</summary>
    public void Subscribe(Lifetime lifetime, Action<ReadOnlySpan<T>> onBatch)
    {
        if (lifetime.IsEnded) return;
        subscribers = [.. subscribers, (lifetime, onBatch)];
        lifetime.Register(() => subscribers = [.. subscribers.Where(other => !other.Lifetime.IsEnded)]);
    }

    internal void Publish(in T data)
    {
        if (currentCount + nextCount == 0) world.NeedsTurn(this);
        if (nextCount == next.Length) Array.Resize(ref next, nextCount * 2);
        next[nextCount++] = data;
    }

    /// <summary>False when nothing is left to turn.</summary>
    internal override bool Turn()
    {
        Array.Clear(current, 0, currentCount);
        (current, next) = (next, current);
        (currentCount, nextCount) = (nextCount, 0);
        return currentCount > 0;
    }

    internal override void Tell()
    {
        foreach (var (lifetime, action) in subscribers)
        {
            if (lifetime.IsEnded) continue;
            try
            {
                action(Current);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, $"A listener to {typeof(T).Name} failed");
            }
        }
    }
}
