namespace Grellix.Game;

/// <summary>Raises the player to a level and shows each on the way. For the developers' console.</summary>
/// <param name="TargetLevel">As the player counts.</param>
/// <param name="OpenGatesSilently">The level has been set already, and only its gates are still shut.</param>
public readonly record struct SetPlayerLevelCheatFlow(int TargetLevel, bool OpenGatesSilently) : IFlow;

public sealed class SetPlayerLevelCheatFlowRunner(LocationsModel locations, GateSystem gates) : IFlowRunner<SetPlayerLevelCheatFlow>
{
    public async Task Execute(FlowContext context, SetPlayerLevelCheatFlow flow)
    {
        if (flow.OpenGatesSilently)
        {
            gates.OpenReadyGates();
            return;
        }

        var location = locations.Current;
        while (location.CurrentLevel < flow.TargetLevel && !location.IsMaxed && location == locations.Current)
        {
            var level = location.CurrentLevel;
            if (location.Exp < location.CurrentLevelExp) context.Execute(new AddExpCommand(location.CurrentLevelExp - location.Exp));
            await context.InitiateFlow(new LevelUpFlow());
            if (location.CurrentLevel > level) continue;
            await context.NextFrameInterruptible(this); // a page is open, or his hand isn't free
        }
    }
}
