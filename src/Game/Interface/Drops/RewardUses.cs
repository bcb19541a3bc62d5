namespace Grellix.Game;

/// <summary>Says in a few words what a thing does that is won: "Carries +2", or that it only looks good.</summary>
static class RewardUses
{
    public static string OfDecoration => LocalizationService.Localize("REWARD_FOR_LOOKS");

    public static string OfSkin(HeroSkinModel skin) =>
        string.Join(", ", GainsOf(skin).Select(static gain => $"{LocalizationService.Localize($"STAT_{gain.Parameter}")} {Format(gain.Item)}")) is { Length: > 0 } gains ? gains : OfDecoration;

    public static IEnumerable<(BoostDetails.Item Item, HeroParameter Parameter)> GainsOf(HeroSkinModel skin) =>
        from boost in skin.Def.heroUpgrade?.GetAllBoostsValid() ?? []
        from item in skin.BoostsPreview.CreateDetails(boost.parameter).Enumerate()
        select (item, boost.parameter);

    static string Format(BoostDetails.Item gain) => gain.type switch
    {
        BoostType.Additive => $"+{BigString.ToString(gain.value)}",
        BoostType.Multiplicative => $"× {BigString.ToString(gain.value)}",
        _ => $"+{BigString.ToString(gain.value * 100)}%",
    };
}
