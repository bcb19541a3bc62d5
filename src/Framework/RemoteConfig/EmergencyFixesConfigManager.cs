using System.Text.Json;

namespace Grellix.Framework;

/// <summary>Keeps corrections of the configuration that came from outside until the next start, which applies them.</summary>
public sealed class EmergencyFixesConfigManager
{
    const string EmergencyFixesConfigKey = "EmergencyFixesConfig";
    const string EmergencyFixesConfigSaveKey = "EmergencyFixesConfigSaveKey";

    [ThreadStatic] static EmergencyFixesConfigManager? instance;

    public static EmergencyFixesConfigManager Instance => instance ??= new();

    public void SetEmergencyFixesConfigData(Func<string, string?> getRemoteConfigValue)
    {
        var text = getRemoteConfigValue(EmergencyFixesConfigKey);
        if (!string.IsNullOrEmpty(text)) Preferences.Set(EmergencyFixesConfigSaveKey, text);
        else if (Preferences.Has(EmergencyFixesConfigSaveKey)) Preferences.Delete(EmergencyFixesConfigSaveKey);
    }

    /// <summary>The corrections, if there are any for exactly this version of the game.</summary>
    public RemoteConfigDataRoot? GetEmergencyFixesConfigData()
    {
        var text = Preferences.Get(EmergencyFixesConfigSaveKey, "");
        if (text.Length == 0) return null;
        try
        {
            var fixes = JsonSerializer.Deserialize<RemoteConfigDataRoot>(text);
            if (fixes?.ProjectVersion == Host.Version) return fixes;
            Log.Information($"The emergency fixes are for version {fixes?.ProjectVersion}, not for {Host.Version}");
        }
        catch (JsonException exception)
        {
            Log.Error($"The emergency fixes can't be read: {exception.Message}");
        }

        return null;
    }
}

/// <param name="ProjectVersion">The version of the game that the corrections are meant for.</param>
/// <param name="ConfigData">New values as configuration text, by file, row key and column.</param>
public sealed record RemoteConfigDataRoot(
    string? ProjectVersion, Dictionary<string, Dictionary<string, Dictionary<string, string?>?>?>? ConfigData);
