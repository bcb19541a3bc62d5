namespace Grellix.Game.Tests;

public class RewardTests
{
    /// <summary>What is queued, on which pages it is seen, and what the player then owns.</summary>
    static readonly (Drop Drop, bool CollectsItself, ScreenType Screen, string Pages, string Money)[] rewards =
    [
        (Drop.LootBox("lootbox", "empty", []), false, ScreenType.General, "", "0"),
        (Drop.LootBox("lootbox", "nested", [Drop.LootBox("lootbox", "empty", [])]), false, ScreenType.General, "", "0"),
        (Money(5), false, ScreenType.NoScreen, "", "5"),
        (Money(7), false, ScreenType.General, "drops_menu", "7"),
        (Box("box", Money(1.5), Drop.LootBox("lootbox", "inner", [Money(1)])), false, ScreenType.General, "drops_menu", "2.5"),
        (Box("first_catch", Money(100)), false, ScreenType.General, "drop_lootbox_menu", "100"),
        (Box("box", Money(7), Money(3)), true, ScreenType.General, "drops_menu collect_screen", "10"),
        (Box("box", Money(BigDouble.Parse("1e400"))), true, ScreenType.General, "drops_menu collect_screen", "1e400"),
        (Box("box", Drop.Int("gone", "thing", 3)), true, ScreenType.General, "drops_menu", "0"),
        (Drop.BigDouble("currency", "Gone", 4), false, ScreenType.General, "drops_menu", "0"),
        (Box("mission", Money(9)), true, ScreenType.DailyMissions, "drops_menu collect_screen", "9"),
        (Box("mission", Money(9)), false, ScreenType.DailyMissions, "", "9"),
    ];

    [Fact]
    public void Each_reward_is_seen_and_given_once() => WholeGame.Play([game =>
    {
        foreach (var (drop, collectsItself, screen, pages, money) in rewards)
        {
            using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Lookup["Money"].Amount.Value = 0;
            game.Get<World>().Execute(new QueueDropCommand(drop, DropSourceType.InGame, "test", "test", collectsItself, screen));
            var seen = Collect(game);

            var model = game.Get<CurrenciesModel>().Get("Money");
            Assert.Equal((pages, BigDouble.Parse(money).ToString()), (string.Join(' ', seen), model.Amount.ToString()));
            Assert.Equal(model.Amount, model.AmountWithDelayedVisualization);
        }
    }]);

    static Drop Money(BigDouble amount) => Drop.BigDouble("currency", "Money", amount);

    static Drop Box(string key, params Drop[] drops) => Drop.LootBox("lootbox", key, drops);

    /// <summary>Taps until nothing is open any more.</summary>
    static List<string> Collect(WholeGame game)
    {
        var navigator = game.App.FlowContext.RootNavigator;
        List<string> seen = [];
        for (var i = 0; i < 40 && (!game.Data.Drops.IsEmpty || navigator.Count > 1); i++)
        {
            TestInterface.Turn();
            foreach (var route in navigator.Routes)
                if (route.Name != "main_menu" && !seen.Contains(route.Name)) seen.Add(route.Name);
            if (ScreenLayers.Find("Collect") is not null) TestInterface.Tap("Collect");
        }

        Assert.Equal((1, true), (navigator.Count, game.Data.Drops.IsEmpty));
        return seen;
    }
}
