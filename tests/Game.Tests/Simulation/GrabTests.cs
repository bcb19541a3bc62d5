/*
 * Checks in kept games whom the creature's tentacles seize, when they let go for somebody better,
 * and how long a catch takes. Each test goes through Play, which loads a kept game, enters the
 * main scene and hands over the hero; most then stand him somewhere and put units beside him. Held
 * reads the targets of his rods and is what nearly all the checks rest on. Catching time is
 * counted in frames from the first loss of health, and waiting time in frames on end, so both
 * depend on turning the place frame by frame.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>Whoever is within the ring is grabbed at once, also by who runs past, and whatever he pays.</summary>
public class GrabTests
{
    /// <summary>So many frames nobody sees.</summary>
    const int Unseen = 3;

    /// <summary>
    /// How far west of the ring's middle he starts, before he runs right for 120 frames and left
    /// for another 120.
    /// </summary>
    const float Beside = 40;

    [Theory]
    [InlineData("Steps", "meadow west_meadow blossoms ridge grown_meadow")]
    [InlineData("Frostcap", "flurries skidders far_flurries meadow blossoms")]
    [InlineData("Underroot", "mites")]
    public void Nobody_within_reach_waits_for_an_idle_tentacle(string kept, string rings) => Play(kept, (place, hero) =>
    {
        foreach (var key in rings.Split(' '))
        {
            var ring = place.App.Get<UnitZonesModel>().Get(key);
            RoundWalk.Stand(ring.Pos);
            place.Wait(3);
            RoundWalk.Stand(ring.Pos - Beside * Vector3.UnitX);
            // CountWaiting excuses units he has no room for, so with a full load the check would
            // pass without testing anything. He therefore starts each ring empty, and with his
            // health set.
            place.App.Execute(new EmptyCargoHeroCommand(hero.Guid));
            place.App.Execute(new SetHeroHealthCommand(hero.Guid));
            var waiting = new Dictionary<Entity, int>();
            place.Turn(240, frame =>
            {
                place.Hold(frame < 120 ? KeyCode.Right : KeyCode.Left);
                CountWaiting(place, hero, waiting);
                // DefaultIfEmpty gives 0 while nobody has been counted, as Max would throw on an
                // empty list of ints. A unit fails the test in its fourth frame of waiting on end.
                Assert.InRange(waiting.Values.DefaultIfEmpty().Max(), 0, Unseen);
            });
        }
    });

    [Fact]
    public void Tentacles_leave_a_garden_for_those_that_can_run_away() => Play("Frostcap", static (place, hero) =>
    {
        RoundWalk.Stand(new Vector3(150, 0, -62));
        for (var i = 0; i < 120 && !Held(place).Any(IsCrop); i++) place.Turn();
        Assert.Contains(Held(place), IsCrop);
        Put(place, "hopper", 12, hero.Position + 6 * Vector3.UnitZ);
        // All is true for an empty list too, so the loop also goes on while the arms are changing
        // over. It stops at the first frame in which something other than a crop is held, and by
        // then no arm may hold a crop any more.
        for (var i = 0; i < 120 && Held(place).All(IsCrop); i++) place.Turn();
        Assert.NotEmpty(Held(place));
        Assert.DoesNotContain(Held(place), IsCrop);
    });

    /// <summary>All are busy with Hoppers that hold out for ever.</summary>
    [Theory]
    [InlineData(1, true)]
    [InlineData(0.2, false)] // those are half caught
    public void A_busy_tentacle_leaves_a_cheap_one_for_somebody_clearly_dearer(double left, bool leaves) => Play("Steps", (place, hero) =>
    {
        RoundWalk.Stand(new Vector3(69, 0, 130));
        place.Turn(3);
        Put(place, "hopper", 12, hero.Position + 8 * Vector3.UnitZ);
        // Setting their health back in each frame keeps the Hoppers from ever being caught, so all
        // arms stay busy until the dearer one comes.
        place.Turn(10, _ => HoldOut());
        Assert.Equal(hero.RodsCount, Held(place).Count);
        Put(place, "gildfish", 1, hero.Position - 8 * Vector3.UnitZ);
        place.Turn(10, _ => HoldOut());
        // At full health nothing is lost by letting a Hopper go, and an arm changes over. At 0.2
        // four fifths of the work is done, and all arms stay where they are.
        Assert.Equal(leaves, Held(place).Exists(static unit => unit.Get<UnitComponent>().model.Key == "gildfish"));

        void HoldOut()
        {
            // Only Hoppers are reset; the gildfish keeps its own health.
            foreach (var entity in place.World.Filter.With<UnitComponent>().Build())
                if (entity.Get<UnitComponent>().model is { Key: "hopper" } kind) entity.Get<UnitComponent>().currentHealth = kind.MaxHealth * left;
        }
    });

    [Fact]
    public void Whoever_has_only_just_appeared_is_whole_once_a_tentacle_holds_him() => Play("Steps", static (place, hero) =>
    {
        RoundWalk.Stand(new Vector3(69, 0, 130));
        place.Turn(3);
        Put(place, "hopper", 1, hero.Position + 8 * Vector3.UnitZ);
        for (var i = 0; i < 10 && Held(place).Count == 0; i++) place.Turn();
        // One more frame after the grab: he need not be whole in the very frame in which he is
        // seized, but in the next.
        place.Turn();
        Assert.Equal(Vector3.One, Assert.Single(Held(place)).Get<AnimatorComponent>().animator.Transform.LocalScale);
    });

    /// <summary>They are in his ring: small change before the spring, whose card is open, and somebody dear behind it.</summary>
    [Theory]
    [InlineData("hopper", -18)]
    [InlineData("big_hopper", 12)]
    public void Neither_a_house_nor_its_card_keeps_anybody_from_his_arms(string kind, float east) => Play("Frostcap", (place, hero) =>
    {
        Assert.True(place.System<ConstructionGeneratorSystem>().TryFind("spring", out var house));
        place.App.Write(static data => data.Constructions.Lookup["spring"].Lvl.Value--); // at its last one it has no card
        var middle = house.Get<ConstructionComponent>().position;
        // He stands 14 west of the house's middle. The Hopper at -18 is thus 4 from him on his own
        // side, and the big one at 12 is 26 away, with the house between them.
        RoundWalk.Stand(middle - 14 * Vector3.UnitX);
        place.Wait(1);
        // Without an open card the test would say nothing about cards.
        Assert.True(house.Has<OpenSignMarker>());
        Put(place, kind, 1, middle + east * Vector3.UnitX);
        place.Turn(10);
        Assert.Contains(Held(place), unit => unit.Get<UnitComponent>().model.Key == kind);
    });

    /// <summary>Else only the weak would feel the cold.</summary>
    [Fact]
    public void Stiff_arms_need_longer_also_if_they_are_far_stronger_than_they_have_to_be() => Play("Frostcap", static (place, hero) =>
    {
        var (cold, kind) = (place.App.Get<FreezeStatesModel>().Get(FreezeStateKeys.Grellix), place.App.Get<UnitsModel>().Get("hopper"));
        // Even with a third of his strength he would need less than the least time a catch takes.
        // So that least time decides here, and cold that only weakened him would not show.
        Assert.True(kind.MaxHealth / hero.CatchingSpeedNoFreeze * 3 < kind.MinCatchTimeSeconds);
        var warm = FramesToCatch(0);
        // At 60 % a catch should take 1 / 0.6, about 1.67 times as long; the range leaves room for
        // whole frames on either side.
        Assert.InRange(FramesToCatch(0.5), 1.4 * warm, 2 * warm); // they catch at 60 %

        int FramesToCatch(double frozen)
        {
            RoundWalk.Stand(new Vector3(430, 0, 40));
            place.Turn(3);
            // The cold is set again before each frame, so that he doesn't warm up during the
            // catch.
            return FramesHeld(place, hero, kind, () => cold.ColdDamageAmount = cold.TemperatureCapacity * frozen);
        }
    });

    /// <summary>Also where he is far stronger than he has to be, or the spring would sell him nothing.</summary>
    [Theory]
    [InlineData("hopper")]
    [InlineData("leafling")]
    [InlineData("snapper")]
    [InlineData("slinger")]
    public void Each_level_of_the_spring_is_felt_at_the_next_catch(string key)
    {
        // If level 5 takes 100 frames, level 6 may take 95 at most. The lower end of 1 rules out a
        // unit that was never held, which would count as 0.
        Assert.InRange(FramesAt(6), 1, 0.95 * FramesAt(5));

        int FramesAt(int level)
        {
            var frames = 0;
            // Each level gets a game of its own, so that nothing from the first catch carries over
            // to the second. The result comes out through the captured variable.
            Play("Steps", (place, hero) =>
            {
                var kind = place.App.Get<UnitsModel>().Get(key);
                place.App.Write(data => (data.Units.Get(key).CaughtCount.Value, data.Constructions.Get("spring").Lvl.Value) = (1000, level)); // the first ones are caught sooner
                // His strength alone would be quicker than the least time allows, so any gain has
                // to come from that least time.
                Assert.True(kind.MaxHealth / hero.CatchingSpeed < kind.MinCatchTimeSeconds);
                RoundWalk.Stand(new Vector3(69, 0, 130));
                place.Turn(3);
                frames = FramesHeld(place, hero, kind);
            });
            return frames;
        }
    }

    /// <summary>It hurts whoever runs after them, also if they wait behind it. Who is too fast to turn at its edge comes out again at once.</summary>
    [Fact]
    public void Nobody_hides_in_fog() => Play("Steps", static (place, hero) =>
    {
        const float farSide = 311;
        var (fog, edge) = (place.App.Get<FogAreasModel>(), new Vector3(290, 0, 0));
        // Makes sure that the fog does lie behind the edge he runs up to; otherwise nobody could
        // hide there and the test would prove nothing.
        Assert.True(fog.IsCatchingLockedAtPosition(edge + 16 * Vector3.UnitX));
        RoundWalk.Stand(edge - 30 * Vector3.UnitX);
        place.Wait(2);
        var fleeing = place.World.Filter.With<UnitComponent>().With<PositionComponent>().With<UnitFsmStates.Escaping>().Build();
        var (fled, hidden) = (0, new Dictionary<Entity, int>());
        place.Turn(10 * 60, _ =>
        {
            // He turns round whenever he crosses the edge, so he keeps running in and out of the
            // fog for all 600 frames.
            place.Hold(hero.Position.X < edge.X ? KeyCode.Right : KeyCode.Left);
            foreach (var thief in fleeing)
            {
                if (thief.Get<UnitComponent>().model.Key != "fog_magpie") continue; // Blubs live in it
                fled++;
                var refuge = thief.Get<PositionComponent>().position;
                // Counts frames on end in the fog or beyond its far side, and starts again at 0
                // once the thief is out. More than 60 fails.
                hidden[thief] = fog.IsCatchingLockedAtPosition(refuge) || refuge.X > farSide ? hidden.GetValueOrDefault(thief) + 1 : 0;
                Assert.InRange(hidden[thief], 0, 60);
            }
        });
        // Counts thieves once for each frame they flee. Zero would mean that nobody ran and
        // nothing was checked.
        Assert.True(fled > 0);
    });

    /// <summary>From the first touch of a tentacle until he is caught.</summary>
    static int FramesHeld(PlayedPlace place, HeroModel hero, UnitModel kind, Action? eachFrame = null)
    {
        // The catch is noticed by the kind's count going up. If that doesn't happen within 600
        // frames, the frames held so far are returned.
        var (before, held) = (kind.CaughtCount, 0);
        Put(place, kind.Key, 1, hero.Position + 8 * Vector3.UnitZ);
        for (var i = 0; i < 600 && kind.CaughtCount == before; i++)
        {
            eachFrame?.Invoke();
            place.Turn();
            // A unit at full health has not been touched yet and one at zero is done with, so
            // neither adds a frame.
            if (Held(place).Exists(entity => entity.Get<UnitComponent>() is var one && one.model == kind && one.currentHealth < kind.MaxHealth && one.currentHealth > BigDouble.Zero)) held++;
        }

        return held;
    }

    /// <summary>
    /// Makes a spawner of its own and asks for the units through events of the next frame, so
    /// nobody is there before a turn. They stand in a row one apart: 12 of them from -6 to 5 about
    /// the middle, a single one right on it.
    /// </summary>
    static void Put(PlayedPlace place, string kind, int count, Vector3 middle)
    {
        var zone = place.World.CreateEntity();
        zone.Set(new UnitSpawnerBaseComponent { selfEntity = zone, position = middle, patrolBox = new Vector3(10), key = "meadow", units = [] });
        for (var i = 0; i < count; i++) place.World.PublishNextFrame(new UnitSpawnRequestedEventData(zone, "meadow", kind, middle + (i - count / 2) * Vector3.UnitX, 0));
    }

    /// <summary>
    /// A crop is told by the spawner it came from, not by its kind.
    /// </summary>
    static bool IsCrop(Entity unit) => unit.Get<UnitComponent>().spawnerEntity.Has<UnitFarmComponent>();

    /// <summary>
    /// One entry for each rod with a living target: a unit held by two rods is in it twice, and
    /// idle rods are left out. So its length can be compared with the number of rods.
    /// </summary>
    static List<Entity> Held(PlayedPlace place)
    {
        Assert.True(place.World.Filter.With<PlayerHeroMarker>().Build().TryFirst(out var player));
        return [.. player.Get<HeroComponent>().currentRods.Select(static rod => rod.Get<FishingRodComponent>().fishingTarget).Where(static unit => unit.IsAlive)];
    }

    /// <summary>For how many frames each has been within reach while a tentacle was idle.</summary>
    static void CountWaiting(PlayedPlace place, HeroModel hero, Dictionary<Entity, int> waiting)
    {
        Assert.True(place.World.Filter.With<PlayerHeroMarker>().Build().TryFirst(out var player));
        var creature = player.Get<HeroComponent>();
        var isAnyIdle = Held(place).Count < creature.currentRods.Count;
        foreach (var entity in place.World.Filter.With<UnitComponent>().With<PositionComponent>().Without<UnitFsmStates.Spawning>().Build())
        {
            var unit = entity.Get<UnitComponent>();
            var isFree = unit is { model: { IsTooLarge: false, IsObstacle: false, IsHuntOnlyOnQuest: false }, targetedRods.Count: 0 } && unit.currentHealth > BigDouble.Zero
                && !entity.Has<UnitArmorActiveMarker>() && !entity.Has<UnitAdBlockedMarker>();
            // Skipping leaves the unit's earlier count as it was; only the last line of the loop
            // raises it or sets it back to 0.
            if (unit.model.BehaviourType == UnitBehaviourType.normal && place.App.Get<LoadModel>().IsSmallChange(hero, unit.model)) continue; // he runs past
            if (unit.model.Def.visibleAttackZone) continue; // he runs past their red line
            // Height is taken out, so the ray below runs level from the creature towards the unit.
            var way = (entity.Get<PositionComponent>().position - creature.position) with { Y = 0 };
            if (unit.model.Type == UnitType.ground && place.World.Physics.Ray(creature.position, way, way.Length(), Layers.AllBut("Hero", "CatchThrough"), out _)) continue; // a tree hides it
            var isNear = FishingRodsHuntSystem.DistanceTo(creature, entity.Get<PositionComponent>().position) < hero.CatchingRadius;
            // Everything has to hold at once: an idle arm, a free unit, within reach, and room for
            // it. One frame without any of these starts the count again.
            waiting[entity] = isAnyIdle && isFree && isNear && place.App.Get<LoadModel>().HasRoomFor(hero, unit.model) ? waiting.GetValueOrDefault(entity) + 1 : 0;
        }
    }

    /// <summary>
    /// The three frames turned after entering come before the hero is fetched and the test begins.
    /// The place is disposed of when the test is over.
    /// </summary>
    static void Play(string kept, Action<PlayedPlace, HeroModel> play) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read(kept)).Save());
        place.Enter("scenes/Main");
        place.Turn(3);
        play(place, place.App.Get<HeroesModel>().LocationPlayer);
    });
}
