namespace Grellix.Domain;

/// <summary>Amounts by the numbers that currencies had.</summary>
sealed record OldAmounts(OldAmounts.Pairs? Dictionary)
{
    /// <summary>By today's keys.</summary>
    public IEnumerable<(string Currency, double Amount)> Read(string entry)
    {
        foreach (var (code, amount) in (Dictionary?.KeyData ?? []).Zip(Dictionary?.ValueData ?? []))
        {
            var currency = MigrationConstants.CurrencyOf(code);
            if (OldEntries.IsAmount(amount?.Value ?? 0)) yield return (currency, amount?.Value ?? 0);
            else Log.Warning($"The amount of '{currency}' in the old entry '{entry}' can't be read and is left out");
        }
    }

    public sealed record Pairs(List<int>? KeyData, List<Amount?>? ValueData);

    public sealed record Amount(double Value);
}

/// <summary>What was caught, with the room that it takes.</summary>
sealed record OldUnits(List<OldUnit?>? List)
{
    public double Size => List.SumOfSizes();
}

/// <param name="Size">The room that it takes.</param>
/// <param name="Cost">What it is worth.</param>
sealed record OldUnit(double Size, List<OldCost?>? Cost);

/// <param name="Type">The number of a currency.</param>
/// <param name="Value">How much of it.</param>
sealed record OldCost(int Type, double Value);

sealed record OldBots(List<OldBot?>? List);

sealed record OldBot(List<OldUnit?>? Cargo);

static class OldUnitExtensions
{
    /// <summary>Without what makes no sense.</summary>
    public static double SumOfSizes(this List<OldUnit?>? units) => (units ?? []).Sum(static unit => OldEntries.IsAmount(unit?.Size ?? 0) ? unit?.Size ?? 0 : 0);
}
