namespace Grellix.Domain;

/// <summary>One artefact plan (forge) with its cool-down and the materials that give it power.</summary>
[DDEObject]
public sealed class ArtefactPlanDef
{
    [DDE("key")] public string key;
    /// <summary>Before anything is put in.</summary>
    [DDE("base_power", 0f)] public BigDouble basePower;
    /// <summary>The share of the materials that comes back after a premium artefact.</summary>
    [DDE("premium_resource_return", 0f)] public BigDouble premiumResourceReturn;
    /// <summary>Between two artefacts.</summary>
    [DDE("cooldown_seconds")] public int cooldownSeconds;
    /// <summary>What can be put in, by currency.</summary>
    [DDE("material", DDE.Empty), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, PlanMaterialDef> materials;
}
