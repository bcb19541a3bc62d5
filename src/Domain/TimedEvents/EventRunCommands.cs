namespace Grellix.Domain;

/// <summary>A run of an event begins.</summary>
public readonly record struct StartEventCommand(string EventKey) : ICommand;

/// <summary>A run of an event ends.</summary>
public readonly record struct FinishEventCommand(string EventKey) : ICommand;

/// <summary>What one feature does at the begin or the end of each run. It asks itself whether the event concerns it.</summary>
public interface IEventStep : ICommand
{
    string EventKey { get; init; }
}

/// <summary>All steps of both, in their order. A feature adds the class of its step, and its row here.</summary>
public sealed class EventRunCommandsHandler(TimedEventsModel events) : ICommandHandler<StartEventCommand>, ICommandHandler<FinishEventCommand>
{
    public static readonly IReadOnlyList<EventStepRow> Begin =
    [
        Run<SendDueEventPrizeCommand>(),
        Run<ChooseEventSegmentCommand>(),
        Run<ClearEventTrackCommand>(),
        Run<ClearEventConstructionCommand>(),
        Run<ClearEventStagesCommand>(), // the shower
        Run<ClearEventPlanetsCommand>(), // the skies
        Run<ActivateEventCommand>(),
        Run<TriggerEventOffersCommand>(), // the offers
    ];

    public static readonly IReadOnlyList<EventStepRow> End =
    [
        Run<ClaimEventTrackCommand>(),
        Run<ClaimEventStagesCommand>(), // the shower, still active
        Run<ClaimEventPlanetsCommand>(), // the skies
        Run<DeactivateEventCommand>(),
        Run<EmptyEventCargoCommand>(),
        Run<RemoveEventCarriersCommand>(), // the shower
        Run<ForgetEventPlanetsCommand>(), // the skies
    ];

    public void Execute(CommandContext context, StartEventCommand command)
    {
        if (!events.TryGetOrLog(command.EventKey, out var timedEvent)) return;
        if (timedEvent is { Type: TimedEventType.Multiprogress, OpenSegment: null }) Log.Error($"No active segment found for event {timedEvent.Key}, not starting it");
        else Run(context, Begin, timedEvent.Key);
    }

    public void Execute(CommandContext context, FinishEventCommand command)
    {
        if (events.TryGetOrLog(command.EventKey, out var timedEvent)) Run(context, End, timedEvent.Key);
    }

    static void Run(CommandContext context, IReadOnlyList<EventStepRow> rows, string key)
    {
        foreach (var row in rows) row.Execute?.Invoke(context, key);
    }

    static EventStepRow Run<TStep>() where TStep : struct, IEventStep => new(typeof(TStep).Name, static (context, key) => context.Execute(new TStep { EventKey = key }));
}

/// <summary>One step of an event's begin or end.</summary>
public sealed record EventStepRow(string Name, Action<CommandContext, string>? Execute);
