/*
 * Carries a key, an amount and a click action from the widget through ButtonState to the view,
 * whose "click" event comes back to the widget's OnClick.
 */
namespace Grellix.Game;

/// <summary>A labelled button.</summary>
public sealed record PopupButtonWidget(string ButtonKey) : Widget
{
    public string ViewReference { get; set; } = UiConstants.Views.PopupButtonView;

    /// <summary>What it brings, if its view says so.</summary>
    public string Amount { get; init; } = "";

    public Action? OnClick { get; set; }

    public bool IsInteractable { get; set; } = true;
}

public interface IPopupButtonState : IViewState
{
    void Click();

    string ButtonKey { get; }

    /// <summary>
    /// States without an amount needn't implement this. ButtonState does, and passes on the
    /// widget's value.
    /// </summary>
    string Amount => "";

    bool IsInteractable { get; }
}

public sealed class ButtonState : ViewState<PopupButtonWidget>, IPopupButtonState
{
    public override string View => Widget.ViewReference;

    public string ButtonKey => Widget.ButtonKey;

    public string Amount => Widget.Amount;

    public bool IsInteractable => Widget.IsInteractable;

    /// <summary>
    /// A button that was given no OnClick takes the click and does nothing.
    /// </summary>
    public void Click() => Widget.OnClick?.Invoke();
}

public sealed class PopupButtonView : AutoView<IPopupButtonState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("click", () => State.Click())];
}
