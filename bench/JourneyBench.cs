using System.Buffers;

namespace Grellix.Bench;

/// <summary>
/// From an empty folder to the last planet, an hour a day, by somebody who does what the line at the top says, and flies when a sky is open. It takes
/// long, so it runs only when it is named: "Journey 20 1 clumsy" are twenty days with that seed. With "keep"
/// the game of each evening is kept as "Day 1" and so on, so that "Obey" can go on from there.
/// </summary>
static class JourneyBench
{
    const int UsualDays = 20, PlanetsOfSky = 3, MostFlights = 4;

    const double SecondsADay = 60 * 60;

    const string LastSky = "Event_Sky_4";

    public static void Run()
    {
        var args = Environment.GetCommandLineArgs();
        var at = Array.FindIndex(args, static arg => arg.Equals("Journey", StringComparison.OrdinalIgnoreCase));
        if (at < 0) return;
        Measure.Repeats = false; // the same would come out
        var days = args.Length > at + 1 ? int.Parse(args[at + 1]) : UsualDays;
        var (minutes, isOver, warnings, left) = (0.0, false, 0, new List<string>());
        WholeGame.Play([.. Enumerable.Repeat(PlayDay, days)], content: "", seed: args.Length > at + 2 ? int.Parse(args[at + 2]) : 1, beginning: new Beginning { IsFirstStart = true }, apart: TimeSpan.FromDays(1));
        Console.WriteLine($"After {minutes:0} minutes these are left: {string.Join(", ", left)}");
        Measure.AtMost(0, warnings, "errors and warnings in the log");
        Measure.AtMost(0, left.Count, "quests that he never got done");
        Measure.AtMost(0, isOver ? 0 : 1, "journeys that end before the last planet");

        void PlayDay(WholeGame game)
        {
            if (isOver) return;
            Console.WriteLine($"\n{Clock.UtcNow:ddd d MMM}");
            var (log, end) = (new LineLog(game, minutes), Clock.Time + SecondsADay);
            SimulatedPlayer player = null!;
            player = new SimulatedPlayer(game) { Obeys = true, IsClumsy = args.Contains("clumsy"), Stretch = ObeyBench.All, Watch = () => log.Look(player) };
            Fly(game);
            player.Play(end - Clock.Time);
            minutes = log.Minutes;
            left = [.. game.Get<QuestsModel>().AllValues.Where(static quest => !quest.IsFinished).Select(static quest => quest.QuestKey)];
            isOver = game.Get<MinigameEventsModel>().TryGet(LastSky, out var last) && last.PlanetsFinished >= PlanetsOfSky;
            foreach (var warning in game.Warnings.Distinct()) Console.WriteLine(warning);
            warnings += game.Warnings.Count();
            if (args.Contains("keep")) Keep(game, $"Day {Math.Round(minutes / 60)}");
            Console.WriteLine($"{log.Prey}\nlongest: {log.Longest.Minutes:0.0} minutes, {log.Longest.Line}; {left.Count} quests left, he {player}");
        }
    }

    static void Keep(WholeGame game, string name)
    {
        var bytes = new ArrayBufferWriter<byte>();
        UdRoot.Serialize(game.App.UserDataService.Root, bytes);
        new KeptGame(Clock.UtcNow, bytes.WrittenSpan.ToArray()).Write(name);
    }

    /// <summary>To the next planets of the sky that is open, as long as his Tickets last.</summary>
    static void Fly(WholeGame game)
    {
        for (var flight = 0; flight < MostFlights && game.Get<LocationsModel>().Current.IsMain && game.Get<MinigameEventsModel>().TryFindActive(out var sky) && sky.PlanetsFinished is var index and < PlanetsOfSky; flight++)
        {
            var planet = sky.Planets[index];
            if (game.Get<CurrenciesModel>().Get(planet.costCurrency).Amount < planet.cost) return;
            Console.WriteLine($"{sky.Key}, planet {index + 1}: {new PlanetPlayer(game) { Skill = "careful" }.Play(index)}");
        }
    }
}
