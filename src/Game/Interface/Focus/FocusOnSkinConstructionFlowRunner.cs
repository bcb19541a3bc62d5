namespace Grellix.Game;

/// <summary>
/// Shows the wardrobe as soon as there is one and nothing else is going on. Until then nobody has to wait for it, and
/// however many skins are won, one flight follows.
/// </summary>
public sealed class FocusOnSkinConstructionFlowRunner(ConstructionFocusSystem constructions) : IFlowRunner<FocusOnSkinConstructionFlow>
{
    const string WARDROBE = "hero_skins";
    const float LookSeconds = 0.1f, ButtonSeconds = 1;

    bool isWaiting;

    public Task Execute(FlowContext context, FocusOnSkinConstructionFlow flow)
    {
        if (App.Current.FlowRunners.Count == 1 && IsReady(context)) return Show(context);
        if (!isWaiting) ShowLater(context).Forget();
        return Task.CompletedTask;
    }

    bool IsReady(FlowContext context) => context.RootNavigator.Count == 1 && Wardrobe.IsAlive && Wardrobe.Get<ConstructionComponent>().model.Lvl > 0;

    Entity Wardrobe => constructions.GetFocusConstruction(WARDROBE);

    async Task ShowLater(FlowContext context)
    {
        isWaiting = true;
        while (!App.Current.IsFlowExecutionAllowed() || !IsReady(context)) await Wait.UnscaledSeconds(LookSeconds);
        isWaiting = false;
        await context.InitiateFlow(new FocusOnSkinConstructionFlow(), checkSingle: true);
    }

    async Task Show(FlowContext context)
    {
        await using var view = new Showing(context);
        await view.FlyTo(Wardrobe);
        await context.InitiateFlow(new ShowToastMessageFlow("POPUP_Skins_Building_Tutorial", HasButton: true, WaitSeconds: ButtonSeconds, ButtonDelaySeconds: ButtonSeconds));
    }
}
