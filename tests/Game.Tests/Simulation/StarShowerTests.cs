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
            Begin(game);
            Check(game);
            Assert.Equal(0, Spawn(game).GetSpawnPoint("bubbles")!.assignedSlots); // nobody has bought it

            Write(game, static data => data.UnitZones.Lookup.GetOrCreate("bubbles", out _).IsUnlocked.Value = true);
            Write(game, static data => data.Constructions.Lookup.GetOrCreate("upgrades", out _).Lvl.Value = 3); // which closes the thicket
            Check(game);
            Assert.Equal(0, Spawn(game).GetSpawnPoint("thicket")!.assignedSlots);
            Write(game, static data => data.Constructions.Lookup.GetOrCreate("upgrades", out _).Lvl.Value = 12);

            World.Default.Execute(new RequestLocationChangeCommand("Lagoon"));
            TestInterface.Turn(600);
            Assert.Equal((false, 7), (game.Get<LocationsModel>().Current.IsMain, Spawn(game).SlotsInWorld));
            World.Default.Execute(new RequestLocationChangeCommand("Main"));
            TestInterface.Turn(600);
            Check(game);

            World.Default.Execute(new FinishEventCommand(Shower));
            TestInterface.Turn(2);
            Assert.Equal((0, 0), (Carriers.Count, Spawn(game).SlotsInWorld));
        },
    ], content: "", beginning: new Beginning().BehindEastGate().With("upgrades", 12).With("spring", 5));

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
            for (var i = 0; i < 60 && spawn.SlotsInWorld == 7; i++) TestInterface.Turn(30);
            TestInterface.Turn(120);
            var caught = 7 - spawn.SlotsInWorld;
            Assert.True(caught > 0, "Nothing was caught");
            Assert.Equal(caught, hero.CurrentCurrencies.GetValueOrDefault("Event_MeteorShower").RoundToIntUnsafe());

            hero.Boosts.RegisterAdditiveValue(Lifetime.Eternal, HeroParameter.CatchingRadius, -1000, BoostInfos.Initial);
            Clock.UtcNow = Clock.UtcNow.AddSeconds(361);
            Check(game);
        },
    ], content: "", beginning: new Beginning().BehindEastGate().With("upgrades", 12).With("spring", 5));

    // Time is up or not, he has the pass, he has the compass: what is offered.
    [Fact]
    public void The_pass_page_offers_what_still_makes_sense() => WholeGame.Play(
    [
        static game =>
        {
            Begin(game);
            foreach (var (isOver, hasPass, hasCompass, price) in new[]
            {
                (false, false, false, "3.49$"), (false, false, true, "2.99$"), (false, true, false, "0.99$"), (false, true, true, ""),
                (true, false, false, "2.99$"), (true, false, true, "2.99$"), (true, true, false, ""), (true, true, true, ""),
            })
            {
                Write(game, data => data.Currencies.Lookup.GetOrCreate("Event_MeteorShower", out _).Amount.Value = isOver ? 110 : 0);
                Give(game, "star_pass", hasPass);
                Give(game, "star_compass", hasCompass);
                World.Default.InitiateFlow(new OpenMultiprogressPurchasePassPopupFlow(Shower), checkSingle: false).Forget();
                TestInterface.Turn(60);
                Assert.Equal(price, string.Concat(new[] { "3.49$", "2.99$", "0.99$" }.Where(static text => ScreenLayers.Find(text) is not null)));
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
    static void Check(WholeGame game)
    {
        TestInterface.Turn(60);
        var spawn = Spawn(game);
        Assert.Equal(7, spawn.SlotsInWorld);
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
