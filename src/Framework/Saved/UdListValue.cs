/*
 * Keeps an ordered list of values as one leaf of the saved tree. AsList tracks the reader and
 * serves the other tracked reads. Each write demands an open transaction first and marks the node
 * last, so one that throws in between leaves no mark. Loading swaps in a new list without either
 * step.
 */
using System.Collections;
using MessagePack;

namespace Grellix.Framework;

/// <summary>A saved list of values. Enumerating it isn't tracked; <see cref="Count"/>, <see cref="AsList"/> and an index are.</summary>
public sealed class UdListValue<T>(UdArgs args, List<T> initialValue) : UdLeaf(args), IReadOnlyList<T>
{
    List<T> value = initialValue;

    public int Count => AsList().Count;

    public T this[int index]
    {
        get => AsList()[index];
        set
        {
            AssertTransactionActive();
            // Replaces an existing item only: with 3 items, index 3 throws, and growing takes Add.
            this.value[index] = value;
            MarkChanged();
        }
    }

    /// <summary>
    /// Lets a record build the child straight from Child(key); each conversion makes a new node,
    /// which registers with its parent.
    /// </summary>
    public static implicit operator UdListValue<T>(UdArgs args) => new(args, []);

    /// <summary>The list itself. Whoever changes it calls <see cref="UdLeaf.Dirty"/> in the same transaction.</summary>
    public List<T> AsList()
    {
        Track();
        return value;
    }

    public bool Contains(T item) => AsList().Contains(item);

    public void Add(T item)
    {
        AssertTransactionActive();
        value.Add(item);
        MarkChanged();
    }

    public bool Remove(T item)
    {
        AssertTransactionActive();
        // Takes out the first equal item only: removing 3 from 3, 5, 3 leaves 5, 3.
        var wasThere = value.Remove(item);
        MarkChanged();
        return wasThere;
    }

    public void Clear()
    {
        AssertTransactionActive();
        value.Clear();
        MarkChanged();
    }

    public List<T>.Enumerator GetEnumerator() => value.GetEnumerator();

    IEnumerator<T> IEnumerable<T>.GetEnumerator() => GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    public override void Serialize(ref MessagePackWriter writer, MessagePackSerializerOptions options)
    {
        var formatter = options.Resolver.GetFormatterWithVerify<T>();
        writer.WriteArrayHeader(value.Count);
        foreach (var item in value) formatter.Serialize(ref writer, item, options);
    }

    public override void Deserialize(ref MessagePackReader reader, MessagePackSerializerOptions options)
    {
        value = [];
        // Nil reads as an empty list, not as the initial one.
        if (reader.TryReadNil()) return;

        var formatter = options.Resolver.GetFormatterWithVerify<T>();
        options.Security.DepthStep(ref reader);
        for (var left = reader.ReadArrayHeader(); left > 0; left--) value.Add(formatter.Deserialize(ref reader, options));
        reader.Depth--;
    }
}
