/*
 * Plays the economy through EconomyGame and checks amounts, levels and availability after each
 * step. Two tests also write out boosts and upgrades with Snapshot, restart and compare, which
 * shows that values built up during play equal those rebuilt from the save. Kiosk adds a building
 * with one line of its own, so a test can give it a price or a reward without touching the shared
 * content.
 */
namespace Grellix.Domain.Tests;

/// <summary>The loop of the game: earn, buy upgrades to their cap, level the construction, find the next tier open.</summary>
public class EconomyLoopTests
{
    [Fact]
    public void Each_level_opens_a_tier_pays_its_reward_once_and_strengthens_at_once() => OwnThread.Run(() =>
    {
        // Nobody can buy this one yet, so nobody has to.
        using var game = new EconomyGame(("upgrades", "---\nkey: \"Later\"\nconstruction: \"upgrades\"\nmax_level: [5]\nprice: { Money: \"1\" }\ncondition_expression: \"0\""));
        var home = game.Get<UpgradeConstructionsModel>().Get("upgrades");
        var hero = game.Get<HeroesModel>().Player;
        Assert.Equal((30, 10), (hero.Health, hero.CargoSize)); // 20 of its own and 10 for the level of the home
        // The home can't be levelled while upgrades of its tier are below their cap.
        Assert.Equal(UpgradeAvailabilityType.Blocked, home.UpgradeAvailability.Type);

        game["Money"] = 300;
        while (game.Upgrades.Get("Capacity").UpgradeAvailability.Type == UpgradeAvailabilityType.Available) game.Upgrade("Capacity");
        game.Upgrade("HP");
        // Two levels of Capacity cost 10 and 20 and bring the cargo from 10 to 20; HP costs 50 and
        // adds 2 health.
        Assert.Equal((300 - 10 - 20 - 50, 32, 20), (game["Money"], hero.Health, hero.CargoSize));
        Assert.Equal(UpgradeAvailabilityType.AtMaxLvl, game.Upgrades.Get("Capacity").UpgradeAvailability.Type);

        game.Execute(new UpgradeConstructionCommand("upgrades", 1));
        // The level costs 100, 220 - 100 = 120, and adds 10 health at once, before a restart or an
        // opened drop.
        Assert.Equal((120, 42), (game["Money"], hero.Health));
        // Levels are counted from 0 again on the new tier, which has room for two more.
        Assert.Equal((0, 2), (game.Upgrades.Get("Capacity").LvlOnTier, game.Upgrades.Get("Capacity").MaxLvlOnTier));
        game.OpenDrops();
        // The second call finds an empty queue, so the reward of 50 is paid once: 120 + 50 = 170.
        game.OpenDrops();
        Assert.Equal(170, game["Money"]);

        var before = Snapshot(game);
        game.Restart();
        Assert.Equal(before, Snapshot(game));
    });

    [Fact]
    public void A_level_can_be_paid_with_what_an_automatic_mine_holds() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame(Kiosk("""upgrade_cost: { Water: ["50"] }"""));
        game["Water"] = 20;
        // The mine makes 1 a second. 20 held and 20 mined fall short of the price of 50; after the
        // next 20 seconds there are 60, and paying leaves 10.
        game.Wait(20);
        Assert.Equal(UpgradeAvailabilityType.NoEnoughCurrency, game.Get<UpgradeConstructionsModel>().Get("Kiosk").UpgradeAvailability.Type);
        game.Wait(20);
        game.Execute(new UpgradeConstructionCommand("Kiosk", 1));
        Assert.Equal(10, game["Water"]);
    });

    [Fact]
    public void A_new_game_reads_like_a_restarted_one() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        var before = Snapshot(game);
        game.Restart();
        Assert.Equal(before, Snapshot(game));
        // Makes sure that the comparison covers an upgrade that a new game already has. The
        // trailing space matches a level of exactly 1, not 10.
        Assert.Contains("EveryMine 1 ", string.Join('\n', before));
        Assert.Equal(660, game.Mines.Get("OreMine").MinesCapacity); // the mine came after its host and the upgrade
    });

    [Fact]
    public void A_reward_may_be_a_box_named_after_a_currency() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame(Kiosk("""drop_rewards: [{ type: "lootbox", key: "Money", drops: [{ type: "currency", currency: "Money", amount: 5 }] }]"""));
        game.Execute(new UpgradeConstructionCommand("Kiosk", 1));
        game.OpenDrops();
        // The box shares its key with the currency but must be opened as a box, so only the 5
        // inside it arrives.
        Assert.Equal(5, game["Money"]);
    });

    /// <summary>All that can be boosted, and all that can be bought.</summary>
    static List<string> Snapshot(EconomyGame game)
    {
        // The lines are compared in order as text, so a boost that is missing, doubled or applied
        // to another model shows up as a different line.
        var lines = new List<string>();
        foreach (var mine in game.Mines.Values) Add(mine.Key, mine.Boosts);
        foreach (var currency in game.Currencies.AllValues) Add(currency.Key, currency.Boosts);
        foreach (var construction in game.Constructions.AllValues) Add(construction.Key, construction.Boosts);
        foreach (var unit in game.Get<UnitsModel>().AllValues) Add(unit.Key, unit.Boosts);
        foreach (var hero in game.Get<HeroesModel>().AllValues) Add(hero.Key, hero.Boosts);
        foreach (var upgrade in game.Upgrades.AllValues)
            lines.Add($"{upgrade.Key} {upgrade.Lvl} {upgrade.UpgradeAvailability} {string.Join(", ", upgrade.UpgradePrices)} {upgrade.CurrentBoostValue} {upgrade.UpgradeDeltaValue}");
        return lines;

        void Add<T>(string key, BoostCollection<T> boosts) where T : struct, Enum
        {
            // Goes through all values of the enum, so a parameter added to it is compared without
            // a change here.
            foreach (var parameter in Enum.GetValues<T>()) lines.Add($"{key} {parameter} {boosts.GetValue(parameter)}");
        }
    }

    /// <summary>A building that one can put up, with a line of its own.</summary>
    static (string Table, string Rows) Kiosk(string line) => ("constructions", $"""
        ---
        key: "Kiosk"
        pos_x: 0
        pos_z: 0
        radius: 1
        template: "Kiosk"
        initial_level: 0
        max_level: 1
        {line}
        """);
}
