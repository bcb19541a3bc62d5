using System.Runtime.CompilerServices;

namespace Grellix.Engine;

/// <summary>Knows which entities carry the components of one type.</summary>
public abstract class ComponentStore
{
    private protected readonly World world;
    ulong[] present = new ulong[4];
    Filter[] filters = [];

    private protected ComponentStore(World world) => this.world = world;

    internal abstract void Drop(int slot);

    internal void Join(Filter filter) => filters = [.. filters, filter];

    internal bool Has(int slot) => (uint)(slot >> 6) < (uint)present.Length && (present[slot >> 6] & (1UL << slot)) != 0;

    private protected void Mark(int slot)
    {
        if (slot >> 6 >= present.Length) Array.Resize(ref present, Math.Max(present.Length * 2, (slot >> 6) + 1));
        present[slot >> 6] |= 1UL << slot;
        world.CountComponent(slot, 1);
        foreach (var filter in filters) filter.Ask(slot);
    }

    private protected void Unmark(int slot)
    {
        present[slot >> 6] &= ~(1UL << slot);
        world.CountComponent(slot, -1);
        foreach (var filter in filters) filter.Ask(slot);
    }

    private protected void UnmarkDestroyed(int slot)
    {
        present[slot >> 6] &= ~(1UL << slot);
        foreach (var filter in filters) filter.Forget(slot);
    }
}

/// <summary>The components of one type. Whoever touches many each frame holds the store instead of asking each entity.</summary>
public sealed class ComponentStore<T> : ComponentStore where T : struct
{
    const int PageBits = 6, PageSize = 1 << PageBits;

    // Pages never move, so a reference to a component stays good while others come and go.
    T[]?[] pages = new T[]?[4];

    internal ComponentStore(World world) : base(world)
    {
    }

    public bool Has(Entity entity)
    {
        if (!world.IsAlive(entity)) throw NoSuchEntity(entity);
        return Has(entity.Slot);
    }

    public ref T Get(Entity entity)
    {
        if (!world.IsAlive(entity)) throw NoSuchEntity(entity);
        if (!Has(entity.Slot)) throw new InvalidOperationException($"{entity} has no {typeof(T).Name}");
        return ref At(entity.Slot);
    }

    public bool TryGet(Entity entity, out T component)
    {
        var has = Has(entity);
        component = has ? At(entity.Slot) : default;
        return has;
    }

    /// <summary>Adds the component or replaces it.</summary>
    public void Set(Entity entity, in T component = default)
    {
        if (!world.IsAlive(entity)) throw NoSuchEntity(entity);

        var slot = entity.Slot;
        if (Has(slot))
        {
            ref var place = ref At(slot);
            if (ComponentDisposal<T>.Dispose is null) place = component;
            else
            {
                var former = place;
                place = component;
                Release(ref former);
            }

            return;
        }

        var page = slot >> PageBits;
        if (page >= pages.Length) Array.Resize(ref pages, Math.Max(pages.Length * 2, page + 1));
        (pages[page] ??= new T[PageSize])[slot & (PageSize - 1)] = component;
        Mark(slot);
    }

    /// <summary>True when there was one.</summary>
    public bool Remove(Entity entity)
    {
        if (!Has(entity)) return false;

        ref var place = ref At(entity.Slot);
        var former = place;
        place = default;
        Unmark(entity.Slot);
        Release(ref former);
        return true;
    }

    internal override void Drop(int slot)
    {
        ref var place = ref At(slot);
        var former = place;
        place = default;
        UnmarkDestroyed(slot);
        Release(ref former);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    ref T At(int slot) => ref pages[slot >> PageBits]![slot & (PageSize - 1)];

    static void Release(ref T component)
    {
        try
        {
            ComponentDisposal<T>.Dispose?.Invoke(ref component);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"A {typeof(T).Name} failed to end");
        }
    }

    static InvalidOperationException NoSuchEntity(Entity entity) =>
        new($"{entity} doesn't exist any more, so it has no {typeof(T).Name}");
}

/// <summary>Calls a component's own <see cref="IDisposable.Dispose"/> without boxing it; nothing for those without.</summary>
static class ComponentDisposal<T> where T : struct
{
    public delegate void Action(ref T component);

    public static readonly Action? Dispose = !typeof(IDisposable).IsAssignableFrom(typeof(T))
        ? null
        : typeof(ComponentDisposal).GetMethod(nameof(ComponentDisposal.Call))!.MakeGenericMethod(typeof(T)).CreateDelegate<Action>();
}

static class ComponentDisposal
{
    public static void Call<T>(ref T component) where T : struct, IDisposable => component.Dispose();
}

static class ComponentType
{
    static int count;

    public static int Next() => Interlocked.Increment(ref count) - 1;
}

static class ComponentType<T>
{
    public static readonly int Index = ComponentType.Next();
}
