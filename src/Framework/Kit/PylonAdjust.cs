namespace Grellix.Framework;

/// <summary>Reports to the attribution service.</summary>
public sealed class PylonAdjust(IPylonKit kit, string? adid) : IPylonAdjust
{
    static readonly IReadOnlyDictionary<string, object> nothing = new Dictionary<string, object>();

    public string? GetAdid() => adid;

    public void LogEvent(string eventToken) => kit.SendAttribution(eventToken, nothing);
}

/// <summary>The player's choice about his data, as the kit asks for it.</summary>
public sealed class PylonPrivacy(IPylonKit kit) : IPylonPrivacy
{
    public bool ShouldShowPrivacySettings() => kit.HasPrivacySettings;

    public void ShowPrivacySettings() => kit.ShowPrivacySettings();
}

public sealed class DummyUserTrackingService : IUserTrackingService;
