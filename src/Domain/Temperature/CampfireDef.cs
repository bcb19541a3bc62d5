namespace Grellix.Domain;

/// <summary>One campfire: a heat source whose radius grows with its heat power; the radius is "base_radius" plus the heat power times "power_koef".</summary>
[DDEObject]
public sealed class CampfireDef
{
    [DDE("key")] public string key;
    /// <summary>How far it warms without any heat.</summary>
    [DDE("base_radius")] public float baseRadius;
    /// <summary>Metres that a degree adds to its reach.</summary>
    [DDE("power_koef")] public float powerKoef;
    /// <summary>The degrees by which it warms at first.</summary>
    [DDE("heat_power")] public BigDouble baseHeatPower;
    /// <summary>The degrees that its levels add.</summary>
    [DDE("heat_boost"), DDEFormula("n", IsShared = false)] public CampfireBoostsDef heatBoostsDef;
}
