/*
 * Runs the update check during the boot and, if an update is due, holds its caller until the
 * player has answered. ForceUpdateModule hooks HandleForceUpdateCheck to
 * BootEvents.OnForceUpdateCheck through the Lifetime; that method gets a context from ForceUpdate
 * and passes it to Ask. Only the choice to go on without an optional update lets Ask return;
 * otherwise it requests to quit.
 */
namespace Grellix.Framework;

/// <summary>Asks the player to update, if need be. The start waits for his answer.</summary>
public sealed class ForceUpdateController(IPylonKit kit, PylonAnalytics analytics)
{
    public async Task HandleForceUpdateCheck()
    {
        var context = await new ForceUpdate(kit, analytics, Host.Version).Check();
        Log.Information($"Update requirement: {context.UpdateRequirement}");
        if (context.UpdateRequirement != UpdateRequirement.None) await Ask(context);
    }

    /// <summary>Ends only if the player goes on without the update. Otherwise the window closes.</summary>
    public static async Task Ask(ForceUpdateContext context)
    {
        // Whatever isn't Optional is treated as mandatory, so None mustn't be passed: the Report
        // methods would throw for it.
        var isOptional = context.UpdateRequirement == UpdateRequirement.Optional;
        var answer = await ProgramPanels.Show(new ProgramPanel(LocalizationService.Localize(isOptional ? "UPDATE_OPTIONAL_TITLE" : "UPDATE_MANDATORY_TITLE"))
        {
            Text = LocalizationService.Localize(isOptional ? "UPDATE_OPTIONAL_TEXT" : "UPDATE_MANDATORY_TEXT"),
            Yes = LocalizationService.Localize("UPDATE_BUTTON"),
            No = isOptional ? LocalizationService.Localize("UPDATE_LATER_BUTTON") : null,
        });

        if (answer == PanelAnswer.Yes)
        {
            // Without a store page nothing is opened, but the choice is still reported and the
            // program asked to quit, also for an optional update.
            if (context.StorePage is { } page) Host.OpenAddress(page).Forget();
            context.ReportUpdateSelected();
        }
        else if (isOptional)
        {
            context.ReportLaterSelected();
            return;
        }
        else context.ReportExitSelected();

        WindowEvents.RequestQuit();
        await Wait.Until(static () => false); // nothing may go on while the window closes
    }
}

public sealed class ForceUpdateModule : ScriptableModule
{
    public override void Setup(ModuleSetup module)
    {
    }

    public override async Task Install(Resolver resolver)
    {
        var controller = await resolver.CreateInstance<ForceUpdateController>();
        (await resolver.Get<Lifetime>()).RegisterToEvent<Func<Task>>(
            static handler => BootEvents.OnForceUpdateCheck += handler, static handler => BootEvents.OnForceUpdateCheck -= handler, controller.HandleForceUpdateCheck);
    }
}
