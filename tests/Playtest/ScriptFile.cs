using System.Numerics;
using Grellix.Tests;

namespace Grellix.Playtest;

/// <summary>A text file with one command a line. What comes first says how the game is started, the rest is played.</summary>
sealed class ScriptFile
{
    static readonly (Words Words, Action<ScriptFile, string[]> Set)[] settings =
    [
        (new("seed NUMBER"), static (script, words) => script.Seed = (int)Words.Number(words[0])),
        (new("size WIDTHxHEIGHT"), static (script, words) => script.Size = Words.Size($"{words[0]}x{words[1]}")),
        (new("content FOLDER"), static (script, words) => script.Content = System.IO.Path.Combine(Assets.HomeFolder, "..", words[0])),
        (new("link ADDRESS"), static (script, words) => script.Link = words[0]),
        (new("listen"), static (script, _) => script.HasSound = true),
        (new("console"), static (script, _) => script.HasConsole = true),
        (new("from PLACE"), static (script, words) => script.Beginning = new(KeptGame.Read(words[0]))),
        (new("old game"), static (script, _) => script.Beginning.IsOldGame = true),
        (new("first start"), static (script, _) => script.Beginning.IsFirstStart = true),
        (new("with upgrade UPGRADE at level NUMBER"), static (script, words) => script.Beginning.WithUpgrade(words[0], (int)Words.Number(words[1]))),
        (new("with BUILDING at level NUMBER"), static (script, words) => script.Beginning.With(words[0], (int)Words.Number(words[1]))),
        (new("with NUMBER CURRENCY"), static (script, words) => script.Beginning.Owning(Words.Number(words[0]), words[1])),
        (new("after NUMBER minutes"), static (script, words) => script.Beginning.Played((int)Words.Number(words[0]))),
        (new("after QUEST"), static (script, words) => script.Beginning.After(words[0])),
        (new("twice"), static (script, _) => script.IsPlayedTwice = true),
    ];

    ScriptFile(string file)
    {
        File = file;
        Name = System.IO.Path.GetFileNameWithoutExtension(file);
        Lines = [.. System.IO.File.ReadLines(file).Select(static line => line.Trim())];
        while (Start < Lines.Length && (IsEmpty(Lines[Start]) || TrySet(Lines[Start]))) Start++;
    }

    public string File { get; }

    public string Name { get; }

    public string[] Lines { get; }

    /// <summary>The first line that is played.</summary>
    public int Start { get; }

    /// <summary>The game with which it begins.</summary>
    public Beginning Beginning { get; private set; } = new();

    public int Seed { get; private set; } = 1;

    public Vector2 Size { get; private set; } = new(540, 960);

    public string? Content { get; private set; }

    public string? Link { get; private set; }

    public bool HasConsole { get; private set; }

    /// <summary>What it sounds like is recorded.</summary>
    public bool HasSound { get; private set; }

    /// <summary>Its pictures must be the same both times.</summary>
    public bool IsPlayedTwice { get; private set; }

    public static IEnumerable<string> Forms => settings.Select(static setting => setting.Words.Form);

    public static ScriptFile Read(string file) => new(file);

    public static bool IsEmpty(string line) => line.Length == 0 || line[0] == '#';

    bool TrySet(string line)
    {
        foreach (var (words, set) in settings)
        {
            if (words.Match(line) is not { } found) continue;
            set(this, found);
            return true;
        }

        return false;
    }
}
