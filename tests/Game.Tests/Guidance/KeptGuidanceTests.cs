using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>Games that were left in the middle go on with what can be done there.</summary>
public sealed class KeptGuidanceTests
{
    [Theory]
    [InlineData("Frostcap", "SnowFlake")]
    [InlineData("Underroot", "CaveMoney")]
    public void Somebody_who_comes_back_is_told_what_his_land_is_about(string place, string currency) => WholeGame.Play(
    [
        game =>
        {
            var guidance = game.Get<GuidanceModel>();
            TestInterface.Turn(60);
            Assert.Equal(400, guidance.StepOf("Quest_9").Prices![CurrencyKeys.Money].ToDoubleUnsafe()); // the wardrobe, though 26,000 Coins are there
            for (var i = 0; i < 20 && guidance.Next is not null && guidance.Next.Currency != currency; i++)
            {
                World.Default.Execute(new FinishQuestCommand(guidance.Next.Part)); // what is done, and what was left behind
                TestInterface.Turn(5);
            }

            Assert.Equal(currency, guidance.Next?.Currency);
            if (place == "Underroot") Assert.Equal("Portal", guidance.Target?.Key);
        },
    ], content: "", beginning: new Beginning(KeptGame.Read(place)));

    /// <summary>The east gate is open, and he was never there. He has the Coins for the wardrobe.</summary>
    [Fact]
    public void A_new_land_comes_before_what_waits_at_home() => WholeGame.Play([static game =>
    {
        var guidance = game.Get<GuidanceModel>();
        TestInterface.Turn(60);
        Assert.Equal("Quest_9", game.Get<FollowedQuest>().Left[Lands.Steps]);
        Assert.Equal(Lands.Steps, Lands.At(guidance.Own!.Place!.Value.Position, CoreConstants.Locations.MAIN));
        World.Default.Execute(new FinishQuestCommand(guidance.Own.Part));
        TestInterface.Turn(60);
        Assert.Equal("Quest_9", game.Get<FollowedQuest>().Quest?.QuestKey);
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")));

    /// <summary>The snow gate is open, and he has done all that he can pay for or catch at home.</summary>
    [Fact]
    public void Nobody_saves_up_at_home_while_the_snow_waits() => WholeGame.Play([static game =>
    {
        var guidance = game.Get<GuidanceModel>();
        TestInterface.Turn(60);
        for (var i = 0; i < 10 && guidance.Own is { Kind: not StepKind.Earn } step; i++)
        {
            World.Default.Execute(new FinishQuestCommand(step.Part));
            TestInterface.Turn(120);
        }

        Assert.Equal("winter_base", guidance.Own?.About);
        var words = new StepWording(game.Get<QuestGoalsModel>(), game.Get<CurrenciesModel>());
        Assert.Equal(("Go to Frostcap", "East, over the ice"), (words.TitleInLine(guidance.Own!), words.DetailInLine(guidance.Own!))); // he has never seen the base
        Assert.Contains("Go to Frostcap", StepWording.StepsTo("Quest_Rocket_3_1").First + StepWording.FirstOf("Quest_Rocket_3_1")); // the rocket's page says the same
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")));

    /// <summary>Arrows have led him to his goal, but he has gone on foot to the snow.</summary>
    [Fact]
    public void Whoever_comes_to_another_land_gets_a_goal_there() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        var guidance = game.Get<GuidanceModel>();
        World.Default.System<PlayerNavAidSystem>().LeadTo(guidance.Own!.Place!.Value.Position);
        RoundWalk.Stand(new Vector3(500, 0, 24));
        TestInterface.Turn(120);
        Assert.Equal(CoreConstants.LocationZones.WINTER, guidance.Own?.Place is { } place ? Lands.Of(place) : "");
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")));

    /// <summary>All quests are done, and no flight waits: it is the evening of somebody who has saved up for nothing. Nobody is told to spend an hour's income on one level, unless it is a small part of what he has.</summary>
    [Theory]
    [InlineData(21_000_000, true)]
    [InlineData(10_000, false)]
    public void Whoever_is_rich_gets_stronger_before_he_waits_for_tomorrow(int perMinute, bool buysAll) => WholeGame.Play([game =>
    {
        using (game.App.UserDataService.Root.BeginTransactionScope())
        {
            foreach (var quest in game.Get<QuestsModel>().AllValues) quest.Data.QuestStarted.Value = quest.Data.QuestFinished.Value = quest.Data.QuestAnimationFinished.Value = true;
            foreach (var sky in game.Get<MinigameEventsModel>().AllValues) sky.Data.PlanetsFinished.Value = sky.Planets.Count;
            game.Get<CurrenciesModel>().Get(CurrencyKeys.Money).Data.AddAmount(21_000_000);
            game.Get<CurrenciesModel>().Get("Caviar").Data.AddAmount(16_000);
            game.Get<CurrenciesModel>().Get(CurrencyKeys.Money).Data.BestHunt.Value = game.Get<CurrenciesModel>().Get("Caviar").Data.BestHunt.Value = perMinute;
        }

        TestInterface.Turn(60);
        var (guidance, upgrades, line, dearest) = (game.Get<GuidanceModel>(), game.Get<UpgradesModel>(), "", 0.0);
        for (var i = 0; i < 100 && guidance.Own is { Kind: StepKind.HandIn or StepKind.Pay or StepKind.Buy } step; i++)
        {
            if (step is { Kind: StepKind.Buy, About: "Coin_Pay" }) dearest = Math.Max(dearest, (step.Prices![CurrencyKeys.Money] / game.Get<CurrenciesModel>().Get(CurrencyKeys.Money).Amount).ToDoubleUnsafe());
            if (step is { Kind: StepKind.Buy, Place: null })
            {
                TestInterface.Turn(240); // first he reads what he has just bought
                line = QuestReworkToastWidget.GlobalKey.Current!.Detail;
            }

            if (step is { IsClaim: true, Mission: { } mission }) World.Default.Execute(new ClaimDailyMissionTaskCommand(mission));
            else if (step.Task.Key == StepTexts.TRY) game.Get<FollowedQuest>().Refuse(step.About); // what he has built and never used comes first
            else if (step.Kind == StepKind.Buy) World.Default.Execute(new UpgradeCommand(step.About, upgrades.Get(step.About).Construction!, false));
            else World.Default.Execute(new UpgradeConstructionCommand(step.About, 1));
            TestInterface.Turn(10);
        }

        Assert.NotNull(guidance.Own);
        Assert.Equal(buysAll, dearest > 0.2);
        Assert.EndsWith(": tap!", line);
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));

    /// <summary>He has the Coins for the wardrobe a hundred times over.</summary>
    [Fact]
    public void While_the_rocket_is_mended_he_is_led_to_a_place_that_he_does_not_know() => WholeGame.Play([static game =>
    {
        const string Rocket = "Quester_Rocket_Main";
        using (game.App.UserDataService.Root.BeginTransactionScope())
            foreach (var part in game.Get<QuestsModel>().AllValues.FindAll(static quest => quest.QuestKey.StartsWith("Quest_Rocket_") && !quest.IsMainQuest))
                part.Data.QuestStarted.Value = part.Data.QuestFinished.Value = part.Data.QuestAnimationFinished.Value = true;
        TestInterface.Turn(60);
        World.Default.Execute(new RestartConstructionProgressCommand(Rocket, Rocket));
        TestInterface.Turn(60);
        var guidance = game.Get<GuidanceModel>();
        for (var i = 0; i < 20 && guidance.Own is { IsClaim: true } claim; i++)
        {
            World.Default.Execute(new FinishQuestCommand(claim.Part));
            TestInterface.Turn(60);
        }

        Assert.Equal("Lagoon", game.Get<QuestsModel>().Get(guidance.Own!.Quest).Location);

        var said = new List<string> { guidance.Own.Quest }; // while he sails, too
        World.Default.Execute(new RequestLocationChangeCommand("Lagoon"));
        for (var frame = 0; frame < 360; frame++)
        {
            TestInterface.Turn(1);
            if (guidance.Own?.Quest != said[^1]) said.Add(guidance.Own?.Quest ?? "");
        }

        Assert.True(said.Count == 1, string.Join(", ", said));
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));
}
