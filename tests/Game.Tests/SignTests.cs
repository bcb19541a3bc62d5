/*
 * Compares what the signs of buildings promise with what the game's models hold once the level has
 * been raised. A test either opens a PlayedPlace inside OwnThread.Run or plays a session through
 * WholeGame.Play, writes levels straight into the game data and then reads models or the state of
 * a shown widget. The order is what counts: set the lower level, take the promise, write the
 * higher level, read again. The last test works on texts instead, with Announce choosing the sign
 * and Names looking for a thing in it.
 */
using System.Globalization;
using System.Text.RegularExpressions;

namespace Grellix.Game.Tests;

/// <summary>What the signs of buildings say before one pays.</summary>
public class SignTests
{
    /// <summary>
    /// Mismatches are gathered in a list and asserted at the end, so one run names each building
    /// and level that breaks its promise instead of stopping at the first.
    /// </summary>
    [Theory]
    [InlineData("Main")]
    [InlineData("Lagoon")]
    public void Each_level_makes_of_the_creature_what_its_sign_has_promised(string location) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        place.App.Write(data => data.CurrentLocation.Value = location);
        // The location has to be written before this line, since the hero is taken from the model
        // only once and then used for the whole test.
        var (hero, boosts, seen, broken) = (place.App.Get<HeroesModel>().LocationPlayer, place.App.Get<BoostConstructionsModel>(), 0, new List<string>());
        foreach (var building in place.App.Get<ConstructionsModel>().LocationValues)
        {
            // Stops one short of MaxLvl because each turn also writes level + 1: from 0 to a
            // maximum of 3 it checks 0 → 1, 1 → 2 and 2 → 3.
            for (var level = building.Def.initialLvl; level < building.MaxLvl; level++)
            {
                place.App.Write(data => data.Constructions.Get(building.Key).Lvl.Value = level);
                // ToList fixes the promises at the lower level. A lazy sequence could be evaluated
                // only after the next write and would then describe the wrong step.
                var promises = boosts.Get(building.Key).ListChanges(hero).ToList();
                // Both are kept as the text a player reads, so the comparison below is one of
                // rounded figures and not of exact numbers.
                var (now, next) = (promises.ConvertAll(change => BigString.ToString(hero.GetParameterValue(change.Parameter))), promises.ConvertAll(static change => BigString.ToString(change.Next)));
                place.App.Write(data => data.Constructions.Get(building.Key).Lvl.Value = level + 1);
                // The three lists are matched by position, which holds because the two lists of
                // texts were made from promises in its own order.
                foreach (var ((change, before), promised) in promises.Zip(now).Zip(next))
                {
                    var given = BigString.ToString(hero.GetParameterValue(change.Parameter));
                    // Fails in two ways: the new value differs from the promise, or it reads the
                    // same as before, as when a gain is too small to show after rounding.
                    if (given != promised || given == before) broken.Add($"{building.Key} {level + 1}: {change.Parameter} {before} → {promised}, and it gives {given}");
                    seen++;
                }
            }
        }

        // Without a lower bound the test would pass with nothing compared, since an empty list of
        // mismatches looks like success.
        Assert.InRange(seen, 10, 100);
        Assert.Empty(broken);
    });

    /// <summary>What a level brings that isn't the creature's own: warmth, room, beds, research, size.</summary>
    [Theory]
    [InlineData("campfire_1")]
    [InlineData("campfire_3")]
    [InlineData("pond")]
    [InlineData("ice_works")]
    [InlineData("garden")]
    [InlineData("laboratory")]
    [InlineData("cave_market")]
    [InlineData("cocoon")]
    public void Each_level_brings_more_of_what_the_building_is_for(string key) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        var building = place.App.Get<ConstructionsModel>().Get(key);
        // Level 1 is the baseline, so the loop starts at 2 and the step from nothing to the first
        // level isn't checked here.
        Build(1);
        var (before, promised) = (List(), Promise());
        for (var level = 2; level <= building.MaxLvl; level++)
        {
            Build(level);
            var now = List();
            // Strictly more is asked for, so a level that leaves the value unchanged fails too.
            Assert.All(before.Zip(now), pair => Assert.True(pair.Second > pair.First, $"Level {level} leaves it at {pair.First}"));
            // The promise was taken at the level before. It is null for what is no campfire, and
            // then only the growth is checked; for a campfire now[0] is its HeatPower.
            if (promised is { } value) Assert.Equal(value, now[0]);
            (before, promised) = (now, Promise());
        }

        // Its upgrades have been bought by then: else it has no next level.
        void Build(int level) => place.App.Write(data =>
        {
            // The upgrades are filled up before the new level is written, so TierMaxLvl is read
            // while the building still has its former level.
            foreach (var upgrade in place.App.Get<UpgradesModel>().GetUpgradesByConstruction(key)) data.Upgrades.Lookup[upgrade.Key].Lvl.Value = upgrade.TierMaxLvl;
            data.Constructions.Get(key).Lvl.Value = level;
        });

        // Null stands for "makes no promise of heat" and lets the same loop serve buildings that
        // aren't in CampfiresModel.
        BigDouble? Promise() => place.App.Get<CampfiresModel>().TryGet(key, out var fire) ? fire.NextHeatBoostValue : null;

        // One measure for each kind of building, as a list with a single value. A key without its
        // own arm is looked up as a campfire, so a new case of another kind needs an arm here.
        List<BigDouble> List() => key switch
        {
            "pond" or "ice_works" => [place.App.Get<MinesModel>().Values.First(mine => mine.ConstructionKey == key).ProductionCapacity],
            "garden" or "cave_market" => [place.App.Get<UpgradeConstructionsModel>().Get(key).TotalUpgrades],
            "laboratory" => [place.App.Get<InvestigationsModel>().AllValues.Count(static research => !research.IsLockedByConstructionLevel)],
            "cocoon" => [place.App.Get<BiomsModel>().Get("caves_biom").AdaptationPercent],
            _ => [place.App.Get<CampfiresModel>().Get(key).HeatPower],
        };
    });

    /// <summary>
    /// The same shown widget is read at level 0 and at level 1, which also proves that its state
    /// follows the data without being shown again.
    /// </summary>
    [Theory]
    [InlineData("pond")]
    [InlineData("oyster_bed")]
    [InlineData("ice_works")]
    public void A_site_promises_what_its_building_then_makes(string key) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        var sign = new TestInterface(place.App.App, place.App.Get).Show<MineWorldWidgetState>(new MineWorldWidget(new ConstructionUiDynamicData(Lifetime.Eternal) { ConstructionKey = key, Scale = 1 }));
        place.App.Write(data => data.Constructions.Get(key).Lvl.Value = 0);
        var promised = sign.Rate;
        place.App.Write(data => data.Constructions.Get(key).Lvl.Value = 1);
        // Equality alone would also hold if the rate were zero at both levels.
        Assert.True(promised > BigDouble.Zero);
        Assert.Equal(promised, sign.Rate);
    });

    /// <summary>
    /// The cases start at different levels, 0, 1 and 4, so the promise is tried on a fire that
    /// isn't built as well as on burning ones.
    /// </summary>
    [Theory]
    [InlineData("campfire_1", 0)]
    [InlineData("campfire_2", 1)]
    [InlineData("campfire_3", 4)]
    public void A_fire_says_what_its_neighbours_will_pay(string key, int level) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        // The level is written before the widget is shown, so the sign starts out from the case's
        // own level.
        Write(level);
        var sign = new TestInterface(place.App.App, place.App.Get).Show<CampfireWorldState>(new CampfireWorldWidget(new ConstructionUiDynamicData(Lifetime.Eternal) { ConstructionKey = key, Scale = 1 }));
        // The promise is kept as text. It is parsed only to see that it is more, and later
        // compared letter by letter with what the sign then shows as its pay.
        var (now, promised) = (BigDouble.Parse(sign.Pay), sign.NextPay);
        Assert.True(BigDouble.Parse(promised) > now);
        Write(level + 1);
        Assert.Equal(promised, sign.Pay);

        void Write(int lvl) => place.App.Write(data => data.Constructions.Get(key).Lvl.Value = lvl);
    });

    /// <summary>Nothing can be taken before all is done, so the sign says when that is.</summary>
    [Fact]
    public void Ice_works_that_run_say_how_long() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        // The level and the SnowFlake for the start are set in one write. The works don't run yet,
        // hence the 0 seconds expected below.
        place.App.Write(static data => (data.Constructions.Get("ice_works").Lvl.Value, data.Currencies.Get("SnowFlake").Amount.Value) = (1, 3000));
        var sign = new TestInterface(place.App.App, place.App.Get).Show<MineWorldWidgetState>(new MineWorldWidget(new ConstructionUiDynamicData(Lifetime.Eternal) { ConstructionKey = "ice_works", Scale = 1 }));
        Assert.Equal(0, sign.SecondsToFill);
        place.App.Execute(new StartMineCommand("ice_works"));
        // A full run takes two hours, 7200 seconds. The ten seconds of room allow for time that
        // passes between the start and this reading.
        Assert.InRange(sign.SecondsToFill, 7190, 7200);
        Clock.UtcNow = Clock.UtcNow.AddHours(1);
        // The clock has only been moved so far; a turn lets the widget count anew. One hour of two
        // is gone, so about 3600 seconds remain.
        TestInterface.Turn();
        Assert.InRange(sign.SecondsToFill, 3590, 3600);
    });

    /// <summary>The first crab that catches opens two more rows, and the market's third level its next one.</summary>
    [Theory]
    [InlineData("bot_shop", "Bot_Catchers", 46)]
    [InlineData("cave_market", "Cave_Mites", 75)]
    public void Who_buys_upgrades_reads_of_how_many_and_they_get_no_more(string key, string upgrade, int all) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        var sign = new TestInterface(place.App.App, place.App.Get).Show<MarketWorldState>(new MarketWorldWidget(new ConstructionUiDynamicData(Lifetime.Eternal) { ConstructionKey = key, Scale = 1 }));
        // Goes through 0 to 3 bought upgrades with the widget left open, so the counts must follow
        // the data.
        for (var bought = 0; bought < 4; bought++)
        {
            // The market gets level 2 only with the third upgrade, while the shop stays at 1. The
            // total must be the same in all four steps, although more rows open on the way.
            place.App.Write(data => (data.Constructions.Lookup[key].Lvl.Value, data.Upgrades.Lookup[upgrade].Lvl.Value) = (key == "cave_market" && bought > 2 ? 2 : 1, bought));
            Assert.Equal((bought, all), (sign.UpgradesCount, sign.UpgradesMax));
            Assert.Equal(key == "cave_market" && bought < 3 ? 3 : 0, sign.UpgradesForLevel); // as the line at the top counts them
        }
    });

    /// <summary>A quest wants the level that comes with its upgrades.</summary>
    [Theory]
    [InlineData(5, false)]
    [InlineData(934, true)]
    public void Arrow_and_card_of_the_Root_market_call_as_soon_as_an_upgrade_can_be_paid(int dust, bool calls) => WholeGame.Play([game =>
    {
        var sign = new TestInterface(game.App, game.App.Container.Get).Show<MarketWorldState>(new MarketWorldWidget(new ConstructionUiDynamicData(Lifetime.Eternal) { ConstructionKey = "cave_market", Scale = 1 }));
        // Compared as a pair, because the quest's card and the sign's arrow must agree: both
        // silent with 5 CaveMoney, both calling with 934.
        Assert.Equal((calls, calls), (game.Get<QuestGiversModel>().Get("cave_market").CanPayNeeded, sign.HasNotifier));
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 2).With("cave_market", 1).Doing("Quest_Zone3_1_1").Owning(dust, "CaveMoney"));

    /// <summary>That is the best reason to grow, so each size promises it alone.</summary>
    [Theory]
    [InlineData(2, "glowbug", "mite", 2, "come: {1} <sprite name=CaveMoney> each, <sprite name=mite> Mites {0}")]
    [InlineData(3, "glowbug", "glowbug", 2, "pay {0} <sprite name=arrow> {1} <sprite name=CaveMoney>")]
    [InlineData(4, "big_glowbug", "glowbug", 1.8, "come: {1} <sprite name=CaveMoney> each")]
    [InlineData(5, "mite", "mite", 10, "10 times as much")]
    public void The_cocoon_says_how_much_more_a_catch_pays_at_the_next_size(int level, string prey, string before, double times, string said) => WholeGame.Play([game =>
    {
        // At level 3 this compares a glowbug at size 3 with one at size 2. At levels 2 and 4 the
        // two creatures differ, so the gain is measured against the former prey.
        var (next, now) = (PayAt(level, prey), PayAt(level - 1, before));
        var sign = BiomTexts.GiftOf("cocoon", level);
        // In the expected ending {0} is the former pay and {1} the next one. A case without
        // placeholders, such as the last, is compared as it stands.
        Assert.True(next >= now * times && sign.EndsWith(string.Format(CultureInfo.InvariantCulture, said, now, next), StringComparison.Ordinal) && sign.Contains($"<sprite name={prey}>", StringComparison.Ordinal), $"{sign}: {now} → {next}");

        double PayAt(int size, string unit)
        {
            // The scope covers only this write and is closed before the cost is read. The cocoon
            // keeps the size written last, so each call must set its own.
            using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Constructions.Get("cocoon").Lvl.Value = size;
            return game.Get<UnitsModel>().Get(unit).CurrentCost["CaveMoney"].ToDoubleUnsafe();
        }
    }], content: "");

    /// <summary>With all else in place: rings, those who are small enough to be caught, buildings.</summary>
    [Theory]
    [InlineData("Main")]
    [InlineData("Lagoon")]
    public void Each_level_opens_what_its_sign_has_announced(string location) => WholeGame.Play([game =>
    {
        var (buildings, zones) = (game.Get<ConstructionsModel>(), game.Get<UnitZonesModel>());
        Write(data =>
        {
            data.CurrentLocation.Value = location;
            // Everything starts at its highest level, so that what opens later is owed to the one
            // building under test and isn't held back by another.
            foreach (var building in buildings.AllValues) data.Constructions.Get(building.Key).Lvl.Value = building.MaxLvl;
            foreach (var quest in game.Get<QuestsModel>().AllValues) quest.Data.QuestFinished.Value = true;
            foreach (var reactor in game.Get<ReactorsModel>().AllValues) reactor.Data.WasActivated.Value = true;
            data.Currencies.Lookup.GetOrCreate("Pearl", out _).AddAmount(5000); // they open rings in the Lagoon
            data.ZoneLevels.Lookup["steps_2"].IsUnlocked.Value = true; // whoever reads of those behind it has paid more for the levels before than it takes
        });
        var (seen, wrong, gate) = (0, new List<string>(), LocalizationService.Localize("GATE_BEHIND_Zone3_Gate_1")); // that tells itself who lives behind it
        foreach (var building in buildings.LocationValues)
        {
            // Begins one above the initial level, since each step first goes back to level - 1.
            // The last step leaves the building at MaxLvl again, so the next building is also
            // tested with all else in place.
            for (var level = building.Def.initialLvl + 1; level <= building.MaxLvl; level++)
            {
                Write(data => data.Constructions.Get(building.Key).Lvl.Value = level - 1);
                var before = ListOpen();
                Write(data => data.Constructions.Get(building.Key).Lvl.Value = level);
                // Names takes any word of more than three letters without its last one, so "Mites"
                // is found as "mite". A thing counts as announced if the sign or the gate's text
                // has such a word.
                var (after, sign) = (ListOpen(), Announce(building, level));
                // The cocoon's says what a catch pays then, and the camera shows what has opened. The wall of weaknesses comes long after the drum, with the medal hall.
                foreach (var thing in after.Except(before).Where(thing => thing != building.Key && building.Key != "cocoon" && (building.Key, thing) != ("level_boss", "weakness_boss") && !Names(sign, thing) && !Names(gate, thing))) wrong.Add($"{building.Key} {level} opens {thing}, but says '{sign}'");
                // The other direction: a sign mustn't speak of what is still closed. Here the
                // whole name has to occur, so that a single shared word raises no false alarm.
                foreach (var thing in All().Except(after).Where(thing => sign.Contains(LocalizationService.Localize(thing), StringComparison.OrdinalIgnoreCase))) wrong.Add($"{building.Key} {level} says '{sign}', but {thing} isn't there");
                seen += after.Count - before.Count;
            }
        }

        Assert.Empty(wrong);
        // Holds in both directions: Main must open more than ten things, and the Lagoon ten at
        // most.
        Assert.Equal(location == "Main", seen > 10);

        void Write(Action<GameData> change)
        {
            using (game.App.UserDataService.Root.BeginTransactionScope()) change(game.Data);
        }

        // Creatures and buildings share one list of keys. Distinct is needed because several zones
        // may hold the same creature.
        IEnumerable<string> All() => zones.LocationValues.Select(static zone => zone.UnitKey).Concat(buildings.LocationValues.Select(static other => other.Key)).Distinct();

        // A creature counts as open when its zone is active and the player's adaptation reaches
        // its own; a building when it is active and can be built. As a set, a creature in two
        // zones counts once.
        HashSet<string> ListOpen() =>
        [
            .. zones.LocationValues.Where(static zone => zone.IsActive && zone.Unit.PlayerAdaptation >= zone.Unit.BiomAdaptation).Select(static zone => zone.UnitKey),
            .. buildings.LocationValues.Where(static other => other is { IsActive: true, CanBuild: true }).Select(static other => other.Key),
        ];
    }], content: "");

    /// <summary>On the sign itself, or where a bed or a mine is sold.</summary>
    static string Announce(ConstructionModel building, int level)
    {
        // The most particular text wins. For level 3 of the pond it tries SIGN_NEXT_pond_3, then
        // SIGN_FIRE_FOR_pond, and falls back to CONSTRUCTION_GAIN_pond. The first level of a unit
        // farm has a text of its own.
        var key = building.HeaderUiKey == CoreConstants.HeaderUIKeys.UNIT_FARM && level == 1 ? "UNIT_FARM_BED"
            : new[] { $"SIGN_NEXT_{building.Key}_{level}", $"SIGN_FIRE_FOR_{building.Key}" }
                .FirstOrDefault(static key => LocalizationService.HasKey(key, LocalizationService.LANG_EN), $"CONSTRUCTION_GAIN_{building.Key}");
        // A tag such as <sprite name=mite> would otherwise count as the word "mite" and make a
        // sign name what it only pictures.
        return Regex.Replace(LocalizationService.Localize(key), "<[^>]*>", ""); // without its pictures
    }

    /// <summary>By one of the words of its name, also in the plural.</summary>
    static bool Names(string sign, string thing) =>
        LocalizationService.Localize(thing).Split(' ').Any(word => word.Length > 3 && sign.Contains(word[..^1], StringComparison.OrdinalIgnoreCase));
}
