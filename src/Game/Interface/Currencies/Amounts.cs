namespace Grellix.Game;

/// <summary>Says how much there is of something: "3 Keys", "1 Key".</summary>
static class Amounts
{
    /// <summary>Before the key of a thing's name: the name of one of it. What can't be counted has none.</summary>
    const string ONE = "ONE_";

    /// <summary>From here on three digits are shown.</summary>
    const double ShortFrom = 1000;

    /// <summary>Prices come from powers, so a price of 110 may be a little more.</summary>
    const double Rounding = 0.001;

    /// <summary>A division leaves no more than that.</summary>
    const double Exactness = 1e-9;

    /// <summary>Nobody sees a difference in what is more.</summary>
    const double Largest = 1e100;

    /// <summary>As it is shown: never less than it takes.</summary>
    public static double RoundUp(double amount) => Round(Math.Max(0, Math.Ceiling(amount - Rounding)), static digits => Math.Ceiling(digits - Rounding));

    public static double RoundDown(double amount) => Round(Math.Floor(amount), static digits => Math.Floor(digits + Exactness));

    /// <summary>What the player has, as it is shown: only what has reached its aim looks like it.</summary>
    public static BigDouble RoundDown(BigDouble amount) => amount < Largest ? RoundDown(amount.ToDoubleUnsafe()) : amount;

    /// <summary>A price, as it is shown.</summary>
    public static BigDouble RoundUp(BigDouble amount) => amount < Largest ? RoundUp(amount.ToDoubleUnsafe()) : amount;

    /// <summary>The same beside his purse: what he can pay never reads as more than he has.</summary>
    public static BigDouble RoundUp(BigDouble price, BigDouble owned) => owned >= price ? BigDouble.Min(RoundUp(price), RoundDown(owned)) : RoundUp(price);

    /// <summary>What is "to go" beside a price: without what is in the purse, and without what he carries. All prices and the line at the top say the same. 0: his load brings all of it, so he only has to sell.</summary>
    public static BigDouble MissingOf(BigDouble price, string currency, BigDouble owned, HeroesModel heroes) =>
        LackingOf(price, price - heroes.MissingOf(price, currency, owned));

    /// <summary>The player reckons with the price and the purse that he reads, and both are rounded.</summary>
    public static BigDouble LackingOf(BigDouble price, BigDouble owned) => owned >= price ? BigDouble.Zero : RoundUp(RoundUp(price) - RoundDown(owned));

    public static string Say(string amount, string thing) => $"{amount} {NameOf(amount, thing)}";

    /// <summary>What so many of them are called.</summary>
    public static string NameOf(string amount, string thing) =>
        LocalizationService.Localize(amount == "1" && LocalizationService.HasKey(ONE + thing, LocalizationService.LANG_EN) ? ONE + thing : thing);

    static double Round(double whole, Func<double, double> round)
    {
        var unit = whole < ShortFrom ? 1 : Math.Pow(10, Math.Floor(Math.Log10(whole)) - 2);
        return round(whole / unit) * unit;
    }
}
