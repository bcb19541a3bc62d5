namespace Grellix.Domain;

/// <summary>Settings of the world booster pick-ups.</summary>
[DDEObject]
public sealed class BoostersConfigDef
{
    [DDE("key")] public string key;
    [DDE("min_distance")] public float minSpawnDistance;
    [DDE("maximum_distance")] public float maximumSpawnDistance;
    [DDE("popup_delay")] public float popupDelay;
    [DDE("expire_duration")] public float expireDuration;
}
