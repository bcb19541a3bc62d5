/*
 * Lets a simulated player follow the line at the top and reports whatever is new to him, as it
 * comes and summed up at the end. The player calls Look while he plays, and Look passes the moment
 * on to the watch, the line's log, Finds and Words. Each of them gathers its own list, and Run
 * prints these once the time is over. Without its name among the arguments it does nothing.
 */
using System.Globalization;

namespace Grellix.Bench;

/// <summary>Prints what speaks to somebody who goes on with a kept game, and what the line says meanwhile: "News second/Steps 10 clumsy", or "slow" if he looks only now and then, or "night" if he comes back in the next evening. "New" begins a game, "Old" goes on with one of years ago.</summary>
static class NewsBench
{
    public static void Run()
    {
        var args = Environment.GetCommandLineArgs();
        var at = Array.FindIndex(args, static arg => arg.Equals("News", StringComparison.OrdinalIgnoreCase));
        if (at < 0) return;
        Measure.Repeats = false;
        // Read by position, so the minutes have to be given before words such as clumsy or slow.
        var minutes = args.Length > at + 2 ? double.Parse(args[at + 2]) : 10;
        // Stays null for New and Old, which take their beginning from flags instead of a kept
        // game.
        var kept = args[at + 1] is "New" or "Old" ? null : KeptGame.Read(args[at + 1]);
        if (args.Contains("night")) kept = kept! with { Time = kept.Time.AddHours(20) };
        WholeGame.Play([game =>
        {
            World.Default.System<CalmSystem>().AwaitSteps();
            var (watch, line, said) = (new NewsWatch(game), new LineLog(game), 0);
            var (finds, words, start) = (new Finds(game), new Words(game), Clock.Time);
            // Declared before it is made, because Look uses the player and is itself handed to his
            // initializer.
            SimulatedPlayer player = null!;
            player = new SimulatedPlayer(game) { Obeys = true, Rests = true, IsClumsy = args.Contains("clumsy"), SecondsPerLook = args.Contains("slow") ? 6 : 0, Stretch = ObeyBench.All, Watch = Look };
            player.Play(minutes * 60);
            Console.WriteLine($"-- {watch.Clashes().Count()} too soon\n{string.Join("\n", watch.Clashes())}\n-- {line.Faults.Count} times the line led nowhere or elsewhere\n{string.Join("\n", line.Faults)}");
            // Lines at 61, 70 and 130 seconds fall into minutes 1, 1 and 2, so the most is 2. The
            // 0 is there for a game without any line, where Max would have nothing to compare.
            Console.WriteLine($"-- {words.All.Count} lines over the place, most in a minute: {words.All.CountBy(static one => (int)one.Time / 60).Select(static minute => minute.Value).Append(0).Max()}");
            Console.WriteLine("-- new in each five minutes");
            // Something at 437 seconds falls into group 1 and is printed under 5. Five minutes
            // without news get no row.
            foreach (var five in watch.All.Concat(finds.All).OrderBy(static one => one.Time).GroupBy(static one => (int)one.Time / 300)) Console.WriteLine($"{five.Key * 5,3}: {five.Count()} | {string.Join(", ", five.Select(static one => $"{one.Time / 60:0.0} {one.What}"))}");

            void Look()
            {
                watch.Look();
                line.Look(player);
                finds.Look(Clock.Time - start);
                words.Look(Clock.Time - start);
                // Counts what is already printed, so that each look prints only what the watch has
                // added since.
                for (; said < watch.All.Count; said++) Console.WriteLine($"{watch.All[said].Time / 60,6:0.0} *** {watch.All[said].What}");
            }
        }], content: "", beginning: args[at + 1] == "New" ? new Beginning { IsFirstStart = true } : args[at + 1] == "Old" ? new Beginning { IsFirstStart = true, IsOldGame = true } : new Beginning(kept).With(static data => data.TimedEvents.Lookup.GetOrCreate("Event_Housewarming", out _).DidShowIntroductoryScreen.Value = false));
    }

    /// <summary>Lines over the place, as he reads them. Many are never shown.</summary>
    sealed class Words
    {
        /// <summary>
        /// In seconds of the game's clock. What hasn't been found on the screen by then is dropped
        /// and not counted.
        /// </summary>
        const double SecondsToWait = 30;

        readonly List<(string Text, double Time)> waiting = [];

        public Words(WholeGame game) => World.Default.Events<UINotificationMessageEventData>().Subscribe(game.Lifetime, messages =>
        {
            // Localized and filled in at once, as Look can find a message on the screen only by
            // its finished text.
            foreach (var message in messages) waiting.Add((string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize(message.messageKey), message.messageArgs ?? []), Clock.Time));
        });

        public List<(double Time, string Text)> All { get; } = [];

        public void Look(double time)
        {
            waiting.RemoveAll(static one => Clock.Time > one.Time + SecondsToWait);
            // If none of them is on the screen, Find gives a default pair whose text is null, and
            // the pattern ends the look. At most one line is noted in each look, and others wait
            // for the next.
            if (waiting.Find(static one => ScreenLayers.Find(one.Text) is not null) is not { Text: { } text }) return;
            // Takes out all with the same words, so a message sent twice while it waited counts
            // once. Sent again later, it counts anew.
            waiting.RemoveAll(one => one.Text == text);
            All.Add((time, text));
            Console.WriteLine($"{time / 60,6:0.0}  “{text}”");
        }
    }

    /// <summary>What he comes upon by himself: buildings that he opens, and kinds of money.</summary>
    sealed class Finds(WholeGame game)
    {
        /// <summary>
        /// Filled when the object is made, so what a kept game already has is no find. It has to be
        /// made before the player starts.
        /// </summary>
        readonly HashSet<string> known = [.. Find(game)];

        public List<(double Time, string What)> All { get; } = [];

        public void Look(double time)
        {
            // Add gives false for what is known, so each thing is noted only at the first look
            // that meets it.
            foreach (var one in Find(game))
                if (known.Add(one)) All.Add((time, one));
        }

        /// <summary>
        /// The words in front keep a building and a currency with the same key apart in the set.
        /// </summary>
        static IEnumerable<string> Find(WholeGame game) =>
        [
            .. game.Get<ConstructionsModel>().AllValues.Where(static building => building is { Lvl: > 0, CanBeUpgraded: true }).Select(static building => $"building {building.Key}"),
            .. game.Get<CurrenciesModel>().AllValues.Where(static currency => currency is { IsKnown: true, IsQuestCategory: false }).Select(static currency => $"money {currency.Key}"),
        ];
    }
}
