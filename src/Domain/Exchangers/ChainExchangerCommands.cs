/*
 * Moves the saved state of exchange chains: it makes the next exchange, passes over it for a
 * price, starts a chain again, and prepares a record for each defined chain. The exchange and the
 * skip both find their model, check the cost before they spend it, and then raise the same
 * ExchangeIndex by one. Once that index is behind the last exchange, neither does anything until a
 * reset sets it to 0 and clears the count and the list of skips.
 */
namespace Grellix.Domain;

/// <summary>Makes the next exchange of a chain. The hero may get more for it.</summary>
public readonly record struct ExchangeChainCurrencyCommand(string ExchangerKey, string HeroGuid) : ICommand;

/// <summary>Pays to go on by one exchange.</summary>
public readonly record struct SkipResetChainExchangerCommand(string ChainExchangerKey) : ICommand;

/// <summary>Begins a chain anew.</summary>
public readonly record struct ResetChainExchangerCommand(string ChainExchangerKey) : ICommand;

/// <summary>Creates the saved chains, and repairs an index below the first exchange.</summary>
public readonly record struct InitialConfigureChainExchangersCommand : ICommand;

public sealed class ExchangeChainCurrencyCommandHandler(ChainExchangersModel exchangers, CurrenciesModel currencies, HeroesModel heroes) : ICommandHandler<ExchangeChainCurrencyCommand>
{
    public void Execute(CommandContext context, ExchangeChainCurrencyCommand command)
    {
        // An unknown hero stops the exchange before anything is spent, as the multiplier comes
        // from him.
        if (!exchangers.TryGet(command.ExchangerKey, out var exchanger) || !heroes.TryGetByGuid(command.HeroGuid, out var hero)) return;
        if (exchanger.ExchangeDef is not { } exchange)
        {
            Log.Error("Can't exchange until reset");
            return;
        }

        var cost = exchanger.GetCost(exchange);
        if (!currencies.CanPayOrLog(cost)) return;
        context.Execute(new SpendCurrenciesCommand(cost));
        var multiplier = hero.GetExtraExchangePercent(exchanger.BoostTag);
        // The multiplier is used as a factor on the reward and leaves the cost alone: 50 with a
        // multiplier of 1.2 adds 60.
        foreach (var (key, amount) in exchange.reward) currencies.Get(key).Data.AddAmount(amount * multiplier);
        // A negative index counts as the first exchange, so -1 becomes 1, just as 0 does.
        exchanger.Data.ExchangeIndex.Value = Math.Max(0, exchanger.CurrentExchangeIndex) + 1;
    }
}

public sealed class SkipResetChainExchangerCommandHandler(ChainExchangersModel exchangers, CurrenciesModel currencies) : ICommandHandler<SkipResetChainExchangerCommand>
{
    public void Execute(CommandContext context, SkipResetChainExchangerCommand command)
    {
        if (!exchangers.TryGet(command.ChainExchangerKey, out var exchanger)) return;
        // With five exchanges, index 3 is the last that can be skipped; at 4 this refuses before
        // anything is paid.
        if (!exchanger.HasFurther)
        {
            Log.Error("There is nothing behind it to skip to");
            return;
        }

        var cost = exchanger.SkipCost;
        if (!currencies.CanPayOrLog(cost)) return;
        context.Execute(new SpendCurrenciesCommand(cost));
        // Has to come before the index moves on: at 2 the list gets 2, and then the index becomes
        // 3.
        exchanger.Data.Skipped.Add(Math.Max(0, exchanger.CurrentExchangeIndex));
        exchanger.Data.ExchangeIndex.Value = Math.Max(0, exchanger.CurrentExchangeIndex) + 1;
        // SkipCost reads this count as "n", so it rises only after this skip has been priced and
        // paid.
        exchanger.Data.SkipResetsCount.Value++;
    }
}

public sealed class ResetChainExchangerCommandHandler(ChainExchangersModel exchangers) : ICommandHandler<ResetChainExchangerCommand>
{
    public void Execute(CommandContext context, ResetChainExchangerCommand command)
    {
        if (!exchangers.TryGet(command.ChainExchangerKey, out var exchanger)) return;
        // Resets keep to multiples of the period: 1200 seconds into a period of 3600, the next one
        // is 2400 seconds away.
        exchanger.Data.NextReset.Value = exchanger.GetNextResetTime();
        exchanger.Data.ExchangeIndex.Value = 0;
        exchanger.Data.SkipResetsCount.Value = 0;
        exchanger.Data.Skipped.Clear();
    }
}

public sealed class InitialConfigureChainExchangersCommandHandler(LookupCollection<ChainExchangerDef> defs, GameData gameData) : ICommandHandler<InitialConfigureChainExchangersCommand>
{
    public void Execute(CommandContext context, InitialConfigureChainExchangersCommand command)
    {
        foreach (var def in defs.Items)
        {
            var index = gameData.ChainExchangers.Lookup.GetOrCreate(def.key, out _).ExchangeIndex;
            if (index.Value < 0) index.Value = 0;
        }
    }
}
