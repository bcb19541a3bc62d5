/*
 * Flies the view to the construction "hero_skins" and then shows a toast with a button. A request
 * that comes at a good moment is served directly; otherwise a background loop polls until the
 * moment is right and starts the flow again. The flag isWaiting keeps that to one loop at a time.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>
/// Shows the wardrobe as soon as there is one and nothing else is going on. Until then nobody has to wait for it, and
/// however many skins are won, one flight follows.
/// </summary>
public sealed class FocusOnSkinConstructionFlowRunner(ConstructionFocusSystem constructions, RightMomentSystem moment, HeroesModel heroes, World world) : IFlowRunner<FocusOnSkinConstructionFlow>
{
    const string WARDROBE = "hero_skins";
    const float LookSeconds = 0.1f, ButtonSeconds = 0.3f;
    const float Near = 40, Beside = 15, Before = 4, Tolerance = 3, PairScale = 1.25f;

    bool isWaiting;

    public Task Execute(FlowContext context, FocusOnSkinConstructionFlow flow)
    {
        if (App.Current.FlowRunners.Count == 1 && IsReady(context)) return Show(context);
        if (!isWaiting) ShowLater(context).Forget();
        return Task.CompletedTask;
    }

    /// <summary>
    /// Whether it is alive is asked before its component is read. At level 0 it doesn't count yet.
    /// </summary>
    bool IsReady(FlowContext context) => moment.MayFly && context.RootNavigator.Count == 1 && Wardrobe.IsAlive && Wardrobe.Get<ConstructionComponent>().model.Lvl > 0;

    Entity Wardrobe => constructions.GetFocusConstruction(WARDROBE);

    async Task ShowLater(FlowContext context)
    {
        isWaiting = true;
        while (!App.Current.IsFlowExecutionAllowed() || !IsReady(context)) await Wait.UnscaledSeconds(LookSeconds);
        // Cleared before the flow starts again: if the moment has passed by then, Execute must be
        // able to begin a new loop, or the request would be lost.
        isWaiting = false;
        await context.InitiateFlow(new FocusOnSkinConstructionFlow(), checkSingle: true);
    }

    /// <summary>Whoever is near stands beside it, so that both are seen.</summary>
    async Task Show(FlowContext context)
    {
        var wardrobe = Wardrobe.Get<PositionComponent>().position;
        var pose = FindPose(wardrobe);
        var stage = world.CreateEntity();
        stage.Set(new PositionComponent { position = pose is { } beside ? (wardrobe + beside) / 2 : wardrobe });
        stage.Set(new ScaleComponent { scale = pose is null ? 1 : PairScale });
        try
        {
            await using var view = new Showing(context);
            await view.FlyTo(stage, pose: pose);
            if (!view.IsCutShort) await context.InitiateFlow(new ShowToastMessageFlow("POPUP_Skins_Building_Tutorial", HasButton: true, WaitSeconds: 0, ButtonDelaySeconds: ButtonSeconds));
        }
        finally
        {
            // The view is disposed before this runs, so its way back still finds the stage alive.
            if (stage.IsAlive) stage.Destroy();
        }
    }

    Vector3? FindPose(Vector3 wardrobe)
    {
        if (heroes.LocationPlayerOrNone is not { } hero || Vector3.Distance(hero.Position, wardrobe) > Near) return null;
        var side = hero.Position.X < wardrobe.X ? -1 : 1;
        // His own side comes first: with the wardrobe at x 100 and him at 90, x 85 is tried, then
        // 115.
        foreach (var x in (ReadOnlySpan<float>)[side * Beside, -side * Beside])
            if (world.Ground.Nearest(wardrobe + new Vector3(x, 0, -Before), Tolerance, out var open)) return open;
        return null;
    }
}
