/*
 * Lets content definitions boost a hero's parameters and tells how each parameter is added up and
 * shown. Each optional boost read from data is paired with a parameter in ListBoosts, the list
 * that the base class asks for. HeroModel hands GetBoostOutputType to its boost collection,
 * registers the base stats there under the same parameters, and reads the results back by
 * parameter. The remaining extensions deal with values for display: which are shares, which are
 * chances, and how a number is rounded or capped.
 */
namespace Grellix.Domain;

/// <summary>What can be boosted of a hero: one modifier a parameter.</summary>
[DDEObject]
public sealed class HeroBoostsDef : BoostsBaseDef<HeroParameter>
{
    [DDE("catching_speed", null)] public BigDoubleBoostDef? catchingSpeed;
    [DDE("catching_radius", null)] public BigDoubleBoostDef? catchingRadius;
    [DDE("cargo_capacity", null)] public BigDoubleBoostDef? cargoCapacity;
    /// <summary>
    /// HeroModel keeps the result between 1 and 100, so boosts beyond that change nothing.
    /// </summary>
    [DDE("rods_count", null)] public BigDoubleBoostDef? rodsCount;
    /// <summary>
    /// Works together with rods_count, as MaxRods is the lower of the two: with 5 and 3 it is 3.
    /// </summary>
    [DDE("rods_group", null)] public BigDoubleBoostDef? rodsGroup;
    [DDE("move_speed", null)] public BigDoubleBoostDef? moveSpeed;
    [DDE("health", null)] public BigDoubleBoostDef? health;
    /// <summary>
    /// Read for the tag of the currency and multiplied with bonus_resources, not added: 0.5 and 0.2
    /// give 1.5 * 1.2 = 1.8 times the price. Currencies that count catches skip both.
    /// </summary>
    [DDE("unit_cost", null)] public BigDoubleBoostDef? unitCost;
    /// <summary>
    /// A divisor, not a percent: at 2 a blow of 10 takes 5. Below 1 it counts as 1, so it can't
    /// make blows worse.
    /// </summary>
    [DDE("unit_damage_resist", null)] public BigDoubleBoostDef? unitDamageResist;
    [DDE("unit_slowdown", null)] public BigDoubleBoostDef? unitSlowdown;
    [DDE("health_regen", null)] public BigDoubleBoostDef? healthRegen;
    [DDE("exp_bonus", null)] public BigDoubleBoostDef? experienceBonus;
    [DDE("double_resource_chance", null)] public BigDoubleBoostDef? doubleResourceChance;
    [DDE("double_exp_chance", null)] public BigDoubleBoostDef? doubleExpChance;
    [DDE("bonus_snow_flake", null)] public BigDoubleBoostDef? bonusSnowFlake;
    /// <summary>
    /// The key in the data differs from the names in code, so search for both.
    /// </summary>
    [DDE("catching_winter_speed", null)] public BigDoubleBoostDef? extraCatchingSpeed;
    [DDE("bonus_resources", null)] public BigDoubleBoostDef? bonusResources;
    [DDE("min_catch_time_divider", null)] public BigDoubleBoostDef? minCatchTimeDivider;
    [DDE("unit_size", null)] public BigDoubleBoostDef? unitSize;
    [DDE("bonus_money", null)] public BigDoubleBoostDef? bonusMoney;
    /// <summary>
    /// A floor under move_speed: with 3 there and 4 here the hero moves at 4.
    /// </summary>
    [DDE("min_move_speed", null)] public BigDoubleBoostDef? minMoveSpeed;
    [DDE("extra_exchange", null)] public BigDoubleBoostDef? extraExchange;

    /// <summary>
    /// A new boost needs its field, its parameter and a pair here. Fields that the data leaves out
    /// are listed too, as null.
    /// </summary>
    protected override Info[] ListBoosts() =>
    [
        (catchingSpeed, HeroParameter.CatchingSpeed),
        (catchingRadius, HeroParameter.CatchingRadius),
        (cargoCapacity, HeroParameter.CargoCapacity),
        (rodsCount, HeroParameter.RodsCount),
        (rodsGroup, HeroParameter.RodsGroup),
        (moveSpeed, HeroParameter.MoveSpeed),
        (health, HeroParameter.Health),
        (unitCost, HeroParameter.UnitCostPercent),
        (unitDamageResist, HeroParameter.UnitDamageResist),
        (unitSlowdown, HeroParameter.UnitSlowdownPercent),
        (healthRegen, HeroParameter.HealthRegen),
        (experienceBonus, HeroParameter.ExpBonusPercent),
        (doubleResourceChance, HeroParameter.DoubleResourceChance),
        (doubleExpChance, HeroParameter.DoubleExpChance),
        (bonusSnowFlake, HeroParameter.BonusSnowFlakePercent),
        (extraCatchingSpeed, HeroParameter.ExtraCatchingSpeedPercent),
        (bonusResources, HeroParameter.BonusResourcesPercent),
        (minCatchTimeDivider, HeroParameter.MinCatchTimeDivider),
        (unitSize, HeroParameter.UnitSizePercent),
        (bonusMoney, HeroParameter.BonusMoneyPercent),
        (minMoveSpeed, HeroParameter.MinMoveSpeed),
        (extraExchange, HeroParameter.ExtraExchangePercent),
    ];
}

/// <summary>
/// The order differs from that of the fields above, so pair by name, never by position.
/// </summary>
public enum HeroParameter
{
    CatchingSpeed = 0,
    CatchingRadius = 1,
    CargoCapacity = 2,
    RodsCount = 3,
    RodsGroup = 4,
    MoveSpeed = 5,
    Health = 6,
    UnitCostPercent = 7,
    UnitDamageResist = 8,
    UnitSlowdownPercent = 9,
    ExpBonusPercent = 10,
    HealthRegen = 11,
    DoubleResourceChance = 12,
    DoubleExpChance = 13,
    BonusSnowFlakePercent = 14,
    ExtraCatchingSpeedPercent = 15,
    BonusResourcesPercent = 16,
    MinCatchTimeDivider = 17,
    UnitSizePercent = 18,
    MinMoveSpeed = 19,
    BonusMoneyPercent = 20,
    ExtraExchangePercent = 21,
}

public static class HeroParameterExtensions
{
    /// <summary>
    /// BonusMoneyPercent is left out despite its name, so it is put out as a Value; IsShare adds it
    /// back for display.
    /// </summary>
    static readonly HashSet<HeroParameter> Percents =
    [
        HeroParameter.UnitCostPercent,
        HeroParameter.ExpBonusPercent,
        HeroParameter.BonusSnowFlakePercent,
        HeroParameter.ExtraCatchingSpeedPercent,
        HeroParameter.UnitSlowdownPercent,
        HeroParameter.DoubleResourceChance,
        HeroParameter.DoubleExpChance,
        HeroParameter.BonusResourcesPercent,
        HeroParameter.UnitSizePercent,
        HeroParameter.ExtraExchangePercent,
    ];

    public static BoostOutputType GetBoostOutputType(this HeroParameter parameter) =>
        Percents.Contains(parameter) ? BoostOutputType.Percent : BoostOutputType.Value;

    /// <summary>Other percents come on top of the whole that one has without them.</summary>
    public static bool IsChance(this HeroParameter parameter) => parameter is HeroParameter.DoubleResourceChance or HeroParameter.DoubleExpChance;

    /// <summary>Extra Coins add up like a plain value, and yet are a share.</summary>
    public static bool IsShare(this HeroParameter parameter) => parameter == HeroParameter.BonusMoneyPercent || Percents.Contains(parameter);

    /// <summary>As it is shown. Half a tentacle catches nobody, nobody fits into half a place, and nothing comes more often than always.</summary>
    public static BigDouble Whole(this HeroParameter parameter, BigDouble value) =>
        parameter is HeroParameter.CargoCapacity or HeroParameter.RodsCount ? BigDouble.Floor(value) : parameter.IsChance() ? BigDouble.Min(value, 1) : value;
}
