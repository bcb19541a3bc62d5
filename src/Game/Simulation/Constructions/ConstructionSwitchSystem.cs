namespace Grellix.Game;

/// <summary>Marks the buildings of the part of the location where the player is.</summary>
public sealed class ConstructionSwitchSystem(World world, GameData gameData)
    : LocationZoneSwitchSystemBase(world, gameData, world.Filter.With<ConstructionComponent>().Build())
{
    protected override string? GetLocationZone(Entity entity) => entity.Get<ConstructionComponent>().model.Def.locationZone;
}
