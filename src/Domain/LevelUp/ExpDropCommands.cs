/*
 * Turns an experience reward from the tables into a drop and, when that is opened, adds its amount
 * to the current location unless that is maxed.
 */
namespace Grellix.Domain;

public readonly record struct BuildExpDropCommand(ExpDropDef Def) : ICommand<Drop>;

public sealed class BuildExpDropCommandHandler : ICommandHandler<BuildExpDropCommand, Drop>
{
    public Drop Execute(CommandContext context, BuildExpDropCommand command)
    {
        // The range counts only if both ends are set, and then goes before amount: 10 to 20 with a
        // share of 0.5 gives 15.
        var amount = command.Def is { min: { } min, max: { } max } ? min + (max - min) * Chance.Share() : command.Def.amount ?? BigDouble.Zero;
        return Drop.BigDouble("exp", "main", amount);
    }
}

public readonly record struct OpenExpDropCommand(Drop Drop) : ICommand;

public sealed class OpenExpDropCommandHandler(LocationsModel locations) : ICommandHandler<OpenExpDropCommand>
{
    public void Execute(CommandContext context, OpenExpDropCommand command)
    {
        if (!command.Drop.ItemTypeIs("exp")) throw new InvalidOperationException("Drop is not exp");
        if (!locations.Current.IsMaxed) locations.Current.Data.Exp.Value += command.Drop.BigDoubleAmount;
    }
}
