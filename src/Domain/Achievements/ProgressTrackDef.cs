namespace Grellix.Domain;

/// <summary>One tracked progression milestone that sends a level-progression analytics event when reached.</summary>
[DDEObject]
public sealed class ProgressTrackDef
{
    [DDE("key")] public string key;
    [DDE("min_level")] public int minLevel;
    [DDE("adapters")] public Dictionary<string, string> adapters;
    [DDE("event_name")] public string eventName;
    [DDE("parameter_name", null)] public string? parameterName;
    [DDE("condition", null)] public FormulaPredicate? condition;
}
