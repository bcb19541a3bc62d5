namespace Grellix.Game;

/// <summary>
/// What is caught for an event counts only at home. Until the first reward was reached for the first time, whoever has asked who brings it is led there with his
/// catch. Who knows the event and has caught it in passing is only told so, and goes on with what he does. In each run with stages he hears until then who carries one, and that it has come home.
/// </summary>
public sealed class MultiprogressHomecomingSystem(
    World world, TimedEventsModel events, TimedEventProgressionsModel tracks, TimedEventLeaderboardsModel boards, MultiprogressEventProgressesModel stages,
    CurrenciesModel currencies, HeroesModel heroes, GameData gameData, GuidanceModel guidance, Ways ways, PlayerNavAidSystem arrows) : GameSystem
{
    /// <summary>They come in swarms. Nobody is called away from the others.</summary>
    const double SecondsToCatchNext = 6;

    /// <summary>So long somebody may need to those whom he was shown. What he catches later he meets by chance.</summary>
    const double SecondsToCome = 180;

    (string Currency, BigDouble AtHome, BigDouble WithHelpers) known;
    (BigDouble Carried, double Since) bag;
    (BigDouble Rating, int Place) standing;
    (string Currency, double Until) sought = ("", 0);
    bool isCalled;

    /// <summary>The player has yet to learn whom to catch for the event that runs.</summary>
    public bool IsNew { get; private set; }

    /// <summary>The player was shown who brings a currency, because he has asked for it.</summary>
    public void Seek(string currency) => sought = (currency, Clock.Time + SecondsToCome);

    public override void Wake() => (known, standing, sought, isCalled, IsNew) = (default, default, ("", 0), false, false);

    public override void Update(float dt)
    {
        var wasCalled = isCalled;
        isCalled = guidance.Call == HomeCall.Treasure;
        if (isCalled && !wasCalled) arrows.LeadHome();

        if (gameData.IsPlayingGalaxySkirmora || events.ActiveMultiprogress is not { } timedEvent || !tracks.TryGet(timedEvent.Progression, out var track)
            || stages.GetProgressBySegment(timedEvent.MultiprogressSegment) is not [var first, ..])
        {
            (known, IsNew, ways.Treasure) = (default, false, gameData.IsPlayingGalaxySkirmora ? "" : FindTreasure());
            TellWhoWasPassed();
            return;
        }

        var currency = currencies.Get(track.TargetCurrency);
        IsNew = currency.TotalCollected < first.CurrencyNeeded;
        ways.Treasure = IsNew && HasComeFor(currency.Key) ? currency.Key : "";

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
                var hasCome = HasComeFor(track.TargetCurrency);
                if (one.IsIntroduced && !hasCome && bag.Carried == BigDouble.Zero && carried > BigDouble.Zero)
                    world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.BRING_HOME, LocalizationService.Localize(track.TargetCurrency)));
                if (carried != bag.Carried) bag = (carried, isCalled ? bag.Since : Clock.Time); // who is on his way home catches others in passing
                return !hasCome || Clock.Time < bag.Since + SecondsToCatchNext ? "" : track.TargetCurrency;
            }

        return "";
    }

    /// <summary>He has asked for it, and has caught some. That ends when they are home, or lost.</summary>
    bool HasComeFor(string currency)
    {
        if (sought.Currency != currency) return false;
        if (heroes.LocationPlayerOrNone?.Carried(currency) > BigDouble.Zero) sought.Until = double.PositiveInfinity;
        else if (Clock.Time > sought.Until || double.IsInfinity(sought.Until)) sought = ("", 0);
        return double.IsInfinity(sought.Until);
    }

    void TellWhoWasPassed()
    {
        var before = standing;
        standing = default;
        if (boards.Values.Find(static board => board.TimedEventModel.IsActive) is not { } board) return;
        standing = (board.PlayerRating, board.PlayerRatingPosition);
        if (standing.Rating > before.Rating && standing.Place < before.Place && board.GetPositionRating(standing.Place) is > 0 and var passed && standing.Rating >= passed)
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
