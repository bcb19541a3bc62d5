/*
 * Checks that preferences survive a restart, a damaged file, a failed write and a killed process.
 * A restart is played by opening the same folder again, which makes the values come from the file.
 * For the killed process this assembly starts itself with an environment variable set: the module
 * initializer then writes number pairs without end, and the test kills it at a random moment and
 * inspects what is left.
 */
using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Grellix.Engine.Tests;

public sealed class PreferencesTests : IDisposable
{
    /// <summary>
    /// Name of the environment variable that turns a start of this assembly into the writer; its
    /// value is the folder to write to.
    /// </summary>
    const string KilledWriter = "GRELLIX_TEST_WRITE_PREFERENCES";

    readonly string folder = Directory.CreateTempSubdirectory("grellix-test-").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void Values_outlast_the_program_and_keep_their_kind() => OwnThread.Run(() =>
    {
        PlayerData.Open(folder);
        Preferences.Set("whole", 7);
        Preferences.Set("number", float.PositiveInfinity);
        Preferences.Set("text", "ein „Satz“\n");
        Preferences.Set("gone", 1);
        Preferences.Delete("gone");
        Preferences.Set("changed", 1);
        // The same name changes its kind. Asked for as a whole number it must now give the
        // fallback 3, not the earlier 1.
        Preferences.Set("changed", "one");

        PlayerData.Open(folder);
        Assert.Equal((7, float.PositiveInfinity, "ein „Satz“\n"), (Preferences.Get("whole", 0), Preferences.Get("number", 0f), Preferences.Get("text", "")));
        Assert.Equal((3, "one", false), (Preferences.Get("changed", 3), Preferences.Get("changed", ""), Preferences.Has("gone")));
    });

    [Fact]
    public void A_damaged_file_is_set_aside_and_named() => OwnThread.Run(() =>
    {
        using var errors = new LoggedErrors();
        // Text that breaks off, an empty file, and null at three depths: the whole, a group, and a
        // single value. The latter are valid JSON, so a parser alone wouldn't refuse them.
        string[] damaged =
        [
            "{ \"whole\": { \"a\":", "", "null", "{ \"whole\": null }", "{ \"numbers\": null }", "{ \"texts\": null }",
            "{ \"whole\": { \"a\": null } }", "{ \"numbers\": { \"a\": null } }", "{ \"texts\": { \"a\": null } }",
        ];
        foreach (var content in damaged)
        {
            File.WriteAllText(Path.Combine(folder, "preferences.json"), content);
            PlayerData.Open(folder);
            Assert.Equal(3, Preferences.Get("a", 3));
            Assert.Equal(("usual", true), (Preferences.Get("a", "usual"), Preferences.WereLost));
            // Leaves a usable file behind, which is the one in addition to the damaged ones in the
            // count below.
            Preferences.Set("a", 4);
        }

        // Nine damaged files and the current one make ten, which holds only if later ones are set
        // aside under names of their own and don't replace the first.
        Assert.Equal(damaged.Length + 1, Directory.GetFiles(folder, "preferences.json*").Length);
        Assert.Contains("preferences.json.damaged'", errors.All[0]);
    });

    [Fact]
    public void What_cannot_be_written_is_an_input_output_error() => OwnThread.Run(() =>
    {
        var file = Path.Combine(folder, "file");
        File.WriteAllText(file, "");
        Assert.ThrowsAny<IOException>(() => PlayerData.Open(Path.Combine(file, "below")));
        // UnauthorizedAccessException doesn't derive from IOException, so Guard has to translate
        // it for callers that catch just the latter.
        Assert.ThrowsAny<IOException>(() => PlayerData.Guard(() => throw new UnauthorizedAccessException()));

        using var errors = new LoggedErrors();
        PlayerData.Open(folder);
        Directory.CreateDirectory(Path.Combine(folder, "preferences.json.next")); // in the way of the next version
        Preferences.Set("a", 1);
        // The value counts for the running program although it could not be stored, and the
        // failure is logged once.
        Assert.Equal(1, Preferences.Get("a", 0));
        Assert.Single(errors.All);
    });

    [Fact]
    public async Task A_killed_writer_leaves_the_old_or_the_new_values()
    {
        // Four lanes kill 25 writers each. A lane has its own folder, so its writers follow one
        // another and "last" may only grow.
        await Parallel.ForEachAsync(Enumerable.Range(0, 4), new ParallelOptions { MaxDegreeOfParallelism = 4 }, async (lane, _) =>
        {
            var own = Path.Combine(folder, $"{lane}");
            var random = new Random(lane);
            var last = 0;
            for (var i = 0; i < 25; i++)
            {
                using var writer = Process.Start(new ProcessStartInfo(Path.Combine(AppContext.BaseDirectory, "Engine.Tests"))
                {
                    Environment = { [KilledWriter] = own },
                    RedirectStandardOutput = true,
                })!;
                // The writer says this after its first complete pair. Killed before that, it might
                // leave no values at all, and the check for at least 1 would fail without reason.
                Assert.Equal("writing", await writer.StandardOutput.ReadLineAsync(CancellationToken.None));
                // Between 0 and 14 milliseconds, so that the kills hit different moments of a
                // write.
                await Task.Delay(random.Next(15), CancellationToken.None);
                writer.Kill();
                await writer.WaitForExitAsync(CancellationToken.None);
                OwnThread.Run(() => last = Check(own, last));
            }
        });

        static int Check(string folder, int last)
        {
            PlayerData.Open(folder);
            var (first, second, text) = (Preferences.Get("first", 0), Preferences.Get("second", 0), Preferences.Get("text", ""));
            Assert.InRange(second, Math.Max(1, last), first);
            // The writer sets "first" before "second", so a kill between the two leaves, say, 8
            // and 7. Equal or one ahead are the two states allowed.
            Assert.InRange(first, second, second + 1);
            Assert.Equal(5000, text.Length);
            Assert.Empty(Directory.GetFiles(folder, "*.damaged*"));
            return second;
        }
    }

    /// <summary>This assembly is also the program that is killed: it writes until then.</summary>
    [ModuleInitializer]
    internal static void WriteUntilKilled()
    {
        // In an ordinary test run the variable is missing and this returns at once. Otherwise the
        // loop below never ends, so the program gets no further than this initializer.
        if (Environment.GetEnvironmentVariable(KilledWriter) is not { } folder) return;

        PlayerData.Open(folder);
        Preferences.Set("text", new string('x', 5000));
        // Goes on from the stored number, so that values lost by an earlier kill would show as a
        // step back.
        var start = Preferences.Get("second", 0) + 1;
        for (var number = start; ; number++)
        {
            Preferences.Set("first", number);
            Preferences.Set("second", number);
            if (number == start) Console.WriteLine("writing");
        }
    }
}
