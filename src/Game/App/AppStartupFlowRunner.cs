/*
 * Runs the start of the game as one fixed sequence. Registrations and start commands come first,
 * then the flows that bring the saved game up to date, then the main menu, the scenes and a
 * rehearsal of the world interface. Only then is a link followed. Each awaited step ends before
 * the next begins, so a new step must stand behind whatever it reads or shows.
 */
namespace Grellix.Game;

/// <summary>Makes a running game of what was loaded: all saved records, the interface, the place, and where a link leads.</summary>
public sealed partial class AppStartupFlowRunner(
    GameData gameData,
    Lifetime lifetime,
    GamePropertiesModel properties,
    Features features,
    IAnalyticsRegistration analytics,
    AppSharedFormulaContext formulas,
    ITimeService time,
    LocationsModel locations,
    BiomsModel bioms,
    MinesModel mines,
    HeroesModel heroes,
    BotsModel bots,
    UnitsModel units,
    ConstructionsModel constructions,
    UpgradesModel upgrades,
    TutorialsModel tutorials,
    DazuvudOruzersModel partners,
    InterstitialAdModel interstitialAds,
    TimedEventsModel events,
    TimedEventProgressionsModel eventTracks,
    LiveOpsAnalytics liveOps,
    UiDynamicContext overWorld,
    SubscriptionsModel plans,
    NewButtons buttons)
    : IFlowRunner<AppStartupFlow>
{
    const string DEBUG_TIMER_APP_STARTUP = "app_startup_flow";

    public async Task Execute(FlowContext context, AppStartupFlow flow)
    {
        // Both come before the commands and flows below, so that events sent and formulas
        // evaluated there find their arguments and variables.
        RegisterAnalyticsArguments();
        RegisterFormulaVariables();
        using (Timer("batch_init_commands")) StartCommands.Run(context, gameData, RegisterGameProperties);
        await context.InitiateFlow(new MigrationFlow());
        await context.InitiateFlow(new WelcomeBackFlow());
        buttons.Meet(context, HudButton.More); // what he knows lies there from the start
        buttons.Meet(context, HudButton.Ranks);
        await context.InitiateFlow(new ZoneLevelUpFlow()); // its gates then stand open when he comes
        await context.InitiateFlow(new SendMailFlow());
        // The flag keeps the command from being repeated for a player who is already marked.
        if (partners.Current is { IsOutside: false } && !gameData.DazuvudOruzerUser.Value) context.Execute(new SetPartnerUserCommand()); // a partner outside sends his players with a link

        using (Timer("push_main_menu")) await NavigatorRoutes.NewRootMainMenu(context.RootNavigator);
        await Wait.NextFrame();
        using (Timer("load_location_scene")) await AssetUtils.LoadSceneAsync(locations.Current.LocationScene);
        // Skipped for a player who hasn't yet completed a minute of play.
        if (gameData.Playtime.Minutes.Value > 0)
        {
            World.Default.System<CalmSystem>().AwaitSteps();
            plans.RestSign(); // he knows it, and its button lies behind "More"
        }

        await Wait.NextFrame();
        // Additive, so the location loaded above stays in place beside it.
        using (Timer("load_chest_scene")) await AssetUtils.LoadSceneAsync(CoreConstants.DROP_ANIMATION_SCENE, additive: true);
        // A place without constructions, units or a player is allowed: the first two are then
        // passed as null, and the position falls back to its default.
        using (Timer("rehearse_world_ui"))
            await WorldUiRehearsal.Play(overWorld, constructions.LocationValues.FirstOrDefault(), units.AllValues.FirstOrDefault(), heroes.LocationPlayerOrNone?.Position ?? default);

        // Stands behind the menu and the scenes because a link can open an event menu on top of
        // them. The flow starts that menu without waiting for it to close, so the steps below
        // still run.
        if (!string.IsNullOrEmpty(flow.Deeplink)) await context.InitiateFlow(new AppDeeplinkFlow(flow.Deeplink));
        var questText = features.GetText(FeatureToggles.DraymorMainQuestLocalizationV2);
        // An empty text means no replacement, and the quest keeps its usual description.
        if (questText.Length > 0) LocalizationService.AddKeyReplacement("Quest_Main_Description", questText);
        liveOps.SendUserLiveOps();
    }

    /// <summary>
    /// For use with "using": disposal at the end of the statement closes the step, and the shared
    /// name groups all steps of the start.
    /// </summary>
    static DebugTimer Timer(string step) => DebugTimer.Create(DEBUG_TIMER_APP_STARTUP, step);
}
