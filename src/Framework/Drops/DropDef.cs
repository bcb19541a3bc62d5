namespace Grellix.Framework;

/// <summary>A reward in the configuration. Its type says which class it is.</summary>
[DDEObject, DDEBase("type")]
public abstract class DropDef
{
    [DDE("type")] public string type;
}

/// <summary>For builders that find nothing to give.</summary>
public sealed class NoDropException(DropDef def) : Exception($"No drop at '{def.GetType().Name}'");
