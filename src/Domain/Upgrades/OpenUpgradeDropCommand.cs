namespace Grellix.Domain;

/// <summary>Gives levels of an upgrade as a reward: at no price, but not beyond what its construction allows. Whoever has bought them all meanwhile gets back what the last one has cost.</summary>
public readonly record struct OpenUpgradeDropCommand(Drop Drop) : ICommand;

public sealed class OpenUpgradeDropCommandHandler(UpgradesModel upgrades) : ICommandHandler<OpenUpgradeDropCommand>
{
    public void Execute(CommandContext context, OpenUpgradeDropCommand command)
    {
        var upgrade = upgrades.Get(command.Drop.ItemKey!);
        var levels = upgrade.HasConstruction ? Math.Min(command.Drop.IntAmount, upgrade.MaxLvlOnTier - upgrade.LvlOnTier) : command.Drop.IntAmount;
        if (levels <= 0)
            foreach (var currency in upgrade.Price.Keys) context.Execute(new OpenCurrencyDropCommand(Drop.BigDouble("currency", currency, upgrade.PriceAfter(-1, currency))));
        for (; levels > 0; levels--) context.Execute(new FreeUpgradeCommand(upgrade.Key));
    }
}
