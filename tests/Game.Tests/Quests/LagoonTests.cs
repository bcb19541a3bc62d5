/*
 * Plays the Lagoon from a kept game: its quests, its raft, the landmarks and rings that Pearls
 * open, and the creatures that live there. Tests of pages, films and quests use WholeGame and
 * TestInterface, with a Beginning that sets the raft's level and the Pearls. Tests of the hunt use
 * Play, which enters the scene in a PlayedPlace, and move hero and creatures by hand to set up a
 * case. Find, Steer, FindLandmark, Next and Finish serve several of them. Nearly all first let
 * some time pass, so that the scene has settled before anything is measured.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

public class LagoonTests
{
    /// <summary>Whatever level the raft has, also in a game that was there before these quests.</summary>
    [Theory]
    [InlineData(1), InlineData(5), InlineData(7), InlineData(9)]
    public void The_line_has_a_goal_there_until_the_raft_has_its_last_level(int raft) => WholeGame.Play(
        [
            game =>
            {
                TestInterface.Turn(60);
                // Takes whatever can be finished already and asks for the next quest after each,
                // since a reward moves the line on. It stops at the first goal that is still open,
                // and that one has to lie in the Lagoon.
                for (var quest = Next(game); game.Get<QuestGoalsModel>().Get(quest).CanFinish; quest = Next(game)) Finish(game, quest);
                Assert.Equal("Lagoon", game.Get<QuestsModel>().Get(Next(game)).Def.location);
            },
        ],
        content: "", beginning: new Beginning(KeptGame.Read("Lagoon")).With("raft", raft));

    /// <summary>His rocket is whole, and the line calls him to it.</summary>
    [Fact]
    public void Whoever_has_brought_something_to_the_raft_can_take_the_reward_anywhere() => WholeGame.Play(
        [
            static game =>
            {
                TestInterface.Turn(60);
                RoundWalk.Stand(new Vector3(-40, 0, 0));
                TestInterface.Turn(120);
                // Read only after he has stood away from the raft for a while, so the reward must
                // be on offer there and not just beside it.
                var line = QuestReworkToastWidget.GlobalKey.Current!;
                Assert.True(line.CanTake);
                TestInterface.Tap("Claim");
                TestInterface.Turn(60);
                Assert.True(game.Get<QuestsModel>().Get("Quest_Wisps").IsFinished);
            },
        ],
        content: "", beginning: new[] { "Raft_First", "35", "Stars_Raft", "Lagoon_Upgrades", "9", "Rocket_1", "Rocket_2", "Rocket_3_1", "Rocket_3", "Rocket_4_1", "Rocket_4" }
            .Aggregate(new Beginning(KeptGame.Read("Lagoon")).With("raft", 8).Owning(80, "Wisp_Spark"), static (beginning, quest) => beginning.After($"Quest_{quest}")));

    [Fact]
    public void Who_has_the_whole_raft_already_gets_its_costume() => WholeGame.Play(
        [
            static game =>
            {
                TestInterface.Turn(60);
                Finish(game, "Quest_Raft_Pearl");
                // The costume may sit inside another drop, so the queued ones are unfolded before
                // the search.
                Assert.Contains(game.Data.Drops.Dict.SelectMany(static queued => DropUtils.GetAllDrops(queued.Drop)), static drop => drop.ItemKey == "Skin_Pearl");
            },
        ],
        content: "", beginning: new Beginning(KeptGame.Read("Lagoon")).With("raft", 10));

    /// <summary>In the corner, as at home, and the nest's own stay at home.</summary>
    [Fact]
    public void The_raft_sells_upgrades_for_Pearls() => WholeGame.Play(
        [
            static game =>
            {
                TestInterface.Turn(60);
                // The hero is read live, so his speed has to be noted before the purchase to have
                // something to compare with.
                var (hero, speed) = (game.Get<HeroesModel>().LocationPlayer, game.Get<HeroesModel>().LocationPlayer.MovementSpeed);
                TestInterface.Tap("Upgrades");
                TestInterface.Turn(60);
                // The button is found by its price: of 100 Pearls 70 are left, and his speed has
                // grown by 3.
                TestInterface.Tap("30");
                TestInterface.Turn();
                Assert.Equal((3, 70), (hero.MovementSpeed - speed, game.Data.Currencies.Get("Pearl").Amount.Value));
            },
        ],
        content: "", beginning: new Beginning(KeptGame.Read("Lagoon")).Owning(100, "Pearl"));

    /// <summary>Their icons still fly as he opens the page, and what he can pay is green there.</summary>
    [Fact]
    public void Beside_prices_all_Pearls_are_counted_that_he_has_just_sold() => WholeGame.Play(
        [
            static game =>
            {
                TestInterface.Turn(60);
                var (hero, pearls) = (game.Get<HeroesModel>().LocationPlayer, game.Get<CurrenciesModel>().Get("Pearl"));
                // Pearls and load change in one transaction, so nothing sees him with the one and
                // without the other.
                using (game.App.UserDataService.Root.BeginTransactionScope()) (hero.Data.Currencies["Pearl"], hero.Data.Cargo.Value) = (1000, 10);
                RoundWalk.Stand(game.Get<ConstructionsModel>().Get("raft").Pos);
                // Ends as soon as the sale is booked, while the icons are still on their way. A
                // fixed wait could outlast them, and the next assert would find no gap between the
                // two amounts.
                for (var i = 0; i < 60 && pearls.Amount < 1000; i++) TestInterface.Turn();
                // 100 from the beginning and 1000 sold make 1100, while the display still stands
                // at 100.
                Assert.Equal((1100, 100), (pearls.Amount, pearls.AmountWithDelayedVisualization));
                NavigatorRoutes.PushUpgradesMenu(game.App.FlowContext.RootNavigator, null).Forget();
                TestInterface.Turn(5);
                // Opening the page has to bring the display up to the full amount, or he would see
                // prices as too high that he can pay.
                Assert.Equal(1100, pearls.AmountWithDelayedVisualization);
            },
        ],
        content: "", beginning: new Beginning(KeptGame.Read("Lagoon")).Owning(100, "Pearl"));

    /// <summary>The bar at the top has counted towards them. He stands near their ring, and has just sold.</summary>
    [Theory]
    [InlineData("wisps", 0, 150)]
    [InlineData("croakers", 1500, 100)]
    public void Whoever_has_earned_new_animals_hears_who_they_are_and_sees_them(string ring, int earned, int more) => WholeGame.Play(
        [
            game =>
            {
                // Has to come before the Pearls do, as the film waits for a calm moment that the
                // test gives it with Answer below.
                World.Default.System<CalmSystem>().AwaitSteps(hasArrived: true);
                TestInterface.Turn(120);
                // The two cases cross their goals from just below: 0 + 150 for the wisps, 1500 +
                // 100 for the croakers.
                using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Get("Pearl").AddAmount(more);
                TestInterface.Await(LocalizationService.Localize($"ZONE_OPENED_{ring}"));
                World.Default.System<CalmSystem>().Answer(10); // he takes a reward
                // Waits for the film without a fixed time, but gives up after 900 turns, and the
                // assert after it then says that the view has never left him.
                for (var i = 0; i < 900 && !Showing.IsViewAway; i++) TestInterface.Turn();
                Assert.True(Showing.IsViewAway);
                TestInterface.Turn(90);
                // The point of the ground in the middle of the picture must lie within 20 of the
                // ring, so the view shows the animals and hasn't merely left the hero.
                Assert.InRange(Vector3.Distance(Camera.Main!.GroundAt(new Vector2(0.5f))!.Value, game.Get<UnitZonesModel>().Get(ring).Pos), 0, 20);
                TestInterface.Turn(600);
                Assert.True(Showing.IsViewAway); // he has all the time to read
                TestInterface.Tap("continue");
                TestInterface.Turn(120);
                Assert.False(Showing.IsViewAway);
            },
        ],
        content: "", beginning: earned > 0 ? new Beginning(KeptGame.Read("Lagoon")).Owning(earned, "Pearl") : new Beginning(KeptGame.Read("Lagoon")));

    /// <summary>What the bar has promised he has at once. He sees what it comes from, and finds it there again.</summary>
    [Fact]
    public void A_landmark_that_he_has_earned_brings_an_arm_and_is_shown() => WholeGame.Play(
        [
            static game =>
            {
                World.Default.System<CalmSystem>().AwaitSteps(hasArrived: true);
                TestInterface.Turn(120);
                // The number of arms is noted as a plain value, whereas the hero and the
                // landmark's target are kept to be read again after the Pearls have come.
                var (hero, arms, tree) = (game.Get<HeroesModel>().LocationPlayer, game.Get<HeroesModel>().LocationPlayer.RodsCount, FindLandmark());
                Assert.False(tree.target.Active);
                // 6950 + 100 = 7050 passes the landmark's goal.
                using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Get("Pearl").AddAmount(100);
                TestInterface.Turn(60);
                // The arm must be there before the film has had its moment: the gain doesn't
                // depend on watching it.
                Assert.Equal(arms + 1, hero.RodsCount);
                World.Default.System<CalmSystem>().Answer(10);
                for (var i = 0; i < 900 && !tree.target.Active; i++) TestInterface.Turn();
                Assert.True(Showing.IsViewAway);
                TestInterface.Turn(600);
                TestInterface.Tap("continue");
                TestInterface.Turn(120);
                Assert.False(Showing.IsViewAway);
            },
            static _ =>
            {
                // No Pearls are added in this second part, and the first one began with a landmark
                // that wasn't active. It can only stand here because the first part's progress was
                // kept.
                TestInterface.Turn(60);
                Assert.True(FindLandmark().target.Active);
            },
        ],
        content: "", beginning: new Beginning(KeptGame.Read("Lagoon")).With("raft", 7).Owning(6950, "Pearl"));

    /// <summary>Whoever comes by later, or has missed the film.</summary>
    [Fact]
    public void Whoever_stands_before_a_landmark_for_the_first_time_reads_what_it_does() => WholeGame.Play([static _ =>
    {
        // The Pearls are past the goal and its stage is already unlocked in the beginning, so no
        // film is due and the text has to come from standing there.
        TestInterface.Turn(120);
        RoundWalk.Stand(new Vector3(37, 0, -2));
        TestInterface.Await("A lantern tree now shines at the pond. Its light gives you one more arm here.");
        TestInterface.Turn(1200);
        // It must go away by itself even though he stays where he is.
        Assert.Null(ScreenLayers.Find("A lantern tree now shines at the pond. Its light gives you one more arm here."));
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")).With("raft", 7).Owning(7100, "Pearl").With(static data => data.ZoneLevels.Lookup.GetOrCreate("lagoon_gems_1", out _).IsUnlocked.Value = true));

    /// <summary>
    /// Looks through the world at each call, so the second part of a test finds the landmark of its
    /// own scene. It throws if there is none, as an empty component would only fail later and with
    /// a less helpful message.
    /// </summary>
    static LandmarkComponent FindLandmark()
    {
        foreach (var entity in World.Default.Filter.With<LandmarkComponent>().Build())
            if (entity.Get<LandmarkComponent>() is { stage: "lagoon_gems_1" } landmark) return landmark;
        throw new InvalidOperationException("The Lagoon has no such landmark");
    }

    /// <summary>It comes once in a while, and they are everywhere. Only arms that wouldn't make it quicker catch on.</summary>
    [Theory]
    [InlineData(1, 5)]
    [InlineData(10, 2)]
    public void Arms_leave_small_ones_for_a_Golden_Guppy_until_those_that_hold_it_are_strong_enough(int raft, int arms) => Play(place =>
    {
        place.Wait(3);
        var hero = place.App.Get<HeroesModel>().LocationPlayer;
        // Single also checks that there is exactly one; a second would take arms and spoil the
        // counts below.
        var golden = Find(place, "golden_guppy").Single();
        var small = Find(place, "guppy");
        // Sets them out in rows of four that begin at the golden one: number 5 stands at (1, 0, 1)
        // from it.
        for (var i = 0; i < small.Count; i++) small[i].Set(new PositionComponent { position = golden.Get<UnitComponent>().position + new Vector3(i % 4, 0, i / 4) }); // all are nearer
        RoundWalk.Stand(golden.Get<UnitComponent>().position + new Vector3(4, 0, 4));
        place.Turn(10);
        // With the raft at its first level five arms are needed, at the tenth two are strong
        // enough, and more would not make it quicker.
        Assert.Equal(arms, golden.Get<UnitComponent>().targetedRods.Count);
        // The remaining arms must all be in use on small ones, so none idles and none is counted
        // twice.
        Assert.Equal(hero.RodsCount - arms, small.Sum(static one => one.Get<UnitComponent>().targetedRods.Count));
        Assert.False(place.System<FishingRodsHuntSystem>().FindWaiting(hero.entity.Get<HeroComponent>()).IsAlive); // "All arms busy" over a small one would read as if it were about the golden one
    }, raft);

    /// <summary>It is gone within a second, and they come again.</summary>
    [Fact]
    public void Arms_let_go_even_of_half_caught_ones_for_a_Golden_Guppy() => Play(static place =>
    {
        place.Wait(3);
        var hero = place.App.Get<HeroesModel>().LocationPlayer;
        var (golden, small) = (Find(place, "golden_guppy").Single(), Find(place, "guppy"));
        RoundWalk.Stand(place.App.Get<UnitZonesModel>().Get("guppies").Pos);
        // Far out of reach at first, so that the arms have no choice but the small ones, which
        // stand 3 to 6 beside him.
        golden.Set(new PositionComponent { position = hero.Position + new Vector3(60, 0, 0) });
        for (var i = 0; i < small.Count; i++) small[i].Set(new PositionComponent { position = hero.Position + new Vector3(3 + i % 4, 0, i / 4) });
        place.Turn(3);
        // These very creatures are followed from here on: they show whether arms let go too early.
        var held = small.FindAll(static one => one.Get<UnitComponent>().targetedRods.Count > 0);
        Assert.NotEmpty(held);
        // At 40 percent they are well on the way to being caught, which makes letting go a real
        // loss.
        foreach (var one in held) one.Get<UnitComponent>().currentHealth = one.Get<UnitComponent>().model.MaxHealth * 0.4;
        // One and a half times his catching radius: a golden one at this distance must not cost
        // him anything yet.
        golden.Set(new PositionComponent { position = hero.Position + new Vector3(hero.CatchingRadius.ToFloatUnsafe() * 1.5f, 0, 0) });
        place.Turn(3);
        Assert.All(held, static one => Assert.NotEmpty(one.Get<UnitComponent>().targetedRods)); // it is seen, but not yet within reach
        golden.Set(new PositionComponent { position = hero.Position + new Vector3(5, 0, 0) });
        place.Turn(3);
        // Two is also what the test above expects for the raft's tenth level, which Play takes by
        // default.
        Assert.Equal(2, golden.Get<UnitComponent>().targetedRods.Count);
    });

    /// <summary>Its bar says so when he has found it again.</summary>
    [Fact]
    public void A_Golden_Guppy_that_got_away_is_still_tired_half_a_minute_later() => Play(static place =>
    {
        place.Wait(3);
        var golden = Find(place, "golden_guppy").Single();
        var most = golden.Get<UnitComponent>().model.MaxHealth;
        // He has to be far away, or his arms would go on pulling at it and the health would say
        // nothing about its rest.
        RoundWalk.Stand(place.App.Get<UnitZonesModel>().Get("moon_wisps").Pos);
        golden.Get<UnitComponent>().currentHealth = most * 0.5;
        place.Wait(30);
        // It may recover a little in that time, from 0.5 up to 0.7 of its health, but not fully.
        // Below 0.5 something would still be hurting it.
        Assert.InRange((golden.Get<UnitComponent>().currentHealth / most).ToDoubleUnsafe(), 0.5, 0.7);
    });

    /// <summary>He runs after it, loses it, and stops to aim.</summary>
    [Theory]
    [InlineData(30, 0.5, true)]
    [InlineData(30, 1, false)]
    [InlineData(70, 0.5, false)]
    public void The_hunt_for_a_Golden_Guppy_goes_on_while_it_is_tired_and_near(float away, double health, bool goesOn) => Play(place =>
    {
        place.Wait(3);
        var (hero, golden) = (place.App.Get<HeroesModel>().LocationPlayer, Find(place, "golden_guppy").Single());
        RoundWalk.Stand(place.App.Get<ConstructionsModel>().Get("raft").Pos);
        // A short run and then a stop, as Hold without keys lets go of the ones held before.
        place.Hold(KeyCode.S);
        place.Wait(0.2);
        place.Hold();
        // The callback puts the guppy back to the same distance and health, so neither its flight
        // nor its recovery can change the case. Distance and health are tried one at a time: 30
        // away and half tired goes on, 30 away and fresh doesn't, nor does 70 away and half tired.
        place.Turn(150, _ =>
        {
            golden.Set(new PositionComponent { position = hero.Position + new Vector3(away, 0, 0) });
            golden.Get<UnitComponent>().currentHealth = golden.Get<UnitComponent>().model.MaxHealth * health;
        });
        Assert.Equal(goesOn, place.System<RightMomentSystem>().IsBusy);
    });

    /// <summary>One chase may have bad luck. Who meets it first still saves up for the raft's last level.</summary>
    [Fact]
    public void Even_a_clumsy_chase_ends_with_a_Golden_Guppy_after_a_few_tries()
    {
        var tries = new List<int>();
        for (var seed = 1; seed <= 8; seed++) Play(place => tries.Add(ChaseClumsily(place)), raft: 9, seed);
        // The average of eight seeds is judged, so a single unlucky chase of five or six tries may
        // pass as long as the others make up for it.
        Assert.InRange(tries.Average(), 1, 4);
    }

    /// <summary>Somebody who looks only every few seconds, and steers to where it was. What he has held, it doesn't get back before his next try. In the end he hears what he has caught.</summary>
    /// <returns>How often his arms had to take hold of it.</returns>
    static int ChaseClumsily(PlayedPlace place)
    {
        const double secondsOfStep = 2.4, secondsLate = 1.2;
        var heard = new List<string>();
        // Subscribed before the chase starts, as the loop below ends only by this message or by
        // its time.
        place.World.Events<UINotificationMessageEventData>().Subscribe(place.App.Lifetime, messages =>
        {
            foreach (var message in messages) heard.Add(message.messageKey);
        });
        place.Wait(3);
        var golden = Find(place, "golden_guppy").Single();
        var (tries, isHeld, seen) = (0, false, golden.Get<UnitComponent>().position);
        // At most 60 seconds in steps of a tenth. The time is counted here and advanced by the
        // Wait inside, so both have to use the same step.
        for (var time = 0.0; time < 60 && IsFree(); time += 0.1)
        {
            var inStep = time % secondsOfStep;
            // He steers once per step of 2.4 seconds and holds those keys until the next.
            if (inStep < 0.1) Steer(place, seen);
            // When none is found the old entity is kept, and IsAlive then tells that it is gone.
            golden = Find(place, "golden_guppy").FirstOrDefault(golden); // it sleeps while he is far away
            // He looks only in the first half of a step. What he steers to at the next one is
            // therefore more than a second old: at 2.4 seconds he runs to where it was at about
            // 1.1.
            if (golden.IsAlive && inStep < secondsOfStep - secondsLate) seen = golden.Get<UnitComponent>().position;
            place.Wait(0.1);
            // While it sleeps nothing is known about arms, so isHeld keeps its last value and no
            // try is counted.
            if (!golden.IsAlive) continue;
            var wasHeld = isHeld;
            isHeld = golden.Get<UnitComponent>().targetedRods.Count > 0;
            // Counts only the change from free to held. Held, held, free, held makes two tries,
            // however long each of them lasts.
            if (isHeld && !wasHeld) tries++;
        }

        // If the time has run out without a catch, the test fails here and no number of tries is
        // returned.
        Assert.False(IsFree());
        // Some more seconds, so that a message sent twice would be noticed by the next assert.
        place.Wait(3);
        Assert.Single(heard, UiConstants.Messages.RARE_CATCH);
        Assert.Equal(1, place.App.Get<QuestGoalsModel>().Get("Quest_Golden_Guppy").GoalCurrentAmountWithCargo); // though that quest begins only with the last raft
        return tries;

        bool IsFree() => !heard.Contains(UiConstants.Messages.RARE_CATCH);
    }

    /// <summary>He is fast by then, and they are the first there who fight back.</summary>
    [Fact]
    public void Whoever_runs_to_the_Croakers_hears_what_is_at_stake_long_before_his_arms_reach_one() => Play(static place =>
    {
        var isTold = false;
        place.World.Events<UINotificationMessageEventData>().Subscribe(place.App.Lifetime, messages =>
        {
            // Once told stays told: later messages with other keys can't set it back.
            foreach (var message in messages) isTold |= message.messageKey == UiConstants.Messages.LOAD_AT_STAKE;
        });
        place.Wait(3);
        RoundWalk.Stand(new Vector3(18, 0, 30));
        place.Wait(1);
        var hero = place.App.Get<HeroesModel>().LocationPlayer;
        // Up to five seconds of running, steered anew each tenth. It stops at the message, because
        // the distance below has to be the one at which he heard it.
        for (var i = 0; i < 50 && !isTold; i++)
        {
            Steer(place, place.App.Get<UnitZonesModel>().Get("croakers").Pos);
            place.Wait(0.1);
        }

        Assert.True(isTold);
        var nearest = Find(place, "croaker").Min(one => Vector3.Distance(one.Get<UnitComponent>().position, hero.Position));
        // Nearer than 55 the warning would come too late to turn round, and beyond 100 it would
        // speak of something that he can't connect with it yet.
        Assert.InRange(nearest, 55, 100);
    });

    /// <summary>He stands, and their water takes from him all that he holds.</summary>
    [Fact]
    public void Whoever_meets_Croakers_reads_how_one_catches_them_and_again_when_they_have_shaken_him_off_twice() => Play(static place =>
    {
        var heard = new List<string>();
        place.World.Events<UINotificationMessageEventData>().Subscribe(place.App.Lifetime, messages =>
        {
            foreach (var message in messages) heard.Add(message.messageKey);
        });
        place.Wait(3);
        RoundWalk.Stand(place.App.Get<UnitZonesModel>().Get("croakers").Pos);
        place.Wait(7);
        Assert.Single(heard, UiConstants.Messages.WET_ARMS);
        // He leaves and comes back, so the second visit is a new meeting and not the first one
        // going on.
        RoundWalk.Stand(place.App.Get<UnitZonesModel>().Get("moon_wisps").Pos);
        place.Wait(10);
        // With so little health the second visit goes badly soon.
        place.App.Execute(new SetHeroHealthCommand(place.App.Get<HeroesModel>().LocationPlayer.Guid, 1)); // who stands there doesn't live for long
        RoundWalk.Stand(place.App.Get<UnitZonesModel>().Get("croakers").Pos);
        place.Wait(7);
        // The list holds the first message, too, so two in all means exactly one more.
        Assert.Equal(2, heard.Count(static message => message == UiConstants.Messages.WET_ARMS));
    });

    /// <summary>They look like prey.</summary>
    [Fact]
    public void Guests_of_the_raft_go_home_after_its_feast() => Play(static place =>
    {
        var feast = place.World.System<VisualUpgradeConstructionSystem>().GetEntitiesByKey("raft").Select(static one => one.Get<VisualUpgradeConstructionComponent>()).Single(static one => one.key == "raft_feast").particleSystem!;
        // The guests are looked up among inactive objects as well, since they may not be shown
        // before the feast begins.
        var guests = feast.Find("Guests", inactive: true)!;
        feast.Active = true;
        place.Wait(10);
        Assert.True(guests.Active);
        place.Wait(10);
        // Twenty seconds after the start they must be gone, while after ten they were still there.
        Assert.False(guests.Active);
    });

    /// <summary>
    /// Turns a target into held keys, each axis for itself, as a player would. An axis within 4 of
    /// the target gets no key, which keeps him from trembling around it: a way of (10, 0, -3) holds
    /// only D. If both are that near, the list is empty and he stops.
    /// </summary>
    static void Steer(PlayedPlace place, Vector3 to)
    {
        const float near = 4;
        Assert.True(place.World.Filter.With<PlayerHeroMarker>().With<NavMeshAgentComponent>().Build().TryFirst(out var player));
        var way = to - player.Get<PositionComponent>().position;
        List<KeyCode> keys = [];
        if (MathF.Abs(way.X) > near) keys.Add(way.X > 0 ? KeyCode.D : KeyCode.A);
        if (MathF.Abs(way.Z) > near) keys.Add(way.Z > 0 ? KeyCode.W : KeyCode.S);
        place.Hold([.. keys]);
    }

    /// <summary>
    /// Makes a new list at each call, so it shows who is there at that moment. Whoever holds on to
    /// it must expect that some have gone since; if there are none, it is empty.
    /// </summary>
    static List<Entity> Find(PlayedPlace place, string unit)
    {
        var found = new List<Entity>();
        foreach (var entity in place.World.Filter.With<UnitComponent>().Build())
            if (entity.Get<UnitComponent>().model.Key == unit) found.Add(entity);
        return found;
    }

    /// <summary>
    /// The place is written before the scene is entered, so that game data and scene agree when its
    /// systems start. The raft has its tenth level and the seed is 1 unless a test asks for others,
    /// and the place is disposed of as soon as the test returns.
    /// </summary>
    static void Play(Action<PlayedPlace> play, int raft = 10, int seed = 1) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(seed: seed, savedGame: new Beginning(KeptGame.Read("Lagoon")).With("raft", raft).Owning(80_000, "Pearl").Save());
        place.App.Write(static data => data.CurrentLocation.Value = "Lagoon");
        place.Enter("scenes/Lagoon");
        play(place);
    });

    /// <summary>
    /// Expects that the line has a next quest; without one it fails here.
    /// </summary>
    static string Next(WholeGame game) => game.Get<GuidanceModel>().Next!.Quest;

    /// <summary>
    /// Checks first that the quest can be finished, so a wrong beginning shows up here and not as a
    /// missing reward. The turns after the claim let the line move on before Next is asked again.
    /// </summary>
    static void Finish(WholeGame game, string quest)
    {
        Assert.True(game.Get<QuestGoalsModel>().Get(quest).CanFinish);
        World.Default.Claim(quest);
        TestInterface.Turn(60);
    }
}
