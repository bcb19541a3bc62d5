/*
 * Plays hunts against the animals of one ring at a time and prints a line for each case. Run picks
 * the cases and hands them out by index to threads; Play builds the world of a case and has Try
 * make twelve attempts in it: three that follow well, six clumsy ones and three that stand. Try
 * steers the hero until a catch, a knockout or the time limit, with Nearest to find the prey and
 * GoalOf to choose where to walk. The attempts of a case share one world, so Try first puts back
 * what the last one changed.
 */
using System.Numerics;

namespace Grellix.Bench;

/// <summary>How long prey that comes singly lasts: thieves, giants, sheep. For somebody who follows well, for clumsy ones, and for who stands.</summary>
static class FightsBench
{
    /// <summary>
    /// Seconds on the game's clock that an attempt may last; after that its result is "-".
    /// </summary>
    const double Longest = 60;

    /// <summary>
    /// Begin is a function, so a saved game is only built when its case is played, on that case's
    /// own thread.
    /// </summary>
    sealed record Case(string Name, Func<Beginning> Begin, string Ring);

    /// <summary>
    /// Leaves the quest started but not finished and resets the loot, so that the thieves still
    /// have something to be hunted for. GetOrCreate adds the entries if the save has none.
    /// </summary>
    static Beginning Robbed(Beginning beginning, string quest, string loot) => beginning.With(data =>
    {
        var record = data.Quests.Lookup.GetOrCreate(quest, out _);
        (record.QuestStarted.Value, record.QuestFinished.Value, record.QuestAnimationFinished.Value) = (true, false, false);
        data.Currencies.Lookup.GetOrCreate(loot, out _).ResetAmount();
    });

    static Beginning Island() => new Beginning().With("upgrades", 6).With("black_market", 4).With("spring", 3).With("burrow", 4);
    static Beginning Kept(string name) => new(KeptGame.Read(name));
    /// <summary>
    /// The count set here is what Try reads at its first attempt and restores before each later
    /// one.
    /// </summary>
    static Beginning Caught(string name, string unit, int count) => Kept(name).With(data => data.Units.Lookup.GetOrCreate(unit, out _).CaughtCount.Value = count);

    static readonly Case[] cases =
    [
        .. new[] { "meadow_magpie", "west_meadow_magpie", "blossoms_magpie", "thicket_magpie", "ridge_magpie" }.Select(static ring => new Case("Island", static () => Robbed(Island(), "Quest_Rocket_1_1", "RocketPart_1"), ring)),
        .. new[] { "gate_lamp", "forge_lamp", "garden_lamp" }.Select(static ring => new Case("Steps", static () => Robbed(Kept("Steps"), "Quest_Rocket_2_0", "RocketLamp"), ring)),
        new("Frostcap", static () => Robbed(Kept("Frostcap"), "Quest_Rocket_2_1", "RocketPart_2"), "fog_magpies"),
        .. new[] { "flurry_magpies", "far_flurry_magpies", "skidder_magpies", "lobber_magpies", "woolly_magpies" }.Select(static ring => new Case("Underroot", static () => Robbed(Kept("Underroot"), "Quest_Rocket_3_1", "RocketPart_3"), ring)),
        new("Frostcap+0", static () => Caught("Frostcap", "grumble", 0), "grumble"),
        new("Frostcap+2", static () => Caught("Frostcap", "grumble", 2), "grumble"),
        new("Underroot+2", static () => Caught("Underroot", "grumble", 2), "grumble"),
        new("Underroot+6", static () => Caught("Underroot", "grumble", 6), "grumble"),
        new("Frostcap", static () => Kept("Frostcap"), "woollies"),
        new("Underroot", static () => Kept("Underroot"), "woollies"),
    ];

    public static void Run()
    {
        Measure.Repeats = false;
        // Parts of ring names, split at commas: "lamp" picks the three lamp rings. Without the
        // variable, only is null, the comparison with false holds and all cases are played.
        var only = Environment.GetEnvironmentVariable("HUNT_RINGS")?.Split(',');
        var chosen = cases.Where(one => only?.Any(one.Ring.Contains) != false).ToArray();
        var lines = new string[chosen.Length];
        // Increment returns the new value, so the first thread to ask gets index 0.
        var next = -1;
        // HUNT_THREADS says how many cases are played side by side, one if it isn't set. Text that
        // is no number throws here, before anything is played.
        var threads = Enumerable.Range(0, int.Parse(Environment.GetEnvironmentVariable("HUNT_THREADS") ?? "1")).Select(_ => new Thread(() =>
        {
            while (Interlocked.Increment(ref next) is var i && i < chosen.Length)
            {
                // A thread for each case also gives it fresh thread-static fields. Each writes to
                // its own slot of lines, so no lock is needed.
                var worker = new Thread(() => lines[i] = Play(chosen[i])); // each has a world of its own
                worker.Start();
                worker.Join();
            }
        })).ToList();
        threads.ForEach(static thread => thread.Start());
        threads.ForEach(static thread => thread.Join());
        // Printed after all have ended, so the lines stand in the order of the cases, whichever
        // was done first.
        foreach (var line in lines) Console.WriteLine(line);
    }

    static string Play(Case one)
    {
        // An exception that left the thread would end the whole process. As text it takes the
        // place of this case's line, and the others go on.
        try
        {
            // A thread-static int starts at 0, which would pass for a real count. The -1 tells the
            // first Try to read the count from the save.
            caughtBefore = -1;
            using var place = new PlayedPlace(savedGame: one.Begin().Save());
            var field = new HuntBench.Field(place, "Money");
            var ring = place.App.Get<UnitZonesModel>().Get(one.Ring);
            var reach = field.Hero.CatchingRadius.ToFloatUnsafe();
            // Beyond the patrol area by more than the hero's reach: with an area of 10 and a reach
            // of 6 he starts 20 from the middle.
            var far = ring.Def.maxPatrolArea + reach + 4;
            var well = Enumerable.Range(0, 3).Select(i => Try(place, field, ring, far, i, isClumsy: false)).ToArray();
            var clumsy = Enumerable.Range(0, 6).Select(i => Try(place, field, ring, far, i, isClumsy: true)).ToArray();
            // Stands in the middle, halfway to the edge and at the edge. The null keeps Try from
            // ever setting a goal.
            var stands = new[] { 0, 0.5f, 1 }.Select((share, i) => Try(place, field, ring, share * ring.Def.maxPatrolArea, i, null)).ToArray();
            return $"{one.Name,-11} {one.Ring,-19} reach {reach:0} speed {field.Hero.MovementSpeed:0} health {field.Hero.Health:0} its {ring.Unit.MaxHealth:0} | well {string.Join(' ', well)} | clumsy {string.Join(' ', clumsy)} | stands {string.Join(' ', stands)}";
        }
        catch (Exception exception)
        {
            return $"{one.Name} {one.Ring}: {exception}";
        }
    }

    /// <summary>Seconds until the first is caught, "x" and seconds when knocked out, or "-"; what is left of the health; how far it went from home.</summary>
    static string Try(PlayedPlace place, HuntBench.Field field, UnitZoneModel ring, float far, int seed, bool? isClumsy)
    {
        var hero = field.Hero;
        var way = reused ??= new GroundPath();
        // Both generators start from the seed, so attempt 2 of a clumsy player begins with the
        // same numbers in every run.
        var random = new Random(7 + seed);
        Chance.Seed(7 + seed);
        // In radians, about 120 degrees from one seed to the next, so the first three come from
        // different sides.
        var angle = seed * 2.1f;
        var spot = ring.Pos;
        // Up to eight directions, 0.8 apart, which is once round. A spot will do if a complete
        // path leads there without a long detour: for a distance of 20 at most 31. The 1 leaves
        // some room when the distance is 0. If none will do, the spot of the last direction stays.
        for (var turn = 0; turn < 8; turn++, angle += 0.8f)
            if (place.World.Ground.Nearest(ring.Pos + new Vector3(MathF.Cos(angle), 0, MathF.Sin(angle)) * far, 30, out spot) && place.World.Ground.Path(ring.Pos, spot, way) && way.Status == PathStatus.Complete && way.Length < far * 1.5f + 1) break;
        if (caughtBefore < 0) caughtBefore = ring.Unit.CaughtCount;
        // Otherwise a catch in one attempt would count for the next.
        place.App.Write(data => data.Units.Get(ring.UnitKey).CaughtCount.Value = caughtBefore);
        field.Enter("scenes/Main", [ring.Key], spot);
        if (ring.ManualSpawn)
        {
            place.App.Write(data => (data.UnitZones.Get(ring.Key).UnitCount.Value, data.UnitZones.Get(ring.Key).RespawnUnitCount.Value) = (0, 1));
            ring.WaitToSpawn = true;
        }

        var units = place.World.Filter.With<UnitComponent>().With<PositionComponent>().Without<UnitIsCatchedMarker>().Without<UnitFsmStates.Spawning>().Build();
        // Waits until an animal of this ring is there, but for no more than 3,000 frames.
        for (var frame = 0; Nearest(units, ring, hero.Position) is null && frame < 3000; frame++) place.Turn();
        // Frames have passed since he entered, so place, cargo and health are set again right
        // before the clock is read.
        hero.Position = spot;
        place.App.Execute(new EmptyCargoHeroCommand(hero.Guid));
        place.App.Execute(new SetHeroHealthCommand(hero.Guid));
        var (began, before, farthest, least, looks) = (Clock.Time, field.TakenOf(ring.UnitKey), 0f, 1.0, 0.0);
        Vector3? goal = null;
        for (var frame = 0; Clock.Time < began + Longest && field.TakenOf(ring.UnitKey) == before && !hero.IsDead; frame++)
        {
            if (frame % 10 == 0)
            {
                // Cold is taken away at each look, so that the health that is lost tells of the
                // fight.
                if (place.App.Data.FreezeStates.Lookup.TryGetValue("freeze_grellix", out var cold)) cold.ColdDamageAmount.Value = BigDouble.Zero;
                var prey = Nearest(units, ring, hero.Position);
                if (prey is { } there) farthest = MathF.Max(farthest, Vector3.Distance(there, ring.Pos));
                // Who stands has null here and never matches, so goal stays null and he only
                // holds.
                if (isClumsy is { } slow && Clock.Time >= looks)
                {
                    // Clumsy players look again after 0.6 to 1.4 seconds, and at a quarter of
                    // their looks they stop. Good ones have a new goal at every tenth frame. With
                    // no prey in sight, both head for the middle of the ring.
                    looks = Clock.Time + (slow ? 0.6 + random.NextDouble() * 0.8 : 0);
                    goal = slow && random.NextDouble() < 0.25 ? null : GoalOf(field, ring, prey ?? ring.Pos);
                }

                if (goal is { } point) field.Walk(point);
                else place.Hold();
            }

            place.Turn();
            if (Environment.GetEnvironmentVariable("HUNT_TRACE") is not null && frame % 30 == 0 && Nearest(units, ring, hero.Position) is { } at)
                Console.WriteLine($"{ring.Key} {isClumsy} {seed}: {Clock.Time - began,5:0.0} away {Vector3.Distance(at, hero.Position):0} health {hero.CurrentHealth:0} hits {ring.Unit.HitCount} at {hero.Position.X:0} {hero.Position.Z:0} he {at.X:0} {at.Z:0}");
            // The lowest share is kept frame by frame, since health at the end needn't show how
            // close it was.
            least = Math.Min(least, (hero.CurrentHealth / hero.Health).ToDoubleUnsafe());
        }

        place.Hold();
        // A knockout is asked for first, so it wins over a catch in the same frame.
        var text = hero.IsDead ? $"x{Clock.Time - began:0}" : field.TakenOf(ring.UnitKey) > before ? $"{Clock.Time - began:0}" : "-";
        place.App.Execute(new SetHeroHealthCommand(hero.Guid));
        return text + (least < 0.995 && !text.StartsWith('x') ? $"({least * 100:0}%)" : "") + (farthest > ring.Def.maxPatrolArea + 3 ? $"@{farthest:0}" : "");
    }

    /// <summary>
    /// An initializer would run for one thread only, so Play sets the start value.
    /// </summary>
    [ThreadStatic] static int caughtBefore;
    [ThreadStatic] static GroundPath? reused;

    /// <summary>
    /// Counts only animals of the ring's kind that its own spawner made, so neighbours don't mix
    /// in. The result lies at height 0; null means that there is none.
    /// </summary>
    static Vector3? Nearest(Filter units, UnitZoneModel ring, Vector3 from)
    {
        Vector3? nearest = null;
        foreach (var unit in units)
            if (unit.Get<UnitComponent>() is var one && one.model.Key == ring.UnitKey && one.spawnerEntity == ring.Entity
                && unit.Get<PositionComponent>().position with { Y = 0 } is var place && (nearest is not { } best || Vector3.Distance(place, from) < Vector3.Distance(best, from))) nearest = place;
        return nearest;
    }

    /// <summary>After those that flee; round those that bite.</summary>
    static Vector3 GoalOf(HuntBench.Field field, UnitZoneModel ring, Vector3 prey)
    {
        if (ring.Unit.BehaviourType != UnitBehaviourType.attacker) return prey;
        // The goal lies 0.9 radians further round the prey than the hero, at 65% of his reach.
        // With a reach of 10 and the hero due +X, that is about 4 along X and 5.1 along Z from the
        // prey. As he nears it, it moves on, so he circles and keeps the prey in reach.
        var way = field.Hero.Position - prey;
        var angle = MathF.Atan2(way.Z, way.X) + 0.9f;
        return prey + new Vector3(MathF.Cos(angle), 0, MathF.Sin(angle)) * (field.Hero.CatchingRadius.ToFloatUnsafe() * 0.65f);
    }
}
