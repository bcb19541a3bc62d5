namespace Grellix.Domain;

/// <summary>One tracked progression milestone that sends a level-progression analytics event when reached.</summary>
[DDEObject]
public sealed class ProgressTrackDef
{
    [DDE("key")] public string key;
    /// <summary>Reported from this level on.</summary>
    [DDE("min_level")] public int minLevel;
    /// <summary>The back ends that hear of it, and what each calls it.</summary>
    [DDE("adapters")] public Dictionary<string, string> adapters;
    /// <summary>What the others call it.</summary>
    [DDE("event_name")] public string eventName;
    [DDE("parameter_name", null)] public string? parameterName;
    /// <summary>Reported while this holds.</summary>
    [DDE("condition", null)] public FormulaPredicate? condition;
}
