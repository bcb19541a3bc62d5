/*
 * Changes to game properties arrive as commands, and one handler writes them to
 * UdGamePropertiesData under the plain name, leaving the name's default aside. After each write it
 * runs SyncGamePropertiesCommand in the same context, so saved copies that depend on the new value
 * follow at once. The write must come first, because the live functions may read it.
 */
namespace Grellix.Framework;

public readonly record struct SetBoolGamePropertyCommand(BoolGamePropertyName Name, bool Value) : ICommand;

public readonly record struct SetIntGamePropertyCommand(IntGamePropertyName Name, int Value) : ICommand;

public readonly record struct SetFloatGamePropertyCommand(FloatGamePropertyName Name, float Value) : ICommand;

/// <summary>Adds to a property. One that was never written starts at 0, whatever its default is.</summary>
public readonly record struct IncrementGamePropertyIntCommand(IntGamePropertyName Name, int AmountToAdd) : ICommand;

public sealed class SetGamePropertyCommandsHandler(UdGamePropertiesData data) :
    ICommandHandler<SetBoolGamePropertyCommand>,
    ICommandHandler<SetIntGamePropertyCommand>,
    ICommandHandler<SetFloatGamePropertyCommand>,
    ICommandHandler<IncrementGamePropertyIntCommand>
{
    public void Execute(CommandContext context, SetBoolGamePropertyCommand command)
    {
        // If the name is auto-synced, this value doesn't last: the sync below puts the live value
        // back.
        data.SetBool(command.Name.Name, command.Value);
        context.Execute(new SyncGamePropertiesCommand());
    }

    public void Execute(CommandContext context, SetIntGamePropertyCommand command)
    {
        data.SetInt(command.Name.Name, command.Value);
        context.Execute(new SyncGamePropertiesCommand());
    }

    public void Execute(CommandContext context, SetFloatGamePropertyCommand command)
    {
        data.SetFloat(command.Name.Name, command.Value);
        context.Execute(new SyncGamePropertiesCommand());
    }

    public void Execute(CommandContext context, IncrementGamePropertyIntCommand command)
    {
        // With a default of 5 and no record, adding 2 saves 2, not 7.
        data.IncrementInt(command.Name.Name, command.AmountToAdd);
        context.Execute(new SyncGamePropertiesCommand());
    }
}
