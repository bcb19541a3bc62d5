/*
 * Defines a reward of experience, by an amount or a range, for BuildExpDropCommand.
 */
namespace Grellix.Domain;

/// <summary>Experience.</summary>
[DDEObject, DDEImpl(typeof(DropDef), "exp")]
public sealed class ExpDropDef : DropDef
{
    [DDE("amount", null)] public BigDouble? amount;
    [DDE("min", null)] public BigDouble? min;
    [DDE("max", null)] public BigDouble? max;
}
