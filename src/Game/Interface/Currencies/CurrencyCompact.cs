/*
 * Gives views a fixed amount of a currency or of experience, as set in a widget, where
 * CurrencyState counts what the player owns. CurrencyCompactState and PurchasesCurrencyState both
 * fill ICurrencyState, so a view bound to that interface can draw either. The first rounds the
 * amount and can check it against the purse; the second passes it on as it is. Experience has its
 * own small state and view, without a purse.
 */
namespace Grellix.Game;

/// <summary>A given amount of a currency: a price, a reward, a load.</summary>
public sealed record CurrencyCompactWidget(string CurrencyKey, BigDouble Amount, IViewPositionRegistry? CurrenciesRegistry) : Widget
{
    public enum Align
    {
        /// <summary>
        /// Stands first, so it is the value of an Alignment that nobody sets.
        /// </summary>
        Center,
        Left,
        Vertical,
        RightBottom,
    }

    public Align Alignment { get; set; }

    /// <summary>Shows whether the player can pay it.</summary>
    public bool CostColor { get; set; }

    /// <summary>It is asked for, not given.</summary>
    public bool IsPrice { get; init; }

    public string ViewReference { get; set; } = UiConstants.Views.Currencies.CurrencyCompactView;

    /// <summary>So many a quest wants. 0: none does.</summary>
    public int Wanted { get; init; }

    /// <summary>If its view can be tapped.</summary>
    public Action? OnTap { get; init; }
}

public sealed class CurrencyCompactState(CurrenciesModel currenciesModel) : ViewState<CurrencyCompactWidget>, ICurrencyState
{
    /// <summary>
    /// Every alignment but Center brings its own view, and ViewReference is then ignored.
    /// </summary>
    public override string View => Widget.Alignment switch
    {
        CurrencyCompactWidget.Align.RightBottom => UiConstants.Views.Currencies.CurrencyCompactRightBottomView,
        CurrencyCompactWidget.Align.Vertical => UiConstants.Views.Currencies.CurrencyCompactVerticalView,
        CurrencyCompactWidget.Align.Left => UiConstants.Views.Currencies.CurrencyCompactLeftView,
        _ => Widget.ViewReference,
    };

    public string CurrencyKey => Widget.CurrencyKey;

    /// <summary>
    /// CostColor goes before IsPrice. A price of 1234 reads 1240, but 1230 if the player owns
    /// exactly 1234, as his purse reads 1230 too. What is given is rounded down: 1234 reads 1230.
    /// </summary>
    public BigDouble Amount => Widget.CostColor ? Amounts.RoundUp(Widget.Amount, currenciesModel.Get(CurrencyKey).Amount)
        : Widget.IsPrice ? Amounts.RoundUp(Widget.Amount) : Amounts.RoundDown(Widget.Amount);

    /// <summary>
    /// Without it, the interface's default of 0 would hide the widget's number.
    /// </summary>
    public int Wanted => Widget.Wanted;

    public IViewPositionRegistry? CurrenciesRegistry => Widget.CurrenciesRegistry;

    public bool WithAddButton => false;

    /// <summary>Here it is the amount that has reached the maximum: the opposite of a counter's.</summary>
    public bool IsFinite => currenciesModel.Get(CurrencyKey).IsMaxed(Widget.Amount);

    /// <summary>
    /// Compares the exact amount, not the rounded one that is shown.
    /// </summary>
    public string ColorKey => Widget.CostColor && !currenciesModel.Get(CurrencyKey).IsEnough(Widget.Amount) ? UiConstants.ColorKeys.Blocked : UiConstants.ColorKeys.Default;

    public void Add()
    {
    }

    public void ShowSource() => Widget.OnTap?.Invoke();
}

/// <summary>The same within an item of the shop.</summary>
public sealed record PurchasesCurrencyWidget(string CurrencyKey, BigDouble Amount) : Widget
{
    public string Template { get; set; } = UiConstants.Views.Currencies.CurrencyCompactView;
}

public sealed class PurchasesCurrencyState(CurrenciesModel currenciesModel) : ViewState<PurchasesCurrencyWidget>, ICurrencyState
{
    public override string View => Widget.Template;

    public string CurrencyKey => Widget.CurrencyKey;

    /// <summary>
    /// Not rounded: 1234 stays 1234.
    /// </summary>
    public BigDouble Amount => Widget.Amount;

    /// <summary>
    /// With null, CurrencyView.Update records no icon position here.
    /// </summary>
    public IViewPositionRegistry? CurrenciesRegistry => null;

    public bool WithAddButton => false;

    public bool IsFinite => currenciesModel.Get(CurrencyKey).IsMaxed(Amount);

    public string ColorKey => UiConstants.ColorKeys.Default;

    public void Add()
    {
    }

    /// <summary>
    /// The interface demands it, but a tap leads nowhere from here.
    /// </summary>
    public void ShowSource()
    {
    }
}

/// <summary>A given amount of experience.</summary>
public sealed record ExpCompactWidget(string ExpKey, BigDouble Amount) : Widget
{
    public string View { get; set; } = UiConstants.Views.Exp.ExpCompactView;

    public WidgetSize Size { get; set; } = WidgetSize.Stretched;
}

public interface IExpCompactState : IViewState
{
    string ExpKey { get; }

    BigDouble Amount { get; }
}

public sealed class ExpCompactState : ViewState<ExpCompactWidget>, IExpCompactState
{
    public override string View => Widget.View;

    /// <summary>
    /// The widget's creator decides the size; unset, it stretches.
    /// </summary>
    public override WidgetSize Size => Widget.Size;

    public string ExpKey => Widget.ExpKey;

    public BigDouble Amount => Widget.Amount;
}

public sealed class ExpCompactView : AutoView<IExpCompactState>;
