namespace Grellix.Domain;

/// <summary>Camera tuning for one zone of a location.</summary>
[DDEObject]
public sealed class CameraSettingsDef
{
    [DDE("key")] public string key;
    /// <summary>Where the rest holds.</summary>
    [DDE("zone"), DDEConstant(typeof(CoreConstants.LocationZones))] public string zone;
    /// <summary>How much farther away the camera is from a larger creature. 1: as many times as it is larger.</summary>
    [DDE("scale_power")] public float scalePower;
    /// <summary>How much higher it rises for each metre a second that the creature runs.</summary>
    [DDE("velocity_factor")] public float velocityFactor;
    /// <summary>And for each that it could run.</summary>
    [DDE("movement_speed_factor")] public float movementSpeedFactor;
    /// <summary>It never stands higher.</summary>
    [DDE("max_y_offset")] public float maxYOffset;
}
