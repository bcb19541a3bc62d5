using System.Globalization;

namespace Grellix.Game;

/// <summary>Says in a few words what becomes better: "Reach 21 → 23 m".</summary>
static class GainTexts
{
    const float Percent = 100, Thousand = 1000;

    /// <summary>The name of what raises the pay for each catch, where that counts only at home. "All animals pay" is what counts where he is.</summary>
    public const string CoinsAtHome = "COINS_AT_HOME";

    const char UnbrokenSpace = '\u00A0';

    /// <summary>No line ends within it. Of the load it says only what is added: beside the creature it is counted with its boosters.</summary>
    public static string Describe(HeroChange change)
    {
        var (now, next) = change.IsPay ? PayOf(change) : NumbersOf(change);
        return string.Format(CultureInfo.InvariantCulture, TextOf(change.Parameter), now, next, PercentOf(change), BigString.ToString(change.Parameter.Whole(change.Next) - change.Parameter.Whole(change.Now))).Replace(' ', UnbrokenSpace);
    }

    /// <summary>Some lands pay in a money of their own.</summary>
    static string TextOf(HeroParameter parameter) => LocalizationService.Localize($"GAIN_{parameter}_{World.Default.Get<LocationsModel>().Current.Key}", LocalizationService.Localize($"GAIN_{parameter}"));

    public static int PercentOf(HeroChange change) => (change.Share * Percent).RoundToIntUnsafe();

    /// <summary>"14 → 18", and of a share "100% → 200%".</summary>
    public static string ChangeOf(HeroChange change)
    {
        var ((now, next), unit) = (NumbersOf(change), change.Parameter.GetBoostOutputType() == BoostOutputType.Percent ? "%" : "");
        return $"{now}{unit} → {next}{unit}";
    }

    /// <summary>All that each catch pays, so many times its price: "×6.3", whatever it is that raises it. Elsewhere it names home, if it counts there.</summary>
    public static (string Now, string Next) PayOf(HeroChange change)
    {
        var (now, next) = ((1 + change.Now) * change.RestOfPay, (1 + change.Next) * change.RestOfPay);
        var text = $"×{BigString.ToStringWithContext(now, next)}";
        return (change.IsForHome ? string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize("PAY_AT_HOME"), text) : text, $"×{BigString.ToStringWithContext(next, now)}");
    }

    /// <summary>"×6.3 → ×6.5".</summary>
    public static string DescribePay(HeroChange change) => PayOf(change) is var (now, next) ? $"{now}{UnbrokenSpace}→{UnbrokenSpace}{next}" : "";

    /// <summary>"278 → 319", and what its next level makes of the pay beside that.</summary>
    public static string DescribeLevel(UpgradeModel upgrade)
    {
        var (now, next) = NumbersOf(upgrade, 0, 1);
        var text = now.Length > 0 ? $"{now} → {next}" : next;
        return upgrade is { PlayerChange.IsPay: false, PayChange: { } pay } && pay.Next > pay.Now ? $"{text}\n{LocalizationService.Localize(pay.IsForHome ? CoinsAtHome : "UPGRADE_COINS")} {DescribePay(pay with { IsForHome = false })}" : text;
    }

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
            : change.IsPay ? PayOf(change)
            : isShare || change.Parameter.GetBoostOutputType() != BoostOutputType.Value ? null
            : (now, next);
    }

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
