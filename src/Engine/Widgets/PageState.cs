using Grellix.Engine.Templates;

namespace Grellix.Engine;

/// <summary>One page on the screen.</summary>
sealed record PageWidget(PageRoute Route) : Widget
{
    protected internal override WidgetState MakeState() => new PageState();
}

sealed class PageState : LayoutState<PageWidget>
{
    readonly ChildHolder content;

    public PageState() => content = Child(Build);

    public PageRoute Route => Widget.Route;

    public override WidgetSize Size => WidgetSize.Stretched;

    /// <summary>A page that can't be built closes itself: nothing on it could do so, and somebody waits for its answer.</summary>
    Widget Build()
    {
        try
        {
            return Route.Build();
        }
        catch
        {
            using (Reactive.Untracked()) Route.Close();
            throw;
        }
    }

    // Who waits goes on in the next frame. By then the page stands.
    protected override void InitState() => Route.TellShown();

    protected override Element MakeElement(ViewScope scope)
    {
        var element = new Box { width = Extent.Fill, height = Extent.Fill };
        element.Add(Hold(scope, () => content.State));
        scope.Follow(() => element.IsInert = !Route.IsOpen);
        scope.Follow(() => element.IsShown = !Route.IsHidden);
        return element;
    }
}
