using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>What the player has chosen stays in the line at the top until he hands it in.</summary>
[Trait("Pace", "long"), Trait("Minutes", "15")]
public sealed class ChosenQuestTests
{
    /// <summary>From the list or at a giver, and the big aim, for which it is its next part.</summary>
    [Theory]
    [InlineData("Quest_6", "Quest_6")]
    [InlineData("Quest_Rocket_Main", "Quest_Rocket_1")]
    public void It_stays_through_everything_that_happens_meanwhile(string shown, string chosen) => WholeGame.Play(
    [
        game =>
        {
            TestInterface.Turn(60);
            Assert.NotEqual(chosen, game.Data.TrackedQuestKey.Value); // the game would rather have something else
            QuestGuide.LeadTo(game.Get<QuestGoalsModel>().Get(shown));
            TestInterface.Turn(240);
            if (chosen == "Quest_6")
            {
                TestInterface.Await("continue");
                TestInterface.Tap("continue");
                TestInterface.Turn(60);
                Assert.Equal((chosen, chosen), (game.Data.TrackedQuestKey.Value, game.Get<GuidanceModel>().Next?.Quest)); // the reward for another one waits
                World.Default.Execute(new FinishQuestCommand("Quest_5"));
            }

            Check("it was shown");

            var hero = game.Get<HeroesModel>().LocationPlayer;
            World.Default.Execute(new UpgradeConstructionCommand("upgrades", 1));
            Check("a purchase");
            World.Default.Execute(new FinishQuestCommand("Quest_5"));
            Check("another quest is done");
            World.Default.System<ConstructionUiDynamicDataSystem>().Dismiss(); // the nest buys while its card is open
            for (var i = 0; i < 200; i++) World.Default.Execute(new PutCargoToHeroCommand(hero.Guid, "hopper", default, null));
            TestInterface.Turn(2);
            Assert.Equal(chosen == "Quest_Rocket_1" ? StepKind.Hunt : StepKind.Unload, game.Get<GuidanceModel>().Next!.Kind); // Magpies are still taken
            World.Default.Execute(new SaleCargoHeroCommand(hero.Guid, "upgrades"));
            Check("a full load");
            World.Default.PublishNextFrame(new HeroDamageRequestedEvent(hero.entity, default, 100000, true, false));
            TestInterface.Turn(600);
            Check("death");
            if (ScreenLayers.Find("Wake up at home") is not null) TestInterface.Tap("Wake up at home");
            using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<LocationsModel>().Main.Data.NewLevelIndex.Value = 5; // the first levels come before everything else
            World.Default.Execute(new UpgradeConstructionCommand("black_market", 1)); // from now on somebody rare comes now and then
            var (guests, rare) = (0, World.Default.Filter.With<UnitComponent>().With<SpecialUnitWorldPointMarker>().Build());
            for (var seconds = 0; seconds < (guests == 0 ? 600 : 120); seconds += 10)
            {
                if (rare.TryFirst(out var guest) && guest.Get<UnitComponent>() is { model.IsHuntOnlyOnQuest: false } unit)
                {
                    World.Default.System<TeleportSystem>().TeleportHero("", hero.Guid, unit.position - new Vector3(30, 0, 0), ref hero.entity); // or he catches it
                    var guidance = game.Get<GuidanceModel>();
                    for (var i = 0; i < 30 && guests == 0 && guidance.Guest.Length == 0; i++)
                    {
                        TestInterface.Turn(60); // until nothing else speaks
                        foreach (var button in new[] { "Collect", "Tap to go on" }) // behind a page nobody is named
                            if (ScreenLayers.Find(button) is not null) TestInterface.Tap(button);
                        if (guidance.Own is { IsClaim: true } reward) World.Default.Execute(new FinishQuestCommand(reward.Part));
                    }

                    if (guidance.Guest.Length > 0)
                    {
                        guests++;
                        Assert.Equal(guidance.Own, guidance.Next); // it is named besides the quest
                    }
                }

                TestInterface.Turn(600);
                World.Default.Execute(new SaleCargoHeroCommand(hero.Guid, "upgrades")); // a full load would come first
                Assert.Equal(chosen, game.Data.TrackedQuestKey.Value);
            }

            Assert.True(guests > 0);
            World.Default.System<TeleportSystem>().TeleportHero("", hero.Guid, new Vector3(420, 0, 60), ref hero.entity);
            TestInterface.Turn(60);
            Check("another land");

            void Check(string after)
            {
                TestInterface.Turn(60);
                Assert.Equal((after, chosen, game.Get<GuidanceModel>().StepOf(chosen).Part), (after, game.Data.TrackedQuestKey.Value, game.Get<GuidanceModel>().Own?.Part));
            }
        },
        game =>
        {
            TestInterface.Turn(60);
            Assert.Equal((chosen, true), (game.Data.TrackedQuestKey.Value, game.Get<FollowedQuest>().IsChosen));
            World.Default.Execute(new FinishQuestCommand(chosen));
            TestInterface.Turn(60);
            Assert.NotEqual(chosen, game.Data.TrackedQuestKey.Value);
        },
    ], content: "", beginning: new Beginning().With("upgrades", 6).With("black_market", 3).With("spring", 3).With("burrow", 1).After("Quest_0_1").After("Quest_1").After("Quest_2").After("Quest_3").After("Quest_4")
        .Owning(100_000, "Money").Doing("Quest_5").Doing("Quest_6").Doing("Quest_Rocket_Main"));
}
