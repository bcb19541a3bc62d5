/*
 * Plays the quest list and what leads to it: its rows, its claims, the line that names the next
 * goal and the steps toward a quest. Each test starts a whole game from a beginning, either a kept
 * game or a new one with levels, quests and goods added. It lets some turns pass so that the pages
 * settle, opens the list by its flow or builds a single row, and compares what is on the screen
 * with what the models say. Done gives the beginning with quests ready to hand in, and FinishAll
 * empties the list.
 */
namespace Grellix.Game.Tests;

public class QuestListTests
{
    [Fact]
    public void Without_quests_it_says_what_else_there_is_and_asks_for_no_parts() => WholeGame.Play([FinishAll, static _ =>
    {
        TestInterface.Turn(120);
        World.Default.InitiateFlow(new OpenQuestReworkWindowFlow(Open: true), checkSingle: false).Forget();
        TestInterface.Turn(120);
        // Neither the sentence for an empty list nor the description of the main quest may stand
        // there, since the button for the other things takes their place.
        Assert.Null(ScreenLayers.Find(LocalizationService.Localize("QUESTS_NOTHING_NOW")));
        Assert.Null(ScreenLayers.Find(LocalizationService.Localize("Quest_Main_Description")));
        TestInterface.Tap("Show other");
        TestInterface.Turn(60);
        Assert.Null(ScreenLayers.Find("Show other"));
    }], content: "", beginning: PlanetPlayer.Beginning(won: 3));

    /// <summary>The line at the top speaks of the next size, and the reward is for the last one.</summary>
    [Fact]
    public void The_job_of_the_line_has_one_row_that_says_when_its_reward_comes() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(120);
        // Own is read afresh in each round, so finishing one reward brings up the next until the
        // goal is no longer a claim. The limit of 20 ends the loop even if a command should leave
        // the goal as it was.
        for (var i = 0; i < 20 && game.Get<GuidanceModel>().Own is { IsClaim: true } reward; i++) World.Default.Execute(new FinishQuestCommand(reward.Part)); // those come first
        TestInterface.Turn(60);
        World.Default.InitiateFlow(new OpenQuestReworkWindowFlow(Open: true), checkSingle: false).Forget();
        TestInterface.Turn(120);
        Assert.Null(ScreenLayers.Find("Show other"));
        // Builds the row of the first listed quest by itself, so that its state can be asked for
        // its texts directly instead of searching the screen for them.
        var row = new TestInterface(game.App, game.App.Container.Get).Show<QuestReworkItemState>(new QuestReworkItemWidget(0, QuestGuide.ListAll().First().QuestKey));
        Assert.Equal("Quest_Rocket_4_1", row.QuestKey);
        Assert.StartsWith("Grow in Underroot to 40%", row.Brief);
        Assert.All([row.Prize, row.Reward], static said => Assert.StartsWith("At the end: ", said));
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));

    /// <summary>It lies beyond the sea, so the boat comes first.</summary>
    [Fact]
    public void In_the_Lagoon_the_next_part_of_the_rocket_shows_the_way_home() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(120);
        World.Default.InitiateFlow(new OpenQuestReworkWindowFlow(Open: true), checkSingle: false).Forget();
        TestInterface.Turn(120);
        Assert.NotNull(ScreenLayers.Find("Rocket fins: Go to Frostcap"));
        TestInterface.Tap("Show next part");
        TestInterface.Turn(120);
        // The toast's title and the target of the guidance are compared together, so that the
        // words and the way shown cannot speak of different places.
        Assert.Equal(("Rocket: Go to Frostcap", "lagoon_boat"), (QuestReworkToastWidget.GlobalKey.Current!.Title, game.Get<GuidanceModel>().Target?.Key));
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")));

    /// <summary>Of a third one the player chooses how it pays. Its row stays where it was.</summary>
    [Fact]
    public void One_claim_takes_all_that_needs_no_choice_and_the_list_stays_open() => WholeGame.Play([static game =>
    {
        var (quests, gems, pages) = (game.Get<QuestsModel>(), game.Get<CurrenciesModel>().Get(CurrencyKeys.HardCurrency), game.App.FlowContext.RootNavigator);
        TestInterface.Turn(120);
        World.Default.InitiateFlow(new OpenQuestReworkWindowFlow(Open: true), checkSingle: false).Forget();
        TestInterface.Turn(60);
        // Found before the claim and compared at the end by its middle, with one unit of
        // tolerance. The two rows that are claimed must not pull this one up.
        var place = ScreenLayers.Find("Hand in 100 Mushrooms");
        TestInterface.Tap("Claim all");
        TestInterface.Turn(120);
        // All three are ready in Done, but Quest_14 lets him choose its pay, so one claim for all
        // has to leave it open.
        Assert.Equal((true, true, false), (quests.Get("Quest_1").IsFinished, quests.Get("Quest_2").IsFinished, quests.Get("Quest_14").IsFinished));
        TestInterface.Tap("Collect");
        TestInterface.Turn(400);
        // Two pages means that the list still lies over the first page: the page with the rewards
        // has gone again and has not taken the list with it.
        Assert.Equal((2, 5), (pages.Count, gems.Amount));
        Assert.NotNull(ScreenLayers.Find("Quests"));
        Assert.Equal(place!.Value.MidY, ScreenLayers.Find("Hand in 100 Mushrooms")!.Value.MidY, 1f);
    }], content: "", beginning: Done());

    /// <summary>Each had promised only its own part, so the page says how many they are.</summary>
    [Fact]
    public void One_tap_on_the_line_brings_all_that_is_done_on_one_page() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(300);
        // Both are taken before the tap. The list has to be copied, because the claim changes
        // which quests are ready, and the old count is what the number on the page is measured
        // against: with 12 done before and 15 after, it must say "3 quests done".
        var (before, ready) = (CountDone(), QuestGuide.ListReady().ToList());
        TestInterface.Tap("Claim");
        TestInterface.Turn(240);
        Assert.All(ready, static quest => Assert.True(quest.IsFinished));
        Assert.Equal(NavigatorRoutes.DropsMenu, game.App.FlowContext.RootNavigator.Top.Name);
        Assert.NotNull(ScreenLayers.Find($"{CountDone() - before} quests done"));

        int CountDone() => game.Get<QuestsModel>().AllValues.Count(static quest => quest.IsFinished);
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));

    /// <summary>In the card of the aim they are only pictures.</summary>
    [Fact]
    public void A_giant_whose_sky_comes_later_has_a_name_and_leads_to_the_skies() => WholeGame.Play([static _ =>
    {
        TestInterface.Turn(120);
        World.Default.InitiateFlow(new OpenQuestReworkWindowFlow(Open: true), checkSingle: false).Forget();
        TestInterface.Turn(120);
        Assert.NotNull(ScreenLayers.Find("Home Stars: Collector again"));
        TestInterface.Tap("Show part");
        TestInterface.Turn(120);
        Assert.NotNull(ScreenLayers.Find("Coming next"));
    }], content: "", beginning: new Beginning(KeptGame.Read("Evening 7")));

    /// <summary>It pays out nothing else instead.</summary>
    [Fact]
    public void Who_taps_to_choose_can_choose() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(120);
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build().TryFirst(out var player));
        // Puts him 14 units before the building by writing his position, with no walk in between.
        // Two turns then let the game notice where he is.
        player.Get<PositionComponent>().position = game.Get<ConstructionsModel>().Get("upgrades").Pos - 14 * System.Numerics.Vector3.UnitZ;
        TestInterface.Turn(2);
        var step = game.Get<GuidanceModel>().StepOf("Quest_14");
        // Makes sure of the ground for the test: only if he stands where the quest is handed in
        // does LeadTo have to open the page instead of showing a way.
        Assert.True(QuestGuide.IsWhereItIsHandedIn(step));
        QuestGuide.LeadTo(step);
        TestInterface.Turn(60);
        // Quest_1 is ready as well, so its staying unfinished shows that opening the page to
        // choose has claimed nothing on the side.
        Assert.Equal(("quests_menu_upgrades", false), (game.App.FlowContext.RootNavigator.Top.Name, game.Get<QuestsModel>().Get("Quest_1").IsFinished));
    }], content: "", beginning: Done());

    /// <summary>He has run past the nest, and is far away again, or even in another place.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_pays_more_for_a_film_is_handed_in_from_the_list_wherever_he_is(bool isInLagoon) => WholeGame.Play([static game =>
    {
        RoundWalk.Stand(new(45, 0, 60));
        TestInterface.Turn(120);
        World.Default.InitiateFlow(new OpenQuestReworkWindowFlow(Open: true), checkSingle: false).Forget();
        TestInterface.Turn(60);
        Assert.NotNull(ScreenLayers.Find("Hand in 100 Mushrooms"));
        TestInterface.Tap("Hand in 100 Mushrooms");
        // Two turns are enough for the row to open in its place, and the next lines look for both
        // offers there.
        TestInterface.Turn(2);
        Assert.NotNull(ScreenLayers.Find("+15 Gems, or 25 for a film"));
        Assert.NotNull(ScreenLayers.Find("+25<sprite name=HardCurrency>")); // no second page asks which
        TestInterface.Tap("Hand in");
        TestInterface.Turn(60);
        Assert.True(game.Get<QuestsModel>().Get("Quest_14").IsFinished);
    }], content: "", beginning: isInLagoon ? new Beginning(KeptGame.Read("Lagoon")).Owning(100, "Mushroom_1") : Done());

    /// <summary>Bronze counts once it is sold, and the den is paid with what he sells.</summary>
    [Theory]
    [InlineData("Metall1", 22, "Enough! Sell at: Castle")]
    [InlineData("Money", 100_000, "Sell at: Castle")]
    public void What_he_carries_is_sold_first(string currency, int carried, string said) => WholeGame.Play([game =>
    {
        RoundWalk.Stand(new(45, 0, 60));
        TestInterface.Turn(120);
        // Written to what the hero carries, not to the currencies at home, since the difference
        // between the two is what the row has to explain. The data is changed inside a transaction
        // that closes with this line.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<HeroesModel>().LocationPlayer.Data.Currencies[currency] = carried;
        World.Default.InitiateFlow(new OpenQuestReworkWindowFlow(Open: true), checkSingle: false).Forget();
        TestInterface.Turn(60);
        Assert.NotNull(ScreenLayers.Find(said));
        Assert.Null(ScreenLayers.Find("Done! Hand it in here: Your own rocket"));
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).After("Quest_Rocket_1_1").After("Quest_Rocket_1"));

    /// <summary>The rocket lies at home, but the snow base takes his Bronze, too, and "Show me" leads there.</summary>
    [Fact]
    public void The_land_of_what_is_sold_first_is_that_of_the_nearest_home() => WholeGame.Play([static game =>
    {
        RoundWalk.Stand(new(404, 0, -22));
        TestInterface.Turn(120);
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<HeroesModel>().LocationPlayer.Data.Currencies["Metall1"] = 22;
        var step = game.Get<GuidanceModel>().StepOf("Quest_Rocket_2_2");
        // The step leads to the snow base, while the quest itself has no other land to name from
        // here, so LandOf gives back an empty text.
        Assert.Equal((StepKind.Sell, "winter_base", ""), (step.Kind, step.Place?.Building, QuestGuide.LandOf("Quest_Rocket_2_2")));
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).After("Quest_Rocket_1_1").After("Quest_Rocket_1"));

    /// <summary>He leaves his new level for later, and the line speaks of something else.</summary>
    [Fact]
    public void The_reward_of_a_quest_is_seen_at_the_button_while_something_else_is_marked() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        // Clears away what else there is to collect first. Then the panel is not marked for this
        // quest, yet still has to report that a reward waits.
        TestInterface.CollectAll();
        var panel = QuestPanelWidget.GlobalKey.Current!;
        Assert.Equal((false, true), (panel.IsMarked, panel.HasQuestReward));
        // Searches anew after each command, since one finished quest can make another available.
        // It ends when none can be finished, or after 20.
        for (var i = 0; i < 20 && game.Get<QuestsModel>().GetAllAvailableQuests().Find(quest => game.Get<QuestGoalsModel>().Get(quest.QuestKey).CanFinish) is { } done; i++) World.Default.Execute(new FinishQuestCommand(done.QuestKey));
        // No turn passes between the last command and this question, so the panel has to answer
        // from the quests as they are now.
        Assert.False(panel.HasQuestReward);
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")).Owning(100, "Mushroom_1"));

    [Fact]
    public void Of_a_building_only_the_next_level_has_a_row() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(120);
        // Checks that there is something to hide: at least two quests about the raft are
        // available, and yet the list below may hold just one.
        Assert.InRange(game.Get<QuestsModel>().GetAllAvailableQuests().Count(IsOfRaft), 2, 9);
        Assert.Equal("Quest_Raft_First", Assert.Single(QuestGuide.ListAll(), IsOfRaft).QuestKey);

        // The pattern fits only a quest with exactly one goal, and that goal has to be the raft.
        // One that asks for the raft and something else is not counted.
        bool IsOfRaft(QuestModel quest) => game.Get<QuestGoalsModel>().Get(quest.QuestKey).Goals is [{ Key: "raft" }];
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")).Doing("Quest_Raft_First").Doing("Quest_35"));

    /// <summary>A fire is the first step to the nose, and also has a quest of its own.</summary>
    [Fact]
    public void What_comes_first_for_one_quest_and_is_all_of_another_stands_there_once() => WholeGame.Play([static game =>
    {
        const string Nose = "Quest_Rocket_4_1";
        RoundWalk.Stand(new(404, 0, -22));
        TestInterface.Turn(120);
        for (var i = 0; i < 20 && game.Get<GuidanceModel>().Own is { IsClaim: true } reward; i++) World.Default.Execute(new FinishQuestCommand(reward.Part)); // those come first
        World.Default.Execute(new QuestReworkTrackCommand(Nose, Track: true));
        TestInterface.Turn(5);
        // Finds the quest whose single goal has the same key as the step he is led to. That is the
        // double which the list must leave out while the nose is followed.
        var fire = game.Get<QuestsModel>().GetAllAvailableQuests().Find(quest => game.Get<QuestGoalsModel>().Get(quest.QuestKey).Goals is [var only] && only.Key == game.Get<GuidanceModel>().Own!.About)!;
        Assert.DoesNotContain(fire, QuestGuide.ListAll());
        // Once the fire itself is followed it has to come back, so the list depends on what is
        // tracked and does not drop the quest for good.
        World.Default.Execute(new QuestReworkTrackCommand(fire.QuestKey, Track: true));
        TestInterface.Turn(5);
        Assert.Contains(fire, QuestGuide.ListAll());
        var row = new TestInterface(game.App, game.App.Container.Get).Show<QuestReworkItemState>(new QuestReworkItemWidget(0, Nose));
        Assert.Equal(("Rocket nose: in Underroot", true, row.Later), (LocalizationService.Localize(row.Description), row.HasLater, row.Brief));
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")).With("winter_base", 2).After("Quest_Rocket_3_1").After("Quest_Rocket_3"));

    /// <summary>He has most of the next price, but many steps follow. List and page count them alike.</summary>
    [Fact]
    public void A_long_way_to_a_size_has_no_bar_that_looks_nearly_full() => WholeGame.Play([static game =>
    {
        var row = new TestInterface(game.App, game.App.Container.Get).Show<QuestReworkItemState>(new QuestReworkItemWidget(0, "Quest_Rocket_4_1"));
        // Share is above zero because he has part of the next price. With 13 steps to go that
        // would promise too much, so the row counts the steps and IsFilling stays false.
        Assert.Equal((true, "Step 1 of 13. Coming up: Open a new land", false), (game.Get<GuidanceModel>().StepOf(row.QuestKey).Share > 0, row.Later, row.IsFilling));
        Assert.StartsWith("Step 1 of 13: ", StepWording.StepsTo(row.QuestKey).First);
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")).After("Quest_Rocket_3_1").After("Quest_Rocket_3").Owning(100, "SnowFlake"));

    /// <summary>The last part of the rocket takes hours, and on the way there others pay.</summary>
    [Fact]
    public void Of_many_steps_the_list_says_what_the_next_ones_pay() => WholeGame.Play([static game =>
    {
        RoundWalk.Stand(new(404, 0, -22));
        TestInterface.Turn(120);
        var row = new TestInterface(game.App, game.App.Container.Get).Show<QuestReworkItemState>(new QuestReworkItemWidget(0, "Quest_Rocket_4_1"));
        // The prize speaks of what the next steps pay, and the reward below names what comes at
        // the end, on a line of its own.
        Assert.StartsWith("On the way: ", row.Prize);
        Assert.Contains("<sprite name=SnowFlake>", row.Prize, StringComparison.Ordinal);
        Assert.Contains("\nAt the end: ", row.Reward, StringComparison.Ordinal);
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")).With("winter_base", 2).After("Quest_Rocket_3_1").After("Quest_Rocket_3").Owning(100, "SnowFlake"));

    /// <summary>He has some of the price of the hall and of the den, and may spend it elsewhere.</summary>
    [Fact]
    public void The_bar_of_a_quest_shows_the_number_beside_it_and_never_what_is_saved_up() => WholeGame.Play([static game =>
    {
        var screen = new TestInterface(game.App, game.App.Container.Get);
        var (hall, den) = (Show("Quest_16"), Show("Quest_15"));
        Assert.True(game.Get<GuidanceModel>().StepOf(hall.QuestKey).Share > 0);
        // The hall has a bar, but at 0, although the step's Share is above zero from the Money he
        // owns. The den has no bar at all.
        Assert.Equal((true, 0f, false), (hall.IsFilling, hall.Progress, den.IsFilling));

        QuestReworkItemState Show(string quest) => screen.Show<QuestReworkItemState>(new QuestReworkItemWidget(0, quest));
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")).With("medal_shop", 0).Owning(100, "Money"));

    [Fact]
    public void The_film_that_answers_a_tap_waits_until_its_page_is_closed_and_he_could_have_gone_on() => WholeGame.Play([static game =>
    {
        TestInterface.KnowButtons();
        var moment = World.Default.System<RightMomentSystem>();
        TestInterface.Turn(200);
        World.Default.InitiateFlow(new OpenUpgradesFlow(), checkSingle: false).Forget();
        TestInterface.Turn(60);
        World.Default.System<CalmSystem>().Answer();
        TestInterface.Turn(200);
        // Even 200 turns after the answer the film has to wait, because the second page is still
        // open.
        Assert.Equal((2, false), (game.App.FlowContext.RootNavigator.Count, moment.MayShow));
        game.App.FlowContext.RootNavigator.PopToFirst();
        TestInterface.Turn(120);
        // Closing the page is not enough either. After 120 turns it still waits and after 210 it
        // may come, so the pause ends somewhere between the two.
        Assert.False(moment.MayShow);
        TestInterface.Turn(90);
        Assert.True(moment.MayShow);
    }], content: "");

    /// <summary>
    /// A beginning in which Quest_1, Quest_2 and Quest_14 are under way and can be handed in at
    /// once. The 100 mushrooms are for Quest_14, and the buildings are there for the others.
    /// </summary>
    static Beginning Done() => new Beginning().With("upgrades", 3).With("black_market", 1).With("spring", 1).With("garden", 1).After("Quest_0_1").Doing("Quest_1").Doing("Quest_2").Doing("Quest_14").Owning(100, "Mushroom_1");

    /// <summary>
    /// Finishes the quests in the data alone, without commands, so no rewards are paid and no pages
    /// come up. The flags for the animation and for having been seen are set as well, or the list
    /// would still have something to show for them.
    /// </summary>
    static void FinishAll(WholeGame game)
    {
        using var change = game.App.UserDataService.Root.BeginTransactionScope();
        foreach (var quest in game.Get<QuestsModel>().AllValues)
            quest.Data.QuestStarted.Value = quest.Data.QuestFinished.Value = quest.Data.QuestAnimationFinished.Value = quest.Data.SeenInUI.Value = true;
        // The followed quest is kept apart from the quest data, so it has to be told to let go of
        // one that is now finished.
        game.Get<FollowedQuest>().ForgetFinished();
    }
}
