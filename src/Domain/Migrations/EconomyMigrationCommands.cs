/*
 * Brings the progress of an old game into today's saved data, one command for each area. Entries
 * are read through OldEntries and noted once they are carried, and a value is only replaced if the
 * old one isn't smaller. The order matters: upgrades come before campfires, because their caps
 * depend on building levels not yet raised, and the building rewards come after both. The handler
 * remembers in levelsBefore where each building stood, which links the raising of levels to the
 * later rewards.
 */
namespace Grellix.Domain;

/// <summary>The levels of an old game's upgrades, and of its market.</summary>
public readonly record struct UpgradesMigrationCommand : ICommand;

/// <summary>Its campfires.</summary>
public readonly record struct ConstructionMigrationCommand : ICommand;

/// <summary>Its currencies, and what its creature carried.</summary>
public readonly record struct CurrenciesMigrationCommand : ICommand;

/// <summary>What its mines held.</summary>
public readonly record struct MinesMigrationCommand : ICommand;

/// <summary>What today's buildings give for the levels that they have brought along.</summary>
public readonly record struct ConstructionDropMigrationCommand : ICommand;

/// <summary>Whoever plays already keeps whatever is more.</summary>
public sealed class EconomyMigrationCommandsHandler(
    OldEntries old, GameData gameData, ITimeService time, LookupCollection<UpgradeDef> upgrades, LookupCollection<ConstructionDef> constructions, LookupCollection<MineDef> mines,
    HeroSkinsModel skins) :
    ICommandHandler<UpgradesMigrationCommand>,
    ICommandHandler<ConstructionMigrationCommand>,
    ICommandHandler<CurrenciesMigrationCommand>,
    ICommandHandler<MinesMigrationCommand>,
    ICommandHandler<ConstructionDropMigrationCommand>
{
    const string CREATURE_CARGO = "Cargo";

    /// <summary>What buildings had reached before. They have given their rewards for it.</summary>
    readonly Dictionary<string, int> levelsBefore = [];

    public void Execute(CommandContext context, UpgradesMigrationCommand command)
    {
        int? marketLevel = Preferences.Has(MigrationConstants.MARKET_LEVEL) && old.TryReadCount(MigrationConstants.MARKET_LEVEL, out var level) ? level : null;
        foreach (var (key, entry) in MigrationConstants.UPGRADES_OF_VARIABLES)
            if (old.IsWaiting(entry) && Find(key) is { } found && old.TryReadCountText(entry, out var lvl)) Carry(found, lvl, entry);
        // With market level 3 and a required level of 1 the tier is 2, so an old level of 4 and a
        // maxLvl[2] of 10 make 14. Without a market level, or with a tier out of range, nothing is
        // added. The sum is a long so that it can't overflow.
        foreach (var (key, entry) in MigrationConstants.UPGRADES)
            if (old.IsWaiting(entry) && Find(key) is { } found && old.TryReadCount(entry, out var lvl)) Carry(found, (long)lvl + LevelsOfMarket(found.Def), entry);

        // The market is raised after the upgrades, because LevelsToCome would otherwise leave out
        // rewards that are still to be given. An old level of 0 becomes 1. If the building isn't
        // found, the entry isn't noted.
        if (marketLevel is not { } market || !old.IsWaiting(MigrationConstants.MARKET_LEVEL) || !TryRaise(ConstructionModel.MarketKey, market + 1L)) return;
        old.Note(context, MigrationConstants.MARKET_LEVEL);

        (UpgradeDef Def, UpgradeData Data)? Find(string key) =>
            upgrades.TryGet(key, out var def) && gameData.Upgrades.Lookup.TryGetValue(key, out var data) ? (def, data) : null;

        void Carry((UpgradeDef Def, UpgradeData Data) upgrade, long to, string entry)
        {
            // Leaves room for levels that building rewards have yet to give: with a highest level
            // of 50 and 5 to come, an old 48 ends at 45.
            Raise(upgrade.Data.Lvl, to, upgrade.Def.HighestLevel - LevelsToCome(upgrade.Def.key));
            old.Note(context, entry);
        }

        // The market's upgrades counted from the cap of its level.
        int LevelsOfMarket(UpgradeDef def) =>
            def.construction == ConstructionModel.MarketKey && marketLevel - def.requiredConstructionLevel is { } tier && tier >= 0 && tier < def.maxLvl.Count ? def.maxLvl[tier] : 0;
    }

    public void Execute(CommandContext context, ConstructionMigrationCommand command)
    {
        // Noted only after a successful raise, since the rewards later go only to buildings whose
        // entry was carried.
        foreach (var (key, entry) in MigrationConstants.CAMPFIRES)
            if (old.IsWaiting(entry) && FindCampfire(key) is { } campfire && old.TryReadCount(entry, out var level) && TryRaise(campfire, level)) old.Note(context, entry);
    }

    public void Execute(CommandContext context, CurrenciesMigrationCommand command)
    {
        if (Preferences.Has(MigrationConstants.BALANCES) && old.ReadJson<OldAmounts>(MigrationConstants.BALANCES) is { } balances)
        {
            foreach (var (key, amount) in balances.Read(MigrationConstants.BALANCES))
            {
                // An unknown currency is passed over without a note.
                if (old.IsCarried(key) || !gameData.Currencies.Lookup.TryGetValue(key, out var currency)) continue;
                if (currency.Amount.Value < amount) currency.Amount.Value = (BigDouble)amount;
                old.Note(context, key);
            }

            context.Execute(new InitialConfigureCurrenciesCommand()); // what is held was collected
        }

        if (old.AreThere && !old.IsCarried(CREATURE_CARGO)) CarryCargo(context);
        context.Execute(new SyncGamePropertiesCommand());
    }

    public void Execute(CommandContext context, MinesMigrationCommand command)
    {
        foreach (var (key, entry) in MigrationConstants.MINES)
        {
            var (last, value) = (MigrationConstants.LastOf(entry), MigrationConstants.ValueOf(entry));
            if (!Preferences.Has(last) || !old.IsWaiting(value) || !mines.TryGet(key, out _) || !gameData.Mines.Lookup.TryGetValue(key, out var mine)) continue;

            var now = time.Now;
            // The stored seconds become ticks and are capped at the present, so a time ahead of
            // the clock counts as now. So does one that can't be read.
            var emptied = old.TryReadNumberText(last, out var seconds) ? OldEntries.ToMinute((long)Math.Min(seconds * TimeSpan.TicksPerSecond, now.ToDateTime().Ticks)) : now;
            if (!old.TryReadNumber(value, out var amount)) continue;
            // Amount and time change together, as the time belongs to that amount. A mine that
            // holds more keeps both, and the entry is noted either way.
            if (mine.Amount.Value <= amount) (mine.Amount.Value, mine.LastUpdateDate.Value) = (amount, emptied);
            old.Note(context, value);
        }
    }

    public void Execute(CommandContext context, ConstructionDropMigrationCommand command)
    {
        foreach (var (key, entry) in MigrationConstants.CAMPFIRES.Prepend((ConstructionModel.MarketKey, MigrationConstants.MARKET_LEVEL)))
        {
            var construction = FindCampfire(key) ?? key;
            // The entry tells that the level was brought along, and the building's own key that
            // its rewards were given. Two marks keep them from being given twice.
            if (!old.IsCarried(entry) || old.IsCarried(construction) || !constructions.TryGet(construction, out var def)) continue;
            // Raised from 2 to 5, a building gives the rewards at indexes 2, 3 and 4. If its level
            // didn't rise, Skip leaves none.
            foreach (var reward in def.dropRewards.Take(gameData.Constructions.Get(construction).Lvl.Value).Skip(levelsBefore.GetValueOrDefault(construction))) context.GiveOldReward(reward, skins);
            old.Note(context, construction);
        }

        if (!old.HaveCome) return;
        context.Execute(new InitialConfigureQuestsCommand()); // what the old game has passed isn't shown any more
        context.Execute(new MakeUpForLevelsCommand());
        context.Execute(new MakeUpForHeroSkinsCommand());
    }

    void CarryCargo(CommandContext context)
    {
        var hero = gameData.Heroes.PlayerHero;
        if (Preferences.Has(MigrationConstants.CARGO) && old.ReadJson<OldAmounts>(MigrationConstants.CARGO) is { } cargo)
            foreach (var (key, amount) in cargo.Read(MigrationConstants.CARGO))
                if (amount > 0 && gameData.Currencies.Lookup.ContainsKey(key) && !(hero.Currencies.TryGetValue(key, out var carried) && carried >= amount)) hero.Currencies[key] = amount;
        // Comes after the loop, which may have put in the first currency: a size is only set if
        // something is carried.
        if (Preferences.Has(MigrationConstants.CARGO_UNITS) && old.ReadJson<OldUnits>(MigrationConstants.CARGO_UNITS)?.Size is { } size && hero.Currencies.Count > 0 && hero.Cargo.Value < size)
            hero.Cargo.Value = size;
        // Noted even if there was no cargo to read, so it isn't tried again.
        old.Note(context, CREATURE_CARGO);
    }

    /// <summary>Buildings that aren't there yet still have them to give.</summary>
    int LevelsToCome(string upgrade) => constructions.Items
        .SelectMany(def => def.dropRewards.Skip(gameData.Constructions.Lookup.TryGetValue(def.key, out var data) ? data.Lvl.Value : 0))
        .OfType<UpgradeDropDef>().Where(reward => reward.key == upgrade).Sum(static reward => reward.levels);

    /// <summary>They are written small today.</summary>
    string? FindCampfire(string key) => constructions.TryGet(key, out _) ? key : constructions.TryGet(key.ToLowerInvariant(), out _) ? key.ToLowerInvariant() : null;

    bool TryRaise(string construction, long to)
    {
        if (!constructions.TryGet(construction, out var def) || !gameData.Constructions.Lookup.TryGetValue(construction, out var data)) return false;
        // Must be stored before Raise overwrites the level.
        levelsBefore[construction] = data.Lvl.Value;
        Raise(data.Lvl, to, def.maxLvl);
        return true;
    }

    static void Raise(UdValue<ProtectedInt> level, long to, int highest)
    {
        // Never lowers a level: with a highest of 10, an old 12 lifts 4 to 10 but leaves 11 alone.
        // The smaller value is taken as a long first, so the cast to int fits.
        if (Math.Min(to, highest) is var reached && reached > level.Value) level.Value = (int)reached;
    }
}
