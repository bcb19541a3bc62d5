namespace Grellix.Game;

/// <summary>
/// What is caught for an event counts only at home. Until the first reward was reached for the first time each catch leads the player there. In each run with stages he is told until then who carries one, and that it has come home.
/// </summary>
public sealed class MultiprogressHomecomingSystem(
    World world, TimedEventsModel events, TimedEventProgressionsModel tracks, TimedEventLeaderboardsModel boards, MultiprogressEventProgressesModel stages,
    CurrenciesModel currencies, HeroesModel heroes, GameData gameData, GuidanceModel guidance, Ways ways, PlayerNavAidSystem arrows) : GameSystem
{
    /// <summary>They come in swarms. Nobody is called away from the others.</summary>
    const double SecondsToCatchNext = 6;

    (string Currency, BigDouble AtHome, BigDouble WithHelpers) known;
    (BigDouble Carried, double Since) bag;
    (BigDouble Rating, int Place) standing;
    bool isCalled;

    public override void Wake() => (known, standing, isCalled) = (default, default, false);

    public override void Update(float dt)
    {
        var wasCalled = isCalled;
        isCalled = guidance.Call == HomeCall.Treasure;
        if (isCalled && !wasCalled) arrows.LeadHome();

        if (gameData.IsPlayingGalaxySkirmora || events.ActiveMultiprogress is not { } timedEvent || !tracks.TryGet(timedEvent.Progression, out var track)
            || stages.GetProgressBySegment(timedEvent.MultiprogressSegment) is not [var first, ..])
        {
            (known, ways.Treasure) = (default, gameData.IsPlayingGalaxySkirmora ? "" : FindTreasure());
            TellWhoWasPassed();
            return;
        }

        var currency = currencies.Get(track.TargetCurrency);
        ways.Treasure = currency.TotalCollected < first.CurrencyNeeded ? currency.Key : "";

        var before = known;
        known = (currency.Key, currency.Amount, currency.Amount < first.CurrencyNeeded ? CountWithHelpers(currency.Key) : BigDouble.Zero);
        if (before.Currency != known.Currency || before.AtHome >= first.CurrencyNeeded) return;
        if (known.AtHome > before.AtHome) world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.CAME_HOME, known.AtHome.RoundToIntUnsafe(), first.CurrencyNeeded));
        else if (known.WithHelpers > before.WithHelpers) world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.HELPER_BRINGS));
    }

    /// <summary>Of an event without stages.</summary>
    string FindTreasure()
    {
        foreach (var one in events.Values)
            if (one is { Type: TimedEventType.Normal, IsActive: true } && tracks.TryGet(one.Progression, out var track) && track.Rewards is [var first, ..]
                && currencies.Get(track.TargetCurrency).TotalCollected < first.progress)
            {
                var carried = heroes.LocationPlayerOrNone?.Carried(track.TargetCurrency) ?? BigDouble.Zero;
                if (carried != bag.Carried) bag = (carried, Clock.Time);
                return Clock.Time < bag.Since + SecondsToCatchNext ? "" : track.TargetCurrency;
            }

        return "";
    }

    void TellWhoWasPassed()
    {
        var before = standing;
        standing = default;
        if (boards.Values.Find(static board => board.TimedEventModel.IsActive) is not { } board) return;
        standing = (board.PlayerRating, board.PlayerRatingPosition);
        if (standing.Rating > before.Rating && standing.Place < before.Place && board.GetPositionRating(standing.Place) > 0)
            world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.PASSED, Rivals.NameOf(board.GetRival(standing.Place)), standing.Place));
    }

    BigDouble CountWithHelpers(string currency)
    {
        var sum = BigDouble.Zero;
        foreach (var hero in heroes.LocationHeroes)
            if (hero.IsBot) sum += hero.Carried(currency);
        return sum;
    }
}
