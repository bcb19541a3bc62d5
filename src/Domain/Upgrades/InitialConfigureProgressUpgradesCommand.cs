/*
 * Goes through the loaded definitions and asks the saved game for an entry under each key, so that
 * later code finds one there. Tracks and rewards have a command and a handler each, and neither
 * handler reads what the other creates.
 */
namespace Grellix.Domain;

/// <summary>Creates the saved tracks of rewards.</summary>
public readonly record struct InitialConfigureProgressUpgradesCommand : ICommand;

/// <summary>Creates the saved rewards of the tracks.</summary>
public readonly record struct InitialConfigureProgressUpgradeRewardsCommand : ICommand;

public sealed class InitialConfigureProgressUpgradesCommandHandler(LookupCollection<ProgressUpgradeDef> defs, GameData gameData) : ICommandHandler<InitialConfigureProgressUpgradesCommand>
{
    public void Execute(CommandContext context, InitialConfigureProgressUpgradesCommand command)
    {
        // Only the lookup's side effect matters; entries whose definition is gone stay.
        foreach (var def in defs.Items) gameData.ProgressUpgrades.Lookup.GetOrCreate(def.key, out _);
    }
}

public sealed class InitialConfigureProgressUpgradeRewardsCommandHandler(LookupCollection<ProgressUpgradeRewardDef> defs, GameData gameData)
    : ICommandHandler<InitialConfigureProgressUpgradeRewardsCommand>
{
    public void Execute(CommandContext context, InitialConfigureProgressUpgradeRewardsCommand command)
    {
        foreach (var def in defs.Items) gameData.ProgressUpgradeRewards.Lookup.GetOrCreate(def.key, out _);
    }
}
