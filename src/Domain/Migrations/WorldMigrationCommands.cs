/*
 * Brings the level, helpers, gates and skins of an older game into the present data, and settles
 * its position and health. Most handlers ask OldEntries whether an entry is waiting, merge it and
 * then note it. The level takes two commands in a fixed order: the first may put the old level and
 * experience in place and clear the mark of the new count, and the second works out the new level
 * from the total. Gates and levels are only replaced by something greater, so later progress
 * stays.
 */
using System.Numerics;

namespace Grellix.Domain;

/// <summary>An old game's level and experience.</summary>
public readonly record struct LevelMigrationCommand : ICommand;

/// <summary>Counts the levels of an older game in the new way.</summary>
public readonly record struct NewLevelMigrationCommand : ICommand;

/// <summary>Where an old game's creature stood.</summary>
public readonly record struct PositionMigrationCommand : ICommand;

/// <summary>The creature has slept since.</summary>
public readonly record struct HealthMigrationCommand : ICommand;

/// <summary>Its helpers, and what they carried.</summary>
public readonly record struct BotsMigrationCommand : ICommand;

/// <summary>The gates that were open.</summary>
public readonly record struct GatesMigrationCommand : ICommand;

/// <summary>Skins that were saved in the way of older versions.</summary>
public readonly record struct HeroSkinMigrationCommand : ICommand;

public sealed class WorldMigrationCommandsHandler(
    OldEntries old, GameData gameData, ITimeService time, LocationsModel locations, HeroesModel heroes, BotsModel bots, IPylonGameProgression progression,
    LookupCollection<HeroDef> heroDefs, LookupCollection<ConstructionDef> constructions, LookupCollection<GateTimerDef> gates) :
    ICommandHandler<LevelMigrationCommand>,
    ICommandHandler<NewLevelMigrationCommand>,
    ICommandHandler<PositionMigrationCommand>,
    ICommandHandler<HealthMigrationCommand>,
    ICommandHandler<BotsMigrationCommand>,
    ICommandHandler<GatesMigrationCommand>,
    ICommandHandler<HeroSkinMigrationCommand>
{
    const string CARRIER = "bot_deliver", CATCHER = "bot_catcher", HEALTH = "Health", CLOSED = "none";

    public void Execute(CommandContext context, LevelMigrationCommand command)
    {
        // These values remain when an entry isn't waiting, because "&&" then skips the read that
        // would assign them.
        var (level, exp) = (1, 0.0);
        var hasLevel = old.IsWaiting(MigrationConstants.LEVEL) && old.TryReadCountText(MigrationConstants.LEVEL, out level);
        var hasExp = old.IsWaiting(MigrationConstants.EXP) && old.TryReadNumberText(MigrationConstants.EXP, out exp);
        if (!hasLevel && !hasExp) return;

        var location = locations.Main;
        // Saved levels count from 1 and indexes from 0: level 5 becomes 4, and level 0 becomes -1,
        // which is clamped to 0. Experience without a level counts from index 0.
        var index = hasLevel ? Math.Clamp(level - 1, 0, location.MaxLevelIndex) : 0;
        // Totals are compared, not levels. If the levels up to the index are worth 1000 and the
        // saved experience is 50, the old game wins against 1049 but not against 1050.
        if (location.GetOldExpUpTo(index) + exp > location.TotalExp)
        {
            location.Data.LevelIndex.Value = index;
            location.Data.Exp.Value = (BigDouble)exp;
            location.Data.NewLevelIndex.Value = 0;
            location.Data.NewLevelMigrated.Value = false; // counted anew, in the next command
        }

        context.Execute(new SyncGamePropertiesCommand());
        // Noted even when the present game was ahead, so the comparison isn't made again.
        if (hasLevel) old.Note(context, MigrationConstants.LEVEL);
        if (hasExp) old.Note(context, MigrationConstants.EXP);
    }

    public void Execute(CommandContext context, NewLevelMigrationCommand command)
    {
        foreach (var location in locations.AllValues) CountNewLevels(context, location);
    }

    void CountNewLevels(CommandContext context, LocationModel location)
    {
        if (!location.HasNewLevelSystem || location.Data.NewLevelMigrated.Value) return;
        // Set before the next test, so a location that has more than old levels is also settled
        // and not examined again.
        location.Data.NewLevelMigrated.Value = true;
        if (!location.HasOldLevelsOnly) return;

        var (left, index) = (location.TotalExp, 0);
        // Takes the cost of each level off the total until the rest is too small. With 250 and
        // costs of 100, 120 and 200, the index ends at 2 and 30 is left as experience. At the last
        // level the whole rest is kept.
        for (; index < location.NewMaxLevelIndex && location.GetNewLevelExpForIndex(index) is var needed && left >= needed; index++) left -= needed;
        location.Data.NewLevelIndex.Value = index;
        location.Data.Exp.Value = left;
        // The progression counts levels from 1, and only the main location reports to it.
        if (location.IsMain) progression.SetLevel(index + 1);
        context.Execute(new SyncGamePropertiesCommand());
        context.RequestUserDataSave();
    }

    /// <summary>That place belongs to another land. The creature stays where it is, and a new one where it begins.</summary>
    public void Execute(CommandContext context, PositionMigrationCommand command)
    {
        if (old.IsWaiting(MigrationConstants.POSITION)) old.Note(context, MigrationConstants.POSITION);
    }

    public void Execute(CommandContext context, HealthMigrationCommand command)
    {
        // No entry is read for health; the name serves only as a mark, so AreThere has to tell
        // whether there is an old game.
        if (!old.AreThere || old.IsCarried(HEALTH)) return;
        context.Execute(new SetHeroHealthCommand(heroes.MainPlayer.Guid));
        old.Note(context, HEALTH);
    }

    public void Execute(CommandContext context, BotsMigrationCommand command)
    {
        // A list that can't be read leaves the entry without a note.
        if (!old.IsWaiting(MigrationConstants.BOTS) || old.ReadJson<OldBots>(MigrationConstants.BOTS) is not { } saved) return;
        // Missing helpers are created before the load is handed out, so a carrier made here can
        // receive it.
        CreateMissing(context, CATCHER, bots.CatchersCount);
        CreateMissing(context, CARRIER, bots.DeliversCount);
        if (saved.List is [{ } first, ..])
            foreach (var hero in gameData.Heroes.HeroByGuid)
                if (hero.HeroKey.Value == CARRIER && hero.Currencies.Count == 0) Load(hero, first);
        old.Note(context, MigrationConstants.BOTS);
    }

    public void Execute(CommandContext context, GatesMigrationCommand command)
    {
        foreach (var (key, entry) in MigrationConstants.GATES)
        {
            // Without a definition or present data for the gate, the entry is passed over and not
            // noted.
            if (!old.IsWaiting(entry) || !gates.TryGet(key, out var def) || !gameData.GateTimers.Lookup.TryGetValue(key, out var gate)) continue;
            // A gate saved as closed, or with a time that can't be read, changes nothing but is
            // still noted below.
            if (!(Preferences.TryGet(entry, out string? text) && text == CLOSED) && old.TryReadTime(entry, out var opened))
            {
                // An opening time in the future counts as now, so the gate can't stay open longer
                // than its timer. With a timer of 3600, a gate opened 600 seconds ago closes in
                // 3000, and one dated tomorrow closes in 3600.
                var closes = (time.InFuture(opened) ? time.Now : opened).AddSeconds(def.timer);
                if (closes > gate.CloseDate.Value) gate.CloseDate.Value = closes;
                gate.IsUnlocked.Value = true;
            }

            old.Note(context, entry);
        }
    }

    public void Execute(CommandContext context, HeroSkinMigrationCommand command)
    {
        foreach (var former in gameData.HeroSkinsRepo.Legacy305_UnlockedSkins)
            if (gameData.HeroSkinsRepo.AllSkins.TryGetValue(former.MyKey, out var skin) && !skin.IsUnlocked.Value) skin.IsUnlocked.Value = true;
    }

    /// <summary>
    /// Only fills up to the count and removes none. With one helper there and a count of 3, it
    /// makes two, numbered 1 and 2.
    /// </summary>
    void CreateMissing(CommandContext context, string key, int count)
    {
        for (var there = gameData.Heroes.HeroByGuid.Count(hero => hero.HeroKey.Value == key); there < count; there++)
        {
            var guid = $"bot__{there}_{Guid.NewGuid()}";
            context.Execute(new CreateConfiguredBotCommand(guid, key));
            // Height is cleared before the radius is applied, so the helper is placed on the
            // ground around its building. The lookup by guid needs the command above to have added
            // the helper already.
            if (constructions.TryGet(heroDefs.Get(key).startConstruction, out var home))
                gameData.Heroes.HeroByGuid[guid].Position.Value = new Vector3(home.posX, 0, home.posZ) + home.radius * Chance.OnSphere() with { Y = 0 };
        }
    }

    /// <summary>What is worth nothing today takes no room.</summary>
    void Load(HeroData hero, OldBot old)
    {
        // The parameter "old" hides the handler's OldEntries here. Missing cargo, units and costs
        // are read as empty.
        foreach (var cost in (old.Cargo ?? []).SelectMany(static unit => unit?.Cost ?? []))
        {
            if (cost is null || !OldEntries.IsAmount(cost.Value) || !gameData.Currencies.Lookup.ContainsKey(MigrationConstants.CurrencyOf(cost.Type))) continue;
            var key = MigrationConstants.CurrencyOf(cost.Type);
            // The same currency can occur in several units, so amounts are added up: 5 and 3 give
            // 8.
            hero.Currencies[key] = hero.Currencies.TryGetValue(key, out var before) ? before + cost.Value : cost.Value;
        }

        if (hero.Currencies.Count > 0) hero.Cargo.Value = old.Cargo.SumOfSizes();
    }
}
