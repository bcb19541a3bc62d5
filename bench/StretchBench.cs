namespace Grellix.Bench;

/// <summary>
/// How the places behind the island are paced: each from its kept game, until something is bought. "Stretch whole" plays them to the
/// end and prints what happens in each minute, "Stretch whole Steps" only one of them. With "impatient" the player pays Gems for all that grows, with "clumsy" he steers badly;
/// with "keep" it also keeps the game with which the next one begins.
/// </summary>
static class StretchBench
{
    static readonly string[] args = Environment.GetCommandLineArgs();

    public static void Run()
    {
        Measure.Repeats = false;
        var named = Stretch.All.Where(static stretch => args.Contains(stretch.Name)).ToList();
        foreach (var stretch in named.Count > 0 ? named : [.. Stretch.All.Skip(args.Contains("keep") ? 0 : 1)])
            WholeGame.Play([game => Play(game, stretch, isWhole: args.Contains("whole"))], content: "", beginning: stretch.After is null ? null : new Beginning(KeptGame.Read(stretch.Name)));
    }

    internal static void Play(WholeGame game, Stretch stretch, bool isWhole)
    {
        Console.WriteLine($"{stretch.Name}:");
        var player = new SimulatedPlayer(game) { Stretch = stretch.Buildings, Rows = stretch.Rows, Currency = stretch.Currency, IsImpatient = args.Contains("impatient"), IsClumsy = args.Contains("clumsy") };
        var (timeline, began) = (new Timeline(game, player, stretch.Currency), Clock.Time);
        var end = began + 60 * (isWhole ? 1.2 * stretch.Most : 2 * stretch.First);
        while (!player.HasEverything && Clock.Time < end && (isWhole || player.Purchases.Count == 0))
        {
            player.Play(isWhole ? 600 : 10);
            if (isWhole) Console.WriteLine($"after {(Clock.Time - began) / 60:0} minutes: {Describe(game, stretch)}, {game.Get<CurrenciesModel>().Get(CurrencyKeys.HardCurrency).Amount:0} Gems; he {player}"); // one wants to see that it goes on
        }

        var (minutes, times) = ((Clock.Time - began) / 60, player.Purchases.ConvertAll(static purchase => purchase.Time / 60));
        if (isWhole) Console.WriteLine($"{timeline}\n{string.Join('\n', timeline.Complaints(stretch.Gap))}");
        foreach (var warning in game.Warnings.Distinct()) Console.WriteLine(warning);
        Measure.AtMost(stretch.First, times.Append(minutes).First(), "minutes until the first purchase");
        Measure.AtMost(0, game.Warnings.Count(), "errors and warnings in the log");
        if (!isWhole) return;
        Measure.AtMost(stretch.Gap, times.Prepend(0).Zip(times.Append(minutes)).Max(static pair => pair.Second - pair.First), "minutes from one purchase to the next");
        Measure.AtMost(stretch.Most, player.HasEverything ? minutes : double.PositiveInfinity, "minutes until everything is bought");
        Measure.AtMost(0, Math.Max(stretch.Least - minutes, 0), "minutes too early");
        if (!args.Contains("keep")) return;
        foreach (var next in Stretch.All.Where(next => next.After == stretch.Name)) KeepBeginning(game, stretch, next);
    }

    /// <summary>As soon as one can go there.</summary>
    internal static void KeepBeginning(WholeGame game, Stretch stretch, Stretch next)
    {
        var (player, gate, began) = (new SimulatedPlayer(game) { Stretch = [.. stretch.Buildings, .. next.Buildings], Rows = stretch.Rows, Currency = stretch.Currency }, game.Get<ConstructionsModel>().Get(next.Gate), Clock.Time);
        if (game.Get<LocationsModel>().Current.Key != gate.Location) Enter(gate.Location);
        while (!(gate.IsActive && player.CanReach(gate.Pos)) && Clock.Time < began + 60 * 60) player.Play(20);
        if (game.Get<LocationsModel>().AllValues.Any(location => location.Key == next.Name))
        {
            RoundWalk.Stand(World.Default.FindBeside(gate)); // there he sails, and comes back to
            Enter(next.Name);
        }

        Console.WriteLine($"The way to {next.Name} is open {(Clock.Time - began) / 60:0} minutes later. {Describe(game, next)}");
        KeptGame.Keep(game.App.UserDataService.Root, next.Name);
    }

    static void Enter(string location)
    {
        World.Default.Execute(new RequestLocationChangeCommand(location));
        for (var i = 0; i < 600; i++) Frame.Turn(PlayedPlace.Step);
    }

    static string Describe(WholeGame game, Stretch stretch)
    {
        var (hero, location) = (game.Get<HeroesModel>().LocationPlayer, game.Get<LocationsModel>().Current);
        return $"level {location.CurrentLevel} and {location.Exp:0} points, catching {hero.CatchingSpeed:0}, load {hero.CargoSize:0}, {game.Get<CurrenciesModel>().Get(stretch.Currency).Amount:0} {stretch.Currency}";
    }
}
