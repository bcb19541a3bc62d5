namespace Grellix.Domain;

/// <summary>Creates the saved events.</summary>
public readonly record struct InitialConfigureEventsCommand : ICommand;

/// <summary>Creates the saved rewards of all events.</summary>
public readonly record struct InitialConfigureEventRewardsCommand : ICommand;

/// <summary>Creates the saved tracks of all events.</summary>
public readonly record struct InitialConfigureEventProgressionsCommand : ICommand;

/// <summary>Creates the saved leaderboards.</summary>
public readonly record struct InitialConfigureEventLeaderboardsCommand : ICommand;

/// <summary>Says when the event begins next.</summary>
public readonly record struct SetStartDayEventCommand(string EventKey, GameTime Date) : ICommand;

/// <summary>Asks the remote configuration, and then the calendar, for the next date of each event that has run and isn't running.</summary>
public readonly record struct TimedEventsFetchRemoteStatsDatesCommand : ICommand;

/// <summary>A running event that began in the future begins its time anew, now: the clock was put back.</summary>
public readonly record struct MendEventBeginCommand(string EventKey) : ICommand;

/// <summary>The event has explained itself, which it does only once.</summary>
public readonly record struct EventFinishShowIntroCommand(TimedEventModel? Model) : ICommand;

public sealed class InitialConfigureEventsCommandHandler(LookupCollection<TimedEventDef> defs, GameData gameData)
    : CreateRecordsHandler<InitialConfigureEventsCommand, TimedEventDef, TimedEventData>(defs, gameData.TimedEvents);

public sealed class InitialConfigureEventRewardsCommandHandler(LookupCollection<TimedEventRewardDef> defs, GameData gameData)
    : CreateRecordsHandler<InitialConfigureEventRewardsCommand, TimedEventRewardDef, TimedEventRewardData>(defs, gameData.TimedEventRewards);

public sealed class InitialConfigureEventProgressionsCommandHandler(LookupCollection<TimedEventProgressionDef> defs, GameData gameData)
    : CreateRecordsHandler<InitialConfigureEventProgressionsCommand, TimedEventProgressionDef, TimedEventProgressionData>(defs, gameData.TimedEventProgressions);

public sealed class InitialConfigureEventLeaderboardsCommandHandler(LookupCollection<TimedEventLeaderboardDef> defs, GameData gameData)
    : CreateRecordsHandler<InitialConfigureEventLeaderboardsCommand, TimedEventLeaderboardDef, TimedEventLeaderboardData>(defs, gameData.TimedEventLeaderboards);

public sealed class EventDatesHandler(TimedEventsModel events, IEventsProvider remote, EventsCalendar calendar, ITimeService time) :
    ICommandHandler<SetStartDayEventCommand>,
    ICommandHandler<TimedEventsFetchRemoteStatsDatesCommand>,
    ICommandHandler<MendEventBeginCommand>
{
    public void Execute(CommandContext context, SetStartDayEventCommand command)
    {
        if (events.TryGetOrLog(command.EventKey, out var timedEvent)) timedEvent.Data.StartDate.Value = command.Date;
    }

    public void Execute(CommandContext context, TimedEventsFetchRemoteStatsDatesCommand command)
    {
        foreach (var timedEvent in events.Values)
        {
            if (timedEvent.IsActive || !timedEvent.HasRun) continue;
            var date = remote.TryGetEventsDate($"TIMED_EVENT_{timedEvent.Key}", out var text) && GameTime.TryParse(text, out var given)
                ? UnlessItHasBeen(given, timedEvent.Data.LastStartedDate.Value)
                : calendar.FindNextDate(timedEvent);
            if (date is { } next && next != timedEvent.Data.StartDate.Value) context.Execute(new SetStartDayEventCommand(timedEvent.Key, next));
        }
    }

    public void Execute(CommandContext context, MendEventBeginCommand command)
    {
        var data = events.Get(command.EventKey).Data;
        time.MendBegin(data.StartDate);
        data.LastStartedDate.Value = data.StartDate.Value;
    }

    /// <summary>A run begins some time after its date. If it is completed early, that date doesn't bring another.</summary>
    GameTime UnlessItHasBeen(GameTime date, GameTime lastBegin) => date < lastBegin && !time.InFuture(lastBegin) ? lastBegin : date;
}

public sealed class EventFinishShowIntroCommandHandler : ICommandHandler<EventFinishShowIntroCommand>
{
    public void Execute(CommandContext context, EventFinishShowIntroCommand command)
    {
        if (command.Model is { } timedEvent) timedEvent.DidShowIntroductoryScreen = true;
    }
}
