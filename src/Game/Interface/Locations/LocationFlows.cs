/*
 * Moves the player from the current place to the desired one. SyncLocationFlow decides whether a
 * move is due and has waiting drops opened first; InitializeLocationFlow then swaps the scenes
 * behind a loading screen. Both rely on GameData, where SyncLocationCommand brings the current
 * place in line with the desired one.
 */
namespace Grellix.Game;

/// <summary>Takes the player where he wants to go. Rewards that have waited for a pause open first.</summary>
public readonly record struct SyncLocationFlow : IFlow;

/// <summary>Leaves the place and enters the one that the player wants.</summary>
public readonly record struct InitializeLocationFlow : IFlow;

public sealed class SyncLocationFlowRunner(GameData gameData) : IFlowRunner<SyncLocationFlow>
{
    /// <summary>
    /// Does nothing if the player is already there, or if drops wait while IsPlayingGalaxySkirmora
    /// is set.
    /// </summary>
    public Task Execute(FlowContext context, SyncLocationFlow flow) =>
        gameData.CurrentLocation.Value == gameData.DesiredLocation.Value || gameData is { Drops.IsEmpty: false, IsPlayingGalaxySkirmora: true }
            ? Task.CompletedTask
            : Leave(context);

    async Task Leave(FlowContext context)
    {
        await context.InitiateFlow(new DropOpeningFlow());
        // If drops are still left after the opening flow, the player stays where he is.
        if (gameData.Drops.IsEmpty) await context.InitiateFlow(new InitializeLocationFlow());
    }
}

public sealed class InitializeLocationFlowRunner(GameData gameData, LocationsModel locations, HeroesModel heroes, HeroSkinsModel skins, TeleportSystem teleports, ConstructionUiDynamicDataSystem signs) : IFlowRunner<InitializeLocationFlow>
{
    const string EMPTY = "scenes/Empty", BOAT = "boat", DEBUG_TIMER = "initialize_location_flow";
    const float FadeSeconds = 0.35f;

    /// <summary>
    /// Lives as long as this runner, so the costume message comes at most once from it.
    /// </summary>
    bool toldOfCostumes;

    public async Task Execute(FlowContext context, InitializeLocationFlow flow)
    {
        var navigator = context.RootNavigator;
        teleports.SetOut(BOAT);
        await NavigatorRoutes.PushLoadingScreen(navigator, FadeSeconds, 0);
        // Waits until the cover has faded in, so that the old screens don't vanish in plain sight.
        await Wait.UnscaledSeconds(FadeSeconds);
        await NavigatorRoutes.NewRootEmpty(navigator);
        await NavigatorRoutes.PushLoadingScreen(navigator, 0, 0);
        await Wait.Picture();
        await AssetUtils.LoadSceneAsync(EMPTY);

        // Both must be read before SyncLocationCommand, which changes the place: left is the way
        // back, costume shows whether one was lost on the way.
        var (left, costume) = (gameData.CurrentLocation.Value, skins.Costume);
        context.Execute(new SyncLocationCommand());
        await Wait.NextFrame();
        // If the new scene fails, the old place is requested, synced and loaded instead. On a
        // first entry left is null, there is nowhere to return to, and the exception goes on to
        // the caller.
        try
        {
            using (DebugTimer.Create(DEBUG_TIMER, "load_location_scene")) await AssetUtils.LoadSceneAsync(locations.Current.LocationScene);
        }
        catch (Exception exception) when (left is not null && left != gameData.CurrentLocation.Value)
        {
            Log.Exception(exception, $"The place '{gameData.CurrentLocation.Value}' can't be entered, the player is back in '{left}'");
            context.Execute(new RequestLocationChangeCommand(left));
            context.Execute(new SyncLocationCommand());
            await AssetUtils.LoadSceneAsync(locations.Current.LocationScene);
        }

        await Wait.NextFrame();
        using (DebugTimer.Create(DEBUG_TIMER, "load_chest_scene")) await AssetUtils.LoadSceneAsync(CoreConstants.DROP_ANIMATION_SCENE, additive: true);
        using (DebugTimer.Create(DEBUG_TIMER, "push_main_menu")) await NavigatorRoutes.NewRootMainMenu(navigator);
        var cover = await NavigatorRoutes.PushLoadingScreen(navigator, 0, FadeSeconds);
        teleports.Arrive();
        if (left is not null) signs.Land();
        await Wait.NextFrame();
        cover.Close();
        if (costume is not null && skins.Costume is null && heroes.LocationPlayerOrNone is { IsMinigamePlayer: false } && !toldOfCostumes)
        {
            toldOfCostumes = true;
            context.PublishEvent(new UINotificationMessageEventData(UiConstants.Messages.COSTUME_WAITS)); // or it would seem lost
        }
    }
}
