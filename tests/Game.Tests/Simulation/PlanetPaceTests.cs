using System.Globalization;
using System.Text.RegularExpressions;

namespace Grellix.Game.Tests;

/// <summary>Simulated players on the planets of each sky, fresh ones and such as have trained for days. Each choice, fall and end stands with its second in artifacts/planets-SKY.txt.</summary>
public class PlanetPaceTests
{
    const int Runs = 4, Planets = 3;

    static readonly string[] skills = ["careful", "careless", "blind", "idle", "strong and idle"];

    [Theory, Trait("Pace", "hours")]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    [InlineData(4)]
    public void Who_moves_well_wins_and_keeps_more_health_than_the_careless_and_who_stands_loses(int sky)
    {
        var all = from skill in skills from isTrained in new[] { false, true } from planet in Enumerable.Range(0, Planets) select (skill, isTrained, planet);
        var lines = all.AsParallel().AsOrdered().SelectMany(runs => Play(runs.skill, runs.isTrained, sky, runs.planet).Select(text => (runs.skill, runs.isTrained, runs.planet, Text: text))).ToList();
        var folder = Directory.CreateDirectory(Path.Combine(Assets.HomeFolder, "..", "artifacts")).FullName;
        File.WriteAllLines(Path.Combine(folder, $"planets-{sky}.txt"), lines.Select(static line => $"planet {line.planet + 1}, {(line.isTrained ? "trained and " : "")}{line.skill}: {line.Text}"));

        Assert.DoesNotContain(lines, static line => line.skill.EndsWith("idle") && line.Text.StartsWith("WON"));
        // Farther skies open only to who has trained.
        foreach (var runs in lines.Where(line => line.skill == "careful" && (line.isTrained || sky == 1)).GroupBy(static line => (line.planet, line.isTrained)))
            Assert.InRange(runs.Count(static line => line.Text.StartsWith("WON")), Runs / 2, Runs);
        if (sky == 1) Assert.DoesNotContain(lines, static line => line is { skill: "careful", planet: 0 } && !line.Text.Contains("falls 0")); // nobody has fought before
        // The first planet is friendly, the others want to be looked at.
        foreach (var runs in lines.Where(static line => line is { skill: "blind", isTrained: false, planet: > 0 }).GroupBy(static line => line.planet))
            Assert.InRange(runs.Count(static line => line.Text.StartsWith("WON")), 0, Runs / 2);
        foreach (var runs in lines.GroupBy(static line => line.isTrained))
        {
            Assert.True(HealthOf("careful") > HealthOf("careless"), runs.Key ? "trained" : "fresh");

            // At its least, for who goes on after a fall has all again.
            double HealthOf(string skill) => runs.Where(line => line.skill == skill).Average(static line => LeastHealth(line.Text));
        }
    }

    static double LeastHealth(string run) => double.Parse(Regex.Match(run, "least health ([0-9.]+)").Groups[1].Value, CultureInfo.InvariantCulture);

    /// <summary>The first planet is friendly, but its giant wants one to leave his marks.</summary>
    [Fact, Trait("Pace", "hours")]
    public void On_the_first_planet_who_runs_a_fixed_square_nearly_falls_and_who_leaves_the_marks_wins()
    {
        const double Peril = 0.3;
        var runs = new[] { "blind", "careful" }.AsParallel().AsOrdered().Select(static skill => Play(skill, isTrained: false, 1, 0, runs: 12)).ToList();
        Assert.True(runs[0].Count(static run => LeastHealth(run) < Peril) >= 3, string.Join('\n', runs[0]));
        Assert.All(runs[1], static run => Assert.True(run.StartsWith("WON") && run.Contains("falls 0"), run));
    }

    /// <summary>Whoever is new here isn't good at it yet.</summary>
    [Theory, Trait("Pace", "hours")]
    [InlineData(1, 0, 2)]
    [InlineData(1, 1, 3)]
    [InlineData(1, 2, 3)]
    [InlineData(2, 0, 3)]
    [InlineData(2, 1, 3)]
    [InlineData(2, 2, 3)]
    [InlineData(3, 0, 3)]
    [InlineData(3, 1, 3)]
    [InlineData(3, 2, 3)]
    [InlineData(4, 0, 3)]
    [InlineData(4, 1, 3)]
    [InlineData(4, 2, 3)]
    [InlineData(1, 0, 2, "late")]
    [InlineData(1, 1, 2, "late")]
    [InlineData(2, 0, 2, "late")]
    [InlineData(2, 1, 2, "late")]
    [InlineData(3, 0, 2, "late")]
    [InlineData(3, 1, 2, "late")]
    public void A_clumsy_hand_wins_within_a_few_flights(int sky, int planet, int flights, string skill = "clumsy")
    {
        var runs = Enumerable.Range(1, 8).AsParallel().Select(seed =>
        {
            var (beginning, texts) = (PlanetPlayer.Beginning($"Event_Sky_{sky}", won: planet), new List<string>());
            if (sky > 1) beginning = Train(beginning); // farther skies open only to who has trained
            WholeGame.Play([game => texts = new PlanetPlayer(game) { Skill = skill }.PlayUntilWon(planet, flights)], content: "", seed: seed, beginning: beginning);
            return string.Join('\n', texts);
        }).ToList();
        Assert.All(runs, static run => Assert.Contains("WON", run));
    }

    static List<string> Play(string skill, bool isTrained, int sky, int planet, int runs = Runs)
    {
        var texts = new List<string>();
        var beginning = PlanetPlayer.Beginning($"Event_Sky_{sky}", won: planet);
        if (isTrained) beginning = Train(beginning);
        WholeGame.Play(
            [game => texts.AddRange(new PlanetPlayer(game) { Skill = skill }.PlayAgainAndAgain(planet, Enumerable.Range(1, runs)))],
            content: "", beginning: beginning);
        return texts;
    }

    /// <summary>As far as a player comes in his first days.</summary>
    internal static Beginning Train(Beginning beginning) => beginning
        .WithUpgrade("Catching_Speed", 30).WithUpgrade("Catching_Tentacles", 3).WithUpgrade("Catching_Radius", 5).WithUpgrade("Card_Reach", 5).WithUpgrade("Medal_Reach", 2)
        .WithUpgrade("Move_Speed", 4).WithUpgrade("Medal_Speed", 2).WithUpgrade("HP", 10);
}
