/*
 * Gathers the player hero's stats, the main location's level and experience, and the currencies
 * into one snapshot and hands it to analytics, without writing to a model.
 */
namespace Grellix.Domain;

/// <summary>Reports what the player has and can. Changes nothing.</summary>
public readonly record struct SendUserProfileCommand : ICommand;

public sealed class SendUserProfileCommandHandler(IAnalytics analytics, CurrenciesModel currencies, HeroesModel heroes, LocationsModel locations)
    : ICommandHandler<SendUserProfileCommand>
{
    public void Execute(CommandContext context, SendUserProfileCommand command)
    {
        // Level and experience are read from this location below. Without its record, or while it
        // has no player guid, nothing is sent, rather than a snapshot with gaps.
        if (!locations.TryGet(CoreConstants.Locations.MAIN, out var location) || location.PlayerGuid is null) return;
        var hero = heroes.Player;
        analytics.Send(new UserProfileSnapshotAnalyticsEvent(
            CatchingSpeed: AnalyticsNumbers.ToLong(hero.CatchingSpeed),
            CargoCapacity: AnalyticsNumbers.ToLong(hero.CargoSize),
            MaxHealth: AnalyticsNumbers.ToLong(hero.Health),
            Level: location.Level,
            Experience: AnalyticsNumbers.ToLong(location.Exp),
            Currencies: currencies.AllValues.ToDictionary(static currency => currency.Key, static currency => AnalyticsNumbers.ToLong(currency.Amount)),
            TotalCurrencies: currencies.AllValues.ToDictionary(static currency => currency.Key, static currency => AnalyticsNumbers.ToLong(currency.TotalCollected))));
    }
}
