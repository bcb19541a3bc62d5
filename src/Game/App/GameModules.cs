using System.Reflection;

namespace Grellix.Game;

/// <summary>All modules of the game. Their order matters only among those of equal priority, and each asks for what it needs.</summary>
static class GameModules
{
    public static IEnumerable<IScriptableModule> All(Lifetime lifetime, World world, SystemsGroupRegistration registration, IReadOnlyList<Assembly> assemblies)
    {
        var localServices = LocalServices.Read();
        var remoteConfig = new LocalRemoteConfigService(localServices);
        var analyticsLog = new AnalyticsLog(PlayerData.PathOf("analytics.log"));
        lifetime.Register(analyticsLog);
        var kit = new LocalPylonKit(localServices, analyticsLog);

        yield return new LifetimeModule(lifetime);
        yield return new EcsModule(world, registration);
        yield return new UiDynamicContextModule();
        yield return new AnalyticsModule();
        yield return new DebugLogAnalyticsModule();
        yield return new GamePropertiesModule();
        yield return new AppSharedFormulaModule();
        yield return new FeaturesModule();
        yield return new PlaytimeModule();
        yield return new DebugConsoleModule();
        yield return new FrameRateJitterModule();
        yield return new BoostsModule();
        yield return new TimeModule();

        yield return new PylonModule(kit) { CanShowInterstitial = () => world.Get<InterstitialAdModel>().CanShowInterstitial };
        yield return new GameUserDataModule(new FolderCloudSaves(), remoteConfig);
        yield return new EngineServicesModule(remoteConfig);
        yield return new GameDefModule();
        yield return new GameMainModule();
        yield return new SoundTrackModule();
        yield return new SoundEffectModule();
        yield return new PurchaseHandlerModule();
        yield return new LocalStoreModule();
        yield return new AdvertisingMaxSdkModule(new MaxSdkAdConfiguration("grellix", "rewarded", "interstitial"));
        yield return new AdAchievementsModule();
        yield return new AdjustLevelProgressionAnalyticsAdapterModule();
        yield return new AdjustAdAchievementsAnalyticsModule(new AdjustAdAchievementsConfiguration("app-open-ad-hidden", "ad-revenue"));
        yield return new FirebaseNativeLevelProgressionAnalyticsAdapterModule();
        yield return new FirebaseNativeAdAchievementsAnalyticsModule();
        yield return new GameNotificationsModule(static channels => new LocalNotificationsPlatform(channels));
        yield return new ForceUpdateModule();
        yield return new DeveloperButtonsModule();
        yield return new LocalServicesButtonsModule(kit);
        Later("CouponSystemModule");
        Later("SettingsModule");
        yield return new VibrationModule();
        yield return new CameraSettingsModule();
        Later("DebugConsoleCheatsModule");

        yield return new AchievementsModule();
        Later("AdOffersModule");
        yield return new ArtefactsModule();
        Later("AscendModule");
        yield return new BiomsModule();
        yield return new BlastersModule();
        yield return new BoostConstructionsModule();
        yield return new BoosterConfigsModule();
        yield return new BoosterSpawnsModule();
        yield return new BoostUpgradesModule();
        yield return new CampfiresModule();
        yield return new CardsModule();
        yield return new ChainExchangersModule();
        yield return new ComputerItemsModule();
        yield return new ConstructionsModule();
        Later("ContextualOffersModule");
        yield return new CurrenciesModule();
        Later("CurrencyPurchasesModule");
        Later("DailyMissionsModule");
        yield return new DecorationModule();
        Later("DiscoOffersModule");
        yield return new ExchangersModule();
        yield return new FogAreasModule();
        yield return new GateTimersModule();
        Later("DazuvudOruzerModule");
        yield return new HeroesModule();
        yield return new InterstitialAdsModule();
        yield return new InvestigationsModule();
        yield return new ItemsModule();
        yield return new LevelUpPerksModule();
        yield return new LevelUpRewardModule();
        yield return new LocationsModule();
        Later("MailBoxModule");
        yield return new MedalUpgradesModule();
        yield return new MessageModule();
        yield return new MinesModule();
        Later("MinigamesModule");
        Later("MoreSamePriceOffersModule");
        Later("PiggyBankModule");
        yield return new ProgressUpgradesModule();
        Later("PurchasesForCurrencyModule");
        Later("QuestsGoalsModule");
        Later("QuestsModule");
        Later("RatesModule");
        yield return new ReactorProbabilitiesModule();
        yield return new ReactorsModule();
        Later("RollingOffersModule");
        Later("RVBingesModule");
        Later("StoreGiftsModule");
        Later("StoreItemsModule");
        Later("SubscriptionsModule");
        yield return new TeleportsModule();
        yield return new TemperatureModule();
        yield return new TimedCardsModule();
        Later("TimedChestsModule");
        Later("TimedEventsModule");
        yield return new TimedLimitedBoostersModule();
        yield return new TutorialsModule();
        yield return new UnitFarmsModule();
        yield return new UnitsModule();
        yield return new UnitZonesModule();
        yield return new UpgradeConstructionModule();
        yield return new UpgradesModule();
        yield return new ZoneLevelsModule();

        yield return new EcsSystemsBinderModule(assemblies, world);
        yield return new HandlersModule(assemblies);
    }
}
