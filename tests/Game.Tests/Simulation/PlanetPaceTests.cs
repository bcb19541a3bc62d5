namespace Grellix.Game.Tests;

/// <summary>Simulated players on the planets of each sky. Each choice, fall and end stands with its second in artifacts/planets.txt.</summary>
public class PlanetPaceTests
{
    const int Runs = 10, Skies = 4, Planets = 3;

    static readonly string[] skills = ["careful", "usual", "careless", "strolling", "idle", "strong and idle", "hardy and strolling", "trained and idle"];

    [Fact, Trait("Pace", "hours")]
    public void The_careful_win_every_second_boss_at_least_and_who_stands_still_wins_no_second_planet()
    {
        var all = from skill in skills from sky in Enumerable.Range(1, Skies) from planet in Enumerable.Range(0, Planets) select (skill, sky, planet);
        var lines = all.AsParallel().AsOrdered().SelectMany(static runs => Play(runs.skill, runs.sky, runs.planet).Select(text => (runs.skill, runs.sky, runs.planet, Text: text))).ToList();
        var folder = Directory.CreateDirectory(Path.Combine(Assets.HomeFolder, "..", "artifacts")).FullName;
        File.WriteAllLines(Path.Combine(folder, "planets.txt"), lines.Select(static line => $"sky {line.sky}, planet {line.planet + 1}, {line.skill}: {line.Text}"));

        Assert.DoesNotContain(lines, static line => line.planet > 0 && line.skill.EndsWith("idle") && line.Text.StartsWith("WON"));
        foreach (var sky in lines.Where(static line => line is { skill: "careful", planet: Planets - 1 }).GroupBy(static line => line.sky))
            Assert.InRange(sky.Count(static line => line.Text.StartsWith("WON")), Runs / 2, Runs);
    }

    static List<string> Play(string skill, int sky, int planet)
    {
        var texts = new List<string>();
        var beginning = PlanetPlayer.Beginning($"Event_Sky_{sky}", won: planet);
        if (skill.StartsWith("trained")) beginning = Train(beginning);
        WholeGame.Play(
            [game => texts.AddRange(new PlanetPlayer(game) { Skill = skill }.PlayAgainAndAgain(planet, Enumerable.Range(1, Runs)))],
            content: "", beginning: beginning);
        return texts;
    }

    /// <summary>As far as a player comes in his first days.</summary>
    internal static Beginning Train(Beginning beginning) => beginning
        .WithUpgrade("Catching_Speed", 30).WithUpgrade("Catching_Tentacles", 3).WithUpgrade("Catching_Radius", 5).WithUpgrade("Card_Reach", 5).WithUpgrade("Medal_Reach", 2)
        .WithUpgrade("Move_Speed", 4).WithUpgrade("Medal_Speed", 2).WithUpgrade("HP", 10);
}
