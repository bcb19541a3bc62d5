namespace Grellix.Domain;

/// <summary>One medal-shop entry: the upgrades of a subcategory bought with medals.</summary>
[DDEObject]
public sealed class MedalUpgradeDef
{
    [DDE("key")] public string key;
    [DDE("upgrades_sub_category"), DDEExternalKey(typeof(UpgradeDef), Column = "sub_category")] public string upgradesSubCategory;
    [DDE("price", DDE.Empty), DDEExternalKey(typeof(CurrencyDef)), DDEFormula("n", IsShared = false)] public Dictionary<string, FormulaBigDouble> price;
}
