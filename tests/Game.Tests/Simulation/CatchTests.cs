/*
 * Measures how tentacles choose, hold and catch units, and what is booked for a catch. Play sets
 * the number of tentacles, the group and the speed as boosts before it enters the scene, hands a
 * Catching to the test, and at the end demands an empty log. Catching puts units at exact places
 * under a spawner of its own, so that a test alone decides who is there. Distances are plain
 * coordinates, as the hero stands at the origin.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>Units stand still around the creature, in a place where nobody else lives.</summary>
public class CatchTests
{
    /// <summary>It takes 2 seconds. One tentacle alone is already 21 times as strong as that needs, and only the root of it counts.</summary>
    [Theory]
    [InlineData(1, 0.43)]
    [InlineData(8, 0.15)]
    public void Strength_beyond_what_it_takes_counts_less(int tentacles, double seconds) => Play(tentacles, group: 8, catching =>
    {
        var unit = catching.Put("stone", 5, 0);
        // The numbers follow from the root: 2 / √21 is about 0.44 for one tentacle, and 2 / √(21 ·
        // 8) about 0.15 for eight. Both lie within the tolerance of 0.05.
        Assert.Equal(seconds, catching.SecondsUntilCaught(unit), 0.05);
    });

    /// <summary>It is a chase, whatever he has bought.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(8)]
    public void No_number_of_tentacles_beats_the_shortest_time_of_a_prize(int tentacles) => Play(tentacles, group: 8, catching =>
    {
        var unit = catching.Put("rarity", 5, 0);
        // The same 2 for one tentacle and for eight, where a stone falls from 0.43 to 0.15: here
        // the shortest time decides and not the strength.
        Assert.Equal(2, catching.SecondsUntilCaught(unit), 0.05);
    });

    /// <summary>
    /// Dealt in rounds that begin with the nearest, up to the group for each unit. Three tentacles
    /// with a group of 2 give 1 1 in the first round, and the third goes to the near one: 2 1. Of
    /// five, four fill both units and one is left over.
    /// </summary>
    [Theory]
    [InlineData(3, 1, "1 1")] // the third one has nothing to do
    [InlineData(3, 2, "2 1")]
    [InlineData(5, 2, "2 2")]
    public void Tentacles_are_dealt_over_the_units_in_turn(int tentacles, int group, string held) => Play(tentacles, group, catching =>
    {
        var (near, far) = (catching.Put("stone", 5, 0), catching.Put("stone", 8, 0));
        catching.Place.Turn(2);
        Assert.Equal(held, $"{catching.Held(near)} {catching.Held(far)}");
    });

    [Fact]
    public void The_nearest_free_unit_comes_first_and_a_held_one_last() => Play(1, group: 2, catching =>
    {
        var held = catching.Put("bird", 4, 0); // preferred by its kind
        // An entity that stands in for a tentacle, so the bird counts as held from the start. The
        // 1 expected for it below is this one, which means that the real tentacle went elsewhere.
        held.Get<UnitComponent>().targetedRods.Add(catching.Place.World.CreateEntity());
        var (far, near) = (catching.Put("stone", 0, 9), catching.Put("stone", 0, -6));
        catching.Place.Turn(2);
        Assert.Equal((1, 1, 0), (catching.Held(held), catching.Held(near), catching.Held(far)));
    });

    [Fact]
    public void Only_whole_tentacles_grow() => Play(2, group: 1, catching =>
    {
        var hero = catching.Place.App.Get<HeroesModel>().LocationPlayer;
        // Makes 2.6 of the 2 tentacles. The part of 0.6 must not grow a third, and the comparison
        // of entities shows that the two at hand are not replaced either.
        hero.Boosts.RegisterAdditiveValue(catching.Place.App.Lifetime, HeroParameter.RodsCount, 0.6f, BoostInfos.Initial);
        var filter = catching.Place.World.Filter.With<FishingRodComponent>().Build();
        var before = Rods();
        catching.Place.Turn(2);
        Assert.Equal(2, before.Count);
        Assert.Equal(before, Rods());

        List<Entity> Rods()
        {
            var rods = new List<Entity>();
            foreach (var rod in filter) rods.Add(rod);
            return rods;
        }
    });

    [Fact]
    public void A_wall_hides_what_walks_but_not_what_flies() => Play(2, group: 1, catching =>
    {
        // Stands at x = 6 across both lines of sight, as the units are at x = 12. Put leaves both
        // at height 0, so it is the kind that lets the bird be seen and not how high it is.
        new SceneObject { Transform = { Position = new Vector3(6, 0, 0) } }.Add<BoxCollider>(static wall => (wall.width, wall.depth) = (1, 30));
        var (walking, flying) = (catching.Put("stone", 12, 0), catching.Put("bird", 12, 3));
        catching.Place.Turn(2);
        Assert.Equal((0, 1), (catching.Held(walking), catching.Held(flying)));
    });

    [Fact]
    public void A_held_unit_may_drift_a_tenth_beyond_the_reach() => Play(1, group: 1, catching =>
    {
        var unit = catching.Put("stone", 20, 0);
        // The order matters. The reach is 20, and a held unit is kept up to 22, so 21.9 still
        // holds and 22.1 lets go. After that 20.1 is too far to be taken anew, though it would
        // have been near enough to be kept.
        Assert.Equal(1, HeldAt(20));
        Assert.Equal(1, HeldAt(21.9f));
        Assert.Equal(0, HeldAt(22.1f));
        Assert.Equal(0, HeldAt(20.1f));
        Assert.False(unit.Has<UnitCatchingMarker>());

        int HeldAt(float distance)
        {
            unit.Get<PositionComponent>().position.X = distance;
            catching.Place.Turn(2);
            return catching.Held(unit);
        }
    });

    [Fact]
    public void A_full_load_is_said_once_and_holds_nothing() => Play(3, group: 2, catching =>
    {
        var place = catching.Place;
        var messages = new List<string>();
        place.World.Events<UINotificationMessageEventData>().Subscribe(Lifetime.Eternal, batch => messages.AddRange(from message in batch.ToArray() select message.messageKey));
        // With 8 on board there is room for a stone but not for a bird, as the counts below show.
        place.App.Write(data => data.Heroes.HeroByGuid["playerMoor"].Cargo.Value = 8);
        place.App.Write(data => data.Heroes.HeroByGuid["playerMoor"].Currencies["Shell"] = 1);

        var large = catching.Put("bird", 5, 0);
        // Long enough for many frames, so a message that came with each of them would be in the
        // list more than once.
        place.Wait(1);
        Assert.Equal(0, catching.Held(large));
        Assert.Equal(["MAINMENU_CARGO_FULL_MESSAGE"], messages);
        var hero = place.App.Get<HeroesModel>().LocationPlayer;
        Assert.True(hero.IsFull); // though something small would fit

        var small = catching.Put("stone", 6, 0);
        place.Wait(0.1);
        Assert.Equal((0, 2), (catching.Held(large), catching.Held(small)));
        Assert.False(hero.IsFull);
    });

    [Fact]
    public void A_unit_that_goes_while_it_is_held_counts_as_held_no_longer() => Play(2, group: 2, catching =>
    {
        var (unit, kind) = (catching.Put("stone", 5, 0), catching.Place.App.Get<UnitsModel>().Get("stone"));
        catching.Place.Turn(2);
        Assert.True(kind.IsCatching);
        // The request is handled in the next frame, hence the two turns. The unit has to give back
        // its share in the kind, or IsCatching would stay true with nobody held.
        catching.Place.World.PublishNextFrame(new UnitDestroyRequestedEventData(unit));
        catching.Place.Turn(2);
        Assert.Equal((false, false), (unit.IsAlive, kind.IsCatching));
    });

    [Fact]
    public void Catches_are_booked_also_when_the_place_is_left_at_once() => Play(1, group: 1, catching =>
    {
        var place = catching.Place;
        // Returns in the very frame in which the unit is marked as caught, and Enter follows
        // without another turn. The cargo, the money and the sound must not depend on frames still
        // to come.
        catching.SecondsUntilCaught(catching.Put("hopper", 5, 0));
        place.Enter("scenes/Moor");
        var hero = place.App.Get<HeroesModel>().LocationPlayer;
        Assert.Equal(1, hero.CurrentCargo);
        Assert.Equal(10, hero.CurrentCurrencies["Money"]);
        Assert.Equal(["Player_Catch"], place.Heard);
        Assert.False(place.App.Get<UnitsModel>().Get("hopper").IsCatching);
    });

    static void Play(int tentacles, int group, Action<Catching> test) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("glade");
        // Comes before LocationPlayer is asked for, so that the boosts go to the hero of this
        // location. He has one tentacle and a group of one by himself, hence the - 1 in both.
        place.App.Write(static data => data.CurrentLocation.Value = "Moor");
        var hero = place.App.Get<HeroesModel>().LocationPlayer;
        hero.Boosts.RegisterAdditiveValue(place.App.Lifetime, HeroParameter.RodsCount, tentacles - 1, BoostInfos.Initial);
        hero.Boosts.RegisterAdditiveValue(place.App.Lifetime, HeroParameter.RodsGroup, group - 1, BoostInfos.Initial);
        hero.Boosts.RegisterAdditiveValue(place.App.Lifetime, HeroParameter.CatchingSpeed, 1000, BoostInfos.Initial);
        using var log = new LogCapture();
        place.Enter("scenes/Moor");
        place.Turn(3);
        test(new Catching(place));
        Assert.Empty(log.Messages);
    });

    sealed class Catching
    {
        readonly Entity spawner;

        public Catching(PlayedPlace place)
        {
            Place = place;
            spawner = place.World.CreateEntity();
            // Each unit from Put names this spawner, but none is entered in its list of units.
            spawner.Set(new UnitSpawnerBaseComponent { selfEntity = spawner, key = "meadow", units = [] });
        }

        public PlayedPlace Place { get; }

        public Entity Put(string kind, float x, float z)
        {
            var model = Place.App.Get<UnitsModel>().Get(kind);
            var unit = Place.World.CreateEntity();
            unit.Set(new UnitComponent
            {
                selfEntity = unit,
                spawnerEntity = spawner,
                model = model,
                spawnerKey = "meadow",
                stateMachine = new StateMachine(unit),
                currentHealth = model.MaxHealth,
                targetedRods = [],
            });
            unit.Set(new PositionComponent { position = new Vector3(x, 0, z) });
            unit.Set(new ScaleComponent { scale = 1 });
            // Well beyond the distances used here, the farthest of which is 22.1.
            unit.Set(new PlayerNearbyTrackerComponent { activationDistance = 100 });
            return unit;
        }

        public int Held(Entity unit) => unit.Get<UnitComponent>().targetedRods.Count;

        /// <summary>
        /// The unit must be in reach and in sight, since the first loop runs until a tentacle takes
        /// it. The clock starts there and not at Put. After 10 seconds the second loop gives up,
        /// and the result is then too large for what the tests expect.
        /// </summary>
        public double SecondsUntilCaught(Entity unit)
        {
            while (!unit.Has<UnitCatchingMarker>()) Place.Turn();
            var start = Clock.Time;
            while (!unit.Has<UnitIsCatchedMarker>() && Clock.Time < start + 10) Place.Turn();
            return Clock.Time - start;
        }
    }
}
