namespace Grellix.Game;

/// <summary>Settles mines whose rate has changed.</summary>
public readonly record struct MinesRateCheckingFlow : IFlow;

/// <summary>Selects decorations that can be had, and takes away those that can't any more.</summary>
public readonly record struct DecorationAvailabilityFlow : IFlow;

/// <summary>Lets research go on at a speed that has changed.</summary>
public readonly record struct ConstructionInvestigationSpeedCheckingFlow : IFlow;

/// <summary>Takes away items whose time has run out.</summary>
public readonly record struct ItemDurationFlow : IFlow;

/// <summary>Corrects the saved number of running investigations.</summary>
public readonly record struct ConstructionActiveInvestigationCountCheckingFlow : IFlow;

public sealed class MinesRateCheckingFlowRunner(MinesModel mines) : IFlowRunner<MinesRateCheckingFlow>
{
    public Task Execute(FlowContext context, MinesRateCheckingFlow flow)
    {
        // The rate of an idle mine follows the purse: each coin would cost a command.
        foreach (var mine in mines.Values)
            if (!mine.IsIdle && mine.ShouldRecalculateProductionAmount()) context.Execute(new UpdateRateMinesCommand(mine.Key));
        return Task.CompletedTask;
    }
}

public sealed class DecorationAvailabilityFlowRunner(DecorationsModel decorations) : IFlowRunner<DecorationAvailabilityFlow>
{
    public Task Execute(FlowContext context, DecorationAvailabilityFlow flow)
    {
        foreach (var decoration in decorations.Values)
            if (decoration.IsUnlocked && decoration.IsAvailable != decoration.IsSelected) context.Execute(new ResetDecorationCommand(decoration.Key));
        return Task.CompletedTask;
    }
}

public sealed class ConstructionInvestigationSpeedCheckingFlowRunner(ConstructionsModel constructions) : IFlowRunner<ConstructionInvestigationSpeedCheckingFlow>
{
    public Task Execute(FlowContext context, ConstructionInvestigationSpeedCheckingFlow flow)
    {
        foreach (var construction in constructions.AllValues)
        {
            if (!construction.HasInvestigation || !construction.ShouldRecalculateInvestigationSpeed()) continue;
            if (construction.PrevInvestigationSpeed < 1) construction.RecalculateInvestigationSpeed(); // at a start there is nothing to settle, so nothing is written
            else context.Execute(new UpdateConstructionInvestigationSpeedCommand(construction.Key));
        }

        return Task.CompletedTask;
    }
}

public sealed class ItemDurationFlowRunner(ItemsModel items, ITimeService time) : IFlowRunner<ItemDurationFlow>
{
    public Task Execute(FlowContext context, ItemDurationFlow flow)
    {
        foreach (var def in items.ItemDefs)
            if (def.itemType != ItemType.Default && items.Has(def.key) && !time.InFuture(items.GetEndTime(def.key))) context.Execute(new RemoveItemCommand(def.key));
        return Task.CompletedTask;
    }
}

public sealed class ConstructionActiveInvestigationCountCheckingFlowRunner(ConstructionsModel constructions, InvestigationsModel investigations)
    : IFlowRunner<ConstructionActiveInvestigationCountCheckingFlow>
{
    public Task Execute(FlowContext context, ConstructionActiveInvestigationCountCheckingFlow flow)
    {
        foreach (var construction in constructions.AllValues)
        {
            if (construction.InvestigationKeys.Count == 0) continue;
            var count = 0;
            foreach (var key in construction.InvestigationKeys)
                if (investigations.Get(key).IsActive) count++;
            if (construction.ActiveInvestigationsCount == count) continue;
            Log.Error("Something wrong with active investigation count");
            context.Execute(new UpdateConstructionActiveInvestigationCountCommand(construction.Key, count));
        }

        return Task.CompletedTask;
    }
}
