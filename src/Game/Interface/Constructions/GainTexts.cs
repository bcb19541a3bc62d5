using System.Globalization;

namespace Grellix.Game;

/// <summary>Says in a few words what becomes better: "Load 21 → 23".</summary>
static class GainTexts
{
    const float Percent = 100;

    public static string Describe(HeroChange change)
    {
        var (now, next) = change.Parameter.GetBoostOutputType() == BoostOutputType.Percent ? ((1 + change.Now) * Percent, (1 + change.Next) * Percent) : (change.Now, change.Next);
        var text = LocalizationService.Localize($"GAIN_{change.Parameter}");
        return string.Format(CultureInfo.InvariantCulture, text, BigString.ToStringWithContext(now, next), BigString.ToStringWithContext(next, now));
    }
}
