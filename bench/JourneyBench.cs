namespace Grellix.Bench;

/// <summary>
/// From an empty folder to the last planet of each sky, by somebody who does what the line at the top says, buys what makes the creature better on the way, and looks in at each feast. He plays an hour a
/// day, or until the line only waits for tomorrow; then the game ends, and goes on from what it has saved. It takes long, so it runs only when it is named:
/// "Journey 12 1 clumsy" are twelve days with that seed. With "keep" the game of each evening is kept as "Day 1" and so on; "Journey 12 1 'Day 3'" goes on from there.
/// </summary>
static class JourneyBench
{
    const int UsualDays = 20;

    const double SecondsADay = 60 * 60;

    /// <summary>Seconds of play whose purchases are printed together.</summary>
    const int Block = 600;

    /// <summary>A Friday. Feasts come by the calendar, so it must not depend on today.</summary>
    static readonly DateTime begin = new(2027, 1, 1, 12, 0, 0, DateTimeKind.Utc);

    public static void Run()
    {
        var args = Environment.GetCommandLineArgs();
        var at = Array.FindIndex(args, static arg => arg.Equals("Journey", StringComparison.OrdinalIgnoreCase));
        if (at < 0) return;
        Measure.Repeats = false; // the same would come out
        var days = args.Length > at + 1 ? int.Parse(args[at + 1]) : UsualDays;
        var evening = Array.Find(args, static arg => arg.StartsWith("Day ", StringComparison.Ordinal));
        var kept = evening is null ? null : KeptGame.Read(evening);
        var beginning = kept is null ? new Beginning { IsFirstStart = true, Time = begin } : new Beginning(kept) { Time = kept.Time.AddDays(1).AddSeconds(-SecondsADay) }; // a night lies between
        var (day, minutes, warnings, faults, slow) = (evening is null ? 0 : int.Parse(evening[4..]), 0.0, 0, 0, 0);
        var (left, conquered) = (new List<string> { "everything" }, new HashSet<string>()); // a sky that comes again begins anew
        WholeGame.Play([.. Enumerable.Repeat(PlayDay, days)], content: "", seed: args.Length > at + 2 ? int.Parse(args[at + 2]) : 1, beginning: beginning, apart: TimeSpan.FromDays(1));
        Measure.AtMost(0, warnings, "errors and warnings in the log");
        Measure.AtMost(0, faults, "times something led elsewhere, or another quest stood there without a reason");
        Measure.AtMost(0, slow, ObeyBench.SlowLines);
        Measure.AtMost(0, left.Count, "quests, places, feasts and skies that he never got done");

        void PlayDay(WholeGame game)
        {
            if (left.Count == 0) return;
            Console.WriteLine($"\nDay {++day}");
            var (log, gems, coins) = (new LineLog(game, minutes), new CurrencyLog(game), new CurrencyLog(game, CurrencyKeys.Money));
            SimulatedPlayer player = null!;
            player = new SimulatedPlayer(game) { Obeys = true, TreatsHimself = true, Rests = true, VisitsFeasts = true, IsClumsy = args.Contains("clumsy"), Stretch = ObeyBench.All, Watch = () => log.Look(player) };
            for (var end = Clock.Time + SecondsADay; Clock.Time < end && !log.IsDayOver;) player.Play(60);

            minutes = log.Minutes;
            (warnings, faults, slow) = (warnings + game.Warnings.Count(), faults + log.Faults.Count, slow + log.Slow.Count);
            conquered.UnionWith(game.Get<MinigameEventsModel>().AllValues.Where(static sky => sky.GalaxyConquered).Select(static sky => sky.Key));
            left = [.. LeftIn(game).Except(conquered)];
            Console.WriteLine(string.Join('\n', [.. player.Flights, .. game.Warnings.Distinct(), .. log.Faults, .. log.Slow, log.Prey, $"longest: {log.Longest.Minutes:0.0} minutes, {log.Longest.Line}; nothing to do for {log.Waited:0} minutes", $"left: {string.Join(", ", left)}", $"he {player}", PurchasesOf(player), $"{gems}", $"{coins}"]));
            if (args.Contains("keep")) KeptGame.Keep(game.App.UserDataService.Root, $"Day {day}");
        }
    }

    /// <summary>An evening wants something new in each of its ten minutes.</summary>
    static string PurchasesOf(SimulatedPlayer player) => string.Join('\n', player.Purchases.GroupBy(static purchase => (int)purchase.Time / Block)
        .Select(static block => $"bought from minute {block.Key * Block / 60} on: {string.Join(", ", block.Select(static purchase => $"{purchase.Building} {purchase.Level}"))}"));

    static IEnumerable<string> LeftIn(WholeGame game) =>
    [
        .. game.Get<QuestsModel>().AllValues.Where(static quest => quest is { IsFinished: false, ExcludeInNewUiWin: false }).Select(static quest => quest.QuestKey),
        .. game.Get<TimedEventProgressionsModel>().Values.Where(feast => game.Get<CurrenciesModel>().Get(feast.TargetCurrency).TotalCollected == 0).Select(static feast => feast.EventKey),
        .. game.Get<MinigameEventsModel>().AllValues.Select(static sky => sky.Key),
    ];
}
