using System.Text;

namespace Grellix.Simulators;

/// <summary>An economy that is played in steps, and writes a table of how it goes.</summary>
/// <typeparam name="TTime">What it counts its time in.</typeparam>
public abstract class Simulator<TTime> : ITableWriter where TTime : struct
{
    protected bool isFirstData;

    public string Path => Folder + FileName;

    /// <summary>Where the tables go.</summary>
    public string Folder { get; set; } = "";

    protected abstract string FileName { get; }

    public abstract void Init();

    public abstract void Simulation(TTime deltaTime);

    public virtual void Step(int count, TTime deltaTime)
    {
        foreach (var _ in Progress.Of(count)) Simulation(deltaTime);
    }

    public void StepSave(int count, TTime deltaTime)
    {
        foreach (var _ in Progress.Of(count)) Simulation(deltaTime);
        SaveFile();
        isFirstData = false;
    }

    public void StepWithSaves(int count, TTime deltaTime, int saveCount)
    {
        foreach (var _ in Progress.Of(saveCount)) StepSave(count, deltaTime);
    }

    public virtual void SaveFile()
    {
        var columns = Columns();
        Append(isFirstData ? [HeaderOf(columns), ValuesOf(columns)] : [ValuesOf(columns)]);
    }

    /// <summary>What a row of the table says, and what stands above it.</summary>
    protected abstract List<(string Name, string Value)> Columns();

    protected void BeginFile()
    {
        if (Folder.Length > 0) Directory.CreateDirectory(Folder);
        File.WriteAllText(Path, "");
        isFirstData = true;
    }

    protected void Append(params ReadOnlySpan<string> lines) => File.AppendAllText(Path, string.Concat([.. lines.ToArray().Select(static line => line + Environment.NewLine)]), new UTF8Encoding(false));

    protected static string HeaderOf(List<(string Name, string Value)> columns) => string.Join(';', columns.Select(static column => column.Name));

    protected static string ValuesOf(List<(string Name, string Value)> columns) => string.Join(';', columns.Select(static column => column.Value == "0" ? " " : column.Value));

    /// <summary>A clock of 32 bits stands still once a step is too small for it, and then the same would happen for ever.</summary>
    protected static void Advance(ref float clock, float by)
    {
        var later = clock + by;
        if (later == clock && by > 0) throw new SimulationEndedException($"After {Numbers.Text(clock)} a step of {Numbers.Text(by)} no longer moves the clock. Larger steps go on.");
        clock = later;
    }
}

/// <summary>It has written a table.</summary>
public interface ITableWriter
{
    string Folder { get; set; }

    string Path { get; }

    void Init();
}

/// <summary>The run can't go on. What it has written holds.</summary>
public sealed class SimulationEndedException(string message) : Exception(message);
