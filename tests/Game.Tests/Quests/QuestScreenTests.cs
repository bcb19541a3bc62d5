/*
 * Plays scenarios of the whole game about quests: claiming and taking them, which one is followed,
 * and how the rocket's pieces are counted and paid. Each test gives WholeGame.Play one or more
 * steps that receive the game, and often a Beginning that says which quests are done or under way
 * and what is owned. A step changes state by Write, a command, a flow or a tap, and lets turns
 * pass so that pages and widgets catch up. Only then does it compare models, page count and the
 * texts on screen. Open and Write at the end are shared by many of the tests.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>With the nest's first quests, and the parts of the rocket's engine.</summary>
public sealed class QuestScreenTests
{
    /// <summary>
    /// The second step looks up its models anew from the game it is given, rather than using those
    /// of the first step, and must find the same balance and Quest_0_1 finished.
    /// </summary>
    [Fact]
    public void One_claim_pays_once_closes_the_menu_and_opens_what_follows() => WholeGame.Play(
    [
        game =>
        {
            // The navigator counts 1 when no menu is open and 2 with the menu on top, which is how
            // the asserts below tell open from closed.
            var (quests, gems, pages) = (game.Get<QuestsModel>(), game.Get<CurrenciesModel>().Get(CurrencyKeys.HardCurrency), game.App.FlowContext.RootNavigator);
            // Level 2 is the goal of Quest_0_1, so its reward can be claimed as soon as the page
            // opens.
            Write(game, static data => data.Constructions.Get("upgrades").Lvl.Value = 2);
            Open(game, "upgrades");
            Assert.Equal(2, pages.Count);

            // The place of the button is taken once, before the first tap. The second tap then
            // lands on the same spot even if the button has gone by that time.
            var button = ScreenLayers.Find("Ready")!.Value;
            // Two taps take four turns in all, so the second one comes before the 90 turns in
            // which the page goes away. A second payment would push the gems past 5.
            for (var tap = 0; tap < 2; tap++)
            {
                Input.PointerDown(0, new Vector2(button.MidX, button.MidY));
                TestInterface.Turn(1);
                Input.PointerUp(0, new Vector2(button.MidX, button.MidY));
                TestInterface.Turn(1);
            }

            TestInterface.Turn(90);
            Assert.Equal((1, 5), (pages.Count, gems.Amount));
            // One claim starts both quests. They are joined in the order of AllValues, so a change
            // of that order fails here too.
            Assert.Equal("Quest_1 Quest_2", string.Join(' ', quests.AllValues.Where(static quest => quest.IsInProgress).Select(static quest => quest.QuestKey)));
            Assert.Equal("Quest_1", game.Data.TrackedQuestKey.Value);

            // Closed without a claim, and opened again
            Open(game, "upgrades");
            Input.KeyDown(KeyCode.Escape);
            TestInterface.Turn(60);
            Open(game, "upgrades");
            // The menu is there again and the gems are still 5: neither Escape nor a new visit
            // pays anything.
            Assert.Equal((2, 5), (pages.Count, gems.Amount));
            Assert.Empty(game.Warnings);
        },
        game => Assert.Equal((5, true), (game.Get<CurrenciesModel>().Get(CurrencyKeys.HardCurrency).Amount, game.Get<QuestsModel>().Get("Quest_0_1").IsFinished)),
    ], content: "");

    /// <summary>
    /// The same reward as on the menu, but taken from the line itself: the count of pages is back
    /// at 1, or never left it, once the turns are over.
    /// </summary>
    [Fact]
    public void The_line_at_the_top_hands_in_what_is_done_with_one_tap() => WholeGame.Play(
    [
        game =>
        {
            TestInterface.Turn(130);
            // The line has to be on screen before the level changes, hence the 130 turns above.
            // The two turns below let its text switch to the done form that is tapped.
            Write(game, static data => data.Constructions.Get("upgrades").Lvl.Value = 2);
            TestInterface.Turn(2);
            TestInterface.Tap("<sprite name=done> Castle to level 2");
            TestInterface.Turn(240);
            Assert.Equal((1, 5, "Quest_1"), (game.App.FlowContext.RootNavigator.Count, game.Get<CurrenciesModel>().Get(CurrencyKeys.HardCurrency).Amount, game.Data.TrackedQuestKey.Value));
            Assert.True(game.Get<QuestsModel>().Get("Quest_2").IsStarted); // what this has opened
            Assert.False(Showing.IsViewAway);
        },
    ], content: "");

    /// <summary>The sign takes it with one tap. The gate that opens by it, and whom to look for next, wait.</summary>
    [Fact]
    public void A_part_of_the_rocket_is_built_in_and_then_one_page_has_all_that_it_pays() => WholeGame.Play(
    [
        static game =>
        {
            TestInterface.Turn(60);
            var (pages, gems, seen) = (game.App.FlowContext.RootNavigator, game.Get<CurrenciesModel>().Get(CurrencyKeys.HardCurrency), new List<string>());
            var before = gems.Amount;
            // The two calls follow each other with no turn between them, so the first must use up
            // the claim at once and not when the film or the page ends.
            Assert.True(World.Default.ClaimAll("Quester_Rocket_Main"));
            Assert.False(World.Default.ClaimAll("Quester_Rocket_Main"));
            // At most 3000 frames of 1/60 second, which is 50 seconds of play. Single frames are
            // needed, because a film or a page that came and went between two looks would be
            // missed.
            for (var i = 0; i < 50 * 60; i++)
            {
                Frame.Turn(1 / 60d);
                // A page whose name starts with "drop" goes before the film: if both are there,
                // the frame counts as "page".
                var now = pages.Count > 1 && pages.Top.Name.StartsWith("drop") ? "page" : Showing.IsViewAway ? "film" : "";
                // Only changes are noted, and frames with neither are left out. Film, nothing,
                // film, page gives ["film", "page"], while a second page after another film would
                // add entries and fail the assert below.
                if (now.Length > 0 && seen.LastOrDefault() != now) seen.Add(now);
                // With some other page open during the film, the message has to name the new
                // count: 1 found and 5 to go make the 6 pieces that the panel counts elsewhere.
                if (now == "film" && pages.Count > 1) Assert.Equal(("next_piece", "Rocket parts: 1 found, 5 to go!"), (game.Get<MessageModel>().MessageKey, game.Get<MessageModel>().About));
                // Tried on one frame in 120, so a tap that comes too early is repeated two seconds
                // later for as long as the page stays.
                if (now == "page" && i % 120 == 119) TestInterface.Tap("Collect"); // it comes after a moment
                // Math.Max never turns the counter back, so the loop still ends. A page first seen
                // at frame 500 moves it to 1200, and one seen at 1500 leaves it alone.
                if (now == "page") i = Math.Max(i, 20 * 60); // 30 seconds are left
            }

            Assert.Equal(["film", "page"], seen);
            // Measured against the balance before the claim. As only one page was seen, the whole
            // 25 belongs to it.
            Assert.Equal(before + 25, gems.Amount);
        },
    ], content: "", beginning: new Beginning().With("upgrades", 4).After("Quest_0_1").After("Quest_1").After("Quest_5").Doing("Quest_Rocket_1_1").Owning(5, "RocketPart_1"));

    /// <summary>He carries the rocket's lamps, and the snail beside his way has something for him.</summary>
    [Fact]
    public void Who_takes_a_quest_on_his_way_first_brings_what_he_carries() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        // The lamps go to the creature and not into the store of the game, so they still have to
        // be brought somewhere.
        Write(game, _ => game.Get<HeroesModel>().LocationPlayer.Data.Currencies["RocketLamp"] = 3);
        World.Default.Execute(new QuestReworkTrackCommand("Quest_Rocket_2_0", Track: true, IsAutoTrack: true));
        TestInterface.Turn(5);
        World.Default.InitiateFlow(new OpenQuestFlow("Quester_Main"), checkSingle: false).Forget();
        TestInterface.Turn(60);
        TestInterface.Tap("I’ll do it!");
        TestInterface.Turn(60);
        // The new quest is started, but it does not push away the one he was already following
        // with lamps on him.
        Assert.Equal((true, "Quest_Rocket_2_0"), (game.Get<QuestsModel>().Get("Quest_11").IsStarted, game.Get<FollowedQuest>().Quest?.QuestKey));
    }], content: "", beginning: Enumerable.Range(1, 9).Aggregate(new Beginning(), static (beginning, quest) => beginning.After($"Quest_{quest}")).With("upgrades", 8).After("Quest_0_1").After("Quest_Rocket_1_1").After("Quest_Rocket_1").Doing("Quest_Rocket_Main").Doing("Quest_Rocket_2").Doing("Quest_Rocket_2_0"));

    /// <summary>The button speaks of a reward, so a tap on it takes what he carries, though he stands a step too far to sell it.</summary>
    [Fact]
    public void A_tap_on_the_sign_hands_over_what_the_creature_carries() => WholeGame.Play(
    [
        static game =>
        {
            TestInterface.Turn(60);
            var hero = game.Get<HeroesModel>().LocationPlayer;
            Write(game, _ => hero.Data.Currencies["RocketPart_1"] = 5);
            // The two models differ on purpose here: the sign's notice counts what the creature
            // carries, while CanFinish of the goal looks only at what is in the store.
            Assert.Equal((QuestNotice.CanFinish, false), (game.Get<QuestGiversModel>().Get("Quester_Rocket_Main").Notice, game.Get<QuestGoalsModel>().Get("Quest_Rocket_1_1").CanFinish));
            Assert.True(World.Default.ClaimAll("Quester_Rocket_Main"));
            // The goal needs 3, but he gives up all 5. Count is 0 only if the entry itself is
            // gone, so an entry with amount 0 would fail.
            Assert.Equal((true, 0), (game.Get<QuestsModel>().Get("Quest_Rocket_1_1").IsFinished, hero.Data.Currencies.Count));
        },
    ], content: "", beginning: new Beginning().With("upgrades", 4).After("Quest_0_1").After("Quest_1").After("Quest_5").Doing("Quest_Rocket_1_1"));

    /// <summary>Its card has a button only as long as there is a planet to win.</summary>
    [Theory]
    [InlineData(0, true)]
    [InlineData(99, false)]
    public void The_mended_rocket_leads_only_to_a_sky_that_is_open(int won, bool leads) => WholeGame.Play([game =>
    {
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("Quester_Rocket_Main", out var rocket));
        var place = rocket.Get<ConstructionComponent>().position;
        // Twelve units to the side of the rocket is near enough for its card to come up, which the
        // next line waits for.
        RoundWalk.Stand(place with { X = place.X - 12 });
        TestInterface.Await("Your own rocket");
        // With 0 planets won there is one left to fly to and the button shows; with 99 there is
        // none, and the card comes without it.
        Assert.Equal(leads, ScreenLayers.Find("Show me") is not null);
    }], content: "", beginning: PlanetPlayer.Beginning(won: won).After("Quest_Rocket_2").After("Quest_Rocket_2_0").After("Quest_Rocket_2_1").After("Quest_Rocket_2_2").After("Quest_Rocket_3").After("Quest_Rocket_3_1").After("Quest_Rocket_4").After("Quest_Rocket_4_1").After("Quest_Rocket_Main"));

    /// <summary>It is the only part of the engine, which is handed in with it.</summary>
    [Fact]
    public void Toast_sign_and_card_agree_how_far_a_goal_is() => WholeGame.Play(
    [
        game =>
        {
            var giver = game.Get<QuestGiversModel>().Get("Quester_Rocket_Main");
            Check(owned: 0, carried: 0, QuestToastState.In, 0, QuestNotice.CanNotFinish, canComplete: false);
            // The goal is 3 parts, and store and load are added: 1 + 1 = 2, so 2/3. The floats are
            // compared exactly.
            Check(owned: 1, carried: 1, QuestToastState.In, 2f / 3, QuestNotice.CanNotFinish, canComplete: false);
            // 1 + 4 = 5 is more than 3, and the progress stops at 1. The sign already says it can
            // be finished, but only 1 part is in the store, so the goal itself can't be.
            Check(owned: 1, carried: 4, QuestToastState.Done, 1, QuestNotice.CanFinish, canComplete: false);
            Check(owned: 500, carried: 0, QuestToastState.Done, 1, QuestNotice.CanFinish, canComplete: true);

            Open(game, "Quester_Rocket_Main");
            TestInterface.Tap("Ready");
            TestInterface.Turn(60);
            // Only the 3 parts asked for are taken: 500 - 3 = 497. The claim also raises the
            // pieces done to 1.
            Assert.Equal((497, 1), (game.Get<CurrenciesModel>().Get("RocketPart_1").Amount, QuestPanelWidget.GlobalKey.Current!.AimPartsDone));

            // Sets store and load, lets one turn pass, and compares toast, sign and goal in one
            // go, so that a failure shows all four values.
            void Check(int owned, int carried, QuestToastState shown, float progress, QuestNotice notice, bool canComplete)
            {
                Write(game, data =>
                {
                    data.Currencies.Get("RocketPart_1").Amount.Value = owned;
                    game.Get<HeroesModel>().LocationPlayer.Data.Currencies["RocketPart_1"] = carried;
                });
                TestInterface.Turn(1);
                var toast = QuestReworkToastWidget.GlobalKey.Current!;
                Assert.Equal((shown, progress, notice, canComplete), (toast.QuestToastState, toast.Progress, giver.Notice, game.Get<QuestGoalsModel>().Get("Quest_Rocket_1_1").CanFinish));
                // Takes the load away again, so nothing carried is left for the next check or for
                // the claim that follows the last one.
                Write(game, _ => game.Get<HeroesModel>().LocationPlayer.Data.Currencies.Clear());
            }
        },
    ], content: "", beginning: new Beginning().After("Quest_5").Doing("Quest_Rocket_Main").Doing("Quest_Rocket_1").Doing("Quest_Rocket_1_1").With(static data => data.TrackedQuestKey.Value = "Quest_Rocket_1_1"));

    /// <summary>The cockpit is made of three pieces. Who got it before the lamps were part of it has all of them.</summary>
    [Theory]
    [InlineData("Quest_Rocket_2_0", 2)]
    [InlineData("Quest_Rocket_2", 4)]
    public void Each_piece_of_the_rocket_counts(string done, int pieces) => WholeGame.Play(
    [
        game =>
        {
            TestInterface.Turn(60);
            var panel = QuestPanelWidget.GlobalKey.Current!;
            // The first piece is done in both cases. Quest_Rocket_2_0 adds one of the cockpit's
            // three, 1 + 1 = 2; Quest_Rocket_2 adds all three, 1 + 3 = 4, though Quest_Rocket_2_0
            // isn't marked as done.
            Assert.Equal((pieces, 6), (panel.AimPartsDone, panel.AimParts));
            // The share may lie a little above the whole pieces, but not near the next one: for 2
            // of 6 it is between 0.332 and 0.433, and a third piece would make 0.5.
            Assert.InRange(panel.AimShare, pieces / 6f - 0.001f, pieces / 6f + 0.1f);
        },
    ], content: "", beginning: new Beginning().With("upgrades", 6).After("Quest_5").After("Quest_Rocket_1_1").After("Quest_Rocket_1").After(done));

    /// <summary>He has carried them there, and nothing is left to choose. No button shows itself for a moment.</summary>
    [Fact]
    public void What_is_brought_to_the_rocket_is_built_in_without_a_tap() => WholeGame.Play([static game =>
    {
        while (game.Get<QuestsModel>().AllValues.Find(quest => game.Get<QuestGoalsModel>().Get(quest.QuestKey).CanHandInAnywhere) is { } done) World.Default.Execute(new FinishQuestCommand(done.QuestKey));
        // The loop above looks for the next quest afresh after each command, so it also takes what
        // the earlier ones have opened. With those handed in, a "Claim" seen below would speak of
        // the rocket.
        TestInterface.Turn(60);
        Write(game, _ => game.Get<HeroesModel>().LocationPlayer.Data.Currencies["RocketPart_3"] = 10);
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind("Quester_Rocket_Main", out var rocket));
        var place = rocket.Get<ConstructionComponent>().position;
        RoundWalk.Stand(place with { X = place.X - 12 });
        var isRead = false;
        // Looks after each single turn, since a button that shows itself for just one turn is
        // already a failure.
        for (var i = 0; i < 360; i++)
        {
            TestInterface.Turn(1);
            // Once seen, it stays true: the line may be gone again before the loop ends.
            isRead |= ScreenLayers.Find("<sprite name=done> Rocket fins") is not null;
            Assert.Null(ScreenLayers.Find("Claim"));
            Assert.Null(ScreenLayers.Find("Rocket fins: catch 10 Sledders"));
        }

        Assert.True(isRead);
        // He brings what Quest_Rocket_3_1 asks for, but Quest_Rocket_3 is checked: the step has to
        // finish the piece it belongs to and switch on its object at the rocket.
        var fins = rocket.Get<QuesterObjectsComponent>().questObjects.Find(static one => one.questGoalKey == "Quest_Rocket_3")!;
        Assert.Equal((true, true), (game.Get<QuestsModel>().Get("Quest_Rocket_3").IsFinished, fins.activeRoot.Active));
    }], content: "", beginning: new Beginning().With("upgrades", 6).With("winter_base", 2).After("Quest_5").After("Quest_Rocket_1_1").After("Quest_Rocket_1").After("Quest_Rocket_2").Doing("Quest_Rocket_3_1"));

    /// <summary>The line says that the fins are done, so the count has them.</summary>
    [Fact]
    public void A_piece_of_the_rocket_counts_before_its_reward_is_taken() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        // Quest_Rocket_1 gives 1 piece and Quest_Rocket_2 gives 3. The fins are the fifth, though
        // their quest can only be finished and is not finished yet.
        Assert.Equal((true, 5), (game.Get<QuestGoalsModel>().Get("Quest_Rocket_3_1").CanFinish, QuestPanelWidget.GlobalKey.Current!.AimPartsDone));
    }], content: "", beginning: new Beginning().With("upgrades", 6).With("winter_base", 2).After("Quest_5").After("Quest_Rocket_1_1").After("Quest_Rocket_1").After("Quest_Rocket_2").Doing("Quest_Rocket_3_1").Owning(10, "RocketPart_3"));

    /// <summary>One reward is claimed in the line at the top, another in the list. A hundred Mushrooms pay more for a film at the nest: for them nothing waits for a tap there.</summary>
    [Fact]
    public void The_list_has_a_tick_only_for_what_can_be_claimed_there() => WholeGame.Play([static game =>
    {
        var goals = game.Get<QuestGoalsModel>();
        Assert.Equal((true, true), (goals.Get("Quest_14").CanFinish, QuestPanelWidget.GlobalKey.Current!.HasReward));
        // FindAll makes its own list first, so finishing quests inside the loop doesn't disturb
        // it. Quests opened by these commands are not handed in here.
        foreach (var quest in game.Get<QuestsModel>().GetAllAvailableQuests().FindAll(quest => goals.Get(quest.QuestKey).CanHandInAnywhere)) World.Default.Execute(new FinishQuestCommand(quest.QuestKey));
        TestInterface.Turn(5);
        // Quest_14 can still be finished, yet the tick is gone: HasReward follows what can be
        // handed in anywhere, not CanFinish alone.
        Assert.Equal((true, false), (goals.Get("Quest_14").CanFinish, QuestPanelWidget.GlobalKey.Current!.HasReward));
    }], content: "", beginning: new Beginning().With("upgrades", 6).With("black_market", 1).With("garden", 1).Doing("Quest_1").Doing("Quest_14").Owning(100, "Mushroom_1"));

    /// <summary>Only the line at the top may say the same.</summary>
    [Fact]
    public void The_next_part_of_the_rocket_stays_in_sight() => WholeGame.Play(
    [
        game =>
        {
            TestInterface.Turn(60);
            var panel = QuestPanelWidget.GlobalKey.Current!;
            Follow("Quest_6");
            // While another quest is followed, the panel names the piece, Quest_Rocket_1, and
            // counts its parts: 2 are owned of the 3 needed.
            Assert.Equal(("Quest_Rocket_1", "2/3"), (panel.AimPartKey, panel.AimPartCount));
            Follow("Quest_Rocket_1_1");
            // Now the line at the top speaks of this very part, so the panel leaves its key empty
            // instead of saying it twice.
            Assert.Equal("", panel.AimPartKey);

            static void Follow(string quest)
            {
                World.Default.Execute(new QuestReworkTrackCommand(quest, Track: true));
                TestInterface.Turn(3);
            }
        },
    ], content: "", beginning: new Beginning().With("upgrades", 6).After("Quest_0_1").After("Quest_5").Doing("Quest_Rocket_Main").Doing("Quest_Rocket_1").Doing("Quest_Rocket_1_1").Doing("Quest_6").Owning(2, "RocketPart_1"));

    /// <summary>
    /// The steps build on each other: the choice made in the list is dropped later, and the quest
    /// that comes in its place must outlast the finish of another one.
    /// </summary>
    [Fact]
    public void The_player_chooses_what_the_toast_says() => WholeGame.Play(
    [
        game =>
        {
            TestInterface.Turn(130);
            Assert.Equal("Quest_0_1", Shown()); // by itself

            OpenList();
            TestInterface.Tap("Show"); // the topmost one
            // The choice counts at once, before the view has come back. It is checked again after
            // "continue", because the return must not undo it.
            Assert.Equal("Quest_1", Shown());
            TestInterface.Await("continue");
            TestInterface.Tap("continue");
            TestInterface.Turn(130);
            Assert.Equal("Quest_1", Shown());

            OpenList();
            TestInterface.Tap("Unfollow");
            Close();
            TestInterface.Turn(130);
            // Unfollow doesn't leave the toast empty. The game picks a quest again, and it is the
            // one it had chosen by itself at first.
            Assert.Equal(("Quest_0_1", true), (Shown(), QuestReworkToastWidget.GlobalKey.Current!.IsTrackingQuest)); // another one

            // Quest_8 is not the one being followed, so finishing it must leave the toast as it
            // is.
            game.App.FlowContext.Execute(new FinishQuestCommand("Quest_8"));
            TestInterface.Turn(130);
            Assert.Equal("Quest_0_1", Shown());
            OpenList();
            Close();
            OpenList();
            // After opening, closing and opening again there is just one list above the root page.
            // A list left behind would make the count 3.
            Assert.Equal((2, "Quest_0_1"), (game.App.FlowContext.RootNavigator.Count, Shown()));
            Assert.Empty(game.Warnings);

            string? Shown() => game.Data.TrackedQuestKey.Value;

            void OpenList()
            {
                QuestPanelWidget.GlobalKey.Current!.Open();
                TestInterface.Turn(60);
            }

            void Close()
            {
                TestInterface.Tap("×");
                TestInterface.Turn(60);
            }
        },
    ], content: "");

    /// <summary>
    /// The quest would pay 10 by itself and pays 30 with the advert. The 30 comes in place of the
    /// 10, not on top of it.
    /// </summary>
    [Fact]
    public void An_advert_that_is_closed_changes_nothing_and_one_that_is_watched_pays_more_once() => WholeGame.Play(
    [
        static game =>
        {
            var (quest, gems) = (game.Get<QuestsModel>().Get("Quest_6"), game.Get<CurrenciesModel>().Get(CurrencyKeys.HardCurrency));
            (quest.Def.allowRv, quest.Def.rvReward, quest.Def.dropRewards) = (true, 30, [new CurrencyDropDef { type = "currency", currency = CurrencyKeys.HardCurrency, amount = 10 }]);
            // No has to come first: it leaves the quest unfinished, so the same quest can serve
            // the second round.
            foreach (var answer in new[] { PanelAnswer.No, PanelAnswer.TimeIsUp })
            {
                ProgramPanels.AnswerInAdvance = _ => answer;
                Open(game, "upgrades");
                // The second tap is made only if the button is still there. Paid twice, the gems
                // would be 60 and not 30.
                for (var tap = 0; tap < 2 && ScreenLayers.Find("Advert") is not null; tap++) TestInterface.Tap("Advert");
                TestInterface.Turn(120);
                Assert.Equal(answer == PanelAnswer.No ? (2, false, 0) : (1, true, 30), (game.App.FlowContext.RootNavigator.Count, quest.IsFinished, gems.Amount));
                // After No the page is still open and has to be closed, or the next round would
                // start with it.
                Input.KeyDown(KeyCode.Escape);
                TestInterface.Turn(60);
            }
        },
    ], content: "", beginning: new Beginning().After("Quest_0_1").After("Quest_1").After("Quest_2").After("Quest_3").After("Quest_4").After("Quest_5").After("Quest_7").After("Quest_8").After("Quest_9").After("Quest_10").After("Quest_17").After("Quest_18").After("Quest_25").After("Quest_26").After("Quest_27")
        .Doing("Quest_6").With("burrow", 3));

    /// <summary>All four parts are there. Each button is tapped twice.</summary>
    [Fact]
    public void The_rocket_is_repaired_once_and_a_skip_is_paid_once() => WholeGame.Play(
    [
        static game =>
        {
            var gems = game.Get<CurrenciesModel>().Get(CurrencyKeys.HardCurrency);
            var skip = 0;
            // The order is that of the repair: it is started, its waiting time is bought off, and
            // then it is handed in. Each round opens the page anew and relies on the one before.
            foreach (var button in new[] { "Repair", "Skip", "Complete" })
            {
                Open(game, "Quester_Rocket_Main");
                // Read before the tap, while there is still a wait to pay for. Single throws if
                // the price is not in exactly one currency.
                if (button == "Skip") skip = (int)game.Get<ConstructionsProgressModel>().Get("Quester_Rocket_Main").SkipCost.Values.Single().ToDoubleUnsafe();
                for (var tap = 0; tap < 2 && ScreenLayers.Find(button) is not null; tap++) TestInterface.Tap(button);
                TestInterface.Turn(300);
                if (ScreenLayers.Find("continue") is not null) TestInterface.Tap("continue"); // the camera has shown that it is done
                TestInterface.Turn(button == "Complete" ? 1800 : 120); // the film comes before the reward
                if (ScreenLayers.Find("Collect") is not null) TestInterface.Tap("Collect");
                Assert.Equal(button == "Complete", game.Get<QuestsModel>().Get("Quest_Rocket_Main").IsFinished);
                if (button == "Repair") Assert.Equal(QuestNotice.CanNotFinish, game.Get<QuestGiversModel>().Get("Quester_Rocket_Main").Notice); // for an hour nothing waits there
                if (button == "Skip") Assert.Equal(QuestNotice.CanFinish, game.Get<QuestGiversModel>().Get("Quester_Rocket_Main").Notice);
            }

            // A range and not one number, as the price is read from the running repair.
            Assert.InRange(skip, 50, 60);
            // With a skip of 60 this is 1000 - 60 + 30 = 970. Paying the skip twice would leave
            // 910, and taking the reward twice 1000.
            Assert.Equal(1000 - skip + 30, gems.Amount);
        },
    ], content: "", beginning: new[] { "1_1", "1", "2_1", "2_2", "2", "3_1", "3", "4_1", "4" }.Aggregate(
        new Beginning().After("Quest_5").Doing("Quest_Rocket_Main").Owning(1000, CurrencyKeys.HardCurrency), static (beginning, part) => beginning.After($"Quest_Rocket_{part}")));

    /// <summary>The place has a quest of each kind, and a gate that asks for all of them.</summary>
    [Fact]
    public void A_gate_leads_to_what_it_asks_for() => WholeGame.Play(
    [
        game =>
        {
            game.App.FlowContext.InitiateFlow(new OpenGateQuestFlow("gate")).Forget();
            TestInterface.Turn(60);
            // The order matters as well as the keys, since the tap below relies on which goal is
            // the last to lead somewhere.
            Assert.Equal(["Caviar", "Currency", "pond", "caves_biom", "strength", "Main"], game.Get<QuestGoalsModel>().Get("Gate").Goals.Select(static one => one.Key));
            TestInterface.Tap("Expand"); // the last one that leads somewhere: upgrades
            TestInterface.Turn(60);
            Assert.EndsWith("post", game.App.FlowContext.RootNavigator.Top.Name);
            // The page of the gate has made room for the new one. If it had stayed underneath, the
            // count would be 3.
            Assert.Equal(2, game.App.FlowContext.RootNavigator.Count);
        },
    ], content: "workshops");

    /// <summary>
    /// The tap both moves the view and changes the followed quest to one of the rocket's.
    /// </summary>
    [Fact]
    public void A_tap_on_a_missing_part_of_the_rocket_shows_where_it_is() => WholeGame.Play(
    [
        static game =>
        {
            TestInterface.Turn(60);
            Open(game, "Quester_Rocket_Main");
            TestInterface.Tap("Way");
            // Stops at the first turn in which the view is away, so that a short trip isn't
            // missed. It may also run out after 120 turns, hence the assert.
            for (var i = 0; i < 120 && !Showing.IsViewAway; i++) TestInterface.Turn(1);
            Assert.True(Showing.IsViewAway);
            Assert.StartsWith("Quest_Rocket_", game.Data.TrackedQuestKey.Value);
        },
    ], content: "", beginning: new Beginning().With("upgrades", 7).After("Quest_0_1").After("Quest_1").After("Quest_5"));

    /// <summary>Both lie beyond the snow gate, and only the first one has its turn. The rocket's box in the quest list opens the page, from anywhere.</summary>
    [Fact]
    public void The_next_part_of_the_rocket_says_what_comes_first_and_later_ones_name_nobody() => WholeGame.Play(
    [
        static game =>
        {
            TestInterface.Turn(60);
            QuestPanelWidget.GlobalKey.Current!.Open();
            TestInterface.Await("Your own rocket");
            TestInterface.Turn(60);
            TestInterface.Tap("Aim page");
            TestInterface.Await("First: Go to Frostcap");
            Assert.NotNull(ScreenLayers.Find("Rocket fins"));
            TestInterface.Tap("Origin"); // in the dark is only the nose
            TestInterface.Turn(5);
            // With the nose chosen, its hint is the one that shows. The name of the fins'
            // creatures and the nose's later step must stay hidden.
            Assert.NotNull(ScreenLayers.Find("Rocket nose: in a hole among roots"));
            Assert.Null(ScreenLayers.Find("Rocket fins: catch 10 Sledders"));
            Assert.Null(ScreenLayers.Find("Rocket nose: grow to 100%"));
            TestInterface.Turn(60);
            TestInterface.Tap("Show part");
            for (var i = 0; i < 120 && !Showing.IsViewAway; i++) TestInterface.Turn(1);
            Assert.True(Showing.IsViewAway);
        },
    ], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")));

    /// <summary>The last letter waits for the rocket, and nothing else is in the box.</summary>
    [Fact]
    public void What_the_sign_calls_new_is_what_opens() => WholeGame.Play(
    [
        static game =>
        {
            // The sign's notice and its quest are read before the page opens, and the title on the
            // page then has to be that of the same quest.
            Assert.Equal((QuestNotice.CanStart, "Quest_Main"), (game.Get<QuestGiversModel>().Get("Quester_Main").Notice, game.Get<QuestGiversModel>().Get("Quester_Main").Quest?.QuestKey));
            Open(game, "Quester_Main");
            Assert.NotNull(ScreenLayers.Find(LocalizationService.Localize("Quest_Main_Short_Title")));
        },
    ], content: "", beginning: new[] { "11", "12", "13", "15", "16", "20", "24" }.Aggregate(new Beginning().After("Quest_Winter_Main"), static (beginning, letter) => beginning.After($"Quest_{letter}")));

    /// <summary>Whether he has caught any Moth or not. What he has just read waits in the list.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(2)]
    public void Whoever_takes_a_quest_first_does_what_he_is_out_for(int lamps) => WholeGame.Play(
    [
        game =>
        {
            // Suggest changes saved data as well, so it runs inside Write, although the data
            // passed in isn't used.
            Write(game, _ => game.Get<FollowedQuest>().Suggest(game.Get<QuestsModel>().Get("Quest_Rocket_2_0")));
            TestInterface.Turn(30);
            Open(game, "Quester_Main");
            TestInterface.Tap(LocalizationService.Localize("QUEST_ACCEPT"));
            TestInterface.Turn(30);
            // The lamps are in the store here, not carried. With 0 or 2 of them, the accepted
            // quest starts but the followed one stays.
            Assert.Equal((true, "Quest_Rocket_2_0"), (game.Get<QuestsModel>().Get("Quest_11").IsStarted, game.Data.TrackedQuestKey.Value));
        },
    ], content: "", beginning: new[] { "0_1", "1", "2", "3", "4", "5", "6", "7", "Rocket_1_1", "Rocket_1" }.Aggregate(new Beginning().With("upgrades", 7), static (beginning, done) => beginning.After($"Quest_{done}"))
        .Doing("Quest_Rocket_Main").Doing("Quest_Rocket_2").Doing("Quest_Rocket_2_0").Owning(lamps, "RocketLamp"));

    /// <summary>
    /// Starts the flow without waiting for its end, since that may come only when the page closes.
    /// The 60 turns bring the page up, so callers can tap right after it.
    /// </summary>
    static void Open(WholeGame game, string giver)
    {
        game.App.FlowContext.InitiateFlow(new OpenQuestFlow(giver)).Forget();
        TestInterface.Turn(60);
    }

    /// <summary>
    /// Changes to the game's data go through one transaction, which ends when the change returns or
    /// throws. What is written together, such as store and load, belongs to the same transaction.
    /// Widgets need a turn afterwards to show it.
    /// </summary>
    static void Write(WholeGame game, Action<GameData> change)
    {
        using (game.App.UserDataService.Root.BeginTransactionScope()) change(game.Data);
    }
}
