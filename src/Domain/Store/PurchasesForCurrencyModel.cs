namespace Grellix.Domain;

/// <summary>Rewards that are paid with a currency of the game.</summary>
public sealed class PurchaseForCurrencyModel(Lifetime lifetime, PurchaseForCurrencyDef def, PurchaseForCurrencyData data)
    : Model<PurchaseForCurrencyDef, PurchaseForCurrencyData>(lifetime, def, data)
{
    public string Key => Def.key;
    public string PriceCurrency => Def.priceCurrency ?? "";
    public BigDouble Price => Def.price;
    public List<DropDef> ExtraDrops => Def.extraDrops;
}

/// <summary>All that is sold for a currency of the game, packs of other currencies excepted.</summary>
public sealed class PurchasesForCurrencyModel(
    Lifetime lifetime, Func<PurchaseForCurrencyDef, PurchaseForCurrencyData, PurchaseForCurrencyModel> factory, LookupCollection<PurchaseForCurrencyDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<PurchaseForCurrencyDef, PurchaseForCurrencyData, PurchaseForCurrencyModel>(lifetime, factory, defs, gameData.PurchasesForCurrency.Lookup)
{
    public new List<PurchaseForCurrencyModel> Values => base.Values;
}

public sealed class PurchasesForCurrencyModule : KeyedModelModule<PurchaseForCurrencyDef, PurchaseForCurrencyData, PurchaseForCurrencyModel, PurchasesForCurrencyModel>;
