namespace Grellix.Game;

/// <summary>Carries what a game of years ago has left into the saved game, and mends what older versions have saved otherwise.</summary>
public readonly record struct MigrationFlow : IFlow;

public sealed class MigrationFlowRunner(OldEntries old, IUserDataService saved) : IFlowRunner<MigrationFlow>
{
    public async Task Execute(FlowContext context, MigrationFlow flow)
    {
        using (DebugTimer.Create("app_startup_flow", "migration_flow"))
        {
            old.MarkWhenSafe(saved).Forget();
            context.Execute(MigrationCommands.Batch());
        }

        await Wait.NextFrame();
    }
}
