using System.Globalization;

namespace Grellix.Game;

/// <summary>Says in a few words what a thing does that is won: "Carries +2", or that it only looks good.</summary>
static class RewardUses
{
    static string OfLooks => LocalizationService.Localize("REWARD_FOR_LOOKS");

    public static string OfDecoration(string decoration) => OfCurrency(decoration) is { Length: > 0 } use ? use : OfLooks;

    /// <summary>Of a building.</summary>
    public static string OfLevels(BigDouble levels) => string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize("REWARD_LEVELS"), levels);

    /// <summary>What its levels give.</summary>
    public static string OfCard(string card) => LocalizationService.Localize($"REWARD_USE_{card}");

    /// <summary>Of items as well. Nothing, if everybody knows it.</summary>
    public static string OfCurrency(string currency) =>
        $"REWARD_USE_{currency}" is var key && LocalizationService.HasKey(key, LocalizationService.LANG_EN) ? LocalizationService.Localize(key) : "";

    public static string OfSkin(HeroSkinModel skin) =>
        string.Join(", ", GainsOf(skin).Select(static gain => $"{LocalizationService.Localize($"STAT_{gain.Parameter}")} {Format(gain.Item, gain.Parameter)}")) is { Length: > 0 } gains ? gains : OfLooks;

    public static IEnumerable<(BoostDetails.Item Item, HeroParameter Parameter)> GainsOf(HeroSkinModel skin) =>
        from boost in skin.Def.heroUpgrade?.GetAllBoostsValid() ?? []
        from item in skin.BoostsPreview.CreateDetails(boost.parameter).Enumerate()
        select (item, boost.parameter);

    /// <summary>Whether what is added to it is a share: 0.05 is 5 %.</summary>
    public static bool IsShare(BoostType type, HeroParameter parameter) => type == BoostType.Additive && parameter.GetBoostOutputType() == BoostOutputType.Percent;

    static string Format(BoostDetails.Item gain, HeroParameter parameter) => gain.type switch
    {
        BoostType.Additive when !IsShare(gain.type, parameter) => $"+{BigString.ToString(gain.value)}",
        BoostType.Multiplicative => $"× {BigString.ToString(gain.value)}",
        _ => $"+{BigString.ToString(gain.value * 100)}%",
    };
}
