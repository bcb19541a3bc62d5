namespace Grellix.Domain;

/// <summary>Timed progress of a construction: how long it runs and what starting it costs.</summary>
[DDEObject]
public sealed class ConstructionProgressDef
{
    [DDE("key")] public string key;
    /// <summary>How long each level takes.</summary>
    [DDE("progress_seconds")] public int progressSeconds;
    [DDE("start_cost", DDE.Empty), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, BigDouble> startCost;
    /// <summary>What skipping the rest is paid with.</summary>
    [DDE("skip_currency", ""), DDEExternalKey(typeof(CurrencyDef))] public string skipCurrency;
}
