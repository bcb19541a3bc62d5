/*
 * Drives living units through a loaded scene and checks how they are caught, flee, freeze, heal,
 * age and fail to load. Play prepares the definitions, places the player, enters the glade, runs
 * the test and then demands an empty log. The tests steer with Hold, let time pass with Turn and
 * Wait, and read the components of the entities in a zone's spawner. Two tests build their place
 * themselves: one needs another scene and a saved game, the other expects messages in the log.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

public class UnitTests
{
    [Fact]
    public void A_caught_unit_flies_in_an_arc_into_the_creature() => Play(new Vector3(5, 0, -4), place =>
    {
        var (caught, eaten) = (place.World.Events<UnitCaughtEvent>(), place.World.Events<UnitEatenEvent>());
        while (caught.IsEmpty) place.Turn();
        var unit = caught.Current[0].caughtUnitEntityId;
        var start = Clock.Time;
        var (top, last) = (0f, default(Vector3));
        while (eaten.IsEmpty)
        {
            // Read before the frame is turned, so that after the loop it holds the unit's place
            // just before it was eaten.
            last = unit.Get<UnitComponent>().position;
            top = MathF.Max(top, last.Y);
            place.Turn();
        }

        Assert.Equal(0.7, Clock.Time - start, 0.05);
        Assert.InRange(top, 4.7f, 9); // not before his eyes
        // The flight ends 4.5 above the spot where Play has put the player.
        Assert.InRange(Vector3.Distance(last, new Vector3(5, 4.5f, -4)), 0, 1);
        place.Turn(3);
        Assert.False(unit.IsAlive);
    });

    [Fact]
    public void Those_that_flee_keep_away_and_come_home_again() => Play(new Vector3(4, 0, -40), place =>
    {
        var scamps = UnitsOf(place, "thicket");
        place.Wait(3);
        Assert.Equal(6, scamps.Count);
        // S leads from z = -40 towards the thicket around z = -70, and W further down leads away
        // from it again.
        place.Hold(KeyCode.S);
        place.Wait(0.8);
        place.Hold();
        Assert.Contains(scamps, static unit => unit.Has<UnitFsmStates.Escaping>());
        place.Wait(1.5);
        var player = place.App.Get<HeroesModel>().LocationPlayer.Position;
        // A unit that is already being caught cannot keep its distance, so it is excepted.
        Assert.All(scamps, unit => Assert.True(unit.Has<UnitCatchingMarker>() || Vector3.Distance(unit.Get<UnitComponent>().position, player) > 15));

        place.Hold(KeyCode.W);
        place.Wait(4);
        place.Hold();
        place.Wait(15);
        Assert.All(scamps, unit => Assert.InRange(Vector3.Distance(unit.Get<UnitComponent>().position, new Vector3(4, 0, -70)), 0, 16));
    });

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_flies_turns_back_at_the_shore(bool looksForOpenGround) => Play(new Vector3(40, 0, -60), place =>
    {
        place.App.Get<UnitsModel>().Get("glimmer").Def.enableSmartNavigation = looksForOpenGround;
        var hasFled = false;
        place.App.Get<HeroesModel>().LocationPlayer.entity.Set<BlockFishingForHeroMarker>();
        place.Hold(KeyCode.D);
        for (var look = 0; look < 100; look++)
        {
            place.Wait(0.1);
            var farthest = UnitsOf(place, "ridge").Max(static unit => unit.Get<UnitComponent>().position.X);
            Assert.InRange(farthest, 0, 112);
            // The range above would also hold for a flock that never moved. One unit beyond 95
            // shows that they did come close to the limit of 112.
            hasFled |= farthest > 95;
        }

        Assert.True(hasFled);
    }, static place =>
    {
        // Set before the scene is entered. Glimmers now flee from a player within 30, and fast
        // enough to get near the shore in the ten seconds of the test.
        var glimmer = place.App.Get<UnitsModel>().Get("glimmer");
        (glimmer.Def.unitBehaviourType, glimmer.Def.detectionRadius, glimmer.Def.activeAcceleration) = (UnitBehaviourType.escaper, 30, 40);
        glimmer.Boosts.RegisterAdditiveValue(place.App.Lifetime, UnitParameter.ActiveSpeed, 26, BoostInfos.Initial);
    });

    /// <summary>However one drives them round the bay of the island.</summary>
    [Fact]
    public void Nobody_flies_where_one_cannot_follow() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning().With("upgrades", 8).With("spring", 3).Save());
        var player = place.App.Get<HeroesModel>().LocationPlayer;
        player.Position = new Vector3(-8, 0, 100);
        place.Enter("scenes/Main");
        place.Turn(3);
        player.entity.Set<BlockFishingForHeroMarker>();
        var land = place.World.Ground.PieceAt(player.Position, 1);
        KeyCode[] ways = [KeyCode.W, KeyCode.D, KeyCode.S, KeyCode.A];
        for (var look = 0; look < 600; look++)
        {
            // The keys change every 13 looks, which is 1.3 seconds. The first key goes through W,
            // A, S, D, and the second runs ahead of it by one more place after every 39 looks. At
            // look 0 both are W; at look 39 the indices are 9 % 4 = 1 and 10 % 4 = 2, so D and S
            // are held.
            if (look % 13 == 0) place.Hold(ways[look / 13 * 3 % ways.Length], ways[(look / 13 * 3 + look / 39) % ways.Length]);
            place.Wait(0.1);
            Assert.All(UnitsOf(place, "ridge"), unit => Assert.Equal(land, place.World.Ground.PieceAt(unit.Get<UnitComponent>().position, 9)));
        }
    });

    [Fact]
    public void The_timid_freeze_a_few_at_a_time_and_stare() => Play(new Vector3(-62, 0, 8), place =>
    {
        var player = place.App.Get<HeroesModel>().LocationPlayer;
        player.entity.Set<BlockFishingForHeroMarker>();
        place.Wait(1);
        var puffers = UnitsOf(place, "hollow");
        place.Hold(KeyCode.S);
        while (!puffers.Any(IsFrozen)) place.Turn();
        place.Hold();
        // The loop stops in the frame in which the first one freezes, so these five froze
        // together. The other two follow within eleven turns.
        Assert.Equal(5, puffers.Count(IsFrozen));
        place.Turn(11);
        Assert.Equal(7, puffers.Count(IsFrozen));
        // The direction to the player is flattened, or a difference in height would count as
        // looking past him.
        Assert.All(puffers, unit => Assert.InRange(
            Maths.Degrees(Vector3.Transform(Vector3.UnitZ, unit.Get<RotationComponent>().rotation), (player.Position - unit.Get<UnitComponent>().position) with { Y = 0 }), 0, 10));
        place.Wait(2.1);
        Assert.DoesNotContain(puffers, IsFrozen);

        static bool IsFrozen(Entity unit) => unit.Has<UnitFsmStates.Scared>();
    });

    [Fact]
    public void Whoever_gets_away_recovers() => Play(new Vector3(24, 0, 40), place =>
    {
        var unit = UnitsOf(place, "meadow")[0];
        unit.Get<UnitComponent>().currentHealth = 3;
        place.Wait(0.5);
        // From 3 to 18 in half a second makes 30 a second. The last argument counts decimal places
        // here; it is not a tolerance as in the test of the flight.
        Assert.Equal(18, unit.Get<UnitComponent>().currentHealth.ToFloatUnsafe(), 1);
        place.Wait(1);
        // At that rate it would be 48 by now, so healing has stopped at 30.
        Assert.Equal(30, unit.Get<UnitComponent>().currentHealth);
    });

    [Fact]
    public void A_kind_that_lives_for_a_while_goes_and_makes_room() => Play(new Vector3(0, 0, 100), place =>
    {
        // A copy, because the spawner's own list changes when units go and others take their
        // place.
        var old = UnitsOf(place, "ridge").ToArray();
        Assert.Equal(5, old.Length);
        place.Wait(4.1);
        Assert.All(old, static unit => Assert.False(unit.IsAlive));
        place.Wait(1);
        Assert.Equal(place.App.Get<UnitZonesModel>().Get("ridge").UnitCount, UnitsOf(place, "ridge").Count);
        place.Wait(10);
        Assert.NotEmpty(UnitsOf(place, "ridge"));
    }, static place => place.App.Get<UnitsModel>().Get("glimmer").Def.lifetime = 4);

    [Fact]
    public void What_is_missing_is_named_and_the_rest_lives() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("glade");
        var (units, zones) = (place.App.Get<UnitsModel>(), place.App.Get<UnitZonesModel>());
        // Three things are spoiled before the scene is entered: a template that does not exist,
        // one that exists but has no UnitConfig, and a zone whose unit is unknown.
        units.Get("glimmer").Def.template = "Units/Nobody";
        units.Get("puffer").Def.template = "Nature/Rock";
        zones.Get("pond").Def.unitKey = "nobody";
        place.App.Get<HeroesModel>().LocationPlayer.Position = new Vector3(-20, 0, -20);
        using var log = new LogCapture();
        place.Enter("scenes/Glade");
        // The fourth case comes while the game runs: an unknown unit is requested in a zone that
        // works, and that zone must keep its six.
        place.World.PublishNextFrame(new UnitSpawnRequestedEventData(zones.Get("meadow").Entity, "meadow", "stranger", default, 0));
        place.Wait(1);

        var messages = log.Messages.ToList();
        Assert.Equal(5, messages.Count(static message => message.Contains("'glimmer' of 'ridge'") && message.Contains("Units/Nobody")));
        Assert.Contains("UnitConfig not found for unit 'puffer'", messages);
        Assert.Contains("The zone 'pond' stays empty: there is no unit 'nobody'", messages);
        Assert.Single(messages, static message => message.Contains("'stranger' of 'meadow'"));
        Assert.Equal(6, UnitsOf(place, "meadow").Count);
        Assert.DoesNotContain(Scenes.GetAll<PoolID>(), static id => id.Object.Name == "Rock");
    });

    static List<Entity> UnitsOf(PlayedPlace place, string zone) => place.App.Get<UnitZonesModel>().Get(zone).Entity.Get<UnitSpawnerBaseComponent>().units;

    static void Play(Vector3 start, Action<PlayedPlace> test, Action<PlayedPlace>? setUp = null) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("glade");
        // Comes before the scene is entered, so that the first units are already made from the
        // changed definitions.
        setUp?.Invoke(place);
        place.App.Get<HeroesModel>().LocationPlayer.Position = start;
        using var log = new LogCapture();
        place.Enter("scenes/Glade");
        place.Turn(5);
        test(place);
        Assert.Empty(log.Messages);
    });
}
