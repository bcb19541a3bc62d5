namespace Grellix.Framework;

/// <summary>Stands in the services' scene and holds the settings of the start.</summary>
public sealed class BootConfigurationsProvider : Script
{
    public PylonModuleConfig? pylonModuleConfig;

    [field: ThreadStatic]
    public static BootConfigurationsProvider? Instance { get; private set; }

    /// <summary>A scene without these settings has the usual ones.</summary>
    public static PylonModuleConfig GetPylonModuleConfig => Instance?.pylonModuleConfig ?? new PylonModuleConfig();

    protected override void OnCreated()
    {
        if (Instance is { Object.IsAlive: true }) Object.Destroy();
        else Instance = this;
    }
}

/// <summary>How many seconds the publisher kit may take for each step of its start.</summary>
public sealed class PylonModuleConfig
{
    public int remoteConfigTimeout = 10;
    public int consentTimeout = 5;

    public int RemoteConfigTimeout => remoteConfigTimeout;

    public int ConsentTimeout => consentTimeout;

    public int AdjustAdIdTimeout => 5;
}

/// <summary>Stand for outside services that have started. Nothing makes them in this build.</summary>
public static class SdkInitializationMarkers
{
    public sealed record Firebase;

    public sealed record Adjust;
}
