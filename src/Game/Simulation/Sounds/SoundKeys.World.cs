/*
 * Adds keys for sounds of the surroundings to the shared SoundKeys.
 */
namespace Grellix.Game;

static partial class SoundKeys
{
    public const string Door = "Door", IceCrack = "IceCrack", Wind = "Wind", Portal = "Portal", FogLifts = "FogLifts";
}
