/*
 * Creates the records of zone levels and opens a level once its cost has been earned. Unlocking
 * marks the level open, may raise the current location's level and then queues the drops; the
 * handler itself deducts no cost.
 */
namespace Grellix.Domain;

/// <summary>Creates the records of new zone levels.</summary>
public readonly record struct InitialConfigureZoneLevelsCommand : ICommand;

public sealed class InitialConfigureZoneLevelsCommandHandler(GameData gameData, LookupCollection<ZoneLevelDef> defs)
    : CreateRecordsHandler<InitialConfigureZoneLevelsCommand, ZoneLevelDef, ZoneLevelData>(defs, gameData.ZoneLevels);

/// <summary>Opens a zone level for which enough was earned.</summary>
public readonly record struct UnlockZoneLevelCommand(string ZoneKey) : ICommand;

public sealed class UnlockZoneLevelCommandHandler(ZoneLevelsModel zoneLevels, LocationsModel locations, CurrenciesModel currencies, IAnalytics analytics)
    : ICommandHandler<UnlockZoneLevelCommand>
{
    public void Execute(CommandContext context, UnlockZoneLevelCommand command)
    {
        if (!zoneLevels.TryGet(command.ZoneKey, out var zoneLevel)) return;
        if (!zoneLevel.CanBeUnlocked)
        {
            Log.Error("Zone can't be opened.");
            return;
        }

        // From here on CanBeUnlocked is false, so a repeated command stops at the check above and
        // queues no second reward.
        zoneLevel.Data.IsUnlocked.Value = true;
        var location = locations.Current;
        // Issues one increment at most, however wide the gap: a location at 1 and a zone level at
        // 3 give a single command.
        if (location.LevelIndex < zoneLevel.LevelIndex && !location.AtMaxLevel) context.Execute(new IncrementLevelToNextCommand());
        context.QueueRewards(zoneLevel.Def.drops, currencies, analytics, zoneLevel.Key, "UnlockZoneLevel", DropSources.ZoneLevel);
    }
}
