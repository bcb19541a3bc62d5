namespace Grellix.Game;

/// <summary>Widgets that stay over their entities for a while. They go with the entity, too.</summary>
public sealed class TimedUiData<TData>(World world, UiDynamicContext context, Func<Lifetime, TData> make) : IDisposable
    where TData : class, IUiDynamicData
{
    readonly Filter shown = world.Filter.With<Component>().Build();
    readonly UiDataPublisher<TData> publisher = new(context, make);

    /// <summary>Taking it from the entity withdraws the record.</summary>
    struct Component(UiDataPublisher<TData> publisher, TData data) : IDisposable
    {
        public readonly TData Data = data;
        public float SecondsLeft;

        public readonly void Dispose() => publisher.Withdraw(Data);
    }

    public bool IsShown(Entity entity) => entity.Has<Component>();

    /// <summary>From now on the widget stays this long. The first time it is filled and shown.</summary>
    public void Show(Entity entity, float seconds, Action<Entity, TData> fill)
    {
        if (!entity.Has<Component>())
        {
            var data = publisher.Take();
            fill(entity, data);
            publisher.Show(data);
            entity.Set(new Component(publisher, data));
        }

        entity.Get<Component>().SecondsLeft = seconds;
    }

    /// <summary>Fills the records again and withdraws those whose time is over.</summary>
    /// <param name="dt">Seconds since the last time.</param>
    /// <param name="fill">Writes every field. False: the widget goes at once.</param>
    public void Update(float dt, Func<Entity, TData, bool> fill)
    {
        foreach (var entity in shown)
        {
            if (!entity.Has<Component>()) continue;
            ref var timed = ref entity.Get<Component>();
            timed.SecondsLeft -= dt;
            if (!fill(entity, timed.Data) || timed.SecondsLeft < 0) entity.Remove<Component>();
        }
    }

    public void Dispose()
    {
        world.Commit();
        foreach (var entity in shown) entity.Remove<Component>();
        publisher.Dispose();
    }
}
