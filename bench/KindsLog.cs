namespace Grellix.Bench;

/// <summary>Notes in which minute the player first has some of each kind, so that one sees how many he has to learn, and which come together.</summary>
sealed class KindsLog(WholeGame game)
{
    /// <summary>Nobody learns more kinds of money in an hour.</summary>
    public const int MostMoney = 6;

    readonly List<CurrencyModel> unknown = game.Get<CurrenciesModel>().AllValues.FindAll(static currency => !currency.IsKnown && !currency.IsQuestCategory);
    readonly List<(double Minute, CurrencyModel Currency)> met = [];

    public int Money => met.Count(static one => one.Currency.IsMoney);

    public void Look(double minute) => unknown.RemoveAll(currency =>
    {
        if (currency.IsKnown) met.Add((minute, currency));
        return currency.IsKnown;
    });

    public override string ToString() => string.Join('\n', met.GroupBy(static one => one.Currency.IsMoney ? "money" : one.Currency.IsSupply ? "supplies" : "counted on pages of their own")
        .Select(static kinds => $"{kinds.Key}: {string.Join(", ", kinds.Select(static one => $"{one.Currency.Key} {one.Minute:0}"))}"));
}
