/*
 * Builds pages of tappable lines out of widgets, with a template-backed view for the single line.
 * DebugPages.Show pushes a route whose page calls the given function while it builds, and the
 * DebugListWidget that comes back is built into a scrolling column with a header on top. A
 * DebugListItemWidget is shown through DebugListItemState, which only passes the widget's values
 * on, and DebugListItemView, which reads them through IDebugListItemState. A tap goes the opposite
 * way: the template's event calls the state, and the state calls the widget's action.
 */
using Grellix.Engine.Templates;

namespace Grellix.Framework;

/// <summary>A list for developers. Dragged down, it closes its page.</summary>
public sealed record DebugListWidget(string Title) : Widget
{
    public IReadOnlyList<Widget> Items { get; set; } = [];
}

public sealed class DebugListState : BuildState<DebugListWidget>
{
    /// <summary>
    /// The header goes in as the first child of the grid, so it scrolls with the items. One child
    /// per line makes the grid a plain column. Dismissing closes the route around this context, and
    /// does nothing if there is none.
    /// </summary>
    protected override Widget Build(BuildContext context) => new DismissibleWidget(
        new ContainerWidget
        {
            Width = float.PositiveInfinity,
            Height = float.PositiveInfinity,
            BackgroundColor = Color.White,
            Child = new ScrollGridWidget { MostPerLine = 1, CrossAlignment = Alignment.Center, Children = [new DebugListHeaderWidget { Title = Widget.Title }, .. Widget.Items] },
        },
        () => context.Route?.Close());
}

public sealed record DebugListHeaderWidget : Widget
{
    public string Title { get; set; } = "";
}

public sealed class DebugListHeaderState : BuildState<DebugListHeaderWidget>
{
    protected override Widget Build(BuildContext context) =>
        new ContainerWidget { Height = 100, Alignment = Anchor.Bottom, Child = new TextWidget(Widget.Title) { FontSize = 60, Color = Color.Black } };
}

/// <summary>Two lines that can be tapped.</summary>
public sealed record DebugListItemWidget : Widget
{
    public string PrimaryText { get; set; } = "";

    public string SecondaryText { get; set; } = "";

    public Color PrimaryTextColor { get; set; } = Color.Black;

    public Color SecondaryTextColor { get; set; } = Color.Black;

    public Action? OnClick { get; set; }
}

/// <summary>
/// Readable properties reach the template through StateNames, so the texts arrive as primary_text
/// and secondary_text without a row in the view. Renaming one here changes the name that the
/// template has to use.
/// </summary>
public interface IDebugListItemState : IViewState
{
    string PrimaryText { get; }

    string SecondaryText { get; }

    Color PrimaryTextColor { get; }

    Color SecondaryTextColor { get; }

    void OnClick();
}

public sealed class DebugListItemState : ViewState<DebugListItemWidget>, IDebugListItemState
{
    public override string View => "ui/Debug/Debug List Item View";

    public string PrimaryText => Widget.PrimaryText;

    public string SecondaryText => Widget.SecondaryText;

    public Color PrimaryTextColor => Widget.PrimaryTextColor;

    public Color SecondaryTextColor => Widget.SecondaryTextColor;

    /// <summary>
    /// A line without an action can still be tapped; nothing happens then.
    /// </summary>
    public void OnClick() => Widget.OnClick?.Invoke();
}

public sealed class DebugListItemView : AutoView<IDebugListItemState>
{
    /// <summary>
    /// Colours go to the template as text, made by formatting the Color, and under shorter names
    /// than their properties have.
    /// </summary>
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("primary_color", () => $"{State.PrimaryTextColor}", "#000000"),
        this.Variable("secondary_color", () => $"{State.SecondaryTextColor}", "#000000"),
    ];

    /// <summary>
    /// State is looked up at the time of the tap, so the handler reaches whichever state the view
    /// shows by then.
    /// </summary>
    protected override AutoViewEventBinding[] Events => [this.Event("clicked", () => State.OnClick())];
}

/// <summary>Pages for developers.</summary>
static class DebugPages
{
    /// <param name="name">Of the route.</param>
    /// <param name="build">Makes the list, again when something that it read has changed.</param>
    /// <returns>Ends when the page is closed.</returns>
    public static Task Show(string name, Func<DebugListWidget> build) =>
        App.Current.FlowContext.RootNavigator.Push(new SlideDownRoute(new RouteSettings(name), _ => new DebugPageWidget(build)) { ClosesOnBack = true }).Closed;
}

sealed record DebugPageWidget(Func<DebugListWidget> Build) : Widget;

sealed class DebugPageState : BuildState<DebugPageWidget>
{
    protected override Widget Build(BuildContext context) => Widget.Build();
}
