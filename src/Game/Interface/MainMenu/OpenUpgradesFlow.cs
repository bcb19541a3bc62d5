namespace Grellix.Game;

/// <summary>Shows the upgrades of the nest.</summary>
/// <param name="OnClose">Called when the menu has been closed.</param>
public readonly record struct OpenUpgradesFlow(Action? OnClose) : IFlow;

public sealed class OpenUpgradesFlowRunner(TutorialsModel tutorials) : IFlowRunner<OpenUpgradesFlow>
{
    public Task Execute(FlowContext context, OpenUpgradesFlow flow)
    {
        if (tutorials.IsAnyTutorialActive) context.Execute(new IncreaseTutorialUIStageCommand(tutorials.CurrentTutorialModel, Increment: true));
        context.Execute(new IncrementGamePropertyIntCommand(GameProperties.Ints.UpgradesOpened, 1));
        return NavigatorRoutes.PushUpgradesMenu(context.RootNavigator, flow.OnClose);
    }
}
