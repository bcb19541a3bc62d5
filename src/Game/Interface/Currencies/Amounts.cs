namespace Grellix.Game;

/// <summary>Says how much there is of something: "3 Keys", "1 Key".</summary>
static class Amounts
{
    /// <summary>Before the key of a thing's name: the name of one of it. What can't be counted has none.</summary>
    const string ONE = "ONE_";

    public static string Say(string amount, string thing) => $"{amount} {NameOf(amount, thing)}";

    /// <summary>What so many of them are called.</summary>
    public static string NameOf(string amount, string thing) =>
        LocalizationService.Localize(amount == "1" && LocalizationService.HasKey(ONE + thing, LocalizationService.LANG_EN) ? ONE + thing : thing);
}
