using System.Numerics;

namespace Grellix.Game;

/// <summary>One cell of a ground of tiles.</summary>
/// <param name="Brush">The kind of ground that was painted there.</param>
/// <param name="Template">What stands there, made for a cell of size 1. None: bare ground.</param>
/// <param name="Turn">Clockwise from above, in quarters.</param>
public readonly record struct GridNode(string Brush, Template? Template, int Turn)
{
    public Quaternion Rotation => Quaternion.CreateFromAxisAngle(Vector3.UnitY, Turn * MathF.PI / 2);
}

/// <summary>A square ground of tiles. <c>tools/Tiles</c> paints it.</summary>
/// <remarks>
/// Its file begins with a line for each kind of tile: a letter, the brush, and the template if there is one. Then each
/// line is a row, from north to south: for each cell the letter and how often the tile is turned.
/// </remarks>
public sealed class Chunk(int size, GridNode[] nodes)
{
    /// <summary>Cells a side.</summary>
    public int Size => size;

    /// <summary>Nothing beyond the edge.</summary>
    public string? GetBrushAtPosition(int x, int y) => x >= 0 && y >= 0 && x < size && y < size ? nodes[x + y * size].Brush : null;

    /// <param name="x">From the west.</param>
    /// <param name="y">From the south.</param>
    public GridNode GetNodeAtPosition(int x, int y) => nodes[x + y * size];

    internal static Chunk Parse(string[] lines)
    {
        var kinds = lines.Where(static line => line.Length > 1 && line[1] == ' ').Select(static line => line.Split(' ', 3))
            .ToDictionary(static words => words[0][0], static words => (Brush: words[1], Template: words.Length > 2 ? Template.At(words[2]) : null));
        var rows = lines[kinds.Count..];
        var nodes = new GridNode[rows.Length * rows.Length];
        for (var row = 0; row < rows.Length; row++)
        {
            if (rows[row].Length != 2 * rows.Length) throw new FormatException($"Line {kinds.Count + row + 1} has {rows[row].Length / 2} cells, but there are {rows.Length} rows");
            for (var x = 0; x < rows.Length; x++)
            {
                var (letter, turn) = (rows[row][2 * x], rows[row][2 * x + 1] - '0');
                if (!kinds.TryGetValue(letter, out var kind)) throw new FormatException($"Line {kinds.Count + row + 1}: There is no tile '{letter}'");
                nodes[x + (rows.Length - 1 - row) * rows.Length] = new GridNode(kind.Brush, kind.Template, turn);
            }
        }

        return new Chunk(rows.Length, nodes);
    }
}

sealed class ChunkReader() : AssetReader<Chunk>(AssetKind.Tiles)
{
    public override Chunk Read(string address, string path) => Chunk.Parse(File.ReadAllLines(path));
}
