namespace Grellix.Game;

/// <summary>Asks before the game is left. Leaving saves it, and asks by itself if that fails.</summary>
public sealed class AppQuitFlowRunner : IFlowRunner<AppQuitFlow>
{
    public async Task Execute(FlowContext context, AppQuitFlow flow)
    {
        if (UserDataStatics.CannotSave || await NavigatorRoutes.Alert(context.RootNavigator, AlertDialogWidget.YesNo(UiConstants.Alert.QUIT_GAME))) WindowEvents.RequestQuit();
    }
}
