/*
 * Checks the entity world: lifetimes of entities, storage and disposal of components, filters and
 * state machines. Changes to an entity show on the entity at once, but filters take them up at
 * world.Commit; destroyed entities are the exception and vanish from a filter immediately. Each
 * test has its own world, and Make gives it entities that carry Health. Values and Entities read a
 * filter into lists for comparing.
 */
namespace Grellix.Engine.Tests;

public class EntityTests
{
    readonly World world = new();

    record struct Health(int Value);

    record struct Armour(int Value);

    struct Marker;

    struct Handle(List<string> log, string name) : IDisposable
    {
        public void Dispose() => log.Add(name);
    }

    [Fact]
    public void A_dead_entity_is_told_from_the_one_in_its_place()
    {
        var former = Make(1);
        former.Destroy();
        var next = Make(2);

        // The default entity can be asked whether it is alive, but asking it for components
        // throws, as the check with Has shows.
        Assert.False(default(Entity).IsAlive);
        Assert.False(former.IsAlive);
        Assert.True(next.IsAlive);
        Assert.NotEqual(former, next);
        Assert.Contains(nameof(Health), Assert.Throws<InvalidOperationException>(() => former.Get<Health>()).Message);
        Assert.Contains(nameof(Armour), Assert.Throws<InvalidOperationException>(() => next.Get<Armour>()).Message);
        Assert.Contains(nameof(Health), Assert.Throws<InvalidOperationException>(() => default(Entity).Has<Health>()).Message);
        Assert.Throws<InvalidOperationException>(former.Destroy);
    }

    [Fact]
    public void A_reference_stays_good_while_others_come_and_go()
    {
        // The reference is held while 5000 entities come and go, and is written to afterwards. If
        // the storage moved its components when growing, the 7 would land in an abandoned copy and
        // the filter would not find it.
        ref var health = ref Make(1).Get<Health>();
        var others = Enumerable.Range(0, 5000).Select(Make).ToList();
        others.ForEach(other => other.Destroy());
        health.Value = 7;

        world.Commit();
        Assert.True(world.Filter.With<Health>().Build().TryFirst(out var left));
        Assert.Equal(7, left.Get<Health>().Value);
        Assert.Equal(1, world.EntityCount);
    }

    [Fact]
    public void Components_are_disposed_when_replaced_removed_or_destroyed()
    {
        var log = new List<string>();
        var entity = Make(1);
        // Setting a component that is already there disposes the old value, so this one is logged
        // by the next Set.
        entity.Set(new Handle(log, "replaced"));
        entity.Set(new Handle(log, "removed"));
        entity.Remove<Handle>();
        entity.Set(new Handle(log, "destroyed"));
        entity.Destroy();

        Assert.Equal(["replaced", "removed", "destroyed"], log);
    }

    [Fact]
    public void An_entity_without_components_is_gone_at_the_next_commit()
    {
        var never = world.CreateEntity();
        var emptied = Make(1);
        emptied.Remove<Health>();
        // Being without components doesn't end an entity by itself; the commit does.
        Assert.True(never.IsAlive && emptied.IsAlive);

        world.Commit();
        Assert.False(never.IsAlive || emptied.IsAlive);
    }

    [Fact]
    public void A_filter_shows_the_last_commit_without_the_destroyed()
    {
        var filter = world.Filter.With<Health>().Without<Marker>().Build();
        var all = Enumerable.Range(0, 6).Select(Make).ToList();
        Assert.True(filter.IsEmpty);

        world.Commit();
        var seen = new List<int>();
        foreach (var entity in filter)
        {
            seen.Add(entity.Get<Health>().Value);
            // The changes below are made once, during the first pass. Of them just the destruction
            // shows in this loop: 1 is left out, 2 is still seen despite its marker, and 99 is not
            // seen yet.
            if (seen.Count > 1) continue;
            all[1].Destroy();
            all[2].Set<Marker>();
            Make(99);
        }

        Assert.Equal([0, 2, 3, 4, 5], seen);
        // The count leaves out the destroyed entity as well: 6 - 1 = 5, before any further commit.
        Assert.Equal(5, filter.Count);

        world.Commit();
        Assert.Equal([0, 3, 4, 5, 99], Values(filter).Order());
        all[2].Remove<Marker>();
        world.Commit();
        Assert.Equal([0, 2, 3, 4, 5, 99], Values(filter).Order());
    }

    [Fact]
    public void A_filter_agrees_with_a_plain_search_after_any_changes()
    {
        // The fixed seed repeats the same changes in each run, so a failure can be reproduced.
        var random = new Random(5);
        var filter = world.Filter.With<Health>().With<Armour>().Without<Marker>().Build();
        var all = new List<Entity>();
        for (var round = 0; round < 300; round++)
        {
            for (var change = 0; change < 20; change++)
            {
                // While the list is empty this is the default entity, which is not alive, so cases
                // 2 to 6 do nothing.
                var entity = all.Count > 0 ? all[random.Next(all.Count)] : default;
                switch (random.Next(7))
                {
                    case 0 or 1: all.Add(Make(change)); break;
                    case 2 when entity.IsAlive: entity.Set(new Armour(round)); break;
                    case 3 when entity.IsAlive: entity.Remove<Armour>(); break;
                    case 4 when entity.IsAlive: entity.Set<Marker>(); break;
                    case 5 when entity.IsAlive: entity.Remove<Marker>(); break;
                    case 6 when entity.IsAlive:
                        entity.Destroy();
                        // The list must hold living entities only, because the search below calls
                        // Has on each of them.
                        all.Remove(entity);
                        break;
                }
            }

            world.Commit();
            // Health need not be asked for: Make gives it to each entity and nothing here removes
            // it.
            var expected = all.Where(entity => entity.Has<Armour>() && !entity.Has<Marker>());
            Assert.Equal(expected.Select(entity => entity.GetHashCode()).Order(), Entities(filter).Select(entity => entity.GetHashCode()).Order());
            Assert.Equal(filter.Count, Entities(filter).Count);
        }
    }

    [Fact]
    public void A_commit_looks_only_at_filters_that_name_what_changed()
    {
        var named = world.Filter.With<Health>().Without<Marker>().Build();
        var other = world.Filter.With<Health>().With<Armour>().Build();
        var entity = Make(1);
        world.Commit();
        var (before, otherBefore) = (named.Looks, other.Looks);

        // The entity has Health already, so its value changes but not which components it has, and
        // no filter needs to look.
        entity.Set(new Health(2));
        world.Commit();
        Assert.Equal(before, named.Looks);

        entity.Set<Marker>();
        world.Commit();
        Assert.Equal(before + 1, named.Looks);
        // This filter doesn't name Marker, so the change passes it by.
        Assert.Equal(otherBefore, other.Looks);
    }

    [Fact]
    public void States_are_left_from_the_inside_and_entered_from_the_outside()
    {
        var calm = new State<Health>();
        var roaming = new State<Armour>();
        var hurt = new SubState<Armour, Marker>(roaming);
        var entity = world.CreateEntity();
        var machine = new StateMachine(entity);

        machine.GoTo(calm, new Health(3));
        // The data goes to the outer state's component, Armour, while the inner state adds Marker.
        // Leaving calm removes Health.
        machine.GoTo(hurt, new Armour(4));

        Assert.False(entity.Has<Health>());
        Assert.True(entity.Has<Marker>());
        Assert.Equal(4, entity.Get<Armour>().Value);
        Assert.True(machine.Is(hurt));
        // Is compares with the current state itself: the outer one doesn't count, although its
        // component is there.
        Assert.False(machine.Is(roaming));
        Assert.Equal("Armour.Marker", machine.Current!.Name);

        machine.GoTo(calm);
        Assert.False(entity.Has<Armour>() || entity.Has<Marker>());
    }

    /// <summary>
    /// The new entity can be used at once, but filters don't show it before the next commit.
    /// </summary>
    Entity Make(int health)
    {
        var entity = world.CreateEntity();
        entity.Set(new Health(health));
        return entity;
    }

    static List<int> Values(Filter filter) => Entities(filter).ConvertAll(entity => entity.Get<Health>().Value);

    static List<Entity> Entities(Filter filter)
    {
        var all = new List<Entity>();
        foreach (var entity in filter) all.Add(entity);
        return all;
    }
}
