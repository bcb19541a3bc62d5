/*
 * Checks where a scroll list puts its items, by building it without a window, turning frames and
 * reading positions back from the element tree. The constructor makes the shared list, which the
 * controller scrolls; Turn lets layout and movement finish, and TopOf measures an item from the
 * list's upper edge. Nothing can be measured or scrolled before the first Turn. The item keys are
 * the numbers 0 to 9, so item i begins at 200 * i.
 */
using System.Numerics;

namespace Grellix.Engine.Tests;

/// <summary>A list of ten items of 200 units in a room of 600.</summary>
public sealed class ListTests : IDisposable
{
    readonly LifetimeController lifetime = new();
    readonly ScrollController controller = new();
    readonly WidgetApp app;

    public ListTests()
    {
        app = new WidgetApp(new ContainerWidget
        {
            Height = 600,
            Child = new ScrollListWidget { Controller = controller, Pinned = 4, Behind = new ContainerWidget { Height = float.PositiveInfinity }, Children = [.. Enumerable.Range(0, 10).Select(static i => new SpacerWidget(300, 200) { Key = i })] },
        }, lifetime.Lifetime);
    }

    public void Dispose() => lifetime.End();

    [Fact]
    public void An_item_comes_to_rest_below_the_upper_edge_as_far_as_the_list_reaches()
    {
        Assert.False(controller.ScrollTo(3)); // nothing is laid out yet
        Turn();
        // Position counts down: 1 is the beginning of the list and 0 its end. The way between them
        // is 2000 - 600 = 1400 units.
        Assert.Equal(1, controller.Position);

        // Item 3 begins at 600, and 50 units are to stay free above it, so the list moves by 550.
        Assert.True(controller.ScrollTo(3, 0.2f, 50));
        Turn();
        Assert.Equal(50, TopOf(3), 0.5f);
        Assert.Equal(1 - 550 / 1400f, controller.Position, 0.01f);

        // Item 9 begins at 1800, but the list can move by 1400 at most, so the item stops at 1800
        // - 1400 = 400.
        Assert.True(controller.ScrollTo(9));
        Turn();
        Assert.Equal((400, 0), (TopOf(9), controller.Position));
        Assert.False(controller.ScrollTo("none"));
    }

    [Fact]
    public void A_pinned_item_stays_at_the_edge_beyond_which_it_would_be()
    {
        Turn();
        // Unpinned it would be at 800, below the room, so it is held at 600 - 200 = 400. Scrolled
        // by 600 it stands in its own place, 800 - 600 = 200. Scrolled by 1400 it would be at -600
        // and is held at 0.
        Assert.Equal(400, TopOf(4)); // its place is below
        controller.ScrollTo(3);
        Turn();
        Assert.Equal(200, TopOf(4));
        controller.ScrollTo(7);
        Turn();
        Assert.Equal(0, TopOf(4));
    }

    /// <summary>Items of 200 units in a room of 500.</summary>
    [Theory]
    [InlineData(1, 0)] // is in sight anyway
    [InlineData(2, 200)]
    [InlineData(5, 800)]
    [InlineData(9, 1600)] // with room behind the last one
    public void A_list_opens_where_an_item_is_seen_whole_and_then_stays_with_the_player(int item, float offset)
    {
        var opened = new WidgetApp(new ContainerWidget
        {
            Height = 500,
            Child = new ScrollListWidget { OpensAt = [item], Children = [.. Enumerable.Range(0, 10).Select(static i => new SpacerWidget(300, 200) { Key = i })] },
        }, lifetime.Lifetime);
        Turn();
        var list = (ListElement)Find(opened.Layer.Root, static element => element is ListElement)!;
        // An item out of sight opens 200 units below the upper edge: item 5 begins at 1000, which
        // gives 800. Item 9 gives 1600, beyond the usual end at 2000 - 500 = 1500.
        Assert.Equal(offset, list.Scroller.Offset);

        list.Scroller.JumpTo(100);
        // A new layout must not apply OpensAt again, or the list would jump away from where the
        // player left it.
        list.ChangeLayout();
        Turn();
        Assert.Equal(100, list.Scroller.Offset);
    }

    float TopOf(int item)
    {
        var list = (ListElement)Find(app.Layer.Root, static element => element is ListElement)!;
        var slot = Find(list, element => element is Templates.Slot { Key: { } key } && key.Equals(new WidgetKey(item)))!;
        // Adding 0f turns a negative zero into a plain one.
        return slot.ToCanvas(default).Y - list.ToCanvas(default).Y + 0f;
    }

    /// <summary>
    /// Looks at an element before its children and stops at the first that fits; null if there is
    /// none.
    /// </summary>
    static Templates.Element? Find(Templates.Element element, Func<Templates.Element, bool> fits) =>
        fits(element) ? element : element.children.Select(child => Find(child, fits)).FirstOrDefault(static found => found is not null);

    /// <summary>
    /// Makes 0.4 s in all, longer than the 0.2 given to ScrollTo.
    /// </summary>
    static void Turn()
    {
        for (var i = 0; i < 20; i++) Frame.Turn(0.02);
    }
}
