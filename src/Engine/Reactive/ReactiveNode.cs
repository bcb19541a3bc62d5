namespace Grellix.Engine;

/// <summary>What can be read by computed values and reactions, and tells them once when it has changed.</summary>
/// <remarks>
/// A reader that has been told leaves the list of readers and comes back when it is up to date again. So a value that
/// changes each frame costs nothing for readers that nobody asks any more.
/// </remarks>
public abstract class ReactiveNode
{
    Reader[] readers = [];
    int readerCount;

    /// <summary>Rises with each change of the value. Readers compare it with the one they saw.</summary>
    internal int Version { get; private protected set; }

    /// <summary>Brings the value up to date, so that <see cref="Version"/> can be compared.</summary>
    internal virtual void Refresh()
    {
    }

    private protected void Track() => ReactiveContext.Current.Reader?.AddSource(this);

    private protected void TellReaders()
    {
        while (readerCount > 0)
        {
            ref var last = ref readers[--readerCount];
            var (observer, source) = last;
            last = default;
            observer.Sources[source].Place = -1;
            observer.BecomeStale();
        }
    }

    internal int AddReader(ReactiveReader observer, int source)
    {
        if (readerCount == readers.Length) Array.Resize(ref readers, Math.Max(4, readerCount * 2));
        readers[readerCount] = new Reader(observer, source);
        return readerCount++;
    }

    internal void RemoveReader(int place)
    {
        var last = readers[--readerCount];
        readers[readerCount] = default;
        if (place == readerCount) return;
        readers[place] = last;
        last.Observer.Sources[last.Source].Place = place;
    }

    readonly record struct Reader(ReactiveReader Observer, int Source);
}

/// <summary>A node that reads others: a computed value or a reaction.</summary>
public abstract class ReactiveReader : ReactiveNode
{
    internal struct Source
    {
        public ReactiveNode Node;
        public int SeenVersion;

        /// <summary>Where this reader stands in the source's list, or -1.</summary>
        public int Place;
    }

    internal Source[] Sources = [];
    int sourceCount;

    private protected bool IsStale { get; set; } = true;

    private protected bool IsRunning { get; private set; }

    internal void AddSource(ReactiveNode node)
    {
        // Loops read the same value again and again: the last few are enough to catch nearly all of them.
        for (var i = sourceCount - 1; i >= 0 && i >= sourceCount - 4; i--)
            if (ReferenceEquals(Sources[i].Node, node) && Sources[i].SeenVersion == node.Version && Sources[i].Place >= 0)
                return;

        if (sourceCount == Sources.Length) Array.Resize(ref Sources, Math.Max(4, sourceCount * 2));
        ref var source = ref Sources[sourceCount];
        source.Node = node;
        source.SeenVersion = node.Version;
        source.Place = node.AddReader(this, sourceCount);
        sourceCount++;
    }

    internal void BecomeStale()
    {
        if (IsStale) return;
        IsStale = true;
        OnStale();
    }

    private protected virtual void OnStale() => TellReaders();

    /// <summary>Whether anything that the last run read has really changed. If not, this reader is up to date again.</summary>
    private protected bool SourcesChanged()
    {
        for (var i = 0; i < sourceCount; i++)
        {
            var node = Sources[i].Node;
            try
            {
                node.Refresh();
            }
            catch (Exception)
            {
                return true; // the run itself meets the failure and passes it on
            }

            if (node.Version != Sources[i].SeenVersion) return true;
        }

        for (var i = 0; i < sourceCount; i++)
            if (Sources[i].Place < 0)
                Sources[i].Place = Sources[i].Node.AddReader(this, i);
        return false;
    }

    private protected void DropSources()
    {
        for (var i = 0; i < sourceCount; i++)
            if (Sources[i].Place >= 0)
                Sources[i].Node.RemoveReader(Sources[i].Place);
        Array.Clear(Sources, 0, sourceCount);
        sourceCount = 0;
    }

    private protected RunScope BeginRun()
    {
        DropSources();
        IsStale = false; // what changes from here on, during the run too, makes it stale again
        IsRunning = true;
        var context = ReactiveContext.Current;
        var scope = new RunScope(this, context, context.Reader);
        context.Reader = this;
        context.Depth++;
        return scope;
    }

    private protected readonly ref struct RunScope(ReactiveReader reader, ReactiveContext context, ReactiveReader? outer)
    {
        public void Dispose()
        {
            context.Reader = outer;
            reader.IsRunning = false;
            context.Leave();
        }
    }
}
