namespace Grellix.Engine;

/// <summary>Says how long something lives. Whoever holds the <see cref="LifetimeController"/> ends it.</summary>
public sealed class Lifetime
{
    // Actions, or whatever else must be released; nothing where an entry has gone before the end.
    readonly List<object?> entries = [];
    int gone;
    Lifetime? parent;
    int indexInParent;

    public static readonly Lifetime Eternal = new() { IsEternal = true };

    internal Lifetime()
    {
    }

    bool IsEternal { get; init; }

    public bool IsEnded { get; private set; }

    /// <summary>Runs the action when this lifetime ends, the last registered first. On an ended one nothing happens.</summary>
    public void Register(Action action) => Add(action);

    public void Register(IDisposable disposable) => Add(disposable);

    /// <summary>A lifetime that ends by itself or with this one, whichever comes first.</summary>
    public LifetimeController CreateNested()
    {
        var nested = new Lifetime();
        if (IsEnded) nested.End();
        else if (!IsEternal)
        {
            nested.parent = this;
            nested.indexInParent = entries.Count;
            entries.Add(nested);
        }

        return new LifetimeController(nested);
    }

    internal void Add(object entry)
    {
        if (!IsEnded && !IsEternal) entries.Add(entry);
    }

    internal void End()
    {
        if (IsEnded) return;
        IsEnded = true;
        parent?.Forget(indexInParent);
        parent = null;

        for (var i = entries.Count - 1; i >= 0; i--)
        {
            try
            {
                switch (entries[i])
                {
                    case Action action: action(); break;
                    case IDisposable disposable: disposable.Dispose(); break;
                    case Lifetime nested:
                        nested.parent = null;
                        nested.End();
                        break;
                }
            }
            catch (Exception exception)
            {
                Log.Exception(exception, "Something failed at the end of its lifetime");
            }
        }

        entries.Clear();
    }

    void Forget(int index)
    {
        if (IsEnded) return;
        entries[index] = null;
        if (++gone < 32 || gone * 2 < entries.Count) return;

        var kept = 0;
        for (var i = 0; i < entries.Count; i++)
        {
            if (entries[i] is not { } entry) continue;
            if (entry is Lifetime nested) nested.indexInParent = kept;
            entries[kept++] = entry;
        }

        entries.RemoveRange(kept, entries.Count - kept);
        gone = 0;
    }
}

/// <summary>Ends a <see cref="Lifetime"/>.</summary>
public sealed class LifetimeController : IDisposable
{
    public LifetimeController() : this(new Lifetime())
    {
    }

    internal LifetimeController(Lifetime lifetime) => Lifetime = lifetime;

    public Lifetime Lifetime { get; }

    public void End() => Lifetime.End();

    public void Dispose() => End();
}
