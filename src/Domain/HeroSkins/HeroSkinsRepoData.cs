/*
 * Holds the saved state of skins in two dictionaries, each under its own child name: one in the
 * older form, and one that HeroSkinsModel builds its models from.
 */
namespace Grellix.Domain;

/// <summary>The skins of heroes.</summary>
public sealed class HeroSkinsRepoData : UdObject
{
    /// <summary>Filled in older saves only.</summary>
    public readonly UdDict<Legacy_UnlockedHeroSkinData> Legacy305_UnlockedSkins;

    public readonly UdDict<HeroSkinData> AllSkins;

    public HeroSkinsRepoData(UdArgs args) : base(args)
    {
        Legacy305_UnlockedSkins = new(Child("unlocked_skins"), static args => new Legacy_UnlockedHeroSkinData(args));
        AllSkins = new(Child("all_skins"), static args => new HeroSkinData(args));
    }
}
