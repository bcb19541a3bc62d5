namespace Grellix.Domain;

/// <summary>Takes a booster that is offered. It works for its full time, and one that works already does so longer.</summary>
/// <param name="Booster">Which.</param>
/// <param name="IsPaid">Whether it costs its Gems. Otherwise a short film has paid.</param>
public readonly record struct TakeBoosterCommand(TimedLimitedBoosterModel Booster, bool IsPaid) : ICommand;

public sealed class TakeBoosterCommandHandler(CurrenciesModel currencies, RVOfferModel offer) : ICommandHandler<TakeBoosterCommand>
{
    public void Execute(CommandContext context, TakeBoosterCommand command)
    {
        var (booster, price) = (command.Booster, new Dictionary<string, BigDouble> { [CurrencyKeys.HardCurrency] = command.Booster.HardCurrencyPrice });
        if (command.IsPaid && !currencies.CanPay(price)) throw new InvalidOperationException($"Not enough Gems for booster '{booster.Key}'");

        if (command.IsPaid) context.Execute(new SpendCurrenciesCommand(price));
        booster.Prolong();
        if (offer.BoosterKey == booster.Key) context.Execute(new HideRVOfferCommand()); // or he could take it again
        context.RequestUserDataSave();
    }
}
