namespace Grellix.Engine;

/// <summary>What can be read by computed values and reactions, and tells them once when it has changed.</summary>
/// <remarks>
/// A reader that has been told leaves the list of readers and comes back when it is up to date again. So a value that
/// changes each frame costs nothing for readers that nobody asks any more.
/// </remarks>
public abstract class ReactiveNode
{
    /// <summary>That of the thread on which it was made: nobody else may read it.</summary>
    private protected readonly ReactiveContext Context = ReactiveContext.Current;

    Reader[] readers = [];
    int readerCount;

    /// <summary>The last run that read this, so that a loop reading it again and again is counted once.</summary>
    internal long SeenInRun;

    /// <summary>Rises with each change of the value. Readers compare it with the one they saw.</summary>
    internal int Version { get; private protected set; }

    /// <summary>Something that was read may have changed, and the readers have been told. Always false for atoms.</summary>
    internal bool IsStale { get; private protected set; }

    /// <summary>Brings the value up to date, so that <see cref="Version"/> can be compared.</summary>
    internal virtual void Refresh()
    {
    }

    private protected void Track() => Context.Reader?.AddSource(this);

    /// <summary>The readers tell theirs when this call has ended, and not within it: a chain may be thousands of values long.</summary>
    internal void TellReaders()
    {
        if (readerCount == 0 || !Context.MayTell(this)) return;
        for (var node = this; node is not null; node = Context.NextToTell()) node.TellOwnReaders();
    }

    void TellOwnReaders()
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
    long run;

    /// <summary>How many of the sources the present run has read. The others are left from the run before.</summary>
    int readCount;

    internal void AddSource(ReactiveNode node)
    {
        if (node.SeenInRun == run) return;
        node.SeenInRun = run;

        // Most runs read the same as the one before. Then all is in its place already.
        var place = readCount++;
        if (place < sourceCount)
        {
            ref var known = ref Sources[place];
            if (known.Node == node)
            {
                known.SeenVersion = node.Version;
                if (known.Place < 0) Subscribe(place);
                return;
            }

            DropSources(place);
            readCount = place + 1;
        }

        if (sourceCount == Sources.Length) Array.Resize(ref Sources, Math.Max(4, sourceCount * 2));
        Sources[sourceCount] = new Source { Node = node, SeenVersion = node.Version, Place = -1 };
        Subscribe(sourceCount++);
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
        IsStale = false; // before asking: a source that changes meanwhile makes it stale again
        for (var i = 0; i < sourceCount; i++)
        {
            if (HasChanged(i)) return true;
            if (i < sourceCount && Sources[i].Place < 0) Subscribe(i); // its lifetime may have ended meanwhile
        }

        return false;
    }

    /// <summary>Takes whatever has changed as seen, without a run.</summary>
    private protected void AcceptSources()
    {
        for (var i = 0; i < sourceCount; i++) HasChanged(i);
        for (var i = 0; i < sourceCount; i++)
        {
            ref var source = ref Sources[i];
            source.SeenVersion = source.Node.Version;
            if (source.Place < 0) source.Place = source.Node.AddReader(this, i);
        }

        IsStale = false;
    }

    /// <summary>What is read from here on belongs to the next run.</summary>
    private protected void BeginRun()
    {
        readCount = 0;
        IsStale = false;
        run = Context.NextNumber();
    }

    /// <summary>Forgets what only the run before has read.</summary>
    private protected void EndRun() => DropSources(readCount);

    private protected void DropSources(int first = 0)
    {
        for (var i = first; i < sourceCount; i++)
            if (Sources[i].Place >= 0)
                Sources[i].Node.RemoveReader(Sources[i].Place);
        if (first < sourceCount) Array.Clear(Sources, first, sourceCount - first);
        sourceCount = readCount = Math.Min(first, sourceCount);
    }

    bool HasChanged(int source)
    {
        var node = Sources[source].Node;
        try
        {
            node.Refresh();
        }
        catch (Exception)
        {
            return true; // the run itself meets the failure and passes it on
        }

        return node.Version != Sources[source].SeenVersion;
    }

    void Subscribe(int source)
    {
        var node = Sources[source].Node;
        Sources[source].Place = node.AddReader(this, source);
        if (node.IsStale) node.TellReaders(); // it changed something that it had read itself
    }
}
