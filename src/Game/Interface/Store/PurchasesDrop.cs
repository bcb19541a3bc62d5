/*
 * Shows the main drop of a purchase together with the extra amount of the same currency.
 * PurchasesDropState looks at the first drop and builds a currency widget for it, passing the
 * whole list along. PurchasesCurrencyDropState then sums the matching drops of that list and
 * derives the total, the extra percentage and the view from them.
 */
namespace Grellix.Game;

/// <summary>What a purchase grants first. If that is a currency, all of it that the purchase grants.</summary>
public sealed record PurchasesDropWidget(IReadOnlyList<DropDef> Drops, string PurchaseKey, string CategoryKey) : Widget;

public sealed class PurchasesDropState : BuildState<PurchasesDropWidget>
{
    /// <summary>
    /// An empty list gives null here, which fails the type test just as a drop of another kind
    /// does; both end in the empty widget.
    /// </summary>
    protected override Widget Build(BuildContext context) => Widget.Drops.FirstOrDefault() is CurrencyDropDef first
        ? new PurchasesCurrencyDropWidget(first, Widget.CategoryKey, Widget.PurchaseKey, Widget.Drops)
        : new EmptyWidget();
}

/// <summary>A currency that a purchase grants, and how much more of it comes on top.</summary>
public sealed record PurchasesCurrencyDropWidget(CurrencyDropDef DropDef, string CategoryKey, string PurchaseKey, IReadOnlyList<DropDef> AllDrops) : Widget
{
    public string? ViewReference { get; set; }
}

public interface IPurchasesCurrencyDropState : IViewState
{
    string CategoryKey { get; }

    string PurchaseKey { get; }

    string CurrencyKey { get; }

    BigDouble Amount { get; }

    BigDouble TotalAmount { get; }

    BigDouble ExtraPercent { get; }
}

public sealed class PurchasesCurrencyDropState : ViewState<PurchasesCurrencyDropWidget>, IPurchasesCurrencyDropState
{
    const string GemPacks = "Crystal_Pack_";

    /// <summary>
    /// The order decides: a view set on the widget wins, then an extra amount, then the prefix of
    /// the key. A crystal pack with an extra therefore gets the view for extras.
    /// </summary>
    public override string View => Widget.ViewReference
        ?? (TotalAmount > Amount ? UiConstants.Views.Purchases.Drops.CurrencyWithExtra
            : PurchaseKey.StartsWith(GemPacks, StringComparison.Ordinal) ? UiConstants.Views.Purchases.Drops.CrystalPack
            : UiConstants.Views.Purchases.Drops.Currency);

    public string CategoryKey => Widget.CategoryKey;

    public string PurchaseKey => Widget.PurchaseKey;

    public string CurrencyKey => Widget.DropDef.currency;

    public BigDouble Amount => Widget.DropDef.amount ?? BigDouble.Zero;

    /// <summary>
    /// The first drop is part of the list and is counted too. Drops of 100 and 50 give 150, and so
    /// an ExtraPercent of (150 / 100 - 1) * 100 = 50. A missing amount counts as zero.
    /// </summary>
    public BigDouble TotalAmount => Widget.AllDrops.OfType<CurrencyDropDef>()
        .Where(drop => drop.type == Widget.DropDef.type && drop.currency == CurrencyKey)
        .Aggregate(BigDouble.Zero, static (sum, drop) => sum + (drop.amount ?? BigDouble.Zero));

    /// <summary>A share of nothing is nothing.</summary>
    public BigDouble ExtraPercent => Amount == BigDouble.Zero ? BigDouble.Zero : (TotalAmount / Amount - 1) * 100;
}

public sealed class PurchasesCurrencyDropView : AutoView<IPurchasesCurrencyDropState>;
