/*
 * Works out the current fighting values of one blaster. Initialize puts the base values into
 * Boosts, modifiers from elsewhere join them there, and the properties read the combined result
 * through GetParameterValue. Until Initialize has run, the base values are missing from it. Flight
 * duration and projectile come straight from the definition, so boosts don't touch them.
 */
namespace Grellix.Domain;

/// <summary>The turret of a hero.</summary>
public sealed class BlasterModel(Lifetime lifetime, BlasterDef def, BlasterData data) : Model<BlasterDef, BlasterData>(lifetime, def, data)
{
    public BoostCollection<BlasterParameter> Boosts { get; } = new(lifetime);
    public string Key => Def.key;
    public BigDouble Damage => GetParameterValue(BlasterParameter.Damage);

    /// <summary>Seconds between two attacks.</summary>
    public BigDouble Cooldown => GetParameterValue(BlasterParameter.Cooldown);

    public BigDouble AttacksCount => GetParameterValue(BlasterParameter.AttacksCount);
    public BigDouble Range => GetParameterValue(BlasterParameter.Range);
    public BigDouble Angle => GetParameterValue(BlasterParameter.Angle);
    /// <summary>
    /// Initialize registers no base for the two critical parameters, so their values rest on what
    /// other sources register in Boosts.
    /// </summary>
    public BigDouble CriticalDamageChance => GetParameterValue(BlasterParameter.CriticalDamageChance);
    public BigDouble CriticalDamageMultiplier => GetParameterValue(BlasterParameter.CriticalDamageMultiplier);
    public float FlightDuration => Def.flightDuration;
    public string ProjectileTemplate => Def.projectileTemplate;

    public override void Initialize()
    {
        base.Initialize();
        Boosts.RegisterAdditiveValue(Lifetime, BlasterParameter.Damage, Def.baseDamage, BoostInfos.Initial);
        Boosts.RegisterAdditiveValue(Lifetime, BlasterParameter.Cooldown, Def.baseCooldown, BoostInfos.Initial);
        Boosts.RegisterAdditiveValue(Lifetime, BlasterParameter.Range, Def.baseRange, BoostInfos.Initial);
        Boosts.RegisterAdditiveValue(Lifetime, BlasterParameter.Angle, Def.baseAngle, BoostInfos.Initial);
        Boosts.RegisterAdditiveValue(Lifetime, BlasterParameter.AttacksCount, Def.baseAttacksCount, BoostInfos.Initial);
    }

    public BigDouble GetParameterValue(BlasterParameter parameter) => Boosts.GetValue(parameter);
}
