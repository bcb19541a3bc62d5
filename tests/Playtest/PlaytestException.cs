namespace Grellix.Playtest;

/// <summary>The game isn't as the script expects it, or the script can't be followed.</summary>
sealed class PlaytestException(string message) : Exception(message);
