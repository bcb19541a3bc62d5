using System.Globalization;

namespace Grellix.Game;

/// <summary>Says in a few words what becomes better: "Reach 21 → 23 m".</summary>
static class GainTexts
{
    const float Percent = 100, Thousand = 1000;

    /// <summary>From here on one reads the factor, as in the statistics.</summary>
    const float LargeShare = 10;

    const char UnbrokenSpace = '\u00A0';

    /// <summary>No line ends within it. Of the load it says only what is added: beside the creature it is counted with its boosters.</summary>
    public static string Describe(HeroChange change)
    {
        var (now, next) = NumbersOf(change);
        return string.Format(CultureInfo.InvariantCulture, TextOf(change.Parameter), now, next, PercentOf(change), BigString.ToString(change.Parameter.Whole(change.Next) - change.Parameter.Whole(change.Now))).Replace(' ', UnbrokenSpace);
    }

    /// <summary>Some lands pay in a money of their own.</summary>
    static string TextOf(HeroParameter parameter) => LocalizationService.Localize($"GAIN_{parameter}_{World.Default.Get<LocationsModel>().Current.Key}", LocalizationService.Localize($"GAIN_{parameter}"));

    /// <summary>Of Coins it says what is added to the sum that rows show: 43% and 8% make 51%.</summary>
    public static int PercentOf(HeroChange change) => ((change.Parameter == HeroParameter.BonusMoneyPercent && !IsFactor(change) ? change.Next - change.Now : change.Share) * Percent).RoundToIntUnsafe();

    /// <summary>What levels of an upgrade make of it, counted from the one that he has. Now is empty as long as he has nothing of it.</summary>
    public static (string Now, string Next) NumbersOf(UpgradeModel upgrade, int from, int to)
    {
        return (upgrade.PlayerChangeBetween(from, to) is { } change ? WholeOf(change, upgrade.BoostIsPercent) : null) ?? (Say(from), Say(to));

        string Say(int levels) => upgrade.BoostValueBefore(-levels) is var value && value == BigDouble.Zero ? "" : $"+{BigString.ToString(value)}{(upgrade.BoostIsPercent ? "%" : "")}";
    }

    /// <summary>Chances, pay and plain numbers are all that the creature has of them, from whatever source: beside the rest of it, a level's own share would promise too much. Null: it is another share, which speaks for itself.</summary>
    public static (string Now, string Next)? WholeOf(HeroChange change, bool isShare)
    {
        var (now, next) = NumbersOf(change);
        return change.Parameter.IsChance() ? ($"{now}%", $"{next}%")
            : change.Parameter == HeroParameter.UnitCostPercent ? (Pay(change.Now), Pay(change.Next))
            : change.Parameter == HeroParameter.BonusMoneyPercent ? (Bonus(change.Now), Bonus(change.Next))
            : isShare || change.Parameter.GetBoostOutputType() != BoostOutputType.Value ? null
            : (now, next);

        string Pay(BigDouble value) => $"×{BigString.ToString((1 + value) * change.TimesForCoins)}";

        string Bonus(BigDouble value) => value == BigDouble.Zero ? "" : IsFactor(change) ? $"×{BigString.ToString(1 + value)}" : $"+{(value * Percent).RoundToIntUnsafe()}%";
    }

    /// <summary>So many more Coins are said as "×11".</summary>
    static bool IsFactor(HeroChange change) => change.Next >= LargeShare;

    public static (string Now, string Next) NumbersOf(HeroChange change)
    {
        var isShare = change.Parameter.GetBoostOutputType() == BoostOutputType.Percent;
        var (now, next) = change.Parameter.IsChance() ? (change.Parameter.Whole(change.Now) * Percent, change.Parameter.Whole(change.Next) * Percent)
            : isShare ? ((1 + change.Now) * Percent, (1 + change.Next) * Percent) : (change.Parameter.Whole(change.Now), change.Parameter.Whole(change.Next));
        return isShare && next >= Thousand // "1.1K%" would say nothing to anybody
            ? (now.RoundToIntUnsafe().ToString(CultureInfo.InvariantCulture), next.RoundToIntUnsafe().ToString(CultureInfo.InvariantCulture))
            : (BigString.ToStringWithContext(now, next), BigString.ToStringWithContext(next, now));
    }
}
