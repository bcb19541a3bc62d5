/*
 * Adds keys to SoundKeys, whose KeysOf attribute covers them too.
 */
namespace Grellix.Game;

static partial class SoundKeys
{
    public const string Horn = "Horn", Crack = "Crack", Splat = "Splat", Wake = "Wake", Alarm = "Alarm";
}
