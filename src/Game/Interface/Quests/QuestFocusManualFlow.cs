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
        if (steps.ToSize(step.Quest) is not null && step is { Kind: StepKind.Earn, End: { Building.Length: > 0 } next })
            step = step with { Kind = StepKind.Pay, Place = next, Hint = new(StepTexts.SIZE) }; // who brings its price he sees for many things, but only this makes him grow
        await context.InitiateFlow(new ShowStepFlow(step, goals.Get(quest.QuestKey).Goals.FindLast(static goal => goal is { Type: GoalType.ConstructionLevel, HasEnoughWithCargo: false }) is { } goal ? constructions.Get(goal.Key) : null));
        if (!quest.IsStarted || step.Place is not { } place) return;
        context.Execute(new FinishQuestFocusCommand(quest.QuestKey, Unit: place.Unit.Length > 0, Start: true)); // he has seen it
        if (place.Building.Length > 0) context.Execute(new FinishConstructionProgressFocusCommand(place.Building));
    }
}
