/*
 * Checks how widgets keep their states, when they are rebuilt and where they are placed. Show puts
 * a widget into an app and turns one frame, after which the element tree and the states can be
 * read; tests then change an atom and turn another frame to see the effect. ProbeWidget and
 * ProbeState record builds and changes of widget, SignElement counts layouts. These records are
 * kept per thread and outlast a test, so tests compare against an earlier count, reset it or read
 * just the last entry.
 */
using System.Numerics;

namespace Grellix.Engine.Tests;

/// <summary>Widgets on a canvas of 1080 × 1920, without a window.</summary>
public sealed class WidgetTests : IDisposable
{
    readonly LifetimeController lifetime = new();
    /// <summary>
    /// A widget with this atom as its Source takes up a new list in the next frame after Value is
    /// set.
    /// </summary>
    readonly Atom<IReadOnlyList<Widget>> children = new([]);

    public void Dispose() => lifetime.End();

    [Fact]
    public void A_state_lives_on_while_type_and_key_or_place_stay()
    {
        Show(new ColumnWidget { Source = children });
        children.Value = [Probe("a", "a"), Probe("b", "b"), Probe("plain")];
        Frame.Turn(0.02);
        var (a, b) = (ProbeState.Find("a"), ProbeState.Find("b"));
        var plain = ProbeState.Find("plain");

        // The two keyed probes change places and their states follow the keys. The third has no
        // key and keeps its state because a widget of the same type is in the same place.
        children.Value = [Probe("b2", "b"), Probe("a2", "a"), Probe("plain2")];
        Frame.Turn(0.02);

        Assert.Same(b, ProbeState.Find("b2"));
        Assert.Same(a, ProbeState.Find("a2"));
        Assert.Same(plain, ProbeState.Find("plain2"));

        // Key "b" is missing and no probe without a key is left, so both of these states end. The
        // state of "a" moves to the second place and lives on.
        children.Value = [new SpacerWidget(1, 1), Probe("a3", "a")];
        Frame.Turn(0.02);
        // Earlier entries may come from other tests on this thread, so just the last one is
        // compared.
        Assert.Equal(["a2 a3"], ProbeState.Changes.TakeLast(1));
        Assert.True(b.Lifetime.IsEnded && plain.Lifetime.IsEnded && !a.Lifetime.IsEnded);
    }

    [Fact]
    public void A_global_key_leads_to_the_last_state_that_is_still_there()
    {
        var key = new GlobalKey<ProbeState>();
        Assert.Null(key.Current);
        Show(new ColumnWidget { Source = children });
        // Two widgets share the key, at different depths. The later one wins, and when it goes the
        // key falls back to the one that remains.
        children.Value = [new ProbeWidget("first") { Key = key }, new PaddingWidget(default, new ProbeWidget("second") { Key = key })];
        Frame.Turn(0.02);
        Assert.Equal("second", key.Current!.Widget.Name);
        children.Value = [new ProbeWidget("first") { Key = key }];
        Frame.Turn(0.02);
        Assert.Equal("first", key.Current!.Widget.Name);
    }

    [Fact]
    public void What_changes_during_a_build_waits_for_the_next_one_and_endless_rebuilding_is_cut_off()
    {
        using var log = new LogCapture();
        var calm = new Atom<int>(0);
        // Each build reads the atom and raises it, which calls for another build: 0, 1, 2 and so
        // on up to 5. At 5 it is read but not written, and the probe comes to rest without a
        // message.
        Show(new ProbeWidget("once") { Builds = () => calm.Value < 5 ? calm.Value++ : 0 });
        Frame.Turn(0.02);
        Assert.Equal(5, calm.Value);
        Assert.Empty(log.Messages);

        var endless = new Atom<int>(0);
        // This one writes in each build and never comes to rest, so the frame has to break it off
        // for Frame.Turn to return.
        Show(new ProbeWidget("endless") { Builds = () => endless.Value++ });
        Frame.Turn(0.02);
        Assert.Contains(log.Messages, message => message.StartsWith("ProbeState wakes itself without end"));
        var before = endless.Value;
        Frame.Turn(0.02);
        // Being cut off is not the end: the probe builds again in the next frame, at least once
        // and at most 100 times.
        Assert.InRange(endless.Value, before + 1, before + 100);
    }

    [Fact]
    public void A_failing_build_leaves_the_others_alone()
    {
        using var log = new LogCapture();
        var fails = new Atom<bool>(false);
        // Both probes read the atom while they build, so changing it wakes both, and one of them
        // throws.
        Show(new ColumnWidget
        {
            Children = [new ProbeWidget("bad") { Builds = () => fails.Value ? throw new InvalidOperationException("broken") : 0 }, new ProbeWidget("good") { Builds = () => fails.Value ? 1 : 0 }],
        });
        Frame.Turn(0.02);
        var builds = ProbeState.Find("good").Count;
        fails.Value = true;
        Frame.Turn(0.02);
        // Exactly one more build: the failure next to it neither stops the good probe nor makes it
        // build twice.
        Assert.Equal(builds + 1, ProbeState.Find("good").Count);
        Assert.Equal("ProbeState can't build its widget: broken", string.Join("\n", log.Messages));
    }

    [Theory]
    [InlineData("abcdef", "bcdefa", 0)]
    [InlineData("abcdef", "fabcde", 0)]
    [InlineData("abcdef", "acdef", 0)]
    [InlineData("abcdef", "abcxdef", 1)]
    public void Only_what_is_new_in_a_list_is_laid_out(string before, string after, int count)
    {
        children.Value = Signs(before);
        var app = Show(new UnpositionedStackWidget { Source = children });
        // Show has already laid out the first signs, so the count starts again from here.
        SignElement.Layouts = 0;
        children.Value = Signs(after);
        Frame.Turn(0.02);
        // The slots must stand in the order of the new list, even where moving them cost no
        // layout.
        Assert.Equal(after, string.Concat(app.Layer.Root.children[0].children[0].children.Select(static slot => ((Templates.Slot)slot).Key)));
        Assert.Equal(count, SignElement.Layouts);

        static SignWidget[] Signs(string letters) => [.. letters.Select(static letter => new SignWidget { Key = $"{letter}" })];
    }

    /// <summary>
    /// Places are "x,y width x height" on the canvas. First row: 100 + 10 + 200 = 310 wide, so it
    /// begins at (1080 - 310) / 2 = 385; it is 80 high and begins at 920, with the lower box
    /// centred at 935. Grid with lines of 320: a third box would make 400, so each line holds two.
    /// Container of 300: it begins at 810 and ends at 1110, so a box of 50 at its bottom is at
    /// 1060.
    /// </summary>
    public static readonly TheoryData<Widget, string> Layouts = new()
    {
        { new RowWidget { Children = Boxes, Gap = 10 }, "385,935 100x50 | 495,920 200x80" },
        { new RowWidget { Children = Boxes, MainSize = AxisSize.Greatest, MainAlignment = Alignment.End, CrossAlignment = Alignment.Start }, "780,920 100x50 | 880,920 200x80" },
        { new ColumnWidget { Children = Boxes, MainSize = AxisSize.Greatest, CrossSize = AxisSize.Greatest, CrossAlignment = Alignment.Stretch }, "0,0 1080x50 | 0,50 1080x80" },
        { new VerticalSplitWidget(Boxes[0], new VerticalSplitWidget(Boxes[1], new ContainerWidget { Height = float.PositiveInfinity, Key = "box" })), "0,0 1080x50 | 0,50 1080x80 | 0,130 1080x1790" },
        { new GridFlowWidget { Children = [.. Boxes, .. Boxes], MostPerLine = 3, CrossSize = AxisSize.Greatest, MainSize = AxisSize.Greatest, CrossAlignment = Alignment.End }, "680,15 100x50 | 780,0 200x80 | 980,15 100x50 | 880,80 200x80" },
        { new GridFlowWidget { Children = [.. Boxes, .. Boxes], MostLineLength = 320, MainSize = AxisSize.Greatest }, "390,15 100x50 | 490,0 200x80 | 390,95 100x50 | 490,80 200x80" },
        { new ContainerWidget { Width = float.PositiveInfinity, Height = 300, Alignment = Anchor.BottomRight, Child = Boxes[0] }, "980,1060 100x50" },
        { new PaddingWidget(new Sides(10, 20, 30, 40), new ContainerWidget { Width = float.PositiveInfinity, Height = float.PositiveInfinity, Key = "box" }), "10,20 1040x1860" },
    };

    /// <summary>
    /// A property, so that each use gets its own widgets. As a static field it would still be null
    /// when the table above is filled, since static fields are initialized in the order they are
    /// written.
    /// </summary>
    static Widget[] Boxes => [new SpacerWidget(100, 50) { Key = "box" }, new SpacerWidget(200, 80) { Key = "box" }];

    [Theory]
    [MemberData(nameof(Layouts))]
    public void Layout_widgets_place_their_children(Widget widget, string places)
    {
        var app = Show(widget);
        Assert.Equal(places, string.Join(" | ", PlacesOf(app.Layer.Root)));
    }

    static IEnumerable<string> PlacesOf(Templates.Element element)
    {
        // Reports spacers and containers whose only slot is empty. A container with a child is
        // passed over, but the child is still found below.
        if (element is SpacerElement or ContainerElement { children: [Templates.Slot { children.Count: 0 }] })
        {
            var corner = element.ToCanvas(default);
            yield return FormattableString.Invariant($"{corner.X:0},{corner.Y:0} {element.Bounds.Width:0}x{element.Bounds.Height:0}");
        }

        foreach (var place in element.children.SelectMany(PlacesOf)) yield return place;
    }

    WidgetApp Show(Widget widget)
    {
        // The app belongs to the lifetime that Dispose ends, so it doesn't outlive its test.
        var app = new WidgetApp(widget, lifetime.Lifetime);
        Frame.Turn(0.02);
        return app;
    }

    static ProbeWidget Probe(string name, string? key = null) => new(name) { Key = key is null ? null : key };
}

sealed record ProbeWidget(string Name) : Widget
{
    /// <summary>
    /// Invoked in each build, with its result thrown away. What counts is which atoms it reads and
    /// writes, or that it throws.
    /// </summary>
    public Func<int>? Builds { get; set; }

    protected internal override WidgetState MakeState() => new ProbeState();
}

/// <summary>Notes what happens to it.</summary>
sealed class ProbeState : BuildState<ProbeWidget>
{
    /// <summary>
    /// Made on first use and not by an initializer, because the initializer of a thread-static
    /// field runs on one thread only. States are never taken out, so ended ones can still be looked
    /// up.
    /// </summary>
    [ThreadStatic] static List<ProbeState>? all;

    [field: ThreadStatic]
    public static List<string> Changes => field ??= [];

    public int Count { get; private set; }

    /// <summary>
    /// Goes by the name of the widget a state has now, not the one it began with, and takes the
    /// newest if several match. Before any probe exists on the thread this throws.
    /// </summary>
    public static ProbeState Find(string name) => all!.FindLast(state => state.Widget.Name == name)!;

    protected override void InitState() => (all ??= []).Add(this);

    protected override void WidgetChanged(ProbeWidget old) => Changes.Add($"{old.Name} {Widget.Name}");

    protected override Widget? Build(BuildContext context)
    {
        Count++;
        Widget.Builds?.Invoke();
        // The width is the build count, so each build asks for another size than the one before.
        return new SpacerWidget(Count, 1);
    }
}

sealed record SignWidget : Widget
{
    protected internal override WidgetState MakeState() => new SignState();
}

sealed class SignState : LayoutState<SignWidget>
{
    protected override Templates.Element MakeElement(ViewScope scope) => new SignElement();
}

sealed class SignElement : Templates.Element
{
    /// <summary>
    /// Shared by the signs of a thread, hence the reset before counting.
    /// </summary>
    [ThreadStatic] public static int Layouts;

    protected override Vector2 MeasureContent(Vector2 room) => new(100, 50);

    protected override void ArrangeContent(SkiaSharp.SKRect room) => Layouts++;
}
