/*
 * Holds saved records by key and remembers what a transaction does to them. Create and Remove
 * change the dictionary at once and note the step; changed records are gathered through
 * OnChildChanged. At a commit RecordChangeSet reports all this, and FlushAndClearModifications
 * notifies and forgets it, so recording has to come first. Deserialize fills the dictionary
 * without noting any step. UdRepo wraps such a dictionary in a record.
 */
using System.Collections;
using System.Diagnostics.CodeAnalysis;
using MessagePack;

namespace Grellix.Framework;

/// <summary>Saved records by key, in the order in which they were added. Every read is tracked, enumerating too.</summary>
public sealed class UdDict<T>(UdArgs args, Func<UdArgs, T> factory) : UdObjectBase(args), IEnumerable<T>
    where T : UdObjectBase
{
    readonly OrderedDictionary<string, T> value = [];
    /// <summary>
    /// The record last removed under each key, kept until the flush because a change set needs the
    /// record itself to find its path.
    /// </summary>
    readonly Dictionary<string, T> removedItems = [];
    readonly List<(bool IsRemoval, string Key)> modifications = [];

    /// <summary>Records with changes, so that a commit needn't ask all of them.</summary>
    readonly List<T> changedItems = [];
    Comparison<T>? byPlace;

    public int Count
    {
        get
        {
            Track();
            return value.Count;
        }
    }

    public T this[string key] => Get(key);

    public bool ContainsKey(string key) => TryGetValue(key, out _);

    public bool Contains(T item) => ContainsKey(item.MyKey);

    public bool TryGetValue(string key, [MaybeNullWhen(false)] out T item)
    {
        // Tracked before the lookup, so that a miss counts as a read too.
        Track();
        return value.TryGetValue(key, out item);
    }

    public T Get(string key) =>
        TryGetValue(key, out var item) ? item : throw new KeyNotFoundException($"There is no '{key}' in '{MyParent?.MyKey}/{MyKey}'");

    /// <summary>A copy, so that records may be created and removed while it is walked.</summary>
    public List<string> Keys()
    {
        Track();
        return [.. value.Keys];
    }

    public T GetOrCreate(string key, out bool created)
    {
        // A transaction is needed only if the key is missing, as Create alone asserts one.
        created = !TryGetValue(key, out var item);
        return created ? Create(key) : item!;
    }

    public T Create(string key)
    {
        AssertTransactionActive();
        // Asks the inner dictionary, since ContainsKey would track a read. It throws before
        // anything has changed.
        if (value.ContainsKey(key)) throw new ArgumentException("item with same key already exist", nameof(key));

        var item = AddNew(key);
        modifications.Add((false, key));
        removedItems.Remove(key);
        MarkChanged();
        return item;
    }

    /// <summary>The record stays readable for whoever holds it.</summary>
    public bool Remove(string key)
    {
        AssertTransactionActive();
        if (!value.Remove(key, out var item)) return false;

        modifications.Add((true, key));
        removedItems[key] = item;
        MarkChanged();
        return true;
    }

    public bool Remove(T item) => Remove(item.MyKey);

    public OrderedDictionary<string, T>.ValueCollection.Enumerator GetEnumerator()
    {
        // Tracks at once, not at the first step. Adding or removing records during the walk makes
        // the enumerator throw; walk Keys() for that.
        Track();
        return value.Values.GetEnumerator();
    }

    IEnumerator<T> IEnumerable<T>.GetEnumerator() => GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    public override void Serialize(ref MessagePackWriter writer, MessagePackSerializerOptions options)
    {
        writer.WriteMapHeader(value.Count);
        foreach (var (key, item) in value)
        {
            writer.Write(key);
            item.Serialize(ref writer, options);
        }
    }

    public override void Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options)
    {
        options.Security.DepthStep(ref reader);
        for (var left = reader.ReadMapHeader(); left > 0; left--)
        {
            var key = SavedForms.ReadKey(ref reader);
            // Merges: a record that exists is filled in place, and one that the input doesn't name
            // stays. With nil as content, a new record keeps what the factory gave it.
            if (!value.TryGetValue(key, out var item)) item = AddNew(key);
            if (!reader.TryReadNil()) item.Deserialize(ref reader, options);
        }

        reader.Depth--;
    }

    protected internal override void AddChild(string key, UdObjectBase child)
    {
    }

    private protected override void OnChildChanged(UdObjectBase child) => changedItems.Add((T)child);

    protected override void RecordChangeSet(UdDataChangeSet changeSet)
    {
        foreach (var (isRemoval, key) in modifications)
        {
            // Steps are checked against the final state. Create then Remove of "a" gives only a
            // deletion; Remove then Create gives only an update, because Create took "a" out of
            // removedItems.
            if (isRemoval)
            {
                if (removedItems.TryGetValue(key, out var removed)) changeSet.Delete(removed);
            }
            else if (value.TryGetValue(key, out var added)) changeSet.Update(added);
        }

        SortChangedItems();
        foreach (var item in changedItems)
            if (IsLive(item)) item.RecordChanges(changeSet);
    }

    protected override void FlushAndClearModifications()
    {
        SortChangedItems();
        if (modifications.Count > 0)
        {
            // Emptied before the notification, so that whatever it sets off finds no old steps.
            removedItems.Clear();
            modifications.Clear();
            NotifySelfChanged();
        }

        foreach (var item in changedItems)
            if (IsLive(item)) item.FlushChanges();
        changedItems.Clear();
    }

    T AddNew(string key)
    {
        T item;
        // Untracked, or reads inside the factory would count as reads by whoever asked for the
        // record. No step is noted here; Create does that itself.
        using (Reactive.Untracked()) item = factory(new UdArgs(this, key));
        value.Add(key, item);
        return item;
    }

    void SortChangedItems()
    {
        // Changes go out in the dictionary's order, not in that of the edits. Removed records get
        // index -1 and come first, where IsLive drops them.
        if (changedItems.Count > 1) changedItems.Sort(byPlace ??= (one, other) => value.IndexOf(one.MyKey).CompareTo(value.IndexOf(other.MyKey)));
    }

    /// <summary>
    /// The key alone isn't enough: after Remove and Create of "a", the old record may still be
    /// among the changed ones, under the key of the new.
    /// </summary>
    bool IsLive(T item) => value.TryGetValue(item.MyKey, out var live) && ReferenceEquals(live, item);
}

/// <summary>A saved record around records by key. Derived ones may have further children.</summary>
public class UdRepo<TData> : UdObject where TData : UdObject
{
    public readonly UdDict<TData> Lookup;

    /// <summary>
    /// The records hang below the child "list", so that key is part of their paths in a change set.
    /// </summary>
    public UdRepo(UdArgs args, Func<UdArgs, TData> factory) : base(args) => Lookup = new UdDict<TData>(Child("list"), factory);

    public TData Get(string key) => Lookup.Get(key);
}
