/*
 * Checks when a hero's load is sold, which building takes it and how the payment is shown. Most
 * tests go through Play, which writes the hero's place and load into the data before the scene is
 * entered, hands the place to the test and at the end demands an empty log. A sale needs time to
 * pass, by frames with Turn or by seconds with Wait, so the results are read only after one of
 * them. The later tests bring their own saved games and give the hero his catches by command
 * instead.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>The home of the glade stands at (-30, 34) and buys within 24, the mill at (44, 46) within 20.</summary>
public class SaleTests
{
    /// <summary>
    /// Keeps the data of a coin, so that a test can get from the widgets of the context back to
    /// what they show.
    /// </summary>
    sealed record CoinWidget(DelayedCurrencyUiDynamicData Coin) : Widget;

    static readonly Vector3 home = new(-30, 0, 34), mill = new(44, 0, 46);

    /// <summary>
    /// In these cases up to 20 coins of 50 fly, and what is left over is in one more: 1025 is 20 ×
    /// 50 and 25, while 5000 leaves 4000 for the last. An amount below 50 is a single coin.
    /// </summary>
    [Theory]
    [InlineData(30, "30")]
    [InlineData(1000, "20x50")]
    [InlineData(1025, "20x50 25")]
    [InlineData(5000, "20x50 4000")]
    public void Sold_amounts_fly_as_coins_and_end_exact(int amount, string coins) => Play(home + new Vector3(20, 0, 0), [("Money", amount)], place =>
    {
        var flying = Coins(place);
        var money = place.App.Get<CurrenciesModel>().Get("Money");
        place.Turn(3);
        Assert.Equal(coins, string.Join(' ', from coin in flying()
                                             group coin by coin.Currency.Amount into same
                                             select same.Count() > 1 ? $"{same.Count()}x{same.Key}" : $"{same.Key}"));
        // The whole amount is owned at once, while the delayed one stays at 0 until coins are
        // played.
        Assert.Equal((amount, 0), (money.Amount, money.AmountWithDelayedVisualization));

        flying()[0].IsPlayed = true;
        place.Turn();
        // Only the first coin counts so far: 50 of the 1025, but all of the 30.
        Assert.Equal(amount > 50 ? 50 : amount, money.AmountWithDelayedVisualization);
        place.Wait(5.1); // nobody plays the others
        Assert.Empty(flying());
        // Coins whose time ran out pay in as well, so the delayed amount still ends at the exact
        // sum.
        Assert.Equal(amount, money.AmountWithDelayedVisualization);
        Assert.Equal(["Sell"], place.Heard);
    });

    [Fact]
    public void What_a_second_of_hunting_brings_is_a_single_coin_too() => Play(home + new Vector3(20, 0, 0), [], place =>
    {
        var flying = Coins(place);
        // Gps has to be set before there is anything to sell, so Play gets no load and the 1000
        // are written afterwards. With Gps left as it was, the same 1000 fly as 20 coins of 50.
        place.App.Get<CurrenciesModel>().Get("Money").Gps = 100_000;
        place.App.Write(static data => data.Heroes.HeroByGuid["player"].Currencies["Money"] = 1000);
        place.Turn(3);
        Assert.Equal(1000, Assert.Single(flying()).Currency.Amount);
    });

    [Fact]
    public void Beyond_all_numbers_it_is_a_single_coin() => Play(home + new Vector3(20, 0, 0), [("Money", BigDouble.Parse("1e60"))], place =>
    {
        var flying = Coins(place);
        place.Turn(3);
        // Split like 5000, this would be 21 coins.
        Assert.Single(flying());
    });

    /// <summary>
    /// The ring ends at 24. To the east his arms add a little over 7, as the limit lies between
    /// 31.1 and 31.3. With prey at hand it falls to between 27.5 and 27.7, which is still outside
    /// the ring.
    /// </summary>
    [Theory]
    [InlineData(31.1f, 0, true)] // his arms are there
    [InlineData(31.3f, 0, false)]
    [InlineData(0, 38, true)] // a hedge may be in the way
    [InlineData(0, 39, false)]
    [InlineData(0, -35.5f, true)] // from there it is seen in the ring
    [InlineData(0, -36.5f, false)]
    [InlineData(27.5f, 0, true, true)] // right outside its ring
    [InlineData(27.7f, 0, false, true)] // who hunts there has to walk
    public void A_house_buys_as_far_as_arms_reach_unless_there_is_prey(float east, float north, bool sells, bool hasPrey = false) => Play(home + new Vector3(east, 0, north), [("Money", 10)], place =>
    {
        if (hasPrey) PutPrey(place, home + new Vector3(east + 10, 0, north));
        place.Turn(3);
        Assert.Equal(sells ? 10 : 0, place.App.Get<CurrenciesModel>().Get("Money").Amount);
    });

    /// <summary>As at the launch pad, beside which those land who bring Tickets.</summary>
    [Fact]
    public void What_only_one_building_takes_is_handed_over_there_also_beside_prey() => Play(mill + new Vector3(-23, 0, 0), [("Shell", 3)], place =>
    {
        // He stands 3 outside the mill's ring of 20, with the prey 10 beyond him, and the Shells
        // are taken nevertheless.
        PutPrey(place, mill + new Vector3(-33, 0, 0));
        place.Turn(3);
        Assert.Equal(3, place.App.Get<CurrenciesModel>().Get("Shell").Amount);
    });

    /// <summary>He runs from one animal to the next, and has caught the last within reach.</summary>
    [Fact]
    public void A_hunt_beside_a_house_isnt_sold_between_two_catches() => Play(home + new Vector3(28, 0, 0), [], place =>
    {
        place.Turn(3);
        var (money, player) = (place.App.Get<CurrenciesModel>().Get("Money"), place.App.Get<HeroesModel>().LocationPlayer.entity);
        // The marker alone makes him a hunter, even without a rod out. It has to be there before
        // the money is written: at 28 he is within reach of the home, which would otherwise buy at
        // once.
        player.Set(new HeroIsFishingMarker { activeRods = [] });
        place.App.Write(static data => data.Heroes.HeroByGuid["player"].Currencies["Money"] = 10);
        place.Turn();
        player.Remove<HeroIsFishingMarker>();
        // The pause after a catch ends between 1.5 and 2.5 seconds: at first nothing is sold, and
        // one second later all 10 are.
        place.Wait(1.5);
        Assert.Equal(0, money.Amount);
        place.Wait(1);
        Assert.Equal(10, money.Amount);
    });

    /// <summary>What is sold again soon is in the next sum.</summary>
    [Fact]
    public void Over_the_building_stands_what_it_has_paid() => Play(home + new Vector3(20, 0, 0), [("Money", 30), ("Shell", 3)], place =>
    {
        var widgets = place.App.Get<UiDynamicContext>().Get(Lifetime.Eternal, static (SaleSumUiDynamicData sum) => new SaleSumWorldWidget(sum));
        place.Turn(4);
        // The home doesn't take Shell, so the sum names Money only.
        Assert.Equal(["Money 30"], Said());

        for (var i = 0; i < 2; i++)
        {
            place.App.Write(static data => data.Heroes.HeroByGuid["player"].Currencies["Money"] = 1200);
            place.Turn(4);
        }

        // Two sales of 1200 don't bring two widgets. One stands there before the wait, and after
        // it the last one shows both together as 2400, without the 30 from before.
        Assert.Single(Said());
        place.Wait(1.6);
        Assert.Equal("Money 2400", Said()[^1]);

        // Reads the widgets anew at each call. The cast holds because the factory above makes only
        // this type.
        string[] Said() => [.. widgets.Value.Select(static widget => string.Join(' ', ((SaleSumWorldWidget)widget).Data.Sums.Select(static sum => $"{sum.Currency} {sum.Amount}")))];
    });

    [Fact]
    public void Each_building_takes_what_is_its_own() => Play(mill + new Vector3(-15, 0, 0), [("Money", 10), ("Shell", 3)], place =>
    {
        place.Turn(3);
        var (currencies, hero) = (place.App.Get<CurrenciesModel>(), place.App.Get<HeroesModel>().LocationPlayer);
        Assert.Equal((0, 3), (currencies.Get("Money").Amount, currencies.Get("Shell").Amount));
        // The Shells are gone but Money is left, so the cargo stays at the 5 that Play wrote.
        Assert.Equal(["Money"], hero.CurrentCurrencies.Keys);
        Assert.Equal(5, hero.CurrentCargo); // only the home takes the whole load
        Assert.Equal(hero.Health, hero.CurrentHealth);
    });

    [Fact]
    public void Elsewhere_the_load_goes_with_the_last_currency() => Play(mill + new Vector3(-15, 0, 0), [("Shell", 3)], place =>
    {
        // Shell was the only currency he had, so the 5 of cargo go with it. Beside unsold Money
        // they would stay.
        place.Turn(4);
        Assert.Equal(0, place.App.Get<HeroesModel>().LocationPlayer.CurrentCargo);
    });

    /// <summary>
    /// His arms reach a little over 31 here, so healing ends about where buying does.
    /// </summary>
    [Theory]
    [InlineData(31, true)]
    [InlineData(32, false)]
    public void Home_heals_without_a_load_too(float distance, bool heals) => Play(home + new Vector3(distance, 0, 0), [], place =>
    {
        var hero = place.App.Get<HeroesModel>().LocationPlayer;
        hero.CurrentHealth = 1;
        place.Turn(3);
        Assert.Equal(heals ? hero.Health : 1, hero.CurrentHealth);
    });

    /// <summary>
    /// Puts an animal into the world by hand, with full health and no rods on it. The entity comes
    /// first, because its own component and its state machine refer to it.
    /// </summary>
    static void PutPrey(PlayedPlace place, Vector3 position)
    {
        var (unit, model) = (place.World.CreateEntity(), place.App.Get<UnitsModel>().Get("hopper"));
        unit.Set(new UnitComponent { selfEntity = unit, model = model, spawnerKey = "meadow", stateMachine = new StateMachine(unit), currentHealth = model.MaxHealth, targetedRods = [] });
        unit.Set(new PositionComponent { position = position });
    }

    /// <summary>
    /// Call it before the frames that sell, as the tests do, and call its result again after each
    /// change: that makes a new array of the coins whose widgets are there at that moment.
    /// </summary>
    static Func<DelayedCurrencyUiDynamicData[]> Coins(PlayedPlace place)
    {
        var widgets = place.App.Get<UiDynamicContext>().Get(Lifetime.Eternal, (DelayedCurrencyUiDynamicData coin) => new CoinWidget(coin));
        return () => [.. widgets.Value.Select(widget => ((CoinWidget)widget).Coin)];
    }

    /// <summary>
    /// Runs a test in a glade of its own and on its own thread. The place is disposed at the end,
    /// also when the test fails.
    /// </summary>
    static void Play(Vector3 position, (string Currency, BigDouble Amount)[] cargo, Action<PlayedPlace> test) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("glade");
        place.App.Write(data =>
        {
            // The cargo is 5 whatever currencies are given, even with none. All of this has to be
            // written before Enter, so that the scene begins with the hero at his place.
            var hero = data.Heroes.HeroByGuid["player"];
            (hero.Position.Value, hero.Health.Value, hero.Cargo.Value) = (position, 40, 5);
            foreach (var (currency, amount) in cargo) hero.Currencies[currency] = amount;
        });
        // Listening begins before the scene is entered, so a message from entering it fails the
        // test just like a later one.
        using var log = new LogCapture();
        place.Enter("scenes/Glade");
        test(place);
        Assert.Empty(log.Messages);
    });

    [Fact]
    public void The_market_raises_what_a_catch_brings_but_parts_of_a_coin_are_never_paid() => WholeGame.Play([static game =>
    {
        var hero = game.Get<HeroesModel>().LocationPlayer;
        foreach (var unit in (string[])["lucky", "scamp"]) game.App.FlowContext.Execute(new PutCargoToHeroCommand(hero.Guid, unit, default, null));
        Assert.Equal((3, 1), (hero.Carried(CurrencyKeys.HardCurrency), hero.Carried("Caviar"))); // Gems stay as rare as they are; 1.18³ would be 1.64
        // Six catches are worth 10.5 without the market and 17.25 with it. Were each cut to whole
        // coins, about 2.9 would become 2 and the sum 12. So the parts add up, and only the total
        // is rounded down.
        for (var i = 0; i < 6; i++) game.App.FlowContext.Execute(new PutCargoToHeroCommand(hero.Guid, "hopper", default, null));
        Assert.Equal(17, hero.Carried(CurrencyKeys.Money)); // 6 × 1.75 × 1.18³ would be 17.25: with a market Hoppers themselves pay more, too
    }], content: "", beginning: new Beginning().With("black_market", 3));

    /// <summary>A hedge, a wall or the house itself stops whoever comes home. There he is rid of his load, also if he stops a little earlier.</summary>
    [Theory]
    [InlineData("Main", "upgrades", "hopper", true)]
    [InlineData("Main", "upgrades", "scamp", false)] // it pays Caviar: who sees Coins and gets none feels cheated
    [InlineData("Main", "winter_base", "flurry", true)]
    [InlineData("Main", "cocoon", "mite", true)]
    [InlineData("Lagoon", "raft", "guppy", true)]
    public void Homes_buy_on_all_sides_and_throw_up_what_they_pay(string location, string home, string unit, bool throws) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning().BehindEastGate().With(home, 1).Save());
        place.App.Write(data => data.CurrentLocation.Value = location);
        place.Enter($"scenes/{location}");
        place.Turn(60);
        var (hero, building) = (place.App.Get<HeroesModel>().LocationPlayer, place.App.Get<ConstructionsModel>().Get(home));
        // The hero is teleported and doesn't walk in, so the zone that holds the building is
        // written here.
        place.App.Write(data => data.CurrentLocationZone.Value = CoreConstants.LocationZones.At(building.Pos));
        var unsold = new List<string>();
        for (var side = 0; side < 8; side++)
        {
            var (sin, cos) = MathF.SinCos(side * MathF.PI / 4);
            // Goes outward from the middle in steps of 0.25 to the first ground there is, then a
            // third of the reach farther. With a reach of 9 he would stand 3 away from that edge.
            var (way, distance, reach) = (new Vector3(sin, 0, cos), 0.25f, place.World.ReachOf(building));
            while (!place.World.Ground.Nearest(building.Pos + way * distance, 0.25f, out _)) distance += 0.25f;
            distance += reach / 3;
            place.System<TeleportSystem>().TeleportHero("", hero.Guid, building.Pos + way * distance, ref hero.entity);
            place.Turn(10);
            // He gets the catch only after ten frames at this spot, so it has to be sold from here
            // and not from the side before.
            place.App.App.FlowContext.Execute(new PutCargoToHeroCommand(hero.Guid, unit, default, null));
            place.Turn(10);
            // Sides that fail are gathered, so that one run names all the angles at which he keeps
            // his load.
            if (hero.CurrentCargo > 0) unsold.Add($"{side * 45}° {distance} of {reach}, at {hero.Position - building.Pos}");
        }

        Assert.True(unsold.Count == 0, string.Join('\n', unsold));
        // Read while the coins of the last sale may still be in the air, so a longer wait in the
        // loop could change the result.
        Assert.Equal(throws, Scenes.GetAll<SalePlace>().Exists(static sale => sale.coins!.IsPlaying));
    });

    /// <summary>With a full load the line leads there, so its card opens some steps earlier.</summary>
    [Fact]
    public void Where_the_card_of_a_home_is_open_it_buys_and_takes_quests() => WholeGame.Play([static game =>
    {
        var (hero, home) = (game.Get<HeroesModel>().LocationPlayer, game.Get<ConstructionsModel>().Get("winter_base"));
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind(home.Key, out var building));
        // First he stands 60 off to the side. There a full load stays full for 60 frames, which
        // shows that the sale below comes from the second spot.
        RoundWalk.Stand(home.Pos + new Vector3(-31, 0, 60));
        TestInterface.Turn(60);
        while (!hero.IsFull) game.App.FlowContext.Execute(new PutCargoToHeroCommand(hero.Guid, "flurry", default, null));
        TestInterface.Turn(60);
        Assert.True(hero.IsFull);
        RoundWalk.Stand(home.Pos + new Vector3(-31, 0, 0));
        TestInterface.Turn(60);
        // His arms don't reach the building from here, so what sells the load is the open card.
        Assert.False(ConstructionUnitSaleSystem.IsWithinArms(building, hero.Position));
        Assert.Equal((true, 0), (building.Has<OpenSignMarker>(), hero.CurrentCargo));
        Assert.True(QuestGuide.IsWhereItIsHandedIn(new(StepKind.HandIn, "Quest_Rocket_3_1", home.Key) { Place = StepFinder.PlaceOf(home) }));
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")).Owning(10, "RocketPart_3"));

    /// <summary>He catches Guppies from beside the raft while its card is open. Until they were gone its button was grey with all of the price.</summary>
    [Theory]
    [InlineData(0, true)]
    [InlineData(1, false)]
    public void Beside_prey_a_home_takes_what_pays_for_the_card_that_is_open_there(int missing, bool sells) => WholeGame.Play([game =>
    {
        var (hero, raft, pearls) = (game.Get<HeroesModel>().LocationPlayer, game.Get<ConstructionsModel>().Get("raft"), game.Get<CurrenciesModel>().Get("Pearl"));
        // With catching disabled, the Pearls he carries are just those written below, although he
        // stands beside prey.
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true));
        RoundWalk.Stand(raft.Pos - 28 * Vector3.UnitX);
        TestInterface.Turn(60);
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind(raft.Key, out var building));
        World.Default.System<ConstructionUiDynamicDataSystem>().Call(building, hero.Position);
        // Marked as hunting he would keep his load, so a sale now is due to the open card.
        hero.entity.Set(new HeroIsFishingMarker { activeRods = [] });
        TestInterface.Turn(2);
        Assert.True(building.Has<OpenSignMarker>());
        var price = game.Get<UpgradeConstructionsModel>().Get(raft.Key).WholePrices[pearls.Key];
        // At a price of 50 he would carry 50 and hand over all of them. With one missing he would
        // carry 49 and keep them, since they don't pay for the card.
        using (game.App.UserDataService.Root.BeginTransactionScope()) hero.Data.Currencies[pearls.Key] = price - missing;
        TestInterface.Turn(5);
        Assert.Equal(sells ? price : 0, pearls.Amount);
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")));
}
