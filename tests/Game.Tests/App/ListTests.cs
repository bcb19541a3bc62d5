namespace Grellix.Game.Tests;

/// <summary>Whoever adds a class to one of the lists that are written whole is told if no row names it.</summary>
public class ListTests
{
    [Fact]
    public void Each_module_and_command_of_the_start_has_its_row()
    {
        var modules = File.ReadAllText(Path.Combine(SourceFolder.Root, "src/Game/App/GameModules.cs"));
        var commands = File.ReadAllText(Path.Combine(SourceFolder.Root, "src/Domain/StartCommands.cs"));
        var types = new[] { typeof(GameData).Assembly, typeof(GameModules).Assembly }.SelectMany(static assembly => assembly.GetTypes())
            .Where(static type => !type.IsAbstract && !type.IsNested).ToList();

        // What stands in for a service that is there has no row.
        Assert.Empty(from type in types where type.IsAssignableTo(typeof(IScriptableModule)) && !type.Name.StartsWith("Dummy") && !Names(modules, type.Name) select $"{type.Name} is installed nowhere");
        Assert.Empty(from type in types where type.Name.StartsWith("InitialConfigure") && type.IsAssignableTo(typeof(ICommand)) && !Names(commands, type.Name) select $"{type.Name} never runs");

        static bool Names(string source, string name) => source.Contains($"new {name}(") || source.Contains($"<{name}>") || source.Contains($"\"{name}\"");
    }

    /// <summary>The update looks after each change what is due, so a flow with nothing to do must cost nothing.</summary>
    [Fact]
    public void An_update_with_nothing_due_waits_for_no_frame_and_allocates_nothing() => WholeGame.Play([game =>
    {
        for (var i = 0; i < 600; i++) Frame.Turn(1 / 60f);
        var context = App.Current.FlowContext;
        var busy = new List<string>();
        foreach (var row in AppUpdateFlowRunner.Order)
        {
            for (var i = 0; i < 3; i++) Run(row.Name, row.Start);
            var bytes = Allocated.By(() =>
            {
                for (var i = 0; i < 10; i++) Run(row.Name, row.Start);
            }) / 10;
            if (bytes > 0) busy.Add($"{row.Name} allocates {bytes} bytes");
        }

        Assert.Empty(busy);

        void Run(string name, Func<FlowContext, Task> start)
        {
            var task = start(context);
            if (!task.IsCompletedSuccessfully) throw new InvalidOperationException($"{name} has something due, waits or fails: {task.Exception?.Message}");
        }
    }]);
}
