/*
 * Runs the commands of a game start in a fixed order, grouped in the table Batches. Run fills one
 * BatchCommand with the rows of a batch, executes it, empties it and goes on to the next. After
 * each of the first three batches it puts in a step of its own: the beginning of the session, the
 * player's hero, the bots. The generic Run makes the rows from command types. The table is static
 * and holds no state of a game, as the context and the saved game are passed in.
 */
namespace Grellix.Domain;

/// <summary>Brings the saved game in line with the configuration at each start: new records are made, damaged ones repaired. A new game begins this way too.</summary>
public static class StartCommands
{
    /// <summary>Each batch is one transaction, so that the next one finds the models of its records.</summary>
    public static readonly IReadOnlyList<IReadOnlyList<CommandRow>> Batches =
    [
        [
            Run<InitialConfigureLocationsCommand>(),
            Run<InitialConfigureBiomsCommand>(),
            Run<PlayTimeMigrationCommand>(),
            Run<RegisterFirstOpenTimeCommand>(),
            Run<ConfigureTutorialsCommand>(),
            Run<ConfigureMinigamesCommand>(),
            Run<ConfigureDailyMissionsCommand>(),
        ],
        [
            Run<SyncGamePropertiesCommand>(),
            Run<InitialConfigureItemsCommand>(),
            Run<InitialConfigureEventsCommand>(),
            Run<InitialConfigureEventRewardsCommand>(),
            Run<InitialConfigureEventProgressionsCommand>(),
            Run<InitialConfigureEventLeaderboardsCommand>(),
            Run<InitialConfigureMultiprogressEventsCommand>(),
            Run<InitialConfigureFreezeStatesCommand>(),
            Run<InitialConfigureBlastersCommand>(),
            Run<InitialConfigureCurrenciesCommand>(),
            Run<InitialConfigureHeroSkinsCommand>(),
        ],
        [
            Run<InitialConfigureUpgradesCommand>(),
            Run<InitialConfigureCardsCommand>(),
            Run<InitialConfigureMedalUpgradesCommand>(),
            Run<InitialConfigureConstructionsCommand>(),
            Run<InitialConfigureConstructionsProgressCommand>(),
            Run<InitialConfigureInvestigationsCommand>(),
            Run<InitialConfigureExchangersCommand>(),
            Run<InitialConfigureMinesCommand>(),
            Run<InitialConfigureCampfiresCommand>(),
            Run<InitialConfigureUnitsCommand>(),
            Run<InitialConfigureUnitZonesCommand>(),
            Run<InitialConfigureUnitFarmsCommand>(),
            Run<InitialConfigureDecorationsCommand>(),
        ],
        [
            Run<InitialConfigureQuestsCommand>(),
            Run<MakeUpForLevelsCommand>(),
            Run<MakeUpForHeroSkinsCommand>(),
            Run<InitialConfigureGateTimersCommand>(),
            Run<InitialConfigureZoneLevelsCommand>(),
            Run<InitialConfigureAdOfferCommand>(),
            Run<InitialConfigureRatesCommand>(),
            Run<InitialSubscriptionsCommand>(),
            Run<InitialConfigureCurrencyPurchasesCommand>(),
            Run<InitialConfigurePurchasesForCurrencyCommand>(),
            Run<InitialConfigureStoreGiftsCommand>(),
            Run<InitialConfigureAdAchievementsCommand>(),
            Run<InitialConfigureStoreItemsCommand>(),
            Run<InitialConfigureTimedChestsCommand>(),
            Run<InitialConfigureTimedCardsCommand>(),
        ],
        [
            Run<InitialConfigurePortalsCommand>(),
            Run<InitialConfigureFogAreasCommand>(),
            Run<RegisterFirstOpenTimeCommand>(),
            Run<InitialConfigureReactorsCommand>(),
            Run<InitialConfigureReactorProbabilitiesCommand>(),
            Run<InitialConfigureProgressUpgradesCommand>(),
            Run<InitialConfigureProgressUpgradeRewardsCommand>(),
            Run<InitialConfigureChainExchangersCommand>(),
            Run<InitialConfigureArtefactPlansCommand>(),
            Run<InitialConfigureArtefactsCommand>(),
        ],
        [
            Run<SendUserProfileCommand>(),
            Run<TimedEventsFetchRemoteStatsDatesCommand>(),
            Run<EndWonSkiesCommand>(),
            Run<InitialConfigureContextualOffersCommand>(),
            Run<InitialConfigurePiggyBankCommand>(),
            Run<InitialConfigureRVBingesCommand>(),
            Run<InitialConfigureBoostersSpawnsCommand>(),
            Run<InitialConfigureTimedLimitedBoostersCommand>(),
            Run<InitialConfigureBoostersConfigsCommand>(),
            Run<InitialConfigureComputerItemsCommand>(),
            Run<InitialConfigureRollingOffersCommand>(),
        ],
        [
            Run<InitialConfigureMoreSamePriceOffersCommand>(),
            Run<InitialConfigureDiscoOffersCommand>(),
            Run<InitialConfigureDazuvudOruzerCommand>(),
            Run<InitialConfigureAscendCommand>(),
            Run<InitialConfigureLevelUpRewardCommand>(),
            Run<InitialConfigureMinigameRewardSettingsCommand>(),
            Run<SyncLevelWithKestrelCommand>(),
            Run<RegisterEventSegmentsCommand>(),
            Run<SendPushOpenedEventCommand>(),
            Run<ClearNotificationsCommand>(),
        ],
    ];

    /// <param name="context">Executes them.</param>
    /// <param name="gameData">The saved game.</param>
    /// <param name="registerGameProperties">Registers the properties that follow a live value. The second batch saves them for the first time.</param>
    public static void Run(FlowContext context, GameData gameData, Action? registerGameProperties = null)
    {
        // One object serves all rounds, so it has to be empty before each. Without Clear the
        // second round would execute the 7 commands of the first batch again along with its own
        // 11.
        var batch = new BatchCommand();
        // The steps in between hang on the position of a batch, not on its contents. A new batch
        // put in at the front would become number 0, and BeginSession would then run before the
        // locations and tutorials are configured. Whoever adds or moves a batch has to adjust the
        // numbers below.
        for (var i = 0; i < Batches.Count; i++)
        {
            // This only collects, in the order of the table. Nothing is executed until the whole
            // batch is together.
            foreach (var row in Batches[i]) row.AddTo(batch);
            // If this throws, the loop ends: the batches before it have been executed, those after
            // it don't run.
            context.Execute(batch);
            batch.Clear();
            if (i == 0) BeginSession();
            // The hero comes after the batch that configures items, blasters and hero skins, and
            // before the one with upgrades and cards.
            if (i == 1) context.Execute(new CreateInitialPlayerHeroCommand());
            if (i == 2) context.Execute(new CreateInitialBotsCommand());
        }

        void BeginSession()
        {
            // Has to happen before the second batch, which begins with SyncGamePropertiesCommand.
            // With null nothing is registered, and the session begins all the same.
            registerGameProperties?.Invoke();
            // The version is read from the saved game at the moment the command is made. So this
            // stays above the update: the migration gets the version that the game was saved with,
            // not the 4 that is passed on next.
            context.Execute(new MigrateUserAccountCommand(gameData.UserStats.GameVersion.Value));
            context.Execute(new UpdateUserStatsCommand(GameVersion: 4));
        }
    }

    /// <summary>
    /// A row adds default(TCommand), so the table suits only commands without arguments: the fields
    /// of others would be zero or null. The lambda captures nothing, so the same row can go into
    /// several batches.
    /// </summary>
    static CommandRow Run<TCommand>() where TCommand : struct, ICommand => new(typeof(TCommand).Name, static batch => batch.Add(default(TCommand)));
}

/// <summary>One command of the start.</summary>
public sealed record CommandRow(string Name, Action<BatchCommand> AddTo);
