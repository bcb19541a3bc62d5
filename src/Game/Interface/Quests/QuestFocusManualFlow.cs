namespace Grellix.Game;

/// <summary>Shows where a quest that the player has tapped goes on, if need be the way to another world.</summary>
public readonly record struct QuestFocusManualFlow(string QuestKey) : IFlow;

public sealed class QuestFocusManualFlowRunner(QuestsModel quests, QuestGoalsModel goals, ConstructionsModel constructions, GuidanceModel guidance, QuestSteps steps) : IFlowRunner<QuestFocusManualFlow>
{
    public async Task Execute(FlowContext context, QuestFocusManualFlow flow)
    {
        if (!quests.TryGet(flow.QuestKey, out var quest))
        {
            Log.Warning($"Failed to find quest with key {flow.QuestKey}");
            return;
        }

        var step = steps.WaitOf(flow.QuestKey) ?? guidance.StepOf(flow.QuestKey);
        await context.InitiateFlow(new ShowStepFlow(step, goals.Get(quest.QuestKey).NextGoal is { Type: GoalType.ConstructionLevel } goal ? constructions.Get(goal.Key) : null));
        if (!quest.IsStarted || step.Place is not { } place) return;
        context.Execute(new FinishQuestFocusCommand(quest.QuestKey, Unit: place.Unit.Length > 0, Start: true)); // he has seen it
        if (place.Building.Length > 0) context.Execute(new FinishConstructionProgressFocusCommand(place.Building));
    }
}
