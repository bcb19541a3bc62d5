namespace Grellix.Domain;

/// <summary>Brings the saved game in line with the configuration at each start: new records are made, damaged ones repaired. A new game begins this way too.</summary>
public static class StartCommands
{
    /// <param name="context">Executes them.</param>
    /// <param name="gameData">The saved game.</param>
    /// <param name="registerGameProperties">Registers the properties that follow a live value. The second batch saves them for the first time.</param>
    public static void Run(FlowContext context, GameData gameData, Action? registerGameProperties = null)
    {
        var batch = new BatchCommand();

        batch.Add(new InitialConfigureLocationsCommand());
        batch.Add(new InitialConfigureBiomsCommand());
        Later("PlayTimeMigrationCommand");
        Later("RegisterFirstOpenTimeCommand");
        Later("ConfigureTutorialsCommand");
        Later("ConfigureMinigamesCommand");
        Later("ConfigureDailyMissionsCommand");
        ExecuteBatch();

        registerGameProperties?.Invoke();
        Later("MigrateUserAccountCommand"); // with gameData.UserStats.GameVersion, before that is overwritten
        context.Execute(new UpdateUserStatsCommand(GameVersion: 1));

        batch.Add(new SyncGamePropertiesCommand());
        batch.Add(new InitialConfigureItemsCommand());
        Later("InitialConfigureEventsCommand");
        Later("InitialConfigureEventRewardsCommand");
        Later("InitialConfigureEventProgressionsCommand");
        Later("InitialConfigureEventLeaderboardsCommand");
        Later("InitialConfigureMultiprogressEventsCommand");
        batch.Add(new InitialConfigureFreezeStatesCommand());
        batch.Add(new InitialConfigureBlastersCommand());
        batch.Add(new InitialConfigureCurrenciesCommand());
        batch.Add(new InitialConfigureHeroSkinsCommand());
        ExecuteBatch();
        context.Execute(new CreateInitialPlayerHeroCommand());

        batch.Add(new InitialConfigureUpgradesCommand());
        batch.Add(new InitialConfigureCardsCommand());
        batch.Add(new InitialConfigureMedalUpgradesCommand());
        batch.Add(new InitialConfigureConstructionsCommand());
        batch.Add(new InitialConfigureConstructionsProgressCommand());
        batch.Add(new InitialConfigureInvestigationsCommand());
        batch.Add(new InitialConfigureExchangersCommand());
        batch.Add(new InitialConfigureMinesCommand());
        batch.Add(new InitialConfigureCampfiresCommand());
        batch.Add(new InitialConfigureUnitsCommand());
        batch.Add(new InitialConfigureUnitZonesCommand());
        batch.Add(new InitialConfigureUnitFarmsCommand());
        batch.Add(new InitialConfigureDecorationsCommand());
        ExecuteBatch();
        context.Execute(new CreateInitialBotsCommand());

        Later("InitialConfigureQuestsCommand");
        batch.Add(new InitialConfigureGateTimersCommand());
        batch.Add(new InitialConfigureZoneLevelsCommand());
        Later("InitialConfigureAdOfferCommand");
        Later("InitialConfigureRatesCommand");
        Later("InitialSubscriptionsCommand");
        Later("InitialConfigureCurrencyPurchasesCommand");
        Later("InitialConfigurePurchasesForCurrencyCommand");
        Later("InitialConfigureStoreGiftsCommand");
        Later("InitialConfigureAdAchievementsCommand");
        Later("InitialConfigureStoreItemsCommand");
        Later("InitialConfigureTimedChestsCommand");
        batch.Add(new InitialConfigureTimedCardsCommand());
        ExecuteBatch();

        batch.Add(new InitialConfigurePortalsCommand());
        batch.Add(new InitialConfigureFogAreasCommand());
        Later("RegisterFirstOpenTimeCommand");
        batch.Add(new InitialConfigureReactorsCommand());
        batch.Add(new InitialConfigureReactorProbabilitiesCommand());
        batch.Add(new InitialConfigureProgressUpgradesCommand());
        batch.Add(new InitialConfigureProgressUpgradeRewardsCommand());
        batch.Add(new InitialConfigureChainExchangersCommand());
        Later("InitialConfigureArtefactPlansCommand");
        Later("InitialConfigureArtefactsCommand");
        ExecuteBatch();

        Later("SendUserProfileCommand");
        Later("TimedEventsFetchRemoteStatsDatesCommand");
        Later("InitialConfigureContextualOffersCommand");
        Later("InitialConfigurePiggyBankCommand");
        Later("InitialConfigureRVBingesCommand");
        batch.Add(new InitialConfigureBoostersSpawnsCommand());
        batch.Add(new InitialConfigureTimedLimitedBoostersCommand());
        batch.Add(new InitialConfigureBoostersConfigsCommand());
        batch.Add(new InitialConfigureComputerItemsCommand());
        Later("InitialConfigureRollingOffersCommand");
        ExecuteBatch();

        Later("InitialConfigureMoreSamePriceOffersCommand");
        Later("InitialConfigureDiscoOffersCommand");
        Later("InitialConfigureDazuvudOruzerCommand");
        Later("InitialConfigureAscendCommand");
        Later("InitialConfigureLevelUpRewardCommand");
        Later("InitialConfigureMinigameRewardSettingsCommand");
        Later("SyncLevelWithKestrelCommand");
        Later("RegisterEventSegmentsCommand");
        Later("SendPushOpenedEventCommand");
        Later("ClearNotificationsCommand");
        ExecuteBatch();

        void ExecuteBatch()
        {
            context.Execute(batch);
            batch.Clear();
        }
    }
}
