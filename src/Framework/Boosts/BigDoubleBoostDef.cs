/*
 * Describes a modifier by up to four optional formulas, one field for each way of combining.
 * Formula picks the first that is set, and BoostType and IsPercentBoost find the kind by comparing
 * that pick with the fields. FormulaOf instead looks at one field directly, which is how
 * BoostValue gathers the modifiers of each kind.
 */
namespace Grellix.Framework;

public enum BoostType
{
    Invalid = 0,
    Additive = 1,
    Multiplicative = 2,
    AdditivePercent = 3,
    MultiplicativePercent = 4,
}

/// <summary>One modifier in the configuration. One of the four formulas is set; the first one says what kind it is.</summary>
[DDEObject]
public sealed class BigDoubleBoostDef
{
    /// <summary>
    /// Counts as valid because a formula is set, yet adds nothing.
    /// </summary>
    public static readonly BigDoubleBoostDef Empty = new() { additive = FormulaBigDouble.Zero };

    [DDE("add", null)] public FormulaBigDouble? additive;
    [DDE("mul", null)] public FormulaBigDouble? multiplicative;
    [DDE("percent", null)] public FormulaBigDouble? multiplicativePercent;
    [DDE("add_percent", null)] public FormulaBigDouble? additivePercent;

    public FormulaBigDouble? Formula => additive ?? multiplicative ?? multiplicativePercent ?? additivePercent;

    public bool IsValid => Formula is not null;

    /// <summary>
    /// Follows the order in Formula: with both "mul" and "percent" set, the answer is
    /// Multiplicative.
    /// </summary>
    public BoostType BoostType =>
        Formula == multiplicative ? BoostType.Multiplicative
        : Formula == multiplicativePercent ? BoostType.MultiplicativePercent
        : Formula == additivePercent ? BoostType.AdditivePercent
        : BoostType.Additive;

    public bool IsPercentBoost => Formula == multiplicativePercent || Formula == additivePercent;

    /// <summary>What one of its formula is as a share.</summary>
    public BigDouble Share => IsPercentBoost ? 0.01 : 1;

    /// <summary>
    /// Null means that the definition has no part of this kind. Invalid throws.
    /// </summary>
    public FormulaBigDouble? FormulaOf(BoostType type) => type switch
    {
        BoostType.Additive => additive,
        BoostType.Multiplicative => multiplicative,
        BoostType.AdditivePercent => additivePercent,
        BoostType.MultiplicativePercent => multiplicativePercent,
        _ => throw new InvalidOperationException("Unknown boost type"),
    };
}
