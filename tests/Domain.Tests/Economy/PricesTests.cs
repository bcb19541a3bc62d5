/*
 * Holds every purchase in the table to one rule: if one of its two currencies is missing, nothing
 * at all may change. The theory runs once for each key. It first tries the purchase with Money but
 * without Ore and compares the whole saved data, then adds Ore and expects both balances to move.
 * A new kind of price needs an entry in the table and, where the game has no fitting definition,
 * one among the definitions of the test.
 */
namespace Grellix.Domain.Tests;

public class PricesTests
{
    /// <summary>Everything that can have a price in two currencies. Each time the first one is there and the second isn't.</summary>
    static readonly Dictionary<string, Action<EconomyGame>> purchases = new()
    {
        ["price"] = game => game.Execute(new SpendCurrenciesCommand(new Dictionary<string, BigDouble> { ["Money"] = 5, ["Ore"] = 1 })),
        ["construction"] = game => game.Execute(new UpgradeConstructionCommand("Quarry", 1)),
        ["upgrade"] = game => game.Upgrade("Twice"),
        ["card"] = game => game.Execute(new UpgradeCardCommand("Twice")),
        ["mine"] = game => game.Execute(new SkipMineCommand("Dear")),
        ["build"] = game => game.Execute(new StartConstructionProgressCommand("Dear")),
        ["new build"] = game => game.Execute(new RestartConstructionProgressCommand("Quarry", "Dear")),
        ["medals"] = game => game.Execute(new MedalUpgradeCommand("Dear", 1)),
        ["reactor"] = game => game.Execute(new StartReactorCommand("Reactor_1")),
        ["exchange"] = game => game.Execute(new ExchangeChainCurrencyCommand("Dear", "player")),
        ["skip"] = game => game.Execute(new SkipResetChainExchangerCommand("Dear")),
    };

    /// <summary>
    /// Hands out the keys instead of the delegates, because xUnit can show and serialize a string
    /// as a test case.
    /// </summary>
    public static TheoryData<string> Purchases => [.. purchases.Keys];

    [Theory]
    [MemberData(nameof(Purchases))]
    public void A_price_is_paid_whole_or_not_at_all(string purchase) => OwnThread.Run(() =>
    {
        // The added definitions remove other reasons to refuse. The card needs no parts, the
        // upgrade shares the sub category that the medals draw from, and the chain has a second
        // exchange because the last one can't be skipped.
        using var game = new EconomyGame(
            ("upgrades", """
                ---
                key: "Twice"
                max_level: [5]
                sub_category: "Dear"
                price: { Money: "5", Ore: "1" }
                """),
            ("cards", """
                ---
                key: "Twice"
                upgrade_key: "Twice"
                required_level: 1
                level_parts: "0"
                """),
            ("mines", """
                ---
                key: "Dear"
                currency_key: "Glow"
                capacity: 600
                rate: 60
                UI_template: "Mine"
                skip_price: { Money: 1, Ore: 1 }
                """),
            ("constructions_progress", """
                ---
                key: "Dear"
                progress_seconds: 60
                start_cost: { Money: 5, Ore: 1 }
                skip_currency: "HardCurrency"
                """),
            ("medal_upgrades", """
                ---
                key: "Dear"
                upgrades_sub_category: "Dear"
                price: { Money: "5", Ore: "1" }
                """),
            ("chain_exchangers", """
                ---
                key: "Dear"
                construction_key: "upgrades"
                reset_seconds: 3600
                exchanges: [{ cost: { Money: 5, Ore: 1 }, reward: { Juice: 5 } }, { cost: { Money: 5 }, reward: { Juice: 5 } }]
                is_special: [false, false]
                skip_cost: { Money: "5", Ore: "1" }
                """));
        game["Money"] = 1000;
        // The text covers all saved data, so a half-finished purchase shows up even if it changed
        // something other than the purse.
        var before = game.Data.ToString();

        // The capture ends with this block, before the purchase is tried again.
        using (var log = new LogCapture())
        {
            // The exception is kept instead of thrown, as the unchanged data must be checked after
            // a refusal too.
            var refusal = Record.Exception(() => purchases[purchase](game));
            // Both entries with "build" in their key may refuse silently. The others have to throw
            // or log.
            Assert.True(refusal is InvalidOperationException || log.Messages.Any() || purchase.Contains("build"), "It must say why");
        }

        Assert.Equal(before, game.Data.ToString());
        game["Ore"] = 1000; // the next command works
        game.Write(data => data.Upgrades.Get("OreRate").Lvl.Value = 3);
        purchases[purchase](game);
        // The prices differ between the entries, so only the change is checked. For "price" it
        // would be 995 and 999.
        Assert.NotEqual(1000, game["Money"]);
        Assert.NotEqual(1000, game["Ore"]);
    });
}
