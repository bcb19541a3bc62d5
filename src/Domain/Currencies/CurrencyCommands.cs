namespace Grellix.Domain;

/// <summary>Creates the saved currencies, and raises a collected total that is below the amount held.</summary>
public readonly record struct InitialConfigureCurrenciesCommand : ICommand;

public sealed class InitialConfigureCurrenciesCommandHandler(LookupCollection<CurrencyDef> defs, GameData gameData) : ICommandHandler<InitialConfigureCurrenciesCommand>
{
    public void Execute(CommandContext context, InitialConfigureCurrenciesCommand command)
    {
        foreach (var def in defs.Items)
        {
            var currency = gameData.Currencies.Lookup.GetOrCreate(def.key, out _);
            if (currency.TotalCollected.Value < currency.Amount.Value) currency.TotalCollected.Value = currency.Amount.Value;
            if (def.became is not { } became || currency.Amount.Value <= BigDouble.Zero) continue;
            foreach (var (today, worth) in became) gameData.Currencies.Lookup.GetOrCreate(today, out _).AddAmount(currency.Amount.Value * worth);
            currency.Amount.Value = BigDouble.Zero;
        }
    }
}

/// <summary>Takes amounts away, what automatic mines hold included. The caller has checked the balance; what isn't there can't be taken.</summary>
public readonly record struct SubCurrenciesCommand(IReadOnlyDictionary<string, BigDouble> Price) : ICommand;

public sealed class SubCurrenciesCommandHandler(CurrenciesModel currencies) : ICommandHandler<SubCurrenciesCommand>
{
    public void Execute(CommandContext context, SubCurrenciesCommand command)
    {
        foreach (var key in command.Price.Keys) context.Execute(new CollectAutomaticMinesCommand(currencies.Get(key).Key));
        foreach (var (key, amount) in command.Price)
        {
            var held = currencies.Get(key).Data.Amount;
            held.Value = BigDouble.Max(held.Value - amount, BigDouble.Zero);
        }
    }
}
