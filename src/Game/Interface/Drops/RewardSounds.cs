/*
 * Names reward sounds; FlightHome plays IconLanded when its icons have landed.
 */
namespace Grellix.Game;

static partial class SoundKeys
{
    public const string Chest = "Chest", Card = "Card", IconLanded = "Icon_Landed";
}
