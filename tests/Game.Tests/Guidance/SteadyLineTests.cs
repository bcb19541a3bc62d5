using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>The line at the top stays with its goal until that is reached.</summary>
public sealed class SteadyLineTests
{
    /// <summary>Meanwhile he buys the horn, gets rich, and comes by everything that he could pay.</summary>
    [Fact]
    public void Whoever_is_out_for_Magpies_is_called_to_no_price() => WholeGame.Play([static game =>
    {
        var (guidance, hero) = (game.Get<GuidanceModel>(), game.Get<HeroesModel>().LocationPlayer);
        TestInterface.Turn(60);
        for (var i = 0; i < 5; i++) World.Default.Execute(new PutCargoToHeroCommand(hero.Guid, "fog_magpie", default, null));
        Go(game, 200, 0);
        foreach (var (currency, amount) in new[] { (CurrencyKeys.Money, 2000), (CurrencyKeys.Money, 10000), ("SnowFlake", 900) })
        {
            using (game.App.UserDataService.Root.BeginTransactionScope())
            {
                game.Data.Upgrades.Lookup.GetOrCreate("First_Horn", out _).Lvl.Value = 1;
                game.Data.Currencies.Lookup.GetOrCreate(currency, out _).AddAmount(amount);
            }

            TestInterface.Turn(60);
            Assert.Equal(("Quest_Rocket_2_1", StepKind.Hunt), (guidance.Own!.Part, guidance.Own.Kind));
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("third/Steps")).With("bot_shop", 1).After("Quest_11")); // the first crab comes before everything

    /// <summary>He follows the rocket as a whole, and other parts of it live nearer.</summary>
    [Fact]
    public void What_he_has_got_for_the_rocket_comes_home_before_the_next_part() => WholeGame.Play([static game =>
    {
        var (guidance, hero) = (game.Get<GuidanceModel>(), game.Get<HeroesModel>().LocationPlayer);
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<FollowedQuest>().Suggest(guidance.Aim!);
        Go(game, 200, 0);
        for (var i = 0; i < 20 && guidance.Own is { IsClaim: true } reward; i++) // those come first
        {
            World.Default.Execute(new FinishQuestCommand(reward.Part));
            TestInterface.Turn(60);
        }

        Assert.Equal(("Quest_Rocket_2_0", StepKind.Hunt), (guidance.Own!.Part, guidance.Own.Kind));
        for (var i = 0; i < 3; i++) World.Default.Execute(new PutCargoToHeroCommand(hero.Guid, "lamp_magpie", default, null));
        foreach (var (east, north) in new[] { (200f, 0f), (150f, 0f), (80f, 100f) })
        {
            Go(game, east, north);
            Assert.Equal(("Quest_Rocket_2_0", StepKind.HandIn), (guidance.Own!.Part, guidance.Own.Kind));
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).With("bot_shop", 1).After("Quest_11")); // the first crab comes before everything

    /// <summary>He saves up for the raft, and has the little that an upgrade costs which would help him.</summary>
    [Fact]
    public void What_is_worth_buying_never_hides_the_goal() => WholeGame.Play([static game =>
    {
        var guidance = game.Get<GuidanceModel>();
        World.Default.Execute(new QuestReworkTrackCommand("Quest_Stars_Raft", Track: true));
        Go(game, -30, 30);
        Assert.Equal((false, "raft"), (guidance.Own!.IsToEarnFaster, guidance.Own.About));
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")).With("raft", 5).Owning(100, "Pearl").After("Quest_Raft_First").After("Quest_35"));

    /// <summary>The quest wants its last level, and the line names each on the way there.</summary>
    [Fact]
    public void Each_level_on_the_way_to_the_last_says_that_it_is_done() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        World.Default.Execute(new QuestReworkTrackCommand("Quest_Raft_Pearl", Track: true));
        for (var level = 8; level < 10; level++)
        {
            TestInterface.Turn(300);
            World.Default.Execute(new UpgradeConstructionCommand("raft", 1));
            TestInterface.Turn(5);
            Assert.Equal(($"Raft to level {level}", "done"), (QuestReworkToastWidget.GlobalKey.Current!.Title, QuestReworkToastWidget.GlobalKey.Current.Icon));
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")).With("raft", 7).Owning(1_000_000, "Pearl").After("Quest_Raft_First").After("Quest_35").After("Quest_Stars_Raft").After("Quest_Lagoon_Upgrades"));

    /// <summary>A film could pay more for it, so the line doesn't offer its reward.</summary>
    [Fact]
    public void A_harvest_that_is_done_by_the_way_is_told() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(300);
        var line = QuestReworkToastWidget.GlobalKey.Current!;
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Get("Mushroom_1").AddAmount(1);
        TestInterface.Turn(10);
        Assert.Equal(("Done: Harvest 100 Mushrooms", "done"), (line.Title, line.Icon));
        TestInterface.Turn(240);
        Assert.NotEqual("Done: Harvest 100 Mushrooms", line.Title);
    }], content: "", beginning: new Beginning().With("upgrades", 9).With("garden", 1).After("Quest_0_1").After("Quest_1").Owning(99, "Mushroom_1").Doing("Quest_14"));

    /// <summary>He buys both before he has read of the first, and is out for neither.</summary>
    [Fact]
    public void Successes_are_read_one_after_the_other() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        World.Default.Execute(new QuestReworkTrackCommand("Quest_Lagoon_Upgrades", Track: true));
        TestInterface.Turn(300);
        foreach (var building in new[] { "raft", "oyster_bed" }) World.Default.Execute(new UpgradeConstructionCommand(building, 1));
        foreach (var done in new[] { "Raft to level 6", "Build the oyster bed" })
        {
            TestInterface.Turn(60);
            Assert.Equal(done, QuestReworkToastWidget.GlobalKey.Current!.Title, ignoreCase: true);
            TestInterface.Turn(100);
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")).With("raft", 5).With("oyster_bed", 0).Owning(1_000_000, "Pearl").After("Quest_Raft_First").After("Quest_35"));

    /// <summary>He stands at the raft, and the level is also the last of three upgrades that a quest wants. What he has bought has a tick first, and below it stands what comes next. Nothing is to be tapped for it, as he can pay the next level.</summary>
    [Theory]
    [InlineData(4, "Then: Raft to level 5")]
    [InlineData(4, "Then: 3 upgrades", "Quest_Lagoon_Upgrades")] // he is out for something else
    [InlineData(6, "Then: Raft to level 7")]
    public void A_level_is_done_before_the_reward_that_it_brings(int level, string next, string goal = "Quest_Raft_Pearl") => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        World.Default.Execute(new StartQuestCommand("Quest_Lagoon_Upgrades"));
        World.Default.Execute(new QuestReworkTrackCommand(goal, Track: true));
        var raft = game.Get<ConstructionsModel>().Get("raft").Pos;
        Go(game, raft.X, raft.Z);
        TestInterface.Turn(300);
        World.Default.Execute(new UpgradeConstructionCommand("raft", 1));
        TestInterface.Turn(5);
        var line = QuestReworkToastWidget.GlobalKey.Current!;
        Assert.Equal(($"Raft to level {level}", "done", next, false), (line.Title, line.Icon, line.Detail, line.QuestIsDone));
        TestInterface.Turn(240);
        Assert.False(line.CanTake);
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")).With("raft", level - 1).Owning(1_000_000, "Pearl").After("Quest_Raft_First").After("Quest_35"));

    /// <summary>In the snow one price follows the other. Before he reads the next one he reads what he has got for this one.</summary>
    [Fact]
    public void Between_two_prices_stands_what_the_first_has_brought() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        Go(game, 463, 0);
        TestInterface.Turn(300);
        World.Default.Execute(new UpgradeConstructionCommand("campfire_1", 1));
        TestInterface.Turn(30);
        var line = QuestReworkToastWidget.GlobalKey.Current!;
        Assert.Equal(("Light the west fire", "done", "Flurries pay more now"), (line.Title, line.Icon, line.Detail));
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")).With("winter_base", 2).Owning(1300, "SnowFlake").After("Quest_28").After("Quest_Rocket_3_1").After("Quest_Rocket_3"));

    /// <summary>Grumble's Bronze completes the frame. Whoever is out for the portholes keeps that line, and hears of it once.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Nobody_has_a_part_of_the_rocket_without_knowing(bool isChosen) => WholeGame.Play([game =>
    {
        var (guidance, told) = (game.Get<GuidanceModel>(), 0);
        TestInterface.Turn(60);
        World.Default.Execute(new QuestReworkTrackCommand("Quest_Rocket_2_1", Track: true, IsAutoTrack: !isChosen));
        World.Default.Events<UINotificationMessageEventData>().Subscribe(game.Lifetime, said =>
        {
            foreach (var message in said)
                if (message.messageKey == UiConstants.Messages.PART_TO_SELL) told++;
        });
        World.Default.Execute(new PutCargoToHeroCommand(game.Get<HeroesModel>().LocationPlayer.Guid, "grumble", default, null));
        TestInterface.Turn(180);
        Assert.Equal(("Quest_Rocket_2_1", 1), (guidance.Own!.Part, told));
    }], content: "", beginning: new Beginning(KeptGame.Read("third/Steps")).With("bot_shop", 1).After("Quest_11")); // the first crab comes before everything

    /// <summary>He has just read that the laboratory is new, and the next size takes long. With that he goes on, also once he can pay for that size. Only when it is ready he takes it first.</summary>
    [Fact]
    public void Who_has_grown_is_led_to_what_he_can_build_now() => WholeGame.Play([static game =>
    {
        var (guidance, cocoon) = (game.Get<GuidanceModel>(), game.Get<ConstructionsModel>().Get("cocoon"));
        Go(game, cocoon.Pos.X, cocoon.Pos.Z + cocoon.Radius);
        Grow(2);
        Assert.False(guidance.Own!.Quest is "Quest_32" or "Quest_33", $"{guidance.Own}");
        Grow(3);
        Assert.True(guidance.Own is { Quest: "Quest_32", IsNew: true }, $"{guidance.Own}");
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Lookup.GetOrCreate("CaveMoney", out _).AddAmount(6000);
        TestInterface.Turn(60);
        Assert.True(guidance.Own is { Quest: "Quest_32", IsNew: true }, $"{guidance.Own}");
        World.Default.Execute(new RestartConstructionProgressCommand("cocoon", "cocoon"));
        TestInterface.Turn(60);
        Assert.True(guidance.Own is { Quest: "Quest_32", IsNew: true }, $"{guidance.Own}");
        World.Default.Execute(new SkipConstructionProgressCommand("cocoon"));
        TestInterface.Turn(60);
        Assert.Equal(("cocoon", StepTexts.READY), (guidance.Own!.About, guidance.Own.Hint.Key));
        World.Default.Execute(new FinishEvolutionCommand("cocoon"));
        TestInterface.Turn(60);
        Assert.True(guidance.Own is { IsNew: true }, $"{guidance.Own}");

        void Grow(int level)
        {
            using (game.App.UserDataService.Root.BeginTransactionScope()) cocoon.Data.Lvl.Value = level;
            TestInterface.Turn(60);
            for (var i = 0; i < 20 && guidance.Own is { IsClaim: true } reward; i++) // those come first
            {
                World.Default.Execute(new FinishQuestCommand(reward.Part));
                TestInterface.Turn(5);
            }
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cave_market", 2).With(static data => data.Currencies.Lookup.GetOrCreate("CaveBlackElixir", out _).Amount.Value = 1000));

    /// <summary>Meanwhile the game has led him to the market.</summary>
    [Fact]
    public void Who_has_waited_to_grow_is_called_as_soon_as_he_can() => WholeGame.Play([static game =>
    {
        var (guidance, cocoon) = (game.Get<GuidanceModel>(), game.Get<ConstructionsModel>().Get("cocoon"));
        Go(game, cocoon.Pos.X, cocoon.Pos.Z + 60);
        TestInterface.CollectAll();
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<CurrenciesModel>().Get("CaveMoney").Data.Amount.Value = 6000; // it costs all of that
        World.Default.Execute(new RestartConstructionProgressCommand("cocoon", "cocoon"));
        World.Default.Execute(new QuestReworkTrackCommand("Quest_Zone3_1_1", Track: true, IsAutoTrack: true));
        TestInterface.Turn(60);
        Assert.Equal("Quest_Zone3_1_1", guidance.Own!.Quest);
        World.Default.Execute(new SkipConstructionProgressCommand("cocoon"));
        TestInterface.Turn(60);
        Assert.Equal(("cocoon", StepTexts.READY), (guidance.Own!.About, guidance.Own.Hint.Key));
    }], content: "", beginning: Enumerable.Range(1, 41).Aggregate(new Beginning(KeptGame.Read("Underroot")), static (beginning, quest) => beginning.After($"Quest_{quest}")).With("cocoon", 3).With("cave_market", 1));

    /// <summary>Wherever he stands, in whatever state: the game may choose another goal, but never comes back to one that it has just left.</summary>
    [Theory]
    [InlineData("third/Minute12")]
    [InlineData("Steps")]
    [InlineData("third/Steps")]
    [InlineData("Frostcap")]
    [InlineData("third/Frostcap")]
    [InlineData("Underroot")]
    public void The_line_never_returns_to_a_goal_that_it_has_just_left(string kept) => WholeGame.Play([game =>
    {
        var (followed, ways) = (game.Get<FollowedQuest>(), game.Get<Ways>());
        TestInterface.Turn(60);
        foreach (var land in new[] { "", Lands.Steps })
            foreach (var (east, north) in new[] { (-40f, 0f), (60f, 160f), (-6f, 178f), (130f, 0f), (200f, 0f), (240f, 20f), (400f, 60f) })
            {
                Go(game, east, north);
                if (land.Length > 0) ways.Land = land; // he has come from there, and home doesn't count for a land of its own
                var (seen, last) = (new List<string>(), "");
                for (var frame = 0; frame < 90; frame++)
                {
                    TestInterface.Turn(1);
                    var quest = followed.Quest?.QuestKey ?? "";
                    if (quest != last) seen.Add(last = quest);
                }

                Assert.True(seen.Distinct().Count() == seen.Count, $"At {east} {north}: {string.Join(", ", seen)}");
            }
    }], content: "", beginning: new Beginning(KeptGame.Read(kept)));

    /// <summary>What comes first for the rocket is the same in the Lagoon and at home, though one doesn't see the island's gates from there. And whoever takes the boat for his goal still has it when he lands.</summary>
    [Theory]
    [InlineData("Lagoon")]
    [InlineData("Frostcap")]
    public void A_quest_names_the_same_step_in_all_places(string kept) => WholeGame.Play([static game =>
    {
        var (guidance, quests, followed) = (game.Get<GuidanceModel>(), game.Get<QuestsModel>(), game.Get<FollowedQuest>());
        var asked = quests.AllValues.FindAll(static quest => quest is { IsFinished: false, Location: "Main" } && (quest.IsMainQuest || quest.QuestGoalKey is { Length: > 0 })).Take(8).ToList();
        Travel("Lagoon");
        var there = asked.ConvertAll(Ask);
        using (game.App.UserDataService.Root.BeginTransactionScope())
            foreach (var quest in quests.AllValues.FindAll(static quest => quest.Location == "Lagoon"))
            {
                quest.Data.QuestStarted.Value = quest.Data.QuestFinished.Value = true;
                followed.End(followed.Quest ?? quest);
            }

        TestInterface.Turn(60);
        for (var i = 0; i < 20 && guidance.Own is { IsClaim: true } done; i++)
        {
            World.Default.Execute(new FinishQuestCommand(done.Part));
            TestInterface.Turn(5);
        }

        var before = followed.Quest?.QuestKey;
        Travel("Main");
        Assert.Equal(there, asked.ConvertAll(Ask));
        Assert.Equal("Quest_Rocket_Main", before); // nothing is left there
        Assert.True(before == followed.Quest?.QuestKey, $"{before} becomes {guidance.Own} {game.Get<IWays>().Land}");

        string Ask(QuestModel quest) => guidance.StepOf(quest.QuestKey) is var step ? $"{quest.QuestKey}: {step.Before?.Key} {step.About}" : "";

        static void Travel(string place)
        {
            World.Default.Execute(new RequestLocationChangeCommand(place));
            TestInterface.Turn(360);
        }
    }], content: "", beginning: new Beginning(KeptGame.Read(kept)));

    /// <summary>The rocket's next part opens only with that reward. The wardrobe is cheap and near, but he would be called back from there.</summary>
    [Fact]
    public void While_the_reward_for_a_part_waits_no_arrow_leads_elsewhere() => WholeGame.Play([static game =>
    {
        var (guidance, followed, quests) = (game.Get<GuidanceModel>(), game.Get<FollowedQuest>(), game.Get<QuestsModel>());
        World.Default.Execute(new ShowMinigameTutorialCommand()); // or his first flight would come next
        World.Default.Execute(new RequestLocationChangeCommand("Main"));
        TestInterface.Turn(360);
        using (game.App.UserDataService.Root.BeginTransactionScope())
        {
            foreach (var quest in new[] { "Quest_Rocket_1_1", "Quest_Rocket_1", "Quest_Rocket_2_0", "Quest_Rocket_2_1", "Quest_Rocket_2" }) quests.Get(quest).Data.QuestStarted.Value = quests.Get(quest).Data.QuestFinished.Value = true;
            game.Data.Constructions.Lookup.GetOrCreate("winter_base", out _).Lvl.Value = 2;
            game.Data.Currencies.Get("RocketPart_3").AddAmount(10);
            followed.Suggest(quests.Get("Quest_Rocket_3_1"));
        }

        Go(game, 60, 150);
        World.Default.Execute(new FinishQuestCommand("Quest_Rocket_3_1"));
        TestInterface.Turn(120);
        Assert.Equal(("Quest_Rocket_3", true, null), (guidance.Next!.Quest, guidance.Next.IsClaim, guidance.Target));
        World.Default.Execute(new FinishQuestCommand("Quest_Rocket_3"));
        TestInterface.Turn(120);
        Assert.Equal("Quest_Rocket_4_1", followed.Quest?.QuestKey);
        Assert.NotNull(guidance.Target);
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")));

    static void Go(WholeGame game, float east, float north)
    {
        var hero = game.Get<HeroesModel>().LocationPlayer;
        World.Default.System<TeleportSystem>().TeleportHero("", hero.Guid, new Vector3(east, 0, north), ref hero.entity);
        TestInterface.Turn(60);
    }

    /// <summary>Whoever hunts some stays with them for a minute, but not if he has just lit the fire that brings Twirlers, which pay more.</summary>
    [Fact]
    public void A_herd_that_has_just_come_and_pays_more_is_named_at_once() => WholeGame.Play([static game =>
    {
        var finder = game.Get<PreyFinder>();
        RoundWalk.Stand(game.Get<ConstructionsModel>().Get("campfire_2").Pos - new Vector3(17, 0, 3));
        TestInterface.Turn(60);
        Assert.Equal("skidders", finder.FindBest("quest", "SnowFlake", 1500).Ring?.Key);
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Constructions.Lookup["campfire_2"].Lvl.Value = 1;
        TestInterface.Turn(60);
        Assert.Equal("twirlers", finder.FindBest("quest", "SnowFlake", 1500).Ring?.Key);
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")).With(static data => data.Units.Lookup.GetOrCreate("skidder", out _).CaughtOnce.Value = true));
}
