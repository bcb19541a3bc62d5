using Clipper2Lib;

namespace Grellix.Engine;

/// <summary>What was needed last, for all games of the process: whoever comes to the same place again finds the same ground.</summary>
static class KnownGrounds
{
    const int Most = 32;

    static readonly Lock gate = new();
    static readonly List<(long[] Outlines, Lazy<GroundMesh> Mesh)> known = [];

    /// <summary>The ground within these outlines. Who needs it while another game works it out waits for that.</summary>
    public static GroundMesh Get(long[] outlines, Func<GroundMesh> make)
    {
        (long[] Outlines, Lazy<GroundMesh> Mesh) found;
        lock (gate)
        {
            var place = known.FindIndex(one => one.Outlines.AsSpan().SequenceEqual(outlines));
            found = place < 0 ? (outlines, new Lazy<GroundMesh>(make)) : known[place];
            if (place >= 0) known.RemoveAt(place);
            else if (known.Count == Most) known.RemoveAt(0);
            known.Add(found);
        }

        return found.Mesh.Value.Copy();
    }

    /// <summary>All corners in their order, those of each outline after their number.</summary>
    public static long[] Numbers(Paths64 areas, Paths64 blocked)
    {
        var all = new List<long> { areas.Count };
        foreach (var path in areas.Concat(blocked))
        {
            all.Add(path.Count);
            foreach (var point in path)
            {
                all.Add(point.X);
                all.Add(point.Y);
            }
        }

        return [.. all];
    }
}
