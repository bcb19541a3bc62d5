using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Grellix.Game;

/// <summary>A shop that asks whether the player would buy, and charges nothing. It remembers what was bought.</summary>
sealed class LocalStore : IStore
{
    const string FILE_NAME = "receipts.json";

    static readonly JsonSerializerOptions options = new() { WriteIndented = true, Converters = { new JsonStringEnumConverter() } };

    readonly LookupCollection<PurchaseDef> purchases;
    readonly LookupCollection<StoreItemDef> items;
    readonly List<Receipt> receipts;

    public LocalStore(LookupCollection<PurchaseDef> purchases, LookupCollection<StoreItemDef> items)
    {
        this.purchases = purchases;
        this.items = items;
        receipts = Read();
    }

    public IReadOnlyList<Receipt> Receipts => receipts;

    public string PriceText(string? key)
    {
        if (!purchases.TryGet(key, out var purchase) && items.TryGet(key, out var item)) purchases.TryGet(item.iapPurchaseKey, out purchase);
        return purchase is null ? "–" : string.Create(CultureInfo.InvariantCulture, $"{PriceOf(purchase):0.00}$");
    }

    public async Task<Receipt?> Buy(string purchaseKey)
    {
        if (!purchases.TryGet(purchaseKey, out var purchase)) return null;
        var wantsIt = await MessageBox.Ask(
            LocalizationService.Localize("STORE_TITLE"), string.Format(LocalizationService.Localize("STORE_QUESTION"), PriceText(purchaseKey)),
            LocalizationService.Localize("ALERT_BUTTON_YES"), LocalizationService.Localize("ALERT_BUTTON_NO"));
        if (!wantsIt) return null;

        var receipt = new Receipt(purchaseKey, purchase.type, PriceOf(purchase), Clock.UtcNow, Guid.NewGuid().ToString());
        receipts.Add(receipt);
        try
        {
            PlayerData.Replace(PlayerData.PathOf(FILE_NAME), JsonSerializer.SerializeToUtf8Bytes(receipts, options), forceToDisk: true);
            return receipt;
        }
        catch (IOException exception)
        {
            receipts.Remove(receipt);
            Log.Exception(exception, "The receipt can't be written, so nothing was bought");
            return null;
        }
    }

    static double PriceOf(PurchaseDef purchase) => purchase.priceUdsCents / 100.0;

    /// <summary>A damaged file is kept aside, and a new one begins.</summary>
    static List<Receipt> Read()
    {
        var path = PlayerData.PathOf(FILE_NAME);
        try
        {
            return PlayerData.Read(path) is { } bytes ? JsonSerializer.Deserialize<List<Receipt>>(bytes, options) ?? [] : [];
        }
        catch (Exception exception) when (exception is JsonException or IOException)
        {
            Log.Error($"'{path}' can't be read: {exception.Message}");
            if (exception is JsonException) PlayerData.SetAside(path);
            return [];
        }
    }
}

sealed class LocalStoreModule : ScriptableModule
{
    public override void Setup(ModuleSetup module) => module.Provides<IStore>();

    public override Task Install(Resolver resolver) => resolver.Register<IStore>().ToAsync<LocalStore>();
}
