/*
 * Measures what a changed obstacle adds to the longest frame, once with all land and once with the
 * new land switched off. Compare calls Grow for both, and Grow moves the house round after round
 * and sets the frames after a move against quiet ones. The difference between the two shows
 * whether the amount of land is felt.
 */
using System.Diagnostics;
using System.Numerics;

namespace Grellix.Bench;

/// <summary>Nobody feels how much land there is when a gate opens or a house grows.</summary>
static class GroundBench
{
    const int Frames = 24, Rounds = 12, MillisecondsPerFrame = 16;

    static readonly string[] newLand = ["Steps", "Frostcap", "Underroot", "Guests", "Landing"];

    public static void Run() => WholeGame.Play([Compare], content: "");

    static void Compare(WholeGame game)
    {
        var house = new SceneObject { Transform = { Position = new Vector3(30, 0, -60) } };
        house.Add<GroundBlocker>(static blocker => blocker.radius = 4);
        var world = Grow(house);
        // The first measure needs this land, so it is switched off only now.
        foreach (var scene in Scenes.All)
            foreach (var place in scene.Children)
                if (newLand.Contains(place.Object.Name)) place.Object.Active = false;
        var island = Grow(house);
        Measure.AtMost(200_000, world.Bytes, "bytes in the game's own frames for new ground of the whole world");
        Measure.Show(0.5, world.Milliseconds - island.Milliseconds, "milliseconds more in the longest frame while the ground changes, with all other land than without");
        Measure.AtMost(0, world.Late + island.Late, "such changes that didn't count in time");
    }

    /// <summary>What a house that grows adds to the longest frame, and how many of its changes came late.</summary>
    static (double Milliseconds, long Bytes, int Late) Grow(SceneObject house)
    {
        // Two runs whose results are dropped, so that loading and compiling don't count in the
        // first round.
        LongestFrame();
        LongestFrame();
        var (idle, growing, bytes, builds) = (double.MaxValue, double.MaxValue, long.MaxValue, World.Default.Ground.Builds);
        for (var i = 0; i < Rounds; i++)
        {
            // The least of twelve rounds, since other work on the machine can only make a frame
            // longer.
            idle = Math.Min(idle, LongestFrame());
            house.Transform.Position += Vector3.UnitZ;
            // Counts this thread alone; what other threads allocate for the ground stays out.
            var before = GC.GetAllocatedBytesForCurrentThread();
            growing = Math.Min(growing, LongestFrame());
            bytes = Math.Min(bytes, GC.GetAllocatedBytesForCurrentThread() - before);
        }

        // One build is expected for each move: 11 builds in 12 rounds make one late change.
        return (growing - idle, bytes, Rounds - (World.Default.Ground.Builds - builds));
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
            // Outside the measured time. With it, 24 frames take at least some 0.4 seconds, in
            // which work on other threads can finish.
            Thread.Sleep(MillisecondsPerFrame);
        }

        return longest;
    }
}
