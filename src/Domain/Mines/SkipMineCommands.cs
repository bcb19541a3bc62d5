namespace Grellix.Domain;

/// <summary>Pays for the minutes that are left and fills the mine.</summary>
public readonly record struct SkipMineCommand(string MineKey) : ICommand;

/// <summary>After a rewarded video: adds what the mine produces in its skip time.</summary>
public readonly record struct SkipMineTimeCommand(MineModel Mine) : ICommand;

/// <summary>After a rewarded video: adds what a started mine produces in the seconds that an ad is worth.</summary>
public readonly record struct SkipInvestmentMineCommand(string MineKey) : ICommand;

public sealed class SkipMineCommandHandler(MinesModel mines, CurrenciesModel currencies) : ICommandHandler<SkipMineCommand>
{
    public void Execute(CommandContext context, SkipMineCommand command)
    {
        var mine = mines.Get(command.MineKey);
        if (mine.CurrentSkipPrice is not { } price || mine.IsIdle || mine.IsLocked)
        {
            Log.Error($"There is nothing to skip at the mine '{mine.Key}'");
            return;
        }

        if (currencies.FindMissing(price) is { } missing)
        {
            Log.Error($"Not enough currency to skip mine: need {price[missing]} {missing}, have only {currencies.Get(missing).Amount}");
            return;
        }

        context.Execute(new SpendCurrenciesCommand(price, mine.ConstructionKey, "SkipMine", mine.ConstructionKey));
        mine.Data.Amount.Value = mine.ProductionCapacity;
    }
}

public sealed class SkipMineTimeCommandHandler(ITimeService time) : ICommandHandler<SkipMineTimeCommand>
{
    public void Execute(CommandContext context, SkipMineTimeCommand command)
    {
        var mine = command.Mine;
        mine.Data.Amount.Value = mine.CurrentProductionAmount + mine.RVSkipTime * mine.PrevProductionRate / mine.TimeDivider;
        mine.Data.LastUpdateDate.Value = time.Now;
        time.CountUse(mine.Data.RVSkips, mine.Data.RVSkipTime, mine.RVSkipCooldown);
        context.RequestUserDataSave();
    }
}

public sealed class SkipInvestmentMineCommandHandler(MinesModel mines) : ICommandHandler<SkipInvestmentMineCommand>
{
    public void Execute(CommandContext context, SkipInvestmentMineCommand command)
    {
        var mine = mines.Get(command.MineKey);
        mine.Data.Amount.Value += mine.ProductionRate * mine.SkipSecondsByAd;
    }
}
