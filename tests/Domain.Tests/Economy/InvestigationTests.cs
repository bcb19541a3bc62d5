/*
 * Plays investigations through in a small EconomyGame and compares levels, balances and progress
 * with sums worked out by hand. A scenario fills the Ore purse, starts an investigation by
 * command, lets time pass with Wait and reads the models back. While an investigation runs, the
 * stored Ore and the Amount of the currency model can differ, so it matters which of the two an
 * assertion reads.
 */
namespace Grellix.Domain.Tests;

public class InvestigationTests
{
    [Fact]
    public void Everything_paid_is_in_the_levels_and_in_what_is_begun() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        var (research, depth) = (game.Get<InvestigationsModel>().Get("Deeper"), game.Upgrades.Get("Depth"));
        game["Ore"] = 500;
        game.Execute(new StartInvestigationCommand("Deeper"));
        game.Execute(new StartInvestigationCommand("Deeper"));
        // Starting a running investigation again takes no second slot, while a different one is
        // refused as long as the slot is taken.
        Assert.Equal(1, research.ConstructionModel.ActiveInvestigationsCount);
        Assert.Equal("Can't start investigation. Investigations Limit.",
            Assert.Throws<InvalidOperationException>(() => game.Execute(new StartInvestigationCommand("Wider"))).Message);

        game.Wait(5 * 60);
        Assert.Equal((0, 500, 495), (depth.Lvl, game["Ore"], game.Currencies.Get("Ore").Amount)); // reserved, not paid
        game.Wait(35 * 60); // away for three quarters of the third level
        Assert.Equal((2, 2), (depth.Lvl, game.Upgrades.Get("Light").Lvl));
        Check(40);

        game.Wait(5 * 60);
        game.Execute(new HoldInvestigationCommand("Deeper")); // the player saves up for something
        Assert.Equal((false, true), (research.IsActive, research.IsWaiting));
        game.Execute(new PauseInvestigationCommand("Deeper"));
        game.Execute(new PauseInvestigationCommand("Deeper"));
        // Progress belongs to the third level: 45 paid less 30 for the first two levels makes 15
        // of its price of 30. The second pause changes nothing.
        Assert.Equal((0.5, 0), (research.TotalProgress, research.ConstructionModel.ActiveInvestigationsCount));
        Check(45);
        game.Wait(3600);
        Check(45);

        // An empty purse stops it; what there was counts.
        game["Ore"] = 3;
        game.Execute(new StartInvestigationCommand("Deeper"));
        // At one Ore a minute the purse lasts for 3 of the 10 minutes, so 15 of 30 becomes 18 of
        // 30.
        game.Wait(10 * 60);
        Assert.Equal((0, false, 0.6), (game["Ore"], research.IsActive, research.TotalProgress));

        // Behind the last level nothing is taken any more.
        game["Ore"] = 500;
        game.Execute(new StartInvestigationCommand("Deeper"));
        game.Wait(500 * 60);
        Assert.Equal((4, false, 0), (depth.Lvl, research.IsActive, research.ConstructionModel.ActiveInvestigationsCount));
        Assert.Equal(500 - (100 - 48), game["Ore"]);

        // Measures against the 500 Ore of the start, so it is valid only until the purse is set
        // anew further down.
        void Check(BigDouble paid)
        {
            Assert.Equal(paid, 500 - game["Ore"]);
            Assert.Equal(paid, research.GetCost(depth.Lvl) + research.Data.CurrentProgress.Value * research.UpgradePrice);
        }
    });

    [Fact]
    public void Each_level_brings_its_rewards() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        game["Ore"] = 500;
        game.Execute(new StartInvestigationCommand("Deeper"));
        // Levels one and two take 10 and 20 minutes, so the last minute already belongs to the
        // third.
        game.Wait(31 * 60);
        game.OpenDrops();
        Assert.Equal((14, 3), (game["Money"], game.Constructions.Get("Quarry").Lvl));
    });

    [Fact]
    public void A_new_speed_counts_from_now_on() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        var research = game.Get<InvestigationsModel>().Get("Wider");
        game["Ore"] = 500;
        game.Execute(new StartInvestigationCommand("Wider"));
        game.Wait(10 * 60);
        game.Write(data => data.Upgrades.Get("ResearchSpeed").Lvl.Value = 1);
        // No time passes, but the first ten minutes are settled at the old speed. The next ten
        // then add 0.2 instead of 0.1.
        game.Wait(0);
        Assert.Equal((490, 0.1), (game["Ore"], research.TotalProgress));
        game.Wait(10 * 60);
        Assert.Equal(0.3, research.TotalProgress);
        game.Restart();
        game.Wait(10 * 60);
        Assert.Equal(0.5, game.Get<InvestigationsModel>().Get("Wider").TotalProgress);
    });
}
