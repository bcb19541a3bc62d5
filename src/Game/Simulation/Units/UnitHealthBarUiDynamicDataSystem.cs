using System.Numerics;

namespace Grellix.Game;

/// <summary>Shows what tentacles have left of a unit while it gets less, and how its armour stands up to shots.</summary>
public sealed class UnitHealthBarUiDynamicDataSystem(World world, UiDynamicContext context) : GameSystem
{
    const float LingerSeconds = 1.2f;

    /// <summary>A prize that got away: whoever runs after it sees what he has done already.</summary>
    const float SecondsOfPrize = 8;

    readonly Filter caught = world.Filter.With<UnitComponent>().With<UnitCatchingMarker>()
        .Without<UnitFsmStates.JumpingToHero>().Without<UnitFsmStates.Dead>().Without<UnitDeadMarker>().Build();
    readonly Filter hit = world.Filter.With<UnitComponent>().With<UnitHasArmorMarker>().With<UnitHealthVisibleMarker>()
        .Without<UnitFsmStates.JumpingToHero>().Without<UnitFsmStates.Dead>().Without<UnitDeadMarker>().Build();
    readonly Filter free = world.Filter.With<UnitComponent>().With<PlayerNearbyMarker>()
        .Without<UnitCatchingMarker>().Without<UnitIsCatchedMarker>().Without<UnitFsmStates.Dead>().Without<UnitDeadMarker>().Build();
    TimedUiData<UnitHealthBarUiDynamicData>? bars;

    public override void Wake() => bars = new TimedUiData<UnitHealthBarUiDynamicData>(world, context, static lifetime => new UnitHealthBarUiDynamicData(lifetime));

    public override void Update(float dt)
    {
        foreach (var entity in caught) bars!.Show(entity, LingerSeconds, static (entity, data) => Fill(entity, data));
        foreach (var entity in hit) bars!.Show(entity, LingerSeconds, static (entity, data) => Fill(entity, data));
        foreach (var entity in free)
            if (IsTired(entity.Get<UnitComponent>()) || SlipOf(entity) >= SlipReason.BusyArms) bars!.Show(entity, IsTired(entity.Get<UnitComponent>()) && entity.Get<UnitComponent>().model.IsPrize ? SecondsOfPrize : LingerSeconds, static (entity, data) => Fill(entity, data));
        world.Commit();
        RenderWorld.Current.KeptInSight?.Prey.Clear();
        bars!.Update(dt, static (entity, data) => Fill(entity, data) && KeepInSight(entity));
    }

    public override void Dispose() => bars?.Dispose();

    /// <summary>Who runs after him sees that the chase is worth it.</summary>
    static bool IsTired(in UnitComponent unit) => unit.model.Tires && unit.currentHealth < unit.model.MaxHealth;

    static SlipReason SlipOf(Entity entity) => entity.TryGet<UnitSlippedMarker>(out var slipped) && Clock.Time < slipped.until ? slipped.reason : SlipReason.None;

    /// <summary>Nothing hides whom the player hunts.</summary>
    static bool KeepInSight(Entity entity)
    {
        if (!entity.Has<PlayerNearbyMarker>() || RenderWorld.Current.KeptInSight is not { } player) return true;
        var unit = entity.Get<UnitComponent>();
        player.Prey.Add(new Vector4(UnitAsideComponent.PositionOf(entity) + unit.healthBarOffset / 2, unit.outline * unit.unitScale));
        return true;
    }

    /// <returns>Whether it is still shown: it goes as soon as the unit flies, or recovers, unless it says why somebody got away, or how tired he is.</returns>
    static bool Fill(Entity entity, UnitHealthBarUiDynamicData data)
    {
        if (entity.Has<UnitFsmStates.JumpingToHero>() || entity.Has<UnitFsmStates.Dead>()) return false;
        var unit = entity.Get<UnitComponent>();
        var (recovers, wasWord) = (unit.currentHealth > data.Health, data.Slip >= SlipReason.BusyArms);
        data.UnitKey = unit.model.Key;
        data.Health = unit.currentHealth;
        data.MaxHealth = unit.model.MaxHealth;
        data.ExtraCurrency = entity.TryGet<UnitExtraCurrencyComponent>(out var extra) ? extra.extraCurrency : null;
        data.RemainingCatchTime = MathF.Max(unit.model.MaxCatchTimeSeconds - (entity.TryGet<UnitCatchingMarker>(out var held) ? held.catchingTime : 0), 0);
        data.MaxCatchTime = unit.model.MaxCatchTimeSeconds;
        data.Armor = unit.currentArmor;
        data.MaxArmor = unit.model.MaxArmor;
        data.Slip = SlipOf(entity);
        data.WorldPos = UnitAsideComponent.PositionOf(entity) + unit.healthBarOffset;
        data.Feet = unit.position.Y;
        data.Scale = entity.Get<ScaleComponent>().scale;
        if (wasWord && data.Slip == SlipReason.None && !entity.Has<UnitCatchingMarker>()) return false; // nobody has touched it, so there is no health to show
        return !recovers || data.Slip != SlipReason.None || IsTired(unit);
    }
}
