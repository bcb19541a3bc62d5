namespace Grellix.Domain;

/// <summary>Buys levels whose upgrades chance picks.</summary>
/// <param name="CategoryKey">The shop.</param>
/// <param name="Count">One, or a pack of five.</param>
/// <param name="OnMedalUpgraded">Gets the key of each upgrade that gained a level, and nothing where none had room left.</param>
public readonly record struct MedalUpgradeCommand(string CategoryKey, int Count, Action<string?[]>? OnMedalUpgraded = null) : ICommand;

/// <summary>Creates the saved shops.</summary>
public readonly record struct InitialConfigureMedalUpgradesCommand : ICommand;

public sealed class MedalUpgradeCommandHandler(MedalUpgradesModel shops, IAnalytics analytics) : ICommandHandler<MedalUpgradeCommand>
{
    public void Execute(CommandContext context, MedalUpgradeCommand command)
    {
        var shop = shops.Get(command.CategoryKey);
        if (command.Count < 1 || !shop.UpgradeModels.Exists(HasRoom)) throw new InvalidOperationException("Upgrade not available");

        context.Execute(new SpendCurrenciesCommand(command.Count == 1 ? shop.UpgradePrices : shop.FiveUpgradePrices, shop.Key, "MedalUpgrade", shop.Key));
        var raised = new string?[command.Count];
        for (var i = 0; i < raised.Length && shop.UpgradeModels.FindAll(HasRoom) is { Count: > 0 } candidates; i++)
        {
            var upgrade = candidates.RandomElement();
            upgrade.Data.Lvl.Value += 1;
            raised[i] = upgrade.Key;
        }

        context.RequestUserDataSave();
        analytics.Send(new MedalUpgradeAnalyticsEvent(command.CategoryKey, command.Count));
        command.OnMedalUpgraded?.Invoke(raised);
    }

    static bool HasRoom(UpgradeModel upgrade) => upgrade is { IsUnlocked: true, IsComplete: false } && upgrade.LvlOnTier < upgrade.MaxLvlOnTier;
}

public sealed class InitialConfigureMedalUpgradesCommandHandler(LookupCollection<MedalUpgradeDef> defs, GameData gameData)
    : CreateRecordsHandler<InitialConfigureMedalUpgradesCommand, MedalUpgradeDef, MedalUpgradeData>(defs, gameData.MedalUpgrades);
