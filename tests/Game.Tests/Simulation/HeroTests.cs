/*
 * Plays the player's creature in a simulated place and checks what damage, death, healing,
 * steering, projectiles and skins do to it. The helper Play builds the place, saves the creature's
 * position, enters the scene and hands the test the place and the player's entity; afterwards
 * nothing may have been logged. One test plays a whole game instead, because it needs the menus.
 * Events are published for the next frame, so a result can be read once the test has turned frames
 * or waited.
 */
using System.Numerics;
using Grellix.Framework.Tests;

namespace Grellix.Game.Tests;

public class HeroTests
{
    /// <summary>At home a creature is well again at once.</summary>
    static readonly Vector3 away = new(0, 0, -20);

    /// <summary>
    /// Play hands its analytics to the app, so deaths can also be counted in what is sent. xUnit
    /// makes a new instance for each case, so no case sees the events of another.
    /// </summary>
    readonly SentEvents events = new();

    /// <summary>
    /// The boost is added as resistance minus one, on top of a base of one. With 4, damage of 40
    /// takes 40 / 4 = 10; with 0.5 the division would give 80, but the loss stays at 40. Ignoring
    /// resistance takes the full 40 even at 4.
    /// </summary>
    [Theory]
    [InlineData(4, false, 10)]
    [InlineData(0.5, false, 40)] // never more than was dealt
    [InlineData(4, true, 40)]
    public void Resistance_divides_damage(double resistance, bool ignoreResist, int lost) => Play((place, player) =>
    {
        var hero = player.Get<HeroComponent>().model;
        hero.Boosts.RegisterAdditiveValue(place.App.Lifetime, HeroParameter.UnitDamageResist, resistance - 1, BoostInfos.Initial);
        place.World.PublishNextFrame(new HeroDamageRequestedEvent(player, default, 40, ignoreResist, visualEffect: true));
        place.Turn();
        Assert.Equal(100 - lost, hero.CurrentHealth);
    }, away);

    [Fact]
    public void Each_death_counts_once() => Play((place, player) =>
    {
        var killed = 0;
        place.World.Events<HeroKilledEvent>().Subscribe(Lifetime.Eternal, batch => killed += batch.Length);

        // Both hits are published before a frame turns, so the second arrives for a creature that
        // the first has already killed. Kill event and analytics must still count one.
        Hit();
        Hit();
        place.Turn(3);
        Assert.Equal((1, 1), (killed, events.All.Count(static text => text.StartsWith("player_death"))));

        // A dead creature must not react to the key, so its position is compared over half a
        // second of holding it.
        place.Hold(KeyCode.D);
        var before = player.Get<PositionComponent>().position;
        place.Wait(0.5);
        Assert.Equal(before, player.Get<PositionComponent>().position);

        // Command and event together bring the creature back. Without that the next hit would find
        // it dead, and the counts would stay at one instead of going to two.
        place.App.Execute(new RespawnHeroCommand("playerMoor"));
        place.World.PublishNextFrame(new PlayerRespawnEvent());
        Hit();
        place.Turn(3);
        Assert.Equal((2, 2), (killed, events.All.Count(static text => text.StartsWith("player_death"))));

        void Hit() => place.World.PublishNextFrame(new HeroDamageRequestedEvent(player, default, 1000, ignoreResist: false, visualEffect: true));
    });

    /// <summary>Something is shown. When he has the creature back, he first has to get away.</summary>
    [Fact]
    public void Nobody_hurts_a_creature_that_its_player_cannot_steer() => Play((place, player) =>
    {
        var input = place.System<BlockInputSystem>();
        Assert.Equal(90, HealthAfter(10));
        input.BlockInput();
        place.Turn(2);
        Assert.Equal(90, HealthAfter(10));
        Assert.Equal(80, HealthAfter(10, isOwnDoing: true));
        // The protection outlasts the block: a hit after 1.5 seconds still takes nothing, one
        // after a further 1.2 seconds does, so it has to end in between. The frames turned by
        // HealthAfter count towards that time too.
        input.UnblockInput();
        place.Wait(1.5);
        Assert.Equal(80, HealthAfter(10));
        place.Wait(1.2);
        Assert.Equal(70, HealthAfter(10));

        BigDouble HealthAfter(int damage, bool isOwnDoing = false)
        {
            place.World.PublishNextFrame(new HeroDamageRequestedEvent(player, default, damage, ignoreResist: false, visualEffect: true, isOwnDoing));
            place.Turn();
            return player.Get<HeroComponent>().model.CurrentHealth;
        }
    }, away);

    /// <summary>Also once he has been on a planet.</summary>
    [Fact]
    public void Whoever_has_read_a_page_at_home_first_looks_around() => WholeGame.Play([static game =>
    {
        Assert.NotNull(game.Get<MinigamesModel>().CurrentModel);
        TestInterface.Turn(120);
        RoundWalk.Stand(new Vector3(50, 0, -50));
        World.Default.InitiateFlowOfTap(new OpenLocationsMenuFlow()).Forget();
        TestInterface.Turn(60);
        game.App.FlowContext.RootNavigator.Pop();
        TestInterface.Turn(60);
        Assert.Equal(1, game.App.FlowContext.RootNavigator.Count);
        // The two calls run from left to right and their times add up: the first hit comes four
        // seconds after the menu was closed and is spared, the second about eight seconds after it
        // and hurts.
        Assert.Equal((true, false), (IsSparedAfter(4), IsSparedAfter(4)));

        bool IsSparedAfter(int seconds)
        {
            TestInterface.Turn(60 * seconds);
            var hero = game.Get<HeroesModel>().LocationPlayer;
            var before = hero.CurrentHealth;
            World.Default.PublishNextFrame(new HeroDamageRequestedEvent(hero.entity, default, hero.Health / 4, ignoreResist: true, visualEffect: true));
            TestInterface.Turn(2);
            // Compared with at least, not equal, so that health which rises during the two frames
            // also passes as spared.
            return hero.CurrentHealth >= before;
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Evening 7")));

    /// <summary>But not so early that he learns not to listen.</summary>
    [Theory]
    [InlineData(5, 0.4, 6)]
    [InlineData(8, 0.5, 6)]
    [InlineData(3, 1, 13)] // a third is left
    public void Who_would_faint_soon_is_told_in_time_to_get_away(int damage, double interval, double latest) => Play((place, player) =>
    {
        // A told of 0 means not told yet, so later messages don't move the first moment. If no
        // message came, the whole time would be measured: 20 hits of 5 at 0.4 seconds make 8
        // seconds, which is beyond the 6 allowed, and the test fails.
        var (time, told) = (0.0, 0.0);
        place.World.Events<UINotificationMessageEventData>().Subscribe(place.App.Lifetime, messages =>
        {
            foreach (var message in messages)
                if (message.messageKey == UiConstants.Messages.HEALTH_LOW && told == 0) told = time;
        });
        // Time grows after the wait, so a message is stamped with the start of the interval in
        // which it came. With damage of 3 each second the creature lasts 34 hits; a warning 11.5
        // to 13 seconds before the end comes at about 21 to 22.5.
        for (; player.Get<HeroComponent>().model.CurrentHealth > 0; time += interval)
        {
            place.World.PublishNextFrame(new HeroDamageRequestedEvent(player, default, damage, ignoreResist: true, visualEffect: true));
            place.Wait(interval);
        }

        Assert.InRange(time - told, latest - 1.5, latest);
    }, away);

    [Fact]
    public void What_misses_falls_at_the_end_of_its_range_and_is_gone() => Play((place, _) =>
    {
        var shots = place.World.Filter.With<ProjectileComponent>().With<PositionComponent>().Build();
        // At a speed of 8 a range of 8 lasts one second. After 0.9 seconds the nut is still alive
        // but already below the height of 0 at which it started; after 1.2 it must be gone.
        place.World.PublishNextFrame(new ProjectileSpawnRequestedEventData { position = new Vector3(30, 0, 30), velocity = new Vector3(8, 0, 0), range = 8, size = 2, template = "Misc/Nut" });
        place.Wait(0.9);
        Assert.True(shots.TryFirst(out var nut));
        Assert.InRange(nut.Get<PositionComponent>().position.Y, -2, -0.5f);
        place.Wait(0.3);
        Assert.False(nut.IsAlive);
        place.Wait(1); // its pieces
        Assert.True(shots.IsEmpty);
    });

    [Fact]
    public void Its_body_stays_however_slowly_a_machine_draws() => Play((place, player) =>
    {
        var body = player.Get<HeroSkinComponent<HeroSkinBodyKey>>().skinSceneObject.GetAllBelow<CreatureBody>().Single().body;
        place.Hold(KeyCode.D);
        place.Wait(0.3);
        place.Hold();
        // Four frames a second, for 75 seconds. A body whose swing grew with such long steps would
        // leave the range of scale below; the short run before gives it a movement to settle from.
        for (var frame = 0; frame < 300; frame++) Frame.Turn(0.25);
        Assert.InRange(body.LocalScale.Y, 0.7f, 1.3f);
    });

    [Fact]
    public void A_stuck_creature_dies_of_it_and_the_living_heal() => Play((place, player) =>
    {
        var hero = player.Get<HeroComponent>().model;
        // Ten a second brings 50 to 70 in two seconds. Four more would make 110, so the next check
        // shows that healing stops at full health.
        hero.Boosts.RegisterAdditiveValue(place.App.Lifetime, HeroParameter.HealthRegen, 10, BoostInfos.Initial);
        hero.CurrentHealth = 50;
        place.Wait(2);
        Assert.Equal(70, hero.CurrentHealth.ToFloatUnsafe(), 0.5);
        place.Wait(4);
        Assert.Equal(hero.Health, hero.CurrentHealth);

        // A guid that belongs to nobody must leave the creature alive; its own one kills it.
        place.System<HeroUnstuckSystem>().UnstuckPlayer("somebody");
        place.Turn(2);
        Assert.False(hero.IsDead);
        place.System<HeroUnstuckSystem>().UnstuckPlayer(hero.Guid);
        place.Wait(1);
        Assert.True(hero.IsDead);
    }, away);

    /// <summary>Also in the middle of a fight. Less takes only what is too much, and nobody comes back to life by it.</summary>
    [Theory]
    [InlineData(50, 40, 90)]
    [InlineData(100, 40, 140)]
    [InlineData(100, -30, 70)]
    [InlineData(50, -30, 50)]
    [InlineData(0, 40, 0)]
    public void Whoever_can_bear_more_than_before_has_that_at_once(int before, int more, int after) => Play((place, player) =>
    {
        var hero = player.Get<HeroComponent>().model;
        hero.CurrentHealth = before;
        place.Turn();
        // More health adds the difference: 50 with 40 more becomes 90. With 30 less the limit is
        // 70, which cuts 100 down to 70 but leaves 50 alone. From 0 it stays 0.
        hero.Boosts.RegisterAdditiveValue(place.App.Lifetime, HeroParameter.Health, more, BoostInfos.Initial);
        place.Turn(2);
        Assert.Equal(after, hero.CurrentHealth);
    }, away);

    [Fact]
    public void A_creature_that_is_switched_off_keeps_its_place_and_its_velocity() => Play((place, player) =>
    {
        place.Hold(KeyCode.D);
        place.Wait(0.5);
        place.System<PlayerHeroSpawnSystem>().AlternateBetweenPlayers(enable: false);
        place.Turn(2);
        // The key is let go while the creature is switched off, and the velocity of 22 must
        // survive that. Once it is switched on again with no key held, the velocity drops to zero.
        place.Hold();
        place.Turn(2);
        Assert.False(player.Has<CameraTargetMarker>());
        Assert.Equal(new Vector3(22, 0, 0), player.Get<VelocityComponent>().velocity);

        place.System<PlayerHeroSpawnSystem>().AlternateBetweenPlayers(enable: true);
        place.Turn(2);
        Assert.True(player.Has<CameraTargetMarker>());
        Assert.Equal(default, player.Get<VelocityComponent>().velocity);
    });

    [Fact]
    public void A_saved_place_that_was_built_over_becomes_the_nearest_open_one() => Play((place, player) =>
    {
        // The saved place lies about 2.2 from home, where something stands; the creature has to be
        // moved out to between 10 and 14.
        var (home, stands) = (new Vector3(0, 0, 20), player.Get<PositionComponent>().position);
        Assert.InRange(Vector3.Distance(home, stands), 10, 14);
    }, position: new Vector3(1, 0, 18));

    [Fact]
    public void Another_skin_is_put_on_at_once() => Play((place, player) =>
    {
        // Kept from before the change, so that the old scene object can be seen to be gone once
        // the new one is worn.
        var before = player.Get<HeroSkinComponent<HeroSkinBodyKey>>();
        place.App.Execute(new HeroSkinActivationCommand("Golden_Body", "playerMoor"));
        place.Turn();
        var now = player.Get<HeroSkinComponent<HeroSkinBodyKey>>();
        Assert.Equal(("Golden_Body", false, true), (now.skinKey, before.skinSceneObject.IsAlive, now.skinSceneObject.IsAlive));
        Assert.Equal(player, now.skinElements[0].Get<OwnerHeroComponent>().ownerHeroEntity);
        Assert.False(player.Has<HeroSkinComponent<HeroSkinTrailKey>>());
    });

    /// <summary>
    /// The save is written before the scene is entered, since the creature is placed from it.
    /// Capturing starts after that, so messages from entering, spawning and the test itself make it
    /// fail, but not those from building the place.
    /// </summary>
    void Play(Action<PlayedPlace, Entity> test, Vector3 position = default) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("glade", setUp: app => app.Provide<IAnalytics>(events.Analytics));
        place.App.Write(data => (data.CurrentLocation.Value, data.Heroes.HeroByGuid["playerMoor"].Position.Value) = ("Moor", position));
        using var log = new LogCapture();
        place.Enter("scenes/Moor");
        place.Turn(3);
        test(place, place.App.Get<HeroesModel>().LocationPlayer.entity);
        Assert.Empty(log.Messages);
    });
}
