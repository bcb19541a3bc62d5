/*
 * Carries what that button must show and whom it frees, with the key, the entity and the amount
 * kept in atoms.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>The button that frees a unit for an ad.</summary>
public sealed class UnitAdBlockUiDynamicData : IUiDynamicData
{
    readonly Atom<string> unitKey = new(Lifetime.Eternal, "");
    readonly Atom<Entity> entityId = new(Lifetime.Eternal, default);
    readonly Atom<BigDouble> amount = new(Lifetime.Eternal, default);

    public Lifetime Lifetime => Lifetime.Eternal;

    public string UnitKey { get => unitKey.Value; set => unitKey.Value = value; }

    public Entity EntityId { get => entityId.Value; set => entityId.Value = value; }

    /// <summary>What it pays.</summary>
    public BigDouble Amount { get => amount.Value; set => amount.Value = value; }

    /// <summary>
    /// A plain property and no atom: who draws the button must read it anew to follow the unit.
    /// </summary>
    public Vector3 WorldPos { get; set; }
}
