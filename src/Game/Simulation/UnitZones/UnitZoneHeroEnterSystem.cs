using System.Numerics;

namespace Grellix.Game;

/// <summary>Marks the zones in which a hero stands. Who comes in frightens the timid units there, a few at a time. Who can't catch them yet is told why, once in a while, as long as he stays. That they are too large he hears before he comes in.</summary>
public sealed class UnitZoneHeroEnterSystem(World world, UnitsModel kinds, UpgradesModel upgrades, NextPurchase purchase) : GameSystem
{
    const int BATCH_SIZE = 5, BATCH_INTERVAL_FRAMES = 10, WaysToTakeFright = 4;
    const float SCARED_COOLDOWN_SECONDS = 8;

    /// <summary>Whoever has caught so many kinds that run away needs no lesson.</summary>
    const int KindsToLearn = 2;

    /// <summary>Whoever has caught so many of them has seen how they run. Until then it is said to who stands among them with empty arms for so long.</summary>
    const int CatchesToLearn = 20;

    const float SecondsToWait = 3;

    /// <summary>So far before their ring.</summary>
    const float Sight = 12;

    /// <summary>So long nobody is told the same again of the same animals.</summary>
    const double SecondsToRemember = 120;

    readonly Filter zones = world.Filter.With<UnitZoneComponent>().With<InLocationZoneMarker>().With<UnitZoneActiveMarker>().Build();
    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().With<PositionComponent>().Build();
    readonly Filter heroes = world.Filter.With<HeroComponent>().With<PositionComponent>().Build();
    readonly Filter fleeing = world.Filter.With<UnitInDangerMarker>().With<UnitFsmStates.Escaping>().Build();
    readonly Dictionary<string, double> advisedAt = [];
    float waited;
    bool isAsked;

    public override void Update(float dt)
    {
        waited = players.TryFirst(out var hunter) && hunter.Get<HeroComponent>().velocity == default && !hunter.Has<HeroIsFishingMarker>() ? waited + dt : 0;
        foreach (var entity in zones)
        {
            ref var zone = ref entity.Get<UnitZoneComponent>();
            var isInside = IsAnyIn(heroes, new GroundBox(zone.position, zone.model.PatrolBox));
            if (!isInside) entity.Remove<UnitZoneHeroInsideMarker>();
            else if (!entity.Has<UnitZoneHeroInsideMarker>())
            {
                entity.Set<UnitZoneHeroInsideMarker>();
                if (!entity.Has<UnitZoneScaredCooldownComponent>()) TriggerScaredForZone(entity, ref zone);
            }

            if (isInside && Advice(zone.model.Unit) is { } advice && IsAnyIn(players, new GroundBox(zone.position, zone.model.PatrolBox))) Advise(zone.model.Unit, advice);
            else if (!advisedAt.ContainsKey(zone.model.UnitKey) && IsAnyIn(players, new GroundBox(zone.position, zone.model.PatrolBox + new Vector3(Sight))) && zone.model.Unit.IsTooLarge) Advise(zone.model.Unit, UiConstants.Messages.UNITS_TOO_LARGE);

            if (entity.Has<UnitZoneScaredCooldownComponent>() && (entity.Get<UnitZoneScaredCooldownComponent>().remainingTime -= dt) <= 0)
                entity.Remove<UnitZoneScaredCooldownComponent>();
        }

        isAsked = false;
    }

    string? Advice(UnitModel unit) =>
        unit.IsTooLarge ? UiConstants.Messages.UNITS_TOO_LARGE
        : LacksHorn(unit) ? UiConstants.Messages.UNITS_ARMORED
        : unit.Def.armor is not null && HornShots == 1 ? UiConstants.Messages.UNITS_OPENED_SINGLY
        : LosesFirst(unit) ? UiConstants.Messages.UNITS_RUN_AWAY
        : null;

    /// <summary>The player stands and waits while they run, or keep away from him, and has caught hardly any kind that does so.</summary>
    bool LosesFirst(UnitModel unit) => unit is { BehaviourType: UnitBehaviourType.escaper, CaughtCount: < CatchesToLearn }
        && players.TryFirst(out var player) && player.Get<HeroComponent>().velocity == default && (waited >= SecondsToWait || !unit.WasCaught && UnitInDangerMarker.IsAnyInDangerOf(player, fleeing))
        && kinds.AllValues.Count(static kind => kind is { BehaviourType: UnitBehaviourType.escaper, WasCaught: true }) < KindsToLearn;

    void Advise(UnitModel unit, string advice)
    {
        if (advisedAt.TryGetValue(unit.Key, out var last) && Clock.Time < last + SecondsToRemember) return;
        if (advice == UiConstants.Messages.UNITS_RUN_AWAY && !world.System<RightMomentSystem>().MayAnswer) return; // it would be left out, and not come again for long
        if (!isAsked && advice is UiConstants.Messages.UNITS_ARMORED or UiConstants.Messages.UNITS_TOO_LARGE && world.System<WorldViewUpdateSystem>() is { IsSignOpen: true }) return;
        advisedAt[unit.Key] = Clock.Time;
        if (advice == UiConstants.Messages.UNITS_ARMORED && upgrades.MainUpgrades.Find(static row => row is { UpgradeDisplayKey: UpgradesMenuWidget.Horn, IsOffered: true }) is { } horn) purchase.Advise(horn);
        world.PublishNextFrame(new UINotificationMessageEventData(advice, unit.SizeToHold));
    }

    /// <summary>He has touched the place, perhaps somebody whom he can't catch.</summary>
    public void SayAgain()
    {
        advisedAt.Clear();
        isAsked = true;
    }

    public bool LacksHorn(UnitModel unit) => unit.Def.armor is not null && HornShots == BigDouble.Zero;

    /// <summary>So many shells it cracks at once. With a single shot all tentacles but one have nothing to do.</summary>
    BigDouble HornShots => players.TryFirst(out var player) && player.TryGet<BlasterComponent>(out var horn) ? horn.model.AttacksCount : BigDouble.Zero;

    static bool IsAnyIn(Filter heroes, GroundBox box)
    {
        foreach (var hero in heroes)
            if (box.Contains(hero.Get<PositionComponent>().position)) return true;
        return false;
    }

    static void TriggerScaredForZone(Entity entity, ref UnitZoneComponent zone)
    {
        entity.Set(new UnitZoneScaredCooldownComponent { remainingTime = SCARED_COOLDOWN_SECONDS });
        zone.scaredAnimIndex = Chance.Whole(0, WaysToTakeFright);
        var count = 0;
        foreach (var unit in entity.Get<UnitSpawnerBaseComponent>().units)
        {
            if (unit.Get<UnitComponent>().model.isScared != true || !unit.Has<UnitFsmStates.Patrol>() || unit.Has<PendingScaredComponent>()) continue;
            unit.Set(new PendingScaredComponent { framesRemaining = count++ / BATCH_SIZE * BATCH_INTERVAL_FRAMES });
        }
    }
}
