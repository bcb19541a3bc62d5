/*
 * Puts catches into the load of a hero by command and checks who stays in it, by the count and by
 * the sums carried. Play starts a new game, enters the scene, places the hero and hands both to
 * the test together with the LoadModel; Catch then executes one command per unit. HasRoomFor only
 * answers, while the command is what changes the load, so tests ask the one and do the other.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>Who makes room for whom in a full load. The new creature carries ten; Hoppers pay 1, Glimmers 11.</summary>
public class LoadTests
{
    [Fact]
    public void The_cheapest_leave_a_full_load_for_the_dear() => Play(static (place, hero, load) =>
    {
        Catch(place, hero, "hopper", 10);
        Assert.False(load.HasRoomFor(hero, "hopper"));
        Catch(place, hero, "glimmer", 4);
        // Four Hoppers had to go for the four Glimmers, which leaves 6 * 1 + 4 * 11 = 50 at an
        // unchanged count of ten.
        Assert.Equal((10, 6 + 4 * 11), (hero.CurrentCargo, hero.Carried(CurrencyKeys.Money)));
        place.Turn(2);
        // Those driven out are entities for a moment, one for each of the four, and must be gone a
        // second later.
        Assert.Equal(4, place.World.Filter.With<LeavingUnitComponent>().Build().Count);
        place.Wait(1);
        Assert.Equal(0, place.World.Filter.With<LeavingUnitComponent>().Build().Count);

        Catch(place, hero, "glimmer", 6);
        Assert.Equal((10, 10 * 11), (hero.CurrentCargo, hero.Carried(CurrencyKeys.Money)));
        Catch(place, hero, "big_hopper", 10);
        Assert.Equal((10, 10 * 20), (hero.CurrentCargo, hero.Carried(CurrencyKeys.Money)));
        Assert.False(load.HasRoomFor(hero, "leafling")); // it pays as much
    });

    [Fact]
    public void After_a_helper_has_taken_a_half_the_rest_is_still_known() => Play(static (place, hero, load) =>
    {
        Catch(place, hero, "hopper", 5);
        Catch(place, hero, "glimmer", 5);
        place.App.Write(data => data.Heroes.HeroByGuid.Create("helper").HeroKey.Value = "bot_deliver");
        // Which five the helper takes isn't fixed here, but some Hoppers must remain: after five
        // more Glimmers the load is full and there is still room for a dearer one. Two further
        // Glimmers use that up.
        place.App.Execute(new TakeDeliveryCargoFromHeroCommand(5, "helper", hero.Guid));
        Catch(place, hero, "glimmer", 5);
        Assert.Equal(10, hero.CurrentCargo);
        Assert.True(load.HasRoomFor(hero, "glimmer"));
        Catch(place, hero, "glimmer", 2);
        Assert.False(load.HasRoomFor(hero, "glimmer"));
        // Ten Glimmers would make 110; nine and a Hopper make 100.
        Assert.InRange(hero.Carried(CurrencyKeys.Money).ToDoubleUnsafe(), 100, 110);
    });

    [Fact]
    public void Other_currencies_find_room_if_the_next_step_is_about_them() => Play(static (place, hero, load) =>
    {
        Catch(place, hero, "glimmer", 10);
        Assert.False(load.HasRoomFor(hero, "scamp"));
        // Scamps pay Caviar, which can't be compared with Money. Only the wish for them makes them
        // worth more than Glimmers, and ten of them then replace the whole load. The wish for
        // Glimmers afterwards doesn't work the other way round.
        hero.WantedUnit = "scamp";
        Assert.True(load.HasRoomFor(hero, "scamp"));
        Catch(place, hero, "scamp", 10);
        Assert.Equal((10, 0, 10), (hero.CurrentCargo, hero.Carried(CurrencyKeys.Money), hero.Carried(CurrencyKeys.Caviar)));
        hero.WantedUnit = "glimmer";
        Assert.False(load.HasRoomFor(hero, "glimmer")); // Caviar was caught for a reason
    });

    /// <summary>He has loaded more than usual, and what made that possible is over.</summary>
    [Fact]
    public void Who_needs_no_room_drives_nobody_out_of_a_load_that_has_become_too_large() => Play(static (place, hero, load) =>
    {
        // The command adds a unit even if the load is full and nobody cheaper is in it, so 14
        // Glimmers are carried where ten fit. The magpie takes no place and must leave both count
        // and sum as they are.
        Catch(place, hero, "glimmer", 14);
        hero.WantedUnit = "lamp_magpie";
        Assert.True(load.HasRoomFor(hero, "lamp_magpie"));
        Catch(place, hero, "lamp_magpie", 1);
        Assert.Equal((14, 14 * 11), (hero.CurrentCargo, hero.Carried(CurrencyKeys.Money)));
    });

    static void Catch(PlayedPlace place, HeroModel hero, string unit, int count)
    {
        for (var i = 0; i < count; i++) place.App.Execute(new PutCargoToHeroCommand(hero.Guid, unit, default, null));
    }

    static void Play(Action<PlayedPlace, HeroModel, LoadModel> play) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning().Save());
        place.Enter("scenes/Main");
        var hero = place.App.Get<HeroesModel>().LocationPlayer;
        hero.Position = new Vector3(0, 0, -70);
        play(place, hero, place.App.Get<LoadModel>());
    });
}
