using System.Diagnostics;

namespace Grellix.Playtest;

/// <summary>A screen that nobody sees, with a window manager: minimising, focus and closing need one.</summary>
sealed class VirtualScreen : IDisposable
{
    readonly Process screen, manager;

    public VirtualScreen()
    {
        // Held keys don't repeat themselves: how often they did would depend on the speed of the machine.
        screen = Start("Xvfb", "-displayfd", "1", "-screen", "0", "1920x1920x24", "-r", "-nolisten", "tcp");
        Name = $":{screen.StandardOutput.ReadLine()}";
        if (Name == ":") throw new InvalidOperationException("The virtual screen doesn't start");
        manager = Start("openbox", "--sm-disable");
        AppDomain.CurrentDomain.ProcessExit += OnExit;
    }

    /// <summary>What programs find it by, in DISPLAY.</summary>
    public string Name { get; }

    public void Dispose()
    {
        AppDomain.CurrentDomain.ProcessExit -= OnExit;
        foreach (var process in (Process[])[manager, screen])
        {
            process.Kill();
            process.WaitForExit();
            process.Dispose();
        }
    }

    void OnExit(object? sender, EventArgs e) => Dispose();

    Process Start(string program, params ReadOnlySpan<string> arguments)
    {
        var start = new ProcessStartInfo(program, arguments.ToArray()) { RedirectStandardOutput = true, RedirectStandardError = true };
        if (Name is not null) start.Environment["DISPLAY"] = Name;
        var process = Process.Start(start)!;
        process.ErrorDataReceived += static (_, _) => { }; // read, so that it never waits for a reader
        process.BeginErrorReadLine();
        return process;
    }
}
