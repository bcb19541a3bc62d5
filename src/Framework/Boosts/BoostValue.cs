/*
 * Works out a parameter's value from the modifiers in its Boost, in four parts that are cached
 * apart and then multiplied. Part makes the cached computation of a kind only once a modifier of
 * that kind exists, CreatePart folds the formulas, and Combine joins the parts by output type. The
 * Boost's list is a plain list, so each computation also reads Version to learn that modifiers
 * came or went. EnumerateItems walks the same list for the breakdown, one item per formula instead
 * of a total.
 */
namespace Grellix.Framework;

/// <summary>The four partial values of a parameter.</summary>
public readonly record struct BoostSummary(BigDouble additive, BigDouble multiplicative, BigDouble additivePercent, BigDouble multiplicativePercent);

/// <summary>The combined value of those modifiers of a parameter that pass a filter.</summary>
public sealed class BoostValue
{
    static readonly BigDouble one = 1, percent = 0.01f;
    static readonly BoostType[] orderOfDetails = [BoostType.Additive, BoostType.Multiplicative, BoostType.MultiplicativePercent, BoostType.AdditivePercent];

    /// <summary>
    /// Each thread has its own. Where it isn't set, modifiers that change nothing stay out of the
    /// breakdown.
    /// </summary>
    [ThreadStatic] static Func<bool>? showNothingBoostsInDetails;

    public static readonly Func<BoostInfo, bool> AllFilter = _ => true;

    readonly Boost parent;
    readonly Func<BoostInfo, bool> filter;
    readonly Computed<BigDouble> value;
    Computed<BigDouble>? additive, multiplicative, additivePercent, multiplicativePercent;
    Computed<bool>? hasAnyBoost;
    BoostDetails? details;

    internal BoostValue(Boost parent, Func<BoostInfo, bool> filter)
    {
        this.parent = parent;
        this.filter = filter;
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

    /// <summary>
    /// Starts at 0, so with output type Value a parameter stays 0 until something additive gives it
    /// a base, whatever its multipliers are.
    /// </summary>
    public BigDouble AdditiveValue => Part(ref additive, BoostType.Additive, BigDouble.Zero, static (result, v) => result + v);

    public BigDouble MultiplicativeValue => Part(ref multiplicative, BoostType.Multiplicative, one, static (result, v) => result * v);

    /// <summary>
    /// Percentages are summed before they multiply: 10 and 20 give 1 + 0.1 + 0.2 = 1.3.
    /// </summary>
    public BigDouble AdditivePercentValue => Part(ref additivePercent, BoostType.AdditivePercent, one, static (result, v) => result + v * percent);

    /// <summary>
    /// Each percentage is a factor of its own: 10 and 20 give 1.1 * 1.2 = 1.32.
    /// </summary>
    public BigDouble MultiplicativePercentValue =>
        Part(ref multiplicativePercent, BoostType.MultiplicativePercent, one, static (result, v) => result * (one + v * percent));

    public BoostSummary Summary => new(AdditiveValue, MultiplicativeValue, AdditivePercentValue, MultiplicativePercentValue);

    /// <summary>What each modifier adds to the value.</summary>
    public BoostDetails Details => details ??= new BoostDetails(parent.Lifetime, EnumerateItems);

    /// <summary>What it would be if one of its modifiers gave something else.</summary>
    public BigDouble ValueAfter(BoostType type, BigDouble now, BigDouble next) => Combine(type switch
    {
        BoostType.Additive => Summary with { additive = AdditiveValue + next - now },
        BoostType.Multiplicative => Summary with { multiplicative = MultiplicativeValue * next / now },
        BoostType.AdditivePercent => Summary with { additivePercent = AdditivePercentValue + (next - now) * percent },
        BoostType.MultiplicativePercent => Summary with { multiplicativePercent = MultiplicativePercentValue * (one + next * percent) / (one + now * percent) },
        _ => throw new InvalidOperationException("Unknown boost type"),
    });

    BigDouble Combine() => Combine(Summary);

    /// <summary>
    /// ValueAfter uses this too, with one part exchanged. For parts 100, 2, 1.3 and 1.1, Value
    /// gives 286. Percent works around 1 and takes it off again: parts 0.5, 2, 1 and 1 give 1.5 * 2
    /// - 1 = 2, a gain of 200 percent.
    /// </summary>
    BigDouble Combine(BoostSummary parts) => parent.OutputType switch
    {
        BoostOutputType.Value => parts.additive * parts.multiplicative * parts.additivePercent * parts.multiplicativePercent,
        BoostOutputType.Percent => -one + (one + parts.additive) * parts.multiplicative * parts.additivePercent * parts.multiplicativePercent,
        _ => throw new InvalidOperationException("Unknown boost output type"),
    };

    // Each part reads only its own modifiers, so that a change works out no other part again. Most parameters have few parts.
    BigDouble Part(ref Computed<BigDouble>? part, BoostType type, BigDouble start, Func<BigDouble, BigDouble, BigDouble> fold)
    {
        // Read before the shortcut below, so that the caller depends on it even when no part
        // exists. Otherwise the first modifier of this kind would go unnoticed.
        _ = parent.Version.Value;
        // Has ignores the filter, so a part may be made that no modifier passes; it then yields
        // the start value as well.
        if (part is null && !parent.Has(type)) return start;
        return (part ??= CreatePart(type, start, fold)).Value;
    }

    Computed<BigDouble> CreatePart(BoostType type, BigDouble start, Func<BigDouble, BigDouble, BigDouble> fold) => new(parent.Lifetime, () =>
    {
        _ = parent.Version.Value;
        var result = start;
        for (var i = 0; i < parent.List.Count; i++) // the list's enumerator would cost memory
        {
            var data = parent.List[i];
            // The switch is asked last, so that this part doesn't come to depend on switches of
            // modifiers that it leaves out anyway.
            if (data.BoostDef.FormulaOf(type) is { } formula && filter(data.Info) && data.IsEnabled)
                result = fold(result, formula.Calc(data.Ctx));
        }

        return result;
    });

    IEnumerable<BoostDetails.Item> EnumerateItems()
    {
        // Runs only when the result is enumerated. Modifiers must not come or go until that is
        // finished, because a List's enumerator throws after a change.
        _ = parent.Version.Value;
        foreach (var data in parent.List)
        {
            if (!filter(data.Info) || !data.IsEnabled) continue;
            foreach (var type in orderOfDetails)
            {
                if (data.BoostDef.FormulaOf(type) is not { IsValid: true } formula) continue;
                var v = formula.Calc(data.Ctx);
                // What changes nothing is 1 for a plain factor and 0 for the other three kinds.
                if (v == (type == BoostType.Multiplicative ? one : BigDouble.Zero) && ShowNothingBoostsInDetails?.Invoke() != true) continue;
                // Percentages go out as shares, 25 as 0.25, while amounts and factors stay as they
                // are.
                yield return new(type, type is BoostType.Additive or BoostType.Multiplicative ? v : v * percent, data.Info);
            }
        }
    }
}

/// <summary>The breakdown of a value by modifiers, worked out anew whenever it is enumerated.</summary>
public sealed class BoostDetails(Lifetime lifetime, Func<IEnumerable<BoostDetails.Item>> enumerateFunc)
{
    public Lifetime Lifetime { get; } = lifetime;

    public IEnumerable<Item> Enumerate() => enumerateFunc();

    public readonly record struct Item(BoostType type, BigDouble value, BoostInfo info);
}
