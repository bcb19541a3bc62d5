namespace Grellix.Game.Tests;

/// <summary>The star shower as it is played: where Twinkles fall, what its pages offer, and how it ends.</summary>
public class StarShowerTests
{
    const string Shower = "Event_Shower";

    [Fact]
    public void Seven_Twinkles_are_always_where_somebody_can_get_them() => WholeGame.Play(
    [
        static game =>
        {
            for (var i = 0; i < 12; i++) // whatever chance chooses
            {
                World.Default.Execute(new FinishEventCommand(Shower));
                Begin(game);
                Check(game);
            }

            Assert.Equal(0, Spawn(game).GetSpawnPoint("bubbles")!.assignedSlots); // nobody has bought it

            Write(game, static data => data.UnitZones.Lookup.GetOrCreate("bubbles", out _).IsUnlocked.Value = true);
            Write(game, static data => data.Constructions.Lookup.GetOrCreate("upgrades", out _).Lvl.Value = 3); // which closes the thicket
            Check(game, least: 6); // where two lie no single one falls
            Assert.Equal(0, Spawn(game).GetSpawnPoint("thicket")!.assignedSlots);
            Write(game, static data => data.Constructions.Lookup.GetOrCreate("upgrades", out _).Lvl.Value = 12);

            Check(game);
            World.Default.Execute(new FinishEventCommand(Shower));
            TestInterface.Turn(2);
            Assert.Equal((0, 0), (Carriers.Count, Spawn(game).SlotsInWorld));
        },
    ], content: "", beginning: new Beginning().With("upgrades", 12).With("spring", 5));

    [Fact]
    public void A_caught_Twinkle_comes_home_with_the_load_and_another_one_falls_later() => WholeGame.Play(
    [
        static game =>
        {
            Begin(game);
            Check(game);
            var (hero, spawn) = (game.Get<HeroesModel>().LocationPlayer, Spawn(game));
            hero.Boosts.RegisterAdditiveValue(Lifetime.Eternal, HeroParameter.CatchingSpeed, 10000, BoostInfos.Initial);
            hero.Boosts.RegisterAdditiveValue(Lifetime.Eternal, HeroParameter.CatchingRadius, 200, BoostInfos.Initial);
            var before = spawn.SlotsInWorld;
            for (var i = 0; i < 60 && spawn.SlotsInWorld == before; i++) TestInterface.Turn(30);
            TestInterface.Turn(120);
            var caught = before - spawn.SlotsInWorld;
            Assert.True(caught > 0, "Nothing was caught");
            Assert.Equal(caught, hero.CurrentCurrencies.GetValueOrDefault("Event_MeteorShower").RoundToIntUnsafe());

            hero.Boosts.RegisterAdditiveValue(Lifetime.Eternal, HeroParameter.CatchingRadius, -1000, BoostInfos.Initial);
            Clock.UtcNow = Clock.UtcNow.AddSeconds(361);
            Check(game);
        },
    ], content: "", beginning: new Beginning().BehindEastGate().With("upgrades", 12).With("spring", 5));

    [Fact]
    public void Who_has_just_built_the_snow_base_is_paid_in_Snowflakes() => WholeGame.Play(
    [
        static game =>
        {
            Begin(game);
            Write(game, static data => data.Currencies.Lookup.GetOrCreate("Event_MeteorShower", out _).Amount.Value = 5);
            World.Default.Execute(new CollectMultiprogressEventRewardCommand("Shower_White_1", true));
            Assert.Equal(("SnowFlake", 20), (game.Data.Drops.First.Drop.LootBoxDrops[0].ItemKey, game.Data.Drops.First.Drop.LootBoxDrops[0].BigDoubleAmount.RoundToIntUnsafe()));
        },
    ], content: "", beginning: new Beginning().BehindEastGate().With("winter_base", 2));

    [Fact]
    public void Who_closes_the_introduction_is_not_flown_anywhere() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        World.Default.Execute(new StartEventCommand(Shower));
        for (var i = 0; i < 40 && ScreenLayers.Find("Show me!") is null; i++) TestInterface.Turn(30);
        TestInterface.Turn(60);
        TestInterface.Tap("×");
        for (var i = 0; i < 20; i++)
        {
            TestInterface.Turn(30);
            Assert.False(Showing.IsViewAway);
        }

        Assert.Equal((true, 1), (game.Get<TimedEventsModel>().Get(Shower).DidShowIntroductoryScreen, game.App.FlowContext.RootNavigator.Count));
    }], content: "", beginning: new Beginning());

    /// <summary>One page, ever. Where no ring can be shown, the flight ends by itself.</summary>
    [Fact]
    public void The_flight_to_the_first_Twinkle_is_a_present() => WholeGame.Play(
    [
        static game =>
        {
            var shower = game.Get<TimedEventsModel>().Get(Shower);
            TestInterface.Turn(60);
            World.Default.Execute(new StartEventCommand(Shower));
            for (var i = 0; i < 40 && ScreenLayers.Find("Show me!") is null; i++) TestInterface.Turn(30);
            TestInterface.Turn(60);
            TestInterface.Tap("Show me!");
            TestInterface.Turn(30);
            Assert.True(shower.DidShowIntroductoryScreen);
            for (var i = 0; i < 20 && !Showing.IsViewAway; i++) TestInterface.Turn(30);
            Assert.True(Showing.IsViewAway);
            TestInterface.Turn(240);
            TestInterface.Tap("Tap to go on");
            TestInterface.Turn(300);
            Assert.Equal((false, 1), (Showing.IsViewAway, game.App.FlowContext.RootNavigator.Count));
            Assert.Empty(game.Warnings);

            var before = Spawn(game).SlotsInWorld;
            World.Default.Execute(new RequestLocationChangeCommand("Lagoon"));
            TestInterface.Turn(600);
            Assert.Equal((false, before), (game.Get<LocationsModel>().Current.IsMain, Spawn(game).SlotsInWorld));
            World.Default.InitiateFlow(new MultiprogressEventFocusUnitFlow(Shower), checkSingle: false).Forget();
            TestInterface.Turn(240);
            Assert.Single(game.Warnings, "Did not find unit zone entity for event Event_Shower");
            Assert.False(Showing.IsViewAway);

            World.Default.Execute(new RequestLocationChangeCommand("Main"));
            TestInterface.Turn(600);
            Assert.Equal(Spawn(game).GetSpawnPoint("meadow")!.assignedSlots, Carriers.Count(static one => one.Get<UnitExtraCurrencyComponent>().point.unitZoneKey == "meadow"));
        },
    ], content: "", beginning: new Beginning());

    /// <summary>Whoever changes the rings or how often something falls looks here.</summary>
    [Fact, Trait("Pace", "hours")]
    public void Who_follows_the_compass_has_all_after_an_hour_and_a_half() => WholeGame.Play(
    [
        static game =>
        {
            Begin(game);
            Give(game, "star_compass", true);
            var (shower, minutes) = (game.Get<TimedEventsModel>().Get(Shower), 0);
            var player = new SimulatedPlayer(game) { Obeys = true };
            for (; minutes < 150 && !game.Get<MultiprogressEventProgressesModel>().IsComplete(shower); minutes += 5) player.Play(300);
            Assert.True(minutes is >= 80 and <= 120, $"{minutes} minutes, {game.Get<CurrenciesModel>().Get("Event_MeteorShower").Amount} Twinkles, {player}");
        },
    ], content: "", beginning: new Beginning().BehindEastGate().With("upgrades", 12).With("spring", 10).With("burrow", 5));

    // Time is up or not, he has the pass, he has the compass: what is offered.
    [Fact]
    public void The_pass_page_offers_what_still_makes_sense() => WholeGame.Play(
    [
        static game =>
        {
            Begin(game);
            foreach (var (isOver, hasPass, hasCompass, price) in new[]
            {
                (false, false, false, "3.50$"), (false, false, true, "3.00$"), (false, true, false, "1.00$"), (false, true, true, ""),
                (true, false, false, "3.00$"), (true, false, true, "3.00$"), (true, true, false, ""), (true, true, true, ""),
            })
            {
                Write(game, data => data.Currencies.Lookup.GetOrCreate("Event_MeteorShower", out _).Amount.Value = isOver ? 110 : 0);
                Give(game, "star_pass", hasPass);
                Give(game, "star_compass", hasCompass);
                World.Default.InitiateFlow(new OpenMultiprogressPurchasePassPopupFlow(Shower), checkSingle: false).Forget();
                TestInterface.Turn(60);
                Assert.Equal(price, string.Concat(new[] { "3.50$", "3.00$", "1.00$" }.Where(static text => ScreenLayers.Find(text) is not null)));
                game.App.FlowContext.RootNavigator.Pop();
                TestInterface.Turn(60);
            }
        },
    ], content: "", beginning: new Beginning().BehindEastGate());

    /// <summary>Three stages wait to be claimed, and he has the pass.</summary>
    [Fact]
    public void Whatever_he_does_at_its_end_all_rewards_come_once() => WholeGame.Play(
    [
        static game =>
        {
            foreach (var page in new[] { "", "page", "pass" })
            {
                Begin(game);
                World.Default.Execute(new ResetCurrenciesCommand(CurrencyKeys.HardCurrency));
                Give(game, "star_pass", true);
                Write(game, static data => data.Currencies.Lookup.GetOrCreate("Event_MeteorShower", out _).Amount.Value = 22);
                if (page.Length > 0) World.Default.InitiateFlow(new OpenEventMenuFlow(Shower)).Forget();
                TestInterface.Turn(60);
                if (page == "pass") World.Default.InitiateFlow(new OpenMultiprogressPurchasePassPopupFlow(Shower), checkSingle: false).Forget();
                TestInterface.Turn(60);

                Clock.UtcNow = Clock.UtcNow.AddHours(61);
                if (page.Length == 0) World.Default.InitiateFlow(new OpenEventMenuFlow(Shower)).Forget(); // it opens by itself once he is calm
                TestInterface.Turn(60);
                if (page == "pass") game.App.FlowContext.RootNavigator.Pop();
                TestInterface.Turn(30);
                Assert.Equal(2, game.App.FlowContext.RootNavigator.Count);

                while (game.Get<TimedEventsModel>().Get(Shower).IsActive || !game.Data.Drops.IsEmpty)
                {
                    foreach (var button in new[] { "Collect", "Tap to go on", "Take all", "Good night!" })
                        if (ScreenLayers.Find(button) is not null) TestInterface.Tap(button);
                    TestInterface.Turn(30);
                }

                Assert.Equal(25, game.Get<CurrenciesModel>().Get(CurrencyKeys.HardCurrency).Amount.RoundToIntUnsafe());
                Assert.True(game.Get<TimedEventsModel>().Get(Shower).StartsInFuture);
            }
        },
    ], content: "", beginning: new Beginning().BehindEastGate());

    static List<Entity> Carriers
    {
        get
        {
            List<Entity> found = [];
            foreach (var carrier in World.Default.Filter.With<UnitComponent>().With<UnitExtraCurrencyComponent>().Build()) found.Add(carrier);
            return found;
        }
    }

    static MultiprogressEventSpawnModel Spawn(WholeGame game) => game.Get<MultiprogressEventSpawnsModel>().Get("shower");

    static void Begin(WholeGame game)
    {
        TestInterface.Turn(60);
        World.Default.Execute(new StartEventCommand(Shower));
        World.Default.Execute(new EventFinishShowIntroCommand(game.Get<TimedEventsModel>().Get(Shower)));
    }

    /// <summary>All fall at once, into open rings. Each ring whose animals are in the world has a carrier for each slot.</summary>
    static void Check(WholeGame game, int least = 7)
    {
        TestInterface.Turn(60);
        var spawn = Spawn(game);
        Assert.InRange(spawn.SlotsInWorld, least, 7);
        foreach (var point in spawn.SpawnPoints)
        {
            if (point.assignedSlots == 0) continue;
            Assert.True(spawn.IsSpawnPointAvailable(point), $"{point.unitZoneKey} is closed");
            if (point.unitZone!.Entity.Has<UnitZoneVisibleMarker>()) Assert.Equal((point.unitZoneKey, point.assignedSlots), (point.unitZoneKey, Carriers.Count(one => one.Get<UnitExtraCurrencyComponent>().point == point)));
        }
    }

    static void Give(WholeGame game, string item, bool has) => Write(game, _ =>
    {
        if (has) game.Get<ItemsModel>().Add(item);
        else game.Get<ItemsModel>().Remove(item);
    });

    static void Write(WholeGame game, Action<GameData> change)
    {
        using (game.App.UserDataService.Root.BeginTransactionScope()) change(game.Data);
    }
}
