/*
 * Supplies the texts and parameters that describe a level-up and its perk choice. The partial
 * record holds the fixed reasons and turns perk definitions into short labels, with a fallback
 * where a definition says too little. The static class below builds the parameter dictionary for a
 * level, and its longer variant extends the shorter one with the perk choice. None of it keeps
 * state.
 */
using System.Globalization;

namespace Grellix.Domain;

/// <summary>How the choice of perks at a new level is reported.</summary>
public sealed partial record LevelUpAnalyticsEvent
{
    public const string PerkAnalyticsKey = "levelUp_perk";
    public const string GetAllValue = "get_all";
    public const string ReshuffleReason = "level_up_perk_reshuffle";
    public const string GetAllReason = "level_up_perk_get_all";
    public const string FreeReason = "level_up_perk_free";
    /// <summary>
    /// Taken for payment type "rv" once the ad was watched. That case is tested before the one for
    /// crystals, so it wins if both flags are set.
    /// </summary>
    public const string RvRewardReason = "level_up_perk_RV";
    public const string GemsReason = "level_up_perk_gems";
    /// <summary>
    /// The fallback for an unknown or null payment type, and for "rv" when neither flag is set.
    /// </summary>
    public const string RewardReason = "level_up_perk_reward";

    /// <summary>Why a perk gave a currency.</summary>
    /// <param name="paymentType">"free", "rv" or "crystal".</param>
    /// <param name="adWatched">The player has watched an ad for it.</param>
    /// <param name="crystalsReplaceAd">There was no ad, and he paid.</param>
    public static string GetSlotCurrencyRewardReason(string? paymentType, bool adWatched, bool crystalsReplaceAd) => paymentType switch
    {
        "free" => FreeReason,
        "rv" when adWatched => RvRewardReason,
        "rv" when crystalsReplaceAd => GemsReason,
        "crystal" => GemsReason,
        _ => RewardReason,
    };

    /// <summary>The offered perks in the form "rarity:key; rarity:key".</summary>
    public static string FormatPerksAvailable(LevelUpPerkSelectionData selection, LookupCollection<PerkDef> perks)
    {
        ReadOnlySpan<string> slots = [selection.Slot0PerkKey.Value, selection.Slot1PerkKey.Value, selection.Slot2PerkKey.Value];
        var offered = new List<string>();
        // A slot whose key isn't among the perks is skipped, so the text may name fewer than
        // three, and is empty if none is found. The order of the slots is kept.
        foreach (var key in slots)
            if (perks.TryGet(key, out var perk))
                offered.Add($"{FormatRarity(perk.rarity)}:{perk.key}");
        return string.Join("; ", offered);
    }

    /// <summary>
    /// A perk without a rarity counts as "common". Lowering by invariant rules gives the same text
    /// on devices of any language.
    /// </summary>
    public static string FormatRarity(string? rarity) => string.IsNullOrEmpty(rarity) ? "common" : rarity.ToLowerInvariant();

    public static string FormatPerkType(PerkDef perk) => perk.perkType switch
    {
        "upgrade" => "upgrade",
        "resource" => FormatResourceType(perk),
        _ => perk.key,
    };

    /// <summary>
    /// Only the first currency drop counts: a perk that drops "gold" and then "gems" gives
    /// "resource_gold". Without a currency drop it is plain "resource".
    /// </summary>
    public static string FormatResourceType(PerkDef perk) =>
        perk.drops.OfType<CurrencyDropDef>().FirstOrDefault() is { } drop ? $"resource_{drop.currency}" : "resource";

    /// <summary>One of <see cref="AnalyticConstants.RvTypes"/>.</summary>
    public static string FormatRvType(PerkDef perk) => perk.perkType switch
    {
        "upgrade" => AnalyticConstants.RvTypes.Upgrade,
        "resource" => AnalyticConstants.RvTypes.Currency,
        _ => AnalyticConstants.RvTypes.Booster,
    };
}

/// <summary>What the publisher's kit hears with a new level.</summary>
public static class LevelUpPylonAdditionalParams
{
    /// <summary>
    /// The level is the key and the play time the value: level 7 after 42 minutes gives "7" = 42.
    /// </summary>
    public static Dictionary<string, object> ForLevelUp(int level, int playTimeMinutes) => new() { [level.ToString(CultureInfo.InvariantCulture)] = playTimeMinutes };

    public static Dictionary<string, object> ForLevelUpWithPerks(
        int level, int playTimeMinutes, string? perksAvailable, string? chosenRarity, string? chosenType, bool reshuffleDone, bool getAllDone)
    {
        var parameters = ForLevelUp(level, playTimeMinutes);
        parameters["perks_available"] = perksAvailable ?? "";
        parameters["reshuffle_done"] = reshuffleDone;
        parameters["get_all_done"] = getAllDone;
        // Rarity and type are left out when null, whereas a missing list of perks is sent as empty
        // text.
        if (chosenRarity is not null) parameters["perk_chosen_rarity"] = chosenRarity;
        if (chosenType is not null) parameters["perk_chosen_type"] = chosenType;
        return parameters;
    }
}
