/*
 * Takes contacts off their entities at each update, so what reads them must run before it.
 */
namespace Grellix.Game;

/// <summary>Contacts are known for one frame.</summary>
public sealed class CollisionsCleanupSystems(World world) : GameSystem
{
    readonly Filter touched = world.Filter.With<CollisionEnterComponent>().Build();

    public override void Update(float dt)
    {
        // The entity itself stays.
        foreach (var entity in touched) entity.Remove<CollisionEnterComponent>();
    }
}
