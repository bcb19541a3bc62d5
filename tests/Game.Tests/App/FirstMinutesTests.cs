namespace Grellix.Game.Tests;

/// <summary>Who opens a game of an earlier version meets much that is new. Each game has a class of its own, so that they are played side by side.</summary>
/// <param name="kept">Its name.</param>
public abstract class FirstMinutesTests(string kept)
{
    /// <summary>Pages and flights that nobody has asked for, new buttons, marks and lines of news: a minute lies between any two of them.</summary>
    [Fact, Trait("Pace", "slow"), Trait("Minutes", "10")]
    public void In_his_first_ten_minutes_one_new_thing_speaks_at_a_time() => WholeGame.Play([static game =>
    {
        World.Default.System<CalmSystem>().AwaitSteps();
        var watch = new NewsWatch(game);
        new SimulatedPlayer(game) { Obeys = true, Rests = true, Stretch = [.. Stretch.All.SelectMany(static stretch => stretch.Buildings), "hero_skins", "boat"], Watch = watch.Look }.Play(600);
        Assert.True(watch.All.Count > 0 && !watch.Clashes().Any(), $"{string.Join("\n", watch.Clashes())}\nof\n{string.Join("\n", watch.All)}");
    }], content: "", beginning: new Beginning(KeptGame.Read(kept)).With(static data => data.TimedEvents.Lookup.GetOrCreate("Event_Housewarming", out _).DidShowIntroductoryScreen.Value = false));
}

public sealed class FirstVersionMinute12Tests() : FirstMinutesTests("first/Minute12");

public sealed class FirstVersionMinute90Tests() : FirstMinutesTests("first/Minute90");

public sealed class SecondVersionStepsTests() : FirstMinutesTests("second/Steps");

public sealed class SecondVersionFrostcapTests() : FirstMinutesTests("second/Frostcap");

public sealed class ThirdVersionStepsTests() : FirstMinutesTests("third/Steps");

public sealed class ThirdVersionUnderrootTests() : FirstMinutesTests("third/Underroot");
