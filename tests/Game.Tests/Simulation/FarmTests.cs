namespace Grellix.Game.Tests;

/// <summary>A bed of three by four cells. Six crops grow in it, one every 15 seconds.</summary>
public class FarmTests
{
    [Theory]
    [InlineData("", 6)]
    [InlineData("restart", 6)]
    [InlineData("pick", 4)] // two are gone
    [InlineData("pick wait", 6)]
    [InlineData("pick away", 6)] // eight hours bring no more than there is room for
    [InlineData("more", 12)]
    [InlineData("more than cells", 12)]
    public void Each_crop_has_a_cell_of_its_own(string what, int expected) => OwnThread.Run(() =>
    {
        byte[]? saved = null;
        for (var start = 0; start < (what == "restart" || what.EndsWith("away") ? 2 : 1); start++)
        {
            using var place = new PlayedPlace("arena", savedGame: saved);
            var farm = place.App.Get<UnitFarmsModel>().Get("garden");
            if (saved is null)
            {
                place.App.Write(data => data.Currencies.Get("Money").Amount.Value = 60);
                if (what.StartsWith("more"))
                    farm.Boosts.RegisterAdditiveValue(place.App.Lifetime, UnitFarmParameter.UnitCount, what == "more" ? 6 : 20, BoostInfos.Initial);
            }

            if (what.EndsWith("away") && saved is not null) Clock.UtcNow = Clock.UtcNow.AddHours(8);
            place.Enter("scenes/Arena");
            place.Turn(5);
            if (saved is null)
            {
                Assert.Empty(Crops(place));
                place.App.Execute(new UnlockUnitFarmsCommand("garden"));
                place.App.Execute(new UnlockUnitFarmsCommand("garden"));
                Assert.Equal(10, place.App.Data.Currencies.Get("Money").Amount.Value.Value);
                place.Wait(what.StartsWith("more") ? 320 : 1);
                if (what.StartsWith("pick"))
                    foreach (var crop in Crops(place).Take(2)) UnitFsm.JumpToHero(ref crop.Get<UnitComponent>().stateMachine, place.App.Get<HeroesModel>().LocationPlayer.entity);
                if (what.StartsWith("pick"))
                    for (var i = 0; i < 2; i++) place.App.Execute(new ConvertUnitToTimerUnitFarmCommand("garden", farm.Crops.First(static crop => crop.UnitCount > 0).UnitKey));
                place.Wait(what.EndsWith("wait") ? 40 : 2);
            }
            else place.Wait(2);

            saved = place.Save();
            if (start == 1 || !(what == "restart" || what.EndsWith("away")))
            {
                var cells = Crops(place).Select(static crop => crop.Get<UnitComponent>().spawnIndex).ToList();
                Assert.Equal((expected, expected, expected), (cells.Count, cells.Distinct().Count(), farm.UnitCount));
                Assert.All(cells, static cell => Assert.InRange(cell, 0, 11));
            }
        }
    });

    static List<Entity> Crops(PlayedPlace place)
    {
        var crops = new List<Entity>();
        foreach (var unit in place.World.Filter.With<UnitComponent>().Without<UnitDeadMarker>().Build())
            if (unit.Get<UnitComponent>().spawnerKey == "garden") crops.Add(unit);
        return crops;
    }
}
