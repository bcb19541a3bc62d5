namespace Grellix.Domain;

/// <summary>Maps an ascension tier to a level.</summary>
[DDEObject]
public sealed class AscendTableDef
{
    [DDE("key")] public string Key;
    /// <summary>The rank at which somebody begins who is at that level when the ranks open.</summary>
    [DDE("tier", 0)] public int Tier;
    /// <summary>The level of the island up to which the row holds.</summary>
    [DDE("level", 0)] public int Level;
}
