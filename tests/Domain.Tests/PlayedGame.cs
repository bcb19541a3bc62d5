using System.Buffers;

namespace Grellix.Domain.Tests;

/// <summary>A game without a window, begun as in play and on a clock of its own. It can be closed and started again.</summary>
public sealed class PlayedGame : IDisposable
{
    readonly Dictionary<string, string> tables;
    TestApp<GameData> app;

    /// <param name="folder">The folder of <c>tests/content</c> with the configuration.</param>
    /// <param name="moreRows">Rows for its tables, each with the table's name.</param>
    public PlayedGame(string folder, params (string Table, string Rows)[] moreRows)
    {
        var files = Directory.GetFiles(Path.Combine(SourceFolder.Root, "tests", "content", folder, "configs", "default"), "*.yaml");
        tables = files.ToDictionary(file => $"Configs/default/{Path.GetFileNameWithoutExtension(file)}", File.ReadAllText);
        foreach (var (table, rows) in moreRows) tables[$"Configs/default/{table}$more"] = rows;
        Chance.Seed(1);
        app = Start([0x80]);
    }

    public GameData Data => app.Data;

    public int Saves => app.Saves;

    public T Get<T>() where T : class => app.Get<T>();

    public void Execute<TCommand>(TCommand command) where TCommand : struct, ICommand => app.Execute(command);

    public void Execute(BatchCommand batch) => app.App.FlowContext.Execute(batch);

    public TResult Execute<TCommand, TResult>(TCommand command, TResult _) where TCommand : struct, ICommand<TResult> => app.Execute(command, _);

    /// <summary>Changes the saved game directly, to set a test up.</summary>
    public void Write(Action<GameData> change) => app.Write(change);

    /// <summary>Lets time pass in one frame.</summary>
    public static void Wait(double seconds) => Frame.Turn((float)seconds);

    /// <summary>Changes a table for the next start.</summary>
    public void Replace(string table, string old, string by) =>
        tables[$"Configs/default/{table}"] = tables[$"Configs/default/{table}"].Replace(old, by, StringComparison.Ordinal);

    /// <summary>Forgets the rows that were added for this test, at the next start.</summary>
    public void RemoveMoreRows()
    {
        foreach (var table in tables.Keys.Where(key => key.EndsWith("$more", StringComparison.Ordinal)).ToList()) tables.Remove(table);
    }

    public void Restart()
    {
        var bytes = new ArrayBufferWriter<byte>();
        UdRoot.Serialize(app.Saved, bytes);
        app.Dispose();
        app = Start(bytes.WrittenSpan.ToArray(), Clock.UtcNow);
    }

    public void Dispose() => app.Dispose();

    TestApp<GameData> Start(byte[] savedGame, DateTime? time = null)
    {
        var started = new TestApp<GameData>(static args => new GameData(args), savedGame);
        Clock.UtcNow = time ?? Clock.UtcNow; // a new application begins at a fixed one
        started.Provide(GameDef.FromCache(new FuncEnumerableCache<string>(path => tables[path], () => tables.Keys)));
        started.MakeModels();
        StartCommands.Run(started.App.FlowContext, started.Data);
        return started;
    }
}
