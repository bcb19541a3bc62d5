using System.Numerics;

namespace Grellix.Game;

/// <summary>Shows the nearest ring into which an event's currency falls, at the event's first run. It is a present: without such a ring nothing is missed.</summary>
public readonly record struct MultiprogressEventFocusUnitFlow(string EventKey) : IFlow;

public sealed class MultiprogressEventFocusUnitFlowRunner(TimedEventsModel events, MultiprogressEventSpawnsModel spawns, UnitZoneFocusSystem zones, TemplateCache templates, World world)
    : QuestFocusRunner, IFlowRunner<MultiprogressEventFocusUnitFlow>
{
    /// <summary>So long a far ring may take to wake, and its first animal to come.</summary>
    const double SecondsToFall = 3;

    /// <summary>When the view has arrived it falls.</summary>
    const float FlightSeconds = 1.6f;

    public async Task Execute(FlowContext context, MultiprogressEventFocusUnitFlow flow)
    {
        var (timedEvent, end) = (events.Get(flow.EventKey), Clock.Time + SecondsToFall);
        var (point, ring, place, sky) = (default(SpawnPoint), default(Entity), default(Entity), default(SceneObject));
        try
        {
            for (; point is not { fullSlots: > 0 } && Clock.Time < end; await Wait.NextFrame())
            {
                if (FindNearest() is not { } nearest || nearest == point) continue;
                zones.UnfocusUnitZones(ring);
                (point, ring) = (nearest, zones.FocusUnitZoneByUnitZoneKey(nearest.unitZoneKey));
            }

            if (point is not { fullSlots: > 0, unitZone: { } zone })
            {
                Log.Warning($"Did not find unit zone entity for event {flow.EventKey}");
                return;
            }

            place = world.CreateEntity(); // not the animal: a helper may catch it meanwhile
            place.Set(new PositionComponent { position = zone.Pos });
            if (point.model.Def.firstFallTemplate is { } template) sky = SceneObjectPool.Instantiate(templates.Get(template), zone.Pos, Quaternion.Identity);
            world.System<MultiprogressEventSpawnSystem>().LetFallAgain(point, FlightSeconds);
            await Show(context, place, timedEvent.MessageKey);
        }
        finally
        {
            if (place.IsAlive) place.Destroy();
            if (sky is not null) SceneObjectPool.Destroy(sky);
            zones.UnfocusUnitZones(ring);
        }

        // One behind a door will do: that is shown, too.
        SpawnPoint? FindNearest() => heroes.LocationPlayerOrNone is { } player && spawns.TryGet(timedEvent.MultiprogressSpawn, out var spawn)
            ? spawn.GetNearestSpawnPointToHero(one => one.unitZone is { Entity.IsAlive: true } zone && world.Ground.CanWalkToUnit(player.Position, zone.Pos))
                ?? spawn.GetNearestSpawnPointToHero(one => one.unitZone is { Entity.IsAlive: true } zone && world.FindDoorTo(zone.Pos, FarthestGround) is not null)
            : null;
    }
}
