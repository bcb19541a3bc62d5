namespace Grellix.Framework;

/// <summary>One local notification kind.</summary>
[DDEObject]
public sealed class GameNotificationDef
{
    [DDE("key")] public string key;
    [DDE("enabled")] public bool enabled;
    [DDE("channel")] public string channel;
    [DDE("id")] public int id;
    [DDE("small_icon")] public string? smallIcon;
    [DDE("large_icon")] public string? largeIcon;
}
