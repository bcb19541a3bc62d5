using System.Numerics;

namespace Grellix.Game;

/// <summary>Whoever comes back after days sees once where he was going, as soon as the greeting is closed. Any key or touch ends that.</summary>
public readonly record struct ShowGoalAfterAbsenceFlow : IFlow;

public sealed class ShowGoalAfterAbsenceFlowRunner(WaitingRewards waiting, GuidanceModel guidance, IWays ways, GameData gameData, CalmSystem calm) : IFlowRunner<ShowGoalAfterAbsenceFlow>
{
    const double LongAway = 24 * 60 * 60;

    /// <summary>What is so near he sees himself.</summary>
    const float InSight = 60;

    bool isOver = waiting.SecondsAway < LongAway, hasWaited;

    public Task Execute(FlowContext context, ShowGoalAfterAbsenceFlow flow)
    {
        if (isOver) return Task.CompletedTask;
        isOver = hasWaited && calm.HasArrived; // he has gone on by himself
        if (calm.HasArrived) return Task.CompletedTask;
        hasWaited = true;
        if (context.RootNavigator.Count > 1 || gameData.Drops.Dict.Any(static queued => DropSources.IsGreeting(queued.SourceName))) return Task.CompletedTask;
        isOver = true;
        return guidance.Next is { IsClaim: false, Place: { } place } step && Vector3.Distance(place.Position, ways.Here) > InSight ? context.InitiateFlow(new ShowStepFlow(step)) : Task.CompletedTask;
    }
}
