/*
 * Lets a hero run about for half an hour of game time in four games with different seeds, and
 * looks for units or zones that get stuck. PlayGlade and PlayFirstPlace prepare the saved data,
 * which has to happen before Play enters the scene. Play then turns frame after frame: it picks
 * goals, steers, wakes the hero and takes samples of states and counts. At the end it checks the
 * log, the states seen and the money earned.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>Half an hour of steering at random between the places where something lives and those that buy.</summary>
public class LongPlayTests
{
    /// <summary>
    /// 30 minutes of 60 seconds with 60 frames, which makes 108,000.
    /// </summary>
    const int Frames = 30 * 60 * 60;

    [Fact, Trait("Pace", "hours")]
    public void Everybody_lives_on() => Parallel.ForEach([1, 2, 3, 4], static seed => OwnThread.Run(() =>
    {
        if (seed == 4) PlayFirstPlace(seed);
        else PlayGlade(seed);
    }));

    static void PlayGlade(int seed)
    {
        using var place = new PlayedPlace("glade", seed);
        place.App.Write(static data => data.Currencies.Lookup["Money"].Amount.Value = 100);
        place.App.Execute(new UnlockUnitZoneCommand("orchard"));
        Play(place, "scenes/Glade", seed, "Patrol.Idle", "Patrol.Walk", "Escaping", "Scared", "JumpingToHero", "Dead");
    }

    /// <summary>When all of it is open.</summary>
    static void PlayFirstPlace(int seed)
    {
        using var place = new PlayedPlace(seed: seed);
        place.App.Write(data =>
        {
            foreach (var construction in place.App.Get<ConstructionsModel>().LocationValues) data.Constructions.Lookup[construction.Key].Lvl.Value = construction.MaxLvl;
        });
        Play(place, "scenes/Main", seed, "Patrol.Idle", "Patrol.Walk", "Escaping", "JumpingToHero", "Dead");
    }

    static void Play(PlayedPlace place, string scene, int seed, params string[] states)
    {
        // Captures from before the scene is entered, so that messages from loading count as well.
        using var log = new LogCapture();
        place.Enter(scene);
        var start = place.App.Get<HeroesModel>().LocationPlayer.Position;
        Vector3[] goals = [.. place.App.Get<UnitZonesModel>().LocationValues.Select(static zone => zone.Pos), .. place.App.Get<ConstructionsModel>().LocationValues.Select(static building => building.Pos)];
        goals = [.. goals.Where(goal => Vector3.Distance(start, goal) < 150)]; // further ones would only draw the creature to the shore
        // The same seed gives the same goals, which helps to play a failure again.
        var chance = new Random(seed);
        var units = place.World.Filter.With<UnitComponent>().Build();
        var zones = place.World.Filter.With<UnitZoneComponent>().Build();
        var wrongSince = new Dictionary<Entity, double>();
        var seen = new HashSet<string>();
        // The state in which each unit was last seen and when that began. As units are looked at
        // only every tenth frame, one that leaves a state and returns in between counts as having
        // stayed.
        var since = new Dictionary<Entity, (State State, double Time)>();
        var goal = goals[0];
        place.Turn(Frames, frame =>
        {
            // A new goal every four seconds. Next leaves out its upper end, so the offset is -8 to
            // 8 along each axis.
            if (frame % 240 == 0) goal = goals[chance.Next(goals.Length)] + new Vector3(chance.Next(-8, 9), 0, chance.Next(-8, 9));
            if (frame % 6 == 0) Steer(place, goal);
            if (place.App.Get<HeroesModel>().LocationPlayer is { IsDead: true } hero) place.App.Execute(new RespawnHeroCommand(hero.Guid)); // the page that asks him to wake isn't there
            if (frame % 10 != 0) return;
            foreach (var unit in units)
            {
                var state = unit.Get<UnitComponent>().stateMachine.Current!;
                seen.Add(state.Name);
                // This comes after the state is added to seen, so units that stay put still count
                // there, but may remain in one state for longer than 30 seconds.
                if (unit.Get<UnitComponent>().model.BehaviourType == UnitBehaviourType.none) continue; // it stays where it is
                if (!since.TryGetValue(unit, out var last) || last.State != state) since[unit] = (state, Clock.Time);
                else Assert.True(Clock.Time - last.Time < 30, $"{unit.Get<UnitComponent>().model.Key} is in {state} since {last.Time:0} of {Clock.Time:0} at {unit.Get<UnitComponent>().position}");
            }

            foreach (var zone in zones)
            {
                // The first bad look only notes the time, as TryAdd then returns true. Later looks
                // fail once 0.5 seconds have gone by, and a single good look, or a zone out of
                // sight, starts the count afresh.
                if (!zone.Has<UnitZoneVisibleMarker>() || IsInOrder(zone)) wrongSince.Remove(zone);
                else if (!wrongSince.TryAdd(zone, Clock.Time))
                    Assert.True(Clock.Time - wrongSince[zone] < 0.5, $"{zone.Get<UnitZoneComponent>().key} holds {zone.Get<UnitZoneComponent>().model.UnitCount}, but others live there, at {Clock.Time:0}");
            }
        });

        Assert.DoesNotContain(log.Messages, static message => !message.Contains("Localization key") && !message.Contains("Variable '")); // only a whole start brings texts and all variables
        // The states listed must all have occurred; others may have too.
        Assert.Superset(states.ToHashSet(), seen);
        Assert.True(place.App.Data.Currencies.Lookup["Money"].Amount.Value > 1000);
    }

    static void Steer(PlayedPlace place, Vector3 goal)
    {
        // Each axis has a dead zone of 3, so that he doesn't tremble around the goal. A way of
        // (10, 0, -2) holds only D, and close to the goal the empty list lets go of the keys.
        var way = goal - place.App.Get<HeroesModel>().LocationPlayer.Position;
        var keys = new List<KeyCode>();
        if (way.X > 3) keys.Add(KeyCode.D);
        if (way.X < -3) keys.Add(KeyCode.A);
        if (way.Z > 3) keys.Add(KeyCode.W);
        if (way.Z < -3) keys.Add(KeyCode.S);
        place.Hold([.. keys]);
    }

    /// <summary>For moments it may not be: until a catch is booked, or a new unit is there.</summary>
    static bool IsInOrder(Entity zone) =>
        zone.Get<UnitZoneComponent>().model.UnitCount == zone.Get<UnitSpawnerBaseComponent>().units.Count(static unit => !unit.Has<UnitIsCatchedMarker>());
}
