/*
 * Ties the optional boost columns of a freeze state to the parameters that they change. A new
 * parameter needs an enum member, a field and a pair in ListBoosts.
 */
namespace Grellix.Domain;

/// <summary>What can be boosted of a freeze state: one modifier a parameter.</summary>
[DDEObject]
public sealed class FreezeStateBoostsDef : BoostsBaseDef<FreezeStateParameter>
{
    [DDE("temperature_capacity", null)] public BigDoubleBoostDef? temperatureCapacity;
    [DDE("temperature_regen", null)] public BigDoubleBoostDef? temperatureRegen;

    protected override Info[] ListBoosts() =>
    [
        (temperatureCapacity, FreezeStateParameter.TemperatureCapacity),
        (temperatureRegen, FreezeStateParameter.TemperatureRegen),
    ];
}

public enum FreezeStateParameter
{
    TemperatureCapacity = 0,
    TemperatureRegen = 1,
}
