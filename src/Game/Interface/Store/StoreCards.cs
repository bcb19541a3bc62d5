namespace Grellix.Game;

/// <summary>A card on which the store sells something.</summary>
public abstract record StoreCardWidget : Widget
{
    /// <summary>Its template.</summary>
    public string ViewReference { get; set; } = UiConstants.Views.Purchases.Items.Iap;

    public Action? OnBuy { get; set; }

    /// <summary>It stands in a question, whose answers are the buttons.</summary>
    public bool IsAsked { get; set; }

    /// <summary>Told how a purchase has ended.</summary>
    public Action<bool>? AfterBuy { get; set; }

    /// <summary>That is told only when he has seen his reward.</summary>
    public bool WaitForCollect { get; set; }
}

/// <summary>What all cards do that are paid with money.</summary>
static class MoneyCards
{
    public static void Sell(this StoreCardWidget card, World world, string storeItemKey, string location = "shop")
    {
        if (SellingRunners.IsActive) return; // the second tap of two
        world.InitiateFlowOfTap(new PurchaseStoreItemByIapFlow(storeItemKey, location, card.WaitForCollect, card.AfterBuy)).Forget();
        card.OnBuy?.Invoke();
    }

    /// <summary>All that a purchase grants: its own rewards, then those of the item.</summary>
    public static List<DropDef> DropsOf(this GameDef def, string purchaseKey, StoreItemModel item) => [.. def.Purchases.Get(purchaseKey).drops, .. item.ExtraDrops];
}
