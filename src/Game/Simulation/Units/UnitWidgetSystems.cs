using System.Numerics;

namespace Grellix.Game;

/// <summary>A unit has paid something at once, not by way of the load.</summary>
public readonly record struct ImmediatelyCurrencyAddedEvent(Entity entityId, string currencyKey, BigDouble amount);

/// <summary>Shows over a unit for a second what it has paid, and over the player's creature as it eats what its last catches have put into the load. Health is never covered by that: the panel of the load counts it, too.</summary>
public sealed class UnitCurrencyEffectUiDynamicDataSystem(World world, UiDynamicContext context) : GameSystem
{
    const float Seconds = 1, HeadHeight = 12, Offset = 6;

    readonly EventStream<ImmediatelyCurrencyAddedEvent> payments = world.Events<ImmediatelyCurrencyAddedEvent>();
    readonly EventStream<HeroCollectCurrencyEventData> catches = world.Events<HeroCollectCurrencyEventData>();
    readonly EventStream<UnitEatenEvent> meals = world.Events<UnitEatenEvent>();
    TimedUiData<UnitCurrencyEffectUiDynamicData>? effects;
    Func<Entity, UnitCurrencyEffectUiDynamicData, bool>? hasRoom;
    (string Key, BigDouble Amount) loaded = ("", BigDouble.Zero);
    double loadShownAt = double.NegativeInfinity;

    public override void Wake()
    {
        effects = new TimedUiData<UnitCurrencyEffectUiDynamicData>(world, context, static lifetime => new UnitCurrencyEffectUiDynamicData(lifetime));
        hasRoom = (entity, data) =>
        {
            if (!data.IsLoad) return true;
            data.WorldPos = OverHead(entity); // it runs on
            return HasRoom(data.WorldPos);
        };
    }

    public override void Update(float dt)
    {
        foreach (var payment in payments)
        {
            if (!payment.entityId.IsAlive || effects!.IsShown(payment.entityId)) continue;
            effects.Show(payment.entityId, Seconds, (entity, data) =>
                (data.CurrencyKey, data.Amount, data.WorldPos, data.IsLoad) = (payment.currencyKey, payment.amount, entity.Get<UnitComponent>().position, false));
        }

        foreach (var caught in catches)
            if (caught.isPlayer) loaded = (caught.key, caught.key == loaded.Key ? loaded.Amount + caught.amount : caught.amount);
        foreach (var meal in meals)
            if (loaded.Amount >= 1 && meal.catcherHeroEntityId is { IsAlive: true } hero && hero.Has<PlayerHeroMarker>() && !effects!.IsShown(hero) && !IsTooSoon) ShowLoaded(hero);

        effects!.Update(dt, hasRoom!);
    }

    public override void Dispose() => effects?.Dispose();

    bool IsTooSoon => Clock.Time < loadShownAt + GatheredNumber.PauseAtRest && world.System<LoiteringSystem>() is { HasStoodLong: true };

    static Vector3 OverHead(Entity player) => player.Get<HeroComponent>() is var hero ? hero.position + HeadHeight * hero.scale * Vector3.UnitY : default;

    bool HasRoom(Vector3 place) => world.System<PlayerHealthUiDynamicDataSystem>() is not { IsShown: true } && world.System<WorldViewUpdateSystem>()?.IsOnBar(place + Offset * Vector3.UnitY) != true;

    /// <summary>Whole coins only. The rest comes with the next ones.</summary>
    void ShowLoaded(Entity player)
    {
        var whole = BigDouble.Floor(loaded.Amount);
        var place = OverHead(player);
        loaded.Amount -= whole;
        loadShownAt = Clock.Time;
        if (HasRoom(place)) effects!.Show(player, Seconds, (_, data) => (data.CurrencyKey, data.Amount, data.WorldPos, data.IsLoad) = (loaded.Key, whole, place, true));
    }
}

/// <summary>Offers to free a unit for an ad while the player is near it.</summary>
public sealed class UnitAdBlockUiDynamicDataSystem(World world, UiDynamicContext context, HeroesModel heroes) : TrackedUiDataSystem<UnitAdBlockUiDynamicData>(
    context, world.Filter.With<UnitComponent>().With<UnitAdBlockedMarker>().With<PlayerNearbyMarker>().Build(), static _ => new UnitAdBlockUiDynamicData())
{
    protected override void Fill(Entity entity, UnitAdBlockUiDynamicData data)
    {
        var unit = entity.Get<UnitComponent>();
        (data.UnitKey, data.EntityId, data.WorldPos, data.Amount) = (unit.model.Key, entity, unit.position + unit.healthBarOffset, Promise(entity, heroes));
    }

    /// <summary>What it pays, and never less than it has said before.</summary>
    public static BigDouble Promise(Entity entity, HeroesModel heroes)
    {
        var (currency, worth) = entity.Get<UnitComponent>().model.PrimaryCurrency;
        ref var box = ref entity.Get<UnitAdBlockedMarker>();
        return box.promised = BigDouble.Max(box.promised, worth * heroes.LocationPlayer.GetExtraCurrencyPercent(currency));
    }
}

/// <summary>The player has watched the ad, and has what it pays.</summary>
public readonly record struct UnitAdUnblockRequestedEventData(Entity unitEntityId);

/// <summary>What was freed leaps to the player.</summary>
public sealed class UnitAdUnblockSystem(World world) : GameSystem
{
    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly EventStream<UnitAdUnblockRequestedEventData> requests = world.Events<UnitAdUnblockRequestedEventData>();

    public override void Update(float dt)
    {
        foreach (var request in requests)
            if (request.unitEntityId is { IsAlive: true } box) Free(box);
    }

    void Free(Entity box)
    {
        box.Remove<UnitAdBlockedMarker>();
        if (!players.TryFirst(out var player)) return;
        ref var unit = ref box.Get<UnitComponent>();
        unit.currentHealth = BigDouble.Zero;
        UnitFsm.JumpToHero(ref unit.stateMachine, player);
        box.Set(new UnitIsCatchedMarker { catcherHeroEntityId = player });
    }
}

/// <summary>Shows what a unit pays, until its health takes that place.</summary>
public sealed class UnitCurrencyIconUiDynamicDataSystem(World world, UiDynamicContext context) : TrackedUiDataSystem<UnitCurrencyIconUiDynamicData>(
    context,
    world.Filter.With<UnitComponent>().With<UnitCurrencyIconMarker>()
        .Without<UnitFsmStates.Dead>().Without<UnitFsmStates.JumpingToHero>().Without<UnitDeadMarker>().Without<UnitCatchingMarker>().Build(),
    static _ => new UnitCurrencyIconUiDynamicData())
{
    protected override void Fill(Entity entity, UnitCurrencyIconUiDynamicData data)
    {
        var unit = entity.Get<UnitComponent>();
        data.UnitKey = unit.model.Key;
        data.WorldPos = unit.position + unit.healthBarOffset;
        data.Scale = entity.Get<ScaleComponent>().scale;
        data.CurrencyKey = unit.model.CurrencyIcon ?? "";
    }
}

/// <summary>Shows over a herd what one of them pays, until the player has caught the first, and what he lacks for that.</summary>
public sealed class HerdWorthSystem(World world, UiDynamicContext context, HeroesModel heroes, FogAreasModel fog, UnitZoneHeroEnterSystem advice) : TrackedUiDataSystem<UnitCurrencyIconUiDynamicData>(
    context,
    world.Filter.With<UnitZoneComponent>().With<InLocationZoneMarker>().With<UnitZoneVisibleMarker>().With<UnitZoneActiveMarker>().With<UnitZoneUnlockedMarker>().Without<UnitZoneClearedMarker>().Build(),
    static _ => new UnitCurrencyIconUiDynamicData())
{
    /// <summary>Over the far edge of their ring, where it hides none of them.</summary>
    const float Height = 5;

    readonly Filter free = world.Filter.With<UnitComponent>().Without<UnitFsmStates.Dead>().Without<UnitFsmStates.JumpingToHero>().Without<UnitDeadMarker>().Without<UnitCatchingMarker>().Build();

    protected override void Fill(Entity entity, UnitCurrencyIconUiDynamicData data)
    {
        var zone = entity.Get<UnitZoneComponent>();
        var unit = zone.model.Unit;
        var isNew = unit is { WasCaught: false, IsHuntOnlyOnQuest: false, CurrencyIcon: null, IsTooLarge: false, AdBlockBehaviour: UnitAdBlockBehaviour.None } && !zone.model.IsMiniGameZone && !fog.IsCatchingLockedAtPosition(zone.position);
        var place = zone.position + new Vector3(0, Height, zone.model.PatrolBox.X);
        if (isNew && unit.IsPrize) isNew = TryFind(unit, ref place);
        var (key, amount) = isNew ? unit.PrimaryCurrency : ("", BigDouble.Zero);
        (data.UnitKey, data.WorldPos, data.Scale, data.Room) = (unit.Key, place, 1, unit.Size);
        data.IsHerd = !unit.IsPrize;
        data.LacksHorn = isNew && advice.LacksHorn(unit);
        (data.CurrencyKey, data.Amount, data.Coins) = (key, Pay(key, amount), isNew && key != CurrencyKeys.Money ? Pay(CurrencyKeys.Money, unit.CurrentCost.GetValueOrDefault(CurrencyKeys.Money, BigDouble.Zero)) : BigDouble.Zero);

        BigDouble Pay(string currency, BigDouble worth) => isNew && heroes.LocationPlayerOrNone is { } hero ? worth * hero.GetExtraCurrencyPercent(currency) : worth;
    }

    /// <summary>A prize swims alone, and far from its ring: its worth goes with it.</summary>
    bool TryFind(UnitModel kind, ref Vector3 place)
    {
        foreach (var entity in free)
        {
            var unit = entity.Get<UnitComponent>();
            if (unit.model != kind) continue;
            place = unit.position + unit.healthBarOffset;
            return true;
        }

        return false;
    }
}
