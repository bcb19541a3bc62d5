namespace Grellix.Game;

/// <summary>Which neighbours a cell must have for a tile.</summary>
/// <param name="Priority">The highest one that fits counts.</param>
/// <param name="Brushes">
/// Three rows of three brushes as seen from above, north first. A name that begins with "_" stands for all brushes whose
/// names begin with the rest of it, so "_" is any. The middle is the cell itself.
/// </param>
public sealed record RulePreset(int Priority, string[] Brushes)
{
    /// <param name="chunk">The painted ground.</param>
    /// <param name="x">The cell.</param>
    /// <param name="y">The cell.</param>
    /// <param name="turn">How often the tile is turned, clockwise.</param>
    public bool Match(Chunk chunk, int x, int y, int turn)
    {
        for (var i = 0; i < Brushes.Length; i++)
            if (!MatchSingle(chunk, x, y, turn, i % 3 - 1, 1 - i / 3, Brushes[i])) return false;
        return true;
    }

    /// <summary>Beyond the edge the ground goes on as in the cell.</summary>
    static bool MatchSingle(Chunk chunk, int x, int y, int turn, int east, int north, string expected)
    {
        for (; turn > 0; turn--) (east, north) = (north, -east);
        var brush = chunk.GetBrushAtPosition(x + east, y + north) ?? chunk.GetBrushAtPosition(x, y)!;
        return brush == expected || (expected.StartsWith('_') && brush.StartsWith(expected[1..], StringComparison.Ordinal));
    }
}

/// <summary>The tiles of one brush.</summary>
public sealed record RuleSet(string Brush, List<(RulePreset Preset, string Template)> Rules)
{
    /// <summary>The tile for a cell, and how often it is turned. Of several that fit as well chance takes one.</summary>
    public (string Template, int Turn)? Choose(Chunk chunk, int x, int y, Random random)
    {
        var fitting = new List<(int Priority, string Template, int Turn)>();
        foreach (var (preset, template) in Rules)
            for (var turn = 0; turn < 4; turn++)
                if (preset.Match(chunk, x, y, turn)) fitting.Add((preset.Priority, template, turn));
        if (fitting.Count == 0) return null;

        var best = fitting.FindAll(one => one.Priority == fitting.Max(static other => other.Priority));
        var (_, chosen, turned) = best[random.Next(best.Count)];
        return (chosen, turned);
    }
}
