using System.Numerics;

namespace Grellix.Game;

/// <summary>Shows who has come once the player has earned what the bar at the top has counted. Whoever has caught one of them meanwhile knows them.</summary>
public readonly record struct ShowAwaitedRingFlow : IFlow;

public sealed class ShowAwaitedRingFlowRunner(World world, UnitZoneActiveSystem news, UnitZoneFocusSystem rings, UnitFocusSystem units) : IFlowRunner<ShowAwaitedRingFlow>
{
    const float Scale = 0.8f;

    /// <summary>Half of what the view shows at its usual distance, and what lies around a herd, such as the shore of its pond.</summary>
    const float HalfView = 15, Shore = 6;

    /// <summary>One that flies goes out over the sea. So far from its ring the view goes along.</summary>
    const float FarthestView = 8;

    /// <summary>Of the way to a single one the view makes up so much in a second.</summary>
    const float FollowRate = 4;

    public Task Execute(FlowContext context, ShowAwaitedRingFlow flow) => news.Awaited is { } ring && context.RootNavigator.Count == 1 ? Show(context, ring) : Task.CompletedTask;

    async Task Show(FlowContext context, UnitZoneModel ring)
    {
        news.ShowedAwaited();
        if (!ring.IsActive || !ring.Entity.IsAlive || ring.Unit.WasCaught) return;
        var place = world.CreateEntity();
        place.Set(new PositionComponent { position = ring.Pos });
        place.Set(new FocusScaleComponent { scale = new Vector3(MathF.Max(Scale, (ring.Def.maxPatrolArea + Shore) / HalfView)) });
        rings.FocusUnitZones(ring.Entity); // they come while the view is on its way
        using var following = new LifetimeController();
        if (ring.Unit.IsPrize) Frame.On(FrameStep.Scripts, following.Lifetime, Follow); // it strolls as far as to the edge of the picture
        try
        {
            await using var view = new Showing(context);
            await view.FlyTo(place);
            await view.Say(UiConstants.FocusMessages.Newcomers, LocalizationService.Localize($"ZONE_OPENED_{ring.Key}"));
        }
        finally
        {
            rings.UnfocusUnitZones(ring.Entity);
            if (place.IsAlive) place.Destroy();
        }

        void Follow()
        {
            if (!place.IsAlive || units.GetFocusUnit(ring.UnitKey) is not { IsAlive: true } prize) return;
            ref var position = ref place.Get<PositionComponent>();
            var way = (prize.Get<UnitComponent>().position - ring.Pos) with { Y = 0 };
            position.position = Vector3.Lerp(position.position, ring.Pos + way * MathF.Min(FarthestView / MathF.Max(way.Length(), 0.1f), 1), MathF.Min(Clock.DeltaTime * FollowRate, 1));
        }
    }
}
