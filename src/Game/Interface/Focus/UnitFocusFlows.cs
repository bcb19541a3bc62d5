namespace Grellix.Game;

/// <summary>Follows a unit whose catch is worth watching, as long as it lasts. Whoever has seen it hunts on without a film, and so does who steers or has just been told something else.</summary>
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
    readonly HashSet<UnitModel> seen = [];
    readonly Filter held = world.Filter.With<UnitComponent>().With<UnitCatchingMarker>().Without<UnitIsCatchedMarker>().Build();

    public Task Execute(FlowContext context, CatchingUnitFocusFlow flow)
    {
        for (var i = 0; i < units.AllValues.Count; i++)
            if (IsDue(units.AllValues[i])) return ShowAll(context);
        return Task.CompletedTask;
    }

    bool IsDue(UnitModel unit) => unit is { HasCatchingCamera: true, IsCatching: true, CaughtCount: 0 } && !seen.Contains(unit) && world.System<RightMomentSystem>() is { MaySpeak: true, HasJustTapped: false } && world.System<CalmSystem>().IsHandFree;

    async Task ShowAll(FlowContext context)
    {
        foreach (var model in units.AllValues.Where(IsDue).ToList())
        {
            if (FindHeld(model) is not { IsAlive: true } unit) continue;
            seen.Add(model);
            await using var view = new Showing(context);
            view.BlockInput();
            await view.CloseMenus();
            await view.FlyTo(unit);
            await view.SayMeanwhile(UiConstants.FocusMessages.Catching, model.Key);
            await Wait.Until(() => view.IsCutShort || Steering.IsHeld || !UnitFocusSystem.NeedToFocusCatching(unit) || !model.IsCatching);
            view.BeSilent();
            view.UnblockInput();
        }
    }

    /// <summary>The one that a tentacle holds, not just any of its kind.</summary>
    Entity FindHeld(UnitModel model)
    {
        foreach (var unit in held)
            if (unit.Get<UnitComponent>().model == model) return unit;
        return default;
    }
}
