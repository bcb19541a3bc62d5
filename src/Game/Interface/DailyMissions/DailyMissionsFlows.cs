using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <param name="Open">False closes the top screen instead.</param>
/// <param name="Automatic">Opened by the game, not by the player.</param>
public readonly record struct OpenDailyMissionsPopupFlow(bool Open, bool Automatic) : IFlow;

public readonly record struct OpenDailyMissionsEndPopupFlow(bool IsChestUnlockFlow, Action? OnFlowEnd) : IFlow;

/// <summary>Begins the next programme as soon as there is one. The first brings its button, once nothing else is new.</summary>
public readonly record struct DailyMissionIntroductionFlow : IFlow;

public sealed class DailyMissionIntroductionFlowRunner(DailyMissionsModels programmes, World world, RightMomentSystem moment, GameData gameData) : IFlowRunner<DailyMissionIntroductionFlow>
{
    /// <summary>Whoever goes to the snow early is at home for moments only, and meets something new every few minutes. After so long he gets them there, too.</summary>
    const int SecondsToWait = 3600;

    public Task Execute(FlowContext context, DailyMissionIntroductionFlow flow)
    {
        if (!programmes.TryGet(out var programme) || programme.DidFeatureOpen || programme.Def.showIntroduction && !MayIntroduce(programme)) return Task.CompletedTask;
        context.Execute(new StartDailyMissionsCommand(programme));
        if (programme.IsIntroduced) return Task.CompletedTask;
        world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.MISSIONS));
        HudNews.Tell(UiConstants.Messages.MISSIONS);
        moment.Taught(programme.Key);
        moment.Introduced();
        return Task.CompletedTask;
    }

    bool MayIntroduce(DailyMissionsModel programme)
    {
        var hasWaited = gameData.Playtime.Seconds.Value >= SecondsToWait;
        return moment.MayAppear && (hasWaited || moment.IsAtHome) && moment.MayTeach(programme.Key, isSoon: hasWaited);
    }
}

/// <summary>Whoever opens the first card reads what it is for.</summary>
public sealed class OpenDailyMissionsPopupFlowRunner(DailyMissionsModels programmes, GamePropertiesModel properties) : IFlowRunner<OpenDailyMissionsPopupFlow>
{
    public async Task Execute(FlowContext context, OpenDailyMissionsPopupFlow flow)
    {
        if (!flow.Open) NavigatorRoutes.CloseDailyMissionsScreen(context.RootNavigator);
        else if (programmes.TryGet(out var programme) && programme.DidFeatureOpen)
        {
            if (!programme.IsIntroduced) await Introduce(context, programme);
            if (!properties.Get(GameProperties.Booleans.MissionsSeen)) context.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.MissionsSeen, true));
            await NavigatorRoutes.PushDailyMissionsScreen(context.RootNavigator, flow.Automatic);
        }
    }

    static async Task Introduce(FlowContext context, DailyMissionsModel programme)
    {
        await context.InitiateFlow(new FeatureIntroductionFlow(
            programme.Key, programme.Def.introTitleLocalizKey, programme.Def.introDescLocalizKey, FindPlace(programme.Def.introButtonName)));
        context.Execute(new IntroduceDailyMissionsCommand(programme));
    }

    static Element? FindPlace(string name)
    {
        var element = DailyMissionsContainerWidget.GlobalKey.Current?.Place.RectTransform;
        while (element is not null && element.name != name) element = element.Parent;
        return element;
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
