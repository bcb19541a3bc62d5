using System.Numerics;

namespace Grellix.Game;

/// <summary>On a building with mines: the bar that shows how full they are.</summary>
public struct MinesComponent
{
    public SceneObject bar;

    /// <summary>As long as the bar when they are full, else shorter.</summary>
    public SceneObject progress;
}

public sealed class MinesProvider : EntityProvider<MinesComponent>;

/// <summary>Shows at each building how full its mines are together. Between the counters at the edge nobody would know whose bar it is.</summary>
public sealed class MinesProgressSystem(World world, MinesModel mines) : GameSystem
{
    readonly Filter constructions = world.Filter.With<ConstructionComponent>().With<MinesComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in constructions)
        {
            var (amount, capacity) = (BigDouble.Zero, BigDouble.Zero);
            foreach (var key in entity.Get<ConstructionComponent>().model.Mines)
                if (mines.Get(key) is { IsActive: true } mine)
                {
                    amount += mine.CurrentProductionAmount;
                    capacity += mine.ProductionCapacity;
                }

            var looks = entity.Get<MinesComponent>();
            looks.bar.Active = capacity != BigDouble.Zero && world.System<WorldViewUpdateSystem>().IsClearlySeen(looks.bar.Transform.Position, wasHidden: !looks.bar.Active);
            if (looks.bar.Active) looks.progress.Transform.LocalScale = new Vector3((amount / capacity).ToFloatUnsafe(), 1, 1);
        }
    }
}
