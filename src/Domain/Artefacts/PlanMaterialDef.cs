namespace Grellix.Domain;

/// <summary>The power factor of one material of a plan.</summary>
[DDEObject]
public sealed class PlanMaterialDef
{
    [DDE("mul")] public FormulaBigDouble mul;
}
