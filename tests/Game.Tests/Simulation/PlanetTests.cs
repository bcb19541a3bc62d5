using System.Globalization;
using System.Numerics;

namespace Grellix.Game.Tests;

public class PlanetTests
{
    [Fact]
    public void Scratch() => WholeGame.Play(
    [
        game =>
        {
            var lines = new List<string>();
            var world = World.Default;
            var player = new PlanetPlayer(game) { Skill = Environment.GetEnvironmentVariable("SKILL") ?? "usual" };
            lines.Add(player.Play(0, 300));
            lines.AddRange(game.Warnings);
            File.WriteAllLines("/tmp/stars/scratch.txt", lines);
        },
    ], content: "", beginning: PlanetPlayer.Beginning());
}
