/*
 * Plays whole rounds in the glade and the moor through the same input that a player uses. The
 * first test catches a full load, sells it at home, saves, and starts a second game from the saved
 * bytes. The second test enters two places by turns and compares how many entities there are after
 * each round. GoTo moves the hero with the stick until a condition holds or time runs out.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>What a player does: go out, catch until nothing more fits, come home.</summary>
public class LoopTests
{
    [Fact]
    public void A_full_load_becomes_exactly_its_price_also_after_a_restart() => OwnThread.Run(() =>
    {
        byte[] saved;
        Vector3 stood;
        using (var place = new PlayedPlace("glade"))
        {
            using var log = new LogCapture();
            // Only somebody who is hurt can show that coming home heals him. It is written before
            // the scene is entered, as the hero starts with what is saved.
            place.App.Write(static data => data.Heroes.HeroByGuid["player"].Health.Value = 30);
            place.Enter("scenes/Glade");
            var hero = place.App.Get<HeroesModel>().LocationPlayer;

            Assert.True(GoTo(place, new Vector3(20, 0, -4), () => hero.CurrentCargo == hero.CargoSize, seconds: 60));
            Assert.Equal(100, hero.CurrentCurrencies["Money"]); // ten hoppers of ten
            // The load is worth 100 already, but the money is booked only at home, where the load
            // becomes empty.
            Assert.Equal(0, Money(place));

            Assert.True(GoTo(place, new Vector3(-22, 0, 22), () => hero.CurrentCargo == 0, seconds: 10));
            Assert.Empty(hero.CurrentCurrencies);
            Assert.Equal((100, hero.Health), (Money(place), hero.CurrentHealth));
            Assert.Equal(10, place.App.Get<UnitsModel>().Get("hopper").CaughtCount);
            Assert.Empty(log.Messages);
            (saved, stood) = (place.Save(), hero.Position);
        }

        // The first game has ended with its using block, so that only the saved bytes can carry
        // over what is checked here.
        using var restarted = new PlayedPlace("glade", savedGame: saved);
        restarted.Enter("scenes/Glade");
        restarted.Turn(3);
        var again = restarted.App.Get<HeroesModel>().LocationPlayer;
        Assert.Equal((100, 0, again.Health), (Money(restarted), again.CurrentCargo, again.CurrentHealth));
        Assert.True(Vector3.Distance(again.Position, stood) < 2);
    });

    [Fact]
    public void Places_can_be_left_and_entered_again() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("glade");
        using var log = new LogCapture();
        var counts = new List<(int, int, int, int)>();
        for (var round = 0; round < 4; round++)
        {
            // Every round begins at the same spot, or the counts of the rounds couldn't be
            // compared.
            place.App.Write(static data => (data.CurrentLocation.Value, data.Heroes.HeroByGuid["player"].Position.Value) = ("Main", new Vector3(0, 0, 75))); // nothing to catch there
            place.Enter("scenes/Glade");
            place.Wait(2);
            var buildings = place.World.Filter.With<ConstructionComponent>().Build();
            // Level 2 makes three buildings stand and level 1 two. Ending with level 1 gives each
            // round the same two when it is counted.
            foreach (var (level, standing) in ((int, int)[])[(2, 3), (1, 2)])
            {
                place.App.Write(data => data.Constructions.Lookup["upgrades"].Lvl.Value = level);
                place.Turn(3);
                Assert.Equal(standing, buildings.Count); // the kiosk comes and goes
            }

            counts.Add((buildings.Count, place.World.Filter.With<HeroComponent>().Build().Count, place.World.Filter.With<FishingRodComponent>().Build().Count, place.World.EntityCount));

            place.App.Write(static data => data.CurrentLocation.Value = "Moor");
            place.Enter("scenes/Moor");
            place.Wait(0.5);
            // This is the same filter, so it would still count buildings of the glade if they had
            // outlived the change of place.
            Assert.Equal(1, buildings.Count);
        }

        Assert.Equal((2, 1, 3), (counts[0].Item1, counts[0].Item2, counts[0].Item3));
        // One distinct entry for four rounds means that no round leaves an entity behind, whatever
        // its kind, since the count of the whole world is part of it.
        Assert.Single(counts.Distinct());
        Assert.Empty(log.Messages);
    });

    static BigDouble Money(PlayedPlace place) => place.App.Get<CurrenciesModel>().Get("Money").Amount;

    /// <summary>Steers straight to a point and waits there.</summary>
    /// <returns>Whether it came true in this time.</returns>
    static bool GoTo(PlayedPlace place, Vector3 goal, Func<bool> until, float seconds)
    {
        var stick = place.System<JoystickInputSystem>();
        for (var time = 0d; time < seconds && !until(); time += PlayedPlace.Step)
        {
            // The direction is taken anew each frame, because the hero may be pushed or slide
            // past. Within 1 of the goal the stick is let go and time runs on, which is how he
            // waits there to catch or to sell.
            var way = goal - place.App.Get<HeroesModel>().LocationPlayer.Position;
            if (way.Length() > 1) stick.OnJoystickMove(Vector2.Normalize(new Vector2(way.X, way.Z)));
            else stick.OnJoystickDrop();
            place.Turn();
        }

        // Otherwise he would walk on with the last direction after the call.
        stick.OnJoystickDrop();
        return until();
    }
}
