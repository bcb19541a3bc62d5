/*
 * Creates, selects, resets and grants decorations by writing the two flags in their records. A
 * decoration that comes as a reward is built as a drop of the type "decor" with the decoration's
 * key; opening that drop unlocks the decoration and, if its condition holds, runs the select
 * command. Selecting keeps one shown per type, while resetting writes to a single decoration.
 */
namespace Grellix.Domain;

/// <summary>Creates the records of new decorations.</summary>
public readonly record struct InitialConfigureDecorationsCommand : ICommand;

public sealed class InitialConfigureDecorationsCommandHandler(GameData gameData, LookupCollection<DecorationDef> defs)
    : CreateRecordsHandler<InitialConfigureDecorationsCommand, DecorationDef, DecorationData>(defs, gameData.Decorations);

/// <summary>Shows a decoration instead of the others of its type.</summary>
public readonly record struct SelectDecorationCommand(string DecorationKey) : ICommand;

public sealed class SelectDecorationCommandHandler(DecorationsModel decorations) : ICommandHandler<SelectDecorationCommand>
{
    public void Execute(CommandContext context, SelectDecorationCommand command)
    {
        if (!decorations.TryGet(command.DecorationKey, out var chosen))
        {
            Log.Error($"Decoration {command.DecorationKey} not found");
            return;
        }

        // Locked decorations are passed over, so the chosen one must be unlocked beforehand. With
        // A shown and B chosen, both unlocked and of one type, A becomes false and B true; other
        // types keep their choice.
        foreach (var decoration in decorations.Values)
            if (decoration.IsUnlocked && decoration.Type == chosen.Type)
                decoration.Data.IsSelected.Value = decoration == chosen;
    }
}

/// <summary>Shows a decoration exactly while its condition holds.</summary>
public readonly record struct ResetDecorationCommand(string DecorationKey) : ICommand;

public sealed class ResetDecorationCommandHandler(DecorationsModel decorations) : ICommandHandler<ResetDecorationCommand>
{
    public void Execute(CommandContext context, ResetDecorationCommand command)
    {
        // Neither the unlocked flag nor the other decorations of the type play a part here.
        if (decorations.TryGet(command.DecorationKey, out var decoration)) decoration.Data.IsSelected.Value = decoration.IsAvailable;
    }
}

public readonly record struct BuildDecorationDropCommand(DecorationDropDef Decoration) : ICommand<Drop>;

public sealed class BuildDecorDropCommandHandler : ICommandHandler<BuildDecorationDropCommand, Drop>
{
    public Drop Execute(CommandContext context, BuildDecorationDropCommand command) => Drop.Int("decor", command.Decoration.key, 1);
}

public readonly record struct OpenDecorationDropCommand(Drop Drop) : ICommand;

public sealed class OpenDecorationDropCommandHandler(DecorationsModel decorations) : ICommandHandler<OpenDecorationDropCommand>
{
    public void Execute(CommandContext context, OpenDecorationDropCommand command)
    {
        // A drop of another kind is an error of the caller and throws, whereas an unknown key is
        // only logged.
        if (!command.Drop.ItemTypeIs("decor")) throw new InvalidOperationException("Drop is not decoration");
        if (!decorations.TryGet(command.Drop.ItemKey, out var decoration))
        {
            Log.Error($"Decoration {command.Drop.ItemKey} not found");
            return;
        }

        // A second copy changes nothing, so it doesn't override what the player has selected
        // since.
        if (decoration.IsUnlocked) return;
        // The unlocking must precede the selection, which writes only to unlocked decorations.
        decoration.Data.IsUnlocked.Value = true;
        if (decoration.IsAvailable) context.Execute(new SelectDecorationCommand(decoration.Key));
    }
}
