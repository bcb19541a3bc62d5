namespace Grellix.Domain;

/// <summary>One probability of a reactor outcome.</summary>
[DDEObject]
public sealed class ReactorProbabilityDef
{
    [DDE("key")] public string key;
    /// <summary>In percent, before upgrades.</summary>
    [DDE("probability")] public float probability;
}
