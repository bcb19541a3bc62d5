namespace Grellix.Game;

/// <summary>Asks whether he wants a pack of currency, and sells it.</summary>
/// <param name="PurchaseKey">The pack, and the item of the store that sells it.</param>
/// <param name="CategoryKey">Where its card stands.</param>
/// <param name="OnResult">Told once whether he has bought it.</param>
public readonly record struct StartCurrencyPurchaseFlow(string PurchaseKey, string CategoryKey, Action<bool>? OnResult) : IFlow;

public sealed class StartCurrencyPurchaseFlowRunner(CurrenciesModel currencies, CurrencyPurchasesModel purchases, StoreItemsModel items)
    : IFlowRunner<StartCurrencyPurchaseFlow>, ISellingRunner
{
    public async Task Execute(FlowContext context, StartCurrencyPurchaseFlow flow)
    {
        var isBought = false;
        try
        {
            var item = items.Get(flow.PurchaseKey);
            var pack = purchases.Get(flow.PurchaseKey);
            if (!pack.IsReady || !await context.ConfirmPurchase(item.Key, currencies.Get(pack.PriceCurrency), pack.Price) || pack.Reward == BigDouble.Zero) return;

            context.Execute(new CurrencyPurchaseAddDropCommand(pack.Key, flow.CategoryKey));
            isBought = true;
            context.PublishEvent(new OnCurrencyPurchaseSuccessEventData(isGift: false, pack.Key, flow.CategoryKey, (int)pack.Price.ToDoubleUnsafe()));
        }
        finally
        {
            flow.OnResult?.Invoke(isBought);
        }
    }
}

/// <summary>Asks whether he wants rewards that cost a currency of the game, and sells them.</summary>
/// <param name="PurchaseKey">What is sold, and the item of the store that sells it.</param>
/// <param name="CategoryKey">Where its card stands.</param>
/// <param name="OnResult">Told once whether he has bought them.</param>
public readonly record struct StartPurchaseForCurrencyFlow(string PurchaseKey, string CategoryKey, Action<bool>? OnResult) : IFlow;

public sealed class StartPurchaseForCurrencyFlowRunner(CurrenciesModel currencies, PurchasesForCurrencyModel purchases) : IFlowRunner<StartPurchaseForCurrencyFlow>, ISellingRunner
{
    public async Task Execute(FlowContext context, StartPurchaseForCurrencyFlow flow)
    {
        var isBought = false;
        try
        {
            var purchase = purchases.Get(flow.PurchaseKey);
            if (!await context.ConfirmPurchase(purchase.Key, currencies.Get(purchase.PriceCurrency), purchase.Price) || purchase.ExtraDrops is null or []) return;
            context.Execute(new PurchaseForCurrencyAddDropCommand(purchase.Key, flow.CategoryKey));
            isBought = true;
        }
        finally
        {
            flow.OnResult?.Invoke(isBought);
        }
    }
}

/// <summary>Asks whether he wants the next level of an upgrade, and sells it.</summary>
public readonly record struct StartPowerUpPurchaseFlow(string UpgradeKey) : IFlow;

public sealed class StartPowerUpPurchaseFlowRunner(UpgradesModel upgrades, CurrenciesModel currencies) : IFlowRunner<StartPowerUpPurchaseFlow>, ISellingRunner
{
    public async Task Execute(FlowContext context, StartPowerUpPurchaseFlow flow)
    {
        var upgrade = upgrades.Get(flow.UpgradeKey);
        if (upgrade.UpgradeAvailability.Type is not (UpgradeAvailabilityType.Available or UpgradeAvailabilityType.NoEnoughCurrency)) return;
        var (currency, price) = upgrade.UpgradePrices.FirstOrDefault(); // the card shows no other
        if (!await context.ConfirmPurchase(upgrade.Key, currencies.Get(currency ?? CurrencyKeys.HardCurrency), price)) return;
        if (upgrade.UpgradeAvailability.Type == UpgradeAvailabilityType.Available) context.Execute(new UpgradeCommand(upgrade.Key, "", false));
    }
}

/// <summary>Shows what he is about to buy. True if he wants it.</summary>
public readonly record struct OpenPurchaseConfirmationScreenFlow(string StoreItemKey) : IFlow<bool>;

public sealed class OpenConfirmationScreenFlowRunner : IFlowRunner<OpenPurchaseConfirmationScreenFlow, bool>
{
    public Task<bool> Execute(FlowContext context, OpenPurchaseConfirmationScreenFlow flow) => NavigatorRoutes.PushPurchaseConfirmAndWait(context.RootNavigator, flow.StoreItemKey);
}

static class PurchaseConfirmation
{
    /// <summary>Missions count what was spent.</summary>
    public static SpendCurrenciesOnUpgradeEvent Describe(string storeItemKey, CurrencyPurchasesModel packs, UpgradesModel upgrades)
    {
        if (packs.TryGet(storeItemKey, out var pack))
            return new SpendCurrenciesOnUpgradeEvent("shop", null, new Dictionary<string, BigDouble> { [pack.PriceCurrency] = pack.Price });
        var prices = upgrades.TryGet(storeItemKey, out var upgrade) ? upgrade.UpgradePrices.Take(1) : [];
        return new SpendCurrenciesOnUpgradeEvent(storeItemKey, null, prices.ToDictionary());
    }

    /// <summary>True if he can pay, wants it, and can still pay then: the world goes on while he thinks. Otherwise he is told what is missing.</summary>
    public static async Task<bool> ConfirmPurchase(this FlowContext context, string storeItemKey, CurrencyModel currency, BigDouble price)
    {
        if (SellingRunners.IsAnotherActive) return false;
        if (currency.IsEnough(price))
        {
            if (!await context.InitiateFlow(new OpenPurchaseConfirmationScreenFlow(storeItemKey), default(bool))) return false;
            if (currency.IsEnough(price)) return true;
        }

        await NavigatorRoutes.PushPurchaseNotEnough(context.RootNavigator, currency.Key, price - currency.Data.Amount.Value);
        return false;
    }
}
