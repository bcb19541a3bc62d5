using System.Text.Json;

namespace Grellix.Tests;

/// <summary>Tables that take the place of the game's own at the next start, as the publisher can send them.</summary>
public static class RemoteTables
{
    /// <param name="folder">The player's data folder.</param>
    /// <param name="tables">Names of files, and their content.</param>
    public static void Write(string folder, params (string File, string Content)[] tables)
    {
        var remote = Directory.CreateDirectory(Path.Combine(folder, "remote")).FullName;
        foreach (var (file, content) in tables) File.WriteAllText(Path.Combine(remote, file), content);
        var kit = new { kit = new { fileConfig_Configs = tables.ToDictionary(static table => table.File, static table => table.File) } };
        File.WriteAllText(Path.Combine(folder, "services.json"), JsonSerializer.Serialize(kit));
    }
}
