namespace Grellix.Domain;

/// <summary>One step of a chain exchanger.</summary>
[DDEObject]
public sealed class ExchangeDef
{
    [DDE("cost"), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, BigDouble> cost;
    /// <summary>What else it costs, as formulas: who earns more pays more, as in the shop.</summary>
    [DDE("cost_dynamic", DDE.Empty), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, FormulaBigDouble> costDynamic;
    [DDE("reward"), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, BigDouble> reward;
}
