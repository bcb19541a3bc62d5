/*
 * Checks what prizes pay against what hunting brings in. Two tests let a simulated player play a
 * kept game, take his income per minute from Hunt, and hold films, full chests and packs to at
 * most Most times that income. FullChest gives the largest payout of the wanted currency that a
 * timed chest holds when filled to its MaxStack. The other tests open a PlayedPlace on a kept
 * game, set the income or the catches by hand, and compare prizes with that known number. In those
 * the income has to be written before a prize is read, because prizes are worked out from it.
 */
namespace Grellix.Game.Tests;

public class TapIncomeTests
{
    /// <summary>Minutes of hunting.</summary>
    const int Most = 3;

    /// <summary>A good player from the second place on, and one who steers badly, also on later evenings.</summary>
    [Theory, Trait("Pace", "hours"), Trait("Minutes", "48")]
    [InlineData("Steps", false), InlineData("Steps", true), InlineData("Frostcap", true), InlineData("Underroot", true)]
    public void No_tap_pays_more_than_three_minutes_of_hunting(string place, bool isClumsy) => WholeGame.Play([game =>
    {
        // How many of them the bound counts as one tap: the worth of a single one is multiplied by
        // this before it is compared.
        const int Gildfish = 12;
        var (money, units, hero) = (game.Get<CurrenciesModel>().Get("Money"), game.Get<UnitsModel>(), game.Get<HeroesModel>().LocationPlayer);
        // The hunt comes before the prizes are read, so both sides of the comparison belong to the
        // same, later state of the game.
        var (income, player) = Hunt(game, "Money", isClumsy, "carousel");
        var extra = hero.GetExtraCurrencyPercent("Money");
        // The stall trades firstAmounts for secondAmounts, so goods are turned into Money by
        // second / first: at 2 for 3, a pond of 100 would count as 150.
        var (stall, packs) = (game.Get<ExchangersModel>().Get("swap_stall").Def, game.Get<CurrencyPurchasesModel>());
        // The key ends up in the failure message, so a new entry should read well before "pays".
        Dictionary<string, BigDouble> taps = new()
        {
            ["a film"] = money.Gps * game.Get<RVBingesModel>().Get("binge").Def.milestoneDrops[0].OfType<CurrencyDropDef>().Single().gpsCoefficient!.Value,
            ["a full chest"] = FullChest(game, "Money"),
            ["a Slick"] = units.Get("slick").CurrentCost["Money"] * extra,
            ["a parcel"] = units.Get("parcel").CurrentCost["Money"] * extra,
            ["a full pond at the swap stall"] = game.Get<MinesModel>().Get("pond").ProductionCapacity * stall.secondAmounts[0] / stall.firstAmounts[0],
            ["the small pack for Gems"] = packs.Get("coins_small").Reward,
            ["the large pack for Gems"] = packs.Get("coins_large").Reward,
            ["the pack of Caviar at the swap stall"] = packs.Get("caviar").Reward * stall.secondAmounts[0] / stall.firstAmounts[0],
            ["the gift of the shop"] = game.Get<StoreGiftsModel>().Get("gift_coins").Amount,
            ["all Gildfish"] = units.Get("gildfish").CurrentCost["Money"] * extra * Gildfish,
        };
        // With an income of 500 a minute, a tap may pay up to 1500. Assert.All goes through the
        // whole table and reports all that pay too much, not just the first.
        Assert.All(taps, tap => Assert.True(tap.Value <= income * Most, $"{tap.Key} pays {tap.Value}, a minute of hunting {income}; he {player}"));
    }], content: "", beginning: new Beginning(KeptGame.Read(place)).KnowingSteps());

    /// <summary>What raises the pay of all catches has raised the income by which prizes are paid. Later a film has to bring more.</summary>
    [Theory]
    [InlineData("slick", 0.5, "Quest_1"), InlineData("gildfish", 0.08, "Quest_1"), InlineData("parcel", 0.5, "Quest_1"), InlineData("parcel", 3, "Quest_Rocket_Main")]
    public void A_prize_pays_its_part_of_the_income_to_everybody(string kind, double minutes, string after) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Frostcap")).After(after).Save());
        var (money, hero, prize) = (place.App.Get<CurrenciesModel>().Get("Money"), place.App.Get<HeroesModel>().LocationPlayer, place.App.Get<UnitsModel>().Get(kind));
        // Prizes are measured against this number, so the expected minutes follow from it: 0.5
        // means 20,000, 0.08 means 3,200 and 3 means 120,000.
        money.Gps = 40_000;
        // The first pass is the plain case. The second has to give the same minutes although the
        // hero's bonus is larger, so the cost has to shrink as the extra percent grows.
        foreach (var bonus in new[] { 0, 4 })
        {
            // The bonus lives as long as the app, so it is not taken back between the passes: the
            // second adds 4 to the 0 of the first.
            hero.Boosts.RegisterAdditiveValue(place.App.Lifetime, HeroParameter.BonusMoneyPercent, bonus, BoostInfos.Initial);
            Assert.Equal(minutes, (prize.CurrentCost["Money"] * hero.GetExtraCurrencyPercent("Money") / money.Gps).ToDoubleUnsafe(), 3);
        }
    });

    /// <summary>He has just bought what makes him ten times as rich, or has hunted for Pearls since, or has also slept.</summary>
    [Theory]
    [InlineData(2, 0, false, 1.8), InlineData(10, 0, false, 2.9), InlineData(10, 20, false, 2.9), InlineData(10, 20, true, 1.4)]
    public void The_last_chest_and_a_star_shower_pay_minutes_of_his_best_hunting(int minutes, int elsewhere, bool hasSlept, double least) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Evening 7")).Save());
        var (currencies, stage) = (place.App.Get<CurrenciesModel>(), place.App.Get<MultiprogressEventProgressesModel>().Get("Shower_Gold_1"));
        var money = currencies.Get(CurrencyKeys.Money);
        // Read before the catches are written, since those are meant to raise BestHunt. Ten times
        // the kept value makes sure that they beat it.
        var income = money.BestHunt * 10;
        place.App.Write(_ =>
        {
            // One catch a second, each a sixtieth of the income, so 2 minutes are 120 catches that
            // add up to two incomes.
            for (var second = 0; second < minutes * 60; second++) money.Data.AddCatch(income / 60, 1);
            // Catches of 1 stand for time in which he earns next to no Money. After 20 minutes of
            // them the prizes still have to reach 2.9 incomes, so poor minutes may not push out
            // the best ones.
            for (var second = 0; second < elsewhere * 60; second++) money.Data.AddCatch(1, 1);
        });
        if (hasSlept) place.App.Execute(new PayNightWorkCommand(1));

        string[] chests = ["mission_chest_big", "mission_chest_snow", "mission_chest_cards"];
        // Single throws when a chest has no Money drop or more than one, so a change of its
        // contents shows here too.
        var prizes = chests.Select(chest => currencies.CalculateAmount(place.App.Get<LookupCollection<StoreItemDef>>().Get(chest).extraDrops.OfType<CurrencyDropDef>().Single(static drop => drop.currency == CurrencyKeys.Money)))
            .Append(stage.AmountOf((CurrencyDropDef)stage.FreeDrops[0]));
        // Divided by the income, a prize becomes minutes. The upper end is 3.1, a little above
        // Most, to leave room for rounding.
        Assert.All(prizes, prize => Assert.InRange((prize / income).ToDoubleUnsafe(), least, Most + 0.1));
    });

    /// <summary>He is so lucky that each of them pays double.</summary>
    [Fact]
    public void All_Gildfish_bring_what_the_sign_of_their_gate_says() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Frostcap")).Save());
        var hero = place.App.Get<HeroesModel>().LocationPlayer;
        place.App.Get<CurrenciesModel>().Get("Money").Gps = 40_000;
        // A chance of 1 doubles each catch for certain, so the sum below does not depend on luck.
        hero.Boosts.RegisterAdditiveValue(place.App.Lifetime, HeroParameter.DoubleResourceChance, 1, BoostInfos.Initial);
        var sign = new TestInterface(place.App.App, place.App.Get).Show<GateTimerWorldState>(new GateTimerWorldWidget(new GateTimerUiDynamicData(place.App.Lifetime) { GateKey = "tide_gate" }));
        // The sign is read before the first catch, so the promise cannot follow what he already
        // carries.
        var (said, before) = (sign.Pay, hero.Carried("Money"));
        // As many as the sign itself names, so its count and its pay are tested together.
        for (var i = 0; i < sign.Prey; i++) place.App.Execute(new PutCargoToHeroCommand(hero.Guid, "gildfish", default, null));
        Assert.Equal(1, ((hero.Carried("Money") - before) / said).ToDoubleUnsafe(), 2);
    });

    /// <summary>Whoever has just come to a land has a purse full of Gems, and all of it to buy.</summary>
    [Theory, Trait("Pace", "hours"), Trait("Minutes", "36")]
    [InlineData("Frostcap", "SnowFlake", "snow", "winter_base", "campfire_1", "campfire_2")]
    [InlineData("Underroot", "CaveMoney", "dust", "cave_market", "cocoon")]
    [InlineData("Lagoon", "Pearl", null, "raft", "oyster_bed")]
    public void No_film_pack_or_chest_in_another_land_pays_more_than_three_minutes_of_hunting(string place, string currency, string? pack, params string[] buildings) => WholeGame.Play([game =>
    {
        var purse = game.Get<CurrenciesModel>().Get(currency);
        // Taken before the hunt as well, because the prizes may change while he plays. The larger
        // of the two moments has to keep the bound.
        var early = Best();
        var (income, player) = Hunt(game, currency, isClumsy: true, buildings);
        Assert.True(BigDouble.Max(early, Best()) <= income * Most, $"It paid {early}, and now {Best()}, a minute of hunting {income}; he {player}");

        // Reads the game anew at each call. A land without a pack counts zero for it, which never
        // wins the maximum.
        BigDouble Best() => BigDouble.Max(BigDouble.Max(purse.Gps, FullChest(game, currency)), pack is null ? BigDouble.Zero : game.Get<CurrencyPurchasesModel>().Get(pack).Reward);
    }], content: "", beginning: new Beginning(KeptGame.Read(place)));

    /// <summary>If chance puts nothing else into it.</summary>
    static BigDouble FullChest(WholeGame game, string currency) => game.Get<TimedChestsModel>().AllValues
        .SelectMany(static chest => chest.Def.drops.OfType<LootboxDropDef>().SelectMany(static box => box.drops).OfType<CurrencyDropDef>(), (chest, drop) => (chest, drop))
        .Where(one => one.drop.currency == currency).Aggregate(BigDouble.Zero, (most, one) => BigDouble.Max(most, game.Get<CurrenciesModel>().CalculateAmount(one.drop) * one.chest.MaxStack));

    /// <summary>What he catches in a minute.</summary>
    static (BigDouble Income, SimulatedPlayer Player) Hunt(WholeGame game, string currency, bool isClumsy, params string[] buildings)
    {
        const int Minutes = 12;
        var caught = BigDouble.Zero;
        // Subscribed before he plays, or the first catches would be missing from the sum.
        World.Default.Events<HeroCollectCurrencyEventData>().Subscribe(game.Lifetime, catches =>
        {
            // Events come in batches and also tell of others and of other currencies, so both are
            // sorted out here.
            foreach (var one in catches)
                if (one.isPlayer && one.key == currency) caught += one.amount;
        });
        var player = new SimulatedPlayer(game) { IsClumsy = isClumsy, Learns = true, Stretch = [.. buildings] };
        var began = Clock.Time;
        player.Play(Minutes * 60);
        // Divides by the time that really passed on the clock, not by Minutes, so a hunt that runs
        // over does not look richer: 6000 caught in 720 seconds make 500 a minute.
        return (caught * 60 / (Clock.Time - began), player);
    }
}
