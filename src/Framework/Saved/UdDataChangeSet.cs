namespace Grellix.Framework;

/// <summary>Is told at a commit what the transaction has changed.</summary>
public abstract class UdDataChangeSet
{
    /// <summary>The node's present content is new.</summary>
    public abstract void Update(UdObjectBase node);

    public abstract void Delete(UdObjectBase node);
}
