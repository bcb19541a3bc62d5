namespace Grellix.Game;

/// <summary>
/// What an event lets fall counts only at home. Until the first stage was reached for the first time each one leads the player there. In each run he is told until then who carries one, and that it has come home.
/// </summary>
public sealed class MultiprogressHomecomingSystem(
    World world, TimedEventsModel events, TimedEventProgressionsModel tracks, MultiprogressEventProgressesModel stages, CurrenciesModel currencies, HeroesModel heroes,
    GameData gameData, GuidanceModel guidance, Ways ways, PlayerNavAidSystem arrows) : GameSystem
{
    (string Currency, BigDouble AtHome, BigDouble WithHelpers) known;
    bool isCalled;

    public override void Wake() => (known, isCalled) = (default, false);

    public override void Update(float dt)
    {
        if (gameData.IsPlayingGalaxySkirmora || events.ActiveMultiprogress is not { } timedEvent || !tracks.TryGet(timedEvent.Progression, out var track)
            || stages.GetProgressBySegment(timedEvent.MultiprogressSegment) is not [var first, ..])
        {
            (known, ways.Treasure) = (default, "");
            return;
        }

        var currency = currencies.Get(track.TargetCurrency);
        ways.Treasure = currency.TotalCollected < first.CurrencyNeeded ? currency.Key : "";
        var wasCalled = isCalled;
        isCalled = guidance.Call == HomeCall.Treasure;
        if (isCalled && !wasCalled) arrows.LeadHome();

        var before = known;
        known = (currency.Key, currency.Amount, currency.Amount < first.CurrencyNeeded ? CountWithHelpers(currency.Key) : BigDouble.Zero);
        if (before.Currency != known.Currency || before.AtHome >= first.CurrencyNeeded) return;
        if (known.AtHome > before.AtHome) world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.CAME_HOME, known.AtHome.RoundToIntUnsafe(), first.CurrencyNeeded));
        else if (known.WithHelpers > before.WithHelpers) world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.HELPER_BRINGS));
    }

    BigDouble CountWithHelpers(string currency)
    {
        var sum = BigDouble.Zero;
        foreach (var hero in heroes.LocationHeroes)
            if (hero.IsBot) sum += hero.Carried(currency);
        return sum;
    }
}
