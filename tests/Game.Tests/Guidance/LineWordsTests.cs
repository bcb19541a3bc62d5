using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>What the line at the top says to somebody who has never seen the thing of which it speaks.</summary>
public sealed class LineWordsTests
{
    /// <summary>The quest's title says nothing of the fog, so the line below it does, and never that nothing is missing.</summary>
    [Theory]
    [InlineData(false, "For the fog: sell your load")]
    [InlineData(true, "For the fog: your crab sells")]
    public void Whoever_is_sent_off_for_the_fog_hears_that_it_is_for_the_fog(bool hasCrab, string onceHeCarriesEnough) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        RoundWalk.Stand(new Vector3(262, 0, 0));
        for (var i = 0; i < 20 && game.Get<GuidanceModel>().Own is { IsClaim: true } reward; i++) // those come first
        {
            World.Default.Execute(new FinishQuestCommand(reward.Part));
            TestInterface.Turn(5);
        }

        World.Default.Execute(new QuestReworkTrackCommand("Quest_Rocket_2_1", Track: true));
        if (hasCrab) World.Default.Execute(new CreateConfiguredBotCommand("crab", "bot_deliver"));
        Assert.EndsWith("clear fog: 600 Coins to go", SayWith(400));
        Assert.Equal(onceHeCarriesEnough, SayWith(1450));
        if (hasCrab) Assert.Equal(onceHeCarriesEnough, SayWith(0, ofCrab: 1450)); // his basket is empty

        // Those that are there without paying are caught.
        string SayWith(int coins, int ofCrab = 0)
        {
            var (hero, shown) = (game.Get<HeroesModel>().LocationPlayer, game.Get<UnitZonesModel>().Get("road_magpies").Data);
            using (game.App.UserDataService.Root.BeginTransactionScope())
                (hero.Data.Currencies["RocketPart_2"], hero.Data.Currencies["Money"], hero.Data.Cargo.Value, shown.UnitCount.Value, shown.RespawnUnitCount.Value) = (5, coins, hero.LoadForCarriers, 0, 0);
            if (ofCrab > 0)
                using (game.App.UserDataService.Root.BeginTransactionScope())
                    (game.Get<HeroesModel>().LocationHeroes.First(static one => one.IsBot).Data.Currencies["Money"], hero.Data.Cargo.Value) = (ofCrab, 0);
            game.Get<Ways>().AreCarriersComing = hasCrab;
            return QuestReworkToastWidget.GlobalKey.Current!.Detail;
        }
    }], content: "", beginning: new Beginning().BehindEastGate().After("Quest_0_1").After("Quest_Rocket_1_1").After("Quest_Rocket_1").After("Quest_Rocket_2_0").Doing("Quest_Rocket_2_1")
        .With("upgrades", 9).With("spring", 5).With("burrow", 5).With(static data => data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true));
}
