namespace Grellix.Domain;

/// <summary>One ascension tier: the points it needs and its rewards.</summary>
[DDEObject]
public sealed class AscendTierDef
{
    [DDE("key")] public string Key;
    /// <summary>How many Laurels reach it.</summary>
    [DDE("points_required")] public int PointsRequired;
    /// <summary>The rank to which it belongs. Each has several rewards.</summary>
    [DDE("tier", 0)] public int Tier;
    /// <summary>What one gets.</summary>
    [DDE("drops")] public List<DropDef> drops;
}
