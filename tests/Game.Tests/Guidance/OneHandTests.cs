using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>All that tells the player what to do leads to one place, through half an hour of play by somebody who does only what he is told.</summary>
public sealed class OneHandTests
{
    /// <summary>So often he asks for the way, unless he is there.</summary>
    const double SecondsPerQuestion = 45;

    const float Near = 40;

    [Theory, Trait("Pace", "hours")]
    [InlineData(null)]
    [InlineData("Frostcap")]
    public void Line_pin_arrows_badge_and_list_never_lead_to_two_places(string? place) => WholeGame.Play(
    [
        game =>
        {
            var (watch, asked) = (new GuidanceWatch(game), Clock.Time);
            SimulatedPlayer player = null!;
            player = new SimulatedPlayer(game) { Obeys = true, IsClumsy = place is null, Stretch = [.. Stretch.All.SelectMany(static stretch => stretch.Buildings), "hero_skins", "boat"], Watch = Look };
            player.Play(1800);
            Assert.Empty(watch.Faults);
            Assert.True(watch is { ArrowsSeen: > 5, Choices: > 5 }, $"{watch.ArrowsSeen} arrows, {watch.Choices} choices");

            void Look()
            {
                watch.Look();
                var guidance = game.Get<GuidanceModel>();
                if (Clock.Time < asked + SecondsPerQuestion || guidance.Next is not { Kind: not StepKind.HandIn }) return;
                if (guidance.Target is { } target && Vector3.Distance(target.Position, game.Get<HeroesModel>().LocationPlayer.Position) < Near) return;
                asked = Clock.Time;
                player.Tap("Toast");
            }
        },
    ], content: "", beginning: place is null ? null : new Beginning(KeptGame.Read(place)));
}
