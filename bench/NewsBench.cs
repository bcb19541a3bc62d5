namespace Grellix.Bench;

/// <summary>Prints what speaks to somebody who goes on with a kept game, or with "New" begins one: "News second/Steps 10 clumsy".</summary>
static class NewsBench
{
    public static void Run()
    {
        var args = Environment.GetCommandLineArgs();
        var at = Array.FindIndex(args, static arg => arg.Equals("News", StringComparison.OrdinalIgnoreCase));
        if (at < 0) return;
        Measure.Repeats = false;
        var minutes = args.Length > at + 2 ? double.Parse(args[at + 2]) : 10;
        WholeGame.Play([game =>
        {
            World.Default.System<CalmSystem>().AwaitSteps();
            var watch = new NewsWatch(game);
            new SimulatedPlayer(game) { Obeys = true, Rests = true, IsClumsy = args.Contains("clumsy"), Stretch = ObeyBench.All, Watch = watch.Look }.Play(minutes * 60);
            foreach (var (time, what) in watch.All) Console.WriteLine($"{time,5:0} {what}");
            Console.WriteLine($"-- {watch.Clashes().Count()} too soon\n{string.Join("\n", watch.Clashes())}");
        }], content: "", beginning: args[at + 1] == "New" ? null : new Beginning(KeptGame.Read(args[at + 1])).With(static data => data.TimedEvents.Lookup.GetOrCreate("Event_Housewarming", out _).DidShowIntroductoryScreen.Value = false));
    }
}
