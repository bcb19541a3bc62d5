namespace Grellix.Domain;

/// <summary>One item of the shop, and whether it can be had now.</summary>
public sealed class StoreItemModel : Model<StoreItemDef, StoreItemData>
{
    readonly CurrencyPurchasesModel currencyPurchases;
    readonly StoreGiftsModel gifts;
    readonly TimedCardsModel timedCards;
    readonly LocationsModel locations;
    readonly ITimeService time;
    readonly Atom<bool> isOpened;
    readonly Computed<bool> isAvailable, isAvailableByCondition, isAvailableInCategory;

    public StoreItemModel(
        Lifetime lifetime, StoreItemDef def, StoreItemData data, LocationsModel locations, CurrencyPurchasesModel currencyPurchases, StoreGiftsModel gifts,
        TimedCardsModel timedCards, LookupCollection<StoreCategoryDef> categories, AppSharedFormulaContext formulas, ITimeService time) : base(lifetime, def, data)
    {
        this.currencyPurchases = currencyPurchases;
        this.gifts = gifts;
        this.timedCards = timedCards;
        this.locations = locations;
        this.time = time;
        isOpened = new Atom<bool>(lifetime, false);
        isAvailableByCondition = new Computed<bool>(lifetime, () => Def.conditionExpression is not { } condition || IsCountingDown() || condition.Calc(formulas));
        isAvailable = new Computed<bool>(lifetime, () => IsAvailableByCondition && CanBuyByLifeTime && CanBuyByCount && AvailableInLocation && HasWhatItSells());
        isAvailableInCategory = new Computed<bool>(lifetime, () => IsAvailable && categories.TryGet(Category, out var category) && category.IsEnabled(formulas));
    }

    public string Key => Def.key;
    public string? Location => Def.location;
    public string Category => Def.category;
    public string? StoreGroup => Def.storeGroup;
    public string? UiTemplate => Def.uiTemplate;
    public bool HasNewMention => Def.hasNewMention;
    public StoreItemType ItemType => Def.itemType;
    public string? IapPurchaseKey => Def.iapPurchaseKey;
    public string? CurrencyPurchaseKey => Def.currencyPurchaseKey;
    public string? PurchaseForCurrencyKey => Def.purchaseForCurrencyKey;
    public string? TimedCardKey => Def.timedCardKey;
    public string? StoreGiftKey => Def.storeGiftKey;
    public string? UpgradeKey => Def.upgradeKey;
    public string IconKey => string.IsNullOrEmpty(Def.iconKey) ? Key : Def.iconKey;

    /// <summary>Granted on top of what the item sells.</summary>
    public List<DropDef> ExtraDrops => Def.extraDrops;

    public List<string>? CurrencyUiTemplate => Def.currencyUiTemplate;
    public bool IgnoreInOffer => Def.ignoreInOffer;

    /// <summary>It is sold for a time only, which begins when the player has seen it.</summary>
    public bool HasTimer => Def.lifeTime != 0;

    public int BuyCount => Data.BuyCount.Value;
    public bool HasBeenSeen => Data.HasBeenSeen.Value;

    /// <summary>The shop is open. What runs out meanwhile can still be bought.</summary>
    public bool IsOpened { get => isOpened.Value; set => isOpened.Value = value; }

    public bool CanBuyByCount => Def.canBuyCount == 0 || BuyCount < Def.canBuyCount;

    /// <summary>A running countdown outlives the condition.</summary>
    public bool IsAvailableByCondition => isAvailableByCondition.Value;

    /// <summary>0 also before its time has begun.</summary>
    public int TotalSecondsLeft => (int)Math.Min(SecondsLeft, int.MaxValue);

    public bool CanBuyByLifeTime => IsAvailableByCondition && (!HasTimer || !HasEndLifeTime || IsOpened || SecondsLeft > 0);

    public bool AvailableInLocation => string.IsNullOrEmpty(Location) || Location == locations.Current.Key;

    public bool IsAvailable => isAvailable.Value;

    /// <summary>The same, and the shop shows its category.</summary>
    public bool IsAvailableInCategory => isAvailableInCategory.Value;

    public bool HasEndLifeTime => Data.EndLifeTime.Value != default;

    /// <summary>Its time should begin: he has seen it. It begins anew if the clock was put back, or the item would stay for too long.</summary>
    public bool ShouldStartLifeTime =>
        HasTimer && (!HasEndLifeTime || (Data.EndLifeTime.Value - time.Now).TotalSeconds > Def.lifeTime + 1) && HasBeenSeen && IsAvailableByCondition;

    double SecondsLeft => HasEndLifeTime ? Math.Clamp((Data.EndLifeTime.Value - time.Now).TotalSeconds, 0, Def.lifeTime) : 0;

    bool IsCountingDown()
    {
        using var untracked = Reactive.Untracked();
        return HasTimer && HasEndLifeTime && SecondsLeft > 0;
    }

    bool HasWhatItSells() => ItemType switch
    {
        StoreItemType.CurrencyPurchase => currencyPurchases.TryGet(CurrencyPurchaseKey, out var purchase) && purchase.IsAvailable,
        StoreItemType.Gift => gifts.TryGet(StoreGiftKey, out var gift) && gift.IsAvailable,
        StoreItemType.IapTimedCard => timedCards.TryGet(TimedCardKey, out var card) && card.IsAvailable,
        StoreItemType.IapPurchase or StoreItemType.IapWithBonusPurchase or StoreItemType.KeyIapPurchase or StoreItemType.PowerUp
            or StoreItemType.BundleIapPurchase or StoreItemType.PurchaseForCurrency => true,
        _ => false, // what is free comes only with an offer
    };
}
