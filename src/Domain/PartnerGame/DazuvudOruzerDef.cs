namespace Grellix.Domain;

/// <summary>Settings of the partner promotion with the DazuvudOruzer game.</summary>
[DDEObject]
public sealed class DazuvudOruzerDef
{
    [DDE("key")] public string Key;
    /// <summary>The experience that fills one bottle, by the old level of the main place. Beyond the list the last one counts.</summary>
    [DDE("xp_per_level", DDE.Empty)] public List<int> xpPerMilestone;
}
