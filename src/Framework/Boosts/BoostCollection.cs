/*
 * Keeps one Boost per key, made when the key is first asked for, by a registration or by a read.
 * Every Boost lives as long as the collection, while each modifier has a lifetime of its own.
 * Definitions and plain functions end up in the same Boost list, and the reading methods go
 * through its Primary value.
 */
namespace Grellix.Framework;

/// <summary>The modifiers of a group of parameters, and their combined values.</summary>
public sealed class BoostCollection<TKey>(Lifetime lifetime, Func<TKey, BoostOutputType>? outputTypeSelector = null) where TKey : notnull
{
    /// <summary>
    /// One formula serves all function modifiers: it only reads the variable "value", which each
    /// registration fills in its own context.
    /// </summary>
    static readonly FormulaBigDouble valueFormula = new("value");

    readonly Dictionary<TKey, Boost> boosts = [];

    /// <summary>The modifier counts while it is enabled, until the lifetime ends. Without a definition nothing happens.</summary>
    public void RegisterBoost(
        Lifetime lt, TKey key, BigDoubleBoostDef? boostDef, FormulaContext<BigDouble>? ctx, BoostInfo info, IReactive<bool>? stateEnabled = null)
    {
        if (boostDef is null) return;
        if (ctx is null)
        {
            Log.Error($"Context is null for {key}");
            return;
        }

        Get(key).Register(lt, new BoostData(boostDef, ctx, info, stateEnabled));
    }

    /// <summary>A modifier whose value the function gives, asked again whenever something that it read has changed.</summary>
    public void RegisterBoost(Lifetime lt, TKey key, BoostType type, Func<BigDouble> func, BoostInfo info)
    {
        // A new context each time, or the functions of different modifiers would share the one
        // name "value".
        var context = new FormulaContext<BigDouble>();
        context.RegisterVariable("value", func);
        RegisterBoost(lt, key, type switch
        {
            BoostType.Additive => new BigDoubleBoostDef { additive = valueFormula },
            BoostType.Multiplicative => new BigDoubleBoostDef { multiplicative = valueFormula },
            BoostType.AdditivePercent => new BigDoubleBoostDef { additivePercent = valueFormula },
            BoostType.MultiplicativePercent => new BigDoubleBoostDef { multiplicativePercent = valueFormula },
            _ => throw new InvalidOperationException("Unknown boost type"),
        }, context, info);
    }

    public void RegisterAdditiveValue(Lifetime lt, TKey key, BigDouble value, BoostInfo info)
    {
        // A zero is left out altogether, so it doesn't make HasAnyBoost true. The value is fixed
        // from here on.
        if (value != BigDouble.Zero) RegisterBoost(lt, key, BoostType.Additive, () => value, info);
    }

    public Boost Get(TKey key)
    {
        if (boosts.TryGetValue(key, out var boost)) return boost;
        // The selector is asked once per key, as the Boost is kept. Without a selector the type is
        // Value.
        return boosts[key] = new Boost(lifetime, outputTypeSelector?.Invoke(key) ?? BoostOutputType.Value);
    }

    /// <summary>
    /// Without modifiers this is 0 for both output types: 0 * 1 * 1 * 1, or -1 + (1 + 0) * 1 * 1 *
    /// 1.
    /// </summary>
    public BigDouble GetValue(TKey key) => Get(key).Primary.Value;

    public bool HasAnyBoost(TKey key) => Get(key).Primary.HasAnyBoost;

    public BoostOutputType GetOutputType(TKey key) => Get(key).OutputType;

    public BoostSummary GetSummary(TKey key) => Get(key).Primary.Summary;

    public BoostDetails CreateDetails(TKey key) => Get(key).Primary.Details;
}
