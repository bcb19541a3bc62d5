/*
 * Pairs each optional modifier of a blaster with its parameter through ListBoosts. A new field
 * needs an entry there too, or nothing in this class ties it to a parameter.
 */
namespace Grellix.Domain;

/// <summary>What can be boosted of a blaster: one modifier a parameter.</summary>
[DDEObject]
public sealed class BlasterBoostsDef : BoostsBaseDef<BlasterParameter>
{
    [DDE("damage", null)] public BigDoubleBoostDef? damage;
    [DDE("cooldown", null)] public BigDoubleBoostDef? cooldown;
    [DDE("attacks_count", null)] public BigDoubleBoostDef? attacksCount;
    [DDE("range", null)] public BigDoubleBoostDef? range;
    [DDE("angle", null)] public BigDoubleBoostDef? angle;

    protected override Info[] ListBoosts() =>
    [
        (damage, BlasterParameter.Damage),
        (cooldown, BlasterParameter.Cooldown),
        (attacksCount, BlasterParameter.AttacksCount),
        (range, BlasterParameter.Range),
        (angle, BlasterParameter.Angle),
    ];
}

/// <summary>
/// The two critical parameters have no field in BlasterBoostsDef, so they can't be boosted through
/// it.
/// </summary>
public enum BlasterParameter
{
    Damage = 0,
    Cooldown = 1,
    AttacksCount = 2,
    Range = 3,
    Angle = 4,
    CriticalDamageChance = 5,
    CriticalDamageMultiplier = 6,
}
