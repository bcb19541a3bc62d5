namespace Grellix.Game;

/// <summary>Says of a unit that it is a rare one, as soon as arms hold the first of its kind. The view stays with the player: he has to run along.</summary>
public readonly record struct CatchingUnitFocusFlow : IFlow;

/// <summary>Shows the nearest unit of this kind.</summary>
public readonly record struct FocusUnitFlow(string UnitKey) : IFlow;

public sealed class FocusUnitFlowRunner(UnitFocusSystem units, HeroesModel heroes) : IFlowRunner<FocusUnitFlow>
{
    public async Task Execute(FlowContext context, FocusUnitFlow flow)
    {
        var target = units.GetClosestFocusUnit(flow.UnitKey, heroes.LocationPlayer.Position);
        if (!target.IsAlive) return;
        await using var view = new Showing(context);
        if (await view.FlyTo(target)) await view.Say(UiConstants.FocusMessages.QuestPrey);
    }
}

public sealed class CatchingUnitFocusFlowRunner(UnitsModel units, World world) : IFlowRunner<CatchingUnitFocusFlow>
{
    readonly HashSet<UnitModel> told = [];

    public Task Execute(FlowContext context, CatchingUnitFocusFlow flow)
    {
        for (var i = 0; i < units.AllValues.Count; i++)
            if (units.AllValues[i] is { HasCatchingCamera: true, IsCatching: true, CaughtCount: 0 } unit && world.System<RightMomentSystem>().MaySpeak && told.Add(unit))
                context.PublishEvent(new UINotificationMessageEventData(UiConstants.Messages.RARE_HELD, LocalizationService.Localize(unit.Key)));
        return Task.CompletedTask;
    }
}
