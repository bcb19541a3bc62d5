/*
 * Keeps the components of one struct type for a world's entities, in pages of 64 places found by
 * entity slot. A place carries its owner's generation, which lookups by entity compare, while a
 * bit per slot answers by slot alone. Adding or removing changes the place first, then the bit,
 * and then tells the joined filters; a removed component is disposed last. Drop goes the same way
 * by slot, without checking a generation.
 */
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

    /// <summary>
    /// Makes a new array, so a loop already running over the filters finishes on the former one.
    /// </summary>
    internal void Join(Filter filter) => filters = [.. filters, filter];

    /// <summary>
    /// The shift uses only the low six bits of the slot: slot 70 is bit 6 of word 1. The unsigned
    /// comparison also turns negative slots away.
    /// </summary>
    internal bool Has(int slot) => (uint)(slot >> 6) < (uint)present.Length && (present[slot >> 6] & (1UL << slot)) != 0;

    private protected void Mark(int slot)
    {
        // Slot 300 needs word 4, so four words become eight.
        if (slot >> 6 >= present.Length) Array.Resize(ref present, Math.Max(present.Length * 2, (slot >> 6) + 1));
        // Set before the filters are asked, so that Has already gives the new answer.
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

    /// <summary>
    /// Unlike Unmark it leaves the world's count alone, and the filters forget the slot instead of
    /// judging it anew.
    /// </summary>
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

    /// <summary>Stands for all pages that nobody needs yet.</summary>
    static readonly Place[] emptyPage = new Place[PageSize];

    // Pages never move, so a reference to a component stays good while others come and go.
    Place[][] pages = [];

    internal ComponentStore(World world) : base(world)
    {
    }

    /// <summary>
    /// False only for a living entity of this world without the component; a dead one throws.
    /// </summary>
    public bool Has(Entity entity)
    {
        if (Holds(PlaceOf(entity.Slot), entity)) return true;
        return world.IsAlive(entity) ? false : throw Missing(entity);
    }

    public ref T Get(Entity entity)
    {
        ref var place = ref PlaceOf(entity.Slot);
        if (!Holds(place, entity)) throw Missing(entity);
        return ref place.Component;
    }

    public bool TryGet(Entity entity, out T component)
    {
        ref var place = ref PlaceOf(entity.Slot);
        if (Holds(place, entity))
        {
            component = place.Component;
            return true;
        }

        component = default;
        // Reached only when nothing is held: false for a living entity, an exception for a dead
        // one.
        return Has(entity);
    }

    /// <summary>Adds the component or replaces it.</summary>
    public void Set(Entity entity, in T component = default)
    {
        if (Has(entity))
        {
            ref var held = ref PlaceOf(entity.Slot).Component;
            if (ComponentDisposal<T>.Dispose is null) held = component;
            else
            {
                var former = held;
                held = component;
                // Disposed only after the new value is in place.
                Release(ref former);
            }

            return;
        }

        var slot = entity.Slot;
        var page = slot >> PageBits;
        if (page >= pages.Length)
        {
            var used = pages.Length;
            Array.Resize(ref pages, Math.Max(used * 2, page + 1));
            // With the shared page in every gap, PlaceOf needs no null check.
            pages.AsSpan(used).Fill(emptyPage);
        }

        // The shared page must never receive a component, or it would show up in all unused pages.
        if (pages[page] == emptyPage) pages[page] = new Place[PageSize];
        // Looked up only now, as an earlier reference would still point into the shared page.
        PlaceOf(slot) = new Place { Generation = entity.Generation, Component = component };
        Mark(slot);
    }

    /// <summary>True when there was one.</summary>
    public bool Remove(Entity entity)
    {
        if (!Has(entity)) return false;

        var former = Clear(entity.Slot);
        Unmark(entity.Slot);
        Release(ref former);
        return true;
    }

    internal override void Drop(int slot)
    {
        var former = Clear(slot);
        UnmarkDestroyed(slot);
        Release(ref former);
    }

    T Clear(int slot)
    {
        ref var place = ref PlaceOf(slot);
        var former = place.Component;
        place = default;
        return former;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    ref Place PlaceOf(int slot)
    {
        var page = slot >> PageBits;
        return ref (page < pages.Length ? pages[page] : emptyPage)[slot & (PageSize - 1)];
    }

    /// <summary>One comparison says both that the entity is alive and that it has the component.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    bool Holds(in Place place, Entity entity) => place.Generation == entity.Generation && ReferenceEquals(entity.World, world);

    static void Release(ref T component)
    {
        // A failing Dispose is only logged, so the caller's removal or replacement still
        // completes.
        try
        {
            ComponentDisposal<T>.Dispose?.Invoke(ref component);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"A {typeof(T).Name} failed to end");
        }
    }

    InvalidOperationException Missing(Entity entity) =>
        new(world.IsAlive(entity) ? $"{entity} has no {typeof(T).Name}" : $"{entity} doesn't exist any more, so it has no {typeof(T).Name}");

    struct Place
    {
        /// <summary>That of the entity whose component stands here, else 0.</summary>
        public int Generation;
        public T Component;
    }
}

/// <summary>Calls a component's own <see cref="IDisposable.Dispose"/> without boxing it; nothing for those without.</summary>
static class ComponentDisposal<T> where T : struct
{
    public delegate void Action(ref T component);

    /// <summary>
    /// T lacks the IDisposable constraint that Call demands, so reflection closes the method, once
    /// per type.
    /// </summary>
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

    /// <summary>
    /// Atomic, as types may be initialised on different threads; the first gets 0.
    /// </summary>
    public static int Next() => Interlocked.Increment(ref count) - 1;
}

static class ComponentType<T>
{
    /// <summary>
    /// Depends on the order of initialisation, so it can differ between runs.
    /// </summary>
    public static readonly int Index = ComponentType.Next();
}
