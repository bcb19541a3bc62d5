/*
 * Turns a flow's Open flag into a push of the quest list on the root navigator, or a close that
 * awaits nothing.
 */
namespace Grellix.Game;

/// <summary>Opens the quest list, or closes it and no other page.</summary>
public readonly record struct OpenQuestReworkWindowFlow(bool Open) : IFlow;

public sealed class OpenQuestReworkWindowFlowRunner(NewButtons buttons) : IFlowRunner<OpenQuestReworkWindowFlow>
{
    public async Task Execute(FlowContext context, OpenQuestReworkWindowFlow flow)
    {
        if (!flow.Open)
        {
            NavigatorRoutes.CloseQuestReworkScreen(context.RootNavigator);
            return;
        }

        // Reached only on opening, and run before the awaited push, so it doesn't depend on how
        // that ends.
        buttons.Meet(context, HudButton.Quests);
        await NavigatorRoutes.PushQuestReworkScreen(context.RootNavigator);
    }
}
