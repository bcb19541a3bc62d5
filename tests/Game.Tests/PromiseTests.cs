/*
 * Checks that upgrades do what they promise, by changing levels in a played place and reading the
 * models before and after. Each test runs on its own thread with a PlayedPlace of its own, so
 * levels written by one case don't reach the next. Levels are written through App.Write, and the
 * models are then read again for the effect. Tests over whole tables collect their complaints in a
 * list and assert at the end, so one run names all broken rows.
 */
namespace Grellix.Game.Tests;

public class PromiseTests
{
    /// <summary>Whatever the tables sell for the creature: nest, medals, cards, perks.</summary>
    [Fact]
    public void Each_upgrade_gives_the_creature_what_its_row_says() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning().With("spring", 6).Save());
        var hero = place.App.Get<HeroesModel>().MainPlayer;
        var prey = place.App.Get<UnitsModel>().Get("leafling"); // caught in its least time by anybody who knows it
        var (seen, broken) = (0, new List<string>());
        foreach (var upgrade in place.App.Get<UpgradesModel>().AllValues)
        {
            // Left out are upgrades without a boost for the group "players" and those without a
            // primary boost, as there is nothing to measure on the hero.
            if (upgrade.Def is not { heroUpgrade: { } boosts, heroGroup: "players" } || !boosts.TyGetPrimaryBoost(out var primary)) continue;
            // A percent parameter holds just the share on top, so 1 is added to make it a factor.
            // From 0 to 0.1 it then goes from 1 to 1.1, and the division below never starts from a
            // bare 0 share.
            var none = primary.parameter.GetBoostOutputType() == BoostOutputType.Percent ? 1 : 0;
            // A percent row says 10 where the parameter changes by 0.1, hence the 100.
            var promised = upgrade.UpgradeDeltaValue / (upgrade.BoostIsPercent ? 100 : 1);
            var (before, slow) = (hero.GetParameterValue(primary.parameter) + none, prey.SecondsToCatch(hero.CatchingSpeed));
            place.App.Write(_ => upgrade.Data.Lvl.Value++);
            var (after, quick) = (hero.GetParameterValue(primary.parameter) + none, prey.SecondsToCatch(hero.CatchingSpeed));
            // The level goes back at once, so that the next upgrade is measured from the same hero
            // and not on top of this one.
            place.App.Write(_ => upgrade.Data.Lvl.Value--);

            // Percent boosts are compared as a ratio, 1.1 / 1 - 1 = 0.1, the others as a plain
            // difference. The comparison is exact, and a gain of zero counts as broken even if the
            // row promises zero.
            var given = primary.boost!.IsPercentBoost ? after / before - 1 : after - before;
            if (given != promised || given == BigDouble.Zero) broken.Add($"{upgrade.Key} promises {promised} and gives {given}");
            // A higher number isn't enough for the catching speed: the seconds for a real creature
            // must fall, too.
            if (primary.parameter == HeroParameter.CatchingSpeed && quick >= slow) broken.Add($"{upgrade.Key} says that he catches faster, and he needs {quick} seconds as before");
            seen++;
        }

        // Without this the test would pass if the filter above let nothing through.
        Assert.True(seen > 20);
        Assert.Empty(broken);
    });

    /// <summary>Nutters come with the burrow, which needs the nest's fourth level, and Leaflings behind the east gate.</summary>
    [Theory]
    [InlineData("puffer", "nutter", 4, 1, 1)]
    [InlineData("puffer", "nutter", 5, 1, 2)]
    [InlineData("puffer", "nutter", 6, 2, 2)]
    [InlineData("leafling", "nutter", 6, 2, 2)]
    [InlineData("leafling", "nutter", 9, 4, 4)]
    public void Whoever_fights_back_pays_more_and_leaves_the_others_worth_a_hunt(string calm, string fighter, int nest, int market, int spring) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning().With("upgrades", nest).With("black_market", market).With("spring", spring).With("burrow", 1).Save());
        // At 1 both would pay the same. The lower end makes the fighter worth the trouble, the
        // upper end keeps the calm one worth catching.
        Assert.InRange((PayOf(fighter) / PayOf(calm)).ToDoubleUnsafe(), 1.05, 2.6);

        BigDouble PayOf(string unit) => place.App.Get<UnitsModel>().Get(unit).CurrentCost[CurrencyKeys.Money];
    });

    /// <summary>Its row shows both values, as long as there is a level to buy.</summary>
    [Fact]
    public void Each_level_reads_differently_from_the_one_before() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        var wrong = new List<string>();
        foreach (var upgrade in place.App.Get<UpgradesModel>().AllValues.Where(static upgrade => string.IsNullOrEmpty(upgrade.LevelingUnitKey)))
        {
            // Without a list of highest levels 12 are tried, and a long list is cut at 30. The
            // loop stops one below, because it also buys the level after the one it looks at: with
            // 12, the last step is from 11 to 12.
            var last = Math.Min(upgrade.Def.maxLvl.Count == 0 ? 12 : upgrade.Def.maxLvl[^1], 30);
            for (var level = upgrade.Def.initialLvl; level < last; level++)
            {
                place.App.Write(_ => upgrade.Data.Lvl.Value = level);
                // The texts are compared, not the numbers: two values that differ can still read
                // the same once they are shortened for the screen.
                var (now, next) = (BigString.ToString(upgrade.CurrentBoostValue), BigString.ToString(upgrade.CurrentBoostValue + upgrade.UpgradeDeltaValue));
                place.App.Write(_ => upgrade.Data.Lvl.Value = level + 1);
                var given = BigString.ToString(upgrade.CurrentBoostValue);
                // Two faults are caught here: a step that nobody can see, and an announced value
                // that differs from what the bought level gives.
                if (now == next || next != given) wrong.Add($"{upgrade.Key} after level {level}: {now} → {next}, and it gives {given}");
            }
        }

        Assert.Empty(wrong);
    });

    /// <summary>They had more and smaller levels. Whoever comes with some of them loses nothing.</summary>
    [Theory]
    [InlineData("Medal_Load", 10, 4)]
    [InlineData("Medal_Catching", 10, 4)]
    [InlineData("Medal_Coins", 10, 6)]
    [InlineData("Medal_Experience", 10, 10)]
    [InlineData("Medal_Speed", 20, 1)]
    [InlineData("Medal_Charm_Power", 10, 10)]
    [InlineData("Medal_Charm_Return", 10, 3)]
    [InlineData("Medal_Charm_Second", 10, 10)]
    [InlineData("Medal_Snow", 30, 10)]
    [InlineData("Medal_Reach", 10, 0.5)]
    [InlineData("Medal_Luck", 10, 3)]
    [InlineData("Medal_Glowdust", 10, 10)]
    [InlineData("Medal_Health", 10, 20)]
    [InlineData("Lucky_Catches", 7, 0.05)]
    [InlineData("Catching_Radius", 5, 1)]
    [InlineData("Garden_Crops", 6, 1)]
    [InlineData("Garden_Morels", 6, 5)]
    [InlineData("Power_Load", 10, 2)]
    [InlineData("Power_Coins", 10, 2)]
    [InlineData("Cookie_Grip", 40, 2)]
    [InlineData("Cookie_Load", 40, 2)]
    [InlineData("Grumble_Weakness", 10, -4)]
    [InlineData("Bot_Catching_speed", 10, 25)]
    [InlineData("Bot_Catchers_Cargo", 10, 2)]
    [InlineData("Bot_Delivers_Cargo", 10, 10)]
    public void Levels_of_earlier_versions_give_at_least_what_they_gave(string key, int last, double each) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        var upgrade = place.App.Get<UpgradesModel>().Get(key);
        for (var level = 1; level <= last; level++)
        {
            place.App.Write(_ => upgrade.Data.Lvl.Value = level);
            // Dividing by the old gain per level counts in old levels, and turns a falling value
            // around: a difference of -12 at -4 each is 3, as level 3 needs. The 0.001 leaves room
            // for rounding, and more than before is welcome.
            Assert.InRange((upgrade.CurrentBoostValue - upgrade.BoostValueBefore(level)).ToDoubleUnsafe() / each, level - 0.001, double.MaxValue);
        }
    });

    /// <summary>A bigger load says what it adds to the pay, however its table puts it.</summary>
    [Theory]
    [InlineData("Power_Load", 0.1)]
    [InlineData("Medal_Load", 0.1)]
    public void A_bigger_load_names_its_pay(string key, double share) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        // Now is the share of pay at the present level, Next the one after a purchase. A new game
        // starts at 0.
        Assert.Equal((0, share), (place.App.Get<UpgradesModel>().Get(key).PayOfLoad!.Value.Now.ToDoubleUnsafe(), place.App.Get<UpgradesModel>().Get(key).PayOfLoad!.Value.Next.ToDoubleUnsafe()));
    });

    /// <summary>What the other workshops sell, at what it is for.</summary>
    [Theory]
    [InlineData("Garden_Crops", 1, 2)]
    [InlineData("Garden_Growth", 0.85, 0)]
    [InlineData("Garden_Morels", 1, 0.25)]
    [InlineData("Cave_Mites", 1.25, 0)]
    [InlineData("Medal_Glowdust", 1.25, 0)]
    [InlineData("Medal_Snow", 1.5, 0)]
    [InlineData("Grumble_Weakness", 0.8, 0)]
    [InlineData("Medal_Charm_Power", 1, 25)]
    [InlineData("Medal_Charm_Return", 1, 0.1)]
    [InlineData("Medal_Charm_Second", 1, 25)]
    public void A_level_reaches_its_target(string key, double times, double plus) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        var (garden, kettle) = (place.App.Get<UnitFarmsModel>().Get("garden"), place.App.Get<ArtefactPlansModel>().Get(CoreConstants.Artefacts.DEFAULT_PLAN));
        var before = Target();
        place.App.Write(data => data.Upgrades.Lookup[key].Lvl.Value = 1);
        // A case gives a factor and a sum, and leaves the unused one at 1 or 0. A value of 10 with
        // times 1 and plus 2 must become 12, with 0.85 and 0 it must become 8.5. Four decimals are
        // compared.
        Assert.Equal((before * times + plus).ToDoubleUnsafe(), Target().ToDoubleUnsafe(), 4);

        // Called once before and once after the purchase, so it has to read the models anew. A key
        // without an arm of its own ends in the last one, so a new case needs its arm here or it
        // is measured against the kettle's modifier.
        BigDouble Target() => key switch
        {
            "Garden_Crops" => garden.MaxUnitCount,
            "Garden_Growth" => garden.SpawnTimeSeconds,
            "Garden_Morels" => garden.Crops[1].Probability,
            "Cave_Mites" or "Medal_Glowdust" => place.App.Get<UnitsModel>().Get("mite").CurrentCost["CaveMoney"],
            "Medal_Snow" => place.App.Get<UnitsModel>().Get("flurry").CurrentCost["SnowFlake"],
            "Grumble_Weakness" => place.App.Get<UnitsModel>().Get("grumble").SecondsToCatch(1e6), // strong arms feel it, too
            "Medal_Charm_Power" => kettle.InitialPower,
            "Medal_Charm_Return" => kettle.ResourcesReturn,
            _ => kettle.AdditionalModifierPercent,
        };
    });
}
