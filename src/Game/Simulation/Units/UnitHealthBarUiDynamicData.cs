/*
 * Carries the values of one unit's health bar from UnitHealthBarUiDynamicDataSystem, whose Fill
 * writes them, to whatever shows them. Most sit in atoms bound to the given lifetime, while
 * position, feet and scale are plain properties that announce no change and have to be read anew.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>The health of a unit that is being caught.</summary>
public sealed class UnitHealthBarUiDynamicData(Lifetime lifetime) : IUiDynamicData
{
    readonly Atom<string> unitKey = new(lifetime, "");
    /// <summary>
    /// Fill compares the unit's health with this value before it overwrites it, to see whether the
    /// unit recovers. So it must keep what was last written; a new bar starts at zero.
    /// </summary>
    readonly Atom<BigDouble> health = new(lifetime, default);
    readonly Atom<BigDouble> maxHealth = new(lifetime, default);
    readonly Atom<float> remainingCatchTime = new(lifetime, default);
    readonly Atom<float> maxCatchTime = new(lifetime, default);
    /// <summary>
    /// Null when the unit has no UnitExtraCurrencyComponent.
    /// </summary>
    readonly Atom<IReadOnlyDictionary<string, BigDouble>?> extraCurrency = new(lifetime, null);
    readonly Atom<BigDouble> armor = new(lifetime, default);
    readonly Atom<BigDouble> maxArmor = new(lifetime, default);
    /// <summary>
    /// Fill also reads the old reason first, to notice when one has just run out.
    /// </summary>
    readonly Atom<SlipReason> slip = new(lifetime, default);

    public Lifetime Lifetime => lifetime;

    public string UnitKey { get => unitKey.Value; set => unitKey.Value = value; }

    public Vector3 WorldPos { get; set; }

    public float Feet { get; set; }

    public BigDouble Health { get => health.Value; set => health.Value = value; }

    public BigDouble MaxHealth { get => maxHealth.Value; set => maxHealth.Value = value; }

    public float RemainingCatchTime { get => remainingCatchTime.Value; set => remainingCatchTime.Value = value; }

    public float MaxCatchTime { get => maxCatchTime.Value; set => maxCatchTime.Value = value; }

    public IReadOnlyDictionary<string, BigDouble>? ExtraCurrency { get => extraCurrency.Value; set => extraCurrency.Value = value; }

    public BigDouble Armor { get => armor.Value; set => armor.Value = value; }

    public BigDouble MaxArmor { get => maxArmor.Value; set => maxArmor.Value = value; }

    public SlipReason Slip { get => slip.Value; set => slip.Value = value; }

    public float Scale { get; set; }
}
