/*
 * Holds what the sign of a closed gate shows, filled by GateUiDynamicDataSystem. Everything but
 * the place sits in atoms bound to the given lifetime.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>What a gate asks for.</summary>
public sealed class GateUiDynamicData(Lifetime lifetime) : IUiDynamicData
{
    readonly Atom<string> achieveKey = new(lifetime, "");
    /// <summary>
    /// Null for a gate that no stage opens, unlike achieveKey, which falls back to an empty text.
    /// </summary>
    readonly Atom<string?> zoneLevelKey = new(lifetime, null);
    readonly Atom<bool> isQuestGate = new(lifetime, default);
    readonly Atom<bool> isQuestCountGate = new(lifetime, default);
    readonly Atom<bool> isTutorial = new(lifetime, default);

    public Lifetime Lifetime => lifetime;

    public string AchieveKey { get => achieveKey.Value; set => achieveKey.Value = value; }

    public string? ZoneLevelKey { get => zoneLevelKey.Value; set => zoneLevelKey.Value = value; }

    public Vector3 WorldPos { get; set; }

    public bool IsQuestGate { get => isQuestGate.Value; set => isQuestGate.Value = value; }

    public bool IsQuestCountGate { get => isQuestCountGate.Value; set => isQuestCountGate.Value = value; }

    public bool IsTutorial { get => isTutorial.Value; set => isTutorial.Value = value; }
}
