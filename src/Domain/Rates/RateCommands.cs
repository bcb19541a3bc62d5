namespace Grellix.Domain;

/// <summary>The player has given so many stars.</summary>
public readonly record struct SetRateCommand(string RateKey, int Rate) : ICommand;

/// <summary>The player isn't asked any more.</summary>
public readonly record struct SetRatedRateCommand(string RateKey) : ICommand;

/// <summary>The player has closed the request. The next one waits for its time, and for another sale.</summary>
public readonly record struct UpdateTimeRateCommand(string RateKey) : ICommand;

public readonly record struct InitialConfigureRatesCommand : ICommand;

public sealed class SetRateCommandHandler(GameData gameData) : ICommandHandler<SetRateCommand>
{
    public void Execute(CommandContext context, SetRateCommand command)
    {
        gameData.Rates.Get(command.RateKey).Rate.Value = command.Rate;
        context.Execute(new SetRatedRateCommand(command.RateKey));
    }
}

public sealed class SetRatedRateCommandHandler(GameData gameData) : ICommandHandler<SetRatedRateCommand>
{
    public void Execute(CommandContext context, SetRatedRateCommand command) => gameData.Rates.Get(command.RateKey).Rated.Value = true;
}

public sealed class UpdateTimeRateCommandHandler(RatesModel rates) : ICommandHandler<UpdateTimeRateCommand>
{
    public void Execute(CommandContext context, UpdateTimeRateCommand command)
    {
        var rate = rates.Get(command.RateKey);
        rate.SoldCargo = false;
        rate.Data.ShowTimes.Value++;
    }
}

public sealed class InitialConfigureRatesCommandHandler(GameData gameData, LookupCollection<RateDef> defs)
    : CreateRecordsHandler<InitialConfigureRatesCommand, RateDef, RateData>(defs, gameData.Rates);
