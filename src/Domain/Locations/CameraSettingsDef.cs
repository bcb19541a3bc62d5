namespace Grellix.Domain;

/// <summary>Camera tuning for one zone of a location.</summary>
[DDEObject]
public sealed class CameraSettingsDef
{
    [DDE("key")] public string key;
    [DDE("zone"), DDEConstant(typeof(CoreConstants.LocationZones))] public string zone;
    [DDE("scale_power")] public float scalePower;
    [DDE("velocity_factor")] public float velocityFactor;
    [DDE("movement_speed_factor")] public float movementSpeedFactor;
    [DDE("max_y_offset")] public float maxYOffset;
}
