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
    public static bool OpenAddress(string address)
    {
        if (!IsOpenable(address, out var uri))
        {
            Log.Warning($"The address '{address}' isn't opened: it is neither https nor mailto");
            return false;
        }

        try
        {
            using var process = Process.Start(new ProcessStartInfo(uri.AbsoluteUri) { UseShellExecute = true });
            return true;
        }
        catch (Exception exception) when (exception is Win32Exception or InvalidOperationException)
        {
            Log.Warning($"The address '{address}' can't be opened: {exception.Message}");
            return false;
        }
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
