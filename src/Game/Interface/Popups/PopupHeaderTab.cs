/*
 * Shows one tab and reports clicks on it. PopupHeaderTabState passes the widget's values to the
 * view and the view's "clicked" event back to OnClick. The tab doesn't switch anything itself: its
 * owner changes the current tab in OnClick and sets IsActive accordingly when it builds the row.
 */
namespace Grellix.Game;

/// <summary>One tab in the header of a menu.</summary>
public sealed record PopupHeaderTabWidget(string TabKey) : Widget
{
    public string? ExtraTitle { get; set; }

    public string? Icon { get; set; }

    public bool IsActive { get; set; }

    public bool HasMention { get; set; }

    public bool IsLocked { get; set; }

    public Action? OnClick { get; set; }

    /// <summary>Tabs beside each other, in the middle of a popup.</summary>
    public static RowWidget Row(params Widget[] tabs) => new() { Children = [.. tabs], MainAlignment = Alignment.Center, MainSize = AxisSize.Greatest, Gap = 20 };

    public string ViewReference { get; set; } = UiConstants.Views.PopupHeaderTab;
}

public interface IPopupHeaderTabState : IViewState
{
    string TabKey { get; }

    string? ExtraTitle { get; }

    string? Icon { get; }

    bool IsTabActive { get; }

    bool HasMention { get; }

    bool IsLocked { get; }

    void OnClick();
}

public sealed class PopupHeaderTabState : ViewState<PopupHeaderTabWidget>, IPopupHeaderTabState
{
    public override string View => Widget.ViewReference;

    public string TabKey => Widget.TabKey;

    public string? ExtraTitle => Widget.ExtraTitle;

    public string? Icon => Widget.Icon;

    public bool IsTabActive => Widget.IsActive;

    /// <summary>
    /// A locked tab shows no mention: with HasMention and IsLocked both set on the widget this is
    /// false, and it turns true once the lock is gone.
    /// </summary>
    public bool HasMention => Widget is { HasMention: true, IsLocked: false };

    public bool IsLocked => Widget.IsLocked;

    public void OnClick() => Widget.OnClick?.Invoke();
}

public sealed class PopupHeaderTabView : AutoView<IPopupHeaderTabState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("clicked", () => State.OnClick())];
}
