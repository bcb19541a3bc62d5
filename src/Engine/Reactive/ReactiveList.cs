/*
 * Treats the whole list as one source: reading the count, an item or the enumerator subscribes the
 * running reader to changes anywhere in it.
 */
using System.Collections;

namespace Grellix.Engine;

/// <summary>A list whose readers are woken when it changes.</summary>
public sealed class ReactiveList<T> : ReactiveNode, IReadOnlyList<T>
{
    readonly List<T> items = [];

    public int Count
    {
        get
        {
            Track();
            return items.Count;
        }
    }

    public T this[int index]
    {
        get
        {
            // Noted before the access, so a reaction that fails on a bad index still wakes when
            // the list changes.
            Track();
            return items[index];
        }
    }

    public void Add(T item)
    {
        items.Add(item);
        Invalidate();
    }

    public bool Remove(T item)
    {
        if (!items.Remove(item)) return false;
        Invalidate();
        return true;
    }

    public void Clear()
    {
        if (items.Count == 0) return;
        items.Clear();
        Invalidate();
    }

    public void Invalidate()
    {
        // Without this step a woken reaction would find the version it saw and not run again.
        Version++;
        TellReaders();
    }

    public List<T>.Enumerator GetEnumerator()
    {
        Track();
        return items.GetEnumerator();
    }

    IEnumerator<T> IEnumerable<T>.GetEnumerator() => GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
