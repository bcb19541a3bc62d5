/*
 * Adds console buttons that try out adverts, purchases, reminders, privacy settings and update
 * prompts. Install first resolves what the buttons need and only then registers them, so that
 * their handlers capture ready instances. Handlers that await something are started with Forget,
 * and the advert and purchase ones report their outcome through Tell when it is known.
 */
namespace Grellix.Game;

/// <summary>Buttons in the developers' console that try out the services which this build acts itself.</summary>
sealed class LocalServicesButtonsModule(LocalPylonKit kit) : ScriptableModule, IScriptableModuleWithPriority
{
    const string LOCATION = "debug_console";

    public int Priority => ScriptableModulePriority.LATE;

    public override void Setup(ModuleSetup module)
    {
    }

    public override async Task Install(Resolver resolver)
    {
        // With the console off this returns before anything is resolved, so no service is asked
        // for on its behalf.
        if (!DebugConsole.IsEnabled) return;
        var buttons = (await resolver.Get<ICheatButtonsRegistry>()).In(ConsoleGroups.Offers);
        var world = await resolver.Get<World>();
        var advertising = await resolver.Get<IAdvertising>();
        var monetization = await resolver.Get<IPylonMonetization>();
        var privacy = await resolver.Get<IPylonPrivacy>();
        var notifications = await resolver.Get<IGameNotifications>();
        var analytics = await resolver.Get<PylonAnalytics>();
        var purchases = await resolver.Get<LookupCollection<PurchaseDef>>();

        buttons.RegisterAction("Adverts on/off", () =>
        {
            // The message is chosen after the flip: pressed while HasAds is true, it tells that
            // adverts are off.
            kit.HasAds = !kit.HasAds;
            ProgramPanels.Tell(kit.HasAds ? "Adverts are on" : "Adverts are off");
        });
        buttons.RegisterAction("Rewarded advert", () => ShowRewarded().Forget());
        buttons.RegisterAction("Interstitial", () => ShowInterstitial(advertising).Forget());
        buttons.RegisterAction("Banner on/off", () =>
        {
            // HideBanner's answer replaces a flag here: when it returns false, the banner is shown
            // instead.
            if (!monetization.HideBanner()) monetization.ShowBanner();
        });
        // The first definition in the collection is the one bought. With an empty collection there
        // is no such button.
        if (purchases.Items.FirstOrDefault() is { } purchase)
            buttons.RegisterAction("Purchase", () => world.InitiateFlow(new PurchaseFlow(null, purchase.key, LOCATION, OnEnd: isBought => Tell($"Purchase: {isBought}"))).Forget());
        buttons.RegisterAction("Reminders", () =>
        {
            // One moment is the base for all three: pressed at 12:00, they are set for 12:01,
            // 12:02 and 13:00.
            var now = Clock.UtcNow.ToLocalTime();
            notifications.ScheduleNotification("Catch_Time", now.AddMinutes(1));
            notifications.ScheduleNotification("Leaderboard_Reward_Available", now.AddMinutes(2));
            notifications.ScheduleNotification("Galaxy_Skirmora_Start", now.AddHours(1));
        });
        buttons.RegisterAction("Privacy", privacy.ShowPrivacySettings);
        foreach (var requirement in new[] { UpdateRequirement.Optional, UpdateRequirement.Mandatory })
            buttons.RegisterAction($"{requirement} update", () => ForceUpdateController.Ask(new ForceUpdateContext(analytics, requirement, 0, null)).Forget());
    }

    static async Task ShowRewarded()
    {
        var isWatched = await App.Current.FlowContext.InitiateFlow(new ShowRewardedAdFlow(LOCATION), default(bool));
        Tell($"Rewarded advert: {isWatched}");
    }

    static async Task ShowInterstitial(IAdvertising advertising) => Tell($"Interstitial: {await advertising.ShowInterstitial(LOCATION)}");

    static void Tell(string outcome) => ProgramPanels.Tell(outcome);
}
