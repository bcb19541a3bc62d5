/*
 * Carries out what happens to binges: begin, first look, films watched, end and a mended clock.
 * The handlers find the binge by its key in RVBingesModel and change its saved record, from which
 * the model derives milestones and availability. Rewards aren't given directly but queued as drops
 * through nested commands of the same context.
 */
namespace Grellix.Domain;

/// <summary>Creates the records of new binges, and notes which want to open their page in this session: also one that began right before the last one was closed.</summary>
public readonly record struct InitialConfigureRVBingesCommand : ICommand;

public readonly record struct StartRVBingeCommand(string Key) : ICommand;

/// <summary>The player looks at its page.</summary>
public readonly record struct SeeRVBingeCommand(string Key) : ICommand;

/// <summary>Counts short films. What they reach is queued in the same transaction, so no restart pays twice or never.</summary>
public readonly record struct AddRVBingeWatchCommand(string Key, int Amount) : ICommand;

public readonly record struct ExpireRVBingeCommand(string OfferKey) : ICommand;

/// <summary>The clock was put back behind the begin of a binge: its time begins anew, now.</summary>
public readonly record struct MendRVBingeTimeCommand(string Key) : ICommand;

public sealed class InitialConfigureRVBingesCommandHandler(RVBingesModel binges, GameData gameData, LookupCollection<RVBingeDef> defs) : ICommandHandler<InitialConfigureRVBingesCommand>
{
    public void Execute(CommandContext context, InitialConfigureRVBingesCommand command)
    {
        // Records must exist for all definitions before the loop below reads the binges' state.
        foreach (var def in defs.Items) gameData.RVBinges.Lookup.GetOrCreate(def.key, out _);
        foreach (var binge in binges.Values)
            if (binge is { IsAvailable: true, ShouldExpire: false } && (binge.PopupOnStart || !binge.WasSeen)) binge.ShouldPopUp = true;
    }
}

public sealed class RVBingeCommandsHandler(RVBingesModel binges, CurrenciesModel currencies, ITimeService time, IAnalytics analytics) :
    ICommandHandler<StartRVBingeCommand>,
    ICommandHandler<SeeRVBingeCommand>,
    ICommandHandler<AddRVBingeWatchCommand>,
    ICommandHandler<ExpireRVBingeCommand>,
    ICommandHandler<MendRVBingeTimeCommand>
{
    const string Source = "rv_binge";

    /// <summary>
    /// Trigger decides whether it really begins: nothing happens if its conditions aren't met or
    /// another binge can still be played.
    /// </summary>
    public void Execute(CommandContext context, StartRVBingeCommand command) => binges.Trigger(command.Key);

    public void Execute(CommandContext context, SeeRVBingeCommand command)
    {
        var binge = binges.Get(command.Key);
        binge.Data.WasSeen.Value = true;
        binge.ShouldPopUp = false;
        context.RequestUserDataSave();
    }

    /// <summary>
    /// Pays each milestone that the new films reach, also several at once. With steps of 3 and 2
    /// films, going from 2 to 5 films pays milestones 1 and 2. An amount of 0 pays nothing.
    /// </summary>
    public void Execute(CommandContext context, AddRVBingeWatchCommand command)
    {
        if (!binges.TryGet(command.Key, out var binge))
        {
            Log.Error($"Could not find RVBinge with key {command.Key}");
            return;
        }

        // Must be read before the films are added, because the model counts milestones anew from
        // AdsWatched each time.
        var before = binge.MilestoneReached;
        binge.Data.AdsWatched.Value += command.Amount;
        // Milestones count from 1, and each needs its own list in milestoneDrops, or the lookup
        // throws before the save is requested.
        for (var milestone = before + 1; milestone <= binge.MilestoneReached; milestone++)
            foreach (var def in binge.GetMilestoneReward(milestone)) Give(context, binge, def);
        context.RequestUserDataSave();
    }

    /// <summary>
    /// Sets both flags together: the expired one also keeps CanBeStarted false from then on, which
    /// clearing the active one alone wouldn't.
    /// </summary>
    public void Execute(CommandContext context, ExpireRVBingeCommand command)
    {
        if (!binges.TryGet(command.OfferKey, out var binge))
        {
            Log.Error($"RVBinge {command.OfferKey} can't be found");
            return;
        }

        (binge.Data.IsExpired.Value, binge.Data.IsActive.Value) = (true, false);
        context.RequestUserDataSave();
    }

    public void Execute(CommandContext context, MendRVBingeTimeCommand command) => time.MendBegin(binges.Get(command.Key).Data.StartTime);

    /// <summary>
    /// The drop is built once, so that the reported amount and the queued one agree. Only known
    /// currencies are reported, but everything is queued.
    /// </summary>
    void Give(CommandContext context, RVBingeModel binge, DropDef def)
    {
        var drop = context.Execute(new BuildDropCommand(def), default(Drop));
        if (def is CurrencyDropDef && currencies.TryGet(drop.ItemKey, out var currency))
            analytics.Send(new TransactionEvent(TransactionEvent.NewId(), Source, drop.ReportedAmount(), currency, "RVBingeReward", binge.Key));
        context.Execute(new QueueDropCommand(drop, DropSourceType.Ads, Source, binge.Key, false, ScreenType.General));
    }
}
