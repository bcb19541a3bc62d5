/*
 * Follows the reward track of the cave market from bought levels to collected rewards on the page
 * that shows both. Each test plays on a thread of its own, writes the levels into the data and
 * only then shows the page, so that it opens on them. In the first test a further reward stays
 * ahead, in the second the track ends.
 */
namespace Grellix.Game.Tests;

public class ProgressUpgradeTests
{
    [Fact]
    public void Levels_of_the_cave_market_bring_rewards_that_are_collected_together() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        var screen = new TestInterface(place.App.App, place.App.Get);
        var track = place.App.Get<ProgressUpgradesModel>().Get("cave_market_track");
        place.App.Write(static data =>
        {
            data.Constructions.Lookup["cave_market"].Lvl.Value = 1;
            // With the two levels of the moths below that makes 6. The sign's "4 to go" then leads
            // to 10, the number in the key of the next reward, cave_market_10.
            data.Upgrades.Lookup["Cave_Mites"].Lvl.Value = 4;
            data.Upgrades.Lookup["Cave_Moths"].Lvl.Value = 2;
        });
        screen.Show<ProgressUpgradeMenuState>(new ProgressUpgradeMenuWidget("cave_market"));
        TestInterface.Turn();
        TestInterface.Tap("Rewards");
        TestInterface.Turn(60);
        Assert.NotNull(ScreenLayers.Find("Upgrades: 4 to go"));

        // Measured before the tap, because the collect button goes away with it and the tab must
        // not move up or down for that.
        var tab = ScreenLayers.Find("Rewards")!.Value;
        TestInterface.Tap("Collect rewards");
        TestInterface.Turn();
        Assert.Equal(tab.Top, ScreenLayers.Find("Rewards")!.Value.Top, 0.01f); // nothing moves under the finger
        Assert.Equal((2, false, "cave_market_10"), (track.ClaimedRewardsCount, track.HasRewardsToCollect, track.NextReward!.key));
        Assert.Null(ScreenLayers.Find("Collect rewards"));
    });

    /// <summary>He is fully grown, and the market's level came long ago.</summary>
    [Fact]
    public void The_last_rewards_are_collected_beside_what_is_sold_and_no_more_are_promised() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        var screen = new TestInterface(place.App.App, place.App.Get);
        var track = place.App.Get<ProgressUpgradesModel>().Get("cave_market_track");
        place.App.Write(data =>
        {
            (data.Constructions.Lookup["cave_market"].Lvl.Value, data.Constructions.Lookup["cocoon"].Lvl.Value) = (2, 6);
            foreach (var upgrade in place.App.Get<UpgradesModel>().GetUpgradesByConstruction("cave_market").Where(static upgrade => !upgrade.IgnoreForConstructionUpgrade)) upgrade.Data.Lvl.Value = upgrade.TierMaxLvl;
            // The first two are claimed here in the data, so the tap on the page has only the rest
            // to take before the track counts as all collected.
            foreach (var reward in track.Rewards.Take(2)) data.ProgressUpgrades.Lookup[track.Key].Claim(reward);
        });
        var market = place.App.Get<UpgradeConstructionsModel>().Get("cave_market");
        Assert.Equal(market.AllUpgrades, market.TotalUpgrades); // it lists all that its sign counts

        screen.Show<ProgressUpgradeMenuState>(new ProgressUpgradeMenuWidget("cave_market"));
        TestInterface.Turn();
        TestInterface.Tap("Collect rewards");
        TestInterface.Turn();
        Assert.True(track.AllCollected);
        Assert.Null(ScreenLayers.Find("Buy more here, and a present comes"));
    });
}
