namespace Grellix.Game;

/// <summary>A short buzz at each catch of the player's creature.</summary>
public sealed class VibroPlayerCatchSystem(World world, HeroesModel heroes, IVibration vibration) : GameSystem
{
    readonly EventStream<UnitCatchEvent> catches = world.Events<UnitCatchEvent>();

    public override void Update(float dt)
    {
        foreach (var caught in catches)
            if (heroes.TryGetByGuid(caught.heroGuid, out var hero) && hero.IsPlayer) vibration.PlayWarning();
    }
}
