/*
 * Runs the content checker and the scene loader over the deliberately broken files in
 * tests/content/broken. The first test compares the whole report with a fixed list; the second
 * loads a scene from the same folder and looks at what survives. Both find the folder through the
 * repository root, which is searched upwards from the test binaries. A change to a broken file
 * therefore usually needs a change to the list as well.
 */
namespace Grellix.Engine.Tests;

public class ContentCheckTests
{
    static readonly string repository = FindRepository(AppContext.BaseDirectory);

    /// <summary>
    /// The report must match line by line and in this order, by path and then by line number. The
    /// raw string takes its line ends from this source file, and the test splits at '\n', so the
    /// file must be kept with plain line feeds.
    /// </summary>
    const string mistakes = """
        objects/CircleTwo.xml:2: The bases go in a circle: CircleOne > CircleTwo > CircleOne
        objects/NoXml.xml:3: This is no XML: The 'Ball' start tag on line 2 position 4 does not match the end tag of 'Object'. Line 3, position 3.
        objects/Notes.txt:1: Files of this kind aren't read here, only .xml
        objects/OtherKindThanBase.xml:2: 'Body' is of another kind in 'Fine'
        objects/TwiceOnOne.xml:3: LoadCarrier stands twice on one object
        objects/TwoOfAName.xml:5: globe: 'Eye' occurs 2 times; name it by its path
        objects/UnknownAddress.xml:2: There is no 'Insects/Moth' to take over
        objects/UnknownAddress.xml:3: moth: There is no 'Insects/Moth' in objects
        objects/UnknownAttribute.xml:4: Ball has no 'colour'
        objects/UnknownAttribute.xml:5: Object has no 'size'
        objects/UnknownElement.xml:3: There is no element 'Bal'
        objects/UnknownName.xml:3: globe: Nothing here is called 'Bdy'
        objects/UnknownName.xml:5: of: Nothing here is called 'Eye'
        objects/UnknownName.xml:6: 'Body' has no 'hight'
        objects/WrongKindOfName.xml:3: globe: 'Body' has no Ball
        objects/WrongValues.xml:1: at: '0 1' is not 3 numbers
        objects/WrongValues.xml:2: active: 'yes' is neither true nor false
        objects/WrongValues.xml:2: radius: 'wide' is no number
        objects/WrongValues.xml:2: color: There is no colour 'purpel'
        objects/WrongValues.xml:3: mood: 'Sad' is none of Calm, Merry
        objects/WrongValues.xml:3: sparks: '1' is not 3 numbers
        palette.xml:3: meadow: 'green' is no colour
        pictures/b/coin.svg:1: 'coin' is also pictures/a/coin.svg
        scenes/Town.xml:3: Object has no 'hight'
        """;

    [Fact]
    public void Each_mistake_is_reported_where_it_stands() => OwnThread.Run(() =>
    {
        Assets.Open(Path.Combine(repository, "tests", "content", "broken"));
        Assert.Equal(mistakes.Split('\n'), ContentCheck.Run().Select(static problem => problem.ToString()));
    });

    [Fact]
    public void A_place_lives_without_its_broken_objects() => OwnThread.Run(() =>
    {
        Assets.Open(Path.Combine(repository, "tests", "content", "broken"));
        using var errors = new LoggedErrors();
        Scenes.Load("scenes/Town");

        Assert.NotNull(Scenes.Find("House/Body"));
        Assert.Null(Scenes.Find("Roof"));
        // The Lantern itself is there, only its reference stayed null: a bad reference costs the
        // field and not the object.
        Assert.Null(Scenes.Find("Guard")!.Get<TemplateTests.Lantern>()!.self);
        Assert.Contains("'Tower' is left out of 'scenes/Town' (scenes/Town.xml:3)", errors.All);
        Assert.Contains("'Ruin' is left out of 'scenes/Town' (scenes/Town.xml:4)", errors.All);
        // A scene logs a broken object and goes on, but whoever instantiates a broken template
        // directly gets the exception.
        Assert.Throws<InvalidOperationException>(() => Template.At("NoXml").Instantiate());
    });

    /// <summary>
    /// Climbs one folder at a time until the solution file is there. Above the root
    /// GetDirectoryName gives null, and Path.Combine then throws, so a run outside the repository
    /// fails instead of recursing forever.
    /// </summary>
    static string FindRepository(string folder) =>
        File.Exists(Path.Combine(folder, "Grellix.slnx")) ? folder : FindRepository(Path.GetDirectoryName(folder)!);
}
