namespace Grellix.Domain;

/// <summary>Timed progress of a construction: how long it runs and what starting it costs.</summary>
[DDEObject]
public sealed class ConstructionProgressDef
{
    [DDE("key")] public string key;
    [DDE("progress_seconds")] public int progressSeconds;
    [DDE("start_cost", DDE.Empty), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, BigDouble> startCost;
    [DDE("skip_currency", ""), DDEExternalKey(typeof(CurrencyDef))] public string skipCurrency;
}
