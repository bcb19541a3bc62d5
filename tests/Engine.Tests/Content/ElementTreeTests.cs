/*
 * Tests ElementTree with a small family of classes of its own, so that it is tried apart from
 * scene objects. Read turns a file and its bases into a tree, or into null and a list of problems;
 * Make then builds the objects. Element names in the XML are the names of the classes below, and
 * attributes are their fields, so renaming either breaks the texts.
 */
namespace Grellix.Engine.Tests;

public class ElementTreeTests
{
    public abstract class Widget
    {
        public string name = "";
        public float opacity = 1;
        public List<Widget> content = [];
    }

    public sealed class Shelf : Widget;

    public sealed class Note : Widget
    {
        public string text = "";
        /// <summary>
        /// Set from the name of another widget, which may stand elsewhere in the tree: the note in
        /// 'rows' points out to 'title'.
        /// </summary>
        public Widget? below;
    }

    public sealed class Blink : Widget
    {
        public List<TemplateTests.Page> pages = [];
    }

    [Fact]
    public void Elements_of_one_family_hold_each_other() => OwnThread.Run(() =>
    {
        using var content = new SomeContent(
            ("interface/Board.xml", """
                <Shelf opacity="0.5">
                  <Note name="title" text="Today"/>
                  <Shelf name="rows"><Note text="rain" below="title"/></Shelf>
                  <Blink><Page of="title" opacity="0"/></Blink>
                </Shelf>
                """),
            ("interface/Red Board.xml", """<Shelf base="ui/Board"><Note name="title" text="Tomorrow"/><Note text="sun"/></Shelf>"""));
        var problems = new List<Problem>();
        var board = ElementTree<Widget>.Read(AssetKind.Interface, "ui/Red Board", problems)!.Make();

        Assert.Empty(problems);
        Assert.Equal(0.5f, board.opacity);
        // The base's three children keep their places. The Note named 'title' changes the one that
        // is there, while the Note without a name is added at the end.
        Assert.Equal([typeof(Note), typeof(Shelf), typeof(Blink), typeof(Note)], board.content.Select(static one => one.GetType()));
        var title = (Note)board.content[0];
        Assert.Equal("Tomorrow", title.text);
        Assert.Same(title, ((Note)board.content[1].content[0]).below);

        var fade = ((Blink)board.content[2]).pages[0].values[0];
        // Original holds the value the title was built with, 1. A quarter of the way from there to
        // the page's 0 is 0.75.
        fade.Original.Apply(fade, 0.25f);
        Assert.Equal(0.75f, title.opacity);
    });

    [Fact]
    public void A_broken_file_gives_none_and_all_its_mistakes() => OwnThread.Run(() =>
    {
        using var content = new SomeContent(("interface/Board.xml", """
            <Shelf>
              <Nte/>
              <Note txt="?"/>
              <Note below="rows"/>
            </Shelf>
            """));
        var problems = new List<Problem>();
        Assert.Null(ElementTree<Widget>.Read(AssetKind.Interface, "ui/Board", problems));
        // Reading goes on after a mistake, so all three are reported in one go: the unknown
        // element, the unknown attribute, and 'rows', which nothing here is called.
        Assert.Equal([2, 3, 4], problems.Select(static problem => problem.Line));
    });
}
