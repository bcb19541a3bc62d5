namespace Grellix.Game.Tests;

public class ContentTests
{
    [Theory]
    [InlineData("")]
    [InlineData("glade")]
    public void Content_is_sound(string more) => Assert.Equal("", Check(more));

    [Fact]
    public void Places_in_which_nobody_could_start_sell_or_live_are_reported() => Assert.Equal(
        """
        configs/default/bioms.yaml:1: Bioms has no row 'caves_biom', which BiomKeys.Caves asks for
        configs/default/constructions.yaml:5: upgrades: Nobody can come near enough to sell here
        configs/default/freeze_states.yaml:1: FreezeStates has no row 'freeze_grellix', which FreezeStateKeys.Grellix asks for
        configs/default/locations.yaml:3: Main: There is no open ground at (0, 0, 0), where its creature starts
        configs/default/units.yaml:3: rock.template: 'Nature/Rock' has no UnitConfig
        """,
        Check("builtup"));

    /// <summary>All mistakes of the game's content with that of a folder of <c>tests/content</c> over it.</summary>
    static string Check(string more)
    {
        var mistakes = "";
        OwnThread.Run(() =>
        {
            if (more.Length == 0) Assets.Open(Assets.HomeFolder);
            else Assets.Open(Assets.HomeFolder, Path.Combine(SourceFolder.Root, "tests", "content", more));
            mistakes = string.Join('\n', ContentCheck.Run());
        });
        return mistakes;
    }
}
