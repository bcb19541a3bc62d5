namespace Grellix.Domain;

/// <summary>What can be boosted of a campfire: one modifier a parameter.</summary>
[DDEObject]
public sealed class CampfireBoostsDef : BoostsBaseDef<CampfireParameter>
{
    [DDE("heat_power", null)] public BigDoubleBoostDef? heatPower;

    protected override Info[] ListBoosts() =>
    [
        (heatPower, CampfireParameter.HeatPower),
    ];
}

public enum CampfireParameter
{
    HeatRadius = 1,
    HeatPower = 2,
}
