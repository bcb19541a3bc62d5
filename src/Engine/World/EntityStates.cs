namespace Grellix.Engine;

/// <summary>What a system knows of its entities beyond their components. It forgets all when it is disposed.</summary>
public abstract class EntityStates
{
    internal abstract void EndAll();
}

/// <summary>
/// A system's own record for each entity of a filter. Records survive their entity until the next <see cref="Process"/>,
/// so what belongs to a destroyed one can still be given back.
/// </summary>
public sealed class EntityStates<T> : EntityStates, IFilterFollower
{
    readonly Filter filter;
    readonly Func<Entity, T> enter;
    readonly Action<Entity, T>? exit;
    readonly SlotSet changed = new();
    readonly List<int> work = [];
    Entity[] entities = new Entity[8];
    T[] records = new T[8];
    int[] places = []; // by slot, one too high: 0 is nowhere
    bool follows;

    internal EntityStates(Filter filter, Func<Entity, T> enter, Action<Entity, T>? exit)
    {
        this.filter = filter;
        this.enter = enter;
        this.exit = exit;
    }

    public int Count { get; private set; }

    /// <summary>Ends the records of those that left or were destroyed, then makes those of the new ones. Who left and came back keeps its record.</summary>
    public void Process()
    {
        if (!follows)
        {
            follows = true;
            filter.Follow(this);
            foreach (var entity in filter) changed.Add(entity.Slot);
        }

        if (changed.Count + work.Count == 0) return;

        // What an error leaves undone is done next time, but not what caused it.
        changed.MoveTo(work);
        foreach (var slot in work)
            if (PlaceOf(slot) is >= 0 and var place && !filter.Contains(entities[place])) End(place);

        for (var i = 0; i < work.Count; i++)
        {
            var slot = work[i];
            if (slot < 0) continue;
            work[i] = -1;
            if (PlaceOf(slot) >= 0 || !filter.Contains(filter.EntityAt(slot))) continue;
            var entity = filter.EntityAt(slot);
            Add(entity, enter(entity));
        }

        work.Clear();
    }

    public bool Has(Entity entity) => PlaceOf(entity.Slot) is >= 0 and var place && entities[place] == entity;

    /// <summary>The record of an entity, to be written in place.</summary>
    public ref T this[Entity entity]
    {
        get
        {
            if (!Has(entity)) throw new InvalidOperationException($"{entity} has no {typeof(T).Name} here");
            return ref records[PlaceOf(entity.Slot)];
        }
    }

    public Enumerator GetEnumerator() => new(this);

    void IFilterFollower.Changed(int slot) => changed.Add(slot);

    internal override void EndAll()
    {
        if (!follows) return;
        follows = false;
        filter.Unfollow(this);
        changed.Clear();
        work.Clear();
        while (Count > 0)
        {
            try
            {
                End(Count - 1);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, $"A {typeof(T).Name} failed to end");
            }
        }
    }

    int PlaceOf(int slot) => (uint)slot < (uint)places.Length ? places[slot] - 1 : -1;

    void Add(Entity entity, T record)
    {
        if (Count == records.Length)
        {
            Array.Resize(ref records, Count * 2);
            Array.Resize(ref entities, Count * 2);
        }

        if (entity.Slot >= places.Length) Array.Resize(ref places, Math.Max(places.Length * 2, entity.Slot + 1));
        records[Count] = record;
        entities[Count] = entity;
        places[entity.Slot] = ++Count;
    }

    void End(int place)
    {
        var (entity, record) = (entities[place], records[place]);
        places[entity.Slot] = 0;
        if (place != --Count)
        {
            (entities[place], records[place]) = (entities[Count], records[Count]);
            places[entities[place].Slot] = place + 1;
        }

        (entities[Count], records[Count]) = (default, default!);
        exit?.Invoke(entity, record);
    }

    public readonly ref struct Entry(Entity entity, ref T record)
    {
        readonly ref T record = ref record;

        /// <summary>May have been destroyed since the last <see cref="Process"/>.</summary>
        public Entity Entity { get; } = entity;

        public ref T Record => ref record;
    }

    public struct Enumerator
    {
        readonly EntityStates<T> states;
        int index = -1;

        internal Enumerator(EntityStates<T> states) => this.states = states;

        public readonly Entry Current => new(states.entities[index], ref states.records[index]);

        public bool MoveNext() => ++index < states.Count;
    }
}
