using System.ComponentModel;
using System.Diagnostics;
using System.Globalization;
using System.Runtime.InteropServices;

namespace Grellix.Engine;

/// <summary>The program and the machine that it runs on.</summary>
public static class Host
{
    static IClipboard clipboard = new OwnClipboard();

    public const string Product = "Grellix";

    /// <summary>Tells this program from all others, where a service asks for it.</summary>
    public const string Identifier = "grellix";

    /// <summary>Three numbers: "1.4.0".</summary>
    public static string Version { get; } = typeof(Host).Assembly.GetName().Version!.ToString(3);

    /// <summary>"Linux", "Windows" or "macOS".</summary>
    public static string Platform { get; } = OperatingSystem.IsWindows() ? "Windows" : OperatingSystem.IsMacOS() ? "macOS" : "Linux";

    /// <summary>The operating system with its version.</summary>
    public static string System { get; } = RuntimeInformation.OSDescription;

    /// <summary>The machine's model, as far as it tells.</summary>
    public static string Device { get; } = ReadModel() ?? $"{RuntimeInformation.OSArchitecture} computer";

    /// <summary>The language of the machine, in two small letters.</summary>
    public static string Language => CultureInfo.CurrentUICulture is { Name: not "" } culture ? culture.TwoLetterISOLanguageName : "en";

    public static string Clipboard { get => clipboard.Text; set => clipboard.Text = value; }

    /// <summary>The window brings the machine's clipboard. Without one the text stays in the program.</summary>
    public static void UseClipboard(IClipboard machines) => clipboard = machines;

    public static bool IsQuitting => FrameLoop.Nearest.IsQuitting;

    /// <summary>Closes the window after this frame, as if the player did.</summary>
    public static void Quit() => FrameLoop.Nearest.IsQuitting = true;

    /// <summary>Opens a page or a letter in the program that the machine has for it. Only https and mailto are let through.</summary>
    /// <returns>False if it can't be opened.</returns>
    public static async Task<bool> OpenAddress(string address)
    {
        if (!IsOpenable(address, out var uri))
        {
            Log.Warning($"The address '{address}' isn't opened: it is neither https nor mailto");
            return false;
        }

        var what = uri.Scheme == Uri.UriSchemeMailto ? "A letter" : $"The page '{address}'"; // what letters say is nobody else's business
        try
        {
            using var process = Process.Start(new ProcessStartInfo(uri.AbsoluteUri) { UseShellExecute = true });
            if (process is null || OperatingSystem.IsWindows() || !await HasFailed(process)) return true;
            Log.Warning($"{what} can't be opened: the machine has no program for it");
        }
        catch (Exception exception) when (exception is Win32Exception or InvalidOperationException)
        {
            Log.Warning($"{what} can't be opened: {(exception as Win32Exception)?.NativeErrorCode ?? exception.HResult}");
        }

        return false;
    }

    /// <summary>Elsewhere a small program looks for the right one, and says only at its end that there is none. One that goes on has found it.</summary>
    static async Task<bool> HasFailed(Process opener)
    {
        for (var waited = 0; waited < 40 && !opener.HasExited; waited++) await Wait.UnscaledSeconds(0.1f);
        return opener.HasExited && opener.ExitCode != 0;
    }

    internal static bool IsOpenable(string address, out Uri uri) =>
        Uri.TryCreate(address, UriKind.Absolute, out uri!) && (uri.Scheme == Uri.UriSchemeHttps || uri.Scheme == Uri.UriSchemeMailto);

    static string? ReadModel()
    {
        const string path = "/sys/class/dmi/id/product_name";
        try
        {
            return File.Exists(path) && File.ReadAllText(path).Trim() is { Length: > 0 } model ? model : null;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    sealed class OwnClipboard : IClipboard
    {
        public string Text { get; set; } = "";
    }
}

public interface IClipboard
{
    string Text { get; set; }
}
