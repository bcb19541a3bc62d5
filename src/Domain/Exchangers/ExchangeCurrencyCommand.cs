namespace Grellix.Domain;

/// <summary>Exchanges an amount of one currency for an amount of another.</summary>
/// <param name="ExchangeInfo">Both amounts.</param>
/// <param name="ConstructionKey">The exchanger, as it is reported.</param>
public readonly record struct ExchangeCurrencyCommand(ExchangeInfo ExchangeInfo, string ConstructionKey) : ICommand;

public sealed class ExchangeCurrencyCommandHandler(CurrenciesModel currencies, IAnalytics analytics) : ICommandHandler<ExchangeCurrencyCommand>
{
    public void Execute(CommandContext context, ExchangeCurrencyCommand command)
    {
        var (from, price, to, gain) = command.ExchangeInfo;
        var (received, reason, transaction) = (currencies.Get(to), $"{from} to {to}", TransactionEvent.NewId());
        context.Execute(new SpendCurrenciesCommand(new Dictionary<string, BigDouble> { [from] = price }, command.ConstructionKey, "Exchange", reason, transaction));
        analytics.Send(new TransactionEvent(transaction, command.ConstructionKey, AnalyticsNumbers.ToLong(gain), received, "Exchange", reason));
        received.Data.AddAmount(gain);
    }
}
