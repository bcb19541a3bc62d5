/*
 * Holds the actions of the debug console for currencies, levels, quests, buildings, the creature,
 * offers, notifications and saves. An action typically fetches a model by Get, checks what it
 * needs and changes the game by a command sent to World; the Make methods only build a drop or a
 * command, which their caller has to send. Where a key may be unknown, Exists comes first, warns
 * and keeps the command back. Upgrades run over several frames through BuyUpgrades, which admits
 * one run at a time by the flag upgradeInProcess.
 */
namespace Grellix.Game;

public sealed partial class DebugConsoleCheatsModule
{
    /// <summary>
    /// Key of the one building that IncreaseEvolution and DecreaseEvolution move up and down.
    /// </summary>
    const string EvolvingMarket = "cave_market";

    /// <summary>Upgrades are being bought, over several frames.</summary>
    [ThreadStatic] static bool upgradeInProcess;

    /// <summary>
    /// Kept apart from TimeScale, so that the next step starts from the last one made here and not
    /// from the speed in force.
    /// </summary>
    float timeScale = 1;

    /// <summary>
    /// Asked anew at each use, so no action holds on to a world that has been replaced as the
    /// default.
    /// </summary>
    static World World => World.Default;

    static T Get<T>() where T : class => World.Get<T>();

    /// <summary>From the last step on, whatever the fixed speeds were meanwhile.</summary>
    void StepTimeScale(float step)
    {
        // The sum is held between 0.05 and 2, and the held value is what is remembered: from 1.8 a
        // step of 0.5 gives 2, and a step of -0.5 then gives 1.5.
        TimeScale.DeveloperFactor = timeScale = Math.Clamp(timeScale + step, 0.05f, 2);
        Log.Information($"CURR TIMESCALE:{timeScale}");
    }

    // Currencies and rewards

    static void AddCurrency(string key, BigDouble amount)
    {
        if (Get<CurrenciesModel>().Exists(key, out _)) World.Execute(new AddCurrencyCheatCommand(key, amount));
    }

    static void AddMeteors(int amount) => AddBox("cheat_box_meteors", "cheat_box_meteors_stuff", [Meteors], amount);

    static void AddMultipleCurrencies(int amount) =>
        AddBox("cheat_box_currencies_test", "cheat_box_currencies_test", [CurrencyKeys.HardCurrency, "Caviar", Meteors, CurrencyKeys.Money, "SpecialFish5"], amount);

    /// <summary>
    /// Filters the currencies that the model holds, so a name it doesn't know simply yields no
    /// drop, without a warning. The amount goes into each drop; the command gets 50 beside the box,
    /// whatever the amount is.
    /// </summary>
    static void AddBox(string type, string key, string[] currencies, BigDouble amount) =>
        World.Execute(new AddMultiplesCurrenciesCheatCommand(Drop.LootBox(type, key, MakeDrops(Get<CurrenciesModel>().AllValues.Where(currency => currencies.Contains(currency.Key)), amount)), 50));

    static AddMultiplesCurrenciesCheatCommand MakeAllCurrenciesDrop(BigDouble amount) => MakeBox(static _ => true, amount);

    static AddMultiplesCurrenciesCheatCommand MakeNonQuestCurrenciesDrop(BigDouble amount) => MakeBox(static currency => currency.Category is not (CurrencyCategory.Quest or CurrencyCategory.Feature), amount);

    /// <summary>
    /// Here the amount is used twice: in each drop of the box, and as the second argument of the
    /// command.
    /// </summary>
    static AddMultiplesCurrenciesCheatCommand MakeBox(Func<CurrencyModel, bool> filter, BigDouble amount) =>
        new(Drop.LootBox("cheat_box", "cheat_box", MakeDrops(Get<CurrenciesModel>().AllValues.Where(filter), amount)), amount);

    static AddDropCheatCommand MakeAllMushroomsDrop(BigDouble amount) =>
        new(Drop.LootBox("cheat_box", "cheat_box", MakeDrops(Get<CurrenciesModel>().AllValues.Where(static currency => AllMushroomsArray.Contains(currency.Key)), amount)));

    /// <summary>
    /// The amount isn't shared out: 100 for three currencies makes three drops of 100 each.
    /// </summary>
    static Drop[] MakeDrops(IEnumerable<CurrencyModel> currencies, BigDouble amount) => [.. currencies.Select(currency => Drop.BigDouble("currency", currency.Key, amount))];

    static void ResetCurrencyCategories(params CurrencyCategory[] categories) => World.Execute(new ResetCurrenciesCommand(categories));

    /// <summary>
    /// Only builds the box, with the same number of parts for each card. Nothing is given until the
    /// caller sends it in a command.
    /// </summary>
    static Drop AddAllCardParts(int parts) => Drop.LootBox("cheat_box", "Wooden", [.. Get<CardsModel>().AllValues.Select(card => Drop.Int("card", card.Key, parts))]);

    static void CollectAllFreeGifts()
    {
        if (Get<StoreGiftsModel>().Values.Exists(static gift => gift is { IsReady: true, IsAvailable: true })) World.Execute(new CollectAllStoreGiftsCommand());
        else Log.Information("No gift is ready.");
    }

    /// <summary>What the running event counts: for catching from the air, or what lies in its cages and pots.</summary>
    static void AddEventPrimaryCurrency(BigDouble amount) => AddEventCurrency(amount, isPrimary: true);

    static void AddEventSecondaryCurrency(BigDouble amount) => AddEventCurrency(amount, isPrimary: false);

    /// <summary>
    /// Finds the currency of the first active event that isn't a Galaxy Skirmora, then adds it
    /// through AddCurrency. A multiprogress event with a spawn names its primary currency itself;
    /// otherwise the currency is read from what the units in the event's zones cost.
    /// </summary>
    static void AddEventCurrency(BigDouble amount, bool isPrimary)
    {
        var kind = isPrimary ? "primary" : "secondary";
        if (Get<TimedEventsModel>().Values.Find(static one => one.IsActive && one.Type != TimedEventType.GalaxySkirmora) is not { } active)
        {
            DebugConsole.Tell("No feast or star shower is running.");
            return;
        }

        // This way ends here even if the spawn isn't found: the zones below aren't searched in its
        // place. The secondary currency of such an event does come from the zones.
        if (isPrimary && active is { Type: TimedEventType.Multiprogress, MultiprogressSpawn: { } spawn })
        {
            if (Get<MultiprogressEventSpawnsModel>().TryGet(spawn, out var found) && found.Currency.Length > 0) AddCurrency(found.Currency, amount);
            else Log.Warning($"Could not find multiprogress spawn currency for active event '{active.Key}'");
            return;
        }

        // A zone belongs to the event if its predicate has the same expression as the event's
        // active property. The comparison reads as (type is flying) == isPrimary, so primary takes
        // the first flying unit and secondary the first that doesn't fly. Of that unit's cost only
        // the first key counts; no unit or an empty cost leaves null.
        var content = Get<GameDef>();
        var currency = content.UnitZones.Items.Where(zone => zone.activePredicate?.Expression == active.Def.activeProperty)
            .Select(zone => content.Units.TryGet(zone.unitKey, out var unit) ? unit : null).FirstOrDefault(unit => unit is not null && unit.type == UnitType.flying == isPrimary)?.cost.Keys.FirstOrDefault();
        if (currency is null)
        {
            Log.Warning($"Could not find {kind} currency for active event '{active.Key}'");
            return;
        }

        Log.Information($"Adding {amount} of {kind} currency '{currency}' for active event '{active.Key}'");
        AddCurrency(currency, amount);
    }

    // Levels and quests

    static Drop MakeExpDrop(BigDouble amount) => Drop.BigDouble("exp", "main", amount);

    /// <summary>
    /// Gives exactly what is missing, and never less than 0: with LevelExp 500 and Exp 420 it is
    /// 80, with Exp 520 it is 0. At the highest level the drop is still made, with 0.
    /// </summary>
    static Drop MakeExpToNextLevelDrop() => Get<LocationsModel>().Current is var location && location.AtMaxLevel ? MakeExpDrop(0) : MakeExpDrop(BigDouble.Max(location.LevelExp - location.Exp, 0));

    /// <summary>
    /// The same reckoning as for the next level, but against NewLevelExp and the limit
    /// AtNewMaxLevel.
    /// </summary>
    static Drop MakeExpToNextNewLevelDrop() => Get<LocationsModel>().Current is var location && location.AtNewMaxLevel ? MakeExpDrop(0) : MakeExpDrop(BigDouble.Max(location.NewLevelExp - location.Exp, 0));

    static void SetLevel(int level) => World.Execute(new SetLocationLevelCommand(level));

    /// <summary>
    /// Three ways: the level is the target already and only a message comes; it rises with its
    /// presentation, through a flow that opens in place of the console; or it falls, or the
    /// presentation is to be skipped, and it is set at once.
    /// </summary>
    static void ApplyTargetPlayerLevel()
    {
        var (location, properties) = (Get<LocationsModel>().Current, Get<GamePropertiesModel>());
        // The wish is clamped before it is compared, so one beyond the limit counts as the limit,
        // and the message names the clamped level.
        var target = SetPlayerLevelCheatCommandHandler.Clamp(location, properties.Get(GameProperties.Ints.CheatTargetLevel));
        if (target == location.CurrentLevel) DebugConsole.Tell($"The level is {target} already: {GameProperties.Ints.CheatTargetLevel.Name} says which one it shall be.");
        else if (target > location.CurrentLevel && !properties.Get(GameProperties.Booleans.CheatSkipLevelUpPresentation))
            World.Open(new SetPlayerLevelCheatFlow(target, OpenGatesSilently: false), checkSingle: false);
        else
        {
            // The level is set by the command first, and the flow follows with the same target to
            // open the gates silently. The console stays open, since this doesn't go through
            // World.Open.
            World.Execute(new SetPlayerLevelCheatCommand(target, SkipPresentation: true));
            World.InitiateFlow(new SetPlayerLevelCheatFlow(target, OpenGatesSilently: true), checkSingle: false).Forget();
        }
    }

    static void CompleteQuestByKey(string quest)
    {
        // A finished quest is passed over in silence; an unknown key gets its warning from Exists.
        if (Get<QuestsModel>().Exists(quest, out var found) && !found.IsFinished) World.Execute(new FinishQuestCommand(quest));
    }

    /// <summary>Does the tasks of a day and stamps those whose day has come.</summary>
    static void CompleteDay(DailyMissionTasksModels tasks, DailyMissionsModels missions, int day)
    {
        // No available mission gives null, which is not true either, so both cases stop here.
        if (missions.GetFirstAvailable()?.DidFeatureOpen != true)
        {
            DebugConsole.Tell("The daily missions haven't begun yet.");
            return;
        }

        foreach (var task in tasks.GetDailyMissionTasksPerDay(day))
        {
            // The progress has to come before the check below, which reads the task as the command
            // left it. Claiming also needs IsUnlocked, so a task of a later day is done but stays
            // unclaimed.
            World.Execute(new ProgressDailyMissionTaskCommand(task, task.Goal));
            if (task.IsReadyToBeClaimed && tasks.IsUnlocked(task)) World.Execute(new ClaimDailyMissionTaskCommand(task));
        }
    }

    // Buildings

    static void IncreaseEvolution()
    {
        if (Get<ConstructionsModel>().Exists(EvolvingMarket, out var market) && !market.AtMaxLvl) World.Execute(new SetConstructionLevelCommand(market.Key, market.Lvl + 1));
    }

    static void DecreaseEvolution()
    {
        // Goes down no further than the level the building starts with.
        if (Get<ConstructionsModel>().Exists(EvolvingMarket, out var market) && market.Lvl > market.Def.initialLvl) World.Execute(new SetConstructionLevelCommand(market.Key, market.Lvl - 1));
    }

    static void ResetChainExchangers()
    {
        foreach (var exchanger in Get<ChainExchangersModel>().Values) World.Execute(new ResetChainExchangerCommand(exchanger.Key));
    }

    static void UpgradeMedalShop(string currencyKey, int count)
    {
        if (Get<MedalUpgradesModel>().Exists(currencyKey, out var shop)) BuyUpgrades(Buy).Forget();

        async Task Buy()
        {
            // Ends after count rounds, or earlier once no upgrade of the shop is below its highest
            // level on the tier.
            for (var i = 0; i < count && shop.UpgradeModels.Exists(static upgrade => upgrade.LvlOnTier < upgrade.MaxLvlOnTier); i++)
            {
                // The prices are read again in each round and paid in before the purchase, so the
                // player's own stock needn't cover them.
                foreach (var (currency, price) in shop.UpgradePrices) World.Execute(new AddCurrencyInstantCheatCommand(currency, price));
                World.Execute(new MedalUpgradeCommand(shop.Key, 1));
                await Wait.NextFrame();
            }
        }
    }

    static void UpgradeUpgradesByConstructions(string constructionKey, int batchSize)
    {
        if (Get<ConstructionsModel>().Exists(constructionKey, out _))
            BuyUpgrades(() => BuyAll(upgrade => upgrade.Construction == constructionKey && upgrade.IsUnlocked, constructionKey, batchSize)).Forget();
    }

    static void UpgradeMine(string mineKey, int batchSize)
    {
        // Unlike the way by construction, this filter doesn't ask IsUnlocked; the availability
        // checked in BuyAll decides alone.
        if (Get<MinesModel>().Exists(mineKey, out _)) BuyUpgrades(() => BuyAll(upgrade => upgrade.MineKey == mineKey, mineKey, batchSize)).Forget();
    }

    static async Task BuyAll(Func<UpgradeModel, bool> filter, string shop, int batchSize)
    {
        // A copy of the list, because frames pass during the loop and a change to the collection
        // would break its enumeration. The filter is asked only when an upgrade's turn comes, so
        // one that was unlocked by an earlier purchase still counts.
        foreach (var upgrade in Get<UpgradesModel>().AllValues.ToArray())
        {
            if (!filter(upgrade)) continue;
            // Read again after each batch, and the frame in between lets the game go on. The loop
            // ends when the upgrade is no longer available, be it for its level or for its price.
            while (upgrade.UpgradeAvailability.Type == UpgradeAvailabilityType.Available)
            {
                World.Execute(new DebugUpgradeMultipleCommand(upgrade.Key, batchSize, shop));
                await Wait.NextFrame();
                // With nothing to pay, lack of money can't end the loop, so a free upgrade gets
                // one batch only.
                if (upgrade.UpgradePrices.Values.All(static price => price == BigDouble.Zero)) break; // or it might never end
            }
        }
    }

    /// <summary>One after the other: what a second press asks for meanwhile isn't done.</summary>
    static async Task BuyUpgrades(Func<Task> buy)
    {
        if (upgradeInProcess)
        {
            DebugConsole.Tell("Other upgrades are still being bought.");
            return;
        }

        // Set before the first await, so a press in a later frame already finds it.
        upgradeInProcess = true;
        // Total over all upgrades, taken before the purchase: 120 before and 135 after are told as
        // 15. Levels gained in some other way meanwhile are counted too.
        var before = Get<UpgradesModel>().TotalLevels;
        try
        {
            await buy();
            DebugConsole.Tell($"{Get<UpgradesModel>().TotalLevels - before} levels were bought.");
        }
        finally
        {
            // Cleared even if buying throws, or no upgrade could be bought by these buttons again.
            // The field is one for each thread, so this has to run on the thread that set it.
            upgradeInProcess = false;
        }
    }

    // Creature and player

    /// <summary>Each location has a creature of its own.</summary>
    static string Player => Get<LocationsModel>().Current.PlayerGuid ?? CoreConstants.Heroes.PLAYER_GUID;

    static void DiePlayer(string guid)
    {
        World.Execute(new SetHeroHealthCommand(guid, 0));
        DebugConsole.Close();
    }

    static void AddPlayTime(int minutes) => World.Execute(new AddPlaytimeCheatCommand(minutes));

    // Offers and events

    static void PurgeOffersAndEvents()
    {
        World.Execute(new DebugClearPiggiesCommand());
        World.Execute(new DebugClearEventsCommand());
        World.Execute(new DebugClearOffersCommand());
        World.Execute(new DebugClearRVBingesCommand());
    }

    static void OpenSky(TimedEventsModel events)
    {
        // Takes the first active sky only. World.Open keeps the console open with a warning if
        // another flow is in the way.
        if (events.Values.Find(static one => one is { IsActive: true, Type: TimedEventType.GalaxySkirmora }) is { } sky) World.Open(new OpenMinigamePlanetSelectionPopupFlow(sky));
        else DebugConsole.Tell("No sky is open.");
    }

    static void WatchReward()
    {
        // The second argument is false, so the ad doesn't ask whether another flow is running.
        var run = World.InitiateFlow(new ShowRewardedAdFlow(rvData: null), default(bool));
        // The console makes way only if the run is still going on; one that ended at once leaves
        // it open with whatever was logged.
        if (!run.IsCompleted) DebugConsole.Close();
        run.Forget();
    }

    static void ShowInterstitialAd()
    {
        // The same rule as for the rewarded ad: a task that is complete on return leaves the
        // console open.
        var scene = Get<IAdvertising>().ShowInterstitial("cheats");
        if (!scene.IsCompleted) DebugConsole.Close();
        scene.Forget();
    }

    static void TriggerInterstitialContextualOffers()
    {
        World.Execute(new SetInterstitialShownCommand());
        World.Execute(new InterstitialTriggerCommand());
    }

    /// <summary>Until the program ends.</summary>
    static void ToggleQuickRVOffers()
    {
        // Writes into the pool definitions themselves, which everyone who looks them up shares. A
        // second press writes the same values again and doesn't restore the old ones.
        foreach (var pool in Get<LookupCollection<RVOfferPoolDef>>().Items) (pool.activeTime, pool.delayAfter) = (new FormulaBigDouble("2"), new FormulaBigDouble("0.5"));
        Get<RVOfferModel>().Hurry(2, 0.5f);
    }

    static void SimulateAdForAchievements()
    {
        // Both events go out in the next frame, not within this call, so their listeners haven't
        // run yet when it returns.
        World.PublishNextFrame(new AdImpressionEvent(AdType.Rewarded, null, "cheat", "cheat", "cheat", 0.1));
        World.PublishNextFrame(new RevenuePaidEvent("cheat", "cheat", "cheat", "cheat", "cheat", "cheat", 0.1));
    }

    // Tests and saves

    static void ScheduleAllNotifications()
    {
        var notifications = Get<IGameNotifications>();
        var time = Clock.UtcNow.ToLocalTime();
        foreach (var key in notifications.EnumerateAllNotifications(includeDisabled: false))
        {
            // Each key is cancelled before it is planned anew, a minute after the one before: with
            // the first at 12:00, the third comes at 12:02. Disabled ones are left out.
            notifications.CancelNotificationByKey(key);
            notifications.ScheduleNotification(key, time);
            time = time.AddMinutes(1);
        }
    }

    static void ToggleUICamera()
    {
        if (CameraUtils.GetCamera(CameraType.UI) is not { } camera)
        {
            Log.Warning("UI Camera not found!");
            return;
        }

        camera.Enabled = !camera.Enabled;
        Log.Information($"UI Camera is now: {(camera.Enabled ? "ON" : "OFF")}");
    }

    static void PlayZone3Video() => World.Open(new OpenVideoPlayerFlow(UiConstants.Video.Zone3Intro));

    static void ThrowSystemException() => World.System<DebugSystem>().ThrowExceptionOnNextUpdate();

    static void LogError() => Log.Error("Debug Log Error Test");

    static void LogException() => Log.Exception(new InvalidOperationException("Debug Log Exception Test"));

    /// <summary>As if this game had never been: the next start takes no copy from the cloud in its place.</summary>
    static async Task DeleteLocalSave()
    {
        if (!await AskToDelete("Delete this game?", "All that was reached in it goes. The settings stay, and so does the copy in the cloud. The program ends.")) return;
        // The data has to be replaced before the program is told to quit.
        UserDataStatics.ReplaceAllData([]);
        Host.Quit();
    }

    static async Task DeleteCopy()
    {
        // Without a delete function there is nothing to ask about. Otherwise it gets Host.Quit as
        // its callback, so the program's end is left to the deletion and isn't called here.
        if (UserDataStatics.DeleteGamesServicesSavedGame is not { } delete) DebugConsole.Tell("There is no copy.");
        else if (await AskToDelete("Delete the copy?", "The copy of this game in the cloud goes. The game on this computer stays. The program ends.")) delete(Host.Quit);
    }

    static async Task<bool> AskToDelete(string title, string text)
    {
        // Only a yes goes on. The message for a no is told here, so callers just return.
        var isWanted = await MessageBox.Ask(title, text, "Delete", "No", isNoAdvised: true);
        if (!isWanted) DebugConsole.Tell("Nothing was deleted.");
        return isWanted;
    }
}
