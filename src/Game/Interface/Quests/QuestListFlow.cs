namespace Grellix.Game;

/// <summary>Opens the quest list, or closes it and no other page.</summary>
public readonly record struct OpenQuestReworkWindowFlow(bool Open) : IFlow;

public sealed class OpenQuestReworkWindowFlowRunner : IFlowRunner<OpenQuestReworkWindowFlow>
{
    public async Task Execute(FlowContext context, OpenQuestReworkWindowFlow flow)
    {
        if (flow.Open) await NavigatorRoutes.PushQuestReworkScreen(context.RootNavigator);
        else NavigatorRoutes.CloseQuestReworkScreen(context.RootNavigator);
    }
}

/// <summary>The pages of quests.</summary>
public static partial class NavigatorRoutes
{
    const string QuestReworkScreen = "quests_rework_screen";

    public static Task<PageRoute> PushQuestReworkScreen(NavigatorState navigator) =>
        Shown(navigator, SlideDown(QuestReworkScreen, static route => new QuestReworkWindowWidget { OnClose = route.Close }));

    public static void CloseQuestReworkScreen(NavigatorState navigator) => navigator.Routes.LastOrDefault(static route => route.Name == QuestReworkScreen)?.Close();
}
