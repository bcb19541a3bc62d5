namespace Grellix.Domain;

/// <summary>One ascension tier: the points it needs and its rewards.</summary>
[DDEObject]
public sealed class AscendTierDef
{
    [DDE("key")] public string Key;
    [DDE("points_required")] public int PointsRequired;
    [DDE("tier", 0)] public int Tier;
    [DDE("drops")] public List<DropDef> drops;
}
