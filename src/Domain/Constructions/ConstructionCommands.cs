/*
 * Adds one to the roll counter of the construction found by the command's key; price and waiting
 * time are not checked here.
 */
namespace Grellix.Domain;

/// <summary>Counts a roll at the computer of a construction.</summary>
public readonly record struct SetRollCountConstructionCommand(string ConstructionKey) : ICommand;

public sealed class SetRollCountConstructionCommandHandler(ConstructionsModel constructions) : ICommandHandler<SetRollCountConstructionCommand>
{
    public void Execute(CommandContext context, SetRollCountConstructionCommand command) => constructions.Get(command.ConstructionKey).Data.RollCount.Value += 1;
}
