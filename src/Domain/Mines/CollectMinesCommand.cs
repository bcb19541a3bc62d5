/*
 * Empties mines into the currencies that they make. CollectMinesCommand does the work, and the
 * other two commands end in it: one adds the mine's video multiplier and then counts the use, the
 * other goes through the automatic mines of a currency. The latter skips empty mines, because
 * collecting one throws.
 */
namespace Grellix.Domain;

/// <summary>Moves what a mine has produced into its currency. What is above the currency's maximum is lost, but a multiplier counts after that.</summary>
public readonly record struct CollectMinesCommand(string MineKey, float? Multiplier = null) : ICommand;

/// <summary>Collects a mine after a rewarded video, with its multiplier.</summary>
public readonly record struct CollectMinesWithRVCommand(MineModel Mine) : ICommand;

/// <summary>Before paying with a currency: brings in what its automatic mines hold.</summary>
public readonly record struct CollectAutomaticMinesCommand(string CurrencyKey) : ICommand;

/// <summary>A mine has been collected.</summary>
public readonly record struct OnCollectMinesCurrency(string CurrencyKey, BigDouble CurrencyAmount);

public sealed class CollectMinesCommandHandler(MinesModel mines, CurrenciesModel currencies, ITimeService time, IAnalytics analytics) : ICommandHandler<CollectMinesCommand>
{
    public void Execute(CommandContext context, CollectMinesCommand command)
    {
        var mine = mines.Get(command.MineKey);
        var amount = mine.CurrentProductionAmount;
        if (amount <= BigDouble.Zero) throw new InvalidOperationException($"Mines {mine.Key} is empty");

        var currency = currencies.Get(mine.MinesCurrencyKey!);
        currency.MineNotCollected = BigDouble.Zero;
        // With 80 in the mine and 50 of at most 100 held, 50 is taken; a multiplier of 2 then
        // makes it 100, which may go past the maximum.
        if (currency.HasMaxAmount) amount = BigDouble.Min(amount, currency.MaxAmount - currency.Amount);
        if (command.Multiplier is { } multiplier) amount *= multiplier;

        analytics.Send(new TransactionEvent(TransactionEvent.NewId(), mine.Key, AnalyticsNumbers.ToLong(amount), currency, "Mine", currency.Key));
        // Investment mines and multiplied loads are paid out as a queued drop, the rest goes
        // straight into the currency.
        if (mine.IsStartByInvestment || command.Multiplier is not null)
            context.Execute(new QueueDropCommand(Drop.BigDouble("currency", currency.Key, amount), DropSourceType.InGame, mine.Key, mine.Key, false, ScreenType.General));
        else currency.Data.AddAmount(amount);

        context.PublishEvent(new OnCollectMinesCurrency(currency.Key, amount));
        // Date and amount have to be reset together. MineModel adds the production since this date
        // to the saved amount, so an old date would bring the collected load back.
        mine.Data.LastUpdateDate.Value = time.Now;
        mine.Data.Amount.Value = BigDouble.Zero;
        mine.Data.IsStarted.Value = false;
        if (!mine.AutoCollect) context.RequestUserDataSave();
    }
}

public sealed class CollectMinesWithRVCommandHandler(ITimeService time) : ICommandHandler<CollectMinesWithRVCommand>
{
    public void Execute(CommandContext context, CollectMinesWithRVCommand command)
    {
        var mine = command.Mine;
        // Collected first: if the mine is empty this throws, and no use is counted.
        context.Execute(new CollectMinesCommand(mine.Key, mine.RVMultiplier));
        time.CountUse(mine.Data.RVMultipliers, mine.Data.RVMultiplierTime, mine.RVMultiplierCooldown);
    }
}

public sealed class CollectAutomaticMinesCommandHandler(MinesModel mines) : ICommandHandler<CollectAutomaticMinesCommand>
{
    public void Execute(CommandContext context, CollectAutomaticMinesCommand command)
    {
        foreach (var mine in mines.GetAutoCollecting(command.CurrencyKey))
            if (mine.CurrentProductionAmount > BigDouble.Zero)
                context.Execute(new CollectMinesCommand(mine.Key));
    }
}
