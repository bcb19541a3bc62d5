/*
 * Puts the hero where his effort must be in vain and checks which message keys the world then
 * sends. Play builds a save, starts a PlayedPlace from it and moves the hero to a ring before the
 * scene is entered. Listen gathers the keys in a list, which the test bodies read after they have
 * let time pass; it subscribes before the scene is entered, so what is said on the way in counts
 * too.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>What is said to somebody who tries something in vain that he can't know yet.</summary>
public sealed class FirstWordsTests
{
    /// <summary>He has caught some as he came running, and then waits for the others.</summary>
    [Theory]
    [InlineData(4, true)]
    [InlineData(40, false)]
    public void Whoever_stands_among_Puffers_with_empty_arms_hears_that_he_has_to_chase_them(int caught, bool isSaid) => Play("blossoms", (place, heard) =>
    {
        place.Wait(12);
        Assert.Equal(isSaid, heard.Contains(UiConstants.Messages.UNITS_RUN_AWAY));
    }, data =>
    {
        var puffers = data.Units.Lookup.GetOrCreate("puffer", out _);
        (puffers.CaughtOnce.Value, puffers.CaughtCount.Value) = (true, caught);
    });

    /// <summary>East of the Puffers lies the sea.</summary>
    [Fact]
    public void Whoever_runs_against_the_sea_hears_twice_in_his_life_that_he_cannot_swim() => Play("blossoms", (place, heard) =>
    {
        // The list is not emptied between rounds, so times is a running total: 1 at first, still 1
        // a minute later, 2 after twenty more minutes, and no third after another twenty.
        foreach (var (minutes, times) in ((int, int)[])[(0, 1), (1, 1), (20, 2), (20, 2)])
        {
            Clock.UtcNow += TimeSpan.FromMinutes(minutes);
            RoundWalk.Stand(new Vector3(70, 0, 90));
            place.Wait(7);
            place.Hold(KeyCode.Right);
            place.Wait(4);
            place.Hold();
            Assert.Equal(times, heard.Count(static key => key == UiConstants.Messages.NO_SWIMMING));
        }
    });

    [Fact]
    public void Where_no_bridge_leads_across_he_hears_of_the_boat() => OwnThread.Run(static () =>
    {
        // SeaExplained is put to 0, so the result doesn't hang on what the kept game had stored
        // there.
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Lagoon")).With(static data => data.Properties.SetInt(GameProperties.Ints.SeaExplained.Name, 0)).Save());
        var heard = Listen(place);
        place.Enter("scenes/Lagoon");
        RoundWalk.Stand(new Vector3(60, 0, 30));
        place.Wait(7);
        place.Hold(KeyCode.Right);
        place.Wait(4);
        Assert.Contains(UiConstants.Messages.ONLY_BOAT, heard);
        Assert.DoesNotContain(UiConstants.Messages.NO_SWIMMING, heard);
    });

    static List<string> Listen(PlayedPlace place)
    {
        var heard = new List<string>();
        place.World.Events<UINotificationMessageEventData>().Subscribe(place.App.Lifetime, messages =>
        {
            foreach (var message in messages) heard.Add(message.messageKey);
        });
        return heard;
    }

    static void Play(string ring, Action<PlayedPlace, List<string>> play, Action<GameData>? change = null) => OwnThread.Run(() =>
    {
        var beginning = new Beginning().With("upgrades", 3).With("black_market", 1).After("Quest_0_1").After("Quest_1");
        // The test's own change is added last, on top of the common upgrades and quests.
        if (change is not null) beginning.With(change);
        using var place = new PlayedPlace(savedGame: beginning.Save());
        var heard = Listen(place);
        place.App.Get<HeroesModel>().LocationPlayer.Position = place.App.Get<UnitZonesModel>().Get(ring).Pos;
        place.Enter("scenes/Main");
        play(place, heard);
    });
}
