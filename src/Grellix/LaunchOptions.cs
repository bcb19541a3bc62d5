using System.Globalization;
using System.Numerics;

namespace Grellix;

/// <summary>What the game was started with.</summary>
sealed class LaunchOptions
{
#if DEVELOPERS
    const string ConsoleOption = "\n  --console          lets F1 open the developers' console";
#else
    const string ConsoleOption = "";
#endif

    public static string Help => $"""
        Options:
          -h, --help         shows this
          --data FOLDER      keeps the saved game there, not in {PlayerData.UsualFolder}
          --size 540x960     size of the window
          --scene NAME       opens this place alone, without the game around it
          --link ADDRESS     as if this link had opened the game{ConsoleOption}
          --log              prints all that the game notes, not only errors
          --check            names all mistakes in the content and ends
          --content FOLDER   plays other content: its configs replace the game's, other files are added or replace those of the same name
          --picture FILE     saves a picture of the window and ends
          --frames N         so many frames of 1/60 second before the picture (60)
        """;

    public string Data { get; private set; } = PlayerData.UsualFolder;

    public Vector2? Size { get; private set; }

    public string? Scene { get; private set; }

    public string? Link { get; private set; }

    public string? Content { get; private set; }

    public bool HasConsole { get; private set; }

    public bool HasLog { get; private set; }

    public bool IsCheck { get; private set; }

    public string? Picture { get; private set; }

    public int Frames { get; private set; } = 60;

    /// <summary>Fails with a message for whoever typed them.</summary>
    public static LaunchOptions Read(ReadOnlySpan<string> arguments)
    {
        var options = new LaunchOptions();
        for (var i = 0; i < arguments.Length; i++)
        {
            var name = arguments[i];
            if (name == "--console" && ConsoleOption.Length > 0) options.HasConsole = true;
            else if (name == "--log") options.HasLog = true;
            else if (name == "--check") options.IsCheck = true;
            else if (!Help.Contains($"  {name} ")) throw new FormatException($"There is no option '{name}'");
            else if (i + 1 == arguments.Length) throw new FormatException($"{name} needs a value");
            else options.Set(name, arguments[++i]);
        }

        return options;
    }

    void Set(string name, string value)
    {
        switch (name)
        {
            case "--data": Data = value; break;
            case "--size": Size = SizeOf(value); break;
            case "--scene": Scene = $"scenes/{value}"; break;
            case "--link": Link = value; break;
            case "--content": Content = Directory.Exists(value) ? value : throw new FormatException($"--content: there is no folder '{value}'"); break;
            case "--picture": Picture = value; break;
            case "--frames": Frames = int.TryParse(value, out var frames) && frames > 0 ? frames : throw new FormatException($"--frames: '{value}' is no number of frames"); break;
        }
    }

    static Vector2 SizeOf(string text)
    {
        var parts = text.Split('x');
        if (parts.Length == 2 && Read(parts[0], out var width) && Read(parts[1], out var height)) return new Vector2(width, height);
        throw new FormatException($"--size: '{text}' is no size as 540x960");

        static bool Read(string part, out int pixels) =>
            int.TryParse(part, NumberStyles.None, CultureInfo.InvariantCulture, out pixels) && pixels is >= 100 and <= 16_000;
    }
}
