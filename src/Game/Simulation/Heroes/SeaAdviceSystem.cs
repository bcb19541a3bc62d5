/*
 * Adds up the time for which the steering reports the shore without a break, and then publishes
 * one of two messages, depending on whether the place has bridges. How often he was told is kept
 * as a game property, when he was told only in this object.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Whoever runs against the sea and doesn't get on is told why, twice in his life. Caves have none.</summary>
public sealed class SeaAdviceSystem(World world, GamePropertiesModel properties, HeroesModel heroes, HeroApplyInputSystem steering) : GameSystem
{
    const int TimesToLearn = 2;

    static readonly TimeSpan untilForgotten = TimeSpan.FromMinutes(10);

    const float SecondsInVain = 1.2f;

    /// <summary>So near the end of a bridge one sees the way on.</summary>
    const float BesideBridge = 40;

    readonly Filter bridges = world.Filter.With<CrossingComponent>().Build();

    float seconds;
    /// <summary>
    /// Starts at the earliest date, so the first telling needs no wait.
    /// </summary>
    DateTime toldAt;

    public override void Update(float dt)
    {
        // One frame away from the shore starts the count anew: 1 s, a gap, then 1 s more tells
        // nothing.
        seconds = steering.IsAtShore ? seconds + dt : 0;
        if (seconds < SecondsInVain || properties.Get(GameProperties.Ints.SeaExplained) is var times && times >= TimesToLearn || Clock.UtcNow < toldAt + untilForgotten) return;
        // A refusal here leaves the seconds standing, so he is told as soon as these allow it, if
        // he is still at the shore.
        if (CoreConstants.LocationZones.At(heroes.LocationPlayer.Position) == CoreConstants.LocationZones.WORLD_3 || !world.System<RightMomentSystem>().MayAnswer || !world.System<HeroRestSystem>().IsSafe || IsBesideBridge(heroes.LocationPlayer.Position)) return;
        toldAt = Clock.UtcNow;
        world.Execute(new SetIntGamePropertyCommand(GameProperties.Ints.SeaExplained, times + 1));
        world.PublishNextFrame(new UINotificationMessageEventData(bridges.IsEmpty ? UiConstants.Messages.ONLY_BOAT : UiConstants.Messages.NO_SWIMMING));
    }

    bool IsBesideBridge(Vector3 place)
    {
        // Only the two ends count, not the span between them.
        foreach (var entity in bridges)
            if (entity.Get<CrossingComponent>() is var bridge && MathF.Min(Vector3.Distance(bridge.start, place), Vector3.Distance(bridge.end, place)) < BesideBridge) return true;
        return false;
    }
}
