/*
 * Checks the lists in which upgrades are sold: what a row says, which row is marked as the best to
 * buy, what the button for several levels buys, and where things stand before and after a
 * purchase. Small tests open a PlayedPlace on a thread of their own and ask the models or a single
 * row, while the others play a WholeGame and tap on its pages. NextPurchase is at the centre:
 * FindAt gives the key of the marked row of a building, or null. A mark depends on the purse, the
 * goal and what was marked before, so the order of the questions in a test matters. Currencies are
 * mostly written straight into the data, and a few frames are turned before the result is read.
 */
using System.Globalization;
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>
/// The traits let a test run select or leave out the whole class by a filter, as it takes long.
/// </summary>
[Trait("Pace", "long"), Trait("Minutes", "8")]
public class UpgradesMenuTests
{
    /// <summary>The stall has two levels for 10 coins each, and each gives one more health.</summary>
    [Fact]
    public void A_row_says_what_the_next_level_gives_and_sells_it() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("workshops");
        var screen = new TestInterface(place.App.App, place.App.Get);
        // Show puts the row on a page of its own, turns two frames and returns its state, so the
        // numbers can be read directly while the taps still go through the screen.
        var row = screen.Show<UpgradesMenuItemState>(new UpgradesMenuItemWidget("Stall"));
        // Enough for one level at 10 and not for two: 15 less 10 leaves 5, so the next tap has to
        // fail.
        place.App.Write(static data => data.Currencies.Lookup["Money"].Amount.Value = 15);
        TestInterface.Turn();
        // Level, last level, health now and health after the next level. Nothing is bought yet, so
        // the offer is 0 now and 1 next.
        Assert.Equal((0, 2, 0, 1), (row.Lvl, row.MaxLvl, row.CurrentValue, row.NextValue));

        TestInterface.Tap("10");
        Assert.Equal((1, 1, 2, 5), (row.Lvl, row.CurrentValue, row.NextValue, place.App.Get<CurrenciesModel>().Get("Money").Amount));
        TestInterface.Turn(40);
        TestInterface.Tap("10"); // too dear
        Assert.Equal(1, row.Lvl);
        TestInterface.Turn(30);
        screen.Navigator.Pop(); // it has said what is missing
        TestInterface.Turn(150);

        place.App.Write(static data => data.Currencies.Lookup["Money"].Amount.Value = 15);
        TestInterface.Turn();
        TestInterface.Tap("10");
        Assert.Equal(2, row.Lvl);
        // At level 2 of 2 the row has nothing left to sell, and so no price may remain that could
        // be tapped.
        Assert.Null(ScreenLayers.Find("10"));
    });

    /// <summary>There were seven levels of this one, each weaker, and today there are four.</summary>
    [Fact]
    public void Old_games_show_no_more_levels_than_there_are_and_what_they_lower() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        place.App.Write(static data =>
        {
            data.Constructions.Lookup["weakness_boss"].Lvl.Value = 1;
            // A level beyond the last one, as it stands in a game saved when there were seven. It
            // is written past all commands, which would not sell it.
            data.Upgrades.Lookup["Grumble_Weakness"].Lvl.Value = 7;
        });
        var row = new TestInterface(place.App.App, place.App.Get).Show<UpgradesMenuItemState>(new UpgradesMenuItemWidget("Grumble_Weakness"));
        var wall = place.App.Get<UpgradeConstructionsModel>().Get("weakness_boss");
        // The stored 7 has to be cut to 4 in three places: in what the row says that it lowers, in
        // the sum of the wall, and in the level of the row. Otherwise the wall would count 7 of 4.
        Assert.Equal(("−50%", 4, 4), (row.Total, wall.CurrentUpgrades, wall.TotalUpgrades));
        Assert.Equal((4, 4), (row.Lvl, row.MaxLvl));
    });

    /// <summary>A card of a new level has raised it to 40%. Nothing happens more often than always.</summary>
    [Theory]
    [InlineData(0, "40%", "55%")]
    [InlineData(5, "90%", "100%")]
    public void A_chance_is_all_that_he_has_of_it(int levelsOfCard, string now, string next) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        place.App.Write(data =>
        {
            // One level each of the perk and of the upgrade itself, which make up the 40% of the
            // first case. The card adds to that in the second.
            data.Upgrades.Lookup["Perk_Luck_Epic"].Lvl.Value = data.Upgrades.Lookup["Lucky_Catches"].Lvl.Value = 1;
            data.Upgrades.Lookup["Card_Luck"].Lvl.Value = levelsOfCard;
        });
        var row = new TestInterface(place.App.App, place.App.Get).Show<UpgradesMenuItemState>(new UpgradesMenuItemWidget("Lucky_Catches"));
        // One level adds 15%, from 40% to 55%. Five levels of the card add 50%, which makes 90%,
        // and one level more would make 105%. The row has to stop at 100%.
        Assert.Equal((now, next), (row.Total, row.NextTotal));
    });

    /// <summary>The same number as wherever else the pay is raised. Bonuses add up: beside the 40% of a large load, 12% more are only 9% in the purse.</summary>
    [Fact]
    public void More_pay_is_all_that_he_gets_on_top() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        place.App.Write(static data => data.Upgrades.Lookup["Capacity"].Lvl.Value = 8);
        var row = new TestInterface(place.App.App, place.App.Get).Show<UpgradesMenuItemState>(new UpgradesMenuItemWidget("Coin_Pay"));
        // Bonuses are added and not multiplied: 1.4 and 0.12 make 1.52, where 1.4 times 1.12 would
        // make about 1.57. In the purse that is 1.52 / 1.4, or some 9% more.
        Assert.Equal(("×1.4", "×1.52"), (row.Total, row.NextTotal));
    });

    /// <summary>It grows for a while, and no page offers him the room that he already has.</summary>
    [Fact]
    public void The_load_is_counted_with_its_boosters_as_beside_the_creature() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        var (row, hero) = (place.App.Get<UpgradesModel>().Get("Capacity"), place.App.Get<HeroesModel>().Player);
        // Read before the booster starts, so there is something to compare with. Value throws if
        // the row has no change for the player to tell of.
        var before = row.PlayerChange!.Value;
        place.App.Execute(new ActivateTimedLimitedBoosterCommand(place.App.Get<TimedLimitedBoostersModel>().Get("Quest_Cargo")));
        var change = row.PlayerChange!.Value;
        Assert.True(change.Now > before.Now);
        // What the row gives as his room now must be the hero's own size with the booster, or the
        // list and the number beside the creature would differ.
        Assert.Equal(hero.CargoSize, change.Now);
        // Raises the level in the data and then compares with the change read before it. So the
        // promise made by the row is tested against what the next level really gives.
        place.App.Write(static data => data.Upgrades.Lookup["Capacity"].Lvl.Value++);
        Assert.Equal(hero.CargoSize, change.Next);
    });

    /// <summary>Stompers also have Gold, and Crumblers dough. Goldbugs have taken the place of the Glowbugs.</summary>
    [Theory]
    [InlineData("Cave_Glowbugs", "big_glowbug")]
    [InlineData("Cave_Stompers", "stomper")]
    [InlineData("Cave_Crumblers", "crumbler")]
    public void What_prey_will_pay_is_what_a_catch_brings(string upgrade, string prey) => OwnThread.Run(() =>
    {
        // The prey has to be caught once in the saved game, as rows for prey that he has never
        // caught are treated differently. The buildings bring the other currencies that the prey
        // may also pay, which must not get into the number.
        using var place = new PlayedPlace(savedGame: new Beginning().With("medal_shop", 1).With("bakery", 1).With("cave_market", 2).With(data => data.Units.Lookup.GetOrCreate(prey, out _).CaughtOnce.Value = true).Save());
        var (hero, row) = (place.App.Get<HeroesModel>().LocationPlayer, new TestInterface(place.App.App, place.App.Get).Show<UpgradesMenuItemState>(new UpgradesMenuItemWidget(upgrade)));
        // Read before the level is written, since it is the promise for the next level. Afterwards
        // the row would speak of the level after that.
        var said = row.NextTotal;
        place.App.Write(data => data.Upgrades.Lookup[upgrade].Lvl.Value = 1);
        place.App.Execute(new PutCargoToHeroCommand(hero.Guid, prey, default, null));
        // The row's text is parsed as a plain number, so a shortened one such as 1.2K would throw
        // here. The difference of up to 1 leaves room for the rounding of the text.
        Assert.Equal(double.Parse(said, CultureInfo.InvariantCulture), hero.Carried("CaveMoney").ToDoubleUnsafe(), 1.0);
    });

    /// <summary>Health is cheap, but nobody earns more with it. Who can pay nothing is told to buy nothing.</summary>
    [Theory]
    [InlineData(1_000_000)]
    [InlineData(0)]
    public void One_row_that_he_can_pay_is_marked_as_the_next_to_buy(int money) => WholeGame.Play([game =>
    {
        // Empties every other currency, so that a mark can only come from Coins. In the case with
        // 0 he has nothing at all, and no row may be marked.
        using (game.App.UserDataService.Root.BeginTransactionScope())
            foreach (var currency in game.Get<CurrenciesModel>().AllValues) currency.Data.Amount.Value = currency.Key == "Money" ? money : 0;
        OpenMenu();
        var best = game.Get<NextPurchase>().FindAt("upgrades") is { } key ? game.Get<UpgradesModel>().Get(key) : null;
        // With money there is a mark, on a row that is for sale and isn't health. Without money
        // best is null, and the three values are all false.
        Assert.Equal((money > 0, money > 0, false), (best is not null, best?.IsForSale == true, best?.Key == "HP"));
        // MidY grows downwards, so a difference from -100 to 0 means that the mark stands at most
        // 100 above the name of its row. The same measure is used for other marks below.
        if (best is null) Assert.Null(ScreenLayers.Find("Best next"));
        else Assert.InRange(ScreenLayers.Find("Best next")!.Value.MidY - ScreenLayers.Find(LocalizationService.Localize(best.UpgradeDisplayKey))!.Value.MidY, -100, 0);
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")));

    /// <summary>Small animals' pay costs less than half as much as Bug pay, and raises Bugs by as much. Moths, for which it is named, pay less than those.</summary>
    [Fact]
    public void What_raises_several_kinds_counts_for_the_one_that_pays_most() => OwnThread.Run(static () =>
    {
        // He owns enough for either upgrade, and has caught all three kinds equally often, so
        // neither the purse nor a lack of catches decides between them.
        using var place = new PlayedPlace(savedGame: new Beginning().With("cocoon", 3).With("cave_market", 1).Owning(5000, "CaveMoney").With(static data =>
        {
            foreach (var kind in (string[])["glowbug", "big_glowbug", "moth"])
            {
                Catch(data, kind);
                data.Units.Lookup.Get(kind).CaughtCount.Value = 50;
            }
        }).Save());
        // The key speaks of Moths, but the upgrade raises Bugs as well. Judged by Moths alone it
        // would lose to the pay for Bugs, so its gain has to be that of the best paying kind among
        // those it raises.
        Assert.Equal("Cave_Moths", place.App.Get<NextPurchase>().FindAt("cave_market"));
    });

    /// <summary>Glowbugs pay four times as much as Mites, and their level costs little more.</summary>
    [Fact]
    public void The_mark_goes_by_what_a_catch_pays_and_stays_until_its_row_is_bought() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning().With("cocoon", 3).With("cave_market", 1)
            .With(static data => data.Units.Lookup.GetOrCreate("glowbug", out _).CaughtOnce.Value = data.Units.Lookup.GetOrCreate("mite", out _).CaughtOnce.Value = true).Save());
        var purchase = place.App.Get<NextPurchase>();
        // The four questions build on each other. 300 pays for nothing and 400 for Mites only.
        // With 5000 Glowbugs could be paid, too, but the mark stays with Mites because they have
        // not been bought.
        Assert.Null(MarkWith(300));
        Assert.Equal("Cave_Mites", MarkWith(400));
        Assert.Equal("Cave_Mites", MarkWith(5000));
        // Writing the level counts as the purchase. It sets the mark free, and with the same 5000
        // it can now go to the better row.
        place.App.Write(static data => data.Upgrades.Lookup["Cave_Mites"].Lvl.Value = 1);
        Assert.Equal("Cave_Glowbugs", MarkWith(5000));

        // Sets the purse and asks at once. Each call leaves a mark behind that the next one may
        // keep, so calls can't be reordered freely.
        string? MarkWith(int glowdust)
        {
            place.App.Write(data => data.Currencies.Lookup["CaveMoney"].Amount.Value = glowdust);
            return purchase.FindAt("cave_market");
        }
    });

    /// <summary>Health costs 1,060 Coins. Nobody earns more with it, so it is never the best, also if he can pay nothing else. Catch speed costs 1,660, Coins per catch 25,000 or 200 Caviar, and double pay 10 Gems.</summary>
    [Theory]
    [InlineData(0, 0, 5000, null)]
    [InlineData(30_000, 0, 5000, "Catching_Speed")]
    [InlineData(1_100, 24, 79, null)]
    [InlineData(1_000, 24, 79, null)]
    [InlineData(1_000, 200, 79, "Caviar_On_Top")]
    [InlineData(1_700, 0, 79, "Catching_Speed")]
    public void The_best_for_its_price_is_marked_and_never_what_costs_Gems(int coins, int caviar, int gems, string? best) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        // All three are written in one transaction, so that no mark is worked out from a purse
        // that is only half set.
        using (game.App.UserDataService.Root.BeginTransactionScope()) (game.Data.Currencies.Lookup["Money"].Amount.Value, game.Data.Currencies.Lookup["Caviar"].Amount.Value, game.Data.Currencies.Lookup["HardCurrency"].Amount.Value) = (coins, caviar, gems);
        TestInterface.Turn(5);
        // With 1,100 Coins health could be paid, yet there is no mark. 5,000 Gems alone don't
        // bring one either, although double pay costs 10. 1,700 suffices for speed at 1,660, and
        // 200 Caviar for the other kind of pay. The building calls him exactly when it has a mark.
        Assert.Equal((best, best is not null), (game.Get<NextPurchase>().FindAt("upgrades"), game.Get<NextPurchase>().CallsTo("upgrades")));
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")).With(static data => data.Currencies.Lookup["Caviar"].BestHunt.Value = 40));

    /// <summary>Speed costs 270, and Health 150. The raft's next levels cost 100, 250 and some thousands.</summary>
    [Theory]
    [InlineData(2, 500, 3, 400, null)] // he can pay the raft now, and couldn't any more
    [InlineData(2, 500, 3, 520, "Lagoon_Speed")]
    [InlineData(2, 500, 3, 200, null)]
    [InlineData(4, 790, 4, 790, "Lagoon_Speed")] // the raft is far away, and the oyster bed costs 500
    public void A_mark_stays_when_he_has_another_goal_unless_it_takes_what_he_has_for_that(int raft, int pearls, int raftThen, int pearlsThen, string? best) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        // The first question has to set the mark, because the second asks whether it stays. Speed
        // costs 270, and at raft level 2 the 500 Pearls leave 230, more than the 100 for the next
        // level.
        Assert.Equal("Lagoon_Speed", MarkWith(raft, pearls));
        // At raft level 3 the goal costs 250. From 400 speed would leave 130, so the mark goes.
        // From 520 it leaves exactly 250, so it stays, and 200 doesn't pay for speed at all. In
        // the last case 790 leaves 520, which still covers the oyster bed at 500.
        Assert.Equal(best, MarkWith(raftThen, pearlsThen));

        // Writes level and purse together and turns five frames before asking. The mark of an
        // earlier call is still remembered, which the test relies on.
        string? MarkWith(int level, int owned)
        {
            using (game.App.UserDataService.Root.BeginTransactionScope()) (game.Data.Constructions.Get("raft").Lvl.Value, game.Data.Currencies.Lookup["Pearl"].Amount.Value) = (level, owned);
            TestInterface.Turn(5);
            return game.Get<NextPurchase>().FindAt("raft");
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")).With("raft", raft).WithUpgrade("Lagoon_Speed", 2).WithUpgrade("Lagoon_Pay", 3).WithUpgrade("Lagoon_Health", 1));

    /// <summary>Elsewhere he needs none.</summary>
    [Fact]
    public void Who_is_told_to_get_a_coat_finds_it_marked_as_long_as_he_is_in_the_cold() => WholeGame.Play([static game =>
    {
        RoundWalk.Stand(game.Get<ConstructionsModel>().Get("campfire_1").Pos - 12 * Vector3.UnitZ);
        TestInterface.Turn(60);
        // The purse is filled before the first question, so that the missing mark can't be
        // explained by a lack of money.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Lookup["SnowFlake"].Amount.Value = 3500;
        Assert.NotEqual("TemperatureCapacity", Marked());
        // Lets the cold reach the whole of what he can bear, without waiting for it. The mark for
        // the coat has to come from this state, since purse and place are the same as before.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<FreezeStatesModel>().Get(FreezeStateKeys.Grellix).ColdDamageAmount = game.Get<FreezeStatesModel>().Get(FreezeStateKeys.Grellix).TemperatureCapacity;
        TestInterface.Turn(5);
        Assert.Equal("TemperatureCapacity", Marked());
        // Takes him back to the nest, out of the cold. The coat is still for sale and can still be
        // paid, but nothing here asks for it.
        RoundWalk.Stand(game.Get<ConstructionsModel>().Get("upgrades").Pos - 12 * Vector3.UnitZ);
        TestInterface.Turn(60);
        Assert.NotEqual("TemperatureCapacity", Marked());

        // Compares by display key and not by the key of the upgrade. Without a mark it gives null,
        // which also counts as not being the coat.
        string? Marked() => game.Get<NextPurchase>().FindAt("upgrades") is { } key ? game.Get<UpgradesModel>().Get(key).UpgradeDisplayKey : null;
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));

    /// <summary>The raft's next level costs 250. Speed costs 30, Health 50, and Pearls per catch 120.</summary>
    [Theory]
    [InlineData(79, null)]
    [InlineData(80, 0)]
    [InlineData(260, 180)]
    [InlineData(369, 250)]
    [InlineData(600, 250)]
    public void Several_levels_are_offered_if_two_can_be_paid_and_leave_what_the_goal_costs_if_they_can(int pearls, int? left) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        World.Default.InitiateFlowOfTap(new OpenConstructionFlow("raft")).Forget();
        TestInterface.Turn(60);
        // The two cheapest levels cost 30 and 50. With 80 both can be paid and the button is
        // there, while 79 pays for one of them only, and the test ends.
        Assert.Equal(left is not null, ScreenLayers.Find("Several") is not null);
        if (left is null) return;
        var best = game.Get<NextPurchase>().FindAt("raft") is { } key ? game.Get<UpgradesModel>().Get(key) : null;
        // Keeps the number from before the tap. The model in best is live, so reading its level
        // only afterwards would compare it with itself.
        var level = best?.Lvl;
        TestInterface.Tap("Several");
        TestInterface.Turn(60);
        // Once the 250 for the goal can stay in the purse, the marked row has to be among those
        // bought. With less than that only the cheap levels are certain.
        if (left >= 250) Assert.True(best!.Lvl > level);
        // At least the two cheapest levels are bought, which gives the upper end. For 80 only 0 is
        // allowed, and for 260 only 180. For 369 it is 250 to 289, so that the goal's price is
        // never touched.
        Assert.InRange(game.Get<CurrenciesModel>().Get("Pearl").Amount.ToDoubleUnsafe(), left.Value, pearls - 80);
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")).With("raft", 3).Owning(pearls, "Pearl").After("Quest_Lagoon_Upgrades"));

    /// <summary>Its first level is the cheapest of all.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Several_levels_hold_none_of_health_before_he_has_met_somebody_who_fights_back(bool hasMet) => WholeGame.Play([game =>
    {
        OpenMenu();
        TestInterface.Tap("Several");
        TestInterface.Turn(60);
        // Health has the cheapest first level, so a choice by price alone would take it at once.
        // It may be bought exactly if he has met prey that fights back.
        Assert.Equal(hasMet, game.Get<UpgradesModel>().Get("HP").Lvl > 0);
    }], content: "", beginning: new Beginning().With("upgrades", 3).With("burrow", 1).Owning(5_260, "Money").With(data =>
    {
        // Catching one of these is what stands for that meeting here.
        if (hasMet) Catch(data, "nutter");
    }));

    /// <summary>Nobody pays Coins in the Lagoon. What the next levels cost has risen with each tap, and waits until he has read it.</summary>
    [Fact]
    public void Several_levels_hold_nothing_that_counts_elsewhere_and_a_higher_price_waits_to_be_read() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        World.Default.InitiateFlowOfTap(new OpenConstructionFlow("raft")).Forget();
        TestInterface.Turn(60);
        var (raft, pearls) = (game.Get<UpgradesModel>().GetUpgradesByConstruction("raft"), game.Get<CurrenciesModel>().Get("Pearl"));
        TestInterface.Tap("Several");
        // Long enough for the first handful to be bought, but not for the new price to count as
        // read. The next tap comes into just that time.
        TestInterface.Turn(65);
        var owned = pearls.Amount;
        TestInterface.Tap("Several");
        TestInterface.Turn(40);
        // The tap 65 frames after the last one has spent nothing, as the price on the button had
        // risen meanwhile. If it bought, he would pay a sum that he hasn't seen.
        Assert.Equal(owned, pearls.Amount);
        // Taps on until the button is gone, with 100 frames after each tap so that every price can
        // be read. It ends only because the purse runs low or nothing is left to buy.
        for (; ScreenLayers.Find("Several") is not null; TestInterface.Turn(100)) TestInterface.Tap("Several");
        Assert.True(pearls.Amount < owned);
        // This row raises Coins for what is caught, and the Lagoon pays none. With 100,000 Pearls
        // it is not the price that keeps it at 0.
        Assert.Equal(0, raft.Find(static row => row.Key == "Pearls_On_Top")!.Lvl);
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")).With("raft", 8).Owning(100_000, "Pearl"));

    /// <summary>The price stands far above the question, where a tap beside closes it. Fewer than 20 Gems aren't asked about.</summary>
    [Theory]
    [InlineData(10)]
    [InlineData(30)]
    public void The_second_of_two_quick_taps_leaves_the_question_open(int frames) => WholeGame.Play([game =>
    {
        OpenMenu();
        // The place is read while the list is free. Both taps go there, the second one when the
        // question may already lie above it and would take a tap outside as a no.
        var price = ScreenLayers.Find("25")!.Value;
        for (var i = 0; i < 2; i++)
        {
            TestInterface.Tap(new System.Numerics.Vector2(price.MidX, price.MidY));
            TestInterface.Turn(frames);
        }

        TestInterface.Turn(60);
        Assert.NotNull(ScreenLayers.Find("Yes"));
        // He has enough for the 25, so 30 left means that nothing was bought without an answer.
        // The question itself must still be open, with its Yes.
        Assert.Equal(30, game.Get<CurrenciesModel>().Get(CurrencyKeys.HardCurrency).Amount);
    }], content: "", beginning: new Beginning().With("upgrades", 3).Owning(30, CurrencyKeys.HardCurrency).WithUpgrade("Lucky_Catches", 1));

    /// <summary>Pay per catch costs 45,000 and brings a twentieth, two more tentacles cost 200,000 and bring a third. He earns 20,000 a minute.</summary>
    [Theory]
    [InlineData(199_000, "Coin_Pay")]
    [InlineData(200_000, "Catching_Tentacles")]
    public void Only_what_he_can_pay_now_is_marked_though_something_much_better_is_near(int coins, string best) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        // With 199,000 he is 1,000 short of the tentacles, which is three seconds at 20,000 a
        // minute. Still the mark goes to what he can pay now, and not to what he should wait for.
        Assert.Equal(best, MarkWith(game, coins));
    }], content: "", beginning: NearTentacles);

    [Fact]
    public void A_marked_row_keeps_its_mark_until_he_has_bought_it_or_cannot_pay_it() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        // The values are worked out from left to right, and that order is the test. Asked first,
        // 200,000 marks the tentacles, as the test before shows. After 199,000 has marked the pay,
        // the same purse keeps that mark.
        Assert.Equal(("Coin_Pay", "Coin_Pay"), (MarkWith(game, 199_000), MarkWith(game, 200_000)));
        World.Default.Execute(new UpgradeCommand("Coin_Pay", "", false));
        // The purchase has set the mark free, so 200,000 now gives the better row. That one can't
        // be paid with 199,000, and so it loses its mark again at once.
        Assert.Equal(("Catching_Tentacles", "Coin_Pay"), (MarkWith(game, 200_000), MarkWith(game, 199_000)));
    }], content: "", beginning: NearTentacles);

    /// <summary>At first the hut sells nothing for 900 Coins but bigger baskets. With the first crab that hunts come nets for less than half as much, and for twice as much another crab that brings eight times as much.</summary>
    [Fact]
    public void The_mark_goes_to_what_is_much_better_once_he_can_pay_it() => OwnThread.Run(static () =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning().With("bot_shop", 1).WithUpgrade("Bot_Delivers", 2).WithUpgrade("Bot_Delivers_Cargo", 1).Save());
        // This first mark has to be there when the second question comes, or the test would not
        // show that it can be taken over by something much better.
        Assert.Equal("Bot_Delivers_Cargo", MarkWith(900));
        // The first crab that hunts is written as bought. It puts more rows on sale, and its own
        // next level becomes the much better purchase that is expected below.
        place.App.Write(static data => data.Upgrades.Lookup.GetOrCreate("Bot_Catchers", out _).Lvl.Value = 1);
        Assert.Equal("Bot_Catchers", MarkWith(30_000));

        string? MarkWith(int coins)
        {
            place.App.Write(data => data.Currencies.Lookup["Money"].Amount.Value = coins);
            return place.App.Get<NextPurchase>().FindAt("bot_shop");
        }
    });

    /// <summary>
    /// Builds a new Beginning at each use, so tests don't change each other's. The levels are set
    /// so that pay per catch and the tentacles compete for the mark, and BestHunt gives the 20,000
    /// Coins a minute by which they are judged.
    /// </summary>
    static Beginning NearTentacles => new Beginning(KeptGame.Read("Frostcap")).WithUpgrade("Catching_Speed", 12).WithUpgrade("Move_Speed", 4).WithUpgrade("Catching_Radius", 2).WithUpgrade("Catching_Tentacles", 1).WithUpgrade("Coin_Pay", 1).WithUpgrade("Caviar_On_Top", 6).With(static data => data.Currencies.Lookup["Money"].BestHunt.Value = 20_000);

    /// <summary>
    /// Sets the purse and asks for the marked row of the nest. Caviar and Gems are set to 0, so
    /// that only Coins can decide. The mark of an earlier call is remembered, and callers depend on
    /// the order of their calls.
    /// </summary>
    static string? MarkWith(WholeGame game, int coins)
    {
        using (game.App.UserDataService.Root.BeginTransactionScope()) (game.Data.Currencies.Lookup["Money"].Amount.Value, game.Data.Currencies.Lookup["Caviar"].Amount.Value, game.Data.Currencies.Lookup["HardCurrency"].Amount.Value) = (coins, 0, 0);
        TestInterface.Turn(5);
        return game.Get<NextPurchase>().FindAt("upgrades");
    }

    /// <summary>It costs a million Pearls. Whoever has ten times as many Coins for each catch already gets less than a hundredth more.</summary>
    [Theory]
    [InlineData(0, "Pearls_On_Top")]
    [InlineData(30, null)]
    public void What_nobody_feels_is_not_marked(int coinPay, string? best) => OwnThread.Run(() =>
    {
        // With 5 million Pearls the price of a million is no obstacle in either case. The only
        // difference is the level of the Coin pay, beside which another small bonus is hardly
        // felt.
        using var place = new PlayedPlace(savedGame: new Beginning().With("raft", 8).WithUpgrade("Coin_Pay", coinPay).WithUpgrade("Pearls_On_Top", 9).WithUpgrade("Lagoon_Speed", 8)
            .WithUpgrade("Lagoon_Pay", 12).WithUpgrade("Lagoon_Health", 10).WithUpgrade("Lagoon_Tentacles", 4).Owning(5_000_000, "Pearl").With(static data => Catch(data, "hopper")).Save());
        Assert.Equal(best, place.App.Get<NextPurchase>().FindAt("raft"));
    });

    /// <summary>He grows for Glowdust. The market has something for 350, which is next to nothing beside the last size.</summary>
    [Theory]
    [InlineData(1, null)]
    [InlineData(4, "Cave_Mites")]
    public void What_his_goal_costs_is_left_to_it_but_for_a_small_part_and_nothing_calls_him_away(int cocoon, string? best) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        TestInterface.CollectAll();
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<CurrenciesModel>().Get("CaveMoney").Data.Amount.Value = 700;
        World.Default.Execute(new QuestReworkTrackCommand("Quest_Rocket_4_1", Track: true));
        TestInterface.Turn(5);
        // The goal is tracked, so no building may call him, even where a row is marked. 350 of his
        // 700 is much beside the small size of the first case, and little beside the large one of
        // the second.
        Assert.Equal((best, false), Marks());
        World.Default.Execute(new NotNowCommand());
        // The purse is the same as before. Once NotNowCommand has been given, the mark and the
        // call are there in both cases, so it was the goal that had held them back.
        Assert.Equal(("Cave_Mites", true), Marks());

        (string?, bool) Marks() => (game.Get<NextPurchase>().FindAt("cave_market"), World.Default.System<ConstructionUpgradesNotifierSystem>().HasSomethingToDo(game.Get<ConstructionsModel>().Get("cave_market")));
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", cocoon).With("cave_market", 1).With(static data => Catch(data, "mite")));

    /// <summary>Mites cost 630 and bring next to nothing, Bugs 800. Either counts for the market's next level, which is his goal.</summary>
    [Fact]
    public void Of_all_that_bring_a_building_its_level_the_best_one_is_marked() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        TestInterface.CollectAll();
        World.Default.Execute(new QuestReworkTrackCommand("Quest_Zone3_1_1", Track: true));
        TestInterface.Turn(5);
        // The guidance and the mark have to name the same row. If they differed, the line would
        // lead him to one purchase and the page would praise another. With 1000 he can pay either,
        // so price doesn't decide.
        Assert.Equal(("Cave_Glowbugs", "Cave_Glowbugs"), (game.Get<GuidanceModel>().Own!.About, game.Get<NextPurchase>().FindAt("cave_market")));
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 3).With("cave_market", 1).WithUpgrade("Cave_Mites", 1)
        .With(static data =>
        {
            Catch(data, "glowbug");
            data.Currencies.Lookup.GetOrCreate("CaveMoney", out _).Amount.Value = 1000;
        }));

    /// <summary>Any level counts for his goal. The cheapest costs 630, and the best 800.</summary>
    [Theory]
    [InlineData(500, "Your goal", "Best next")]
    [InlineData(1000, "Best next", "Your goal")]
    public void Only_one_row_of_a_page_has_a_mark(int glowdust, string mark, string other) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        TestInterface.CollectAll();
        World.Default.Execute(new QuestReworkTrackCommand("Quest_Zone3_1_1", Track: true));
        World.Default.InitiateFlowOfTap(new OpenConstructionFlow("cave_market")).Forget();
        TestInterface.Turn(60);
        // With 500 he can pay neither row, and the page names his goal. With 1000 he can pay the
        // best at 800, which also serves the goal. The other mark must be gone then, as two of
        // them would leave the choice to him.
        Assert.Equal((true, false), (ScreenLayers.Find(mark) is not null, ScreenLayers.Find(other) is not null));
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 3).With("cave_market", 1).WithUpgrade("Cave_Mites", 1).Owning(glowdust, "CaveMoney").With(static data => Catch(data, "glowbug")));

    /// <summary>He needs 6,000 to grow. Bugs cost 800 and bring most, Mites cost less and bring next to nothing.</summary>
    [Theory]
    [InlineData(1_000, false)]
    [InlineData(6_500, false)]
    [InlineData(7_000, true)]
    public void What_costs_the_same_as_his_goal_is_marked_only_if_he_can_pay_both(int glowdust, bool isMarked) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        TestInterface.CollectAll();
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<CurrenciesModel>().Get("CaveMoney").Data.Amount.Value = glowdust;
        World.Default.Execute(new QuestReworkTrackCommand("Quest_Rocket_4_1", Track: true));
        TestInterface.Turn(5);
        var purchase = game.Get<NextPurchase>();
        // From 7,000 the Bugs at 800 leave 6,200, which is enough to grow. From 6,500 they would
        // leave 5,700, and from 1,000 next to nothing. The mark and the call must agree in all
        // three cases.
        Assert.Equal((isMarked ? "Cave_Glowbugs" : null, isMarked), (purchase.FindAt("cave_market"), purchase.CallsTo("cave_market")));
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 3).With("cave_market", 1)
        .With(static data => Catch(data, "glowbug")));

    /// <summary>The next "Coins per catch" costs 146,000. For 40,000 the carousel brings twice as much, until it has grown dear, too.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void The_best_row_is_marked_also_if_another_building_gives_more_for_less(int carousel) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        // 190,000 pays for the 146,000 of the next Coin pay as well as for the carousel. Caviar
        // and Gems are out of play, so the mark is decided among Coins.
        using (game.App.UserDataService.Root.BeginTransactionScope()) (game.Data.Currencies.Lookup["Money"].Amount.Value, game.Data.Currencies.Lookup["Caviar"].Amount.Value, game.Data.Currencies.Lookup["HardCurrency"].Amount.Value) = (190_000, 0, 0);
        TestInterface.Turn(5);
        var purchase = game.Get<NextPurchase>();
        // FindAt answers for the building that it is asked about. A better purchase elsewhere
        // doesn't take the mark from the best row here, so the answer is the same for both levels
        // of the carousel.
        Assert.Equal("Coin_Pay", purchase.FindAt("upgrades"));
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")).With("carousel", carousel).WithUpgrade("Catching_Speed", 14).WithUpgrade("Move_Speed", 4).WithUpgrade("Catching_Radius", 2).WithUpgrade("Catching_Tentacles", 1).WithUpgrade("Coin_Pay", 3));

    /// <summary>For 150,000 the carousel lets each catch pay a tenth more. Its fourth level costs more than he has.</summary>
    [Theory]
    [InlineData(1, true)]
    [InlineData(3, false)]
    public void The_upgrades_lead_to_a_building_whose_next_level_is_better(int carousel, bool isNamed) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        TestInterface.CollectAll();
        using (game.App.UserDataService.Root.BeginTransactionScope()) (game.Data.Currencies.Lookup["Money"].Amount.Value, game.Data.Currencies.Lookup["Caviar"].Amount.Value) = (190_000, 0);
        OpenMenu();
        // Asks for another building whose next level is better than anything here. The third
        // level's successor costs more than his 190,000, so then there is none and the rest of the
        // test is skipped.
        Assert.Equal(isNamed ? "carousel" : null, game.Get<NextPurchase>().FindBuildingBetterThan("upgrades")?.Building.Key);
        if (!isNamed) return;
        TestInterface.Tap("Better");
        TestInterface.Turn(60);
        // The tap has closed the list, so one page is left, and the guidance leads him to the
        // building that he asked for.
        Assert.Equal((1, "carousel"), (game.App.Navigator!.Count, game.Get<GuidanceModel>().Asked?.Building));
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).With("carousel", carousel).WithUpgrade("Catching_Speed", 14).WithUpgrade("Move_Speed", 4).WithUpgrade("Catching_Radius", 2).WithUpgrade("Catching_Tentacles", 1).WithUpgrade("Coin_Pay", 3).WithUpgrade("Capacity", 25));

    /// <summary>Load costs 100, and the nest's next level 150, which is his goal. Nobody is told to buy room whose last five loads have found some.</summary>
    [Theory]
    [InlineData(110, 0, null)]
    [InlineData(160, 0, null)]
    [InlineData(260, 0, "Capacity")]
    [InlineData(260, 4, "Capacity")]
    [InlineData(260, 5, null)]
    public void Nothing_is_marked_that_would_take_what_he_nearly_has_for_his_goal(int owned, int loadsSinceFull, string? best) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        var hero = game.Get<HeroesModel>().LocationPlayer;
        // The first load is a full one, followed by as many loads of 1 as the case says. So
        // loadsSinceFull counts the sales since his room last ran out: with 0 the full load is the
        // latest.
        foreach (var load in (BigDouble[])[hero.CargoSize, .. Enumerable.Repeat<BigDouble>(1, loadsSinceFull)])
        {
            using (game.App.UserDataService.Root.BeginTransactionScope()) hero.Data.Cargo.Value = load;
            // Each load has to be sold by the command, one by one, since it is the sales that are
            // counted. Writing the cargo alone would leave no trace of them.
            World.Default.Execute(new SaleCargoHeroCommand(hero.Guid, ConstructionModel.HomeKey));
        }

        World.Default.Execute(new QuestReworkTrackCommand("Quest_5", Track: true));
        TestInterface.Turn(5);
        var purchase = game.Get<NextPurchase>();
        // Load costs 100 and the goal 150. From 110 and 160 too little would be left, but 260
        // leaves 160. Four small loads since the full one keep the mark, and the fifth takes it
        // away.
        Assert.Equal((150, best), (purchase.PriceOfGoal("Money"), purchase.FindAt("upgrades")));
    }], content: "", beginning: new Beginning().After("Quest_2").With("upgrades", 5).With("black_market", 1).With("burrow", 1).Owning(owned, "Money").With(static data => data.Currencies.Lookup["Money"].BestHunt.Value = 60));

    /// <summary>All that raises the pay stands side by side, and each price says what it makes of it. Gems are asked for, as wherever they are spent.</summary>
    [Fact]
    public void The_row_of_pay_compares_all_kinds_of_money() => WholeGame.Play([static game =>
    {
        OpenMenu();
        var upgrades = game.Get<UpgradesModel>();
        foreach (var row in (string[])["Coin_Pay", "Caviar_On_Top", "Power_Coins"]) Assert.NotNull(ScreenLayers.Find(Said(row)));
        // Kept before the purchase, because the text is worked out from the next level and would
        // be another one afterwards.
        var gain = Said("Power_Coins");
        TestInterface.Tap(gain);
        TestInterface.Turn(60);
        // The first tap buys nothing and only opens the question. Its text is looked up with plain
        // spaces in place of the non-breaking ones that the gain holds, or it would not be found.
        Assert.Equal((0, true), (upgrades.Get("Power_Coins").Lvl, ScreenLayers.Find($"All animals pay\n{gain.Replace('\u00A0', ' ')}") is not null));
        TestInterface.Tap("Yes");
        TestInterface.Turn(60);
        // The answer buys one level, and the 40 Gems are used up to the last.
        Assert.Equal((1, 0), (upgrades.Get("Power_Coins").Lvl, game.Get<CurrenciesModel>().Get(CurrencyKeys.HardCurrency).Amount));

        string Said(string row) => GainTexts.DescribePay(upgrades.Get(row).PlayerChange!.Value);
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")).With(static data => data.Currencies.Lookup[CurrencyKeys.HardCurrency].Amount.Value = 40));

    /// <summary>What the crabs earn while he is away is no advice for somebody who plays. He hears of it only if he can't even pay for health.</summary>
    [Theory]
    [InlineData(3, null)]
    [InlineData(14, "bot_shop")]
    public void The_upgrades_lead_to_the_crabs_only_if_they_sell_nothing_themselves(int health, string? better) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        using (game.App.UserDataService.Root.BeginTransactionScope()) (game.Data.Currencies.Lookup["Money"].Amount.Value, game.Data.Currencies.Lookup["Caviar"].Amount.Value) = (35_000, 0);
        TestInterface.Turn(5);
        // With health at level 3 its next level can be paid from 35,000, so the nest has something
        // to sell and names no other place. At level 14 it is too dear, and only then is the hut
        // of the crabs named.
        Assert.Equal(better, game.Get<NextPurchase>().FindBetterThan("upgrades")?.Construction);
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")).WithUpgrade("Catching_Speed", 14).WithUpgrade("HP", health).WithUpgrade("Coin_Pay", 3).WithUpgrade("Move_Speed", 4).WithUpgrade("Catching_Radius", 2));

    /// <summary>The price beside it is one that he can pay.</summary>
    [Fact]
    public void A_tap_on_a_price_that_is_too_high_keeps_none_from_the_next_one() => WholeGame.Play([static game =>
    {
        OpenMenu();
        // 200 Caviar, of which he has 150. This tap is refused, and the refusal must not block or
        // cover the price beside it, which is tapped a third of a second later.
        TestInterface.Tap("200");
        TestInterface.Turn(20);
        TestInterface.Tap("25.0K");
        TestInterface.Turn(20);
        Assert.Equal(1, game.Get<UpgradesModel>().Get("Coin_Pay").Lvl);
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")).Owning(60_000, "Money").Owning(150, "Caviar"));

    /// <summary>Health brings him no Coins. Whoever has closed the list without it is told again what does.</summary>
    [Theory]
    [InlineData("Underroot", "Wake up at home")]
    [InlineData("Lagoon", "Wake up at the raft")]
    [InlineData("Lagoon", "Buy health")]
    public void Who_was_told_to_buy_health_finds_it_marked(string kept, string wake) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        NavigatorRoutes.PushPlayerRespawnMenuAndWait(game.App.FlowContext.RootNavigator, static () => { }).Forget();
        TestInterface.Await(string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize("PLAYER_DEAD_ADVICE"), GainTexts.Describe(game.Get<NextPurchase>().Health!.PlayerChange!.Value)));
        TestInterface.Tap(wake);
        // The button for health opens the list by itself, so its mark is simply awaited. After
        // waking up he has to open the list on his own, and must find the same mark there.
        if (wake == "Buy health") TestInterface.Await("This helps");
        else OpenMenu();
        Assert.InRange(Distance("This helps"), -100, 0);
        Assert.Null(ScreenLayers.Find("Best next")); // it would be another one on the next page
        // Leaves the list without having bought health. This ends the advice, so the list that is
        // opened next has to judge by pay again.
        game.App.Navigator!.Back();
        OpenMenu();
        // The mark has to exist, as Distance throws without it, but it must stand at another row.
        // Health may not be called the best.
        Assert.NotInRange(Distance("Best next"), -100, 0);

        static float Distance(string mark) => ScreenLayers.Find(mark)!.Value.MidY - ScreenLayers.Find("Health")!.Value.MidY;
    }], content: "", beginning: new Beginning(KeptGame.Read(kept)).Owning(50_000, "Money").Owning(5000, "Caviar").Owning(5000, "Pearl"));

    /// <summary>Crumblers pay far more than Mites.</summary>
    [Fact]
    public void Nobody_is_told_to_pay_for_prey_that_he_has_never_caught() => OwnThread.Run(static () =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning().With("cocoon", 3).With("cave_market", 2).WithUpgrade("Cave_Mites", 1).Owning(50_000, "CaveMoney").With(static data => Catch(data, "mite")).Save());
        // 50,000 pays for either row, and Crumblers would bring far more. They lose only because
        // he has never caught one.
        Assert.Equal("Cave_Mites", place.App.Get<NextPurchase>().FindAt("cave_market"));
        place.App.Write(static data =>
        {
            Catch(data, "crumbler");
            // Besides the first Crumbler, a level of Mites has to be written. The mark stays on a
            // row until that is bought, so without this step it might not move.
            data.Upgrades.Lookup["Cave_Mites"].Lvl.Value++;
        });
        Assert.Equal("Cave_Crumblers", place.App.Get<NextPurchase>().FindAt("cave_market"));
    });

    /// <summary>He is in Underroot, and has all that its market asks for.</summary>
    [Theory]
    [InlineData(1_000_000, true)]
    [InlineData(0, false)]
    public void The_upgrades_lead_to_a_building_of_his_land_that_sells_something_better(int glowdust, bool isBetter) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        TestInterface.CollectAll();
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<CurrenciesModel>().Get("CaveMoney").Data.Amount.Value = glowdust;
        OpenMenu();
        // The comparison is false also when null or another building comes back, so the case
        // without Glowdust only demands that the market isn't named.
        Assert.Equal(isBetter, game.Get<NextPurchase>().FindBetterThan("upgrades")?.Construction == "cave_market");
        if (!isBetter) return;
        Assert.Null(ScreenLayers.Find("Best next"));
        Assert.Null(ScreenLayers.Find("Several")); // it would spend here what is better spent there
        TestInterface.Tap("Better");
        TestInterface.Turn(60);
        // As with the carousel, the tap closes the list and leaves him with the guidance to the
        // place he asked for.
        Assert.Equal((1, "cave_market"), (game.App.Navigator!.Count, game.Get<GuidanceModel>().Asked?.Building));
    }], content: "", beginning: new Beginning(KeptGame.Read("Evening 7")));

    [Fact]
    public void The_marked_row_pays_back_soonest_of_all_and_says_when() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        OpenMenu();
        var (gains, home) = (game.Get<Gains>(), game.Get<UpgradesModel>().GetUpgradesByConstruction("upgrades"));
        // Takes the shortest time among the rows that he can buy now without Gems. Min passes over
        // rows that have no such time, and if none had one, Value would throw.
        var soonest = home.FindAll(static row => row is { IsForSale: true, IsHardUpgrade: false }).Min(gains.MinutesToPayBack)!.Value;
        // The time is worked out in minutes and written from seconds, with at least one minute:
        // 0.4 becomes 60 seconds, and 2.5 becomes 150. The line has to stand at most 100 below the
        // mark, and so belongs to the same row.
        Assert.InRange(ScreenLayers.Find($"Pays back in {StepWording.TimeOf(Math.Max(soonest, 1) * 60)}")!.Value.MidY - ScreenLayers.Find("Best next")!.Value.MidY, 0, 100);
    }], content: "", beginning: new Beginning(KeptGame.Read("Minute 40")).WithUpgrade("Capacity", 8).With(static data => data.Currencies.Lookup["Money"].BestHunt.Value = 100_000));

    /// <summary>With a card, a perk and two levels he always gets double pay. Another level would cost 62 Gems and bring nothing.</summary>
    [Theory]
    [InlineData(4, UpgradeAvailabilityType.Available)]
    [InlineData(5, UpgradeAvailabilityType.AtMaxLvl)]
    public void Nobody_sells_a_chance_beyond_always(int levelsOfCard, UpgradeAvailabilityType type) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning().With("upgrades", 6).With("medal_shop", 1).Owning(100, CurrencyKeys.HardCurrency).WithUpgrade("Lucky_Catches", 2).WithUpgrade("Perk_Luck_Epic", 1).WithUpgrade("Card_Luck", levelsOfCard).Save());
        // Two levels, the perk and five levels of the card already reach 100%, so the upgrade
        // counts as finished, although its own levels may not be used up. With four levels of the
        // card a little is still missing, and it remains for sale.
        Assert.Equal(type, place.App.Get<UpgradesModel>().Get("Lucky_Catches").UpgradeAvailability.Type);
    });

    /// <summary>Mites cost 350, and what the nest sells about 100.</summary>
    [Theory]
    [InlineData("cave_market", "CaveMoney", 100, false)]
    [InlineData("cave_market", "CaveMoney", 100_000, true)]
    [InlineData("upgrades", "Money", 1, false)]
    [InlineData("upgrades", "Money", 100, true)]
    public void Only_what_soon_pays_back_is_marked(string building, string currency, int earnedInMinute, bool isMarked) => OwnThread.Run(() =>
    {
        // 400 is enough for Mites at 350 and for what the nest sells at about 100. So where the
        // mark is missing, it is what he earns that decides and not what he owns.
        using var place = new PlayedPlace(savedGame: new Beginning().With("cocoon", 3).With("cave_market", 1).Owning(400, currency).With(data =>
        {
            // Mites have to be caught once, else the market would have nothing to mark whatever he
            // earns.
            Catch(data, "mite");
            (data.Currencies.Lookup[currency].BestHunt.Value, data.Currencies.Lookup[currency].HuntSeconds.Value) = (earnedInMinute, 600);
        }).Save());
        Assert.Equal(isMarked, place.App.Get<NextPurchase>().FindAt(building) is not null);
    });

    /// <summary>All cost the same. The first one makes him catch faster.</summary>
    [Fact]
    public void The_laboratory_marks_what_to_research_next() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        World.Default.InitiateFlowOfTap(new OpenConstructionFlow("laboratory")).Forget();
        TestInterface.Turn(60);
        Assert.Equal("Firm_Grip", game.Get<NextPurchase>().FindAt("laboratory"));
        // Here the mark is expected below the name, by at most 200, and not above it as in the
        // lists of the nest.
        Assert.InRange(ScreenLayers.Find("Best next")!.Value.MidY - ScreenLayers.Find("Catch research")!.Value.MidY, 0, 200);
    }], content: "", beginning: new Beginning().With("laboratory", 4).Owning(100, "CaveBlackElixir"));

    /// <summary>He saves 25 Coins for the market, and the nest's next level costs 14.</summary>
    [Theory]
    [InlineData(14, true)]
    [InlineData(39, false)]
    public void Nothing_calls_him_to_what_keeps_him_from_his_goal(int owned, bool isLater) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        World.Default.Execute(new QuestReworkTrackCommand("Quest_1", Track: true));
        var nest = game.Get<ConstructionsModel>().Get("upgrades");
        RoundWalk.Stand(World.Default.FindBeside(nest));
        TestInterface.Turn(240);
        // With 14 he could pay the nest, but nothing would be left of the 25 that he saves. With
        // 39 exactly 25 remain, and the nest may call him.
        Assert.Equal(isLater, !World.Default.System<ConstructionUpgradesNotifierSystem>().HasUpgrade("upgrades"));
        var purchase = game.Get<NextPurchase>();
        // The market is the goal itself, so paying for it never counts as keeping him from it,
        // whatever he owns.
        Assert.Equal((isLater, false), (purchase.KeepsFromGoal("upgrades", PriceOf("upgrades")), purchase.KeepsFromGoal("black_market", PriceOf("black_market"))));

        Dictionary<string, BigDouble> PriceOf(string building) => game.Get<UpgradeConstructionsModel>().Get(building).UpgradePrices;
    }], content: "", beginning: new Beginning().With("upgrades", 2).Owning(owned, "Money"));

    /// <summary>The line asks for a level of health, which costs 60. Load costs 100: it would keep him from that. Double pay costs Gems, and would be a second mark.</summary>
    [Fact]
    public void Health_that_is_his_goal_says_so_and_is_never_called_the_best() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        World.Default.Execute(new QuestReworkTrackCommand("Quest_4", Track: true));
        OpenMenu();
        // Without Coins the mark shows what he is after and praises nothing. The double pay, for
        // which he does have the Gems, must not bring a second mark.
        Assert.Equal((true, null), (ScreenLayers.Find("Your goal") is not null, ScreenLayers.Find("Best next")));
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Lookup["Money"].Amount.Value = 120;
        TestInterface.Turn(60);
        // 120 pays for health at 60, and load at 100 would leave only 20. FindAt now gives health,
        // but the page still calls it his goal and not the best, as it earns him nothing.
        Assert.Equal((true, null, "HP"), (ScreenLayers.Find("Your goal") is not null, ScreenLayers.Find("Best next"), game.Get<NextPurchase>().FindAt("upgrades")));
    }], content: "", beginning: new Beginning().After("Quest_2").With("upgrades", 5).With("black_market", 1).With("burrow", 1).Owning(50, "Caviar").Owning(100, CurrencyKeys.HardCurrency));

    /// <summary>Oven and tray begin anew with each batch.</summary>
    [Theory]
    [InlineData(0, null)]
    [InlineData(3, "Cookie_Grip")]
    public void The_bakery_marks_only_what_lasts(int cookies, string? best) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning().With("bakery", 1).Owning(1000, "CaveCookieBase").Owning(cookies, "CaveCookieGold").Save());
        // Without gold cookies only the oven and the tray could be paid, and those are lost with
        // the batch. So there is no mark, although he has 1000 of the other currency. With 3 the
        // lasting one is marked.
        Assert.Equal(best, place.App.Get<NextPurchase>().FindAt("bakery"));
    });

    /// <summary>It costs less than larger baskets, and brings more.</summary>
    [Fact]
    public void The_first_crab_that_hunts_is_the_best_that_the_hut_sells() => OwnThread.Run(static () =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning().With("bot_shop", 1).Owning(5000, "Money").Save());
        Assert.Equal("Bot_Catchers", place.App.Get<NextPurchase>().FindAt("bot_shop"));
    });

    /// <summary>Whatever he can pay. His load is at its last level.</summary>
    [Fact]
    public void Each_row_has_its_place_and_what_is_finished_comes_last() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        // The first purse pays for little and the second for everything. The list is closed and
        // opened anew for each, so an order that depends on what can be paid would show.
        foreach (var money in (int[])[2000, 10_000_000])
        {
            using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Lookup["Money"].Amount.Value = money;
            World.Default.InitiateFlowOfTap(new OpenUpgradesFlow()).Forget();
            TestInterface.Turn(60);
            string[] names = ["Catch speed", "Health", "Basket"];
            // Sorts the names by their height on the screen and expects them unchanged. The basket
            // is at its last level and has to come at the end.
            Assert.Equal(names, names.OrderBy(static name => ScreenLayers.Find(name)!.Value.MidY));
            game.App.Navigator!.Back();
            TestInterface.Turn(60);
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).WithUpgrade("Capacity", 8).WithUpgrade("Catching_Speed", 10).Owning(100, "Caviar"));

    /// <summary>That is the price without his purse and the 3 Coins in his load, which both stand above. The endless one costs what it costs, whatever the others need.</summary>
    [Fact]
    public void Each_row_has_its_price_and_what_is_missing() => WholeGame.Play([static game =>
    {
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<HeroesModel>().LocationPlayer.Data.Currencies["Money"] = 3;
        OpenMenu();
        Assert.NotNull(ScreenLayers.Find("<sprite name=cargo>+3"));
        // Load costs 100, less the 63 in the purse and the 3 that he carries, which makes 34.
        Assert.NotNull(ScreenLayers.Find("34 to go")); // 100 for load
        Assert.NotNull(ScreenLayers.Find("200"));
        // The endless row costs 200 Caviar, and he has 5. No Coins and no load are counted against
        // this price.
        Assert.NotNull(ScreenLayers.Find("195 to go"));
    }], content: "", beginning: new Beginning().With("upgrades", 5).With("burrow", 3).Owning(63, "Money").Owning(5, "Caviar"));

    /// <summary>Whatever else he owns.</summary>
    [Fact]
    public void The_first_page_sells_all_for_Coins() => WholeGame.Play([static game =>
    {
        OpenMenu();
        Assert.NotNull(ScreenLayers.Find("Catch speed"));
        // Looks at the unlocked rows alone. Single demands that a price consists of one currency,
        // and its key has to be Coins, though he owns plenty of Caviar and Gems.
        Assert.All(game.Get<UpgradesModel>().GetUpgradesByConstruction("upgrades").Where(static row => row.IsUnlocked), static row => Assert.Equal(CurrencyKeys.Money, Assert.Single(row.Price).Key));
    }], content: "", beginning: new Beginning().With("upgrades", 5).With("burrow", 2).Owning(100, "Money").Owning(500, "Caviar").Owning(100, CurrencyKeys.HardCurrency));

    /// <summary>Selling them wouldn't do.</summary>
    [Fact]
    public void Who_carries_the_Coins_reads_what_else_is_missing() => WholeGame.Play([static game =>
    {
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<HeroesModel>().LocationPlayer.Data.Currencies["Money"] = 60;
        // A button by itself on a page, with a price in two currencies. What he carries covers the
        // 60 Coins, so the hint to sell his load would be true for these but would not get him the
        // thing.
        game.App.FlowContext.RootNavigator.Push(new PageRoute(new RouteSettings("test"), static _ => new CostButtonWidget(new Dictionary<string, BigDouble> { ["Money"] = 60, ["Caviar"] = 3 }, "test")));
        TestInterface.Turn(2);
        // Of 3 Caviar he has 1, so 2 are named as missing.
        Assert.NotNull(ScreenLayers.Find("2<sprite name=Caviar> to go"));
    }], content: "", beginning: new Beginning().With("upgrades", 5).With("burrow", 1).Owning(1, "Caviar"));

    [Fact]
    public void Load_says_how_much_he_can_carry_also_if_a_crab_does_it() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        // From here on a crab carries the load home. The row must go on speaking of the hero's own
        // room and not of the crab's.
        World.Default.Execute(new CreateConfiguredBotCommand("crab", "bot_deliver"));
        OpenMenu();
        var (hero, row) = (game.Get<HeroesModel>().LocationPlayer, game.Get<UpgradesModel>().Get("Capacity"));
        Assert.NotNull(ScreenLayers.Find($"{hero.CargoSize}"));
        // The size after the next level is the one now and what a level adds, so both numbers of
        // the row can be checked against the models.
        Assert.NotNull(ScreenLayers.Find($"{hero.CargoSize + row.UpgradeDeltaValue}"));
    }], content: "", beginning: new Beginning().With("upgrades", 6).Owning(50, "Money").WithUpgrade("Capacity", 2));

    /// <summary>After one level of speed nothing else can be paid.</summary>
    [Fact]
    public void A_purchase_moves_no_row() => WholeGame.Play([static game =>
    {
        OpenMenu();
        var before = ScreenLayers.Find("Catch speed");
        // If the row were missing both times, the comparison of two nulls would pass. This makes
        // sure that it was there.
        Assert.NotNull(before);
        TestInterface.Tap("3.00K");
        TestInterface.Turn(60);
        // The whole rectangle is compared, not only its height. The purchase leaves 20 Coins of
        // 3020, so every other row changes from payable to too dear, and still none may move.
        Assert.Equal((1, before), (game.Get<UpgradesModel>().Get("Move_Speed").Lvl, ScreenLayers.Find("Catch speed")));
    }], content: "", beginning: new Beginning().With("upgrades", 3).With("burrow", 4).Owning(3020, "Money").Owning(100, "Caviar"));

    [Fact]
    public void Nothing_moves_when_caviar_runs_out() => WholeGame.Play([static game =>
    {
        OpenMenu();
        var before = ScreenLayers.Find("Catch speed");
        Assert.NotNull(before);
        // Empties the Caviar while the list is open. Whatever was offered for it becomes unpayable
        // at that moment, which must not push the other rows about.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Lookup["Caviar"].Amount.Value = 0;
        TestInterface.Turn(60);
        Assert.Equal(before, ScreenLayers.Find("Catch speed"));
    }], content: "", beginning: new Beginning().With("upgrades", 3).Owning(100_000, "Money").Owning(100_000, "Caviar"));

    /// <summary>Each level costs more than the one before. Nobody reads that while he taps.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Quick_taps_and_a_held_button_stop_before_a_steep_price_and_a_new_tap_is_asked(bool isHeld) => WholeGame.Play([game =>
    {
        var (upgrade, money) = (game.Get<UpgradesModel>().Get("Move_Speed"), game.Get<CurrenciesModel>().Get("Money"));
        OpenMenu();
        var button = ScreenLayers.Find("3.00K")!.Value;
        var place = new Vector2(button.MidX, button.MidY);
        for (var tap = 0; tap < 20; tap++)
        {
            Input.PointerDown(0, place);
            // Held, the button is down for 300 frames, which is five seconds, and then the loop
            // ends. Otherwise there are twenty taps, each 6 frames down and 6 up.
            TestInterface.Turn(isHeld ? 300 : 6);
            Input.PointerUp(0, place);
            TestInterface.Turn(6);
            if (isHeld) break;
        }

        var level = upgrade.Lvl;
        Assert.InRange(level, 2, 10);
        // The buying has stopped at a price that he could still pay, but which would take at least
        // three quarters of what he has left. It has not simply run out of Coins.
        Assert.InRange(upgrade.UpgradePrices["Money"].ToDoubleUnsafe(), money.Amount.ToDoubleUnsafe() * 0.75, money.Amount.ToDoubleUnsafe());
        // After a pause of a second the first tap is answered with a question, and the second one
        // buys. Together they must give one level and not two.
        for (var tap = 0; tap < 2; tap++) // the first one is asked
        {
            TestInterface.Turn(60);
            Input.PointerDown(0, place);
            TestInterface.Turn(6);
            Input.PointerUp(0, place);
            TestInterface.Turn(6);
        }

        Assert.Equal(level + 1, upgrade.Lvl);
    }], content: "", beginning: new Beginning().With("upgrades", 3).With("burrow", 4).Owning(33_000, "Money").Owning(5000, "Caviar"));

    /// <summary>The basket stands above the others, and has one level left.</summary>
    [Fact]
    public void Whoever_has_bought_the_last_level_finds_each_row_where_it_was() => WholeGame.Play([static game =>
    {
        OpenMenu();
        var before = ScreenLayers.Find("Health");
        Assert.NotNull(before);
        // Bought by a command, so no tap or held finger can influence where things stand. The
        // basket is then at its last level.
        World.Default.Execute(new UpgradeCommand("Capacity", "", false));
        game.App.Navigator!.Back();
        OpenMenu();
        // A row that is finished would belong at the end, which would move Health up. For somebody
        // who has just bought it the places must stay as they were, also when the list opens
        // again.
        Assert.Equal((UpgradeAvailabilityType.AtMaxLvl, before), (game.Get<UpgradesModel>().Get("Capacity").UpgradeAvailability.Type, ScreenLayers.Find("Health")));
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).WithUpgrade("Capacity", 7).Owning(10_000_000, "Money").Owning(10_000, "Caviar"));

    [Fact]
    public void Whoever_buys_tentacles_is_celebrated_once_the_page_is_closed() => WholeGame.Play([static game =>
    {
        var told = new List<object>();
        // Collects what the message carries, for as long as the game lives. It has to listen
        // before the purchase, or an early message would be missed and the check for none would
        // pass wrongly.
        World.Default.Events<UINotificationMessageEventData>().Subscribe(game.Lifetime, messages =>
        {
            foreach (var message in messages)
                if (message.messageKey == UiConstants.Messages.MORE_TENTACLES) told.AddRange(message.messageArgs);
        });
        // Taken before the booster, which adds tentacles for a while. The number in the message
        // must build on this one.
        var before = game.Get<HeroesModel>().LocationPlayer.RodsCount.ToFloatUnsafe();
        World.Default.Execute(new ActivateTimedLimitedBoosterCommand(game.Get<TimedLimitedBoostersModel>().Get("Quest_Cargo")));
        Assert.True(game.Get<HeroesModel>().LocationPlayer.RodsCount > before); // for three minutes, so the page doesn't count them
        OpenMenu();
        // Tells the page of a purchase, and the command below then carries it out. No tap is
        // needed, and the event names no cost.
        World.Default.PublishNextFrame(new SpendCurrenciesOnUpgradeEvent("upgrades", "Catching_Tentacles", new Dictionary<string, BigDouble>()));
        World.Default.Execute(new UpgradeCommand("Catching_Tentacles", "upgrades", false));
        TestInterface.Turn(30);
        // Half a second after the purchase the list is still open, and nothing may be celebrated
        // behind it.
        Assert.Empty(told);
        game.App.Navigator!.Top.Close();
        TestInterface.Turn(60);
        // One message with one number, the lasting tentacles and the 2 new ones. A second message
        // would make the list longer, and the booster would make the number larger.
        Assert.Equal([before + 2], told);
    }], content: "", beginning: new Beginning().With("upgrades", 6).Owning(100_000, "Money"));

    /// <summary>So the last level, and not the first. However many he has and however few it costs, he is asked whether he wants it.</summary>
    [Theory]
    [InlineData(2, "62", 5000, true)]
    [InlineData(0, "10", 30, false)]
    public void What_costs_the_Gems_of_some_evenings_is_celebrated_once_the_page_is_closed(int level, string price, int gems, bool isDear) => WholeGame.Play([game =>
    {
        var told = new List<object>();
        World.Default.Events<UINotificationMessageEventData>().Subscribe(game.Lifetime, messages =>
        {
            foreach (var message in messages)
                if (message.messageKey == UiConstants.Messages.DEAR_UPGRADE) told.AddRange(message.messageArgs);
        });
        OpenMenu();
        TestInterface.Tap(price);
        TestInterface.Turn(60);
        // The price has been tapped, but neither level nor Gems have changed. That holds for the
        // cheap level, too, and however many Gems he has.
        Assert.Equal((level, gems), (game.Get<UpgradesModel>().Get("Lucky_Catches").Lvl, game.Get<CurrenciesModel>().Get(CurrencyKeys.HardCurrency).Amount));
        TestInterface.Tap("Yes");
        TestInterface.Turn(90);
        // The level is bought and the question gone, which leaves the list above the first page.
        // Nothing is told yet, since the list is still open.
        Assert.Equal((level + 1, 2, 0), (game.Get<UpgradesModel>().Get("Lucky_Catches").Lvl, game.App.Navigator!.Count, told.Count));
        game.App.Navigator!.Top.Close();
        TestInterface.Turn(60);
        // For 62 Gems the message brings the name and the new level, 2 and one more. For 10 there
        // is none.
        Assert.Equal(isDear ? ["Double pay chance", 3] : [], told);
    }], content: "", beginning: new Beginning().With("upgrades", 6).Owning(gems, CurrencyKeys.HardCurrency).WithUpgrade("Lucky_Catches", level));

    /// <summary>With the burrow's fourth level the nest sells speed and reach.</summary>
    [Fact]
    public void A_new_row_waits_for_the_next_page_and_moves_none_that_was_there() => WholeGame.Play([static game =>
    {
        OpenMenu();
        var before = Places();
        // All four places have to be there at first, as nulls would be equal to nulls in the
        // comparisons below.
        Assert.DoesNotContain(null, before);
        // Unlocks speed and reach while the list is open. A new row that came in at once would
        // push others away under his finger.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Constructions.Get("burrow").Lvl.Value = 4;
        TestInterface.Turn(60);
        Assert.Null(ScreenLayers.Find("Speed"));
        Assert.Equal(before, Places());
        game.App.Navigator!.Back();
        OpenMenu();
        Assert.NotNull(ScreenLayers.Find("Speed"));
        // The new rows are there on the next page, and even so the four old ones stand where they
        // stood. So new rows have to find their place without moving these.
        Assert.Equal(before, Places());

        static SkiaSharp.SKRect?[] Places() => [ScreenLayers.Find("Double pay chance"), ScreenLayers.Find("Basket"), ScreenLayers.Find("Catch speed"), ScreenLayers.Find("Health")];
    }], content: "", beginning: new Beginning().With("upgrades", 6).With("burrow", 3).Owning(100, "Money"));

    /// <summary>The first crab that catches brings claws and nets for sale.</summary>
    [Fact]
    public void What_a_crab_brings_for_sale_waits_for_the_next_page() => WholeGame.Play([static game =>
    {
        // The crab's introduction comes as pages of its own. They have to be tapped away first, or
        // they would lie over the list.
        TestInterface.TakeFirstCrab();
        Open();
        // The price of a row below the one to be bought serves as a measure, because it would move
        // if new rows came in above it.
        var before = PriceBelow();
        Assert.NotNull(before);
        TestInterface.Tap("1.00K");
        TestInterface.Turn(60);
        Assert.Equal(1, game.Get<UpgradesModel>().Get("Bot_Catchers").Lvl);
        Assert.Equal(before, PriceBelow());
        game.App.Navigator!.Back();
        Open();
        // After closing and opening the list, what the crab has brought is for sale.
        Assert.NotNull(ScreenLayers.Find("Quick claws"));

        static void Open()
        {
            TestInterface.Turn(60);
            World.Default.InitiateFlowOfTap(new OpenConstructionFlow("bot_shop")).Forget();
            TestInterface.Turn(60);
        }

        static SkiaSharp.SKRect? PriceBelow() => ScreenLayers.Find("270");
    }], content: "", beginning: new Beginning().With("bot_shop", 1).Owning(5000, "Money"));

    /// <summary>For him there is one more button, below the rows.</summary>
    [Fact]
    public void Whoever_has_become_rich_finds_each_row_where_it_was() => WholeGame.Play([static game =>
    {
        OpenMenu();
        // Without Pearls the button for several levels isn't there, and the place of Speed is read
        // in that state.
        var (before, button) = (ScreenLayers.Find("Speed"), ScreenLayers.Find("Several"));
        game.App.Navigator!.Back();
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Lookup["Pearl"].Amount.Value = 90_000;
        OpenMenu();
        Assert.NotNull(before);
        // The button has come with the riches, and Speed is still at its place. Checking both
        // makes sure that the page really has changed.
        Assert.Equal((before, true, false), (ScreenLayers.Find("Speed"), button is null, ScreenLayers.Find("Several") is null));
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")).Owning(0, "Pearl"));

    [Fact]
    public void A_key_to_walk_closes_the_menu_once_it_has_been_seen() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        World.Default.InitiateFlowOfTap(new OpenUpgradesFlow()).Forget();
        // A third of a second after the flow was started. A key pressed now was meant for walking,
        // and must not close a list that he hasn't looked at.
        TestInterface.Turn(20);
        Press();
        Assert.Equal("upgrades_menu", game.App.Navigator!.Top.Name);
        // Another second, after which the same key is understood as the wish to leave.
        TestInterface.Turn(60);
        Press();
        Assert.Equal(1, game.App.Navigator.Count);

        static void Press()
        {
            Input.KeyDown(KeyCode.D);
            TestInterface.Turn(2);
            Input.KeyUp(KeyCode.D);
            TestInterface.Turn(2);
        }
    }], content: "", beginning: new Beginning().With("upgrades", 3));

    /// <summary>He pays two levels with nearly all his Coins. What is marked then stands far below, but his finger is already on the next row.</summary>
    [Fact]
    public void No_list_moves_after_a_purchase() => WholeGame.Play([static game =>
    {
        OpenMenu();
        var place = ScreenLayers.Find("Health")!.Value;
        Assert.Equal("Catching_Speed", game.Get<NextPurchase>().FindAt("upgrades"));
        TestInterface.Tap("Several");
        // Sets the purse to what is left after two levels, so the test doesn't depend on their
        // exact prices. 600 no longer pays for speed.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Lookup["Money"].Amount.Value = 600;
        TestInterface.Turn(2);
        // The mark has moved at once to a row paid in Caviar, far below. The list might scroll to
        // it now, and that is what must not happen.
        Assert.Equal("Caviar_On_Top", game.Get<NextPurchase>().FindAt("upgrades"));
        TestInterface.Turn(58); // meanwhile his load is sold
        Assert.Equal(place.Top, ScreenLayers.Find("Health")?.Top);
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")).WithUpgrade("Catching_Speed", 5).WithUpgrade("HP", 5).Owning(11_500, "Money").Owning(476, "Caviar").Owning(0, "SnowFlake"));

    /// <summary>He grows for 19,000. Crumblers cost 3,000 and bring three times as much as Bugs, which cost 1,600.</summary>
    [Theory]
    [InlineData(2_000, "Cave_Glowbugs")]
    [InlineData(3_490, null)]
    public void Nothing_is_marked_because_something_much_better_has_to_wait_for_his_goal(int glowdust, string? best) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        TestInterface.CollectAll();
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<CurrenciesModel>().Get("CaveMoney").Data.Amount.Value = glowdust;
        World.Default.Execute(new QuestReworkTrackCommand("Quest_Rocket_4_1", Track: true));
        TestInterface.Turn(5);
        // With 2,000 Crumblers can't be paid, and Bugs at 1,600 get the mark. With 3,490 Crumblers
        // could be, but have to wait for the 19,000 of his goal. Bugs are not marked in their
        // stead, as he would spend on the lesser thing.
        Assert.Equal(best, game.Get<NextPurchase>().FindAt("cave_market"));
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 4).With("cave_market", 2).WithUpgrade("Cave_Mites", 2).WithUpgrade("Cave_Glowbugs", 1).With(static data =>
    {
        // All kinds are caught, so that none of the rows drops out for prey that he doesn't know.
        Catch(data, "mite");
        Catch(data, "glowbug");
        Catch(data, "big_glowbug");
        Catch(data, "crumbler");
    }));

    /// <summary>To him the prices are nothing, and Crumblers bring a little more than Bugs.</summary>
    [Fact]
    public void The_mark_changes_between_rows_that_are_about_as_good() => OwnThread.Run(static () =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning().With("cocoon", 4).With("cave_market", 2).WithUpgrade("Cave_Mites", 1).WithUpgrade("Cave_Crumblers", 1).WithUpgrade("Cave_Glowbugs", 1).Owning(10_000_000, "CaveMoney")
            .With(static data =>
            {
                Catch(data, "crumbler");
                Catch(data, "big_glowbug");
            }).Save());
        var bought = new List<string>();
        for (var i = 0; i < 4; i++)
        {
            // Asks for the mark and buys just that row, four times. With 10 million the prices
            // play no part, so what decides is how much each next level brings.
            bought.Add(place.App.Get<NextPurchase>().FindAt("cave_market")!);
            place.App.Execute(new UpgradeCommand(bought[^1], "", false));
        }

        Assert.Equal(["Cave_Crumblers", "Cave_Glowbugs"], bought[..2].Order());
        // The first two purchases are one of each row, and the next two repeat them in the same
        // order. A mark that stuck to one row would give the same key again and again.
        Assert.Equal(bought[..2], bought[2..]);
    });

    /// <summary>Who has earned many is asked again after each handful, until he can't pay two levels more. What costs next to nothing goes with the first tap.</summary>
    [Theory]
    [InlineData(60_000, true)]
    [InlineData(20, false)]
    public void A_tap_buys_a_handful_of_levels_that_cost_little(int owned, bool isOffered) => WholeGame.Play([game =>
    {
        var upgrades = game.Get<UpgradesModel>();
        var before = Levels();
        OpenMenu();
        // 60,000 pays for many levels. With 20 the button stays away, and there is nothing more to
        // test.
        Assert.Equal(isOffered, ScreenLayers.Find("Several") is not null);
        if (!isOffered) return;
        var best = upgrades.Get(game.Get<NextPurchase>().FindAt("upgrades")!);
        var level = best.Lvl;
        // Only 20 frames lie between these two taps. They must both buy, unlike the ones where the
        // price has risen steeply.
        for (var tap = 0; tap < 2; tap++) // each counts, as the next ones cost little more
        {
            TestInterface.Tap("Several");
            TestInterface.Turn(20);
        }

        Assert.True(Levels() >= before + 4);
        TestInterface.Turn(100);
        // Goes on until two levels together can't be paid any more. The 100 frames at the end of
        // each round leave time to read the new price.
        while (ScreenLayers.Find("Several") is not null)
        {
            var had = Levels();
            TestInterface.Tap("Several");
            TestInterface.Turn(20);
            var bought = Levels();
            // A tap on this button has to bring at least two levels, and the row that was marked
            // at the start must have been among those bought so far.
            Assert.True(bought - had >= 2 && best.Lvl > level);
            TestInterface.Turn(100);
            Assert.DoesNotContain(upgrades.MainUpgrades, IsOutgrown);
        }

        Assert.True(Levels() >= before + 8);

        int Levels() => upgrades.MainUpgrades.Sum(static upgrade => upgrade.Lvl);

        // Names a row that should have gone with the handful: for sale, not for Gems, with more
        // than one level, and with each price below a fiftieth of the purse. With 60,000 Coins
        // that is anything under 1,200.
        bool IsOutgrown(UpgradeModel upgrade) => upgrade is { IsUnlocked: true, IsHardUpgrade: false, WaitsForOthers: false, MaxLvlOnTier: > 1, UpgradeAvailability.Type: UpgradeAvailabilityType.Available }
            && upgrade.UpgradePrices.All(price => price.Value * 50 < game.Get<CurrenciesModel>().Get(price.Key).Amount);
    }], content: "", beginning: new Beginning().With("upgrades", 3).Owning(owned, "Money").Owning(isOffered ? 5000 : 0, "Caviar"));

    /// <summary>For Caviar there would be cheap levels, too, but he saves that up for something else.</summary>
    [Fact]
    public void Several_levels_cost_one_kind_of_money_and_the_next_tap_goes_on_with_them() => WholeGame.Play([static game =>
    {
        var (upgrades, caviar) = (game.Get<UpgradesModel>(), game.Get<CurrenciesModel>().Get("Caviar"));
        OpenMenu();
        var (owned, best) = (caviar.Amount, game.Get<NextPurchase>().FindAt("upgrades"));
        var first = Buy();
        // The marked row belongs to the first handful, else the button would pass by what the page
        // itself calls the best.
        Assert.Contains(best, first);
        // The second handful may hold only rows that were in the first, though not necessarily all
        // of them.
        Assert.Subset(first, Buy());
        // He has 50,000 Caviar and there are cheap levels for it, but the button has spent Coins
        // alone.
        Assert.Equal(owned, caviar.Amount);

        // Compares the levels of all rows before and after a tap and returns the keys of those
        // that rose. A tap that buys nothing fails here, so an empty set can't pass as a subset.
        HashSet<string?> Buy()
        {
            var before = upgrades.MainUpgrades.ToDictionary(static row => row.Key, static row => row.Lvl);
            TestInterface.Tap("Several");
            TestInterface.Turn(100);
            var bought = upgrades.MainUpgrades.Where(row => row.Lvl > before[row.Key]).Select(static row => row.Key).ToHashSet<string?>();
            Assert.NotEmpty(bought);
            return bought;
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")).Owning(300_000, "Money").Owning(50_000, "Caviar"));

    /// <summary>Catch speed costs 114 million, and Health 124. Neither takes Caviar any more, of which he has none. Without Glowdust nothing elsewhere is better.</summary>
    [Theory]
    [InlineData(150, false)]
    [InlineData(300, true)]
    public void Where_two_levels_can_be_paid_together_there_is_a_button_for_them(int millions, bool isThere) => WholeGame.Play([game =>
    {
        TestInterface.Turn(200); // he is greeted first
        // Whatever could pay for something else is set to 0. Glowdust is among it, since a better
        // purchase elsewhere would take the button away.
        using (game.App.UserDataService.Root.BeginTransactionScope())
            (game.Data.Currencies.Lookup["Money"].Amount.Value, game.Data.Currencies.Lookup["SnowFlake"].Amount.Value, game.Data.Currencies.Lookup["Caviar"].Amount.Value, game.Data.Currencies.Lookup["CaveMoney"].Amount.Value) = (millions * 1_000_000, 0, 0, 0);
        OpenMenu();
        // Speed and health together cost 238 million. 150 pays for either one but not for both,
        // and 300 pays for both.
        Assert.Equal(isThere, ScreenLayers.Find("Several") is not null);
    }], content: "", beginning: new Beginning(KeptGame.Read("Evening 7")).WithUpgrade("Catching_Tentacles", 6).WithUpgrade("Horn", 7));

    /// <summary>The first handful leaves him Coins for two levels more.</summary>
    [Fact]
    public void The_button_for_several_levels_is_still_there_when_the_page_opens_again() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(200); // he is greeted first
        Open();
        TestInterface.Tap("Several");
        TestInterface.Turn(60);
        // The number in the caption is the count of levels on offer, so the same text also shows
        // that the reopened page offers as many as before.
        Assert.NotNull(ScreenLayers.Find("Or these 2 at once"));
        game.App.Navigator!.Back();
        Open();
        Assert.NotNull(ScreenLayers.Find("Or these 2 at once"));

        void Open()
        {
            // Written before each opening and not once, as Glowdust may come in between.
            using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Lookup["CaveMoney"].Amount.Value = 0; // else something elsewhere is better
            OpenMenu();
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Evening 7")).Owning(906_000_000, "Money"));

    /// <summary>Who buys handful after handful looks at what he gets, and not for the button.</summary>
    [Theory]
    [InlineData("Frostcap", "", 300_000)]
    [InlineData("Frostcap", "bot_shop", 15_000_000)]
    [InlineData("Lagoon", "raft", 300_000)]
    public void The_button_for_several_levels_stays_under_the_thumb(string kept, string building, int coins) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        if (building.Length == 0) World.Default.InitiateFlowOfTap(new OpenUpgradesFlow()).Forget();
        else World.Default.InitiateFlowOfTap(new OpenConstructionFlow(building)).Forget();
        TestInterface.Turn(60);
        // The first place is the measure for all later ones. If the button were missing, the loop
        // would not run, and the count of taps below would fail.
        var (place, taps, gems) = (ScreenLayers.Find("Several"), 0, game.Get<CurrenciesModel>().Get(CurrencyKeys.HardCurrency));
        var owned = gems.Amount;
        for (; ScreenLayers.Find("Several") is { } now; taps++)
        {
            // Compared before each tap. A button that moved by a single point after a handful
            // would slip from under his thumb.
            Assert.Equal(place, now);
            TestInterface.Tap("Several");
            TestInterface.Turn(100);
        }

        // At least two taps, so the place has been compared at least once after a purchase.
        Assert.True(taps > 1);
        Assert.Equal(owned, gems.Amount); // those he spends one by one
    }], content: "", beginning: new Beginning(KeptGame.Read(kept)).Owning(5000, CurrencyKeys.HardCurrency).Owning(coins, "Money").Owning(5000, "Caviar").Owning(100_000, "Pearl"));

    /// <summary>The first level of Speed costs 3,000, and the second 7,500.</summary>
    [Theory]
    [InlineData(20_000, false)]
    [InlineData(11_200, true)]
    public void A_price_that_has_risen_to_nearly_all_that_one_has_is_asked_for_once(int owned, bool isAsked) => WholeGame.Play([game =>
    {
        var speed = game.Get<UpgradesModel>().Get("Move_Speed");
        OpenMenu();
        TestInterface.Tap("3.00K");
        TestInterface.Turn(200);
        // The first price is one that he has had time to read, so nothing is asked, whatever he
        // owns.
        Assert.Null(ScreenLayers.Find("Tap again!"));
        TestInterface.Tap("7.50K");
        TestInterface.Turn(60);
        // From 20,000 the first level leaves 17,000, of which 7,500 is less than half, and the tap
        // buys. From 11,200 it leaves 8,200, of which 7,500 is nearly all, so the level stays at 1
        // and he is asked.
        Assert.Equal((isAsked ? 1 : 2, isAsked), (speed.Lvl, ScreenLayers.Find("Tap again!") is not null));
        if (isAsked) TestInterface.Tap("7.50K");
        TestInterface.Turn(2);
        Assert.Equal(2, speed.Lvl);
    }], content: "", beginning: new Beginning().With("upgrades", 3).With("burrow", 4).Owning(owned, "Money").Owning(100, "Caviar"));

    /// <summary>Neither the second tap of two is asked anything, nor whoever had to save up for the second level: he has read its price.</summary>
    [Fact]
    public void Only_a_price_that_may_surprise_asks() => WholeGame.Play([static game =>
    {
        var (speed, coins) = (game.Get<UpgradesModel>().Get("Move_Speed"), game.Get<CurrenciesModel>().Get("Money"));
        OpenMenu();
        TestInterface.Tap("3.00K");
        // A fifth of a second. The finger still means the first price, so the tap on the new one
        // is passed over in silence.
        TestInterface.Turn(12);
        TestInterface.Tap("7.50K");
        TestInterface.Turn(60);
        // Neither bought nor asked. The purse is the one that led to a question in the test
        // before, where he had waited.
        Assert.Equal((1, true), (speed.Lvl, ScreenLayers.Find("Tap again!") is null));
        // First 500 too few for the 7,500, then enough. As he had to wait for it he knows the
        // price, so a single tap has to buy although it takes nearly all of the 8,000.
        Own(7000);
        Own(8000);
        TestInterface.Tap("7.50K");
        TestInterface.Turn(2);
        Assert.Equal(2, speed.Lvl);

        void Own(int amount)
        {
            using (game.App.UserDataService.Root.BeginTransactionScope()) coins.Data.Amount.Value = amount;
            TestInterface.Turn(60);
        }
    }], content: "", beginning: new Beginning().With("upgrades", 3).With("burrow", 4).Owning(11_200, "Money").Owning(100, "Caviar"));

    /// <summary>The first horn and the better one are two upgrades, but one thing for the player.</summary>
    [Fact]
    public void One_row_sells_both_horns() => WholeGame.Play([static _ =>
    {
        OpenMenu();
        var first = ScreenLayers.Find("15.0K");
        World.Default.Execute(new UpgradeCommand("First_Horn", "", false));
        TestInterface.Turn(60);
        Assert.NotNull(first);
        // The first price is gone, and that of the better horn stands at the same height. So it
        // has taken over the row and is not a new one beneath it.
        Assert.Equal((null, first.Value.MidY), (ScreenLayers.Find("15.0K"), ScreenLayers.Find("60.0K")?.MidY));
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).Owning(90_000, "Money"));

    /// <summary>Over the Clams it is said what is missing, and a tap leads there. Each touch says it again.</summary>
    [Fact]
    public void Who_stands_among_Clams_without_a_horn_is_led_to_it() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        World.Default.Filter.With<PlayerHeroMarker>().Build().TryFirst(out var player);
        // Puts him among the Clams by a request on his entity, which is carried out in the frames
        // that follow.
        player.Set(new TeleportRequestComponent { teleportKey = "", targetPoint = game.Get<UnitZonesModel>().Get("clams").Pos });
        TestInterface.Await(LocalizationService.Localize(UiConstants.Messages.UNITS_ARMORED));
        TestInterface.Tap("You need the Bubble horn");
        TestInterface.Turn(90);
        // The price of the first horn shows that the tap on the sign has opened the list that
        // sells it.
        Assert.NotNull(ScreenLayers.Find("15.0K"));
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).KnowingSteps().With(static data => data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true));

    /// <summary>Whoever opens them himself finds each button where it always is, also if he was told to buy a horn. Only a tap on what has told him so shows that row, and no other one has a mark.</summary>
    [Theory]
    [InlineData(23_000, "First_Horn", "This helps")]
    [InlineData(3_000, "Catching_Speed", "Your goal")]
    public void The_upgrades_open_at_their_top_unless_one_row_was_asked_for(int coins, string best, string mark) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        World.Default.Filter.With<PlayerHeroMarker>().Build().TryFirst(out var player);
        player.Set(new TeleportRequestComponent { teleportKey = "", targetPoint = game.Get<UnitZonesModel>().Get("clams").Pos });
        TestInterface.Await(LocalizationService.Localize(UiConstants.Messages.UNITS_ARMORED));
        // Written only now, after he has been told of the horn, because the case is about his
        // purse when the list opens. 23,000 pays for the horn at 15,000, and 3,000 doesn't.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Lookup["Money"].Amount.Value = coins;
        World.Default.OpenUpgrades(UpgradesMenuWidget.Horn);
        TestInterface.Turn(60);
        // The list has moved down to the horn, so its top row is out of sight. With too few Coins
        // NextPurchase names speed, but the list still shows the row that was asked for.
        Assert.Equal((best, true, false), (game.Get<NextPurchase>().FindAt("upgrades"), IsSeen("15.0K"), IsSeen("Double pay chance")));
        Assert.InRange(ScreenLayers.Find(mark)!.Value.MidY - ScreenLayers.Find("15.0K")!.Value.MidY, -100, 0);
        Assert.Null(ScreenLayers.Find("Best next"));
        game.App.Navigator!.Back();
        OpenMenu();
        // Opened by himself, the same list starts at its top again. The wish for the horn must not
        // outlive the page that it was meant for.
        Assert.Equal((false, true), (IsSeen("15.0K"), IsSeen("Double pay chance")));

        // Seen means below the heading and within the upper 80% of the screen. Find gives a place
        // also for rows that are scrolled away, so being found is not enough.
        static bool IsSeen(string text) => ScreenLayers.Find(text)!.Value.MidY is var place && place > ScreenLayers.Find("Upgrades")!.Value.Bottom && place < ScreenLayers.Size.Y * 0.8f;
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).KnowingSteps().With(static data => data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true));

    /// <summary>After the first level the coins don't suffice, and a video's button stands where the finger is.</summary>
    [Fact]
    public void Who_buys_quickly_starts_no_video() => WholeGame.Play([static game =>
    {
        OpenMenu();
        Assert.Null(ScreenLayers.Find("Video"));
        // Spends 100 of the 105 Coins, so the next level can't be paid, and the video is offered
        // in place of the price.
        World.Default.Execute(new UpgradeCommand("Capacity", "", false));
        TestInterface.Turn(5);
        // The first tap comes a few frames after the purchase and must not count, so the level is
        // still 1. The second comes a second later and is meant, and the level becomes 2.
        foreach (var level in new[] { 1, 2 })
        {
            TestInterface.Tap("Video");
            TestInterface.Turn(60);
            Assert.Equal(level, game.Get<UpgradesModel>().Get("Capacity").Lvl);
        }
    }], content: "", beginning: new Beginning().With("upgrades", 5).Owning(105, "Money").With(static data => data.Properties.SetBool(AdGameProperties.NoRewarded.Name, true)));

    /// <summary>One level of load is paid with coins. For the next one they don't suffice.</summary>
    [Fact]
    public void A_video_pays_for_a_level_if_it_is_watched_to_its_end() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        var load = game.Get<UpgradesModel>().Get("Capacity");
        World.Default.InitiateFlowOfTap(new OpenUpgradesFlow()).Forget();
        TestInterface.Turn(30);
        World.Default.Execute(new UpgradeCommand(load.Key, "", false));
        foreach (var isWatched in new[] { false, true })
        {
            // The property decides how the video ends: it pays with true and gives nothing with
            // false. The case without pay comes first, since the level could not go back.
            using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Properties.SetBool(AdGameProperties.NoRewarded.Name, isWatched);
            TestInterface.Turn(60);
            TestInterface.Tap("Video");
            TestInterface.Turn(60);
            // In both rounds the 5 Coins stay as they are. A broken-off video gives no level, and
            // a watched one gives it for nothing.
            Assert.Equal((isWatched ? 2 : 1, 5), (load.Lvl, game.Get<CurrenciesModel>().Get("Money").Amount));
        }

        game.App.Navigator!.Back();
        Assert.Equal(DateTime.MinValue, load.Data.TimeAtUpgrade.Value);
        TestInterface.Turn(60);
        // Whatever the video had held up is released again. If it weren't, nothing could be opened
        // after the list is closed.
        Assert.True(game.App.IsFlowExecutionAllowed());
    }], content: "", beginning: new Beginning().With("upgrades", 5).Owning(105, "Money"));

    /// <summary>Whoever has seen that it is free doesn't pay for it when he taps the same place again. Nor does the finger that still means the video when that is used up.</summary>
    [Fact]
    public void A_video_that_was_offered_waits_for_whoever_comes_back_with_the_price() => WholeGame.Play([static game =>
    {
        OpenMenu();
        var (load, coins) = (game.Get<UpgradesModel>().Get("Capacity"), game.Get<CurrenciesModel>().Get("Money"));
        World.Default.Execute(new UpgradeCommand(load.Key, "", false));
        TestInterface.Turn(60);
        var place = ScreenLayers.Find("Video")!.Value;
        game.App.Navigator!.Back();
        TestInterface.Turn(60);
        // Now he could pay for the level himself. The video that he has seen must still be offered
        // at the same place, or his tap there would cost him Coins.
        using (game.App.UserDataService.Root.BeginTransactionScope()) coins.Data.Amount.Value = 5000;
        OpenMenu();
        Assert.Equal(place, ScreenLayers.Find("Video"));
        // Two presses at the same point, each held for 30 frames and followed by 20. The first
        // takes the free level. The second finds a price there and must buy nothing, which the
        // untouched 5000 show.
        foreach (var _ in (int[])[1, 2])
        {
            Input.PointerDown(0, new(place.MidX, place.MidY));
            TestInterface.Turn();
            Input.PointerUp(0, new(place.MidX, place.MidY));
            TestInterface.Turn(20);
        }

        Assert.Equal((2, 5000), (load.Lvl, coins.Amount));
    }], content: "", beginning: new Beginning().With("upgrades", 5).Owning(105, "Money").With(static data => data.Properties.SetBool(AdGameProperties.NoRewarded.Name, true)));

    /// <summary>The video is an extra: its price stands beside it, and can be paid as soon as it is there. Nor does it come where he has just bought the level before.</summary>
    [Fact]
    public void Whoever_has_the_price_can_pay_it_although_a_video_is_offered() => WholeGame.Play([static game =>
    {
        OpenMenu();
        var (load, coins) = (game.Get<UpgradesModel>().Get("Capacity"), game.Get<CurrenciesModel>().Get("Money"));
        var bought = ScreenLayers.Find("100")!.Value;
        TestInterface.Tap("100");
        TestInterface.Turn(60);
        // The video has come up beside the place where he has just paid, and not on it. A quick
        // second tap therefore can't start it.
        Assert.False(ScreenLayers.Find("Video")!.Value.IntersectsWith(bought));
        using (game.App.UserDataService.Root.BeginTransactionScope()) coins.Data.Amount.Value = 100_000;
        TestInterface.Turn(60);
        var price = load.UpgradePrices["Money"];
        var (video, coin) = (ScreenLayers.Find("Video")!.Value, ScreenLayers.Find(BigString.ToString(price))!.Value);
        // Both offers stand side by side now, and neither covers the other, so a tap on one can't
        // mean the other.
        Assert.False(coin.IntersectsWith(video), $"The price {coin} lies on the video {video}");
        TestInterface.Tap(BigString.ToString(price));
        TestInterface.Turn(20);
        // The level was paid with Coins at exactly its price. Had the tap reached the video, the
        // purse would still hold 100,000.
        Assert.Equal((2, 100_000 - price), (load.Lvl, coins.Amount));
    }], content: "", beginning: new Beginning().With("upgrades", 5).Owning(105, "Money"));

    /// <summary>
    /// Makes a kind of prey count as known and often caught, by which its rows can be judged and
    /// marked. GetOrCreate is needed, as a game that never met it may have no entry. Numbers
    /// already there are overwritten.
    /// </summary>
    static void Catch(GameData data, string prey)
    {
        var kind = data.Units.Lookup.GetOrCreate(prey, out _);
        (kind.CaughtOnce.Value, kind.CaughtCount.Value) = (true, 50);
    }

    /// <summary>
    /// Opens the list of the nest as a tap would. The second before it lets earlier pages and
    /// greetings settle, and the second after it lets the list come in. The flow is not awaited, so
    /// without those frames nothing could be found on the screen.
    /// </summary>
    static void OpenMenu()
    {
        TestInterface.Turn(60);
        World.Default.InitiateFlowOfTap(new OpenUpgradesFlow()).Forget();
        TestInterface.Turn(60);
    }
}
