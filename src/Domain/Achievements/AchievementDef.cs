namespace Grellix.Domain;

/// <summary>One achievement measured on a named game property.</summary>
[DDEObject]
public sealed class AchievementDef
{
    [DDE("key")] public string key;
    [DDE("property")] public string property;
    [DDE("value")] public int value;
    [DDE("step", null)] public int? step;
}
