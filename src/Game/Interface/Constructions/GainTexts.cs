using System.Globalization;

namespace Grellix.Game;

/// <summary>Says in a few words what becomes better: "Reach 21 → 23 m".</summary>
static class GainTexts
{
    const float Percent = 100, Thousand = 1000;

    const char UnbrokenSpace = '\u00A0';

    /// <summary>No line ends within it. Of the load it says only what is added: beside the creature it is counted with its boosters.</summary>
    public static string Describe(HeroChange change)
    {
        var (now, next) = NumbersOf(change);
        return string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize($"GAIN_{change.Parameter}"), now, next, PercentOf(change), BigString.ToString(change.Parameter.Whole(change.Next) - change.Parameter.Whole(change.Now))).Replace(' ', UnbrokenSpace);
    }

    /// <summary>By so much of what it is now, it grows.</summary>
    public static int PercentOf(HeroChange change)
    {
        var now = change.Parameter.GetBoostOutputType() == BoostOutputType.Percent && !change.Parameter.IsChance() ? 1 + change.Now : change.Now;
        return ((change.Next - change.Now) * Percent / BigDouble.Max(now, 1)).RoundToIntUnsafe();
    }

    public static (string Now, string Next) NumbersOf(HeroChange change)
    {
        var isShare = change.Parameter.GetBoostOutputType() == BoostOutputType.Percent;
        var whole = change.Parameter.IsChance() ? 0 : 1;
        var (now, next) = isShare ? ((whole + change.Now) * Percent, (whole + change.Next) * Percent) : (change.Parameter.Whole(change.Now), change.Parameter.Whole(change.Next));
        return isShare && next >= Thousand // "1.1K%" would say nothing to anybody
            ? (now.RoundToIntUnsafe().ToString(CultureInfo.InvariantCulture), next.RoundToIntUnsafe().ToString(CultureInfo.InvariantCulture))
            : (BigString.ToStringWithContext(now, next), BigString.ToStringWithContext(next, now));
    }
}
