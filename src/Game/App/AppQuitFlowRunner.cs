namespace Grellix.Game;

/// <summary>Asks before the game is left, and says what he can look forward to. Leaving saves it, and asks by itself if that fails.</summary>
public sealed class AppQuitFlowRunner(Tomorrow tomorrow, NightWork night) : IFlowRunner<AppQuitFlow>
{
    public async Task Execute(FlowContext context, AppQuitFlow flow)
    {
        if (UserDataStatics.CannotSave || await NavigatorRoutes.Alert(context.RootNavigator, AlertDialogWidget.YesNo(UiConstants.Alert.QUIT_GAME).WithArgs(Outlook))) WindowEvents.RequestQuit();
    }

    string Outlook => (tomorrow.Words is { Key: not StepTexts.NEXT_SKY } words ? $"\n\n{StepWording.Say(words)}" : "")
        + (night.Worth >= 1 ? $"\n\n{string.Format(LocalizationService.Localize("ALERT_QUIT_CRABS"), BigString.ToString(night.Worth))}" : "");
}
