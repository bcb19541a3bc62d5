using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>Somebody who takes a step every few seconds, looks round between them, and rests when he is hurt. He is out for the Croakers, who throw water at whoever stands.</summary>
public class ClumsyHandsTests
{
    const double Seconds = 120, SecondsOfStep = 0.7, SecondsOfLook = 4.3;

    [Fact]
    public void Clumsy_hands_catch_some_of_those_that_fight_back() => Play(0.6f, static (place, _) => Assert.InRange(place.App.Get<UnitsModel>().Get("croaker").CaughtCount, 3, 100));

    /// <summary>There his arms take nobody.</summary>
    [Fact]
    public void Who_only_tries_at_the_edge_hears_what_to_do_and_is_then_led_to_others() => Play(0.9f, static (place, heard) =>
    {
        Assert.Equal([UiConstants.Messages.RUN_IN, UiConstants.Messages.TOO_TRICKY], heard.FindAll(static key => key is UiConstants.Messages.RUN_IN or UiConstants.Messages.TOO_TRICKY));
        Assert.Equal("croaker", place.App.Get<IWays>().Feared);
    });

    /// <param name="share">How far from the middle of their ground to its edge he tries.</param>
    /// <param name="check">What has come of it, and what he has heard.</param>
    static void Play(float share, Action<PlayedPlace, List<string>> check) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Lagoon")).With("raft", 5).Owning(2100, "Pearl").Save());
        var heard = new List<string>();
        place.World.Events<UINotificationMessageEventData>().Subscribe(place.App.Lifetime, messages =>
        {
            foreach (var message in messages) heard.Add(message.messageKey);
        });
        place.Enter("scenes/Lagoon");
        place.Wait(2);
        var (ring, hero, isResting) = (place.App.Get<UnitZonesModel>().Get("croakers"), place.App.Get<HeroesModel>().LocationPlayer, false);
        var edge = ring.Def.maxPatrolArea + ring.Unit.DetectionRadius;
        var spot = ring.Pos + Vector3.UnitZ * (edge * share);
        RoundWalk.Stand(spot);
        for (var seconds = 0.0; seconds < Seconds; seconds += PlayedPlace.Step)
        {
            isResting = hero.IsHurt || (isResting && hero.CurrentHealth < hero.Health);
            if (isResting) place.Hold(hero.Position.Z < ring.Pos.Z + edge + 8 ? [KeyCode.Up] : []);
            else if (seconds % (SecondsOfStep + SecondsOfLook) > SecondsOfStep) place.Hold();
            else if (Vector3.Distance(hero.Position, spot) > 12) place.Hold(hero.Position.Z > spot.Z ? KeyCode.Down : KeyCode.Up);
            else place.Hold((int)(seconds / (SecondsOfStep + SecondsOfLook)) % 2 == 0 ? KeyCode.Left : KeyCode.Right);
            place.Turn();
            if (hero.IsFull) place.App.Execute(new EmptyCargoHeroCommand(hero.Guid));
        }

        check(place, heard);
    });
}
