using System.Globalization;

namespace Grellix.Framework;

/// <summary>Until when interstitials stay away from a player who has just paid. Outlasts the program.</summary>
public static class InterstitialCooldownState
{
    const string INTERSTITIAL_THRESHOLD_KEY = "interstitial_threshold";

    public static DateTime NextInterstitialThreshold
    {
        get => DateTime.TryParse(
            Preferences.Get(INTERSTITIAL_THRESHOLD_KEY, ""), CultureInfo.InvariantCulture, DateTimeStyles.AdjustToUniversal | DateTimeStyles.AssumeUniversal, out var threshold)
            ? threshold
            : DateTime.MinValue;
        set => Preferences.Set(INTERSTITIAL_THRESHOLD_KEY, value.ToString("O", CultureInfo.InvariantCulture));
    }

    /// <summary>Begins anew, even if that ends an earlier pause sooner.</summary>
    public static void MarkNextInterstitialThreshold(int cooldownInMinutes) => NextInterstitialThreshold = Clock.UtcNow.AddMinutes(cooldownInMinutes);

    public static bool HasReachedInterstitialThreshold() => Clock.UtcNow > NextInterstitialThreshold;
}
