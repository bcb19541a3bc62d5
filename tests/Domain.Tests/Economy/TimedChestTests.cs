/*
 * Follows a timed chest with its own small definition as it fills, is opened and fills again after
 * the clock was turned back.
 */
namespace Grellix.Domain.Tests;

public class TimedChestTests
{
    [Fact]
    public void A_chest_fills_with_time_is_opened_as_one_reward_and_begins_anew() => OwnThread.Run(static () =>
    {
        using var game = new EconomyGame(("timed_chests", """
            ---
            key: "chest"
            location: "Main"
            wait_seconds: 100
            max_stack: 4
            drops: [{ type: "lootbox", key: "timed_chest", drops: [{ type: "currency", currency: "HardCurrency", amount: 3 }] }]
            """));
        var chest = game.Get<TimedChestsModel>().Get("chest");
        // The waits add up: 99 seconds are one too few, 100 fill the first stack, and 10,000 more
        // stop at max_stack.
        foreach (var (seconds, rewards) in ((int, int)[])[(99, 0), (1, 1), (10_000, 4)])
        {
            game.Wait(seconds);
            Assert.Equal(rewards, chest.StackCount);
        }

        // The second opening finds no stack and must not queue another drop.
        for (var i = 0; i < 2; i++) game.Execute(new OpenTimedChestCommand("chest"));
        var reward = Assert.Single(game.Data.Drops.Dict).Drop;
        // The four stacks lie in one lootbox, 3 HardCurrency each, which makes the 12 below.
        Assert.Equal((0, "timed_chest", 4), (chest.StackCount, reward.ItemKey, DropUtils.GetAllDrops(reward).Count));
        game.OpenDrops();
        Assert.Equal(12, game["HardCurrency"]);

        game.Wait(-86_400); // it was opened while the clock was ahead
        game.Restart();
        game.Wait(100);
        Assert.Equal(1, game.Get<TimedChestsModel>().Get("chest").StackCount);
    });
}
