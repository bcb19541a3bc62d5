namespace Grellix.Domain;

/// <summary>What can be boosted of a biom: one modifier a parameter.</summary>
[DDEObject]
public sealed class BiomBoostsDef : BoostsBaseDef<BiomZoneParameter>
{
    [DDE("adaptation_percent", null)] public BigDoubleBoostDef? adaptationPercent;

    protected override Info[] ListBoosts() =>
    [
        (adaptationPercent, BiomZoneParameter.AdaptationPercent),
    ];
}

public enum BiomZoneParameter
{
    AdaptationPercent = 0,
}
