/*
 * Moves units of a zone between three counters in its saved data: the pool, those waiting and
 * those alive. Once an interval has passed, the respawn command takes units from the pool into the
 * waiting count; the spawn command then turns waiting into living ones, and the convert command
 * frees their places. Zones with a pool get it refilled after a longer cooldown. The other
 * commands set up, fill, wound, unlock or speed up zones. Two start times, one for the interval
 * and one for the pool's cooldown, drive all this.
 */
namespace Grellix.Domain;

/// <summary>Fills new zones, and corrects what the configuration no longer allows.</summary>
public readonly record struct InitialConfigureUnitZonesCommand : ICommand;

/// <summary>
/// Can run again on saved data: only a newly created entry gets its starting counts, while an
/// existing one is merely cut down to the unit count of its def.
/// </summary>
public sealed class InitialConfigureUnitZonesCommandHandler(GameData gameData, LookupCollection<UnitZoneDef> defs, ITimeService time)
    : ICommandHandler<InitialConfigureUnitZonesCommand>
{
    public void Execute(CommandContext context, InitialConfigureUnitZonesCommand command)
    {
        foreach (var def in defs.Items)
        {
            var zone = gameData.UnitZones.Lookup.GetOrCreate(def.key, out var created);
            if (created)
            {
                zone.UnitCount.Value = def.manualSpawn ? 0 : def.unitCount; // nobody has called them yet
                // The first units come out of the pool: of 10 with 4 in the zone, 6 are left.
                // Without a pool the difference is negative and the limit makes it 0.
                zone.GlobalRespawnUnitCount.Value = SpawnTimer.Limit(def.globalUnitCount - def.unitCount, def.globalUnitCount);
                zone.LastSpawnTime.Value = time.Now;
            }
            else if (zone.UnitCount.Value > def.unitCount) zone.UnitCount.Value = def.unitCount;

            // Minigame zones may have any patrol area. For others the loaded def itself is
            // changed, so a patrol area of 5 with a spawn radius of 8 becomes 8 for all who read
            // it later.
            if (def.isMiniGameZone || def.maxPatrolArea >= def.spawnRadius) continue;
            def.maxPatrolArea = def.spawnRadius;
            Log.Error($"{def.key} patrol radius must be greater or equal to spawn radius");
        }
    }
}

/// <summary>Turns the intervals that have passed into units that wait to be spawned.</summary>
public readonly record struct UpdateUnitZoneRespawnCountCommand(string UnitZoneKey) : ICommand;

public sealed class UpdateUnitZoneRespawnCountCommandHandler(UnitZonesModel zones, ITimeService time)
    : ICommandHandler<UpdateUnitZoneRespawnCountCommand>, INonLoggedCommandHandler
{
    public void Execute(CommandContext context, UpdateUnitZoneRespawnCountCommand command)
    {
        var zone = zones.Get(command.UnitZoneKey);
        if (!zone.CanRespawn) return;

        // Units already waiting are not subtracted here. AddRespawns caps the waiting count at
        // this number instead.
        var freePlaces = zone.MaxUnitCount - zone.UnitCount;
        // Elapse also moves the start of the interval. With 10 seconds each, 25 passed and 3 free
        // places, it returns 2 and leaves a start 5 seconds ago.
        var count = SpawnTimer.Elapse(zone.Key, zone.Data.LastSpawnTime, time.Now, zone.SpawnTimeSeconds, freePlaces);
        // With 3 free places, one finished interval brings all 3 if the zone spawns together,
        // otherwise 1.
        zone.AddRespawns(zone.Def.spawnTogether && count > 0 ? freePlaces : count, freePlaces);
    }
}

/// <summary>Units have appeared in the world: so many in each zone.</summary>
public readonly record struct SpawnUnitsCommand(Dictionary<UnitZoneModel, int> UnitZones) : ICommand;

public sealed class SpawnUnitsCommandHandler : ICommandHandler<SpawnUnitsCommand>, INonLoggedCommandHandler
{
    public void Execute(CommandContext context, SpawnUnitsCommand command)
    {
        foreach (var (zone, count) in command.UnitZones)
        {
            // The same number goes from waiting to alive, so their sum, which CanRespawn compares
            // with the maximum, stays as it is. The caller must not pass more than are waiting, as
            // nothing limits it here.
            zone.Data.UnitCount.Value += count;
            zone.RespawnUnitCount -= count;
        }
    }
}

/// <summary>A giant has lost such a share of his health, or was caught: then it is 0.</summary>
public readonly record struct SetWoundUnitZoneCommand(UnitZoneModel UnitZone, float Share) : ICommand;

public sealed class SetWoundUnitZoneCommandHandler : ICommandHandler<SetWoundUnitZoneCommand>, INonLoggedCommandHandler
{
    /// <summary>
    /// Stored as given. The model shows the rest in per cent: a share of 0.25 leaves 75.
    /// </summary>
    public void Execute(CommandContext context, SetWoundUnitZoneCommand command) => command.UnitZone.Data.Wound.Value = command.Share;
}

/// <summary>A unit has left the world, and its place is free.</summary>
public readonly record struct ConvertUnitToTimerUnitZoneCommand(string UnitZoneKey) : ICommand;

public sealed class ConvertUnitToTimerUnitZoneCommandHandler(UnitZonesModel zones, ITimeService time)
    : ICommandHandler<ConvertUnitToTimerUnitZoneCommand>, INonLoggedCommandHandler
{
    public void Execute(CommandContext context, ConvertUnitToTimerUnitZoneCommand command)
    {
        var zone = zones.Get(command.UnitZoneKey);
        if (zone.UnitCount < 1) return;

        // A full zone has no interval running, so it starts with the first place that is freed.
        // Later losses leave it alone, or each catch would delay the next unit. The check must
        // come before the count goes down.
        if (zone.UnitCount == zone.MaxUnitCount) zone.Data.LastSpawnTime.Value = time.Now;
        zone.Data.UnitCount.Value--;
        // The pool's cooldown starts here only if the zone asks for it and nobody is alive,
        // waiting or left in the pool.
        if (!zone.ActivateGlobalTimerOnClear || zone.HasActiveUnits) return;

        zone.Data.LastGlobalRespawnTime.Value = time.Now;
        context.Execute(new ScheduleCatchTimeNotificationCommand());
    }
}

/// <summary>Refills the pool once its cooldown is over.</summary>
public readonly record struct UpdateUnitZoneGlobalCooldownCommand(string UnitZoneKey) : ICommand;

public sealed class UpdateUnitZoneGlobalCooldownCommandHandler(UnitZonesModel zones, ITimeService time)
    : ICommandHandler<UpdateUnitZoneGlobalCooldownCommand>, INonLoggedCommandHandler
{
    public void Execute(CommandContext context, UpdateUnitZoneGlobalCooldownCommand command)
    {
        var zone = zones.Get(command.UnitZoneKey);
        if (!zone.HasGlobalCooldown || zone.IsGlobalCooldownActive) return;

        // Must come before the next two lines: the date is worked out from the last global respawn
        // time and from the respawn count, which picks the cooldown's length.
        zone.Data.LastSpawnTime.Value = zone.NextGlobalRespawnDate; // so the time since then counts for the new units
        zone.Data.LastGlobalRespawnTime.Value = time.Now;
        zone.Data.GlobalRespawnesCount.Value++;
        // Living and waiting units count towards the new pool: of 10, with 2 alive and 1 waiting,
        // 7 go in.
        zone.Data.GlobalRespawnUnitCount.Value = zone.MaxGlobalUnitCount - zone.ActiveUnitCount;
        context.Execute(new ScheduleCatchTimeNotificationCommand());
    }
}

/// <summary>Fills all free places at once.</summary>
public readonly record struct SetMaxUnitZoneRespawnCountCommand(string UnitZoneKey) : ICommand;

public sealed class SetMaxUnitZoneRespawnCountCommandHandler(UnitZonesModel zones, ITimeService time)
    : ICommandHandler<SetMaxUnitZoneRespawnCountCommand>, INonLoggedCommandHandler
{
    public void Execute(CommandContext context, SetMaxUnitZoneRespawnCountCommand command)
    {
        var zone = zones.Get(command.UnitZoneKey);
        var freePlaces = zone.MaxUnitCount - zone.UnitCount;
        // Units that already wait are not added on top, since the waiting count is capped at the
        // free places.
        zone.AddRespawns(freePlaces, freePlaces);
        zone.Data.LastSpawnTime.Value = time.Now;
    }
}

/// <summary>Ends both cooldowns.</summary>
public readonly record struct ForceResetUnitZoneGlobalRespawnTimeCommand(string UnitZoneKey) : ICommand;

public sealed class ForceResetUnitZoneGlobalRespawnTimeCommandHandler(UnitZonesModel zones) : ICommandHandler<ForceResetUnitZoneGlobalRespawnTimeCommand>
{
    public void Execute(CommandContext context, ForceResetUnitZoneGlobalRespawnTimeCommand command)
    {
        var zone = zones.Get(command.UnitZoneKey);
        zone.EndGlobalCooldown();
        // Shifts the start back from where it was, so time already passed still counts: 4 seconds
        // into an interval of 10 becomes 14. The length is the one in the def, without boosts.
        zone.Data.LastSpawnTime.Value = zone.Data.LastSpawnTime.Value.RemoveSeconds(zone.Def.spawnTimeSeconds);
    }
}

/// <summary>Pays for the end of the pool's cooldown.</summary>
public readonly record struct UnitZoneSkipGlobalTimerCommand(string UnitZoneKey) : ICommand;

public sealed class UnitZoneSkipGlobalTimerCommandHandler(UnitZonesModel zones, CurrenciesModel currencies, IAnalytics analytics)
    : ICommandHandler<UnitZoneSkipGlobalTimerCommand>
{
    public void Execute(CommandContext context, UnitZoneSkipGlobalTimerCommand command)
    {
        var zone = zones.Get(command.UnitZoneKey);
        // Read before the cooldown ends, because it follows from the seconds left and would be 0
        // afterwards. The analytics below need it too.
        var cost = zone.GlobalTimerSkipCost;
        // The first reason that applies is logged, and nothing is paid or changed. A special zone
        // passes the second test only when the skip costs nothing.
        var refusal = !zone.HasGlobalCooldown || !zone.IsGlobalCooldownActive ? "Cannot skip inactive global timer"
            : !zone.CanSkipGlobalTimer ? "Cannot skip non skippable global timer"
            : !currencies.Get(zone.GlobalTimerSkipCurrency).IsEnough(cost) ? "No enough currency to skip global timer"
            : null;
        if (refusal is not null)
        {
            Log.Error(refusal);
            return;
        }

        context.Execute(new SpendCurrenciesCommand(new Dictionary<string, BigDouble> { [zone.GlobalTimerSkipCurrency] = cost }, zone.UnitKey, "EngineZoneSkip", zone.UnitKey));
        zone.EndGlobalCooldown();

        var zoneArg = new AnalyticsArg("zone", zone.Key);
        zoneArg.Add(new AnalyticsArg("cost", cost));
        analytics.Send(new AnalyticsUntypedEvent(cost > 0 ? "SkipGlobalTimer" : "SkipGlobalTimer_Free", new AnalyticsArgCollection().Add(zoneArg)));
    }
}

/// <summary>Buys a zone.</summary>
public readonly record struct UnlockUnitZoneCommand(string UnitZoneKey) : ICommand;

public sealed class UnlockUnitZoneCommandHandler(UnitZonesModel zones, IAnalytics analytics) : ICommandHandler<UnlockUnitZoneCommand>
{
    public void Execute(CommandContext context, UnlockUnitZoneCommand command)
    {
        var zone = zones.Get(command.UnitZoneKey);
        // A zone without a price counts as unlocked and returns here, so the price below is not
        // null.
        if (zone.IsUnlocked) return;
        if (!zone.CanUnlock)
        {
            Log.Error($"No enough currency to unlock unit zone '{zone.Key}'");
            return;
        }

        context.Execute(new SpendCurrenciesCommand(zone.UnlockPrice!, zone.UnitKey, "UnlockUnitZone", zone.UnitKey));
        zone.Data.IsUnlocked.Value = true;
        analytics.Send(new AnalyticsUntypedEvent("Unlock_Unit_Zone", new AnalyticsArgCollection().Add("zone", zone.Key)));
    }
}
