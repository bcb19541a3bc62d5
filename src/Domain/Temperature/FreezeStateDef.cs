namespace Grellix.Domain;

/// <summary>The temperature rules of a hero in winter areas.</summary>
[DDEObject]
public sealed class FreezeStateDef
{
    [DDE("key")] public string key;
    [DDE("temperature_capacity")] public BigDouble baseTemperatureCapacity;
    [DDE("temperature_regen")] public BigDouble baseTemperatureRegen;
    [DDE("outside_winter_temperature")] public float outsideWinterTemperature;
    [DDE("min_positive_temperature")] public float minPositiveTemperature;
    [DDE("total_min_temperature")] public float totalMinTemperature;
    [DDE("hero", DDE.Empty), DDEExternalKey(typeof(HeroDef)), DDEFormula("freeze", IsShared = false)] public Dictionary<string, HeroBoostsDef> heroDebuffs;
}
