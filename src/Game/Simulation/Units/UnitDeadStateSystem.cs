/*
 * Marks each dead unit and publishes its destroy request for the next frame.
 */
namespace Grellix.Game;

/// <summary>Asks for the removal of what has died.</summary>
public sealed class UnitDeadStateSystem(World world) : GameSystem
{
    readonly Filter dead = world.Filter.With<UnitComponent>().With<UnitFsmStates.Dead>().Without<UnitDeadMarker>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in dead)
        {
            // The filter excludes this marker, so later updates don't ask again.
            entity.Set<UnitDeadMarker>();
            world.PublishNextFrame(new UnitDestroyRequestedEventData(entity));
        }
    }
}
