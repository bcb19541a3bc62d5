namespace Grellix.Domain;

/// <summary>One step of a chain exchanger.</summary>
[DDEObject]
public sealed class ExchangeDef
{
    [DDE("cost"), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, BigDouble> cost;
    [DDE("reward"), DDEExternalKey(typeof(CurrencyDef))] public Dictionary<string, BigDouble> reward;
}
