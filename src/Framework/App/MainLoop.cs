/*
 * Drives the played game in three strands that share one lifetime. Run makes a pass each frame and
 * starts flows through RunFlow, while two hooks set in the constructor watch for a transaction
 * left open and for Escape. An open transaction leads to Stop, which ends the lifetime and so the
 * loop in Run, then shows an error and asks to quit. Escape goes to the navigator first and
 * reaches the quit flow only if Back answers false.
 */
namespace Grellix.Framework;

/// <summary>Runs while the game is played: follows links, looks for what a change of the saved game brings, and stops the game before it can damage the save.</summary>
sealed class MainLoop
{
    const string ErrorStop = "Error stop";

    readonly App app;
    readonly LifetimeController lifetimeController;
    bool isStopped;

    public MainLoop(App app, LifetimeController lifetimeController)
    {
        this.app = app;
        this.lifetimeController = lifetimeController;
        Frame.On(FrameStep.Input, Lifetime, StopAfterFailedCommand);
        Frame.On(FrameStep.Scripts, Lifetime, ReadBackButton);
    }

    Lifetime Lifetime => lifetimeController.Lifetime;

    public async Task Run()
    {
        // Minus one, so that a first version of 0 or more counts as a change and the first pass
        // requests the update flow.
        var lastTransactionVersion = -1;
        while (!Lifetime.IsEnded)
        {
            if (app.TryConsumeDeepLink(out var link) && app.IsFlowHandlerExist<AppDeeplinkFlow>())
            {
                // The end of the lifetime also ends this wait; RunFlow then starts nothing.
                await Wait.Until(() => Lifetime.IsEnded || app.IsFlowExecutionAllowed());
                await RunFlow(new AppDeeplinkFlow(link!));
            }

            var version = app.UserDataService.Root.TransactionVersion;
            if (version != lastTransactionVersion) app.FlowContext.RequestAppUpdateFlow();
            lastTransactionVersion = version;

            if (app.FlowContext.AppUpdateFlowRequested && app.IsFlowHandlerExist<AppUpdateFlow>())
            {
                // Cleared before the run, so that a request made during the flow survives it and
                // brings another run.
                app.FlowContext.AppUpdateFlowRequested = false;
                if (!await RunFlow(new AppUpdateFlow())) app.FlowContext.RequestAppUpdateFlow(); // another flow holds the slot
            }

            await Wait.NextFrame();
        }
    }

    /// <returns>False if it was refused. One that fails has been reported, and the loop goes on.</returns>
    async Task<bool> RunFlow<TFlow>(TFlow flow) where TFlow : struct, IFlow
    {
        // True although nothing ran: on false, Run would request the update flow again.
        if (Lifetime.IsEnded) return true;
        try
        {
            return await app.InitiateFlow(flow, checkSingle: true);
        }
        catch (Exception)
        {
            // Counts as run, so a failed update flow waits for a new request or a new version
            // instead of being repeated every frame.
            return true;
        }
    }

    /// <summary>Between two frames a transaction is open only if a command has failed half-way.</summary>
    void StopAfterFailedCommand()
    {
        if (isStopped || !app.UserDataService.Root.IsTransactionActive) return;
        // Set before Stop first waits: the transaction may still be open in the next frame, which
        // would start a second stop.
        isStopped = true;
        Stop().Forget();
    }

    async Task Stop()
    {
        Log.Error("AppUpdateFlowLoop stopped because UD transaction is opened");
        TimeScale.Pause(ErrorStop);
        await AssetUtils.LoadSceneAsync("scenes/Empty");
        await Wait.NextFrame();
        // Ended before the message waits for the player, so that the loop doesn't go on behind it.
        lifetimeController.End();
        await Wait.NextFrame();

        await MessageBox.Show(
            Host.Product,
            LocalizationService.Localize(
                "CORE_UNHANDLED_ERROR",
                "An error has occurred. The developers have already been notified of the issue and are working on a fix. Restart the game to continue playing"),
            LocalizationService.Localize("CORE_UNHANDLED_ERROR_QUIT", "Quit"));
        WindowEvents.RequestQuit();
    }

    void ReadBackButton()
    {
        if (app.Navigator is { } navigator && Input.IsPressed(KeyCode.Escape)) HandleBackButtonClick(navigator).Forget();
    }

    async Task HandleBackButtonClick(NavigatorState navigator)
    {
        if (BootLoaderUIConstants.IsBackButtonIgnored(navigator.Top.Name) || navigator.Back()) return;
        if (app.IsFlowHandlerExist<AppQuitFlow>()) await RunFlow(new AppQuitFlow());
    }
}

public static class BootLoaderUIConstants
{
    /// <summary>Pages that Escape doesn't close.</summary>
    public static readonly IReadOnlyList<string> ignored =
    [
        "collect_screen",
        "drops_menu",
        "minigame_quit_popup",
        "minigame_tutorial_popup",
        "minigame_galaxy_conquered_popup",
        "minigame_new_planet_unlocked_popup",
        "minigame_death_popup",
        "minigame_choose_upgrade_popup",
    ];

    public static bool IsBackButtonIgnored(string route) => ignored.Contains(route);
}
