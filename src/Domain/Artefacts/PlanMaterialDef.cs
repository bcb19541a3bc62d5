namespace Grellix.Domain;

/// <summary>The power factor of one material of a plan.</summary>
[DDEObject, DDEFormula("n", IsShared = false)]
public sealed class PlanMaterialDef
{
    [DDE("mul")] public FormulaBigDouble mul;
}
