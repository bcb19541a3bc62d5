namespace Grellix.Game;

/// <summary>Publishes records of one kind for a system, and uses them again. What is still published when its lifetime ends is withdrawn first.</summary>
public sealed class UiDataPublisher<TData> : IDisposable where TData : class, IUiDynamicData
{
    const int MostKept = 10_000;

    readonly UiDynamicContext context;
    readonly Func<Lifetime, TData> make;
    readonly LifetimeController lifetime = new();
    readonly Stack<TData> unused = new(10);
    readonly HashSet<TData> published = new(ReferenceEqualityComparer.Instance);

    /// <param name="context">Where the records go.</param>
    /// <param name="make">Makes a record that ends with this lifetime.</param>
    public UiDataPublisher(UiDynamicContext context, Func<Lifetime, TData> make)
    {
        this.context = context;
        this.make = make;
    }

    /// <summary>To be filled whole, since it may have served before, and then shown.</summary>
    public TData Take() => unused.TryPop(out var data) ? data : make(lifetime.Lifetime);

    public void Show(TData data)
    {
        context.Add(data);
        published.Add(data);
    }

    public void Withdraw(TData data)
    {
        if (!published.Remove(data)) throw new InvalidOperationException($"This {typeof(TData).Name} isn't shown");
        context.Remove(data);
        if (unused.Count < MostKept) unused.Push(data);
    }

    public void Dispose()
    {
        foreach (var data in published) context.Remove(data);
        published.Clear();
        unused.Clear();
        lifetime.End();
    }
}
