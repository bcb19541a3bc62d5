namespace Grellix.Domain;

/// <summary>Gives up all that was collected of the prestige currency, and the upgrades bought with it, for a reward.</summary>
public readonly record struct UsePrestigeConstructionCommand(string ConstructionKey) : ICommand;

public sealed class UsePrestigeConstructionCommandHandler(
    ConstructionsModel constructions, MinesModel mines, CurrenciesModel currencies, UpgradesModel upgrades, IAnalytics analytics) : ICommandHandler<UsePrestigeConstructionCommand>
{
    public void Execute(CommandContext context, UsePrestigeConstructionCommand command)
    {
        var construction = constructions.Get(command.ConstructionKey);
        if (!construction.CanUsePrestige) throw new InvalidOperationException("Construction prestige not available");

        // What the mines still hold counts for the reward.
        foreach (var mine in mines.GetByConstruction(construction.Key))
        {
            if (mine.MinesCurrencyKey != construction.PrestigeCurrency || mine.CurrentProductionAmount <= BigDouble.Zero) continue;
            context.Execute(new UpdateRateMinesCommand(mine.Key));
            context.Execute(new CollectMinesCommand(mine.Key));
        }

        var reward = Drop.BigDouble("currency", construction.PrestigeRewardCurrency, construction.PrestigeRewardAmount);
        context.Execute(new QueueDropCommand(reward, DropSourceType.InGame, construction.Key, construction.Key, false, ScreenType.General));

        // Only now, or the player would get less than he was promised.
        foreach (var upgrade in upgrades.GetUpgradesByConstruction(construction.Key))
            if (upgrade.ResetOnPrestige)
                upgrade.Data.Lvl.Value = upgrade.Def.initialLvl;
        construction.Data.PrestigeCount.Value += 1;
        var currency = currencies.Get(construction.PrestigeCurrency!);
        currency.MineNotCollected = BigDouble.Zero;
        currency.Data.ResetAmount();
        analytics.Send(new ConstructionPrestigeAnalyticsEvent(construction.Key, construction.PrestigeCount));
        context.RequestUserDataSave();
    }
}
