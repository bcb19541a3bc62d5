using System.Runtime.CompilerServices;

namespace Grellix.Engine;

/// <summary>A value worked out from others. It runs when it is read and something that it read last time has changed.</summary>
public sealed class Computed<T> : ReactiveReader, IReactive<T>, IKeptAlive, IDisposable
{
    readonly Lifetime lifetime;
    readonly Func<T> compute;
    readonly bool keepAlive;
    readonly string? name;
    readonly long number;
    T value = default!;
    long lastFrame;

    /// <summary>The last run gave a result, and it hasn't been invalidated.</summary>
    bool isValid;

    bool hasValue, isBusy, isInvalidated, isDormant, isQueued;

    /// <param name="lifetime">After its end the value holds no subscription and can't be read.</param>
    /// <param name="compute">Works the value out.</param>
    /// <param name="keepAlive">Also bring it up to date once per frame, though nobody reads it.</param>
    /// <param name="name">Names the value in errors.</param>
    public Computed(Lifetime lifetime, Func<T> compute, bool keepAlive = false, [CallerArgumentExpression(nameof(compute))] string? name = null)
    {
        this.lifetime = lifetime;
        this.compute = compute;
        this.keepAlive = keepAlive;
        this.name = name;
        number = Context.NextNumber();
        lifetime.Register(this);
        if (!lifetime.IsEnded) KeepAlive();
    }

    long IKeptAlive.Number => number;

    public T Value
    {
        get
        {
            if (!isValid || IsStale) BringUpToDate();
            Track();
            return value;
        }
    }

    /// <summary>Makes the value run at its next read, whatever it depends on.</summary>
    public void Invalidate()
    {
        isInvalidated = true;
        BecomeStale();
    }

    /// <summary>Runs now, though nothing has changed.</summary>
    public T Evaluate()
    {
        Invalidate();
        return Value;
    }

    /// <summary>Drops subscriptions and result until the next read. Until then it isn't kept alive either.</summary>
    public void Deactivate()
    {
        isDormant = true;
        Invalidate();
        Forget();
        value = default!;
    }

    internal override void Refresh()
    {
        if (isValid && !IsStale) return;
        if (isBusy) throw new InvalidOperationException($"The computed value '{Reactive.Shorten(name)}' reads itself");
        if (!RuntimeHelpers.TryEnsureSufficientExecutionStack()) throw new InvalidOperationException($"Too many values depend on each other, down to '{Reactive.Shorten(name)}'");

        Context.Enter();
        var mustRun = !isValid || isInvalidated;
        isBusy = true;
        isValid = false; // so that whoever reads it now comes back here and fails
        try
        {
            if (mustRun || SourcesChanged()) Run();
            else isValid = true;
        }
        finally
        {
            isBusy = false;
            if (lifetime.IsEnded) Forget();
            Context.Leave();
        }
    }

    void BringUpToDate()
    {
        try
        {
            Refresh();
        }
        finally
        {
            if (!isValid) Track(); // it failed, but a change of what was read must wake the reader nevertheless
        }
    }

    void Run()
    {
        ObjectDisposedException.ThrowIf(lifetime.IsEnded, this);
        BeginRun();
        isInvalidated = isDormant = false;
        var outer = Context.Reader;
        Context.Reader = this;
        try
        {
            var result = compute();
            var isSame = hasValue && Reactive.AreSame(value, result);
            isValid = true;
            if (isSame) return;
            value = result;
            hasValue = true;
            Version++;
        }
        finally
        {
            Context.Reader = outer;
            EndRun();
            if (!isValid)
            {
                hasValue = false;
                Version++;
            }
        }
    }

    private protected override void OnStale()
    {
        base.OnStale();
        KeepAlive();
    }

    void KeepAlive()
    {
        if (!keepAlive || isQueued) return;
        isQueued = true;
        Context.Enqueue(this);
    }

    bool IKeptAlive.Update(long frame)
    {
        var isNeeded = !isDormant && !lifetime.IsEnded && (!isValid || IsStale);
        if (isNeeded && lastFrame == frame) return false;
        isQueued = false;
        if (!isNeeded) return true;

        lastFrame = frame;
        try
        {
            Refresh();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"The computed value '{Reactive.Shorten(name)}' failed");
        }

        return true;
    }

    void IDisposable.Dispose() => Forget();

    void Forget()
    {
        DropSources();
        isValid = hasValue = false;
    }

    public override string ToString() => $"{Value}";
}
