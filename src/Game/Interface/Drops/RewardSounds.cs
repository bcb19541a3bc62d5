namespace Grellix.Game;

static partial class SoundKeys
{
    public const string Chest = "Chest", IconLanded = "Icon_Landed";
}
