using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>Who opens a game of an earlier version meets much that is new. Each game has a class of its own, so that they are played side by side. Every check plays the one to which most is new, "./check pace" all.</summary>
/// <param name="beginning">His saved game.</param>
public abstract class FirstMinutesTests(Beginning beginning)
{
    protected FirstMinutesTests(string kept) : this(new Beginning(KeptGame.Read(kept)).With(static data => data.TimedEvents.Lookup.GetOrCreate("Event_Housewarming", out _).DidShowIntroductoryScreen.Value = false))
    {
    }

    /// <summary>Pages and flights that nobody has asked for, new buttons, marks and lines of news: a minute lies between any two of them. Meanwhile the line at the top always leads somewhere.</summary>
    [Fact, Trait("Pace", "slow"), Trait("Minutes", "10")]
    public void In_his_first_ten_minutes_one_new_thing_speaks_at_a_time() => WholeGame.Play([static game =>
    {
        World.Default.System<CalmSystem>().AwaitSteps();
        var (news, line) = (new NewsWatch(game), new GuidanceWatch(game));
        var player = new SimulatedPlayer(game)
        {
            Obeys = true, Rests = true, Stretch = [.. Stretch.All.SelectMany(static stretch => stretch.Buildings), "hero_skins", "boat"],
            Watch = () =>
            {
                news.Look();
                line.Look();
            },
        };
        player.Play(600);
        if (news.All.Count == 0) Rest(game, news); // whoever takes one reward after the other hears what else is new once he has time
        Assert.True(news.All.Count > 0 && !news.Clashes().Any(), $"{string.Join("\n", news.Clashes())}\nof\n{string.Join("\n", news.All)}");
        Assert.True(line.Faults.Count == 0, string.Join("\n", line.Faults));
    }], content: "", beginning: beginning);

    /// <summary>He stands beside the nest until something new has come.</summary>
    static void Rest(WholeGame game, NewsWatch news)
    {
        const int MostSeconds = 900;
        RoundWalk.Stand(game.Get<ConstructionsModel>().Get("upgrades").Pos - 30 * Vector3.UnitZ);
        for (var second = 0; second < MostSeconds && news.All.Count == 0; second++)
        {
            TestInterface.Turn(60);
            news.Look();
            if (game.App.FlowContext.RootNavigator is { Count: > 1 } pages) pages.Back();
        }
    }
}

public sealed class FirstVersionMinute12Tests() : FirstMinutesTests("first/Minute12");

[Trait("Pace", "hours")]
public sealed class FirstVersionMinute90Tests() : FirstMinutesTests("first/Minute90");

[Trait("Pace", "hours")]
public sealed class SecondVersionStepsTests() : FirstMinutesTests("second/Steps");

[Trait("Pace", "hours")]
public sealed class SecondVersionFrostcapTests() : FirstMinutesTests("second/Frostcap");

[Trait("Pace", "hours")]
public sealed class ThirdVersionStepsTests() : FirstMinutesTests("third/Steps");

[Trait("Pace", "hours")]
public sealed class ThirdVersionUnderrootTests() : FirstMinutesTests("third/Underroot");

[Trait("Pace", "hours")]
public sealed class GameOfYearsAgoTests() : FirstMinutesTests(new Beginning { IsFirstStart = true, IsOldGame = true });
