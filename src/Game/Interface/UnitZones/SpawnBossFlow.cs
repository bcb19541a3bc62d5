namespace Grellix.Game;

/// <summary>Calls the giant of a zone and shows how he comes.</summary>
public readonly record struct SpawnBossFlow(string UnitZoneKey) : IFlow;

public sealed class SpawnBossFlowRunner(UnitZonesModel zones, UnitFocusSystem units, UnitZoneFocusSystem focus, IAnalytics analytics) : IFlowRunner<SpawnBossFlow>
{
    /// <summary>Who hasn't come by then comes no more.</summary>
    const float LongestWait = 5;

    public async Task Execute(FlowContext context, SpawnBossFlow flow)
    {
        var zone = zones.Get(flow.UnitZoneKey);
        var boss = zone.Unit;
        NavigatorRoutes.CloseWindow(context.RootNavigator);
        boss.CanGoToIdle = false; // he waits until all look at him
        zone.WaitToSpawn = true;
        focus.FocusUnitZones(boss.Key); // in a zone that nobody sees he wouldn't appear
        try
        {
            context.Execute(new UpdateUnitZoneRespawnCountCommand(zone.Key));
            analytics.Send(new SpawnLevelBossAnalyticsEvents(boss.Key));
            var end = Clock.Time + LongestWait;
            do await Wait.NextFrame();
            while (!units.GetFocusUnit(boss.Key).IsAlive && Clock.Time < end);
            if (units.GetFocusUnit(boss.Key) is not { IsAlive: true } entity) return;

            await using var view = new Showing(context);
            view.BlockInput();
            if (await view.FlyTo(entity)) await view.Say("level_boss");
        }
        finally
        {
            boss.CanGoToIdle = true;
            focus.UnfocusUnitZones(boss.Key);
        }
    }
}
