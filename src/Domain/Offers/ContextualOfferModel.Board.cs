using System.Globalization;

namespace Grellix.Domain;

/// <summary>How much the prizes of a board are multiplied, and how far the next step is.</summary>
/// <param name="Current">By how much now.</param>
/// <param name="Next">By how much after the next step. The same behind the last one.</param>
/// <param name="Value">Spins made since the last step.</param>
/// <param name="Total">Spins from there to the next one.</param>
public readonly record struct DiscoMultiplier(float Current, float Next, int Value, int Total);

// Two boards of 12 cells, one after the other. Each spin wins a cell that wasn't won yet.
public sealed partial class ContextualOfferModel
{
    public const int CellsOfBoard = 12;

    const int NoFurtherStep = 9999;

    /// <summary>Spins made, or cards and steps taken.</summary>
    public int CumulativeRewardClaims => Data.CumulativeRewardClaims.Value;

    /// <summary>Which of the two boards: 0 or 1.</summary>
    public int CurrentDiscoOfferPool => Data.CurrentDiscoOfferPool.Value;

    /// <summary>Which cells of the present board were won.</summary>
    public string DiscoOfferClaimedIndexes => Data.DiscoOfferClaimedIndexes.Value;

    /// <summary>All cells of the present board were won.</summary>
    public bool IsBoardEmpty => CountOf(DiscoOfferClaimedIndexes) >= CellsOfBoard;

    /// <summary>All cells of both boards were won.</summary>
    public bool IsDiscoFinished => CurrentDiscoOfferPool > 0 && IsBoardEmpty;

    /// <summary>Says how the next spin is paid.</summary>
    public DiscoOfferModel? SpinCell => DiscoOfferModels is { Count: > 0 } cells ? cells[Math.Min(CumulativeRewardClaims, cells.Count - 1)] : null;

    /// <summary>The cell of the present board that is won most rarely, from 0 to 11.</summary>
    public int JackpotIndex
    {
        get
        {
            var (cells, first) = (DiscoOfferModels, CurrentDiscoOfferPool * CellsOfBoard);
            var rarest = first;
            for (var i = first + 1; i < Math.Min(first + CellsOfBoard, cells.Count); i++)
                if (cells[i].Def.weight < cells[rarest].Def.weight)
                    rarest = i;
            return rarest % CellsOfBoard;
        }
    }

    /// <summary>Draws a cell of the present board by weight.</summary>
    /// <param name="indexesToExclude">Those that were won.</param>
    /// <returns>Its place among all cells. -1 if none is left.</returns>
    public int RandomizeIndex(string? indexesToExclude)
    {
        var (cells, first) = (DiscoOfferModels, CurrentDiscoOfferPool * CellsOfBoard);
        List<int> left = [];
        for (var i = first; i < Math.Min(first + CellsOfBoard, cells.Count); i++)
            if (cells[i].Def.weight > 0 && !IsNumberInListString(indexesToExclude, i))
                left.Add(i);
        if (left.Count == 0) return -1;

        var point = Chance.Share() * left.Sum(i => cells[i].Def.weight);
        foreach (var i in left)
        {
            point -= cells[i].Def.weight;
            if (point < 0) return i;
        }

        return left[^1];
    }

    /// <summary>Whether a text such as "3,17,0" names a number exactly once.</summary>
    public static bool IsNumberInListString(string? listString, int number)
    {
        var found = 0;
        var text = (listString ?? "").AsSpan();
        foreach (var part in text.Split(','))
            if (int.TryParse(text[part], NumberStyles.Integer, CultureInfo.InvariantCulture, out var entry) && entry == number)
                found++;
        return found == 1;
    }

    /// <summary>By how much the prize of the spin is multiplied that follows so many others. The first cell says it for all.</summary>
    public DiscoMultiplier GetDiscoMultiplier(int spins)
    {
        if (DiscoOfferModels is not [{ Def: { multiplierValues.Count: > 0 } def }, ..]) return new(1, 1, spins, NoFurtherStep);

        var (values, before) = (def.multiplierValues, 0);
        for (var step = 0; step < def.multiplierRequirement.Count; step++)
        {
            var length = def.multiplierRequirement[step];
            if (spins < before + length) return new(step == 0 ? 1 : values[Math.Min(step, values.Count) - 1], values[Math.Min(step, values.Count - 1)], spins - before, length);
            before += length;
        }

        return new(values[^1], values[^1], spins - before, NoFurtherStep);
    }

    /// <summary>What a prize comes to. A part of a Gem would be of no use.</summary>
    public BigDouble GetDiscoAmount(DropDef drop, float multiplier) => BigDouble.Round(drop.TryGetAmountWithGps(currencies) * multiplier);

    static int CountOf(string indexes) => indexes.Length == 0 ? 0 : indexes.AsSpan().Count(',') + 1;
}
