namespace Grellix.Domain;

/// <summary>Maps an ascension tier to a level.</summary>
[DDEObject]
public sealed class AscendTableDef
{
    [DDE("key")] public string Key;
    [DDE("tier", 0)] public int Tier;
    [DDE("level", 0)] public int Level;
}
