namespace Grellix.Domain;

/// <summary>The power factor of one material of a plan.</summary>
[DDEObject, DDEFormula("n", IsShared = false)]
public sealed class PlanMaterialDef
{
    /// <summary>Of the power, for "n" pieces.</summary>
    [DDE("mul")] public FormulaBigDouble mul;
}
