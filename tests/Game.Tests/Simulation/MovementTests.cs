/*
 * Tests movement systems one or two at a time, with nothing else in the world. Make builds an
 * entity with position, speed, desired speed and an acceleration of 10. Run adds a system, updates
 * the world in steps of 0.01 s and removes it again, while the test of flyers keeps its group for
 * its whole length. The test of tags uses World.Default instead, and therefore a thread of its
 * own.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>Single systems on a world of their own.</summary>
public class MovementTests
{
    readonly World world = new();

    [Theory]
    [InlineData(0, false, 5)] // nobody outside the third world goes slower
    [InlineData(0, true, 0)]
    [InlineData(3, true, 3)]
    [InlineData(12, false, 12)]
    public void Speeds_settle_at_what_is_desired(float desired, bool isInWorld3, float settled)
    {
        // All start at 8 and have three seconds. A wish for 0 ends at 5 outside World3, but at 0
        // within it, and wishes of 3 and 12 are met exactly.
        var entity = Make(speed: 8, desired);
        if (isInWorld3) entity.Set<World3>();
        Run(new AccelerationSystem(world), frames: 300);
        Assert.Equal(settled, entity.Get<SpeedComponent>().value, 0.001);
    }

    [Fact]
    public void The_further_off_a_speed_is_the_faster_it_changes()
    {
        var (standing, near) = (Make(speed: 10, desired: 20), Make(speed: 19, desired: 20));
        var hurried = Make(speed: 10, desired: 20);
        hurried.Set(new AccelerationMultComponent { value = 4 });
        Run(new AccelerationSystem(world), frames: 1);
        // An acceleration of 10 gives 0.1 in 0.01 s. With 10 still to go it is doubled to 0.2, and
        // with 1 to go it is 0.11.
        Assert.Equal(10.2f, standing.Get<SpeedComponent>().value, 0.001);
        Assert.Equal(19.11f, near.Get<SpeedComponent>().value, 0.001);
        // The factor 4 has already lost 4% of the 3 that it is above 1, which leaves 3.88 and a
        // speed of 10.776.
        Assert.Equal(10 + 0.2f * (4 - 3 * 0.04f), hurried.Get<SpeedComponent>().value, 0.001);

        var frames = 1;
        // The factor fades towards 1 and its component is then removed. Counting starts at 1 for
        // the frame above, and the limit of 1000 turns a factor that never ends into a failure
        // instead of an endless loop.
        for (; hurried.Has<AccelerationMultComponent>() && frames < 1000; frames++) Run(new AccelerationSystem(world), frames: 1);
        Assert.InRange(frames, 200, 600);
    }

    [Fact]
    public void Entities_go_and_turn_along_their_velocity()
    {
        var entity = Make(0, 0);
        entity.Set(new RotationComponent { rotation = Quaternion.Identity });
        entity.Set(new RotationSpeedComponent { value = 10 });
        entity.Set(new VelocityComponent { velocity = new Vector3(2, 1, 0) });
        Run(new MoveSystem(world), frames: 100);
        Assert.Equal(2, entity.Get<PositionComponent>().position.X, 0.001);
        Assert.Equal(1, entity.Get<PositionComponent>().position.Y, 0.001);
        // Entities look along +Z when they aren't turned, so this is the direction they face.
        var ahead = Vector3.Transform(Vector3.UnitZ, entity.Get<RotationComponent>().rotation);
        Assert.InRange(Vector3.Distance(Vector3.Normalize(new Vector3(2, 1, 0)), ahead), 0, 0.01f);

        // It points elsewhere, but is too slow to turn by: the facing must stay exactly the same,
        // not just nearly.
        entity.Set(new VelocityComponent { velocity = new Vector3(0, 0, -0.09f) });
        Run(new MoveSystem(world), frames: 100);
        Assert.Equal(ahead, Vector3.Transform(Vector3.UnitZ, entity.Get<RotationComponent>().rotation));
    }

    [Fact]
    public void Flyers_go_straight_and_stop_where_they_should()
    {
        var flyer = Make(speed: 10, desired: 0);
        flyer.Set<FlyingAgentComponent>();
        GroupOf(new FlyingNavigationSystem(world), new MoveSystem(world));

        flyer.Set(new StartNavigationRequestComponent { targetPoint = new Vector3(3, 50, 4) });
        world.Update(0.01f);
        // The height of 50 is ignored. In the plane the goal is 5 away in the direction (0.6, 0,
        // 0.8), times a speed of 10.
        Assert.Equal(new Vector3(6, 0, 8), flyer.Get<VelocityComponent>().velocity);
        for (var i = 0; i < 100; i++) world.Update(0.01f);
        Assert.False(flyer.Has<VelocityComponent>() || flyer.Has<NavigationInProgressMarker>());
        // It covers 0.1 per frame, so it may stop that much off the goal.
        Assert.InRange(Vector3.Distance(new Vector3(3, 0, 4), flyer.Get<PositionComponent>().position), 0, 0.11f);

        flyer.Set(new StartNavigationRequestComponent { targetPoint = flyer.Get<PositionComponent>().position });
        world.Update(0.01f);
        Assert.False(flyer.Has<VelocityComponent>() || flyer.Has<NavigationInProgressMarker>());

        flyer.Set(new StartNavigationRequestComponent { targetPoint = new Vector3(90, 0, 0) });
        world.Update(0.01f);
        // A reset in mid-flight has to take away the velocity, the marker and also the request
        // itself, or it would end the next flight too.
        flyer.Set<ResetNavigationRequestComponent>();
        world.Update(0.01f);
        Assert.False(flyer.Has<VelocityComponent>() || flyer.Has<NavigationInProgressMarker>() || flyer.Has<ResetNavigationRequestComponent>());
    }

    [Fact]
    public void New_entities_are_marked_by_where_they_are() => OwnThread.Run(() =>
    {
        var entity = World.Default.CreateEntity();
        TaggingHelper.TryToTagEntity(entity, default, "");
        // As long as there is no area, neither tag is given.
        Assert.False(entity.Has<World3>() || entity.Has<DefaultWorld>());

        var area = new SceneObject { Transform = { Position = new Vector3(10, 0, 0), LocalScale = new Vector3(4, 1, 6) } };
        area.Add<TaggingProvider>(provider => provider.component.AreaWorld3 = area.Transform);
        World.Default.Commit();
        (Vector3 Place, bool IsInside)[] cases = [(new(12, 99, 3), true), (new(8, 0, -3), true), (new(12.1f, 0, 0), false), (new(10, 0, 3.1f), false)];
        Assert.All(cases, one =>
        {
            var made = World.Default.CreateEntity();
            TaggingHelper.TryToTagEntity(made, one.Place, "");
            Assert.Equal((one.IsInside, !one.IsInside), (made.Has<World3>(), made.Has<DefaultWorld>()));
        });
    });

    Entity Make(float speed, float desired)
    {
        var entity = world.CreateEntity();
        entity.Set(new PositionComponent());
        entity.Set(new SpeedComponent { value = speed });
        entity.Set(new DesiredSpeedComponent { value = desired });
        entity.Set(new AccelerationComponent { value = 10 });
        return entity;
    }

    void Run(GameSystem system, int frames)
    {
        var group = GroupOf(system);
        for (var i = 0; i < frames; i++) world.Update(0.01f);
        // Without this a second Run in the same test would update both systems in each frame, and
        // speeds would change twice as fast.
        world.RemoveGroup(group);
    }

    SystemGroup GroupOf(params GameSystem[] systems)
    {
        var group = new SystemGroup();
        foreach (var system in systems) group.Add(system);
        world.AddGroup(0, group);
        return group;
    }
}
