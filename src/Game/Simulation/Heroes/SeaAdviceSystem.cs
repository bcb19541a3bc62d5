using System.Numerics;

namespace Grellix.Game;

/// <summary>Whoever runs against the sea and doesn't get on is told why, twice in his life.</summary>
public sealed class SeaAdviceSystem(World world, GamePropertiesModel properties) : GameSystem
{
    const int TimesToLearn = 2;

    static readonly TimeSpan untilForgotten = TimeSpan.FromMinutes(10);

    const float SecondsInVain = 1.2f;

    /// <summary>Whoever gets on so far only slides along the shore.</summary>
    const float SameSpot = 1.5f;

    /// <summary>So far before him there is water, however near the other bank is: behind a tree there is ground again.</summary>
    const float Ahead = 6, LargestTree = 4;

    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().With<InputComponent>().Build();
    readonly Filter houses = world.Filter.With<ConstructionComponent>().Build();
    Vector3 spot;
    float seconds;
    DateTime toldAt;

    public override void Update(float dt)
    {
        if (properties.Get(GameProperties.Ints.SeaExplained) is var times && times >= TimesToLearn || Clock.UtcNow < toldAt + untilForgotten || !players.TryFirst(out var player)) return;
        var (place, input) = (player.Get<HeroComponent>().position, player.Get<InputComponent>().input);
        if (input == default || Vector3.Distance(place, spot) > SameSpot) (spot, seconds) = (place, 0);
        else seconds += dt;
        if (seconds < SecondsInVain || !world.System<RightMomentSystem>().MayAnswer || !world.System<HeroRestSystem>().IsSafe) return;
        seconds = 0;
        if (!world.Ground.IsThere || !IsWater(place + Vector3.Normalize(input) * Ahead)) return;
        toldAt = Clock.UtcNow;
        world.Execute(new SetIntGamePropertyCommand(GameProperties.Ints.SeaExplained, times + 1));
        world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.NO_SWIMMING));
    }

    bool IsWater(Vector3 point)
    {
        if (world.Ground.Nearest(point, LargestTree, out _)) return false;
        foreach (var house in houses)
            if (house.Get<ConstructionComponent>() is var building && Vector3.Distance(building.position, point) < building.model.Radius) return false;
        return true;
    }
}
