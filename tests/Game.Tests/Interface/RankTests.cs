namespace Grellix.Game.Tests;

public class RankTests
{
    /// <summary>The game is closed behind the first page that a claim brings.</summary>
    [Fact]
    public void Each_reward_of_a_rank_is_paid_once_and_its_medal_is_seen() => WholeGame.Play(
        [
            game =>
            {
                TestInterface.Turn(120);
                Assert.False(game.Data.AscendUnlocked.Value);
                TestInterface.Tap("Continue");
                TestInterface.Turn(60);
                Assert.True(game.Data.AscendUnlocked.Value);

                var tasks = game.Get<AscendsModel>().Open.ToList();
                World.Default.Execute(new AscendCompleteCurrentTasksCommand());
                foreach (var task in tasks) World.Default.Execute(new AscendClaimTaskCommand(task));
                Assert.Throws<InvalidOperationException>(() => World.Default.Execute(new AscendClaimTaskCommand(tasks[0])));
                TestInterface.Turn(5);
            },
            game =>
            {
                var tiers = game.Get<AscendTiersModel>();
                var pages = new List<string>();
                for (var i = 0; i < 40; i++)
                {
                    TestInterface.Turn(40);
                    if (game.App.FlowContext.RootNavigator is not { Count: > 1 } navigator) continue;
                    pages.Add(navigator.Top.Name);
                    navigator.Back();
                }

                Assert.Equal((80, 55, 2, 1), (tiers.AscendCurrencyModel.Amount, game.Get<CurrenciesModel>().Get("HardCurrency").Amount, tiers.CurrentTier, game.Data.LastAscendTierClaimed.Value));
                Assert.Single(pages, "ascend_rank_up_popup");
            },
        ],
        content: "", beginning: new Beginning().With(static data => data.Locations.Lookup.GetOrCreate("Main", out _).LevelIndex.Value = 4));
}
