/*
 * Holds the keys of the messages about cold and warmth; they are keys and not texts, and
 * TemperatureWidgetState.Explain sends COLD_ABOUT.
 */
namespace Grellix.Game;

public static partial class UiConstants
{
    public static partial class Messages
    {
        public const string FREEZE_STAGE = "TEMPERATURE_FREEZE_STAGE";
        public const string COAT_HELPS = "TEMPERATURE_COAT_HELPS";
        public const string FIRE_HELPS = "TEMPERATURE_FIRE_HELPS";
        public const string COLD_BEGINS = "TEMPERATURE_MESSAGE1";
        public const string COLD_BITES = "TEMPERATURE_MESSAGE3";
        public const string COLD_ABOUT = "TEMPERATURE_ABOUT";
    }
}
