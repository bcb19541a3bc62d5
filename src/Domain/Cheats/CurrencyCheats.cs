namespace Grellix.Domain;

/// <summary>Queues an amount of a currency, as any reward is, and reports it.</summary>
public readonly record struct AddCurrencyCheatCommand(string CurrencyKey, BigDouble CurrencyAmount) : ICommand;

/// <summary>Gives an amount at once, whatever the maximum is. Nothing is shown or reported.</summary>
public readonly record struct AddCurrencyInstantCheatCommand(string Key, BigDouble Amount) : ICommand;

/// <summary>Queues a box of currencies.</summary>
/// <param name="Drop">The box.</param>
/// <param name="Amount">What is reported of every currency of the game, whatever the box holds.</param>
public readonly record struct AddMultiplesCurrenciesCheatCommand(Drop Drop, BigDouble Amount) : ICommand;

public sealed class AddCurrencyCheatCommandHandler(CurrenciesModel currencies, IAnalytics analytics, World world) : ICommandHandler<AddCurrencyCheatCommand>
{
    public const string CONTEXT_KEY = "CheatPannel"; // the back ends know it by this spelling
    internal const string REASON = "CheatPanel";

    public void Execute(CommandContext context, AddCurrencyCheatCommand command)
    {
        var (currency, amount) = (currencies.Get(command.CurrencyKey), command.CurrencyAmount);
        analytics.Send(new TransactionEvent(TransactionEvent.NewId(), CONTEXT_KEY, ToReported(amount), currency, REASON, $"add currency by cheat {currency.Key}"));
        context.Execute(new AddDropCheatCommand(Drop.BigDouble("currency", currency.Key, amount)));
        world.PublishNextFrame(new DelayedCurrencyReceivedEventData(currency.Key, currency.Category, amount));
    }

    /// <summary>What 64 bits can't hold becomes the largest number that they can.</summary>
    internal static long ToReported(BigDouble amount) => (long)amount.ToFloatUnsafe();
}

public sealed class AddCurrencyInstantCheatCommandHandler(CurrenciesModel currencies) : ICommandHandler<AddCurrencyInstantCheatCommand>
{
    public void Execute(CommandContext context, AddCurrencyInstantCheatCommand command) => currencies.Get(command.Key).Data.AddAmount(command.Amount);
}

public sealed class AddMultiplesCurrenciesCheatCommandHandler(CurrenciesModel currencies, IAnalytics analytics, World world) : ICommandHandler<AddMultiplesCurrenciesCheatCommand>
{
    public void Execute(CommandContext context, AddMultiplesCurrenciesCheatCommand command)
    {
        var (transaction, amount) = (TransactionEvent.NewId(), command.Amount);
        foreach (var currency in currencies.AllValues)
        {
            analytics.Send(new TransactionEvent(
                transaction, AddCurrencyCheatCommandHandler.CONTEXT_KEY, AddCurrencyCheatCommandHandler.ToReported(amount), currency, AddCurrencyCheatCommandHandler.REASON,
                $"add all currencies by cheat: {currency.Key}"));
            world.PublishNextFrame(new DelayedCurrencyReceivedEventData(currency.Key, currency.Category, amount));
        }

        context.Execute(new AddDropCheatCommand(command.Drop));
    }
}

/// <summary>Empties one currency, or all of some categories. What was ever collected stays known.</summary>
public readonly record struct ResetCurrenciesCommand : ICommand
{
    public ResetCurrenciesCommand(params CurrencyCategory[] categories) => Categories = categories;

    public ResetCurrenciesCommand(string key) => Key = key;

    public CurrencyCategory[]? Categories { get; }

    public string? Key { get; }
}

public sealed class ResetCurrenciesCommandHandler(CurrenciesModel currencies) : ICommandHandler<ResetCurrenciesCommand>
{
    public void Execute(CommandContext context, ResetCurrenciesCommand command)
    {
        foreach (var currency in currencies.AllValues)
            if (string.IsNullOrEmpty(command.Key) ? command.Categories?.Contains(currency.Category) == true : currency.Key == command.Key)
                currency.Data.Amount.Value = BigDouble.Zero;
    }
}
