namespace Grellix.Framework;

/// <summary>Builds rewards, queues them as one box and shows them.</summary>
public readonly record struct GeneralDropFlow(
    string Key, string? ShopKey, List<DropDef>? Drops, List<GeneralCurrency>? ExtraCurrencies, bool NewCollectScreen, ScreenType ScreenType,
    Action<bool>? OnCollectFinish) : IFlow
{
    public GeneralDropFlow(string key, string? shopKey, List<DropDef>? drops, bool newCollectScreen, ScreenType screenType, Action<bool>? onCollectFinish)
        : this(key, shopKey, drops, null, newCollectScreen, screenType, onCollectFinish)
    {
    }

    /// <summary>
    /// Executed together with the queueing, and not at all when there is nothing to grant: the price, and the mark that the
    /// reward was claimed. So no restart pays twice or never.
    /// </summary>
    public BatchCommand? CommitWith { get; init; }
}

public readonly record struct GeneralCurrency(string key, BigDouble amount);
