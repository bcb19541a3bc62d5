namespace Grellix.Game;

/// <summary>Shows where the way goes on behind the tutorial.</summary>
/// <param name="Name">The object's name in the place.</param>
/// <param name="IsGate">Nothing else can be shown so far.</param>
public readonly record struct TutorialEntityFocusFlow(string Name, bool IsGate) : IFlow;

public sealed class TutorialEntityFocusFlowRunner(GateSystem gates) : IFlowRunner<TutorialEntityFocusFlow>
{
    public async Task Execute(FlowContext context, TutorialEntityFocusFlow flow)
    {
        if (!flow.IsGate) return;
        var closed = new List<Entity>();
        foreach (var gate in gates.GetGateEntities())
            if (!gate.Get<GateComponent>().isOpened && gate.TryGet<SceneObjectComponent>(out var scene) && scene.sceneObject.Name == flow.Name) closed.Add(gate);

        foreach (var gate in closed)
        {
            if (!gate.IsAlive) continue;
            await using var view = new Showing(context);
            await view.CloseMenus();
            view.BlockInput();
            await view.FlyTo(gate);
            await view.Say(UiConstants.FocusMessages.Gate);
        }
    }
}
