using System.Globalization;

namespace Grellix.Game.Tests;

/// <summary>Nothing interrupts a hunt, and one thing speaks at a time. Each kept game has a class of its own, so that they are played side by side.</summary>
/// <param name="kept">Its name.</param>
/// <param name="daysAway">How long its player was away.</param>
/// <param name="minutes">How long he plays.</param>
public abstract class InterruptionTests(string kept, int daysAway, int minutes = 20)
{
    const double LeastBetween = 60, SecondsOfSitting = 3, SecondsToAnswer = 4;

    /// <summary>What he has earned comes as soon as he has a hand free.</summary>
    const string Reward = "drops_menu";

    /// <summary>They belong to what the player has just begun: he has let it thunder, has tapped his star, or was knocked out.</summary>
    static readonly Type[] own = [typeof(ReactorStartFlowRunner), typeof(LevelUpFlowRunner), typeof(PlayerRespawnFlowRunner)];

    /// <summary>Second, page and what the player was doing are written to the test's output.</summary>
    [Fact, Trait("Pace", "slow"), Trait("Minutes", "20")]
    public void What_shows_itself_waits_for_the_end_of_a_hunt_and_a_minute_after_the_last()
    {
        var (before, openings, faults) = (KeptGame.Read(kept), new List<string>(), new List<string>());
        WholeGame.Play([game => Play(game, minutes, openings, faults)], content: "", beginning: new Beginning(before with { Time = before.Time.AddDays(daysAway) }));
        TestContext.Current.TestOutputHelper?.WriteLine(string.Join('\n', openings));
        Assert.True(faults.Count == 0, string.Join('\n', faults));
        Assert.NotEmpty(openings);
    }

    static void Play(WholeGame game, int minutes, List<string> openings, List<string> faults)
    {
        var (navigator, calm, start) = (game.App.FlowContext.RootNavigator, World.Default.System<CalmSystem>(), Clock.Time);
        var players = World.Default.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build();
        var fleeing = World.Default.Filter.With<UnitInDangerMarker>().With<UnitFsmStates.Escaping>().Build();
        var (asked, shown, unasked, taps) = (double.NegativeInfinity, double.NegativeInfinity, double.NegativeInfinity, game.App.Taps);
        var (isUnasked, doing) = (false, "");
        Frame.On(FrameStep.Interface, game.Lifetime, Watch);
        new SimulatedPlayer(game) { Obeys = true, IsClumsy = true, Stretch = [.. Stretch.All.SelectMany(static stretch => stretch.Buildings), "hero_skins", "boat"] }.Play(minutes * 60);

        void Watch()
        {
            var (now, isShown) = (Clock.Time, navigator.Count > 1 || Showing.IsViewAway);
            if (game.App.Taps != taps || calm.IsAnswering) (taps, asked) = (game.App.Taps, now);
            if (isShown && now - shown > SecondsOfSitting && players.TryFirst(out var player)) Note(now, player);
            else if (!isShown && players.TryFirst(out player)) doing = WhatDoes(player); // until then: as it opens, he may catch somebody who has just come near
            if (isShown) shown = now;
            if (isShown && isUnasked) unasked = now;
        }

        void Note(double now, Entity player)
        {
            isUnasked = !game.Data.IsPlayingGalaxySkirmora && now - asked > SecondsToAnswer && !game.App.FlowRunners.Any(static flow => own.Contains(flow.GetType()));
            var hero = player.Get<HeroComponent>().model;
            var flows = string.Join(" > ", game.App.FlowRunners.Select(static flow => flow.GetType().Name.Replace("FlowRunner", "")));
            var line = string.Create(CultureInfo.InvariantCulture, $"{now - start,6:0.0} {(isUnasked ? "by itself" : "asked for")}: {navigator.Top.Name} ({flows}), {doing} with {hero.CurrentCargo.ToDoubleUnsafe():0} of {hero.CargoSize.ToDoubleUnsafe():0}");
            openings.Add(line);
            if (isUnasked && doing is "holds somebody" or "chases somebody") faults.Add($"In a hunt: {line}");
            if (isUnasked && now - unasked < LeastBetween && navigator.Top.Name != Reward) faults.Add($"After {now - unasked:0} seconds: {line}");
        }

        string WhatDoes(Entity player) =>
            player.Has<HeroIsFishingMarker>() ? "holds somebody" : calm.RestSeconds == 0 && Flees(player) ? "chases somebody" : calm.RestSeconds == 0 ? "walks" : "rests";

        bool Flees(Entity player)
        {
            foreach (var unit in fleeing)
                if (unit.Get<UnitInDangerMarker>().dangerHeroEntityId == player) return true;
            return false;
        }
    }
}

public sealed class FirstMinutesInterruptionTests() : InterruptionTests("third/Minute12", 0, minutes: 8);

[Trait("Pace", "hours")]
public sealed class FirstHourInterruptionTests() : InterruptionTests("third/Minute12", 0);

[Trait("Pace", "hours")]
public sealed class FrostcapInterruptionTests() : InterruptionTests("Frostcap", 0);

[Trait("Pace", "hours")]
public sealed class UnderrootInterruptionTests() : InterruptionTests("Underroot", 8);
