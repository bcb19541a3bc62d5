/*
 * Compares the table of systems with the types themselves: each concrete subclass of GameSystem in
 * three assemblies must have a row in SimulationOrder.Rows, or be named in a source file that
 * registers an installer.
 */
namespace Grellix.Game.Tests;

/// <summary>Keeps the table of systems true. A new system takes a row there, and nothing here.</summary>
public class SimulationOrderTests
{
    [Fact]
    public void Every_system_has_its_place()
    {
        Assert.Equal(["NavMeshSyncSystem"], SimulationOrder.Rows.CountBy(row => row.Name).Where(same => same.Value > 1).Select(same => same.Key));

        var systems = new[] { typeof(App).Assembly, typeof(GameData).Assembly, typeof(SimulationOrder).Assembly }
            .SelectMany(assembly => assembly.GetTypes())
            .Where(type => type.IsSubclassOf(typeof(GameSystem)) && !type.IsAbstract);
        var running = SimulationOrder.Rows.ToHashSet();
        // A source file counts if it has this call anywhere in its text; the system must then
        // stand in the same file between angle brackets.
        var installedInCode = Directory.EnumerateFiles(Path.Combine(SourceFolder.Root, "src"), "*.cs", SearchOption.AllDirectories).Select(File.ReadAllText).Where(text => text.Contains("RegisterInstaller(")).ToList();
        Assert.Empty(from system in systems
                     where !running.Contains(system) && !installedInCode.Exists(text => text.Contains($"<{system.Name}>"))
                     select $"{system.Name} runs nowhere");
    }
}
