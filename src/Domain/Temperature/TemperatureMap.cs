using System.Globalization;
using System.Numerics;

namespace Grellix.Domain;

/// <summary>A square grid of temperatures over a piece of land. <c>tools/Cold</c> writes it: how far one must walk from the camp.</summary>
/// <remarks>Its file begins with the middle of the land (x, z), its size along both, and the number of cells a side. Then each line is a row, from north to south.</remarks>
public sealed class TemperatureMap
{
    public const string Address = "climates/Frostcap";

    readonly Vector2 middle, cell;
    readonly int density;
    readonly float[] temperatures;

    /// <param name="middle">Of the land.</param>
    /// <param name="size">From side to side, and from front to back.</param>
    /// <param name="density">Cells a side.</param>
    /// <param name="temperatures">Row by row from north to south, each from west to east.</param>
    public TemperatureMap(Vector2 middle, Vector2 size, int density, float[] temperatures)
    {
        (this.middle, this.density, this.temperatures) = (middle, density, temperatures);
        cell = size / density;
    }

    /// <summary>Of the nearest cell. Outside the land it is neutral.</summary>
    public float GetTemperature(Vector3 position)
    {
        var column = (int)MathF.Round((position.X - middle.X) / cell.X) + density / 2;
        var row = density / 2 - (int)MathF.Round((position.Z - middle.Y) / cell.Y);
        return column >= 0 && column < density && row >= 0 && row < density ? temperatures[GetIndex(column, row)] : 0;
    }

    public int GetIndex(int column, int row) => column + row * density;

    internal static TemperatureMap Parse(string text)
    {
        var numbers = text.Split((char[])[' ', '\n', '\r'], StringSplitOptions.RemoveEmptyEntries).Select(static number => float.Parse(number, CultureInfo.InvariantCulture)).ToArray();
        var density = (int)numbers[4];
        if (numbers.Length != 5 + density * density) throw new FormatException($"There are {numbers.Length - 5} temperatures for {density} × {density} cells");
        return new TemperatureMap(new Vector2(numbers[0], numbers[1]), new Vector2(numbers[2], numbers[3]), density, numbers[5..]);
    }
}

sealed class TemperatureMapReader() : AssetReader<TemperatureMap>(AssetKind.Climates)
{
    public override TemperatureMap Read(string address, string path) => TemperatureMap.Parse(File.ReadAllText(path));
}
