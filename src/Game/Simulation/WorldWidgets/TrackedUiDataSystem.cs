namespace Grellix.Game;

/// <summary>Shows a widget over each entity of a filter, as long as it is in there.</summary>
/// <param name="context">Where the records go.</param>
/// <param name="shown">Whose widgets are shown.</param>
/// <param name="make">Makes a record.</param>
public abstract class TrackedUiDataSystem<TData>(UiDynamicContext context, Filter shown, Func<Lifetime, TData> make) : GameSystem
    where TData : class, IUiDynamicData
{
    UiDataPublisher<TData>? publisher;
    EntityStates<TData>? records;

    public override void Wake()
    {
        publisher = new UiDataPublisher<TData>(context, make);
        records = EntityStates(shown, Show, (_, data) => publisher.Withdraw(data));
    }

    public override void Update(float dt)
    {
        records!.Process();
        foreach (var entry in records) Fill(entry.Entity, entry.Record);
    }

    public override void Dispose() => publisher?.Dispose();

    /// <summary>Each frame. Writes every field, also for what the entity lacks: the record may have served another one.</summary>
    protected abstract void Fill(Entity entity, TData data);

    TData Show(Entity entity)
    {
        var data = publisher!.Take();
        Fill(entity, data); // what kind of widget it becomes may depend on it
        publisher.Show(data);
        return data;
    }
}
