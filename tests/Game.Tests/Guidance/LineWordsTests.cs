/*
 * Plays scripted games and compares, word for word, what the guiding line tells the player. Each
 * test hands WholeGame.Play a script and a Beginning; the script brings the game into a state with
 * commands and direct writes inside transactions, and lets turns pass where the game has to react.
 * The words then come from one of two places: the live QuestReworkToastWidget, or a StepWording
 * asked about a NextStep that GuidanceModel gives or the test builds by hand. Steps are asked for
 * anew after the state changes, since the one in hand describes the earlier state. Numbers in the
 * expected texts follow from the amounts written just before, so whoever changes one has to work
 * out the other again.
 */
using System.Numerics;
using System.Text.RegularExpressions;
using Grellix.Engine.Templates;
using SkiaSharp;

namespace Grellix.Game.Tests;

/// <summary>What the line at the top says to somebody who has never seen the thing of which it speaks.</summary>
[Trait("Pace", "long")]
public sealed class LineWordsTests
{
    /// <summary>The quest's title says nothing of the fog, so the line below it does, and never that nothing is missing.</summary>
    [Theory]
    [InlineData(false, "For the fog, sell at: Castle")]
    [InlineData(true, "Enough for the fog! Go there")]
    public void Whoever_is_sent_off_for_the_fog_hears_that_it_is_for_the_fog(bool hasCrab, string onceHeCarriesEnough) => WholeGame.Play([game =>
    {
        (game.Get<UnitZonesModel>().Get("fog_magpies").Def.posX, game.Get<UnitZonesModel>().Get("fog_magpies").Def.posZ) = (303, 0); // as if the others lived in it
        // The zone has been moved before the first turn, so that the game is already running with
        // the new place when he is put near it.
        TestInterface.Turn(60);
        RoundWalk.Stand(new Vector3(262, 0, 0));
        // A reward to claim would take the place of the tracked quest in Own. The bound of 20 ends
        // the loop even if a claim doesn't go away, and the test then fails at the texts instead
        // of hanging.
        for (var i = 0; i < 20 && game.Get<GuidanceModel>().Own is { IsClaim: true } reward; i++) // those come first
        {
            World.Default.Execute(new FinishQuestCommand(reward.Part));
            TestInterface.Turn(5);
        }

        // Tracked after the claims, so that nothing finished stands before this quest when the
        // texts are read.
        World.Default.Execute(new QuestReworkTrackCommand("Quest_Rocket_2_1", Track: true));
        if (hasCrab) World.Default.Execute(new CreateConfiguredBotCommand("crab", "bot_deliver"));
        // 400 carried and 11.6K to go make a price of about 12K, which is why 12450 in the next
        // check is enough.
        Assert.Equal("Clear fog: 11.6K Coins to go", SayWith(400)); // without what he carries
        Assert.Equal(onceHeCarriesEnough, SayWith(12450));
        // Here the 12450 are the crab's and he has 0 himself. The sentence has to stay the same,
        // so what the carrier holds counts like his own.
        if (hasCrab) Assert.Equal(onceHeCarriesEnough, SayWith(0, ofCrab: 12450)); // his basket is empty

        // Those that are there without paying are caught.
        string SayWith(int coins, int ofCrab = 0)
        {
            // Sets up one load and reads the line at once. Every call writes all the amounts
            // again, so nothing is left over from the call before.
            var (hero, shown) = (game.Get<HeroesModel>().LocationPlayer, game.Get<UnitZonesModel>().Get("road_magpies").Data);
            // Cargo is written beside the Coins because they are separate values: Coins alone
            // would leave the basket as it was.
            using (game.App.UserDataService.Root.BeginTransactionScope())
                (hero.Data.Currencies["RocketPart_2"], hero.Data.Currencies["Money"], hero.Data.Cargo.Value, shown.UnitCount.Value, shown.RespawnUnitCount.Value) = (5, coins, hero.LoadForCarriers, 0, 0);
            // Runs after the first transaction, since it takes the hero's cargo from
            // LoadForCarriers back to 0. First throws when there is no bot, so ofCrab above 0
            // needs hasCrab.
            if (ofCrab > 0)
                using (game.App.UserDataService.Root.BeginTransactionScope())
                    (game.Get<HeroesModel>().LocationHeroes.First(static one => one.IsBot).Data.Currencies["Money"], hero.Data.Cargo.Value) = (ofCrab, 0);
            // Set by hand right before the text is read. No turn lies between, so the game gets no
            // chance to work it out differently.
            game.Get<Ways>().AreCarriersComing = hasCrab;
            return QuestReworkToastWidget.GlobalKey.Current!.Detail;
        }
    }], content: "", beginning: new Beginning().BehindEastGate().After("Quest_0_1").After("Quest_Rocket_1_1").After("Quest_Rocket_1").After("Quest_Rocket_2_0").Doing("Quest_Rocket_2_1")
        .With("upgrades", 9).With("spring", 5).With("burrow", 5).With(static data => data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true));

    /// <summary>He carries all that the spring costs, and stands among Hoppers, 52 m from the castle, or beside the spring.</summary>
    [Theory]
    [InlineData(28, 10, 0.3, false, "Catch a few more, then sell")]
    [InlineData(28, 10, 0.6, false, "Enough! Sell at: Castle")]
    [InlineData(28, 10, 0.6, true, "Catch a few more, then sell")]
    [InlineData(-38, -28, 0.3, false, "Enough! Sell at: Castle")]
    public void Among_prey_nobody_is_sent_home_with_little_unless_he_can_pay_beside_him(float east, float north, double share, bool hasCrab, string says) => WholeGame.Play([game =>
    {
        // He stands among prey for 60 turns. Without this he could catch some, and the load would
        // no longer be the share that the case names.
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true));
        RoundWalk.Stand(new(east, 0, north));
        World.Default.Execute(new QuestReworkTrackCommand("Quest_2", Track: true));
        TestInterface.Turn(60);
        if (hasCrab) World.Default.Execute(new CreateConfiguredBotCommand("crab", "bot_deliver"));
        var (hero, guidance) = (game.Get<HeroesModel>().LocationPlayer, game.Get<GuidanceModel>());
        // Taken while he carries nothing yet, so Missing is what the spring still costs him, and
        // that very amount goes into his load below.
        var step = guidance.StepOf("Quest_2");
        // A precondition: if the tracked quest led to something else, the amounts below would be
        // paid towards the wrong goal.
        Assert.Equal("spring", step.About);
        // Money and basket are set apart from each other: he can pay in all four cases, and the
        // share alone fills the basket. At the same spot 0.3 gives "Catch a few more" and 0.6
        // gives "Enough!", so the limit lies between them; with a crab 0.6 isn't enough either,
        // and beside the spring 0.3 is.
        using (game.App.UserDataService.Root.BeginTransactionScope()) (hero.Data.Currencies[step.Currency], hero.Data.Cargo.Value) = (step.Missing, hero.CargoSize * share);
        // Own is asked for after the load is set. The step from above was taken before it and
        // would still speak of the whole sum.
        Assert.Equal(says, new StepWording(game.Get<QuestGoalsModel>(), game.Get<CurrenciesModel>()).DetailInLine(guidance.Own!));
    }], content: "", beginning: new Beginning().With("upgrades", 5).With("black_market", 1).After("Quest_0_1").After("Quest_1"));

    /// <summary>He may spend what he earns: the gate only counts it.</summary>
    [Fact]
    public void What_a_gate_counts_reads_like_no_price() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        // The gate counts what was ever collected, not what he has. 3,840 with 2.66K left makes a
        // goal of 6,500.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Get(CurrencyKeys.Money).TotalCollected.Value = 3840;
        var (words, step) = (new StepWording(game.Get<QuestGoalsModel>(), game.Get<CurrenciesModel>()), game.Get<GuidanceModel>().StepOf("Quest_Rocket_2_1"));
        // The line and the longer wording have to agree here: neither mentions a price or a place
        // to pay.
        Assert.Equal(("Earn 2.66K more Coins", "Earn 2.66K more Coins"), (words.DetailInLine(step), words.DetailOf(step)));
        // TotalCollected stays at 3,840. The 400 in his load are taken off all the same: 2,660 -
        // 400 = 2,260.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<HeroesModel>().LocationPlayer.Data.Currencies["Money"] = 400;
        Assert.Equal("Earn 2.26K more Coins", words.DetailInLine(game.Get<GuidanceModel>().StepOf("Quest_Rocket_2_1"))); // he needn't sell to see it move
    }], content: "", beginning: new Beginning().BehindEastGate().After("Quest_0_1").After("Quest_Rocket_1_1").After("Quest_Rocket_1").After("Quest_Rocket_2_0").Doing("Quest_Rocket_2_1"));

    /// <summary>The goal is the storm jar, and it stands elsewhere.</summary>
    [Fact]
    public void Whoever_needs_Ice_cubes_hears_where_to_put_Snowflakes_in_and_then_that_they_are_ready() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        var words = new StepWording(game.Get<QuestGoalsModel>(), game.Get<CurrenciesModel>());
        // The quest opens a land, but its step is about the works that make what the land costs.
        // So the title names the goal and the detail the place to go to.
        Assert.Equal("Open a new land: Ice works: put in Snowflakes", Say());
        World.Default.Execute(new StartMineCommand("ice_works"));
        // The hour is jumped over instead of played. The few turns after it let the game notice
        // that the works are done.
        Clock.UtcNow += TimeSpan.FromHours(1);
        TestInterface.Turn(5);
        Assert.Equal("Open a new land: Full! Come and collect", Say());

        // Asks for the step at each call, so the second call sees the finished works. "is var"
        // matches whatever comes, even null; it is there to give the step a name inside the
        // expression.
        string Say() => game.Get<GuidanceModel>().StepOf("Quest_31") is var step ? $"{words.TitleInLine(step)}: {words.DetailInLine(step)}" : "";
    }], content: "", beginning: new Beginning().BehindEastGate().With("upgrades", 9).With("winter_base", 4).With("ice_works", 1).Owning(550, "SnowFlake"));

    /// <summary>The quest's title names the last size. The line names the next one, and its list says for which the price is. He stands in the snow.</summary>
    [Fact]
    public void Whoever_saves_up_to_grow_hears_for_which_size() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        // With nothing in store the whole price of the next size is missing, which makes the 600
        // in the texts the price itself.
        using (game.App.UserDataService.Root.BeginTransactionScope())
            game.Get<CurrenciesModel>().Get("CaveMoney").Data.Amount.Value = 0;
        World.Default.Execute(new QuestReworkTrackCommand("Quest_Rocket_4_1", Track: true));
        TestInterface.Turn(5);
        var (step, words) = (game.Get<GuidanceModel>().StepOf("Quest_Rocket_4_1"), new StepWording(game.Get<QuestGoalsModel>(), game.Get<CurrenciesModel>()));
        // Three wordings of one step. The detail in the list has to name the size itself, while in
        // the line the title does that, so the detail there has room for the place and shows the
        // currency as a picture.
        Assert.Equal(("For 40%: 600 Glowdust to go", "Grow in Underroot to 40%", "Underroot: 600 <sprite name=CaveMoney> to go"), (words.DetailOf(step), words.TitleInLine(step), words.DetailInLine(step)));
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 1));

    /// <summary>That is what he grows for.</summary>
    [Theory]
    [InlineData(1, "Grow to 40%: Glowbugs come", "Then: Grow to 40%")]
    [InlineData(2, "Grow to 55%: laboratory opens", "Then: Grow to 55%")] // and not what the last size is for
    public void In_Underroot_the_line_says_what_the_next_size_opens(int size, string line, string before) => WholeGame.Play([game =>
    {
        // Placed before the first turns, so that the line is worked out for somebody who is in
        // Underroot.
        RoundWalk.Stand(new Vector3(-61, 0, -362));
        TestInterface.Turn(60);
        World.Default.Execute(new QuestReworkTrackCommand("Quest_Rocket_4_1", Track: true));
        TestInterface.Turn(5);
        var (wording, step) = (new StepWording(game.Get<QuestGoalsModel>(), game.Get<CurrenciesModel>()), game.Get<GuidanceModel>().StepOf("Quest_Rocket_4_1"));
        // Size 1 leads to 40% and size 2 to 55%. TitleInLine adds what that size opens, while
        // SayNext puts "Then: " before the same goal and leaves the gain out.
        Assert.Equal((line, before), (wording.TitleInLine(step), wording.SayNext(step)));
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", size));

    /// <summary>He has brought another part there, so he knows the way.</summary>
    [Fact]
    public void The_fins_fly_from_the_snow_to_the_rocket_and_a_tap_on_the_line_takes_their_reward() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        RoundWalk.Stand(new Vector3(440, 0, 40));
        // Ten fins are put on him while he stands far out in the snow. He isn't moved again, so if
        // they arrive, they got there without his walking.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<HeroesModel>().LocationPlayer.Data.Currencies["RocketPart_3"] = 10;
        World.Default.Execute(new QuestReworkTrackCommand("Quest_Rocket_3_1", Track: true));
        // Clears other rewards out of the way but stops at that of Quest_Rocket_3_1. Claiming it
        // here would leave nothing to take for the last check.
        for (var i = 0; i < 20 && game.Get<GuidanceModel>().Own is { IsClaim: true, Part: not "Quest_Rocket_3_1" } reward; i++) // those come first
        {
            World.Default.Execute(new FinishQuestCommand(reward.Part));
            TestInterface.Turn(5);
        }

        TestInterface.Turn(60);
        // Both sides are compared, 10 in store and 0 on him, so parts that were copied or lost on
        // the way would show up.
        Assert.Equal((10, 0), (game.Get<CurrenciesModel>().Get("RocketPart_3").Amount, game.Get<HeroesModel>().LocationPlayer.Carried("RocketPart_3")));
        Assert.True(QuestReworkToastWidget.GlobalKey.Current!.CanTake);
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")).With("winter_base", 2));

    /// <summary>He is out for something else. The whole part isn't there yet, and home doesn't take it.</summary>
    [Fact]
    public void Who_carries_a_piece_of_the_rocket_sees_how_many_it_takes_and_near_the_rocket_reads_where_it_goes() => WholeGame.Play([static game =>
    {
        RoundWalk.Stand(new Vector3(10, 0, 30));
        TestInterface.Turn(60);
        // The rocket quest is started, yet another one is tracked in the next line. That makes the
        // part in his hands something beside his goal.
        World.Default.Execute(new StartQuestCommand("Quest_Rocket_1_1"));
        World.Default.Execute(new QuestReworkTrackCommand("Quest_6", Track: true));
        // One part of the three that "1/3" below asks for.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<HeroesModel>().LocationPlayer.Data.Currencies["RocketPart_1"] = 1;
        TestInterface.Turn(60);
        var line = QuestReworkToastWidget.GlobalKey.Current!;
        Assert.NotNull(ScreenLayers.Find("1/3"));
        // Away from the rocket the line keeps to the tracked quest. The count of parts is shown
        // elsewhere on the screen.
        Assert.DoesNotContain("rocket", line.Detail, StringComparison.Ordinal);
        // Neither the load nor the tracked quest changes from here on: his new place alone has to
        // change both rows.
        RoundWalk.Stand(new Vector3(50, 0, 122));
        TestInterface.Turn(60);
        Assert.Equal(("Hand in your Engine parts", "Take the part to your rocket"), (line.Title, line.Detail));
    }], content: "", beginning: new Beginning().With("upgrades", 6).With("black_market", 2).With("spring", 2).With("burrow", 2)
        .After("Quest_0_1").After("Quest_1").After("Quest_2").After("Quest_3").After("Quest_4").After("Quest_5"));

    /// <summary>He begins the game beside it, with Bronze for one. "Pay there!" would send him on.</summary>
    [Fact]
    public void Who_stands_where_he_can_buy_reads_what_to_tap_and_the_line_opens_it() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        // What lies open from the start is cleared away first, so that the count of pages at the
        // end holds the one that the line opens.
        TestInterface.CollectAll();
        World.Default.Execute(new QuestReworkTrackCommand("Quest_16", Track: true));
        TestInterface.Turn(300);
        var line = QuestReworkToastWidget.GlobalKey.Current!;
        Assert.Equal("Tap here: Medal hall", line.Detail);
        line.FocusQuest();
        TestInterface.Turn(60);
        // The game itself is one entry in the navigator, so 2 means that the tap opened exactly
        // one page over it.
        Assert.Equal(2, game.App.Navigator!.Count);
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")));

    /// <summary>A full load, cold arms and a wound say in the second row what to do now, and what comes before a part of the rocket says what it is for.</summary>
    [Fact]
    public void The_first_row_names_the_goal_whatever_comes_between() => WholeGame.Play([static game =>
    {
        var (line, hero, guidance) = (QuestReworkToastWidget.GlobalKey.Current!, game.Get<HeroesModel>().LocationPlayer, game.Get<GuidanceModel>());
        TestInterface.Turn(60);
        TestInterface.CollectAll();
        World.Default.Execute(new QuestReworkTrackCommand("Quest_Rocket_3", Track: true));
        TestInterface.Turn(5);
        // The title is kept from the game instead of written out, because the check is that it
        // stays the same, whatever the goal is called.
        var goal = line.Title;
        Assert.StartsWith("Rocket: ", goal);
        RoundWalk.Stand(game.Get<ConstructionsModel>().Get("upgrades").Pos + new Vector3(60, 0, 0)); // beside the nest he would sell at once
        // Many more puts than the basket should need, so that it ends up full without the test
        // knowing its size.
        for (var i = 0; i < 300; i++) World.Default.Execute(new PutCargoToHeroCommand(hero.Guid, "hopper", default, null));
        TestInterface.Turn(5);
        // Next has turned to Unload, but the title is still the one remembered above. What comes
        // between may change the second row and leaves the first alone.
        Assert.Equal((StepKind.Unload, goal, "Full! Sell at: Castle"), (guidance.Next!.Kind, line.Title, line.Detail));
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).KnowingSteps());

    /// <summary>Nothing that he buys moves his star.</summary>
    [Fact]
    public void Whoever_hunts_for_a_level_of_his_own_reads_that_only_catches_bring_it() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(120);
        var line = QuestReworkToastWidget.GlobalKey.Current!;
        // At level 1 several levels are missing, so the line names the level he has. A number to
        // catch appears below, once he is one level short of the goal.
        Assert.Equal(("Catch more for star level 5", "Level 1 now: catch more", true), (line.Title, line.Detail, line.IsFilling));
        // Exp counts within the level. 202 and the 607 still missing make 809 for this one.
        using (game.App.UserDataService.Root.BeginTransactionScope()) (game.Get<LocationsModel>().Main.Data.NewLevelIndex.Value, game.Get<LocationsModel>().Main.Data.Exp.Value) = (3, 202);
        TestInterface.Turn(5);
        var goal = game.Get<QuestGoalsModel>().Get("Quest_7").NextGoal!;
        // 202 of 809 would be a share of 0.25. The 0.66 expected here takes in the levels before:
        // 607 is then the last 0.34 of about 1,785.
        Assert.Equal(("Catch more: 607 <sprite name=exp>", 0.66, 0.66), (line.Detail, Math.Round(line.Share, 2), Math.Round(QuestGuide.ShareOf(goal), 2))); // of all experience up to level 5, in the list as well
        // The flow is started without waiting for it; the turns after it give the list time to
        // open.
        World.Default.InitiateFlow(new OpenQuestReworkWindowFlow(Open: true), checkSingle: false).Forget();
        TestInterface.Turn(60);
        Assert.NotNull(ScreenLayers.Find(line.Detail));
    }], content: "", beginning: new Beginning().With("upgrades", 9).With("black_market", 5).With("burrow", 5).With("spring", 5).With("pond", 1).Owning(50_000, "Money")
        .After("Quest_0_1").After("Quest_1").After("Quest_2").After("Quest_3").After("Quest_4").After("Quest_5").After("Quest_6").After("Quest_8").After("Quest_9").After("Quest_10").After("Quest_11").After("Quest_12").After("Quest_17").After("Quest_18").After("Quest_25").After("Quest_26").After("Quest_27").After("Quest_Rocket_1_1").After("Quest_Rocket_1"));

    /// <summary>It takes its time, so what he reads mustn't just go away.</summary>
    [Fact]
    public void Whoever_has_started_the_research_that_was_his_goal_reads_that_it_runs() => WholeGame.Play([static game =>
    {
        using (game.App.UserDataService.Root.BeginTransactionScope())
        {
            // Quests, buildings, upgrades and computer parts are all put at their end, so that
            // nothing but research is left for the guidance to choose.
            foreach (var quest in game.Get<QuestsModel>().AllValues) quest.Data.QuestFinished.Value = quest.Data.QuestStarted.Value = true;
            foreach (var building in game.Get<UpgradeConstructionsModel>().Values) building.Model.Data.Lvl.Value = building.Model.MaxLvl;
            // The list pattern takes the last entry of maxLvl as the highest level. For a row with
            // an empty or missing list it falls back to 1000.
            foreach (var row in game.Get<UpgradesModel>().AllValues) row.Data.Lvl.Value = row.Def.maxLvl is [.., var last] ? last : 1000;
            foreach (var part in game.Get<ComputerItemsModel>().AllValues) part.Data.Lvl.Value = 1;
            // Comes after the loop over the upgrades, so that the first row of a research ends at
            // 0 even if that loop has raised it. Neither active nor waiting means that it can be
            // started.
            foreach (var research in game.Get<InvestigationsModel>().AllValues) (research.FirstUpgradeModel.Data.Lvl.Value, research.Data.IsActive.Value, research.Data.IsWaiting.Value) = (0, false, false);
            game.Get<ConstructionsModel>().Get("laboratory").Data.ActiveInvestigationsCount.Value = 0;
            // Something to pay the research with, as the laboratory is to be used a few steps on.
            game.Get<CurrenciesModel>().Get("CaveBlackElixir").Data.Amount.Value = 100;
        }

        // The levels were written straight into the data and not bought, so the game properties
        // are brought in line with them before any turn runs.
        World.Default.Execute(new SyncGamePropertiesCommand());
        TestInterface.CollectAll();
        TestInterface.Turn(300);
        var (line, guidance) = (QuestReworkToastWidget.GlobalKey.Current!, game.Get<GuidanceModel>());
        // Makes sure that research really is his goal now; otherwise the "Started: " below would
        // prove nothing. On failure it prints the step and the title.
        Assert.True(guidance.Own is { Task.Key: StepTexts.TRY or StepTexts.RESEARCH }, $"{guidance.Own} {line.Title}");
        // Uses the laboratory as the goal asks. After this the old goal is fulfilled, but its
        // research still runs.
        FirstUse.Of("laboratory");
        TestInterface.Turn(30);
        // Read soon after the start, while the message has to be there. The 300 turns that follow
        // check the other side: the line must not hold on to the old goal.
        Assert.StartsWith("Started: ", line.Title, StringComparison.Ordinal);
        TestInterface.Turn(300);
        Assert.False(guidance.Own is { Task.Key: StepTexts.TRY }, $"{guidance.Own}");
    }], content: "", beginning: new Beginning(KeptGame.Read("Evening 7")));

    /// <summary>The nose comes after the fins, and their title would ask for those that he has.</summary>
    [Fact]
    public void What_comes_first_and_only_has_to_be_handed_in_reads_as_done() => WholeGame.Play([static game =>
    {
        RoundWalk.Stand(new(404, 0, -22));
        TestInterface.Turn(60);
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<HeroesModel>().LocationPlayer.Data.Currencies["RocketPart_3"] = 10;
        // The step is asked for the nose, Quest_Rocket_4_1, but comes back about the fins of
        // Quest_Rocket_3_1, which is what IsFirst says.
        var (words, step) = (new StepWording(game.Get<QuestGoalsModel>(), game.Get<CurrenciesModel>()), game.Get<GuidanceModel>().StepOf("Quest_Rocket_4_1"));
        Assert.Equal((StepKind.HandIn, true, "<sprite name=done> Rocket fins"), (step.Kind, step.IsFirst, words.TitleInLine(step)));
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")).With("winter_base", 2).Doing("Quest_Rocket_3_1"));

    /// <summary>The price of the first of them isn't that of the level.</summary>
    [Fact]
    public void Whoever_gets_a_level_with_the_upgrades_of_a_building_reads_how_many_are_left() => WholeGame.Play([static game =>
    {
        RoundWalk.Stand(game.Get<ConstructionsModel>().Get("cocoon").Pos + new Vector3(0, 0, 60));
        TestInterface.Turn(60);
        var (step, words) = (game.Get<GuidanceModel>().StepOf("Quest_Zone3_1_1"), new StepWording(game.Get<QuestGoalsModel>(), game.Get<CurrenciesModel>()));
        // With the 1,000 from the beginning he can pay for the first of them, so the line counts
        // upgrades and names no price.
        Assert.Equal("Buy upgrades: 0/3", words.DetailInLine(step));
        // One upgrade is bought and 172 are left. With 458 to go, the second one costs 630.
        using (game.App.UserDataService.Root.BeginTransactionScope())
            (game.Get<CurrenciesModel>().Get("CaveMoney").Data.Amount.Value, game.Data.Upgrades.Lookup.GetOrCreate("Cave_Mites", out _).Lvl.Value) = (172, 1);
        TestInterface.Turn(5);
        Assert.Equal("Upgrade 2 of 3: 458 <sprite name=CaveMoney> to go", words.DetailInLine(game.Get<GuidanceModel>().StepOf("Quest_Zone3_1_1")));
        // 100 in his load lower the 458 to 358, although the store still holds 172.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<HeroesModel>().LocationPlayer.Data.Currencies["CaveMoney"] = 100;
        Assert.Equal("Upgrade 2 of 3: 358 <sprite name=CaveMoney> to go", words.DetailInLine(game.Get<GuidanceModel>().StepOf("Quest_Zone3_1_1")));
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 3).With("cave_market", 1).With(static data => data.Currencies.Lookup.GetOrCreate("CaveMoney", out _).Amount.Value = 1000));

    /// <summary>He has asked for the market. While he grows, he hears how much the next size still costs.</summary>
    [Fact]
    public void The_line_names_one_goal_and_what_is_missing_for_it() => WholeGame.Play([static game =>
    {
        var cocoon = game.Get<ConstructionsModel>().Get("cocoon");
        RoundWalk.Stand(cocoon.Pos + new Vector3(0, 0, 60));
        TestInterface.CollectAll();
        // Without money the guidance has to speak of the market he asked for. The check for "%"
        // below would catch it speaking of growth instead.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<CurrenciesModel>().Get("CaveMoney").Data.Amount.Value = 0;
        World.Default.Execute(new QuestReworkTrackCommand("Quest_Zone3_1_1", Track: true));
        TestInterface.Turn(5);
        var line = QuestReworkToastWidget.GlobalKey.Current!;
        Assert.DoesNotContain("%", line.Title + line.Detail, StringComparison.Ordinal);
        // Restarting the cocoon costs 6,000 of these 8,000, which leaves the 2,000 that the later
        // text takes off 19,000.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<CurrenciesModel>().Get("CaveMoney").Data.Amount.Value = 8000;
        // Puts the cocoon into the growth to 70%. From here on the step has two halves: the time
        // that runs and the price of the size after it.
        World.Default.Execute(new RestartConstructionProgressCommand("cocoon", "cocoon"));
        TestInterface.Turn(5);
        World.Default.Execute(new QuestReworkTrackCommand("Quest_Rocket_4_1", Track: true));
        TestInterface.Turn(5);
        // The table written in prepare sets the growth to 120 seconds. A few turns have passed by
        // now, so 1:59 is shown; more turns before this line would change the expected text.
        Assert.Equal(("Growing to 70%: 1:59 left", "Then 85%: 17.0K <sprite name=CaveMoney> to go"), (line.Title, line.Detail)); // of 19,000 he has 2,000
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<CurrenciesModel>().Get("CaveMoney").Data.Amount.Value = 19_000;
        TestInterface.Turn(5);
        Assert.Equal("Enough for 85%", line.Detail); // not yet for 100%
        World.Default.InitiateFlow(new OpenQuestReworkWindowFlow(Open: true), checkSingle: false).Forget();
        TestInterface.Turn(60);
        // The tap picks the entry of the quest, which is named after the last size, 100%, and not
        // after the next one.
        TestInterface.Tap("Rocket nose: grow to 100%");
        TestInterface.Turn(5);
        Assert.NotNull(ScreenLayers.Find($"{line.Title}\n{line.Detail}")); // the list says as much
        // A Buy step built by hand, at a price of 80 that the 19,000 in store cover. The place is
        // the laboratory, so the words should send him there and not speak of paying.
        var research = new NextStep(StepKind.Buy, "", "Firm_Grip") { Place = StepFinder.PlaceOf(game.Get<ConstructionsModel>().Get("laboratory")), Prices = new Dictionary<string, BigDouble> { ["CaveMoney"] = 80 } };
        Assert.Equal("Start it there!", new StepWording(game.Get<QuestGoalsModel>(), game.Get<CurrenciesModel>()).DetailInLine(research)); // nothing is paid at once
    }], content: "", beginning: Enumerable.Range(1, 41).Aggregate(new Beginning(KeptGame.Read("Underroot")), static (beginning, quest) => beginning.After($"Quest_{quest}")).With("cocoon", 3).With("cave_market", 1),
        prepare: static folder => RemoteTables.Write(folder, ("constructions_progress$world.yaml", """
            ---
            key: "cocoon"
            progress_seconds: 120
            skip_currency: "HardCurrency"

            """)));

    /// <summary>What the quest wants in the end he would look for in vain.</summary>
    [Theory]
    [InlineData("Steps")]
    [InlineData("Frostcap")]
    public void What_comes_next_has_the_words_that_he_reads_then(string place) => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        var words = new StepWording(game.Get<QuestGoalsModel>(), game.Get<CurrenciesModel>());
        // Takes the unfinished quests whose present step is a detour before the quest itself. For
        // the others there is nothing to announce.
        var steps = game.Get<QuestsModel>().AllValues.Where(static quest => !quest.IsFinished).Select(quest => game.Get<GuidanceModel>().StepOf(quest.QuestKey)).Where(static step => step.IsFirst).ToList();
        // Without it the loop below would pass on an empty list and check nothing.
        Assert.NotEmpty(steps);
        // "Then: Grow to 40%" is cut at ": " and its last piece, "Grow to 40%", has to end the
        // title he will read. The gain is left off because a title like "Grow to 40%: Glowbugs
        // come" would end in other words. Case is ignored, since the piece may stand inside a
        // sentence in one of them.
        foreach (var step in steps) Assert.EndsWith(words.SayNext(step).Split(": ")[^1], words.TitleInLine(step, isWithGain: false), StringComparison.OrdinalIgnoreCase);
    }], content: "", beginning: new Beginning(KeptGame.Read(place)));

    /// <summary>Some rewards begin at once, so he knows them before he takes them.</summary>
    [Fact]
    public void What_is_done_names_its_reward() => WholeGame.Play([static game =>
    {
        var line = QuestReworkToastWidget.GlobalKey.Current!;
        // Turns one at a time and stops as soon as the reward can be taken. 600 is the most it
        // waits, and the check after it tells which of the two ended the loop.
        for (var i = 0; i < 600 && !line.CanTake; i++) TestInterface.Turn(1);
        Assert.True(line.CanTake);
        // One tap may take the rewards of several quests, so the line has to show the picture of
        // each reward of every quest in that list.
        Assert.All(World.Default.ListTaken(game.Get<GuidanceModel>().Next!).SelectMany(quest => game.Get<QuestsModel>().Get(quest).DropRewards), reward => Assert.Contains(World.Default.Describe(reward).Picture, line.Detail, StringComparison.Ordinal));
        line.TakeReward();
        TestInterface.Turn(60);
        TestInterface.CollectAll();
        TestInterface.Turn(60);
        // After the reward is taken the line has to move on to the next goal and must not offer
        // the same one again.
        Assert.Equal((false, "Grow in Underroot to 40%"), (line.CanTake, line.Title));
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));

    /// <summary>The list is long. Once he can pay for one, the line says what that brings, and a tap opens the list there.</summary>
    [Theory]
    [InlineData(0, "Next: 100 <sprite name=Money> to go")]
    [InlineData(100, "Basket +5: tap!")]
    public void Whoever_is_to_buy_any_upgrades_reads_what_he_can_have(int coins, string said) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        World.Default.Execute(new QuestReworkTrackCommand("Quest_4", Track: true));
        TestInterface.Turn(5);
        // The line holds no-break spaces. They are turned into plain ones so that the expected
        // texts can be typed normally.
        Assert.Equal(("Buy 3 upgrades", said), (QuestReworkToastWidget.GlobalKey.Current!.Title, QuestReworkToastWidget.GlobalKey.Current!.Detail.Replace('\u00A0', ' ')));
    }], content: "", beginning: new Beginning().With("upgrades", 5).After("Quest_0_1").After("Quest_1").After("Quest_2").After("Quest_3").Doing("Quest_4").Owning(coins, "Money"));

    /// <summary>He buys the last one in the list, which lies over the line.</summary>
    [Fact]
    public void What_is_done_on_a_page_says_so_at_once() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        World.Default.Execute(new QuestReworkTrackCommand("Quest_12", Track: true));
        TestInterface.Turn(5);
        var line = QuestReworkToastWidget.GlobalKey.Current!;
        // Makes sure that the line already follows this quest before the page covers it.
        Assert.Equal("Buy 3 health upgrades", line.Title);
        World.Default.OpenUpgrades();
        TestInterface.Turn(60);
        for (var i = 0; i < 3; i++)
        {
            // Checked before each purchase, so a quest that counts as done after one or two would
            // fail here.
            Assert.False(line.QuestIsDone);
            // The row is looked up anew each time, since buying one may change which are for sale.
            // First throws if none is left.
            World.Default.Execute(new UpgradeCommand(game.Get<UpgradesModel>().GetUpgradesBySubcategory("creature/health").First(static row => row.IsForSale).Key, "upgrades", RVOfferUpgrade: false));
            TestInterface.Turn(30);
        }

        Assert.True(line.QuestIsDone);
    }], content: "", beginning: new Beginning().With("upgrades", 9).With("burrow", 1).Doing("Quest_12").Owning(100000, "Money").Owning(100000, "HP"));

    /// <summary>Two levels at once would have to be read twice. Of the raft it says what its sign calls new.</summary>
    [Theory]
    [InlineData("upgrades", "Castle to level 5: carry more", "Price: 80 Coins")]
    [InlineData("raft", "Raft to level 5: one more arm", "Lagoon: 80 Coins")]
    public void Of_several_levels_the_line_names_only_the_next_one(string key, string title, string detail) => WholeGame.Play([game =>
    {
        var building = game.Get<ConstructionsModel>().Get(key);
        // Built by hand at level 4 of 6. The task asks for level 6, so a title with level 5 can't
        // come from the task alone but has to be worked out from the count.
        var step = new NextStep(StepKind.Pay, "", building.Key)
        {
            Task = new(StepTexts.LEVEL, building.Key, 6), Count = (4, 6), Place = StepFinder.PlaceOf(building), Prices = new Dictionary<string, BigDouble> { ["Money"] = 80 },
        };
        var words = new StepWording(game.Get<QuestGoalsModel>(), game.Get<CurrenciesModel>());
        // What the level brings stands in the title, so the detail has room for the price. For the
        // raft it says the place in front instead of "Price".
        Assert.Equal((title, detail), (words.TitleInLine(step), words.DetailInLine(step)));
    }], content: "", beginning: new Beginning().With(key, 4));

    /// <summary>The line and the price say the same: what is left to catch.</summary>
    [Theory]
    [InlineData(121, 13, "66 Coins to go", "66 to go")]
    [InlineData(187, 13, "Enough! Sell at: Castle", "Sell at: Castle")]
    public void The_line_counts_what_he_carries(int own, int crabs, string inLine, string onButton) => WholeGame.Play([game =>
    {
        World.Default.Execute(new CreateConfiguredBotCommand("crab", "bot_deliver"));
        TestInterface.Turn(5);
        var heroes = game.Get<HeroesModel>();
        // His own load and the crab's are set together, because the missing amount is taken off
        // both.
        using (game.App.UserDataService.Root.BeginTransactionScope())
            (heroes.LocationPlayer.Data.Currencies["Money"], heroes.LocationHeroes.First(static one => one.IsBot).Data.Currencies["Money"]) = (own, crabs);
        // 200 - 121 - 13 leaves 66, and 200 - 187 - 13 leaves 0. With 0 missing the step is still
        // an Earn step, and the words have to turn to selling.
        var step = new NextStep(StepKind.Earn, "", "spring") { Currency = "Money", Missing = heroes.MissingOf(200, "Money", 0).ToDoubleUnsafe(), Place = StepFinder.PlaceOf(game.Get<ConstructionsModel>().Get("spring")) };
        var words = new StepWording(game.Get<QuestGoalsModel>(), game.Get<CurrenciesModel>());
        Assert.Equal(inLine, words.DetailInLine(step));
        // Compared only while something is missing.
        if (step.Missing > 0) Assert.Equal(inLine, words.DetailOf(step)); // beside the bar in the list
        // The button gets the bare price of 200 and none of the step's numbers. If it shows the
        // same 66, it counted both loads itself.
        game.App.FlowContext.RootNavigator.Push(new PageRoute(new RouteSettings("test"), static _ => new CostButtonWidget(new Dictionary<string, BigDouble> { ["Money"] = 200 }, "test")));
        TestInterface.Turn(2);
        Assert.NotNull(ScreenLayers.Find(onButton));
    }], content: "", beginning: new Beginning().With("upgrades", 3));

    /// <summary>Whoever has caught what one number says would still not be able to pay.</summary>
    [Fact]
    public void A_price_names_all_that_is_missing() => WholeGame.Play([static game =>
    {
        // Short in both currencies at once: 288 - 9 = 279 Coins and 8 - 6 = 2 Caviar.
        using (game.App.UserDataService.Root.BeginTransactionScope())
            (game.Data.Currencies.Get("Money").Amount.Value, game.Data.Currencies.Get("Caviar").Amount.Value) = (9, 6);
        game.App.FlowContext.RootNavigator.Push(new PageRoute(new RouteSettings("test"), static _ => new CostButtonWidget(new Dictionary<string, BigDouble> { ["Money"] = 288, ["Caviar"] = 8 }, "test")));
        TestInterface.Turn(2);
        // Both amounts are looked for in one text, so a button that names the first and drops the
        // second fails.
        Assert.NotNull(ScreenLayers.Find("279<sprite name=Money> 2<sprite name=Caviar> to go"));
    }], content: "", beginning: new Beginning().With("upgrades", 3));

    /// <summary>It sells his load at the cocoon, and he pays behind a door.</summary>
    [Fact]
    public void While_he_waits_for_his_crab_no_pointer_sends_him_anywhere() => WholeGame.Play([static game =>
    {
        RoundWalk.Stand(new(30, 0, -415));
        var hero = game.Get<HeroesModel>().LocationPlayer;
        // He is put into the caves before the crab is made, as it is to be the carrier there.
        World.Default.Execute(new SetBiomKeyCommand(BiomKeys.Caves, hero));
        World.Default.Execute(new CreateConfiguredBotCommand("crab", "bot_cave_deliver"));
        World.Default.Execute(new QuestReworkTrackCommand("Quest_32", Track: true));
        TestInterface.Turn(60);
        // Looks at Next and not at Own, because the pointers checked below follow whatever comes
        // next, rewards included.
        for (var i = 0; i < 20 && game.Get<GuidanceModel>().Next is { IsClaim: true } reward; i++)
        {
            World.Default.Execute(new FinishQuestCommand(reward.Part));
            TestInterface.Turn(2);
        }

        // The whole price lies with the crab and none with him, so waiting for it is the one thing
        // left to do.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<HeroesModel>().Carrier!.Data.Currencies["CaveBlackElixir"] = 1000;
        // The model says who the carrier is, while the position sits on an entity. So the entities
        // are searched for the one with that model, and it is set down where he stands.
        foreach (var crab in World.Default.Filter.With<BotComponent>().With<HeroComponent>().Build())
            if (crab.Get<HeroComponent>().model == game.Get<HeroesModel>().Carrier) crab.Get<PositionComponent>().position = hero.Position;
        TestInterface.Turn(5);
        // The words alone aren't enough: a marker left on a target would still send him off, so
        // the filter has to find none.
        Assert.Equal(("Enough! Wait for your crab", true), (QuestReworkToastWidget.GlobalKey.Current!.Detail, World.Default.Filter.With<QuestPointerTargetMarker>().Build().IsEmpty));
        game.Get<Ways>().IsInFight = true; // there none comes
        // Read without a turn after the flag is set, so the detail is worked out when it is asked
        // for.
        Assert.Equal("Get off red ground for your crab", QuestReworkToastWidget.GlobalKey.Current!.Detail);
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 3));

    /// <summary>He carries some more, and is in another land.</summary>
    [Fact]
    public void A_mission_counts_in_the_line_as_on_its_card() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        var mission = game.Get<DailyMissionTasksModels>().GetAllDailies().First(static task => task is { TaskGoal: TaskGoal.COLLECT_CURRENCY, Def.currencyKey: CurrencyKeys.Money });
        // 430,000 more in his load would make 10.4M if they counted. The line still has to end in
        // 9.97M/15.7M, so a mission counts what is earned and leaves out the load, unlike a price.
        using (game.App.UserDataService.Root.BeginTransactionScope())
        {
            (mission.Data.CurrentGoalAmount.Value, mission.Data.EarnedGoal.Value, mission.Data.IsGoalAchieved.Value) = (9_970_000, 15_700_000, false);
            game.Get<HeroesModel>().LocationPlayer.Data.Currencies[CurrencyKeys.Money] = 430_000;
        }

        var words = new StepWording(game.Get<QuestGoalsModel>(), game.Get<CurrenciesModel>());
        Assert.EndsWith("9.97M/15.7M", words.DetailInLine(game.Get<GuidanceModel>().StepOf(mission)));
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));

    /// <summary>What has no room in words is a picture: nothing ends in dots.</summary>
    [Theory]
    [InlineData("Polar costume, +<sprite name=PERK_Speed> +35<sprite name=HardCurrency>", "Quest_Rocket_2_1", "Quest_Rocket_3_1")]
    [InlineData("+8<sprite name=cards> +1.00K<sprite name=SnowFlake>", "Quest_21")]
    [InlineData("Frost crab, +12<sprite name=cards> +850<sprite name=SnowFlake>", "Quest_22")]
    [InlineData("Polar costume +<sprite name=bot_catcher_winter><sprite name=Card_Speed><sprite name=PERK_Speed><sprite name=HardCurrency><sprite name=SnowFlake>", "Quest_Rocket_3_1", "Quest_22", "Quest_Rocket_2_1")]
    public void The_greatest_reward_is_named_first_and_none_is_left_out(string expected, params string[] taken) => WholeGame.Play([game =>
        Assert.Equal(expected, new StepWording(game.Get<QuestGoalsModel>(), game.Get<CurrenciesModel>()).RewardOf(new NextStep(StepKind.HandIn, "", ""), [.. taken]))], content: "", beginning: new Beginning());

    /// <summary>
    /// Somebody who owns no Snowflakes gets them on a row of their own with what they are for.
    /// Owning a single one is enough to put them back into the row with the rest, without an
    /// explanation.
    /// </summary>
    [Theory]
    [InlineData(0, "\n+1.00K Snowflakes: For Frostcap")]
    [InlineData(1, ", +1.00K Snowflakes")]
    public void The_list_says_what_money_is_for_that_he_has_never_had(int owned, string end) => WholeGame.Play([game =>
        Assert.EndsWith(end, new StepWording(game.Get<QuestGoalsModel>(), game.Get<CurrenciesModel>()).RewardInWords("Quest_21"))], content: "", beginning: new Beginning().Owning(owned, "SnowFlake"));

    /// <summary>Handed in alone, or together with another one that pays Gems.</summary>
    [Theory]
    [InlineData("EN"), InlineData("DE")]
    public void No_boost_comes_that_line_and_list_have_not_named(string language) => WholeGame.Play([game =>
    {
        // Set before any name is looked up, since the boosts and the words below have to be in the
        // same language to be compared.
        LocalizationService.SelectedLang = language;
        var words = new StepWording(game.Get<QuestGoalsModel>(), game.Get<CurrenciesModel>());
        // Pairs each boost with the quest that pays it, under its name in the chosen language. A
        // quest with two boosts gives two pairs.
        var boosts = game.Get<QuestsModel>().AllValues.SelectMany(static quest => quest.DropRewards.OfType<BoosterDropDef>(), static (quest, boost) => (quest, Name: LocalizationService.Localize($"REWARD_USE_{boost.key}"))).ToList();
        var step = new NextStep(StepKind.HandIn, "", "");
        Assert.NotEmpty(boosts);
        Assert.All(boosts, boost =>
        {
            Assert.Contains(boost.Name, words.RewardOf(step, [boost.quest.QuestKey]));
            // A second quest adds its own rewards, which take up room. The boost must still be
            // there by name.
            Assert.Contains(boost.Name, words.RewardOf(step, [boost.quest.QuestKey, "Quest_Rocket_2_2"]));
        });
    }], content: "", beginning: new Beginning());

    /// <summary>Whatever quest he follows: poor, with a part of the price or all of it in his load, or in the crab's, and rich.</summary>
    [Theory]
    [InlineData("", "EN"), InlineData("", "DE"), InlineData("Steps", "EN"), InlineData("Steps", "DE"), InlineData("Frostcap", "EN"), InlineData("Frostcap", "DE"), InlineData("Underroot", "EN"), InlineData("Underroot", "DE")]
    public void The_second_line_is_written_in_full_size(string kept, string language) => WholeGame.Play([game =>
    {
        // Marks and not amounts: they are below 0, so they can't be mistaken for the real shares
        // from 0 to 1. A negative share goes into a load, the others into the store.
        const double Carried = -1, CarriedByCrab = -2, CarriedInPart = -3;
        LocalizationService.SelectedLang = language;
        TestInterface.Turn(60);
        // Single throws unless exactly one shown text has this style, so a renamed style fails
        // here and not with an empty result at the end.
        var detail = ScreenLayers.All.OfType<ElementLayer>().SelectMany(static layer => Texts(layer.Root, "toastDetail")).Single();
        // Nobody looks at the picture. It is there because the size of the letters is known after
        // painting.
        using var surface = SKSurface.Create(new SKImageInfo(540, 960));
        var (said, small) = (new HashSet<string>(), new SortedSet<string>());
        var hero = game.Get<HeroesModel>().LocationPlayer;
        // The poor cases come first and the rich one last, since money added to the store stays
        // there for the rounds that follow.
        foreach (var share in (double[])[0, CarriedInPart, 0.7, Carried, CarriedByCrab, 1])
            foreach (var quest in game.Get<QuestsModel>().AllValues.Where(static quest => quest is { IsFinished: false, IsEnabled: true }))
            {
                // Steps without a currency are left as they are: there is nothing to save up for,
                // but their line is still read below.
                if (game.Get<GuidanceModel>().StepOf(quest.QuestKey) is { Currency.Length: > 0 } step)
                    using (game.App.UserDataService.Root.BeginTransactionScope())
                        if (share < 0) (hero.Data.Currencies[step.Currency], hero.Data.Cargo.Value) = (share == CarriedInPart ? Math.Ceiling(step.Missing * 0.6) : step.Missing, hero.LoadForCarriers);
                        else game.Get<CurrenciesModel>().Get(step.Currency).Data.AddAmount(Math.Ceiling(step.Missing * share));
                // Tracked after the money is given, so the line starts with the amounts of this
                // round.
                World.Default.Execute(new QuestReworkTrackCommand(quest.QuestKey, Track: true));
                for (var i = 0; i < 20 && game.Get<GuidanceModel>().Own is { IsClaim: true } reward; i++) // those come first
                {
                    // A claim can belong to a daily mission or to a quest, and each has its own
                    // command.
                    if (reward.Mission is { } mission) World.Default.Execute(new ClaimDailyMissionTaskCommand(mission));
                    else World.Default.Execute(new FinishQuestCommand(reward.Part));
                    TestInterface.Turn(1);
                }

                // An open page would lie over the line. Pages are closed from the top until the
                // game alone is left, at most 20 of them.
                for (var i = 0; i < 20 && game.App.Navigator!.Count > 1; i++) // some open a page
                {
                    game.App.Navigator.Top.Close();
                    TestInterface.Turn(30);
                }

                TestInterface.Turn(2);
                // Set after the first turns and followed by two more, so that the line is built
                // with it before painting.
                game.Get<Ways>().AreCarriersComing = share == CarriedByCrab;
                TestInterface.Turn(2);
                ScreenLayers.Paint(surface.Canvas); // texts shrink to their room as they are painted
                // When the line is hidden there is no text of this round to measure, and an old
                // one would be counted again.
                if (!detail.Parent!.IsShown) continue;
                said.Add(detail.Characters.ToString());
                Check();
                // The part-carried round is the one that is measured a second time, with longer
                // numbers.
                if (share != CarriedInPart) continue;
                // "66 Coins to go" becomes "1.65K Coins to go". Numbers of one digit, or of four
                // and more, stay as they are.
                detail.Show(Regex.Replace(QuestReworkToastWidget.GlobalKey.Current!.Detail, @"\b\d{2,3}\b", "1.65K")); // later he earns thousands
                ScreenLayers.Paint(surface.Canvas);
                Check();
            }

        detail.Show(LocalizationService.Localize(StepTexts.IN_CAPSULE)); // before the first flight
        ScreenLayers.Paint(surface.Canvas);
        Check();
        // If the line were hidden or the same throughout, no text would be too small and the test
        // would pass without having seen much. More than 5 different texts rule that out.
        Assert.True(said.Count > 5, string.Join('\n', said));
        // The texts that failed are gathered over the whole run and listed together, so one run
        // shows all of them.
        Assert.True(small.Count == 0, string.Join('\n', small));

        // Needs a Paint before it; otherwise it measures the text that was painted last.
        void Check()
        {
            // The limit of 30 is compared with the exact size, while the message rounds it: 29.6
            // fails but is printed as 30.
            if (detail.IsCut || detail.LetterSize < 30) small.Add($"{detail.LetterSize:0}: {detail.Characters}");
        }
    }], content: "", beginning: kept.Length > 0 ? new Beginning(KeptGame.Read(kept)) : new Beginning().With("upgrades", 5).With("black_market", 1).With("spring", 1).After("Quest_0_1").After("Quest_1").After("Quest_2"));

    /// <summary>
    /// Walks down the tree in depth and yields the texts whose style has the given name. It doesn't
    /// look below a match; an element without children that doesn't match gives nothing.
    /// </summary>
    static IEnumerable<Text> Texts(Element element, string style) => element is Text text && text.style.ToString() == style ? [text] : element.children.SelectMany(child => Texts(child, style));
}
