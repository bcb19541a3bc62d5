namespace Grellix.Domain;

/// <summary>The temperature rules of a hero in winter areas.</summary>
[DDEObject]
public sealed class FreezeStateDef
{
    [DDE("key")] public string key;
    /// <summary>How much cold damage makes it freeze.</summary>
    [DDE("temperature_capacity")] public BigDouble baseTemperatureCapacity;
    /// <summary>How much of it goes in a second where it is warm.</summary>
    [DDE("temperature_regen")] public BigDouble baseTemperatureRegen;
    /// <summary>In degrees, where there is no winter.</summary>
    [DDE("outside_winter_temperature")] public float outsideWinterTemperature;
    /// <summary>In degrees. Nothing asks for it yet.</summary>
    [DDE("min_positive_temperature")] public float minPositiveTemperature;
    /// <summary>In degrees. Nothing asks for it yet.</summary>
    [DDE("total_min_temperature")] public float totalMinTemperature;
    /// <summary>What the cold does to it.</summary>
    [DDE("hero", DDE.Empty), DDEExternalKey(typeof(HeroDef)), DDEFormula("freeze", IsShared = false)] public Dictionary<string, HeroBoostsDef> heroDebuffs;
}
