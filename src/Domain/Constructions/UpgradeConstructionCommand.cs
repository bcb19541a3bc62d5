namespace Grellix.Domain;

/// <summary>Buys the next level of a construction.</summary>
public readonly record struct UpgradeConstructionCommand(string ConstructionKey, int Levels) : ICommand;

/// <summary>Gives levels of a construction as a reward: as many as it has left, at no price.</summary>
public readonly record struct GrantConstructionLevelsCommand(string ConstructionKey, int Levels) : ICommand;

/// <summary>Raises a construction without price, check or reward.</summary>
public readonly record struct UpgradeConstructionFreeCommand(string ConstructionKey, int Levels) : ICommand;

/// <summary>Something in the world may look different now.</summary>
public readonly record struct ConstructionUpgradedEvent(string constructionKey);

public sealed class UpgradeConstructionCommandHandler(UpgradeConstructionsModel constructions, CurrenciesModel currencies, IAnalytics analytics)
    : ICommandHandler<UpgradeConstructionCommand>, ICommandHandler<GrantConstructionLevelsCommand>
{
    public void Execute(CommandContext context, UpgradeConstructionCommand command)
    {
        var construction = constructions.Get(command.ConstructionKey);
        if (construction.UpgradeAvailability.Type != UpgradeAvailabilityType.Available) throw new InvalidOperationException("Construction upgrade not available");
        var price = construction.UpgradePrices;
        foreach (var currency in price.Keys) context.Execute(new CollectAutomaticMinesCommand(currency));
        GainLevels(context, construction, command.Levels, price);
    }

    public void Execute(CommandContext context, GrantConstructionLevelsCommand command) =>
        GainLevels(context, constructions.Get(command.ConstructionKey), command.Levels, price: []);

    void GainLevels(CommandContext context, UpgradeConstructionModel construction, int levels, Dictionary<string, BigDouble> price)
    {
        var (key, level) = (construction.Key, construction.Data.Lvl.Value.Value);
        levels = Math.Min(levels, construction.Def.maxLvl - level);
        if (levels <= 0) throw new InvalidOperationException($"The construction '{key}' has no level left");

        // The reward of the level that is left behind. One that can't be made is refused before anything is paid.
        var reward = level < construction.DropRewards.Count ? context.Execute(new BuildDropCommand(construction.DropRewards[level]), default(Drop)) : Drop.None;
        var transaction = TransactionEvent.NewId();
        context.Execute(new SpendCurrenciesCommand(price, key, "UpgradeConstruction", construction.Def.currencyKey, transaction));
        if (!reward.IsNone())
        {
            analytics.Send(currencies.TryGet(reward.ItemKey, out var currency)
                ? new TransactionEvent(transaction, key, reward.ReportedAmount(), currency, "UpgradeConstruction", key)
                : new TransactionEvent(transaction, key, 1, reward.ItemKey ?? "", 1, (int)CurrencyCategory.TreasureKey, "UpgradeConstruction", key));
            context.Execute(new QueueDropCommand(reward, DropSourceType.InGame, DropSources.Buildings, key, false, ScreenType.General));
        }

        context.Execute(new UpgradeConstructionFreeCommand(key, levels));
    }
}

public sealed class UpgradeConstructionFreeCommandHandler(ConstructionsModel constructions, MinesModel mines, ComputerItemsModel computerItems, IAnalytics analytics) : ICommandHandler<UpgradeConstructionFreeCommand>
{
    public void Execute(CommandContext context, UpgradeConstructionFreeCommand command)
    {
        var construction = constructions.Get(command.ConstructionKey);
        mines.SettleRates();
        construction.Data.Lvl.Value += command.Levels;
        FindPartsAtOnce(construction);
        context.PublishEvent(new ConstructionUpgradedEvent(construction.Key));
        context.Execute(new SyncGamePropertiesCommand());
        analytics.Send(new ConstructionUpgradeAnalyticsEvent(construction.Key, construction.Lvl));
        context.RequestUserDataSave();
    }

    /// <summary>A better computer has better parts, and the next ones are free: so its level is felt as soon as it is there.</summary>
    void FindPartsAtOnce(ConstructionModel construction)
    {
        var slots = computerItems.GetByConstruction(construction.Key);
        if (slots.Count == 0) return;
        construction.Data.RollCount.Value = 0;
        foreach (var slot in slots) slot.Data.TimePCSelected.Value = default;
    }
}
