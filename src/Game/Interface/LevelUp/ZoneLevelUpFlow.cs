namespace Grellix.Game;

/// <summary>Opens all stages of the place for which enough was earned.</summary>
public readonly record struct ZoneLevelUpFlow : IFlow;

public sealed class ZoneLevelUpFlowRunner(ZoneLevelsModel zoneLevels) : IFlowRunner<ZoneLevelUpFlow>
{
    public Task Execute(FlowContext context, ZoneLevelUpFlow flow)
    {
        foreach (var level in zoneLevels.LocationValues)
            if (level.CanBeUnlocked)
                context.Execute(new UnlockZoneLevelCommand(level.Key));
        return Task.CompletedTask;
    }
}
