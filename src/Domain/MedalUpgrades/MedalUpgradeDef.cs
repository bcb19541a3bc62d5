namespace Grellix.Domain;

/// <summary>One medal-shop entry: the upgrades of a subcategory bought with medals.</summary>
[DDEObject]
public sealed class MedalUpgradeDef
{
    [DDE("key")] public string key;
    /// <summary>It draws from the upgrades of this category.</summary>
    [DDE("upgrades_sub_category"), DDEExternalKey(typeof(UpgradeDef), Column = "sub_category")] public string upgradesSubCategory;
    /// <summary>What a draw costs. "n" is how many there were.</summary>
    [DDE("price", DDE.Empty), DDEExternalKey(typeof(CurrencyDef)), DDEFormula("n", IsShared = false)] public Dictionary<string, FormulaBigDouble> price;
}
