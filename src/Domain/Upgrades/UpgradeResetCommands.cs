/*
 * Changes saved upgrade data on command: one handler sets a level, one clears the time of the last
 * purchase, one fills the save with an entry for each definition. The two resets find their
 * upgrade by key through UpgradesModel and do nothing if the key is unknown. The third works on
 * GameData directly, without the model.
 */
namespace Grellix.Domain;

/// <summary>Takes all levels away. In the minigame one stays.</summary>
public readonly record struct ResetUpgradeCommand(string UpgradeKey, bool minigame) : ICommand;

/// <summary>Forgets when the last level was bought.</summary>
public readonly record struct ResetUpgradeTimeCommand(string UpgradeKey) : ICommand;

/// <summary>Creates the saved upgrades.</summary>
public readonly record struct InitialConfigureUpgradesCommand : ICommand;

public sealed class ResetUpgradeCommandHandler(UpgradesModel upgrades) : ICommandHandler<ResetUpgradeCommand>
{
    public void Execute(CommandContext context, ResetUpgradeCommand command)
    {
        // Writes a fixed 1 or 0, whatever initialLvl the definition has.
        if (upgrades.TryGet(command.UpgradeKey, out var upgrade)) upgrade.Data.Lvl.Value = command.minigame ? 1 : 0;
    }
}

public sealed class ResetUpgradeTimeCommandHandler(UpgradesModel upgrades) : ICommandHandler<ResetUpgradeTimeCommand>
{
    public void Execute(CommandContext context, ResetUpgradeTimeCommand command)
    {
        if (upgrades.TryGet(command.UpgradeKey, out var upgrade)) upgrade.Data.TimeAtUpgrade.Value = DateTime.MinValue;
    }
}

public sealed class InitialConfigureUpgradesCommandHandler(LookupCollection<UpgradeDef> defs, GameData gameData) : ICommandHandler<InitialConfigureUpgradesCommand>
{
    public void Execute(CommandContext context, InitialConfigureUpgradesCommand command)
    {
        foreach (var def in defs.Items)
        {
            var upgrade = gameData.Upgrades.Lookup.GetOrCreate(def.key, out var created);
            // Only a new entry gets its starting level, so running this again keeps the levels
            // already saved.
            if (created) upgrade.Lvl.Value = def.initialLvl;
        }
    }
}
