/*
 * Checks templates from the XML text to the finished behaviour: bindings, layout, controls, clips,
 * adapters and the reports on mistakes. A typical test writes one template with TestContent, shows
 * it with a TestView, changes a value or plays the pointer, and turns frames before it looks. The
 * turns matter, since bindings, layout and input take effect as frames pass and the waiting times
 * of buttons are measured with them. Drag, Press and Paint at the end bundle such steps, and
 * Counted tells how often an element was measured.
 */
using System.Numerics;
using Grellix.Engine.Templates;
using SkiaSharp;
using Input = Grellix.Engine.Input;

namespace Grellix.Engine.Tests;

public class ViewTemplateTests
{
    [Fact]
    public void Attributes_follow_the_view() => OwnThread.Run(() =>
    {
        using var content = new TestContent(("interface/One.xml", """
            <Column>
              <Text name="Plain" text="{count} of {most/greatest}"/>
              <Text name="Share" text="{share:percent}, {share:multiplier}, {left:time}"/>
              <Text name="Local" key="{key}" args="{count};x"/>
              <Box name="Shown" shown="{kind is Special}"/>
              <Box name="Joined" shown="{kind is Rare OR kind is Special AND NOT(open)}"/>
              <Box name="Not" shown="{NOT(open)}" opacity="{share * share}"/>
              <Text name="Wrong" text="{nobody}"/>
            </Column>
            """));
        // Knows a single key and answers "?" for others, so a wrong key would show in the text.
        ViewTexts.Localize = static key => key.SequenceEqual("HAVE") ? "You have {0} {1}" : "?";
        var count = new Atom<int>(3);
        var share = new Atom<float>(0.25f);
        var kind = new Atom<string?>("Special");
        var open = new Atom<bool>(false);
        var view = new TestView().With("count", count).With("most/greatest", new Atom<int>(9)).With("share", share).With("left", new Atom<float>(3723))
            .With("kind", kind).With("open", open).With("key", new Atom<string?>("HAVE"));
        var (_, root) = TestContent.Show("ui/One", view);

        string Text(string name) => ((Text)root.Find(name)!).Characters.ToString();
        Assert.Equal("3 of 9", Text("Plain"));
        // One share of 0.25 is written in two ways, as 25% and as a bonus on top of 1. The 3723
        // seconds are 1 hour, 2 minutes and 3 seconds.
        Assert.Equal("25%, x1.25, 1:02:03", Text("Share"));
        // The semicolon in args separates the arguments: {0} gets the count and {1} the plain "x".
        Assert.Equal("You have 3 x", Text("Local"));
        // An unknown name leaves the text empty, and the rest of the template still works.
        Assert.Equal("", Text("Wrong"));
        Assert.True(root.Find("Shown")!.IsShown && root.Find("Joined")!.IsShown && root.Find("Not")!.IsShown);
        Assert.Equal(0.0625f, root.Find("Not")!.Opacity);

        // Opening affects "Joined" alone of the two checked next: its part with "Special" also
        // asks for NOT(open), and the kind isn't "Rare" either.
        open.Value = true;
        Frame.Turn(0.02);
        Assert.True(root.Find("Shown")!.IsShown && !root.Find("Joined")!.IsShown);
        (count.Value, kind.Value) = (4, null);
        Frame.Turn(0.02);
        Assert.Equal("4 of 9", Text("Plain"));
        Assert.Equal("You have 4 x", Text("Local"));
        // "Shown" goes because null is not "Special". "Not" has been hidden since the view was
        // opened.
        Assert.False(root.Find("Shown")!.IsShown || root.Find("Not")!.IsShown);
    });

    [Fact]
    public void A_number_counts_on_while_it_changes_its_place() => OwnThread.Run(() =>
    {
        using var content = new TestContent(("interface/One.xml", """<Row><Text name="Count" text="{count}"/><Box name="Other" width="9"/></Row>"""));
        var count = new Atom<int>(0);
        var (_, root) = TestContent.Show("ui/One", new TestView().With("count", count));
        var text = (Text)root.Find("Count")!;
        count.Value = 100;
        for (var i = 0; i < 60; i++)
        {
            // Moves the text among its siblings in the middle of counting, which must neither end
            // the count nor jump to its goal.
            if (i == 3) text.SiblingIndex = 1;
            Frame.Turn(0.02);
            // Six frames after the change the shown number has to lie between the old and the new
            // one. After all 60 frames, 1.2 seconds, it must have arrived.
            if (i == 5) Assert.InRange(int.Parse(text.Characters), 1, 99);
        }

        Assert.Equal("100", text.Characters);
    });

    /// <summary>
    /// The expected place is left, top, width and height. In the first row "fill" gets 400 − 90 −
    /// 10 = 300. In the second the content is 50 + 10 + 90 = 150 wide and ends at 400, so X starts
    /// at 310. The fourth shows the order of padding, which is left, top, right, bottom: 400 − 90 −
    /// 30 = 280 and 300 − 50 − 40 = 210. In the last X is centred: (250 − 90) / 2 = 80.
    /// </summary>
    [Theory]
    [InlineData("""<Row width="400" gap="10"><Box name="X" width="fill" height="50"/><Box width="90"/></Row>""", "0 0 300 50")]
    [InlineData("""<Row width="400" gap="10" along="End"><Box width="50"/><Box name="X" width="90" height="40"/></Row>""", "310 0 90 40")]
    [InlineData("""<Column width="400" height="300" along="Stretch" across="Start"><Box height="50"/><Box name="X" width="90" height="50"/></Column>""", "0 250 90 50")]
    [InlineData("""<Box width="400" height="300" padding="10 20 30 40"><Box name="X" width="90" height="50" anchor="BottomRight"/></Box>""", "280 210 90 50")]
    [InlineData("""<Box width="400" height="300" padding="10"><Box name="X" width="fill" height="fill"/></Box>""", "10 10 380 280")]
    [InlineData("""<Row width="200"><Text name="X" text="A text that is much too long for a row" height="48"/><Box width="150" height="10"/></Row>""", "0 0 34 48")]
    [InlineData("""<Column width="250" gap="0"><Row width="fill"><Column width="fill"><Text text="Full in 1:36:17" style="cardText" width="fill"/></Column><Box width="90" height="10"/></Row><Box name="X" width="90" height="10"/></Column>""", "80 67 90 10")]
    public void Elements_take_their_places(string template, string place) => OwnThread.Run(() =>
    {
        using var content = new TestContent(("interface/One.xml", template));
        var (_, root) = TestContent.Show("ui/One", new TestView());
        var box = root.Find("X")!.Bounds;
        Assert.Equal(place, $"{box.Left:0} {box.Top:0} {box.Width:0} {box.Height:0}");
    });

    [Fact]
    public void What_yields_is_where_it_was_once_it_is_shown_again() => OwnThread.Run(() =>
    {
        using var content = new TestContent(("interface/One.xml", """<Column height="300" gap="0"><Box height="fill"/><Slot yields="true"><Box width="90" height="50"/></Slot><Box width="90" height="40"/></Column>"""));
        var (_, root) = TestContent.Show("ui/One", new TestView());
        // Starts with the top of the slot and goes on with the height of the box above it. With a
        // gap of 0 and that box at the top these are the same number.
        List<float> tops = [root.children[1].Bounds.Top];
        foreach (var isShown in new[] { false, true })
        {
            root.children[1].children[0].IsShown = isShown;
            Frame.Turn(0.02);
            tops.Add(root.children[0].Bounds.Height);
        }

        // The filling box gets 300 − 40 − 50 = 210, and while the slot's content is hidden 300 −
        // 40 = 260. So the slot gives its room away and takes it back.
        Assert.Equal([210, 260, 210], tops);
        Assert.Equal(210, root.children[1].Bounds.Top);
    });

    [Fact]
    public void Pages_stand_in_the_middle_and_wide_elements_take_all() => OwnThread.Run(() =>
    {
        using var content = new TestContent(("interface/One.xml", """<Box width="fill" height="fill"><Box name="X" width="fill" height="10" wide="true"/></Box>"""));
        // A screen wider than high: the canvas becomes wider than the page, which keeps its width
        // of 1080.
        ScreenLayers.Resize(1920, 1080);
        var (_, root) = TestContent.Show("ui/One", new TestView());
        Assert.Equal(1080, root.Bounds.Width, 0.1f);
        Assert.Equal(ScreenLayers.Size.X, root.Find("X")!.Bounds.Width, 0.1f);
        // Bounds are relative to the parent, so the left edge is converted to the canvas to see
        // that it really lies at the screen's border.
        Assert.Equal(0, root.Find("X")!.ToCanvas(default).X, 0.1f);
    });

    /// <summary>What stands at its corner doesn't move away under the hand.</summary>
    [Fact]
    public void A_steady_page_keeps_its_upper_edge_as_long_as_it_fits_there_and_never_gets_lower() => OwnThread.Run(() =>
    {
        using var content = new TestContent(("interface/One.xml", """<Box width="fill" height="1000"><Box name="X" width="100" steady="true"><Box name="Y" width="10" height="200"/></Box></Box>"""));
        var (_, root) = TestContent.Show("ui/One", new TestView());
        var (page, list) = (root.Find("X")!, root.Find("Y")!);
        List<float> tops = [], heights = [];
        // The first pause is just 0.1 seconds, so the page is still settling when the height
        // becomes 600 and is centred anew. Later changes come after a full second and meet a page
        // that has settled.
        foreach (var (height, seconds) in new[] { (400, 0.1), (600, 1), (300, 1), (900, 1), (300, 1), (1200, 1), (1200, 1) })
        {
            list.height = height;
            // The height was set from outside the template, so the element has to be told to lay
            // itself out again.
            list.ChangeLayout();
            Frame.Turn(0.02);
            tops.Add(page.Bounds.Top);
            heights.Add(page.Bounds.Height);
            Frame.Turn(seconds);
        }

        // 400 and 600 are centred in 1000, at 300 and 200. At 300 the page keeps its place and its
        // height. 900 from 200 would end at 1100, so it moves up just far enough, to 100. 1200
        // fits nowhere and is centred, at (1000 − 1200) / 2 = −100.
        Assert.Equal([300, 200, 200, 100, 100, -100, -100], tops); // it settles at first
        Assert.Equal([400, 600, 600, 900, 900, 1200, 1200], heights);
    });

    /// <summary>
    /// A page of 800 is centred at 100, which leaves 900 below its edge: it stays there and the
    /// list of 2000 scrolls. A page of 200 stands at 400 and would leave 600, so it moves up and
    /// takes the full 1000.
    /// </summary>
    [Theory]
    [InlineData(800, 100, 900)] // the list scrolls below the same edge
    [InlineData(200, 0, 1000)] // too little of it would be seen
    public void A_steady_page_with_a_list_rather_scrolls_than_moves(float before, float top, float height) => OwnThread.Run(() =>
    {
        using var content = new TestContent(("interface/One.xml", """<Box width="fill" height="1000"><Box name="X" width="100" steady="true"><Scroll width="100"><Box name="Y" width="10" height="200"/></Scroll></Box></Box>"""));
        var (_, root) = TestContent.Show("ui/One", new TestView());
        var (page, list) = (root.Find("X")!, root.Find("Y")!);
        foreach (var one in new[] { before, 2000 })
        {
            list.height = one;
            list.ChangeLayout();
            Frame.Turn(0.02);
            Frame.Turn(1);
        }

        Assert.Equal((top, height), (page.Bounds.Top, page.Bounds.Height));
    });

    [Fact]
    public void Controls_do_what_the_pointer_means() => OwnThread.Run(() =>
    {
        using var content = new TestContent(("interface/One.xml", """
            <Column width="600">
              <Scroll name="List" width="fill" height="300">
                <Button name="First" width="fill" height="200" click="first"/>
                <Button name="Second" width="fill" height="200" click="second"/>
              </Scroll>
              <Toggle name="Flag" value="{flag}" change="flag"/>
              <Scroll width="fill" height="70">
                <Slider name="Number" width="470" height="70" most="10" change="number"/>
                <Button name="Greyed" disabled="{flag}" width="100" height="100" click="first"/>
              </Scroll>
              <Input name="Line" width="fill" submit="line"/>
            </Column>
            """));
        var view = new TestView().With("flag", new Atom<bool>(true)).Hears("first", "second").Hears<bool>("flag").Hears<float>("number").Hears<string>("line");
        TestContent.Show("ui/One", view);

        // Without a distance Drag is a press and release in the same place, a plain click.
        Drag("First", default);
        Drag("First", new Vector2(0, 400)); // released elsewhere, after it has scrolled
        Drag("List", new Vector2(0, -200));
        Assert.Equal(["first"], view.Heard);
        // Lets the scrolling come to rest, so that the positions read afterwards don't change any
        // more.
        for (var i = 0; i < 60; i++) Frame.Turn(0.02);
        Assert.True(ScreenLayers.Find("First")!.Value.Top < ScreenLayers.Find("List")!.Value.Top - 50);

        // The event reports the wanted state, but the view doesn't take it over: "flag" stays
        // true, and that keeps the button "Greyed" disabled further down.
        Drag("Flag", default);
        // The pull goes far beyond the slider's end, and the number stops at the given most, 10.
        Drag("Number", new Vector2(2000, 0));
        Drag("Line", default);
        Input.Typed("Hi!");
        Press(KeyCode.Backspace);
        Host.Clipboard = " there\n";
        // Control is pressed without the helper, which would release it again before V arrives.
        Input.KeyDown(KeyCode.Control);
        Press(KeyCode.V);
        Press(KeyCode.Enter);
        // Backspace takes the "!" away, and the pasted text loses its line break, so Enter submits
        // "Hi there".
        Assert.Equal(["first", "flag False", "number 10", "line Hi there"], view.Heard);

        Drag("Number", new Vector2(0, -200)); // scrolls, and leaves the number as it is
        for (var i = 0; i < 60; i++) Frame.Turn(0.02);
        Drag("Greyed", default);
        // Still the four entries from before: neither the drag across the slider nor the click on
        // the disabled button has added one.
        Assert.Equal(4, view.Heard.Count);
    });

    [Fact]
    public void A_button_that_slides_away_below_a_finger_that_rests_is_still_meant() => OwnThread.Run(static () =>
    {
        using var content = new TestContent(("interface/One.xml", """<Box width="fill" height="fill"><Button name="Go" width="100" height="100" click="go"/></Box>"""));
        var view = new TestView().Hears("go");
        var (_, root) = TestContent.Show("ui/One", view);
        // The second number is the total heard so far. The resting finger clicks once; the one
        // that moves 200 to the side adds nothing, so the total stays at 1.
        foreach (var (moved, clicks) in new[] { (0, 1), (200, 1) })
        {
            Frame.Turn(0.02);
            var place = ScreenLayers.Find("Go")!.Value;
            Input.PointerDown(0, new Vector2(place.MidX, place.MidY));
            Frame.Turn(0.02);
            // Pushes the button from under the finger by three times its height, between press and
            // release.
            root.Find("Go")!.at += new Vector2(0, 300);
            root.Find("Go")!.ChangeLook();
            Frame.Turn(0.02);
            Input.PointerMoved(0, new Vector2(place.MidX - moved, place.MidY));
            Frame.Turn(0.02);
            Input.PointerUp(0, new Vector2(place.MidX - moved, place.MidY));
            Frame.Turn(0.02);
            Assert.Equal(clicks, view.Heard.Count);
        }
    });

    /// <summary>A tab makes its page higher, and moves down with its end.</summary>
    [Theory]
    [InlineData(0.2, 0)]
    [InlineData(0.7, 1)]
    public void The_second_of_two_quick_taps_on_a_tab_buys_nothing_that_has_come_to_its_place(double pause, int bought) => OwnThread.Run(() =>
    {
        using var content = new TestContent(("interface/One.xml", """
            <Box width="fill" height="fill"><Column anchor="Top"><Button name="Buy" pays="true" click="buy" shown="{open}" width="300" height="100"/><Button name="Tab" click="tab" width="300" height="100"/></Column></Box>
            """));
        var open = new Atom<bool>(false);
        var view = new TestView().With("open", open).Hears("tab", "buy");
        TestContent.Show("ui/One", view);
        var tab = ScreenLayers.Find("Tab")!.Value;
        Tap();
        open.Value = true;
        // Time for the layout to put "Buy" where the tab was. After 0.2 seconds a tap there is
        // still ignored; after 0.7 it buys.
        for (var passed = 0.0; passed < pause; passed += 0.02) Frame.Turn(0.02);
        // Makes sure of the situation itself: if "Buy" were elsewhere, the second tap would miss
        // it and the first row would pass for the wrong reason.
        Assert.True(ScreenLayers.Find("Buy")!.Value.Contains(tab.MidX, tab.MidY));
        Tap();
        Assert.Equal((1, bought), (view.Heard.Count(static heard => heard == "tab"), view.Heard.Count(static heard => heard == "buy")));

        // Uses the place remembered from the start, as a finger would that taps twice without
        // looking.
        void Tap()
        {
            Input.PointerDown(0, new Vector2(tab.MidX, tab.MidY));
            Frame.Turn(0.02);
            Input.PointerUp(0, new Vector2(tab.MidX, tab.MidY));
            Frame.Turn(0.02);
        }
    });

    /// <summary>Anywhere on it a tap closes the page. One that comes a moment too late, or a second one, was meant for that, too. Only a price takes taps at once.</summary>
    [Theory]
    [InlineData("false", true, 0.1, 0)]
    [InlineData("false", false, 0.1, 0)]
    [InlineData("false", false, 0.5, 1)]
    [InlineData("true", false, 0.1, 1)]
    public void A_tap_that_was_meant_to_close_a_page_opens_nothing_below_it(string pays, bool isSecond, double pause, int opened) => OwnThread.Run(() =>
    {
        // With two dollar signs a value is inserted by double braces, so the single ones around
        // "open" reach the template as its own binding.
        using var content = new TestContent(("interface/One.xml", $$"""
            <Box width="fill" height="fill"><Button name="Quests" pays="{{pays}}" click="quests" width="200" height="200"/><Button name="Page" click="close" width="fill" height="fill" shown="{open}"/></Box>
            """));
        var open = new Atom<bool>(true);
        var view = new TestView().With("open", open).Hears("quests", "close");
        TestContent.Show("ui/One", view);
        var quests = ScreenLayers.Find("Quests")!.Value;
        Rest(1);
        if (isSecond) Tap();
        Button.PageCloses();
        // The view only writes "close" down, so the test itself hides the page, also in the rows
        // where nobody has tapped on it.
        open.Value = false;
        Rest(pause);
        Tap();
        // The tap comes 0.1 seconds after the closing and is dropped, unless the button pays;
        // after 0.5 seconds it counts for an ordinary button, too. The page has heard a tap only
        // in the row that made one before.
        Assert.Equal((isSecond ? 1 : 0, opened), (view.Heard.Count(static heard => heard == "close"), view.Heard.Count(static heard => heard == "quests")));

        static void Rest(double seconds)
        {
            for (var passed = 0.0; passed < seconds; passed += 0.02) Frame.Turn(0.02);
        }

        void Tap()
        {
            Input.PointerDown(0, new Vector2(quests.MidX, quests.MidY));
            Frame.Turn(0.02);
            Input.PointerUp(0, new Vector2(quests.MidX, quests.MidY));
            Frame.Turn(0.02);
        }
    });

    [Fact]
    public void A_held_button_clicks_on_faster_and_faster_as_long_as_it_may() => OwnThread.Run(() =>
    {
        using var content = new TestContent(("interface/One.xml", """<Column><Button name="Buy" repeats="{more}" width="200" height="200" click="buy"/></Column>"""));
        var more = new Atom<bool>(true);
        var view = new TestView().With("more", more).Hears("buy");
        TestContent.Show("ui/One", view);
        Frame.Turn(0.02);
        var place = ScreenLayers.Find("Buy")!.Value;
        Input.PointerDown(0, new Vector2(place.MidX, place.MidY));
        Hold(0.4);
        Assert.Empty(view.Heard);
        Hold(0.6);
        // Clicks begin somewhere between 0.4 and 1 second of holding, and few fit into that time.
        Assert.InRange(view.Heard.Count, 3, 6);
        var early = view.Heard.Count;
        Hold(1.4);
        // Counts afresh, so that this span of 0.6 seconds can be compared with the equally long
        // one at the beginning.
        view.Heard.Clear();
        Hold(0.6);
        Assert.True(view.Heard.Count > 2 * early);
        more.Value = false;
        // One frame for the binding to notice that no more may be bought. The count is taken after
        // it, so a click in this very frame isn't held against the button.
        Hold(0.02);
        var bought = view.Heard.Count;
        Hold(1);
        Input.PointerUp(0, new Vector2(place.MidX, place.MidY));
        Frame.Turn(0.02);
        Assert.Equal(bought, view.Heard.Count); // its end is no click of its own

        static void Hold(double seconds)
        {
            for (var passed = 0.0; passed < seconds; passed += 0.02) Frame.Turn(0.02);
        }
    });

    [Fact]
    public void A_clip_starts_on_an_event_moves_and_ends_with_one() => OwnThread.Run(() =>
    {
        using var content = new TestContent(("interface/One.xml", """
            <Box width="100" height="100">
              <Box name="Icon" width="10" height="10" opacity="0.5"/>
              <Clip on="pop" seconds="1" curve="linear" end="popped"><Key of="Icon" time="0.5" at="0 30" scale="2 2" opacity="1"/></Clip>
            </Box>
            """));
        var view = new TestView().Hears("pop", "popped");
        var (layer, root) = TestContent.Show("ui/One", view);
        var icon = root.Find("Icon")!;
        for (var i = 0; i < 5; i++) Frame.Turn(0.1);
        // Half a second has passed without the event, and the clip must not have started by
        // itself.
        Assert.Equal(default, icon.at);

        // Events keep the order of Hears, so index 0 is "pop".
        view.Events[0].Raise();
        for (var i = 0; i < 6; i++) Frame.Turn(0.1);
        Assert.Equal(30, icon.at.Y, 0.1f);
        Assert.Equal(1, icon.Opacity, 0.01f);
        for (var i = 0; i < 10; i++) Frame.Turn(0.1);
        // After the clip the icon has its own values again, the opacity of 0.5 from the template
        // and no shift, although the key had set others.
        Assert.Equal((default, 0.5f), (icon.at, icon.Opacity));
        Assert.Equal(["pop", "popped"], view.Heard);

        // Painting clears the mark of a change. If the clip were still running, the next frame
        // would set it again.
        Paint();
        Frame.Turn(0.1);
        Assert.False(layer.HasChanged);
    });

    /// <summary>
    /// Without a value of its own the offer waits 0.5 seconds; unaskedSeconds replaces that number.
    /// </summary>
    [Theory]
    [InlineData("", 0.5)]
    [InlineData("unaskedSeconds='1.1'", 1.1)]
    public void What_shows_itself_unasked_takes_no_press_at_first(string given, double seconds) => OwnThread.Run(() =>
    {
        // In this string doubled braces stand for single ones, so the template gets {here},
        // whereas {given} is filled in.
        using var content = new TestContent(("interface/One.xml", $"<Box><Button name='Offer' click='taken' shown='{{here}}' unasked='true' {given} width='100' height='100'/></Box>"));
        var here = new Atom<bool>(true);
        var view = new TestView().With("here", here).Hears("taken");
        TestContent.Show("ui/One", view);

        foreach (var _ in new[] { "new", "back again" })
        {
            // The first press falls just short of the waiting time, and the second comes just
            // after it. Drag turns frames itself, about 0.05 seconds a call, which the margin of
            // 0.1 covers.
            Frame.Turn(seconds - 0.1);
            Drag("Offer", default);
            Assert.Empty(view.Heard);
            Frame.Turn(0.1);
            Drag("Offer", default);
            Assert.Equal(["taken"], view.Heard);

            view.Heard.Clear();
            here.Value = false;
            Frame.Turn(5);
            // Shown again, the offer has to wait anew, however long it was hidden; the second
            // round checks that with the same steps.
            here.Value = true;
            Frame.Turn(0.02);
        }
    });

    [Fact]
    public void Mistakes_are_named_with_file_and_line_and_give_no_template() => OwnThread.Run(() =>
    {
        using var content = new TestContent(
            ("interface/Base.xml", """<Button style="price"><Row><Text name="Price" text="1"/></Row></Button>"""),
            ("interface/Good.xml", """<Button base="ui/Base" style="price big"><Text name="Price" text="2"/></Button>"""),
            ("interface/Element.xml", "<Box>\n<Bottle/>\n</Box>"),
            ("interface/Attribute.xml", "<Box>\n<Text colour=\"red\"/>\n</Box>"),
            ("interface/Style.xml", "<Box>\n<Text style=\"nice\"/>\n</Box>"),
            ("interface/Names.xml", "<Column for=\"ShopView\" preview=\"cost=1\">\n<Button click=\"sell\" shown=\"{NOT(closed)}\"/>\n<Text text=\"{price} {open is true}\"/></Column>"),
            ("interface/Round.xml", "<Box base=\"ui/Round\"/>"),
            ("interface/View.xml", "<Box for=\"NoView\"/>"));
        // The check also covers the game's own content, so problems in files that exist in the
        // home folder are left out.
        var problems = ContentCheck.Run().Where(static problem => problem.File.StartsWith("interface/") && !File.Exists(Path.Combine(Assets.HomeFolder, problem.File))).Select(static problem => $"{problem.File}:{problem.Line}");
        Assert.Equal(["interface/Attribute.xml:2", "interface/Element.xml:2", "interface/Names.xml:1", "interface/Names.xml:2", "interface/Names.xml:2", "interface/Round.xml:1", "interface/Style.xml:2", "interface/View.xml:1"], problems);
        Assert.Null(ViewTemplate.Find("ui/Element"));
        Assert.Null(ViewTemplate.Find("ui/Nobody"));
        // The text named "Price" replaces the one of the same name in the base, so 2 is shown
        // instead of 1.
        Assert.Equal("2", ((Text)TestContent.Show("ui/Good", new TestView()).Root.Find("Price")!).text.ToString());
    });

    [Fact]
    public void A_still_interface_costs_nothing_and_a_change_lays_out_only_what_it_moves() => OwnThread.Run(() =>
    {
        using var content = new TestContent(("interface/Sign.xml", """<Row style="sign"><Text text="{name}"/><Bar value="{share}"/></Row>"""));
        var layer = new ElementLayer(0, Lifetime.Eternal);
        var signs = new Box { width = Extent.Fill, height = Extent.Fill };
        layer.Root.Add(signs);
        var names = new List<Atom<string?>>();
        for (var i = 0; i < 300; i++)
        {
            // Wraps the sign in an element that counts its measuring, so that the count tells how
            // many signs were laid out.
            var sign = new Counted { at = new Vector2(i, i) };
            sign.Add(ViewTemplate.Find("ui/Sign")!.Make());
            signs.Add(sign);
            names.Add(new Atom<string?>($"Nest {i}"));
            sign.children[0].Bind(new TestView().With("name", names[i]).With("share", new Atom<float>(0.5f)), Lifetime.Eternal);
        }

        // Binding and first layout allocate and mark changes; these frames and the painting get
        // them out of the way before anything is measured.
        for (var i = 0; i < 5; i++) Frame.Turn(0.02);
        Paint();
        // A thousand bytes over 50 frames are 20 a frame, less than the 24 bytes of the smallest
        // object on a 64-bit system.
        Assert.InRange(Allocated.By(static () =>
        {
            for (var i = 0; i < 50; i++) Frame.Turn(0.02);
        }), 0, 1000); // one object a frame would be more
        Assert.False(layer.HasChanged);

        Counted.Count = 0;
        names[7].Value = "A much longer name";
        Frame.Turn(0.02);
        signs.children[9].at = new Vector2(500, 5);
        signs.children[9].ChangeLook();
        Frame.Turn(0.02);
        // The longer name has one sign measured again. The ninth was moved with ChangeLook, which
        // asks for painting but not for layout, so it adds nothing.
        Assert.Equal(1, Counted.Count);
        Assert.True(layer.HasChanged);
    });

    /// <summary>
    /// Halves go to the even neighbour: 12.5 percent becomes 12, 13.5 becomes 14 and 0.5 becomes 0.
    /// The factor is 1 plus the share, kept to hundredths.
    /// </summary>
    [Theory]
    [InlineData(0.25f, 1.25f, 25)]
    [InlineData(0.123f, 1.12f, 12)]
    [InlineData(0.005f, 1f, 0)]
    [InlineData(0.125f, 1.12f, 12)]
    [InlineData(0.135f, 1.14f, 14)]
    [InlineData(0.999f, 2f, 100)]
    public void Bonuses_and_shares_are_rounded_to_even(float value, float factor, float percent)
    {
        Assert.Equal(factor, FloatToMultiplierAdapter.Convert(value, 100));
        Assert.Equal(percent, FloatToPercentAdapter.Convert(value));
    }

    [Fact]
    public void Adapters_and_applicators_serve_their_template() => OwnThread.Run(() =>
    {
        using var content = new TestContent(("interface/One.xml", """
            <Box>
              <MultiConditionAdapter name="hot" mode="Any">
                <MultiConditionAdapter_Float right="{heat}" comparer="Greater" left="0.6"/>
                <MultiConditionAdapter_Boolean right="{burns}"/>
              </MultiConditionAdapter>
              <Picture name="Icon"/>
              <Box name="Fire" shown="{hot}"/>
              <ImageColorRangeApplicator source="{heat}" target="Icon">
                <ColorValuePair rangeValue="0" color="#ff0000"/><ColorValuePair rangeValue="0.5" color="#ffff00"/><ColorValuePair rangeValue="1" color="#00ff00"/>
              </ImageColorRangeApplicator>
              <Box name="Groove" width="300" height="20"><Box name="Level" height="20"/></Box>
              <RectTransformDeltaSizeApplicator source="{heat}" target="Level" targetParent="Groove" scaleWidth="true" minDeltaSize="9 0"/>
            </Box>
            """));
        var heat = new Atom<float>(0.25f);
        var burns = new Atom<bool>(false);
        var (_, root) = TestContent.Show("ui/One", new TestView().With("heat", heat).With("burns", burns));
        Paint();
        // A quarter of the groove's 300, which is above the least width of 9.
        Assert.Equal(75, root.Find("Level")!.Bounds.Width);
        var seen = new List<string>();
        foreach (var (now, fire) in new[] { (0.25f, false), (0.75f, false), (1.5f, false), (0.1f, true) })
        {
            (heat.Value, burns.Value) = (now, fire);
            Frame.Turn(0.02);
            seen.Add($"{((Picture)root.Find("Icon")!).Tint} {root.Find("Fire")!.IsShown}");
        }

        // 0.25 lies halfway from red to yellow and 0.75 halfway from yellow to green. 1.5 is
        // beyond the last pair and leaves the colour as it was. 0.1 is a fifth of the way to
        // yellow, 0.2 × 255 = 51 or hex 33. "Fire" needs one of its conditions: heat above 0.6,
        // or, in the last step, "burns".
        Assert.Equal(["#ff8000 False", "#80ff00 True", "#80ff00 True", "#ff3300 True"], seen);
    });

    static void Drag(string name, Vector2 by)
    {
        // The frame brings the layout up to date before the place is read. A name that isn't on
        // screen ends the test here with an exception.
        Frame.Turn(0.02);
        var place = ScreenLayers.Find(name)!.Value;
        var point = new Vector2(place.MidX, place.MidY);
        Input.PointerDown(0, point);
        Frame.Turn(0.01);
        // Moves in four equal steps with a frame after each, so that the control sees a movement
        // and not a jump. With no distance the loop is skipped.
        for (var i = 1; i <= 4 && by != default; i++)
        {
            Input.PointerMoved(0, point + by * (i / 4f));
            Frame.Turn(0.02);
        }

        Input.PointerUp(0, point + by);
        Frame.Turn(0.02);
    }

    static void Press(KeyCode key)
    {
        Input.KeyDown(key);
        Frame.Turn(0.01);
        Input.KeyUp(key);
        Frame.Turn(0.01);
    }

    /// <summary>
    /// The picture is thrown away and its size doesn't matter; tests call this so that the layers
    /// count as painted and HasChanged starts from false.
    /// </summary>
    static void Paint()
    {
        using var surface = SKSurface.Create(new SKImageInfo(100, 100));
        ScreenLayers.Paint(surface.Canvas);
    }

    sealed class Counted : Box
    {
        /// <summary>
        /// Shared by all instances, so a test sets it to zero after the first layout and before the
        /// change it wants to measure.
        /// </summary>
        public static int Count;

        protected override Vector2 MeasureContent(Vector2 room)
        {
            Count++;
            return base.MeasureContent(room);
        }
    }
}
