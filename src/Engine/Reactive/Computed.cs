namespace Grellix.Engine;

/// <summary>A value worked out from others. It runs when it is read and something that it read last time has changed.</summary>
public sealed class Computed<T> : ReactiveReader, IReactive<T>, IKeptAlive, IDisposable
{
    readonly Lifetime lifetime;
    readonly Func<T> compute;
    readonly bool keepAlive;
    readonly long number;
    T value = default!;
    bool hasValue, mustRun = true;

    /// <param name="lifetime">After its end the value holds no subscription and can't be read.</param>
    /// <param name="compute">Works the value out.</param>
    /// <param name="keepAlive">Also bring it up to date once per frame, though nobody reads it.</param>
    /// <param name="name">Names the value in errors.</param>
    public Computed(Lifetime lifetime, Func<T> compute, bool keepAlive = false, string? name = null)
    {
        this.lifetime = lifetime;
        this.compute = compute;
        this.keepAlive = keepAlive;
        Name = name;
        number = ReactiveContext.Current.NextNumber();
        lifetime.Register(this);
        if (keepAlive && !lifetime.IsEnded) ReactiveContext.Current.Enqueue(this);
    }

    public string? Name { get; }

    long IKeptAlive.Number => number;

    public T Value
    {
        get
        {
            try
            {
                Refresh();
            }
            finally
            {
                Track(); // after a failure too: a change of what was read must wake the reader
                if (IsStale) TellReaders();
            }

            return value;
        }
    }

    /// <summary>Makes the value run at its next read, whatever it depends on.</summary>
    public void Invalidate()
    {
        mustRun = true;
        BecomeStale();
    }

    /// <summary>Runs now, though nothing has changed.</summary>
    public T Evaluate()
    {
        Invalidate();
        return Value;
    }

    /// <summary>Drops subscriptions and result until the next read.</summary>
    public void Deactivate()
    {
        DropSources();
        Invalidate();
        hasValue = false;
        value = default!;
    }

    internal override void Refresh()
    {
        ObjectDisposedException.ThrowIf(lifetime.IsEnded, this);
        if (IsRunning) throw new InvalidOperationException($"The computed value '{Name ?? compute.Method.ToString()}' reads itself");
        if (!IsStale && !mustRun) return;
        if (!mustRun && !SourcesChanged())
        {
            IsStale = false;
            return;
        }

        Run();
    }

    void Run()
    {
        T result;
        using (BeginRun())
        {
            mustRun = false;
            try
            {
                result = compute();
            }
            catch
            {
                // The failure isn't kept: the next read tries again.
                mustRun = true;
                hasValue = false;
                Version++;
                throw;
            }
            finally
            {
                if (lifetime.IsEnded) DropSources();
            }
        }

        if (hasValue && ReactiveEquality<T>.AreSame(value, result)) return;
        value = result;
        hasValue = true;
        Version++;
    }

    private protected override void OnStale()
    {
        base.OnStale();
        if (keepAlive) ReactiveContext.Current.Enqueue(this);
    }

    void IKeptAlive.Update()
    {
        if (lifetime.IsEnded || (!IsStale && !mustRun)) return;
        try
        {
            Refresh();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"The computed value '{Name ?? compute.Method.ToString()}' failed");
        }
    }

    void IDisposable.Dispose()
    {
        DropSources();
        IsStale = true;
        value = default!;
    }

    public override string ToString() => $"{Value}";
}
