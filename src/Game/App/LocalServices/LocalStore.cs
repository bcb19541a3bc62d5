using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Grellix.Game;

/// <summary>A shop in which the player pays with marbles, his pocket money. Nothing real is charged.</summary>
sealed class LocalStore : IStore
{
    const string FILE_NAME = "receipts.json";

    /// <summary>Who has such a part of a price may soon pay it.</summary>
    const double GoodPart = 0.5;

    readonly LookupCollection<PurchaseDef> purchases;
    readonly LookupCollection<StoreItemDef> items;
    readonly ITimeService time;
    readonly List<Receipt> receipts;
    readonly Atom<int> changes = new(0);
    readonly Computed<DateTime> today;

    public LocalStore(LookupCollection<PurchaseDef> purchases, LookupCollection<StoreItemDef> items, ITimeService time, UdPurchasesRepo granted)
    {
        this.purchases = purchases;
        this.items = items;
        this.time = time;
        today = new Computed<DateTime>(Lifetime.Eternal, () => Now.Date);
        receipts = Read();

        var hasChanged = StrikeOutWhatWasNeverGranted(granted);
        if (!receipts.Exists(static receipt => receipt.Purchase == PocketMoney.Key))
        {
            receipts.Add(PocketMoney.Gift(Now));
            hasChanged = true;
        }

        if (hasChanged) TrySave("The receipts can't be written");
        CountPocketMoney();
    }

    public IReadOnlyList<Receipt> Receipts => receipts;

    public string Balance
    {
        get
        {
            FollowMoney();
            using (Reactive.Untracked()) return PriceOf(CountPocketMoney());
        }
    }

    DateTime Now => time.Now.ToDateTime();

    public string PriceText(string? key) => Find(key) is { } purchase ? PriceOf(purchase.priceUdsCents) : "–";

    public bool IsWithinReach(string? key) => Find(key) is not { } purchase || CountPocketMoney() >= purchase.priceUdsCents * GoodPart;

    public bool IsTooDear(string? key)
    {
        FollowMoney();
        using (Reactive.Untracked()) return Find(key) is { } purchase && CountPocketMoney() < purchase.priceUdsCents;
    }

    public async Task<Receipt?> Buy(string purchaseKey)
    {
        if (!purchases.TryGet(purchaseKey, out var purchase)) return null;
        var (price, money) = (purchase.priceUdsCents, CountPocketMoney());
        if (price > money)
        {
            await TellHowLongItTakes(price, money);
            return null;
        }

        if (!await Ask(NameOf(purchase), price, money) || price > CountPocketMoney()) return null;

        var receipt = new Receipt(purchaseKey, purchase.type, price / 100.0, Now, Guid.NewGuid().ToString());
        receipts.Add(receipt);
        changes.Value++;
        if (TrySave("The receipt can't be written, so nothing was bought")) return receipt;
        receipts.Remove(receipt);
        changes.Value++;
        return null;
    }

    public int DaysLeft(string purchaseKey)
    {
        CountPocketMoney(); // it notes a clock that was put back
        return PlanDays.Left(receipts, purchaseKey, Now);
    }

    public void TakeBack(Receipt receipt)
    {
        if (!receipts.Remove(receipt)) return;
        changes.Value++;
        TrySave("The receipt can't be taken back now, but at the next start");
    }

    /// <summary>A page shows it anew after each purchase and at midnight, not in each frame.</summary>
    void FollowMoney()
    {
        _ = changes.Value;
        _ = today.Value;
    }

    PurchaseDef? Find(string? key)
    {
        if (!purchases.TryGet(key, out var purchase) && items.TryGet(key, out var item)) purchases.TryGet(item.iapPurchaseKey, out purchase);
        return purchase;
    }

    /// <summary>He may have pressed a price twice: the second press isn't meant for what stands there now.</summary>
    static async Task<bool> Ask(string name, int price, int money) => await ProgramPanels.Show(new ProgramPanel(LocalizationService.Localize("STORE_TITLE"))
    {
        Text = string.Format(LocalizationService.Localize(name.Length > 0 ? "STORE_QUESTION_NAMED" : "STORE_QUESTION"), price, money, name),
        Yes = LocalizationService.Localize("ALERT_BUTTON_YES"),
        No = LocalizationService.Localize("ALERT_BUTTON_NO"),
        IgnoresSecondPress = true,
    }) == PanelAnswer.Yes;

    /// <summary>As its card calls it. An offer without a name is called what it brings, if that is certain.</summary>
    static string NameOf(PurchaseDef purchase) => LocalizationService.Localize($"STORE_ITEM_{purchase.key}",
        purchase.drops?.TrueForAll(static drop => drop is CurrencyDropDef { amount: not null }) == true
            ? string.Join(", ", purchase.drops.Cast<CurrencyDropDef>().Select(static drop => Amounts.Say(BigString.ToString(drop.amount!.Value), drop.currency))) : "");

    static Task TellHowLongItTakes(int price, int money)
    {
        var days = PocketMoney.DaysUntil(price, money);
        var wait = string.Format(LocalizationService.Localize(days == 1 ? "STORE_WAIT_ONE" : "STORE_WAIT"), days);
        return MessageBox.Show(
            LocalizationService.Localize("STORE_TITLE"), $"{string.Format(LocalizationService.Localize("STORE_TOO_DEAR"), price, money)} {wait}",
            LocalizationService.Localize("ALERT_BUTTON_OK"));
    }

    static string PriceOf(int marbles) => string.Create(CultureInfo.InvariantCulture, $"{marbles}<sprite name=marble>");

    int CountPocketMoney()
    {
        var (cents, lastDay) = PocketMoney.Reckon(receipts, Now);
        if (Now.Date < lastDay)
        {
            receipts.Add(PocketMoney.Note(Now)); // or it would stand still until that day comes again
            TrySave("The day can't be noted");
        }

        return cents;
    }

    /// <summary>Who was torn out of the game between receipt and save has paid for nothing, and who went back to an older save no longer has it.</summary>
    bool StrikeOutWhatWasNeverGranted(UdPurchasesRepo granted)
    {
        var counts = new Dictionary<string, int>();
        return receipts.RemoveAll(receipt =>
        {
            if (receipt.Purchase == PocketMoney.Key) return false;
            var count = counts[receipt.Purchase] = counts.GetValueOrDefault(receipt.Purchase) + 1;
            return count > (granted.Lookup.TryGetValue(receipt.Purchase, out var purchase) ? purchase.PurchasesCount.Value : 0);
        }) > 0;
    }

    bool TrySave(string failure)
    {
        if (!PlayerData.IsOpen) return true; // a test plays without files
        try
        {
            PlayerData.Replace(PlayerData.PathOf(FILE_NAME), JsonSerializer.SerializeToUtf8Bytes(receipts, ReceiptFormat.Default.ListReceipt), forceToDisk: true);
            return true;
        }
        catch (IOException exception)
        {
            Log.Exception(exception, failure);
            return false;
        }
    }

    /// <summary>A damaged file is kept aside, and a new one begins.</summary>
    static List<Receipt> Read()
    {
        if (!PlayerData.IsOpen) return [];
        var path = PlayerData.PathOf(FILE_NAME);
        try
        {
            return PlayerData.Read(path) is { } bytes ? JsonSerializer.Deserialize(bytes, ReceiptFormat.Default.ListReceipt) ?? [] : [];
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

/// <summary>Made by the compiler, because each start reads them.</summary>
[JsonSourceGenerationOptions(WriteIndented = true, UseStringEnumConverter = true)]
[JsonSerializable(typeof(List<Receipt>))]
sealed partial class ReceiptFormat : JsonSerializerContext;
