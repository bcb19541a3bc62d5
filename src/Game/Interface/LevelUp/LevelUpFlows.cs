namespace Grellix.Game;

/// <summary>Turns the experience that was gathered into levels, and shows each.</summary>
public readonly record struct LevelUpFlow : IFlow;

/// <summary>Shows again the reward that the player still has to choose for a level without perks.</summary>
public readonly record struct CheckLevelUpRewardFlow : IFlow;

/// <summary>Lets the player choose a perk, and reports the level with his choice.</summary>
public readonly record struct OpenLevelUpPerkPopupFlow : IFlow;

/// <summary>Shows a level that offers no perks, and lets the player choose its reward, if it has one.</summary>
public readonly record struct OpenLevelUpPopupFlow : IFlow;

/// <summary>The creature need not shine any more.</summary>
public readonly record struct StopLevelUpFeedbackEvent(int level);

public sealed class LevelUpFlowRunner(
    World world, LocationsModel locations, LevelUpPerkSelectionModel perkSelection, LevelUpRewardsModel rewards, GameData gameData, IAnalytics analytics, IPylonGameProgression progression)
    : IFlowRunner<LevelUpFlow>
{
    const float CameraReturnSeconds = 3;

    bool isRunning;

    public async Task Execute(FlowContext context, LevelUpFlow flow)
    {
        var location = locations.Current;
        if (isRunning) return; // other flows, this one too, may start while a level is shown
        isRunning = true;
        try
        {
            if (gameData.HasLevelReward.Value) await context.InitiateFlow(new CheckLevelUpRewardFlow()); // perks would take its place
            if (location.HasLevelUpPhase2 && perkSelection.IsPending) await Show(context, location, withPerks: true); // he hasn't chosen yet
            while (CanLevelUp(location) && !perkSelection.IsPending && context.RootNavigator.Count <= 1) await LevelUp(context, location); // else it would lie over the page that he reads
        }
        finally
        {
            isRunning = false;
        }
    }

    bool CanLevelUp(LocationModel location) => location == locations.Current && location.CanLevelUp;

    async Task LevelUp(FlowContext context, LocationModel location)
    {
        context.Execute(new IncrementLevelCommand());
        var withPerks = (location.HasLevelUpPhase2 || !CanLevelUp(location)) && StartChoice(context, location);
        if (!withPerks) Report(location.CurrentLevel, gameData.Playtime.Minutes.Value);
        context.Execute(new SendUserProfileCommand());
        context.Execute(new LevelUpTriggerCommand());
        await Show(context, location, withPerks);
    }

    async Task Show(FlowContext context, LocationModel location, bool withPerks)
    {
        await using var showing = new Showing(context);
        showing.BlockInput();
        SwitchHero(false);
        bool isLast;
        try
        {
            if (withPerks) await ChoosePerk(context, location);
            isLast = !CanLevelUp(location) || perkSelection.IsPending;
            if (isLast && !withPerks) await context.InitiateFlow(new OpenLevelUpPopupFlow());
            if (isLast)
                using (context.AllowFlowInterruption(this)) await Showing.Rest(CameraReturnSeconds);
            if (!withPerks) await context.InitiateFlow(new DropOpeningFlow());
        }
        finally
        {
            SwitchHero(true);
        }

        showing.UnblockInput(); // a film that follows blocks it itself
        await context.InitiateFlow(new GateOpeningFlow(WithoutFilms: !isLast));
        await Wait.NextFrame();
    }

    /// <summary>Saves what the player may choose before anything can fail or wait.</summary>
    /// <returns>Whether he chooses a perk.</returns>
    bool StartChoice(FlowContext context, LocationModel location)
    {
        if (location.HasLevelUpPhase2)
        {
            context.Execute(new StartLevelUpPerkSelectionCommand(location.CurrentLevelIndex));
            if (perkSelection.IsPending) return true;
        }

        if (rewards.Current?.Find(location.LevelIndex) is not null) context.Execute(new LevelUpRewardCommand());
        return false;
    }

    async Task ChoosePerk(FlowContext context, LocationModel location)
    {
        using (new LevelUpCloseUp(world, location)) await context.InitiateFlow(new OpenLevelUpPerkPopupFlow());
        await context.InitiateFlow(new DropOpeningFlow()); // behind its page the view comes back: then each sign stands where he saw it before
    }

    void Report(int level, int minutes) => LevelUpReport.Send(analytics, progression, level, minutes);

    /// <summary>While a level is shown, the creature catches nothing. Nobody hurts it, either: its input is blocked.</summary>
    void SwitchHero(bool isOn)
    {
        if (isOn) world.System<FishingRodsSpawnSystem>().EnableRodsView();
        else world.System<FishingRodsSpawnSystem>().DisableRodsView();
        world.System<HeroAttackZoneVisualizationSystem>().BlinkAttackZone(isOn);
        world.System<FishingRodsHuntSystem>().Enabled = isOn;
        world.System<FishingRodsAttackSystem>().Enabled = isOn;
        world.System<GrellixLegControlSystem>().Enabled = isOn;
    }
}

public sealed class CheckLevelUpRewardFlowRunner(GameData gameData, LocationsModel locations, LevelUpRewardsModel rewards) : IFlowRunner<CheckLevelUpRewardFlow>
{
    public async Task Execute(FlowContext context, CheckLevelUpRewardFlow flow)
    {
        if (context.RootNavigator.Count > 1) return; // it would lie over the page that he reads
        if (!gameData.HasLevelReward.Value) return;
        if (rewards.Current?.Find(locations.Current.LevelIndex) is null) context.Execute(new GetLevelUpRewardCommand([]));
        else await NavigatorRoutes.PushLevelUpRewardPopup(context.RootNavigator, context);
    }
}

public sealed class OpenLevelUpPerkPopupFlowRunner(
    LevelUpPerkSelectionModel selection, LocationsModel locations, GameData gameData, IAnalytics analytics, IPylonGameProgression progression) : IFlowRunner<OpenLevelUpPerkPopupFlow>
{
    bool isOpen;

    public async Task Execute(FlowContext context, OpenLevelUpPerkPopupFlow flow)
    {
        if (isOpen) return;
        if (selection.IsPending && selection.HasUnknownPerk) context.Execute(new StartLevelUpPerkSelectionCommand(selection.LevelIndex));
        if (!selection.IsPending) return;

        isOpen = true;
        try
        {
            using (context.AllowFlowInterruption(this)) await NavigatorRoutes.PushLevelUpPerkSelectionPopup(context.RootNavigator, context);
        }
        finally
        {
            isOpen = false;
        }

        Report();
    }

    void Report()
    {
        if (!selection.PendingOutcomeRecorded && !selection.IsPending) return;
        if (!selection.PendingOutcomeRecorded) selection.RecordForceCloseOutcome();
        var (level, minutes) = (locations.Current.CurrentLevel, gameData.Playtime.Minutes.Value);
        LevelUpReport.Send(analytics, progression, level, minutes, LevelUpPylonAdditionalParams.ForLevelUpWithPerks(
            level, minutes, selection.PendingPerksAvailable, selection.PendingPerkChosenRarity, selection.PendingPerkChosenType,
            selection.ReshuffleDone, selection.PendingGetAllDone));
        selection.ResetPendingOutcome();
    }
}

public sealed class OpenLevelUpPopupFlowRunner(World world, LocationsModel locations) : IFlowRunner<OpenLevelUpPopupFlow>
{
    public async Task Execute(FlowContext context, OpenLevelUpPopupFlow flow)
    {
        using (new LevelUpCloseUp(world, locations.Current))
        {
            await NavigatorRoutes.PushLevelUpPopup(context.RootNavigator);
            await context.InitiateFlow(new CheckLevelUpRewardFlow()); // later it would cover what he does by then
        }
    }
}

/// <summary>The camera looks at the creature alone, until this is disposed.</summary>
readonly struct LevelUpCloseUp : IDisposable
{
    readonly World world;
    readonly LocationModel location;

    public LevelUpCloseUp(World world, LocationModel location)
    {
        (this.world, this.location) = (world, location);
        world.System<CameraFocusSystem>().Zoom();
        location.IsLevelingUp = true;
    }

    public void Dispose()
    {
        world.PublishNextFrame(new StopLevelUpFeedbackEvent(0));
        location.IsLevelingUp = false;
        world.System<CameraFocusSystem>().ResetZoom();
    }
}

static class LevelUpReport
{
    /// <summary>Of a level without a choice, or for which he has left that to the game.</summary>
    public static void Send(IAnalytics analytics, IPylonGameProgression progression, int level, int playTimeMinutes) =>
        Send(analytics, progression, level, playTimeMinutes, LevelUpPylonAdditionalParams.ForLevelUp(level, playTimeMinutes));

    public static void Send(IAnalytics analytics, IPylonGameProgression progression, int level, int playTimeMinutes, Dictionary<string, object> parameters)
    {
        analytics.Send(new LevelUpAnalyticsEvent(level, playTimeMinutes));
        analytics.Send(new LevelUpAnalyticsEventForFirebase(level));
        progression.LevelUp(level, parameters);
    }
}
