namespace Grellix.Game.Tests;

public class ContentTests
{
    static readonly string home = Path.Combine(SourceFolder.Root, "content");

    [Theory]
    [InlineData("")]
    [InlineData("glade")]
    public void Content_is_sound(string more) =>
        Assert.Equal("", more.Length == 0 ? Check() : Check(Path.Combine(SourceFolder.Root, "tests", "content", more)));

    [Fact]
    public void Places_in_which_nobody_could_start_sell_or_live_are_reported() => Assert.Equal(
        """
        configs/default/bioms.yaml:1: Bioms has no row 'caves_biom', which BiomKeys.Caves asks for
        configs/default/constructions.yaml:5: upgrades: Nobody can come near enough to it
        configs/default/constructions.yaml:6: upgrades.template: 'Buildings/Nest' is larger than its place at level 5: 'Base' reaches 9.8
        configs/default/freeze_states.yaml:1: FreezeStates has no row 'freeze_grellix', which FreezeStateKeys.Grellix asks for
        configs/default/locations.yaml:3: Main: There is no open ground at (0, 0, 0), where its creature starts
        configs/default/units.yaml:1: rock: There is no text with its name
        configs/default/units.yaml:1: rock: There is no picture of it
        configs/default/units.yaml:3: rock.template: 'Nature/Rock' has no UnitConfig
        """,
        Check(Path.Combine(SourceFolder.Root, "tests", "content", "builtup")));

    /// <summary>Each kind of reference, broken once in a copy of the first place.</summary>
    [Theory]
    [InlineData("configs/default/heroes.yaml", "Heroes/Player", "Heroes/GrellixBody", "grellix.template: 'Heroes/GrellixBody' has no HeroConfig")]
    [InlineData("configs/default/heroes.yaml", "Heroes/Tentacle", "Heroes/GrellixBody", "grellix.rod_template: 'Heroes/GrellixBody' has no FishingRodConfig")]
    [InlineData("configs/default/hero_skins.yaml", "Skins/Grellix", "Heroes/GrellixBody", "Default_Body.template_variants: 'Heroes/GrellixBody' has no HeroSkinConfig")]
    [InlineData("configs/default/constructions.yaml", "Buildings/Spring", "Nature/Tree", "spring.template: 'Nature/Tree' has no ConstructionConfig")]
    [InlineData("configs/default/constructions.yaml", "max_level: 12", "max_level: 13", "upgrades.template: 'Buildings/Nest' has only 12 looks for 13 levels")]
    [InlineData("configs/default/constructions.yaml", "pos_x: -60", "pos_x: -160", "spring: Nobody can come near enough to it")]
    [InlineData("configs/default/units.yaml", "Caviar", "Money", "burrow: Nobody ever pays 'Caviar'")]
    [InlineData("configs/default/constructions.yaml", "upgrades_Level >= 4", "upgrades_Level >= 40", "burrow: Its condition is never fulfilled")]
    [InlineData("configs/default/unit_zones.yaml", "upgrades_Level >= 6", "spring_Level > 8", "ridge: Its condition is never fulfilled")]
    [InlineData("configs/default/unit_zones.yaml", "pos_x: 44", "pos_x: 144", "blossoms: No way leads to it")]
    [InlineData("configs/default/sound_effects.yaml", "key: \"Sell\"", "key: \"Sale\"", "SoundEffects has no row 'Sell', which SoundKeys.Sell asks for")]
    [InlineData("configs/default/sound_effects.yaml", "key: \"Buy\"", "key: \"Bought\"", "There is no sound 'Buy'")]
    [InlineData("configs/default/sound_tracks.yaml", "audio_file: \"Music\"", "audio_file: \"Rain\"", "audio_file: There is no 'Rain' in sounds")]
    [InlineData("localizations/World.tsv", "\tHüpfer", "", "'hopper' has no text in DE")]
    [InlineData("localizations/World.tsv", "SIGN_MAXED", "SIGN_TOP", "There is no text 'SIGN_MAXED'")]
    [InlineData("localizations/Common.tsv", "ALERT_BUTTON_OK", "ALERT_BUTTON_FINE", "There is no text 'ALERT_BUTTON_OK'")]
    [InlineData("localizations/World.tsv", "\nCaviar", "\nRoe", "Caviar: There is no text with its name")]
    [InlineData("objects/Units/Hopper.xml", "while=\"moving\"", "while=\"walking\"", "has no clip for 'moving'")]
    public void Each_broken_reference_is_reported(string file, string old, string broken, string message)
    {
        var folder = Directory.CreateTempSubdirectory("grellix-content-");
        var copies = file.StartsWith("configs") ? Directory.GetFiles(Path.Combine(home, "configs", "default")) : [Path.Combine(home, file)]; // the tables come all together
        foreach (var path in copies)
        {
            var copy = Path.Combine(folder.FullName, Path.GetRelativePath(home, path));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            var text = File.ReadAllText(path);
            if (path.EndsWith(Path.GetFileName(file))) Assert.Contains(old, text);
            File.WriteAllText(copy, path.EndsWith(Path.GetFileName(file)) ? text.Replace(old, broken) : text);
        }

        var mistakes = Check(folder.FullName).Split('\n');
        Assert.All(mistakes, mistake => Assert.Contains(message, mistake));
        folder.Delete(recursive: true);
    }

    /// <summary>All mistakes of the game's content with that of another folder over it.</summary>
    static string Check(params string[] more)
    {
        var mistakes = "";
        OwnThread.Run(() =>
        {
            Assets.Open([home, .. more]);
            mistakes = string.Join('\n', ContentCheck.Run());
        });
        return mistakes;
    }
}
