/*
 * Looks up the camera values of a zone and hands them out as an immutable record, with fixed
 * values if no row fits.
 */
namespace Grellix.Domain;

/// <summary>How the camera behaves in one zone of a location.</summary>
public sealed record CameraSettingsForLocation(string Zone, float ScalePower, float VelocityFactor, float MovementSpeedFactor, float MaxYOffset);

public sealed class CameraSettingsModel(Lifetime lifetime, LookupCollection<CameraSettingsDef> defs) : Model(lifetime)
{
    /// <summary>
    /// The argument is compared with the zone of each row, so it must be a zone such as "World3",
    /// not the key of a location. The first match wins.
    /// </summary>
    public CameraSettingsForLocation GetCameraSettingsForLocation(string? location)
    {
        if (defs.Items.Find(def => def.zone == location) is { } def)
            return new CameraSettingsForLocation(def.zone, def.scalePower, def.velocityFactor, def.movementSpeedFactor, def.maxYOffset);
        Log.Error($"Camera settings not found for location {location}, using default settings.");
        // The record then says "default", not the zone that was asked for.
        return new CameraSettingsForLocation("default", 1, 1, 1, 600);
    }
}

public sealed class CameraSettingsModule : ScriptableModule
{
    public override void Setup(ModuleSetup module) => module.Provides<CameraSettingsModel>();

    public override Task Install(Resolver resolver) => resolver.Register<CameraSettingsModel>().ToAsync<CameraSettingsModel>();
}
