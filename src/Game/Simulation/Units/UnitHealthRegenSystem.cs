namespace Grellix.Game;

/// <summary>A unit that no tentacle holds recovers, on red ground at once from who gets nowhere: only who moves goes on where he let go. At home a giant stays as tired as one has left him until he is caught, on a planet while the creature has fallen.</summary>
public sealed class UnitHealthRegenSystem(World world, MinigamesModel minigames, LoiteringSystem loitering) : GameSystem
{
    /// <summary>A giant of a planet who has lost his opponent catches his breath for so long before he gets well.</summary>
    const double SecondsToBreathe = 5;

    /// <summary>In a second.</summary>
    const float ShareFromStander = 1;

    readonly Filter free = world.Filter.With<UnitComponent>().Without<UnitCatchingMarker>().Without<UnitIsCatchedMarker>().Build();
    readonly ComponentStore<UnitComponent> units = world.Store<UnitComponent>();

    public override void Update(float dt)
    {
        var hasFallen = minigames.CurrentModel is { IsDead: true };
        foreach (var entity in free)
        {
            ref var unit = ref units.Get(entity);
            var most = unit.model.MaxHealth;
            if (unit.currentHealth == most || hasFallen && unit.isMinigame || entity.Has<GiantMarker>() && (!unit.isMinigame || Clock.Time < unit.releasedAt + SecondsToBreathe)) continue;
            var share = loitering.IsStandingInFight && unit.model.Def.visibleAttackZone ? ShareFromStander : unit.model.Def.healthRegenSpeed;
            unit.currentHealth = BigDouble.Min(unit.currentHealth + most * (dt * share), most);
        }
    }
}
