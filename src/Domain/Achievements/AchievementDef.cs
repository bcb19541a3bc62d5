namespace Grellix.Domain;

/// <summary>One achievement measured on a named game property.</summary>
[DDEObject]
public sealed class AchievementDef
{
    [DDE("key")] public string key;
    /// <summary>The game property that it counts.</summary>
    [DDE("property")] public string property;
    /// <summary>Reached at this number.</summary>
    [DDE("value")] public int value;
    [DDE("step", null)] public int? step;
}
