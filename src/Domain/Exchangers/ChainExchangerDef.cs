namespace Grellix.Domain;

/// <summary>One chain exchanger: a sequence of exchanges that resets after a time.</summary>
[DDEObject]
public sealed class ChainExchangerDef
{
    [DDE("key")] public string key;
    /// <summary>The building that trades.</summary>
    [DDE("construction_key"), DDEExternalKey(typeof(ConstructionDef))] public string constructionKey;
    /// <summary>Until the first one is offered again.</summary>
    [DDE("reset_seconds")] public int resetSeconds;
    [DDE("boost_tag", null)] public BoostTag? boostTag;
    /// <summary>What is offered, one after the other.</summary>
    [DDE("exchanges")] public List<ExchangeDef> exchanges;
    /// <summary>For each of them whether it stands out.</summary>
    [DDE("is_special")] public List<bool> isSpecial;
    /// <summary>What a new row costs at once.</summary>
    [DDE("skip_cost", DDE.Empty), DDEExternalKey(typeof(CurrencyDef)), DDEFormula("n")] public Dictionary<string, FormulaBigDouble> skipCost;
}
