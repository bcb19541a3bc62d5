/*
 * Starts the built program as a process of its own and checks its exit code and what it writes to
 * the error stream. Start takes away both display variables, so on Linux no window can open, and a
 * temporary folder holds the data.
 */
using System.Diagnostics;

namespace Grellix.Game.Tests;

/// <summary>The program itself, where it can't open a window.</summary>
public sealed class ProgramTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("grellix").FullName;

    public void Dispose() => Directory.Delete(folder, true);

    [Fact]
    public async Task Without_a_screen_it_says_so()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "Other systems always have a screen");
        var (code, message) = await Start("--data", folder);
        Assert.Equal(3, code);
        Assert.Contains("needs a screen", message);
    }

    [Fact]
    public async Task A_data_folder_that_cannot_be_written_is_named()
    {
        // A file stands where the folder should be. On Linux, code 4 instead of 3 also shows that
        // the folder is tried before the screen, which is missing here too.
        var file = Path.Combine(folder, "file");
        await File.WriteAllTextAsync(file, "in the way", TestContext.Current.CancellationToken);
        var (code, message) = await Start("--data", file);
        Assert.Equal(4, code);
        Assert.Contains($"can't be kept in '{file}'", message);
    }

    static async Task<(int Code, string Message)> Start(params string[] arguments)
    {
        // It is built beside this assembly, in the same configuration.
        var program = Path.Combine(AppContext.BaseDirectory.Replace(Path.Combine("tests", "Game.Tests"), Path.Combine("src", "Grellix")), "Grellix.dll");
        var start = new ProcessStartInfo("dotnet", [program, .. arguments]) { RedirectStandardError = true };
        start.Environment.Remove("DISPLAY");
        start.Environment.Remove("WAYLAND_DISPLAY");
        using var process = Process.Start(start)!;
        // Read to the end before waiting: a full pipe would hold up the program, and the wait
        // would not end.
        var message = await process.StandardError.ReadToEndAsync(TestContext.Current.CancellationToken);
        await process.WaitForExitAsync(TestContext.Current.CancellationToken);
        return (process.ExitCode, message);
    }
}
