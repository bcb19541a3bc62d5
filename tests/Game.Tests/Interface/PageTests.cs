/*
 * Opens the game's pages, signs and cards and measures the texts on them: none may be cut, too
 * small, outside its panel or hidden. WholeGame.Play runs the steps; a test opens something, lets
 * frames turn, calls Paint for a window size and then walks the elements of ScreenLayers. That
 * order matters, as texts find their final size while they are painted. The small helpers at the
 * end share the walk (All, Texts) and the measures (BoxOf, ScaleOf), and the large tests gather
 * faults as sentences, to report them together at the end.
 */
using System.Numerics;
using Grellix.Engine.Templates;
using SkiaSharp;

namespace Grellix.Game.Tests;

/// <summary>All pages, with much and with little in them. With the folder "PICTURES" in the environment they are also painted there.</summary>
[Trait("Pace", "long"), Trait("Minutes", "30")]
public class PageTests
{
    /// <summary>A row and the gaps around it.</summary>
    const float MostFree = 230;

    /// <summary>
    /// Two upright windows and a wide one. Loops go through them in this order and don't set the
    /// size back, so the next page, tab or sign opens in 1280 by 720.
    /// </summary>
    static readonly (int Width, int Height)[] sizes = [(360, 640), (540, 960), (1280, 720)];

    /// <summary>
    /// Opens a page by name. The name also selects it through the variable "PAGE", names its
    /// picture and is looked up by the test of the cards' prices, so two entries must not share
    /// one. Opening isn't awaited: the caller has to turn frames before it looks. Some entries
    /// change the game first, as by starting an offer or adding a currency, and the entries after
    /// them meet that game.
    /// </summary>
    static readonly (string Name, Action<WholeGame, NavigatorState> Open)[] pages =
    [
        ("cards", static (_, navigator) => NavigatorRoutes.PushCardsMenu(navigator).Forget()),
        ("stats", static (_, navigator) => NavigatorRoutes.PushStatsMenu(navigator).Forget()),
        ("settings", static (_, navigator) => NavigatorRoutes.PushSettingsMenu(navigator).Forget()),
        ("support", static (_, navigator) => NavigatorRoutes.PushSupportPopup(navigator).Forget()),
        ("upgrades", static (_, navigator) => NavigatorRoutes.PushUpgradesMenu(navigator, null).Forget()),
        ("quests", static (_, navigator) => NavigatorRoutes.PushQuestReworkScreen(navigator).Forget()),
        ("rocket", static (game, _) => game.App.FlowContext.InitiateFlow(new OpenQuestFlow("Quester_Rocket_Main")).Forget()),
        ("missions", static (_, navigator) => NavigatorRoutes.PushDailyMissionsScreen(navigator, false).Forget()),
        ("missions end", static (_, navigator) => NavigatorRoutes.PushDailyMissionsEndScreen(navigator, false).Forget()),
        ("letters", static (_, navigator) => NavigatorRoutes.PushMailBoxMenu(navigator).Forget()),
        ("ranks", static (_, navigator) => NavigatorRoutes.PushAscendPopupScreen(navigator).Forget()),
        ("ranks info", static (_, navigator) => NavigatorRoutes.PushAscendInfoPopup(navigator).Forget()),
        ("ranks open", static (_, navigator) => NavigatorRoutes.PushAscendUnlockedPopup(navigator).Forget()),
        ("wardrobe", static (_, navigator) => NavigatorRoutes.PushHeroSkinsMenu(navigator).Forget()),
        ("swap", static (_, navigator) => NavigatorRoutes.PushExchangerMenu(navigator, "swap_stall").Forget()),
        ("trader", static (_, navigator) => NavigatorRoutes.PushChainExchangerMenu(navigator, "trader").Forget()),
        ("medals", static (_, navigator) => NavigatorRoutes.PushMedalShopMenu(navigator, "medal_shop", null).Forget()),
        ("places", static (_, navigator) => NavigatorRoutes.PushLocationsMenu(navigator).Forget()),
        ("shop", static (_, navigator) => NavigatorRoutes.PushIAPStore(navigator, 0).Forget()),
        ("many gems", static (_, navigator) => NavigatorRoutes.PushPriceConfirmAndWait(navigator, 640).Forget()),
        ("subscription", static (_, navigator) => NavigatorRoutes.PushSubscription(navigator, "test").Forget()),
        ("not enough", static (_, navigator) => NavigatorRoutes.PushPurchaseNotEnough(navigator, "Money", 1234).Forget()),
        ("dead", static (_, navigator) => NavigatorRoutes.PushPlayerRespawnMenuAndWait(navigator, static () => { }).Forget()),
        ("rate", static (_, navigator) => NavigatorRoutes.PushRate(navigator, "store").Forget()),
        ("opinion", static (_, navigator) => NavigatorRoutes.PushOpinion(navigator, "store").Forget()),
        ("quit", static (_, navigator) => NavigatorRoutes.Alert(navigator, AlertDialogWidget.YesNo("QUIT_GAME")).Forget()),
        ("partner", static (_, navigator) => NavigatorRoutes.PushPartnerPopup(navigator).Forget()),
        ("mine", static (_, navigator) => NavigatorRoutes.PushInvestmentMineMessage(navigator).Forget()),
        ("Lantern", static (_, navigator) => NavigatorRoutes.PushEventMenu(navigator, "Event_Lantern").Forget()),
        ("Lantern info", static (_, navigator) => NavigatorRoutes.PushEventInfoPopup(navigator, "Event_Lantern").Forget()),
        ("Housewarming", static (_, navigator) => NavigatorRoutes.PushEventMenu(navigator, "Event_Housewarming").Forget()),
        ("planets", static (game, navigator) => NavigatorRoutes.PushMinigamePlanetSelectionScreen(navigator, game.Get<TimedEventsModel>().Get("Event_Sky_1")).Forget()),
        ("planets help", static (_, navigator) => NavigatorRoutes.PushMinigameTutorialPopup(navigator).Forget()),
        ("planet choice", static (game, navigator) => NavigatorRoutes.PushMinigameChooseUpgradePopup(navigator, game.App.FlowContext, false).Forget()),
        ("planet start", static (game, navigator) => NavigatorRoutes.PushMinigameChooseUpgradePopup(navigator, game.App.FlowContext, true).Forget()),
        ("planet crate", static (game, navigator) => NavigatorRoutes.PushMinigameSupplyDropPopup(navigator, game.App.FlowContext).Forget()),
        ("planet fall", static (game, navigator) => NavigatorRoutes.PushMinigameDeathPopup(navigator, game.App.FlowContext).Forget()),
        ("planet won", static (game, navigator) => NavigatorRoutes.PushMinigameVictoryPopup(navigator, game.App.FlowContext, [new GeneralCurrency("Metall1", 2)]).Forget()),
        ("planet quit", static (_, navigator) => NavigatorRoutes.PushMinigameQuitPopup(navigator, static () => { }).Forget()),
        ("next planet", static (game, navigator) => NavigatorRoutes.PushMinigameNewPlanetUnlockedPopup(navigator, game.Get<MinigameEventsModel>().Get("Event_Sky_1")).Forget()),
        ("sky conquered", static (_, navigator) => NavigatorRoutes.PushMinigameGalaxyConqueredPopup(navigator).Forget()),
        ("sky closed", static (game, navigator) => NavigatorRoutes.PushMinigameEventEndedPopup(navigator, game.Get<TimedEventsModel>().Get("Event_Sky_1")).Forget()),
        ("gate quest", static (_, navigator) => NavigatorRoutes.PushGateQuestMenu(navigator, "Zone3_Gate_1").Forget()),
        ("wheel info", static (_, navigator) => NavigatorRoutes.PushDiscoOfferInfoPopup(navigator).Forget()),
        ("letter", static (game, navigator) => NavigatorRoutes.PushMailBoxMessageMenu(navigator, game.Get<MailsModel>().ActiveValuesByReceiveTime[0].Guid).Forget()),
        ("rank up", static (game, navigator) => NavigatorRoutes.PushAscendRankUpPopup(navigator, game.Get<AscendTiersModel>().AllValues[0]).Forget()),
        ("reward", static (game, navigator) => Reward(game, navigator, "test", "test", 2)),
        ("first catch", static (game, navigator) => Reward(game, navigator, DropSources.FirstCatch, "puffer", 2)),
        ("welcome back", static (game, navigator) => Reward(game, navigator, DropSources.WelcomeBack, "", 5)),
        .. new[] { "Offer_Level", "AfterQuest4DeathOfferNonPayer", "Offer_Cold", "AfterIceMeatAcquiredOfferNonPayer", "Offer_Days", "Offer_Chain", "Offer_Steps" }.Select(static key => (key, new Action<WholeGame, NavigatorState>((game, navigator) =>
        {
            // The scope is closed before the page is pushed, so the page meets an offer that has
            // already started.
            using (App.Current.UserDataService.Root.BeginTransactionScope()) game.Get<ContextualOffersModel>().Get(key).Start();
            NavigatorRoutes.PushContextualOfferMenu(navigator, key).Forget();
        }))),
        ("wheel", static (game, navigator) =>
        {
            using (App.Current.UserDataService.Root.BeginTransactionScope()) game.Get<ContextualOffersModel>().Get("Offer_Wheel").Start();
            NavigatorRoutes.PushContextualDiscoOfferMenu(navigator, "Offer_Wheel", game.App.FlowContext).Forget();
        }),
        ("purse", static (_, navigator) => NavigatorRoutes.PushPurse(navigator).Forget()),
        ("gems", static (_, navigator) => NavigatorRoutes.PushGemsMenu(navigator).Forget()),
        ("purchase", static (_, navigator) => NavigatorRoutes.PushPurchaseConfirmAndWait(navigator, "cards_many").Forget()),
        ("top up", static (_, navigator) => NavigatorRoutes.PushPurchaseTopUp(navigator, "HardCurrency", ["Crystal_Pack_1", "Crystal_Pack_2", "Crystal_Pack_3"], false, null).Forget()),
        ("gem jar", static (_, navigator) => NavigatorRoutes.PushPiggyBankPopup(navigator, "jar").Forget()),
        ("gem jar info", static (_, navigator) => NavigatorRoutes.PushPiggyBankInfoPopup(navigator, "jar").Forget()),
        ("films", static (_, navigator) => NavigatorRoutes.PushRVBingePopup(navigator, "binge").Forget()),
        ("booster", static (game, navigator) => NavigatorRoutes.PushBoosterPopup(navigator, game.Get<TimedLimitedBoostersModel>().Get("Boost_Move_Speed")).Forget()),
        ("bubble", static (_, navigator) => NavigatorRoutes.PushBoosterSpawnPopup(navigator, "Island_Cargo").Forget()),
        ("medal levels", static (game, navigator) =>
        {
            NavigatorRoutes.PushMedalUpgradesMenu(navigator, "Metall1", [.. game.Get<UpgradesModel>().GetUpgradesBySubcategory("Metall1").Select(static one => one.Key)]).Forget();
            TestInterface.Turn(300); // all have turned over
        }),
        ("oven", static (_, navigator) => NavigatorRoutes.PushCookieFactoryInfoPopup(navigator).Forget()),
        ("chances", static (_, navigator) => NavigatorRoutes.PushArtefactCraftConfirmation(navigator, "ArtefactForge").Forget()),
        ("struck", static (_, navigator) => NavigatorRoutes.PushReactorMessage(navigator, "Reactor_1", true).Forget()),
        ("not struck", static (_, navigator) => NavigatorRoutes.PushReactorMessage(navigator, "Reactor_1", false).Forget()),
        ("Shower", static (_, navigator) => NavigatorRoutes.PushMultiprogressEventPopup(navigator, "Event_Shower").Forget()),
        ("Shower pass", static (_, navigator) => NavigatorRoutes.PushOpenMultiprogressPurchasePassPopup(navigator, "Event_Shower").Forget()),
        .. new[] { "Event_Shower", "Event_Housewarming", "Event_Sky_1", "Event_Sky_2", "Event_Sky_3", "Event_Sky_4" }
            .Select(static key => ($"{key} info", new Action<WholeGame, NavigatorState>((_, navigator) => NavigatorRoutes.PushEventInfoPopup(navigator, key).Forget()))),
        .. new[] { "Event_Sky_2", "Event_Sky_3", "Event_Sky_4" }
            .Select(static key => ($"{key} planets", new Action<WholeGame, NavigatorState>((game, navigator) => NavigatorRoutes.PushMinigamePlanetSelectionScreen(navigator, game.Get<TimedEventsModel>().Get(key)).Forget()))),
        ("offered film", static (_, navigator) => NavigatorRoutes.PushAdOfferMenu(navigator, new AdOfferData(RVOfferType.Currency, "Money", 12345, "GoldenKey", "video_coins", null)).Forget()),
        ("offered ticket", static (_, navigator) => NavigatorRoutes.PushAdOfferMenu(navigator, new AdOfferData(RVOfferType.Currency, "Event_MinigameTicket", 1, "GoldenKey", "video_ticket", null)).Forget()),
        ("missions begin", static (_, navigator) => NavigatorRoutes.PushFeatureIntroduction(navigator, "missions", "MISSIONS_TITLE", "MISSIONS_INTRODUCTION", null).Forget()),
        .. new[] { HeroParameter.CargoCapacity, HeroParameter.CatchingSpeed, HeroParameter.UnitCostPercent }
            .Select(static parameter => ($"stats {parameter}", new Action<WholeGame, NavigatorState>((game, navigator) =>
                NavigatorRoutes.PushBoostDetailsMenu(navigator, $"STAT_{parameter}", game.Get<HeroesModel>().LocationPlayer.TaggedBoosts.CreateDetails(parameter, BoostTag.None)).Forget()))),
        ("level", static (_, navigator) => NavigatorRoutes.PushLevelUpPopup(navigator).Forget()),
        ("perks", static (game, navigator) =>
        {
            // Has to come before the popup, which is given no level and no perks of its own.
            World.Default.Execute(new StartLevelUpPerkSelectionCommand(game.Get<LocationsModel>().Current.LevelIndex));
            NavigatorRoutes.PushLevelUpPerkSelectionPopup(navigator, game.App.FlowContext).Forget();
        }),
        ("new charm", static (game, navigator) =>
        {
            using (App.Current.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Get("Mushroom_1").AddAmount(900);
            // Makes two charms. Where none is chosen yet, the first becomes the current one and
            // the second is left to choose against it; the material is set to 300 again in each
            // round, so that the second doesn't depend on what the first has used.
            for (var i = 0; i < 2; i++)
            {
                game.Get<ArtefactPlansModel>().Get(CoreConstants.Artefacts.DEFAULT_PLAN).Materials[0].Amount = 300;
                World.Default.Execute(new CreateArtefactCommand(CoreConstants.Artefacts.DEFAULT_PLAN, "Default"));
                if (game.Get<ArtefactsModel>().CurrentArtefact is null) World.Default.Execute(new SelectArtefactCommand(game.Get<ArtefactsModel>().Values.First().Guid));
            }

            NavigatorRoutes.PushArtefactSelect(navigator).Forget();
            TestInterface.Turn(300); // the kettle hands it over first
        }),
    ];

    /// <summary>
    /// "full" and "new" aren't saved games: the switch at the end turns them into "Lagoon", which
    /// Fill then completes, and an empty beginning. Other names go to KeptGame.Read as they stand.
    /// </summary>
    [Theory]
    [InlineData("Underroot", "EN", Traits = ["Pace", "hours"])]
    [InlineData("Underroot", "DE", Traits = ["Pace", "hours"])]
    [InlineData("Steps", "EN", Traits = ["Pace", "hours"])]
    [InlineData("Steps", "DE", Traits = ["Pace", "hours"])]
    [InlineData("third/Minute12", "EN")]
    [InlineData("third/Minute12", "DE")]
    [InlineData("full", "EN")]
    [InlineData("full", "DE")]
    [InlineData("new", "EN")]
    [InlineData("new", "DE")]
    public void Texts_are_whole_and_no_smaller_than_one_can_read(string kept, string language) => WholeGame.Play([game =>
    {
        LocalizationService.SelectedLang = language;
        var navigator = game.App.FlowContext.RootNavigator;
        // Faults are gathered, not thrown, so that one run tells of the whole list of pages.
        var wrong = new List<string>();
        if (kept == "full") Fill(game);
        // Started before the round, and what they bring up by themselves gets 120 turns and is
        // closed. The round needs that: it takes a Count of 1 as the sign that a page didn't open.
        foreach (var feast in (string[])["Event_Lantern", "Event_Housewarming", "Event_Sky_1", "Event_Shower"]) World.Default.Execute(new StartEventCommand(feast));
        TestInterface.Turn(120);
        CloseAll(navigator);
        // The things come first and the fixed list after them. A page that throws leaves a line
        // with its name and the round goes on; CloseAll stands behind the try, so the next page
        // begins from the root even then.
        foreach (var (name, open) in PagesOfThings(game).Concat(pages))
        {
            // A comma parts the names and spaces count: "cards,perks" opens those two, "cards,
            // perks" the cards alone.
            if (Environment.GetEnvironmentVariable("PAGE") is { } only && !only.Split(',').Contains(name)) continue;
            if (kept == "full" && name == "rocket") continue; // it lies on another island
            try
            {
                open(game, navigator);
                TestInterface.Turn(60);
                if (navigator.Count == 1) wrong.Add($"{name} doesn't open");
                else LookAtTabs(name);
            }
            catch (Exception exception)
            {
                wrong.Add($"{name}: {exception.GetType().Name} {exception.Message}");
            }

            CloseAll(navigator);
        }

        // A text that is cut at several sizes gives the same sentence for each, as the width isn't
        // told in it; Distinct leaves one of them.
        Assert.True(wrong.Count == 0, string.Join('\n', wrong.Distinct()));

        void LookAtTabs(string name)
        {
            // A page without tabs, or with one, gets a single pass without a tap. Three tabs get
            // three passes of three sizes, so nine looks.
            var tabs = Math.Max(Tabs().Count, 1);
            for (var tab = 0; tab < tabs; tab++)
            {
                if (tabs > 1)
                {
                    // The buttons are sought again for each tab, so the tap doesn't go to one that
                    // a rebuilt page has dropped.
                    Tabs()[tab].Click();
                    TestInterface.Turn(40);
                }

                foreach (var (width, height) in sizes)
                {
                    ScreenLayers.Resize(width, height);
                    TestInterface.Turn(3);
                    // Look is an iterator and paints when it is read. AddRange reads it to the end
                    // here, while the size and the tab are still the ones named.
                    wrong.AddRange(Look(tab == 0 ? name : $"{name}, tab {tab + 1}", width, height));
                }
            }
        }

        IEnumerable<string> Look(string name, int width, int height)
        {
            Paint(Environment.GetEnvironmentVariable("PICTURES") is { } folder ? Path.Combine(folder, $"{kept} {language} {width}", $"{name}.png") : null, width, height); // texts shrink to their room as they are painted
            foreach (var text in ScreenLayers.All.OfType<ElementLayer>().SelectMany(static layer => Texts(layer.Root)))
            {
                var shown = text.Characters.ToString();
                if (text.IsCut) yield return $"{name} ({language}): '{shown}' is cut";
                if (EdgeCrossedBy(text) is { } edge) yield return $"{name} ({language}): '{shown}' crosses {edge}";
                // What counts is the size on the canvas, with the scales of the parents: letters
                // of 40 at a scale of 0.7 are 28 and reported, at 0.75 they are 30 and pass. The
                // half below 30 leaves room for rounding. With "WHERE" set the path to the text is
                // added.
                if (text.LetterSize * ScaleOf(text) < 29.5f) yield return $"{name} ({language}): '{shown}' has letters of {text.LetterSize * ScaleOf(text):0}{(Environment.GetEnvironmentVariable("WHERE") is null ? "" : $" in {Where(text)}")}";
            }

            foreach (var part in ScreenLayers.All.OfType<ElementLayer>().SelectMany(static layer => CutAbove(layer.Root))) yield return $"{name} ({language}): '{part}' is cut by the upper edge of its list";
            foreach (var fault in Faults(name)) yield return fault;
        }
    }], content: "", beginning: kept switch
    {
        "full" => new Beginning(KeptGame.Read("Lagoon")),
        "new" => new Beginning(),
        _ => new Beginning(KeptGame.Read(kept)).With(static data => data.Heroes.HeroByGuid.Get("player").Currencies["Money"] = 1234), // prices count it
    });

    /// <summary>One for each building, card and skin that a player can meet.</summary>
    static IEnumerable<(string Name, Action<WholeGame, NavigatorState> Open)> PagesOfThings(WholeGame game)
    {
        // Buildings and skins without an English name are left out, whichever language is tested,
        // so that both languages open the same pages. Cards are taken without that check.
        foreach (var building in game.Get<ConstructionsModel>().AllValues.Where(static building => building.IsActive && IsNamed($"CONSTRUCTION_{building.Key}")))
            yield return (building.Key, (_, _) => game.App.FlowContext.InitiateFlow(new OpenConstructionFlow(building.Key)).Forget());
        foreach (var card in game.Get<CardsModel>().AllValues) yield return (card.Key, (_, navigator) => NavigatorRoutes.PushCardsItemMenu(navigator, card.Key).Forget());
        foreach (var skin in game.Get<HeroSkinsModel>().Values.Where(static skin => IsNamed($"HERO_SKIN_{skin.Key}")))
            yield return (skin.Key, (_, navigator) => NavigatorRoutes.PushHeroSkinItemMenu(navigator, skin.Key).Forget());

        static bool IsNamed(string text) => LocalizationService.HasKey(text, LocalizationService.LANG_EN);
    }

    /// <summary>All that there is, as after many months.</summary>
    static void Fill(WholeGame game)
    {
        // One scope for the whole change of levels, scraps and currencies. Amounts are added to
        // what he has, while levels and scraps are replaced.
        using (App.Current.UserDataService.Root.BeginTransactionScope())
        {
            foreach (var building in game.Get<ConstructionsModel>().AllValues) building.Data.Lvl.Value = building.Def.maxLvl;
            foreach (var card in game.Get<CardsModel>().AllValues) card.Data.CurrentPartsCount.Value = 88;
            foreach (var currency in game.Data.Currencies.Lookup) currency.AddAmount(987654);
        }

        var now = game.Get<ITimeService>().Now;
        // Nine letters with names of their own, "full 0" to "full 8", received from now back to
        // eight days ago. They run out nine days from now, so none is past its time.
        for (var day = 0; day < 9; day++)
        {
            World.Default.Execute(new MailBoxAddMessageCommand(
                $"full {day}", MailKeys.CouponReward, "MAIL_BOX_COUPON_MAIL_TITLE", "", now.Add(TimeSpan.FromDays(-day)), now.Add(TimeSpan.FromDays(9)), [Drop.BigDouble("currency", CurrencyKeys.HardCurrency, 5)], null));
        }
    }

    /// <summary>The green arrow sells something else in each land, and the names of the menu's buttons have little room.</summary>
    [Theory]
    [InlineData("Lagoon", "EN"), InlineData("Lagoon", "DE"), InlineData("Underroot", "EN"), InlineData("Underroot", "DE")]
    public void The_opened_menu_and_the_upgrades_of_a_land_can_be_read(string kept, string language) => WholeGame.Play([game =>
    {
        LocalizationService.SelectedLang = language;
        var navigator = game.App.FlowContext.RootNavigator;
        CloseAll(navigator);
        var menu = MainMenuWidget.GlobalKey.Current!.Context.Find<IMainMenuContainerState>()!;
        // The menu is checked open and then folded again before the upgrades come, so the second
        // look is at the page and not at the names of the buttons.
        menu.Fold(false);
        TestInterface.Turn(60);
        AssertReadable();
        menu.Fold(true);
        NavigatorRoutes.PushUpgradesMenu(navigator, null).Forget();
        TestInterface.Turn(60);
        AssertReadable();

        static void AssertReadable()
        {
            // No picture is wanted, but without painting the texts would not yet have shrunk, and
            // IsCut and LetterSize would tell of an earlier state.
            Paint(null, 540, 960);
            Assert.Empty(ScreenLayers.All.OfType<ElementLayer>().SelectMany(static layer => Texts(layer.Root)).Where(static text => text.IsCut || text.LetterSize * ScaleOf(text) < 29.5f).Select(static text => $"{text.Characters}: {text.LetterSize * ScaleOf(text):0.0}"));
        }
    }], content: "", beginning: new Beginning(KeptGame.Read(kept)));

    /// <summary>He has little, and carries some of it, so that each sign says the most.</summary>
    [Theory]
    [InlineData("Underroot", "EN")]
    [InlineData("Underroot", "DE")]
    [InlineData("Lagoon", "EN")]
    [InlineData("Lagoon", "DE")]
    [InlineData("", "EN")]
    [InlineData("", "DE")]
    public void Signs_are_whole_and_no_smaller_than_one_can_read(string kept, string language) => WholeGame.Play([game =>
    {
        LocalizationService.SelectedLang = language;
        RoundWalk.KnowAllUnits();
        // Mines that stand idle are started where there is at least 1 of what they take, so that
        // signs are seen with mines at work.
        foreach (var mine in game.Get<MinesModel>().Values.Where(mine => mine is { IsActive: true, IsIdle: true } && game.Get<CurrenciesModel>().Get(mine.InvestmentCurrency!).Amount >= 1)) World.Default.Execute(new StartMineCommand(mine.Key));
        var (wrong, seen) = (new List<string>(), 0);
        var here = game.Get<LocationsModel>().Current.Key;
        foreach (var building in game.Get<ConstructionsModel>().AllValues.Where(one => one is { IsActive: true, WorldUIKey.Length: > 0 } && one.Location == here))
        {
            // Set again for each building, so that what one stop takes from him is not missing at
            // the next.
            using (game.App.UserDataService.Root.BeginTransactionScope())
                foreach (var currency in (string[])["Money", "SnowFlake", "CaveMoney"]) game.Get<HeroesModel>().LocationPlayer.Data.Currencies[currency] = 12;
            RoundWalk.Stand(RoundWalk.Stops(building).First());
            // Two seconds of the game, 120 frames of a sixtieth, for the sign to open.
            for (var i = 0; i < 120; i++) Frame.Turn(1 / 60d);
            foreach (var (width, height) in sizes)
            {
                ScreenLayers.Resize(width, height);
                TestInterface.Turn(3);
                Paint(Environment.GetEnvironmentVariable("PICTURES") is { } folder ? Path.Combine(folder, $"{kept} {language} {width}", $"sign {building.Key}.png") : null, width, height);
                foreach (var text in ScreenLayers.All.OfType<ElementLayer>().SelectMany(static layer => Texts(layer.Root)))
                {
                    if (!IsOnSign(text)) continue;
                    // Counts a text once for each size in which it is seen, so ten texts that
                    // stand in all three make 30. The check at the end wants more than that, or a
                    // round that found no signs would pass.
                    seen++;
                    if (text.IsCut || text.LetterSize * ScaleOf(text) < 29.5f) wrong.Add($"{building.Key}: '{text.Characters}' {text.LetterSize * ScaleOf(text):0}{(text.IsCut ? ", cut" : "")} in {Where(text)}");
                    // Contains allows no margin here, unlike the 4 in EdgeCrossedBy. A text that
                    // lies in no buildingCard is left out of this check.
                    if (CardOf(text) is { } card && !BoxOf(card).Contains(BoxOf(text))) wrong.Add($"{building.Key}: '{text.Characters}' hangs out of its card");
                }
            }
        }

        Assert.True(seen > 30, $"{seen} texts");
        Assert.True(wrong.Count == 0, string.Join('\n', wrong.Distinct()));

        // Climbs from the text to the nearest element of that style and gives null past the root.
        static Element? CardOf(Element? element) => element is null || element.style.ToString() == "buildingCard" ? element : CardOf(element.Parent);

        static bool IsOnSign(Element? element) => element is not null && (Array.Exists(element.@for, static view => view == "ConstructionWorldViewContainer") || IsOnSign(element.Parent));
    }], content: "", beginning: kept == "Lagoon" ? new Beginning(KeptGame.Read(kept)).With("raft", 4).With("oyster_bed", 1) : kept.Length > 0 ? new Beginning(KeptGame.Read(kept)) : new Beginning().With("upgrades", 5).With("black_market", 2).With("spring", 2).With("burrow", 1).With("winter_base", 2));

    /// <summary>Whatever is said over the place can be read whole.</summary>
    [Theory]
    [InlineData("EN")]
    [InlineData("DE")]
    public void All_news_fits_on_its_sign(string language) => WholeGame.Play([game =>
    {
        LocalizationService.SelectedLang = language;
        // Takes the keys from the constants by reflection, so a new message is tested without a
        // change here; each field has to be a string, or the cast fails. Keys without an English
        // text drop out. The placeholders get sample values, such as "20" for {0}, as their room
        // counts too. The query runs anew for each size.
        var news = typeof(UiConstants.Messages).GetFields().Select(static field => (string)field.GetValue(null)!)
            .Concat(game.Get<UnitZonesModel>().AllValues.Select(static zone => $"ZONE_OPENED_{zone.Key}"))
            .Concat(game.Get<TimedLimitedBoostersModel>().Values.Select(static booster => $"BOOSTER_ABOUT_{booster.Key}"))
            .Where(static key => LocalizationService.HasKey(key, LocalizationService.LANG_EN))
            .Select(static key => LocalizationService.Localize(key).Replace("{0}", "20", StringComparison.Ordinal).Replace("{1}", "80", StringComparison.Ordinal).Replace("{2}", LocalizationService.Localize("QUEST_LAND_Home"), StringComparison.Ordinal));
        var sign = ScreenLayers.All.OfType<ElementLayer>().SelectMany(static layer => Find(layer.Root, "message")).First();
        // Must come before the next line: All passes over what has an opacity below 0.1, so Single
        // would find no text in a sign that has faded.
        sign.Opacity = 1;
        var text = All(sign).OfType<Text>().Single();
        var wrong = new List<string>();
        foreach (var (width, height) in sizes)
        {
            ScreenLayers.Resize(width, height);
            foreach (var one in news)
            {
                text.Show(one);
                TestInterface.Turn(1);
                Paint(null, width, height);
                // Takes the size of the letters as it is, without the scale of the parents, and
                // asks for a full 30.
                if (text.IsCut || text.LetterSize < 30) wrong.Add($"{width}: {one} ({text.LetterSize:0}{(text.IsCut ? ", cut" : "")})");
            }
        }

        Assert.True(wrong.Count == 0, string.Join('\n', wrong));

        // Looks into hidden parts too, unlike All, since the sign may not be on show. It doesn't
        // search below a match.
        static IEnumerable<Element> Find(Element element, string name) => element.name == name ? [element] : element.children.SelectMany(child => Find(child, name));
    }], content: "");

    /// <summary>However much he carries.</summary>
    [Theory]
    [InlineData("EN")]
    [InlineData("DE")]
    public void What_he_may_lose_stands_within_its_sign(string language) => WholeGame.Play([game =>
    {
        LocalizationService.SelectedLang = language;
        ScreenLayers.Resize(540, 960);
        RoundWalk.Stand(new Vector3(45, 0, 60)); // where nobody takes it
        TestInterface.Turn(60);
        using (game.App.UserDataService.Root.BeginTransactionScope())
        {
            var hero = game.Get<HeroesModel>().LocationPlayer;
            // A full load and up to three currencies with six digits make for a long text on the
            // sign.
            hero.Data.Cargo.Value = hero.CargoSize;
            foreach (var currency in game.Get<CurrenciesModel>().AllValues.Where(static currency => currency.LoseOnDeath).Take(3)) hero.Data.Currencies[currency.Key] = 123456;
        }

        World.Default.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.HEALTH_LOW));
        TestInterface.Turn(40);
        Paint(Environment.GetEnvironmentVariable("PICTURES") is { } folder ? Path.Combine(folder, $"stake {language}.png") : null, 540, 960);
        var stake = ScreenLayers.All.OfType<ElementLayer>().SelectMany(static layer => Texts(layer.Root)).Single(static text => text.style.ToString() == "stake");
        // Goes up to the sign that holds the text; there has to be one, as the climb has no other
        // end.
        var sign = stake.Parent!;
        while (sign.name != "message") sign = sign.Parent!;
        Assert.True(BoxOf(sign).Contains(BoxOf(stake)) && !stake.IsCut, $"{BoxOf(stake)} hangs out of {BoxOf(sign)}");
    }], content: "", beginning: new Beginning().With("upgrades", 9));

    /// <summary>Chance deals them, so each text is tried on the cards that lie there: it ends above what stands at their lower edge.</summary>
    [Theory]
    [InlineData("perks", "EN"), InlineData("perks", "DE"), InlineData("planet choice", "EN"), InlineData("planet choice", "DE")]
    public void What_a_card_says_is_never_behind_its_price(string page, string language) => WholeGame.Play([game =>
    {
        LocalizationService.SelectedLang = language;
        // page has to be a name from the list above; with another one Find gives an empty entry,
        // whose Open is null.
        Array.Find(pages, one => one.Name == page).Open(game, game.App.FlowContext.RootNavigator);
        TestInterface.Turn(90);
        var said = game.Get<PerksModel>().Values.Select(static perk => perk.LocalizeDescriptionKey ?? "").Concat(Enum.GetNames<HeroParameter>().Select(static name => $"STARS_ABOUT_{name}"))
            .Where(static key => LocalizationService.HasKey(key, LocalizationService.LANG_EN)).Distinct().Select(static key => LocalizationService.Localize(key)).ToList();
        // Guards the test itself: if the keys no longer matched the texts, the list would run
        // short and the loops below would prove little.
        Assert.InRange(said.Count, 15, 40);
        var cards = ScreenLayers.All.OfType<ElementLayer>().SelectMany(static layer => All(layer.Root)).Where(static element => element.name == "Words").ToList();
        Assert.Equal(3, cards.Count);
        foreach (var words in cards)
        {
            // The description is the last text among the Words; the price is the first part of
            // that name beside the Words that is shown.
            var (text, price) = (words.children.OfType<Text>().Last(), words.Parent!.children.First(static part => part.name == "Price" && part.IsShown));
            foreach (var one in said)
            {
                text.Show(one);
                TestInterface.Turn(1);
                // Downwards counts as more: with the text ending at 412 and the price beginning at
                // 400 the message says 12 too low.
                Assert.True(BoxOf(text).Bottom <= BoxOf(price).Top, $"'{one}' ends {BoxOf(text).Bottom - BoxOf(price).Top:0} too low");
            }
        }
    }], content: "");

    /// <summary>Of the page on top.</summary>
    static List<Button> Tabs()
    {
        // Searches the layers, not the navigator, and keeps the order of the elements, on which
        // LookAtTabs relies when it picks tabs by number.
        return [.. ScreenLayers.All.OfType<ElementLayer>().SelectMany(static layer => Find(layer.Root))];

        // A button counts as a tab if one of its views has "Tab" in its name. Hidden branches are
        // passed over whole.
        static IEnumerable<Button> Find(Element element) => !element.IsShown ? []
            : element is Button button && Array.Exists(element.@for, static view => view.Contains("Tab", StringComparison.Ordinal)) ? [button]
            : element.children.SelectMany(Find);
    }

    static void Reward(WholeGame game, NavigatorState navigator, string source, string key, int parts)
    {
        // Takes the first of the five: 2 gives Money and HardCurrency, 5 gives them all.
        var drops = new[] { "Money", "HardCurrency", "Caviar", "GoldenKey", "SnowFlake" }.Take(parts).Select(static currency => Drop.BigDouble("currency", currency, 1250));
        World.Default.Execute(new QueueDropCommand(Drop.LootBox("lootbox", "box", [.. drops]), DropSourceType.InGame, source, key, false, ScreenType.General));
        // Takes the drop at the head of the queue, so the queue has to be empty before; else the
        // page would show an older one.
        var guid = game.Data.Drops.First.Guid;
        NavigatorRoutes.PushDropsMenu(navigator, guid, transparentBg: false).Forget();
        // The page gets two turns with its drop still in the queue.
        TestInterface.Turn(2);
        using (App.Current.UserDataService.Root.BeginTransactionScope()) game.Data.Drops.Dequeue(guid); // or it would open once more
    }

    /// <summary>What leaves more room than a row between two of its parts, or has controls over each other.</summary>
    static IEnumerable<string> Faults(string name)
    {
        // Takes the last card in the order of the layers, not the first. The style is split at
        // spaces, so "buildingCard" doesn't count as "card". Where there is no card, nothing is
        // reported.
        var card = ScreenLayers.All.OfType<ElementLayer>().SelectMany(static layer => All(layer.Root)).LastOrDefault(static element => element.style.ToString().Split(' ').Contains("card"));
        if (card is null) yield break;
        var (parts, whole) = (All(card.Parent!).Where(part => part != card).ToList(), BoxOf(card)); // its title lies on its edge
        // The lowest edge that the parts reach so far. Take a card from 100 to 900 with parts at
        // 120 to 300, 150 to 200 and 600 to 700: the second leaves end at 300, so the third has
        // 600 - 300 = 300 above it, more than 230, and the message says 300 free at 200 of 800.
        // The empty box appended at the lower edge has the last gap measured too, here 200, which
        // passes.
        var end = whole.Top;
        foreach (var box in parts.Where(static part => part is Text or Picture or Bar or Button or Engine.Templates.Input).Select(BoxOf).Where(box => box.Top < whole.Bottom && box.Bottom > whole.Top).OrderBy(static box => box.Top).Append(new SKRect(0, whole.Bottom, 0, whole.Bottom)))
        {
            if (box.Top - end > MostFree) yield return $"{name}: {box.Top - end:0} free at {end - whole.Top:0} of {whole.Height:0}";
            end = Math.Max(end, box.Bottom);
        }

        var controls = parts.FindAll(static part => part is Button or Toggle or Engine.Templates.Input);
        // Skip(i + 1) meets each pair once. A control inside another is no fault; All lists
        // parents before children, so it is enough to ask whether the first holds the second. An
        // overlap must be more than 12 both ways, so touching edges pass.
        foreach (var (i, one) in controls.Index())
            foreach (var other in controls.Skip(i + 1))
                if (!All(one).Contains(other) && SKRect.Intersect(SeenBoxOf(one), SeenBoxOf(other)) is { Width: > 12, Height: > 12 })
                    yield return $"{name}: '{one.name}' and '{other.name}' lie over each other";
    }

    /// <summary>
    /// Gives an element before its children. One that is hidden or has an opacity below 0.1 takes
    /// its whole branch with it.
    /// </summary>
    static IEnumerable<Element> All(Element element) => !element.IsShown || element.Opacity < 0.1f ? [] : element.children.SelectMany(All).Prepend(element);

    static SKRect BoxOf(Element element)
    {
        // Two corners suffice while nothing is rotated. They are taken on the canvas, so boxes of
        // elements with different parents can be compared.
        var (from, to) = (element.ToCanvas(default), element.ToCanvas(new Vector2(element.Bounds.Width, element.Bounds.Height)));
        return new SKRect(from.X, from.Y, to.X, to.Y);
    }

    /// <summary>A text stays in the panel on which it is written.</summary>
    static string? EdgeCrossedBy(Text text)
    {
        // Climbs past other texts and parts that aren't solid to the first panel that is. If a
        // list that cuts its content comes first, or there is no panel, nothing is reported.
        var around = text.Parent;
        while (around is not null and not Scroll { mask: true } && (around is Text || !around.IsSolid)) around = around.Parent;
        if (around is null or Scroll { mask: true }) return null;
        // Up to 4 over the edge is let pass, and the message counts from there: a text to 310 on a
        // panel to 300 crosses it by 6. Max picks the worst of the four sides.
        var (box, panel) = (BoxOf(text), SKRect.Inflate(BoxOf(around), 4, 4));
        return panel.Contains(box) ? null : $"the edge of '{around.name}{around.style}' by {new[] { panel.Left - box.Left, box.Right - panel.Right, panel.Top - box.Top, box.Bottom - panel.Bottom }.Max():0}";
    }

    /// <summary>Of a list only the lower end is cut when it opens, unless it opens at its end.</summary>
    static IEnumerable<string> CutAbove(Element root) => All(root).OfType<Scroll>().Where(static list => list is { mask: true, sideways: false } && list.Scroller.Offset < list.Scroller.Range - 1)
        .SelectMany(static list => All(list).Where(static part => part is Text or Button).Where(part => BoxOf(part).Top < BoxOf(list).Top - 4 && BoxOf(part).Bottom > BoxOf(list).Top + 4))
        .Select(static part => part is Text text ? text.Characters.ToString() : part.name);

    /// <summary>A long list is cut off at its edges.</summary>
    static SKRect SeenBoxOf(Element element)
    {
        var box = BoxOf(element);
        // Begins with the parent, so that a list isn't cut by itself. Lists within lists cut one
        // after the other; what is scrolled out wholly ends as an empty box, which overlaps
        // nothing.
        for (var around = element.Parent; around is not null; around = around.Parent)
            if (around is Scroll { mask: true }) box = SKRect.Intersect(box, BoxOf(around));
        return box;
    }

    /// <summary>
    /// Sends a step of 100 downwards through ToCanvas and measures what arrives: 75 means a scale
    /// of 0.75, with the scales of the parents in it.
    /// </summary>
    static float ScaleOf(Element element) => (element.ToCanvas(new Vector2(0, 100)) - element.ToCanvas(default)).Length() / 100;

    static string Where(Element? element)
    {
        // From the text upwards: the first view of an element, or else its name with its scale if
        // that isn't 1. Elements with neither leave nothing, and the nearest four are kept.
        var names = new List<string>();
        for (; element is not null; element = element.Parent)
            if (element.@for.Length > 0) names.Add(element.@for[0]);
            else if (element.scale != Vector2.One) names.Add($"{element.name}*{element.scale.X:0.00}");
        return string.Join(" < ", names.Take(4));
    }

    static IEnumerable<Text> Texts(Element element)
    {
        if (!element.IsShown || element.Opacity < 0.1f || Array.Exists(element.@for, static view => view == "SaleSumWorldView" || view.EndsWith("EffectView", StringComparison.Ordinal))) yield break; // what flies past grows and shrinks
        // A single character is left out, so a lone digit or sign isn't measured.
        if (element is Text { Characters.Length: > 1 } text) yield return text;
        foreach (var child in element.children)
            foreach (var below in Texts(child))
                yield return below;
    }

    static void CloseAll(NavigatorState navigator)
    {
        // Closes from the top down to the root, which stays. The bound of 20 ends the loop if a
        // page doesn't go, and the turns let it leave before the next is counted.
        for (var i = 0; i < 20 && navigator.Count > 1; i++)
        {
            navigator.Routes[^1].Close();
            TestInterface.Turn(20);
        }
    }

    /// <param name="file">Its picture. None: only its texts are laid out, which needs no pixels.</param>
    /// <param name="width">Of the window.</param>
    /// <param name="height">Of it, too.</param>
    static void Paint(string? file, int width, int height)
    {
        if (file is null)
        {
            // The recording itself is dropped; what stays is the size that the painted texts have
            // taken, which callers read afterwards.
            using var recorder = new SKPictureRecorder();
            ScreenLayers.Paint(recorder.BeginRecording(new SKRect(0, 0, width, height)));
            return;
        }

        using var surface = SKSurface.Create(new SKImageInfo(width, height));
        surface.Canvas.Clear(new SKColor(0x8e, 0xd0, 0x81));
        ScreenLayers.Paint(surface.Canvas);
        // The folders for save, language and width are made as needed; a picture of the same name
        // is overwritten.
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        using var data = surface.Snapshot().Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(file, data.ToArray());
    }
}
