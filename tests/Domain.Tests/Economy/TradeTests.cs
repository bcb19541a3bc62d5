/*
 * Trades currencies, time and rewards for one another and checks the purse after each step. Many
 * commands are sent twice on purpose: the repeated one must neither pay nor charge again. Rewards
 * wait as drops until OpenDrops is called, so balances are read after it where a reward is
 * expected. Wait moves the game time in seconds and may be negative for a clock that is turned
 * back.
 */
namespace Grellix.Domain.Tests;

/// <summary>Timed builds, medal shop, reward tracks, computers, items and exchanges.</summary>
public class TradeTests
{
    [Fact]
    public void A_build_takes_its_time_or_its_price() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        var build = game.Get<ConstructionsProgressModel>().Get("Quarry");
        game["Money"] = 115;
        game["HardCurrency"] = 10;
        game.Execute(new StartConstructionProgressCommand("Quarry"));
        game.Execute(new StartConstructionProgressCommand("Quarry"));
        // The start costs 50 and is charged once. Skipping costs one HardCurrency for each minute
        // begun, so ten minutes cost 10.
        Assert.Equal((65, 10, true), (game["Money"], build.SkipAmount, build.InProgress));

        game.Wait(539);
        // 61 seconds are left, which count as two minutes. One second later it is a single minute,
        // and the skip takes 1 of the 10.
        Assert.Equal(2, build.SkipAmount);
        game.Wait(1);
        game.Execute(new SkipConstructionProgressCommand("Quarry"));
        game.Execute(new SkipConstructionProgressCommand("Quarry"));
        // A skipped build is ready but not finished: it takes the finish command to complete it.
        Assert.Equal((9, true, false), (game["HardCurrency"], build.CanBeFinished, build.IsFinished));

        game.Execute(new RestartConstructionProgressCommand("Quarry", "Quarry")); // it isn't finished yet
        game.Execute(new FinishConstructionProgressCommand("Quarry"));
        Assert.Equal((65, true), (game["Money"], build.IsFinished));

        // The level has a price in Ore as well, so Money alone wouldn't do for the restart.
        game["Ore"] = 1;
        game.Execute(new RestartConstructionProgressCommand("Quarry", "Quarry")); // 10 for the level and 50 for the build
        Assert.Equal((5, true, false), (game["Money"], build.InProgress, build.IsFinished));
    });

    [Fact]
    public void Medals_buy_levels_by_chance_at_their_own_price() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        string?[]? raised = null;
        game["medals"] = 70;
        game.Execute(new MedalUpgradeCommand("medals", 1));
        // The first purchase costs 10 and raises the level of the shop itself, after which the
        // price is higher.
        Assert.Equal((60, 1), (game["medals"], game.Get<MedalUpgradesModel>().Get("medals").Lvl));
        game["medals"] = 100;
        game.Execute(new MedalUpgradeCommand("medals", 5, keys => raised = keys));
        // Five tries take all 100. Luck and Charm have three levels together, one from the first
        // purchase and two from these tries.
        Assert.Equal((0, 2, 1), (game["medals"], game.Upgrades.Get("Luck").Lvl, game.Upgrades.Get("Charm").Lvl));
        // Keys are handed out only for tries that raised something, the others leave null.
        Assert.Equal(2, raised!.Count(key => key is not null));

        game["medals"] = 1000;
        // Every level on offer is bought by now, so the purchase is refused before any medal is
        // taken.
        Assert.Equal("Upgrade not available", Assert.Throws<InvalidOperationException>(() => game.Execute(new MedalUpgradeCommand("medals", 1))).Message);
        Assert.Equal(1000, game["medals"]);
    });

    [Fact]
    public void A_track_pays_each_reward_once() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        var track = game.Get<ProgressUpgradesModel>().Get("QuarryTrack");
        Assert.Equal(["first", "second", "third"], track.Rewards.Select(reward => reward.key));
        // The track measures its progress by upgrade levels, so writing the level is enough to
        // earn the first two rewards.
        game.Write(data => data.Upgrades.Get("OreRate").Lvl.Value = 4);
        Assert.Equal((true, 1f, "first"), (track.HasRewardsToCollect, track.Progress01ToNextReward, track.LastUnclaimedKey));

        game.Execute(new CollectAllProgressUpgradeRewardsCommand("QuarryTrack"));
        game.Execute(new CollectAllProgressUpgradeRewardsCommand("QuarryTrack"));
        game.OpenDrops();
        // Two rewards are claimed, and the second command adds nothing. The third isn't earned
        // yet, so there is nothing more to collect.
        Assert.Equal((1, 2, 2, false), (game["Money"], game.Upgrades.Get("EveryMine").Lvl, track.ClaimedRewardsCount, track.HasRewardsToCollect));
    });

    [Fact]
    public void Rolled_items_wait_until_they_are_taken() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        var (processor, memory) = (game.Get<ComputerItemsModel>().Get("Processor"), game.Get<ComputerItemsModel>().Get("Memory"));
        game.Write(data => data.ComputerItems.Get("Memory").Lvl.Value = 5);
        Assert.Equal((100, 60.5), (processor.PriceAmount, game.Mines.Get("GlowMine").MinesCapacity)); // 50 and 5, and a tenth more
        game.Execute(new SetNewComputerItemCommand("Processor", 1, 2, true));
        game.Execute(new SetRollCountToComputerItemsCommand("Quarry"));
        // The rolled item is only a candidate: its 40 stand in NewBoostValue, while the current
        // value stays 0. The price has doubled for both slots of the Quarry, not only for the one
        // that rolled.
        Assert.Equal((200, 200, 0, 40), (processor.PriceAmount, memory.PriceAmount, processor.CurrentBoostValue, processor.NewBoostValue));

        game.Execute(new TakeNewComputerCommand("Quarry"));
        Assert.Equal((100, 40, 5), (processor.PriceAmount, processor.CurrentBoostValue, memory.Lvl)); // a slot without a candidate keeps its item
        // 50 from the mine, 5 from Memory and 40 from Processor make 95, and a tenth more is
        // 104.5.
        Assert.Equal(104.5, game.Mines.Get("GlowMine").MinesCapacity);
        // Taking the items starts an hour of waiting before the next roll by time.
        Assert.Equal((false, 3600), (processor.CanRollByTime, processor.SecondsLeft));

        // The well pays for a roll, and nothing falls below zero.
        game.Wait(60);
        game.Execute(new SubCurrenciesCommand(new Dictionary<string, BigDouble> { ["Water"] = 50, ["Ore"] = 1 }));
        // 60 seconds brought 60 Water, of which 50 are taken. Ore was already 0, and subtracting 1
        // leaves it there instead of failing.
        Assert.Equal((10, 0), (game["Water"], game["Ore"]));
    });

    [Fact]
    public void A_hero_s_bonus_counts_at_the_trader() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        // The lifetime doesn't end, so the bonus is still there at the exchange. 0.2 turns 5 Ore
        // into 6.
        game.Get<HeroesModel>().Player.Boosts.RegisterAdditiveValue(Lifetime.Eternal, HeroParameter.ExtraExchangePercent, 0.2f, BoostInfos.Initial);
        game["Money"] = 10;
        game.Execute(new ExchangeChainCurrencyCommand("Trader", "player"));
        Assert.Equal((0, 6), (game["Money"], game["Ore"]));
    });

    [Fact]
    public void A_chain_is_exchanged_in_order_and_begins_anew_on_the_hour() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        var chain = game.Get<ChainExchangersModel>().Get("Trader");
        Clock.UtcNow = new DateTime(2024, 5, 1, 10, 7, 0, DateTimeKind.Utc);
        game.Wait(0);
        game.Execute(new ResetChainExchangerCommand("Trader"));
        // The reset falls on the next full hour, not an hour after the command at 10:07.
        Assert.Equal(new DateTime(2024, 5, 1, 11, 0, 0), chain.ResetTime.ToDateTime());

        game["Money"] = 30;
        for (var i = 0; i < 4; i++) game.Execute(new ExchangeChainCurrencyCommand("Trader", "player"));
        // The fourth command finds the chain at its end and takes nothing. Ore is 0 because a
        // later exchange uses up what the first one gave.
        Assert.Equal((3, 0, 0, 0, 1), (chain.CurrentExchangeIndex, game["Money"], game["Ore"], game["Juice"], game["HardCurrency"]));
        game.Execute(new SkipResetChainExchangerCommand("Trader")); // there is nothing left to skip
        Assert.Equal(1, game["HardCurrency"]);

        // 53 minutes lead from 10:07 to 11:00, so this stops one second short of it.
        game.Wait(53 * 60 - 1);
        Assert.False(chain.CanBeReset);
        game.Wait(1);
        Assert.True(chain.CanBeReset);
        game.Execute(new ResetChainExchangerCommand("Trader"));
        game["HardCurrency"] = 2;
        game.Execute(new SkipResetChainExchangerCommand("Trader"));
        game.Execute(new SkipResetChainExchangerCommand("Trader")); // the second one is dearer
        // The first skip costs 1 and leaves 1, which is too little for the second.
        Assert.Equal((1, 1, true), (chain.CurrentExchangeIndex, game["HardCurrency"], chain.WasSkipped(0)));
        game["HardCurrency"] = 12;
        game.Execute(new SkipResetChainExchangerCommand("Trader"));
        game.Execute(new SkipResetChainExchangerCommand("Trader")); // behind the last one there is nothing
        // The second skip costs 2 of the 12. The third exchange is the last, so it can't be
        // skipped and 10 remain.
        Assert.Equal((2, 10), (chain.CurrentExchangeIndex, game["HardCurrency"]));

        game.Wait(-365 * 86400);
        // With the clock a year back the saved reset time lies far ahead. The chain may be reset
        // at once instead of being blocked until then.
        Assert.True(chain.CanBeReset);
    });

    [Fact]
    public void Items_run_on_from_where_they_are() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        var items = game.Get<ItemsModel>();
        Assert.Equal(0, game.Formula("Pass"));
        game.Execute(new OpenItemDropCommand(Drop.Int("item", "Pass", 0)));
        Assert.Equal(1, game.Formula("Pass"));

        game.Execute(new OpenItemDropCommand(Drop.Int("item", "FastResearch", 600)));
        game.Execute(new OpenItemDropCommand(Drop.Int("item", "FastResearch", 600)));
        // The second 600 seconds are added to the end of the first, not counted from now.
        Assert.Equal(TimeSpan.FromMinutes(20), items.GetEndTime("FastResearch") - game.Get<ITimeService>().Now);
        game.Execute(new RemoveItemCommand("Pass"));
        Assert.False(items.Has("Pass"));
    });

    [Fact]
    public void Rewards_that_nobody_can_have_are_logged_and_the_others_arrive() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        using var log = new LogCapture();
        (string Type, string Key)[] lost =
            [("item", "lost item"), ("upgrade", "lost upgrade"), ("hero_skin", "lost skin"), ("timed_card", "lost card"), ("construction_upgrade", "lost house"), ("card", "lost shards")];
        // The box mixes rewards without a definition with some that can be given, so one that
        // fails must not stop those behind it.
        game.Execute(new QueueDropCommand(Drop.LootBox("lootbox", "box",
        [
            .. lost.Select(part => Drop.Int(part.Type, part.Key, 1)), Drop.BigDouble("currency", "lost coin", 1),
            Drop.Int("upgrade", "HP", 9), Drop.Int("construction_upgrade", "Quarry", 9), Drop.Int("construction_upgrade", "Quarry", 1),
            Drop.Int("item", "Pass", 0),
        ]), DropSourceType.InGame, "test", "box", false, ScreenType.NoScreen));

        game.OpenDrops();

        string[] keys = [.. lost.Select(part => part.Key), "lost coin", "Quarry"];
        // The count comes first, because Zip stops at the shorter list and would hide a missing or
        // an extra message.
        Assert.Equal(keys.Length, log.Messages.Count());
        // Messages have to come in the order of the box. HP has none, although 9 levels were
        // offered and it stands at 1. Of the two Quarry rewards just one is logged.
        Assert.All(keys.Zip(log.Messages), pair => Assert.Contains(pair.First, pair.Second));
        Assert.Equal((1, 3, true), (game.Upgrades.Get("HP").Lvl, game.Constructions.Get("Quarry").Lvl, game.Get<ItemsModel>().Has("Pass")));
    });

    [Fact]
    public void Whoever_has_bought_all_levels_before_a_free_one_comes_gets_the_last_price_back() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        var upgrade = game.Upgrades.Get("Catching_Speed");
        // The upgrade can be bought only from this construction level on.
        game.Write(data => data.Constructions.Get(upgrade.Construction!).Lvl.Value = upgrade.Def.requiredConstructionLevel);
        // Queued but not opened, so the free level is still waiting while the player buys all of
        // them.
        game.Execute(new QueueDropCommand(Drop.Int("upgrade", upgrade.Key, 1), DropSourceType.InGame, "test", "wall", false, ScreenType.NoScreen));
        // Must be enough for all levels, since the loop below ends only when the last one is
        // reached.
        game["Money"] = 1000;
        while (upgrade.LvlOnTier < upgrade.MaxLvlOnTier) game.Execute(new UpgradeCommand(upgrade.Key, "", false));
        var (level, left) = (upgrade.Lvl, game["Money"]);

        game.OpenDrops();

        // The free level no longer fits, so the level stays and 5 Money come instead.
        Assert.Equal((level, left + 5), (upgrade.Lvl, game["Money"]));
    });

    [Fact]
    public void A_screen_shows_what_a_reward_will_give() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        var currencies = game.Currencies;
        // The fixed 5 and the formula are added: upgrades_Level is 1 here, so 5 + 1 * 10 gives 15.
        var def = new CurrencyDropDef { currency = "Money", amount = 5, formulaAmount = new FormulaBigDouble("upgrades_Level * 10") };
        var drop = game.Execute(new BuildDropCommand(def), default(Drop));
        var slot = default(OfferSlot);

        Assert.Equal(15, drop.BigDoubleAmount);
        Assert.Equal(15, def.TryGetAmountWithGps(currencies));
        // The drop, the amount and the offer slot are worked out by three calls, which must agree
        // or the screen would promise something else than the player gets.
        Assert.True(def.TryGetOfferSlot(currencies, ref slot));
        Assert.Equal(new OfferSlot(true, 15, "Money"), slot);
    });
}
