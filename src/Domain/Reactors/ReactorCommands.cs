/*
 * Runs a reactor in two commands with saved state between them. The first takes the cost, rolls
 * the chances and stores Result and NeedStart; the second needs NeedStart, clears it and gives out
 * what Result has decided. The outcome is therefore fixed before anything is shown, and the second
 * phase never rolls again. Both throw when called out of turn and ask for a save at the end. The
 * last two handlers create the records that the others work on.
 */
namespace Grellix.Domain;

/// <summary>Pays for a reactor and rolls. What comes out is given by the second phase.</summary>
public readonly record struct StartReactorCommand(string ReactorKey) : ICommand;

/// <summary>Gives what the rolls have brought: the rewards and a unit, or only another unit.</summary>
public readonly record struct StartSecondPhaseReactorCommand(string ReactorKey) : ICommand;

/// <summary>Creates the saved reactors.</summary>
public readonly record struct InitialConfigureReactorsCommand : ICommand;

/// <summary>Creates the saved chances.</summary>
public readonly record struct InitialConfigureReactorProbabilitiesCommand : ICommand;

public sealed class StartReactorCommandHandler(ReactorsModel reactors, ReactorProbabilitiesModel probabilities, ITimeService time, IAnalytics analytics)
    : ICommandHandler<StartReactorCommand>
{
    public void Execute(CommandContext context, StartReactorCommand command)
    {
        var reactor = reactors.Get(command.ReactorKey);
        if (!reactor.CanStart) throw new InvalidOperationException("Reactor execution is not available");
        var chances = reactor.ProbabilityKeys.ConvertAll(probabilities.Get);
        if (reactor.Cost is { } cost) context.Execute(new SpendCurrenciesCommand(cost, reactor.ConstructionKey, "StartReactor", reactor.ConstructionKey));

        // TrueForAll is true for an empty list, so the count is tested first: a reactor without
        // chances loses. Chances after the first bad roll aren't rolled and keep their old
        // RolledValue.
        var result = chances.Count > 0 && chances.TrueForAll(Roll); // the first bad roll is the last
        reactor.Data.NeedStart.Value = true;
        // This also sets the wait until the next try, since the model's Time depends on it. With a
        // time of 60 and a time after a miss of 10, a lost roll waits 10 seconds and a won one 60.
        reactor.Data.Result.Value = result;
        reactor.Data.LastTryTime.Value = time.Now;
        reactor.NeedAnimateReactor = true;
        analytics.Send(new StartFirstPhaseReactorAnalyticsEvent(reactor.Key, result));
        context.RequestUserDataSave();
    }

    static bool Roll(ReactorProbabilityModel chance)
    {
        var rolled = Chance.Share() * 100;
        chance.Data.RolledValue.Value = rolled;
        // Both sides are percentages, and a tie loses: a chance of 30 wins with 29.9 but not with
        // 30.
        return chance.Probability > rolled;
    }
}

public sealed class StartSecondPhaseReactorHandler(
    ReactorsModel reactors, ReactorProbabilitiesModel probabilities, UnitZonesModel zones, CurrenciesModel currencies, IAnalytics analytics)
    : ICommandHandler<StartSecondPhaseReactorCommand>
{
    public void Execute(CommandContext context, StartSecondPhaseReactorCommand command)
    {
        var reactor = reactors.Get(command.ReactorKey);
        if (!reactor.NeedStart) throw new InvalidOperationException("Reactor execution is not available");

        var result = reactor.Data.Result.Value;
        var zone = zones.Get(result ? reactor.SpawnUnitOnSuccess : reactor.SpawnUnitOnFail);
        // Zone and rewards are looked up before NeedStart is cleared, so if one of them throws,
        // the phase is still open and can be started again.
        var rewards = result && reactor.DropRewards is { } defs ? defs.ConvertAll(def => context.Execute(new BuildDropCommand(def), default(Drop))) : [];

        reactor.Data.NeedStart.Value = false;
        // A success leaves the LastTry marks as they were. A miss sets this reactor's mark and
        // takes it from all others, so at most one has it afterwards.
        if (result) reactor.Data.WasActivated.Value = true;
        else foreach (var other in reactors.AllValues) other.Data.LastTry.Value = other == reactor;

        var transaction = TransactionEvent.NewId();
        foreach (var reward in rewards)
        {
            // Only currencies are reported as a transaction, all under one id, but every reward is
            // queued.
            if (currencies.TryGet(reward.ItemKey, out var currency))
                analytics.Send(new TransactionEvent(transaction, reactor.ConstructionKey, reward.ReportedAmount(), currency, "ReactorReward", reactor.ConstructionKey));
            context.Execute(new QueueDropCommand(reward, DropSourceType.InGame, "reactor_reward", reactor.Key, false, reward.ItemTypeIs("currency") ? ScreenType.NoScreen : ScreenType.General));
        }

        zone.WaitToSpawn = true;
        context.Execute(new UpdateUnitZoneRespawnCountCommand(zone.Key));
        foreach (var key in reactor.ProbabilityKeys)
        {
            var chance = probabilities.Get(key);
            // All chances of the reactor share the outcome, even those never rolled. If the second
            // of three is lost, each of the three gets one more miss; a success sets them all back
            // to 0.
            chance.Data.Misses.Value = result ? 0 : chance.Data.Misses.Value + 1;
            chance.States.Clear();
            chance.ReactorState = ReactorState.Default;
        }

        analytics.Send(new StartSecondPhaseReactorAnalyticsEvent(reactor.Key, result));
        context.RequestUserDataSave();
    }
}

public sealed class InitialConfigureReactorsCommandHandler(LookupCollection<ReactorDef> defs, GameData gameData)
    : CreateRecordsHandler<InitialConfigureReactorsCommand, ReactorDef, ReactorData>(defs, gameData.Reactors);

public sealed class InitialConfigureReactorProbabilitiesCommandHandler(LookupCollection<ReactorProbabilityDef> defs, GameData gameData)
    : CreateRecordsHandler<InitialConfigureReactorProbabilitiesCommand, ReactorProbabilityDef, ReactorProbabilityData>(defs, gameData.ReactorProbabilities);
