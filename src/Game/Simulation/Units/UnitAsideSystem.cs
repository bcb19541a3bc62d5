using System.Numerics;

namespace Grellix.Game;

/// <summary>Units that would hide the face of the player's creature step aside: large ones, and those that fly.</summary>
/// <remarks>They really go there, so what is drawn for them and reaches for them goes along. Small ones never stand that high.</remarks>
public sealed class UnitAsideSystem(World world) : GameSystem
{
    /// <summary>From the creature's place, at its usual size: the middle of the face, how far it reaches above and below, and how much farther to the sides.</summary>
    static readonly Vector3 face = new(0, 8, -5);
    const float FaceRadius = 3, FaceSide = 1;

    /// <summary>Of a unit's body, at its usual size.</summary>
    const float BodyHeight = 2, BodyRadius = 2.2f;

    /// <summary>Smaller than so many times the creature's size, who walks never stands before its face, and who flies is gone soon once it is held.</summary>
    const float LeastSize = 1.2f;

    /// <summary>Of what is in the way, so much is left behind in a second.</summary>
    const float Haste = 16;

    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<PositionComponent>().With<ScaleComponent>().Build();
    readonly Filter near = world.Filter.With<UnitComponent>().With<PositionComponent>().With<ScaleComponent>().With<PlayerNearbyMarker>()
        .Without<UnitFsmStates.JumpingToHero>().Without<UnitDeadMarker>().Build();
    readonly ComponentStore<PositionComponent> positions = world.Store<PositionComponent>();
    readonly ComponentStore<ScaleComponent> scales = world.Store<ScaleComponent>();
    readonly ComponentStore<NavMeshAgentComponent> agents = world.Store<NavMeshAgentComponent>();
    readonly ComponentStore<UnitCatchingMarker> held = world.Store<UnitCatchingMarker>();

    public override void Update(float dt)
    {
        if (Camera.Main is not { } camera || !players.TryFirst(out var player)) return;
        var (place, size) = (positions.Get(player).position, scales.Get(player).root.LocalScale.Y);
        var middle = place + face * size;
        var sight = Maths.Direction(camera.Transform.Position - middle);
        foreach (var unit in near)
        {
            ref var position = ref positions.Get(unit).position;
            var unitSize = scales.Get(unit).scale;
            if (unitSize < size * LeastSize && (position.Y <= 0 || held.Has(unit))) continue;
            var covered = Covered(position, unitSize, middle, size, sight);
            if (covered <= 0) continue;
            var away = Maths.Direction((position - place) with { Y = 0 });
            if (away == default) away = -Vector3.UnitZ;
            Push(unit, ref position, away * (covered * Haste), dt);
        }
    }

    /// <summary>How far a unit reaches over the face, as seen along the line of sight.</summary>
    static float Covered(Vector3 unit, float unitSize, Vector3 middle, float size, Vector3 sight)
    {
        var way = unit + Vector3.UnitY * (BodyHeight * unitSize) - middle;
        var before = Vector3.Dot(way, sight);
        if (before < -BodyRadius * unitSize) return 0;
        var aside = way - sight * before;
        aside.X -= Math.Clamp(aside.X, -FaceSide * size, FaceSide * size);
        return BodyRadius * unitSize + FaceRadius * size - aside.Length();
    }

    void Push(Entity unit, ref Vector3 position, Vector3 velocity, float dt)
    {
        if (agents.TryGet(unit, out var walker) && walker.agent.Enabled) walker.agent.Velocity = velocity;
        else if (walker.agent is null) position += velocity * dt;
        else if (world.Ground.Nearest((position + velocity * dt) with { Y = 0 }, 1, out var ground)) position = ground with { Y = position.Y };
    }
}
