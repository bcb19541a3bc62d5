/*
 * Goes through the freeze state definitions and makes sure that each key has a saved record. It
 * can run again without changing states already saved.
 */
namespace Grellix.Domain;

/// <summary>Creates the records of new freeze states: nobody is cold yet.</summary>
public readonly record struct InitialConfigureFreezeStatesCommand : ICommand;

public sealed class InitialConfigureFreezeStatesCommandHandler(GameData gameData, LookupCollection<FreezeStateDef> defs)
    : ICommandHandler<InitialConfigureFreezeStatesCommand>
{
    public void Execute(CommandContext context, InitialConfigureFreezeStatesCommand command)
    {
        foreach (var def in defs.Items)
        {
            var state = gameData.FreezeStates.Lookup.GetOrCreate(def.key, out var created);
            // A state that was already there keeps its temperature.
            if (created) state.Temperature.Value = def.outsideWinterTemperature;
        }
    }
}
