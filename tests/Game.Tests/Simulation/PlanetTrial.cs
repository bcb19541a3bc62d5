/*
 * Plays one planet with the skill and sky named by environment variables, once for each seed from
 * 1 to SEEDS, and appends a line of outcome to a text file; it asserts nothing itself.
 */
namespace Grellix.Game.Tests;

public class PlanetTrial
{
    [Fact]
    public void Trial()
    {
        var (planet, skill, sky) = (int.Parse(Environment.GetEnvironmentVariable("PLANET") ?? "0"), Environment.GetEnvironmentVariable("SKILL") ?? "usual", Environment.GetEnvironmentVariable("SKY") ?? "1");
        var seeds = int.Parse(Environment.GetEnvironmentVariable("SEEDS") ?? "1");
        for (var seed = 1; seed <= seeds; seed++)
            WholeGame.Play([game =>
            {
                // PLANET counts from 0, the written line from 1.
                var line = new PlanetPlayer(game) { Skill = skill }.Play(planet);
                File.AppendAllText("/tmp/stars/trial.txt", $"sky {sky} planet {planet + 1} {skill,-8} {line}\n");
            }], content: "", beginning: PlanetPlayer.Beginning("Event_Sky_" + sky, won: planet), seed: seed);
    }
}
