/*
 * Tests how content files are found by label, by address and by type, and which file wins when two
 * folders are open. A SomeContent writes its files to a temporary folder and opens it in Assets at
 * once, so a test can call Assets.Find straight after making one. On disposal it leaves the
 * scenes, opens Assets without that folder and deletes it.
 */
namespace Grellix.Engine.Tests;

public class AssetsTests
{
    [Fact]
    public void Files_are_found_by_address_and_label() => OwnThread.Run(() =>
    {
        using var content = new SomeContent(("configs/default/units.yaml", ""), ("configs/default/mines.yaml", ""), ("objects/Misc/Shadow.xml", ""),
            ("interface/Alert View.xml", ""), ("scenes/Main.xml", ""), ("pictures/icons/coin.svg", ""), ("sounds/Sell.wav", ""));
        Assert.Equal(["Configs/default/mines", "Configs/default/units"], Assets.Find("Configs"));
        // Single throws unless a label yields exactly one address, so this also proves that no
        // file is listed under a second label.
        Assert.Equal(["Misc/Shadow", "ui/Alert View", "scenes/Main", "coin", "Sell"],
            new[] { "Templates", "UI", "Scenes", "Pictures", "Sounds" }.Select(static label => Assets.Find(label).Single()));
        Assert.Equal(["Misc/Shadow"], Assets.Find("Misc/Shadow"));
        Assert.Empty(Assets.Find("misc/shadow"));
        Assert.Empty(Assets.Find<SceneFile>("Misc/Shadow"));
    });

    [Fact]
    public void Another_folder_replaces_the_tables_as_a_whole_and_other_files_by_name() => OwnThread.Run(() =>
    {
        using var game = new SomeContent(("configs/default/units.yaml", ""), ("configs/default/mines.yaml", ""), ("scenes/Main.xml", ""), ("scenes/Moon.xml", ""));
        using var own = new SomeContent(("configs/default/units.yaml", ""), ("scenes/Main.xml", ""), ("scenes/Sea.xml", ""));
        // Making own left that folder open by itself, so both are opened here, the overriding one
        // last.
        Assets.Open(game.Folder, own.Folder);
        // mines is gone although own has no such file: one table there is enough to hide the whole
        // set of game.
        Assert.Equal(["Configs/default/units"], Assets.Find("Configs"));
        Assert.Equal(["scenes/Main", "scenes/Moon", "scenes/Sea"], Assets.Find("Scenes"));
        Assert.StartsWith(own.Folder, Assets.PathOf(AssetKind.Scenes, "scenes/Main"));
        Assert.StartsWith(game.Folder, Assets.PathOf(AssetKind.Scenes, "scenes/Moon"));
    });
}
