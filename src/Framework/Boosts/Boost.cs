namespace Grellix.Framework;

/// <summary>How the modifiers combine: around a base value, or around no change at all.</summary>
public enum BoostOutputType
{
    Value = 0,
    Percent = 1,
}

/// <summary>One registered modifier.</summary>
/// <param name="BoostDef">Its formula.</param>
/// <param name="Ctx">The variables of the formula.</param>
/// <param name="Info">Where it comes from.</param>
/// <param name="Enabled">Switches it on and off; without one it is always on.</param>
public sealed record BoostData(BigDoubleBoostDef BoostDef, FormulaContext<BigDouble> Ctx, BoostInfo Info, IReactive<bool>? Enabled = null)
{
    public bool IsEnabled => Enabled is not { Value: false };
}

/// <summary>All modifiers of one parameter.</summary>
public sealed class Boost
{
    readonly List<BoostData> list = [];
    readonly Atom<int> version;
    BoostValue? primary;

    public Boost(Lifetime lifetime, BoostOutputType outputType)
    {
        Lifetime = lifetime;
        OutputType = outputType;
        version = new Atom<int>(lifetime, 0);
    }

    public Lifetime Lifetime { get; }

    public BoostOutputType OutputType { get; }

    /// <summary>Changes whenever a modifier comes or goes.</summary>
    public IReactive<int> Version => version;

    public IReadOnlyList<BoostData> List => list;

    /// <summary>The combined value of all modifiers.</summary>
    public BoostValue Primary => primary ??= new BoostValue(this, BoostValue.AllFilter);

    /// <summary>The modifier counts until the lifetime ends.</summary>
    public void Register(Lifetime lt, BoostData data)
    {
        if (lt.IsEnded) return;
        lt.Register(() =>
        {
            if (Lifetime.IsEnded || !list.Remove(data)) return;
            version.Invalidate();
        });
        list.Add(data);
        version.Invalidate();
    }

    internal bool Has(BoostType type) => list.Exists(data => data.BoostDef.FormulaOf(type) is not null);

    public BoostValue CreateFilteredValue(Func<BoostInfo, bool> filter) => new(this, filter);

    public IEnumerable<BoostInfo> EnumerateBootInfos() => list.Select(data => data.Info);
}
