/*
 * Pairs an optional formula with an optional text; a null one falls back separately from the
 * other.
 */
namespace Grellix.Framework;

[DDEObject]
public sealed class FeatureValueDef
{
    [DDE("formula", null)] public FormulaBigDouble? formula;
    [DDE("text", null)] public string? text;
}
