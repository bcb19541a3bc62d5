/*
 * Gathers feature keys as typed fields, so that code refers to a field instead of repeating a
 * string. KeysOf ties the strings to the keys of FeatureDef, so a string has to change together
 * with its key there.
 */
namespace Grellix.Domain;

/// <summary>The features whose variant the code asks for.</summary>
[KeysOf(typeof(FeatureDef))]
public static class FeatureToggles
{
    public static readonly FeatureToggleName SkipInvestmentMineRewarded = "SkipInvestmentMineRewarded";
    public static readonly FeatureToggleName ScaleMultiplier = "ScaleMultiplier";
    public static readonly FeatureToggleName UnitZoneSkipGemsPerMinute = "UnitZoneSkipGemsPerMinute";
    public static readonly FeatureToggleName DraymorMainQuestLocalizationV2 = "DraymorMainQuestLocalizationV2";
    public static readonly FeatureToggleName IapInterstitialCooldown = "IapInterstitialCooldown";
    public static readonly FeatureToggleName ContextualEventChain = "ContextualEventChain";
    /// <summary>
    /// The key has an underscore that the field lacks, so it can't be taken from the field's name.
    /// </summary>
    public static readonly FeatureToggleName FasterFTUE = "Faster_FTUE";
    public static readonly FeatureToggleName NewLevelProgression = "NewLevelProgression";
    public static readonly FeatureToggleName GateQuestCountUnlock = "GateQuestCountUnlock";
    public static readonly FeatureToggleName LevelUpPhase2 = "LevelUpPhase2";
}
