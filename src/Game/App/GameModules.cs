using System.Reflection;

namespace Grellix.Game;

/// <summary>All modules of the game, in any order: each asks for what it needs, and whoever is asked for installs first.</summary>
static class GameModules
{
    public static IEnumerable<IScriptableModule> All(Lifetime lifetime, World world, SystemsGroupRegistration registration, IReadOnlyList<Assembly> assemblies)
    {
        var localServices = LocalServices.Read();
        var remoteConfig = new LocalRemoteConfigService(localServices);
        var analyticsLog = new AnalyticsLog(PlayerData.PathOf("analytics.log"));
        lifetime.Register(analyticsLog);
        var kit = new LocalPylonKit(localServices, analyticsLog, () => world.Get<ITimeService>().Now.ToDateTime());
        var post = new PostOffice(localServices);
        CoreConstants.Urls.SupportMail = localServices.Get("configuration", "supportMail") ?? CoreConstants.Urls.SupportMail;
        CoreConstants.Urls.Policy = localServices.Get("configuration", "privacyPolicyUrl") ?? CoreConstants.Urls.Policy;
        CoreConstants.Urls.TermsOfUse = localServices.Get("configuration", "termsOfUseUrl") ?? CoreConstants.Urls.TermsOfUse;

        return
        [
            new LifetimeModule(lifetime),
            new EcsModule(world, registration),
            new UiDynamicContextModule(),
            new AnalyticsModule(),
            new DebugLogAnalyticsModule(),
            new GamePropertiesModule(),
            new AppSharedFormulaModule(),
            new FeaturesModule(),
            new PlaytimeModule(),
            new DebugConsoleModule(),
            new FrameRateJitterModule(),
            new BoostsModule(),
            new TimeModule(),

            new PylonModule(kit) { CanShowInterstitial = () => world.Get<InterstitialAdModel>().MayInterrupt },
            new GameUserDataModule(new FolderCloudSaves(), remoteConfig),
            new EngineServicesModule(remoteConfig),
            new GameDefModule(),
            new GameMainModule(),
            new SoundTrackModule(),
            new SoundEffectModule(),
            new PurchaseHandlerModule(),
            new LocalStoreModule(),
            new AdvertisingMaxSdkModule(new MaxSdkAdConfiguration("grellix", "rewarded", "interstitial")),
            new AdAchievementsModule(),
            new AdjustLevelProgressionAnalyticsAdapterModule(),
            new AdjustAdAchievementsAnalyticsModule(new AdjustAdAchievementsConfiguration("app-open-ad-hidden", "ad-revenue")),
            new FirebaseNativeLevelProgressionAnalyticsAdapterModule(),
            new FirebaseNativeAdAchievementsAnalyticsModule(),
            new GameNotificationsModule(static channels => new LocalNotificationsPlatform(channels)),
            new ForceUpdateModule(),
            new CouponSystemModule(post.Coupons, post.CouponsCarrier),
            new SettingsModule(),
            new VibrationModule(),
            new CameraSettingsModule(),
#if DEVELOPERS
            new DebugConsoleCheatsModule(),
            new DeveloperButtonsModule(),
            new LocalServicesButtonsModule(kit),
#endif

            new AchievementsModule(),
            new AdOffersModule(),
            new ArtefactsModule(),
            new AscendModule(),
            new BiomsModule(),
            new BlastersModule(),
            new BoostAimsModule(),
            new BoostConstructionsModule(),
            new BoosterConfigsModule(),
            new BoosterSpawnsModule(),
            new BoostUpgradesModule(),
            new CampfiresModule(),
            new CardsModule(),
            new ChainExchangersModule(),
            new ComputerItemsModule(),
            new ConstructionsModule(),
            new ContextualOffersModule(),
            new CurrenciesModule(),
            new CurrencyPurchasesModule(),
            new DailyMissionsModule(),
            new DecorationModule(),
            new DiscoOffersModule(),
            new ExchangersModule(),
            new FogAreasModule(),
            new GateTimersModule(),
            new DazuvudOruzerModule(post.Partner, post.PartnerCarrier),
            new GuidanceModule(),
            new WaysModule(),
            new HeroesModule(),
            new InterstitialAdsModule(),
            new InvestigationsModule(),
            new ItemsModule(),
            new LevelUpPerksModule(),
            new LevelUpRewardModule(),
            new LocationsModule(),
            new MailBoxModule(),
            new PenFriendModule(),
            new MedalUpgradesModule(),
            new MessageModule(),
            new MinesModule(),
            new MinigamesModule(),
            new MoreSamePriceOffersModule(),
            new OldEntriesModule(),
            new NewButtonsModule(),
            new PiggyBankModule(),
            new ProgressUpgradesModule(),
            new PurchasesForCurrencyModule(),
            new QuestsGoalsModule(),
            new QuestsModule(),
            new RatesModule(),
            new ReactorProbabilitiesModule(),
            new ReactorsModule(),
            new RollingOffersModule(),
            new RVBingesModule(),
            new StoreGiftsModule(),
            new StoreItemsModule(),
            new SubscriptionsModule(),
            new TeleportsModule(),
            new TemperatureModule(),
            new TimedCardsModule(),
            new TimedChestsModule(),
            new TimedEventsModule(),
            new TimedLimitedBoostersModule(),
            new TutorialsModule(),
            new UnitFarmsModule(),
            new UnitsModule(),
            new UnitZonesModule(),
            new UpgradeConstructionModule(),
            new UpgradesModule(),
            new ZoneLevelsModule(),

            new EcsSystemsBinderModule(assemblies, world),
            new HandlersModule(assemblies),
        ];
    }
}
