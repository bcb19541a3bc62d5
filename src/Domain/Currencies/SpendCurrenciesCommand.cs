namespace Grellix.Domain;

/// <summary>Pays a whole price, or refuses before anything is written. Handlers call it before they change anything else.</summary>
/// <param name="Price">Amounts by currency.</param>
/// <param name="ShopName">Where it was spent, as it is reported.</param>
/// <param name="Reason">What for. Without one nothing is reported.</param>
/// <param name="ReasonExtra">What exactly.</param>
/// <param name="TransactionId">Given by a caller that reports further changes of the same purchase.</param>
public readonly record struct SpendCurrenciesCommand(
    Dictionary<string, BigDouble> Price, string? ShopName = null, string? Reason = null, string? ReasonExtra = null, string? TransactionId = null) : ICommand;

public sealed class SpendCurrenciesCommandHandler(CurrenciesModel currencies, IAnalytics analytics) : ICommandHandler<SpendCurrenciesCommand>
{
    public void Execute(CommandContext context, SpendCurrenciesCommand command)
    {
        if (!currencies.CanPay(command.Price)) throw new InvalidOperationException("No enough currency");

        var id = command.TransactionId ?? TransactionEvent.NewId();
        foreach (var (key, amount) in command.Price)
        {
            var currency = currencies.Get(key);
            if (command.Reason is not null) analytics.Send(new TransactionEvent(id, command.ShopName, AnalyticsNumbers.ToLong(-amount), currency, command.Reason, command.ReasonExtra));
            currency.Data.RemoveAmount(amount);
        }
    }
}
