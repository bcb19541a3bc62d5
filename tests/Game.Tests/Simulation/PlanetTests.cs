/*
 * Flies to planets in a running game and checks what a flight leaves behind: position, currencies,
 * progress, pages, health and the speed of time. A test typically hands WholeGame.Play a body and
 * a starting save from PlanetPlayer.Beginning, flies with PlanetPlayer.Fly, and turns frames until
 * TimeScale.Value is 1 before it acts. Damage, spawns and removals are published for the next
 * frame, so they show only after a frame has been turned. Pages are recognised and answered by
 * their texts, through ScreenLayers and PlanetPlayer.TapWhenThere. World, Clock, TimeScale and
 * Input are static, so helpers and tests work on the same state.
 */
using System.Numerics;
using KeptInSight = Grellix.Engine.Shapes.KeptInSight;

namespace Grellix.Game.Tests;

[Trait("Pace", "long"), Trait("Minutes", "8")]
public class PlanetTests
{
    [Fact]
    public void A_planet_is_played_up_to_the_next_one_and_he_stands_where_he_was() => WholeGame.Play([static game =>
    {
        var player = new PlanetPlayer(game) { Skill = "careful" };
        // Taken before the flight, because the position at the end is compared with it exactly and
        // without tolerance.
        var place = game.Get<HeroesModel>().LocationPlayer.Position;
        var run = player.Play(0);
        Assert.StartsWith("WON", run);
        // The report of the run names the pages it met, so this proves that he came to a choice of
        // upgrades on the way and didn't win without one.
        Assert.Contains("minigame_choose_upgrade_popup", run);
        // Gives the way home time to finish, so that page, position and time scale are read at
        // rest and not in the middle of a change.
        for (var i = 0; i < 300; i++) Frame.Turn(PlayedPlace.Step);

        var (heroes, currencies) = (game.Get<HeroesModel>(), game.Get<CurrenciesModel>());
        Assert.Equal("minigame_skirmora_selection_popup", game.App.FlowContext.RootNavigator.Top.Name);
        Assert.Equal((place, 1f), (heroes.LocationPlayer.Position, TimeScale.Value));
        // A fall on this same planet leaves 10 Tickets in the test of the endings below, so 12
        // means that the victory brought two.
        Assert.Equal((12, 1), (currencies.Get(CurrencyKeys.MinigameTicket).Amount.RoundToIntUnsafe(), game.Get<MinigameEventsModel>().Get("Event_Sky_1").PlanetsFinished));
        // What the hero of the flight carried must have left his own purse by now, or it could be
        // counted a second time.
        Assert.Empty(heroes.MinigamePlayer.CurrentCurrencies);
        Assert.Empty(game.Warnings);
    }], content: "", beginning: PlanetPlayer.Beginning());

    /// <summary>Every end takes the one way home.</summary>
    /// <summary>He comes to the snow between the promise and the victory.</summary>
    [Fact]
    public void A_planet_pays_in_what_it_has_promised_until_the_next_sky() => OwnThread.Run(static () =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Steps")).Save());
        var (sky, snow) = (place.App.Get<MinigameEventsModel>().AllValues[0], place.App.Get<CurrenciesModel>().Get("SnowFlake"));
        // The promise has to come before the first reading, since the lists read later are
        // measured against it.
        place.App.Execute(new PromisePlanetRewardsCommand(sky));
        var promised = Rewards();
        Assert.Contains("Money", promised);
        // From here on snow has been collected and has an income, which would bring it into a
        // newly drawn list, as the last assertion shows. The promised list must stay as it was,
        // element by element.
        place.App.Write(data => (data.Currencies.Get("SnowFlake").TotalCollected.Value, snow.Gps) = (100, 100));
        Assert.Equal(promised, Rewards());
        // Promising again for the same sky must not draw the rewards anew. Only clearing the
        // planets of the event does, and then the snow appears.
        place.App.Execute(new PromisePlanetRewardsCommand(sky));
        Assert.Equal(promised, Rewards());
        place.App.Execute(new ClearEventPlanetsCommand(sky.TimedEventKey));
        Assert.Contains("SnowFlake", Rewards());

        // Asks the sky again at each call, so a change between two calls is seen. Planets are
        // walked by index and drops that aren't currencies are left out; the order is kept, which
        // makes the arrays comparable.
        string[] Rewards() => [.. sky.Planets.SelectMany((_, index) => sky.GetRewardsForPlanetIndex(index)).OfType<CurrencyDropDef>().Select(static drop => drop.currency)];
    });

    /// <summary>
    /// The first text steers the run by how it begins and ends, so a new case must keep to these
    /// words: "won when its time is up" takes the branch of a victory and also moves the clock. The
    /// Tickets show the price of the second planet: quitting there leaves 8, falling there leaves
    /// 10, so the flight costs two and a fall gives them back.
    /// </summary>
    [Theory]
    [InlineData("won", 0, 1, 12, 10)]
    [InlineData("won as the last", 2, 3, 7, 45)]
    [InlineData("won when its time is up", 0, 1, 12, 10)]
    [InlineData("fallen", 0, 0, 10, 0)]
    [InlineData("fallen twice", 0, 0, 10, 0)]
    [InlineData("fallen", 1, 1, 10, 0)] // the Tickets come back
    [InlineData("quit", 1, 1, 8, 0)]
    public void However_a_run_ends_he_is_at_home_with_his_hands_free_and_paid_once(string how, int planet, int won, int tickets, int paid) => WholeGame.Play([game =>
    {
        var (player, heroes, currencies) = (new PlanetPlayer(game), game.Get<HeroesModel>(), game.Get<CurrenciesModel>());
        Assert.True(player.Fly(planet));
        // Noted after the start of the flight, so that the amount paid is a difference and doesn't
        // depend on what the save began with.
        var gems = currencies.Get(CurrencyKeys.HardCurrency).Amount;
        // Written straight into the purse of the flight's hero, inside a transaction. These two
        // pieces are looked for at home at the end.
        using (game.App.UserDataService.Root.BeginTransactionScope()) heroes.MinigamePlayer.Data.Currencies["Metall1"] = 2; // a giant was caught
        var runs = World.Default.System<MinigamesSystem>();
        // A slow start protects him, so the blows below are published only once time runs at its
        // usual speed.
        PlanetPlayer.TurnUntil(() => TimeScale.Value == 1);
        if (how.EndsWith("time is up")) Clock.UtcNow = Clock.UtcNow.AddHours(45);
        Frame.Turn(PlayedPlace.Step);

        if (how.StartsWith("won"))
        {
            runs.FinishGame();
            // The tap is tried first and the flight is looked at afterwards, so the loop ends
            // either when no such button turns up or as soon as a tap has brought him home.
            while (PlanetPlayer.TapWhenThere("Go on") && game.Data.IsPlayingGalaxySkirmora)
            {
            }
        }
        else if (how.StartsWith("fallen"))
        {
            // In this case the first fall is answered with going on. He must be alive and time
            // must run as usual before the second blow, which is the one that ends the flight.
            if (how.EndsWith("twice")) // a scene helps once
            {
                World.Default.PublishNextFrame(new HeroDamageRequestedEvent(heroes.MinigamePlayer.entity, default, 1000, ignoreResist: true, visualEffect: false, isOwnDoing: true));
                Assert.True(PlanetPlayer.TapWhenThere("Go on"));
                Assert.True(PlanetPlayer.TurnUntil(() => !heroes.MinigamePlayer.IsDead && TimeScale.Value == 1));
            }

            // A blow of 1000 is ten times the health of an untrained hero, so one is enough to
            // fell him.
            World.Default.PublishNextFrame(new HeroDamageRequestedEvent(heroes.MinigamePlayer.entity, default, 1000, ignoreResist: true, visualEffect: false, isOwnDoing: true));
            Assert.True(PlanetPlayer.TapWhenThere("Give up"));
            PlanetPlayer.TapWhenThere("Go on");
        }
        else
        {
            // The flow isn't awaited, because it waits for the tap that this same method gives in
            // the next step.
            World.Default.InitiateFlow(new OpenMinigameQuitPopupFlow(), checkSingle: false).Forget();
            Assert.True(PlanetPlayer.TapWhenThere("Leave"));
        }

        // If he doesn't get home, the failure names the page on top, which is likely to be the one
        // that held him up.
        Assert.True(PlanetPlayer.TurnUntil(() => !game.Data.IsPlayingGalaxySkirmora), game.App.FlowContext.RootNavigator.Top.Name);
        while (PlanetPlayer.TapWhenThere("Go on", 30))
        {
        } // milestones pay, too, but not while he is about to buy something

        // Progress is then read from the sky that has newly begun, where no planet is finished
        // yet, so the expected count falls to zero.
        if (how.EndsWith("time is up") && game.Get<TimedEventsModel>().Get("Event_Sky_1").IsActive) won = 0; // on every second day the next one has begun by then
        // One comparison for all that could be left hanging: time still slowed or stopped, his
        // input still blocked, or a planet counted twice or not at all.
        Assert.Equal((1f, false, won, tickets), (
            TimeScale.Value, heroes.LocationPlayer.entity.Has<BlockUserInputMarker>(), game.Get<MinigameEventsModel>().Get("Event_Sky_1").PlanetsFinished, currencies.Get(CurrencyKeys.MinigameTicket).Amount.RoundToIntUnsafe()));
        // The catch comes home after a victory and after a fall. Only who quits loses it.
        Assert.Equal(how == "quit" ? 0 : 2, currencies.Get("Metall1").Amount.RoundToIntUnsafe());
        Assert.Equal(paid, (currencies.Get(CurrencyKeys.HardCurrency).Amount - gems).RoundToIntUnsafe());
        // The flight has a hero of its own. If he outlived it, two would carry the marker of the
        // player.
        Assert.Equal(1, World.Default.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build().Count);
        Assert.Same(heroes.LocationPlayer.entity.Get<SceneObjectComponent>().sceneObject.GetBelow<KeptInSight>(), RenderWorld.Current.KeptInSight); // or he would be lost behind trees and houses
    }], content: "", beginning: PlanetPlayer.Beginning(won: planet));

    /// <summary>
    /// The same text is looked for twice: on the planet it must be absent in each frame, at home it
    /// must appear. Without the second half the test would also pass if the text were never shown.
    /// </summary>
    [Fact]
    public void What_the_first_metal_is_for_he_reads_at_home_and_not_in_the_next_fight() => WholeGame.Play([static game =>
    {
        Assert.True(new PlanetPlayer(game).Fly(0));
        PlanetPlayer.TurnUntil(() => TimeScale.Value == 1);
        // The amount is entered and then announced by an event of its own, as the two are separate
        // steps here. The test needs both: the metal in the save and the news of it.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Get("Metall1").AddAmount(4);
        World.Default.PublishNextFrame(new DelayedCurrencyReceivedEventData("Metall1", CurrencyCategory.Secondary, 4));
        // At most 240 frames of a sixtieth, so about four seconds, in which a page that came too
        // early would be caught.
        for (var i = 0; i < 4 * 60 && game.Data.IsPlayingGalaxySkirmora; i++)
        {
            Frame.Turn(1 / 60d);
            Assert.False(IsSaid());
        }

        World.Default.InitiateFlow(new FlyHomeFlow(EmptyCargo: true), checkSingle: false).Forget();
        Assert.True(PlanetPlayer.TurnUntil(() => !game.Data.IsPlayingGalaxySkirmora));
        Assert.True(PlanetPlayer.TurnUntil(IsSaid));

        static bool IsSaid() => ScreenLayers.Find(RewardUses.AboutCurrency("Metall1")) is not null;
    }], content: "", beginning: PlanetPlayer.Beginning());

    /// <summary>
    /// Goes through two planets in one go. The place noted before the first flight must be the one
    /// he returns to after the second, and not some spot on the planet in between.
    /// </summary>
    [Fact]
    public void Who_has_the_Tickets_flies_on_from_a_won_planet_and_comes_back_to_where_he_set_out() => WholeGame.Play([static game =>
    {
        var (player, heroes, sky) = (new PlanetPlayer(game), game.Get<HeroesModel>(), game.Get<MinigameEventsModel>().Get("Event_Sky_1"));
        var place = heroes.LocationPlayer.Position;
        Assert.True(player.Fly(0));
        PlanetPlayer.TurnUntil(() => TimeScale.Value == 1);
        World.Default.System<MinigamesSystem>().FinishGame();
        for (var page = 0; page < 2; page++) Assert.True(PlanetPlayer.TapWhenThere("Go on")); // what is won, and what it pays
        Assert.True(PlanetPlayer.TapWhenThere("A new planet is in reach")); // beside the buttons that means nothing
        Assert.True(PlanetPlayer.TapWhenThere("Fly on"));
        // The key of the new planet alone isn't enough: the flight must be under way and the pages
        // of the last victory closed, so that only the root is left in the navigator.
        Assert.True(PlanetPlayer.TurnUntil(() => game.Get<MinigamesModel>().CurrentModel!.Key == "Planet_Puddle" && game.Data.IsPlayingGalaxySkirmora && game.App.FlowContext.RootNavigator.Count == 1));
        // Whether the page came isn't asserted. The next line shows whether the fight really runs.
        PlanetPlayer.TapWhenThere("Decline"); // he has won a Token
        Assert.True(PlanetPlayer.TurnUntil(() => TimeScale.Value == 1 && game.Get<MinigamesModel>().CurrentModel!.CurrentWaveTime > 1));
        // A victory on the first planet ends with 12 Tickets and the flight to the second costs
        // two, so 10 are left. The marker must be gone too, or he would stand there unable to
        // move.
        Assert.Equal((1, 10, false), (sky.PlanetsFinished, game.Get<CurrenciesModel>().Get(CurrencyKeys.MinigameTicket).Amount.RoundToIntUnsafe(), heroes.MinigamePlayer.entity.Has<BlockUserInputMarker>()));
        World.Default.InitiateFlow(new FlyHomeFlow(EmptyCargo: true), checkSingle: false).Forget();
        Assert.True(PlanetPlayer.TurnUntil(() => !game.Data.IsPlayingGalaxySkirmora && game.App.FlowContext.RootNavigator.Count == 1));
        // The position is compared exactly, so he gets thirty frames to come to rest.
        for (var i = 0; i < 30; i++) Frame.Turn(PlayedPlace.Step);
        Assert.Equal(place, heroes.LocationPlayer.Position);
        Assert.Empty(game.Warnings);
    }], content: "", beginning: PlanetPlayer.Beginning());

    /// <summary>
    /// The count decides: with 1 this catch is the first one and the jar is shown at home, with 2
    /// he was caught before and it isn't.
    /// </summary>
    [Theory]
    [InlineData(1, true)]
    [InlineData(2, false)]
    public void A_great_giant_is_named_when_he_is_caught_and_seen_in_his_jar_at_home_the_first_time(int caught, bool isSeen) => WholeGame.Play([game =>
    {
        Assert.True(new PlanetPlayer(game).Fly(2));
        PlanetPlayer.TurnUntil(() => TimeScale.Value == 1);
        // The catch is entered by hand instead of being fought for. It must be in the save before
        // FinishGame, so that the victory finds it there.
        using (game.App.UserDataService.Root.BeginTransactionScope())
            (game.Data.Units.Lookup["old_knocker"].CaughtOnce.Value, game.Data.Units.Lookup["old_knocker"].CaughtCount.Value) = (true, caught);
        World.Default.System<MinigamesSystem>().FinishGame();
        for (var i = 0; i < 30; i++) Frame.Turn(PlayedPlace.Step);
        // Only the root is open after thirty frames, so no page of the victory covers the giant
        // yet.
        Assert.Equal(1, game.App.FlowContext.RootNavigator.Count); // one sees him caught
        Assert.True(PlanetPlayer.TurnUntil(static () => ScreenLayers.Find("Old Knocker is caught!") is not null));
        while (game.Data.IsPlayingGalaxySkirmora && PlanetPlayer.TapWhenThere("Go on"))
        {
        }

        // The limit matters in both cases: TurnUntil gives true as soon as the text is there, and
        // false only when the limit of 15 has run out without it.
        Assert.Equal(isSeen, PlanetPlayer.TurnUntil(static () => ScreenLayers.Find("Old Knocker sits in your jar now!") is not null, 15));
        // The view may still be at the jar. The test ends only when it has come back.
        Assert.True(PlanetPlayer.TurnUntil(static () => !Showing.IsViewAway));
        Assert.Empty(game.Warnings);
    }], content: "", beginning: PlanetPlayer.Beginning(won: 2));

    /// <summary>Grumble was still free when the player set out.</summary>
    [Fact]
    public void On_a_planet_no_pointer_leads_to_a_giant_of_home() => WholeGame.Play([static game =>
    {
        Assert.True(new PlanetPlayer(game).Fly(0));
        PlanetPlayer.TurnUntil(() => TimeScale.Value == 1);
        // Builds a giant of home by hand, with a unit, a position and the marker, so that there is
        // a target for a pointer while the player is on a planet. He stands 200 away along one
        // axis.
        var (giant, model) = (World.Default.CreateEntity(), game.Get<UnitsModel>().Get("grumble"));
        giant.Set(new UnitComponent { selfEntity = giant, model = model, stateMachine = new StateMachine(giant), currentHealth = model.MaxHealth, targetedRods = [] });
        giant.Set(new PositionComponent { position = new Vector3(200, 0, 0) });
        giant.Set<GiantMarker>();
        TestInterface.Turn(30);
        // The component must be there and its place must be empty. Asking only for the place would
        // hide a pointer that was never set up.
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<ShownPointerComponent>().Build().TryFirst(out var hero));
        Assert.Null(hero.Get<ShownPointerComponent>().place);
    }], content: "", beginning: PlanetPlayer.Beginning());

    /// <summary>Else he would have to look for the bar in a crowd.</summary>
    [Fact]
    public void Who_has_little_health_left_on_a_planet_sees_it_at_the_edges_of_the_screen() => WholeGame.Play([static game =>
    {
        Assert.True(new PlanetPlayer(game).Fly(0));
        PlanetPlayer.TurnUntil(() => TimeScale.Value == 1);
        var hero = game.Get<HeroesModel>().MinigamePlayer;
        // The three shares are taken in order: 0.5 is still well, 0.3 is in peril, and 0.9 shows
        // that the effect goes away again once he has recovered.
        foreach (var (share, isSeen) in new[] { (0.5, false), (0.3, true), (0.9, false) })
        {
            using (game.App.UserDataService.Root.BeginTransactionScope()) hero.CurrentHealth = hero.Health * share;
            TestInterface.Turn(5);
            // The share stands on both sides so that a failure tells which of the three cases it
            // was.
            Assert.Equal((share, isSeen), (share, ScreenLayers.Find("perilEffect") is not null));
        }
    }], content: "", beginning: PlanetPlayer.Beginning());

    [Fact]
    public void A_sky_that_ended_during_a_run_pays_all_and_the_next_one_begins_afresh() => WholeGame.Play([static game =>
    {
        Assert.True(new PlanetPlayer(game).Fly(0));
        // The clock is moved while he is still on the planet, so the victory that follows belongs
        // to a sky that is over.
        Clock.UtcNow = Clock.UtcNow.AddDays(3); // the next one is open by now
        World.Default.System<MinigamesSystem>().FinishGame();
        var pages = new List<string>();
        while (PlanetPlayer.TapWhenThere("Go on", 30)) pages.Add(game.App.FlowContext.RootNavigator.Top.Name);

        var (sky, currencies) = (game.Get<MinigameEventsModel>().Get("Event_Sky_1"), game.Get<CurrenciesModel>());
        Assert.True(game.Get<TimedEventsModel>().Get("Event_Sky_1").IsActive);
        // Progress and claimed milestones begin at zero for the new sky, while the one planet won
        // in the old sky is kept in a field of its own.
        Assert.Equal((0, 0, 1), (sky.PlanetsFinished, sky.LastMilestoneClaimed, sky.LastPlanetsFinished));
        // The same 12 Tickets and 10 gems as for a victory in time: the end of the sky must take
        // nothing from him.
        Assert.Equal((12, 10), (currencies.Get(CurrencyKeys.MinigameTicket).Amount.RoundToIntUnsafe(), currencies.Get(CurrencyKeys.HardCurrency).Amount.RoundToIntUnsafe()));
        // The names of the pages above the root are joined into one text, so a failure shows which
        // of them was left open. The root itself is skipped.
        Assert.Equal(("", true), (string.Join(", ", game.App.FlowContext.RootNavigator.Routes.Skip(1).Select(static route => route.Name)), game.Data.HasSeenMinigameTutorial.Value));
        Assert.Empty(game.Warnings);
    }], content: "", beginning: PlanetPlayer.Beginning());

    [Fact]
    public void After_the_Lagoon_and_from_Underroot_a_planet_is_as_full_as_before() => WholeGame.Play([static game =>
    {
        var (player, hero) = (new PlanetPlayer(game), game.Get<HeroesModel>());
        var units = World.Default.Filter.With<UnitComponent>().Build();
        // Three visits are compared: one at the beginning, one after changing to another location
        // and back, and one begun from the caves.
        var counts = new List<int> { Visit() };
        foreach (var place in new[] { "Lagoon", "Main" })
        {
            World.Default.Execute(new RequestLocationChangeCommand(place));
            Assert.True(PlanetPlayer.TurnUntil(() => game.Data.CurrentLocation.Value == place));
            for (var i = 0; i < 200; i++) Frame.Turn(PlayedPlace.Step);
        }

        counts.Add(Visit());
        World.Default.InitiateFlow(new UseTeleportFlow(game.Get<TeleportsModel>().Get("portal_door"))).Forget();
        Assert.True(PlanetPlayer.TurnUntil(() => hero.LocationPlayer.BiomKey is not null, 20));
        for (var i = 0; i < 100; i++) Frame.Turn(PlayedPlace.Step);
        // Noted after the teleport has settled. The last visit starts from here, and he must land
        // within a distance of 1 of it.
        var there = hero.LocationPlayer.Position;
        counts.Add(Visit());
        Assert.Equal(("caves_biom", "World3"), (hero.LocationPlayer.BiomKey, game.Data.CurrentLocationZone.Value)); // he landed where he had set out
        Assert.InRange(Vector3.Distance(there, hero.LocationPlayer.Position), 0, 1);
        // Each visit has to lie in the same range. A planet that stayed empty after a change of
        // location would fall below 30, and one whose units were kept from before would rise above
        // 50.
        Assert.All(counts, static count => Assert.InRange(count, 30, 50));

        // Counts how many creatures a planet has offered: those caught during the stay plus those
        // still there. With 12 caught and 25 standing the result is 37. Counting only the standing
        // ones would make a hero who catches quickly look like an empty planet.
        int Visit()
        {
            Assert.True(player.Fly(0));
            var caught = Caught();
            // Which of the two pages comes depends on whether he has fallen here before, so the
            // second is tried only when the first wasn't there. Neither is required.
            if (!PlanetPlayer.TapWhenThere("Decline", 3)) PlanetPlayer.TapWhenThere("All for free", 1); // with a strong start he catches more of them
            player.Stand(10);
            var count = Caught() - caught;
            foreach (var unit in units)
                if (unit.Get<UnitComponent>().isMinigame) count++;
            World.Default.InitiateFlow(new FlyHomeFlow(EmptyCargo: true)).Forget();
            Assert.True(PlanetPlayer.TurnUntil(() => !game.Data.IsPlayingGalaxySkirmora));
            // He must be settled at home again, since the caller goes on to travel or reads his
            // position.
            for (var i = 0; i < 300; i++) Frame.Turn(PlayedPlace.Step);
            return count;
        }

        // The sum over all kinds only serves for differences, as it also holds what was caught
        // before the visit.
        int Caught() => game.Get<UnitsModel>().AllValues.Sum(static unit => unit.CaughtCount);
    }], content: "", beginning: PlanetPlayer.Beginning());

    /// <summary>Paid is paid, and won is won.</summary>
    [Theory]
    [InlineData(false, 1, 0)]
    [InlineData(true, 2, 8)]
    public void Who_closes_the_game_on_a_planet_is_at_home_at_the_next_start(bool hasWon, int planets, int gems) => WholeGame.Play(
        [
            game =>
            {
                // The first of two sessions. It ends in the middle of a flight and without a tap
                // on any page, so the second one starts from whatever the game had saved by
                // itself.
                Assert.True(new PlanetPlayer(game).Fly(1));
                if (hasWon) World.Default.System<MinigamesSystem>().FinishGame();
                for (var i = 0; i < 200; i++) Frame.Turn(PlayedPlace.Step);
            },
            game =>
            {
                for (var i = 0; i < 200; i++) Frame.Turn(PlayedPlace.Step);
                var currencies = game.Get<CurrenciesModel>();
                // He began with 10 Tickets and the flight cost two, so 8 are left without a
                // victory. With one he has 9 and the gems, although he never tapped a page of the
                // victory away.
                Assert.Equal((false, planets, hasWon ? 9 : 8, gems), (
                    game.Data.IsPlayingGalaxySkirmora, game.Get<MinigameEventsModel>().Get("Event_Sky_1").PlanetsFinished,
                    currencies.Get(CurrencyKeys.MinigameTicket).Amount.RoundToIntUnsafe(), currencies.Get(CurrencyKeys.HardCurrency).Amount.RoundToIntUnsafe()));
                // After the restart there must be one hero of the player, and none of the broken
                // flight beside him.
                Assert.Equal(1, World.Default.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build().Count);
            },
        ],
        content: "", beginning: PlanetPlayer.Beginning(won: 1));

    /// <summary>The tide gate closes, and the rocket is repaired.</summary>
    [Fact]
    public void What_comes_due_at_home_takes_the_view_only_when_he_is_back() => WholeGame.Play([static game =>
    {
        var player = new PlanetPlayer(game);
        Assert.True(player.Fly(0));
        using (game.App.UserDataService.Root.BeginTransactionScope())
        {
            // Both dates are set five seconds ahead, after the start of the flight, so gate and
            // rocket come due while he stands on the planet for the ten steps below.
            game.Data.GateTimers.Lookup["tide_gate"].CloseDate.Value = new GameTime(Clock.UtcNow.AddSeconds(5));
            var rocket = game.Data.ConstructionsProgress.Lookup["Quester_Rocket_Main"];
            (rocket.IsStarted.Value, rocket.FinishTime.Value) = (true, new GameTime(Clock.UtcNow.AddSeconds(5)));
        }

        for (var second = 0; second < 10; second++)
        {
            player.Stand(1);
            // Asked after each step and not only at the end, because the view could go away and
            // come back in between.
            Assert.False(Showing.IsViewAway);
        }

        // The gate did close while he was away. Only the showing has to wait for him, not the
        // change itself.
        Assert.False(game.Data.GateTimers.Lookup["tide_gate"].IsUnlocked.Value);
        World.Default.InitiateFlow(new FlyHomeFlow(EmptyCargo: true), checkSingle: false).Forget();
        Assert.True(PlanetPlayer.TurnUntil(static () => Showing.IsViewAway, 90)); // the rocket is shown
    }], content: "", beginning: PlanetPlayer.Beginning().With(static data =>
    {
        // The gate begins open, with an hour to go from the noon of the save, so it can't close
        // before the test itself moves its date.
        var gate = data.GateTimers.Lookup.GetOrCreate("tide_gate", out _);
        gate.IsUnlocked.Value = gate.IsOpened.Value = true;
        gate.CloseDate.Value = new GameTime(WholeGame.Noon.AddHours(1));
    }));

    [Fact]
    public void Whoever_fell_tries_again_from_there_and_a_flight_offers_one_film() => WholeGame.Play([static game =>
    {
        // Counts the pages that offer a film. A flight has two occasions, the choice of an upgrade
        // and the fall, and the sum over both must be exactly one.
        var (heroes, minigames, films) = (game.Get<HeroesModel>(), game.Get<MinigamesModel>(), 0);
        Assert.True(new PlanetPlayer(game).Fly(0));
        PlanetPlayer.TurnUntil(static () => TimeScale.Value == 1);
        minigames.CurrentModel!.Debug_ForceIncreaseLevel();
        Assert.True(PlanetPlayer.TurnUntil(static () => ScreenLayers.Find("Option 1") is not null));
        // This button marks the choice as one that offers a film. It is looked for before the tap,
        // which closes the page.
        if (ScreenLayers.Find("All") is not null) films++;
        PlanetPlayer.TapWhenThere("Option 1");
        PlanetPlayer.TurnUntil(static () => TimeScale.Value == 1);
        // Kept to tell the new run from the old one: the planet stays the same, so its key would
        // show no difference.
        var run = minigames.CurrentModel.RunNumber;
        World.Default.PublishNextFrame(new HeroDamageRequestedEvent(heroes.MinigamePlayer.entity, default, 1000, ignoreResist: true, visualEffect: false, isOwnDoing: true));
        Assert.True(PlanetPlayer.TurnUntil(static () => ScreenLayers.Find("Try again") is not null));
        if (ScreenLayers.Find("Go on") is not null) films++;
        Assert.Equal(1, films);

        PlanetPlayer.TapWhenThere("Try again");
        Assert.True(PlanetPlayer.TapWhenThere("All for free"));
        // A changed number says that a run has begun, and the other two conditions that it is
        // really going on. Only then do wave and deaths belong to the new run.
        Assert.True(PlanetPlayer.TurnUntil(() => minigames.CurrentModel.RunNumber != run && TimeScale.Value == 1 && minigames.CurrentModel.CurrentWaveTime > 1));
        // Trying again is a fresh run and no going on: the first wave, no death counted, and still
        // on the planet without having been home.
        Assert.Equal((true, false, 0, 0), (game.Data.IsPlayingGalaxySkirmora, heroes.MinigamePlayer.IsDead, minigames.CurrentModel.WaveIndex, minigames.CurrentModel.DeathCount));
        Assert.False(heroes.MinigamePlayer.entity.Has<BlockUserInputMarker>());
        Assert.Empty(game.Warnings);
    }], content: "", beginning: PlanetPlayer.Beginning());

    /// <summary>He may have paid with his last Tickets.</summary>
    [Fact]
    public void Whoever_fell_tries_a_paid_planet_again_at_once() => WholeGame.Play([static game =>
    {
        var (heroes, minigames, tickets) = (game.Get<HeroesModel>(), game.Get<MinigamesModel>(), game.Get<CurrenciesModel>().Get(CurrencyKeys.MinigameTicket));
        Assert.True(new PlanetPlayer(game).Fly(2));
        PlanetPlayer.TurnUntil(static () => TimeScale.Value == 1);
        // The save holds seven Tickets fewer than usual, 3 instead of 10, and this flight takes
        // the last of them. Trying again could therefore not be paid for.
        Assert.Equal(BigDouble.Zero, tickets.Amount);
        var run = minigames.CurrentModel!.RunNumber;
        Fall();
        // The first fall is answered by going on. The second one comes in the same flight and is
        // answered by trying again.
        Assert.True(PlanetPlayer.TapWhenThere("Go on"));
        Assert.True(PlanetPlayer.TurnUntil(() => !heroes.MinigamePlayer.IsDead && TimeScale.Value == 1));
        Fall();
        Assert.True(PlanetPlayer.TapWhenThere("Try again"));
        Assert.True(PlanetPlayer.TapWhenThere("All for free"));
        Assert.True(PlanetPlayer.TurnUntil(() => minigames.CurrentModel.RunNumber != run && TimeScale.Value == 1 && minigames.CurrentModel.CurrentWaveTime > 1));
        // Still zero and on the same planet: the new run took nothing and wasn't refused either.
        Assert.Equal((true, "Planet_Drum", 0), (game.Data.IsPlayingGalaxySkirmora, minigames.CurrentModel.Key, tickets.Amount.RoundToIntUnsafe()));
        Assert.Empty(game.Warnings);

        // The blow lands only when frames are turned. Each call is therefore followed by a helper
        // that turns them while it looks for a button.
        void Fall() => World.Default.PublishNextFrame(new HeroDamageRequestedEvent(heroes.MinigamePlayer.entity, default, 1000, ignoreResist: true, visualEffect: false, isOwnDoing: true));
    }], content: "", beginning: PlanetPlayer.Beginning(won: 2).Owning(-7, CurrencyKeys.MinigameTicket));

    /// <summary>The herds before him would cost minutes each time. They have paid already.</summary>
    [Fact]
    public void Whoever_lost_to_the_giant_begins_right_before_him_with_all_that_he_had() => WholeGame.Play([static game =>
    {
        Assert.True(new PlanetPlayer(game).Fly(0));
        PlanetPlayer.TurnUntil(static () => TimeScale.Value == 1);
        var planet = game.Get<MinigamesModel>().CurrentModel!;
        var run = planet.RunNumber;
        while (!planet.IsFinalBossFight) World.Default.Execute(new HandleMinigameStateCommand(MinigameState.IncreaseWaveIndex));
        // One upgrade and a level are given by hand, so that there is something which the new run
        // must keep.
        planet.ExecuteUpgradeOperation(HeroParameter.RodsGroup);
        planet.LevelIndex = 2;
        // Before the fall the consolation holds money for the waves passed. The same question
        // after the restart has the opposite answer, as that money must not be paid twice.
        Assert.Contains(planet.Consolation, static gift => gift.key == CurrencyKeys.Money);
        World.Default.PublishNextFrame(new HeroDamageRequestedEvent(game.Get<HeroesModel>().MinigamePlayer.entity, default, 1000, ignoreResist: true, visualEffect: false, isOwnDoing: true));
        Assert.True(PlanetPlayer.TapWhenThere("Try again"));
        Assert.True(PlanetPlayer.TapWhenThere("All for free"));
        // The health of the giant is above zero only once he is there, so this waits for him and
        // not just for the new run.
        Assert.True(PlanetPlayer.TurnUntil(() => planet.RunNumber != run && TimeScale.Value == 1 && planet.CurrentBossMaxHealth > BigDouble.Zero, 20));
        // An upgrade starts at level 1, so 2 means one step. The first was taken before the fall
        // and is kept. The speed wasn't raised by this test, so its step must come with the new
        // run.
        Assert.Equal((true, 2, 2, 2), (planet.IsFinalBossFight, planet.LevelIndex, planet.GetUpgradeLevel(HeroParameter.RodsGroup), planet.GetUpgradeLevel(HeroParameter.CatchingSpeed)));
        Assert.DoesNotContain(planet.Consolation, static gift => gift.key == CurrencyKeys.Money);
        // The giant isn't back at full health: with a maximum of 1000 he would begin between 750
        // and 950.
        Assert.InRange((planet.CurrentBossCurrentHealth / planet.CurrentBossMaxHealth).ToDoubleUnsafe(), 0.75, 0.95); // still a little tired
        Assert.Empty(game.Warnings);
    }], content: "", beginning: PlanetPlayer.Beginning());

    /// <summary>What hits him last may have taken little.</summary>
    [Theory]
    [InlineData(3, "STARS_ADVICE_GIANT")]
    [InlineData(1, "STARS_ADVICE_SPIT")]
    public void After_a_fall_the_advice_is_about_what_hurt_most(int blows, string advice) => WholeGame.Play([game =>
    {
        // The two cases differ in what did the most harm, while the thrown blow is the last one in
        // both.
        Assert.True(new PlanetPlayer(game).Fly(0));
        Assert.True(PlanetPlayer.TurnUntil(static () => TimeScale.Value == 1));
        var (hero, giant) = (game.Get<HeroesModel>().MinigamePlayer, default(Entity));
        World.Default.PublishNextFrame(new UnitSpawnRequestedEventData(FindZone("knocker"), "knocker", "knocker", hero.Position + 30 * Vector3.UnitX, 0));
        // The entity is needed as the source of the blows below, so they can be published only
        // when the giant exists.
        Assert.True(PlanetPlayer.TurnUntil(() => (giant = FindUnit("knocker")).IsAlive));
        for (var blow = 0; blow < blows; blow++) World.Default.PublishNextFrame(new HeroDamageRequestedEvent(hero.entity, giant, 1000, ignoreResist: true, visualEffect: false, isOwnDoing: true));
        // The share is reckoned as if each blow of the giant took a quarter. After three the throw
        // gets 1.05 - 0.75 = 0.30, after one it gets 0.80. Either way the sum is 1.05 and he
        // falls, but once the giant has the larger part and once the throw.
        World.Default.PublishNextFrame(new HeroDamageRequestedEvent(hero.entity, default, hero.Health * (1.05 - 0.25 * blows), ignoreResist: true, visualEffect: false, isOwnDoing: true, isThrown: true));
        Assert.True(PlanetPlayer.TurnUntil(() => ScreenLayers.Find(LocalizationService.Localize(advice)) is not null));
    }], content: "", beginning: PlanetPlayer.Beginning());

    /// <summary>Each planet of that sky teaches one, and the last one has both.</summary>
    [Theory]
    [InlineData(0, true, false)]
    [InlineData(1, false, true)]
    [InlineData(2, true, true)]
    public void Giants_of_the_coral_sky_strike_in_ways_of_their_own_and_leave_one_out(int planetIndex, bool hasLines, bool hasEye) => WholeGame.Play([game =>
    {
        Assert.True(new PlanetPlayer(game).Fly(planetIndex));
        // The last place is remembered to look at each blow once, although it can be seen over
        // many frames.
        var (run, hero, kinds, last) = (game.Get<MinigamesModel>().CurrentModel!, game.Get<HeroesModel>().MinigamePlayer, new HashSet<string>(), default(Vector3));
        while (!run.IsFinalBossFight) World.Default.Execute(new HandleMinigameStateCommand(MinigameState.IncreaseWaveIndex));
        // The frame is turned in the head of the loop, so that a continue also moves the clock on.
        // In the body it would be skipped and the loop would never reach its end.
        for (var end = Clock.Time + 30; Clock.Time < end; Frame.Turn(1 / 60d))
        {
            // Healed in each frame, so that no blow ends the fight before the thirty seconds are
            // over.
            run.HealHero();
            var giant = FindUnit(run.FinalBossKey);
            if (!giant.IsAlive || !giant.TryGet<BlowComponent>(out var blow) || blow.hasLanded || blow.place == last) continue;
            last = blow.place;
            // The order decides the name: lines are asked for first, then an eye, then a quake,
            // and what has none of these is a plain circle, which must not occur under this sky.
            kinds.Add(blow.between != default ? "lines" : blow.eye > 0 ? "eye" : blow.IsQuake ? "gap" : "circle");
            var from = hero.Position with { Y = 0 };
            Assert.True(blow.Reaches(from)); // whoever stands is hit
            // The way out of a quake is taken as it is, any other one ten times as long. Its end
            // must lie outside the blow.
            var way = PlanetPlayer.WayOut(blow, from) * (blow.IsQuake ? 1 : 10);
            Assert.False(blow.Reaches(from + way));
            // The way must be short enough to walk in six tenths of the warning. At a speed of 5
            // and a warning of 2 seconds that is at most 6, which leaves time to notice the blow
            // first.
            Assert.InRange(way.Length(), 0, hero.MovementSpeed.ToFloatUnsafe() * blow.warning * 0.6f);
            // The eye is a refuge only if he can walk straight to it, so nothing may block the
            // ground in between.
            if (blow.eye > 0) Assert.False(World.Default.Ground.Blocked(from, blow.place));
        }

        Assert.Equal((hasLines, hasEye), (kinds.Contains("lines"), kinds.Contains("eye")));
        Assert.DoesNotContain("circle", kinds);
    }], content: "", beginning: PlanetPlayer.Beginning("Event_Sky_2", won: planetIndex));

    /// <summary>One after the other: first what he has got, then how the giant fights. Then he stands where the blow all around hits him, and turns his back to the green.</summary>
    [Fact]
    public void The_first_giant_is_patient_at_first_and_one_sees_where_the_green_is() => WholeGame.Play([static game =>
    {
        Assert.True(new PlanetPlayer(game).Fly(0));
        PlanetPlayer.TurnUntil(static () => TimeScale.Value == 1);
        var (run, hero, advice) = (game.Get<MinigamesModel>().CurrentModel!, game.Get<HeroesModel>().MinigamePlayer, LocalizationService.Localize("STARS_BOSS_ADVICE"));
        // Started right before the giant comes, so that both texts want the screen at the same
        // time. The loop checks that they are never seen together.
        World.Default.System<MinigamesSystem>().ShowGain("14 → 18").Forget();
        while (!run.IsFinalBossFight) World.Default.Execute(new HandleMinigameStateCommand(MinigameState.IncreaseWaveIndex));
        // Counts the frames in which the advice is on the screen, gathers the length of each
        // warning, and keeps the age of the blow seen last.
        var (read, warnings, last) = (0, new List<(bool IsQuake, float Seconds)>(), 0f);
        for (var end = Clock.Time + 60; warnings.Count < 4 && Clock.Time < end; Frame.Turn(1 / 60d))
        {
            run.HealHero();
            if (ScreenLayers.Find(advice) is not null)
            {
                read++;
                Assert.Null(ScreenLayers.Find("14 → 18"));
            }

            var giant = FindUnit(run.FinalBossKey);
            if (!giant.IsAlive || !giant.TryGet<BlowComponent>(out var blow) || blow.hasLanded) continue;
            // A new blow is known by its age, which begins again from the start: after 1.9 a value
            // of 0.02 belongs to the next one. The first blow has nothing before it and is taken
            // by the empty list.
            if (blow.seconds < last || warnings.Count == 0) warnings.Add((blow.IsQuake, blow.warning));
            last = blow.seconds;
            // What follows concerns only a quake that has been announced for a second and a half,
            // when pointer and view have had time to follow.
            if (!blow.IsQuake || blow.seconds < 1.5f) continue;
            Assert.True(World.Default.System<WorldViewUpdateSystem>().IsSeen(blow.Refuge, wasHidden: false));
            var pointer = hero.entity.Get<ShownPointerComponent>().place;
            // The pointer is there exactly while he would be hit. Once he stands in the refuge it
            // must be gone.
            Assert.Equal(blow.Reaches(hero.Position), pointer is not null);
            // A positive product means that the pointer and the refuge lie less than a right angle
            // apart, seen from him. It needn't lead to the very same spot.
            if (pointer is { } place) Assert.True(Vector3.Dot(place - hero.Position, blow.Refuge - hero.Position) > 0);
        }

        // At sixty frames a second the advice stays between three and five seconds.
        Assert.InRange(read, 3 * 60, 5 * 60);
        // The third and fourth warning serve as the measure. They must be one quake and one other
        // blow, as a second entry for the same kind would throw.
        var usual = warnings.Skip(2).ToDictionary(static one => one.IsQuake, static one => one.Seconds);
        // Each of the first two warnings lasts half as long again as a later one of its kind: 3
        // seconds where 2 are usual.
        Assert.All(warnings.Take(2), one => Assert.Equal(usual[one.IsQuake] * 1.5f, one.Seconds, 0.01f));
    }], content: "", beginning: PlanetPlayer.Beginning());

    [Fact]
    public void A_choice_says_from_what_to_what_and_the_creature_shows_it_at_once() => WholeGame.Play([static game =>
    {
        Assert.True(new PlanetPlayer(game).Fly(0));
        Assert.True(PlanetPlayer.TurnUntil(static () => TimeScale.Value == 1));
        var (run, hero) = (game.Get<MinigamesModel>().CurrentModel!, game.Get<HeroesModel>().MinigamePlayer);
        run.Debug_ForceIncreaseLevel();
        Assert.True(PlanetPlayer.TurnUntil(static () => ScreenLayers.Find("Option 1") is not null));
        // The first parameter on offer belongs to the button tapped below. It must be read while
        // the choice is open.
        var parameter = run.RandomUpgradeParameters![0];
        var before = hero.GetParameterValue(parameter);
        Assert.True(PlanetPlayer.TapWhenThere("Option 1"));
        // Both conditions are needed: the value has changed and the page has closed, so that the
        // gain is read after the choice is done.
        Assert.True(PlanetPlayer.TurnUntil(() => hero.GetParameterValue(parameter) != before && ScreenLayers.Find("Option 1") is null));
        var gain = World.Default.System<MinigamesSystem>().Gain;
        Assert.Contains(" → ", gain);
        // The full text with both numbers is compared only for upgrades that are given as plain
        // values. For the others the arrow has to do.
        if (parameter.GetBoostOutputType() == BoostOutputType.Value) Assert.EndsWith($" {BigString.ToString(before)} → {BigString.ToString(hero.GetParameterValue(parameter))}", gain);
        // The line of the gain must also go away by itself.
        Assert.True(PlanetPlayer.TurnUntil(static () => World.Default.System<MinigamesSystem>().Gain.Length == 0));
    }], content: "", beginning: PlanetPlayer.Beginning());

    /// <summary>He sees which planets there are, and no way home.</summary>
    [Fact]
    public void Whoever_asks_for_a_new_sky_in_another_land_is_shown_its_planets() => WholeGame.Play([static game =>
    {
        var (snow, arrows) = (game.Get<ConstructionsModel>().Get("campfire_1").Pos, World.Default.System<PlayerNavAidSystem>());
        // He stands 12 short of the campfire, in the land of the snow, and is given time for an
        // arrow to appear. None may be there beforehand, so the later check isn't spoiled by an
        // older one.
        RoundWalk.Stand(snow with { Z = snow.Z - 12 });
        TestInterface.Turn(60);
        Assert.Null(arrows.ShownWayEnd);
        StartEventFlowRunner.Show(game.App.FlowContext, game.Get<TimedEventsModel>().Get("Event_Sky_2")).Forget();
        TestInterface.Turn(150);
        // The page of the planets is on top and no way is shown, although he isn't where the sky
        // would normally be entered.
        Assert.Equal(("minigame_skirmora_selection_popup", null), (game.App.FlowContext.RootNavigator.Top.Name, arrows.ShownWayEnd));
        Assert.NotNull(ScreenLayers.Find("Fly"));
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));

    /// <summary>A film has run meanwhile, so he may still look elsewhere.</summary>
    [Fact]
    public void Whoever_goes_on_is_safe_until_his_first_step_and_the_giant_comes_from_afar() => WholeGame.Play([static game =>
    {
        Assert.True(new PlanetPlayer(game).Fly(0));
        Assert.True(PlanetPlayer.TurnUntil(static () => TimeScale.Value == 1));
        // With no listener a new level opens nothing. A page would stop time and spoil the
        // counting of bites.
        game.Get<MinigamesModel>().CurrentModel!.OnLevelChange = null; // no page comes in between
        var (hero, giant) = (game.Get<HeroesModel>().MinigamePlayer, default(Entity));
        // The giant appears only 3 away, much nearer than the 20 at least that must lie between
        // them after he goes on.
        World.Default.PublishNextFrame(new UnitSpawnRequestedEventData(FindZone("knocker"), "knocker", "knocker", hero.Position + 3 * Vector3.UnitX, 0));
        Assert.True(PlanetPlayer.TurnUntil(() => (giant = FindUnit("knocker")).IsAlive));
        World.Default.PublishNextFrame(new HeroDamageRequestedEvent(hero.entity, default, 1000, ignoreResist: true, visualEffect: false, isOwnDoing: true));
        Assert.True(PlanetPlayer.TapWhenThere("Go on"));
        Assert.True(PlanetPlayer.TurnUntil(() => !hero.IsDead));
        Assert.InRange(Vector3.Distance(giant.Get<PositionComponent>().position, hero.Position), 20, 40);
        Assert.True(PlanetPlayer.TurnUntil(static () => TimeScale.Value == 1));
        // Ten bites of 5 would take half of his 100, yet he must have lost nothing, for he hasn't
        // moved since he stood up.
        Bite(5);
        Assert.Equal(hero.Health, hero.CurrentHealth);
        // The first step ends the protection. From then on the same bites must cost him health.
        Input.KeyDown(KeyCode.D);
        Bite(4);
        Input.KeyUp(KeyCode.D);
        Assert.True(hero.CurrentHealth < hero.Health);

        // Bites twice a second, at frames 0, 30, 60 and so on, so five seconds bring ten bites.
        // Unlike the deadly blows elsewhere, these aren't published as his own doing.
        void Bite(int seconds)
        {
            for (var i = 0; i < seconds * 60; i++)
            {
                if (i % 30 == 0) World.Default.PublishNextFrame(new HeroDamageRequestedEvent(hero.entity, giant, 5, ignoreResist: true, visualEffect: false));
                Frame.Turn(1 / 60d);
            }
        }
    }], content: "", beginning: PlanetPlayer.Beginning());

    [Fact]
    public void The_first_wave_takes_no_more_than_a_third_of_his_health_in_five_seconds() => WholeGame.Play([static game =>
    {
        Assert.True(new PlanetPlayer(game).Fly(2));
        Assert.True(PlanetPlayer.TurnUntil(static () => TimeScale.Value == 1));
        game.Get<MinigamesModel>().CurrentModel!.OnLevelChange = null; // no page comes in between
        for (var i = 0; i < 180; i++) Frame.Turn(1 / 60d); // whoever has just come is spared
        var hero = game.Get<HeroesModel>().MinigamePlayer;
        // Nine tenths are dealt, but the first wave lets through a third at most. The lower bound
        // shows that the bites aren't ignored altogether.
        Assert.InRange(Lose(), 0.2, 0.34);
        // The same bites in the next wave must take at least seven tenths, so the limit holds for
        // the first wave only.
        game.App.ExecuteWithTransaction(new HandleMinigameStateCommand(MinigameState.IncreaseWaveIndex));
        Assert.InRange(Lose(), 0.7, 1);

        // Sets his health anew and gives back the share of it that he then loses. Bites of a tenth
        // come every 24 frames from frame 0 to 192, which makes nine, or 0.9 of his health. The
        // remaining frames let the last one take effect.
        double Lose()
        {
            game.App.ExecuteWithTransaction(new SetHeroHealthCommand(hero.Guid));
            for (var i = 0; i < 240; i++)
            {
                if (i % 24 == 0 && i < 200) World.Default.PublishNextFrame(new HeroDamageRequestedEvent(hero.entity, default, hero.Health / 10, ignoreResist: true, visualEffect: false));
                Frame.Turn(1 / 60d);
            }

            return 1 - (hero.CurrentHealth / hero.Health).ToDoubleUnsafe();
        }
    }], content: "", beginning: PlanetPlayer.Beginning(won: 2));

    [Fact]
    public void Who_stands_on_a_planet_reads_why_flyers_gather_around_him() => WholeGame.Play([static game =>
    {
        Assert.True(new PlanetPlayer(game).Fly(0));
        // No key is pressed, so he stands and the flyers gather. The text must not be there at the
        // very moment the crowd is noticed, only afterwards.
        Assert.True(PlanetPlayer.TurnUntil(() => game.Get<MinigamesModel>().CurrentModel!.IsCrowded, 20));
        Assert.False(IsSaid());
        Assert.True(PlanetPlayer.TurnUntil(IsSaid));

        static bool IsSaid() => ScreenLayers.Find(LocalizationService.Localize(UiConstants.Messages.SURROUNDED)) is not null;
    }], content: "", beginning: PlanetPlayer.Beginning());

    /// <summary>The edges of the screen turn red by it.</summary>
    [Fact]
    public void Many_small_bites_are_felt_like_one_blow() => WholeGame.Play([static game =>
    {
        Assert.True(new PlanetPlayer(game).Fly(2));
        Assert.True(PlanetPlayer.TurnUntil(static () => TimeScale.Value == 1));
        for (var i = 0; i < 180; i++) Frame.Turn(1 / 60d); // whoever has just come is spared
        var hero = game.Get<HeroesModel>().MinigamePlayer;
        // Twenty bites in two seconds, each an eightieth of his health, make a quarter together.
        // One bite alone is 0.0125, so a share of at least 0.1 can be reached only if they are
        // added up.
        for (var i = 0; i < 120; i++)
        {
            if (i % 6 == 0) World.Default.PublishNextFrame(new HeroDamageRequestedEvent(hero.entity, default, hero.Health / 80, ignoreResist: true, visualEffect: false));
            Frame.Turn(1 / 60d);
        }

        Assert.InRange(hero.LastDamageShare, 0.1f, 0.25f);
    }], content: "", beginning: PlanetPlayer.Beginning(won: 2));

    /// <summary>Who had nearly won still has.</summary>
    [Theory]
    [InlineData(6, 21)]
    [InlineData(90, 95)]
    public void A_giant_gets_back_little_while_somebody_decides_to_go_on(int left, int then) => Assert.Equal(then, MinigamesSystem.Rested(left, 100).ToDoubleUnsafe(), 0.001);

    [Fact]
    public void Whoever_falls_as_a_level_is_done_chooses_before_the_fight_goes_on() => WholeGame.Play([static game =>
    {
        var (hero, run) = (game.Get<HeroesModel>().MinigamePlayer, game.Get<MinigamesModel>());
        Assert.True(new PlanetPlayer(game).Fly(0));
        Assert.True(PlanetPlayer.TurnUntil(static () => TimeScale.Value == 1));
        // The level and the deadly blow come together, so a choice and a fall are both waiting for
        // an answer. He answers the fall first.
        run.CurrentModel!.Debug_ForceIncreaseLevel();
        World.Default.PublishNextFrame(new HeroDamageRequestedEvent(hero.entity, default, 1000, ignoreResist: true, visualEffect: false, isOwnDoing: true));
        Assert.True(PlanetPlayer.TapWhenThere("Go on"));
        // Taken after he has gone on, with the choice still open. The wave may move on by half a
        // second at most before the choice is made.
        var wave = run.CurrentModel.CurrentWaveTime;
        Assert.True(PlanetPlayer.TapWhenThere("Option 1"));
        Assert.InRange(run.CurrentModel.CurrentWaveTime - wave, 0, 0.5);
        // Upgrades start at level 1, so the sum of what lies above is the number of steps taken.
        // Exactly one says that the choice was neither lost nor given twice.
        Assert.Equal(1, run.CurrentModel.UpgradesList.Sum(parameter => run.CurrentModel.GetUpgradeLevel(parameter) - 1));
        Assert.False(hero.IsDead);
        Assert.Empty(game.Warnings);
    }], content: "", beginning: PlanetPlayer.Beginning());

    /// <summary>Nobody has to lose the same planet in the same way again.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void Whoever_fell_begins_his_next_flight_there_with_three_upgrades_for_nothing(int planet) => WholeGame.Play([game =>
    {
        var (player, minigames) = (new PlanetPlayer(game), game.Get<MinigamesModel>());
        // The first pass flies without a fall behind it and ends in one. That fall is what the
        // second pass builds on, so the order can't be turned round.
        foreach (var hasFallen in new[] { false, true })
        {
            Assert.True(player.Fly(planet));
            if (hasFallen) Assert.True(PlanetPlayer.TapWhenThere("All for free"));
            PlanetPlayer.TurnUntil(static () => TimeScale.Value == 1);
            // Counts upgrades above the starting level of 1, so three different ones must have
            // been raised, not one of them three times.
            Assert.Equal(hasFallen ? 3 : 0, minigames.CurrentModel!.UpgradesList.Count(parameter => minigames.CurrentModel.GetUpgradeLevel(parameter) > 1));

            World.Default.PublishNextFrame(new HeroDamageRequestedEvent(game.Get<HeroesModel>().MinigamePlayer.entity, default, 1000, ignoreResist: true, visualEffect: false, isOwnDoing: true));
            // Giving up ends the flight, and the pages after it are tapped away until none is
            // left, so that the next pass can start from home.
            Assert.True(PlanetPlayer.TapWhenThere("Give up"));
            while (PlanetPlayer.TapWhenThere("Go on"))
            {
            }

            Assert.False(game.Data.IsPlayingGalaxySkirmora);
        }
    }], content: "", beginning: PlanetPlayer.Beginning(won: planet));

    /// <summary>His usual bite takes 5 of 100. A halt to aim is none.</summary>
    [Theory]
    [InlineData("knocker", 0.5, 1, 5, 10)]
    [InlineData("knocker", 6, 1, 18, 18)] // his first blows take longer
    [InlineData("old_knocker", 4, 1, 25, 25)]
    public void The_giant_hits_hardest_who_stands(string kind, double seconds, int bites, double least, double most) => WholeGame.Play([game =>
    {
        Assert.True(new PlanetPlayer(game).Fly(0));
        Assert.True(PlanetPlayer.TurnUntil(static () => TimeScale.Value == 1));
        var hero = game.Get<HeroesModel>().MinigamePlayer;
        // The zone is the same for each kind. The giant appears 100 away, so that he doesn't
        // strike by himself while the hero walks and stands.
        World.Default.PublishNextFrame(new UnitSpawnRequestedEventData(FindZone("knocker"), "knocker", kind, hero.Position + 100 * Vector3.UnitX, 0));
        var giant = default(Entity);
        Assert.True(PlanetPlayer.TurnUntil(() => (giant = FindUnit(kind)).IsAlive));
        // Walking for three seconds uses up the protection of a newcomer and makes the standing
        // begin at a known moment, when the key is released.
        Input.KeyDown(KeyCode.D);
        Turn(3); // who has just come is spared
        Input.KeyUp(KeyCode.D);
        // This is the time he stands, from a halt of half a second, which still counts as aiming,
        // to six seconds, after which a bite of 5 costs 18.
        Turn(seconds);
        foreach (var other in World.Default.Filter.With<UnitComponent>().Build())
            if (other != giant) World.Default.PublishNextFrame(new UnitDestroyRequestedEventData(other)); // only his bite counts
        Turn(0.05);
        var before = hero.Health;
        for (var bite = 0; bite < bites; bite++)
        {
            // Healed before each bite, so that what is measured at the end is the last one alone
            // and not the sum of them all.
            game.App.ExecuteWithTransaction(new SetHeroHealthCommand(hero.Guid));
            // Damage still kept as temporary is taken off here and again at the end. Otherwise
            // harm that has been dealt but not yet entered would be missed.
            before = hero.CurrentHealth - hero.TemporaryDamage;
            World.Default.PublishNextFrame(new HeroDamageRequestedEvent(hero.entity, giant, 5, ignoreResist: true, visualEffect: false));
            Turn(0.05);
        }

        Assert.InRange((before - hero.CurrentHealth + hero.TemporaryDamage).ToDoubleUnsafe(), least, most);

        // Turns whole frames of a sixtieth: 0.05 seconds are three frames, just enough for a
        // published blow to land.
        static void Turn(double seconds)
        {
            for (var i = 0; i < seconds * 60; i++) Frame.Turn(1 / 60d);
        }
    }], content: "", beginning: PlanetPlayer.Beginning());

    /// <summary>Whoever would hide his face is drawn beside it, and beside him is the void.</summary>
    [Fact]
    public void Whoever_fights_at_the_edge_of_a_planet_sees_them_all_on_the_land() => WholeGame.Play([static game =>
    {
        const float OnTheEdge = 1.5f;
        Assert.True(new PlanetPlayer(game).Fly(2));
        PlanetPlayer.TapWhenThere("Decline", 3);
        var (run, aside) = (game.Get<MinigamesModel>().CurrentModel!, 0);
        while (!run.IsFinalBossFight) World.Default.Execute(new HandleMinigameStateCommand(MinigameState.IncreaseWaveIndex));
        // Those who are jumping at him are left out, since they have left the ground on purpose.
        // The filter is built once and asked anew in each frame.
        var drawn = World.Default.Filter.With<UnitComponent>().With<UnitAsideComponent>().Without<UnitFsmStates.JumpingToHero>().Build();
        // He walks nine seconds in each of the four directions, so that he comes to different
        // edges of the planet.
        foreach (var key in new[] { KeyCode.D, KeyCode.S, KeyCode.A, KeyCode.W })
        {
            Input.KeyDown(key);
            for (var frame = 0; frame < 9 * 60; frame++)
            {
                run.HealHero();
                Frame.Turn(1 / 60d);
                foreach (var unit in drawn)
                {
                    // Counts each unit drawn more than 3 beside its place, in each frame. The
                    // number proves at the end that the case really occurred, and the test didn't
                    // pass just because nobody was drawn aside.
                    if (unit.Get<UnitAsideComponent>().offset.Length() > 2 * OnTheEdge) aside++;
                    // The height is set to zero, because only the place on the ground is asked
                    // for. It may lie up to 1.5 from the nearest land.
                    var seen = UnitAsideComponent.PositionOf(unit) with { Y = 0 };
                    Assert.True(World.Default.Ground.Nearest(seen, OnTheEdge, out _), $"{unit.Get<UnitComponent>().model.Key} is seen at {seen:0}");
                }
            }

            Input.KeyUp(key);
        }

        Assert.True(aside > 60, $"Only in {aside} frames somebody was drawn beside his place");
    }], content: "", beginning: PlanetPlayer.Beginning("Event_Sky_2", won: 2));

    /// <summary>Beyond the edge is only the void.</summary>
    [Theory]
    [InlineData(KeyCode.S, 0.25f, 0.4f)]
    [InlineData(KeyCode.W, 0.55f, 0.75f)]
    public void At_the_edge_of_a_planet_the_view_leans_to_its_middle_and_he_stays_well_in_sight(KeyCode way, float lowest, float highest) => WholeGame.Play([game =>
    {
        Assert.True(new PlanetPlayer(game).Fly(0));
        Assert.True(PlanetPlayer.TurnUntil(static () => TimeScale.Value == 1));
        var (run, hero) = (game.Get<MinigamesModel>().CurrentModel!, game.Get<HeroesModel>().MinigamePlayer);
        Input.KeyDown(way);
        // Six seconds of walking bring him to the edge. Healing keeps him on his feet meanwhile.
        for (var frame = 0; frame < 6 * 60; frame++)
        {
            run.HealHero();
            Frame.Turn(1 / 60d);
        }

        Input.KeyUp(way);
        // The height in the picture has a range of its own for each direction: walking with S he
        // ends in the lower part, with W in the upper one, both well away from the border.
        Assert.InRange(Camera.Main!.ToViewport(hero.Position).Y, lowest, highest);
    }], content: "", beginning: PlanetPlayer.Beginning());

    /// <summary>He may think for long on the page of his fall.</summary>
    [Fact]
    public void Whoever_goes_on_finds_them_as_hurt_as_he_left_them() => WholeGame.Play([static game =>
    {
        var (player, units, run) = (new PlanetPlayer(game), World.Default.Filter.With<UnitComponent>().Without<UnitCatchingMarker>().Build(), game.Get<MinigamesModel>());
        Assert.True(player.Fly(1));
        var unit = default(Entity);
        // The unit is assigned inside the condition, so the wait ends with one in hand. Until
        // there is one, the default entity isn't alive and the wait goes on.
        Assert.True(PlanetPlayer.TurnUntil(() => TimeScale.Value == 1 && (unit = Find()).IsAlive));
        // Brought down to a fifth, so that there is room to recover. At full health a regeneration
        // that works would look like one that rests.
        unit.Get<UnitComponent>().currentHealth = unit.Get<UnitComponent>().model.MaxHealth * 0.2;
        foreach (var recovers in new[] { false, true })
        {
            var before = unit.Get<UnitComponent>().currentHealth;
            // While the run counts him as dead the others must not recover. The second pass takes
            // the mark away and shows that they otherwise do.
            run.CurrentModel!.IsDead = !recovers;
            // The system is updated directly by one second. No frame is turned in between, so
            // nothing else in the game can change the health that is compared.
            World.Default.System<UnitHealthRegenSystem>().Update(1);
            Assert.Equal(recovers, unit.Get<UnitComponent>().currentHealth > before);
        }

        Entity Find()
        {
            foreach (var one in units)
                if (one.Get<UnitComponent>().isMinigame) return one;
            return default;
        }
    }], content: "", beginning: PlanetPlayer.Beginning(won: 1));

    [Fact]
    public void Whoever_falls_while_the_run_stands_is_asked_afterwards() => WholeGame.Play([static game =>
    {
        var (player, hero, run) = (new PlanetPlayer(game), game.Get<HeroesModel>().MinigamePlayer, World.Default.System<MinigamesSystem>());
        Assert.True(player.Fly(1));
        Assert.True(PlanetPlayer.TurnUntil(static () => TimeScale.Value == 1));
        // The system that would ask him is switched off while he falls. It misses the moment of
        // the fall and must notice the state when it runs again.
        run.Enabled = false;
        World.Default.PublishNextFrame(new HeroDamageRequestedEvent(hero.entity, default, 1000, ignoreResist: true, visualEffect: false, isOwnDoing: true));
        Assert.True(PlanetPlayer.TurnUntil(() => hero.IsDead));
        for (var i = 0; i < 10; i++) Frame.Turn(PlayedPlace.Step);
        run.Enabled = true;
        Assert.True(PlanetPlayer.TurnUntil(static () => ScreenLayers.Find("Give up") is not null, 10));
    }], content: "", beginning: PlanetPlayer.Beginning(won: 1));

    /// <summary>The next start finds what lay on the disk at that moment. What was paid for a flight is gone, as for anybody who quits.</summary>
    [Theory]
    [InlineData("after paying", 8, 1, 0)]
    [InlineData("in a wave", 8, 1, 0)]
    [InlineData("at a choice", 8, 1, 0)]
    [InlineData("on the page of a fall", 8, 1, 0)]
    [InlineData("on the page of a victory", 9, 2, 8)]
    [InlineData("between two milestones", 10, 2, 15)]
    public void Whoever_is_thrown_out_on_a_planet_loses_and_gains_no_more_than_the_flight(string when, int tickets, int won, int gems)
    {
        // Holds a copy of the player's data as it was at the chosen moment. The second game below
        // starts from this copy and not from what the first one leaves at its end.
        var kept = Directory.CreateTempSubdirectory("grellix-kill-").FullName;
        var isBetweenMilestones = when == "between two milestones";
        // Between two milestones two planets are won and none is claimed, so that two are due. In
        // the other cases the one won planet has been claimed already and adds no gems of its own.
        var beginning = PlanetPlayer.Beginning(won: isBetweenMilestones ? 2 : 1).KnowingSteps().With(data => data.MinigameEventsData.Lookup.GetOrCreate("Event_Sky_1", out _).LastMilestoneClaimed.Value = isBetweenMilestones ? 0 : 1);
        WholeGame.Play([game =>
        {
            var (player, hero) = (new PlanetPlayer(game), game.Get<HeroesModel>());
            if (isBetweenMilestones)
            {
                // Opening the list of planets pays what is due. The wait ends as soon as the first
                // milestone is claimed, with the second still to come.
                World.Default.InitiateFlow(new OpenMinigamePlanetSelectionPopupFlow(game.Get<TimedEventsModel>().Get("Event_Sky_1"))).Forget();
                Assert.True(PlanetPlayer.TurnUntil(() => game.Get<MinigameEventsModel>().Get("Event_Sky_1").LastMilestoneClaimed == 1));
            }
            else if (when == "after paying")
            {
                // Just one frame is turned: the flight is paid for, but he hasn't arrived.
                World.Default.InitiateFlow(new FlyToPlanetFlow(game.Get<MinigameEventsModel>().Get("Event_Sky_1"), 1)).Forget();
                Frame.Turn(PlayedPlace.Step);
            }
            else
            {
                Assert.True(player.Fly(1));
                Assert.True(PlanetPlayer.TurnUntil(static () => TimeScale.Value == 1)); // a slow start protects
                using (game.App.UserDataService.Root.BeginTransactionScope()) hero.MinigamePlayer.Data.Currencies["Metall1"] = 2;
                if (when == "on the page of a victory") World.Default.System<MinigamesSystem>().FinishGame();
                else if (when == "on the page of a fall") World.Default.PublishNextFrame(new HeroDamageRequestedEvent(hero.MinigamePlayer.entity, default, 1000, ignoreResist: true, visualEffect: false, isOwnDoing: true));
                else if (when == "at a choice") game.Get<MinigamesModel>().CurrentModel!.Debug_ForceIncreaseLevel();
                // The page to wait for follows from the case: an option at a choice, giving up
                // after a fall, going on after a victory. In a wave there is none, so the time of
                // the wave is waited for.
                if (when != "in a wave")
                    Assert.True(PlanetPlayer.TurnUntil(() => ScreenLayers.Find(when == "at a choice" ? "Option 1" : when.EndsWith("fall") ? "Give up" : "Go on") is not null, 60));
                else Assert.True(PlanetPlayer.TurnUntil(() => game.Get<MinigamesModel>().CurrentModel!.CurrentWaveTime > 1));
            }

            Assert.True(SpinWait.SpinUntil(static () => !File.Exists(UserDataStatics.UserDataTempFilePath), 30_000)); // what has just happened waits for a busy disk
            // Copied while the game is still running, so nothing that it saves on closing gets in.
            CopyFolder(PlayerData.PathOf(""), kept);
        }], content: "", beginning: beginning);

        WholeGame.Play([game =>
        {
            for (var i = 0; i < 200; i++) Frame.Turn(PlayedPlace.Step);
            while (PlanetPlayer.TapWhenThere("Go on", 3)) // what was won and not yet claimed
            {
            }

            // Opening the list gives outstanding milestones the chance to be paid. Only afterwards
            // are the totals final, and they show whether something was paid twice or lost.
            World.Default.InitiateFlow(new OpenMinigamePlanetSelectionPopupFlow(game.Get<TimedEventsModel>().Get("Event_Sky_1"))).Forget();
            for (var i = 0; i < 60; i++) Frame.Turn(PlayedPlace.Step);
            while (PlanetPlayer.TapWhenThere("Go on", 3))
            {
            }

            var (currencies, sky) = (game.Get<CurrenciesModel>(), game.Get<MinigameEventsModel>().Get("Event_Sky_1"));
            // After a victory 8 gems are expected from the flight and 10 from this milestone, so
            // 18. Between two milestones the 15 already contain both.
            var milestones = won == 2 && !isBetweenMilestones ? 10 : 0; // the second one, which the list pays
            Assert.Equal((false, 1f, tickets, won, gems + milestones), (
                game.Data.IsPlayingGalaxySkirmora, TimeScale.Value, currencies.Get(CurrencyKeys.MinigameTicket).Amount.RoundToIntUnsafe(), sky.PlanetsFinished, currencies.Get(CurrencyKeys.HardCurrency).Amount.RoundToIntUnsafe()));
            // The metal was in the purse of the flight. Only the victory brings it home, as the
            // other cases end the run without a result.
            Assert.Equal(when.EndsWith("victory") ? 2 : 0, currencies.Get("Metall1").Amount.RoundToIntUnsafe());
        }], content: "", prepare: folder => CopyFolder(kept, folder));
        Directory.Delete(kept, recursive: true);

        // Keeps the tree below the folder: the relative path is put under the target and its
        // folder is made first, because File.Copy doesn't create it. Existing files aren't
        // overwritten but make the copy throw, so the target must not hold them yet.
        static void CopyFolder(string from, string to)
        {
            foreach (var file in Directory.GetFiles(from, "*", SearchOption.AllDirectories))
            {
                if (Path.GetFileName(file) == "lock" || file.EndsWith(".tmp", StringComparison.Ordinal)) continue; // the running game holds the one, and is writing the other
                var copy = Path.Combine(to, Path.GetRelativePath(from, file));
                Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
                File.Copy(file, copy);
            }
        }
    }

    /// <summary>The first flight is free.</summary>
    [Theory]
    [InlineData(0, "STARS_QUIT_TEXT")]
    [InlineData(1, "STARS_QUIT_PAID_TEXT")]
    public void Who_wants_to_leave_hears_what_he_loses(int planet, string text) => WholeGame.Play([game =>
    {
        // The planet decides about the text: the first costs nothing to fly to, while for the
        // second he has paid Tickets which he loses by quitting.
        Assert.True(new PlanetPlayer(game).Fly(planet));
        World.Default.InitiateFlow(new OpenMinigameQuitPopupFlow(), checkSingle: false).Forget();
        Assert.True(PlanetPlayer.TurnUntil(() => ScreenLayers.Find(LocalizationService.Localize(text)) is not null));
    }], content: "", beginning: PlanetPlayer.Beginning(won: planet));

    [Fact]
    public void The_world_stands_as_long_as_any_page_wants_it_to() => WholeGame.Play([static game =>
    {
        Assert.True(new PlanetPlayer(game).Fly(0));
        World.Default.InitiateFlow(new OpenMinigameQuitPopupFlow(), checkSingle: false).Forget();
        PlanetPlayer.TapWhenThere("Stay"); // now it starts slowly
        // Two pages are opened over the same fight, and each wants the world to stand. Closing one
        // must not set time going for the other.
        World.Default.InitiateFlow(new OpenMinigameSupplyDropPopupFlow(), checkSingle: false).Forget();
        World.Default.InitiateFlow(new OpenMinigameChooseUpgradePopupFlow(IsStartStrong: false), checkSingle: false).Forget();
        Assert.True(PlanetPlayer.TapWhenThere("Option 1"));
        // Two seconds are turned with one page still open. Time that began again with some delay
        // would be noticed here.
        for (var i = 0; i < 120; i++) Frame.Turn(1 / 60d);
        Assert.Equal(0, TimeScale.Value);
        Assert.True(PlanetPlayer.TapWhenThere("Heart"));
        Assert.True(PlanetPlayer.TurnUntil(static () => TimeScale.Value == 1));
        // The heart was chosen on the second page, so 130 instead of 100 shows that this choice
        // took effect as well.
        Assert.Equal(130, game.Get<HeroesModel>().MinigamePlayer.Health.RoundToIntUnsafe());
    }], content: "", beginning: PlanetPlayer.Beginning());

    [Fact]
    public void The_fight_stands_behind_the_settings() => WholeGame.Play([static game =>
    {
        Assert.True(new PlanetPlayer(game).Fly(0));
        Assert.True(PlanetPlayer.TurnUntil(static () => TimeScale.Value == 1));
        World.Default.InitiateFlowOfTap(new OpenSettingsFlow()).Forget();
        // One frame lets the page open before the playtime is noted. From then on the time played
        // must not change at all, over 1200 turns.
        Frame.Turn(1 / 60d);
        var played = game.Get<MinigamesModel>().CurrentModel!.TotalPlaytime;
        TestInterface.Turn(60 * 20);
        Assert.Equal((played, "settings_menu"), (game.Get<MinigamesModel>().CurrentModel!.TotalPlaytime, game.App.Navigator!.Top.Name));
        Assert.True(game.App.Navigator.Back());
        Assert.True(PlanetPlayer.TurnUntil(static () => TimeScale.Value == 1));
    }], content: "", beginning: PlanetPlayer.Beginning());

    /// <summary>A small giant leaves a crate, so he may still be caught.</summary>
    [Fact]
    public void A_full_bar_ends_the_wave_unless_a_small_giant_is_there() => WholeGame.Play([static game =>
    {
        Assert.True(new PlanetPlayer(game).Fly(2));
        PlanetPlayer.TapWhenThere("Decline", 1);
        var planet = game.Get<MinigamesModel>().CurrentModel!;
        Input.KeyDown(KeyCode.W); // who stands has a crowd around him
        Assert.True(PlanetPlayer.TurnUntil(() => TimeScale.Value == 1 && planet.IsWaveActive));
        // With no small giant about, the full bar is enough to bring the next wave within the
        // limit.
        Assert.True(Fill(1, 6));
        Assert.True(PlanetPlayer.TapWhenThere("Option 1"));
        Assert.True(PlanetPlayer.TurnUntil(static () => FindUnit("great_dasher").IsAlive));
        Input.KeyUp(KeyCode.W);
        Input.KeyDown(KeyCode.S); // at the edge he would stand
        // Now the dasher is there, and the bar must not end the wave. The second condition makes
        // sure that the wave isn't close to ending by its own time, which would prove nothing
        // about the bar.
        Assert.False(Fill(2, 0.5) || planet.CurrentWaveTime > planet.TotalWaveTime * 0.9f);
        // With the dasher gone, nothing else holds the wave back, and the same full bar must end
        // it.
        World.Default.PublishNextFrame(new UnitDestroyRequestedEventData(FindUnit("great_dasher")));
        Assert.True(Fill(2, 12));

        // Gives true as soon as the wave has the given index, and false when the time is up. Each
        // check fills the bar again, heals him and lifts the time of the wave to at least half.
        // The index must be 1 or more, because the upgrade time of the wave before it is changed.
        bool Fill(int wave, double seconds) => PlanetPlayer.TurnUntil(() =>
        {
            if (planet.WaveIndex == wave) return true;
            planet.UpgradeTimes[wave - 1] = 0.01f; // what he catches keeps the bar full
            planet.HealHero();
            (planet.CurrentWaveTime, planet.LevelProgress) = (MathF.Max(planet.CurrentWaveTime, planet.TotalWaveTime * 0.5f), 1);
            return false;
        }, seconds);
    }], content: "", beginning: PlanetPlayer.Beginning(won: 2));

    [Fact]
    public void No_crate_opens_once_the_planet_is_won() => WholeGame.Play([static game =>
    {
        Assert.True(new PlanetPlayer(game).Fly(2));
        var planet = game.Get<MinigamesModel>().CurrentModel!;
        // The dasher's crate and the victory are announced for the same frame, with the crate
        // first, so the two compete for the screen.
        World.Default.PublishNextFrame(new UnitEatenOnDifferentPlanetEvent("great_dasher"));
        World.Default.PublishNextFrame(new UnitEatenOnDifferentPlanetEvent(planet.FinalBossKey)); // both in one frame
        Assert.True(PlanetPlayer.TurnUntil(() => planet.IsFinished));
        // A crate is also asked for directly once the planet is won. After the celebration the
        // page of the victory must still be the one on top.
        World.Default.InitiateFlow(new OpenMinigameSupplyDropPopupFlow(), checkSingle: false).Forget();
        TestInterface.Turn(60 * 3); // first he is celebrated
        Assert.Equal("minigame_victory_popup", game.App.FlowContext.RootNavigator.Top.Name);
    }], content: "", beginning: PlanetPlayer.Beginning(won: 2));

    [Fact]
    public void A_slow_start_protects_whatever_speed_the_developers_have_chosen() => WholeGame.Play([static game =>
    {
        Assert.True(new PlanetPlayer(game).Fly(0));
        var hero = game.Get<HeroesModel>().MinigamePlayer;
        // A low speed set by the developers isn't the slow motion of a start. The hit of 10 must
        // land and leave 90 of 100.
        TimeScale.DeveloperFactor = 0.5f;
        Assert.Equal(90, HealthAfterHit());
        // Now the opposite: the factor is high and slow motion is on. The second hit must be held
        // off, so the health stays at 90 and doesn't fall to 80.
        TimeScale.DeveloperFactor = 20;
        _ = TimeScale.SlowMotion(10);
        for (var i = 0; i < 60; i++) Frame.Turn(1 / 60d);
        Assert.Equal(90, HealthAfterHit());

        // Two frames are enough for the published hit. Temporary damage is taken off, so that a
        // hit which is still being entered counts already.
        int HealthAfterHit()
        {
            World.Default.PublishNextFrame(new HeroDamageRequestedEvent(hero.entity, default, 10, ignoreResist: true, visualEffect: false, isOwnDoing: true));
            for (var i = 0; i < 2; i++) Frame.Turn(1 / 60d);
            return (hero.CurrentHealth - hero.TemporaryDamage).RoundToIntUnsafe();
        }
    }], content: "", beginning: PlanetPlayer.Beginning());

    [Theory]
    [InlineData("Event_Sky_1")]
    [InlineData("Event_Sky_2", Traits = ["Pace", "hours"])]
    [InlineData("Event_Sky_3", Traits = ["Pace", "hours"])]
    [InlineData("Event_Sky_4", Traits = ["Pace", "hours"])]
    public void Who_stands_loses_each_planet_however_much_he_has_trained(string sky) => WholeGame.Play([game =>
    {
        var player = new PlanetPlayer(game) { Skill = "idle" };
        for (var planet = 0; planet < 3; planet++)
        {
            // Progress is set by hand before each flight, so that the planet of this pass is the
            // next in turn even though the one before it was lost.
            using (game.App.UserDataService.Root.BeginTransactionScope())
            {
                game.Data.MinigameEventsData.Lookup[sky].PlanetsFinished.Value = planet;
                foreach (var one in game.Get<MinigamesModel>().Values) one.Data.RanCount.Value = 1; // he has fallen there, so he begins stronger
            }

            // One run is asked for, so one report comes back, and Single would throw if there were
            // more or none.
            Assert.StartsWith("lost", player.PlayAgainAndAgain(planet, [1]).Single());
        }

        // Puts the progress back to the second planet for the runs that follow, as the loop has
        // left it at the third.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.MinigameEventsData.Lookup[sky].PlanetsFinished.Value = 1;
        var runs = new PlanetPlayer(game) { Skill = "shuffling" }.PlayAgainAndAgain(1, [1, 2, 3, 4, 5]).ToList();
        // Of five runs at most two may pass without a fall. The reports are shown on failure.
        Assert.True(runs.Count(static run => run.Contains("falls 0")) < 3, string.Join('\n', runs)); // steps to and fro are no way out, but for luck, or on the first planet
    }], content: "", beginning: PlanetPaceTests.Train(PlanetPlayer.Beginning(sky)));

    [Theory]
    [InlineData("Event_Sky_1")]
    [InlineData("Event_Sky_2")]
    [InlineData("Event_Sky_3")]
    [InlineData("Event_Sky_4")]
    public void With_a_full_wave_the_view_has_50000_triangles_at_most(string sky) => WholeGame.Play([game =>
    {
        for (var planet = 0; planet < 3; planet++)
        {
            using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.MinigameEventsData.Lookup[sky].PlanetsFinished.Value = planet;
            var player = new PlanetPlayer(game);
            Assert.True(player.Fly(planet));
            if (planet > 0) PlanetPlayer.TapWhenThere("Decline");
            // Goes two waves further at once, and the stay that follows gives the creatures time
            // to gather before the picture is measured.
            for (var wave = 0; wave < 2; wave++) World.Default.Execute(new HandleMinigameStateCommand(MinigameState.IncreaseWaveIndex));
            player.Stand(10);
            // The count is taken from the state of the render world, so it is updated once more
            // after the last frame.
            RenderWorld.Current.Update();
            // The lower bound guards against measuring an empty picture, which would keep any
            // upper limit.
            Assert.InRange(RenderWorld.Current.See(Camera.Main!).TriangleCount, 5_000, 50_000);
            World.Default.InitiateFlow(new FlyHomeFlow(EmptyCargo: true), checkSingle: false).Forget();
            // He must be home with all pages closed before the next pass can fly.
            Assert.True(PlanetPlayer.TurnUntil(() => !game.Data.IsPlayingGalaxySkirmora && game.App.Navigator!.Count == 1));
        }
    }], content: "", beginning: PlanetPlayer.Beginning(sky));

    /// <summary>
    /// Gives the first unit whose model has the key, or the default entity if there is none. That
    /// one isn't alive, so callers ask IsAlive before they use it, and some wait on it until the
    /// unit has appeared.
    /// </summary>
    static Entity FindUnit(string key)
    {
        foreach (var one in World.Default.Filter.With<UnitComponent>().Build())
            if (one.Get<UnitComponent>().model.Key == key) return one;
        return default;
    }

    /// <summary>
    /// Gives the first zone with the key, or the default entity. Callers hand the result straight
    /// to a spawn request, so the key must belong to a zone of the planet they are on.
    /// </summary>
    static Entity FindZone(string key)
    {
        foreach (var one in World.Default.Filter.With<UnitZoneComponent>().Build())
            if (one.Get<UnitZoneComponent>().key == key) return one;
        return default;
    }
}
