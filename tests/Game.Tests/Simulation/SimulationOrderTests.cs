using System.Reflection;

namespace Grellix.Game.Tests;

/// <summary>Keeps the table of systems true. A new system changes its row there, and nothing here.</summary>
public class SimulationOrderTests
{
    [Fact]
    public void Every_system_has_its_place()
    {
        Assert.Equal(243, SimulationOrder.Rows.Count);
        Assert.Equal([("NavMeshSyncSystem", 155), ("NavMeshSyncSystem", 230)],
            from row in SimulationOrder.Rows.Select((row, i) => (row.Name, Place: i + 1))
            group row by row.Name into same
            where same.Count() > 1
            from row in same
            select row);

        var systems = new[] { typeof(App).Assembly, typeof(GameData).Assembly, typeof(SimulationOrder).Assembly }
            .SelectMany(assembly => assembly.GetTypes())
            .Where(type => type.IsSubclassOf(typeof(GameSystem)) && !type.IsAbstract && type.GetCustomAttribute<LaterAttribute>() is null);
        var waiting = SimulationOrder.Rows.Where(row => row.System is null).Select(row => row.Name).ToHashSet();
        var running = SimulationOrder.Rows.Select(row => row.System).ToHashSet();
        var installedInCode = LaterTests.SourceFiles().Select(File.ReadAllText).Where(text => text.Contains("RegisterInstaller(")).ToList();
        Assert.Empty(from system in systems
                     where waiting.Contains(system.Name) || (!running.Contains(system) && !installedInCode.Exists(text => text.Contains($"<{system.Name}>")))
                     select $"{system.Name} runs nowhere");
    }
}
