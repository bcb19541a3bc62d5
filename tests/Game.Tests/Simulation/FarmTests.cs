/*
 * Follows the crops of "garden" from the unlocking through picking to a return after some hours,
 * and compares what they are said to bring with what is carried. The cases that leave save the
 * first place, close it, and load the save into a second one. Both ways end in the same check of
 * cells and counts.
 */
namespace Grellix.Game.Tests;

/// <summary>A bed of three by four cells. Six crops grow in it, one every 15 seconds.</summary>
public class FarmTests
{
    /// <summary>
    /// Marks a case without leaving. Zero can't do that, as it means to save and load at once.
    /// </summary>
    const int Stays = -1;

    /// <summary>
    /// Two picked of six leave 4 after 2 seconds; after 40 both are back, as they need 2 × 15 = 30.
    /// With 6 more there are 12, one for each cell, and 20 more still give 12 instead of 26.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 2, Stays, 6)]
    [InlineData(0, 0, 2, 0, 6)]
    [InlineData(0, 2, 2, Stays, 4)]
    [InlineData(0, 2, 40, Stays, 6)]
    [InlineData(0, 2, 2, 8, 6)] // eight hours bring no more than there is room for
    [InlineData(6, 0, 320, Stays, 12)]
    [InlineData(20, 0, 320, Stays, 12)]
    public void Each_crop_has_a_cell_of_its_own(int more, int picked, double seconds, int hoursAway, int expected) => OwnThread.Run(() =>
    {
        byte[] saved;
        using (var place = new PlayedPlace("arena"))
        {
            var farm = place.App.Get<UnitFarmsModel>().Get("garden");
            place.App.Write(static data => data.Currencies.Get("Money").Amount.Value = 60);
            // Isn't registered again in the second place, so cases that leave have 0 here.
            farm.Boosts.RegisterAdditiveValue(place.App.Lifetime, UnitFarmParameter.UnitCount, more, BoostInfos.Initial);
            place.Enter("scenes/Arena");
            place.Turn(5);
            Assert.Empty(Crops(place));

            // Of 60 the first unlocking takes 50 and the second nothing, hence the 10 below.
            for (var tap = 0; tap < 2; tap++) place.App.Execute(new UnlockUnitFarmsCommand("garden"));
            Assert.Equal(10, place.App.Data.Currencies.Get("Money").Amount.Value.Value);
            place.Wait(1);
            foreach (var crop in Crops(place).Take(picked))
            {
                UnitFsm.JumpToHero(ref crop.Get<UnitComponent>().stateMachine, place.App.Get<HeroesModel>().LocationPlayer.entity);
                place.App.Execute(new ConvertUnitToTimerUnitFarmCommand("garden", crop.Get<UnitComponent>().model.Key));
            }

            place.Wait(seconds);
            if (hoursAway == Stays) Check(place, expected);
            saved = place.Save();
        }

        if (hoursAway == Stays) return;
        using var later = new PlayedPlace("arena", savedGame: saved);
        // Moved after loading but before the scene is entered, so the hours are already over when
        // the garden comes up.
        Clock.UtcNow = Clock.UtcNow.AddHours(hoursAway);
        later.Enter("scenes/Arena");
        later.Wait(2);
        Check(later, expected);
    });

    [Fact]
    public void Card_and_first_catch_say_what_a_crop_brings() => OwnThread.Run(static () =>
    {
        using var place = new PlayedPlace();
        var (hero, crop) = (place.App.Get<HeroesModel>().LocationPlayer, place.App.Get<UnitFarmsModel>().Get("garden").Crops[0]);
        // Registered before card and header are built, since both have to show the amount with the
        // bonus in it.
        hero.Boosts.RegisterAdditiveValue(place.App.Lifetime, HeroParameter.BonusResourcesPercent, 0.5f, BoostInfos.Initial);
        var screen = new TestInterface(place.App.App, place.App.Get);
        var (card, first) = (screen.Show<UnitFarmCropState>(new UnitFarmCropWidget(crop)).CostAmount, screen.Show<FirstCatchHeaderState>(new FirstCatchHeaderWidget(crop.UnitKey)).Pay);
        place.App.Execute(new PutCargoToHeroCommand(hero.Guid, crop.UnitKey, default, null));
        Assert.Equal((3, 3, 3), (card, first, hero.Carried("Mushroom_1")));
    });

    static void Check(PlayedPlace place, int expected)
    {
        var cells = Crops(place).ConvertAll(static crop => crop.Get<UnitComponent>().spawnIndex);
        // Two crops in one cell would give 6 entities but 5 different cells. The model has to
        // agree with the world, too.
        Assert.Equal((expected, expected, expected), (cells.Count, cells.Distinct().Count(), place.App.Get<UnitFarmsModel>().Get("garden").UnitCount));
        Assert.All(cells, static cell => Assert.InRange(cell, 0, 11));
    }

    /// <summary>
    /// Gives a new list, so a caller can change the crops while going through it. Dead units and
    /// those of other spawners are left out.
    /// </summary>
    static List<Entity> Crops(PlayedPlace place)
    {
        var crops = new List<Entity>();
        foreach (var unit in place.World.Filter.With<UnitComponent>().Without<UnitDeadMarker>().Build())
            if (unit.Get<UnitComponent>().spawnerKey == "garden") crops.Add(unit);
        return crops;
    }
}
