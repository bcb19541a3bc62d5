/*
 * Measures how long frames take after the level of a building changes and writes the slow ones to
 * a text file; nothing is asserted. Levels 2 to 12 are gone through twice, so the rounds can be
 * compared.
 */
using System.Numerics;
namespace Grellix.Game.Tests;
public class ScratchTests
{
    [Fact]
    public void Scratch() => WholeGame.Play([game =>
    {
        var text = new List<string>();
        var data = game.Data.Constructions.Lookup["upgrades"];
        for (var i = 0; i < 200; i++) { Frame.Turn(1 / 60.0); RenderWorld.Current.Update(); }
        for (var round = 0; round < 2; round++)
        for (var level = 2; level <= 12; level++)
        {
            using (game.App.UserDataService.Root.BeginTransactionScope()) data.Lvl.Value = level;
            var times = new List<(double, int)>();
            for (var i = 0; i < 150; i++)
            {
                var t = System.Diagnostics.Stopwatch.GetTimestamp();
                Frame.Turn(1 / 60.0);
                var a = System.Diagnostics.Stopwatch.GetElapsedTime(t).TotalMilliseconds;
                RenderWorld.Current.Update(); RenderWorld.Current.See(Camera.Main!);
                times.Add((System.Diagnostics.Stopwatch.GetElapsedTime(t).TotalMilliseconds, (int)a));
            }
            // Only frames above 4 ms are listed. One of 7.3 ms with 5.8 in Frame.Turn reads "7.3
            // (5)", as the cast drops the fraction.
            text.Add($"{round} level {level}: " + string.Join(", ", times.Select((t, i) => (t, i)).Where(x => x.t.Item1 > 4).Select(x => $"frame {x.i}: {x.t.Item1:0.0} ({x.t.Item2})")));
        }
        File.WriteAllLines("/tmp/scratch.txt", text);
    }], content: "");
}
