/*
 * Shows the store card of a bundle: one in-app purchase that grants several drops. The widget
 * carries the store item and its category, and the state reads key, price and time left from that
 * item whenever they are asked for. The drops are looked up by the purchase key and turned into
 * one child widget each. The view puts these children into its panels and sends its "buy" event to
 * Purchase.
 */
namespace Grellix.Game;

/// <summary>Sells several things together, perhaps for a while only.</summary>
public sealed record PurchasesBundleIapItemWidget : StoreCardWidget
{
    public PurchasesBundleIapItemWidget(StoreItemModel storeItem, string categoryKey)
    {
        StoreItem = storeItem;
        CategoryKey = categoryKey;
        ViewReference = UiConstants.Views.Purchases.Items.BundleIap;
    }

    public StoreItemModel StoreItem { get; }

    public string CategoryKey { get; }
}

public interface IPurchasesBundleIapItemState : IViewState
{
    string CategoryKey { get; }

    string PurchaseKey { get; }

    string LocalizationKey { get; }

    string LocalizedPrice { get; }

    /// <summary>The player can't pay it now.</summary>
    bool IsTooDear { get; }

    bool HasNewMention { get; }

    bool HasTimer { get; }

    int Seconds { get; }

    IReadOnlyList<WidgetState> DropStates { get; }

    int DropsCount { get; }

    void Purchase();
}

public sealed class PurchasesBundleIapItemState : ViewState<PurchasesBundleIapItemWidget>, IPurchasesBundleIapItemState
{
    [Inject] readonly GameDef def = null!;
    [Inject] readonly CurrenciesModel currencies = null!;
    [Inject] readonly IStore store = null!;
    [Inject] readonly World world = null!;

    readonly ChildrenHolder drops;

    /// <summary>
    /// Only hands the method over. The injected fields are still null while the constructor runs,
    /// so BuildDrops must not be called here.
    /// </summary>
    public PurchasesBundleIapItemState() => drops = Children(BuildDrops);

    public override string View => Widget.ViewReference;

    public string CategoryKey => Widget.CategoryKey;

    public string PurchaseKey => Item.IapPurchaseKey ?? "";

    public string LocalizationKey => Item.IconKey;

    public string LocalizedPrice => store.PriceText(PurchaseKey);

    public bool IsTooDear => store.IsTooDear(PurchaseKey);

    public bool HasNewMention => Item.HasNewMention;

    public bool HasTimer => Item.HasTimer;

    public int Seconds => Item.TotalSecondsLeft;

    public IReadOnlyList<WidgetState> DropStates => drops.States;

    public int DropsCount => Drops.Count;

    StoreItemModel Item => Widget.StoreItem;

    List<DropDef> Drops => def.DropsOf(PurchaseKey, Item);

    /// <summary>
    /// Sells by the key of the store item, while price and drops are looked up by PurchaseKey.
    /// </summary>
    public void Purchase() => Widget.Sell(world, Item.Key);

    List<Widget> BuildDrops()
    {
        using var untracked = Reactive.Untracked(); // its amounts stay those of the moment in which the card was opened
        // The place of a drop picks its template. With two templates and three drops, the third
        // gets Math.Min(2, 1) = 1, the second template again. A null or empty list gives the
        // compact view.
        return [.. Drops.Select((drop, place) => BuildDrop(drop, TemplateAt(place)))];
    }

    /// <summary>What comes after the last template looks like it.</summary>
    string TemplateAt(int place) => Item.CurrencyUiTemplate is { Count: > 0 } templates ? templates[Math.Min(place, templates.Count - 1)] : UiConstants.Views.Currencies.CurrencyCompactView;

    /// <summary>
    /// A drop that is no currency still yields a widget, so the children keep the places of their
    /// drops: with currency, other, currency, the second panel gets the empty one.
    /// </summary>
    Widget BuildDrop(DropDef drop, string template) => drop is CurrencyDropDef currency
        ? new PurchasesCurrencyWidget(currency.currency, currencies.CalculateAmount(currency)) { Template = template }
        : new EmptyWidget();
}

public sealed class PurchasesBundleIapItemView : AutoView<IPurchasesBundleIapItemState>
{
    public ViewPanel drop1 = new(), drop2 = new(), drop3 = new(), drop4 = new();

    protected override AutoViewVariableBinding[] Variables => [this.Variable("has_to_show_timer", () => State is { HasTimer: true, Seconds: > 0 })];

    protected override AutoViewEventBinding[] Events => [this.Event("buy", () => State.Purchase())];

    protected override void Render()
    {
        base.Render();
        ViewPanel[] panels = [drop1, drop2, drop3, drop4];
        // Both limits are needed: two drops fill drop1 and drop2, and of six drops the last two
        // have no panel.
        for (var i = 0; i < panels.Length && i < State.DropStates.Count; i++) panels[i].Render(State.DropStates[i]);
    }
}
