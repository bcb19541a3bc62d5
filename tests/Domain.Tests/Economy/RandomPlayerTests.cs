/*
 * Fires random commands at one game and checks after each of them that no transaction is left open
 * and no balance is negative. The actions share one seeded Random, also through Any, so a run can
 * be repeated and a failing command found again by its number. A refusal by
 * InvalidOperationException is part of normal play, and any other exception fails the test. Every
 * 10,000 commands the game is restarted, and the saved parts must read the same as before. At the
 * end every action must have worked at least once.
 */
using System.Numerics;

namespace Grellix.Domain.Tests;

/// <summary>Somebody who presses everything at any time, for months.</summary>
public class RandomPlayerTests
{
    /// <summary>
    /// Spread over 41 actions this gives about 2,400 waits of half an hour on average, roughly
    /// fifty days of game time.
    /// </summary>
    const int Commands = 100_000;

    [Fact]
    public void Nothing_breaks_whatever_is_pressed() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        // The fixed seed makes the sequence repeatable. Adding an action or drawing one more
        // number changes everything that follows.
        var random = new Random(7);
        // Each entry picks its targets and amounts when it runs, not when the table is built, so
        // the same entry does something different each time. Many of the calls make no sense at
        // their moment, which is intended: they have to be refused cleanly.
        Action<EconomyGame>[] actions =
        [
            game => game.Wait(random.Next(1, 3600)),
            game => game.Write(data => data.Currencies.Get(Any(game.Currencies.AllValues).Key).AddAmount(random.Next(1, 100))),
            game => game.OpenDrops(),
            game => game.Upgrade(Any(game.Upgrades.AllValues).Key),
            game => game.Execute(new UpgradeCommand(Any(game.Upgrades.AllValues).Key, "", RVOfferUpgrade: random.Next(20) == 0)),
            game => game.Execute(new DebugUpgradeMultipleCommand(Any(game.Upgrades.AllValues).Key, 3, "")),
            game => game.Execute(new UpgradeConstructionCommand(Any(game.Constructions.AllValues).Key, 1)),
            game => game.Execute(new UsePrestigeConstructionCommand(Any(game.Constructions.AllValues).Key)),
            game => game.Execute(new CollectMinesCommand(Any(game.Mines.Values).Key)),
            game => game.Execute(new CollectMinesWithRVCommand(Any(game.Mines.Values))),
            game => game.Execute(new StartMineCommand(Any(game.Mines.Values).Key)),
            game => game.Execute(new SkipMineCommand(Any(game.Mines.Values).Key)),
            game => game.Execute(new SkipMineTimeCommand(Any(game.Mines.Values))),
            game => game.Execute(new SkipInvestmentMineCommand(Any(game.Mines.Values).Key)),
            game => game.Execute(new StartInvestigationCommand(Any(game.Get<InvestigationsModel>().AllValues).Key)),
            game => game.Execute(new PauseInvestigationCommand(Any(game.Get<InvestigationsModel>().AllValues).Key)),
            game => game.Execute(new UpdateTimeInvestigationCommand(game.Get<ITimeService>().Now, Any(game.Get<InvestigationsModel>().AllValues).Key)),
            game => game.Execute(new StartConstructionProgressCommand("Quarry")),
            game => game.Execute(new SkipConstructionProgressCommand("Quarry")),
            game => game.Execute(new FinishConstructionProgressCommand("Quarry")),
            game => game.Execute(new RestartConstructionProgressCommand("Quarry", "Quarry")),
            game => game.Execute(new MedalUpgradeCommand("medals", random.Next(2) == 0 ? 1 : 5)),
            game => game.Execute(new CollectAllProgressUpgradeRewardsCommand("QuarryTrack")),
            game => game.Execute(new SubCurrenciesCommand(new Dictionary<string, BigDouble> { [Any(game.Currencies.AllValues).Key] = random.Next(50) })),
            game => game.Execute(new SetNewComputerItemCommand("Processor", random.Next(5), game.Constructions.Get("Quarry").Lvl, true)),
            game => game.Execute(new TakeNewComputerCommand("Quarry")),
            game => game.Execute(new ExchangeCurrencyCommand(game.Get<ExchangersModel>().Get("Quarry").Def.GetExchanges()[0], "Quarry")),
            game => game.Execute(new ExchangeChainCurrencyCommand("Trader", "player")),
            game => game.Execute(new SkipResetChainExchangerCommand("Trader")),
            game => game.Execute(new ResetChainExchangerCommand("Trader")),
            game => game.Execute(new StartReactorCommand("Reactor_1")),
            game => game.Execute(new StartSecondPhaseReactorCommand("Reactor_1")),
            game => game.Execute(new StartBoosterSpawnerCommand("Pond")),
            game => game.Execute(new SpawnBoosterSpawnerCommand("Pond", Vector3.Zero)),
            game => game.Execute(new ActivateTimedLimitedFromSpawnerBoosterCommand("Pond", true, random.Next(2) == 0)),
            game => game.Execute(new DeActivateTimedLimitedBoosterCommand("Boost_Move_Speed")),
            game => game.Execute(new AddCardPartsCommand("Strong", random.Next(4))),
            game => game.Execute(new UpgradeCardCommand("Strong")),
            game => game.Execute(new TimedCardActivateCommand("Rush")),
            game => game.Execute(new TimedCardDeactivateCommand("Rush")),
            game => game.Execute(new OpenItemDropCommand(Drop.Int("item", "FastResearch", random.Next(600)))),
        ];

        // Counts the runs that came through without an exception, per action.
        var worked = new int[actions.Length];
        for (var i = 1; i <= Commands; i++)
        {
            var action = random.Next(actions.Length);
            try
            {
                actions[action](game);
                // Reached only if the action didn't throw, so a refused command isn't counted. One
                // that was turned down with a log entry is.
                worked[action]++;
            }
            catch (InvalidOperationException)
            {
                // The game refuses and goes on.
            }

            // Checked after refusals as well: an exception in the middle of a command must not
            // leave its transaction open for the next one.
            Assert.False(game.Data.IsTransactionActive, $"Command {i}, action {action}, was left half done");
            // Goes through all currencies, because a command may take from others than the one it
            // was aimed at.
            foreach (var currency in game.Currencies.AllValues)
                Assert.False(currency.Data.Amount.Value < BigDouble.Zero, $"Command {i}, action {action}, took too much {currency.Key}");

            // Ten restarts in a run of 100,000, the last one after the final command.
            if (i % 10_000 != 0) continue;
            // Taken right before the restart. The clock doesn't move in between, so loading has no
            // time to make up for and any difference comes from saving or loading.
            var saved = SavedEconomy(game);
            game.Restart();
            Assert.Equal(saved, SavedEconomy(game));
        }

        // Without this an action that is refused every time would go unnoticed, and the run would
        // prove nothing about it.
        Assert.All(worked, count => Assert.NotEqual(0, count));

        // The list must not be empty. Otherwise the index fails with an exception that the loop
        // doesn't catch.
        T Any<T>(List<T> list) => list[random.Next(list.Count)];
    });

    /// <summary>
    /// Turns the listed parts of the saved data into one text each, so that a failed comparison
    /// points to the part that differs. A part that isn't in the list isn't compared across
    /// restarts.
    /// </summary>
    static string[] SavedEconomy(EconomyGame game)
    {
        var data = game.Data;
        UdObjectBase[] parts =
        [
            data.Currencies, data.Constructions, data.Upgrades, data.Mines, data.Investigations, data.ComputerItems, data.ConstructionsProgress, data.ProgressUpgrades,
            data.Items, data.ChainExchangers, data.Reactors, data.ReactorProbabilities, data.Cards, data.TimedCards, data.BoostersSpawns, data.TimedLimitedBoosters, data.Drops,
        ];
        return [.. parts.Select(part => part.ToString())];
    }
}
