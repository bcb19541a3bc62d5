namespace Grellix.Domain;

/// <summary>A timed card.</summary>
[DDEObject, DDEImpl(typeof(DropDef), "timed_card")]
public sealed class TimedCardDropDef : DropDef
{
    [DDE("key")] public string key;
}
