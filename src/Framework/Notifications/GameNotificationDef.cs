namespace Grellix.Framework;

/// <summary>One local notification kind.</summary>
[DDEObject]
public sealed class GameNotificationDef
{
    [DDE("key")] public string key;
    /// <summary>Whether it is ever shown.</summary>
    [DDE("enabled")] public bool enabled;
    /// <summary>Players can switch off each channel of their own.</summary>
    [DDE("channel")] public string channel;
    /// <summary>Tells it from the others on the machine.</summary>
    [DDE("id")] public int id;
    /// <summary>For phones.</summary>
    [DDE("small_icon")] public string? smallIcon;
    /// <summary>For phones.</summary>
    [DDE("large_icon")] public string? largeIcon;
}
