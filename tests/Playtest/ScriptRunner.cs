/*
 * Checks a script's lines, then plays it by starting this same program again as a child process
 * with the play option. Run calls PlayOnce, which starts one process after another through Play:
 * as long as a process leaves progress in the folder, the next one goes on from there. Whatever
 * goes wrong is passed up as text, and null means success. A script to be played twice must also
 * give the same pictures both times.
 */
using System.ComponentModel;
using System.Diagnostics;

namespace Grellix.Playtest;

/// <summary>Plays one script on a screen of its own. Each start of the game is a process, so that it can be killed, too.</summary>
sealed class ScriptRunner(ScriptFile script, string folder, bool isShown)
{
    public const string PlayOption = "--run";

    static readonly TimeSpan longestRun = TimeSpan.FromMinutes(10); // of the processor's time: the clock's says little on a busy machine
    static readonly TimeSpan longestWait = TimeSpan.FromHours(1);

    /// <summary>What went wrong, or nothing.</summary>
    public string? Run()
    {
        if (ScriptPlayer.FindMistake(script) is { } line) return $"{script.File}:{line + 1}: {script.Lines[line]}\n  No command has this form; --help shows them all";
        if (PlayOnce(folder) is { } failure) return failure;
        if (!script.IsPlayedTwice) return null;

        // Lies inside the first folder, which PlayOnce empties, so the second play has to come
        // after the first. GetFiles doesn't look into subfolders, so these pictures aren't taken
        // for the first ones.
        var again = Path.Combine(folder, "again");
        if (PlayOnce(again) is { } other) return other;
        foreach (var picture in Directory.GetFiles(folder, "*.png"))
        {
            var second = Path.Combine(again, Path.GetFileName(picture));
            if (!File.ReadAllBytes(picture).AsSpan().SequenceEqual(File.ReadAllBytes(second))) return $"{script.File}, played twice: {picture} and {second} differ";
        }

        Directory.Delete(again, true);
        return null;
    }

    string? PlayOnce(string folder)
    {
        if (Directory.Exists(folder)) Directory.Delete(folder, true);
        Directory.CreateDirectory(folder);
        using var screen = isShown ? null : new VirtualScreen();
        var progress = Progress.AtStart(script);
        while (progress is not null)
        {
            var (code, output) = Play(folder, progress, screen?.Name);
            progress = Progress.Take(folder);
            // The exit code counts only when no progress was left. With progress, even a process
            // that ended with another code than 0 is followed by the next.
            if (progress is null && code != 0) return output.Length > 0 ? output : $"{script.File}: the game ended with code {code}";
        }

        return null;
    }

    (int Code, string Output) Play(string folder, Progress from, string? screen)
    {
        var start = new ProcessStartInfo(Environment.ProcessPath!) { RedirectStandardOutput = true, RedirectStandardError = true };
        // Under the dotnet host the process path is the host's, so the program's assembly has to
        // be its first argument.
        if (Path.GetFileNameWithoutExtension(Environment.ProcessPath) == "dotnet") start.ArgumentList.Add(Environment.GetCommandLineArgs()[0]);
        foreach (var argument in (ReadOnlySpan<string>)[PlayOption, script.File, folder, $"{from}", isShown ? "shown" : "hidden"]) start.ArgumentList.Add(argument);
        if (screen is not null) start.Environment["DISPLAY"] = screen;

        using var game = Process.Start(start)!;
        void End(object? sender, EventArgs e) => game.Kill();
        AppDomain.CurrentDomain.ProcessExit += End;
        // Both streams are read while the game runs. Otherwise a full pipe would block its
        // writing, and it would never end.
        var output = game.StandardOutput.ReadToEndAsync();
        var errors = game.StandardError.ReadToEndAsync();
        var hasEnded = HasEnded(game);
        if (!hasEnded) game.Kill();
        game.WaitForExit();
        AppDomain.CurrentDomain.ProcessExit -= End;
        var text = output.Result.TrimEnd();
        if (!hasEnded) return (1, $"{script.File}: not at its end after {longestRun.TotalMinutes} minutes\n{text}");
        return (game.ExitCode, text.Length > 0 ? text : errors.Result.TrimEnd());
    }

    static bool HasEnded(Process game)
    {
        var watch = Stopwatch.StartNew();
        while (!game.WaitForExit(TimeSpan.FromSeconds(1)))
        {
            try
            {
                game.Refresh();
                // Processor time adds up over all threads: two busy ones reach ten minutes in
                // five. A game that hangs without working is caught by the clock.
                if (game.TotalProcessorTime > longestRun || watch.Elapsed > longestWait) return false;
            }
            catch (Exception exception) when (exception is InvalidOperationException or Win32Exception) { } // it has ended just now
        }

        return true;
    }
}
