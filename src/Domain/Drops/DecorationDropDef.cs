namespace Grellix.Domain;

/// <summary>A decoration.</summary>
[DDEObject, DDEImpl(typeof(DropDef), "decor")]
public sealed class DecorationDropDef : DropDef
{
    [DDE("key")] public string key;
}
