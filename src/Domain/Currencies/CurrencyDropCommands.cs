namespace Grellix.Domain;

/// <summary>Works out how much of a currency a reward gives.</summary>
public readonly record struct BuildCurrencyDropCommand(CurrencyDropDef Def) : ICommand<Drop>;

/// <summary>Pays a reward out, above the maximum too.</summary>
public readonly record struct OpenCurrencyDropCommand(Drop Drop) : ICommand;

/// <summary>A reward has been paid out.</summary>
public readonly record struct OnOpenDropCurrency(string CurrencyKey, BigDouble CurrencyAmount);

public sealed class BuildCurrencyDropCommandHandler(CurrenciesModel currencies) : ICommandHandler<BuildCurrencyDropCommand, Drop>
{
    public Drop Execute(CommandContext context, BuildCurrencyDropCommand command) =>
        Drop.BigDouble("currency", command.Def.currency, currencies.CalculateAmount(command.Def, inRange: true));
}

public sealed class OpenCurrencyDropCommandHandler(CurrenciesModel currencies) : ICommandHandler<OpenCurrencyDropCommand>
{
    public void Execute(CommandContext context, OpenCurrencyDropCommand command)
    {
        var (currency, amount) = (currencies.Get(command.Drop.ItemKey!), command.Drop.BigDoubleAmount);
        currency.Data.AddAmount(amount);
        context.PublishEvent(new OnOpenDropCurrency(currency.Key, amount));
    }
}
