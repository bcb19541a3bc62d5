using System.Text.RegularExpressions;

namespace Grellix.Bench;

/// <summary>Prints what the line at the top says, with its minute, and notes what stands too long and whom it sends after.</summary>
/// <param name="game">It listens to this one.</param>
/// <param name="minutesBefore">That were played on earlier days.</param>
/// <param name="currency">What the player saves up.</param>
sealed partial class LineLog(WholeGame game, double minutesBefore = 0, string currency = CurrencyKeys.Money)
{
    /// <summary>So long one goal may stand: in the first hour of a game, and later on.</summary>
    const double LongestLine = 5, LongestLater = 10;

    const double FirstHour = 3600;

    /// <summary>What takes the place of a goal, or of the best animal, for less is no change: somebody rare, or a small purchase.</summary>
    const double ShortBreak = 1;

    /// <summary>Minutes for which another animal may be the best.</summary>
    const int Block = 10;

    readonly GuidanceModel guidance = game.Get<GuidanceModel>();
    readonly GuidanceWatch watch = new(game);
    readonly double start = Clock.Time - minutesBefore * 60;
    readonly Dictionary<(int Block, string Unit), int> hunted = [];
    readonly Dictionary<string, (double Minutes, double Until)> best = [];
    readonly List<string> curve = [];
    readonly Dictionary<string, string> slow = [];
    readonly Dictionary<string, (double Since, double Until)> goals = [];
    readonly CurrencyModel purse = game.Get<CurrenciesModel>().Get(currency);
    readonly HeroesModel heroes = game.Get<HeroesModel>();
    readonly LocationModel main = game.Get<LocationsModel>().Main;
    int flights;
    double fullest;
    BigDouble earned = game.Get<CurrenciesModel>().Get(currency).TotalCollected;
    string last = "", standing = "", bestPrey = "";
    double since = minutesBefore, told = minutesBefore, looked = minutesBefore, doneSince = minutesBefore, drawn = minutesBefore;

    public (double Minutes, string Line) Longest { get; private set; }

    /// <summary>The goals that stood longer than they may.</summary>
    public IReadOnlyCollection<string> Slow => slow.Values;

    /// <summary>So many minutes there was nothing left to do but hunt.</summary>
    public double Waited { get; private set; }

    /// <summary>Nor will there be anything else today.</summary>
    public bool IsDayOver { get; private set; }

    /// <summary>For each minute what he has earned in it, what a film would pay, what he has at its end, how full his load was at most, his star's level, and for what he saves up. A good curve always has a wish that is one to three hunts away.</summary>
    public string Curve => string.Join('\n', curve);

    public List<string> Faults => watch.Faults;

    public double Minutes => (Clock.Time - start) / 60;

    /// <summary>Whom the line has named most in each ten minutes, and for which share of them.</summary>
    public string Prey => string.Join(", ", hunted.GroupBy(static pair => pair.Key.Block).OrderBy(static block => block.Key)
        .Select(static block => (block.Key, Best: block.MaxBy(static pair => pair.Value), Sum: block.Sum(static pair => pair.Value)))
        .Select(static block => $"{block.Key * Block}: {block.Best.Key.Unit} {100 * block.Best.Value / block.Sum} %"));

    /// <summary>The animal that paid best for the longest time before another one did, also while he waited, bought something or did a quest.</summary>
    public (double Minutes, string Unit) LongestPrey { get; private set; } = (0, "");

    /// <summary>Called twice a second.</summary>
    public void Look(SimulatedPlayer player)
    {
        watch.Look();
        if (heroes.LocationPlayerOrNone is { } hero) fullest = Math.Max(fullest, (hero.CurrentCargo / hero.CargoSize).ToDoubleUnsafe());
        if (Minutes >= drawn + 1)
        {
            curve.Add($"{Minutes,3:0} | {(purse.TotalCollected - earned).ToDoubleUnsafe(),6:0} | {purse.Gps.ToDoubleUnsafe(),6:0} | {purse.Amount.ToDoubleUnsafe(),7:0} | {100 * fullest,3:0} % | {main.CurrentLevel + (main.Exp / main.CurrentLevelExp).ToDoubleUnsafe(),4:0.0} | {guidance.Own?.Target,6:0} {guidance.Own}");
            (earned, drawn, fullest) = (purse.TotalCollected, Minutes, 0);
        }

        var line = QuestReworkToastWidget.GlobalKey.Current is { } toast ? $"{toast.Title} | {toast.Detail}" : "";
        var (text, now) = ($"{Numbers().Replace(line, "#")} {guidance.Target?.Key}", Minutes);
        var title = $"{Times().Replace(QuestReworkToastWidget.GlobalKey.Current?.Title ?? "", "#")} {guidance.Own?.Saving?.Level} {(guidance.Own is { Hint.Key: StepTexts.FOR } feast ? feast.Target : null)}".TrimEnd(); // the next level of the same building is another goal, and so is the next reward of a feast
        if (guidance.Own?.Place is { Unit: { Length: > 0 } unit }) hunted[((int)now / Block, unit)] = hunted.GetValueOrDefault(((int)now / Block, unit)) + 1;
        if (guidance.Own is { Kind: StepKind.Earn or StepKind.Wait, Place.Unit: { Length: > 0 } prey }) bestPrey = prey;
        if (bestPrey.Length > 0 && flights == player.Flights.Count)
        {
            var before = best.GetValueOrDefault(bestPrey);
            var minutes = (looked - before.Until < ShortBreak ? before.Minutes : 0) + now - looked;
            best[bestPrey] = (minutes, now);
            if (minutes > LongestPrey.Minutes) LongestPrey = (minutes, bestPrey);
        }

        flights = player.Flights.Count; // all of a flight passes between two looks, and nobody hunts the same animals there
        if (player.IsAtFeast) (since, told) = (since + now - looked, told + now - looked); // the line waits
        if (guidance.Next is { Kind: StepKind.Sky, Hint.Key: StepTexts.UNTIL_THEN }) // all is done and bought, and he has to wait for a comet or for tomorrow
        {
            Waited += now - looked;
            Forget();
        }

        var isDone = guidance.Own is { Kind: StepKind.Sky, Hint.Key: StepTexts.UNTIL_THEN, Task.Key: not StepTexts.COMETS }; // also while he sells what he has caught until then
        if (!isDone) doneSince = now;
        IsDayOver = isDone && now > doneSince + LongestLine;
        looked = now;
        if (text != last) Console.WriteLine($"{now,6:0.0} {game.Get<CurrenciesModel>().Get(CurrencyKeys.Money).TotalCollected.ToDoubleUnsafe(),7:0} {line} -> {guidance.Target?.Key}   [{guidance.Next}]");
        last = text;
        var isInterrupted = guidance.Next != guidance.Own || guidance.Guest.Length > 0; // by a wound, a full load, somebody rare
        if (!isInterrupted && title != standing)
        {
            standing = title;
            since = goals.TryGetValue(title, out var before) && now < before.Until + ShortBreak ? before.Since : now;
            told = Math.Max(told, since);
        }

        goals[standing] = (since, now);
        if (now - since > Longest.Minutes) Longest = (now - since, standing);
        if (now - since > (game.Data.Playtime.Seconds.Value < FirstHour ? LongestLine : LongestLater)) slow[standing] = $"Stands for {now - since:0.0} minutes from minute {since:0.0} on: {standing}";
        if (now > told + LongestLine)
        {
            told = now;
            Console.WriteLine($"{now,6:0.0}         ... still: {player}");
        }

        void Forget()
        {
            goals.Clear();
            (since, told) = (now, now);
        }
    }

    [GeneratedRegex(@"[\d,.\u00a0]+(K| min| s)?\b")]
    private static partial Regex Numbers();

    /// <summary>What only waits counts down.</summary>
    [GeneratedRegex(@"[\d,.\u00a0]+ (min|s|h)\b")]
    private static partial Regex Times();
}
