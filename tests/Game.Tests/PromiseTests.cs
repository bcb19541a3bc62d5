namespace Grellix.Game.Tests;

public class PromiseTests
{
    /// <summary>Whatever the tables sell for the creature: nest, medals, cards, perks.</summary>
    [Fact]
    public void Each_upgrade_gives_the_creature_what_its_row_says() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        var hero = place.App.Get<HeroesModel>().MainPlayer;
        var (seen, broken) = (0, new List<string>());
        foreach (var upgrade in place.App.Get<UpgradesModel>().AllValues)
        {
            if (upgrade.Def is not { heroUpgrade: { } boosts, heroGroup: "players" } || !boosts.TyGetPrimaryBoost(out var primary)) continue;
            var none = primary.parameter.GetBoostOutputType() == BoostOutputType.Percent ? 1 : 0;
            var promised = upgrade.UpgradeDeltaValue / (upgrade.BoostIsPercent ? 100 : 1);
            var before = hero.GetParameterValue(primary.parameter) + none;
            place.App.Write(_ => upgrade.Data.Lvl.Value++);
            var after = hero.GetParameterValue(primary.parameter) + none;
            place.App.Write(_ => upgrade.Data.Lvl.Value--);

            var given = primary.boost!.IsPercentBoost ? after / before - 1 : after - before;
            if (given != promised || given == BigDouble.Zero) broken.Add($"{upgrade.Key} promises {promised} and gives {given}");
            seen++;
        }

        Assert.True(seen > 20);
        Assert.Empty(broken);
    });
}
