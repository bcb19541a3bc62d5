/*
 * Names currency keys as compile-time constants, which lets CurrenciesModel.Knows match Money and
 * HardCurrency in a constant pattern and pass them without asking whether the player has had any.
 */
namespace Grellix.Domain;

/// <summary>The currencies that the rules know by name.</summary>
public static class CurrencyKeys
{
    [KeysOf(typeof(CurrencyDef))] public const string Money = "Money";
    [KeysOf(typeof(CurrencyDef))] public const string HardCurrency = "HardCurrency";
    public const string GoldenKey = "GoldenKey";
    public const string Caviar = "Caviar";
    /// <summary>
    /// The text differs from the constant's name, and it is the text that must equal a definition's
    /// key.
    /// </summary>
    public const string Silver = "Metall2";
    public const string SnowFlake = "SnowFlake";
    public const string AscendCurrency = "AscendCurrency";
    public const string MinigameTicket = "Event_MinigameTicket";
    public const string MinigameReviveToken = "Event_MinigameReviveToken";
}
