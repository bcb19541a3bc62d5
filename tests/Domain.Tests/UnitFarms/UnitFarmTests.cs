/*
 * Checks a farm whose crops are caught and grow again, the chances of its better crops, and the
 * buying of farms one by one or by building. The tests share the content set "meadow" but not its
 * state, as each case gets its own PlayedGame. Growing takes two steps:
 * UpdateUnitFarmRespawnCountCommand turns elapsed time into units that are due, and a spawn
 * command puts them on the field. Buying is checked for both currencies at once, since a price can
 * ask for Coins and Gems together.
 */
using System.Numerics;

namespace Grellix.Domain.Tests;

public sealed class UnitFarmTests : IDisposable
{
    readonly PlayedGame game = new("meadow");

    UnitFarmModel Patch => game.Get<UnitFarmsModel>().Get("patch");

    public void Dispose() => game.Dispose();

    [Fact]
    public void A_caught_crop_grows_again()
    {
        Assert.Equal((0, 3), (Patch.UnitCount, Patch.RespawnUnitCount));
        for (var i = 0; i < 3; i++) Assert.Equal("hopper", game.Execute(new SpawnFarmUnitCommand("patch"), ""));
        // Three units were due and three have been spawned, so the fourth is refused with an
        // exception and not just logged.
        Assert.Throws<InvalidOperationException>(() => game.Execute(new SpawnFarmUnitCommand("patch"), ""));
        // These 100 seconds pass while the patch is full. They must not count for the crop caught
        // afterwards, which is why nothing is due yet after 9 more seconds.
        PlayedGame.Wait(100);

        // The lists belong together by index: the first hopper is caught at the farm, the second
        // in the zone of the same content. Both counts go down by one.
        game.Execute(new CatchMultipleUnitsByHeroCommand("player", ["patch", "meadow"], [default, default], [null, null], [SpawnerType.UnitFarm, SpawnerType.UnitZone], ["hopper", "hopper"]));
        Assert.Equal((2, 2, 14), (Patch.UnitCount, game.Get<UnitZonesModel>().Get("meadow").UnitCount, game.Get<HeroesModel>().MainPlayer.CurrentCurrencies["Money"].RoundToIntUnsafe()));

        PlayedGame.Wait(9);
        game.Execute(new UpdateUnitFarmRespawnCountCommand("patch"));
        Assert.Equal(0, Patch.RespawnUnitCount);
        PlayedGame.Wait(2);
        game.Execute(new UpdateUnitFarmRespawnCountCommand("patch"));
        Assert.True(Patch.CheckShouldSpawnUnit());
        Assert.Equal(new Vector3(12, 0, 22), Patch.IndexToPosition(4));
    }

    [Fact]
    public void Better_crops_take_more_luck()
    {
        var farms = game.Get<UnitFarmsModel>();
        farms.RegisterCropBoosts(Lifetime.Eternal, "patch", "flake", new() { probability = new() { additive = new("0.5") } }, new(), BoostInfos.Initial);
        farms.RegisterCropBoosts(Lifetime.Eternal, "patch", "giant", new() { probability = new() { additive = new("0.2") } }, new(), BoostInfos.Initial);
        const int draws = 3000;
        game.Write(_ => Patch.RespawnUnitCount = draws);
        for (var i = 0; i < draws; i++) game.Execute(new ConvertTimerToUnitUnitFarmCommand("patch"), "");
        // The shares fit one draw after another: half stay with the plain crop, and of the other
        // half 0.2 go on to giant, which leaves 0.5, 0.5 * 0.8 = 0.4 and 0.5 * 0.2 = 0.1. Rounding
        // to tenths allows 150 units either way, more than five times the usual spread of about 27
        // in 3000 draws, so chance hardly ever fails the test.
        Assert.Equal([5, 4, 1], Patch.Crops.Select(crop => (int)Math.Round(crop.UnitCount * 10.0 / draws)));
    }

    [Fact]
    public void A_farm_is_bought_once()
    {
        game.Write(data => data.Currencies.Get("Money").Amount.Value = 20);
        using (var log = new LogCapture())
        {
            game.Execute(new UnlockUnitFarmCommand("patch"));
            Assert.Equal(["No enough currency to unlock unit farm"], log.Messages);
        }

        // The Coins would have been enough, but the Gem is missing. Both parts of the price are
        // checked before either is taken.
        Assert.Equal(20, game.Data.Currencies.Get("Money").Amount.Value.Value);
        game.Write(data => data.Currencies.Get("HardCurrency").Amount.Value = 3);
        game.Execute(new UnlockUnitFarmCommand("patch"));
        // The second command finds the farm open and must not charge again: 20 - 5 and 3 - 1 are
        // left.
        game.Execute(new UnlockUnitFarmCommand("patch"));
        Assert.True(Patch.IsUnlocked);
        Assert.Equal((15, 2), (game.Data.Currencies.Get("Money").Amount.Value.Value.RoundToIntUnsafe(), game.Data.Currencies.Get("HardCurrency").Amount.Value.Value.RoundToIntUnsafe()));
    }

    /// <summary>The first costs 5 Coins and a Gem, the second 7 Coins.</summary>
    [Theory]
    [InlineData(20, 1, false, 12, 8, true)]
    [InlineData(11, 1, false, 12, 11, false)]
    [InlineData(11, 0, true, 7, 4, true)]
    public void All_beds_of_a_building_are_bought_together(int coins, int gems, bool isFirstOpen, int price, int left, bool areOpen)
    {
        // With 20 Coins both beds cost 5 + 7 = 12 and leave 8. With 11 either bed alone could be
        // paid, but nothing is bought. If the first is open already, just the 7 of the second are
        // asked, no Gem is needed, and 11 - 7 = 4 are left.
        game.Write(data =>
        {
            data.Currencies.Get("Money").Amount.Value = coins;
            data.Currencies.Get("HardCurrency").Amount.Value = gems;
            data.UnitFarms.Get("patch").IsUnlocked.Value = isFirstOpen;
        });
        var farms = game.Get<UnitFarmsModel>();
        Assert.Equal(price, farms.GetUnlockPrice("upgrades")["Money"]);
        Assert.Equal(areOpen, game.Get<UpgradeConstructionsModel>().Get("upgrades").HasLevelNotifier); // nobody is called there who can't pay
        // The second tap must change nothing, whether the first has bought the beds or was
        // refused.
        for (var tap = 0; tap < 2; tap++) game.Execute(new UnlockUnitFarmsCommand("upgrades"));
        Assert.Equal((left, areOpen), (game.Data.Currencies.Get("Money").Amount.Value.Value.RoundToIntUnsafe(), farms.Values.All(static farm => farm.IsUnlocked)));
    }
}
