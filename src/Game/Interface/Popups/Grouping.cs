/*
 * Frames one child widget under a key. GroupingState hosts the child through a ChildHolder and
 * hands key and child to the view that the widget names.
 */
namespace Grellix.Game;

/// <summary>A titled group within a menu.</summary>
public sealed record GroupingWidget : Widget
{
    public string? GroupingKey2 { get; set; }

    public Widget? Content { get; set; }

    public string ViewReference { get; set; } = UiConstants.Views.Grouping;
}

public interface IGroupingState : IViewState
{
    string GroupingKey { get; }

    WidgetState Content { get; }
}

public sealed class GroupingState : ViewState<GroupingWidget>, IGroupingState
{
    readonly ChildHolder contentState;

    public GroupingState() => contentState = Child(() => Widget.Content);

    public override string View => Widget.ViewReference;

    /// <summary>
    /// The child's size is stacked under the frame's own, so whoever lays this out also leaves room
    /// for the content.
    /// </summary>
    public override WidgetSize Size => WidgetSize.StackVertically(base.Size, Content.Size);

    /// <summary>
    /// Only null becomes "Default"; an empty key goes through as it is.
    /// </summary>
    public string GroupingKey => Widget.GroupingKey2 ?? "Default";

    public WidgetState Content => contentState.State;
}

public sealed class GroupingView : AutoView<IGroupingState>
{
    public ViewPanel content = new();
}
