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

/// <summary>All steps of both, in their order. A feature adds the class of its step, and touches nothing here.</summary>
public sealed class EventRunCommandsHandler : ICommandHandler<StartEventCommand>, ICommandHandler<FinishEventCommand>
{
    public static readonly IReadOnlyList<EventStepRow> Begin =
    [
        WhenBuilt("ChooseEventSegmentCommand"), // the shower; without one it doesn't begin
        WhenBuilt("ClearEventTrackCommand"),
        WhenBuilt("ClearEventConstructionCommand"),
        WhenBuilt("ClearEventStagesCommand"), // the shower
        WhenBuilt("ClearEventPlanetsCommand"), // the skies
        WhenBuilt("ActivateEventCommand"),
        WhenBuilt("TriggerEventOffersCommand"), // the offers
    ];

    public static readonly IReadOnlyList<EventStepRow> End =
    [
        WhenBuilt("ClaimEventTrackCommand"),
        WhenBuilt("ClaimEventStagesCommand"), // the shower, still active
        WhenBuilt("DeactivateEventCommand"),
        WhenBuilt("EmptyEventCargoCommand"),
        WhenBuilt("RemoveEventCarriersCommand"), // the shower
        WhenBuilt("ForgetEventPlanetsCommand"), // the skies
    ];

    public void Execute(CommandContext context, StartEventCommand command) => Run(context, Begin, command.EventKey);

    public void Execute(CommandContext context, FinishEventCommand command) => Run(context, End, command.EventKey);

    static void Run(CommandContext context, IReadOnlyList<EventStepRow> rows, string key)
    {
        foreach (var row in rows) row.Execute?.Invoke(context, key);
    }

    static EventStepRow Run<TStep>() where TStep : struct, IEventStep => new(typeof(TStep).Name, static (context, key) => context.Execute(new TStep { EventKey = key }));

    static EventStepRow WhenBuilt(string className) =>
        Planned.Find(typeof(EventRunCommandsHandler).Assembly, className) is { } step ? Planned.Make<EventStepRow>(typeof(EventRunCommandsHandler), nameof(RunNew), step) : new EventStepRow(className, null);

    static EventStepRow RunNew<TStep>() where TStep : struct, IEventStep => Run<TStep>();
}

/// <summary>One step of an event's begin or end.</summary>
public sealed record EventStepRow(string Name, Action<CommandContext, string>? Execute);
