namespace Grellix.Game;

/// <summary>Asks before the game is left, and says what he can look forward to. Leaving saves it, and asks by itself if that fails.</summary>
public sealed class AppQuitFlowRunner(Tomorrow tomorrow, NightWork night, MinigameEventsModel skies, ConstructionsProgressModel builds, ComputerItemsModel parts, MinesModel mines) : IFlowRunner<AppQuitFlow>
{
    const string Rocket = "Quester_Rocket_Main";

    public async Task Execute(FlowContext context, AppQuitFlow flow)
    {
        if (UserDataStatics.CannotSave || await NavigatorRoutes.Alert(context.RootNavigator, AlertDialogWidget.YesNo(UiConstants.Alert.QUIT_GAME).WithArgs(Outlook))) WindowEvents.RequestQuit();
    }

    string Outlook => (Next is { Key: not StepTexts.NEXT_SKY } words ? $"\n\n{Say(words)}" : "")
        + (night.Worth >= 1 ? $"\n\n{LocalizationService.Localize("ALERT_QUIT_CRABS")}" : "");

    /// <summary>What is ready by tomorrow comes before what lies days ahead.</summary>
    StepWords Next => builds.TryGet(Rocket, out var repair) && repair.InProgress ? new(StepTexts.TOMORROW, UiConstants.Guidance.MENDED)
        : tomorrow.Words is not { Key: StepTexts.IN_DAYS or StepTexts.IN_DAYS_AGAIN or StepTexts.NEXT_SKY } soon ? tomorrow.Words
        : parts.AllValues.Exists(static part => part is { Lvl: > 0, CanRollByTime: false }) ? new(StepTexts.TOMORROW, "RADIO_NEW_PARTS")
        : mines.Values.Where(static mine => mine is { AutoCollect: false, IsActive: true, IsIdle: false, IsFull: false }).MaxBy(static mine => mine.TimeLeft) is { ConstructionKey: { } works } ? new("ALERT_QUIT_FULL", works)
        : soon;

    /// <summary>Who has never flown doesn't know what a sky is.</summary>
    string Say(StepWords words) => skies.GetByEventKey(words.About) is { } sky ? string.Format(LocalizationService.Localize("ALERT_QUIT_PLANETS"), StepWording.Say(words), sky.Planets.Count) : StepWording.Say(words);
}
