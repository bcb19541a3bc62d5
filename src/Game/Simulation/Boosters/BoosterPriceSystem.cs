using System.Numerics;

namespace Grellix.Game;

/// <summary>
/// The price of a bubble shows itself to who stops near it, and goes with him. It never lies over the creature: if that comes to stand before the bubble or in it, the price steps to the bubble's other side.
/// The bubble itself is hardly there while it floats before him.
/// </summary>
public sealed class BoosterPriceSystem(World world, CalmSystem calm) : GameSystem
{
    /// <summary>From here on a stop may be for the bubble, and from there on it no longer is.</summary>
    const float Comes = 22, Goes = 27;

    /// <summary>The price would hide whoever is in this strip before the bubble, and is clear of him so far from his middle. All of it grows with the creature.</summary>
    const float HalfWidth = 15.6f, Near = 4, Far = -24;

    /// <summary>Nearer to the bubble's middle it would hide that.</summary>
    const float BesideBubble = 8.6f;

    /// <summary>Beside the bubble it is seen as high as that, and stands so much nearer to the eye that lamps and mussels are behind it.</summary>
    const float Up = 4, Back = 4.8f;

    /// <summary>So much farther the creature must go before the price steps back.</summary>
    const float Stay = 1;

    const float Speed = 12, Settled = 0.5f;

    /// <summary>The bubble floats before whoever is so far behind it.</summary>
    const float Behind = 14;

    /// <summary>So far beside its middle its rim still lies over his eyes.</summary>
    const float Rim = 13;

    const float Clear = 0.3f;

    readonly Filter bubbles = world.Filter.With<BoosterSpawnerItemComponent>().Build();
    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build();

    public override void Update(float dt)
    {
        if (bubbles.IsEmpty || !players.TryFirst(out var player)) return;
        var (place, size) = (player.Get<PositionComponent>().position, player.TryGet<ScaleComponent>(out var own) ? MathF.Max(own.scale, 1) : 1);
        foreach (var entity in bubbles)
        {
            var item = entity.Get<BoosterSpawnerItemComponent>();
            if (!item.spawnItem.Active) continue;
            var price = item.price.Transform;
            var creature = place - item.spawnItem.Transform.Position;
            var away = new Vector2(creature.X, creature.Z).Length() / size;
            item.price.Active = away < (item.price.Active ? Goes : calm.IsHandFree ? Comes : 0);
            var isBefore = MathF.Abs(creature.X) < Rim * size && creature.Z > -Near && creature.Z < Behind * size;
            foreach (var part in item.skin) part.color = part.color.WithAlpha(isBefore ? Clear : 1);
            var side = ChooseSide(creature / size, price.LocalPosition.X);
            var goal = item.priceInFront + (side == 0 ? default : new Vector3(side * MathF.Max(HalfWidth * size + side * creature.X, BesideBubble), Up, Back));
            if (price.LocalPosition == goal) continue;
            var next = Vector3.Distance(price.LocalPosition, goal) < 0.01f ? goal : Vector3.Lerp(price.LocalPosition, goal, MathF.Min(Speed * dt, 1));
            if (side != 0 && MathF.Abs(next.Z - goal.Z) < Settled) next.X = goal.X; // on the run he would catch up with it, or it would slide over his face
            price.LocalPosition = next;
        }
    }

    /// <returns>-1 for the left, 1 for the right, 0 for its place in front.</returns>
    static int ChooseSide(Vector3 creature, float now)
    {
        var stay = now == 0 ? 0 : Stay;
        if (MathF.Abs(creature.X) > HalfWidth + stay || creature.Z > Near + stay || creature.Z < Far - stay) return 0;
        return creature.X < Stay * MathF.Sign(now) ? 1 : -1;
    }
}
