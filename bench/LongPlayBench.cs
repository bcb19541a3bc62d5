/*
 * Repeats everyday doings in one running game and checks how much managed memory each leaves
 * behind per round. Measure hands them one after the other to AtMost, which runs the rounds,
 * compares the heap before and after, and passes the result to the shared Measure class for the
 * report. They share one world, so each starts from what the one before has left.
 */
namespace Grellix.Bench;

/// <summary>What is repeated for hours must leave nothing behind.</summary>
static class LongPlayBench
{
    const int Rounds = 25;

    public static void Run() => WholeGame.Play([Measure], content: "");

    static void Measure(WholeGame game)
    {
        var navigator = game.App.Navigator!;
        AtMost(200, "a visit to the place", static _ =>
        {
            Scenes.Load("scenes/Main").Done();
            Turn(4);
        });
        AtMost(1000, "a trip round all places", _ =>
        {
            foreach (var way in (string[])["portal_door", "caves_portal", "winter_sledge"])
            {
                World.Default.InitiateFlow(new UseTeleportFlow(game.Get<TeleportsModel>().Get(way))).Forget();
                Turn(130);
            }

            World.Default.Execute(new RequestLocationChangeCommand("Lagoon"));
            Turn(2);
            World.Default.Execute(new RequestLocationChangeCommand("Main"));
            Turn(2);
        }, rounds: 15);
        AtMost(200, "a page that opens and closes", _ =>
        {
            NavigatorRoutes.PushFadeOut(navigator, 0, 0).Forget();
            Turn(2);
            navigator.Pop();
            Turn(2);
        });
        AtMost(200, "another language", static round =>
        {
            LocalizationService.SelectedLang = LocalizationService.Languages[round % LocalizationService.Languages.Count];
            Turn(2);
        });
        AtMost(200, "ten seconds in which nobody plays", static _ => Turn(600));
    }

    /// <summary>The least of up to eight: something may still happen for the first time, and lists grow in steps. What really stays behind does so each time.</summary>
    static void AtMost(double limit, string what, Action<int> round, int rounds = Rounds)
    {
        // Rounds that don't count, so that what is made once and then kept is there before the
        // first measurement.
        for (var i = 0; i < rounds; i++) round(i);
        var least = long.MaxValue;
        // The first turn within the limit ends it: at 200 bytes and 25 rounds that is 5000 bytes
        // in all. To miss, all eight turns have to be above it.
        for (var turn = 0; turn < 8 && least > limit * rounds; turn++)
        {
            var before = GC.GetTotalMemory(true);
            for (var i = 0; i < rounds; i++) round(i);
            least = Math.Min(least, GC.GetTotalMemory(true) - before);
        }

        // Named with its namespace, because Measure alone is the method above.
        Bench.Measure.AtMost(limit, (double)least / rounds, $"bytes that {what} leaves behind");
    }

    static void Turn(int frames)
    {
        for (; frames > 0; frames--) Frame.Turn(PlayedPlace.Step);
    }
}
