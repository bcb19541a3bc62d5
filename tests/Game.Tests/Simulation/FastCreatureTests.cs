/*
 * Runs a hero with speed upgrades through herds, short steps and bridges, and checks that catching
 * and steering still work at that pace. Several cases go through Play, which builds a save, sets
 * the hero's place, enters the main scene and waits a second before the test body starts. The
 * others need another save, biome or zone and do the same steps themselves. In each case the place
 * must be set before Enter. A key given to Hold stays pressed until the next Hold, so what Turn or
 * Wait measures depends on the order of these calls.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>What a creature does that has become fast.</summary>
public class FastCreatureTests
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)] // it has caught something much better
    public void Hoppers_are_caught_in_passing(bool knowsGlimmers) => Play(new Vector3(-10, 0, 8), knowsGlimmers, static (place, hero) =>
    {
        // He runs from x = -10 to 52 without a stop, so whatever is in his cargo at the end was
        // caught in passing.
        place.Hold(KeyCode.D);
        while (hero.Position.X < 52) place.Turn();
        Assert.True(hero.CurrentCargo > 0);

        place.Hold(KeyCode.A);
        while (hero.Position.X > 27) place.Turn();
        // Hold without keys lets go of A. The count is taken only now, so what he caught on the
        // way back can't pass for a catch made while he stands.
        place.Hold();
        var before = hero.CurrentCargo;
        place.Wait(3);
        Assert.True(hero.CurrentCargo > before); // who stops among them wants them
    });

    /// <summary>His arms are full, and those that they leave are drawn beside him, or he would hide them.</summary>
    [Fact]
    public void Nobody_is_shoved_along_by_who_runs_past() => Play(new Vector3(62, 0, 8), false, static (place, hero) =>
    {
        // Those already jumping to the hero are left out, because they move towards him anyway and
        // would look as if he shoved them.
        var units = place.World.Filter.With<UnitComponent>().With<PositionComponent>().Without<UnitFsmStates.JumpingToHero>().Build();
        var (shoved, passed) = (new Dictionary<Entity, int>(), 0);
        place.Hold(KeyCode.A);
        while (hero.Position.X > 5)
        {
            place.Turn();
            foreach (var unit in units)
            {
                // He runs to the left, so a unit more than 1 to his right has been passed. It
                // counts as shoved while it is still drawn to his left: with him at 20, one at
                // home at 22 but drawn at 18 adds a frame, and any other frame sets its count back
                // to 0.
                var isPast = unit.Get<PositionComponent>().position.X > hero.Position.X + 1;
                if (isPast) passed++;
                shoved[unit] = isPast && UnitAsideComponent.PositionOf(unit).X < hero.Position.X ? shoved.GetValueOrDefault(unit) + 1 : 0;
                // A run of 12 frames, a fifth of a second, is allowed, since the drawn place needs
                // a moment to swing over to his other side.
                Assert.InRange(shoved[unit], 0, 12);
            }
        }

        // Without a single passed unit the checks in the loop would have proved nothing.
        Assert.True(passed > 0);
    });

    /// <summary>Nor while he reads a sign beside the ring of animals that pay next to nothing.</summary>
    [Fact]
    public void No_tentacles_are_idle_for_a_second_among_prey() => Play(new Vector3(30, 0, 23), true, (place, hero) =>
    {
        Assert.True(place.World.Filter.With<PlayerHeroMarker>().Build().TryFirst(out var player));
        var prey = place.World.Filter.With<UnitComponent>().With<PositionComponent>().Without<UnitFsmStates.Spawning>().Build();
        var idle = 0;
        place.Turn(600, _ =>
        {
            var isAmongPrey = false;
            // One unit within the catching radius is enough. Both heights are set to 0, so the
            // distance is measured along the ground and a flying unit isn't taken for a farther
            // one.
            foreach (var unit in prey) isAmongPrey |= Vector3.Distance(unit.Get<PositionComponent>().position with { Y = 0 }, hero.Position with { Y = 0 }) < hero.CatchingRadius;
            // Counts idle frames in a row: prey in reach and no fishing marker. Any other frame
            // starts again at 0, so the test fails on the 60th, which is one full second.
            idle = isAmongPrey && !player.Has<HeroIsFishingMarker>() ? idle + 1 : 0;
            Assert.InRange(idle, 0, 59);
        });
        Assert.True(hero.CurrentCargo > 0);
    });

    [Fact]
    public void A_short_push_leads_no_farther_than_at_first_and_a_long_one_uses_all_the_speed() => Play(new Vector3(-60, 0, 72), true, (place, hero) =>
    {
        Assert.True(place.World.Filter.With<PlayerHeroMarker>().Build().TryFirst(out var player));
        // A precondition: unless the upgrades make him more than half again as fast as his base
        // speed, the ranges below would say nothing about a fast creature.
        Assert.True(hero.MovementSpeed > 1.5 * hero.Def.baseMoveSpeed);

        place.Hold(KeyCode.D);
        Assert.InRange(Go(0.1), 1.5, 3); // at first 2.2
        // The result isn't needed. This way only brings the time under D to a full second, so that
        // the next measurement is made at full speed.
        Go(0.9);
        Assert.Equal(hero.MovementSpeed.ToDoubleUnsafe() / 10, Go(0.1), 0.1);
        place.Hold();
        // Two frames let the released key take effect before the standstill is measured.
        place.Turn(2);
        Assert.Equal(0, Go(0.1));

        // Gives the straight distance covered in this time under the keys held at the moment, so
        // the caller must set them first.
        double Go(double seconds)
        {
            var began = player.Get<PositionComponent>().position;
            place.Wait(seconds);
            return Vector3.Distance(began, player.Get<PositionComponent>().position);
        }
    });

    /// <summary>There it begins a quarter as large, and is 2.7 wide.</summary>
    [Fact]
    public void A_short_push_is_a_short_step_in_Underroot_too() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 1).Save());
        var hero = place.App.Get<HeroesModel>().LocationPlayer;
        var ring = place.App.Get<UnitZonesModel>().Get("mites");
        hero.Position = ring.Pos;
        // The position alone isn't enough: the saved zone and biome must be those of the ring, and
        // all of it must be written before the scene is entered.
        place.App.Write(data => (data.CurrentLocationZone.Value, hero.Data.BiomKey.Value) = (CoreConstants.LocationZones.At(ring.Pos), ring.Unit.Def.biomKey));
        place.Enter("scenes/Main");
        place.Wait(1);
        var began = hero.Position;
        place.Hold(KeyCode.D);
        place.Wait(0.3);
        place.Hold();
        // He may still slide after the key is released, and that belongs to the step that is
        // measured.
        place.Wait(0.5);
        Assert.InRange(Vector3.Distance(began, hero.Position), 2, 7);
    });

    /// <summary>A new creature needs 1.3 seconds for that way through the middle of the ring.</summary>
    [Theory]
    [InlineData("meadow")]
    [InlineData("mites")] // there it has grown, and is three times as fast
    public void Who_passes_through_a_herd_has_nearly_as_long_as_at_first(string herd) => OwnThread.Run(() =>
    {
        var beginning = herd == "meadow" ? new Beginning().With("upgrades", 12).With("burrow", 4).WithUpgrade("Perk_Speed_Rare", 1).With("spring", 12) : new Beginning(KeptGame.Read("Underroot")).With("cocoon", 7);
        using var place = new PlayedPlace(savedGame: beginning.Save());
        var hero = place.App.Get<HeroesModel>().LocationPlayer;
        var ring = place.App.Get<UnitZonesModel>().Get(herd);
        hero.Position = ring.Pos - 45 * Vector3.UnitX;
        if (herd == "mites") place.App.Write(data => (data.CurrentLocationZone.Value, hero.Data.BiomKey.Value) = (CoreConstants.LocationZones.At(ring.Pos), ring.Unit.Def.biomKey));
        place.Enter("scenes/Main");
        place.Wait(1);
        // A precondition again: he must be more than twice as fast as at first, or a stay of
        // normal length would prove nothing.
        Assert.True(hero.MovementSpeed > 2 * hero.Def.baseMoveSpeed);

        place.Hold(KeyCode.D);
        // Counts the frames spent within 14 of the centre. 78 of them are 78 / 60 = 1.3 seconds,
        // and the range below allows 60 to 90.
        var inside = 0;
        for (var frame = 0; frame < 600 && hero.Position.X < ring.Pos.X + 30; frame++)
        {
            place.Turn();
            if (Vector3.Distance(hero.Position, ring.Pos) < 14) inside++;
        }

        Assert.InRange(inside / 60f, 1, 1.5f);
    });

    /// <summary>At full speed, and without a stop. These take nearly three seconds.</summary>
    [Fact]
    public void Who_runs_right_through_a_herd_catches_some_of_it() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Frostcap")).Save());
        var (hero, ring) = (place.App.Get<HeroesModel>().LocationPlayer, place.App.Get<UnitZonesModel>().Get("flurries"));
        place.App.Write(data => data.CurrentLocationZone.Value = CoreConstants.LocationZones.At(ring.Pos));
        hero.Position = ring.Pos - 55 * Vector3.UnitX;
        place.Enter("scenes/Main");
        place.Wait(1);
        // Read after the first second in the scene, so catches made before the run aren't counted.
        var before = ring.Unit.CaughtCount;
        place.Hold(KeyCode.D);
        for (var frame = 0; frame < 480 && hero.Position.X < ring.Pos.X + 50; frame++) place.Turn();
        // At least half as many as he has rods: with 6 of them, 3 catches. The upper bound of 20
        // keeps the run from emptying the ring.
        Assert.InRange(ring.Unit.CaughtCount - before, hero.RodsCount.ToDoubleUnsafe() / 2, 20);
    });

    /// <summary>So nobody runs past it.</summary>
    [Fact]
    public void It_is_slower_right_before_a_bridge() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning().BehindEastGate().With("upgrades", 12).With("burrow", 4).WithUpgrade("Perk_Speed_Rare", 1).Save());
        var hero = place.App.Get<HeroesModel>().LocationPlayer;
        hero.Position = new Vector3(205, 0, 0);
        place.Enter("scenes/Main");
        place.Wait(1);
        place.Hold(KeyCode.D);
        // Both speeds come from one run to the right, so 233 must be measured before 245. The two
        // ranges don't overlap, so the slowing shows.
        Assert.InRange(SpeedAt(233), 44, 50);
        Assert.InRange(SpeedAt(245), 22, 32);

        // Runs on until x is reached, for five seconds at most, and then takes the speed over 0.05
        // seconds: a way of 2.4 gives 48.
        double SpeedAt(float x)
        {
            for (var frame = 0; frame < 300 && hero.Position.X < x; frame++) place.Turn();
            var began = hero.Position;
            place.Wait(0.05);
            return Vector3.Distance(began, hero.Position) / 0.05;
        }
    });

    /// <summary>
    /// Hopper and parcel count as caught in every run, so the flag for the glimmer is the one thing
    /// that differs between saves.
    /// </summary>
    static void Play(Vector3 from, bool knowsGlimmers, Action<PlayedPlace, HeroModel> test) => OwnThread.Run(() =>
    {
        var beginning = new Beginning().With("upgrades", 6).With("burrow", 8).With("spring", 4).With(data =>
        {
            data.Units.Lookup.GetOrCreate("hopper", out _).CaughtOnce.Value = true;
            data.Units.Lookup.GetOrCreate("parcel", out _).CaughtOnce.Value = true; // a prize is no measure
            data.Units.Lookup.GetOrCreate("glimmer", out _).CaughtOnce.Value = knowsGlimmers;
        });
        using var place = new PlayedPlace(savedGame: beginning.Save());
        var hero = place.App.Get<HeroesModel>().LocationPlayer;
        hero.Position = from;
        place.Enter("scenes/Main");
        place.Wait(1);
        test(place, hero);
    });
}
