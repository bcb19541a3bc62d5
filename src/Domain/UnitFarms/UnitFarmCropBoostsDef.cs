namespace Grellix.Domain;

/// <summary>What can be boosted of a unit farm crop: one modifier a parameter.</summary>
[DDEObject]
public sealed class UnitFarmCropBoostsDef : BoostsBaseDef<UnitFarmCropParameter>
{
    [DDE("probability", null)] public BigDoubleBoostDef? probability;

    protected override Info[] ListBoosts() =>
    [
        (probability, UnitFarmCropParameter.SpawnProbability),
    ];
}

public enum UnitFarmCropParameter
{
    SpawnProbability = 0,
}
