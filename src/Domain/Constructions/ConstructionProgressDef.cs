namespace Grellix.Domain;

/// <summary>Timed progress of a construction: how long it runs and what starting it costs.</summary>
[DDEObject]
public sealed class ConstructionProgressDef
{
    [DDE("key")] public string key;
    /// <summary>How long each level takes.</summary>
    [DDE("progress_seconds")] public int progressSeconds;
    /// <summary>How long the first levels take, one after the other, if not as long as all others.</summary>
    [DDE("first_seconds", DDE.Empty)] public List<int> firstSeconds;
    [DDE("start_cost", DDE.Empty), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, BigDouble> startCost;
    /// <summary>What skipping the rest is paid with.</summary>
    [DDE("skip_currency", ""), DDEExternalKey(typeof(CurrencyDef))] public string skipCurrency;
}
