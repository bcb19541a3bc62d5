namespace Grellix.Game;

/// <summary>A unit that no tentacle holds recovers.</summary>
public sealed class UnitHealthRegenSystem(World world) : GameSystem
{
    readonly Filter free = world.Filter.With<UnitComponent>().Without<UnitCatchingMarker>().Without<UnitIsCatchedMarker>().Build();
    readonly ComponentStore<UnitComponent> units = world.Store<UnitComponent>();

    public override void Update(float dt)
    {
        foreach (var entity in free)
        {
            ref var unit = ref units.Get(entity);
            var most = unit.model.MaxHealth;
            if (unit.currentHealth != most) unit.currentHealth = BigDouble.Min(unit.currentHealth + most * (dt * unit.model.Def.healthRegenSpeed), most);
        }
    }
}
