/*
 * Saves how far one chain is between two resets: ExchangeIndex is the next exchange, Skipped holds
 * the indexes passed over for a price, and SkipResetsCount is the "n" in that price.
 */
namespace Grellix.Domain;

/// <summary>How far one chain of exchanges has come.</summary>
public sealed class ChainExchangerData : UdObject
{
    public readonly UdValue<GameTime> NextReset;
    public readonly UdValue<int> ExchangeIndex;
    public readonly UdValue<int> SkipResetsCount;
    public readonly UdListValue<int> Skipped;

    public ChainExchangerData(UdArgs args) : base(args)
    {
        NextReset = Child("next_reset");
        ExchangeIndex = Child("exchange_index");
        SkipResetsCount = Child("skip_resets_count");
        Skipped = Child("skipped");
    }
}
