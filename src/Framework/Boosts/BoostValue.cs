namespace Grellix.Framework;

/// <summary>The four partial values of a parameter.</summary>
public readonly record struct BoostSummary(BigDouble additive, BigDouble multiplicative, BigDouble additivePercent, BigDouble multiplicativePercent);

/// <summary>The combined value of those modifiers of a parameter that pass a filter.</summary>
public sealed class BoostValue
{
    internal static readonly BigDouble Percent = 0.01f;
    static readonly BigDouble one = 1;

    public static readonly Func<BoostInfo, bool> AllFilter = _ => true;

    [ThreadStatic] static Func<bool>? showNothingBoostsInDetails;

    readonly Boost parent;
    readonly Func<BoostInfo, bool> filter;
    readonly Computed<BigDouble> additive, multiplicative, additivePercent, multiplicativePercent, value;
    Computed<bool>? hasAnyBoost;
    BoostDetails? details;

    internal BoostValue(Boost parent, Func<BoostInfo, bool> filter)
    {
        this.parent = parent;
        this.filter = filter;
        additive = Part(BigDouble.Zero, def => def.additive, (result, v) => result + v);
        multiplicative = Part(one, def => def.multiplicative, (result, v) => result * v);
        additivePercent = Part(one, def => def.additivePercent, (result, v) => result + v * Percent);
        multiplicativePercent = Part(one, def => def.multiplicativePercent, (result, v) => result * (one + v * Percent));
        value = new Computed<BigDouble>(parent.Lifetime, Combine);
    }

    /// <summary>Whether the breakdown also lists modifiers that change nothing.</summary>
    public static Func<bool>? ShowNothingBoostsInDetails
    {
        get => showNothingBoostsInDetails;
        set => showNothingBoostsInDetails = value;
    }

    /// <summary>Some modifier is registered, though it may be switched off.</summary>
    public bool HasAnyBoost => (hasAnyBoost ??= new Computed<bool>(parent.Lifetime, () =>
    {
        _ = parent.Version.Value;
        return parent.List.Any(data => filter(data.Info));
    })).Value;

    public BigDouble Value => value.Value;

    public BigDouble AdditiveValue => additive.Value;

    public BigDouble MultiplicativeValue => multiplicative.Value;

    public BigDouble AdditivePercentValue => additivePercent.Value;

    public BigDouble MultiplicativePercentValue => multiplicativePercent.Value;

    public BoostSummary Summary => new(AdditiveValue, MultiplicativeValue, AdditivePercentValue, MultiplicativePercentValue);

    /// <summary>What each modifier adds to the value.</summary>
    public BoostDetails Details => details ??= new BoostDetails(parent.Lifetime, EnumerateItems);

    BigDouble Combine() => parent.OutputType switch
    {
        BoostOutputType.Value => AdditiveValue * MultiplicativeValue * AdditivePercentValue * MultiplicativePercentValue,
        BoostOutputType.Percent => -one + (one + AdditiveValue) * MultiplicativeValue * AdditivePercentValue * MultiplicativePercentValue,
        _ => throw new InvalidOperationException("Unknown boost output type"),
    };

    // Each part reads only its own modifiers, so that a change works out no other part again.
    Computed<BigDouble> Part(BigDouble start, Func<BigDoubleBoostDef, FormulaBigDouble?> formulaOf, Func<BigDouble, BigDouble, BigDouble> fold) =>
        new(parent.Lifetime, () =>
        {
            _ = parent.Version.Value;
            var result = start;
            foreach (var data in parent.List)
                if (formulaOf(data.BoostDef) is { } formula && filter(data.Info) && data.IsEnabled)
                    result = fold(result, formula.Calc(data.Ctx));
            return result;
        });

    IEnumerable<BoostDetails.Item> EnumerateItems()
    {
        _ = parent.Version.Value;
        foreach (var data in parent.List)
        {
            if (!filter(data.Info) || !data.IsEnabled) continue;

            var def = data.BoostDef;
            if (TryCalc(def.additive, BigDouble.Zero, data, out var v)) yield return BoostDetails.Item.Additive(v, data.Info);
            if (TryCalc(def.multiplicative, one, data, out v)) yield return BoostDetails.Item.Multiplicative(v, data.Info);
            if (TryCalc(def.multiplicativePercent, BigDouble.Zero, data, out v))
                yield return BoostDetails.Item.MultiplicativePercent(v * Percent, data.Info);
            if (TryCalc(def.additivePercent, BigDouble.Zero, data, out v)) yield return BoostDetails.Item.AdditivePercent(v * Percent, data.Info);
        }
    }

    static bool TryCalc(FormulaBigDouble? formula, BigDouble neutral, BoostData data, out BigDouble value)
    {
        value = neutral;
        if (formula is not { IsValid: true }) return false;
        value = formula.Calc(data.Ctx);
        return value != neutral || ShowNothingBoostsInDetails?.Invoke() == true;
    }
}

/// <summary>The breakdown of a value by modifiers, worked out anew whenever it is enumerated.</summary>
public sealed class BoostDetails(Lifetime lifetime, Func<IEnumerable<BoostDetails.Item>> enumerateFunc)
{
    public Lifetime Lifetime { get; } = lifetime;

    public IEnumerable<Item> Enumerate() => enumerateFunc();

    public readonly record struct Item(BoostType type, BigDouble value, BoostInfo info)
    {
        public static Item Additive(BigDouble v, BoostInfo i) => new(BoostType.Additive, v, i);

        public static Item Multiplicative(BigDouble v, BoostInfo i) => new(BoostType.Multiplicative, v, i);

        public static Item AdditivePercent(BigDouble v, BoostInfo i) => new(BoostType.AdditivePercent, v, i);

        public static Item MultiplicativePercent(BigDouble v, BoostInfo i) => new(BoostType.MultiplicativePercent, v, i);
    }
}
