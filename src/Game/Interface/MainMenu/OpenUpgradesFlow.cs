namespace Grellix.Game;

/// <summary>Shows the upgrades of the nest.</summary>
/// <param name="OnClose">Called when the menu has been closed.</param>
/// <param name="OpensAt">The display key of an upgrade that the player wants to see.</param>
public readonly record struct OpenUpgradesFlow(Action? OnClose, string? OpensAt = null) : IFlow;

public sealed class OpenUpgradesFlowRunner(TutorialsModel tutorials, NewButtons buttons) : IFlowRunner<OpenUpgradesFlow>
{
    public Task Execute(FlowContext context, OpenUpgradesFlow flow)
    {
        if (tutorials.IsAnyTutorialActive) context.Execute(new IncreaseTutorialUIStageCommand(tutorials.CurrentTutorialModel, Increment: true));
        context.Execute(new IncrementGamePropertyIntCommand(GameProperties.Ints.UpgradesOpened, 1));
        buttons.Meet(context, HudButton.Upgrades);
        return NavigatorRoutes.PushUpgradesMenu(context.RootNavigator, flow.OnClose, flow.OpensAt);
    }
}

static class UpgradesMenuExtensions
{
    /// <summary>Opens them for a tap. Who has seen them for the first time goes on to the next stage of the tutorial.</summary>
    public static void OpenUpgrades(this World world, string? opensAt = null)
    {
        var tutorials = world.Get<TutorialsModel>();
        world.InitiateFlowOfTap(new OpenUpgradesFlow(tutorials.IsAnyTutorialActive ? GoOnWithTutorial : null, opensAt)).Forget();

        void GoOnWithTutorial()
        {
            if (tutorials.CurrentTutorialModel is not { Data.ReachedUpgrades.Value: false } tutorial) return;
            world.Execute(new IncreaseTutorialStageCommand(tutorial, Reset: false));
            world.Execute(new TutorialReachedUpgradesCommand(tutorial, true));
            if (!tutorial.ReachedMaxLevel && tutorial.HasCameraFocus(out var entity)) world.InitiateFlowOfTap(new TutorialEntityFocusFlow(entity, IsGate: true)).Forget();
        }
    }
}
