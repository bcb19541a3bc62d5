using System.Numerics;

namespace Grellix.Game;

/// <summary>Works out how cold a piece of land is: the farther one must walk from the camp, the colder.</summary>
/// <param name="Camp">Where it is warm.</param>
/// <param name="Middle">Of the land.</param>
/// <param name="Size">Of the land.</param>
public sealed record TemperatureMapBaker(Vector3 Camp, Vector2 Middle, Vector2 Size)
{
    /// <summary>What no way leads to.</summary>
    const float Unreachable = 20;

    public int Density { get; init; } = 100;
    public float DegreesPerMetre { get; init; } = 0.15f;
    public float Coldest { get; init; } = -60;

    /// <summary>Of the ground of the open place. All doors should stand open.</summary>
    /// <param name="ground">Where one walks.</param>
    /// <param name="before">What it knows stays as it is; only the rest is worked out.</param>
    public float[] Bake(Ground ground, TemperatureMap? before = null)
    {
        var (path, half) = (new GroundPath(), Density / 2);
        var temperatures = new float[Density * Density];
        var isKnown = new bool[temperatures.Length];
        for (var row = 0; row < Density; row++)
            for (var column = 0; column < Density; column++)
            {
                var cell = Middle + Size / Density * new Vector2(column - half, half - row);
                var place = new Vector3(cell.X, 0, cell.Y);
                var (cellNumber, known) = (column + row * Density, before?.GetTemperature(place) ?? 0);
                isKnown[cellNumber] = MathF.Abs(known) >= 1;
                temperatures[cellNumber] = isKnown[cellNumber] ? known : Measure(place);
            }

        // Trees and houses stand in cells of their own. Whoever walks round them must not feel a gap.
        for (var pass = 0; pass < 3; pass++) Smooth(temperatures, isKnown);
        return temperatures;

        float Measure(Vector3 point) =>
            ground.Nearest(point, Size.X / Density, out var open) && ground.Path(Camp, open, path) && path.Status == PathStatus.Complete ? MathF.Max(-DegreesPerMetre * path.Length, Coldest) : Unreachable;
    }

    void Smooth(float[] temperatures, bool[] isKnown)
    {
        var before = temperatures.ToArray();
        for (var row = 0; row < Density; row++)
            for (var column = 0; column < Density; column++)
            {
                if (isKnown[column + row * Density] || before[column + row * Density] < Unreachable) continue;
                var coldest = MathF.Min(MathF.Min(At(column - 1, row), At(column + 1, row)), MathF.Min(At(column, row - 1), At(column, row + 1)));
                temperatures[column + row * Density] = coldest;
            }

        float At(int column, int row) => column >= 0 && column < Density && row >= 0 && row < Density ? before[column + row * Density] : Unreachable;
    }
}
