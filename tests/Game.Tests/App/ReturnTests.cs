/*
 * Plays whole games from kept saves and checks what a returning player is shown: a flight to his
 * goal, announcements, buttons and the arrows that lead to a building. WholeGame.Play takes a list
 * of sittings, with apart as the time between them, and Beginning alters the save first. A sitting
 * sends commands or keys and must turn frames before it looks, because flows, messages and arrows
 * go on as frames pass. Where the greeting would be in the way, the queued drops are opened and
 * the navigator goes back to its first screen.
 */
namespace Grellix.Game.Tests;

/// <summary>What somebody finds who comes back.</summary>
public class ReturnTests
{
    /// <summary>
    /// The test of the buttons starts both; the test of the announcement starts the second alone,
    /// by its index.
    /// </summary>
    static readonly string[] feasts = ["Event_Housewarming", "Event_Lantern"];

    /// <summary>From the snow's base the root door is far. A key ends the flight, and no other one follows.</summary>
    [Theory]
    [InlineData(3, true)]
    [InlineData(0.5, false)]
    public void Who_was_away_for_days_sees_once_where_he_was_going(double days, bool flies) => WholeGame.Play([static _ => World.Default.Execute(new AddPlayTimeMinutesCommand(5)), game =>
    {
        var (guidance, calm) = (game.Get<GuidanceModel>(), World.Default.System<CalmSystem>());
        // ToList takes a copy, since opening a drop may change the dictionary that is being read.
        foreach (var queued in game.Data.Drops.Dict.ToList()) World.Default.Execute(new OpenDropCommand(queued.Guid));
        game.App.FlowContext.RootNavigator.PopToFirst();
        RoundWalk.Stand(new(440, 0, 20));
        World.Default.Execute(new QuestReworkTrackCommand("Quest_Rocket_4_1", Track: true));
        // A reward to claim would take the place of the tracked quest as the goal. Twenty rounds
        // at most, so that a claim which stays ends in a failed check and not in a hang.
        for (var i = 0; i < 20 && guidance.Own is { IsClaim: true } reward; i++) World.Default.Execute(new FinishQuestCommand(reward.Part)); // those come first
        TestInterface.Turn(120);
        var runner = new ShowGoalAfterAbsenceFlowRunner(game.Get<WaitingRewards>(), guidance, game.Get<IWays>(), game.Data, calm);
        calm.AwaitSteps();
        // Not awaited, since the flow needs the frames that the next line turns. Three days away
        // give a flight, twelve hours give none.
        runner.Execute(game.App.FlowContext, default).Forget();
        TestInterface.Turn(30);
        Assert.Equal(flies, Showing.IsViewAway);
        // For the short absence there is no flight to end, and the check after it holds as well.
        Input.KeyDown(KeyCode.W);
        TestInterface.Turn(30);
        Input.KeyUp(KeyCode.W);
        TestInterface.Turn(30);
        Assert.False(Showing.IsViewAway);
        // The same runner is asked again with the same goal: having flown once, the view must stay
        // with him.
        runner.Execute(game.App.FlowContext, default).Forget();
        TestInterface.Turn(30);
        Assert.False(Showing.IsViewAway);
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")), apart: TimeSpan.FromDays(days));

    /// <summary>However long he stands and looks around before that. After it comes one thing, and then nothing for minutes.</summary>
    [Fact]
    public void Nothing_new_shows_itself_until_he_has_sold_his_first_load_and_little_after_that() => WholeGame.Play([static game =>
    {
        foreach (var queued in game.Data.Drops.Dict.ToList()) World.Default.Execute(new OpenDropCommand(queued.Guid));
        game.App.FlowContext.RootNavigator.PopToFirst();
        var (moment, hero) = (World.Default.System<RightMomentSystem>(), game.Get<HeroesModel>().LocationPlayer);
        World.Default.System<CalmSystem>().AwaitSteps();
        // He walks for 150 frames first, to show that moving about doesn't count as the first
        // sale.
        Input.KeyDown(KeyCode.W);
        TestInterface.Turn(150);
        Input.KeyUp(KeyCode.W);
        // Two minutes at 60 frames a second must bring no pause.
        Assert.False(HasPauseWithin(120));
        Assert.True(moment.IsJustBack);
        // The hero must carry something before he can sell it.
        World.Default.Execute(new PutCargoToHeroCommand(hero.Guid, "hopper", default, null));
        TestInterface.Turn(2);
        World.Default.Execute(new SaleCargoHeroCommand(hero.Guid, "upgrades"));
        Assert.True(HasPauseWithin(240, isTaken: true)); // since the greeting
        Assert.False(moment.IsJustBack);
        // Reports that something new was shown. After that, two and a half minutes must pass
        // without a pause.
        moment.Introduced();
        Assert.False(HasPauseWithin(150));

        bool HasPauseWithin(int seconds, bool isTaken = false) // by the first that has waited for it
        {
            for (var i = 0; i < seconds; i++)
            {
                TestInterface.Turn(60);
                // With isTaken it is enough that MaySpeak is false, which means that something
                // else has already used the pause. Looking once in 60 frames could otherwise miss
                // a pause that was taken at once.
                if (moment.HasPause || isTaken && !moment.MaySpeak) return true;
            }

            return false;
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).KnowingSteps());

    /// <summary>No big aim is left of which the greeting could speak.</summary>
    [Fact]
    public void Whoever_has_done_all_big_quests_is_greeted_without_an_error() => WholeGame.Play([static _ => World.Default.Execute(new AddPlayTimeMinutesCommand(5)), static game =>
    {
        TestInterface.Turn(120);
        // Confirms that the four finished main quests leave no aim, which is the case to be
        // tested.
        Assert.Null(game.Get<GuidanceModel>().Aim);
        Assert.NotNull(ScreenLayers.Find("Collect"));
        Assert.Empty(game.Warnings);
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).After("Quest_Rocket_Main").After("Quest_Stars_Main").After("Quest_Crown_Main").After("Quest_Fair_Main"), apart: TimeSpan.FromDays(1));

    /// <summary>Wherever he is: it may end within the hour.</summary>
    [Fact]
    public void Each_feast_that_runs_has_its_button_from_the_first_moment_on_and_without_a_word() => WholeGame.Play([static _ =>
    {
        foreach (var feast in feasts) World.Default.Execute(new StartEventCommand(feast));
    }, static game =>
    {
        var said = new HashSet<string>();
        // Listening begins before the first frame, so a message sent right at the start is caught
        // too.
        World.Default.Events<UINotificationMessageEventData>().Subscribe(new LifetimeController().Lifetime, news =>
        {
            foreach (var one in news) said.Add(one.messageKey);
        });
        TestInterface.Turn(60);
        var arrivals = MainMenuWidget.GlobalKey.Current!.Context.Find<IMainMenuContainerState>()!.Arrivals;
        // Looked at before the drops are opened: the button has come although the feast has not
        // been introduced.
        Assert.All(feasts, feast => Assert.Equal((false, true), (game.Get<TimedEventsModel>().Get(feast).IsIntroduced, arrivals.HasCome(feast))));
        foreach (var queued in game.Data.Drops.Dict.ToList()) World.Default.Execute(new OpenDropCommand(queued.Guid));
        game.App.FlowContext.RootNavigator.PopToFirst();
        // Ten seconds on the open screen, in which the announcement could still come.
        TestInterface.Turn(600);
        Assert.DoesNotContain(UiConstants.Messages.EVENT_NOW, said);
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")).With(ForgetFeasts), apart: TimeSpan.FromHours(12));

    /// <summary>Although something else that is new has just had its turn.</summary>
    [Fact]
    public void A_feast_that_begins_while_he_plays_is_announced_within_two_minutes() => WholeGame.Play([static game =>
    {
        foreach (var queued in game.Data.Drops.Dict.ToList()) World.Default.Execute(new OpenDropCommand(queued.Guid));
        game.App.FlowContext.RootNavigator.PopToFirst();
        World.Default.System<CalmSystem>().AwaitSteps(hasArrived: true);
        TestInterface.Turn(120);
        // Uses up the turn for something new, so the feast has to be announced in spite of it.
        World.Default.System<RightMomentSystem>().Taught("something");
        World.Default.Execute(new StartEventCommand(feasts[1]));
        var isSaid = false;
        World.Default.Events<UINotificationMessageEventData>().Subscribe(new LifetimeController().Lifetime, news =>
        {
            foreach (var one in news) isSaid |= one.messageKey == UiConstants.Messages.EVENT_NOW;
        });
        // Ends at the first message. 120 rounds of 60 frames are the two minutes.
        for (var second = 0; second < 120 && !isSaid; second++) TestInterface.Turn(60);
        Assert.True(isSaid);
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")).With(ForgetFeasts));

    /// <summary>No button tells it there.</summary>
    [Fact]
    public void Who_comes_back_to_the_Lagoon_hears_once_of_new_planets_at_home() => WholeGame.Play([static _ => { }, static _ =>
    {
        // Counted and not kept in a set, because a second message must fail the test.
        var heard = 0;
        World.Default.Events<UINotificationMessageEventData>().Subscribe(new LifetimeController().Lifetime, news =>
        {
            foreach (var one in news)
                if (one.messageKey == UiConstants.Messages.PLANETS_AT_HOME) heard++;
        });
        TestInterface.Turn(60);
        TestInterface.Tap("Collect");
        // Goes on for the full five minutes even after the message has come, to catch a repeat.
        for (var second = 0; second < 300; second++)
        {
            TestInterface.Turn(60);
            if (ScreenLayers.Find("Tap to go on") is not null) TestInterface.Tap("Tap to go on"); // what else there is to see
        }

        Assert.Equal(1, heard);
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")).Owning(1, CurrencyKeys.MinigameTicket), apart: TimeSpan.FromHours(47));

    /// <summary>
    /// He asks for the way while in the Lagoon and then changes to Main. LeadOnTo isn't called
    /// again there, so the target must outlast the change of place.
    /// </summary>
    [Fact]
    public void The_way_to_the_crabs_goes_on_behind_the_boat() => WholeGame.Play([static game =>
    {
        foreach (var place in new[] { "Lagoon", "Main" })
        {
            World.Default.Execute(new RequestLocationChangeCommand(place));
            // Waits up to 1200 frames for the change of place, and the next line gives three
            // seconds more before the arrows are looked at.
            for (var i = 0; i < 1200 && game.Data.CurrentLocation.Value != place; i++) TestInterface.Turn(1);
            TestInterface.Turn(60 * 3);
            var (arrows, hut) = (World.Default.System<PlayerNavAidSystem>(), game.Get<ConstructionsModel>().Get(NightWork.Family));
            // In Main the way must end within 20 units of the hut itself.
            if (place == "Lagoon") arrows.LeadOnTo(new(hut.Pos, hut.Radius, hut.Key, Location: hut.Location));
            else Assert.InRange(System.Numerics.Vector3.Distance(arrows.ShownWayEnd ?? default, hut.Pos), 0, 20);
            Assert.Equal(NightWork.Family, arrows.ShownBuilding); // the line at the top names it until he is there
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")));

    /// <summary>That happens as he runs past.</summary>
    [Fact]
    public void Whoever_has_asked_where_to_sell_is_shown_the_way_until_he_has_sold() => WholeGame.Play([static game =>
    {
        var (arrows, nest, hero) = (World.Default.System<PlayerNavAidSystem>(), game.Get<ConstructionsModel>().Get(ConstructionModel.HomeKey), game.Get<HeroesModel>().LocationPlayer);
        // He stands 45 units to the side of the nest from which D runs towards it.
        RoundWalk.Stand(nest.Pos + new System.Numerics.Vector3(-45, 0, 0));
        TestInterface.Turn(60);
        // Five Money and a cargo of five belong together, so both are set in one transaction.
        using (game.App.UserDataService.Root.BeginTransactionScope()) (hero.Data.Currencies["Money"], hero.Data.Cargo.Value) = (5, 5);
        arrows.LeadHome();
        Input.KeyDown(KeyCode.D);
        // The building is checked before each frame, so it must be named right up to the sale. If
        // 600 frames are not enough, the last check fails on the cargo.
        for (var i = 0; i < 600 && hero.CurrentCargo > BigDouble.Zero; i++)
        {
            Assert.Equal(nest.Key, arrows.ShownBuilding);
            TestInterface.Turn();
        }

        TestInterface.Turn(5);
        Input.KeyUp(KeyCode.D);
        Assert.Equal((BigDouble.Zero, false), (hero.CurrentCargo, arrows.HasShownWay));
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")));

    /// <summary>From the snow the sledge takes him home, and from there the boat.</summary>
    [Fact]
    public void The_way_that_he_has_asked_for_leads_on_to_the_next_door() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        var (arrows, ways, raft) = (World.Default.System<PlayerNavAidSystem>(), game.Get<IWays>(), game.Get<ConstructionsModel>().Get("raft"));
        arrows.LeadOnTo(new(raft.Pos, raft.Radius, raft.Key, Location: raft.Location));
        // Both places are read before he is moved: where the save leaves him, and where the sledge
        // sets him down. LeadOnTo is called once, before the loop, so the arrows must find the
        // second door without being asked again.
        foreach (var place in new[] { game.Get<HeroesModel>().LocationPlayer.Position, game.Get<TeleportsModel>().Get("winter_sledge").TargetPosition })
        {
            RoundWalk.Stand(place);
            TestInterface.Turn(60);
            Assert.Equal(raft.Key, arrows.ShownBuilding);
            // The door is looked up anew after each move, because the next one depends on where he
            // stands.
            Assert.InRange(System.Numerics.Vector3.Distance(arrows.ShownWayEnd ?? default, game.Get<ConstructionsModel>().Get(ways.To(raft.Pos, raft.Radius, raft.Location).Door!).Pos), 0, 20);
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));

    /// <summary>His way home leads past their hut.</summary>
    [Fact]
    public void Who_runs_past_the_crabs_is_still_shown_the_way_to_them() => WholeGame.Play([static game =>
    {
        var (arrows, hut) = (World.Default.System<PlayerNavAidSystem>(), game.Get<ConstructionsModel>().Get(NightWork.Family));
        RoundWalk.Stand(hut.Pos + new System.Numerics.Vector3(-40, 0, 0));
        TestInterface.Turn(60);
        arrows.LeadOnTo(new(hut.Pos, hut.Radius, hut.Key, Location: hut.Location));
        Input.KeyDown(KeyCode.D);
        // Runs until he is within 22 units of the hut, or until 300 frames are over.
        for (var i = 0; i < 300 && System.Numerics.Vector3.Distance(game.Get<HeroesModel>().LocationPlayer.Position, hut.Pos) > 22; i++) TestInterface.Turn();
        TestInterface.Turn(5);
        // The key is still down here: being near the hut doesn't end the way while he runs.
        Assert.Equal((true, NightWork.Family), (arrows.HasShownWay, arrows.ShownBuilding));
        Input.KeyUp(KeyCode.D);
        // Once he has stopped near the hut for 60 frames, he counts as arrived and the way is
        // gone.
        TestInterface.Turn(60);
        Assert.False(arrows.HasShownWay);
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).With("bot_shop", 1).WithUpgrade("Bot_Catchers", 1));

    /// <summary>
    /// Makes the feasts count as not yet introduced, whatever the save says. GetOrCreate also
    /// covers a save that has no entry for them.
    /// </summary>
    static void ForgetFeasts(GameData data)
    {
        foreach (var feast in feasts) data.TimedEvents.Lookup.GetOrCreate(feast, out _).DidShowIntroductoryScreen.Value = false;
    }

    /// <summary>Five rows lie ready at the crabs' hut. Once a week is enough.</summary>
    [Theory]
    [InlineData(500000, true)]
    [InlineData(1000, false)]
    public void Whoever_is_rich_hears_what_he_could_buy(int coins, bool hears) => WholeGame.Play([game =>
    {
        RoundWalk.Stand(game.Get<ConstructionsModel>().Get(NightWork.Family).Pos); // elsewhere it would lead him away
        TestInterface.Turn(5);
        var said = new HashSet<string>();
        World.Default.Events<UINotificationMessageEventData>().Subscribe(new LifetimeController().Lifetime, news =>
        {
            foreach (var one in news) said.Add(one.messageKey);
        });
        // The second round asks again at once, when the message must stay away even from the rich.
        for (var i = 0; i < 2; i++)
        {
            World.Default.InitiateFlow(default(TellOfUpgradesFlow)).Forget();
            TestInterface.Turn(3);
            // Remove tells whether the message came and also clears it for the next round. With
            // 500000 coins the results are true, then false; with 1000 they are false both times.
            Assert.Equal(hears && i == 0, said.Remove(UiConstants.Messages.UPGRADES_WAIT));
        }
    }], content: "", beginning: new Beginning().With("upgrades", 9).With("bot_shop", 1).WithUpgrade("Bot_Catchers", 1).Owning(coins, "Money"));

    /// <summary>
    /// The amount of CaveMoney is the only difference in what the two cases begin with. Owning none
    /// gives the key of the secret text, owning ten gives the key of the real description.
    /// </summary>
    [Theory]
    [InlineData(0, "Quest_Rocket_4_1_Secret")]
    [InlineData(10, "Quest_Rocket_4_1_Description")]
    public void The_list_keeps_the_secret_of_Underroot(int glowdust, string about) =>
        WholeGame.Play([_ => Assert.Equal(about, QuestGuide.AboutOf("Quest_Rocket_4_1"))], content: "", beginning: new Beginning().With("upgrades", 9).Owning(glowdust, "CaveMoney"));
}
