using System.Numerics;

namespace Grellix.Game;

/// <summary>Shows the nearest animal on which an event's currency falls, or says that there is none: all are caught, or he is in another place.</summary>
public readonly record struct MultiprogressEventFocusUnitFlow(string EventKey) : IFlow;

public sealed class MultiprogressEventFocusUnitFlowRunner(TimedEventsModel events, MultiprogressEventSpawnsModel spawns, UnitZoneFocusSystem zones, TemplateCache templates, PlayerNavAidSystem arrows, MultiprogressHomecomingSystem homecoming, World world)
    : QuestFocusRunner, IFlowRunner<MultiprogressEventFocusUnitFlow>
{
    /// <summary>So long a far ring may take to wake, and its first animal to come. Where no ring holds any, the player hears of it sooner.</summary>
    const double SecondsToFall = 3, SecondsToFind = 0.5;

    /// <summary>When the view has arrived it falls.</summary>
    const float FlightSeconds = 1.6f;

    /// <summary>From so near the creature would catch it before it is seen, and stand before it.</summary>
    const float BesidePlayer = 45;

    /// <summary>An animal is smaller than a building, so the view goes nearer. It follows in so many steps a second.</summary>
    const float Scale = 0.8f, FollowRate = 4;

    public async Task Execute(FlowContext context, MultiprogressEventFocusUnitFlow flow)
    {
        var (timedEvent, start) = (events.Get(flow.EventKey), Clock.Time);
        var (point, ring, place, carrier, sky) = (default(SpawnPoint), default(Entity), default(Entity), default(Entity), default(SceneObject));
        var following = new LifetimeController();
        try
        {
            for (; point is not { fullSlots: > 0 } && Clock.Time < start + (point is null ? SecondsToFind : SecondsToFall); await Wait.NextFrame())
            {
                if (FindNearest() is not { } nearest || nearest == point) continue;
                zones.UnfocusUnitZones(ring);
                (point, ring) = (nearest, zones.FocusUnitZoneByUnitZoneKey(nearest.unitZoneKey));
            }

            if (point is not { fullSlots: > 0, unitZone: { } zone })
            {
                context.PublishEvent(new UINotificationMessageEventData(UiConstants.Messages.NONE_HERE));
                return;
            }

            homecoming.Seek(point.model.Currency);
            carrier = world.System<MultiprogressEventSpawnSystem>().LetFallAgain(point, FlightSeconds);
            place = world.CreateEntity(); // not the animal: a helper may catch it meanwhile
            place.Set(new PositionComponent { position = FindCarrier() ?? zone.Pos });
            place.Set(new FocusScaleComponent { scale = new Vector3(Scale) });
            Frame.On(FrameStep.Scripts, following.Lifetime, Follow);
            if (point.model.Def.firstFallTemplate is { } template) sky = SceneObjectPool.Instantiate(templates.Get(template), place.Get<PositionComponent>().position, Quaternion.Identity);
            arrows.LeadOnTo(new(zone.Pos, FarthestGround, Unit: zone.UnitKey));
            await Show(context, place, timedEvent.MessageKey);
        }
        finally
        {
            following.End();
            if (place.IsAlive) place.Destroy();
            if (sky is not null) SceneObjectPool.Destroy(sky);
            zones.UnfocusUnitZones(ring);
        }

        Vector3? FindCarrier() => carrier.IsAlive && carrier.TryGet<UnitComponent>(out var unit) ? unit.position with { Y = 0 } : null;

        void Follow()
        {
            if (!place.IsAlive || FindCarrier() is not { } target) return;
            ref var position = ref place.Get<PositionComponent>();
            position.position = Vector3.Lerp(position.position, target, MathF.Min(Clock.DeltaTime * FollowRate, 1));
        }

        // One behind a door will do: that is shown, too.
        SpawnPoint? FindNearest() => heroes.LocationPlayerOrNone is { } player && spawns.TryGet(timedEvent.MultiprogressSpawn, out var spawn)
            ? spawn.GetNearestSpawnPointToHero(one => CanWalkTo(one, player) && Vector3.Distance(one.unitZone!.Pos, player.Position) > BesidePlayer)
                ?? spawn.GetNearestSpawnPointToHero(one => CanWalkTo(one, player))
                ?? spawn.GetNearestSpawnPointToHero(one => one.unitZone is { Entity.IsAlive: true } zone && ways.To(zone.Pos, FarthestGround, zone.Def.location) is { IsOpen: true, Door: not null })
            : null;

        bool CanWalkTo(SpawnPoint one, HeroModel player) => one.unitZone is { Entity.IsAlive: true } zone && world.Ground.CanWalkToUnit(player.Position, zone.Pos);
    }
}
