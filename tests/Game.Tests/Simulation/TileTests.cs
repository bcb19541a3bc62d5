/*
 * Tests tile rules and the culling of tiles on one small painted ground of four by four cells.
 * Painted turns the map in land into a Chunk, with y counted from the south. The first test
 * matches rules against the neighbours of a cell. The second moves a view over the ground and
 * counts which tiles stand and how many changes that took.
 */
using System.Numerics;
using Grellix.Engine.Tests;

namespace Grellix.Game.Tests;

/// <summary>Grounds that are laid out tile by tile.</summary>
public class TileTests
{
    /// <summary>From north to south. R and r are two kinds of rock.</summary>
    static readonly string[] land = ["....", ".Rr.", ".R..", "...."];

    /// <summary>
    /// The nine brushes are the cell and its neighbours, row by row from the north, and _ fits
    /// anything. Cell 1, 2 is the R in the second line of land, with r to its east.
    /// </summary>
    [Theory]
    [InlineData("_ _ _  _ _ _  _ _ _", 1, 1, 0, true)]
    [InlineData("_ _ _  _ _ RockB  _ _ _", 1, 2, 0, true)] // to the east
    [InlineData("_ RockB _  _ _ _  _ _ _", 1, 2, 0, false)]
    [InlineData("_ RockB _  _ _ _  _ _ _", 1, 2, 1, true)] // turned clockwise, its north looks to the east
    [InlineData("_ RockB _  _ _ _  _ _ _", 1, 2, 3, false)]
    [InlineData("_ _ _  _ _ _  _ _Rock _", 1, 2, 0, true)] // both kinds
    [InlineData("_ _ _  _ _ _  _ _ock _", 1, 2, 0, false)]
    [InlineData("Grass Grass Grass  Grass Grass Grass  _ _ _", 3, 3, 0, true)] // beyond the edge it goes on
    public void A_tile_fits_by_its_neighbours(string brushes, int x, int y, int turn, bool fits) =>
        Assert.Equal(fits, new RulePreset(0, brushes.Split(' ', StringSplitOptions.RemoveEmptyEntries)).Match(Painted(null), x, y, turn));

    [Fact]
    public void Only_what_the_camera_sees_stands_and_a_view_at_rest_moves_no_tile() => OwnThread.Run(() =>
    {
        using var content = new SomeContent(("objects/Stone.xml", """<Object><Ball/></Object>"""));
        // Scaled by 2 from x = 10, the columns begin at 10, 12, 14 and 16, so a view from 10 to
        // 13.9 touches two.
        var ground = new SceneObject { Transform = { Position = new Vector3(10, 0, 20), LocalScale = new Vector3(2) } }.Add<GeneratorCulling>(static one => one.chunk = Painted(Template.At("Stone")));
        Look(10, 13.9f);
        Assert.Equal((8, 2), (Count(), ground.Changes / 4)); // two columns of four
        Assert.Equal(new Vector3(13, 0, 21), ground.GetCellObject(1, 0)!.Transform.Position);
        Look(10.1f, 14);
        Assert.Equal(8, ground.Changes);

        // Fetched before the view moves on, to show that the object of the column that goes is
        // used again in the one that comes.
        var west = ground.GetCellObject(0, 2);
        Look(12, 16);
        Assert.Equal((8, 16), (Count(), ground.Changes)); // one column goes, one comes
        Assert.Contains(west, Enumerable.Range(0, 4).Select(y => ground.GetCellObject(2, y)));

        Look(-100, 200);
        Assert.Equal(16, Count());
        Look(-100, 5);
        Assert.Equal(0, Count());

        void Look(float west, float east) => ground.Generate(new Vector3(west, 0, -100), new Vector3(east, 0, 100));

        int Count() => Enumerable.Range(0, 16).Count(cell => ground.GetCellObject(cell % 4, cell / 4) is { IsActiveInScene: true });
    });

    /// <summary>
    /// The map is written from the north, so the row is turned over: cell 5 is x 1, y 1 and reads
    /// land[2][1], an R.
    /// </summary>
    static Chunk Painted(Template? template) => new(4, [.. Enumerable.Range(0, 16).Select(cell => new GridNode(land[3 - cell / 4][cell % 4] switch
    {
        'R' => "RockA",
        'r' => "RockB",
        _ => "Grass",
    }, template, 0))]);
}
