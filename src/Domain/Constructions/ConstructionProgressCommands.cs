/*
 * Leads a timed build through its saved flags: not started, started with a finish time, and
 * finished. Starting, skipping and finishing do nothing if the model says that the build isn't in
 * the right state. Skipping only moves the finish time to now, so a finish command must still
 * follow. For a construction's next level, the restart handler takes the price and runs the start
 * command, and the evolution handler later runs the finish command and gives the level.
 */
namespace Grellix.Domain;

/// <summary>Pays for a timed build and begins it.</summary>
public readonly record struct StartConstructionProgressCommand(string ProgressKey) : ICommand;

/// <summary>Begins a finished build anew, for the price of the construction's next level and the one of the build.</summary>
public readonly record struct RestartConstructionProgressCommand(string ConstructionKey, string ProgressKey) : ICommand;

/// <summary>Pays for the minutes that are left.</summary>
public readonly record struct SkipConstructionProgressCommand(string ProgressKey) : ICommand;

/// <summary>Ends a build whose time is up.</summary>
public readonly record struct FinishConstructionProgressCommand(string ProgressKey) : ICommand;

/// <summary>Ends the build of a construction's next level, which was paid when it began, and gives the level.</summary>
public readonly record struct FinishEvolutionCommand(string ConstructionKey) : ICommand;

/// <summary>Remembers that the camera has shown the build.</summary>
public readonly record struct FinishConstructionProgressFocusCommand(string ProgressKey) : ICommand;

/// <summary>Creates the saved builds.</summary>
public readonly record struct InitialConfigureConstructionsProgressCommand : ICommand;

public sealed class StartConstructionProgressCommandHandler(ConstructionsProgressModel builds, ITimeService time) : ICommandHandler<StartConstructionProgressCommand>
{
    public void Execute(CommandContext context, StartConstructionProgressCommand command)
    {
        var build = builds.Get(command.ProgressKey);
        // Also false if the start cost can't be paid, so nothing has changed when it returns here.
        if (!build.CanBeStarted) return;
        context.Execute(new SpendCurrenciesCommand(build.StartCost, build.Key, "StartConstruction", build.Key));
        build.Data.IsStarted.Value = true;
        build.Data.IsFocused.Value = false; // a quest may have shown the place before
        // The end is saved as a point in time and not as a countdown: 90 seconds begun at 12:00:00
        // end at 12:01:30, whether or not the game runs.
        build.Data.FinishTime.Value = time.Now.Add(TimeSpan.FromSeconds(build.ProgressSeconds));
        context.RequestUserDataSave();
    }
}

public sealed class RestartConstructionProgressCommandHandler(ConstructionsProgressModel builds, UpgradeConstructionsModel constructions, CurrenciesModel currencies)
    : ICommandHandler<RestartConstructionProgressCommand>
{
    public void Execute(CommandContext context, RestartConstructionProgressCommand command)
    {
        if (!builds.TryGet(command.ProgressKey, out var build)) return;
        var construction = constructions.Get(command.ConstructionKey);
        // CanBeRestarted alone would let through a build whose time is up but which isn't finished
        // yet. Restarting that one would lose the level already paid for.
        if (!build.CanBeRestarted || (build.IsStarted && !build.IsFinished)) return;

        // The start cost is added because both may use the same currency: for a price of 100 and a
        // start cost of 20, 110 is enough for each but not for both. It throws before anything is
        // spent.
        foreach (var (key, price) in construction.UpgradePrices)
            if (!currencies.Get(key).IsEnough(price + build.StartCost.GetValueOrDefault(key, BigDouble.Zero)))
                throw new InvalidOperationException($"Not enough currency '{key}' to upgrade construction '{construction.Key}'");

        // Only the price of the level; the start command below takes the start cost.
        context.Execute(new SpendCurrenciesCommand(construction.UpgradePrices, construction.Key, "UpgradeConstruction", construction.Def.currencyKey));
        // CanBeStarted asks for both flags to be false. If one stayed set, the start command would
        // return silently after the level was paid.
        build.Data.IsFinished.Value = false;
        build.Data.IsStarted.Value = false;
        build.Data.IsFocused.Value = false;
        context.Execute(new StartConstructionProgressCommand(build.Key));
    }
}

public sealed class SkipConstructionProgressCommandHandler(ConstructionsProgressModel builds, ITimeService time, IAnalytics analytics) : ICommandHandler<SkipConstructionProgressCommand>
{
    public void Execute(CommandContext context, SkipConstructionProgressCommand command)
    {
        var build = builds.Get(command.ProgressKey);
        if (!build.CanBeSkipped) return;
        // Read before the finish time moves, because it counts the minutes left: 61 seconds cost
        // 2, and afterwards it would be 0.
        var amount = build.SkipAmount;
        context.Execute(new SpendCurrenciesCommand(build.SkipCost, build.Key, "SkipConstruction", build.SkipCurrency));
        // No time is left now, so CanBeFinished becomes true, but IsFinished stays as it is until
        // the finish command.
        build.Data.FinishTime.Value = time.Now;
        context.RequestUserDataSave();
        analytics.Send(new CurrencyTransactionAnalyticsEvent("construction_progress", build.SkipCurrency, amount));
    }
}

public sealed class FinishConstructionProgressCommandHandler(ConstructionsProgressModel builds) : ICommandHandler<FinishConstructionProgressCommand>
{
    public void Execute(CommandContext context, FinishConstructionProgressCommand command)
    {
        var build = builds.Get(command.ProgressKey);
        // IsStarted stays set, so CanBeFinished remains true afterwards and a second call merely
        // sets the flag again.
        if (build.CanBeFinished) build.Data.IsFinished.Value = true;
    }
}

public sealed class FinishEvolutionCommandHandler(ConstructionsProgressModel builds) : ICommandHandler<FinishEvolutionCommand>
{
    public void Execute(CommandContext context, FinishEvolutionCommand command)
    {
        // One key names both the build and the construction. IsFinished has to be checked as well,
        // since CanBeFinished remains true after the end and each further call would give another
        // free level.
        if (builds.Get(command.ConstructionKey) is not { CanBeFinished: true, IsFinished: false }) return;
        context.Execute(new FinishConstructionProgressCommand(command.ConstructionKey));
        context.Execute(new UpgradeConstructionFreeCommand(command.ConstructionKey, 1));
        context.RequestUserDataSave();
    }
}

public sealed class FinishConstructionProgressFocusCommandHandler(ConstructionsProgressModel builds) : ICommandHandler<FinishConstructionProgressFocusCommand>
{
    public void Execute(CommandContext context, FinishConstructionProgressFocusCommand command)
    {
        // A key without a timed build is ignored.
        if (builds.TryGet(command.ProgressKey, out var build)) build.Data.IsFocused.Value = true;
    }
}

public sealed class InitialConfigureConstructionsProgressCommandHandler(LookupCollection<ConstructionProgressDef> defs, GameData gameData)
    : CreateRecordsHandler<InitialConfigureConstructionsProgressCommand, ConstructionProgressDef, ConstructionProgressData>(defs, gameData.ConstructionsProgress);
