/*
 * Adds one key to SoundKeys; names must differ across its parts.
 */
namespace Grellix.Game;

static partial class SoundKeys
{
    public const string Flight = "Flight";
}
