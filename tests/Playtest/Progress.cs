using System.Globalization;

namespace Grellix.Playtest;

/// <summary>Where a script goes on when the game has ended and is started again.</summary>
/// <param name="Line">The next line, from 0.</param>
/// <param name="Clock">The wall clock of the game.</param>
sealed record Progress(int Line, DateTime Clock)
{
    /// <summary>A script begins at the same time on every day, or when its game was kept.</summary>
    static readonly DateTime firstDay = new(2026, 6, 1, 12, 0, 0, DateTimeKind.Utc);

    public static Progress AtStart(ScriptFile script) => new(script.Start, script.Beginning.Time ?? firstDay);

    /// <summary>What the last run of the game has left, if it is to be followed by another one.</summary>
    public static Progress? Take(string folder)
    {
        var file = FileIn(folder);
        if (!File.Exists(file)) return null;
        var progress = Read(File.ReadAllText(file));
        File.Delete(file);
        return progress;
    }

    public static Progress Read(string text)
    {
        var parts = text.Split(' ');
        return new Progress(int.Parse(parts[0], CultureInfo.InvariantCulture), new DateTime(long.Parse(parts[1], CultureInfo.InvariantCulture), DateTimeKind.Utc));
    }

    public void Save(string folder) => File.WriteAllText(FileIn(folder), ToString());

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{Line} {Clock.Ticks}");

    static string FileIn(string folder) => Path.Combine(folder, "progress");
}
