namespace Grellix.Engine;

/// <summary>Makes filters: <c>world.Filter.With&lt;A&gt;().Without&lt;B&gt;().Build()</c>.</summary>
public sealed class FilterBuilder
{
    readonly World world;
    readonly List<ComponentStore> with = [], without = [];

    internal FilterBuilder(World world) => this.world = world;

    public FilterBuilder With<T>() where T : struct => Name<T>(with);

    public FilterBuilder Without<T>() where T : struct => Name<T>(without);

    /// <summary>The same conditions give the same filter, so asking twice costs nothing later.</summary>
    public Filter Build() =>
        with.Count > 0 ? world.FindFilter(with, without) : throw new InvalidOperationException("A filter needs a component that its entities have");

    FilterBuilder Name<T>(List<ComponentStore> list) where T : struct
    {
        var store = world.Store<T>();
        if (!list.Contains(store)) list.Add(store);
        return this;
    }
}

/// <summary>The entities that carry a certain set of components, as of the last commit, without those destroyed since.</summary>
public sealed class Filter
{
    const int Hole = -1;

    readonly World world;
    readonly ComponentStore[] with, without;
    readonly SlotSet asked = new();
    readonly List<int> holes = [];
    IFilterFollower[] followers = [];
    int[] slots = new int[16];
    int[] places = []; // by slot, one too high: 0 is nowhere
    int used, layout;

    internal Filter(World world, List<ComponentStore> with, List<ComponentStore> without)
    {
        this.world = world;
        this.with = [.. with];
        this.without = [.. without];
        foreach (var store in with.Concat(without)) store.Join(this);
    }

    public int Count => used - holes.Count;

    public bool IsEmpty => Count == 0;

    /// <summary>How often a commit has looked at an entity for this filter.</summary>
    internal long Looks { get; private set; }

    public bool TryFirst(out Entity entity)
    {
        foreach (var first in this)
        {
            entity = first;
            return true;
        }

        entity = default;
        return false;
    }

    public bool Contains(Entity entity) => entity.IsAlive && HasPlace(entity.Slot);

    public Enumerator GetEnumerator() => new(this);

    internal bool IsMadeOf(List<ComponentStore> with, List<ComponentStore> without) =>
        this.with.Length == with.Count && this.without.Length == without.Count && !with.Except(this.with).Any() && !without.Except(this.without).Any();

    internal Entity EntityAt(int slot) => world.At(slot);

    internal void Follow(IFilterFollower follower) => followers = [.. followers, follower];

    internal void Unfollow(IFilterFollower follower) => followers = [.. followers.Where(other => other != follower)];

    /// <summary>An entity gained or lost a component that this filter names.</summary>
    internal void Ask(int slot)
    {
        if (asked.Count + holes.Count == 0) world.NeedsCommit(this);
        asked.Add(slot);
    }

    /// <summary>The entity is destroyed. Its place stays empty until the next commit, so that a walk under way goes on.</summary>
    internal void Forget(int slot)
    {
        if (!HasPlace(slot)) return;
        if (asked.Count + holes.Count == 0) world.NeedsCommit(this);
        Leave(slot);
    }

    internal void Commit()
    {
        foreach (var slot in asked.Items)
        {
            Looks++;
            var fits = Fits(slot);
            if (fits == HasPlace(slot)) continue;
            if (fits) Enter(slot);
            else Leave(slot);
        }

        asked.Clear();
        if (holes.Count > 0) CloseHoles();
    }

    internal void Fill(int slotCount)
    {
        for (var slot = 0; slot < slotCount; slot++)
            if (Fits(slot)) Enter(slot);
    }

    bool HasPlace(int slot) => (uint)slot < (uint)places.Length && places[slot] > 0;

    bool Fits(int slot)
    {
        foreach (var store in with)
            if (!store.Has(slot)) return false;
        foreach (var store in without)
            if (store.Has(slot)) return false;
        return true;
    }

    void Enter(int slot)
    {
        if (used == slots.Length) Array.Resize(ref slots, used * 2);
        if (slot >= places.Length) Array.Resize(ref places, Math.Max(world.Capacity, slot + 1));
        slots[used++] = slot;
        places[slot] = used;
        layout++;
        foreach (var follower in followers) follower.Changed(slot);
    }

    void Leave(int slot)
    {
        var place = places[slot] - 1;
        slots[place] = Hole;
        places[slot] = 0;
        holes.Add(place);
        foreach (var follower in followers) follower.Changed(slot);
    }

    void CloseHoles()
    {
        // From the end, so that the last entity is always a real one.
        holes.Sort();
        for (var i = holes.Count - 1; i >= 0; i--)
        {
            var place = holes[i];
            var last = slots[--used];
            if (place == used) continue;
            slots[place] = last;
            places[last] = place + 1;
        }

        holes.Clear();
        layout++;
    }

    public struct Enumerator
    {
        readonly Filter filter;
        readonly int layout;
        int index, slot;

        internal Enumerator(Filter filter)
        {
            this.filter = filter;
            layout = filter.layout;
            index = -1;
        }

        public readonly Entity Current => filter.world.At(slot);

        public bool MoveNext()
        {
            if (layout != filter.layout) throw new InvalidOperationException("The world was committed while a filter was walked");
            while (++index < filter.used)
            {
                slot = filter.slots[index];
                if (slot != Hole) return true;
            }

            return false;
        }
    }
}

interface IFilterFollower
{
    /// <summary>Whoever has this slot came or left.</summary>
    void Changed(int slot);
}

/// <summary>Slots, each once, in the order in which they came.</summary>
sealed class SlotSet
{
    readonly List<int> items = [];
    ulong[] bits = new ulong[4];

    public int Count => items.Count;

    public List<int> Items => items;

    public void Add(int slot)
    {
        if (slot >> 6 >= bits.Length) Array.Resize(ref bits, Math.Max(bits.Length * 2, (slot >> 6) + 1));
        ref var word = ref bits[slot >> 6];
        if ((word & (1UL << slot)) != 0) return;
        word |= 1UL << slot;
        items.Add(slot);
    }

    public void Clear()
    {
        foreach (var slot in items) bits[slot >> 6] = 0;
        items.Clear();
    }

    /// <summary>Hands the slots over to a list and starts anew.</summary>
    public void MoveTo(List<int> list)
    {
        list.AddRange(items);
        Clear();
    }
}
