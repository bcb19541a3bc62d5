using System.Text.Json;

namespace Grellix.Tests;

/// <summary>The preferences of a game of years ago. Each entry that the game knows stands there once, with a value of its own.</summary>
static class OldGame
{
    public static string Folder => Path.Combine(SourceFolder.Root, "tests", "content", "oldgame");

    public static string PreferencesFile => Path.Combine(Folder, "preferences.json");

    /// <summary>What the player finds: the entry, where it comes to in the saved game, and the value there.</summary>
    public static IEnumerable<(string Entry, string Place, string Value)> Expected =>
        File.ReadLines(Path.Combine(Folder, "expected.tsv")).Select(static line => line.Split('\t')).Select(static cells => (cells[0], cells[1], cells[2]));

    public static List<string> Entries => [.. Kinds().SelectMany(static kind => kind.Value.EnumerateObject()).Select(static entry => entry.Name)];

    /// <summary>Puts the entries into the preferences of this thread.</summary>
    /// <param name="change">Gives another value to some of them, or none.</param>
    public static void Write(Func<string, object, object?>? change = null)
    {
        foreach (var kind in Kinds())
            foreach (var entry in kind.Value.EnumerateObject())
                if ((change ?? Keep)(entry.Name, ValueOf(kind.Name, entry.Value)) is { } value) Write(entry.Name, value);

        static object? Keep(string entry, object value) => value;
    }

    /// <summary>Puts one entry there: a whole number, a number or a text.</summary>
    public static void Write(string entry, object value)
    {
        switch (value)
        {
            case int whole: Preferences.Set(entry, whole); break;
            case float number: Preferences.Set(entry, number); break;
            default: Preferences.Set(entry, (string)value); break;
        }
    }

    static object ValueOf(string kind, JsonElement value) => kind switch
    {
        "whole" => value.GetInt32(),
        "numbers" => value.GetSingle(),
        _ => value.GetString()!,
    };

    static IEnumerable<JsonProperty> Kinds() => JsonDocument.Parse(File.ReadAllBytes(PreferencesFile)).RootElement.EnumerateObject();
}
