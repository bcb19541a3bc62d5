/*
 * Maps a perk's type to its text key; null and unknown types count as upgrades.
 */
namespace Grellix.Domain;

public static class LevelUpPerkLocalization
{
    public static string GetTypeLocalizationKey(string? perkType) => perkType switch
    {
        "booster" => "LEVEL_UP_PERK_TYPE_booster",
        "resource" => "LEVEL_UP_PERK_TYPE_resource",
        _ => "LEVEL_UP_PERK_TYPE_upgrade",
    };
}
