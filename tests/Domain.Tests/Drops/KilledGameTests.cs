/*
 * Kills a running game again and again and checks that its saved rewards still add up. The
 * assembly plays both parts: with the environment variable set, its module initializer becomes a
 * game that claims and opens rewards without end, and without it the initializer returns and the
 * tests run. The two processes talk through two lines of standard output, first the loaded counts
 * and then "claimed". The test reads both, kills the game a moment later and starts the next one
 * on the same folder.
 */
using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Grellix.Domain.Tests;

public sealed class KilledGameTests : IDisposable
{
    const string KilledClaimer = "GRELLIX_TEST_CLAIM";

    readonly string folder = Directory.CreateTempSubdirectory("grellix-test-").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    [Trait("Pace", "slow")]
    public async Task A_killed_game_has_each_reward_still_to_claim_or_waiting_or_granted()
    {
        await Parallel.ForEachAsync(Enumerable.Range(0, 4), new ParallelOptions { MaxDegreeOfParallelism = 4 }, async (lane, _) =>
        {
            // Each lane has its own folder and seed, so the lanes run side by side while the 25
            // rounds of one lane build on the same save.
            var random = new Random(lane);
            var lastClaimed = 0;
            for (var i = 0; i < 25; i++)
            {
                using var claimer = Process.Start(new ProcessStartInfo(Path.Combine(AppContext.BaseDirectory, "Domain.Tests"))
                {
                    Environment = { [KilledClaimer] = Path.Combine(folder, $"{lane}") },
                    RedirectStandardOutput = true,
                })!;
                var loaded = (await claimer.StandardOutput.ReadLineAsync(CancellationToken.None))!.Split(' ').Select(int.Parse).ToArray();
                // The counts come as claimed, waiting, granted. "7 2 5" passes, since 7 = 2 + 5,
                // while "7 2 4" would mean a lost reward and "7 3 5" a doubled one.
                Assert.True(loaded is [var claimed, var waiting, var granted] && claimed == waiting + granted && claimed >= lastClaimed, string.Join(' ', loaded));
                await claimer.StandardOutput.ReadLineAsync(CancellationToken.None);
                await Task.Delay(random.Next(20), CancellationToken.None);
                claimer.Kill();
                // The next round opens the same folder, so the killed process has to be gone
                // first.
                await claimer.WaitForExitAsync(CancellationToken.None);
                // The "claimed" line has been read, so one more claim was complete before the
                // kill. After loading 7, the next game must load at least 8.
                lastClaimed = loaded[0] + 1;
            }
        });
    }

    /// <summary>This assembly is also the program that is killed. It tells what it has loaded, and when it has claimed its first reward.</summary>
    [ModuleInitializer]
    internal static void ClaimUntilKilled()
    {
        // A module initializer runs before other code of the assembly. In the killed game it
        // doesn't return, so no tests start there.
        if (Environment.GetEnvironmentVariable(KilledClaimer) is not { } folder) return;

        using var taken = Frame.TakeThread();
        using var lifetime = new LifetimeController();
        PlayerData.Open(folder);
        var service = new UserDataService<ClaimsData>(lifetime.Lifetime, new Analytics(), static args => new ClaimsData(args), new FolderCloudSaves());
        service.LoadOrCreateUserData().TurnFrames();
        var data = service.UserData.Value;
        var app = App.Current = new App("TEST");
        app.SetUserDataService(service);
        app.RegisterCommandHandler(typeof(ClaimCommand), new ClaimCommandHandler(data));
        app.RegisterCommandHandler(typeof(QueueDropCommand), new QueueDropCommandHandler(data.Drops));
        app.RegisterCommandHandler(typeof(GrantCommand), new GrantCommandHandler(data));
        app.RegisterCommandHandler(typeof(OpenDropCommand), new OpenDropCommandHandler(data.Drops, World.Default)
        {
            Kinds = new DropKinds([DropKind.Of("coin", (CardDropDef _) => new BuildDropCommand(), drop => new GrantCommand(drop))]),
        });

        // The test reads these by position, and they have to be written before the first claim
        // changes them.
        Console.WriteLine($"{data.Claimed.Value} {data.Drops.Dict.Count} {data.Granted.Value}");
        for (var i = 0; ; i++)
        {
            app.FlowContext.Execute(new ClaimCommand());
            if (i == 0) Console.WriteLine("claimed");
            // Three claims pile up before the queue is emptied, so a kill can hit while rewards
            // wait as well as while they are being granted.
            if (i % 3 == 2)
                while (!data.Drops.IsEmpty)
                    app.FlowContext.Execute(new OpenDropCommand(data.Drops.First.Guid));
        }
    }

    sealed class ClaimsData : UdObject
    {
        public readonly UdValue<int> Claimed;
        public readonly UdValue<int> Granted;
        public readonly UdDropRepo Drops;

        public ClaimsData(UdArgs args) : base(args)
        {
            Claimed = Child("claimed");
            Granted = Child("granted");
            Drops = new(Child("drops"));
        }
    }

    readonly record struct ClaimCommand : ICommand;

    sealed class ClaimCommandHandler(ClaimsData data) : ICommandHandler<ClaimCommand>
    {
        public void Execute(CommandContext context, ClaimCommand command)
        {
            // Counting and queueing belong to one command, so that a kill can't save one without
            // the other. The sum that the test checks rests on this.
            data.Claimed.Value++;
            context.Execute(new QueueDropCommand(Drop.Int("coin", "coin", 1), DropSourceType.InGame, "test", "test", false, ScreenType.NoScreen));
        }
    }

    readonly record struct GrantCommand(Drop Drop) : ICommand;

    sealed class GrantCommandHandler(ClaimsData data) : ICommandHandler<GrantCommand>
    {
        public void Execute(CommandContext context, GrantCommand command) => data.Granted.Value += command.Drop.IntAmount;
    }
}
