using System.Diagnostics;
using System.Numerics;

namespace Grellix.Bench;

/// <summary>Nobody feels how much land there is when a gate opens or a house grows.</summary>
static class GroundBench
{
    const int Frames = 24, Rounds = 8, MillisecondsPerFrame = 16;

    public static void Run() => WholeGame.Play([Measure], content: "");

    static void Measure(WholeGame game)
    {
        var house = new SceneObject { Transform = { Position = new Vector3(30, 0, -60) } };
        house.Add<GroundBlocker>(static blocker => blocker.radius = 4);
        LongestFrame();
        LongestFrame();

        var (idle, growing, builds) = (double.MaxValue, double.MaxValue, World.Default.Ground.Builds);
        for (var i = 0; i < Rounds; i++)
        {
            idle = Math.Min(idle, LongestFrame());
            house.Transform.Position += Vector3.UnitZ;
            growing = Math.Min(growing, LongestFrame());
        }

        Bench.Measure.Show(4, growing / idle, "times as long the longest frame while the ground of the whole world changes");
        Bench.Measure.AtMost(0, Rounds - (World.Default.Ground.Builds - builds), "such changes that didn't count in time");
    }

    /// <summary>In real time: what is worked out beside the game needs it.</summary>
    static double LongestFrame()
    {
        var longest = 0.0;
        for (var i = 0; i < Frames; i++)
        {
            var start = Stopwatch.GetTimestamp();
            Frame.Turn(PlayedPlace.Step);
            longest = Math.Max(longest, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            Thread.Sleep(MillisecondsPerFrame);
        }

        return longest;
    }
}
