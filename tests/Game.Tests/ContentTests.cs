using System.Numerics;

namespace Grellix.Game.Tests;

[Trait("Pace", "long")]
public class ContentTests
{
    [Theory]
    [InlineData("")]
    [InlineData("glade")]
    public void Content_is_sound(string more)
    {
        var mistakes = more.Length == 0 ? CheckedContent.OwnMistakes : CheckedContent.Check(CheckedContent.Home, Path.Combine(SourceFolder.Root, "tests", "content", more));
        if (mistakes.Length > 0) Assert.Fail(mistakes);
    }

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
        place.App.Write(data => buildings.ForEach(building => data.Constructions.Lookup[building.Key].Lvl.Value = building.MaxLvl));
        var reach = place.App.Get<HeroesModel>().LocationPlayer.CatchingRadius.ToFloatUnsafe();
        foreach (var home in buildings.Where(static building => building.IsHomeBuilding))
            Assert.All(place.App.Get<UnitZonesModel>().LocationValues, zone => Assert.True(Vector3.Distance(home.Pos, zone.Pos) > home.Radius + reach + zone.PatrolBox.X, zone.Key));
    });
}

[Trait("Pace", "long")]
public class ContentTableTests
{
    [Theory]
    [InlineData("configs/default/heroes.yaml", "Heroes/Player", "Heroes/GrellixBody", "grellix.template: 'Heroes/GrellixBody' has no HeroConfig")]
    [InlineData("configs/default/heroes.yaml", "Heroes/Tentacle", "Heroes/GrellixBody", "grellix.rod_template: 'Heroes/GrellixBody' has no FishingRodConfig")]
    [InlineData("configs/default/hero_skins.yaml", "Skins/Grellix", "Heroes/GrellixBody", "Default_Body.template_variants: 'Heroes/GrellixBody' has no HeroSkinConfig")]
    [InlineData("configs/default/constructions.yaml", "Buildings/Spring", "Nature/Tree", "spring.template: 'Nature/Tree' has no ConstructionConfig")]
    [InlineData("configs/default/constructions.yaml", "\"Amplifier\"", "\"Amplifer\"", "world_UI_key: The code knows no 'Amplifer' in WorldUIKeys")]
    [InlineData("configs/default/constructions.yaml", "---\nkey: \"spring\"", "key: \"spring\"", "black_market: 'key' stands twice in this row")]
    [InlineData("configs/default/constructions.yaml", "Buildings/Nest", "Buildings/Market", "upgrades.template: 'Buildings/Market' has only 8 looks for 12 levels")]
    [InlineData("configs/default/constructions.yaml", "pos_x: -60", "pos_x: -160", "spring: Nobody can come near enough to it")]
    [InlineData("configs/default/upgrades$medals.yaml", "hero: { catching_speed", "boost_target_tags: [\"Soft\"]\nhero: { catching_speed", "There is no text 'STAT_CatchingSpeed_Soft'")]
    [InlineData("configs/default/units$lagoon.yaml", "Pearl", "Money", "Nobody ever pays 'Pearl'")]
    [InlineData("configs/default/currencies.yaml", "\"Money\"\ncategory: \"Primary\"\nsale_construction: \"upgrades\"", "\"Money\"", "Nobody ever pays 'Money'")]
    [InlineData("configs/default/constructions.yaml", "upgrades_Level >= 4", "burrow_Level >= 4", "burrow: Its condition is never fulfilled")]
    [InlineData("configs/default/unit_zones.yaml", "upgrades_Level >= 4", "upgrades_Level > 12", "thicket: Its condition is never fulfilled")]
    [InlineData("configs/default/constructions.yaml", "upgrades_Level >= 2", "upgrades_Level >= 5", "black_market: The text 'SIGN_OPENS_black_market' doesn't name level 5")]
    [InlineData("configs/default/unit_zones.yaml", "pos_x: 44", "pos_x: 1144", "blossoms: No way leads to it")]
    [InlineData("configs/default/constructions.yaml", "pos_x: 32\npos_z: 40", "pos_x: 44\npos_z: 78", "blossoms: Its middle isn't open ground")]
    [InlineData("configs/default/unit_zones$steps.yaml", "pos_x: 118", "pos_x: 128", "snappers: Who reads the sign of garden is bitten")]
    [InlineData("configs/default/quests$3-world.yaml", "quest_count: 8", "quest_count: 16", "Quest_Gate_FTUE: Only 15 quests can be done before the gate")]
    [InlineData("configs/default/ascend.yaml", "task_key: \"cave_market\"", "task_key: \"level_boss\"", "rank_4_cave: Nobody can get further than 0")]
    [InlineData("configs/default/daily_mission_tasks.yaml", "goal_lvl_to_match: 8", "goal_lvl_to_match: 9", "first_day_4_extra: No building that it names has a level 9")]
    [InlineData("configs/default/teleports.yaml", "target_pos_x: 431\ntarget_pos_z: 58", "target_pos_x: 431\ntarget_pos_z: 78", "sledge: It ends where the sign of winter_sledge is open")]
    [InlineData("configs/default/teleports.yaml", "target_pos_x: 620\ntarget_pos_z: 26\nlocation_zone: \"Default\"", "target_pos_x: 620\ntarget_pos_z: 26\nlocation_zone: \"World3\"", "caves_portal: It ends in the zone 'Default'")]
    [InlineData("configs/default/unit_zones.yaml", "pos_x: 44", "pos_x: 41", "blossoms: scenes/Main.xml has no ring around that place")]
    [InlineData("configs/default/unit_zones.yaml", "upgrades_Level >= 3", "upgrades_Level >= 2", "blossoms: In scenes/Main.xml its ring has another condition")]
    [InlineData("configs/default/sound_effects.yaml", "key: \"Player_Catch\"", "key: \"Catch\"", "SoundEffects has no row 'Player_Catch'")]
    [InlineData("configs/default/sound_effects.yaml", "key: \"Buy\"", "key: \"Bought\"", "There is no sound 'Buy'")]
    [InlineData("configs/default/sound_tracks.yaml", "audio_file: \"Music\"", "audio_file: \"Rain\"", "audio_file: There is no 'Rain' in sounds")]
    public void Each_broken_reference_is_reported(string file, string old, string? broken, string message) => CheckedContent.Break(file, old, broken, message);
}

[Trait("Pace", "long")]
public class ContentTextTests
{
    [Theory]
    [InlineData("localizations/Buildings.tsv", "Mines_pond", "Mines_pool", "There is no text 'Mines_pond'")]
    [InlineData("localizations/World.tsv", "\tHüpfer", "", "'hopper' has no text in DE")]
    [InlineData("localizations/World.tsv", "SIGN_MAXED", "SIGN_TOP", "There is no text 'SIGN_MAXED'")]
    [InlineData("localizations/Common.tsv", "ALERT_BUTTON_OK", "ALERT_BUTTON_FINE", "There is no text 'ALERT_BUTTON_OK'")]
    [InlineData("localizations/World.tsv", "\nCaviar", "\nRoe", "Caviar: There is no text with its name")]
    [InlineData("localizations/World.tsv", "SIGN_NEXT_spring_3", "SIGN_NEXT_sprig_3", "spring: There is no text 'SIGN_NEXT_spring_3'")]
    [InlineData("localizations/World.tsv", "ZONE_OPENED_ridge", "ZONE_OPENED_bridge", "ridge: There is no text 'ZONE_OPENED_ridge'")]
    [InlineData("localizations/Common.tsv", "ALERT_TITLE_QUIT_GAME", "ALERT_TITLE_QUIT", "There is no text 'ALERT_TITLE_QUIT_GAME'")]
    [InlineData("localizations/Reminders.tsv", "BODY_Return_1", "BODY_Return", "There is no text 'NOTIFICATION_BODY_Return_1'")]
    [InlineData("localizations/Reminders.tsv", "{0} ist voll", "Voll", "'NOTIFICATION_TITLE_Farm_Is_Full' has other values in DE than in EN")]
    public void Each_broken_reference_is_reported(string file, string old, string? broken, string message) => CheckedContent.Break(file, old, broken, message);
}

[Trait("Pace", "long")]
public class ContentFileTests
{
    [Theory]
    [InlineData("objects/Places/Steps.xml", "zoneSize=\"62 0 40\"", "zoneSize=\"42 0 40\"", "tide_gate: Behind it lies land outside its zone")]
    [InlineData("objects/Misc/Shadow.xml", "", null, "There is no 'Misc/Shadow' in objects")]
    [InlineData("interface/Fade Out.xml", "", null, "There is no 'ui/Fade Out' in interface")]
    [InlineData("interface/World/Amplifier World View.xml", "name=\"costButton\"", "name=\"button\"", "name: AmplifierWorldView has no panel 'button', only 'costButton'")]
    [InlineData("interface/World/Amplifier World View.xml", "signTail", "signTale", "There is no picture 'signTale'")]
    [InlineData("scenes/Main.xml", "upgrades_Level &gt;= 3", "nest_Level &gt;= 3", "'nest_Level >= 3': A formula can't read 'nest_Level' here")]
    [InlineData("pictures/hopper.svg", "", null, "hopper: There is no picture of it")]
    [InlineData("objects/Units/Scamp.xml", "</Object>", "", "This is no XML")]
    [InlineData("objects/Units/Hopper.xml", "while=\"moving\"", "while=\"walking\"", "has no clip for 'moving'")]
    public void Each_broken_reference_is_reported(string file, string old, string? broken, string message) => CheckedContent.Break(file, old, broken, message);
}

static class CheckedContent
{
    public static readonly string Home = Path.Combine(SourceFolder.Root, "content");

    static readonly Lazy<string> ownMistakes = new(static () => Check(Home));

    /// <summary>Of the game as it is.</summary>
    public static string OwnMistakes => ownMistakes.Value;

    /// <summary>Each kind of reference is broken once in a copy of the game's content.</summary>
    /// <param name="file">Where.</param>
    /// <param name="old">What stands there.</param>
    /// <param name="broken">What comes in its place. Nothing: the whole file is missing.</param>
    /// <param name="message">Part of what is reported.</param>
    public static void Break(string file, string old, string? broken, string message)
    {
        var copy = Directory.CreateTempSubdirectory("grellix-content-").FullName;
        foreach (var path in Directory.GetFiles(Home, "*", SearchOption.AllDirectories))
        {
            var target = Path.Combine(copy, Path.GetRelativePath(Home, path));
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            File.Copy(path, target);
        }

        var place = Path.Combine(copy, file);
        var text = File.ReadAllText(place);
        Assert.Contains(old, text);
        if (broken is null) File.Delete(place);
        else File.WriteAllText(place, text.Replace(old, broken));

        var mistakes = Check(copy).Split('\n').Except(OwnMistakes.Split('\n')).ToList();
        Assert.Contains(mistakes, mistake => mistake.Contains(message));
        // Whatever else it causes is about the same row, or what can't be reached any more.
        Assert.All(mistakes, mistake => Assert.True(mistake.Contains(message.Split(": ")[0]) || mistake.Contains("Its condition is never fulfilled") || mistake.Contains("can be done before the gate"), mistake));
        Directory.Delete(copy, recursive: true);
    }

    /// <summary>All mistakes of some content, and of that which other folders put over it.</summary>
    public static string Check(params string[] folders)
    {
        var mistakes = "";
        OwnThread.Run(() =>
        {
            Assets.Open(folders);
            mistakes = string.Join('\n', ContentCheck.Run());
        });
        return mistakes;
    }
}
