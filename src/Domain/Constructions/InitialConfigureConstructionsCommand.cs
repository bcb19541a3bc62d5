/*
 * Goes through the construction definitions, gets or creates the saved record of each, and lifts
 * its level to the first one.
 */
namespace Grellix.Domain;

/// <summary>Creates the saved constructions, and raises those below their first level.</summary>
public readonly record struct InitialConfigureConstructionsCommand : ICommand;

public sealed class InitialConfigureConstructionsCommandHandler(LookupCollection<ConstructionDef> defs, GameData gameData) : ICommandHandler<InitialConfigureConstructionsCommand>
{
    public void Execute(CommandContext context, InitialConfigureConstructionsCommand command)
    {
        foreach (var def in defs.Items)
        {
            var level = gameData.Constructions.Lookup.GetOrCreate(def.key, out _).Lvl;
            // With a first level of 1, 0 becomes 1 and 4 stays 4.
            if (level.Value < def.initialLvl) level.Value = def.initialLvl;
        }
    }
}
