/*
 * Checks the fog: how the rings that set a cell's cost are counted, which cells can be bought, and
 * where units are protected. The first test feeds a bare definition to CalcCostMap; the others
 * play the "meadow" game, whose state belongs to one test, as xUnit creates the class anew for
 * each and disposes of it afterwards.
 */
using System.Numerics;

namespace Grellix.Domain.Tests;

public sealed class FogAreaTests : IDisposable
{
    const int FarCorner = 39;

    readonly PlayedGame game = new("meadow");

    FogAreaModel Mist => game.Get<FogAreasModel>().Get("mist");

    public void Dispose() => game.Dispose();

    /// <summary>
    /// An origin is ring 1, and each step away from the nearest origin adds one, so two origins at
    /// the ends of five cells give 1 2 3 2 1. Walls get 0, and so do cells that can't be reached
    /// past them.
    /// </summary>
    [Theory]
    [InlineData(3, "", "0", "1 2 3")]
    [InlineData(3, "1", "0", "1 0 0")]
    [InlineData(5, "", "0 4", "1 2 3 2 1")]
    public void Rings_are_counted_around_walls(int count, string walls, string origins, string rings)
    {
        var def = new FogAreaDef { cellCountX = count, cellCountZ = 1, wallCellIdx = Numbers(walls), costMapOriginCellIdx = Numbers(origins) };
        Assert.Equal(Numbers(rings), FogAreaModel.CalcCostMap(def));

        static List<int> Numbers(string text) => [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(int.Parse)];
    }

    [Fact]
    public void The_way_to_the_far_corner_is_bought_cell_by_cell()
    {
        game.Write(data =>
        {
            data.Currencies.Get("Money").Amount.Value = 1000;
            data.Currencies.Get("HardCurrency").Amount.Value = 100;
        });
        using (var log = new LogCapture())
        {
            game.Execute(new FogAreaUnlockCellCommand("mist", FarCorner));
            Assert.Equal(["FogArea cell cannot be unlocked"], log.Messages);
        }

        Assert.Equal(FogAreaCellUnlockAvailabilityType.Blocked, Mist.GetCellUnlockAvailability(17)); // a wall beside it is no way in

        // Along the upper edge, then down the last column. Cell 31 has the bit that is also the sign.
        foreach (var cell in new[] { 1, 2, 3, 4, 5, 6, 7, 15, 23, 31, FarCorner })
        {
            Assert.Equal(FogAreaCellUnlockAvailabilityType.Available, Mist.GetCellUnlockAvailability(cell));
            game.Execute(new FogAreaUnlockCellCommand("mist", cell));
            // The restart makes the next check read what was saved, not what was in memory.
            game.Restart();
            Assert.Equal(FogAreaCellUnlockAvailabilityType.AlreadyUnlocked, Mist.GetCellUnlockAvailability(cell));
        }

        // Rings 2 to 12, gems from ring 3 on.
        Assert.Equal(1000 - 77, game.Data.Currencies.Get("Money").Amount.Value.Value);
        // Money is 2 + 3 + ... + 12 = 77 for eleven cells, and gems are 1 + 2 + ... + 10 = 55 for
        // the ten from ring 3 on.
        Assert.Equal(100 - 55, game.Data.Currencies.Get("HardCurrency").Amount.Value.Value);
        Assert.False(Mist.IsCellUnlockedByUser(30));
    }

    [Fact]
    public void A_cell_is_refused_when_its_second_currency_is_short()
    {
        game.Write(data =>
        {
            data.FogAreas.Get("mist").SetCellUnlocked(1, true);
            data.Currencies.Get("Money").Amount.Value = 50;
        });
        // Cell 1 is open, so cell 2 can be reached, but it is in ring 3 and costs gems, too. The
        // refused purchase must not take the Money either.
        Assert.Equal(FogAreaCellUnlockAvailabilityType.NotEnoughCurrency, Mist.GetCellUnlockAvailability(2));
        game.Execute(new FogAreaUnlockCellCommand("mist", 2));
        Assert.Equal(50, game.Data.Currencies.Get("Money").Amount.Value.Value);
    }

    /// <summary>
    /// The far edges don't belong to the area: 239.9 and 24.9 are still inside, 240 and 25 are not.
    /// </summary>
    [Theory]
    [InlineData(165, -20, false)] // cell 0 is free from the start
    [InlineData(175, -20, true)]
    [InlineData(175, -10, false)] // a wall
    [InlineData(239.9f, 24.9f, true)]
    [InlineData(240, 25, false)]
    [InlineData(0, 0, false)]
    public void Units_in_the_fog_are_safe(float x, float z, bool isLocked)
    {
        var areas = game.Get<FogAreasModel>();
        Assert.Equal(isLocked, areas.IsCatchingLockedAtPosition(new Vector3(x, 7, z)));
        game.Write(data => data.Constructions.Get("upgrades").Lvl.Value = 0);
        Assert.False(areas.IsCatchingLockedAtPosition(new Vector3(x, 7, z)));
    }
}
