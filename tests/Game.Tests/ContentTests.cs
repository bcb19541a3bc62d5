/*
 * Runs the game's content check over tables, texts, scenes, objects and pictures, and tests that
 * check in turn. ContentTests expects the game's content to be free of mistakes, a test folder
 * laid over it to give an exact list of them, and the rings to lie far enough from the home
 * buildings. BrokenContentTests damages copies and expects each damage to be reported. Both rely
 * on CheckedContent, where Check returns the reports as one text, a line for each, and Break
 * copies, damages, checks and compares.
 */
using System.Numerics;
using System.Text.RegularExpressions;

namespace Grellix.Game.Tests;

[Trait("Pace", "long")]
public class ContentTests
{
    /// <summary>
    /// Without a further folder the result comes from OwnMistakes, which Break needs too, so this
    /// check isn't repeated. With "glade" a new check runs over both folders. The reports
    /// themselves become the message of the failure.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("glade")]
    public void Content_is_sound(string more)
    {
        var mistakes = more.Length == 0 ? CheckedContent.OwnMistakes : CheckedContent.Check(CheckedContent.Home, Path.Combine(SourceFolder.Root, "tests", "content", more));
        if (mistakes.Length > 0) Assert.Fail(mistakes);
    }

    /// <summary>
    /// The whole text is compared, so wording, order and row numbers count, and a report too many
    /// fails as well. A raw string keeps the line ends of its source while Check joins with '\n',
    /// so this source needs plain LF.
    /// </summary>
    [Fact]
    public void Places_in_which_nobody_could_start_sell_or_live_are_reported() => Assert.Equal(
        """
        configs/default/bioms.yaml:1: Bioms has no row 'caves_biom', which BiomKeys.Caves asks for
        configs/default/constructions.yaml:5: upgrades: Nobody can come near enough to it
        configs/default/constructions.yaml:6: upgrades.template: 'Buildings/Nest' is larger than its place at level 5: 'Base' reaches 9.8
        configs/default/currencies.yaml:1: Currencies has no row 'HardCurrency', which CurrencyKeys.HardCurrency asks for
        configs/default/freeze_states.yaml:1: FreezeStates has no row 'freeze_grellix', which FreezeStateKeys.Grellix asks for
        configs/default/freeze_states.yaml:1: There is no text 'FREEZE_warm', which the statistics show
        configs/default/locations.yaml:3: Main: There is no open ground at (0, 0, 0), where its creature starts
        configs/default/units.yaml:1: rock: There is no text with its name
        configs/default/units.yaml:1: rock: There is no picture of it
        configs/default/units.yaml:3: rock.template: 'Nature/Rock' has no UnitConfig
        """,
        CheckedContent.Check(CheckedContent.Home, Path.Combine(SourceFolder.Root, "tests", "content", "builtup")));

    /// <summary>Otherwise nobody would walk.</summary>
    [Fact]
    public void Nobody_reaches_a_ring_from_where_he_sells() => OwnThread.Run(static () =>
    {
        using var place = new PlayedPlace();
        var buildings = place.App.Get<ConstructionsModel>().LocationValues;
        // Levels go up before any radius is read, so that whatever grows with them is counted.
        place.App.Write(data => buildings.ForEach(building => data.Constructions.Lookup[building.Key].Lvl.Value = building.MaxLvl));
        var reach = place.App.Get<HeroesModel>().LocationPlayer.CatchingRadius.ToFloatUnsafe();
        // The ring's middle must lie further off than three lengths together: with a radius of 5,
        // a reach of 4 and a patrol box of 10, a distance of 19 still fails and 19.1 passes. Only
        // X of the box is counted.
        foreach (var home in buildings.Where(static building => building.IsHomeBuilding))
            Assert.All(place.App.Get<UnitZonesModel>().LocationValues, zone => Assert.True(Vector3.Distance(home.Pos, zone.Pos) > home.Radius + reach + zone.PatrolBox.X, $"{zone.Key}: {Vector3.Distance(home.Pos, zone.Pos)} from {home.Key}, {home.Radius} + {reach} + {zone.PatrolBox.X}"));
    });
}

/// <summary>Each kind of reference is broken once. Mistakes that have nothing to do with each other share one copy of the game's content, which is checked once.</summary>
[Trait("Pace", "long")]
public class BrokenContentTests
{
    /// <summary>
    /// InTable looks for the row's key and, without crossing a '---', for the first line below it
    /// that starts with the column; the rest of that line is replaced. For 'grellix' and 'template'
    /// only the quoted path changes. The column must therefore stand below the key, and the files
    /// need LF. InText can also insert: where the new text repeats the old one, as with
    /// 'boost_target_tags', a line is added in front of it.
    /// </summary>
    [Fact]
    public void Broken_tables_are_reported() => CheckedContent.Break(
        InTable("heroes", "grellix", "template", "\"Heroes/GrellixBody\"", "grellix.template: 'Heroes/GrellixBody' has no HeroConfig"),
        InTable("heroes", "grellix", "rod_template", "\"Heroes/GrellixBody\"", "grellix.rod_template: 'Heroes/GrellixBody' has no FishingRodConfig"),
        InText("configs/default/hero_skins.yaml", "Skins/Grellix", "Heroes/GrellixBody", "Default_Body.template_variants: 'Heroes/GrellixBody' has no HeroSkinConfig"),
        InTable("unit_zones", "meadow", "unit_count", "60", "meadow.unit_count: 'Units/Hopper' is so large that 60 cover"),
        InTable("constructions", "spring", "template", "\"Nature/Tree\"", "spring.template: 'Nature/Tree' has no ConstructionConfig"),
        InTable("constructions", "burrow", "world_UI_key", "\"Amplifer\"", "burrow.world_UI_key: The code knows no 'Amplifer' in WorldUIKeys"),
        InTable("constructions", "upgrades", "template", "\"Buildings/Market\"", "upgrades.template: 'Buildings/Market' has only"),
        InTable("constructions", "black_market", "build_condition", "\"upgrades_Level >= 5\"", "black_market: The text 'SIGN_OPENS_black_market' doesn't name level 5"),
        InText("configs/default/upgrades$medals.yaml", "hero: { catching_speed", "boost_target_tags: [\"Soft\"]\nhero: { catching_speed", "There is no text 'STAT_CatchingSpeed_Soft'"),
        InText("configs/default/units$lagoon.yaml", "Pearl", "Money", "Nobody ever pays 'Pearl'"),
        InTable("unit_zones", "thicket", "condition_expression", "\"upgrades_Level > 99\"", "thicket: Its condition is never fulfilled"),
        InTable("unit_zones", "blossoms", "pos_x", "41", "blossoms: scenes/Main.xml has no ring around that place"),
        InTable("unit_zones$steps", "snappers", "pos_x", "128", "snappers: Who reads the sign of garden is bitten"),
        InTable("ascend", "rank_4_cave", "task_key", "\"level_boss\"", "rank_4_cave: Nobody can get further than 0"),
        InTable("daily_mission_tasks", "first_day_4_extra", "goal_lvl_to_match", "99", "first_day_4_extra: No building that it names has a level 99"),
        InTable("teleports", "sledge", "target_pos_z", "84", "sledge: It ends where the sign of winter_sledge is open"),
        InTable("teleports", "caves_portal", "location_zone", "\"World3\"", "caves_portal: It ends in the zone 'Default'"),
        InText("configs/default/sound_effects.yaml", "key: \"Player_Catch\"", "key: \"Catch\"", "SoundEffects has no row 'Player_Catch'"),
        InText("configs/default/sound_effects.yaml", "key: \"Buy\"", "key: \"Bought\"", "There is no sound 'Buy'"),
        InTable("sound_tracks", "Music", "audio_file", "\"Rain\"", "audio_file: There is no 'Rain' in sounds"));

    /// <summary>
    /// The ring 'blossoms' is moved here and in the test above, to different places. Such breaks
    /// need separate groups, since in one copy the later would overwrite the earlier. A leading
    /// '\n' or '\t' in a text pins the match to the start of a line or column, so that 'Caviar'
    /// inside other texts stays.
    /// </summary>
    [Fact]
    public void Places_that_nobody_reaches_and_broken_texts_are_reported() => CheckedContent.Break(
        InTable("constructions", "spring", "pos_x", "-160", "spring: Nobody can come near enough to it"),
        InTable("constructions", "burrow", "build_condition", "\"burrow_Level >= 4\"", "burrow: Its condition is never fulfilled"),
        InTable("unit_zones", "blossoms", "pos_x", "1144", "blossoms: No way leads to it"),
        InTable("quests$3-world", "Quest_Gate_FTUE", "gate_unlock_required_quest_count", "99", "Quest_Gate_FTUE: Only"),
        InTable("quests$3-world", "Quest_16", "upgrade_category_goal", "{ Metall1: 4 }", "Quest_16: 'Medal hall: buy 2 upgrades' names another number"),
        InText("localizations/Buildings.tsv", "Mines_pond", "Mines_pool", "There is no text 'Mines_pond'"),
        InText("localizations/World.tsv", "\tHüpfer", "", "'hopper' has no text in DE"),
        InText("localizations/Shop.tsv", "TIMED_CARD_NAME_Full", "TIMED_CARD_NAME_Half", "There is no text 'TIMED_CARD_NAME_Full_Moon'"),
        InText("localizations/World.tsv", "SIGN_MAXED", "SIGN_TOP", "There is no text 'SIGN_MAXED'"),
        InText("localizations/Common.tsv", "ALERT_BUTTON_OK", "ALERT_BUTTON_FINE", "There is no text 'ALERT_BUTTON_OK'"),
        InText("localizations/World.tsv", "\nCaviar", "\nRoe", "Caviar: There is no text with its name"),
        InText("localizations/Offers.tsv", "\nOffer_Cold", "\nOffer_Warm", "Offer_Cold: There is no text with its name"),
        InText("localizations/World.tsv", "SIGN_NEXT_spring_3", "SIGN_NEXT_sprig_3", "spring: There is no text 'SIGN_NEXT_spring_3'"),
        InText("localizations/World.tsv", "ZONE_OPENED_ridge", "ZONE_OPENED_bridge", "ridge: There is no text 'ZONE_OPENED_ridge'"),
        InText("localizations/Common.tsv", "ALERT_TITLE_QUIT_GAME", "ALERT_TITLE_QUIT", "There is no text 'ALERT_TITLE_QUIT_GAME'"),
        InText("localizations/Reminders.tsv", "BODY_Return_1", "BODY_Return", "There is no text 'NOTIFICATION_BODY_Return_1'"),
        InText("localizations/Reminders.tsv", "Nur noch {0} Stunden", "Nur noch Stunden", "'NOTIFICATION_BODY_Currency_Event_Ending_Soon' has other values in DE than in EN"));

    /// <summary>
    /// The first entry has its own pattern because it moves two lines at once, and its report names
    /// the ring 'blossoms', not the building that was moved. Patterns for XML match the raw file,
    /// hence '&amp;gt;=', while the report shows the formula as read, with '&gt;='.
    /// </summary>
    [Fact]
    public void Broken_and_missing_files_are_reported() => CheckedContent.Break(
        new("configs/default/constructions.yaml", "(?<=^key: \"black_market\"\n)pos_x: .*\npos_z: .*", "pos_x: 44\npos_z: 78", "blossoms: Its middle isn't open ground"),
        InTable("unit_zones", "blossoms", "condition_expression", "\"upgrades_Level >= 2\"", "blossoms: In scenes/Main.xml its ring has another condition"),
        InText("configs/default/sound_tracks$stars.yaml", "key: \"MusicGiant\"", "key: \"MusicGiant\"\nvolume: 1", "MusicGiant: 'volume' stands twice in this row"),
        InText("objects/Places/Steps.xml", "zoneSize=\"62 0 40\"", "zoneSize=\"42 0 40\"", "tide_gate: Behind it lies land outside its zone"),
        Missing("objects/Misc/Shadow.xml", "There is no 'Misc/Shadow' in objects"),
        Missing("interface/Fade Out.xml", "There is no 'ui/Fade Out' in interface"),
        Missing("pictures/hopper.svg", "hopper: There is no picture of it"),
        InText("interface/World/Amplifier World View.xml", "name=\"costButton\"", "name=\"button\"", "name: AmplifierWorldView has no panel 'button', only 'costButton'"),
        InText("interface/World/Gate World View.xml", "signTail", "signTale", "There is no picture 'signTale'"),
        InText("scenes/Main.xml", "upgrades_Level &gt;= 4", "nest_Level &gt;= 4", "'nest_Level >= 4': A formula can't read 'nest_Level' here"),
        InText("objects/Units/Scamp.xml", "</Object>", "", "This is no XML"),
        InText("objects/Units/Hopper.xml", "while=\"moving\"", "while=\"walking\"", "has no clip for 'moving'"));

    /// <summary>A column gets another value, whatever it has now.</summary>
    static Mistake InTable(string table, string row, string column, string value, string message) =>
        new($"configs/default/{table}.yaml", $"(?<=^key: \"{row}\"\n(?:(?!---).*\n)*?{column}: ).*", value, message);

    /// <summary>
    /// Escaped, so that '$', '{' or '.' stand for themselves. Each occurrence in the file is
    /// replaced, not just the first.
    /// </summary>
    static Mistake InText(string file, string old, string broken, string message) => new(file, Regex.Escape(old), broken, message);

    /// <summary>
    /// The empty pattern matches any text, so the test for a match in Break passes, and null makes
    /// it delete the file.
    /// </summary>
    static Mistake Missing(string file, string message) => new(file, "", null, message);
}

/// <param name="File">Where.</param>
/// <param name="Old">What stands there.</param>
/// <param name="Broken">What comes in its place. Nothing: the whole file is missing.</param>
/// <param name="Message">Part of what is reported.</param>
sealed record Mistake(string File, string Old, string? Broken, string Message)
{
    /// <summary>Whatever else it causes is about the same thing.</summary>
    public string Subject => Message.Split(": ")[0];
}

static class CheckedContent
{
    public static readonly string Home = Path.Combine(SourceFolder.Root, "content");

    /// <summary>
    /// Worked out at first use and then kept. Lazy lets one thread do it while others wait, which
    /// matters when test classes run side by side.
    /// </summary>
    static readonly Lazy<string> ownMistakes = new(static () => Check(Home));

    /// <summary>Of the game as it is.</summary>
    public static string OwnMistakes => ownMistakes.Value;

    /// <summary>Makes all these mistakes in a copy of the game's content. Each has to be reported, and nothing that has to do with none of them.</summary>
    public static void Break(params Mistake[] mistakes)
    {
        var copy = Directory.CreateTempSubdirectory("grellix-content-").FullName;
        foreach (var path in Directory.GetFiles(Home, "*", SearchOption.AllDirectories))
        {
            var target = Path.Combine(copy, Path.GetRelativePath(Home, path));
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            File.Copy(path, target);
        }

        // Mistakes are made one after the other in the same copy, so a later one reads what an
        // earlier one has left. Nothing can follow in a file that has been deleted.
        foreach (var (file, old, broken, _) in mistakes)
        {
            var place = Path.Combine(copy, file);
            var text = File.ReadAllText(place);
            Assert.True(Regex.IsMatch(text, old, RegexOptions.Multiline), $"{file} has no {old}");
            // Null deletes the file, while an empty string only cuts the match out. The
            // replacement comes from a function, so that a '$' in it isn't taken for a group.
            if (broken is null) File.Delete(place);
            else File.WriteAllText(place, Regex.Replace(text, old, _ => broken, RegexOptions.Multiline));
        }

        // What the unbroken content reports too is taken off. If that is nothing, its split still
        // gives one empty string, which also removes the empty line of a check that found nothing.
        var found = Check(copy).Split('\n').Except(OwnMistakes.Split('\n')).ToList();
        Directory.Delete(copy, recursive: true);
        var unnoticed = mistakes.Select(static mistake => mistake.Message).Where(message => !found.Exists(one => one.Contains(message)));
        // A report is expected if it contains the subject of some mistake: 'spring: Nobody can
        // come near enough to it' also covers other reports with 'spring'. A message without ': '
        // is its own subject and covers only reports that contain all of it. The two phrases at
        // the end are let through for any row.
        var unexpected = found.Where(one => !Array.Exists(mistakes, mistake => one.Contains(mistake.Subject)) && !one.Contains("Its condition is never fulfilled") && !one.Contains("can be done before the gate"));
        // Compared with an empty text, so that a failure lists everything missed and everything
        // unexpected at once.
        Assert.Equal("", string.Join('\n', unnoticed.Select(static message => $"Not reported: {message}").Concat(unexpected.Select(static one => $"Reported: {one}"))));
    }

    /// <summary>All mistakes of some content, and of that which other folders put over it.</summary>
    public static string Check(params string[] folders)
    {
        // The result leaves the action through this variable, so it counts on Run coming back only
        // when the action is done.
        var mistakes = "";
        OwnThread.Run(() =>
        {
            Assets.Open(folders);
            mistakes = string.Join('\n', ContentCheck.Run());
        });
        return mistakes;
    }
}
