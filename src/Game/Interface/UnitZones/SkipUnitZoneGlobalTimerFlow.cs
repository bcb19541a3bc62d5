namespace Grellix.Game;

/// <summary>Lets the units of a zone come back now, for a price.</summary>
/// <param name="UnitZoneKey">The zone.</param>
/// <param name="WithConfirmation">Ask first, if it costs something.</param>
public readonly record struct SkipUnitZoneGlobalTimerFlow(string UnitZoneKey, bool WithConfirmation) : IFlow;

public sealed class SkipUnitZoneGlobalTimerFlowRunner(UnitZonesModel zones) : IFlowRunner<SkipUnitZoneGlobalTimerFlow>
{
    public Task Execute(FlowContext context, SkipUnitZoneGlobalTimerFlow flow)
    {
        var zone = zones.Get(flow.UnitZoneKey);
        if (!zone.CanSkipGlobalTimer) return Task.CompletedTask;
        if (zone.GlobalTimerSkipCost > 0 && flow.WithConfirmation) return NavigatorRoutes.PushUnitZoneGlobalTimerMenu(context.RootNavigator, zone.Key);
        context.Execute(new UnitZoneSkipGlobalTimerCommand(zone.Key));
        return Task.CompletedTask;
    }
}
