namespace Grellix.Domain;

/// <summary>All that the shop and its offers can sell.</summary>
public sealed class StoreItemsModel(
    Lifetime lifetime, Func<StoreItemDef, StoreItemData, StoreItemModel> factory, LookupCollection<StoreItemDef> defs, GameData gameData, CurrenciesModel currencies,
    CurrencyPurchasesModel currencyPurchases, LookupCollection<PurchaseDef> purchases, LookupCollection<StoreCategoryDef> categories, AppSharedFormulaContext formulas)
    : KeyedSingleInstanceModel<StoreItemDef, StoreItemData, StoreItemModel>(lifetime, factory, defs, gameData.StoreItems.Lookup)
{
    Computed<List<StoreItemModel>>? timed;

    public List<StoreItemModel> AllValues => Values;

    /// <summary>Those that are sold for a time only. The others needn't be looked at.</summary>
    public List<StoreItemModel> TimedValues => (timed ??= new Computed<List<StoreItemModel>>(Lifetime, () => Values.FindAll(static item => item.HasTimer))).Value;

    /// <summary>What would cover a price, the cheapest that is enough first: packs for other currencies, then what costs money. Nothing that would still leave him short.</summary>
    public List<StoreItemModel> FindByCurrency(string currencyKey, BigDouble requiredAmount)
    {
        var missing = BigDouble.Max(BigDouble.Zero, requiredAmount - currencies.Get(currencyKey).Amount);
        var offered = Values.FindAll(item => !item.IgnoreInOffer && item.IsAvailable && categories.Get(item.Category).IsEnabled(formulas));

        var packs = from pack in currencyPurchases.Values
                    where pack.RewardCurrency == currencyKey && pack.IsReady
                    from item in offered
                    where item.CurrencyPurchaseKey == pack.Key
                    select (item, pack.Reward);
        var paid = from purchase in purchases.Items
                   let amount = purchase.drops is [CurrencyDropDef first, ..] && first.currency == currencyKey ? first.amount : null
                   where amount is not null
                   from item in offered
                   where item.IapPurchaseKey == purchase.key
                   select (item, amount.Value);
        return [.. Cover(missing, packs), .. Cover(missing, paid)];
    }

    /// <summary>What an item brings, as far as it is counted.</summary>
    public IEnumerable<string> CurrenciesOf(string itemKey) => !TryGet(itemKey, out var item) ? []
        : item.ExtraDrops.Concat(purchases.TryGet(item.IapPurchaseKey, out var purchase) ? purchase.drops : []).OfType<CurrencyDropDef>().Select(static drop => drop.currency);

    /// <summary>The first item of a group that the shop shows now.</summary>
    public bool HasAvailableGroup(string? storeGroup, ref StoreItemModel? item)
    {
        item = null;
        if (string.IsNullOrEmpty(storeGroup)) return false;
        foreach (var candidate in Values)
        {
            if (candidate.StoreGroup != storeGroup || !candidate.IsAvailableInCategory) continue;
            item = candidate;
            return true;
        }

        return false;
    }

    /// <summary>Where the shop sells something of that group. Empty if nowhere.</summary>
    public string StoreGroupToCategory(string? storeGroup)
    {
        StoreItemModel? item = null;
        return HasAvailableGroup(storeGroup, ref item) ? item!.Category : "";
    }

    static IEnumerable<StoreItemModel> Cover(BigDouble missing, IEnumerable<(StoreItemModel Item, BigDouble Amount)> offers) =>
        offers.Where(offer => offer.Amount >= missing).OrderBy(static offer => offer.Amount).Select(static offer => offer.Item);
}

public sealed class StoreItemsModule : KeyedModelModule<StoreItemDef, StoreItemData, StoreItemModel, StoreItemsModel>;
