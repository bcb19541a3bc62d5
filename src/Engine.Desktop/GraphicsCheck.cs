using System.Diagnostics;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Grellix.Engine.Desktop;

/// <summary>What this machine draws with.</summary>
public enum Graphics
{
    /// <summary>No screen or no OpenGL 3.3: a window can't be opened.</summary>
    None,

    /// <summary>OpenGL on the processor, where each pixel counts.</summary>
    Software,
    Card,
}

/// <summary>
/// Finds out what the machine draws with. Where a window can't be opened the attempt ends the whole process, so another
/// one makes it: the program itself, started with <see cref="Option"/>.
/// </summary>
public static class GraphicsCheck
{
    public const string Option = "--check-graphics";

    static Graphics found;

    /// <summary>Runs the check in a process of its own, while this one goes on.</summary>
    public static Task<Graphics> Start()
    {
        var program = Environment.ProcessPath!;
        var start = new ProcessStartInfo(program) { RedirectStandardOutput = true, RedirectStandardError = true };
        if (System.IO.Path.GetFileNameWithoutExtension(program) == "dotnet") start.ArgumentList.Add(Environment.GetCommandLineArgs()[0]);
        start.ArgumentList.Add(Option);
        return Ask(start);
    }

    /// <summary>What the other process does. Its exit code is the answer.</summary>
    public static unsafe int Run()
    {
        found = Graphics.Card;
        Raylib.SetTraceLogCallback(&Notice);
        Raylib.SetConfigFlags(ConfigFlags.HiddenWindow);
        Raylib.InitWindow(16, 16, "");
        var isReady = Raylib.IsWindowReady();
        Raylib.CloseWindow();
        return isReady ? (int)found : (int)Graphics.None;
    }

    static async Task<Graphics> Ask(ProcessStartInfo start)
    {
        using var process = Process.Start(start)!;
        await process.WaitForExitAsync().ConfigureAwait(false);
        return process.ExitCode is (int)Graphics.Software or (int)Graphics.Card ? (Graphics)process.ExitCode : Graphics.None;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(System.Runtime.CompilerServices.CallConvCdecl)])]
    static unsafe void Notice(int level, sbyte* format, sbyte* arguments)
    {
        var text = Logging.GetLogMessage((nint)format, (nint)arguments);
        if (!text.Contains("Renderer:")) return;
        foreach (var name in (ReadOnlySpan<string>)["llvmpipe", "softpipe", "swrast", "Software", "SwiftShader", "GDI Generic"])
            if (text.Contains(name, StringComparison.OrdinalIgnoreCase)) found = Graphics.Software;
    }
}
