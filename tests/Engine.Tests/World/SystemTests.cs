/*
 * Pins down how a World wakes, orders, pauses and ends its systems, and how entities, filters and
 * events look to them from one system and frame to the next. Scribe and its subclasses write to
 * the shared log, and the tests compare that log with the expected order. Turn plays one frame by
 * calling the four world phases in sequence. xUnit creates the class anew for each test, so world
 * and log start empty.
 */
namespace Grellix.Engine.Tests;

public class SystemTests
{
    readonly World world = new();
    readonly List<string> log = [];

    record struct Health(int Value);

    struct Marker;

    readonly record struct Bell(int Number);

    /// <summary>Writes down what happens to it; each class can be in a world once.</summary>
    class Scribe(List<string> log, string name) : GameSystem
    {
        /// <summary>
        /// Runs after the name is logged, so an action that throws still leaves its system's name
        /// in the log.
        /// </summary>
        public Action? OnUpdate;

        public override void Wake() => log.Add($"wake {name}");

        public override void Update(float dt)
        {
            log.Add(name);
            OnUpdate?.Invoke();
        }

        public override void Dispose() => log.Add($"end {name}");
    }

    sealed class LateScribe(List<string> log, string name) : Scribe(log, name), ILateSystem;

    sealed class CleanupScribe(List<string> log, string name) : Scribe(log, name), ICleanupSystem;

    /// <summary>
    /// Keeps a text for each entity with Health, made by Enter when the entity is first noticed and
    /// handed back when it goes. Changes show up in Seen only when Process runs or the group is
    /// removed.
    /// </summary>
    sealed class Counting(World world) : GameSystem
    {
        public EntityStates<string>? Names;
        public readonly List<string> Seen = [];

        /// <summary>
        /// Builds new records on each wake, so a group that is added again meets the present
        /// entities as newcomers.
        /// </summary>
        public override void Wake() => Names = EntityStates(world.Filter.With<Health>().Build(), Enter, (_, name) => Seen.Add("-" + name));

        public override void Update(float dt) => Names!.Process();

        string Enter(Entity entity)
        {
            var name = $"{entity.Get<Health>().Value}";
            Seen.Add("+" + name);
            return name;
        }
    }

    [Fact]
    public void Groups_join_run_and_leave_in_their_order()
    {
        var twice = new Scribe(log, "twice");
        // The same system stands in the group twice: it updates at both places but wakes and ends
        // once. Ending goes backwards through the list, so it ends at its last place, before "b".
        var place = Group(new CleanupScribe(log, "cleanup"), new LateScribe(log, "late"), twice, new Scribe(log, "b"), twice);
        // Added first but with the higher number, so it wakes first and yet updates after the
        // group at 0. Late and cleanup systems wait for their own phases, wherever they stand in
        // the group.
        world.AddGroup(10001, Group(new Scribe(log, "code")));
        world.AddGroup(0, place);
        Turn();
        world.RemoveGroup(place);
        Turn();

        Assert.Equal(
            [
                "wake code", "wake cleanup", "wake late", "wake twice", "wake b",
                "twice", "b", "twice", "code", "late", "cleanup",
                "end twice", "end b", "end late", "end cleanup",
                "code",
            ], log);
    }

    [Fact]
    public void What_a_system_sets_is_in_the_filters_of_the_next()
    {
        var filter = world.Filter.With<Health>().Build();
        var counts = new List<int>();
        var reader = new Scribe(log, "reader") { OnUpdate = () => counts.Add(filter.Count) };
        var writer = new Scribe(log, "writer") { OnUpdate = () => world.CreateEntity().Set(new Health(1)) };
        // The reader stands on both sides of the writer. It counts 0 and then 1 in the first
        // frame, 1 and then 2 in the second, so a new entity reaches the filter between two
        // systems and not only at the end of the frame.
        world.AddGroup(0, Group(reader, writer, reader));
        Turn();
        Turn();
        Assert.Equal([0, 1, 1, 2], counts);
    }

    [Fact]
    public void An_event_is_read_by_all_systems_in_the_next_frame_only()
    {
        var bells = world.Events<Bell>();
        var heard = new List<string>();
        var frame = 0;
        var told = 0;
        using var life = new LifetimeController();
        bells.Subscribe(life.Lifetime, batch => told += batch.Length);
        Scribe Listener(string name) => new(log, name)
        {
            OnUpdate = () =>
            {
                // Reading doesn't use the events up: both listeners get the same bells, and the
                // captured frame number shows when.
                foreach (var bell in bells) heard.Add($"{frame}{name}{bell.Number}");
            },
        };
        var ringer = new Scribe(log, "ringer")
        {
            OnUpdate = () =>
            {
                // Rings in frames 0 and 1 only, with numbers 0, 1 and then 2, 3. They are heard in
                // frames 1 and 2, and frame 3 must stay silent. Listener "b" runs after the ringer
                // but still hears nothing in the ringer's own frame.
                if (frame > 1) return;
                world.PublishNextFrame(new Bell(frame * 2));
                world.PublishNextFrame(new Bell(frame * 2 + 1));
            },
        };
        world.AddGroup(0, Group(Listener("a"), ringer, Listener("b")));
        for (; frame < 4; frame++) Turn();

        Assert.Equal(["1a0", "1a1", "1b0", "1b1", "2a2", "2a3", "2b2", "2b3"], heard);
        // The subscriber gets batches, so the lengths are added up: two frames with two bells
        // each.
        Assert.Equal(4, told);
        Assert.Same(bells, world.Events(typeof(Bell)));
    }

    [Fact]
    public void A_system_that_throws_costs_the_later_ones_one_frame()
    {
        var fails = true;
        var failures = new List<string>();
        world.Failed += (phase, exception) => failures.Add($"{phase} {exception.Message}");
        var failing = new Scribe(log, "failing") { OnUpdate = () => _ = fails ? throw new InvalidOperationException("broken") : 0 };
        world.AddGroup(0, Group(failing, new Scribe(log, "later"), new LateScribe(log, "late")));
        world.AddGroup(1, Group(new Scribe(log, "other")));
        // Waking happened inside AddGroup; clearing here leaves only the updates to compare.
        log.Clear();
        Turn();
        fails = false;
        Turn();
        // The exception skips the rest of the update phase, including the group at 1, but the late
        // phase of that frame still runs. The next frame is complete again.
        Assert.Equal(["failing", "late", "failing", "later", "other", "late"], log);
        Assert.Equal(["Update broken"], failures);
    }

    [Fact]
    public void A_paused_system_returns_to_its_place_and_wakes_enabled()
    {
        var paused = new Scribe(log, "paused");
        var group = Group(new Scribe(log, "a"), paused, new Scribe(log, "b"));
        world.AddGroup(0, group);
        log.Clear();
        paused.Enabled = false;
        Turn();
        paused.Enabled = true;
        Turn();
        Assert.Equal(["a", "b", "a", "paused", "b"], log);

        paused.Enabled = false;
        world.RemoveGroup(group);
        world.AddGroup(0, group);
        // Adding the group again switches the system back on, so a pause doesn't last beyond the
        // group's stay in the world.
        Assert.True(paused.Enabled);
    }

    [Fact]
    public void Records_follow_the_filter_and_outlive_their_entity()
    {
        var system = new Counting(world);
        var group = Group(system);
        world.AddGroup(0, group);
        var entities = Enumerable.Range(0, 4).Select(Make).ToList();
        Turn();
        Assert.Equal(["+0", "+1", "+2", "+3"], system.Seen);
        system.Seen.Clear();

        entities[0].Destroy();
        Make(4); // in the place of the destroyed one
        // Marker remains on the entity while Health is gone, so it still has a component when the
        // removal is committed.
        entities[1].Set<Marker>();
        entities[1].Remove<Health>();
        world.Commit();
        entities[1].Set(new Health(9)); // left and came back
        // The record of a destroyed entity stays readable until the next Process hands it back.
        Assert.Equal("0", system.Names![entities[0]]);
        Turn();
        // Entity 1 was missing only between two calls of Process, so it neither leaves nor enters
        // and keeps its record "1" although its Health is now 9.
        Assert.Equal(["-0", "+4"], system.Seen);
        system.Seen.Clear();

        world.RemoveGroup(group);
        // Removing the group hands back the four remaining records. They are sorted because their
        // order isn't part of the check.
        Assert.Equal(["-1", "-2", "-3", "-4"], system.Seen.Order());
        world.AddGroup(0, group);
        Turn();
        // Four goodbyes from the removal and four new entries after the second wake.
        Assert.Equal(8, system.Seen.Count);
    }

    [Fact]
    public void Systems_are_found_by_their_exact_class()
    {
        var scribe = new LateScribe(log, "late");
        world.Register(scribe);
        Assert.Same(scribe, world.System<LateScribe>());
        // A LateScribe is a Scribe too, but asking for the base class doesn't find it.
        Assert.Contains(nameof(Scribe), Assert.Throws<InvalidOperationException>(() => world.System(typeof(Scribe))).Message);
    }

    Entity Make(int health)
    {
        var entity = world.CreateEntity();
        entity.Set(new Health(health));
        return entity;
    }

    /// <summary>
    /// Events turn first, so what was published in one frame can be read by the update of the next.
    /// </summary>
    void Turn()
    {
        world.TurnEvents();
        world.Update(0.1f);
        world.UpdateLate(0.1f);
        world.UpdateCleanup(0.1f);
    }

    static SystemGroup Group(params GameSystem[] systems)
    {
        var group = new SystemGroup();
        foreach (var system in systems) group.Add(system);
        return group;
    }
}
