/*
 * Carries out what happens to a jar: it begins, fills, is paid out, expires, is bought or is
 * explained. The handler keeps no state of its own. It finds the jar in PiggyBanksModel, or gets
 * it with the command, and changes its saved data directly or through its model. Filling also
 * sends reports.
 */
namespace Grellix.Domain;

/// <summary>Creates the records of new jars.</summary>
public readonly record struct InitialConfigurePiggyBankCommand : ICommand;

public readonly record struct StartDatePiggyBankCommand(string PiggyBankKey) : ICommand;

/// <param name="PiggyBankModel">The jar.</param>
/// <param name="Amount">What was earned. A share of it goes in.</param>
public readonly record struct AddCurrencyPiggyBankCommand(PiggyBankModel PiggyBankModel, BigDouble Amount) : ICommand;

/// <summary>Takes out what is paid to the player. Committed with the purchase.</summary>
public readonly record struct CollectPiggyBankCommand(PiggyBankModel PiggyBankModel, BigDouble Amount) : ICommand;

public readonly record struct ExpirePiggyBankCommand(string PiggyBankKey) : ICommand;

/// <summary>The jar is bought for good: it ends.</summary>
public readonly record struct PurchasePiggyBankCommand(string PiggyBankKey, int Milestone) : ICommand;

/// <summary>The player has seen what the jar is.</summary>
public readonly record struct ExplainPiggyBankCommand(string PiggyBankKey) : ICommand;

public sealed class InitialConfigurePiggyBankCommandHandler(GameData gameData, LookupCollection<PiggyBankDef> defs)
    : CreateRecordsHandler<InitialConfigurePiggyBankCommand, PiggyBankDef, PiggyBankData>(defs, gameData.PiggyBanks);

public sealed class PiggyBankCommandsHandler(PiggyBanksModel banks, IAnalytics analytics) :
    ICommandHandler<StartDatePiggyBankCommand>,
    ICommandHandler<AddCurrencyPiggyBankCommand>,
    ICommandHandler<CollectPiggyBankCommand>,
    ICommandHandler<ExpirePiggyBankCommand>,
    ICommandHandler<PurchasePiggyBankCommand>,
    ICommandHandler<ExplainPiggyBankCommand>
{
    /// <summary>
    /// The jar begins only if its segment and trigger conditions hold. An unknown key is logged and
    /// nothing else happens.
    /// </summary>
    public void Execute(CommandContext context, StartDatePiggyBankCommand command) => banks.TriggerDateTime(command.PiggyBankKey);

    public void Execute(CommandContext context, AddCurrencyPiggyBankCommand command)
    {
        var bank = command.PiggyBankModel;
        // Taken before the money goes in, so that a limit is reported when it is crossed and not
        // at each earning. With milestone 50, capacity 100 and rate 0.1, earning 200 lifts 40 to
        // 60 and reports the milestone; earning 100 lifts 95 to 100, where it is capped, and
        // reports that it is full.
        var (wasReached, wasFull) = (bank.IsAnyAchievementReached, bank.IsFull);
        bank.AddCurrency(command.Amount);
        if (bank.IsAnyAchievementReached != wasReached) Report(bank, "milestone");
        if (bank.IsFull == wasFull) return;
        Report(bank, "popup");
        Report(bank, "milestone");
    }

    /// <summary>
    /// Only the paid amount goes out: of 60.7 with 60 paid, 0.7 stays.
    /// </summary>
    public void Execute(CommandContext context, CollectPiggyBankCommand command) => command.PiggyBankModel.Collect(command.Amount);

    public void Execute(CommandContext context, ExpirePiggyBankCommand command)
    {
        // For an unknown key nothing is changed, so no save is requested.
        if (banks.TryFindBank(command.PiggyBankKey) is not { } bank) return;
        (bank.Data.IsActive.Value, bank.Data.IsExpired.Value) = (false, true);
        context.RequestUserDataSave();
    }

    public void Execute(CommandContext context, PurchasePiggyBankCommand command)
    {
        // This alone makes the model count as expired, whatever time is left.
        if (banks.TryFindBank(command.PiggyBankKey) is { } bank) bank.Data.IsPurchased.Value = true;
    }

    public void Execute(CommandContext context, ExplainPiggyBankCommand command)
    {
        banks.Get(command.PiggyBankKey).MarkAsExplained();
        context.RequestUserDataSave();
    }

    void Report(PiggyBankModel bank, string source) => analytics.Send(new PiggyBankAnalyticsEvent(bank.Key, source, bank.CurrentCapacity, bank.Capacity));
}
