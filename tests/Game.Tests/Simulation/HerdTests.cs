/*
 * Plays herds of units around the hero for simulated seconds or minutes and checks the outcome in
 * numbers: distances between units, how many are caught, how much of the picture they hide. One
 * kind of test opens a PlayedPlace on its own thread, writes save data, boosts and the hero's
 * position, enters a scene, and then lets time pass with Wait, Turn and Hold. The other kind runs
 * inside WholeGame.Play, turns frames itself and measures what is drawn through Bodies and Drawn,
 * which read World.Default. Time moves just when a test turns it, so the number of frames or waits
 * is part of what is checked. Catches are counted either from markers on the units, by
 * CaughtUnasked, or from the growth of CaughtCount, and the load is emptied between steps so that
 * it doesn't end the hunt.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

[Trait("Pace", "long"), Trait("Minutes", "8")]
public class HerdTests
{
    /// <summary>The rings with the largest animals, and with those that fly. Those that keep away from the creature press together where its reach ends.</summary>
    [Theory]
    [InlineData("Underroot", "crumblers", "big_bubbles", "flurries", "fire_flurries", "ridge", "blossoms", "grown_meadow", "bubbles", "skidders", "twirlers", "grown_glowbugs", "lobbers", "gildfish", "clams", "mites", "snappers")]
    [InlineData("Lagoon", "guppies", "wisps")]
    public void Nobody_stands_in_somebody_else_eight_seconds_after_one_has_come(string kept, params string[] rings) => WholeGame.Play([game =>
    {
        RoundWalk.KnowAllUnits();
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Constructions.Get("cocoon").Lvl.Value = 6;
        // The second number counts the resting bodies that were compared. Without it a ring where
        // nobody rests would pass, as it has no pairs to complain about.
        var (stuck, met) = (new List<string>(), 0);
        foreach (var ring in rings)
        {
            var zone = game.Get<UnitZonesModel>().Get(ring);
            // Each ring is visited three times, with the hero moved along negative Z by the given
            // distance. The text goes into the failure message, so that one can tell which of the
            // visits went wrong.
            foreach (var (where, away) in new[] { ("out of reach", zone.PatrolBox.X + 40), ("at the edge", zone.PatrolBox.X), ("in the middle", 0) })
            {
                RoundWalk.Stand(zone.Pos - new Vector3(0, 0, away));
                var before = new Dictionary<Entity, Vector3>();
                // Eleven seconds at 60 frames each. From the eighth second on there is a check at
                // frames 480, 540, 600 and 660, and each looks back to the places noted ten frames
                // earlier, at 470, 530, 590 and 650.
                for (var frame = 1; frame <= 660; frame++)
                {
                    Frame.Turn(1 / 60d);
                    if (frame % 60 == 50) before = Bodies(zone.UnitKey).ToDictionary(static one => one.Unit, static one => one.Place);
                    if (frame < 480 || frame % 60 > 0) continue;
                    // Resting means moved by less than 0.1 in those ten frames, so slower than 0.6
                    // a second. Those in motion may pass through each other. A unit that wasn't
                    // there at the earlier frame has no place to compare with and is left out.
                    var herd = Bodies(zone.UnitKey).Where(one => before.TryGetValue(one.Unit, out var last) && Vector3.Distance(last, one.Place) < 0.1f).ToList();
                    met += herd.Count;
                    // Taking just those before it in the list meets each pair once and nobody with
                    // himself. A fifth of the summed radii may overlap: with radii 1 and 1.5, a
                    // distance under 2 is reported.
                    foreach (var (number, one) in herd.Index())
                        stuck.AddRange(from other in herd[..number] where Vector3.Distance(one.Place, other.Place) < 0.8f * (one.Radius + other.Radius) select $"{ring}, he {where}: {one} and {other}");
                }
            }
        }

        Assert.True(stuck.Count == 0, string.Join("\n", stuck));
        // A ring gets twelve checks, four on each of three visits, so this asks for somewhat less
        // than two resting bodies per check on average. The sixteen rings of Underroot need more
        // than 320 together.
        Assert.True(met > 20 * rings.Length, $"Only {met} stood there");
    }], content: "", beginning: new Beginning(KeptGame.Read(kept)).Owning(150, "Pearl"));

    /// <summary>Who has fled stops where he is, and those that fly have no room of their own on the way.</summary>
    [Fact]
    public void Those_that_rest_in_the_air_are_seen_beside_each_other() => OwnThread.Run(() =>
    {
        const float Apart = 3;
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Steps")).Save());
        place.App.Get<HeroesModel>().LocationPlayer.Position = place.App.Get<UnitZonesModel>().Get("ridge").Pos - new Vector3(0, 0, 35);
        place.Enter("scenes/Main");
        place.Wait(3);
        var glimmers = new List<Entity>();
        // Taken from those already idle near the player. At least two glimmers must be among them,
        // or the indexing below throws.
        foreach (var unit in place.World.Filter.With<UnitComponent>().With<UnitFsmStates.Patrol.Idle>().With<PlayerNearbyMarker>().Build())
            if (unit.Get<UnitComponent>().model.Key == "glimmer") glimmers.Add(unit);
        var (one, other) = (glimmers[0], glimmers[1]);
        // Puts them almost into one another in the simulation. The check below reads the
        // transforms instead, since the distance has to show in what is drawn. Its upper bound
        // makes sure that they rested side by side and didn't simply fly off.
        other.Get<PositionComponent>().position = one.Get<PositionComponent>().position + new Vector3(0.3f, 0, 0);
        foreach (var unit in glimmers) unit.Get<UnitFsmStates.Patrol.Idle>().progress01 = -10; // they stay
        place.Wait(1);
        Assert.InRange(Vector3.Distance(one.Get<TransformComponent>().transform.Position, other.Get<TransformComponent>().transform.Position), Apart, 10);
    });

    /// <summary>He may read a page among them, and his arms reach to the edge of their ring.</summary>
    [Fact]
    public void Those_that_flee_keep_away_from_who_stands_until_he_takes_some_steps() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning().With("upgrades", 8).With("spring", 5).With("burrow", 7).WithUpgrade("Catching_Radius", 5).Save());
        var (player, scamps) = (place.App.Get<HeroesModel>().LocationPlayer, place.App.Get<UnitsModel>().Get("scamp"));
        player.Position = place.App.Get<UnitZonesModel>().Get("thicket").Pos;
        place.Enter("scenes/Main");
        place.Wait(10);
        // The first ten seconds may bring in some that were within reach when he appeared. Their
        // load goes before counting starts, and again before he walks, so that full arms can't be
        // the reason for a low count.
        place.App.Execute(new EmptyCargoHeroCommand(player.Guid));
        Assert.Equal(0, CaughtUnasked(place, scamps, 20));
        place.App.Execute(new EmptyCargoHeroCommand(player.Guid));
        place.Hold(KeyCode.D);
        place.Wait(0.7);
        place.Hold();
        // The same count after 0.7 seconds of walking must find at least one. Together with the
        // zero above, it shows that his steps make the difference, and not a herd out of reach.
        Assert.InRange(CaughtUnasked(place, scamps, 3), 1, 20);
    });

    /// <summary>There is nothing but rock behind the Moonbug's ring, seen from there. Nobody else lives in it.</summary>
    [Fact]
    public void Who_waits_beside_an_empty_ring_sees_the_next_one_come() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Evening 7")).Save());
        var ring = place.App.Get<UnitZonesModel>().Get("moonbug");
        // Written before the scene is entered, so that the ring is already empty when it opens and
        // the zone fits the place where he stands.
        place.App.Write(data => (data.CurrentLocationZone.Value, data.UnitZones.Get(ring.Key).UnitCount.Value) = (CoreConstants.LocationZones.At(ring.Pos), 0));
        place.App.Get<HeroesModel>().LocationPlayer.Position = ring.Pos - new Vector3(6, 0, 6);
        place.Enter("scenes/Main");
        place.Wait(5);
        place.App.Execute(new ForceResetUnitZoneGlobalRespawnTimeCommand(ring.Key)); // its time has passed
        place.Wait(3);
        // Exactly one: the ring was set to zero, and nobody else should have come in the meantime.
        Assert.Equal(1, ring.UnitCount);
    });

    /// <summary>Without the curious ones, which come to look at him one by one.</summary>
    static int CaughtUnasked(PlayedPlace place, UnitModel kind, double seconds)
    {
        // Both are sets, so a unit that keeps its marker over many turns counts once, and a
        // curious one stays known as curious after its marker has gone.
        var (curious, caught) = (new HashSet<Entity>(), new HashSet<Entity>());
        var (coming, taken) = (place.World.Filter.With<UnitCuriousMarker>().Build(), place.World.Filter.With<UnitComponent>().With<UnitIsCatchedMarker>().Build());
        for (var end = Clock.Time + seconds; Clock.Time < end;)
        {
            place.Turn();
            // Has to come before the look at the caught ones. A unit that shows both markers after
            // the same turn is then known as curious in time and isn't counted.
            foreach (var unit in coming) curious.Add(unit);
            foreach (var unit in taken)
                if (unit.Get<UnitComponent>().model == kind && !curious.Contains(unit)) caught.Add(unit);
        }

        return caught.Count;
    }

    /// <summary>In the middle of their ring, with a booster and more: they neither stay within his reach nor turn home to him.</summary>
    [Theory]
    [InlineData(30)]
    [InlineData(36)]
    [InlineData(45)]
    public void Those_that_fly_get_away_from_who_stands_however_long_his_arms_are(int reach) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Steps")).Save());
        var (player, glimmers, ring) = (place.App.Get<HeroesModel>().LocationPlayer, place.App.Get<UnitsModel>().Get("glimmer"), place.App.Get<UnitZonesModel>().Get("ridge"));
        place.App.Write(data => (data.CurrentLocationZone.Value, data.Units.Get(glimmers.Key).CaughtCount.Value) = (CoreConstants.LocationZones.At(ring.Pos), 1000));
        // Adds just what is missing: with a radius of 12, a reach of 30 needs 18 more. A fixed
        // bonus would shift the tested reach whenever the hero's own radius changes.
        player.Boosts.RegisterAdditiveValue(place.App.Lifetime, HeroParameter.CatchingRadius, reach - player.CatchingRadius, BoostInfos.Initial);
        player.Position = ring.Pos;
        place.Enter("scenes/Main");
        place.Wait(10);
        place.App.Execute(new EmptyCargoHeroCommand(player.Guid));
        Assert.InRange(CaughtUnasked(place, glimmers, 20), 0, 2);
    });

    /// <summary>The Moon wisps live west of it. Over its middle nobody could follow them.</summary>
    [Fact]
    public void Who_flies_home_from_a_bay_goes_round_it() => OwnThread.Run(() =>
    {
        // Serves twice: as the width within which ground must be found under the flight, and as
        // the distance at which he counts as home.
        const float WidestShore = 7;

        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Lagoon")).With("raft", 7).Owning(3000, "Pearl").Save());
        var ring = place.App.Get<UnitZonesModel>().Get("moon_wisps");
        place.App.Get<HeroesModel>().LocationPlayer.Position = ring.Pos;
        place.Enter("scenes/Lagoon");
        place.Wait(1);
        // Reads the first unit of the ring's spawner, so the scene must have been entered and the
        // ring filled before this.
        var range = new FlightRange(ring.Entity.Get<UnitSpawnerBaseComponent>().units[0].Get<UnitComponent>());
        var (ground, way, from) = (place.World.Ground, new GroundPath(), new Vector3(20, 0, 53));
        // Each leg starts where the last one ended. The limit of twenty keeps a flight that goes
        // in circles from running forever; the last check then tells whether he came home or just
        // ran out of legs.
        for (var flight = 0; flight < 20 && Vector3.Distance(from, ring.Pos) > WidestShore; flight++)
        {
            var to = range.TurnAtShore(ground, way, from, from);
            // Looks at the straight line in steps of a tenth, since both ends of a leg may lie on
            // the shore while its middle crosses the bay.
            for (var gone = 0f; gone <= 1; gone += 0.1f) Assert.NotEqual(-1, ground.PieceAt(Vector3.Lerp(from, to, gone), WidestShore));
            from = to;
        }

        Assert.InRange(Vector3.Distance(from, ring.Pos), 0, WidestShore);
    });

    /// <summary>He was resting when it was built, and so he didn't walk.</summary>
    [Fact]
    public void Who_rested_where_a_house_came_up_comes_out_of_it() => OwnThread.Run(() =>
    {
        const float Inside = 9;
        using var place = new PlayedPlace(savedGame: new Beginning().With("upgrades", 2).With("black_market", 1).Save());
        var house = place.App.Get<ConstructionsModel>().Get("black_market").Pos;
        place.Enter("scenes/Main");
        place.Wait(3);
        Assert.True(place.World.Filter.With<UnitComponent>().With<UnitFsmStates.Patrol.Idle>().Build().TryFirst(out var resting));
        // Both the simulated position and the transform are moved, so that neither still holds the
        // old place when time goes on.
        resting.Get<PositionComponent>().position = house;
        resting.Get<TransformComponent>().transform.Position = house;
        place.Wait(15);
        // The lower bound asks that he has left the house, the upper one that he wasn't thrown far
        // across the map.
        Assert.InRange(Vector3.Distance(resting.Get<PositionComponent>().position, house), Inside, 100);
    });

    /// <summary>However strong he is, and however soon their ring fills. Somebody takes his load home.</summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(300, 0)]
    [InlineData(300, 0.3)]
    public void Who_rests_among_Puffers_gets_a_share_of_what_hunting_brings(int grip, double sooner) => OwnThread.Run(() =>
    {
        const int Hunt = 1000, Minutes = 3;
        using var place = new PlayedPlace(savedGame: new Beginning().With("upgrades", 8).With("spring", 8).With("burrow", 8).With(Earning(Hunt)).Save());
        var (player, puffers) = (place.App.Get<HeroesModel>().LocationPlayer, place.App.Get<UnitsModel>().Get("puffer"));
        // Registered as a negative value to shorten the time between spawns. In the rows with 0 it
        // changes nothing.
        place.App.Get<UnitZonesModel>().Get("blossoms").Boosts.RegisterAdditiveValue(place.App.Lifetime, UnitZoneParameter.SpawnTime, -sooner, BoostInfos.Initial);
        player.Boosts.RegisterAdditiveValue(place.App.Lifetime, HeroParameter.CatchingSpeed, grip, BoostInfos.Initial);
        player.Position = place.App.Get<UnitZonesModel>().Get("blossoms").Pos;
        place.Enter("scenes/Main");
        // Twelve rounds of five seconds make a minute. Emptying the load in each stands in for the
        // helper who carries it home.
        for (var i = 0; i < Minutes * 12; i++)
        {
            place.App.Execute(new EmptyCargoHeroCommand(player.Guid));
            place.Wait(5);
        }

        // Worked out from price, bonus and number caught, because the emptied load is never sold
        // here. Hunting would bring 1000 a minute, so 3000 in three minutes, and resting has to
        // bring between 600 and 1200.
        var coins = puffers.CurrentCost[CurrencyKeys.Money] * player.GetExtraCurrencyPercent(CurrencyKeys.Money) * puffers.CaughtCount;
        Assert.InRange((coins / (Hunt * Minutes)).ToDoubleUnsafe(), 0.2, 0.4);
    });

    /// <summary>
    /// Sets the best hunt in the save, which the tests use as the measure of how well somebody has
    /// hunted so far.
    /// </summary>
    static Action<GameData> Earning(int perMinute) => data => data.Currencies.Lookup.GetOrCreate(CurrencyKeys.Money, out _).BestHunt.Value = perMinute;

    /// <summary>With a grip that has them at once: in Underroot where the sledge puts him down, and in the middle of the Puffers. Then among those that flee, of which curious ones come. Tapping to and fro is no hunt, wherever chance has let him stop.</summary>
    [Theory]
    [InlineData("Underroot", "mites", 1200, -98, -369, 1)]
    [InlineData("Underroot", "mites", 1200, -98, -369, 8)]
    [InlineData("Underroot", "mites", 1200, -98, -369, 10)]
    [InlineData("Steps", "blossoms", 200, 42, 77, 1)]
    [InlineData("Minute 40", "grown_meadow", 0, -32, -36, 1, 12)]
    [InlineData("Steps", "thicket", 0, -82, 44, 1, 12)]
    [InlineData("Steps", "ridge", 0, -8, 112, 1, 12)]
    public void Who_runs_after_a_herd_catches_twice_as_many_as_who_stays_in_it(string kept, string key, int grip, int x, int z, int seed, int least = 60) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(seed: seed, savedGame: new Beginning(KeptGame.Read(kept)).With("cocoon", 6).Save());
        var (player, ring, spot) = (place.App.Get<HeroesModel>().LocationPlayer, place.App.Get<UnitZonesModel>().Get(key), new Vector3(x, 0, z));
        player.Boosts.RegisterAdditiveValue(place.App.Lifetime, HeroParameter.CatchingSpeed, grip, BoostInfos.Initial);
        player.Boosts.RegisterAdditiveValue(place.App.Lifetime, HeroParameter.CatchingRadius, 10, BoostInfos.Initial);
        // Zone and biome are written to match the spot before the scene is entered, as he is put
        // there directly and doesn't travel.
        place.App.Write(data => (data.CurrentLocationZone.Value, player.Data.BiomKey.Value) = (CoreConstants.LocationZones.At(spot), ring.Unit.Def.biomKey));
        player.Position = spot;
        place.Enter("scenes/Main");
        var free = place.World.Filter.With<UnitComponent>().With<PositionComponent>().Without<UnitIsCatchedMarker>().Build();
        // The three ways to play follow each other in the same place. He is put back on the spot
        // before standing, because running has led him away; tapping goes on from where he stood.
        var runs = CaughtIn(60, _ => KeyToNearest());
        player.Position = spot;
        var stands = CaughtIn(60, static _ => []);
        // One press of a sixth of a second at the start of each second, in turn left and right, so
        // that he ends up about where he began.
        var taps = CaughtIn(60, static i => i % 6 == 0 ? [i % 12 == 0 ? KeyCode.Left : KeyCode.Right] : []);
        // Running needs more than the least number, or twice nearly nothing would do. With 70 by
        // running, 35 by standing still passes and 36 fails.
        Assert.True(runs > least && stands * 2 <= runs && taps * 2 <= runs, $"{runs} by running, {stands} by standing, {taps} by tapping");

        // Takes the difference in CaughtCount, so what the save or an earlier round brought
        // doesn't matter. The keys are asked for anew six times a second, and the load is emptied
        // as often, so that it never limits the catch.
        int CaughtIn(int seconds, Func<int, KeyCode[]> play)
        {
            var before = ring.Unit.CaughtCount;
            for (var i = 0; i < seconds * 6; i++)
            {
                place.Hold(play(i));
                place.Wait(1 / 6.0);
                place.App.Execute(new EmptyCargoHeroCommand(player.Guid));
            }

            return ring.Unit.CaughtCount - before;
        }

        KeyCode[] KeyToNearest()
        {
            // Starts with the way to the middle of the ring, which stays the answer while no unit
            // of this kind is free. Any free one replaces it, as its distance is below the largest
            // float, and then nearer ones do.
            var (way, least) = (ring.Pos - player.Position, float.MaxValue);
            foreach (var unit in free)
                if (unit.Get<UnitComponent>().model == ring.Unit && unit.Get<PositionComponent>().position - player.Position is var one && one.Length() < least) (way, least) = (one, one.Length());
            // Presses one key, along the longer axis: a way of 3 in X and -5 in Z gives Down.
            // Equal lengths go by Z.
            return MathF.Abs(way.X) > MathF.Abs(way.Z) ? [way.X > 0 ? KeyCode.Right : KeyCode.Left] : [way.Z > 0 ? KeyCode.Up : KeyCode.Down];
        }
    });

    /// <summary>Beside their ring, with what a slow player has by then. Whoever hasn't hunted much yet has to follow them.</summary>
    [Theory]
    [InlineData(100, 0, 120)]
    [InlineData(3000, 200, 1000)]
    public void Puffers_come_to_who_rests_near_them(int hunt, int least, int most) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning().With("upgrades", 8).With("spring", 4).With("burrow", 3).BehindEastGate().With(Earning(hunt)).Save());
        var (player, puffers, ring) = (place.App.Get<HeroesModel>().LocationPlayer, place.App.Get<UnitsModel>().Get("puffer"), place.App.Get<UnitZonesModel>().Get("blossoms"));
        // A fifth beyond the patrol area, so whatever he catches has come towards him.
        player.Position = ring.Pos + new Vector3(ring.Def.maxPatrolArea * 1.2f, 0, 0);
        place.Enter("scenes/Main");
        for (var i = 0; i < 36; i++)
        {
            place.App.Execute(new EmptyCargoHeroCommand(player.Guid));
            place.Wait(5);
        }

        // After 36 rounds of five seconds, three minutes in all. The two ranges don't touch, so
        // the best hunt in the save has to make a clear difference.
        Assert.InRange(puffers.CaughtCount, least, most);
    });

    /// <summary>They let him rest, and so they don't turn back at the edge of his reach.</summary>
    [Fact]
    public void Nobody_waits_long_among_Guppies() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Lagoon")).With("raft", 7).Owning(3000, "Pearl").Save());
        var (player, ring) = (place.App.Get<HeroesModel>().LocationPlayer, place.App.Get<UnitZonesModel>().Get("guppies"));
        player.Position = ring.Pos;
        place.Enter("scenes/Lagoon");
        // The number caught up to the last second, and the seconds since it last grew. The right
        // side of the assignment below is worked out before either is stored, so it compares the
        // new count with the old one. A sixteenth second without a catch fails.
        var (caught, waited) = (0, 0);
        for (var second = 0; second < 60; second++)
        {
            place.Wait(1);
            place.App.Execute(new EmptyCargoHeroCommand(player.Guid));
            (caught, waited) = (ring.Unit.CaughtCount, ring.Unit.CaughtCount > caught ? 0 : waited + 1);
            Assert.InRange(waited, 0, 15);
        }
    });

    /// <summary>From the game's own camera, while they bite and throw.</summary>
    [Theory]
    [InlineData("snappers")]
    [InlineData("slingers")]
    [InlineData("nut_grove")]
    [InlineData("lobbers")]
    [InlineData("woollies")]
    [InlineData("moths")]
    [InlineData("stompers")]
    [InlineData("croakers", "Lagoon")]
    public void Who_fights_can_be_counted(string ring, string place = "Frostcap") => WholeGame.Play([game =>
    {
        RoundWalk.KnowAllUnits();
        // The Lagoon has to be asked for once the game runs, and gets ten seconds of frames to
        // arrive before its ring is looked up.
        if (place == "Lagoon")
        {
            World.Default.Execute(new RequestLocationChangeCommand(place));
            for (var frame = 0; frame < 600; frame++) Frame.Turn(1 / 60d);
        }

        var (zone, hero) = (game.Get<UnitZonesModel>().Get(ring), game.Get<HeroesModel>().LocationPlayer);
        RoundWalk.Stand(zone.Pos - new Vector3(0, 0, 7));
        var (pairs, touching, seen, covered) = (0, 0, 0, 0);
        for (var frame = 0; frame < 300; frame++)
        {
            Frame.Turn(1 / 60d);
            // Lets the fight begin for a second, then looks at every tenth frame from 60 to 290,
            // which makes 24 looks.
            if (frame < 60 || frame % 10 > 0) continue;
            var (eye, size) = (Camera.Main!.Transform.Position, hero.entity.Get<ScaleComponent>().root.LocalScale.Y);
            var herd = Drawn(zone.UnitKey).ToList();
            foreach (var (number, one) in herd.Index())
            {
                var sight = Vector3.Normalize(eye - one);
                // Follows the line from the unit to the camera up to the depth at which the
                // creature stands, and measures there how far it passes from him, in units of his
                // own scale. With the unit 4 behind him and a sight of -0.8 in Z, that is 5 along
                // the line.
                var before = (one + sight * ((hero.Position.Z - one.Z) / sight.Z) - hero.Position) / size; // where the creature is
                seen++;
                // Those nearer to the camera than he is can't be hidden by him, so a greater Z is
                // asked for first.
                if (one.Z > hero.Position.Z && before.Y < 13 && MathF.Abs(before.X) < 5) covered++;
                foreach (var other in herd[..number])
                {
                    pairs++;
                    var gap = one - other;
                    // Takes the part along the line of sight out of the gap, which leaves the
                    // distance as the camera sees it. A gap of 3 across and 4 in depth counts as
                    // 3, and at a visual scale of 1 the pair touches.
                    if ((gap - sight * Vector3.Dot(gap, sight)).Length() < 3.4f * zone.Unit.VisualScale) touching++; // more than a body
                }
            }
        }

        // The pairs of a full ring times the 24 looks: five units make ten pairs and 240 in all,
        // of which more than 60 must have been seen. This keeps the two shares below from passing
        // on an empty ring. If the frames looked at change, the 24 has to change too.
        var all = zone.Def.unitCount * (zone.Def.unitCount - 1) / 2 * 24;
        Assert.True(pairs > all / 4, $"Only {pairs} of {all} pairs were there");
        Assert.True(touching * 20 < pairs, $"{touching} of {pairs} pairs hide each other");
        Assert.True(covered * 10 < seen, $"{covered} of {seen} are behind the creature");
    }], content: "", beginning: new Beginning(KeptGame.Read(place)));

    /// <summary>
    /// Gives the drawn places of one kind, without the dead and those just jumping at the hero, who
    /// are bound to cover something. It reads the world while it is walked through, so the caller
    /// makes a list before comparing pairs.
    /// </summary>
    static IEnumerable<Vector3> Drawn(string unit)
    {
        foreach (var entity in World.Default.Filter.With<UnitComponent>().With<SceneObjectComponent>().Without<UnitFsmStates.JumpingToHero>().Without<UnitFsmStates.Dead>().Build())
            if (entity.Get<UnitComponent>().model.Key == unit) yield return entity.Get<SceneObjectComponent>().sceneObject.Transform.Position;
    }

    /// <summary>Where one sees them, and how large: with wings, shells and leaves.</summary>
    static IEnumerable<(Entity Unit, Vector3 Place, float Radius)> Bodies(string unit)
    {
        // Leaves out those still spawning and those caught or being caught, since their place
        // isn't one they have chosen to rest in. The place is that of the scene object, and the
        // radius comes from its outline.
        foreach (var entity in World.Default.Filter.With<UnitComponent>().With<SceneObjectComponent>().Without<UnitFsmStates.Spawning>().Without<UnitCatchingMarker>().Without<UnitIsCatchedMarker>().Build())
            if (entity.Get<UnitComponent>().model.Key == unit && entity.Get<SceneObjectComponent>().sceneObject is var one)
                yield return (entity, one.Transform.Position, UnitOutline.RadiusOf(one));
    }
}
