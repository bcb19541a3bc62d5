using System.Numerics;

namespace Grellix.Game;

static partial class SoundKeys
{
    public const string TwinkleFalls = "Twinkle_Falls", TwinkleCaught = "Twinkle_Caught";
}

/// <summary>On a ring that holds some of an event's currency.</summary>
public struct MultiprogressUnitZoneComponent;

/// <summary>On the template of a carrier's mark.</summary>
public sealed class CarrierMark : Script
{
    /// <summary>It falls from the sky on its trigger "fall".</summary>
    public Animator animator = null!;

    /// <summary>Shown on who carries more than one.</summary>
    public SceneObject second = null!;

    /// <summary>Shows him over the herd, as long as the player learns whom to catch.</summary>
    public SceneObject pointer = null!;
}

/// <summary>
/// Lets the currency of an event fall into the rings, where animals carry it until they are caught. A ring has as many carriers as slots: whoever is free takes
/// what nobody carries, and who carries too much loses it. So neither a place that is left nor a ring that closes leaves anything behind.
/// Nothing falls before the event has introduced itself: nobody would know what it is.
/// </summary>
public sealed class MultiprogressEventSpawnSystem(
    World world, TimedEventsModel events, MultiprogressEventSpawnsModel spawns, MultiprogressEventProgressesModel progresses, LocationsModel locations, GameData gameData,
    GamePropertiesModel properties, MultiprogressHomecomingSystem homecoming, GuidanceModel guidance, TemplateCache templates, ISoundEffectService sounds) : GameSystem
{
    readonly Filter carriers = world.Filter.With<UnitComponent>().With<UnitExtraCurrencyComponent>().Without<UnitIsCatchedMarker>().Without<UnitDeadMarker>().Build();
    readonly Filter rings = world.Filter.With<UnitZoneComponent>().With<MultiprogressUnitZoneComponent>().Build();
    readonly EventStream<UnitCatchEvent> catches = world.Events<UnitCatchEvent>();

    public override void Update(float dt)
    {
        var shower = events.ActiveMultiprogress;
        if (shower is null && carriers.IsEmpty && rings.IsEmpty) return;

        foreach (var caught in catches)
        {
            if (!caught.entityId.IsAlive || !caught.entityId.TryGet<UnitExtraCurrencyComponent>(out var extra) || extra.point.assignedSlots == 0) continue;
            world.System<FishingRodsAttackSystem>().BookBatch(); // or for a moment it would be neither there nor in the load, and nobody were led home with the last of it
            extra.point.model.ProcessCaughtUnit(extra.point);
        }

        CountCarriers();
        foreach (var spawn in spawns.Values)
            foreach (var point in spawn.SpawnPoints)
                if (point.unitZone is { Entity.IsAlive: true } ring) LookAfter(point, ring);

        if (shower is not null && locations.Current.IsMain && !gameData.IsPlayingGalaxySkirmora && spawns.TryGet(shower.MultiprogressSpawn, out var own)
            && IsIntroduced(shower) && !progresses.IsFinished(shower))
        {
            while (own.ShouldAssignSlot && TryAssignSlot(own)) { }
        }
    }

    /// <summary>What a ring holds falls once more, after so many seconds: the view is on its way there.</summary>
    /// <returns>Who carries it.</returns>
    public Entity LetFallAgain(SpawnPoint point, float delay)
    {
        Entity carrier = default;
        foreach (var entity in carriers)
        {
            ref var extra = ref entity.Get<UnitExtraCurrencyComponent>();
            if (extra.point != point) continue;
            Hide(ref extra);
            (extra.hasFallen, extra.fallsAt) = (false, Clock.Time + delay);
            carrier = entity;
        }

        return carrier;
    }

    bool IsIntroduced(TimedEventModel shower) => shower.IsIntroduced || properties.Get(GameProperties.Booleans.CheatSkipPopups);

    void CountCarriers()
    {
        foreach (var spawn in spawns.Values)
            foreach (var point in spawn.SpawnPoints) point.fullSlots = 0;

        if (carriers.IsEmpty) return;
        var isToBeShown = homecoming.IsNew && guidance.Call != HomeCall.Treasure;
        foreach (var entity in carriers)
        {
            ref var extra = ref entity.Get<UnitExtraCurrencyComponent>();
            if (extra.point.fullSlots >= extra.point.assignedSlots)
            {
                Hide(ref extra);
                entity.Remove<UnitExtraCurrencyComponent>();
                continue;
            }

            extra.point.fullSlots++;
            var isInView = entity.Has<UnitVisibleMarker>() || !entity.Get<UnitComponent>().model.IsAffectedByVisibilitySystem;
            if (!isInView) Hide(ref extra);
            else if (extra.visualInstance is null && (extra.hasFallen || CanBeWatched(extra))) Show(entity, ref extra);
            if (extra.visualInstance?.Get<CarrierMark>() is { } mark) mark.pointer.Active = isToBeShown;
        }
    }

    /// <summary>No page hides the place.</summary>
    static bool CanBeWatched(in UnitExtraCurrencyComponent extra) => Clock.Time >= extra.fallsAt && (Showing.IsViewAway || App.Current.Navigator is not { Count: > 1 });

    static void LookAfter(SpawnPoint point, UnitZoneModel ring)
    {
        if (point.assignedSlots > 0 && !point.model.IsSpawnPointAvailable(point)) point.model.TakeSlotsBack(point);
        var holds = point.assignedSlots > 0;
        if (holds != ring.Entity.Has<MultiprogressUnitZoneComponent>())
        {
            if (holds) ring.Entity.Set<MultiprogressUnitZoneComponent>();
            else ring.Entity.Remove<MultiprogressUnitZoneComponent>();
        }

        if (point.fullSlots < point.assignedSlots) FindCarrier(point, ring);
    }

    /// <summary>Without one it waits for the next animal that comes.</summary>
    static void FindCarrier(SpawnPoint point, UnitZoneModel ring)
    {
        foreach (var unit in ring.Entity.Get<UnitSpawnerBaseComponent>().units)
        {
            if (!unit.IsAlive || unit.Has<UnitExtraCurrencyComponent>() || unit.Has<UnitCatchingMarker>() || unit.Has<UnitIsCatchedMarker>() || unit.Has<UnitDeadMarker>()) continue;
            unit.Set(new UnitExtraCurrencyComponent { extraCurrency = new() { [point.model.Currency] = point.currencyCount }, point = point });
            point.fullSlots++;
            return;
        }
    }

    static bool TryAssignSlot(MultiprogressEventSpawnModel spawn)
    {
        var (chosen, count, room) = (default(SpawnPoint), 0, -1);
        foreach (var point in spawn.SpawnPoints)
        {
            if (!CanTakeSlot(point)) continue;
            if (room < 0) room = spawn.CountRoom();
            if (spawn.CountRoom(point) == room && Chance.Whole(0, ++count) == 0) chosen = point; // each is chosen as often as the others
        }

        if (chosen is null) return false;
        spawn.AddAssignedSlot(chosen);
        return true;
    }

    static bool CanTakeSlot(SpawnPoint point) =>
        point.currencyCount <= point.model.AmountToSpawn && point.assignedSlots < point.maximumEventUnitsConcurrent && point.model.IsSpawnPointAvailable(point)
        && point.unitZone is { Entity.IsAlive: true } ring && point.assignedSlots < ring.ActiveUnitCount;

    /// <summary>It falls when its carrier is in view for the first time, so nobody misses it.</summary>
    void Show(Entity unit, ref UnitExtraCurrencyComponent extra)
    {
        if (!unit.TryGet<SceneObjectComponent>(out var body) || !templates.TryGet(extra.point.model.Template, out var template)) return;
        var place = unit.Get<UnitComponent>();
        extra.visualInstance = SceneObjectPool.Instantiate(template, place.position, place.rotation, body.sceneObject.Transform);
        extra.visualInstance.Transform.LocalPosition = Vector3.Zero;
        if (extra.visualInstance.Get<CarrierMark>() is { } mark)
        {
            mark.second.Active = extra.point.currencyCount > 1;
            if (!extra.hasFallen) mark.animator.SetTrigger("fall");
        }

        if (!extra.hasFallen) sounds.PlayOneShot(SoundKeys.TwinkleFalls);
        extra.hasFallen = true;
    }

    static void Hide(ref UnitExtraCurrencyComponent extra)
    {
        if (extra.visualInstance is null) return;
        SceneObjectPool.Destroy(extra.visualInstance);
        extra.visualInstance = null;
    }
}
