/*
 * Shows a single picture by its key: the widget carries key, view and size, the state passes them
 * on, and the view binds the key.
 */
namespace Grellix.Game;

/// <summary>A picture alone: of an upgrade, unless another view is set.</summary>
public sealed record IconWidget(string IconKey) : Widget
{
    /// <summary>
    /// Whatever is set here is handed on unchanged by IconState, so another view must work with
    /// IIconState.
    /// </summary>
    public string View { get; set; } = UiConstants.Views.Icons.UpgradeIcon;

    public WidgetSize Size { get; set; } = WidgetSize.Stretched;
}

public interface IIconState : IViewState
{
    string IconKey { get; }
}

public sealed class IconState : ViewState<IconWidget>, IIconState
{
    public override string View => Widget.View;

    public override WidgetSize Size => Widget.Size;

    public string IconKey => Widget.IconKey;
}

public sealed class IconView : AutoView<IIconState>
{
    protected override AutoViewVariableBinding[] Variables => [this.Variable("key", () => State.IconKey, "upgrades")];
}
