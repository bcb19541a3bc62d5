using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Grellix.Domain;

/// <summary>What a game of years ago has left in the preferences. Each entry is carried into the saved game once.</summary>
/// <remarks>
/// The saved game itself notes what was carried, in the same transaction. The marks in the preferences follow when a later
/// start has made that game the backup: a game that gets lost before is carried once more, and one begun anew after it is new.
/// The entries themselves stay for good.
/// </remarks>
public sealed class OldEntries(GameData gameData)
{
    const string MARK = "_Migrated";

    static readonly JsonSerializerOptions json = new() { PropertyNameCaseInsensitive = true, NumberHandling = JsonNumberHandling.AllowNamedFloatingPointLiterals };

    readonly List<string> marksOfLoadedGame = [.. gameData.OldEntries];

    /// <summary>There is such a game, carried or not.</summary>
    public bool AreThere { get; } = MigrationConstants.AllEntries.Any(Preferences.Has);

    /// <summary>This start has carried something.</summary>
    public bool HaveCome => gameData.OldEntries.Count > marksOfLoadedGame.Count;

    /// <summary>Waits until the loaded game can't get lost any more, then marks in the preferences what it holds.</summary>
    public async Task MarkWhenSafe(IUserDataService saved)
    {
        if (!marksOfLoadedGame.TrueForAll(Preferences.Has) && await saved.Backup) Preferences.Set(marksOfLoadedGame, 1);
    }

    /// <summary>The entry is there and hasn't been carried.</summary>
    public bool IsWaiting(string entry, string mark = MARK) => Preferences.Has(entry) && !IsCarried(entry, mark);

    /// <param name="what">An entry, or a step that has a mark of its own.</param>
    /// <param name="mark">The end of its mark.</param>
    public bool IsCarried(string what, string mark = MARK) => Preferences.Has(what + mark) || gameData.OldEntries.Contains(what + mark);

    /// <summary>It is never carried again.</summary>
    public void Note(CommandContext context, string what, string mark = MARK)
    {
        gameData.OldEntries.Add(what + mark);
        context.RequestUserDataSave();
    }

    /// <summary>What is there and can be read; anything else costs a line in the log, and itself.</summary>
    public bool TryReadCount(string entry, out int count)
    {
        if (Preferences.TryGet(entry, out count) && count >= 0) return true;
        return Refuse(entry);
    }

    /// <summary>The same for a text.</summary>
    public bool TryReadCountText(string entry, out int count)
    {
        count = 0;
        if (!TryReadNumberText(entry, out var number)) return false;
        count = (int)Math.Min(number, int.MaxValue);
        return number == Math.Floor(number) || Refuse(entry);
    }

    public bool TryReadNumber(string entry, out float number)
    {
        if (Preferences.TryGet(entry, out number) && IsAmount(number)) return true;
        return Refuse(entry);
    }

    /// <summary>A decimal number with point or comma: old games wrote as the machine's language does.</summary>
    public bool TryReadNumberText(string entry, out double number)
    {
        number = 0;
        return Preferences.TryGet(entry, out string? text)
            && double.TryParse(text.Replace(',', '.'), NumberStyles.Float, CultureInfo.InvariantCulture, out number) && IsAmount(number)
            || Refuse(entry);
    }

    public bool TryReadText(string entry, [NotNullWhen(true)] out string? text) => Preferences.TryGet(entry, out text) || Refuse(entry);

    public bool TryReadFlag(string entry, out bool flag)
    {
        flag = false;
        return Preferences.TryGet(entry, out string? text) && bool.TryParse(text, out flag) || Refuse(entry);
    }

    /// <summary>To the minute.</summary>
    public bool TryReadTime(string entry, out GameTime time)
    {
        time = default;
        if (!Preferences.TryGet(entry, out string? text) || !DateTime.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal, out var exact))
            return Refuse(entry);
        time = ToMinute(exact.Ticks);
        return time != default || Refuse(entry); // that would mean "never"
    }

    public T? ReadJson<T>(string entry) where T : class
    {
        try
        {
            if (Preferences.TryGet(entry, out string? text) && JsonSerializer.Deserialize<T>(text, json) is { } content) return content;
        }
        catch (JsonException)
        {
            // is told below
        }

        Refuse(entry);
        return null;
    }

    public static GameTime ToMinute(long ticks) => new(new DateTime(ticks - ticks % TimeSpan.TicksPerMinute, DateTimeKind.Utc));

    public static bool IsAmount(double number) => double.IsFinite(number) && number >= 0;

    static bool Refuse(string entry)
    {
        Log.Warning($"The old entry '{entry}' can't be read and is left out");
        return false;
    }
}

public sealed class OldEntriesModule : ScriptableModule
{
    public override void Setup(ModuleSetup module) => module.Provides<OldEntries>();

    public override Task Install(Resolver resolver) => resolver.Register<OldEntries>().ToAsync<OldEntries>();
}
