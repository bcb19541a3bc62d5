namespace Grellix.Framework.Tests;

public sealed class ReaderTests
{
    public ReaderTests() => DirtyDataParser.Errors.Clear();

    // A line of a row, and what the column holds then.
    [Theory]
    [InlineData("whole: 7, and whatever follows", "7")]
    [InlineData("  whole:-7", "-7")]
    [InlineData("whole: 1\nwhole: 2", "2")]
    [InlineData("# whole: 1\n\nwhole\nwhole#: 3", "5")]
    [InlineData("text: \"a\\u0041\\n\\xb\\/\"", "'aA\nb/'")]
    [InlineData("text: \"to the end of the line", "'to the end of the line'")]
    [InlineData("text: \"\" \r", "''")]
    [InlineData("amount: \"1,25E3\"", "1250")]
    [InlineData("amount: \"2E400\"", "2E+400")]
    [InlineData("amount: -2.5E-1", "-0.25")]
    [InlineData("limit: 0", "0")]
    [InlineData("whole: 5", "nothing", "limit")]
    [InlineData("colors: \"Red, Blue\"", "Red, Blue")]
    [InlineData("colors: \"4\"", "Blue")]
    [InlineData("prices: \"n * 2\"", "['n * 2']")]
    [InlineData("whole: 5", "[]", "words")]
    [InlineData("words: [ \"a\", \"b\" , ]", "['a', 'b']")]
    [InlineData("ways: [[{ type: \"walk\", steps: 3 }], [], [{ \"type\" : \"rest\" }]]", "[[(3, 'walk', '')], [], [('rest', '')]]")]
    [InlineData("shares: { a: 1, \"b c\": 0.5 }", "{a: 1, b c: 0.5}")]
    public void A_line_gives_a_value(string line, string value, string? column = null)
    {
        var record = Assert.Single(DirtyDataParser.ParseList<TripDef>($"---\nkey: \"x\"\n{line}"));

        column ??= line.TrimStart('#', ' ').Split(':', '\n', '#')[0];
        var property = DirtyDataTypeModel.GetTypeDefinitionCached(typeof(TripDef)).Properties.Single(property => property.Name == column);
        Assert.Equal(value, RecordText.Of(property.Field.GetValue(record)));
        Assert.Empty(DirtyDataParser.Errors);
    }

    // A line of a row, where reading stops, and why.
    [Theory]
    [InlineData("whole: 12.5", "10: Failed to parse 'whole(Int32)' property of 'TripDef': Invalid property value")]
    [InlineData("whole: 7 # days", "10: Failed to parse 'whole(Int32)' property of 'TripDef': Invalid property value")]
    [InlineData("whole: 4294967297", "18: Failed to parse 'whole(Int32)' property of 'TripDef': Arithmetic operation resulted in an overflow.")]
    [InlineData("share: 1E+39", "13: Failed to parse 'share(Single)' property of 'TripDef': The number is too large")]
    [InlineData("share: 1E5", "10: Failed to parse 'share(Single)' property of 'TripDef': Expected '-' but found '5'")]
    [InlineData("whole : 7", "6: Expected ':' but found ' '")]
    [InlineData(" - 7", "2: Expected ':' but found '-'")]
    [InlineData("time: \"2024-03-01 9:30\"", "24: Failed to parse 'time(Nullable<GameTime>)' property of 'TripDef': Failed to parse GameTime")]
    [InlineData("text: \"a\\", "10: Failed to parse 'text(String)' property of 'TripDef': Invalid \\ symbol at end")]
    [InlineData("text: \"\\u00G0\"", "13: Failed to parse 'text(String)' property of 'TripDef': Invalid \\u escaped symbol")]
    [InlineData("colors: \"red\"", "14: Failed to parse 'colors(Colors)' property of 'TripDef': Requested value 'red' was not found.")]
    [InlineData("shares: { a: 1, a: 2 }", "17: Failed to parse 'shares(Dictionary<String,Single>)' property of 'TripDef': The key 'a' stands twice in a dictionary")]
    [InlineData("ways: [[{ steps: 3 }]]", "11: Failed to parse 'ways(List<List<WayDef>>)' property of 'TripDef': Unknown property 'steps' in 'WayDef'")]
    [InlineData("ways: [[{ note: \"\" }]]", "11: Failed to parse 'ways(List<List<WayDef>>)' property of 'TripDef': Property 'type' must be first in 'WayDef'")]
    [InlineData("ways: [[{}]]", "9: Failed to parse 'ways(List<List<WayDef>>)' property of 'TripDef': 'type' property must be set for polymorphic 'WayDef'")]
    [InlineData("ways: [[{ type: \"Walk\" }]]", "17: Failed to parse 'ways(List<List<WayDef>>)' property of 'TripDef': Failed to parse 'type(String)' property of 'WayDef': Polymorphic type not found: baseType = Grellix.Framework.Tests.ReaderTests+WayDef, name=Walk")]
    public void A_wrong_line_is_named_with_its_place(string line, string failure)
    {
        var error = Assert.Throws<DirtyDataParseException>(() => DirtyDataParser.ParseList<TripDef>($"---\nkey: \"x\"\n{line}\nwhole: 1", "trips"));
        Assert.Equal($"trips(3,{failure.Insert(failure.IndexOf(':'), ")").Insert(failure.IndexOf(':') + 2, " TripDef.x:")}", error.Message);
    }

    [Theory]
    [InlineData("", 0)]
    [InlineData(" \r\n", 0)]
    [InlineData("[]", 0)]
    [InlineData("---\n---\n", 2)]
    [InlineData("[{}, { key: \"b\" }] and whatever follows", 2)]
    public void Files_hold_rows_or_one_list(string text, int records) => Assert.Equal(records, DirtyDataParser.ParseList<TripDef>(text).Count);

    [Fact]
    public void What_keeps_nobody_from_reading_on_is_noted()
    {
        DirtyDataParser.ParseList<TripDef>("---\nkey: \"a\"\ncolour: \"red\"\n---\n\nwhole: 1", "trips");
        Assert.Equal(["trips(3): TripDef.a: Unknown property 'colour' in 'TripDef'", "trips(4): Missing required property: TripDef..key"], DirtyDataParser.Errors.Select(static finding => finding.ToString()));
    }

    [Fact]
    public void Single_values_and_single_columns()
    {
        Assert.Equal(2, DirtyDataParser.Parse<Dictionary<string, int>>(" { a: 1, b: 2 }")["b"]);

        using var log = new LogCapture();
        var trip = new TripDef { whole = 1 };
        DirtyDataParser.ParseListModify("whole", "3", trip);
        DirtyDataParser.ParseListModify("whole", "many", trip);
        DirtyDataParser.ParseListModify("weight", "3", trip);
        Assert.Equal(3, trip.whole);
        Assert.StartsWith("Wrong Format, cannot parse System.Int32 with value many", Assert.Single(log.Messages));
    }

    [Fact]
    public void Columns_that_look_the_same_to_the_reader_are_refused()
    {
        var error = Assert.Throws<DirtyDataParseException>(() => DirtyDataTypeDefinition.CollectColumns(typeof(TwinsDef)));
        Assert.StartsWith("Name collision found between 'show_reward_currency' and 'skip_reward_currency'", error.Message);
    }

    [Theory]
    [InlineData("Configs/*/units", "Configs/default/units", true)]
    [InlineData("Configs/*/units", "Configs/default/units$summer", true)]
    [InlineData("Configs/*/units", "Other/Configs//units", true)]
    [InlineData("Configs/*/units", "Configs/default/units_old", false)]
    [InlineData("Configs/*/units", "Configs/my_folder/units", false)]
    [InlineData("Configs/units", "Configs/units$2", true)]
    [InlineData("Configs/units", "Other/Configs/units", false)]
    public void A_pattern_finds_the_files_of_a_table(string pattern, string path, bool fits) => Assert.Equal(fits, DirtyDataCacheExtensions.Match(pattern)(path));

    [Flags]
    public enum Colors
    {
        None = 0,
        Red = 1,
        Blue = 4,
    }

    [DDEObject]
    public sealed class TripDef
    {
        [DDE("key")] public string key = "";
        [DDE("whole", 5)] public int whole;
        [DDE("share", 1f)] public float share;
        [DDE("text", null)] public string? text;
        [DDE("amount", 1)] public BigDouble amount;
        [DDE("limit", null)] public int? limit;
        [DDE("time", null)] public GameTime? time;
        [DDE("colors", Colors.Red)] public Colors colors;
        [DDE("prices", null)] public FormulaBigDoubleList? prices;
        [DDE("words", DDE.Empty)] public List<string> words = null!;
        [DDE("ways", DDE.Empty)] public List<List<WayDef>> ways = null!;
        [DDE("shares", DDE.Empty)] public Dictionary<string, float> shares = null!;
    }

    [DDEObject, DDEBase("type")]
    public abstract class WayDef
    {
        [DDE("type")] public string type = "";
        [DDE("note", "")] public string note = "";
    }

    [DDEObject, DDEImpl(typeof(WayDef), "walk")]
    public sealed class WalkDef : WayDef
    {
        [DDE("steps", 1)] public int steps;
    }

    [DDEObject, DDEImpl(typeof(WayDef), "rest")]
    public sealed class RestDef : WayDef;

    public sealed class TwinsDef
    {
        [DDE("skip_reward_currency", null)] public string? skip;
        [DDE("show_reward_currency", null)] public string? show;
    }
}
