namespace Grellix.Domain;

/// <summary>A booster that works at once.</summary>
[DDEObject, DDEImpl(typeof(DropDef), "booster")]
public sealed class BoosterDropDef : DropDef
{
    [DDE("key"), DDEExternalKey(typeof(TimedLimitedBoosterDef))] public string key;
}
