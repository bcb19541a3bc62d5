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
public static partial class GraphicsCheck
{
    public const string Option = "--check-graphics";

    const string NoteFile = "graphics";

    /// <summary>So many threads draw a window nearly as fast as eight, which cost a tenth more.</summary>
    const int DrawingThreads = 4;

    static Graphics found;

    /// <summary>What the window drew with last time on this screen. Without such a note another process finds it out, which takes a while.</summary>
    /// <remarks>The note is back when the window is open. If that ends the process, the next start asks again.</remarks>
    public static Task<Graphics> Find()
    {
        var file = PlayerData.PathOf(NoteFile);
        var note = File.Exists(file) ? File.ReadAllText(file) : "";
        File.Delete(file);
        foreach (var graphics in (ReadOnlySpan<Graphics>)[Graphics.Card, Graphics.Software])
            if (note == NoteOf(graphics)) return Task.FromResult(graphics);
        return Start();
    }

    /// <summary>The window is open.</summary>
    public static void Remember()
    {
        try
        {
            File.WriteAllText(PlayerData.PathOf(NoteFile), NoteOf(found));
        }
        catch (IOException)
        {
            // the disk is full: the next start asks again
        }
    }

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
    public static int Run()
    {
        Raylib.SetConfigFlags(ConfigFlags.HiddenWindow);
        OpenWindow(16, 16, "");
        var isReady = Raylib.IsWindowReady();
        Raylib.CloseWindow();
        return isReady ? (int)found : (int)Graphics.None;
    }

    /// <summary>Before a window is opened without a graphics card.</summary>
    internal static void SpareProcessors()
    {
        if (OperatingSystem.IsLinux() && Environment.ProcessorCount > DrawingThreads) _ = SetVariable("LP_NUM_THREADS", $"{DrawingThreads}", 0);
    }

    /// <summary>Notices meanwhile what it draws with.</summary>
    internal static unsafe void OpenWindow(int width, int height, string title)
    {
        found = Graphics.Card;
        Raylib.SetTraceLogCallback(&Notice);
        Raylib.InitWindow(width, height, title);
        Raylib.SetTraceLogCallback(null);
    }

    static string NoteOf(Graphics graphics) => $"{graphics} {Environment.GetEnvironmentVariable("WAYLAND_DISPLAY")} {Environment.GetEnvironmentVariable("DISPLAY")}";

    /// <summary>.NET would change only its own copy of the environment.</summary>
    [LibraryImport("libc", EntryPoint = "setenv", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int SetVariable(string name, string value, int replaces);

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
