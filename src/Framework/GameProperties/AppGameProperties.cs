/*
 * Defines the names of on/off properties as constants, so that code reading and code writing a
 * property share one spelling. Plain texts are converted to names; the settings that pass true as
 * a second argument call the constructor instead.
 */
namespace Grellix.Framework;

public static class AppGameProperties
{
    public static readonly BoolGamePropertyName HasSubscription = "has_subscription";

    /// <summary>Developers see modifiers that change nothing, too.</summary>
    public static readonly BoolGamePropertyName ShowNothingBoostsInDetails = "show_nothing_boosts";
}

/// <summary>What the player has set.</summary>
public static class SettingsGameProperties
{
    public static readonly BoolGamePropertyName Vibration = new("Vibration", true);
    public static readonly BoolGamePropertyName HighQuality = new("HighQuality", true);
    public static readonly BoolGamePropertyName BatterySave = "BatterySave";
    public static readonly BoolGamePropertyName FrameRateCounter = "FrameRateCounter";
    public static readonly BoolGamePropertyName PushNotifications = new("PushNotifications", true);
}
