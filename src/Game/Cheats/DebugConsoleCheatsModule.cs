/*
 * Fills the developers' console with buttons that hand out currencies, levels, quest steps,
 * buildings and offers, and with variables that change how the game runs. Install is the way in:
 * it stops if the console is off, otherwise it awaits the registries, models and tables and then
 * calls the Register methods one after another. Several of these walk the static tables at the
 * top, where a row holds a caption, a key and sometimes an amount, and wrap each row in a lambda
 * that does its work only on a press. Currencies, constructions, medals and mines missing from the
 * content are registered hidden.
 */
namespace Grellix.Game;

/// <summary>The buttons and variables of the developers' console by which any state of the game is reached. What they do stands in the other part of the class.</summary>
public sealed partial class DebugConsoleCheatsModule : ScriptableModule
{
    static readonly string[] AllMushroomsArray = ["Mushroom_1", "Mushroom_2", "Mushroom_3", "Mushroom_4", "Mushroom_5", "Mushroom_6"];

    /// <summary>
    /// Key is looked up in GameDef.Currencies while the buttons are registered, and the same key
    /// goes to AddCurrency on a press. The amount is written twice, in the caption for the eye and
    /// as a number for the work, so both must change together: 1K is 1e3, 1T is 1e12 and 1aa is
    /// 1e15.
    /// </summary>
    static readonly (string Caption, string Key, BigDouble Amount)[] singleCurrencies =
    [
        ("Add Money 0.999999 [Meat]", "Money", 0.999999),
        ("Add Money 1K [Meat]", "Money", 1e3),
        ("Add Money 1M [Meat]", "Money", 1e6),
        ("Add Money 1B [Meat]", "Money", 1e9),
        ("Add Money 1T [Meat]", "Money", 1e12),
        ("Add Caviar 1M [Blue Eggs]", "Caviar", 1e6),
        ("Add CaveMoney 1M [Brains]", "CaveMoney", 1e6),
        ("Add CaveMoney 1aa [Brains]", "CaveMoney", 1e15),
        ("Add CaveMutagen 1aa", "CaveMutagen", 1e15),
        ("Add CaveBlackElixir 1aa [Black Goo]", "CaveBlackElixir", 1e15),
        ("Add BlueCores 1aa", "CaveBlueCore", 1e15),
        ("Add CaveCookieBase 1aa [Cookies]", "CaveCookieBase", 1e15),
        ("Add CaveCookieRun 1aa [Macaroons]", "CaveCookieRun", 1e15),
        ("Add CaveCookieGold 1aa [Purple Cookies]", "CaveCookieGold", 1e15),
        ("Add CaveCookieClick 1aa [Clicks]", "CaveCookieClick", 1e15),
        ("Add CaveZoneCurrency_2 1aa [Green Tris]", "CaveZoneCurrency_2", 1e15),
        ("Add CaveZoneCurrency_3 1aa [Yellow Tris]", "CaveZoneCurrency_3", 1e15),
        ("Add CaveZoneCurrency_4 1aa [Red Tris]", "CaveZoneCurrency_4", 1e15),
        ("Add CaveZoneCurrency_5 1aa [Purple Tris]", "CaveZoneCurrency_5", 1e15),
        ("Add CaveZoneCurrency_6 1aa [Blue Tris]", "CaveZoneCurrency_6", 1e15),
        ("Add Hard 1M [Crystals]", "HardCurrency", 1e6),
        ("Add Snow 1T [Ice Meat]", "SnowFlake", 1e12),
        ("Add Bone 1M", "BoneMinion", 1e6),
        ("Add Octopus 1M", "OctopusBossKey", 1e6),
        ("Add BoneBoss 1M", "BoneBoss", 1e6),
        ("Add GoldenKey", "GoldenKey", 1),
        ("Add WinterGem1 1M", "WinterGem_1", 1e6),
        ("Add SpecialFish5 50 [Red DNA]", "SpecialFish5", 50),
        ("Add SpecialFish4 50 [Purple DNA]", "SpecialFish4", 50),
        ("Add SpecialFish3 50 [Green Eggs]", "SpecialFish3", 50),
        ("Add SpecialFish2 50 [Teal DNA]", "SpecialFish2", 50),
        ("Add SpecialFish1 50 [White DNA]", "SpecialFish1", 50),
        ("Add BrushWood 50 [Barrels]", "BrushWood", 50),
        ("Add Bronze Coins 1M [Green Essence]", "Metall1", 1e6),
        ("Add Silver Coins 1M [Red Essence]", "Metall2", 1e6),
        ("Add Gold Coins 1M [Purple Essence]", "Metall3", 1e6),
    ];

    /// <summary>
    /// Construction has to be a key of GameDef.Constructions, otherwise RegisterBuildings hides the
    /// button. The caption is free text and plays no part in the lookup.
    /// </summary>
    static readonly (string Caption, string Construction)[] constructionUpgrades =
    [
        ("Upgrade Cave Market(DR.Brain)", "cave_market"),
        ("Upgrade Vend-o-mat", "Cave_Zone_Upgrades"),
        ("Upgrade Cookie Factory", "bakery"),
        ("Upgrade Mutagen Market", "Cave_Zone_Mutagen_market"),
        ("Upgrade Black Market", "black_market"),
        ("Upgrade Ice Market", "ice_market"),
        ("Upgrade Upgrades", "upgrades"),
        ("Upgrade Bake [Furnace]", "Bake"),
        ("Upgrade Factory", "Factory"),
        ("Upgrade Chemical Plant", "ChemicalPlant"),
        ("Upgrade Medal Shop [Evolution]", "medal_shop"),
        ("Upgrade Tobren Shop", "WinterLate_Shop"),
    ];

    /// <summary>
    /// The keys are also those of three currencies, yet here they are looked up in
    /// GameDef.MedalUpgrades, so a row needs an entry there and not merely a currency of that name.
    /// </summary>
    static readonly (string Caption, string Currency)[] medalUpgrades =
    [
        ("Upgrade Bronze Medal Shop 100x [Green Essence]", "Metall1"),
        ("Upgrade Silver Medal Shop 100x [Red Essence]", "Metall2"),
        ("Upgrade Gold Medal Shop 100x [Purple Essence]", "Metall3"),
    ];

    /// <summary>
    /// Looked up in GameDef.Mines. A press passes Batch, so 1000 is asked for although the captions
    /// name no number.
    /// </summary>
    static readonly (string Caption, string Mine)[] mineUpgrades =
    [
        ("Upgrade Green Essence Mine", "PolarMine_Bronze"),
        ("Upgrade Red Essence Mine", "PolarMine_Silver"),
        ("Upgrade Purple Essence Mine", "PolarMine_Gold"),
        ("Upgrade Ice World Meat Mine", "PolarMine_Meat"),
        ("Upgrade Ice World Blue Eggs Mine", "pond"),
        ("Upgrade Ice World Ice Meat Mine", "PolarMine_Snow"),
    ];

    /// <summary>
    /// The caption is only the tail of the button's name: RegisterLevels puts it after "Add Exp ",
    /// so ("50K", 5e4) becomes "Add Exp 50K" and gives 50000.
    /// </summary>
    static readonly (string Caption, BigDouble Amount)[] expAmounts =
        [("10", 10), ("100", 100), ("1K", 1e3), ("10K", 1e4), ("50K", 5e4), ("100K", 1e5), ("1M", 1e6), ("10M", 1e7), ("1B", 1e9), ("1T", 1e12)];

    /// <summary>
    /// Tails for "Add All Currencies", made the same way. 0.999 is the one amount below a whole
    /// unit, and the largest, 1aa, is 1e15.
    /// </summary>
    static readonly (string Caption, BigDouble Amount)[] boxAmounts =
    [
        ("0.999", 0.999), ("1", 1), ("10", 10), ("100", 100), ("1000", 1e3), ("5000", 5e3), ("10K", 1e4), ("100K", 1e5), ("500K", 5e5), ("1M", 1e6), ("10M", 1e7), ("1B", 1e9),
        ("1aa", 1e15),
    ];

    /// <summary>
    /// These numbers stand in the captions as they are, so there is no second spelling to keep in
    /// step. eventAmounts serves two loops, for the primary and the secondary event currency, and a
    /// number added to it makes two buttons.
    /// </summary>
    static readonly int[] meteorAmounts = [5, 10, 100, 500, 1000, 10000], eventAmounts = [50, 100, 1000, 2000, 5000, 10000], stampAmounts = [10, 30, 90, 180, 320];

    /// <summary>
    /// The key does two things: its title becomes a search word, and on a press it is the key by
    /// which the booster is looked up.
    /// </summary>
    static readonly (string Caption, string Key)[] boosterButtons =
    [
        ("Activate Catching Speed Booster", "Boost_Catching_Speed"),
        ("Activate Cargo Booster", "Boost_Cargo"),
        ("Activate Move Speed Booster", "Boost_Move_Speed"),
        ("Activate Catching Radius Booster", "Boost_Catching_Radius"),
    ];

    const string Meteors = "Event_MeteorShower";
    /// <summary>
    /// DaysOfMissions and OldLevels set how many buttons their loops make, 7 days and levels 1 to
    /// 18. Batch goes to the upgrades of constructions and mines. Medals is the 100 behind the
    /// "100x" in the captions of medalUpgrades, so those must change with it.
    /// </summary>
    const int DaysOfMissions = 7, OldLevels = 18, Batch = 1000, Medals = 100;
    /// <summary>
    /// Each key serves both as a search word and as an argument of the forced draw. With one
    /// constant for both, a button can't be found under one perk and draw another.
    /// </summary>
    const string RareLoadPerk = "Perk_Load_Rare", EpicLuckPerk = "Perk_Luck_Epic";

    public override void Setup(ModuleSetup module)
    {
    }

    /// <summary>
    /// All that the lambdas capture is awaited before the first button is registered, so a press
    /// can't meet a model that hasn't been resolved yet.
    /// </summary>
    public override async Task Install(Resolver resolver)
    {
        // Stands before anything is resolved: with the console off, neither a button nor a
        // variable of this class is registered.
        if (!DebugConsole.IsEnabled) return;
        var buttons = await resolver.Get<ICheatButtonsRegistry>();
        var variables = await resolver.Get<ICheatGamePropertiesRegistry>();
        // The result isn't kept. The await only holds back the registering until the time service
        // can be had.
        await resolver.Get<ITimeService>();
        var events = await resolver.Get<TimedEventsModel>();
        var boosters = await resolver.Get<TimedLimitedBoostersModel>();
        var tasks = await resolver.Get<DailyMissionTasksModels>();
        var missions = await resolver.Get<DailyMissionsModels>();
        // The tables decide which buttons are shown. They are asked once, while registering, and
        // not at each press.
        var content = await resolver.Get<GameDef>();

        // The clock gets the variables as well as its buttons, because its offset buttons work by
        // writing variables.
        RegisterClock(buttons.In(ConsoleGroups.Clock), variables);
        RegisterCurrencies(buttons.In(ConsoleGroups.Currencies), content);
        RegisterLevels(buttons.In(ConsoleGroups.Levels));
        RegisterQuests(buttons.In(ConsoleGroups.Quests), tasks, missions);
        RegisterBuildings(buttons.In(ConsoleGroups.Buildings), content);
        RegisterCreature(buttons.In(ConsoleGroups.Creature), boosters);
        RegisterOffers(buttons.In(ConsoleGroups.Offers), events);
        RegisterTests(buttons.In(ConsoleGroups.Tests));
        RegisterVariables(variables);
    }

    void RegisterClock(ICheatButtonsRegistry buttons, ICheatGamePropertiesRegistry variables)
    {
        // Each unit of time has an offset property of its own, so these four buttons all pass 1
        // and differ only in the property they write.
        buttons.RegisterAction("+1 second", () => variables.SetNewValue(TimeGameProperties.SecondsOffset, 1));
        buttons.RegisterAction("+1 minute", () => variables.SetNewValue(TimeGameProperties.MinutesOffset, 1));
        buttons.RegisterAction("+1 hour", () => variables.SetNewValue(TimeGameProperties.HoursOffset, 1));
        buttons.Known("tomorrow, next day").RegisterAction("+1 day", () => variables.SetNewValue(TimeGameProperties.DaysOffset, 1));
        // DeveloperFactor is shared with the button "5 times as fast" of DeveloperButtonsModule,
        // which sets 5 only if it finds exactly 1 and otherwise goes back to 1. After "TimeScale
        // 10x" that button therefore returns the game to its usual speed.
        buttons.Known("usual speed").RegisterAction("Reset TimeScale", static () => TimeScale.DeveloperFactor = 1);
        // The factor is set, not multiplied: 5x and then 10x gives 10, not 50. A foreach has a new
        // variable for each turn, so the lambda can capture it without a copy.
        foreach (var factor in new[] { 5, 10, 20 }) buttons.Known("faster").RegisterAction($"TimeScale {factor}x", () => TimeScale.DeveloperFactor = factor);
        // Passes a signed step of a tenth, where the buttons above set a whole factor.
        buttons.Known("slower").RegisterAction("reduce timescale", () => StepTimeScale(-0.1f));
        buttons.Known("faster").RegisterAction("increase timescale", () => StepTimeScale(0.1f));
    }

    static void RegisterCurrencies(ICheatButtonsRegistry buttons, GameDef content)
    {
        foreach (var (caption, key, amount) in singleCurrencies)
        {
            // A key the content lacks still gets its button, but hidden and without a search word,
            // so WithAmount isn't asked for the title of something that doesn't exist.
            var isThere = content.Currencies.TryGet(key, out _);
            // The with expression copies the current place and changes two of its properties, so
            // the group chosen in Install stays. For "Add Money 1M [Meat]" the search word is "a
            // million " followed by the title of Money.
            buttons.At(buttons.Place with { AlsoKnownAs = isThere ? WithAmount(amount, key) : null, IsHidden = !isThere }).RegisterAction(caption, () => AddCurrency(key, amount));
        }

        // One registry, with its search word and family, serves all the amounts. The {0} in a
        // family stands where its captions differ, here at the number.
        var meteors = buttons.Known(DeveloperButtonsModule.Title(Meteors)).Family("Add {0} meteors");
        foreach (var amount in meteorAmounts) meteors.RegisterAction($"Add {amount} meteors", () => AddMeteors(amount));
        foreach (var amount in eventAmounts) buttons.Family("Add Event Primary Currency {0}").RegisterAction($"Add Event Primary Currency {amount}", () => AddEventPrimaryCurrency(amount));
        foreach (var amount in eventAmounts) buttons.Family("Add Event Secondary Currency {0}").RegisterAction($"Add Event Secondary Currency {amount}", () => AddEventSecondaryCurrency(amount));
        // A lambda for RegisterCommand returns what is to be executed, while one for
        // RegisterAction does the work itself. A method that returns a command would do nothing if
        // it were moved to RegisterAction as it is.
        foreach (var (caption, amount) in boxAmounts)
            buttons.Family("Add All Currencies {0}").RegisterCommand($"Add All Currencies {caption}", () => MakeAllCurrenciesDrop(amount));

        buttons.RegisterAction("Add multiple currencies 200 | new collect screen", () => AddMultipleCurrencies(200));
        // As 1aa is 1e15, 100aa is 100 * 1e15 = 1e17.
        buttons.RegisterCommand("Add All Non-Quest Currencies 100aa", static () => MakeNonQuestCurrenciesDrop(1e17));
        buttons.RegisterCommand("Add All Mushrooms 50", static () => MakeAllMushroomsDrop(50));
        buttons.RegisterCommand("Add All Mushrooms 1M", static () => MakeAllMushroomsDrop(1e6));
        buttons.RegisterAction("Reset primary currencies", static () => ResetCurrencyCategories(CurrencyCategory.Primary));
        buttons.RegisterAction("Reset secondary currencies", static () => ResetCurrencyCategories(CurrencyCategory.Secondary));
        buttons.RegisterAction("Reset quest currencies", static () => ResetCurrencyCategories(CurrencyCategory.Quest));
        buttons.Known("shop").RegisterAction("Collect All Free Gifts", CollectAllFreeGifts);
    }

    static void RegisterLevels(ICheatButtonsRegistry buttons)
    {
        // The button carries no level of its own. Its caption points to CheatTargetLevel and
        // CheatSkipLevelUpPresentation, which RegisterVariables puts into this same group.
        buttons.RegisterAction("Set player level (Target Level + Skip LevelUp)", ApplyTargetPlayerLevel);
        buttons.RegisterDrop("Add Exp to Next Old Level", MakeExpToNextLevelDrop);
        buttons.Known("next level").RegisterDrop("Add Exp to Next New Level", MakeExpToNextNewLevelDrop);
        foreach (var (caption, amount) in expAmounts) buttons.Family("Add Exp {0}").RegisterDrop($"Add Exp {caption}", () => MakeExpDrop(amount));
        // Both ends count: the first button is for level 1 and the last for level 18, with the
        // same number in the caption and in the call.
        for (var i = 1; i <= OldLevels; i++)
        {
            // The copy is needed. A for loop has one i for all its turns, so lambdas that captured
            // it would all see its final value, 19.
            var level = i;
            buttons.Family("[LiveOps] Set level to {0}").RegisterAction($"[LiveOps] Set level to {level}", () => SetLevel(level));
        }

        buttons.RegisterCommand("[LevelUpPerk] Draw at current level", static () => new DrawLevelUpPerkSelectionCheatCommand());
        // The number of buttons follows SlotCount of the draw service, so a change there needs
        // none here. Slots count from 0 in the caption as in the command.
        for (var i = 0; i < LevelUpPerkDrawService.SlotCount; i++)
        {
            // Copied for the same reason as level above: captured directly, i would equal
            // SlotCount at each press, one past the last slot.
            var slot = i;
            buttons.RegisterCommand($"[LevelUpPerk] Select slot {slot}", () => new SelectLevelUpPerkSlotCheatCommand(slot, RvWatched: false, UseCrystalFallback: false));
        }

        buttons.RegisterCommand("[LevelUpPerk] Claim all", static () => new ClaimAllLevelUpPerksCheatCommand());
        buttons.RegisterCommand("[LevelUpPerk] Log pending selection", static () => new LogLevelUpPerkSelectionCheatCommand());
        buttons.RegisterCommand("[LevelUpPerk] Test draw L0 (duplicate pool)", static () => new TestLevelUpPerkDrawCheatCommand(0));
        // The perk's key goes in the first of three places, the one the caption calls slot0.
        buttons.Known(RareLoadPerk).RegisterCommand("[LevelUpPerk] Force Borvath Farm Capacity (slot0)", static () => new ForceDrawLevelUpPerksCheatCommand(RareLoadPerk, "", ""));
        buttons.Known(EpicLuckPerk).RegisterCommand("[LevelUpPerk] Force Borvath Farm Income (slot0)", static () => new ForceDrawLevelUpPerksCheatCommand(EpicLuckPerk, "", ""));
        // The load perk goes first and the luck perk second. Both keys are search words too, so a
        // search for either can lead here.
        buttons.Known($"{RareLoadPerk}, {EpicLuckPerk}")
            .RegisterCommand("[LevelUpPerk] Force Borvath Farm Capacity+Income", static () => new ForceDrawLevelUpPerksCheatCommand(RareLoadPerk, EpicLuckPerk, ""));
    }

    static void RegisterQuests(ICheatButtonsRegistry buttons, DailyMissionTasksModels tasks, DailyMissionsModels missions)
    {
        // Both rocket buttons hand their command to RocketNeeds.GoOn, while the resets below go
        // straight to World.Execute.
        buttons.Known("rocket, next step").RegisterAction("Complete current Rocket Chain quest step", static () => RocketNeeds.GoOn(new CompleteRocketChainQuestCheatCommand()));
        buttons.Known("rocket, next part").RegisterAction("Complete current Rocket Module", static () => RocketNeeds.GoOn(new CompleteRocketModuleCheatCommand()));
        buttons.RegisterAction("Complete Borvath's Quest", static () => CompleteQuestByKey("Quest_Main"));
        buttons.Known("Stamps").RegisterAction("Reset Daily Mission Tasks", static () => World.Execute(new ResetDailyMissionTasksCommand()));
        buttons.Known("Stamps").RegisterAction("Reset Daily Missions Progress and Milestones", static () => World.Execute(new ResetDailyMissionMilestonesCommand()));
        // A popup is a flow and goes to World.Open, whereas commands go to World.Execute.
        buttons.RegisterAction("Open Daily Missions", static () => World.Open(new OpenDailyMissionsPopupFlow(Open: true, Automatic: true)));
        // Unlike the rows of singleCurrencies, this key isn't looked up in the content first, so
        // these buttons are registered without being hidden.
        foreach (var amount in stampAmounts)
            buttons.Known("Stamps").Family("Add Daily Missions Currency {0} [TVs]").RegisterAction($"Add Daily Missions Currency {amount} [TVs]", () => AddCurrency("DailyMissionsCurrency", amount));
        for (var i = 0; i < DaysOfMissions; i++)
        {
            // CompleteDay gets days counted from 0, the caption counts from 1: day 0 reads "Day 1"
            // and day 6 reads "Day 7". The copy keeps each lambda on its own day.
            var day = i;
            buttons.Family("Daily Missions Complete Day {0}").RegisterAction($"Daily Missions Complete Day {day + 1}", () => CompleteDay(tasks, missions, day));
        }

        buttons.Known("ranks").RegisterCommand("Complete Active Ascend Tasks", static () => new AscendCompleteCurrentTasksCommand());
        buttons.Known("ranks").RegisterCommand("Reset Active Ascend Progress", static () => new ResetActiveAscendProgressCommand());
        buttons.Known("ranks").RegisterCommand("Reset Full Ascend Progress", static () => new ResetFullAscendProgressCommand());
    }

    static void RegisterBuildings(ICheatButtonsRegistry buttons, GameDef content)
    {
        // The same key decides whether the button shows, gives its search word and names what is
        // upgraded, so the three can't drift apart.
        foreach (var (caption, key) in constructionUpgrades)
            At(key, content.Constructions.TryGet(key, out _)).RegisterAction(caption, () => UpgradeUpgradesByConstructions(key, Batch));
        foreach (var (caption, key) in medalUpgrades) At(key, content.MedalUpgrades.TryGet(key, out _)).RegisterAction(caption, () => UpgradeMedalShop(key, Medals));
        foreach (var (caption, key) in mineUpgrades) At(key, content.Mines.TryGet(key, out _)).RegisterAction(caption, () => UpgradeMine(key, Batch));
        buttons.Known("storm jar").RegisterCommand("Reset Reactor", static () => new ResetReactorCommand());
        buttons.Known("storm jar").RegisterCommand("Activate Reactor", static () => new ActivateReactorCheatCommand());
        buttons.Known(DeveloperButtonsModule.Title(EvolvingMarket)).RegisterAction("Increase Evolution", IncreaseEvolution);
        buttons.Known(DeveloperButtonsModule.Title(EvolvingMarket)).RegisterAction("Decrease Evolution", DecreaseEvolution);
        buttons.Known("trader").RegisterAction("Reset Chain Exchangers", ResetChainExchangers);
        buttons.RegisterAction("TestFocusConstruction", static () => World.Open(new FocusOnSkinConstructionFlow()));

        // Gives the registry for a single building: the group stays that of buttons, a key found
        // in the content adds its title as a search word, and a missing one hides the button. The
        // three loops above all go through it, so a rule about when their buttons show belongs
        // here.
        ICheatButtonsRegistry At(string key, bool isThere) => buttons.At(buttons.Place with { AlsoKnownAs = isThere ? DeveloperButtonsModule.Title(key) : null, IsHidden = !isThere });
    }

    static void RegisterCreature(ICheatButtonsRegistry buttons, TimedLimitedBoostersModel boosters)
    {
        // Player is read inside the lambda, so a press acts on the hero of that moment and not on
        // the one there was while registering.
        buttons.RegisterAction("Die", static () => DiePlayer(Player));
        buttons.Known("load").RegisterCommand("Empty Cargo", static () => new EmptyCargoHeroCommand(Player));
        buttons.Known("cards").RegisterDrop("Add All Card Parts 1", static () => AddAllCardParts(1));
        foreach (var (caption, key) in boosterButtons)
            buttons.Known(DeveloperButtonsModule.Title(key)).RegisterAction(caption, () =>
            {
                // Looked up at the press and not while registering, so the button shows even if
                // there is no such booster, and then the press does nothing.
                if (boosters.Exists(key, out var booster)) World.Execute(new ActivateTimedLimitedBoosterCommand(booster));
            });
        // One button for both ways: if any spawn shows its radius the command gets false, and if
        // none does, or there are no spawns, it gets true. With one of three shown, a press thus
        // asks for all off.
        buttons.RegisterCommand("Areas of boosters on or off", static () => new SetLimitedBoosterDebugAreaCheatCommand(!Get<BoostersSpawnsModel>().Values.Exists(static spawn => spawn.ShowDebugRadius)));
    }

    static void RegisterOffers(ICheatButtonsRegistry buttons, TimedEventsModel events)
    {
        buttons.RegisterAction("Open Galaxy Skirmora", () => OpenSky(events));
        buttons.RegisterAction("Open Rate Us Popup", static () => World.Open(new RateFlow(Force: true)));
        buttons.Known("feasts").RegisterCommand("Reset Contextual Events", static () => new ResetContextualEventsCommand());
        buttons.Known("clear all").RegisterAction("[LiveOps] Refresh all offers+events", PurgeOffersAndEvents);
        buttons.RegisterCommand("Clear all events", static () => new DebugClearEventsCommand());
        buttons.RegisterCommand("Clear all offers", static () => new DebugClearOffersCommand());
        buttons.Known("jar").RegisterCommand("Set PiggyBank To Milestone", static () => new SetPiggyBankToStateCheatCommand(ToFull: false));
        buttons.Known("jar").RegisterCommand("Set PiggyBank Full", static () => new SetPiggyBankToStateCheatCommand(ToFull: true));
        buttons.Known("short film").RegisterAction("Watch Reward", WatchReward);
        buttons.Known("scene").RegisterAction("Show Interstitial Ad", ShowInterstitialAd);
        buttons.RegisterAction("Trigger No Ads Offer", TriggerInterstitialContextualOffers);
        buttons.Known("short films").RegisterAction("Quick RV Offers", ToggleQuickRVOffers);
        buttons.RegisterAction("Simulate Ad For Achievements", SimulateAdForAchievements);
        // The system is fetched at the press, so it needn't exist yet while the buttons are
        // registered.
        buttons.RegisterAction("BannerAds Toggle UnMonetized", static () => World.System<AfkBannerSystem>().ToggleUnMonetizedUser());
        buttons.RegisterAction("BannerAds Toggle AFK", static () => World.System<AfkBannerSystem>().ToggleAfkUser());
        buttons.RegisterAction("[LiveOps] Set user to non-paying", static () => World.Execute(new SetUserNonpayingCommand()));
        buttons.RegisterAction("[LiveOps] Set user to paying", static () => World.Execute(new SetUserPayingCommand()));
    }

    static void RegisterTests(ICheatButtonsRegistry buttons)
    {
        buttons.RegisterAction("Throw System Exception", ThrowSystemException);
        buttons.RegisterAction("Log Error", LogError);
        buttons.RegisterAction("Log Exception", LogException);
        // The action has no way to await, so the task is started and let go with Forget. The press
        // may be over before the deleting is.
        buttons.Known("new game, clean start").RegisterAction("Delete local save", static () => DeleteLocalSave().Forget());
        buttons.Known("cloud copy").RegisterAction("Delete GPGS data", static () => DeleteCopy().Forget());
        buttons.RegisterAction("Add Playtime 10", static () => AddPlayTime(10));
        buttons.Known("reminders").RegisterAction("Schedule All Notifications", ScheduleAllNotifications);
        buttons.RegisterAction("Play Zone3 video cheat", PlayZone3Video);
        buttons.RegisterAction("Toggle UI Camera", ToggleUICamera);
    }

    /// <summary>
    /// Gets the registry of all groups and picks one for each variable, so moving a variable
    /// elsewhere in the console means changing only its In.
    /// </summary>
    static void RegisterVariables(ICheatGamePropertiesRegistry variables)
    {
        variables.In(ConsoleGroups.Currencies).Register(GameProperties.Booleans.BypassNewCollectScreen);
        variables.In(ConsoleGroups.Currencies).Register(GameProperties.Floats.ResourceMultiplier);
        variables.In(ConsoleGroups.Levels).Register(GameProperties.Floats.ExpMultiplier);
        // RefuseZero is handed over as the check for new values. Here and at
        // ExchangerResetTimeDivider the value is a divisor; the other multipliers are registered
        // without this check.
        variables.In(ConsoleGroups.Buildings).Register(GameProperties.Floats.MineProductionMultiplier, RefuseZero);
        variables.In(ConsoleGroups.Currencies).Register(GameProperties.Floats.AllResourceMultiplier);
        variables.In(ConsoleGroups.Quests).Register(GameProperties.Floats.AllAscendMultiplier);
        variables.In(ConsoleGroups.Buildings).Register(GameProperties.Floats.ExchangerResetTimeDivider, RefuseZero);
        variables.In(ConsoleGroups.Offers).Register(GameProperties.Floats.RollingOfferStarsMultiplier);
        variables.In(ConsoleGroups.Places).Register(GameProperties.Booleans.IgnoreCameras);
        variables.In(ConsoleGroups.Creature).Register(GameProperties.Booleans.CheatPlayerDisableCatching);
        variables.In(ConsoleGroups.Currencies).Register(GameProperties.Booleans.IsOldGPSSystem);
        variables.In(ConsoleGroups.Offers).Register(GameProperties.Booleans.CheatSkipPopups);
        variables.In(ConsoleGroups.Levels).Register(GameProperties.Booleans.CheatSkipLevelUpPresentation);
        variables.In(ConsoleGroups.Levels).Register(GameProperties.Ints.CheatTargetLevel, 1);
        variables.In(ConsoleGroups.Buildings).Register(GameProperties.Floats.InvestigationSpeed);
        variables.In(ConsoleGroups.Buildings).Register(GameProperties.Floats.ProductionSpeed);
        variables.In(ConsoleGroups.Buildings).Register(GameProperties.Floats.ProductionCapacity);
        variables.In(ConsoleGroups.Creature).Register(GameProperties.Booleans.PlayerImmortality);
        variables.In(ConsoleGroups.Places).Register(GameProperties.Booleans.OpenQuestGates);
        variables.In(ConsoleGroups.Creature).Register(GameProperties.Booleans.ShowZeroStats);
    }

    /// <summary>
    /// Null lets the value pass, a text refuses it and says why. Just zero is caught, -0 included
    /// because it compares equal to 0, while 0.01 passes.
    /// </summary>
    static string? RefuseZero(float value) => value == 0 ? "the game divides by it, so it can't be 0" : null;

    /// <summary>As somebody says it who looks for it.</summary>
    static string WithAmount(BigDouble amount, string key)
    {
        // The amount has to equal one of the four constants exactly. 1e6 gives "a million ", while
        // 50, 0.999999 and 1e15 fall to the last arm and leave the bare title. The space at the
        // end parts the number from the title.
        var number = amount.ToDoubleUnsafe() switch { 1e3 => "a thousand ", 1e6 => "a million ", 1e9 => "a billion ", 1e12 => "a trillion ", _ => "" };
        return number + DeveloperButtonsModule.Title(key);
    }
}
