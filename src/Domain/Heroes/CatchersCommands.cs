namespace Grellix.Domain;

/// <summary>Time passes for the catchers. While the player is in another place, they bring home as much as lately.</summary>
public readonly record struct LetCatchersWorkCommand(float Seconds) : ICommand;

/// <summary>The catchers bring home what they have earned while the game was closed. Whoever starts it once more gets nothing for the same time.</summary>
public readonly record struct PayNightWorkCommand(BigDouble Coins) : ICommand;

public sealed class PayNightWorkCommandHandler(CurrenciesModel currencies, UdPlaytimeRepo playtime, ITimeService time) : ICommandHandler<PayNightWorkCommand>
{
    public void Execute(CommandContext context, PayNightWorkCommand command)
    {
        var coins = currencies.Get(CurrencyKeys.Money).Data;
        coins.AddAmount(command.Coins);
        coins.BestHunt.Value = BigDouble.Zero;
        coins.BestPace.Value /= 2;
        playtime.LastPlayed.Value = time.Now;
    }
}

public sealed class LetCatchersWorkCommandHandler(CurrenciesModel currencies, LocationsModel locations) : ICommandHandler<LetCatchersWorkCommand>
{
    public void Execute(CommandContext context, LetCatchersWorkCommand command)
    {
        foreach (var currency in currencies.AllValues)
            if (currency.Data.HelpersCatch.Value > BigDouble.Zero)
                Work(currency, command.Seconds);
    }

    void Work(CurrencyModel currency, float seconds)
    {
        var data = currency.Data;
        if (locations.Current.IsMain)
        {
            data.HelpersCatch.Value = CurrencyData.Fade(data.HelpersCatch.Value, seconds);
            return;
        }

        var catches = data.HelpersCatch.Value * (seconds / CurrencyData.HuntMemory);
        if (currency.HasMaxAmount) data.AddAmount(catches, currency.MaxAmount);
        else data.AddAmount(catches);
    }
}
