namespace Grellix.Engine;

/// <summary>A value that can be read and followed, whoever makes it.</summary>
public interface IReactive<out T>
{
    T Value { get; }
}

/// <summary>A value that wakes its readers when it is set to a different one.</summary>
public sealed class Atom<T>(Lifetime lifetime, T value) : ReactiveNode, IReactive<T>
{
    T value = value;

    public Atom(T value) : this(Lifetime.Eternal, value)
    {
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
            if (Reactive.AreSame(this.value, value)) return;
            this.value = value;
            Invalidate();
        }
    }

    /// <summary>Counts as a change, for things that were changed in place.</summary>
    public void Invalidate()
    {
        ThrowIfEnded();
        Version++;
        TellReaders();
    }

    public override string ToString() => $"{value}";

    void ThrowIfEnded() => ObjectDisposedException.ThrowIf(lifetime.IsEnded, this);
}
