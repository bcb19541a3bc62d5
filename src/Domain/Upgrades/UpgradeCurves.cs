namespace Grellix.Domain;

/// <summary>The built-in curves over level numbers that price and income formulas can read.</summary>
static class UpgradeCurves
{
    /// <summary>From this level on, each level adds ten times as much as before.</summary>
    const int Bend = 11;

    public static BigDouble Income(int level)
    {
        double x = level;
        return x <= Bend + 1 ? x + 0.05 * x * (x - 1) : 18.6 + x * (x - 1) / 2 - 66 - 8.9 * (x - 12);
    }

    public static BigDouble Price(int level)
    {
        var step = 0.1 * Math.Min(level, Bend) + Math.Max(0, level - Bend);
        return (step + 1) * (1 + 0.01 * level);
    }

    /// <summary>The prices of the levels 1 to the given one together.</summary>
    public static BigDouble PriceSum(int level)
    {
        if (level <= 0) return BigDouble.Zero;

        // Up to the bend a price is 1 + 0.11x + 0.001x², beyond it 0.01x² + 0.911x - 8.9.
        double flat = Math.Min(level, Bend);
        var sum = flat + 0.11 * Numbers(flat) + 0.001 * Squares(flat);
        if (level > Bend) sum += 0.01 * (Squares(level) - Squares(Bend)) + 0.911 * (Numbers(level) - Numbers(Bend)) - 8.9 * ((double)level - Bend);
        return sum;

        static double Numbers(double n) => n * (n + 1) / 2;
        static double Squares(double n) => n * (n + 1) * (2 * n + 1) / 6;
    }

    /// <summary>The bronze mine has curves of its own.</summary>
    public static BigDouble BronzeIncome(int level) => level < 1 ? BigDouble.Zero : MathF.Pow(level, 1.6f) + 5;

    public static BigDouble BronzePrice(int level) => (float)level * level + 1;
}
