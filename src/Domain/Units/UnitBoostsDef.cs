/*
 * Describes the optional boosts of a unit and ties each to the UnitParameter that it changes.
 * ListBoosts hands these pairs to the base class, so a new parameter needs an enum member, a field
 * and an entry in that list.
 */
namespace Grellix.Domain;

/// <summary>What can be boosted of a unit: one modifier a parameter.</summary>
[DDEObject]
public sealed class UnitBoostsDef : BoostsBaseDef<UnitParameter>
{
    [DDE("health", null)] public BigDoubleBoostDef? health;
    [DDE("damage", null)] public BigDoubleBoostDef? damage;
    [DDE("normal_speed", null)] public BigDoubleBoostDef? normalSpeed;
    [DDE("active_speed", null)] public BigDoubleBoostDef? activeSpeed;
    [DDE("cost_multiplier", null)] public BigDoubleBoostDef? costMultiplier;
    [DDE("movement_multiplier", null)] public BigDoubleBoostDef? movementMultiplier;
    [DDE("visual_level", null)] public BigDoubleBoostDef? visualLevel;

    /// <summary>
    /// Fields left null are listed too, so whoever reads the pairs must expect a null boost.
    /// </summary>
    protected override Info[] ListBoosts() =>
    [
        (health, UnitParameter.Health),
        (damage, UnitParameter.Damage),
        (normalSpeed, UnitParameter.NormalSpeed),
        (activeSpeed, UnitParameter.ActiveSpeed),
        (costMultiplier, UnitParameter.CostMultiplier),
        (movementMultiplier, UnitParameter.MovementMultiplier),
        (visualLevel, UnitParameter.VisualLevel),
    ];
}

/// <summary>
/// Numbering starts at 1, so the default value 0 matches no parameter.
/// </summary>
public enum UnitParameter
{
    Health = 1,
    Damage = 2,
    NormalSpeed = 3,
    ActiveSpeed = 4,
    CostMultiplier = 5,
    MovementMultiplier = 6,
    VisualLevel = 7,
}
