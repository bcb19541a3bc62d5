namespace Grellix.Game;

/// <summary>A unit that no tentacle holds recovers, on red ground at once from who gets nowhere: only who moves goes on where he let go. On a planet it stays as it was while the creature has fallen: whoever goes on there finds the giant as tired as he left him. At home a giant stays so until he is caught.</summary>
public sealed class UnitHealthRegenSystem(World world, MinigamesModel minigames, LoiteringSystem loitering) : GameSystem
{
    /// <summary>A giant who has lost his opponent catches his breath for so long before he gets well.</summary>
    const double SecondsToBreathe = 5;

    /// <summary>In a second.</summary>
    const float ShareFromStander = 1;

    readonly Filter free = world.Filter.With<UnitComponent>().Without<UnitCatchingMarker>().Without<UnitIsCatchedMarker>().Build();
    readonly Filter giants = world.Filter.With<UnitComponent>().With<GiantMarker>().Build();
    readonly EventStream<HeroKilledEvent> deaths = world.Events<HeroKilledEvent>();
    readonly ComponentStore<UnitComponent> units = world.Store<UnitComponent>();

    public override void Update(float dt)
    {
        foreach (var death in deaths)
            if (death.targetEntityId.IsAlive && death.targetEntityId.Has<PlayerHeroMarker>())
                foreach (var giant in giants) giant.Get<GiantMarker>().staysTired = !units.Get(giant).isMinigame;

        var hasFallen = minigames.CurrentModel is { IsDead: true };
        foreach (var entity in free)
        {
            ref var unit = ref units.Get(entity);
            var most = unit.model.MaxHealth;
            if (unit.currentHealth == most || hasFallen && unit.isMinigame || entity.TryGet<GiantMarker>(out var giant) && (giant.staysTired || Clock.Time < unit.releasedAt + SecondsToBreathe)) continue;
            var share = loitering.IsStandingInFight && unit.model.Def.visibleAttackZone ? ShareFromStander : unit.model.Def.healthRegenSpeed;
            unit.currentHealth = BigDouble.Min(unit.currentHealth + most * (dt * share), most);
        }
    }
}
