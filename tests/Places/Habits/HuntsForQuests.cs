using System.Numerics;

namespace Grellix.Tests;

/// <summary>Goes after those that carry what a quest asks for, as soon as one shows up.</summary>
public sealed class HuntsForQuests : PlayerHabit
{
    readonly Filter wanted = World.Default.Filter.With<ActiveQuestUnitMarker>().With<PositionComponent>().Build();

    HeroesModel heroes = null!;

    public override Vector3? Goal
    {
        get
        {
            var (nearest, here) = (default(Vector3?), heroes.LocationPlayer.Position);
            foreach (var unit in wanted)
            {
                var position = unit.Get<PositionComponent>().position;
                if (nearest is not { } other || Vector3.DistanceSquared(position, here) < Vector3.DistanceSquared(other, here)) nearest = position;
            }

            return nearest;
        }
    }

    protected override void Begin() => heroes = Game.Get<HeroesModel>();
}
