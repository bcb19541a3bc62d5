/*
 * Lets a hero stand, run and stop at chosen spots and checks that what is said there doesn't
 * compete: one warning at a time, signs that keep up with him, a card that opens soon after he
 * stops. The tests hand their steps to WholeGame.Play. IsRead tells what can be seen on the
 * screen, and Note keeps what the interface is given, so that a test can ask for its place again
 * later.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>Of all that could speak at a place, one does.</summary>
public sealed class OneVoiceTests
{
    const string Horn = "You need the Bubble horn";

    /// <summary>They live right before it, and nobody has a horn.</summary>
    [Theory]
    [InlineData(232, 62, true)]
    [InlineData(238, 36, false)]
    public void Beside_the_Clams_either_the_gate_speaks_or_they_do(float east, float north, bool isGate) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        RoundWalk.Stand(new(east, 0, north));
        TestInterface.Turn(60);
        // Looks after each single turn, as two texts that took turns or flickered would pass a
        // check at the end.
        for (var i = 0; i < 120; i++)
        {
            TestInterface.Turn(1);
            Assert.Equal((isGate, !isGate, false), (IsRead("Snow gate"), IsRead(Horn), IsRead(LocalizationService.Localize(UiConstants.Messages.UNITS_ARMORED))));
        }

        if (isGate) return;
        var face = Camera.Main!.ToViewport(game.Get<HeroesModel>().LocationPlayer.Position + 6 * Vector3.UnitY);
        // A viewport counts from the lower edge and the layers from the upper one, hence 1 -
        // face.Y: at 0.6 and a height of 960 the point lies 384 from the top.
        Assert.False(ScreenLayers.Find(Horn)!.Value.Contains(face.X * ScreenLayers.Size.X, (1 - face.Y) * ScreenLayers.Size.Y));
    }], content: "", beginning: new Beginning(KeptGame.Read("Minute 40")));

    /// <summary>So his buttons stay.</summary>
    [Fact]
    public void Whoever_stands_among_those_that_he_cannot_catch_does_not_hunt() => WholeGame.Play([static _ =>
    {
        TestInterface.Turn(60);
        RoundWalk.Stand(new(232, 0, 62));
        TestInterface.Turn(180);
        Assert.False(World.Default.System<ConstructionUnitSaleSystem>().IsPlayerAmongPrey);
    }], content: "", beginning: new Beginning(KeptGame.Read("Minute 40")));

    /// <summary>Else they would lie over the animals to which he runs.</summary>
    [Fact]
    public void What_a_catch_has_brought_goes_with_who_runs_on() => WholeGame.Play([static game =>
    {
        var (hero, signs) = (game.Get<HeroesModel>().LocationPlayer, game.Get<UiDynamicContext>());
        var (loads, gains) = (new List<UnitCurrencyEffectUiDynamicData>(), new List<HeroExperienceEffectDynamicData>());
        signs.Get<UnitCurrencyEffectUiDynamicData>(game.Lifetime, data => Note(loads, data));
        signs.Get<HeroExperienceEffectDynamicData>(game.Lifetime, data => Note(gains, data));
        World.Default.PublishNextFrame(new HeroCollectCurrencyEventData("Money", 20, true));
        World.Default.PublishNextFrame(new UnitEatenEvent("hopper", hero.entity, default, disableEffects: true));
        World.Default.PublishNextFrame(new ExpAddedEvent(77, hero.Position, 1));
        // Gives the events up to 20 frames to bring a sign of each kind; the lines below need one
        // in both lists.
        for (var i = 0; i < 20 && (loads.Count == 0 || gains.Count == 0); i++) Frame.Turn(1 / 60d);
        var (load, gain) = (Way(loads[0].WorldPos), Way(gains[0].WorldPos));
        var from = hero.Position;
        for (var i = 0; i < 25; i++)
        {
            World.Default.System<JoystickInputSystem>().OnJoystickMove(-Vector2.UnitY);
            Frame.Turn(1 / 60d);
        }

        Assert.True(Vector3.Distance(from, hero.Position) > 5);
        // He has run more than 5, so a sign that had stayed behind would have shifted against him
        // by as much. Up to 2 is allowed for the sign's own movement.
        Assert.InRange(Vector3.Distance(load, Way(loads[0].WorldPos)), 0, 2);
        Assert.InRange(Vector3.Distance(gain, Way(gains[0].WorldPos)), 0, 2);

        // Reads his position at the time of the call, so the values from before and after the run
        // compare.
        Vector3 Way(Vector3 place) => place - hero.Position;
    }]);

    /// <summary>He has hunted until just before.</summary>
    [Fact]
    public void Whoever_stops_at_a_building_reads_its_card_within_a_third_of_a_second() => WholeGame.Play([static game =>
    {
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true));
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("bot_shop", out var building));
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build().TryFirst(out var player));
        var front = World.Default.FindBeside(game.Get<ConstructionsModel>().Get("bot_shop"));
        RoundWalk.Stand(front - 30 * Vector3.UnitZ);
        player.Set(new HeroIsFishingMarker { activeRods = [] });
        TestInterface.Turn(30);
        player.Remove<HeroIsFishingMarker>();
        for (var i = 0; i < 35; i++)
        {
            // The stick swings between 0 and 1 in x, so he has no rest, and the building's sign
            // has to stay shut.
            World.Default.System<JoystickInputSystem>().OnJoystickMove(i % 2 * Vector2.UnitX);
            TestInterface.Turn(1);
            Assert.False(building.Has<OpenSignMarker>());
        }

        World.Default.System<JoystickInputSystem>().OnJoystickDrop();
        RoundWalk.Stand(front);
        // 20 turns of a sixtieth are the third of a second.
        TestInterface.Turn(20);
        Assert.True(building.Has<OpenSignMarker>());
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).Owning(1_000_000, "Money"));

    [Fact]
    public void The_button_of_a_sky_says_what_it_counts() => WholeGame.Play([static _ =>
    {
        TestInterface.Turn(60);
        Assert.True(IsRead("Tickets"));
    }], content: "", beginning: new Beginning(KeptGame.Read("Minute 40")));

    static Widget? Note<T>(List<T> seen, T data)
    {
        seen.Add(data);
        return null;
    }

    /// <summary>
    /// A text that is laid out with no width or wholly outside the screen doesn't count as read,
    /// nor one that isn't found.
    /// </summary>
    static bool IsRead(string text) => ScreenLayers.Find(text) is { Width: > 0 } place && place.IntersectsWith(new(0, 0, ScreenLayers.Size.X, ScreenLayers.Size.Y));
}
