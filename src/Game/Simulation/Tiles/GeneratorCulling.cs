using System.Numerics;

namespace Grellix.Game;

/// <summary>Cells of a ground of tiles, from the first ones up to before the last ones.</summary>
public readonly record struct CellBox(int X, int Y, int EndX, int EndY)
{
    public bool Contains(int x, int y) => x >= X && y >= Y && x < EndX && y < EndY;
}

/// <summary>A ground of tiles, of which only those stand that the camera sees. Its south-western corner is where the object stands, and the object's scale is the size of a cell.</summary>
public sealed class GeneratorCulling : Script
{
    public Chunk chunk = null!;

    SceneObject?[] grid = [];
    CellBox currentBounds;

    /// <summary>How often a tile was put up or taken away.</summary>
    public int Changes { get; private set; }

    /// <summary>Shows what lies between two points of the world.</summary>
    public void Generate(Vector3 min, Vector3 max)
    {
        var (corner, cell) = (Transform.Position, Transform.Scale);
        min = (Vector3.Max(min, corner) - corner) / cell;
        max = (Vector3.Min(max, corner + cell * chunk.Size) - corner) / cell;
        Generate(new CellBox((int)MathF.Floor(min.X), (int)MathF.Floor(min.Z), (int)MathF.Ceiling(max.X), (int)MathF.Ceiling(max.Z)));
    }

    public void Generate(CellBox bounds)
    {
        if (bounds == currentBounds) return;
        if (grid.Length == 0) grid = new SceneObject?[chunk.Size * chunk.Size];
        var old = currentBounds;
        currentBounds = bounds;
        for (var y = old.Y; y < old.EndY; y++)
            for (var x = old.X; x < old.EndX; x++)
                if (!bounds.Contains(x, y)) DestroyCell(x, y);
        for (var y = bounds.Y; y < bounds.EndY; y++)
            for (var x = bounds.X; x < bounds.EndX; x++)
                GenerateCell(x, y);
    }

    public SceneObject? GetCellObject(int x, int y) => grid[x + y * chunk.Size];

    void GenerateCell(int x, int y)
    {
        if (!IsInside(x, y) || GetCellObject(x, y) is not null || chunk.GetNodeAtPosition(x, y) is not { Template: { } template } node) return;
        var place = Transform.Position + Transform.Scale * new Vector3(x + 0.5f, 0, y + 0.5f);
        grid[x + y * chunk.Size] = SceneObjectPool.Instantiate(template, Round(place), Transform.Rotation * node.Rotation, Transform);
        Changes++;
    }

    void DestroyCell(int x, int y)
    {
        if (!IsInside(x, y) || GetCellObject(x, y) is not { } tile) return;
        grid[x + y * chunk.Size] = null;
        SceneObjectPool.Destroy(tile);
        Changes++;
    }

    bool IsInside(int x, int y) => x >= 0 && y >= 0 && x < chunk.Size && y < chunk.Size;

    static Vector3 Round(Vector3 place) => new(MathF.Round(place.X * 10) / 10, MathF.Round(place.Y * 10) / 10, MathF.Round(place.Z * 10) / 10);
}
