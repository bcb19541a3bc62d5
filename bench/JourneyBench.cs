namespace Grellix.Bench;

/// <summary>
/// From an empty folder to the last planet, an hour a day, by somebody who does only what the line at the top says. It takes
/// long, so it runs only when it is named: "Journey 12 1 clumsy" are twelve days with that seed. With "keep" the game of each evening is kept as "Day 1"
/// and so on; "Journey 12 1 'Day 3'" goes on from there.
/// </summary>
static class JourneyBench
{
    const int UsualDays = 12, PlanetsOfSky = 3;

    const double SecondsADay = 60 * 60;

    const string LastSky = "Event_Sky_4";

    public static void Run()
    {
        var args = Environment.GetCommandLineArgs();
        var at = Array.FindIndex(args, static arg => arg.Equals("Journey", StringComparison.OrdinalIgnoreCase));
        if (at < 0) return;
        Measure.Repeats = false; // the same would come out
        var days = args.Length > at + 1 ? int.Parse(args[at + 1]) : UsualDays;
        var evening = Array.Find(args, static arg => arg.StartsWith("Day ", StringComparison.Ordinal));
        var (day, minutes, isOver, warnings, left) = (evening is null ? 0 : int.Parse(evening[4..]), 0.0, false, 0, new List<string>());
        var beginning = evening is null ? new Beginning { IsFirstStart = true } : new Beginning(KeptGame.Read(evening));
        WholeGame.Play([.. Enumerable.Repeat(PlayDay, days)], content: "", seed: args.Length > at + 2 ? int.Parse(args[at + 2]) : 1, beginning: beginning, apart: TimeSpan.FromDays(1));
        Measure.AtMost(0, warnings, "errors and warnings in the log");
        Measure.AtMost(0, left.Count, "quests that he never got done");
        Measure.AtMost(0, isOver ? 0 : 1, "journeys that end before the last planet");

        void PlayDay(WholeGame game)
        {
            if (isOver) return;
            Console.WriteLine($"\nDay {++day}");
            var log = new LineLog(game, minutes);
            SimulatedPlayer player = null!;
            player = new SimulatedPlayer(game) { Obeys = true, Rests = true, IsClumsy = args.Contains("clumsy"), Stretch = ObeyBench.All, Watch = () => log.Look(player) };
            player.Play(SecondsADay);
            Console.WriteLine(string.Join("\n", player.Flights));

            minutes = log.Minutes;
            left = [.. game.Get<QuestsModel>().AllValues.Where(static quest => quest is { IsFinished: false, ExcludeInNewUiWin: false }).Select(static quest => quest.QuestKey)];
            isOver = game.Get<MinigameEventsModel>().TryGet(LastSky, out var last) && last.PlanetsFinished >= PlanetsOfSky;
            foreach (var warning in game.Warnings.Distinct()) Console.WriteLine(warning);
            warnings += game.Warnings.Count();
            Console.WriteLine($"{log.Prey}\nlongest: {log.Longest.Minutes:0.0} minutes, {log.Longest.Line}\nleft: {string.Join(", ", left)}\nhe {player}");
            if (args.Contains("keep")) KeptGame.Keep(game.App.UserDataService.Root, $"Day {day}");
        }
    }
}
