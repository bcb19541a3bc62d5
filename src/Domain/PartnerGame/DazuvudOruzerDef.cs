namespace Grellix.Domain;

/// <summary>Settings of the partner promotion with the DazuvudOruzer game.</summary>
[DDEObject]
public sealed class DazuvudOruzerDef
{
    [DDE("key")] public string Key;
    [DDE("xp_per_level", DDE.Empty)] public List<int> xpPerMilestone;
}
