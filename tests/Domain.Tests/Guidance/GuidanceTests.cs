/*
 * Checks which step the guidance names for a player in a given state, and where it leads him. A
 * test builds a GuidedGame, brings it into a state with Give, Finish and Write, starts and tracks
 * quests through commands, and reads Guidance.Next, Own, Target or StepOf. Where the choice among
 * quests matters, Think runs ThinkCommand until HasToThink is false, so it has to come after the
 * changes and before the assertion. Position, news, fear, fights and carriers are set on
 * game.Ways, as nothing else here would report them.
 */
using System.Numerics;

namespace Grellix.Domain.Tests;

/// <summary>What the line at the top says in which situation, without a world.</summary>
public sealed class GuidanceTests
{
    /// <summary>What the player has, what he follows, and what he is told: in what way, for what, and where.</summary>
    public static readonly TheoryData<string, string, StepKind, string, string> Situations = new()
    {
        { "upgrades 2", "Quest_0_1", StepKind.HandIn, "Quest_0_1", "" },
        { "owns 5 RocketPart_1", "Quest_Rocket_1_1", StepKind.HandIn, "Quest_Rocket_1_1", "" }, // the rocket has them
        { "carries 5 RocketPart_1", "Quest_Rocket_1_1", StepKind.HandIn, "Quest_Rocket_1_1", "Quester_Rocket_Main" },
        { "owns 10 Money", "Quest_0_1", StepKind.Pay, "upgrades", "upgrades" },
        { "carries 10 Money", "Quest_0_1", StepKind.Sell, "upgrades", "upgrades" },
        { "", "Quest_0_1", StepKind.Earn, "upgrades", "hopper" },
        { "snow, pad, carries 5 Metall1", "Quest_Rocket_2_2", StepKind.Sell, "Quester_Rocket_Main", "upgrades" }, // nobody takes it at the rocket as long as he carries it
        { "upgrades 5, black_market 1, owns 900 Money, owns 50 Caviar", "Quest_4", StepKind.Buy, "Capacity", "" },
        { "upgrades 5, black_market 1, burrow 1, owns 50 Caviar", "Quest_4", StepKind.Earn, "HP", "puffer" }, // the cheapest
        { "", "Quest_Rocket_1_1", StepKind.Hunt, "RocketPart_1", "magpie" },
        { "upgrades 9, spring 5, pond 1, burrow 1, waits 9 hours", "Quest_6", StepKind.Collect, "burrow", "pond" },
        { "east, garden 1", "Quest_14", StepKind.Earn, "Mushroom_1", "buttoncap" },

        { "upgrades 4, burrow 1, HP 1, owns 100 Money, carries 55 Money", "Quest_12", StepKind.Earn, "HP", "hopper" }, // it costs 156, and the nearest bring so little
        { "upgrades 4, burrow 1, HP 1, owns 100 Money, carries 56 Money", "Quest_12", StepKind.Sell, "HP", "upgrades" },

        // What is closed is a step, too.
        { "upgrades 2, owns 100 Money", "Quest_2", StepKind.Pay, "upgrades", "upgrades" },
        { "owns 10 Money", "Quest_5", StepKind.Pay, "upgrades", "upgrades" },
        { "", "Quest_Rocket_4_1", StepKind.Earn, "upgrades", "hopper" }, // the fins, the cockpit, the engine, the pier

        // Something else comes first.
        { "hurt, in peril, owns 10 Money", "Quest_0_1", StepKind.Rest, "", "" },
        { "hurt, owns 10 Money", "Quest_0_1", StepKind.Pay, "upgrades", "upgrades" }, // nobody hurts it any more
        { "grown, owns 10 Money", "Quest_0_1", StepKind.Pay, "upgrades", "upgrades" }, // the star shows a new level itself
        { "snow, beside campfire_1, frozen 65", "Quest_21", StepKind.Warm, "winter_base", "winter_base" }, // nobody has lit the fire
        { "snow, beside campfire_1, frozen 65, campfire_1 1", "Quest_21", StepKind.Warm, "campfire_1", "campfire_1" },
        { "snow, beside campfire_1, frozen 65, winter_base 2", "Quest_28", StepKind.Warm, "winter_base", "winter_base" }, // its reward can be taken anywhere
        { "snow, beside campfire_1, frozen 65, owns 100000 SnowFlake", "Quest_21", StepKind.Pay, "campfire_1", "campfire_1" }, // for that he needs no warm arms
        { "snow, beside campfire_1, frozen 45", "Quest_21", StepKind.Earn, "campfire_1", "big_skidder" }, // his arms still catch somebody
        { "full, owns 10 Money", "Quest_5", StepKind.Unload, "upgrades", "upgrades" },
        { "treasure, carries 1 Event_MeteorShower", "Quest_5", StepKind.Unload, "upgrades", "upgrades" },
        { "full", "Quest_Rocket_1_1", StepKind.Hunt, "RocketPart_1", "magpie" }, // what they carry still has room
        { "full, upgrades 2", "Quest_0_1", StepKind.HandIn, "Quest_0_1", "" },
        { "full, carries 5 RocketPart_1", "Quest_Rocket_1_1", StepKind.Unload, "upgrades", "upgrades" }, // the nest is nearer than the rocket
        { "full, carries 5 RocketPart_1, beside Quester_Rocket_Main", "Quest_Rocket_1_1", StepKind.HandIn, "Quest_Rocket_1_1", "Quester_Rocket_Main" },
        { "full, carries 5 RocketPart_1, at 44 78", "Quest_Rocket_1_1", StepKind.HandIn, "Quest_Rocket_1_1", "Quester_Rocket_Main" }, // the pier is a few steps away, and the nest hardly nearer
        { "carries 1 Event_MinigameTicket, pad, beside launch_pad", "Quest_0_1", StepKind.Deliver, "launch_pad", "launch_pad" },
        { "carries 1 Event_MinigameTicket, pad", "Quest_0_1", StepKind.Earn, "upgrades", "hopper" }, // it is far away
    };

    /// <summary>
    /// Rows often come in pairs that differ in one thing. At a price of 156 with 100 Money owned,
    /// 55 carried leave 1 missing, so he goes on earning, while 56 are enough and he is sent to
    /// sell. An empty target means that the step leads to no place.
    /// </summary>
    [Theory, MemberData(nameof(Situations))]
    public void It_says_what_can_be_done_now(string has, string quest, StepKind kind, string about, string target)
    {
        using var game = new GuidedGame();
        if (quest == "Quest_Rocket_1_1") Finish(game, "Quest_5"); // it has laid the pier
        // The phrases are applied from left to right, and some read what earlier ones have left:
        // "hurt" takes a quarter of the health and "full" the cargo size that the hero has at that
        // moment.
        foreach (var thing in has.Split(", ", StringSplitOptions.RemoveEmptyEntries)) Give(game, thing);
        game.Execute(new StartQuestCommand(quest));
        game.Execute(new QuestReworkTrackCommand(quest, Track: true));
        var step = game.Guidance.Next!;
        // Target is null for a step that can be done anywhere, such as claiming a reward. It
        // becomes the empty string here, to match the table.
        Assert.Equal((kind, about, target), (step.Kind, step.About, game.Guidance.Target?.Key ?? ""));
        Assert.False(step.Share >= 1); // a full bar says that it is done
    }

    /// <summary>He has the money for the next one all the time.</summary>
    [Fact]
    public void Levels_of_the_raft_count_among_the_upgrades_of_the_Lagoon_and_its_bar_counts_them()
    {
        using var game = new GuidedGame();
        game.Write(static data => data.CurrentLocation.Value = "Lagoon");
        game.Add("Pearl", 1000);
        Finish(game, "Quest_Raft_First");
        // Three levels fill the bar. The raft counts from its fourth level on, which gives 1/3,
        // and the first level of Lagoon_Speed adds another third. Levels 2 and 3 of the raft leave
        // the bar at 0.
        foreach (var (raft, speed, share) in ((int, int, float)[])[(2, 0, 0), (3, 0, 0), (4, 0, 1 / 3f), (4, 1, 2 / 3f)])
        {
            // GetOrCreate is used since a new game may have no entry yet for the raft or the
            // upgrade. Both levels are set in one Write, so the guidance sees no state between
            // them.
            game.Write(data => (data.Constructions.Lookup.GetOrCreate("raft", out _).Lvl.Value, data.Upgrades.Lookup.GetOrCreate("Lagoon_Speed", out _).Lvl.Value) = (raft, speed));
            Assert.Equal(share, game.Get<QuestGoalsModel>().Get("Quest_Lagoon_Upgrades").Progress, 3);
            // At raft level 2 only the progress is checked. From level 3 on the step has to be a
            // purchase, too, and its bar has to show the same share as the quest's own progress.
            if (raft > 2) Assert.Equal((StepKind.Buy, share), (game.Guidance.StepOf("Quest_Lagoon_Upgrades").Kind, game.Guidance.StepOf("Quest_Lagoon_Upgrades").Share));
        }
    }

    [Fact]
    public void Whoever_saves_up_first_takes_what_a_quest_pays_that_is_done()
    {
        using var game = new GuidedGame();
        game.Write(static data => (data.CurrentLocation.Value, data.ZoneLevels.Lookup.GetOrCreate("lagoon_croakers", out _).IsUnlocked.Value) = ("Lagoon", true));
        game.Build("raft", 3);
        foreach (var quest in (string[])["Quest_Rocket_2", "Quest_Raft_First"]) Finish(game, quest); // the boat waits
        game.Execute(new QuestReworkTrackCommand("Quest_35", Track: true));
        Assert.Equal((StepKind.Earn, "Pearl"), (game.Guidance.Next!.Kind, game.Guidance.Next.Currency));
        // Quest_Croakers is started but not tracked. Quest_35 stays the tracked one and gives way
        // only while the 20 Lily_Pad are there to be handed in. Once the other quest is finished,
        // saving for Quest_35 goes on without a new command.
        game.Execute(new StartQuestCommand("Quest_Croakers"));
        game.Add("Lily_Pad", 20);
        Assert.Equal((StepKind.HandIn, "Quest_Croakers"), (game.Guidance.Next.Kind, game.Guidance.Next.Quest));
        Finish(game, "Quest_Croakers");
        Assert.Equal((StepKind.Earn, "Quest_35"), (game.Guidance.Next.Kind, game.Guidance.Next.Quest));
    }

    /// <summary>Health costs 50. He saves up for it with others, but not for long.</summary>
    [Theory]
    [InlineData(60, 0, StepKind.Buy, "Lagoon_Health")]
    [InlineData(40, 0, StepKind.Earn, "Lagoon_Health")]
    [InlineData(60, 9, StepKind.Hunt, "Lily_Pad")]
    public void Whoever_was_driven_off_by_those_whom_a_quest_wants_gets_stronger_first(int pearls, int health, StepKind kind, string about)
    {
        using var game = new GuidedGame();
        // All quests are finished first and Quest_Croakers alone is opened again below, so that no
        // other goal can take its place in the answers.
        FinishAll(game);
        Give(game, "raft 7");
        game.Write(data =>
        {
            (data.CurrentLocation.Value, data.ZoneLevels.Lookup.GetOrCreate("lagoon_croakers", out _).IsUnlocked.Value) = ("Lagoon", true);
            data.Upgrades.Lookup.GetOrCreate("Lagoon_Health", out _).Lvl.Value = health;
            // FinishAll has marked it as finished. It has to be opened again before
            // StartQuestCommand, or there would be nothing left to follow.
            data.Quests.Get("Quest_Croakers").QuestFinished.Value = false;
            var owned = game.Get<CurrenciesModel>().Get("Pearl").Data;
            (owned.Amount.Value, owned.TotalCollected.Value) = (pearls, 5000);
        });
        (game.Ways.Here, game.Ways.Turned) = (game.Get<ConstructionsModel>().Get("raft").Pos, "Lagoon");
        game.Execute(new SetHeroHealthCommand(game.Get<HeroesModel>().LocationPlayer.Guid));
        game.Execute(new StartQuestCommand("Quest_Croakers"));
        game.Execute(new QuestReworkTrackCommand("Quest_Croakers", Track: true));
        // This is the starting point: without fear the quest simply leads to the croakers. All
        // later differences come from Ways.Feared alone.
        Assert.Equal((StepKind.Hunt, "croaker"), (game.Guidance.Next!.Kind, game.Guidance.Next.Place?.Unit));
        game.Ways.Feared = "croaker";
        // With 60 Pearls the health upgrade for 50 can be bought at once; with 40 he has to earn
        // the rest first. With health at level 9 already, he goes on hunting for the Lily_Pad.
        Assert.Equal((kind, about), (game.Guidance.Next.Kind, game.Guidance.Next.About));
        // While he earns, he may be sent to anybody but the croakers. In the other two cases the
        // comparison is with the empty string: a hunt has to name some animal, and a purchase
        // without a place passes, as null differs from the empty string.
        Assert.NotEqual(kind == StepKind.Earn ? "croaker" : "", game.Guidance.Next.Place?.Unit);
        Assert.Equal(game.Guidance.Next, game.Guidance.StepOf("Quest_Croakers")); // the list says the same
        game.Ways.Feared = "";
        // The fear isn't remembered by the guidance. As soon as it is gone, the hunt is back,
        // though he may have bought nothing.
        Assert.Equal(StepKind.Hunt, game.Guidance.Next.Kind);
    }

    /// <summary>Whatever the tables ask for.</summary>
    [Fact]
    public void Each_mission_that_is_done_somewhere_leads_there()
    {
        using var game = new GuidedGame();
        // This opens places in all the lands, so that a mission without a place is one for which
        // the guidance finds none, and not one whose building is still missing.
        foreach (var thing in (string[])["upgrades 20", "east", "garden 1", "pond 1", "black_market 1", "bot_shop 1", "winter_base 3", "cocoon 4"]) Give(game, thing);
        // Logging in, watching a video and the evolving goal are left out, as they are done at no
        // place. Of the others, a step is lost if its kind is None, or if it has no place;
        // purchases are excused from the second rule.
        var lost = from def in game.Get<LookupCollection<DailyMissionTasksDef>>().Items
                   where def.taskGoal is not (TaskGoal.DAILY_LOGIN or TaskGoal.WATCH_RV or TaskGoal.EVOLVE_ZENTHAR)
                   let step = game.Guidance.StepOf(game.Get<DailyMissionTasksModels>().Get(def.key))
                   where step.Kind == StepKind.None || (step.Place is null && step.Kind != StepKind.Buy)
                   select $"{def.key}: {step}";
        // The lost ones are joined into one text and compared with the empty string, so a failure
        // lists each key together with its step and doesn't stop at the first.
        Assert.Equal("", string.Join("\n", lost));
    }

    /// <summary>But what counts anywhere.</summary>
    [Fact]
    public void Each_task_of_the_ranks_leads_to_where_it_is_done()
    {
        using var game = new GuidedGame();
        foreach (var thing in (string[])["upgrades 20", "east", "garden 1", "pond 1", "black_market 1", "bot_shop 1", "winter_base 3", "cocoon 4"]) Give(game, thing);
        // The same rule as for the daily missions, applied to the ranks through StepFinder. Ranks
        // without task keys have nothing to lead to and are skipped.
        var lost = from task in game.Get<AscendsModel>().AllValues
                   where task.TaskKeys.Length > 0
                   let step = game.Get<StepFinder>().Of(task)
                   where step.Kind == StepKind.None || (step.Place is null && step.Kind != StepKind.Buy)
                   select $"{task.Key}: {step}";
        Assert.Equal("", string.Join("\n", lost));
    }

    /// <summary>What the pond has produced doesn't count for it.</summary>
    [Fact]
    public void Who_is_to_catch_Caviar_himself_is_led_to_prey_though_the_pond_is_full()
    {
        using var game = new GuidedGame();
        // The pond has to stand before the nine hours pass, or it would have produced nothing and
        // the first half of the check would fail.
        foreach (var thing in (string[])["upgrades 5", "pond 1", "waits 9 hours"]) Give(game, thing);
        // The mission is looked up by what it asks for and not by its key, so it may be renamed in
        // the tables. First throws if no mission asks for Caviar.
        var mission = game.Get<LookupCollection<DailyMissionTasksDef>>().Items.First(static def => def is { taskGoal: TaskGoal.COLLECT_CURRENCY, currencyKey: "Caviar" });
        // The same currency gives two answers. Whoever just needs Caviar is sent to the full pond,
        // but the mission counts what he catches himself, so its place has to name an animal.
        Assert.Equal(("pond", true), (game.Guidance.StepTo("Caviar").Place?.Key, game.Guidance.StepOf(game.Get<DailyMissionTasksModels>().Get(mission.key)).Place?.Unit.Length > 0));
    }

    /// <summary>It makes 150 an hour, and holds 1,200.</summary>
    [Theory]
    [InlineData(1, 0, "scamp")]
    [InlineData(1, 500, "scamp")]
    [InlineData(1, 100, "pond")]
    [InlineData(5, 0, "pond")]
    public void A_pond_is_named_only_for_what_it_holds(int hours, double missing, string place)
    {
        // After one hour the pond holds 150. That covers a need of 100 but not one of 500, for
        // which he is sent to the scamps. Without a stated need, 150 is too little to be worth
        // naming, while the 750 of five hours are enough.
        using var game = new GuidedGame();
        foreach (var thing in new[] { "upgrades 9", "burrow 1", "pond 1", $"waits {hours} hours" }) Give(game, thing);
        Assert.Equal(place, game.Guidance.StepTo(CurrencyKeys.Caviar, missing).Place?.Key);
    }

    /// <summary>Once they run, more Snowflakes would help nobody.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Whoever_has_Snowflakes_and_misses_Ice_cubes_is_led_to_the_ice_works(bool areRunning)
    {
        using var game = new GuidedGame();
        // He owns 86 Ice cubes and the step below is asked for 14 more, which makes 100. The
        // Snowflakes are plenty, so the way to the cubes isn't to collect more of those.
        foreach (var thing in new[] { "snow", "winter_base 4", "ice_works 1", "beside winter_base", "owns 5000 SnowFlake", "owns 86 WinterGem_1" }) Give(game, thing);
        if (areRunning) game.Execute(new StartMineCommand("ice_works"));
        var step = game.Guidance.StepTo("WinterGem_1", 14);
        // The answer is the same whether the works are running or not. The step keeps the currency
        // and the number that were asked for, and doesn't turn into a step for Snowflakes.
        Assert.Equal(("ice_works", "WinterGem_1", 14), (step.Place?.Key, step.Currency, step.Missing));
    }

    /// <summary>Then nobody puts Snowflakes in, or waits until they are done.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_misses_Ice_cubes_first_takes_those_that_a_quest_has_ready(bool areRunning)
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "snow", "winter_base 4", "beside winter_base", "owns 5000 SnowFlake" }) Give(game, thing);
        game.Execute(new StartQuestCommand("Quest_23"));
        // The works are built after Quest_23 has been started, and that completes it: its reward
        // can be claimed from here on. Starting the mine, in the second row, must not change this.
        Give(game, "ice_works 1");
        if (areRunning) game.Execute(new StartMineCommand("ice_works"));
        game.Execute(new QuestReworkTrackCommand("Quest_31", Track: true));
        Think(game);
        // Quest_31 is tracked, yet his own step is the claim of Quest_23, since that brings the
        // cubes which he would otherwise have to wait for.
        Assert.Equal(("Quest_23", true), (game.Guidance.Own?.Quest, game.Guidance.Own?.IsClaim));
        game.Execute(new FinishQuestCommand("Quest_23"));
        // Now the cubes suffice, so the line returns to the tracked quest and asks him to pay at
        // the Reactor.
        Give(game, "owns 550 WinterGem_1");
        Think(game);
        Assert.Equal((StepKind.Pay, "Reactor"), (game.Guidance.Own?.Kind, game.Guidance.Own?.Place?.Key));
    }

    /// <summary>It would help him, and its sign is green. But the line stays with what he is out for.</summary>
    [Theory]
    [InlineData("Quest_18", "upgrades 10")] // the next level costs so much that upgrades pay for themselves until then
    [InlineData("Quest_18", "upgrades 9, spring 5, pond 1, waits 9 hours")] // the pond is full
    [InlineData("Quest_18", "snow, upgrades 9, spring 5, bot_shop 1, owns 1100 Money")] // the first crab that hunts
    [InlineData("Quest_20", "upgrades 9, spring 5, owns 1000000 Money")] // he has plenty
    [InlineData("Quest_Zone3_1_1", "snow, beside cocoon, owns 260 CaveMoney")] // he could grow
    [InlineData("Quest_0_1", "pad, comet")] // a Comet brings the Ticket that is missing
    public void What_would_help_him_takes_the_place_of_no_goal(string quest, string has)
    {
        using var game = new GuidedGame();
        foreach (var thing in has.Split(", ")) Give(game, thing);
        // The quest in the cave needs an activated main reactor. The flag is written directly, as
        // no command for it is needed here.
        if (quest == "Quest_Zone3_1_1") game.Write(_ => game.Get<ReactorsModel>().MainReactor.Data.WasActivated.Value = true);
        game.Execute(new StartQuestCommand(quest));
        game.Execute(new QuestReworkTrackCommand(quest, Track: true));
        Think(game);
        // Each row tempts him with something useful. The step still has to be the tracked quest's
        // own, it has to be about earning, and it must not be marked as a detour by which he would
        // earn faster.
        Assert.Equal((quest, StepKind.Earn, false), (game.Guidance.Next!.Quest, game.Guidance.Next.Kind, game.Guidance.Next.IsToEarnFaster));
    }

    /// <summary>Snappers pay far more than the harmless ones beside them, to who knows them and bears their bites.</summary>
    [Theory]
    [InlineData(0, 10, "rustler")]
    [InlineData(20, 10, "snapper")]
    [InlineData(9, 0, "snapper")]
    [InlineData(20, 10, "rustler", 5)] // he knows them, but runs past them most of the time
    public void Who_bites_is_named_to_whoever_can_live_from_them(int caught, int health, string prey, int caughtInMinute = 100)
    {
        // The rows vary three things: how many snappers he has caught, his health level, and how
        // well he does among them. None caught means that he doesn't know them; nine are enough
        // even without a health upgrade.
        using var game = new GuidedGame();
        foreach (var thing in new[] { "east", "upgrades 11", "spring 6" }) Give(game, thing);
        game.Write(data =>
        {
            data.Upgrades.Lookup.GetOrCreate("HP", out _).Lvl.Value = health;
            // Both fields are set together, so that the unit counts as caught once exactly when
            // the number is above zero, as it would in play.
            var snapper = data.Units.Lookup.GetOrCreate("snapper", out _);
            (snapper.CaughtOnce.Value, snapper.CaughtCount.Value) = (caught > 0, caught);
        });
        // Judge tells the finder how he has done with the snappers. The last row differs from the
        // second only in this number, 5 for 100, and that alone turns the answer back to the
        // rustlers.
        game.Get<PreyFinder>().Judge(game.Get<UnitsModel>().Get("snapper"), 60, caughtInMinute);
        game.Ways.Here = new(124, 0, -30); // between both
        Assert.Equal(prey, game.Guidance.StepTo(CurrencyKeys.Money).Place?.Unit);
        game.Ways.Feared = "snapper";
        // Fear outweighs the pay in all rows: whatever was named before, the snappers must be gone
        // from the answer now.
        Assert.NotEqual("snapper", game.Guidance.StepTo(CurrencyKeys.Money).Place?.Unit);
    }

    /// <summary>He has read of them, and his goal goes on with whoever pays best for it.</summary>
    [Fact]
    public void Nobody_is_led_to_those_who_pay_less_because_they_are_new()
    {
        using var game = new GuidedGame();
        foreach (var quest in new[] { "Quest_0_1", "Quest_2" }) Finish(game, quest);
        Give(game, "upgrades 4");
        game.Execute(new StartQuestCommand("Quest_5"));
        // The quest is tracked as the game itself would do it, with IsAutoTrack, so it isn't
        // protected by being the player's own choice.
        game.Execute(new QuestReworkTrackCommand("Quest_5", Track: true, IsAutoTrack: true));
        foreach (var news in new[] { "", "meadow", "thicket", "stompers" })
        {
            // The empty news come first and give the answer to compare with. The three others name
            // rings that he has just heard of, and the goal, the step and the target all have to
            // stay the same.
            game.Ways.News = news;
            Assert.Equal(("Quest_5", StepKind.Earn, "puffer"), (game.Guidance.Next?.Quest, game.Guidance.Next?.Kind, game.Guidance.Target?.Key));
        }
    }

    /// <summary>Its numbers go on, what is done says so, and so does what he has chosen himself.</summary>
    [Fact]
    public void Nobody_hears_of_another_goal_while_he_fights()
    {
        using var game = new GuidedGame();
        game.Execute(new StartQuestCommand("Quest_0_1"));
        game.Execute(new StartQuestCommand("Quest_1"));
        game.Execute(new QuestReworkTrackCommand("Quest_0_1", Track: true, IsAutoTrack: true));
        Assert.Equal(StepKind.Earn, game.Guidance.Own?.Kind);
        // From here on he fights. The step may still move on within the same quest, so ten Coins
        // turn Earn into Pay at once.
        game.Ways.IsInFight = true;
        game.Add(CurrencyKeys.Money, 10);
        Assert.Equal(StepKind.Pay, game.Guidance.Own?.Kind);
        // The game tracks another quest during the fight. The line keeps to the old one and still
        // shows it with its newest step. It is then tracked again, so that the following part
        // starts from a clear state.
        game.Execute(new QuestReworkTrackCommand("Quest_1", Track: true, IsAutoTrack: true));
        Assert.Equal(("Quest_0_1", StepKind.Pay), (game.Guidance.Own?.Quest, game.Guidance.Own?.Kind));
        game.Execute(new QuestReworkTrackCommand("Quest_0_1", Track: true, IsAutoTrack: true));
        // This completes the quest in the middle of the fight. A claim is allowed to show, since
        // it belongs to the goal that the line already names.
        Give(game, "upgrades 2");
        Assert.Equal(("Quest_0_1", true), (game.Guidance.Own?.Quest, game.Guidance.Own?.IsClaim));
        // The fight is interrupted while the quest is finished, as a new goal may be taken up
        // outside one.
        game.Ways.IsInFight = false;
        game.Execute(new FinishQuestCommand("Quest_0_1"));
        game.Ways.IsInFight = true;
        // Without IsAutoTrack this is the player's own choice, and that takes effect even in a
        // fight. Compare the automatic tracking above, which had to wait.
        game.Execute(new QuestReworkTrackCommand("Quest_1", Track: true));
        Assert.Equal("Quest_1", game.Guidance.Own?.Quest);
    }

    /// <summary>Or the line would go on asking for the last one.</summary>
    [Fact]
    public void Who_has_caught_all_that_were_wanted_hears_so_also_in_a_fight()
    {
        using var game = new GuidedGame();
        Finish(game, "Quest_5"); // it has laid the pier
        game.Execute(new StartQuestCommand("Quest_Rocket_1_1"));
        game.Execute(new QuestReworkTrackCommand("Quest_Rocket_1_1", Track: true));
        Assert.Equal(StepKind.Hunt, game.Guidance.Own?.Kind);
        game.Ways.IsInFight = true;
        // The parts are given while the fight goes on. The step has to change from Hunt to HandIn
        // without waiting for its end, or he would look for a sixth Magpie.
        Give(game, "owns 5 RocketPart_1");
        Assert.Equal(("Quest_Rocket_1_1", StepKind.HandIn), (game.Guidance.Own?.Quest, game.Guidance.Own?.Kind));
    }

    /// <summary>One tap gives it, whatever he is out for. What he has found for the rocket has to be brought there, and waits until he has reached his goal.</summary>
    [Fact]
    public void What_he_has_done_by_the_way_is_claimed_at_once_and_then_he_goes_on()
    {
        using var game = new GuidedGame();
        Finish(game, "Quest_5"); // it has laid the pier
        // Three goals are open at once: a claim that needs one tap, the tracked Quest_1, and a
        // part of the rocket that has to be carried there. The test checks in which order they get
        // the line.
        foreach (var quest in new[] { "Quest_0_1", "Quest_1", "Quest_Rocket_1_1" }) game.Execute(new StartQuestCommand(quest));
        game.Execute(new QuestReworkTrackCommand("Quest_1", Track: true, IsAutoTrack: true));
        Think(game);
        Give(game, "upgrades 2");
        Think(game);
        // Quest_0_1 was completed by the way. Its reward needs no walk, so it comes before the
        // tracked Quest_1.
        Assert.Equal(("Quest_0_1", true), (game.Guidance.Next?.Quest, game.Guidance.Next?.IsClaim));
        game.Execute(new FinishQuestCommand("Quest_0_1"));
        // All five parts are in his basket, so this quest is complete, too. But they have to be
        // taken to the rocket, and that is no reason to leave Quest_1.
        Give(game, "carries 5 RocketPart_1");
        Think(game);
        Assert.Equal("Quest_1", game.Guidance.Next?.Quest);

        // The market completes Quest_1, and his load is full at the same time. The claim still
        // comes first, before any selling.
        foreach (var thing in new[] { "black_market 1", "full" }) Give(game, thing);
        Think(game);
        Assert.Equal(("Quest_1", true), (game.Guidance.Next?.Quest, game.Guidance.Next?.IsClaim));
        game.Execute(new FinishQuestCommand("Quest_1"));
        Think(game);
        // Nothing is in between any more, so the parts get their turn. Own is read here and not
        // Next, as his load is still full and selling might come before the goal.
        Assert.Equal(("Quest_Rocket_1_1", StepKind.HandIn), (game.Guidance.Own?.Quest, game.Guidance.Own?.Kind));
    }

    /// <summary>He may be reaching for its button.</summary>
    [Fact]
    public void A_reward_that_the_line_offers_stays_there_until_he_has_it()
    {
        using var game = new GuidedGame();
        foreach (var quest in new[] { "Quest_0_1", "Quest_1" }) game.Execute(new StartQuestCommand(quest));
        game.Execute(new QuestReworkTrackCommand("Quest_0_1", Track: true, IsAutoTrack: true));
        Give(game, "upgrades 2");
        Think(game);
        Assert.Equal(("Quest_0_1", true), (game.Guidance.Next?.Quest, game.Guidance.Next?.IsClaim));
        // The game tracks Quest_1 while the reward of Quest_0_1 is on offer. The button must not
        // change under his finger, so the claim stays until FinishQuestCommand has paid it out.
        game.Execute(new QuestReworkTrackCommand("Quest_1", Track: true, IsAutoTrack: true));
        Think(game);
        Assert.Equal(("Quest_0_1", true), (game.Guidance.Next?.Quest, game.Guidance.Next?.IsClaim));
        game.Execute(new FinishQuestCommand("Quest_0_1"));
        Think(game);
        // Now the quest that was tracked meanwhile appears without being tracked again. It is an
        // ordinary step, not a claim.
        Assert.Equal(("Quest_1", false), (game.Guidance.Next?.Quest, game.Guidance.Next?.IsClaim));
    }

    /// <summary>And it is the same that the line names once he has it.</summary>
    [Fact]
    public void While_a_reward_waits_arrows_lead_to_the_next_goal()
    {
        using var game = new GuidedGame();
        foreach (var quest in new[] { "Quest_0_1", "Quest_1" }) game.Execute(new StartQuestCommand(quest));
        game.Execute(new QuestReworkTrackCommand("Quest_0_1", Track: true, IsAutoTrack: true));
        Think(game);
        Give(game, "upgrades 2");
        Think(game);
        Assert.True(game.Guidance.Next?.IsClaim);
        // The line offers a reward, which needs no place, so the target already belongs to the
        // goal after it. It is kept here to compare it with what the line names once the reward is
        // taken.
        var led = game.Guidance.Target;
        Assert.NotNull(led);
        game.Execute(new FinishQuestCommand("Quest_0_1"));
        Think(game);
        // Both have to be the same place. Otherwise the arrow would turn round at the moment in
        // which he takes his reward.
        Assert.Equal((false, led), (game.Guidance.Next?.IsClaim, game.Guidance.Target));
    }

    /// <summary>Other quests only want him to buy something, and for that he has enough.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_has_brought_a_part_of_the_rocket_is_led_to_the_next(bool isSecondGateOpen)
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "pad", "upgrades 7", "spring 3", "black_market 3", "owns 6000 Money" }) Give(game, thing);
        // This finishes Quest_1 to Quest_7, so the line isn't drawn to one of the early quests on
        // the first island.
        for (var quest = 1; quest < 8; quest++) Finish(game, $"Quest_{quest}");
        Finish(game, "Quest_Rocket_1_1");
        game.Write(data => data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = isSecondGateOpen);
        // The written levels and gates take effect on what depends on them through this command,
        // so it follows the Write and comes before the quests are started.
        game.Execute(new SyncGamePropertiesCommand());
        foreach (var quest in new[] { "Quest_Rocket_Main", "Quest_Rocket_2", "Quest_Rocket_2_0" }) game.Execute(new StartQuestCommand(quest));
        game.Execute(new QuestReworkTrackCommand("Quest_Rocket_2_0", Track: true, IsAutoTrack: true));
        Think(game);
        // The part is marked as finished directly, without FinishQuestCommand, so the next goal
        // has to be found by thinking and not as a result of that command.
        Finish(game, "Quest_Rocket_2_0");
        Think(game);
        // The gate may decide which part comes next, so only the beginning of the key is compared.
        // Without the gate, too, it has to be the rocket and not a purchase for which his 6000
        // Money would do.
        Assert.StartsWith("Quest_Rocket_2_", game.Guidance.Next?.Quest);
    }

    /// <summary>Research would go on and use up its Ink.</summary>
    [Fact]
    public void What_a_better_laboratory_costs_is_kept_also_while_he_is_in_another_land()
    {
        using var game = new GuidedGame();
        game.Build("laboratory", 2);
        Assert.False(game.Get<Savings>().Keeps("CaveBlackElixir"));
        // This notes Quest_40 as the quest that he has left behind in Underroot. Nothing is
        // tracked in this test, so the note alone makes Savings keep the Ink.
        game.Write(static data => data.LeftQuestKeys[CoreConstants.LocationZones.WORLD_3] = "Quest_40");
        Assert.True(game.Get<Savings>().Keeps("CaveBlackElixir"));
        // Level 3 is what the saving was for. Once it is built, the Ink is free again, though the
        // note about the quest is still there.
        game.Build("laboratory", 3);
        Assert.False(game.Get<Savings>().Keeps("CaveBlackElixir"));
    }

    /// <summary>Whatever he is out for. The second level costs 660.</summary>
    [Theory]
    [InlineData(120, false)]
    [InlineData(160, true)]
    [InlineData(664, true)]
    [InlineData(730, false)] // enough for both
    public void Research_leaves_what_a_better_laboratory_costs_once_he_has_a_fifth_of_it(int owned, bool isKept)
    {
        // A fifth of 660 is 132, so 120 aren't kept yet and 160 are. Research wants 16: from 664
        // that would leave 648, too little for the laboratory, while from 730 it leaves 714, which
        // is enough for both.
        using var game = new GuidedGame();
        game.Build("laboratory", 1);
        game.Add("CaveBlackElixir", owned);
        Assert.Equal(isKept, game.Get<Savings>().Keeps("CaveBlackElixir", 16));
    }

    /// <summary>Then the number of what is still missing never grows.</summary>
    [Fact]
    public void What_the_goal_costs_is_kept_for_it()
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "east", "garden 1" }) Give(game, thing);
        Follow("Quest_14");
        // Mushrooms are what Quest_14 costs. Caviar isn't part of its price and stays free to be
        // spent.
        Assert.Equal((true, false), (game.Get<Savings>().Keeps("Mushroom_1"), game.Get<Savings>().Keeps("Caviar")));
        game.Add("Mushroom_1", 1000);
        Assert.True(game.Get<Savings>().Keeps("Mushroom_1")); // until it is paid
        // What is kept depends on the quest that he follows now. After the change the thousand
        // Mushrooms are free, though none was spent.
        Follow("Quest_18");
        Assert.False(game.Get<Savings>().Keeps("Mushroom_1"));

        void Follow(string quest)
        {
            game.Execute(new StartQuestCommand(quest));
            game.Execute(new QuestReworkTrackCommand(quest, Track: true));
        }
    }

    /// <summary>It earns each night. Whoever doesn't want it hears of something else.</summary>
    [Fact]
    public void Whoever_waits_is_led_to_the_first_crab_that_hunts()
    {
        using var game = new GuidedGame();
        FinishAll(game);
        foreach (var thing in new[] { "upgrades 9", "spring 5", "bot_shop 1", "owns 1100 Money" }) Give(game, thing);
        Think(game);
        // With all quests finished the line has room for advice. About names the purchase, the
        // crab that hunts, while the building says where it is made.
        Assert.Equal((BotsModel.Catchers, "bot_shop"), (game.Guidance.Next!.About, game.Guidance.Target?.Building));
        // NotNowCommand puts this offer aside. The next read has to name something else, without
        // any change in what he owns.
        game.Execute(new NotNowCommand());
        Assert.NotEqual(BotsModel.Catchers, game.Guidance.Next.About);
    }

    /// <summary>He hears at once up to which one.</summary>
    [Fact]
    public void Levels_of_a_building_that_help_to_earn_are_one_step()
    {
        using var game = new GuidedGame();
        FinishAll(game);
        foreach (var thing in new[] { "upgrades 9", "spring 5", "owns 1000000 Money" }) Give(game, thing);
        var first = game.Guidance.Next!;
        var built = game.Get<ConstructionsModel>().Get(first.About).Lvl;
        // The step has to aim more than two levels above what is built, or one further level would
        // be no proof that several are taken together.
        Assert.True(first.IsToEarnFaster && first.Task.Number > built + 2);
        game.Build(first.About, built + 1);
        // After one more level the text and its final number are the same as before, and only the
        // first number of the count has gone up by one.
        Assert.Equal((first.Task, (built + 1.0, first.Count.Target)), (game.Guidance.Next!.Task, game.Guidance.Next.Count));
    }

    /// <summary>Nobody pays for a level and only then learns that there is more to pay.</summary>
    [Theory]
    [InlineData("upgrades 7", "Quest_6", "burrow", 1)]
    [InlineData("upgrades 7, burrow 2", "Quest_6", "burrow", 3)]
    [InlineData("upgrades 7", "Quest_9", "upgrades", 8)] // and the wardrobe
    public void It_says_what_a_quest_costs_besides(string has, string quest, string building, int next)
    {
        using var game = new GuidedGame();
        foreach (var done in new[] { "Quest_1", "Quest_3", "Quest_5", "Quest_7" }) Finish(game, done);
        foreach (var thing in has.Split(", ")) Give(game, thing);
        // The cost of what comes later is added up from the tables by hand here and then compared
        // with what the step says.
        var (step, later) = (game.Guidance.StepOf(quest), 0.0);
        foreach (var goal in game.Get<QuestGoalsModel>().Get(quest).Goals)
        {
            // Only the prices in the step's own currency are counted, since Later adds to that
            // number.
            var prices = game.Get<UpgradeConstructionsModel>().Get(goal.Key).Def.upgradePrice[step.Currency];
            var first = game.Get<ConstructionsModel>().Get(goal.Key).Def.initialLvl;
            // The entry at level - first is the price from that level to the next one. For the
            // building that the step names, its next level is in the step itself, so the sum
            // starts after it: at 1 for a burrow that isn't built yet. The other buildings of the
            // quest are counted from 0.
            for (var level = goal.Key == building ? next : 0; level < goal.TargetAmount; level++) later += prices[level - first].ToDoubleUnsafe();
        }

        Assert.Equal((building, later), (step.About, step.Later));
    }

    /// <summary>The second level of the root market comes with what one buys there.</summary>
    [Fact]
    public void A_level_that_is_a_reward_costs_what_leads_to_it()
    {
        using var game = new GuidedGame();
        var (market, upgrades) = (game.Get<UpgradeConstructionsModel>().Get("cave_market"), game.Get<UpgradesModel>());
        // Before anything is built, the way to the second level costs 350 + 630 = 980.
        Assert.Equal(350 + 630, market.SumOfPrices("CaveMoney", 1, 2).ToDoubleUnsafe());
        game.Build("cave_market", 1);
        game.Write(static data => data.Upgrades.Lookup.GetOrCreate("Cave_Mites", out _).Lvl.Value = 2);
        // With the market at level 1 and Cave_Mites at 2, the sum drops to 350: what he has
        // already paid for must not be counted again.
        Assert.Equal(350, market.SumOfPrices("CaveMoney", 0, 2).ToDoubleUnsafe());
    }

    /// <summary>The rocket's nose waits for the cocoon, and he could fly, or buy a coat.</summary>
    [Theory]
    [InlineData(3, true)]
    [InlineData(5, false)]
    public void While_he_grows_for_the_rocket_the_line_stays_with_that(int size, bool hasNext)
    {
        using var game = new GuidedGame();
        // He has Tickets to fly and Snowflakes for a coat, so there are two tempting things to do
        // that lie outside Underroot.
        foreach (var thing in new[] { "snow", "pad", "upgrades 9", "winter_base 3", $"cocoon {size}", "beside cocoon", "owns 100000 SnowFlake", "owns 3 Event_MinigameTicket" }) Give(game, thing);
        game.Write(_ => game.Get<ReactorsModel>().MainReactor.Data.WasActivated.Value = true);
        foreach (var quest in new[] { "Quest_Rocket_2", "Quest_Rocket_3" }) Finish(game, quest);
        foreach (var quest in new[] { "Quest_Rocket_Main", "Quest_Rocket_4", "Quest_Rocket_4_1" }) game.Execute(new StartQuestCommand(quest));
        game.Execute(new QuestReworkTrackCommand("Quest_Rocket_4_1", Track: true, IsAutoTrack: true));
        // The cocoon starts to grow and he can do nothing for it until that is over. What the line
        // says during this time is what the test is about.
        game.Execute(new StartConstructionProgressCommand("cocoon"));
        Think(game);
        var next = game.Guidance.Next!;
        // Whatever comes next has to be in Underroot and must not be a flight. The step is part of
        // the message, so that a failure shows what was named instead.
        Assert.True(next.Kind is not StepKind.Sky && Lands.At(next.Place!.Value.Position, next.Place.Value.Location) == CoreConstants.LocationZones.WORLD_3, $"{next}");
        // From size 3 there is a size after the one that is growing, so he waits and saves
        // CaveMoney for it, and Later is above zero. In the row with size 5 this isn't asked for.
        if (hasNext) Assert.Equal((StepKind.Wait, "Quest_Rocket_4_1", "CaveMoney", true), (next.Kind, next.Quest, next.Currency, next.Later > 0));
        // Whoever asks for the rocket itself is told what it waits for, and that is the cocoon in
        // both rows.
        Assert.Equal("cocoon", game.Get<QuestSteps>().WaitOf("Quest_Rocket_Main")?.Place?.Building);
    }

    /// <summary>He has half of the next price already, and the workshop is new.</summary>
    [Fact]
    public void Who_saves_up_for_the_next_size_is_not_called_away_to_what_this_one_has_opened()
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "snow", "pad", "upgrades 9", "winter_base 3", "cocoon 2", "beside cocoon", "owns 100000 SnowFlake" }) Give(game, thing);
        game.Write(_ => game.Get<ReactorsModel>().MainReactor.Data.WasActivated.Value = true);
        foreach (var quest in new[] { "Quest_Rocket_2", "Quest_Rocket_3" }) Finish(game, quest);
        foreach (var quest in new[] { "Quest_Rocket_Main", "Quest_Rocket_4", "Quest_Rocket_4_1" }) game.Execute(new StartQuestCommand(quest));
        game.Execute(new QuestReworkTrackCommand("Quest_Rocket_4_1", Track: true, IsAutoTrack: true));
        Think(game);
        // He gets the money before the cocoon grows, so it is already there when the new size
        // opens the workshop.
        Give(game, "owns 3000 CaveMoney");
        Give(game, "cocoon 3");
        Think(game);
        // The money doesn't pay for the next size yet, so the step is Earn, but for the same quest
        // as before.
        Assert.Equal(("Quest_Rocket_4_1", StepKind.Earn), (game.Guidance.Next!.Quest, game.Guidance.Next.Kind));
        // This is enough for the next size, and the step of the same quest turns from Earn to Pay.
        Give(game, "owns 10000 CaveMoney");
        Think(game);
        Assert.Equal(("Quest_Rocket_4_1", StepKind.Pay), (game.Guidance.Next!.Quest, game.Guidance.Next.Kind));
    }

    /// <summary>Also when something else changes meanwhile.</summary>
    [Fact]
    public void Whoever_grows_beside_his_goal_is_not_called_away_from_it()
    {
        const string Market = "Quest_Zone3_1_1";
        using var game = new GuidedGame();
        foreach (var thing in new[] { "snow", "upgrades 20", "spring 10", "winter_base 4", "ice_works 1", "cocoon 2", "cave_market 1", "beside cocoon" }) Give(game, thing);
        game.Write(_ => game.Get<ReactorsModel>().MainReactor.Data.WasActivated.Value = true);
        foreach (var quest in new[] { "Quest_Rocket_2", "Quest_Rocket_3", "Quest_31" }) Finish(game, quest);
        // Growing, the market and Quest_32 are all open in Underroot. The market is the one that
        // is tracked, and the others could take its place.
        foreach (var quest in new[] { "Quest_Rocket_Main", "Quest_Rocket_4", "Quest_Rocket_4_1", Market, "Quest_32" }) game.Execute(new StartQuestCommand(quest));
        game.Execute(new QuestReworkTrackCommand(Market, Track: true, IsAutoTrack: true));
        Think(game);
        Give(game, "cocoon 3");
        game.Execute(new StartQuestCommand("Quest_33")); // the workshop is new
        Think(game);
        Assert.Equal(Market, game.Guidance.Next!.Quest);
        // A quest that he doesn't follow is finished. That makes the guidance think again, which
        // must not be taken as an occasion to change the goal.
        Finish(game, "Quest_32");
        Think(game);
        Assert.Equal(Market, game.Guidance.Next.Quest);
    }

    /// <summary>A reward or a wardrobe far away can wait.</summary>
    [Theory]
    [InlineData("", false, true)]
    [InlineData("grumble", false, false)]
    [InlineData("grumble", true, true)]
    public void Nobody_is_called_away_from_a_giant(string guest, bool isAmongPrey, bool isLed)
    {
        using var game = new GuidedGame();
        game.Execute(new StartQuestCommand("Quest_1"));
        game.Execute(new QuestReworkTrackCommand("Quest_1", Track: true));
        // He stands somewhere else when the prey is looked up. Its position is then used to place
        // him either 10 or 60 units away from it.
        var prey = game.Guidance.Next!.Place!.Value;
        Assert.NotEmpty(prey.Unit);
        game.Ways.Here = prey.Position + (isAmongPrey ? 10 : 60) * Vector3.UnitX;
        game.Ways.Guest = guest;
        // With a giant about, the target is taken away if he is 60 units from the prey and kept if
        // he is 10 from it, as that leads him nowhere else. Without a guest the distance doesn't
        // matter.
        Assert.Equal(isLed, game.Guidance.Target is not null);
    }

    /// <summary>Grumble's Bronze completes the frame, and the portholes' Magpies fly beside the player. One tap takes the reward, and he goes on with them.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void Who_completes_another_part_of_the_rocket_is_still_led_to_the_one_that_he_is_out_for(int portholes)
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "snow", "pad", "level_boss 1" }) Give(game, thing);
        foreach (var quest in new[] { "Quest_Rocket_Main", "Quest_Rocket_2", "Quest_Rocket_2_0", "Quest_Rocket_2_1", "Quest_Rocket_2_2" }) game.Execute(new StartQuestCommand(quest));
        Finish(game, "Quest_Rocket_2_0");
        game.Execute(new QuestReworkTrackCommand("Quest_Rocket_2_1", Track: true, IsAutoTrack: true));
        // He is put where the portholes are found, so the Magpies are beside him when the frame is
        // completed.
        game.Ways.Here = game.Guidance.StepOf("Quest_Rocket_2_1").Place!.Value.Position;
        // With 0 he hasn't begun with the portholes, with 3 he has some of them. The goal has to
        // hold in both cases.
        Give(game, $"carries {portholes} RocketPart_2");
        Think(game);
        Assert.Equal("Quest_Rocket_2_1", game.Guidance.Next!.Part);
        Give(game, "owns 20 Metall1");
        Think(game);
        // The line offers the reward of the completed part, and AfterReward already says that the
        // portholes come next. He learns this before he taps.
        Assert.Equal(("Quest_Rocket_2_2", true, "Quest_Rocket_2_1"), (game.Guidance.Next.Part, game.Guidance.Next.IsClaim, game.Guidance.AfterReward?.Part));
        Finish(game, "Quest_Rocket_2_2");
        Think(game);
        Assert.Equal("Quest_Rocket_2_1", game.Guidance.Next.Part);
    }

    /// <summary>The jar wakes with the base, but takes what the works bring, and those need all fires.</summary>
    [Fact]
    public void It_says_what_a_way_costs_besides()
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "snow", "winter_base 3" }) Give(game, thing);
        var step = game.Guidance.StepOf("Quest_31");
        // These four prices come after campfire_1, which is the step itself. The price of the step
        // is left out of the sum, as Later means what is to be paid besides.
        var prices = new[] { "campfire_2", "winter_base", "campfire_3", "ice_works" }.Sum(key => game.Get<UpgradeConstructionsModel>().Get(key).UpgradePrices["SnowFlake"].ToDoubleUnsafe());
        Assert.Equal(("campfire_1", prices), (step.About, step.Later));
    }

    /// <summary>Nothing else breaks the Woollies' wool, and they alone bring Silver.</summary>
    [Fact]
    public void Before_a_shell_comes_the_horn()
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "snow", "owns 15000 Money" }) Give(game, thing);
        // He has the Coins for the horn, so the step is a purchase at once and not Earn. Asking
        // for Silver leads to it though the horn isn't Silver itself.
        Assert.Equal((StepKind.Buy, "First_Horn"), (game.Guidance.StepTo("Metall2").Kind, game.Guidance.StepTo("Metall2").About));
        // The level is written directly, so the Coins are still there. The change in the answer
        // comes from the horn alone.
        game.Write(static data => data.Upgrades.Lookup.GetOrCreate("First_Horn", out _).Lvl.Value = 1);
        Assert.Equal("woolly", game.Guidance.StepTo("Metall2").Place?.Unit);
    }

    /// <summary>Whoever pays for the third level knows that the jar wakes with the fourth.</summary>
    [Fact]
    public void It_names_the_level_that_counts()
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "snow", "winter_base 2", "campfire_1 1", "campfire_2 1" }) Give(game, thing);
        var step = game.Guidance.StepOf("Quest_31");
        // The base is at level 2 and the jar wakes with level 4. The step names 4 and counts 2 of
        // 4; level 3 isn't mentioned, though he has to pay for it, too.
        Assert.Equal(("winter_base", 4, (2, 4)), (step.About, step.Task.Number, step.Count));
    }

    /// <summary>The cheapest comes first, and what is done keeps its number.</summary>
    [Fact]
    public void All_that_comes_before_a_goal_is_listed_and_counted()
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "snow", "winter_base 2" }) Give(game, thing);
        // The first number is the place of the current step on the way, the second how many there
        // are. The reactor comes last, as it needs what the others bring.
        Assert.Equal("(1, 6): campfire_1 1, campfire_2 1, winter_base 4, campfire_3 1, ice_works 1, Reactor_1 0", List());
        Give(game, "campfire_1 1");
        Assert.Equal("(2, 6): campfire_1 1 done, campfire_2 1, winter_base 4, campfire_3 1, ice_works 1, Reactor_1 0", List());
        // Building the works directly, without the second and third fire, makes those two
        // needless, and they drop out of the list. Three done things and the reactor are left, so
        // six becomes four.
        Give(game, "winter_base 4");
        Give(game, "ice_works 1");
        Assert.Equal("(4, 4): campfire_1 1 done, winter_base 4 done, ice_works 1 done, Reactor_1 0", List());

        // Writes the order and the way as one line of text, with "done" behind what is finished,
        // so a single comparison covers the number, the sequence and the state.
        string List() => $"{game.Guidance.StepOf("Quest_31").Order}: {string.Join(", ", game.Get<QuestSteps>().WayTo("Quest_31").Select(static one => $"{one.Deed.Key} {one.Deed.Number}{(one.IsDone ? " done" : "")}"))}";
    }

    /// <summary>The way to the rocket's nose is long: each step counts, none is ever taken back, also if the game is closed on the way.</summary>
    [Fact]
    public void Each_step_on_the_way_to_a_size_counts()
    {
        const string Nose = "Quest_Rocket_4_1";
        // No using here: Restart replaces the variable by a game that is made from the saved one.
        // The last one is disposed of by hand before the final comparison.
        var game = new GuidedGame();
        foreach (var thing in new[] { "snow", "winter_base 2" }) Give(game, thing);
        foreach (var quest in new[] { "Quest_Rocket_1", "Quest_Rocket_2", "Quest_Rocket_3" }) Finish(game, quest);
        List<string> counts = [Count()];
        // Takes the first step that isn't done, until there is none. FirstOrDefault then returns
        // an empty value whose key is null, so the pattern fails and the loop ends.
        while (game.Get<QuestSteps>().WayTo(Nose).FirstOrDefault(static one => !one.IsDone).Deed is { Key: not null } deed)
        {
            // Stops a loop that makes no progress, for instance if a step that was carried out
            // still isn't marked as done. The message lists the counts up to then.
            Assert.True(counts.Count < 20, string.Join(", ", counts));
            // The reactor is no building whose level could be given, so its flag is set. Buildings
            // rise by one level at a time, even if the deed names a higher one.
            if (deed.Kind == DeedKind.Reactor) game.Write(_ => game.Get<ReactorsModel>().MainReactor.Data.WasActivated.Value = true);
            else Give(game, $"{deed.Key} {(deed.Kind == DeedKind.BuildingLevel ? game.Get<ConstructionsModel>().Get(deed.Key).Lvl + 1 : deed.Number)}"); // the line names each level
            counts.Add(Count());
            // Closes and reopens the game once, early on the way, after the second step. The count
            // has to go on from there and must not start anew.
            if (counts.Count == 3) Restart();
        }

        // The way to the cocoon took seven steps: three fires, two levels of the base, the works
        // and the reactor. The sizes 2 to 6 add five, which makes the twelve.
        for (var size = 2; size <= 6; size++)
        {
            Give(game, $"cocoon {size}");
            counts.Add(Count());
        }

        game.Dispose();
        Assert.Equal("0/12 1/12 2/12 3/12 4/12 5/12 6/12 7/12 8/12 9/12 10/12 11/12 12/12", string.Join(' ', counts));

        string Count()
        {
            // The steps have to be remembered before they are counted. The list of the way can get
            // shorter as things are built, so a count made from it alone could fall back.
            game.Execute(new RememberStepsCommand(Nose));
            return game.Get<QuestSteps>().ToSize(Nose) is var (done, all, _) ? $"{done}/{all}" : "";
        }

        void Restart()
        {
            // The state is saved before the old game is disposed of, and the new one is made from
            // that alone.
            var saved = game.Save();
            game.Dispose();
            game = new GuidedGame(saved);
        }
    }

    /// <summary>Nobody is sent from one building to the other after each level.</summary>
    [Fact]
    public void A_quest_of_several_levels_counts_with_all_of_them()
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "snow", "winter_base 2" }) Give(game, thing);
        // He stands at the base, so the way there costs him no time and can't hide the difference
        // in price.
        game.Ways.Here = game.Get<ConstructionsModel>().Get("winter_base").Pos;
        foreach (var quest in new[] { "Quest_21", "Quest_22" }) game.Execute(new StartQuestCommand(quest));
        var finder = game.Get<StepFinder>();
        var (fire, home) = (game.Guidance.StepOf("Quest_21"), game.Guidance.StepOf("Quest_22"));
        // This makes sure that the tables still fit the test: the fire's next level is cheaper
        // than the base's, but all its levels together cost more. If prices change so that this
        // fails, the check below would mean nothing.
        Assert.True(fire.Missing < home.Missing && fire.Missing + fire.Later > home.Missing, $"{fire}, {home}");
        // The time for the whole quest counts, not that for the next level. Ordering by the next
        // price alone would put the fire first and then switch to the base after one level.
        Assert.True(finder.MinutesOf(fire) > finder.MinutesOf(home));
    }

    /// <summary>Where nobody carries Caviar, Coins buy it. What the pond holds costs nothing, but is far from the Steps.</summary>
    [Theory]
    [InlineData(0, 5000, 0, "scamp")]
    [InlineData(200, 100, 0, "scamp")]
    [InlineData(200, 5000, 0, "swap_stall")]
    [InlineData(400, 5000, 0, "swap_stall")]
    [InlineData(0, 5000, 1, "pond")]
    [InlineData(200, 100, 1, "pond")]
    [InlineData(200, 5000, 1, "swap_stall")]
    [InlineData(400, 5000, 1, "pond")]
    public void Far_from_home_a_stall_swaps_for_what_is_missing(float x, double coins, int pond, string place)
    {
        // At 200 the stall is named if he has the Coins for it, whether or not the pond is built.
        // With 100 Coins it is out of question. At 0 it isn't named even with 5000, and at 400 the
        // full pond is preferred to it.
        using var game = new GuidedGame();
        // The pond is built before the hours pass, so it fills in the rows where it is there. The
        // single Caviar shows that he knows the currency already.
        foreach (var thing in new[] { "east", "upgrades 9", "burrow 1", "winter_base 2", $"pond {pond}", "waits 9 hours", "owns 1 Caviar", $"owns {coins} Money" }) Give(game, thing);
        game.Write(data => data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true);
        game.Ways.Here = new(x, 0, 0);
        Assert.Equal(place, game.Guidance.StepTo(CurrencyKeys.Caviar).Place?.Key);
        Give(game, "owns 5000 Caviar");
        Assert.NotEqual("swap_stall", game.Guidance.StepTo(CurrencyKeys.Money).Place?.Key); // nobody swaps Coins for Coins
    }

    /// <summary>Another quest is done meanwhile, and one that costs nothing more waits.</summary>
    [Fact]
    public void Who_has_caught_some_of_them_goes_on_with_the_others()
    {
        using var game = new GuidedGame();
        foreach (var quest in new[] { "Quest_0_1", "Quest_1", "Quest_2", "Quest_5" }) Finish(game, quest);
        foreach (var thing in new[] { "upgrades 6", "spring 2", "black_market 2" }) Give(game, thing);
        game.Execute(new StartQuestCommand("Quest_Rocket_1_1"));
        Think(game);
        Assert.Equal("Quest_Rocket_1_1", game.Guidance.Next!.Quest);
        Give(game, "carries 2 RocketPart_1");
        // He now stands where the Magpies are, with two of the five parts in his basket. The goal
        // is begun.
        game.Ways.Here = game.Guidance.Target!.Value.Position;
        game.Execute(new StartQuestCommand("Quest_3"));
        // Caviar makes Quest_3 cheap to fulfil, and finishing Quest_4 gives a reason to think
        // again. Neither may take the line away from the hunt.
        Give(game, "owns 100 Caviar");
        Finish(game, "Quest_4");
        Think(game);
        Assert.Equal("Quest_Rocket_1_1", game.Guidance.Next.Quest);
        // Now he is far from the Magpies and another quest is done. Distance alone doesn't end a
        // goal that he has begun either.
        game.Ways.Here = new(-400, 0, 0);
        Finish(game, "Quest_7");
        Think(game);
        Assert.Equal("Quest_Rocket_1_1", game.Guidance.Next.Quest);
    }

    /// <summary>The nest takes coins, the burrow only Caviar. The line doesn't jump, not even after the first of two levels.</summary>
    [Fact]
    public void What_can_be_paid_comes_next_but_waits_for_the_end_of_a_quest()
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "upgrades 4", "black_market 1", "spring 1" }) Give(game, thing);
        foreach (var quest in new[] { "Quest_0_1", "Quest_1", "Quest_2" }) Finish(game, quest);
        foreach (var quest in new[] { "Quest_3", "Quest_5" }) game.Execute(new StartQuestCommand(quest));
        var nest = game.Guidance.StepOf("Quest_5");
        // Target is the next level's price and Later that of the level after it. Two Coins are
        // taken off, so the quest can't be paid to its end yet.
        game.Add(CurrencyKeys.Money, nest.Target + nest.Later - 2); // both levels of the nest are nearly paid
        Think(game);
        Assert.Equal("Quest_5", game.Guidance.Next!.Quest);
        // This pays for the burrow. It could be done at once, but the nest stays the goal.
        Give(game, "owns 12 Caviar");
        Think(game);
        Assert.Equal("Quest_5", game.Guidance.Next.Quest);
        // The first of the two levels is reached. Between two levels of the same quest the line
        // must not jump to the burrow either.
        Give(game, "upgrades 5");
        Think(game);
        Assert.Equal("Quest_5", game.Guidance.Next.Quest);
        // With the quest over, the burrow, which he could pay for all the time, gets its turn.
        Finish(game, "Quest_5");
        Think(game);
        Assert.Equal("Quest_3", game.Guidance.Next.Quest);
    }

    /// <summary>The pond and the wardrobe wait for coins, of which he has enough. What he was told before he left stays, unless he comes back in another land.</summary>
    [Theory]
    [InlineData("pond", "", "Quest_8")]
    [InlineData("hero_skins", "", "Quest_9")]
    [InlineData("pond", "Quest_9", "Quest_9")]
    [InlineData("medal_shop", "Quest_9", "Quest_16")]
    public void Of_what_can_be_done_at_once_the_nearest_comes_first(string beside, string before, string quest)
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "snow", "upgrades 9", "medal_shop 1", "owns 100000 Money", "owns 100 Metall1", $"beside {beside}" }) Give(game, thing);
        Finish(game, "Quest_15");
        foreach (var open in new[] { "Quest_8", "Quest_9", "Quest_16" })
        {
            // "snow" has finished the first thirteen quests, Quest_8 and Quest_9 among them. Those
            // that are to compete are opened again and then started.
            game.Write(data => data.Quests.Get(open).QuestFinished.Value = false);
            game.Execute(new StartQuestCommand(open));
        }

        game.Write(data => data.Units.Lookup.GetOrCreate("slinger", out _).CaughtOnce.Value = true); // he knows the Steps
        // Suggest sets a followed quest without the player having chosen it. In the last row he
        // stands at the medal shop, in another land, and there the suggestion is dropped in favour
        // of what is near.
        if (before.Length > 0) game.Write(_ => game.Get<FollowedQuest>().Suggest(game.Get<QuestsModel>().Get(before)));
        Think(game);
        Assert.Equal(quest, game.Get<FollowedQuest>().Quest?.QuestKey);
    }

    /// <summary>The Magpies for the rocket live farther away, and come after that.</summary>
    [Theory]
    [InlineData("spring", "Quest_8")]
    [InlineData("black_market", "Quest_Rocket_1_1")]
    public void After_a_reward_the_next_goal_is_near_if_there_is_one(string beside, string quest)
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "snow", "upgrades 9", "medal_shop 1", "owns 100000 Money", "owns 100 Metall1", $"beside {beside}" }) Give(game, thing);
        Finish(game, "Quest_15");
        // Two purchases near the nest compete with the first part of the rocket. Whatever isn't in
        // this list stays finished and out of the way.
        foreach (var open in new[] { "Quest_8", "Quest_9", "Quest_Rocket_Main", "Quest_Rocket_1", "Quest_Rocket_1_1" })
        {
            game.Write(data => data.Quests.Get(open).QuestFinished.Value = false);
            game.Execute(new StartQuestCommand(open));
        }

        // Quest_9 is the goal at the start in both rows, so that its reward, and not the first
        // choice, is what the test looks at.
        game.Write(_ => game.Get<FollowedQuest>().Suggest(game.Get<QuestsModel>().Get("Quest_9")));
        Think(game);
        Assert.Equal("Quest_9", game.Get<FollowedQuest>().Quest?.QuestKey);
        game.Execute(new FinishQuestCommand("Quest_9"));
        Think(game);
        // At the spring Quest_8 is close by and comes next. At the black market nothing that can
        // be paid is near enough, and the Magpies get their turn.
        Assert.Equal(quest, game.Get<FollowedQuest>().Quest?.QuestKey);
    }

    /// <summary>He could pay for the next level of the oyster bed, but not for the one after it, which the quest wants, too. The raft costs less.</summary>
    [Fact]
    public void What_he_cannot_pay_to_its_end_is_not_the_next_goal_because_it_is_near()
    {
        using var game = new GuidedGame();
        FinishAll(game);
        // The 1640 Pearls are chosen between two prices: they pay for one more level of the oyster
        // bed, but not for the two that the quest wants.
        foreach (var thing in new[] { "raft 6", "oyster_bed 1", "owns 1640 Pearl" }) Give(game, thing);
        game.Write(static data => (data.CurrentLocation.Value, data.ZoneLevels.Lookup.GetOrCreate("lagoon_croakers", out _).IsUnlocked.Value) = ("Lagoon", true));
        game.Write(_ => game.Get<CurrenciesModel>().Get("Pearl").Data.TotalCollected.Value = 5000);
        (game.Ways.Here, game.Ways.Turned) = (game.Get<ConstructionsModel>().Get("raft").Pos, "Lagoon");
        // Three quests of the Lagoon are open: the one whose reward is taken first, the one for
        // the oyster bed and the one for the raft.
        foreach (var open in new[] { "Quest_Croakers", "Quest_Golden_Pearl", "Quest_Stars_Raft" })
        {
            game.Write(data => data.Quests.Get(open).QuestFinished.Value = false);
            game.Execute(new StartQuestCommand(open));
        }

        game.Write(_ => game.Get<FollowedQuest>().Suggest(game.Get<QuestsModel>().Get("Quest_Croakers")));
        Think(game);
        Assert.Equal("Quest_Croakers", game.Get<FollowedQuest>().Quest?.QuestKey);
        game.Execute(new FinishQuestCommand("Quest_Croakers"));
        Think(game);
        // The raft's quest comes next, though he might begin with the bed at once. A goal that
        // stops half-way isn't counted as one that he can pay for.
        Assert.Equal("Quest_Stars_Raft", game.Get<FollowedQuest>().Quest?.QuestKey);
    }

    /// <summary>He stands at the spring, and could pay for its next level. With one quest fewer the gate stays closed.</summary>
    [Theory]
    [InlineData("Quest_1", "Quest_Rocket_2_0")]
    [InlineData("", "Quest_8")]
    public void Whoever_has_just_opened_the_east_gate_is_led_through_it(string done, string next)
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "upgrades 8", "spring 1", "black_market 1", "burrow 1", "hero_skins 1", "owns 100000 Money", "beside spring" }) Give(game, thing);
        // In the second row the key is empty, and Where leaves it out. That row has one finished
        // quest fewer, which is what keeps the gate closed.
        foreach (var quest in new[] { "Quest_0_1", "Quest_5", "Quest_6", "Quest_7", "Quest_Rocket_1_1", "Quest_Rocket_1", done }.Where(static quest => quest.Length > 0)) Finish(game, quest);
        foreach (var quest in new[] { "Quest_8", "Quest_9", "Quest_Rocket_Main", "Quest_Rocket_2", "Quest_Rocket_2_0" }) game.Execute(new StartQuestCommand(quest));
        game.Write(_ => game.Get<FollowedQuest>().Suggest(game.Get<QuestsModel>().Get("Quest_9")));
        Think(game);
        Assert.True(game.Guidance.Own!.IsClaim);
        // The value isn't used. It is asked for as it would be while a reward waits, so that the
        // choice below is tested after such a look ahead.
        _ = game.Guidance.AfterReward;
        game.Execute(new FinishQuestCommand("Quest_9"));
        Think(game);
        // With the gate open the rocket's next part lies behind it and wins over the spring at
        // which he stands. With the gate closed the spring's own quest comes next.
        Assert.Equal(next, game.Get<FollowedQuest>().Quest?.QuestKey);
    }

    /// <summary>The rocket goes on in another land, where his purse is empty. He has begun this game on another day.</summary>
    [Theory]
    [InlineData("Quest_Raft_Pearl", "raft 10", "Lagoon")]
    [InlineData("Quest_37", "winter_base 5", CoreConstants.LocationZones.WINTER)]
    public void After_the_last_level_of_a_home_comes_what_is_left_in_its_land(string last, string home, string land)
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "snow", "upgrades 12", "spring 4", "black_market 8", "cocoon 5", "campfire_1 4", "campfire_2 1", "campfire_3 1", "ice_works 1", home, "beside winter_base" }) Give(game, thing);
        foreach (var quest in new[] { "Quest_14", "Quest_15", "Quest_16", "Quest_17", "Quest_18", "Quest_20", "Quest_21", "Quest_22", "Quest_23", "Quest_28", "Quest_24", "Quest_33", "Quest_Rocket_1", "Quest_Rocket_1_1", "Quest_Rocket_2", "Quest_Rocket_2_0", "Quest_Rocket_2_1", "Quest_Rocket_2_2", "Quest_Rocket_3", "Quest_Rocket_3_1", "Quest_Raft_First", "Quest_35", "Quest_Stars_Raft", "Quest_Oysters" }) Finish(game, quest);
        // Lagoon is a location of its own, while the winter land belongs to Main. So the location
        // can't be taken from the land's name in both rows.
        game.Write(data => (game.Get<ReactorsModel>().MainReactor.Data.WasActivated.Value, data.CurrentLocation.Value) = (true, land == "Lagoon" ? land : "Main"));
        if (land == "Lagoon") game.Ways.Turned = land;
        // Starts whatever could have been started by now, as in a game that has been played for
        // long. FindAll collects them first, so starting one doesn't disturb the search.
        foreach (var quest in game.Get<QuestsModel>().AllValues.FindAll(static quest => quest is { IsStarted: false, CanStart: true, IsEnabled: true })) game.Execute(new StartQuestCommand(quest.QuestKey));
        // Finishes what could be handed in without a walk, apart from the quest that the test is
        // about. Otherwise such claims would come before the next real goal.
        foreach (var quest in game.Get<QuestsModel>().GetAllAvailableQuests().FindAll(quest => quest.QuestKey != last && game.Get<QuestGoalsModel>().Get(quest.QuestKey).CanHandInAnywhere)) Finish(game, quest.QuestKey);
        game.Execute(new QuestReworkTrackCommand(last, Track: true, IsAutoTrack: true));
        Think(game);
        // Takes the reward of the last quest, and then of each part that the line offers as a
        // result. The loop ends with the first step that isn't handing in, and that is the one to
        // check.
        for (var done = last; done.Length > 0; done = game.Guidance.Own is { Kind: StepKind.HandIn, Part: var part } ? part : "")
        {
            game.Execute(new FinishQuestCommand(done));
            Think(game);
        }

        var next = game.Guidance.Own!;
        // The next place has to be in the same land, although the rocket would call him to another
        // one. The message shows the step that was found.
        Assert.True(next.Place is { } place && Lands.Of(place) == land, $"{next}");
    }

    /// <summary>In Underroot he has chosen something else for a while, and growing on takes long.</summary>
    [Fact]
    public void Whoever_was_out_to_grow_comes_back_to_that()
    {
        const string Growing = "Quest_Rocket_4_1", Market = "Quest_Zone3_1_1";
        using var game = new GuidedGame();
        foreach (var thing in new[] { "snow", "upgrades 20", "spring 10", "winter_base 4", "ice_works 1", "cocoon 2", "cave_market 1", "beside cocoon" }) Give(game, thing);
        game.Write(_ => game.Get<ReactorsModel>().MainReactor.Data.WasActivated.Value = true);
        foreach (var quest in new[] { "Quest_Rocket_2", "Quest_Rocket_3", "Quest_31" }) Finish(game, quest);
        foreach (var quest in new[] { "Quest_Rocket_Main", "Quest_Rocket_4", Growing, Market, "Quest_32" }) game.Execute(new StartQuestCommand(quest));
        // Growing is followed first, on the game's own account. This is the goal that has to come
        // back after both detours.
        game.Execute(new QuestReworkTrackCommand(Growing, Track: true, IsAutoTrack: true));
        Think(game);
        // The market is the player's choice and takes the line. Then the cocoon grows by a size,
        // so the state has changed by the time he gives the market up.
        game.Execute(new QuestReworkTrackCommand(Market, Track: true));
        Give(game, "cocoon 3");
        Think(game);
        // The first way back: he puts his choice aside. Growing returns, not one of the other open
        // quests.
        game.Execute(new NotNowCommand());
        Think(game);
        Assert.Equal((Growing, "cocoon"), (game.Guidance.Next!.Quest, game.Guidance.Next.About));

        // The second way back: another choice, which this time is finished. The same goal has to
        // return after it.
        game.Execute(new QuestReworkTrackCommand("Quest_32", Track: true));
        Think(game);
        game.Execute(new FinishQuestCommand("Quest_32"));
        Think(game);
        Assert.Equal((Growing, "cocoon"), (game.Guidance.Next.Quest, game.Guidance.Next.About));

    }

    /// <summary>He was out for the Lagoon, and has bought something at home meanwhile. The rocket goes on in Underroot.</summary>
    [Fact]
    public void After_what_he_has_chosen_the_line_says_the_same_as_before()
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "snow", "upgrades 20", "spring 10", "winter_base 4", "ice_works 1", "cocoon 2", "cave_market 1", "owns 100000 Money", "beside spring" }) Give(game, thing);
        game.Write(_ => game.Get<ReactorsModel>().MainReactor.Data.WasActivated.Value = true);
        foreach (var quest in new[] { "Quest_0_1", "Quest_1", "Quest_5", "Quest_Rocket_2", "Quest_Rocket_3", "Quest_31" }) Finish(game, quest);
        foreach (var quest in new[] { "Quest_Rocket_Main", "Quest_Rocket_4", "Quest_Rocket_4_1", "Quest_9", "Quest_Raft_First" }) game.Execute(new StartQuestCommand(quest));
        // The Lagoon's quest is suggested and becomes the goal, though the rocket is open at the
        // same time. Its key is checked before he turns aside, so the end can be compared with it.
        game.Write(_ => game.Get<FollowedQuest>().Suggest(game.Get<QuestsModel>().Get("Quest_Raft_First")));
        Think(game);
        Assert.Equal("Quest_Raft_First", game.Get<FollowedQuest>().Quest?.QuestKey);
        game.Execute(new QuestReworkTrackCommand("Quest_9", Track: true));
        Think(game);
        // The wardrobe completes what he has chosen, and its reward is taken below.
        Give(game, "hero_skins 1");
        Think(game);
        game.Execute(new FinishQuestCommand("Quest_9"));
        Think(game);
        // The goal from before has to come back. If the line chose anew from where he stands, it
        // could just as well be the rocket.
        Assert.Equal("Quest_Raft_First", game.Get<FollowedQuest>().Quest?.QuestKey);
    }

    /// <summary>Its first level costs a third of what the raft's next one does.</summary>
    [Fact]
    public void The_oyster_bed_comes_before_the_dearer_raft()
    {
        using var game = new GuidedGame();
        FinishAll(game);
        Give(game, "raft 3");
        game.Write(static data => data.CurrentLocation.Value = "Lagoon");
        (game.Ways.Here, game.Ways.Turned) = (game.Get<ConstructionsModel>().Get("raft").Pos, "Lagoon");
        // Of all finished quests these four of the Lagoon are opened again, but only two of them
        // are started for now. The others follow once the first is done, as they would in play.
        foreach (var open in new[] { "Quest_35", "Quest_Oysters", "Quest_Stars_Raft", "Quest_Raft_Pearl" }) game.Write(data => data.Quests.Get(open).QuestFinished.Value = false);
        foreach (var open in new[] { "Quest_35", "Quest_Raft_Pearl" }) game.Execute(new StartQuestCommand(open));
        game.Write(_ => game.Get<FollowedQuest>().Suggest(game.Get<QuestsModel>().Get("Quest_35")));
        Think(game);
        // The fourth level completes Quest_35, so the line offers its reward before it looks for
        // the next goal.
        Give(game, "raft 4");
        Assert.True(game.Guidance.Own!.IsClaim);
        game.Execute(new FinishQuestCommand("Quest_35"));
        foreach (var open in new[] { "Quest_Oysters", "Quest_Stars_Raft" }) game.Execute(new StartQuestCommand(open));
        Think(game);
        // Now the raft and the oyster bed compete. The step is checked by the building that it is
        // about, as that is where the lower price shows.
        Assert.Equal("oyster_bed", game.Guidance.Own.About);
    }

    /// <summary>He isn't left alone with it: another one takes its place, and it comes back once nothing else is left, or he has slept on it.</summary>
    [Fact]
    public void What_the_player_does_not_want_now_makes_room_for_another_quest()
    {
        using var game = new GuidedGame();
        foreach (var quest in new[] { "Quest_0_1", "Quest_1" }) game.Execute(new StartQuestCommand(quest));
        Think(game);
        // Which of the two comes first doesn't matter here, so the key is read and not written
        // down.
        var first = game.Guidance.Next!.Quest;
        // An empty key with Track: false lays the current goal aside. The guidance has to remember
        // that, or it would choose the same one again at the next thought.
        game.Execute(new QuestReworkTrackCommand("", Track: false));
        Think(game);
        var second = game.Guidance.Next!.Quest;
        Assert.NotEqual(first, second);
        // Some Coins change what is worth doing and make it think again. The quest that was laid
        // aside must not slip back in because of that.
        Give(game, "owns 5 Money");
        Think(game);
        Assert.Equal(second, game.Guidance.Next.Quest);
        // Nothing else is left now, so the first one comes back by itself.
        Finish(game, second);
        Think(game);
        Assert.Equal(first, game.Guidance.Next.Quest);
    }

    /// <summary>Whoever has done all that was asked of him still has something to look forward to, but nothing that takes hours.</summary>
    [Theory]
    [InlineData("owns 100000 Money", StepKind.Buy)]
    [InlineData("", StepKind.Earn)]
    public void Nobody_waits_while_he_can_save_up_for_something(string has, StepKind kind)
    {
        using var game = new GuidedGame();
        FinishAll(game);
        if (has.Length > 0) Give(game, has);
        Think(game);
        // The quest is empty, as all are finished: the step is mere advice. With plenty of Coins
        // it is something to buy, without any it is something to save for.
        Assert.Equal((kind, ""), (game.Guidance.Next!.Kind, game.Guidance.Next.Quest));
        // The target stays at 1000 or less even for somebody rich, so that he isn't told to work
        // for hours.
        Assert.InRange(game.Guidance.Next.Target, 0, 1000);
    }

    /// <summary>His Coins rise and fall meanwhile, so other things become cheap, and this one doesn't look so any more.</summary>
    [Fact]
    public void Whoever_waits_hears_of_the_same_purchase_until_he_has_made_it()
    {
        using var game = new GuidedGame();
        FinishAll(game);
        foreach (var thing in new[] { "upgrades 9", "spring 5", "black_market 3" }) Give(game, thing);
        // It isn't fixed in the test at which wealth a purchase is named. Three amounts are tried,
        // and the first that leads to one is used.
        foreach (var coins in new[] { 3000.0, 30000, 300000 })
        {
            Have(coins);
            // Another kind of step, or one without prices, says nothing about purchases, so the
            // next amount is tried.
            if (game.Guidance.Next is not { Kind: StepKind.Pay or StepKind.Buy, Prices: { } prices } told) continue;
            // These are multiples of the price of what he was told. He has somewhat more than it,
            // then a thousand times as much, then four times, and in all three cases the same
            // purchase has to be named.
            foreach (var share in new[] { 1.2, 1000, 4 })
            {
                // Rounded up, so that he has whole Coins and not less than the price.
                Have(Math.Ceiling(prices[CurrencyKeys.Money].ToDoubleUnsafe() * share));
                Assert.Equal((told.Kind, told.About), (game.Guidance.Next!.Kind, game.Guidance.Next.About));
            }

            return;
        }

        // Only reached if none of the three amounts has led to a purchase. Without this the test
        // would pass without having checked anything.
        Assert.Fail($"He is told {game.Guidance.Next}");

        // Sets the amount to exactly this number. Adding wouldn't do, since his Coins also have to
        // fall.
        void Have(double coins) => game.Write(data => data.Currencies.Lookup.GetOrCreate(CurrencyKeys.Money, out _).Amount.Value = (BigDouble)coins);
    }

    /// <summary>What the player has chosen comes before that, and the repair's end calls him from nothing either.</summary>
    [Fact]
    public void The_last_part_of_the_rocket_leads_to_it()
    {
        using var game = new GuidedGame();
        foreach (var quest in new[] { "Quest_5", "Quest_Rocket_1", "Quest_Rocket_2", "Quest_Rocket_3" }) Finish(game, quest);
        game.Execute(new StartQuestCommand("Quest_Rocket_Main"));
        Choose("Quest_0_1");
        Assert.Equal("Quest_0_1", Followed());

        // The last part is finished while he follows his own choice. The rocket waits until that
        // choice is done, and only then leads him there.
        game.Execute(new FinishQuestCommand("Quest_Rocket_4"));
        Assert.Equal("Quest_0_1", Followed());
        game.Execute(new FinishQuestCommand("Quest_0_1"));
        Assert.Equal(("Quest_Rocket_Main", "Quester_Rocket_Main"), (Followed(), game.Guidance.Target?.Key));

        Choose("Quest_1");
        // The repair begins while he follows another choice. It takes time, and starting it must
        // not change the goal.
        game.Execute(new StartConstructionProgressCommand("Quester_Rocket_Main"));
        Assert.Equal("Quest_1", Followed());
        Assert.Equal("Quester_Rocket_Main", game.Get<QuestSteps>().WaitOf("Quest_Rocket_Main")?.Place?.Building); // who asks for it isn't led to prey
        // Nine hours are enough for the repair to end. That makes the rocket ready, but it calls
        // him only once Quest_1 is finished.
        Give(game, "waits 9 hours");
        Assert.Equal("Quest_1", Followed());
        game.Execute(new FinishQuestCommand("Quest_1"));
        Assert.Equal("Quest_Rocket_Main", Followed());

        void Choose(string quest)
        {
            game.Execute(new StartQuestCommand(quest));
            game.Execute(new QuestReworkTrackCommand(quest, Track: true));
        }

        // Lets the guidance finish its thoughts first, so that a key read here isn't left from
        // before the last change.
        string? Followed()
        {
            Think(game);
            return game.Guidance.Next?.Quest;
        }
    }

    /// <summary>Somebody rich with a small nest: it makes all else easier.</summary>
    [Fact]
    public void What_costs_next_to_nothing_comes_before_a_hunt()
    {
        using var game = new GuidedGame();
        foreach (var quest in new[] { "Quest_0_1", "Quest_1", "Quest_2", "Quest_3", "Quest_4", "Quest_5", "Quest_6", "Quest_7", "Quest_8", "Quest_9", "Quest_10", "Quest_17" }) Finish(game, quest);
        foreach (var quest in new[] { "Quest_25", "Quest_Rocket_1_1" }) game.Execute(new StartQuestCommand(quest));
        // The Coins are enough for the nest's next level. The hunt for the rocket is open as well,
        // and without the Coins nothing would speak against it.
        Give(game, "owns 300 Money");
        Think(game);
        Assert.Equal((StepKind.Pay, "upgrades"), (game.Guidance.Next!.Kind, game.Guidance.Next.About));
    }

    /// <summary>The jar is ready, and leads to the rocket's nose. Then it goes on in the new land.</summary>
    [Fact]
    public void What_brings_the_big_aim_forward_at_once_is_the_next_goal()
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "snow", "winter_base 4", "ice_works 1", "beside winter_base" }) Give(game, thing);
        foreach (var part in new[] { "Quest_Rocket_1", "Quest_Rocket_2", "Quest_Rocket_3" }) Finish(game, part);
        foreach (var quest in new[] { "Quest_Rocket_Main", "Quest_37" }) game.Execute(new StartQuestCommand(quest));
        // The jar's quest is tracked from the start. It leads on towards the rocket, so it has to
        // stay the goal when the cubes for it are there.
        game.Execute(new QuestReworkTrackCommand("Quest_37", Track: true, IsAutoTrack: true));
        Think(game);
        Give(game, "owns 100 WinterGem_1");
        Think(game);
        Assert.Equal("Quest_37", game.Guidance.Next!.Quest);
        game.Execute(new FinishQuestCommand("Quest_37"));
        Think(game);
        // After the reward the jar itself is next: the target is the Reactor and the task tells
        // him to strike it.
        Assert.Equal(("Reactor", StepTexts.STRIKE), (game.Guidance.Target?.Building, game.Guidance.Next.Task.Key));
        // Striking it opens the way to Underroot. The cocoon there is the next thing that brings
        // the rocket forward.
        game.Write(_ => game.Get<ReactorsModel>().MainReactor.Data.WasActivated.Value = true);
        Think(game);
        Assert.Equal("cocoon", game.Guidance.Next!.About);
    }

    /// <summary>On the Steps there are wishes that he could fulfil sooner.</summary>
    [Fact]
    public void Who_comes_back_is_led_to_the_big_aim_in_the_newest_land()
    {
        using var game = new GuidedGame();
        // He stands beside the medal shop with enough Bronze for Quest_16, so the nearer and
        // quicker wish is at hand.
        foreach (var thing in new[] { "snow", "medal_shop 1", "owns 100 Metall1", "owns 550 SnowFlake", "beside medal_shop" }) Give(game, thing);
        foreach (var done in new[] { "Quest_15", "Quest_Rocket_1", "Quest_Rocket_2_2", "Quest_Rocket_2" }) Finish(game, done);
        foreach (var quest in new[] { "Quest_Rocket_Main", "Quest_16" }) game.Execute(new StartQuestCommand(quest));
        Think(game);
        // No quest has been tracked or suggested. The guidance chooses by itself, and it has to be
        // the base in the snow, which the rocket needs.
        Assert.Equal("winter_base", game.Guidance.Next!.About);
        // A few Coins are a reason to think again, but not to choose anew.
        Give(game, "owns 10 Money");
        Think(game);
        Assert.Equal("winter_base", game.Guidance.Next.About);
    }

    /// <summary>He saves up for a campfire when the portal opens, or has just brought the fins home, where wishes wait that he could pay at once.</summary>
    [Theory]
    [InlineData("Reactor", "Quest_30", "cocoon")]
    [InlineData("Quester_Rocket_Main", "Quest_Rocket_3", "campfire_1")]
    public void Once_the_big_aim_goes_on_in_a_newer_land_that_is_the_next_goal(string beside, string followed, string next)
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "snow", "owns 5000 Money", "winter_base 2", $"beside {beside}" }) Give(game, thing);
        foreach (var done in new[] { "Quest_21", "Quest_28", "Quest_29", "Quest_Rocket_1_1", "Quest_Rocket_1", "Quest_Rocket_2_0", "Quest_Rocket_2_1", "Quest_Rocket_2_2", "Quest_Rocket_2", "Quest_Rocket_3_1" }) Finish(game, done);
        // In this row the fins were brought home earlier. In the other one that quest is the one
        // being followed, so it must still be open.
        if (followed == "Quest_30") Finish(game, "Quest_Rocket_3");
        game.Write(static data => data.Quests.Get("Quest_9").QuestFinished.Value = false); // the wardrobe
        foreach (var quest in new[] { "Quest_Rocket_Main", "Quest_9", followed }) game.Execute(new StartQuestCommand(quest));
        game.Execute(new QuestReworkTrackCommand(followed, Track: true, IsAutoTrack: true));
        Think(game);
        Assert.Equal(followed, game.Get<FollowedQuest>().Quest?.QuestKey);
        // The portal opens while he still saves up for the fire. That alone doesn't call him away,
        // as the check after the next thought shows.
        if (followed == "Quest_30") game.Write(_ => game.Get<ReactorsModel>().MainReactor.Data.WasActivated.Value = true);
        Think(game);
        Assert.Equal(followed, game.Get<FollowedQuest>().Quest?.QuestKey);
        Finish(game, followed);
        Think(game);
        // With the followed quest done, the line goes to the newest land: to the cocoon if the
        // portal is open, otherwise to the first campfire. The wardrobe, for which he has the
        // Coins, has to wait.
        Assert.Equal(next, game.Guidance.Next!.About);
    }

    /// <summary>For the next health upgrade he has no Coins left, the garden costs none, and behind the new gate are Magpies for the rocket.</summary>
    [Fact]
    public void What_he_is_out_for_stays_whatever_he_could_do_nearer()
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "east", "upgrades 9", "pond 1", "spring 4", "burrow 4", "black_market 6", "owns 2000 Money" }) Give(game, thing);
        foreach (var done in new[] { "Quest_17", "Quest_Rocket_1_1", "Quest_Rocket_1", "Quest_Rocket_2_0" }) Finish(game, done);
        // "east" has finished both, and the chained assignment opens them again together. All
        // others stay finished.
        game.Write(static data => data.Quests.Get("Quest_12").QuestFinished.Value = data.Quests.Get("Quest_13").QuestFinished.Value = false); // health upgrades, and the garden
        game.Ways.Here = new(150, 0, 0);
        foreach (var quest in new[] { "Quest_Rocket_Main", "Quest_12" }) game.Execute(new StartQuestCommand(quest));
        game.Execute(new QuestReworkTrackCommand("Quest_12", Track: true, IsAutoTrack: true));
        Think(game);
        Assert.Equal((StepKind.Buy, "Quest_12"), (game.Guidance.Own!.Kind, game.Guidance.Own.Quest));

        // One upgrade is bought and his Coins are gone, so the quest can't go on at once. That is
        // when other goals look better.
        game.Write(static data => (data.Upgrades.Get("HP").Lvl.Value, data.Currencies.Get("Money").Amount.Value) = (1, 0));
        Think(game);
        Assert.Equal("Quest_12", game.Guidance.Own.Quest);
        // The gate opens, and behind it a part of the rocket is within reach. He stays with what
        // he has begun.
        game.Write(static data => data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true);
        Think(game);
        Assert.Equal("Quest_12", game.Guidance.Own.Quest);
        Finish(game, "Quest_12");
        Think(game);
        // Only the finished quest makes room, and then the rocket comes next, although the
        // garden's quest is open, too.
        Assert.Equal("Quest_Rocket_2_1", game.Guidance.Own.Quest);
    }

    /// <summary>He has earned it for a long time, and the next part of the rocket waits behind it.</summary>
    [Fact]
    public void Whoever_has_opened_the_second_gate_is_not_called_back_to_the_first_island()
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "east", "upgrades 6", "spring 4", "burrow 2", "black_market 3" }) Give(game, thing);
        foreach (var done in new[] { "Quest_Rocket_1_1", "Quest_Rocket_1", "Quest_Rocket_2_0" }) Finish(game, done);
        game.Write(static data =>
        {
            // He knows a creature from the Steps, so he counts as somebody who has been there.
            data.Units.Lookup.GetOrCreate("leafling", out _).CaughtOnce.Value = true;
            data.Quests.Get("Quest_6").QuestFinished.Value = false; // the burrow's third level
        });
        game.Ways.Here = new(150, 0, 0);
        foreach (var quest in new[] { "Quest_Rocket_Main", "Quest_6" }) game.Execute(new StartQuestCommand(quest));
        game.Execute(new QuestReworkTrackCommand("Quest_6", Track: true, IsAutoTrack: true));
        Think(game);
        Assert.Equal("Quest_6", game.Guidance.Own!.Quest);
        // Here the opened gate does change the goal. He is on the Steps, the followed quest would
        // call him back to the first island, and the rocket's part behind the gate has just been
        // started.
        game.Write(static data => data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true);
        game.Execute(new StartQuestCommand("Quest_Rocket_2_1"));
        Think(game);
        Assert.Equal("Quest_Rocket_2_1", game.Guidance.Own.Quest);
    }

    /// <summary>He has paid for one level, or has turned aside for something that pays for itself. The Magpies of the rocket can wait.</summary>
    [Theory]
    [InlineData("Quest_17")]
    [InlineData("Quest_12")]
    public void What_he_has_begun_stays_until_it_is_done(string begun)
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "east", "upgrades 9", "pond 1", "spring 4", "burrow 4", "black_market 4", "owns 800 Money" }) Give(game, thing);
        foreach (var done in new[] { "Quest_Rocket_1_1", "Quest_Rocket_1", "Quest_Rocket_2_0" }) Finish(game, done);
        game.Write(static data => data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true);
        // Only the quest of this row is opened again, so it competes with the rocket alone.
        game.Write(data => data.Quests.Get(begun).QuestFinished.Value = false);
        (game.Ways.Here, game.Ways.Turned) = (game.Get<ConstructionsModel>().Get("black_market").Pos, Lands.Steps); // he has only come home for this
        foreach (var quest in new[] { "Quest_Rocket_Main", begun }) game.Execute(new StartQuestCommand(quest));
        Think(game);
        game.Execute(new QuestReworkTrackCommand(begun, Track: true, IsAutoTrack: true));
        Think(game);
        Assert.Equal(begun, game.Guidance.Own!.Quest);

        // The two ways of having begun: for Quest_12 he has walked off to the Steps, for Quest_17
        // one more level of the market is paid.
        if (begun == "Quest_12") game.Ways.Here = new(150, 0, 0);
        else game.Write(static data => data.Constructions.Get("black_market").Lvl.Value = 5);
        // Without Coins the quest can't be paid any further. It has to stay the goal all the same,
        // with Earn as its step.
        game.Write(static data => data.Currencies.Get("Money").Amount.Value = 0);
        Think(game);
        Assert.Equal((StepKind.Earn, begun), (game.Guidance.Own.Kind, game.Guidance.Own.Quest));
    }

    /// <summary>He could fulfil other wishes at once, but none of them helps as much.</summary>
    [Theory]
    [InlineData(false, 0, "Quest_Rocket_2_0")]
    [InlineData(true, 5000, "Quest_11")]
    [InlineData(true, 0, "Quest_11")]
    public void After_the_lamps_the_line_leads_to_the_first_crab(bool hasLamps, int coins, string next)
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "east", "upgrades 9", "spring 4", "burrow 4", "black_market 6", $"owns {coins} Money" }) Give(game, thing);
        foreach (var done in new[] { "Quest_Rocket_1_1", "Quest_Rocket_1" }) Finish(game, done);
        game.Write(static data =>
        {
            // The crab, the garden and the den are opened again, so there are three wishes among
            // which the line has to choose after the lamps.
            foreach (var open in new[] { "Quest_11", "Quest_13", "Quest_15" }) data.Quests.Get(open).QuestFinished.Value = false;
            data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true;
        });
        game.Ways.Here = new(150, 0, 0);
        foreach (var quest in new[] { "Quest_Rocket_Main", "Quest_Rocket_2_0" }) game.Execute(new StartQuestCommand(quest));
        // Without the lamps their quest is the goal. Once they are delivered, the crab comes
        // first, with or without Coins for the other wishes.
        if (hasLamps) Finish(game, "Quest_Rocket_2_0");
        Think(game);
        Assert.Equal(next, game.Guidance.Own!.Quest);
        // From another place other wishes are nearer. The goal has to be the same there.
        game.Ways.Here = new(95, 0, 135);
        Think(game);
        Assert.Equal(next, game.Guidance.Own.Quest);
    }

    /// <summary>The den was paid so that Grumble comes, who has what the rocket's cockpit is cast from. The garden could be paid at once, and lies far away.</summary>
    [Theory]
    [InlineData("Quest_Rocket_2_2")]
    [InlineData("Quest_15")] // it asks for the den alone
    public void Whoever_has_paid_for_a_way_goes_on_with_what_it_leads_to(string followed)
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "east", "upgrades 11", "spring 6", "burrow 4", "black_market 6", "owns 13800 Money", "beside level_boss" }) Give(game, thing);
        foreach (var done in new[] { "Quest_17", "Quest_Rocket_1_1", "Quest_Rocket_1", "Quest_Rocket_2_0", "Quest_Rocket_2_1" }) Finish(game, done);
        game.Write(static data => data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true);
        // The garden is opened again as the tempting alternative. He keeps enough Coins after
        // paying for the den.
        game.Write(static data => data.Quests.Get("Quest_13").QuestFinished.Value = false); // the garden
        foreach (var quest in new[] { "Quest_Rocket_Main", "Quest_Rocket_2", "Quest_Rocket_2_2", "Quest_13", "Quest_15" }) game.Execute(new StartQuestCommand(quest));
        Think(game);
        game.Execute(new QuestReworkTrackCommand(followed, Track: true, IsAutoTrack: true));
        Think(game);
        Assert.Equal((StepKind.Pay, "level_boss"), (game.Guidance.Own!.Kind, game.Guidance.Own.Place!.Value.Building));
        // The den is given and not bought, so its price is taken from his Coins by hand: 13800 -
        // 8800 = 5000.
        game.Write(static data => data.Currencies.Get(CurrencyKeys.Money).Amount.Value = 8800);
        Give(game, "level_boss 1");
        Think(game);
        // In the second row this is the quest that he follows, and it ends with the den. The line
        // then has to go on to the rocket's part for which the den is useful, and tell him to call
        // the giant.
        game.Execute(new FinishQuestCommand("Quest_15"));
        Think(game);
        Assert.Equal(("Quest_Rocket_2_2", StepTexts.CALL), (game.Guidance.Own.Quest, game.Guidance.Own.Hint.Key));

        // With this Bronze in his basket he has what the cockpit needs. The quest stays, and the
        // step sends him to sell, as Bronze isn't taken at the rocket while he carries it.
        Give(game, "carries 22 Metall1");
        Think(game);
        Assert.Equal(("Quest_Rocket_2_2", StepKind.Sell), (game.Guidance.Own.Quest, game.Guidance.Own.Kind));
    }

    /// <summary>He has lamps for the rocket with him, and it is a long way home. Whoever has left the den brings them there.</summary>
    [Theory]
    [InlineData("level_boss", "Quest_Rocket_2_2")]
    [InlineData("bot_shop", "Quest_Rocket_2_0")]
    public void Whoever_has_just_paid_for_the_den_calls_its_giant_before_he_goes_home(string beside, string next)
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "east", "upgrades 11", "spring 6", "burrow 4", "black_market 6", "level_boss 1", $"beside {beside}" }) Give(game, thing);
        foreach (var done in new[] { "Quest_17", "Quest_Rocket_1_1", "Quest_Rocket_1", "Quest_15" }) Finish(game, done);
        game.Write(static data => data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true);
        foreach (var quest in new[] { "Quest_Rocket_Main", "Quest_Rocket_2", "Quest_Rocket_2_0", "Quest_Rocket_2_1", "Quest_Rocket_2_2" }) game.Execute(new StartQuestCommand(quest));
        // Three lamps in the basket are a reason to go home. Beside the den the giant comes first;
        // beside the crabs' shop, a different place, the lamps do.
        Give(game, "carries 3 RocketLamp");
        Think(game);
        Assert.Equal(next, game.Guidance.Own!.Quest);
    }

    /// <summary>Beside the root market live Mites. Glowbugs pay three times as much, but far away.</summary>
    [Theory]
    [InlineData(10, "mite")]
    [InlineData(5000, "glowbug")]
    public void For_a_little_nobody_is_sent_far(int missing, string prey)
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "snow", "upgrades 9", "spring 6", "cocoon 2", "cave_market 1", "beside cave_market" }) Give(game, thing);
        game.Write(_ => game.Get<ReactorsModel>().MainReactor.Data.WasActivated.Value = true);
        // The number that is missing decides how far he is sent. For 10 the Mites beside him will
        // do, while for 5000 the better pay outweighs the way to the Glowbugs.
        Assert.Equal(prey, game.Get<PreyFinder>().FindBest("", "CaveMoney", missing).Ring?.UnitKey);
    }

    /// <summary>There are two fields of Hoppers. To the other one he was led when he asked before.</summary>
    [Fact]
    public void Whoever_asks_who_brings_some_Coins_is_led_to_the_nearest_field()
    {
        using var game = new GuidedGame();
        // Both fields are asked for in one game, one after the other. The first answer must not
        // stick: no errand is given here, so there is nothing to stay with.
        foreach (var (x, z, field) in new[] { (20, 8, "meadow"), (-22, -8, "west_meadow") })
        {
            Give(game, $"at {x} {z}");
            // Only 9 Coins are asked for, so a single catch or two are enough and nearness matters
            // most.
            Assert.Equal(game.Get<UnitZonesModel>().Get(field).Pos, game.Guidance.StepTo(CurrencyKeys.Money, 9).Place!.Value.Position);
        }
    }

    /// <summary>Slingers pay twice as much in a minute as Bubbles, but live far back.</summary>
    [Theory]
    [InlineData(270, 0, "bubble")]
    [InlineData(160, 10, "slinger")]
    public void For_Coins_nobody_is_called_far_back(int x, int z, string prey)
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "east", "upgrades 12", "spring 8", "HP 10", $"at {x} {z}" }) Give(game, thing);
        game.Write(static data =>
        {
            data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true;
            // All three are known to him, so none of them is preferred or left out because it is
            // new.
            foreach (var unit in new[] { "slinger", "snapper", "bubble" }) data.Units.Lookup.GetOrCreate(unit, out _).CaughtOnce.Value = true;
        });
        // From 160 the Slingers are named even for the same 5000 Coins; from 270 they would lie
        // behind him, and he stays with the Bubbles.
        Assert.Equal(prey, game.Get<PreyFinder>().FindBest("", CurrencyKeys.Money, 5000).Ring?.UnitKey);
    }

    /// <summary>A single Leafling pays what was missing, and the nest is far away.</summary>
    [Fact]
    public void Nobody_goes_far_home_with_a_single_animal()
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "snow", "upgrades 9", "at 124 -18" }) Give(game, thing);
        var (hero, price) = (game.Get<HeroesModel>().LocationPlayer, game.Get<UpgradeConstructionsModel>().Get("level_boss").UpgradePrices[CurrencyKeys.Money]);
        // He owns 6 less than the price and carries 10, so he has enough in all and only has to
        // sell. How full his basket is decides whether that is worth the way.
        Give(game, $"owns {(price - 6).ToDoubleUnsafe()} Money");
        Give(game, "carries 10 Money");
        game.Execute(new StartQuestCommand("Quest_15"));
        game.Execute(new QuestReworkTrackCommand("Quest_15", Track: true));
        // With the basket 3 % full he first catches more beside him, with half a load he goes
        // home. The last entry is again 3 %, but now the way home has begun.
        foreach (var (share, kind, place) in new[] { (0.03, StepKind.Earn, "leafling"), (0.5, StepKind.Sell, "upgrades"), (0.03, StepKind.Sell, "upgrades") }) // then it leads home, and stays with that
        {
            // Only the fill of the basket changes. The 10 Coins in it stay the same through all
            // three entries.
            game.Write(_ => hero.Data.Cargo.Value = hero.CargoSize * share);
            Assert.Equal((kind, place), (game.Guidance.Next!.Kind, game.Guidance.Target?.Key));
        }
    }

    /// <summary>The next ones come within a second.</summary>
    [Fact]
    public void Whoever_has_caught_the_last_of_a_herd_isnt_sent_to_others()
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "snow", "upgrades 9" }) Give(game, thing);
        game.Ways.Here = game.Get<UnitZonesModel>().Get("nut_grove").Pos;
        var (herd, isTempted) = (Find("Quest_15"), false);
        // The herd is empty, and nothing is about to come back either. Even so it has to stay his
        // prey for the same errand.
        game.Write(_ => (herd.Data.UnitCount.Value, herd.Data.RespawnUnitCount.Value) = (0, 0));
        // He visits the rings of other animals in the same land that bring Coins, too, which are
        // the places where a change would be most tempting.
        foreach (var other in game.Get<Sources>().RingsOf(CurrencyKeys.Money).Where(ring => ring.UnitKey != herd.UnitKey && Lands.Of(ring) == Lands.Of(herd)))
        {
            game.Ways.Here = other.Pos;
            // The ring's key serves as a new errand, to which no earlier answer belongs. It shows
            // what would be chosen there if nothing had been chosen before.
            isTempted |= Find(other.Key).UnitKey != herd.UnitKey; // for something new he goes to whoever is near
            Assert.Equal(herd, Find("Quest_15"));
        }

        // At least one place has to lead to others when asked anew. Otherwise staying with the
        // herd would prove nothing.
        Assert.True(isTempted);

        // The errand is the name under which an answer is remembered. The same name gives
        // steadiness, a new one a fresh choice.
        UnitZoneModel Find(string errand) => game.Get<PreyFinder>().FindBest(errand, CurrencyKeys.Money, 10).Ring!;
    }

    /// <summary>Even if he catches few of them.</summary>
    [Fact]
    public void Who_stands_among_those_that_pay_more_is_not_sent_to_others()
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "upgrades 3", "burrow 1" }) Give(game, thing);
        // The Nutters are known to him, with ten caught, so they aren't ruled out as strangers.
        game.Write(static data => (data.Units.Lookup.GetOrCreate("nutter", out _).CaughtOnce.Value, data.Units.Lookup.GetOrCreate("nutter", out _).CaughtCount.Value) = (true, 10));
        game.Ways.Here = game.Get<UnitZonesModel>().AllValues.First(static ring => ring.UnitKey == "nutter").Pos;
        Assert.Equal("nutter", Find("Quest_5"));
        // He has caught only 5 of them, which is poor. The clock then moves on by two minutes and
        // the short wait lets the game take notice, so the answer isn't just an old one.
        game.Get<PreyFinder>().Judge(game.Get<UnitsModel>().Get("nutter"), 600, 5);
        Clock.UtcNow += TimeSpan.FromMinutes(2);
        PlayedGame.Wait(0.1);
        Assert.Equal("nutter", Find("Quest_6")); // also for something new
        Assert.Equal("nutter", Find("Quest_5"));
        // Away from them, their poor yield counts again: neither the old errand nor a new one
        // leads back to them.
        game.Ways.Here = new(44, 0, 78);
        Assert.NotEqual("nutter", Find("Quest_5"));
        Assert.NotEqual("nutter", Find("Quest_8")); // from there others do better

        string Find(string errand) => game.Get<PreyFinder>().FindBest(errand, CurrencyKeys.Money, 75).Ring!.UnitKey;
    }

    /// <summary>Hoppers live in the east and in the south-west of the nest.</summary>
    [Fact]
    public void Of_two_rings_with_the_same_animals_the_line_stays_with_one_until_it_is_empty()
    {
        using var game = new GuidedGame();
        var (east, west) = (game.Get<UnitZonesModel>().Get("meadow"), game.Get<UnitZonesModel>().Get("west_meadow"));
        game.Ways.Here = east.Pos;
        Assert.Equal(east, Find());
        // At these places the western ring is the nearer one or close to it. The errand is the
        // same as before, so the eastern ring stays.
        foreach (var place in new Vector3[] { new(-22, 0, 26), new(-20, 0, 0), new(-12, 0, -15) })
        {
            game.Ways.Here = place;
            Assert.Equal(east, Find());
        }

        // Nothing is left in the east and nothing is on its way back. Now the other ring has to be
        // named.
        game.Write(_ => (east.Data.UnitCount.Value, east.Data.RespawnUnitCount.Value) = (0, 0));
        Assert.Equal(west, Find());

        UnitZoneModel? Find() => game.Get<PreyFinder>().FindBest("Quest_0_1", CurrencyKeys.Money, 10).Ring;
    }

    [Fact]
    public void Who_has_come_to_the_other_ring_of_these_animals_stays_there_though_he_catches_the_last_one()
    {
        using var game = new GuidedGame();
        var (east, west) = (game.Get<UnitZonesModel>().Get("meadow"), game.Get<UnitZonesModel>().Get("west_meadow"));
        game.Ways.Here = east.Pos;
        Assert.Equal(east, Find());
        // This time he goes further into the western ring than in the test above, and the answer
        // changes with him.
        foreach (var place in new Vector3[] { new(-35, 0, -6), new(-2, 0, -20) })
        {
            game.Ways.Here = place;
            Assert.Equal(west, Find());
        }

        // He stands at the side of the western ring when it becomes empty. Unlike the eastern ring
        // above, which he had left, this one is kept.
        game.Ways.Here = west.Pos + new Vector3(22, 0, 0);
        game.Write(_ => (west.Data.UnitCount.Value, west.Data.RespawnUnitCount.Value) = (0, 0));
        Assert.Equal(west, Find());

        UnitZoneModel? Find() => game.Get<PreyFinder>().FindBest("Quest_0_1", CurrencyKeys.Money, 10).Ring;
    }

    /// <summary>They live farther away than those whom he knows.</summary>
    [Theory]
    [InlineData("mites", "glowbug")]
    [InlineData("crumblers", "crumbler")]
    public void Whoever_has_heard_of_better_prey_is_led_there(string news, string prey)
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "snow", "upgrades 12", "spring 6", "cocoon 3", "cave_market 1", "beside cocoon" }) Give(game, thing);
        game.Write(_ => game.Get<ReactorsModel>().MainReactor.Data.WasActivated.Value = true);
        Finish(game, "Quest_Zone3_1_1");
        // He stands among the Glowbugs, so the first answers are those for somebody who is already
        // at good prey.
        game.Ways.Here = game.Get<UnitZonesModel>().Get("glowbugs").Pos;
        Assert.Equal("glowbug", Find());
        game.Ways.News = news;
        Assert.Equal("glowbug", Find()); // he has just arrived there
        // Back at the cocoon the news have their effect: each row leads to the animals that it
        // tells of, though others live nearer.
        game.Ways.Here = game.Get<ConstructionsModel>().Get("cocoon").Pos;
        Assert.Equal(prey, Find());

        string? Find() => game.Get<PreyFinder>().FindBest("Quest_Rocket_4_1", "CaveMoney", 100).Ring?.UnitKey;
    }

    /// <summary>He has bought the nest's third level, which has brought Puffers, and goes there for the spring. Also who has read nothing of them stays with those at which he stands.</summary>
    [Theory]
    [InlineData("blossoms", 5, 45)]
    [InlineData("", 30, 62)]
    public void Whoever_comes_to_new_prey_isnt_led_back_to_the_old(string news, float east, float north)
    {
        using var game = new GuidedGame();
        Finish(game, "Quest_0_1");
        // The rings are filled by hand, here and below, so that neither counts as empty when the
        // finder compares them.
        game.Write(_ => game.Get<UnitZonesModel>().Get("meadow").Data.UnitCount.Value = 10);
        game.Ways.Here = new(-12, 0, 26);
        Assert.Equal("hopper", game.Guidance.StepOf("Quest_2").Place?.Unit);
        game.Build("upgrades", 3);
        game.Add(CurrencyKeys.Money, 11);
        game.Write(_ => game.Get<UnitZonesModel>().Get("blossoms").Data.UnitCount.Value = 12);
        // The Puffers are there, but he is still at the Hoppers and has heard nothing. The errand
        // keeps its prey.
        Assert.Equal("hopper", game.Guidance.StepOf("Quest_2").Place?.Unit);
        (game.Ways.News, game.Ways.Here) = (news, new(east, 0, north));
        // In the first row he has read of the Puffers and has gone some way towards them. In the
        // second he knows nothing, but stands among them. Both are enough to change.
        Assert.Equal("puffer", game.Guidance.StepOf("Quest_2").Place?.Unit);
    }

    [Fact]
    public void Nobody_leaves_a_goal_that_he_has_begun_for_somebody_new()
    {
        using var game = new GuidedGame();
        foreach (var quest in new[] { "Quest_0_1", "Quest_1", "Quest_2", "Quest_5" }) Finish(game, quest);
        foreach (var thing in new[] { "upgrades 6", "spring 2", "black_market 2" }) Give(game, thing);
        game.Execute(new StartQuestCommand("Quest_Rocket_1_1"));
        Think(game);
        Give(game, "carries 2 RocketPart_1");
        // He has two of five parts and stands 70 units from the Magpies, so the news could call
        // him elsewhere more easily than if he were among them.
        game.Ways.Here = game.Guidance.Target!.Value.Position + new Vector3(0, 0, -70);
        game.Ways.News = "thicket";
        // The step has to remain the hunt. Earning with the new animals would be another kind.
        Assert.Equal(StepKind.Hunt, game.Guidance.Next?.Kind);
    }

    /// <summary>He grows with whomever he catches, so those at home call nobody back.</summary>
    [Fact]
    public void Whoever_is_to_reach_a_level_goes_on_with_that()
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "east", "upgrades 9", "spring 4", "burrow 4", "black_market 6" }) Give(game, thing);
        foreach (var done in new[] { "Quest_Rocket_1_1", "Quest_Rocket_1", "Quest_Rocket_2_0", "Quest_Rocket_2_1", "Quest_Rocket_2_2", "Quest_Rocket_2" }) Finish(game, done);
        game.Ways.Here = new(150, 0, 0);
        foreach (var quest in new[] { "Quest_Rocket_Main", "Quest_20" }) game.Execute(new StartQuestCommand(quest));
        Think(game);
        // He is on the Steps and the quest is about reaching a level, which any catch helps with.
        // So his prey is there as well.
        Assert.Equal(("Quest_20", Lands.Steps), (game.Guidance.Own!.Quest, LandOfPrey()));

        game.Write(static data => data.Quests.Get("Quest_12").QuestFinished.Value = false); // health upgrades
        // He goes home, where a health upgrade waits that he has the Caviar for. The prey changes
        // with the place, but the goal has to remain the level.
        game.Ways.Here = new(95, 0, 135);
        foreach (var thing in new[] { "spring 5", "owns 50 Caviar" }) Give(game, thing);
        Assert.Equal(Lands.Home, LandOfPrey());
        Think(game);
        Assert.Equal("Quest_20", game.Guidance.Own.Quest);

        // Tells the land in which the prey of the level's quest lives, by its position, so the
        // test needs no animal's name.
        string LandOfPrey() => Lands.At(game.Guidance.StepOf("Quest_20").Place!.Value.Position, CoreConstants.Locations.MAIN);
    }

    /// <summary>It takes long, and comes by the way.</summary>
    [Fact]
    public void Whoever_needs_another_level_for_the_snow_does_other_quests_until_then()
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "east", "upgrades 9", "spring 4", "burrow 4", "black_market 6", "bot_shop 1", "owns 7000 Money" }) Give(game, thing);
        foreach (var done in new[] { "Quest_Rocket_1_1", "Quest_Rocket_1", "Quest_Rocket_2_0", "Quest_Rocket_2_1", "Quest_15", "Quest_17" }) Finish(game, done);
        game.Write(static data =>
        {
            data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true;
            // The level is one that isn't enough for the snow yet. The command after this Write
            // makes the game work out what depends on it.
            data.Locations.Get("Main").NewLevelIndex.Value = 6;
        });
        game.Execute(new SyncGamePropertiesCommand());
        Give(game, "beside Quester_Rocket_Main");
        foreach (var quest in new[] { "Quest_Rocket_Main", "Quest_Rocket_2_2", "Quest_18" }) game.Execute(new StartQuestCommand(quest));
        Think(game);
        // First the cockpit is the goal, as he stands at the rocket. It is finished below, so that
        // the quest for the level competes with another one.
        Assert.Equal("Quest_Rocket_2_2", game.Guidance.Own!.Quest);
        foreach (var done in new[] { "Quest_Rocket_2_2", "Quest_Rocket_2" }) Finish(game, done);
        game.Execute(new StartQuestCommand("Quest_20"));
        Think(game);
        // Quest_20, the level, was started last, but Quest_18 comes first: the level grows along
        // with whatever he catches for it.
        Assert.Equal("Quest_18", game.Guidance.Own!.Quest);
    }

    /// <summary>Whom they are about is there before anybody asks, whatever quest he follows.</summary>
    [Fact]
    public void Who_has_begun_the_rocket_has_begun_its_parts()
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "snow", "upgrades 9" }) Give(game, thing);
        Finish(game, "Quest_Rocket_1");
        game.Execute(new StartQuestCommand("Quest_18"));
        game.Execute(new QuestReworkTrackCommand("Quest_18", Track: true));
        Think(game);
        var part = game.Get<QuestsModel>().Get("Quest_Rocket_2_1");
        // The part could be started but isn't, as its main quest hasn't begun. This is what has to
        // change without a command for the part itself.
        Assert.Equal((true, false), (part.CanStart, part.IsStarted));
        game.Execute(new StartQuestCommand("Quest_Rocket_Main"));
        // Several rounds, since one start can make another one possible. Each round runs until
        // there is nothing left to think about.
        for (var i = 0; i < 5; i++) Think(game);
        // The part has begun by itself, and Quest_18, which he has chosen, is still the one on the
        // line.
        Assert.Equal((true, "Quest_18"), (part.IsStarted, game.Guidance.Own!.Quest));
    }

    /// <summary>On the screen stand whole Coins, those that he has and those that he carries.</summary>
    [Theory]
    [InlineData(60, 53.9, 0, 7)]
    [InlineData(59.6, 53.9, 0, 7)]
    [InlineData(60, 53.9, 2.9, 5)]
    [InlineData(60, 53.9, 6.1, 0)] // it is enough
    [InlineData(60.0001, 60, 0, 0)] // a price from powers
    public void What_is_missing_adds_up_with_what_is_shown(double price, double owned, double carried, int missing)
    {
        using var game = new GuidedGame();
        Give(game, $"carries {carried} Money");
        // What he owns and carries is rounded down, the price up: 60 - 53 = 7, and 5 with 2 whole
        // Coins in the basket. But 53.9 and 6.1 make the full 60, so nothing is missing, though 53
        // + 6 would be one short. A price of 60.0001 doesn't ask for a 61st Coin.
        Assert.Equal(missing, game.Get<HeroesModel>().MissingOf(price, "Money", owned).ToDoubleUnsafe());
    }

    /// <summary>It takes what is in his basket, so he needn't go home first.</summary>
    [Theory]
    [InlineData(300, StepKind.Earn)]
    [InlineData(485, StepKind.Pay)]
    public void The_line_leads_to_the_first_crab_as_soon_as_he_carries_its_price(int carried, StepKind kind)
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "east", "upgrades 6", $"carries {carried} Money" }) Give(game, thing);
        // Level is asked directly, without a quest, for the first level of the crabs' shop. He
        // owns nothing at home, so the Coins in his basket are what counts.
        var step = game.Get<StepFinder>().Level("", "bot_shop", 0);
        // The second value ties the place to the kind: the step leads to the shop if he can pay
        // there, and to some other place while he still has to earn.
        Assert.Equal((kind, kind == StepKind.Pay), (step.Kind, step.Place?.Building == "bot_shop"));
    }

    /// <summary>No crab comes after him through a door, so he sells before he goes in.</summary>
    [Theory]
    [InlineData(null, "black_market")]
    [InlineData("workshop_door", "upgrades")]
    public void Who_has_a_crab_carries_nothing_into_a_room(string? door, string place)
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "upgrades 3", "bot_shop 1", "carries 40 Money" }) Give(game, thing);
        // Creates the crab that fetches his load. Without one, carriers would be of no use to him.
        game.Execute(new CreateConfiguredBotCommand("crab", "bot_deliver"));
        (game.Ways.AreCarriersComing, game.Ways.Door) = (true, door);
        // The load is raised to the amount at which carriers come for him.
        game.Write(_ => game.Get<HeroesModel>().LocationPlayer.Data.Cargo.Value = game.Get<HeroesModel>().LocationPlayer.LoadForCarriers);
        var step = game.Guidance.StepOf("Quest_1");
        // Without a door he goes straight to the market while the crab comes to him. If the way
        // leads through a door, he is to wait for the crab first, and the place is the nest.
        Assert.Equal((StepTexts.CARRIER, place, door is not null), (step.Hint.Key, step.Place?.Key, step.IsToWaitForCrab));
    }

    /// <summary>What a quest wants is sold first, too, and nobody is sent home while his crab comes for it.</summary>
    [Theory]
    [InlineData(true, StepTexts.CARRIER)]
    [InlineData(false, null)]
    public void Who_has_a_crab_needn_t_bring_home_what_a_quest_wants(bool isComing, string? says)
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "upgrades 3", "bot_shop 1", "carries 15 Fair_Soup" }) Give(game, thing);
        Finish(game, "Quest_Stomper_King");
        game.Execute(new CreateConfiguredBotCommand("crab", "bot_deliver"));
        game.Ways.AreCarriersComing = isComing;
        var step = game.Get<StepFinder>().Of("Quest_Wish_Soup");
        // The step is to sell in both rows. While the crab is coming he is told so and may wait;
        // if none comes, there is no hint and he brings the load himself.
        Assert.Equal((StepKind.Sell, says, isComing), (step.Kind, step.Hint.Key, step.IsToWaitForCrab));
    }

    /// <summary>It has only stopped outside, and comes for the rest as soon as he is out.</summary>
    [Fact]
    public void Whoever_waits_for_his_crab_is_not_sent_home_as_a_fight_begins()
    {
        using var game = new GuidedGame();
        foreach (var thing in new[] { "upgrades 3", "bot_shop 1", "carries 40 Money" }) Give(game, thing);
        game.Execute(new StartQuestCommand("Quest_1"));
        game.Execute(new QuestReworkTrackCommand("Quest_1", Track: true));
        game.Execute(new CreateConfiguredBotCommand("crab", "bot_deliver"));
        game.Ways.AreCarriersComing = true;
        Assert.Equal(StepTexts.CARRIER, game.Guidance.Own?.Hint.Key);
        (game.Ways.IsInFight, game.Ways.AreCarriersComing) = (true, false);
        // The fight has begun and the carriers have stopped, yet the text about them has to stay,
        // since they will come once he is out.
        Assert.Equal(StepTexts.CARRIER, game.Guidance.Own?.Hint.Key);
        game.Ways.IsInFight = false;
        // The fight is over and still no crab is on its way. Now he is simply told to sell.
        Assert.Equal(StepKind.Sell, game.Guidance.Own?.Kind);
    }

    /// <summary>Carriers come as soon as he leaves the fight, and turn back when he goes in again. Else he would run to and fro at its edge.</summary>
    [Fact]
    public void Whoever_leaves_a_fight_with_a_full_load_is_not_sent_back_before_a_carrier_has_been_there()
    {
        // Raises what one kind of animal pays from 5 to 10 Money, so that he is led to those that
        // fight. The text has to match the table exactly, line breaks included: Replace changes
        // nothing if it isn't found.
        using var game = new GuidedGame(change: static tables => tables["units$fights"] = tables["units$fights"].Replace("\ncost: { Money: 5 }\n", "\ncost: { Money: 10 }\n", StringComparison.Ordinal));
        game.Build("burrow", 1);
        game.Write(static data =>
        {
            data.Units.Lookup.GetOrCreate("nutter", out _).CaughtOnce.Value = true;
            data.Upgrades.Lookup.GetOrCreate("HP", out _).Lvl.Value = 1;
        });
        game.Execute(new QuestReworkTrackCommand("Quest_0_1", Track: true));
        // He is put where the guidance would send him for Coins, and the next check makes sure
        // that these are the Nutters, so the changed table has had its effect.
        game.Ways.Here = game.Guidance.StepTo("Money").Place!.Value.Position;
        Assert.Equal("nutter", game.Guidance.Own?.Place?.Unit);

        Give(game, "full");
        Assert.Equal(HomeCall.Full, game.Guidance.Call);
        // The carriers set out, which alone must not end the call. If it did, he would go back in,
        // they would turn round, and the call would begin again.
        game.Ways.AreCarriersComing = true;
        Assert.Equal(HomeCall.Full, game.Guidance.Call);
        // Only the empty basket ends the call, as that shows that a carrier has been there or that
        // he has sold.
        game.Write(_ => game.Get<HeroesModel>().LocationPlayer.Data.Cargo.Value = 0);
        Assert.Equal(HomeCall.None, game.Guidance.Call);
    }

    /// <summary>Hoppers live beside the market's site, and fill his load as he passes.</summary>
    [Theory]
    [InlineData(32, 20, 25, StepKind.Pay)]
    [InlineData(32, 20, 24, StepKind.Unload)]
    [InlineData(-10, 20, 25, StepKind.Unload)]
    public void Whoever_stands_where_he_can_pay_needn_t_sell_before_that(float east, float north, double coins, StepKind does)
    {
        using var game = new GuidedGame();
        game.Build("upgrades", 2);
        // 25 Coins are enough for the market and 24 aren't. With too few, or away from its site,
        // the full load comes first.
        game.Add("Money", coins);
        game.Execute(new QuestReworkTrackCommand("Quest_1", Track: true));
        game.Ways.Here = new(east, 0, north);
        Give(game, "full");
        // His own goal is the market in all rows. Only Next, which takes the full load into
        // account, differs.
        Assert.Equal("black_market", game.Guidance.Own?.Task.About);
        Assert.Equal(does, game.Guidance.Next?.Kind);
    }

    /// <summary>His load fills and empties on the way, as he catches some and a crab comes.</summary>
    [Fact]
    public void Whoever_has_set_out_to_the_rocket_is_not_turned_round()
    {
        using var game = new GuidedGame();
        Finish(game, "Quest_5");
        game.Execute(new StartQuestCommand("Quest_Rocket_1_1"));
        game.Execute(new QuestReworkTrackCommand("Quest_Rocket_1_1", Track: true));
        Give(game, "full");
        Give(game, "carries 5 RocketPart_1");
        Assert.Equal(HomeCall.Full, game.Guidance.Call);
        // As carriers come, the call ends at once, since his goal is to hand something in at the
        // rocket. When they stop, it is back.
        game.Ways.AreCarriersComing = true;
        Assert.Equal(HomeCall.None, game.Guidance.Call);
        game.Ways.AreCarriersComing = false;
        Assert.Equal(StepKind.Unload, game.Guidance.Next?.Kind);
        // With an empty basket he is free to go to the rocket, and that is where he sets out to.
        game.Write(_ => game.Get<HeroesModel>().LocationPlayer.Data.Cargo.Value = 0);
        Assert.Equal(StepKind.HandIn, game.Guidance.Next?.Kind);
        // The load is full again, as it was when he was told to unload. This time the step stays,
        // because he is already on his way.
        Give(game, "full");
        Assert.Equal(StepKind.HandIn, game.Guidance.Next?.Kind);
    }

    /// <summary>From far away nobody is called, and his choice stays. One piece of a part goes there, too.</summary>
    [Theory]
    [InlineData(1, StepKind.Deliver)]
    [InlineData(5, StepKind.HandIn)]
    public void Whoever_has_chosen_something_else_hears_where_he_can_hand_in_a_part_while_he_is_near(int pieces, StepKind does)
    {
        using var game = new GuidedGame();
        Finish(game, "Quest_5");
        foreach (var quest in new[] { "Quest_1", "Quest_Rocket_1_1" }) game.Execute(new StartQuestCommand(quest));
        game.Execute(new QuestReworkTrackCommand("Quest_1", Track: true));
        Give(game, $"carries {pieces} RocketPart_1");
        // Away, near, and away again: the last place shows that the hint goes when he does, and
        // isn't kept.
        foreach (var (x, isNear) in ((float, bool)[])[(-40, false), (22, true), (-40, false)])
        {
            game.Ways.Here = new(x, 0, 122); // at first far from the pier
            Think(game);
            // Near the rocket both the kind of step and its place have to fit, and away from it
            // neither. The quest that he follows stays his own choice all the time.
            Assert.Equal((isNear, isNear, "Quest_1"), (game.Guidance.Next?.Kind == does, game.Guidance.Next?.Place?.Building == "Quester_Rocket_Main", game.Get<FollowedQuest>().Quest?.QuestKey));
        }
    }

    [Fact]
    public void A_part_goes_to_the_rocket_beside_him_before_a_full_load_is_sold()
    {
        using var game = new GuidedGame();
        Finish(game, "Quest_5");
        foreach (var quest in new[] { "Quest_1", "Quest_Rocket_1_1" }) game.Execute(new StartQuestCommand(quest));
        game.Execute(new QuestReworkTrackCommand("Quest_1", Track: true));
        Give(game, "carries 5 RocketPart_1");
        Give(game, "full");
        // The load is the same in both places. Far from the rocket he unloads first; beside it he
        // hands the part in, as that costs him no way.
        foreach (var (x, does) in ((float, StepKind)[])[(-40, StepKind.Unload), (22, StepKind.HandIn)])
        {
            game.Ways.Here = new(x, 0, 122);
            Assert.Equal(does, game.Guidance.Next?.Kind);
        }
    }

    [Theory]
    [InlineData("carries", StepTexts.BRING)]
    [InlineData("owns", null)]
    public void What_was_handed_over_need_not_be_brought_again(string how, string? hint)
    {
        using var game = new GuidedGame();
        Finish(game, "Quest_5");
        Give(game, $"{how} 5 RocketPart_1");
        // Both ways count as complete, so the step is HandIn in either row. The words about
        // bringing something belong only to parts that are still in his basket.
        Assert.Equal((StepKind.HandIn, hint), (game.Guidance.StepOf("Quest_Rocket_1_1").Kind, game.Guidance.StepOf("Quest_Rocket_1_1").Hint.Key));
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(1, true)]
    [InlineData(1, true, "step_damage: 1\n", StepTexts.ROUND)]
    public void Only_who_bears_some_bites_is_led_to_those_that_bite(int healthLevel, bool leadsThere, string giant = "", string? hint = null)
    {
        // Changes the tables as text before the game reads them: harder bites, better pay and, in
        // the last row, the step_damage of a giant. The texts have to match the table exactly, as
        // Replace does nothing otherwise.
        using var game = new GuidedGame(change: tables => tables["units$fights"] = tables["units$fights"]
            .Replace("\ndamage: 2\n", $"\ndamage: 5\n{giant}", StringComparison.Ordinal).Replace("\ncost: { Nut: 1, Money: 8 }\n", "\ncost: { Nut: 1, Money: 12 }\n", StringComparison.Ordinal)); // as hard as they throw later on, and as much as they pay then
        game.Build("burrow", 1);
        game.Write(data =>
        {
            data.Units.Lookup.GetOrCreate("nutter", out _).CaughtOnce.Value = true;
            data.Upgrades.Lookup.GetOrCreate("HP", out _).Lvl.Value = healthLevel;
        });
        // Without a health upgrade he isn't sent to the Nutters, although they pay well. One level
        // is enough to change that.
        Assert.Equal(leadsThere, game.Guidance.StepTo("Money").Place!.Value.Unit == "nutter");
        game.Ways.Here = game.Guidance.StepTo("Money").Place!.Value.Position; // for the next level alone nobody is sent far

        Give(game, "hurt");
        game.Execute(new QuestReworkTrackCommand("Quest_0_1", Track: true));
        // The rest is only asked for if he was led to those who bite. Whoever hunts harmless
        // animals can go on while he is hurt.
        Assert.Equal(leadsThere, game.Guidance.Next is { Kind: StepKind.Rest, Task.Key: StepTexts.HEALS }); // nobody is sent back to them before he is well
        if (leadsThere) Assert.Equal(hint, game.Guidance.Next!.Hint.Key); // a giant knocks out whoever stands
    }

    /// <summary>Nutters pay a little more then, but can cost the load.</summary>
    [Fact]
    public void Who_can_earn_without_bites_is_not_led_to_those_that_bite()
    {
        using var game = new GuidedGame();
        foreach (var (building, level) in new[] { ("upgrades", 8), ("spring", 4), ("black_market", 2), ("burrow", 3) }) game.Build(building, level);
        // He knows both animals and has one health upgrade, so the Nutters are allowed. They lose
        // the comparison for their risk and not because they are closed to him.
        game.Write(static data =>
        {
            foreach (var unit in new[] { "nutter", "glimmer" }) data.Units.Lookup.GetOrCreate(unit, out _).CaughtOnce.Value = true;
            data.Upgrades.Lookup.GetOrCreate("HP", out _).Lvl.Value = 1;
        });
        Assert.Equal("glimmer", game.Guidance.StepTo("Money").Place!.Value.Unit);
    }

    [Fact]
    public void Nothing_is_worked_out_while_nothing_changes()
    {
        using var game = new GuidedGame();
        Give(game, "upgrades 9");
        Give(game, "spring 5");
        Give(game, "pond 1"); // it fills up meanwhile
        Give(game, "burrow 2");
        game.Execute(new StartQuestCommand("Quest_6"));
        game.Execute(new QuestReworkTrackCommand("Quest_6", Track: true));
        // A first round without measuring, so that what is worked out or set up once isn't counted
        // below.
        Look(200);
        // Two hundred frames may use up to 100 each, or 20,000 together. If a step were worked out
        // anew in each frame, it would go far beyond that.
        Assert.InRange(Allocated.By(() => Look(200), rounds: 3), 0, 200 * 100);

        void Look(int frames)
        {
            for (var i = 0; i < frames; i++)
            {
                // Time moves on as in play, so the pond fills meanwhile. Only the passing of time
                // must not make the guidance start again.
                PlayedGame.Wait(1 / 60d);
                Assert.NotNull(game.Guidance.Next);
                _ = game.Guidance.HasToThink;
            }
        }
    }

    /// <summary>As in each frame.</summary>
    static void Think(GuidedGame game)
    {
        while (game.Guidance.HasToThink) game.Execute(new ThinkCommand());
    }

    /// <summary>
    /// Marks all quests as finished. Tests that need some of them open have to reset QuestFinished
    /// afterwards and start them again.
    /// </summary>
    static void FinishAll(GuidedGame game)
    {
        foreach (var quest in game.Get<QuestsModel>().AllValues) Finish(game, quest.QuestKey);
    }

    /// <summary>
    /// Sets both flags, as a quest that is finished has also been started. It goes past
    /// FinishQuestCommand, so tests that are about taking a reward use that command instead.
    /// </summary>
    static void Finish(GuidedGame game, string quest) => game.Write(data => data.Quests.Get(quest).QuestFinished.Value = data.Quests.Get(quest).QuestStarted.Value = true);

    /// <summary>
    /// Turns a phrase such as "carries 5 RocketPart_1" into a change of the game. The words are
    /// matched in order, so the phrases with a fixed first word have to stand before the general
    /// one of a building and its level. What fits nothing throws, which catches a misspelt name in
    /// a test.
    /// </summary>
    static void Give(GuidedGame game, string thing)
    {
        var hero = game.Get<HeroesModel>().LocationPlayer;
        switch (thing.Split(' '))
        {
            case ["owns", var amount, var currency]:
                // Adds to what he has, unlike "carries" below, which replaces the amount in his
                // basket.
                game.Add(currency, double.Parse(amount));
                break;
            case ["carries", var amount, var currency]:
                // Writes the currency in the basket but leaves Cargo alone, so how full he is has
                // to be given separately with "full".
                game.Write(_ => hero.Data.Currencies[currency] = double.Parse(amount));
                break;
            case ["comet"]:
                game.Write(data =>
                {
                    // A Comet needs three things: the event is active, its first planet is
                    // finished, and one unit stands in the ring.
                    data.TimedEvents.Lookup.GetOrCreate("Event_Sky_1", out _).IsActive.Value = true;
                    data.MinigameEventsData.Lookup.GetOrCreate("Event_Sky_1", out _).PlanetsFinished.Value = 1;
                    game.Get<UnitZonesModel>().Get("comet").Data.UnitCount.Value = 1;
                });
                break;
            case ["waits", var hours, _]:
                // The clock jumps, and the short wait after it lets the game act on the time that
                // has passed.
                Clock.UtcNow += TimeSpan.FromHours(double.Parse(hours));
                PlayedGame.Wait(0.1);
                break;
            case ["hurt"]:
                game.Write(_ => hero.CurrentHealth = hero.Health / 4);
                break;
            case ["frozen", var percent]:
                var state = game.Get<FreezeStatesModel>().Get(hero.FreezeStateKey!);
                // The cold is given in percent of what he can bear: 65 of a capacity of 200 would
                // be 130. The state is looked up by the hero's key, so he needs one.
                game.Write(_ => state.ColdDamageAmount = state.TemperatureCapacity * double.Parse(percent) / 100);
                break;
            case ["in", "peril"]:
                hero.IsInPeril = true;
                break;
            case ["grown"]:
                game.Execute(new AddExpCommand(game.Get<LocationsModel>().Main.CurrentLevelExp));
                break;
            case ["full"]:
                game.Write(_ => hero.Data.Cargo.Value = hero.CargoSize);
                break;
            case ["east"]:
                // Quest_1 to Quest_13 lead to the eastern land. Being finished, they also no
                // longer compete for the line.
                for (var quest = 1; quest < 14; quest++) Finish(game, $"Quest_{quest}");
                break;
            case ["snow"]:
                // The snow lies beyond the east, so all that "east" does is done first.
                Give(game, "east");
                game.Write(static data =>
                {
                    data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true;
                    data.Locations.Get("Main").LevelIndex.Value = 12;
                });
                // The command comes after the Write, as it works with the gate and the level that
                // were set there.
                game.Execute(new SyncGamePropertiesCommand());
                break;
            case ["treasure"]:
                game.Ways.Treasure = "Event_MeteorShower";
                break;
            case ["beside", var building]:
                game.Ways.Here = game.Get<ConstructionsModel>().Get(building).Pos;
                break;
            case ["at", var x, var z]:
                game.Ways.Here = new(float.Parse(x), 0, float.Parse(z));
                break;
            case ["pad"]:
                foreach (var quest in new[] { "Quest_5", "Quest_13", "Quest_Rocket_1" }) Finish(game, quest);
                break;
            // The health upgrade isn't a building, so it has its own case, before the general one.
            case ["HP", var level]:
                game.Write(data => data.Upgrades.Lookup.GetOrCreate("HP", out _).Lvl.Value = int.Parse(level));
                break;
            // The guard looks the name up, so an unknown building falls through to the exception
            // below.
            case [var building, var level] when game.Get<ConstructionsModel>().TryGet(building, out _):
                game.Build(building, int.Parse(level));
                break;
            default:
                throw new ArgumentException($"'{thing}' is nothing that he can be given");
        }
    }

    /// <summary>It costs nothing, and nobody knows yet what the launch pad is for.</summary>
    [Fact]
    public void Whoever_has_never_flown_is_led_to_the_first_planet_between_two_goals()
    {
        using var game = new GuidedGame();
        Give(game, "pad");
        Follow("Quest_0_1");
        Assert.Equal("Quest_0_1", game.Guidance.Own!.Quest);
        // The sky opens while he follows a quest. The offer to fly has to wait until he changes
        // his goal.
        game.Write(static data => data.TimedEvents.Lookup.GetOrCreate("Event_Sky_1", out _).IsActive.Value = true);
        Assert.Equal("Quest_0_1", game.Guidance.Own!.Quest); // it calls nobody away
        // The next quest is tracked by the game itself, and between the two the flight gets its
        // turn. Tracked with IsAutoTrack, the quest can give way to it.
        Follow("Quest_2");
        Assert.Equal(new StepWords(StepTexts.FLY, "Planet_Pebble"), game.Guidance.Own.Task);
        // The introduction has now been shown, so he counts as someone who knows what the pad is
        // for, and the line returns to other things.
        game.Execute(new ShowMinigameTutorialCommand());
        Assert.NotEqual(StepKind.Sky, game.Guidance.Own.Kind);

        void Follow(string quest)
        {
            game.Execute(new StartQuestCommand(quest));
            game.Execute(new QuestReworkTrackCommand(quest, Track: true, IsAutoTrack: true));
        }
    }

    [Theory]
    [InlineData(2000, false)]
    [InlineData(20000, true)]
    public void The_first_crab_that_hunts_is_hired_once_it_costs_hardly_anything(double coins, bool isDue)
    {
        using var game = new GuidedGame();
        // Twelve quests are finished, so few goals of his own are left and the crab can show
        // itself.
        for (var quest = 1; quest <= 12; quest++) Finish(game, $"Quest_{quest}");
        game.Build("bot_shop", 1);
        game.Ways.Here = game.Get<ConstructionsModel>().Get("bot_shop").Pos;
        game.Add(CurrencyKeys.Money, coins);
        while (game.Guidance.HasToThink) game.Execute(new ThinkCommand());
        // With 2000 Coins the crab isn't named yet, with 20000 it is. The comparison covers both
        // rows, as the step must not be about it in the first.
        Assert.Equal(isDue, game.Guidance.Own?.About == BotsModel.Catchers); // whoever has no goal would hear of it with less, too
    }

    [Fact]
    public void The_big_aim_flies_as_soon_as_the_sky_of_one_of_its_giants_is_open()
    {
        using var game = new GuidedGame();
        game.Write(data =>
        {
            // Everything is finished but the quests of the stars and the sky, so the big aim is
            // the one goal that is left.
            foreach (var quest in game.Get<QuestsModel>().AllValues)
                if (!quest.QuestKey.StartsWith("Quest_Stars", StringComparison.Ordinal) && !quest.QuestKey.StartsWith("Quest_Sky", StringComparison.Ordinal)) quest.Data.QuestFinished.Value = true;
            data.Quests.Get("Quest_Stars_Main").QuestStarted.Value = true;
        });
        Assert.Equal(StepKind.Earn, Think()?.Kind); // meanwhile it goes on at home

        // Opens the second sky. Its planet is named at once, although his step was to earn
        // something before.
        game.Write(static data => data.TimedEvents.Lookup.GetOrCreate("Event_Sky_2", out _).IsActive.Value = true);
        Assert.Equal(new StepWords(StepTexts.FLY, "Planet_Shell"), Think()?.Task);

        game.Execute(new MinigameEventFinishPlanetCommand());
        Assert.Equal(StepTexts.CATCH_COMETS, game.Guidance.StepOf("Quest_Sky_2").Wait.Key); // they bring the Tickets for the next planet
        // The first planet is finished and the Tickets for the next are missing, but this sky
        // still counts as open. The other one was never opened.
        Assert.Equal((true, false), (game.Get<QuestSteps>().IsInOpenSky("Quest_Sky_2"), game.Get<QuestSteps>().IsInOpenSky("Quest_Sky_1")));

        // The giant is caught, which was the aim of this part. It can be handed in, and after that
        // the big aim goes on at home, as before.
        game.Write(static data => data.Units.Lookup.GetOrCreate("king_pincer", out _).CaughtOnce.Value = true);
        Assert.Equal((StepKind.HandIn, "Quest_Sky_2"), (Think()?.Kind, Think()?.Part));
        game.Execute(new FinishQuestCommand("Quest_Sky_2"));
        Assert.Equal(StepKind.Earn, Think()?.Kind);

        // Stands in for the method of the same name within this test: it thinks until nothing is
        // left, as that does, and also returns the step, so each check reads a settled answer.
        NextStep? Think()
        {
            while (game.Guidance.HasToThink) game.Execute(new ThinkCommand());
            return game.Guidance.Next;
        }
    }
}
