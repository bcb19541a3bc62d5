/*
 * Compares the saved count of a zone with the entities that its spawner holds, while zones are
 * shown, hidden, locked, emptied and entered again. A test gets a Glade from Play, writes the
 * saved data it needs, and then calls Enter, which loads the scene and points the camera at a
 * zone. Look moves that camera target, and zones fill or empty as it comes and goes. Some tests
 * switch a zone's active marker themselves, for pauses shorter than the wait in Look.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>Zones of the glade, seen from its middle. The world has their units, the saved game their number.</summary>
public class UnitZoneTests
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)] // in an earlier version, where the nest brought them
    public void Who_has_caught_Glimmers_keeps_their_ring(bool wasCaught) => WholeGame.Play(
        [game => Assert.Equal(wasCaught, game.Get<UnitZonesModel>().Get("ridge").IsActive)],
        content: "", beginning: new Beginning().With("upgrades", 6).With("spring", 2).With(data => data.Units.Lookup.GetOrCreate("glimmer", out _).CaughtOnce.Value = wasCaught));

    /// <summary>
    /// A unit takes about thirty seconds: 95 seconds turn 1 into 4, while 29 bring nobody. The zone
    /// holds seven at most, so 6 becomes 7 and not 9, and a very long absence fills it no further.
    /// </summary>
    [Theory]
    [InlineData(95, 1, 4)]
    [InlineData(29, 1, 1)]
    [InlineData(95, 6, 7)]
    [InlineData(100_000, 0, 7)]
    public void Units_come_back_by_the_clock(int secondsAway, int before, int after) => Play(glade =>
    {
        glade.Place.App.Write(data =>
        {
            data.UnitZones.Lookup["hollow"].UnitCount.Value = before;
            // The two seconds make up for the wait at the end of Enter, so that the full time has
            // passed when the units are counted.
            data.UnitZones.Lookup["hollow"].LastSpawnTime.Value = new GameTime(Clock.UtcNow.AddSeconds(-secondsAway + 2));
        });
        glade.Enter("hollow");
        glade.AssertHolds("hollow", after);
    });

    [Fact]
    public void A_hidden_zone_keeps_its_number() => Play(glade =>
    {
        glade.Enter("meadow");
        for (var round = 0; round < 3; round++)
        {
            glade.AssertHolds("meadow", 6);
            glade.Look(new Vector3(-300, 0, 0));
            // Hiding takes the units out of the world only. The saved count stays, and from it the
            // zone is filled when the camera returns.
            Assert.Empty(glade.UnitsOf("meadow"));
            Assert.Equal(6, glade.Zone("meadow").UnitCount);
            glade.Look(glade.Zone("meadow").Pos);
        }
    });

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void A_zone_that_is_hidden_for_moments_only_is_whole_again(int frames) => Play(glade =>
    {
        glade.Enter("meadow");
        // Looking away would take two seconds, so the marker is removed by hand to get a gap of a
        // few frames.
        glade.Zone("meadow").Entity.Remove<UnitZoneActiveMarker>();
        glade.Place.Turn(frames);
        glade.Zone("meadow").Entity.Set<UnitZoneActiveMarker>();
        glade.Place.Turn(5);
        glade.AssertHolds("meadow", 6);
    });

    [Fact]
    public void A_unit_in_flight_is_replaced_when_its_zone_is_shown_again() => Play(glade =>
    {
        // Here the player does not stand out of reach as usual, but where D leads him to units he
        // can catch.
        glade.Enter("meadow", -10, -4);
        glade.Place.Hold(KeyCode.D);
        while (!glade.UnitsOf("meadow").Any(static unit => unit.Has<UnitIsCatchedMarker>())) glade.Place.Turn();
        glade.Zone("meadow").Entity.Remove<UnitZoneActiveMarker>();
        glade.Place.Turn();
        glade.Zone("meadow").Entity.Set<UnitZoneActiveMarker>();
        glade.Place.Turn(5);
        // The caught unit may still be in the list while it flies, so it is left out, which
        // AssertHolds would not do. D is still held and more may be caught, hence the comparison
        // with the present count and not with six.
        Assert.Equal(glade.Zone("meadow").UnitCount, glade.UnitsOf("meadow").Count(static unit => !unit.Has<UnitIsCatchedMarker>()));
    });

    [Fact]
    public void New_units_keep_their_distance() => Play(glade =>
    {
        var places = new List<Vector3>();
        // Subscribed before Enter, because the requests are sent while the zone fills for the
        // first time.
        glade.Place.World.Events<UnitSpawnRequestedEventData>().Subscribe(Lifetime.Eternal, batch =>
            places.AddRange(from request in batch.ToArray() where request.spawnerKey == "hollow" select request.position));
        glade.Place.App.Write(static data => data.UnitZones.Lookup["hollow"].UnitCount.Value = 0);
        glade.Place.App.Write(static data => data.UnitZones.Lookup["hollow"].RespawnUnitCount.Value = 7);
        glade.Enter("hollow");

        Assert.Equal(7, places.Count);
        // The limits are 4 from the centre and 3 between units, each with a hundredth to spare for
        // rounding.
        Assert.All(places, place => Assert.InRange(Vector3.Distance(place, glade.Zone("hollow").Pos), 3.99f, 12));
        Assert.All(places, place => Assert.All(places, other => Assert.True(place == other || Vector3.Distance(place, other) > 2.99f)));
    });

    [Fact]
    public void Nobody_appears_where_no_way_leads_and_nobody_searches_on_and_on() => Play(glade =>
    {
        glade.Enter("island");
        // Without this, the zone could be empty just because it was not in view.
        Assert.True(glade.Zone("island").Entity.Has<UnitZoneVisibleMarker>());
        var searches = glade.Place.World.Ground.Searches;
        glade.Place.Wait(10);
        Assert.Empty(glade.UnitsOf("island"));
        // The four stay owed; failing to find a place does not use them up.
        Assert.Equal(4, glade.Zone("island").RespawnUnitCount);
        Assert.InRange(glade.Place.World.Ground.Searches - searches, 1, 100); // the walks of all other units are among them

        glade.Look(glade.Zone("thicket").Pos);
        glade.AssertHolds("thicket", 6);
    });

    [Fact]
    public void A_locked_zone_fills_when_it_is_bought() => Play(glade =>
    {
        // Offer keeps only the key of the zone, so that the widgets can be compared with a list of
        // names.
        var offers = glade.Place.App.Get<UiDynamicContext>().Get<UnitZoneUnlockUiDynamicData>(Lifetime.Eternal, static data => new Offer(data.UnitZoneKey));
        glade.Enter("orchard");
        Assert.Empty(glade.UnitsOf("orchard"));
        Assert.Equal(["orchard"], from offer in offers.Value select ((Offer)offer).Zone);

        glade.Place.App.Write(static data => data.Currencies.Lookup["Money"].Amount.Value = 100);
        glade.Place.App.Execute(new UnlockUnitZoneCommand("orchard"));
        glade.Place.Turn(5);
        glade.AssertHolds("orchard", 4);
        Assert.Empty(offers.Value);
    });

    [Fact]
    public void An_empty_pool_refills_after_its_own_time() => Play(glade =>
    {
        var timers = glade.Place.App.Get<UiDynamicContext>().Get<UnitZoneTimerUiDynamicData>(Lifetime.Eternal, static data => new Offer(data.UnitZoneKey));
        glade.Place.App.Write(static data =>
        {
            var pond = data.UnitZones.Lookup["pond"];
            // Both the units and the stock that refills them are empty, and the time until the
            // next refill starts now.
            pond.UnitCount.Value = pond.GlobalRespawnUnitCount.Value = 0;
            pond.LastGlobalRespawnTime.Value = new GameTime(Clock.UtcNow);
        });
        glade.Enter("pond");
        Assert.Empty(glade.UnitsOf("pond"));
        Assert.Equal(["pond"], from timer in timers.Value select ((Offer)timer).Zone);
        Assert.Single(Scenes.GetAll<WorldTimer>());

        // The clock is put forward instead of waiting. After that a second of play is enough for
        // the zone to notice.
        Clock.UtcNow = Clock.UtcNow.AddSeconds(100);
        glade.Place.Wait(1);
        glade.AssertHolds("pond", 3);
        Assert.Empty(timers.Value);
        Assert.Empty(Scenes.GetAll<WorldTimer>());
    });

    [Fact]
    public void Leaving_takes_all_along() => Play(glade =>
    {
        var counts = new List<(int Entities, int Objects)>();
        for (var round = 0; round < 3; round++)
        {
            glade.Enter("hollow");
            counts.Add((glade.Place.World.EntityCount, Scenes.GetAll<UnitConfig>(inactive: true).Count));
        }

        // The first round is not compared, since it may create what later rounds use again.
        // Inactive objects are counted too, so units that were put aside would show if they piled
        // up.
        Assert.Equal(counts[1], counts[2]);
    });

    sealed record Offer(string Zone) : Widget;

    /// <summary>
    /// Does not enter the scene itself, because the tests first change the saved game and then
    /// choose zone and position.
    /// </summary>
    static void Play(Action<Glade> test) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("glade");
        using var log = new LogCapture();
        test(new Glade(place));
        Assert.Empty(log.Messages);
    });

    sealed class Glade(PlayedPlace place)
    {
        Entity eye;

        public PlayedPlace Place => place;

        /// <summary>The creature stands where it catches nothing. The camera looks at the zone.</summary>
        public void Enter(string zone, float x = 10, float z = 95)
        {
            place.App.Get<HeroesModel>().LocationPlayer.Position = new Vector3(x, 0, z);
            // The old eye has to go first. Look then makes a new one and takes the camera marker
            // from the player of the new scene.
            if (eye.IsAlive) eye.Destroy();
            place.Enter("scenes/Glade");
            Look(Zone(zone).Pos);
        }

        public UnitZoneModel Zone(string key) => place.App.Get<UnitZonesModel>().Get(key);

        public List<Entity> UnitsOf(string zone) => Zone(zone).Entity.Get<UnitSpawnerBaseComponent>().units;

        /// <summary>In the world, in the saved game, and not twice anywhere.</summary>
        public void AssertHolds(string zone, int count)
        {
            Assert.Equal(count, Zone(zone).UnitCount);
            Assert.Equal(count, UnitsOf(zone).Distinct().Count(static unit => unit.IsAlive));
            // A unit that is listed twice makes the list longer than the distinct ones, and a dead
            // one makes the living fewer. Either way one of the three numbers differs.
            Assert.Equal(count, UnitsOf(zone).Count);
        }

        /// <summary>Lets the camera look at another point than the player.</summary>
        public void Look(Vector3 at)
        {
            // The eye is not alive before the first call either, so it is made here on demand. The
            // marker is taken from whoever has it, which leaves the camera a single target.
            if (!eye.IsAlive)
            {
                foreach (var player in place.World.Filter.With<CameraTargetMarker>().Build()) player.Remove<CameraTargetMarker>();
                eye = place.World.CreateEntity();
                eye.Set<CameraTargetMarker>();
                eye.Set(new SceneObjectComponent { sceneObject = new SceneObject() });
            }

            eye.Get<SceneObjectComponent>().sceneObject.Transform.Position = at;
            place.Wait(2);
        }
    }
}
