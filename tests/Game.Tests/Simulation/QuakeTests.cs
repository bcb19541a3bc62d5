using System.Globalization;
using System.Text.RegularExpressions;

namespace Grellix.Game.Tests;

/// <summary>Fights against the last giants of planets, without the waves before them.</summary>
[Trait("Pace", "long"), Trait("Minutes", "1")]
public class QuakeTests
{
    [Theory]
    [InlineData("Event_Sky_1")]
    [InlineData("Event_Sky_2", Traits = ["Pace", "hours"])]
    [InlineData("Event_Sky_3", Traits = ["Pace", "hours"])]
    [InlineData("Event_Sky_4", Traits = ["Pace", "hours"])]
    public void Who_looks_wins_with_a_clumsy_hand_and_who_runs_in_circles_pays_for_it(string sky)
    {
        var fights = (from planet in Enumerable.Range(0, 3) from skill in new[] { "clumsy", "blind" } select (planet, skill)).AsParallel().AsOrdered().Select(fight => Fight(sky, fight.planet, fight.skill)).ToList();
        var all = string.Join('\n', fights);
        for (var planet = 0; planet < 3; planet++)
        {
            var (clumsy, blind) = (HealthOf(fights[2 * planet]), HealthOf(fights[2 * planet + 1]));
            Assert.True(clumsy > 0, all);
            if (planet > 1) Assert.True(clumsy > blind + 0.1 && blind <= 0.5, all); // the first two forgive who is late, so one also gets away by running
        }
    }

    /// <summary>The first giant of each of the first skies forgives who is slow.</summary>
    [Fact]
    public void Who_looks_only_now_and_then_catches_the_first_giants_with_half_his_health()
    {
        var fights = new[] { "Event_Sky_1", "Event_Sky_2", "Event_Sky_3" }.AsParallel().AsOrdered().Select(static sky => Fight(sky, 0, "slow")).ToList();
        Assert.All(fights, static fight => Assert.True(HealthOf(fight) > 0.5, fight));
    }

    /// <summary>At its least, 0 for who fell.</summary>
    static double HealthOf(string fight) => double.Parse(Regex.Match(fight, "least health ([0-9.]+)").Groups[1].Value, CultureInfo.InvariantCulture);

    static string Fight(string sky, int planet, string skill)
    {
        var text = "";
        WholeGame.Play([game =>
        {
            Chance.Seed(1);
            text = new PlanetPlayer(game) { Skill = skill }.Play(planet, 240, HeroParameter.CatchingSpeed, HeroParameter.RodsGroup);
        }], content: "", beginning: PlanetPaceTests.Train(PlanetPlayer.Beginning(sky, won: planet)));
        return text;
    }
}
