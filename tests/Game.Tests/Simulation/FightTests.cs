/*
 * Plays out fights and checks what they cost, who is held or let go, and which messages come. The
 * cases in the arena go through Play, which makes a Fight and sets the catching radius to almost
 * nothing. A test then calls Reach when catching should begin and Put to bring in a unit. Cases
 * that need real herds, saves or pages use PlayedPlace or WholeGame and place the hero themselves.
 * Events are published for the next frame, so a few turns must pass between a deed and the look at
 * its result.
 */
using System.Globalization;
using System.Numerics;
using System.Text.RegularExpressions;

namespace Grellix.Game.Tests;

/// <summary>Prey that bites, throws, hides in a shell or breaks free.</summary>
[Trait("Pace", "long")]
public class FightTests
{
    [Theory]
    [InlineData("snapper", 1, 12)]
    [InlineData("snapper", 4, 12)]
    [InlineData("snapper", 1, 3)] // it needn't come first
    [InlineData("slinger", 1, 12)]
    public void Nobody_is_hurt_within_a_second(string kind, double resistance, float distance) => Play((fight, player) =>
    {
        // The boost is added to what he has, hence the 1 less. A resistance of 4 leaves a quarter
        // of the blow: 100 - 4 / 4 = 99, against 96 with a resistance of 1.
        fight.Boost(HeroParameter.UnitDamageResist, resistance - 1);
        var unit = fight.Put(kind, distance, 0);
        fight.Place.Wait(0.95);
        Assert.Equal(100, player.CurrentHealth);
        // Waits for the first loss for four seconds at most and stops in that very frame, so one
        // blow is measured and not two.
        var end = Clock.Time + 4;
        while (player.CurrentHealth == 100 && Clock.Time < end) fight.Place.Turn();
        Assert.Equal(100 - 4 / resistance, player.CurrentHealth.ToFloatUnsafe(), 3);
        if (kind != "snapper") return;

        // It has bitten once and leaves the creature alone for three seconds.
        Assert.True(unit.Get<UnitFsmStates.Patrol>().calmSecondsLeft > 0);
        fight.Place.Wait(1);
        Assert.Equal(100 - 4 / resistance, player.CurrentHealth.ToFloatUnsafe(), 3);
        Assert.Equal(["Bite"], fight.Place.Heard);
    });

    [Theory]
    [InlineData(false, 96)]
    [InlineData(true, 100)]
    public void Who_steps_aside_isnt_hit(bool steps, int health) => Play((fight, player) =>
    {
        fight.Put("slinger", 0, 15);
        while (fight.Place.Heard.Count == 0) fight.Place.Turn();
        if (steps) fight.Place.Hold(KeyCode.A);
        fight.Place.Wait(1.2);
        Assert.Equal(health, player.CurrentHealth);
    });

    /// <summary>He strikes where the creature stood as he reared up. Who is hit hears it, and is thrown back.</summary>
    [Theory]
    [InlineData(false, 20)]
    [InlineData(true, 0)]
    public void A_giant_hurts_only_who_stays_in_his_circle(bool leaves, int share) => Play((fight, player) =>
    {
        fight.Reach(Fight.ToGiants);
        var giant = fight.Put("grumble", 9, 0);
        // The blow begins when the giant gets its component. The time limit makes a giant who
        // never strikes fail the checks below and not run on for ever.
        for (var end = Clock.Time + 5; !giant.Has<BlowComponent>() && Clock.Time < end;) fight.Place.Turn();
        fight.Place.Wait(0.4); // so long one looks
        var blow = giant.Get<BlowComponent>();
        Assert.InRange(Vector3.Distance(giant.Get<TransformComponent>().transform.Position, blow.place), blow.radius + 5, blow.radius + 12); // he hides neither the circle nor who is in it
        if (leaves) fight.Place.Hold(KeyCode.A);
        for (var end = Clock.Time + 2; !giant.Get<BlowComponent>().hasLanded && Clock.Time < end;) fight.Place.Turn();
        // The key is released and his place remembered as the blow lands, so whatever way he
        // covers afterwards comes from the blow and not from his own legs.
        fight.Place.Hold();
        var place = player.Position;
        fight.Place.Turn(3);
        Assert.Equal(100 - share, player.CurrentHealth.ToFloatUnsafe(), 0.5f);
        // Three frames after the blow the giant must be idle again.
        Assert.True(giant.Has<UnitFsmStates.Patrol.Idle>());
        fight.Place.Wait(0.3);
        // Sound and throw must go together with the hit. Both are compared as a pair, so a failure
        // shows which of them is wrong.
        Assert.Equal((!leaves, !leaves), (fight.Place.Heard.Contains(SoundKeys.Crack), Vector3.Distance(player.Position, place) > 3));
    });

    /// <summary>The creature has just turned round at the shore, so the sea is behind it.</summary>
    [Fact]
    public void Whoever_strikes_all_around_leaves_a_gap_where_one_can_stand() => Play((fight, player) =>
    {
        fight.Reach(Fight.ToGiants);
        fight.Place.System<TeleportSystem>().TeleportHero("", player.Guid, new Vector3(-198, 0, 0), ref player.entity);
        fight.Place.Turn();
        var giant = fight.Put("grumble", -187, 0);
        giant.Get<UnitComponent>().model.Def.quakeShare = 0.1;
        // With a thousand times his health he isn't caught in the minute that the search for the
        // right moment may take.
        giant.Get<UnitComponent>().currentHealth *= 1000;
        var (blow, isFound) = (default(BlowComponent), false);
        for (var frame = 0; !isFound && frame < 3600; frame++)
        {
            // His blows go on all the while, so the hero is healed every 40 frames, or he would
            // fall before the moment comes.
            if (frame % 40 == 0) fight.Place.App.Execute(new SetHeroHealthCommand(player.Guid));
            // Of 40 frames he runs 12 away from the sea and 28 towards it, so he stays at the
            // shore and turns round there again and again.
            fight.Place.Hold(frame % 40 < 12 ? KeyCode.D : KeyCode.A);
            fight.Place.Turn();
            // Frames 3 to 11 are those just after he has turned inland. The blow must be one that
            // goes all around and less than 0.03 seconds old, so its gap was chosen in this
            // situation.
            isFound = frame % 40 is > 2 and < 12 && giant.TryGet(out blow) && blow is { IsQuake: true, seconds: < 0.03f };
        }

        Assert.True(isFound);
        // The gap is a direction. Going 5 that way from the middle of the blow must not be
        // blocked, or the only way out would lead into the sea.
        Assert.False(fight.Place.World.Ground.Blocked(blow.place, blow.place + blow.gap * 5));
    });

    /// <summary>Whoever has stood near him for long, or taken small steps there, needn't go away first.</summary>
    [Fact]
    public void Whoever_has_waited_for_a_giant_begins_the_fight() => Play((fight, player) =>
    {
        fight.Reach(Fight.ToGiants);
        // Fifteen seconds on the spot make him count as standing, which is checked first because
        // the test is about that state.
        fight.Place.Wait(15);
        Assert.True(fight.Place.System<LoiteringSystem>().IsStanding);
        var giant = fight.Put("grumble", 9, 0);
        fight.Place.Turn(3);
        // Three frames after the giant has come he is already held, without any step of the hero.
        Assert.True(giant.Has<UnitCatchingMarker>());
    });

    /// <summary>Whoever runs in small circles gets nowhere, and still comes for them. Who takes no step rests there.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Those_who_only_fight_back_are_hunted_by_who_runs_among_them(bool runs) => Play((fight, player) =>
    {
        fight.Reach();
        Stay(5);
        Assert.True(fight.Place.System<LoiteringSystem>().IsStanding);
        // Running in circles may have carried him off a little, so the snapper is put beside where
        // he is now.
        var snapper = fight.Put("snapper", player.Position.X, player.Position.Z + 5);
        // Without a visible zone and with a detection radius of 0 it doesn't begin the fight, so
        // whoever is held here was chosen by the hero.
        var def = snapper.Get<UnitComponent>().model.Def;
        (def.visibleAttackZone, def.detectionRadius) = (false, 0);
        Stay(0.5);
        // Both cases count as standing, as checked above, so it is the running alone that decides.
        Assert.Equal(runs, snapper.Has<UnitCatchingMarker>());

        void Stay(double seconds)
        {
            if (runs) fight.Run(seconds);
            else fight.Place.Wait(seconds);
        }
    });

    /// <summary>So one knows how many one bears, however much health one has bought.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(900)]
    public void Each_blow_of_a_giant_takes_the_same(int bought) => Play((fight, player) =>
    {
        fight.Reach(Fight.ToGiants);
        fight.Boost(HeroParameter.Health, bought);
        // The bought health has to be filled up first, so that the first blow falls on full health
        // as well.
        fight.Place.App.Execute(new SetHeroHealthCommand(player.Guid));
        fight.Put("grumble", 9, 0);
        var (before, blows) = (player.CurrentHealth, new List<double>());
        // The value before is renewed after every frame, so health that comes back between two
        // blows doesn't make the next one look smaller.
        for (var end = Clock.Time + 20; blows.Count < 3 && Clock.Time < end; before = player.CurrentHealth)
        {
            fight.Place.Turn();
            // Measured against his full health: a loss of 20 from 100 and one of 200 from 1000
            // both give 0.2.
            if (player.CurrentHealth < before) blows.Add(((before - player.CurrentHealth) / player.Health).ToDoubleUnsafe());
        }

        Assert.Equal([0.2, 0.2, 0.2], blows.Select(static share => Math.Round(share, 2)));
    });

    /// <summary>It would pile up before his face.</summary>
    [Fact]
    public void Nothing_flies_at_who_reads_a_page() => WholeGame.Play([static game =>
    {
        var flying = World.Default.Filter.With<ProjectileComponent>().Build();
        // In the first round the shot is already in the air when the page opens and must vanish.
        // In the second the page is open from the start, and the shot must not even appear.
        for (var i = 0; i < 2; i++)
        {
            World.Default.PublishNextFrame(new ProjectileSpawnRequestedEventData { position = game.Get<HeroesModel>().LocationPlayer.Position + new Vector3(30, 0, 0), velocity = new Vector3(-8, 0, 0), range = 60, size = 2, template = "Misc/Nut" });
            TestInterface.Turn(5);
            Assert.Equal(i == 0, !flying.IsEmpty);
            if (i == 0) World.Default.InitiateFlowOfTap(new OpenLocationsMenuFlow()).Forget();
            TestInterface.Turn(30);
            // Two entries in the navigator mean that the page is open over the game.
            Assert.Equal((2, true), (game.App.FlowContext.RootNavigator.Count, flying.IsEmpty));
        }
    }], content: "");

    [Fact]
    public void A_giant_follows_who_has_let_him_go_and_stays_tired() => Play((fight, player) =>
    {
        fight.Reach(Fight.ToGiants);
        var giant = fight.Put("grumble", 9, 0);
        // Two seconds in reach cost the giant some health. The teleport then breaks the hold by
        // distance.
        fight.Run(2);
        fight.Place.System<TeleportSystem>().TeleportHero("", player.Guid, player.Position - new Vector3(50, 0, 0), ref player.entity);
        fight.Place.Turn(3);
        var (left, distance) = (Left(), Distance());
        Assert.True(left < giant.Get<UnitComponent>().model.MaxHealth);
        // From here on no arm can reach him, so a change in his health could only be his own
        // recovery.
        fight.Reach(Fight.Nobody);
        fight.Place.Wait(3.5);
        Assert.Equal(left, Left());
        // He must have come at least 0.5 nearer in 3.5 seconds, which shows that he follows.
        Assert.InRange(Distance(), 0, distance - 0.5f); // his last blow has kept him for a while
        fight.Place.Wait(5);
        Assert.Equal(left, Left());

        BigDouble Left() => giant.Get<UnitComponent>().currentHealth;

        float Distance() => Vector3.Distance(giant.Get<PositionComponent>().position, player.Position);
    });

    [Theory]
    [InlineData(false), InlineData(true)]
    public void Only_who_has_run_from_a_giant_reads_that_he_turns_back(bool wasKilled) => Play((fight, player) =>
    {
        var said = new List<string>();
        fight.Place.World.Events<UINotificationMessageEventData>().Subscribe(fight.Place.App.Lifetime, messages =>
        {
            foreach (var message in messages) said.Add(message.messageKey);
        });
        fight.Reach(Fight.ToGiants);
        var giant = fight.Put("grumble", 9, 0);
        // The zone that Put makes has no such component. Here the giant's home gets one, with the
        // model of a real ring.
        giant.Get<UnitComponent>().spawnerEntity.Set(new UnitZoneComponent { key = "meadow", model = fight.Place.App.Get<UnitZonesModel>().Get("meadow") });
        fight.Run(2);
        if (wasKilled)
        {
            // Damage of 1000 that ignores resistance fells him for certain. He is brought back and
            // then placed 60 away just as in the other case, so his death is the only difference
            // between the two.
            fight.Place.World.PublishNextFrame(new HeroDamageRequestedEvent(player.entity, default, 1000, ignoreResist: true, visualEffect: true));
            fight.Place.Turn(3);
            Assert.True(player.IsDead);
            fight.Place.App.Execute(new RespawnHeroCommand(player.Guid));
        }

        fight.Place.System<TeleportSystem>().TeleportHero("", player.Guid, giant.Get<PositionComponent>().position - new Vector3(60, 0, 0), ref player.entity);
        fight.Place.Turn(5);
        Assert.Equal(!wasKilled, said.Contains(UiConstants.Messages.GIANT_LEAVES));
    });

    /// <summary>He has got away while the giant reared up.</summary>
    [Fact]
    public void A_blow_under_way_hurts_nobody_who_has_got_away_and_he_reads_that_only_after_it() => Play((fight, player) =>
    {
        // Stays 0 until the message comes, which would lie outside the range asked for at the end.
        var saidAt = 0.0;
        fight.Place.World.Events<UINotificationMessageEventData>().Subscribe(fight.Place.App.Lifetime, messages =>
        {
            foreach (var message in messages)
                if (message.messageKey == UiConstants.Messages.GIANT_LEAVES) saidAt = Clock.Time;
        });
        fight.Reach(Fight.ToGiants);
        var giant = fight.Put("grumble", 9, 0);
        var home = giant.Get<UnitComponent>().spawnerEntity;
        home.Set(new UnitZoneComponent { key = "meadow", model = fight.Place.App.Get<UnitZonesModel>().Get("meadow") });
        for (var end = Clock.Time + 5; !giant.Has<BlowComponent>() && Clock.Time < end;) fight.Place.Turn();
        // The giant's home is moved and not the hero, who thereby stands far outside its ground
        // and yet still in the circle of the blow.
        home.Get<UnitSpawnerBaseComponent>().position = new Vector3(60, 0, 0);
        for (var end = Clock.Time + 3; !giant.Get<BlowComponent>().hasLanded && Clock.Time < end;) fight.Place.Turn();
        var landedAt = Clock.Time;
        fight.Place.Wait(0.5);
        Assert.Equal(100, player.CurrentHealth);
        // The message may come neither before the blow lands nor more than half a second after it.
        Assert.InRange(saidAt, landedAt, landedAt + 0.5);
    });

    [Fact]
    public void A_giant_who_has_knocked_somebody_out_stays_tired() => Play((fight, player) =>
    {
        fight.Reach(Fight.ToGiants);
        var giant = fight.Put("grumble", 9, 0);
        fight.Run(2);
        // First he is put out of reach, then reported as killed. No damage is dealt, so the report
        // alone is tested.
        fight.Place.System<TeleportSystem>().TeleportHero("", player.Guid, giant.Get<PositionComponent>().position - new Vector3(70, 0, 0), ref player.entity);
        fight.Place.World.PublishNextFrame(new HeroKilledEvent(null, player.entity));
        fight.Place.Turn(5);
        // Without this his arms could go on tiring the giant, and health that stays the same would
        // prove nothing.
        fight.Reach(Fight.Nobody);
        fight.Place.Turn(2);
        var left = giant.Get<UnitComponent>().currentHealth;
        Assert.True(left < giant.Get<UnitComponent>().model.MaxHealth);
        fight.Place.Wait(8);
        // After eight seconds he must have exactly as much left as before, so there is no slow
        // recovery either.
        Assert.Equal(left, giant.Get<UnitComponent>().currentHealth);
    });

    /// <summary>When nobody sees him he may leave the world, and after a restart he is there anew.</summary>
    [Fact]
    public void A_giant_has_lost_as_much_as_before_whatever_way_one_has_left_him() => WholeGame.Play(
        [
            static game =>
            {
                var king = Meet(game);
                // The wound is set directly to 40 percent left, so the outcome doesn't hang on how
                // a fight went.
                king.Get<UnitComponent>().currentHealth = king.Get<UnitComponent>().model.MaxHealth * 0.4;
                TestInterface.Turn(5);
                Go(game, new Vector3(-73, 0, 12));
                // Ten seconds far away give him time to leave the world. When Meet brings the hero
                // back, he must not have more than 0.4 left.
                TestInterface.Turn(600);
                Assert.InRange(LeftOf(Meet(game)), 0.3, 0.4);
            },
            static game =>
            {
                // The second run begins with what the first has left behind, so his wound must
                // have outlived the restart.
                var king = Meet(game);
                Assert.InRange(LeftOf(king), 0.2, 0.4);
                king.Set(new UnitIsCatchedMarker { catcherHeroEntityId = game.Get<HeroesModel>().LocationPlayer.entity });
                TestInterface.Turn(2);
                // Once he is caught the saved wound must be cleared, or the next one would come
                // back already hurt.
                Assert.Equal(0, game.Get<UnitZonesModel>().Get("stomper_king").Data.Wound.Value);
            },
        ],
        content: "", beginning: new Beginning(KeptGame.Read("Evening 7")).With("cocoon", 6));

    /// <summary>The news says so.</summary>
    [Fact]
    public void The_king_bows_and_then_his_chest_comes() => WholeGame.Play([static game =>
    {
        var (king, hero) = (Meet(game), game.Get<HeroesModel>().LocationPlayer);
        Go(game, game.Get<UnitZonesModel>().Get("stomper_king").Pos + new Vector3(-14, 0, -4));
        // He must count as not yet caught, so that this is a first catch.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Units.Lookup.GetOrCreate("stomper_king", out _).CaughtOnce.Value = false;
        // The catch is put together by hand: he goes into the state of jumping, gets the marker of
        // the caught, and the command books him. No fight is needed for it.
        UnitFsm.JumpToHero(ref king.Get<UnitComponent>().stateMachine, hero.entity);
        king.Set(new UnitIsCatchedMarker { catcherHeroEntityId = hero.entity });
        World.Default.Execute(new CatchMultipleUnitsByHeroCommand(hero.Guid, ["stomper_king"], [default], [null]));
        var upright = 1f;
        for (var frame = 0; frame < 85; frame++)
        {
            TestInterface.Turn(1);
            // The height of his turned upward axis is 1 when he stands straight and sinks as he
            // leans. The lowest value of the 85 frames is kept.
            upright = MathF.Min(upright, Vector3.Transform(Vector3.UnitY, king.Get<RotationComponent>().rotation).Y);
        }

        // A height of 0.85 is a lean of about 32 degrees and one of 0.7 about 46, so he must bow
        // clearly but not fall over.
        Assert.InRange(upright, 0.7f, 0.85f);
        Assert.Equal(1, game.App.FlowContext.RootNavigator.Count); // his chest would cover him
        TestInterface.Await("Collect");
        Assert.False(king.IsAlive);
    }], content: "", beginning: new Beginning(KeptGame.Read("Evening 7")).With("cocoon", 6));

    /// <summary>Or nobody knew whom he fights, nor where to go.</summary>
    [Fact]
    public void Whoever_fights_a_giant_sees_him_and_all_of_his_circle() => WholeGame.Play([static game =>
    {
        var king = Meet(game);
        var hero = game.Get<HeroesModel>().LocationPlayer;
        Go(game, game.Get<UnitZonesModel>().Get("stomper_king").Pos + new Vector3(-14, 0, -4));
        // Waits up to 30 seconds for a blow that still has more than 1.1 seconds to go, so the
        // circle is looked at while there is time to leave it.
        for (var frame = 0; frame < 1800 && !(king.TryGet<BlowComponent>(out var one) && one is { hasLanded: false, seconds: > 1.1f }); frame++)
        {
            // Healed once a second, or the wait might end with his death.
            if (frame % 60 == 0) World.Default.Execute(new SetHeroHealthCommand(hero.Guid));
            TestInterface.Turn(1);
        }

        var blow = king.Get<BlowComponent>();
        // The giant and the four outermost points of the circle stand for all that must be seen.
        foreach (var place in (Vector3[])[king.Get<PositionComponent>().position, blow.place - blow.radius * Vector3.UnitX, blow.place + blow.radius * Vector3.UnitX, blow.place - blow.radius * Vector3.UnitZ, blow.place + blow.radius * Vector3.UnitZ])
        {
            var seen = Camera.Main!.ToViewport(place);
            // The view runs from 0 to 1 in both directions, so a tenth at each edge is kept free.
            Assert.InRange(seen.X, 0.1f, 0.9f);
            Assert.InRange(seen.Y, 0.1f, 0.9f);
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Evening 7")).With("cocoon", 6));

    /// <summary>
    /// The share of his health that is left: 40 of 100 give 0.4.
    /// </summary>
    static double LeftOf(Entity giant) => (giant.Get<UnitComponent>().currentHealth / giant.Get<UnitComponent>().model.MaxHealth).ToDoubleUnsafe();

    /// <summary>
    /// Lets the game settle for a second, collects what lies open, and only then moves the hero.
    /// The second after it lets the surroundings catch up, so callers may look for units at once.
    /// </summary>
    static void Go(WholeGame game, Vector3 place)
    {
        var hero = game.Get<HeroesModel>().LocationPlayer;
        TestInterface.Turn(60);
        TestInterface.CollectAll();
        World.Default.System<TeleportSystem>().TeleportHero("", hero.Guid, place, ref hero.entity);
        TestInterface.Turn(60);
    }

    /// <summary>Out of reach: he would follow, and then stay.</summary>
    static Entity Meet(WholeGame game)
    {
        // Giants are few, so all of them are looked through for the right key. If he isn't there,
        // the test ends with a clear message and not with a dead entity.
        Go(game, game.Get<UnitZonesModel>().Get("stomper_king").Pos + 30 * Vector3.UnitZ);
        foreach (var entity in World.Default.Filter.With<UnitComponent>().With<GiantMarker>().Build())
            if (entity.Get<UnitComponent>().model.Key == "stomper_king") return entity;
        throw new InvalidOperationException("He isn't there");
    }

    [Theory]
    [InlineData(0.9, true)]
    [InlineData(0.4, false)] // those are nearly caught
    public void A_tentacle_lets_go_of_others_for_who_attacks(double left, bool letsGo) => Play((fight, player) =>
    {
        fight.Reach();
        Entity[] held = [fight.Put("glimmer", 4, 0), fight.Put("glimmer", -4, 0)];
        fight.Place.Turn(2);
        // A precondition: both are held before the attacker comes, so no arm has to be sent out
        // anew in between.
        Assert.All(held, static one => Assert.True(one.Has<UnitCatchingMarker>()));
        // The share is set after they have been taken, so it says how near they are to being
        // caught when the snapper comes.
        foreach (var one in held) one.Get<UnitComponent>().currentHealth *= left;
        var attacker = fight.Put("snapper", 10, 0);
        fight.Place.Wait(0.5);
        // With 0.9 left, one of the two is given up for the snapper. With 0.4 both stay held and
        // the snapper isn't taken.
        Assert.Equal((letsGo, letsGo ? 1 : 2), (attacker.Has<UnitCatchingMarker>(), held.Count(static one => one.Has<UnitCatchingMarker>())));
    });

    /// <summary>Also between two bites, when it leaves the creature alone.</summary>
    [Theory]
    [InlineData("grumble")]
    [InlineData("stomper")]
    public void All_tentacles_go_for_a_giant_and_stay_with_him_whoever_else_is_near(string kind) => Play((fight, player) =>
    {
        fight.Reach(Fight.ToGiants);
        fight.Boost(HeroParameter.RodsCount, 3);
        fight.Boost(HeroParameter.Health, 5000);
        fight.Place.App.Execute(new SetHeroHealthCommand(player.Guid));
        // Room for far more than he can catch here, so a full load can't be the reason why he lets
        // somebody go.
        fight.Boost(HeroParameter.CargoCapacity, 1000);
        var prey = Enumerable.Range(0, 6).Select(i => fight.Put("glimmer", i % 2 == 0 ? 5 : -5, i - 3)).ToList();
        // The arms take hold of the prey first, so the giant has to draw them off and doesn't
        // merely find them free.
        fight.Place.Turn(2);
        var giant = fight.Put(kind, 8, 0);
        KeyCode[] round = [KeyCode.W, KeyCode.D, KeyCode.S, KeyCode.A];
        for (var frame = 0; frame < 240; frame++)
        {
            // A new direction every 42 frames keeps him moving in a square beside the giant.
            fight.Place.Hold(round[frame / 42 % round.Length]);
            foreach (var one in prey) one.Get<UnitComponent>().currentHealth = one.Get<UnitComponent>().model.MaxHealth; // they hold out for ever
            fight.Place.Turn();
            // After the first second, which the arms need to change over, all of them must be on
            // him in every single frame.
            if (frame > 60) Assert.Equal(player.RodsCount, giant.Get<UnitComponent>().targetedRods.Count);
        }
    });

    [Theory]
    [InlineData(false, true)]
    [InlineData(true, false)]
    public void Only_who_stands_lets_go_of_all_at_a_blow(bool moves, bool letsGo) => Play((fight, player) =>
    {
        fight.Reach();
        // After 3.2 seconds on the spot he counts as one who stands. The other case then runs for
        // a second, which must undo that.
        fight.Place.Wait(3.2);
        if (moves)
        {
            fight.Place.Hold(KeyCode.D);
            fight.Place.Wait(1);
            fight.Place.Hold();
        }

        Assert.Equal(!letsGo, KeepsPrey(fight, player));
        fight.Place.Wait(5); // the next blow comes no sooner
        // The marker that bars him from fishing is still there five seconds later if he has let
        // go. It doesn't run out by itself in this time, but goes after 1.6 seconds of running.
        Assert.Equal(letsGo, player.entity.Has<BlockFishingForHeroMarker>());
        fight.Run(1.6);
        Assert.False(player.entity.Has<BlockFishingForHeroMarker>());
    });

    /// <summary>Else it would pay to stand there, walk off half dead, and come back with full arms.</summary>
    [Theory]
    [InlineData(3.2, false)]
    [InlineData(0.6, true)] // he has only looked
    public void Whoever_comes_back_from_a_rest_to_where_he_stood_lets_go_though_he_has_just_moved(double rest, bool keeps) => Play((fight, player) =>
    {
        fight.Reach();
        fight.Place.Wait(3.2);
        // He walks off for a second, rests, and comes back by the opposite key to where he stood
        // at first. With a rest of 3.2 seconds he has stood at both ends, with 0.6 he has only
        // paused.
        foreach (var (key, pause) in new[] { (KeyCode.D, rest), (KeyCode.A, 0.6) })
        {
            fight.Place.Hold(key);
            fight.Place.Wait(1);
            fight.Place.Hold();
            fight.Place.Wait(pause);
        }

        Assert.Equal(keeps, KeepsPrey(fight, player));
    });

    /// <summary>Many hold a key for a second, look, and go on.</summary>
    [Theory]
    [InlineData("nutter", 2, true)]
    [InlineData("snapper", 2, true)]
    [InlineData("nutter", 3.3, false)]
    [InlineData("snapper", 3.3, false)]
    public void Whoever_runs_and_looks_for_a_moment_keeps_what_he_holds(string kind, double look, bool keeps) => Play((fight, player) =>
    {
        fight.Reach();
        // He runs first, so the time he has stood is counted from here. He keeps his prey after 2
        // seconds and loses it after 3.3, so the limit lies between them.
        fight.Place.Hold(KeyCode.D);
        fight.Place.Wait(1);
        fight.Place.Hold();
        fight.Place.Wait(look);
        Assert.Equal(keeps, KeepsPrey(fight, player, kind));
    });

    /// <summary>He looks between them where he is.</summary>
    [Fact]
    public void Who_goes_to_and_fro_in_small_steps_keeps_what_he_holds() => Play(static (fight, player) =>
    {
        fight.Reach();
        // Eight short steps with rests of 0.7 take nearly nine seconds, far longer than one may
        // stand, and end where they began.
        for (var step = 0; step < 8; step++)
        {
            fight.Place.Hold(step % 2 == 0 ? KeyCode.D : KeyCode.A);
            fight.Place.Wait(0.4);
            fight.Place.Hold();
            fight.Place.Wait(0.7);
        }

        Assert.True(KeepsPrey(fight, player));
    });

    /// <summary>Else it would pay to fidget at the edge, where few blows come.</summary>
    [Theory]
    [InlineData(false, 0.5f, 0.75f)]
    [InlineData(true, 1, 1)]
    public void Whoever_is_half_caught_soon_recovers_from_who_gets_nowhere(bool fidgets, float least, float most) => Play((fight, player) =>
    {
        // At 200 it is out of reach of his arms, so what happens to its health depends only on how
        // he moves.
        var unit = fight.Put("slinger", 200, 0);
        ref var state = ref unit.Get<UnitComponent>();
        state.currentHealth = state.model.MaxHealth * 0.5;
        for (var step = 0; step < 16; step++)
        {
            // Whoever doesn't fidget holds A all the time and gets away. The other one changes
            // direction every quarter of a second and stays where he is.
            fight.Place.Hold(fidgets && step % 2 == 0 ? KeyCode.D : KeyCode.A);
            fight.Place.Wait(0.25);
        }

        // After 16 quarters, which are four seconds, it is whole again beside the one who fidgets,
        // and at three quarters at most for the one who runs.
        Assert.InRange((unit.Get<UnitComponent>().currentHealth / state.model.MaxHealth).ToFloatUnsafe(), least, most);
    });

    /// <summary>He comes to the Lobbers for the first time. What is at stake he may have heard among the Slingers.</summary>
    [Theory]
    [InlineData(0, false, UiConstants.Messages.LOAD_AT_STAKE)]
    [InlineData(0, true, UiConstants.Messages.UNITS_ATTACK)]
    [InlineData(90, false, UiConstants.Messages.WARM_UP)]
    [InlineData(90, true, UiConstants.Messages.WARM_UP)]
    public void Beside_red_ground_stiff_arms_are_told_to_warm_up_first(int cold, bool hasFought, string message) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Frostcap")).WithUpgrade("Perk_Health_Epic", 9).With(static data => data.Units.Lookup.GetOrCreate("lobber", out _).CaughtOnce.Value = false).Save());
        var (heard, ring) = (new List<string>(), place.App.Get<UnitZonesModel>().Get("lobbers"));
        place.World.Events<UINotificationMessageEventData>().Subscribe(place.App.Lifetime, messages =>
        {
            foreach (var one in messages) heard.Add(one.messageKey);
        });
        place.Enter("scenes/Main");
        place.Wait(1);
        if (hasFought)
        {
            // He stops 36 before the middle of the ring, hears there what is at stake, and then
            // spends eight seconds at home. The list is cleared so that only what he hears at the
            // Lobbers counts.
            RoundWalk.Stand(place.App.Get<UnitZonesModel>().Get("slingers").Pos - 36 * Vector3.UnitZ);
            place.Wait(1);
            RoundWalk.Stand(place.App.Get<ConstructionsModel>().Get(ConstructionModel.HomeKey).Pos);
            place.Wait(8);
            Assert.Contains(UiConstants.Messages.LOAD_AT_STAKE, heard);
            heard.Clear();
        }

        var state = place.App.Get<FreezeStatesModel>().Get(FreezeStateKeys.Grellix);
        // The cold is given in percent of what he can bear, so 90 sets it to nine tenths.
        state.ColdDamageAmount = state.TemperatureCapacity * cold / 100;
        // Patrol area and detection radius together are as far out as somebody of this ring could
        // notice him, so he stands just at the edge.
        RoundWalk.Stand(ring.Pos + Vector3.UnitX * (ring.Def.maxPatrolArea + ring.Unit.DetectionRadius));
        place.Wait(3);
        // Of the three messages exactly one may have come. A second one, or the same one twice,
        // fails too.
        Assert.Equal([message], heard.Where(static key => key is UiConstants.Messages.LOAD_AT_STAKE or UiConstants.Messages.UNITS_ATTACK or UiConstants.Messages.WARM_UP));
    });

    /// <summary>He knows that his load is at stake, and comes back with a small one that is worth more than all he has.</summary>
    [Fact]
    public void Whoever_carries_more_to_red_ground_than_he_has_saved_reads_how_much() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Steps")).Save());
        var (heard, ring, player) = (new List<string>(), place.App.Get<UnitZonesModel>().Get("slingers"), place.App.Get<HeroesModel>().LocationPlayer);
        place.World.Events<UINotificationMessageEventData>().Subscribe(place.App.Lifetime, messages =>
        {
            foreach (var one in messages) heard.Add(one.messageKey);
        });
        place.Enter("scenes/Main");
        place.Wait(1);
        Come();
        Assert.Contains(UiConstants.Messages.LOAD_AT_STAKE, heard);
        // His arms are only a fifth full, but the load is worth twice his savings, so it must be
        // the worth and not the size that brings the message.
        place.App.Write(_ =>
        {
            player.Data.Cargo.Value = player.CargoSize * 0.2;
            player.Data.Currencies[CurrencyKeys.Money] = place.App.Get<CurrenciesModel>().Get(CurrencyKeys.Money).Amount * 2;
        });
        Come();
        Assert.Contains(UiConstants.Messages.LOAD_WORTH, heard);
        // His health is still full, so he has read it before anybody hit him.
        Assert.Equal(player.Health, player.CurrentHealth); // in time

        // He stands 36 before the ring for ten seconds and then taps W, which leads towards it for
        // a tenth of a second. That small step is part of coming near.
        void Come()
        {
            RoundWalk.Stand(ring.Pos - 36 * Vector3.UnitZ);
            place.Wait(10);
            place.Hold(KeyCode.W);
            place.Wait(0.1);
            place.Hold();
            place.Wait(0.1);
        }
    });

    /// <summary>They are the first who fight back.</summary>
    [Theory]
    [InlineData("nutter", 0, true)]
    [InlineData("nutter", 20, false)] // he knows them
    [InlineData("snapper", 0, false)]
    public void Nutters_shake_nothing_off_a_newcomer_who_only_shuffles_about(string kind, int caught, bool keeps) => Play((fight, player) =>
    {
        fight.Place.App.Write(data => data.Units.Lookup.GetOrCreate(kind, out _).CaughtCount.Value = caught);
        fight.Reach();
        // Five rounds of a tiny step and 0.9 seconds of rest take five seconds, longer than one
        // may stand. Somebody who knows them, or another attacker, must shake his prey off.
        for (var step = 0; step < 5; step++)
        {
            fight.Place.Hold(step % 2 == 0 ? KeyCode.D : KeyCode.A);
            fight.Place.Wait(0.1);
            fight.Place.Hold();
            fight.Place.Wait(0.9);
        }

        Assert.Equal(keeps, KeepsPrey(fight, player, kind));
    });

    [Fact]
    public void Who_rests_beside_red_ground_picks_no_quarrel() => Play((fight, player) =>
    {
        // He stands for four seconds before his arms get their reach, so he counts as resting when
        // the slinger comes into it.
        fight.Place.Wait(4);
        fight.Reach(23);
        var attacker = fight.Put("slinger", 20, 0);
        fight.Place.Wait(2);
        Assert.False(attacker.Has<UnitCatchingMarker>());
        // A step of 0.3 seconds is enough to end the rest, and the slinger at 20 is well within
        // the 23 he reaches.
        fight.Place.Hold(KeyCode.D);
        fight.Place.Wait(0.3);
        Assert.True(attacker.Has<UnitCatchingMarker>());
    });

    [Fact]
    public void Whoever_is_nearly_caught_and_gets_away_says_why() => Play((fight, player) =>
    {
        fight.Reach();
        Entity[] held = [fight.Put("glimmer", 4, 0), fight.Put("glimmer", -4, 0)];
        fight.Place.Turn(2);
        held[0].Get<UnitComponent>().currentHealth *= 0.5; // the other one has hardly been touched
        // Forty away is beyond the reach of his arms, so both of them slip off in the same moment.
        fight.Place.System<TeleportSystem>().TeleportHero("", player.Guid, player.Position + new Vector3(0, 0, 40), ref player.entity);
        fight.Place.Turn(3);
        // The one with half its health left gives the distance as its reason, the other one says
        // nothing. A missing marker is read as no reason, so a failure shows it as such.
        Assert.Equal((SlipReason.TooFar, false), (held[0].TryGet<UnitSlippedMarker>(out var slipped) ? slipped.reason : SlipReason.None, held[1].Has<UnitSlippedMarker>()));

        // Without this he would hold it again at once. So it is his being near that must take the
        // sign away, and not a new catch.
        fight.Place.World.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true)); // as if all tentacles held others
        fight.Place.System<TeleportSystem>().TeleportHero("", player.Guid, player.Position - new Vector3(0, 0, 40), ref player.entity);
        fight.Place.Turn(3);
        Assert.False(held[0].Has<UnitSlippedMarker>()); // he is beside it again
    });

    /// <summary>Two get away at first, and one a little later.</summary>
    [Theory]
    [InlineData(0, 0.5, 1)]
    [InlineData(0, 2, 2)]
    [InlineData(100, 2, 1)]
    public void Of_all_that_get_away_one_says_why_and_seldom_to_who_knows(int times, double later, int told) => Play((fight, player) =>
    {
        fight.Reach();
        // Sets how often this has been explained already, so that 100 stands for somebody who
        // knows it well.
        fight.Place.World.Execute(new SetIntGamePropertyCommand(GameProperties.Ints.TooFarExplained, times));
        var (start, saying) = (player.Position, 0);
        // First two get away together, then one alone. With half a second between them the second
        // time is silent, which makes 1 in all; with two seconds it speaks again, which makes 2.
        foreach (var count in (int[])[2, 1])
        {
            var held = Enumerable.Range(0, count).Select(i => fight.Put("glimmer", 4 - 8 * i, 0)).ToList();
            fight.Place.Turn(2);
            foreach (var unit in held) unit.Get<UnitComponent>().currentHealth *= 0.5;
            Go(start + new Vector3(0, 0, 40));
            fight.Place.Turn(3);
            // Counted before they are destroyed, because the markers go with them.
            saying += held.Count(static unit => unit.Has<UnitSlippedMarker>());
            foreach (var unit in held) unit.Destroy();
            Go(start);
            fight.Place.Wait(later);
        }

        Assert.Equal(told, saying);

        void Go(Vector3 place) => fight.Place.System<TeleportSystem>().TeleportHero("", player.Guid, place, ref player.entity);
    });

    [Theory]
    [InlineData(0, 1)]
    [InlineData(3, 0)]
    public void Whoever_waits_while_all_tentacles_are_busy_says_so_until_the_player_knows(int times, int told) => Play((fight, player) =>
    {
        fight.Reach();
        fight.Place.World.Execute(new SetIntGamePropertyCommand(GameProperties.Ints.BusyTentaclesExplained, times));
        var arms = player.entity.Get<HeroComponent>().currentRods.Count;
        // One more than he has arms, side by side: with 2 arms they stand at -1, 0 and 1. So one
        // of them must be left waiting.
        var units = Enumerable.Range(0, arms + 1).Select(i => fight.Put("glimmer", i - arms / 2f, 4)).ToList();
        // None may be caught meanwhile, or an arm would come free for the one that waits.
        foreach (var unit in units) unit.Get<UnitComponent>().currentHealth *= 1000;
        fight.Place.Wait(1.5);
        Assert.Equal(told, units.Count(static unit => unit.TryGet<UnitSlippedMarker>(out var slipped) && slipped.reason == SlipReason.BusyArms && !unit.Has<UnitCatchingMarker>()));
        // The count must rise with what was said: from 0 to 1 when it speaks, while 3 stays 3 when
        // it doesn't.
        Assert.Equal(times + told, fight.Place.App.Get<GamePropertiesModel>().Get(GameProperties.Ints.BusyTentaclesExplained));
    });

    /// <summary>However long his arms are, nobody hunts from where only one of them notices him.</summary>
    [Fact]
    public void Those_that_throw_help_whoever_of_them_is_held() => Play((fight, player) =>
    {
        var held = fight.Put("slinger", 20, 0);
        // The friend is given the same home as the one that will be held, the stranger gets one of
        // its own. That is the difference the test is about.
        var friend = fight.Put("slinger", 40, 0, held.Get<UnitComponent>().spawnerEntity);
        var stranger = fight.Put("slinger", 0, 40);
        fight.Place.Wait(2);
        Assert.Equal((false, false, false), Angry());

        // The radius of 23 takes in the one at 20, but neither of those at 40, so the friend can
        // only be angry because of the other.
        fight.Reach(23);
        while (!held.Has<UnitCatchingMarker>()) fight.Place.Turn();
        fight.Place.Turn(3);
        Assert.Equal((true, true, false), Angry());

        // The held one is removed and the hero barred from fishing, so nobody is held any more.
        // Within 1.5 seconds the friend must calm down.
        fight.Place.World.PublishNextFrame(new UnitDestroyRequestedEventData(held));
        player.entity.Set<BlockFishingForHeroMarker>();
        fight.Place.Wait(1.5);
        Assert.False(friend.Has<UnitInDangerMarker>());

        (bool, bool, bool) Angry() => (held.Has<UnitInDangerMarker>(), friend.Has<UnitInDangerMarker>(), stranger.Has<UnitInDangerMarker>());
    });

    [Fact]
    public void Away_from_the_red_ground_health_soon_comes_back() => Play((fight, player) =>
    {
        player.CurrentHealth = 40;
        var unit = fight.Put("snapper", 12, 0);
        fight.Place.Wait(9);
        // Beside the snapper he must have lost some of the 40 in nine seconds and not gained any.
        Assert.InRange(player.CurrentHealth.ToFloatUnsafe(), 20, 39);
        fight.Place.World.PublishNextFrame(new UnitDestroyRequestedEventData(unit));
        fight.Place.Wait(7.5);
        // Without it, 7.5 seconds are enough to bring him back to full health, however much he had
        // lost.
        Assert.Equal(100, player.CurrentHealth);
    });

    /// <summary>They have a long way round to him. Their ground reaches over the river, and so do his arms.</summary>
    [Fact]
    public void Whoever_stands_on_the_other_shore_lives_in_peace_with_those_that_fight_back() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Frostcap")).WithUpgrade("Catching_Radius", 5).Save());
        var (player, slinger) = (place.App.Get<HeroesModel>().LocationPlayer, place.App.Get<UnitsModel>().Get("slinger"));
        var (caught, health) = (slinger.CaughtCount, player.CurrentHealth);
        // Placed before the scene is entered, and then no key is pressed for 30 seconds, so any
        // catch or wound would come from over the river.
        player.Position = new Vector3(84, 0, 74);
        place.Enter("scenes/Main");
        place.Wait(30);
        Assert.Equal(caught, slinger.CaughtCount);
        Assert.True(player.CurrentHealth >= health);
    });

    /// <summary>Time enough to run out of the ring.</summary>
    [Theory]
    [InlineData("Steps", "snappers"), InlineData("Steps", "slingers"), InlineData("Frostcap", "lobbers")]
    public void Who_stands_on_red_ground_sees_for_three_seconds_that_he_is_about_to_faint(string beginning, string ring) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read(beginning)).Save());
        var player = place.App.Get<HeroesModel>().LocationPlayer;
        player.Position = place.App.Get<UnitZonesModel>().Get(ring).Pos;
        place.Enter("scenes/Main");
        var warned = 0.0;
        for (var end = Clock.Time + 90; !player.IsDead && Clock.Time < end;)
        {
            place.Turn();
            // Moves along as long as he isn't in peril and stops when he is. At the end it marks
            // the start of the last peril without a break before he fell, so an earlier one from
            // which he recovered doesn't count.
            if (!player.IsInPeril && !player.IsDead) warned = Clock.Time;
        }

        Assert.True(player.IsDead);
        Assert.InRange(Clock.Time - warned, 3, 20);
    });

    /// <summary>Those who strike are far too strong for him.</summary>
    [Theory]
    [InlineData("snapper"), InlineData("slinger")]
    public void Whoever_is_told_to_get_away_has_eight_seconds_for_it(string kind) => Play((fight, player) =>
    {
        var unit = fight.Put(kind, 12, 0);
        // Not a number as long as he isn't weak yet. It is set once and then keeps the first
        // moment.
        var weak = double.NaN;
        for (var end = Clock.Time + 60; !player.IsDead && Clock.Time < end; fight.Place.Wait(0.5))
        {
            // An eighth of his health every half second would fell him within four seconds. Eight
            // seconds from the warning on therefore need the game to hold back blows against
            // somebody who is weak.
            fight.Place.World.PublishNextFrame(new HeroDamageRequestedEvent(player.entity, unit, player.Health / 8, ignoreResist: true, visualEffect: true));
            if (double.IsNaN(weak) && player.CurrentHealth <= player.Health * HeroModel.UrgentShare) weak = Clock.Time;
        }

        Assert.True(player.IsDead);
        Assert.InRange(Clock.Time - weak, 7.5, 20);
    });

    /// <summary>His tentacles hold all of them at once, before anybody strikes.</summary>
    [Theory]
    [InlineData("snappers"), InlineData("slingers")]
    public void However_strong_he_is_who_stands_on_red_ground_soon_catches_nobody_and_falls(string ring) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Underroot")).WithUpgrade("Catching_Speed", 6).WithUpgrade("Catching_Radius", 5).WithUpgrade("Catching_Tentacles", 12).WithUpgrade("HP", 12).Save());
        var player = place.App.Get<HeroesModel>().LocationPlayer;
        // He begins with empty arms and full health, so neither an old load nor an old wound
        // decides how long he lasts.
        place.App.Execute(new EmptyCargoHeroCommand(player.Guid));
        place.App.Execute(new SetHeroHealthCommand(player.Guid));
        player.Position = place.App.Get<UnitZonesModel>().Get(ring).Pos;
        place.Enter("scenes/Main");
        place.Wait(6);
        // What he catches in the first six seconds is granted to him. From then on his load may
        // not grow in any frame until he falls.
        var load = player.CurrentCargo;
        for (var end = Clock.Time + 90; !player.IsDead && Clock.Time < end;)
        {
            Assert.True(player.CurrentCargo <= load);
            place.Turn();
        }

        Assert.True(player.IsDead);
    });

    [Fact]
    public void No_page_opens_by_itself_while_one_flees() => Play((fight, player) =>
    {
        var opened = 0;
        var update = new AppUpdateFlowRunner(fight.Place.App.Data)
        {
            Rows = [new UpdateRow("page", _ => Task.FromResult(opened++), Moment: static moment => moment.HasPause)],
        };
        var unit = fight.Put("snapper", 12, 0);
        while (player.CurrentHealth == 100) fight.Place.Turn();
        fight.Place.World.PublishNextFrame(new UnitDestroyRequestedEventData(unit));
        fight.Place.Wait(0.5);
        Assert.Equal(0, Opened());
        fight.Place.Wait(1.5);
        Assert.Equal(1, Opened());

        // Each call gives the runner a chance to open the page, so the calls are part of the test:
        // the first must leave the count at 0 and the second bring it to 1.
        int Opened()
        {
            update.Execute(fight.Place.App.App.FlowContext, default).Done();
            return opened;
        }
    });

    /// <summary>However much health somebody has. Who runs round him has him soon.</summary>
    [Theory]
    [InlineData("grumble", false)]
    [InlineData("grumble", true)]
    [InlineData("stomper", false)]
    [InlineData("stomper", true)]
    public void Only_who_moves_catches_a_giant(string kind, bool moves) => Play((fight, player) =>
    {
        const int Strong = 5000;
        fight.Reach(Fight.ToGiants);
        // Speed and health are raised far beyond what a fight needs, and equally in all cases, so
        // strength can't be what decides.
        fight.Boost(HeroParameter.CatchingSpeed, 200);
        fight.Boost(HeroParameter.Health, Strong);
        fight.Place.App.Execute(new SetHeroHealthCommand(player.Guid));
        var giant = fight.Put(kind, 8, 0);
        KeyCode[] round = [KeyCode.W, KeyCode.D, KeyCode.S, KeyCode.A];
        // Up to 40 steps of 0.7 seconds, 28 in all. Whoever moves goes round in a square, the
        // other one just lets the same time pass.
        for (var i = 0; i < 40 && !player.IsDead && giant.IsAlive && !giant.Has<UnitIsCatchedMarker>(); i++)
        {
            if (moves) fight.Place.Hold(round[i % round.Length]);
            fight.Place.Wait(0.7);
        }

        // A caught giant may already have left the world, so being gone counts as caught. Whoever
        // moves must have him and live, whoever stands must have fallen without him.
        Assert.Equal((moves, !moves), (!giant.IsAlive || giant.Has<UnitIsCatchedMarker>(), player.IsDead));
    });

    /// <summary>With one blow left it would be too late, and after his victory nobody sends him away.</summary>
    [Fact]
    public void Who_bears_only_two_more_blows_of_a_giant_is_sent_away_until_he_has_caught_him() => Play((fight, player) =>
    {
        fight.Reach(Fight.ToGiants);
        // Zero means that no warning has come yet. The health at the first one is kept, and later
        // ones don't change it.
        var (warned, giant) = (BigDouble.Zero, fight.Put("grumble", 9, 0));
        fight.Place.World.Events<UINotificationMessageEventData>().Subscribe(fight.Place.App.Lifetime, messages =>
        {
            foreach (var message in messages)
                if (message.messageKey == UiConstants.Messages.HEALTH_LOW && warned == 0) warned = player.CurrentHealth;
        });
        giant.Get<UnitComponent>().model.Def.hasDamageEffect = true;
        // He has to last until the warning, so he can't be caught before.
        giant.Get<UnitComponent>().currentHealth *= 1000;
        for (var end = Clock.Time + 60; warned == 0 && !player.IsDead && Clock.Time < end;) fight.Place.Turn();
        // Blows of 20 take him from 100 to 80, 60 and 40, and at 40 he bears two more. The range
        // leaves a little room around that.
        Assert.InRange(warned.ToDoubleUnsafe(), 38, 46);
        Assert.True(player.IsInPeril);

        // Now he is caught at the first touch, and the hero gets there by running in short
        // circles.
        giant.Get<UnitComponent>().currentHealth = 1;
        for (var end = Clock.Time + 10; giant.IsAlive && !giant.Has<UnitIsCatchedMarker>() && Clock.Time < end;) fight.Run(0.1);
        fight.Place.Turn(2);
        // He is still hurt, so the end of the peril comes from the victory and not from his having
        // recovered.
        Assert.True(player.IsHurt);
        for (var end = Clock.Time + 0.4; Clock.Time < end; fight.Place.Turn()) Assert.False(player.IsInPeril);
    });

    /// <summary>Nobody gets him while he thinks of something else.</summary>
    [Fact]
    public void A_giant_at_his_last_breath_still_waits_for_a_step() => Play((fight, player) =>
    {
        fight.Reach(Fight.ToGiants);
        fight.Boost(HeroParameter.Health, 5000);
        fight.Place.App.Execute(new SetHeroHealthCommand(player.Guid));
        // He stands for two seconds before the giant comes, so no earlier step can count for the
        // catch.
        fight.Place.Wait(2);
        var giant = fight.Put("grumble", 8, 0);
        giant.Get<UnitComponent>().currentHealth = 1;
        fight.Place.Wait(2);
        // A single point of health is left and an arm holds him, and yet in two seconds he isn't
        // caught.
        Assert.Equal((true, false), (giant.Has<UnitCatchingMarker>(), giant.Has<UnitIsCatchedMarker>()));
        fight.Place.Hold(KeyCode.W);
        fight.Place.Wait(0.5);
        Assert.True(!giant.IsAlive || giant.Has<UnitIsCatchedMarker>());
    });

    /// <summary>He stands in the middle of a calm herd.</summary>
    [Fact]
    public void Nobody_of_a_herd_is_hidden_behind_his_back() => WholeGame.Play([static game =>
    {
        const float HalfOfBody = 5, Height = 10;
        // Nobody may be caught, or the herd would thin out during the ten looks.
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true));
        var (place, behind) = (new Vector3(27, 0, 8), 0);
        var beside = World.Default.Filter.With<UnitComponent>().With<PlayerNearbyMarker>().Build();
        RoundWalk.Stand(place);
        TestInterface.Turn(60);
        for (var second = 0; second < 10; second++)
        {
            TestInterface.Turn(60);
            var body = game.Get<HeroesModel>().LocationPlayer.Position;
            foreach (var unit in beside)
            {
                // Behind him means from 1 to 10 farther back. Those beside or before him, and
                // those farther away, aren't covered by his body.
                if (unit.Get<PositionComponent>().position.Z - body.Z is < 1 or > Height) continue;
                behind++;
                var seen = UnitAsideComponent.PositionOf(unit);
                // Where it is drawn counts, not where it is. One that is 4 behind and 2 to the
                // side must be drawn more than 5 to the side, or more than 10 behind.
                Assert.True(MathF.Abs(seen.X - body.X) > HalfOfBody || seen.Z - body.Z > Height, $"{seen - body:0.0}");
            }
        }

        // More than five looks must have found somebody there, or the check above would hardly
        // have been made.
        Assert.True(behind > 5, $"{behind}");
    }], content: "", beginning: new Beginning().With("upgrades", 2));

    /// <summary>Else it could set out behind a closed gate, and never come back.</summary>
    [Fact]
    public void Who_is_drawn_beside_his_place_sets_out_from_his_place() => Play((fight, player) =>
    {
        const float LongestStep = 1;
        fight.Boost(HeroParameter.Health, 5000);
        fight.Place.App.Execute(new SetHeroHealthCommand(player.Guid));
        var giant = fight.Put("grumble", 8, 0);
        KeyCode[] round = [KeyCode.W, KeyCode.D, KeyCode.S, KeyCode.A];
        var (before, aside) = (giant.Get<PositionComponent>().position, 0f);
        for (var frame = 0; frame < 1200; frame++)
        {
            if (frame % 40 == 0) fight.Place.Hold(round[frame / 40 % round.Length]);
            fight.Place.Turn();
            var place = giant.Get<PositionComponent>().position;
            // Its true place may move by 1 at most in a frame.
            Assert.InRange(Vector3.Distance(before, place), 0, LongestStep);
            before = place;
            if (giant.TryGet<UnitAsideComponent>(out var drawn)) aside = MathF.Max(aside, drawn.offset.Length());
        }

        // It must have been drawn more than 2 aside at some time. Setting out from there would
        // then have shown as a step too long for the check above.
        Assert.True(aside > 2 * LongestStep, $"It was drawn only {aside} beside its place");
    });

    /// <summary>What a tentacle holds breaks free after eight seconds, hurts its catcher and can't be held for two more.</summary>
    [Fact]
    public void Who_is_too_slow_is_hurt() => Play((fight, player) =>
    {
        fight.Reach();
        var unit = fight.Put("slick", 8, 0);
        fight.Run(1);
        Assert.True(unit.Has<UnitCatchingMarker>());
        // With the first second this makes 7.5 of the eight, so nothing may have happened yet. One
        // second more leads past the limit.
        fight.Run(6.5);
        Assert.Equal(100, player.CurrentHealth);
        fight.Run(1);
        // It is free and can't be taken again for now. The blow takes a fifth of his health, from
        // 100 to 80.
        Assert.Equal((true, false), (unit.Has<BlockFishingTimerMarker>(), unit.Has<UnitCatchingMarker>()));
        Assert.Equal(80, player.CurrentHealth.ToFloatUnsafe(), 3);
        fight.Place.Wait(2.2);
        Assert.False(unit.Has<BlockFishingTimerMarker>());
    });

    /// <summary>He reads, and it came by.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void Who_only_stands_there_catches_no_prize_and_isnt_hurt(double secondsBefore) => Play((fight, player) =>
    {
        fight.Reach();
        // If an arm took hold of it, it would be caught almost at once, so nothing could hide
        // behind a slow catch.
        fight.Boost(HeroParameter.CatchingSpeed, 1000);
        fight.Run(0.5);
        // He has just moved, and then stands for 0 or 3 seconds before it comes. Both must end the
        // same way, and ten seconds are longer than a hold may last.
        fight.Place.Hold();
        fight.Place.Wait(secondsBefore);
        var unit = fight.Put("slick", 8, 0);
        fight.Place.Wait(10);
        Assert.Equal((false, false), (unit.Has<UnitCatchingMarker>(), unit.Has<UnitIsCatchedMarker>()));
        Assert.Equal(100, player.CurrentHealth);
    });

    /// <summary>It goes on holding what only time sets free. Nor is it told that somebody attacks when that breaks out.</summary>
    [Fact]
    public void No_arm_is_seen_longer_than_it_reaches() => Play((fight, player) =>
    {
        fight.Reach();
        var told = new List<string>();
        fight.Place.World.Events<UINotificationMessageEventData>().Subscribe(fight.Place.App.Lifetime, messages =>
        {
            foreach (var message in messages) told.Add(message.messageKey);
        });
        var unit = fight.Put("slick", 8, 0);
        fight.Place.Wait(1);
        // It is held from 90 away now. The arm stays on it, but its drawn end must lie between 10
        // and 50 from him.
        fight.Place.System<TeleportSystem>().TeleportHero("", player.Guid, player.Position + new Vector3(0, 0, 90), ref player.entity);
        fight.Run(1);
        Assert.True(unit.Has<UnitCatchingMarker>());
        var arms = fight.Place.World.Filter.With<GrellixLegTargetComponent>().Build();
        Assert.False(arms.IsEmpty);
        foreach (var arm in arms) Assert.InRange(Vector3.Distance(arm.Get<GrellixLegTargetComponent>().targetPosition, player.Position), 10, 50);

        fight.Run(7);
        Assert.True(player.CurrentHealth < 100);
        // The list is compared as a whole, so a second message of any kind fails, and so does the
        // right one said twice.
        Assert.Equal([UiConstants.Messages.CATCH_TIME_EXCEEDED], told);
    });

    /// <summary>Its flight into the creature no longer counts.</summary>
    [Fact]
    public void Who_catches_it_at_the_last_moment_isnt_hurt() => Play((fight, player) =>
    {
        fight.Reach();
        var unit = fight.Put("slick", 8, 0);
        while (!unit.TryGet<UnitCatchingMarker>(out var held) || held.catchingTime < 7.8f) fight.Run(0.1);
        unit.Get<UnitComponent>().currentHealth = 0.01;
        fight.Place.Turn();
        Assert.True(unit.Has<UnitIsCatchedMarker>());
        // This second leads well past the eight, while it still flies towards him. If the time
        // went on counting, he would be hurt now.
        fight.Place.Wait(1);
        Assert.False(unit.IsAlive);
        Assert.Equal(100, player.CurrentHealth);
    });

    /// <summary>Alone it would reach 26.</summary>
    [Fact]
    public void The_horn_reaches_as_far_as_the_arms_and_cracks_the_nearest_shell_first() => Play((fight, player) =>
    {
        fight.Reach(30);
        // The clams must count as known, because one shot cracks three shells of those that are
        // new to him.
        LetKnow(fight, "clam");
        fight.Place.App.Get<BlastersModel>().Get("bubble_horn").Boosts.RegisterAdditiveValue(fight.Place.App.Lifetime, BlasterParameter.AttacksCount, 1, BoostInfos.Initial);
        var far = fight.Put("clam", 0, -27);
        fight.Place.Wait(2.8);
        // At 27 it lies beyond what the horn would reach alone, so this hit shows that the arms'
        // radius of 30 counts.
        Assert.Equal(50, Armour(far));
        var near = fight.Put("clam", 0, -9);
        // The next shot comes two seconds later and must choose the nearer one, although the far
        // one is already half cracked.
        fight.Place.Wait(2);
        Assert.Equal((50, 50), (Armour(far), Armour(near)));

        static int Armour(Entity clam) => clam.Get<UnitComponent>().currentArmor.RoundToIntUnsafe();
    });

    [Fact]
    public void Shots_crack_armour_and_rest_mends_it() => Play((fight, player) =>
    {
        fight.Reach();
        LetKnow(fight, "clam");
        var clams = new[] { fight.Put("clam", 0, -8), fight.Put("clam", 3, -9) };
        fight.Place.Wait(3);
        // Without a horn three seconds change nothing, so all later cracks come from its shots.
        Assert.Equal("100 shut, 100 shut", States());

        // Two shots for the first shell, one for the other.
        var horn = new LifetimeController();
        // The boost lives as long as this lifetime, so ending it further down takes the horn away
        // in the middle of the test.
        fight.Place.App.Get<BlastersModel>().Get("bubble_horn").Boosts.RegisterAdditiveValue(horn.Lifetime, BlasterParameter.AttacksCount, 1, BoostInfos.Initial);
        fight.Place.Wait(2.8);
        // One shot takes 50 of 100, and the nearer shell comes first. The second shot goes to the
        // same one, until it is open.
        Assert.Equal("50 shut, 100 shut", States());
        fight.Place.Wait(2);
        Assert.Equal("0 open, 100 shut", States());
        Assert.Contains("Crack", fight.Place.Heard);
        fight.Place.Wait(2);
        Assert.Equal("0 open, 50 shut", States());
        // An open shell can be held, and the arm takes it without being told.
        Assert.True(clams[0].Has<UnitCatchingMarker>());

        horn.End();
        while (clams[0].Get<UnitComponent>().currentArmor == BigDouble.Zero) fight.Place.Turn();
        // Mending begins 3.5 seconds after the last hit, and the loop stops in the first frame in
        // which some armour is back.
        Assert.Equal(3.5, Clock.Time - clams[0].Get<UnitComponent>().lastArmorDamageTime, 0.1);
        // A little armour doesn't shut it yet. Both are whole and shut again 3.5 seconds later.
        Assert.Equal("2 open, 50 shut", States());
        fight.Place.Wait(3.5);
        Assert.Equal("100 shut, 100 shut", States());

        // Gives the armour and the marker of each clam as one line of text, so a failed check
        // shows the state of both at a glance.
        string States() => string.Join(", ", clams.Select(static clam => $"{clam.Get<UnitComponent>().currentArmor.RoundToIntUnsafe()} {(clam.Has<UnitArmorActiveMarker>() ? "shut" : "open")}"));
    });

    static void LetKnow(Fight fight, string unit, int caught = 20) => fight.Place.App.Write(data => data.Units.Lookup.GetOrCreate(unit, out _).CaughtCount.Value = caught);

    /// <summary>So whoever has just bought it has his arms full.</summary>
    [Theory]
    [InlineData(0, 3)]
    [InlineData(20, 1)]
    public void A_single_shot_cracks_three_shells_of_those_that_do_not_know_it_yet(int caught, int cracked) => Play((fight, player) =>
    {
        fight.Reach();
        LetKnow(fight, "clam", caught);
        // Five clams in a row, more than one shot can crack, so the count shows its limit and not
        // the number of clams.
        var clams = new[] { -6, -3, 0, 3, 6 }.Select(x => fight.Put("clam", x, -8)).ToArray();
        fight.Place.App.Get<BlastersModel>().Get("bubble_horn").Boosts.RegisterAdditiveValue(fight.Place.App.Lifetime, BlasterParameter.AttacksCount, 1, BoostInfos.Initial);
        // Long enough for the first shot but not for a second, which would come two seconds later.
        fight.Place.Wait(2.8);
        Assert.Equal(cracked, clams.Count(static clam => clam.Get<UnitComponent>().currentArmor < clam.Get<UnitComponent>().model.MaxArmor));
    });

    [Fact]
    public void The_red_ground_lies_below_those_that_fly() => Play((fight, _) =>
    {
        var flyer = fight.Put("glimmer", 15, 0);
        // It doesn't have this marker by nature. It is set by hand so that the red ground is drawn
        // for somebody who flies.
        flyer.Set<UnitAttackZoneVisibleMarker>();
        fight.Place.Turn(3);
        var unit = flyer.Get<SceneObjectComponent>().sceneObject;
        Assert.True(unit.Transform.Position.Y > 5);
        // The zone hangs on the flying object and must still lie at height 0, within two decimals.
        Assert.Equal(0, unit.Find("Unit Attack Zone")!.Transform.Position.Y, 2);
    });

    /// <summary>In all lands, and nobody else does: so one sees from afar who is harmless.</summary>
    [Fact]
    public void Whoever_fights_back_lives_on_red_ground() => WholeGame.Play([static game =>
    {
        var files = new[] { "scenes", "objects" }.SelectMany(static folder => Directory.EnumerateFiles(Path.Combine(SourceFolder.Root, "content", folder), "*.xml", SearchOption.AllDirectories));
        // Red discs are looked for in the text of the scene files. Only those that lie at height 0
        // and have the colour ringRed fit the pattern, and its two groups are X and Z.
        var red = files.SelectMany(static file => Regex.Matches(File.ReadAllText(file), "<Disc at=\"([-.0-9]+) 0 ([-.0-9]+)\"[^>]* color=\"ringRed\"")).Select(static disc => new Vector2(Number(disc, 1), Number(disc, 2))).ToList();
        var herds = game.Get<UnitZonesModel>().AllValues.Where(static ring => !ring.IsMiniGameZone).ToList();
        // At least one herd must fight back, or the comparison below could pass without any red
        // ground.
        Assert.Contains(herds, static ring => ring.Unit.FightsBack);
        // Checked in both directions: who fights back has a red disc within 3 of the ring's
        // centre, and who doesn't has none. The key stands on both sides of the pair so that a
        // failure names the ring.
        Assert.All(herds.Where(static ring => !ring.Unit.IsHuntOnlyOnQuest), ring => Assert.Equal((ring.Key, ring.Unit.FightsBack), (ring.Key, red.Exists(disc => Vector2.Distance(disc, new(ring.Pos.X, ring.Pos.Z)) < 3))));

        // The files write a decimal point whatever the language of the machine is, so the number
        // is read the same way everywhere.
        static float Number(Match disc, int group) => float.Parse(disc.Groups[group].Value, CultureInfo.InvariantCulture);
    }], content: "");

    /// <summary>On the first Step, among two rings of those who attack. He turns round before he would step on red ground, and now and then he stands and reads.</summary>
    [Theory]
    [InlineData(2, 3)]
    public void Who_stays_off_the_red_ground_is_never_hurt(int seed, int minutes) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(seed: seed, savedGame: new Beginning().BehindEastGate().Save());
        place.Enter("scenes/Main");
        place.Turn(3);
        var player = place.App.Get<HeroesModel>().LocationPlayer;
        place.System<TeleportSystem>().TeleportHero("", player.Guid, new Vector3(140, 0, 0), ref player.entity);
        place.Turn(60);
        // Those with a visible attack zone are the ones he has to keep away from. The filter is
        // asked again in each frame, so it follows them as they move.
        var attackers = place.World.Filter.With<UnitComponent>().With<PositionComponent>().With<UnitAttackZoneVisibleMarker>().Build();
        (KeyCode[] Keys, Vector3 Way)[] ways = [([KeyCode.W], Vector3.UnitZ), ([KeyCode.S], -Vector3.UnitZ), ([KeyCode.D], Vector3.UnitX), ([KeyCode.A], -Vector3.UnitX), ([], default)];
        var (way, nearest) = (ways[0], float.MaxValue);
        place.Turn(60 * 60 * minutes, frame =>
        {
            // He chooses anew each second, and at once when his way is no longer good. Standing
            // still is one of the ways, so he also rests now and then.
            if (frame % 60 == 0 || !IsGood(way.Way))
            {
                var good = ways.Where(way => IsGood(way.Way)).ToList();
                // If no way is good, he takes the one that leads farthest from all attackers.
                way = good.Count > 0 ? good[Chance.Whole(0, good.Count)] : ways.MaxBy(way => Ahead(way.Way));
            }

            place.Hold(way.Keys);
            nearest = MathF.Min(nearest, Nearest(player.Position));
            Assert.Equal(100, player.CurrentHealth);
        });
        // If he had kept far away the whole time, being unhurt would prove little, so he must have
        // come within 30 of one of them. Nearer than 10 would mean that he didn't keep off.
        Assert.InRange(nearest, 10, 30); // he was beside them

        bool IsGood(Vector3 way) => Ahead(way) > 18;

        // Looks 4 ahead. Where no ground to walk on is within half a step of that point, the
        // distance counts as 0, so ways into water or walls are never good.
        float Ahead(Vector3 way) => player.Position + 4 * way is var point && place.World.Ground.Nearest(point, 0.5f, out _) ? Nearest(point) : 0;

        // Heights are left out. Without any attacker it gives the greatest float, which the check
        // of the range above would then reject.
        float Nearest(Vector3 point)
        {
            var distance = float.MaxValue;
            foreach (var unit in attackers) distance = MathF.Min(distance, Vector3.Distance(unit.Get<PositionComponent>().position with { Y = 0 }, point with { Y = 0 }));
            return distance;
        }
    });

    /// <summary>He holds somebody, and another one hits him.</summary>
    static bool KeepsPrey(Fight fight, HeroModel player, string attacker = "snapper")
    {
        var held = fight.Put("glimmer", player.Position.X + 4, player.Position.Z);
        fight.Place.Turn(2);
        Assert.True(held.Has<UnitCatchingMarker>());
        fight.Place.World.PublishNextFrame(new HeroDamageRequestedEvent(player.entity, fight.Put(attacker, 200, 0), 1, ignoreResist: false, visualEffect: true));
        fight.Place.Turn(3);
        return held.Has<UnitCatchingMarker>();
    }

    /// <summary>
    /// Enters the arena anew for each case, lets three frames pass and hands over the fight and the
    /// hero. Any message logged on the way makes the test fail at the end.
    /// </summary>
    static void Play(Action<Fight, HeroModel> test) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("arena");
        using var log = new LogCapture();
        place.Enter("scenes/Arena");
        place.Turn(3);
        var hero = place.App.Get<HeroesModel>().LocationPlayer;
        var fight = new Fight(place, hero);
        fight.Reach(Fight.Nobody); // it only fights when it is told to
        test(fight, hero);
        Assert.Empty(log.Messages);
    });

    sealed class Fight(PlayedPlace place, HeroModel player)
    {
        /// <summary>So far reaches who catches nobody, a new creature, and one that holds a giant: he strikes from afar.</summary>
        public const double Nobody = 1, New = 14, ToGiants = 18;

        /// <summary>
        /// Up, right, down, left: four equal steps in this order end where they began.
        /// </summary>
        static readonly KeyCode[] round = [KeyCode.W, KeyCode.D, KeyCode.S, KeyCode.A];

        public PlayedPlace Place => place;

        /// <summary>
        /// The boost lasts as long as the app, so several calls for the same parameter add up
        /// within a test.
        /// </summary>
        public void Boost(HeroParameter parameter, BigDouble more) => player.Boosts.RegisterAdditiveValue(place.App.Lifetime, parameter, more, BoostInfos.Initial);

        /// <summary>From now on it catches whoever is so near.</summary>
        public void Reach(double distance = New) => Boost(HeroParameter.CatchingRadius, distance - player.CatchingRadius);

        /// <summary>In a small circle.</summary>
        public void Run(double seconds)
        {
            // The key changes every fifth of a second by the clock, so a round takes 0.8 seconds.
            // Half a step is taken off the end, so rounding can't add a frame. The last key stays
            // held when it returns, so whoever wants him to stand must release it.
            for (var end = Clock.Time + seconds - PlayedPlace.Step / 2; Clock.Time < end; place.Turn()) place.Hold(round[(int)(Clock.Time * 5) % round.Length]);
        }

        /// <summary>A unit that is at home where it stands, or with others, at this distance from the player's creature.</summary>
        public Entity Put(string kind, float x, float z, Entity zone = default)
        {
            // Without a living zone it gets one of its own, centred on its place. Passing the zone
            // of another unit makes both belong together.
            if (!zone.IsAlive)
            {
                zone = place.World.CreateEntity();
                zone.Set(new UnitSpawnerBaseComponent { selfEntity = zone, position = new Vector3(x, 0, z), patrolBox = new Vector3(50), key = "meadow", units = [] });
            }

            // Spawning gives no entity back, so those present before are remembered. After two
            // frames there must be exactly one new unit of this kind, and Single throws if there
            // is none or more than one.
            var before = Units().ToHashSet();
            place.World.PublishNextFrame(new UnitSpawnRequestedEventData(zone, "meadow", kind, new Vector3(x, 0, z), 0));
            place.Turn(2);
            return Units().Single(unit => !before.Contains(unit) && unit.Get<UnitComponent>().model.Key == kind);
        }

        /// <summary>
        /// Copies the units into a list, so that the state before the spawn stays as it was while
        /// the world goes on.
        /// </summary>
        List<Entity> Units()
        {
            var units = new List<Entity>();
            foreach (var unit in place.World.Filter.With<UnitComponent>().Build()) units.Add(unit);
            return units;
        }
    }
}
