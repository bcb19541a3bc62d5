namespace Grellix.Domain;

/// <summary>One campfire: a heat source whose radius grows with its heat power; the radius is "base_radius" plus the heat power times "power_koef".</summary>
[DDEObject]
public sealed class CampfireDef
{
    [DDE("key")] public string key;
    [DDE("base_radius")] public float baseRadius;
    [DDE("power_koef")] public float powerKoef;
    [DDE("heat_power")] public BigDouble baseHeatPower;
    [DDE("heat_boost"), DDEFormula("n", IsShared = false)] public CampfireBoostsDef heatBoostsDef;
}
