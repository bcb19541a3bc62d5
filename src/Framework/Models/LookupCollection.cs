using System.Collections;
using System.Diagnostics.CodeAnalysis;

namespace Grellix.Framework;

/// <summary>A table whose type of definition doesn't matter.</summary>
public interface ILookupCollection
{
    Type ItemType { get; }

    /// <summary>All definitions, also those that can't be found because another one has the same key.</summary>
    IEnumerable<(string? Key, object Item)> AllItems { get; }
}

/// <summary>Definitions by key, in the order of their table.</summary>
public sealed class LookupCollection<T> : IEnumerable<KeyValuePair<string, T>>, ILookupCollection where T : class
{
    readonly Func<T, string?> keySelector;
    readonly OrderedDictionary<string, T> lookup;

    /// <summary>Of several items with one key the last is found by it. <see cref="Items"/> keeps them all.</summary>
    public LookupCollection(List<T> items, Func<T, string?> keySelector)
    {
        this.keySelector = keySelector;
        Items = items;
        lookup = new OrderedDictionary<string, T>(items.Count);
        foreach (var item in items)
        {
            if (keySelector(item) is not { } key) continue; // the rates table has rows without a key
            if (!lookup.TryAdd(key, item))
            {
                Log.Error($"Duplicate items for key '{key}'. One of the items will be ignored");
                lookup[key] = item;
            }
        }
    }

    public List<T> Items { get; }

    Type ILookupCollection.ItemType => typeof(T);

    IEnumerable<(string? Key, object Item)> ILookupCollection.AllItems => Items.Select(item => (keySelector(item), (object)item));

    public T Get(string key) =>
        TryGet(key, out var item) ? item : throw new InvalidOperationException($"No item with key '{key}' of type '{typeof(T).Name}'");

    public bool TryGet(string? key, [NotNullWhen(true)] out T? item)
    {
        item = null;
        return key is not null && lookup.TryGetValue(key, out item);
    }

    public IEnumerator<KeyValuePair<string, T>> GetEnumerator() => lookup.GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    internal string? GetKeyForItem(T item) => keySelector(item);
}
