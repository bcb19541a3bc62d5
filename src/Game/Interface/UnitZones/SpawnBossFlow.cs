using System.Numerics;

namespace Grellix.Game;

/// <summary>Calls the giant of a zone and shows how he comes.</summary>
public readonly record struct SpawnBossFlow(string UnitZoneKey) : IFlow;

public sealed class SpawnBossFlowRunner(World world, UnitZonesModel zones, HeroesModel heroes, UnitFocusSystem units, UnitZoneFocusSystem focus, IAnalytics analytics) : IFlowRunner<SpawnBossFlow>
{
    /// <summary>Who hasn't come by then comes no more.</summary>
    const float LongestWait = 5;

    /// <summary>So far aside and before him the creature waits meanwhile: both are seen, and it has room to run.</summary>
    const float Aside = 13, Before = 20, Tolerance = 5;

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
            if (await view.FlyTo(entity, zone.Pos, FindStand(zone.Pos))) await view.Say("level_boss");
        }
        finally
        {
            boss.CanGoToIdle = true;
            focus.UnfocusUnitZones(boss.Key);
        }
    }

    /// <summary>On the side where it is, if one can stand there.</summary>
    Vector3? FindStand(Vector3 giant)
    {
        var side = heroes.LocationPlayer.Position.X < giant.X ? -Aside : Aside;
        return world.Ground.Nearest(giant + new Vector3(side, 0, -Before), Tolerance, out var place) || world.Ground.Nearest(giant + new Vector3(-side, 0, -Before), Tolerance, out place) ? place : null;
    }
}
