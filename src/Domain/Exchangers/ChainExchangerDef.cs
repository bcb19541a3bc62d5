namespace Grellix.Domain;

/// <summary>One chain exchanger: a sequence of exchanges that resets after a time.</summary>
[DDEObject]
public sealed class ChainExchangerDef
{
    [DDE("key")] public string key;
    [DDE("construction_key"), DDEExternalKey(typeof(ConstructionDef))] public string constructionKey;
    [DDE("reset_seconds")] public int resetSeconds;
    [DDE("boost_tag", null)] public BoostTag? boostTag;
    [DDE("exchanges")] public List<ExchangeDef> exchanges;
    [DDE("is_special")] public List<bool> isSpecial;
    [DDE("skip_cost", DDE.Empty), DDEExternalKey(typeof(CurrencyDef)), DDEFormula("n")] public Dictionary<string, FormulaBigDouble> skipCost;
}
