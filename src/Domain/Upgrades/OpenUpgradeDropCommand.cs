namespace Grellix.Domain;

/// <summary>Gives levels of an upgrade as a reward: at no price, but not beyond what its construction allows.</summary>
public readonly record struct OpenUpgradeDropCommand(Drop Drop) : ICommand;

public sealed class OpenUpgradeDropCommandHandler(UpgradesModel upgrades) : ICommandHandler<OpenUpgradeDropCommand>
{
    public void Execute(CommandContext context, OpenUpgradeDropCommand command)
    {
        var upgrade = upgrades.Get(command.Drop.ItemKey!);
        for (var left = command.Drop.IntAmount; left > 0 && !(upgrade.HasConstruction && upgrade.LvlOnTier >= upgrade.MaxLvlOnTier); left--)
            context.Execute(new FreeUpgradeCommand(upgrade.Key));
    }
}
