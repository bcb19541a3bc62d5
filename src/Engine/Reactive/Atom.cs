namespace Grellix.Engine;

/// <summary>A value that can be read and followed, whoever makes it.</summary>
public interface IReactive<out T>
{
    T Value { get; }
}

/// <summary>For types whose own equality forgives a difference that readers must still hear of.</summary>
public interface IExactlyComparable<in T>
{
    bool IsExactly(T other);
}

static class ReactiveEquality<T>
{
    static readonly bool isExact = typeof(IExactlyComparable<T>).IsAssignableFrom(typeof(T));

    public static bool AreSame(T one, T other) =>
        isExact && one is not null ? ((IExactlyComparable<T>)one).IsExactly(other) : EqualityComparer<T>.Default.Equals(one, other);
}

/// <summary>A value that wakes its readers when it is set to a different one.</summary>
public sealed class Atom<T> : ReactiveNode, IReactive<T>
{
    readonly Lifetime lifetime;
    T value;

    public Atom(T value) : this(Lifetime.Eternal, value)
    {
    }

    public Atom(Lifetime lifetime, T value)
    {
        this.lifetime = lifetime;
        this.value = value;
    }

    public T Value
    {
        get
        {
            ThrowIfEnded();
            Track();
            return value;
        }
        set
        {
            ThrowIfEnded();
            if (ReactiveEquality<T>.AreSame(this.value, value)) return;
            this.value = value;
            Invalidate();
        }
    }

    /// <summary>Counts as a change, for things that were changed in place.</summary>
    public void Invalidate()
    {
        Version++;
        TellReaders();
    }

    public override string ToString() => $"{value}";

    void ThrowIfEnded() => ObjectDisposedException.ThrowIf(lifetime.IsEnded, this);
}
