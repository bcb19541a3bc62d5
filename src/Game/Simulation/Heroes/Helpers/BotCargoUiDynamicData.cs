/*
 * Keeps a bot's guid and resting flag in atoms made with the given lifetime, whereas WorldPos is a
 * plain property whose change passes through no atom.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>The cargo of a bot.</summary>
public sealed class BotCargoUiDynamicData(Lifetime lifetime) : IUiDynamicData
{
    readonly Atom<string> botHeroGuid = new(lifetime, "");
    readonly Atom<bool> isResting = new(lifetime, false);

    public Lifetime Lifetime => lifetime;

    public string BotHeroGuid { get => botHeroGuid.Value; set => botHeroGuid.Value = value; }

    public bool IsResting { get => isResting.Value; set => isResting.Value = value; }

    public Vector3 WorldPos { get; set; }
}
