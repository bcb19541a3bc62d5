namespace Grellix.Domain;

/// <summary>Invests as much as the player holds and the mine takes, or half of that, and lets the mine turn it into its own currency.</summary>
public readonly record struct StartMineCommand(string MineKey, bool TakesHalf = false) : ICommand;

public sealed class StartMineCommandHandler(MinesModel mines, CurrenciesModel currencies, ITimeService time, IAnalytics analytics) : ICommandHandler<StartMineCommand>
{
    public void Execute(CommandContext context, StartMineCommand command)
    {
        var mine = mines.Get(command.MineKey);
        if (!mine.IsIdle) throw new InvalidOperationException($"The mine '{mine.Key}' can't be started: it runs already");

        var currency = currencies.Get(mine.InvestmentCurrency!);
        var held = currency.Data.Amount.Value.Value;
        var investment = BigDouble.Min(held, mine.MaxInvestmentCapacity);
        if (command.TakesHalf) investment = BigDouble.Ceiling(investment / 2);
        if (investment <= BigDouble.Zero) throw new InvalidOperationException($"The mine '{mine.Key}' can't be started: there is nothing to invest");

        // The whole balance is reported, not only what is invested: the statistics have always counted it so.
        analytics.Send(new TransactionEvent(TransactionEvent.NewId(), mine.ConstructionKey, AnalyticsNumbers.ToLong(-held), currency, "StartMine", mine.ConstructionKey));
        currency.Data.RemoveAmount(investment);

        mine.SettleRate();
        mine.Data.LastUpdateDate.Value = time.Now;
        mine.Data.Amount.Value = BigDouble.Zero;
        mine.Data.ProductionCapacity.Value = mine.CalcProductionFromInvestment(investment);
        mine.Data.Investment.Value = investment;
        mine.Data.IsStarted.Value = true;
        analytics.Send(new StartManualMineAnalyticsEvent(mine.Key, investment, mine.MinesCapacity));
    }
}
