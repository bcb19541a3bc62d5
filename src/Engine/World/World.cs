namespace Grellix.Engine;

/// <summary>All entities of a place, what they carry, and the systems that move them.</summary>
public sealed class World : IDisposable
{
    [ThreadStatic] static World? current;

    readonly SystemSchedule schedule;
    readonly LifetimeController life = new();
    readonly List<ComponentStore> stores = [];
    readonly List<Filter> filters = [], changedFilters = [];
    readonly List<Entity> emptied = [];
    readonly Stack<int> freeSlots = [];
    readonly Dictionary<Type, EventStream> streams = [];
    readonly List<EventStream> turning = [], told = [];
    ComponentStore?[] storesByType = new ComponentStore?[64];
    int[] generations = new int[256], componentCounts = new int[256];
    int slotCount;

    public World() => schedule = new SystemSchedule(this);

    /// <summary>The world that turns with the frames: one per thread.</summary>
    public static World Default => current ??= TurnWithFrames(new World());

    /// <summary>Hears of a system that threw: the phase ("Update") and the exception. It is logged as well.</summary>
    public event Action<string, Exception>? Failed
    {
        add => schedule.Failed += value;
        remove => schedule.Failed -= value;
    }

    public int EntityCount => slotCount - freeSlots.Count;

    public Physics Physics { get; } = new();

    public Ground Ground { get; } = new();

    /// <summary>How often a commit has looked at an entity for some filter.</summary>
    internal long FilterLooks => filters.Sum(static filter => filter.Looks);

    internal int Capacity => generations.Length;

    /// <summary>Starts a new filter.</summary>
    public FilterBuilder Filter => new(this);

    /// <summary>An entity that is left without components is gone at the next commit.</summary>
    public Entity CreateEntity()
    {
        if (!freeSlots.TryPop(out var slot))
        {
            slot = slotCount++;
            if (slot == generations.Length)
            {
                Array.Resize(ref generations, slot * 2);
                Array.Resize(ref componentCounts, slot * 2);
            }
        }

        generations[slot]++;
        var entity = At(slot);
        emptied.Add(entity);
        return entity;
    }

    /// <summary>Brings all filters up to date. Happens before the first system and after each; between two passes that build on each other a system does it itself.</summary>
    public void Commit()
    {
        if (emptied.Count > 0)
        {
            foreach (var entity in emptied)
                if (IsAlive(entity) && componentCounts[entity.Slot] == 0) Destroy(entity);
            emptied.Clear();
        }

        if (changedFilters.Count == 0) return;
        foreach (var filter in changedFilters) filter.Commit();
        changedFilters.Clear();
    }

    public void PublishNextFrame<T>(in T data) where T : struct => Events<T>().Publish(data);

    public EventStream<T> Events<T>() where T : struct
    {
        if (!streams.TryGetValue(typeof(T), out var stream)) streams.Add(typeof(T), stream = new EventStream<T>(this));
        return (EventStream<T>)stream;
    }

    /// <summary>The <see cref="EventStream{T}"/> of a type known at run time.</summary>
    public EventStream Events(Type dataType) =>
        streams.GetValueOrDefault(dataType) ?? (EventStream)Generic(nameof(Events), dataType);

    public ComponentStore<T> Store<T>() where T : struct
    {
        var index = ComponentType<T>.Index;
        if (index < storesByType.Length && storesByType[index] is { } store) return (ComponentStore<T>)store;
        return AddStore<T>(index);
    }

    /// <summary>The <see cref="ComponentStore{T}"/> of a type known at run time.</summary>
    public ComponentStore Store(Type componentType) => (ComponentStore)Generic(nameof(Store), componentType);

    /// <summary>Makes a system findable by its exact class. That alone doesn't run it.</summary>
    public void Register(GameSystem system) => schedule.Register(system);

    public T System<T>() where T : GameSystem => (T)schedule.Find(typeof(T));

    public GameSystem System(Type systemClass) => schedule.Find(systemClass);

    /// <summary>Its systems wake in order and run from now on, after the groups with lower numbers.</summary>
    public void AddGroup(int order, SystemGroup group) => schedule.Add(order, group);

    /// <summary>Disposes the group's systems: ordinary ones, then late, then clean-up ones.</summary>
    public void RemoveGroup(SystemGroup group) => schedule.Remove(group);

    /// <summary>Makes last frame's events the current ones. The first thing of a frame, so scripts find filters up to date, too.</summary>
    public void TurnEvents()
    {
        Commit();
        told.Clear();
        told.AddRange(turning);
        turning.Clear();
        foreach (var stream in told)
            if (stream.Turn()) turning.Add(stream);

        told.Clear();
        told.AddRange(turning);
        foreach (var stream in told) stream.Tell();
    }

    /// <summary>Runs the ordinary systems of all groups.</summary>
    public void Update(float dt) => schedule.Update(dt);

    public void UpdateLate(float dt) => schedule.UpdateLate(dt);

    public void UpdateCleanup(float dt) => schedule.UpdateCleanup(dt);

    /// <summary>Takes all groups out, last one first, and destroys what is left.</summary>
    public void Dispose()
    {
        if (ReferenceEquals(current, this)) current = null;
        life.End();
        schedule.RemoveAll();
        for (var slot = 0; slot < slotCount; slot++)
            if (componentCounts[slot] > 0) Destroy(At(slot));
        Commit();
    }

    internal bool IsAlive(Entity entity) =>
        ReferenceEquals(entity.World, this) && generations[entity.Slot] == entity.Generation;

    internal Entity At(int slot) => new(this, slot, generations[slot]);

    internal void Destroy(Entity entity)
    {
        var slot = entity.Slot;
        generations[slot]++;
        for (var i = 0; componentCounts[slot] > 0; i++)
        {
            if (!stores[i].Has(slot)) continue;
            componentCounts[slot]--;
            stores[i].Drop(slot);
        }

        freeSlots.Push(slot);
    }

    internal void CountComponent(int slot, int change)
    {
        if ((componentCounts[slot] += change) == 0) emptied.Add(At(slot));
    }

    internal void NeedsCommit(Filter filter) => changedFilters.Add(filter);

    internal void NeedsTurn(EventStream stream) => turning.Add(stream);

    internal Filter FindFilter(List<ComponentStore> with, List<ComponentStore> without)
    {
        foreach (var filter in filters)
            if (filter.IsMadeOf(with, without)) return filter;

        var made = new Filter(this, with, without);
        made.Fill(slotCount);
        filters.Add(made);
        return made;
    }

    static World TurnWithFrames(World world)
    {
        var lifetime = world.life.Lifetime;
        Frame.On(FrameStep.Contacts, lifetime, world.Physics.FindContacts);
        Frame.On(FrameStep.Events, lifetime, world.TurnEvents);
        Frame.On(FrameStep.Systems, lifetime, () => world.Update(Clock.DeltaTime));
        Frame.On(FrameStep.LateSystems, lifetime, () => world.UpdateLate(Clock.DeltaTime));
        Frame.On(FrameStep.CleanupSystems, lifetime, () => world.UpdateCleanup(Clock.DeltaTime));
        Frame.On(FrameStep.Agents, lifetime, () => world.Ground.Turn(Clock.DeltaTime));
        return world;
    }

    ComponentStore<T> AddStore<T>(int index) where T : struct
    {
        if (index >= storesByType.Length) Array.Resize(ref storesByType, Math.Max(storesByType.Length * 2, index + 1));
        var store = new ComponentStore<T>(this);
        storesByType[index] = store;
        stores.Add(store);
        return store;
    }

    object Generic(string method, Type type) =>
        typeof(World).GetMethod(method, 1, [])!.MakeGenericMethod(type).Invoke(this, null)!;
}
