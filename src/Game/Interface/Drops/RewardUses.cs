using System.Globalization;

namespace Grellix.Game;

/// <summary>What a skin gives, and how that compares with the one that is worn now.</summary>
/// <param name="Use">What it gives as such.</param>
/// <param name="Gain">How much more that is, or that it is as much. Empty: there is nothing to compare.</param>
/// <param name="Loss">What the creature has only with the one that it wears. A reward says it as that one's advantage.</param>
/// <param name="Warning">If nothing of it is better: that it is less.</param>
/// <param name="IsBetterLeft">What it gives he has without wearing it, so he had better not change.</param>
readonly record struct SkinChange(string Use, string Gain, string Loss, string Warning, bool IsBetterLeft = false)
{
    public string UseAndGain => Gain.Length > 0 ? $"{Use}\n{Gain}" : Use;
}

/// <summary>Says in a few words what a thing does that is won: "Carries +2", or that it only looks good.</summary>
static class RewardUses
{
    public static string OfLooks => LocalizationService.Localize("REWARD_FOR_LOOKS");

    public static string OfDecoration(string decoration) => OfCurrency(decoration) is { Length: > 0 } use ? use : OfLooks;

    /// <summary>Of a building.</summary>
    public static string OfLevels(BigDouble levels) => string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize("REWARD_LEVELS"), levels);

    /// <summary>What its levels give, and how much that is: of several things, the first.</summary>
    /// <param name="card">Its key.</param>
    /// <param name="mostLetters">With more the number is left out: on a reward there is one row for it.</param>
    public static string OfCard(string card, int mostLetters = 17) =>
        LocalizationService.Localize($"REWARD_USE_{card}") is var use && GainOf(card) is var gain && use.Length + gain.Length <= mostLetters ? use + gain : use;

    /// <summary>Of a card that he doesn't have yet, that of its first level.</summary>
    static string GainOf(string card)
    {
        if (!World.Default.Get<CardsModel>().TryGet(card, out var own) || own.UpgradeAttributes is not [var gain, ..]) return "";
        var value = own.Level > 0 ? gain.currentValue : gain.nextValue;
        return gain.type == BoostType.AdditivePercent ? $" +{BigString.ToString(value)}%"
            : Enum.TryParse<HeroParameter>(gain.parameter, out var parameter) && IsShare(gain.type, parameter) ? $" +{BigString.ToString(value * 100)}%"
            : gain.type == BoostType.Additive ? $" +{BigString.ToString(value)}" : "";
    }

    /// <summary>Of items as well. Nothing, if everybody knows it.</summary>
    public static string OfCurrency(string currency) =>
        $"REWARD_USE_{currency}" is var key && LocalizationService.HasKey(key, LocalizationService.LANG_EN) ? LocalizationService.Localize(key) : "";

    /// <summary>Its name and what it is for, without who brings it.</summary>
    public static string AboutCurrency(string currency) => FirstSentence(CurrencyState.About + currency);

    public static string FirstSentence(string textKey) => LocalizationService.Localize(textKey) is var text && text.IndexOf('.') is var end and > 0 ? text[..(end + 1)] : text;

    public static string OfSkin(HeroSkinModel skin) => Join([.. GainsOf(skin).Select(Say), .. LastingOf(skin)]) is { Length: > 0 } gains ? gains : OfLooks;

    /// <summary>What changes if the creature puts the skin on.</summary>
    /// <param name="isInWardrobe">There each costume is compared, also with one that gives nothing while it is worn.</param>
    public static SkinChange ChangeBy(HeroSkinModel skin, HeroSkinsModel skins, bool isInWardrobe = false)
    {
        var mine = GainsOf(skin).ToList();
        var other = skins.Values.FirstOrDefault(other => other.IsSelected && other != skin && other.Type == skin.Type);
        var worn = other is null ? [] : GainsOf(other).ToList();
        var (more, less) = (Beyond(mine, worn).ToList(), Beyond(worn, mine).ToList());
        var isCompared = worn.Count > 0 || (isInWardrobe && other is { Type: HeroSkinType.PlayerBody });
        var givesOnlyForGood = mine.Count == 0 && less.Count > 0 && LastingGainsOf(skin).Any();
        var isHad = isInWardrobe && givesOnlyForGood && skin.IsUnlocked; // beside what he loses it would read as a part of that
        var use = isHad ? "" : Join([.. mine.Count > 0 ? [Text("REWARD_WORN", Join(mine.Select(Say)))] : (string[])[], .. LastingOf(skin)]);
        return new(use.Length > 0 || isHad ? use : OfLooks,
            givesOnlyForGood && !isInWardrobe ? Text("REWARD_BESIDE", NameOfWorn())
                : more.Exists(gain => worn.Exists(one => one.Parameter == gain.Parameter)) || (isCompared && more.Count > 0 && less.Count == 0) ? Text("REWARD_BETTER", NameOfWorn(), Join(more.Select(SayMore)))
                : isCompared && more.Count + less.Count == 0 ? Text("REWARD_AS_MUCH", NameOfWorn()) : "",
            less.Count == 0 || (givesOnlyForGood && !isInWardrobe) ? "" : isInWardrobe ? Text("REWARD_WORSE", NameOfWorn(), Join(less.Select(Say))).Replace('+', '−') : Text("REWARD_OTHER", NameOfWorn(), Join(less.Select(Say))),
            less.Count > 0 && more.Count == 0 && !LastingGainsOf(skin).Any() ? Text("REWARD_LESS", NameOfWorn()) : "",
            givesOnlyForGood);

        static string SayMore((BoostDetails.Item Item, HeroParameter Parameter) gain) => Text("REWARD_MORE", Say(gain)); // the other one may give as much for good

        string NameOfWorn() => LocalizationService.Localize($"HERO_SKIN_{other!.Key}");

        // By how much the first ones are better.
        static IEnumerable<(BoostDetails.Item Item, HeroParameter Parameter)> Beyond(List<(BoostDetails.Item Item, HeroParameter Parameter)> gains, List<(BoostDetails.Item Item, HeroParameter Parameter)> others) =>
            from gain in gains
            let more = gain.Item.value - others.Find(other => other.Parameter == gain.Parameter && other.Item.type == gain.Item.type).Item.value
            where more > BigDouble.Zero
            select (gain.Item with { value = more }, gain.Parameter);
    }

    /// <summary>While it is worn.</summary>
    public static IEnumerable<(BoostDetails.Item Item, HeroParameter Parameter)> GainsOf(HeroSkinModel skin) => GainsOf(skin.Def.heroUpgrade, skin.BoostsPreview);

    /// <summary>Whatever is worn.</summary>
    public static IEnumerable<(BoostDetails.Item Item, HeroParameter Parameter)> LastingGainsOf(HeroSkinModel skin) => GainsOf(skin.Def.lastingUpgrade, skin.LastingPreview);

    /// <summary>By how much the creature gets better with it, all that it does taken together. What it owns for good it has anyway.</summary>
    public static double ShareOf(HeroSkinModel skin, HeroModel hero) => (skin.IsUnlocked ? GainsOf(skin) : GainsOf(skin).Concat(LastingGainsOf(skin)))
        .Sum(gain => (gain.Item.type == BoostType.Additive && !IsShare(gain.Item.type, gain.Parameter) ? gain.Item.value / BigDouble.Max(hero.GetParameterValue(gain.Parameter), 1) : gain.Item.value).ToDoubleUnsafe());

    static IEnumerable<string> LastingOf(HeroSkinModel skin) =>
        Join(LastingGainsOf(skin).Select(Say)) is { Length: > 0 } gains ? [Text("REWARD_FOR_GOOD", gains)] : [];

    static string Text(string key, params object[] args) => string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize(key), args);

    static IEnumerable<(BoostDetails.Item Item, HeroParameter Parameter)> GainsOf(HeroBoostsDef? boosts, BoostCollection<HeroParameter> preview) =>
        from boost in boosts?.GetAllBoostsValid() ?? []
        from item in preview.CreateDetails(boost.parameter).Enumerate()
        select (item, boost.parameter);

    static string Join(IEnumerable<string> gains) => string.Join(", ", gains);

    static string Say((BoostDetails.Item Item, HeroParameter Parameter) gain) => $"{NameOf(gain.Parameter)} {Format(gain.Item, gain.Parameter)}";

    /// <summary>Some lands pay in a money of their own.</summary>
    static string NameOf(HeroParameter parameter) => LocalizationService.Localize($"STAT_{parameter}_{World.Default.Get<LocationsModel>().Current.Key}", LocalizationService.Localize($"STAT_{parameter}"));

    /// <summary>Whether what is added to it is a share: 0.05 is 5 %.</summary>
    public static bool IsShare(BoostType type, HeroParameter parameter) => type == BoostType.Additive && parameter.IsShare();

    static string Format(BoostDetails.Item gain, HeroParameter parameter) => gain.type switch
    {
        BoostType.Additive when !IsShare(gain.type, parameter) => $"+{BigString.ToString(gain.value)}",
        BoostType.Multiplicative => $"× {BigString.ToString(gain.value)}",
        _ => $"+{BigString.ToString(gain.value * 100)}%",
    };
}
