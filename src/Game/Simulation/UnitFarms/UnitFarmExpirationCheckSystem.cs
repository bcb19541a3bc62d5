using System.Numerics;

namespace Grellix.Game;

public struct UnitFarmComponent
{
    public string key;
    public Vector3 position;
    public UnitFarmModel model;
}

/// <summary>Lets the crops of all farms grow by the clock, of locked ones, too.</summary>
public sealed class UnitFarmExpirationCheckSystem(World world) : GameSystem
{
    readonly Filter farms = world.Filter.With<UnitFarmComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in farms)
        {
            var farm = entity.Get<UnitFarmComponent>().model;
            if (farm.CanRespawn) world.Execute(new UpdateUnitFarmRespawnCountCommand(farm.Key));
        }
    }
}
