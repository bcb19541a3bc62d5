using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <param name="Open">False closes the top screen instead.</param>
/// <param name="Automatic">Opened by the game, not by the player.</param>
public readonly record struct OpenDailyMissionsPopupFlow(bool Open, bool Automatic) : IFlow;

public readonly record struct OpenDailyMissionsEndPopupFlow(bool IsChestUnlockFlow, Action? OnFlowEnd) : IFlow;

/// <summary>Begins the next programme as soon as there is one. The first is introduced in a pause, later ones need no page.</summary>
public readonly record struct DailyMissionIntroductionFlow : IFlow;

public sealed class DailyMissionIntroductionFlowRunner(DailyMissionsModels programmes, RightMomentSystem moment) : IFlowRunner<DailyMissionIntroductionFlow>
{
    public Task Execute(FlowContext context, DailyMissionIntroductionFlow flow) =>
        !programmes.TryGet(out var programme) || programme.DidFeatureOpen ? Task.CompletedTask
        : !programme.Def.showIntroduction ? Begin(context, programme)
        : moment.MayTeach && context.RootNavigator.Count == 1 ? Introduce(context, programme)
        : Task.CompletedTask;

    static Task Begin(FlowContext context, DailyMissionsModel programme)
    {
        context.Execute(new StartDailyMissionsCommand(programme));
        return Task.CompletedTask;
    }

    static async Task Introduce(FlowContext context, DailyMissionsModel programme)
    {
        await context.InitiateFlow(new FeatureIntroductionFlow(
            programme.Key, programme.Def.introTitleLocalizKey, programme.Def.introDescLocalizKey, FindPlace(programme.Def.introButtonName)));
        context.Execute(new StartDailyMissionsCommand(programme));
        await context.InitiateFlow(new OpenDailyMissionsPopupFlow(Open: true, Automatic: true));
    }

    /// <summary>The button isn't there yet, but its place in the HUD is.</summary>
    static Element? FindPlace(string name)
    {
        var element = DailyMissionsContainerWidget.GlobalKey.Current?.Place.RectTransform;
        while (element is not null && element.name != name) element = element.Parent;
        return element;
    }
}

public sealed class OpenDailyMissionsPopupFlowRunner(DailyMissionsModels programmes) : IFlowRunner<OpenDailyMissionsPopupFlow>
{
    public async Task Execute(FlowContext context, OpenDailyMissionsPopupFlow flow)
    {
        if (!flow.Open) NavigatorRoutes.CloseDailyMissionsScreen(context.RootNavigator);
        else if (programmes.TryGet(out var programme) && programme.DidFeatureOpen) await NavigatorRoutes.PushDailyMissionsScreen(context.RootNavigator, flow.Automatic);
    }
}

public sealed class OpenDailyMissionsEndPopupFlowRunner : IFlowRunner<OpenDailyMissionsEndPopupFlow>
{
    public async Task Execute(FlowContext context, OpenDailyMissionsEndPopupFlow flow)
    {
        await NavigatorRoutes.PushDailyMissionsEndScreen(context.RootNavigator, flow.IsChestUnlockFlow);
        flow.OnFlowEnd?.Invoke();
    }
}
