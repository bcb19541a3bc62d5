/*
 * Lets a timed event end in many situations and checks that its rewards and its letter arrive
 * exactly once. Begin brings the event and the currencies to a fixed state, End does something in
 * between and moves the clock past the end, and Check taps the rewards away and counts. The
 * functions given to one WholeGame.Play are sessions of the same game, so letters add up from one
 * to the next and their order matters. The last test is about something else: when Lights that the
 * hero carries should call him home.
 */
using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game.Tests;

/// <summary>A feast ends while the player does something else. What he has reached comes once, and so does the letter.</summary>
public class FeastEndTests
{
    const string Feast = "Event_Lantern";

    /// <summary>
    /// Built anew at each use, so the tests don't share a Beginning.
    /// </summary>
    static Beginning BeforeFeasts => new Beginning(KeptGame.Read("Frostcap")).With(static data =>
    {
        data.ContextualEventsCompletedCount.Value = 1;
        data.TimedEvents.Lookup.GetOrCreate("Event_Housewarming", out _).UpdateFinishedDates(default); // or it would begin between the feasts
        foreach (var key in new[] { Feast, "Event_Shower", "Event_Sky_1", "Event_Sky_2" }) // or letter and reward wait behind a page
            data.TimedEvents.Lookup.GetOrCreate(key, out _).DidShowIntroductoryScreen.Value = true;
    });

    [Fact]
    public void Whatever_he_does_meanwhile_rewards_and_letter_come_once() => WholeGame.Play(
    [
        static game =>
        {
            TestInterface.Turn(60);
            // First the plain case, in which he does nothing at all.
            End(game, static _ => { });
            foreach (var tab in new[] { "Rewards", "Places", "Tent" })
                End(game, _ =>
                {
                    World.Default.InitiateFlow(new OpenEventMenuFlow(Feast)).Forget();
                    TestInterface.Await(tab);
                    TestInterface.Tap(tab);
                });
            End(game, static _ => // a level of the tent is being bought
            {
                World.Default.InitiateFlow(new OpenEventMenuFlow(Feast)).Forget();
                TestInterface.Await("Tent");
                TestInterface.Tap("Tent");
                // Some frames for the tab to appear before the purchase, so that the event ends
                // with the tent in view.
                TestInterface.Turn(20);
                World.Default.Execute(new UpgradeCommand("Tent_Dusk", "event_tent", false));
            });
            End(game, static game => // the reward page of the track is open
            {
                World.Default.Execute(new CollectAllEventProgressRewardsCommand("lanterns"));
                World.Default.RequestAppUpdateFlow();
                AwaitReward(game);
            });
            End(game, static game => World.Default.InitiateFlow(new EventFocusUnitFlow(game.Get<TimedEventsModel>().Get(Feast)), checkSingle: false).Forget());
            End(game, static game => // he is in the Lagoon
            {
                World.Default.Execute(new RequestLocationChangeCommand("Lagoon"));
                // Waits at most 600 frames for the change of place. If it doesn't come, the Assert
                // below fails instead of the loop running on for good.
                for (var i = 0; i < 600 && game.Data.CurrentLocation.Value != "Lagoon"; i++) TestInterface.Turn(1);
                TestInterface.Turn(120);
                Assert.Equal("Lagoon", game.Get<LocationsModel>().Current.Key);
            });
            // Begun without End, so the event is still running when this session closes. The next
            // session moves the clock first.
            Begin(game);
        },
        static game => // the game was closed meanwhile
        {
            Clock.UtcNow = Clock.UtcNow.AddHours(61);
            TestInterface.Turn(30);
            // End has run eight times before: once plain, three times for the tabs, and once each
            // for the purchase, the reward page, the focus flow and the Lagoon. The event that
            // ended while the game was closed adds the ninth letter.
            Check(game, letters: 9);
        },
        static game =>
        {
            TestInterface.Turn(120);
            // Another start must bring nothing again: still nine letters and no waiting rewards.
            Assert.Equal(9, CountLetters(game));
            Assert.True(game.Data.Drops.IsEmpty);
        },
    ], content: "", beginning: BeforeFeasts);

    /// <summary>
    /// Copies the saved files while the reward page is open, as a killed game would leave them.
    /// GoOn then runs twice, once after an orderly close and once on the copy, and both must end
    /// with the same rewards.
    /// </summary>
    [Fact]
    public void Who_is_killed_behind_the_reward_page_gets_all_of_it_once()
    {
        var killed = Directory.CreateTempSubdirectory("grellix-test-").FullName;
        WholeGame.Play(
        [
            game =>
            {
                TestInterface.Turn(60);
                Begin(game);
                World.Default.Execute(new CollectAllEventProgressRewardsCommand("lanterns"));
                World.Default.RequestAppUpdateFlow();
                AwaitReward(game);
                // Saved by hand and copied at once, so that the copy holds the state behind the
                // open page and nothing that closing the game writes later.
                game.App.UserDataService.SaveUserData();
                foreach (var file in Directory.GetFiles(UserDataStatics.UserDataFolder, "*.dat")) File.Copy(file, Path.Combine(killed, Path.GetFileName(file)));
            },
            GoOn, // that one was closed
        ], content: "", beginning: BeforeFeasts);
        // The copy becomes the data folder of a second game before that one starts.
        WholeGame.Play([GoOn], content: "", beginning: BeforeFeasts, prepare: folder => Directory.Move(killed, Path.Combine(folder, "ud_data")));

        static void GoOn(WholeGame game)
        {
            TestInterface.Turn(60);
            // The claims must be there before the clock moves; otherwise the end of the event
            // could have made up for lost ones.
            Assert.Equal(8, game.Get<TimedEventProgressionsModel>().Get("lanterns").ClaimedRewardsCount);
            Clock.UtcNow = Clock.UtcNow.AddHours(61);
            TestInterface.Turn(30);
            Check(game, letters: 1);
        }
    }

    /// <summary>The first reward costs 8 Lights.</summary>
    [Fact]
    public void The_first_Lights_lead_home_whoever_has_asked_for_them_and_there_the_reward_is_marked_at_once() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(600);
        var (feast, guidance, hero) = (game.Get<TimedEventsModel>().Get(Feast), game.Get<GuidanceModel>(), game.Get<HeroesModel>().LocationPlayer);
        // The event may have begun by itself during the frames above.
        if (!feast.IsActive) World.Default.Execute(new StartEventCommand(Feast));
        TestInterface.Turn(2);
        World.Default.Execute(new EventFinishShowIntroCommand(feast)); // its button comes with its page
        // Claims at most 20 waiting quests and stops as soon as the guidance shows something else.
        for (var i = 0; i < 20 && guidance.Own is { IsClaim: true } reward; i++) World.Default.Execute(new FinishQuestCommand(reward.Part)); // those come before any way
        RoundWalk.Stand(new Vector3(0, 0, -60)); // at home they would be sold at once
        // 2 Lights caught in passing call nobody. 8 pay for the first reward, so they lead home,
        // and the button is marked only after the sale. With 1 more there is no call, but the mark
        // is still there, as the first reward hasn't been claimed.
        foreach (var (lights, hasAsked, leads) in new[] { (2, false, false), (8, true, true), (1, true, false) })
        {
            if (hasAsked) World.Default.System<MultiprogressHomecomingSystem>().Seek("Event_Light");
            // Sets the cargo instead of adding to it, so the 2 Lights of the first case don't
            // count towards the 8.
            using (game.App.UserDataService.Root.BeginTransactionScope()) hero.Data.Currencies["Event_Light"] = lights;
            TestInterface.Turn(5);
            Assert.NotEqual(HomeCall.Treasure, guidance.Call); // others may be near
            TestInterface.Turn(600);
            Assert.Equal(leads, guidance.Call == HomeCall.Treasure);
            if (!hasAsked) continue; // he has caught them in passing, and goes on with what he does
            Assert.Equal(!leads, IsMarked());
            if (leads) // one more in passing doesn't turn him round
            {
                using (game.App.UserDataService.Root.BeginTransactionScope()) hero.Data.Currencies["Event_Light"] = lights + 1;
                TestInterface.Turn(5);
                Assert.Equal(HomeCall.Treasure, guidance.Call);
            }

            // Brings the cargo home without the walk. From then on the Lights count for the
            // reward.
            World.Default.Execute(new SaleCargoHeroCommand(hero.Guid, ConstructionModel.HomeKey));
            TestInterface.Turn(5);
            Assert.True(IsMarked());
        }
    }], content: "", beginning: new Beginning().BehindEastGate().With("upgrades", 12));

    /// <summary>The button of the first feast. One with a reward stands before all others.</summary>
    static bool IsMarked() => ScreenLayers.All.OfType<ElementLayer>().Any(static layer => Find(layer.Root, "Event button") is { } button && Find(button, "Mark") is { IsShown: true });

    /// <summary>
    /// Searches depth first, the element itself included, and returns the first match or null. The
    /// query is lazy, so it stops at the first child that has one.
    /// </summary>
    static Element? Find(Element among, string name) => among.name == name ? among : among.children.Select(child => Find(child, name)).FirstOrDefault(static found => found is not null);

    /// <summary>
    /// Counts only letters of this kind, so other mail doesn't disturb the sums.
    /// </summary>
    static int CountLetters(WholeGame game) => game.Data.MailBox.Lookup.Count(static mail => mail.MailKey.Value == MailKeys.EventLeaderboardReward);

    static BigDouble Gems(WholeGame game) => game.Get<CurrenciesModel>().Get(CurrencyKeys.HardCurrency).Amount;

    /// <summary>
    /// Can be called again after each end. The gems are set back each time, so Check can expect a
    /// fixed sum for one event instead of a growing one.
    /// </summary>
    static void Begin(WholeGame game)
    {
        var feast = game.Get<TimedEventsModel>().Get(Feast);
        if (!feast.IsActive) World.Default.Execute(new StartEventCommand(Feast));
        World.Default.Execute(new EventFinishShowIntroCommand(feast));
        World.Default.Execute(new ResetCurrenciesCommand(CurrencyKeys.HardCurrency));
        using (game.App.UserDataService.Root.BeginTransactionScope()) (game.Data.Currencies.Get("Event_Light").Amount.Value, game.Data.Currencies.Get("Event_Wax").Amount.Value) = (2300, 40);
    }

    /// <summary>
    /// The letters are counted before the event begins, so that exactly one more is expected
    /// afterwards, whatever came earlier.
    /// </summary>
    static void End(WholeGame game, Action<WholeGame> meanwhile)
    {
        var letters = CountLetters(game);
        Begin(game);
        meanwhile(game);
        // 61 hours outlast the event, whose button tells 2d 11h right after the start.
        Clock.UtcNow = Clock.UtcNow.AddHours(61);
        TestInterface.Turn(30);
        Check(game, letters + 1);
        TestInterface.Turn(60); // the reward's page closes by itself
        // Closes whatever lies above the first page, so that the next case starts from there.
        while (game.App.FlowContext.RootNavigator.Count > 1) // the days bring other news, too
        {
            game.App.FlowContext.RootNavigator.Pop();
            TestInterface.Turn(60);
        }
    }

    /// <summary>
    /// Gives the reward page up to 1800 frames. The Assert then names the page that is there
    /// instead, should it not come.
    /// </summary>
    static void AwaitReward(WholeGame game)
    {
        for (var i = 0; i < 1800 && game.App.FlowContext.RootNavigator.Top.Name != "drops_menu"; i++) TestInterface.Turn(1);
        Assert.Equal("drops_menu", game.App.FlowContext.RootNavigator.Top.Name);
    }

    static void Check(WholeGame game, int letters)
    {
        // Ends as soon as no reward waits and enough letters are there, after 80 rounds of 30
        // frames at the latest.
        for (var i = 0; i < 80 && (!game.Data.Drops.IsEmpty || CountLetters(game) < letters); i++) // beside a sign with a price rewards wait for a while
        {
            foreach (var button in new[] { "Collect", "Tap to go on" })
                if (ScreenLayers.Find(button) is not null) TestInterface.Tap(button);
            if (game.App.FlowContext.RootNavigator.Top.Name is { } page && (page.StartsWith("event_", StringComparison.Ordinal) || page == "daily_missions_end_screen")) game.App.FlowContext.RootNavigator.Pop(); // other news of those days
            TestInterface.Turn(30);
        }

        Assert.False(game.Get<TimedEventsModel>().Get(Feast).IsActive);
        // Compared for equality, so a second letter fails as much as a missing one. The 45 gems
        // are what one event brings since Begin; a reward paid twice would raise them, a lost one
        // lower them.
        Assert.Equal((letters, 45), (CountLetters(game), Gems(game).RoundToIntUnsafe()));
    }
}
