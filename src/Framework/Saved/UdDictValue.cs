/*
 * Keeps string-keyed values as one leaf of the saved tree. Tracked reads go through AsDictionary,
 * which registers the reader before handing out the dictionary. Writes check for an open
 * transaction, change the dictionary and then call MarkChanged, which marks the way to the root
 * for the commit and wakes the readers. Serialize and Deserialize use the field directly, so
 * loading needs no transaction and marks nothing.
 */
using System.Collections;
using System.Diagnostics.CodeAnalysis;
using MessagePack;

namespace Grellix.Framework;

/// <summary>Saved values by key. Enumerating them isn't tracked; all other reads are.</summary>
public sealed class UdDictValue<T>(UdArgs args, Dictionary<string, T> initialValue) : UdLeaf(args), IEnumerable<KeyValuePair<string, T>>
{
    Dictionary<string, T> value = initialValue;

    public int Count => AsDictionary().Count;

    public Dictionary<string, T>.KeyCollection Keys => AsDictionary().Keys;

    public Dictionary<string, T>.ValueCollection Values => AsDictionary().Values;

    public T this[string key]
    {
        get => AsDictionary()[key];
        set
        {
            AssertTransactionActive();
            this.value[key] = value;
            MarkChanged();
        }
    }

    public static implicit operator UdDictValue<T>(UdArgs args) => new(args, []);

    /// <summary>The dictionary itself. Whoever changes it calls <see cref="UdLeaf.Dirty"/> in the same transaction.</summary>
    public Dictionary<string, T> AsDictionary()
    {
        Track();
        return value;
    }

    public bool TryGetValue(string key, [MaybeNullWhen(false)] out T item) => AsDictionary().TryGetValue(key, out item);

    public bool ContainsKey(string key) => AsDictionary().ContainsKey(key);

    public bool ContainsValue(T item) => AsDictionary().ContainsValue(item);

    public void Add(string key, T item)
    {
        AssertTransactionActive();
        // A key that is already there throws here, before anything is marked; the indexer
        // overwrites instead.
        value.Add(key, item);
        MarkChanged();
    }

    public bool Remove(string key)
    {
        AssertTransactionActive();
        var wasThere = value.Remove(key);
        // Marks even when the key wasn't there, so such a transaction counts as written and can't
        // be cancelled.
        MarkChanged();
        return wasThere;
    }

    public void Clear()
    {
        AssertTransactionActive();
        value.Clear();
        MarkChanged();
    }

    public Dictionary<string, T>.Enumerator GetEnumerator() => value.GetEnumerator();

    IEnumerator<KeyValuePair<string, T>> IEnumerable<KeyValuePair<string, T>>.GetEnumerator() => GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    public override void Serialize(ref MessagePackWriter writer, MessagePackSerializerOptions options)
    {
        var formatter = options.Resolver.GetFormatterWithVerify<T>();
        writer.WriteMapHeader(value.Count);
        foreach (var (key, item) in value)
        {
            writer.Write(key);
            formatter.Serialize(ref writer, item, options);
        }
    }

    public override void Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options)
    {
        // A new dictionary replaces the initial values, so one taken from AsDictionary earlier is
        // cut off; nil leaves it empty.
        value = [];
        if (reader.TryReadNil()) return;

        var formatter = options.Resolver.GetFormatterWithVerify<T>();
        // Counts one nesting level and throws past the limit; the decrement at the end keeps
        // siblings from adding up.
        options.Security.DepthStep(ref reader);
        for (var left = reader.ReadMapHeader(); left > 0; left--)
            value[SavedForms.ReadKey(ref reader)] = formatter.Deserialize(ref reader, options);
        reader.Depth--;
    }
}
