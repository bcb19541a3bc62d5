/*
 * Builds a message box that is answered with true or false. Callers make an AlertDialogWidget with
 * one of the static methods and chain further settings onto it. AlertDialogState offers its values
 * to AlertDialogView, which binds five arguments and the close event and renders the buttons as a
 * child. Both a button and the close event end in closing the route, and the value passed there is
 * the answer.
 */
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>Asks the player something, or tells him. Answered with true or false.</summary>
public sealed record AlertDialogWidget : Widget
{
    /// <summary>
    /// A localization key rather than the words themselves, as is Text.
    /// </summary>
    public string? Title { get; set; }

    public string? Text { get; set; }

    /// <summary>Whether it can be closed without a button. That answers false.</summary>
    public bool IsCloseable { get; set; } = true;

    public Widget? Buttons { get; set; }

    /// <summary>At most five, for the places in the message.</summary>
    public string[]? Arguments { get; set; }

    /// <summary>
    /// Each read makes a new widget, so dialogs don't share a button.
    /// </summary>
    public static AlertDialogButtonWidget OkBtn => new("ALERT_BUTTON_OK", true);

    public static AlertDialogButtonWidget ContinueBtn => new("ALERT_BUTTON_CONTINUE", true);

    public static AlertDialogButtonWidget YesBtn => new("ALERT_BUTTON_YES", true);

    public static AlertDialogButtonWidget CancelBtn => new("ALERT_BUTTON_CANCEL", false);

    public static AlertDialogButtonWidget NoBtn => new("ALERT_BUTTON_NO", false);

    /// <summary>
    /// "QUIT" gives the keys "ALERT_TITLE_QUIT" and "ALERT_MESSAGE_QUIT". No buttons are set yet;
    /// the methods below add them.
    /// </summary>
    public static AlertDialogWidget Message(string suffix) => new() { Title = $"ALERT_TITLE_{suffix}", Text = $"ALERT_MESSAGE_{suffix}" };

    public static AlertDialogWidget Ok(string suffix) => Message(suffix).WithButton(OkBtn);

    public static AlertDialogWidget Continue(string suffix) => Message(suffix).WithButton(ContinueBtn);

    public static AlertDialogWidget OkCancel(string suffix) => Message(suffix).WithTwoButtons(OkBtn, CancelBtn);

    public static AlertDialogWidget YesNo(string suffix) => Message(suffix).WithTwoButtons(YesBtn, NoBtn);

    public static AlertDialogWidget YesCancel(string suffix) => Message(suffix).WithTwoButtons(YesBtn, CancelBtn);

    /// <summary>
    /// Changes this very instance and returns it for chaining, unlike a record's "with", which
    /// makes a copy.
    /// </summary>
    public AlertDialogWidget NonCloseable()
    {
        IsCloseable = false;
        return this;
    }

    /// <summary>
    /// There is one slot for buttons, so a second call replaces the first. For two buttons use
    /// WithTwoButtons.
    /// </summary>
    public AlertDialogWidget WithButton(Widget buttons)
    {
        Buttons = buttons;
        return this;
    }

    public AlertDialogWidget WithArgs(params string[] args)
    {
        Arguments = args;
        return this;
    }

    /// <summary>
    /// Both go into one row, which fills the single slot, with a as the first child.
    /// </summary>
    public AlertDialogWidget WithTwoButtons(Widget a, Widget b) => WithButton(new RowWidget { Children = [a, b], Gap = 30 });
}

/// <summary>
/// Positive decides both the look of the button and the answer it closes the dialog with.
/// </summary>
public sealed record AlertDialogButtonWidget(string Text, bool Positive) : Widget;

public interface IAlertDialogState : IViewState
{
    string? TitleLocalizationKey { get; }

    string? MessageLocalizationKey { get; }

    string GetArgument(int index);

    bool Closeable { get; }

    WidgetState Buttons { get; }

    void Close();
}

public sealed class AlertDialogState : ViewState<AlertDialogWidget>, IAlertDialogState
{
    readonly ChildHolder buttonsState;

    public AlertDialogState() => buttonsState = Child(() => Widget.Buttons);

    public override string View => UiConstants.Views.AlertDialog;

    public string? TitleLocalizationKey => Widget.Title;

    public string? MessageLocalizationKey => Widget.Text;

    public bool Closeable => Widget.IsCloseable;

    public WidgetState Buttons => buttonsState.State;

    /// <summary>
    /// Missing arguments become empty text: with two given, indexes 0 and 1 return them and index 2
    /// returns "". The view can thus ask for all five whatever was passed.
    /// </summary>
    public string GetArgument(int index) => Widget.Arguments is { } given && index >= 0 && index < given.Length ? given[index] : "";

    /// <summary>
    /// Gives the same answer as a negative button, so a caller can't tell the two apart. Without a
    /// route nothing happens.
    /// </summary>
    public void Close() => Context.Route?.Close(false);
}

public sealed class AlertDialogButtonState : ViewState<AlertDialogButtonWidget>, IPopupButtonState
{
    public override string View => Widget.Positive ? UiConstants.Views.PopupButtonPositive : UiConstants.Views.PopupButtonNegative;

    public string ButtonKey => Widget.Text;

    public bool IsInteractable => true;

    public void Click() => Context.Route?.Close(Widget.Positive);
}

public sealed class AlertDialogView : AutoView<IAlertDialogState>
{
    public ViewPanel buttonsPanels = new();
    public Element? buttonsLayout;

    /// <summary>
    /// Names count from 1 and indexes from 0. An argument beyond the fifth has no variable here and
    /// wouldn't be shown.
    /// </summary>
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("arg1", () => State.GetArgument(0), "ARG1"),
        this.Variable("arg2", () => State.GetArgument(1), "ARG2"),
        this.Variable("arg3", () => State.GetArgument(2), "ARG3"),
        this.Variable("arg4", () => State.GetArgument(3), "ARG4"),
        this.Variable("arg5", () => State.GetArgument(4), "ARG5"),
    ];

    protected override AutoViewEventBinding[] Events => [this.Event("close", () => State.Close())];

    protected override void Render()
    {
        base.Render();
        buttonsPanels.Render(State.Buttons);
        // The layout element is optional: the buttons are rendered already, and only the fitting
        // of the height is left out.
        if (buttonsLayout is null) return;
        // Takes the least height the buttons need, and so has to come after they are rendered.
        buttonsLayout.height = State.Buttons.Size.Least.Y;
        buttonsLayout.ChangeLayout();
    }
}
