/*
 * Defines a currency reward whose optional parts are added up by DropExtensions.GetAmount.
 */
namespace Grellix.Domain;

/// <summary>An amount of a currency.</summary>
[DDEObject, DDEImpl(typeof(DropDef), "currency"), DDEFormula]
public sealed class CurrencyDropDef : DropDef
{
    [DDE("currency"), DDEExternalKey(typeof(CurrencyDef))] public string currency;
    [DDE("amount", null)] public BigDouble? amount;
    [DDE("formula_amount", null)] public FormulaBigDouble? formulaAmount;
    /// <summary>
    /// Counts only together with max, and then replaces the sum where a range is asked for.
    /// </summary>
    [DDE("min", null)] public BigDouble? min;
    [DDE("max", null)] public BigDouble? max;
    [DDE("gps_coefficient", null)] public BigDouble? gpsCoefficient;
    [DDE("min_amount", null)] public BigDouble? minAmount;
}
