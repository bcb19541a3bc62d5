namespace Grellix.Domain;

/// <summary>One artefact plan (forge) with its cool-down and the materials that give it power.</summary>
[DDEObject]
public sealed class ArtefactPlanDef
{
    [DDE("key")] public string key;
    [DDE("base_power", 0f)] public BigDouble basePower;
    [DDE("premium_resource_return", 0f)] public BigDouble premiumResourceReturn;
    [DDE("cooldown_seconds")] public int cooldownSeconds;
    [DDE("material", DDE.Empty), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, PlanMaterialDef> materials;
}
