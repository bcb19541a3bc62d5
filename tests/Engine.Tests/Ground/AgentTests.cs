/*
 * Checks ground queries and walking agents in a small world of scene objects, with distances that
 * can be worked out by hand. Each test runs inside OwnThread.Run, lays down areas and blockers,
 * then asks the ground for ways or lets time pass in fixed steps. Frame.Turn drives the tests
 * about destinations and rebuilding, Ground.Turn those that set a velocity by hand. The expected
 * numbers rest on the measures in the helpers at the end, so moving a wall there changes many
 * assertions.
 */
using System.Numerics;

namespace Grellix.Engine.Tests;

/// <summary>A field of 100 by 100, a wall in its middle with a door, and an island beyond a river.</summary>
public class AgentTests
{
    static Ground Ground => World.Default.Ground;

    [Fact]
    public void A_walker_goes_round_the_wall_and_through_the_open_door() => OwnThread.Run(() =>
    {
        // The closed door joins both walls into one from x = -30 to 30. A margin of 1 puts the
        // bends at x = ±31, z = ±1, hence two slanting legs and 2 along the wall's end.
        var door = MakePlace();
        var walker = Walker(new Vector3(0, 3, -20));
        Assert.True(walker.SetDestination(new Vector3(0, 0, 20)));
        Assert.Equal(PathStatus.Complete, walker.Path.Status);
        Assert.Equal(74.72f, walker.RemainingDistance, 0.01f); // 2 · √(31² + 19²) + 2

        var travelled = Walk(walker, 100);
        Assert.Equal(74.7f, travelled, 0.5f);
        Assert.Equal(new Vector3(0, 3, 20), walker.Transform.Position);
        Assert.Equal(0, walker.RemainingDistance);

        // Thirty turns of 0.01 give the ground 0.3 seconds to take the door out, with exactly one
        // build. Only then is the way straight, 40 long.
        var builds = Ground.Builds;
        door.Active = false;
        for (var i = 0; i < 30; i++) Frame.Turn(0.01);
        Assert.Equal(builds + 1, Ground.Builds);
        walker.SetDestination(new Vector3(0, 0, -20));
        Assert.Equal(40, Walk(walker, 100), 0.5f);
    });

    [Fact]
    public void Nobody_squeezes_between_things_that_all_but_touch() => OwnThread.Run(() =>
    {
        // The walls end at x = -0.1 and 0.1, leaving a gap of 0.2. Through it the way would be 40;
        // round an outer end it is 2 · √(40.1² + 19²) + 2, about 90.75.
        new SceneObject().Add<GroundArea>(static area => area.width = area.depth = 100);
        foreach (var side in (ReadOnlySpan<float>)[-20.1f, 20.1f])
            new SceneObject { Transform = { Position = new Vector3(side, 0, 0) } }.Add<GroundBlocker>(static wall => (wall.width, wall.depth, wall.margin) = (40, 2, 0));
        var path = new GroundPath();
        Assert.True(Ground.Path(new Vector3(0, 0, -20), new Vector3(0, 0, 20), path));
        Assert.InRange(path.Length, 85, 95);
    });

    /// <summary>As those do that run after somebody. At the round edge of a thing, and far from the middle of the world, they are never exactly on it.</summary>
    [Fact]
    public void Who_searches_his_way_anew_at_each_step_gets_round_things_all_the_same() => OwnThread.Run(() =>
    {
        // Near 2400 neighbouring floats lie about 0.00024 apart, so a place computed on an edge
        // may be rounded to either side of it.
        var land = new Vector3(-2400, 0, 2400);
        new SceneObject { Transform = { Position = land } }.Add<GroundArea>(static area => area.radius = 45);
        foreach (var thing in (ReadOnlySpan<Vector3>)[new(25, 0, 16), new(-26, 0, 13), new(-15, 0, -25), new(19, 0, -21)])
            new SceneObject { Transform = { Position = land + thing } }.Add<GroundBlocker>(static blocker => (blocker.radius, blocker.margin) = (4.5f, 1));
        var path = new GroundPath();
        foreach (var (from, to) in (ReadOnlySpan<(Vector3, Vector3)>)[(new(-9, 0, -27.05249f), new(-20, 0, -8)), (new(23, 0, -12.94751f), new(12, 0, -32)), (new(16.94751f, 0, -27), new(36, 0, -16))])
        {
            var (place, goal) = (land + from, land + to);
            for (var step = 0; step < 20 && place != goal; step++)
            {
                Assert.True(Ground.Path(place, goal, path));
                var left = 2.75f;
                for (var i = 1; i < path.Corners.Count && left > 0; i++)
                {
                    // Measured before place moves, since left must lose the whole leg. A leg of 5
                    // with 2.75 left moves place by 0.55 of it and makes left negative, which ends
                    // the step. A leg of 0 takes the first branch, so nothing is divided by zero.
                    var way = path.Corners[i] - place;
                    place = way.Length() <= left ? path.Corners[i] : place + way * (left / way.Length());
                    left -= way.Length();
                }
            }

            Assert.Equal(goal, place);
        }
    });

    [Fact]
    public void To_the_island_it_stops_at_the_shore() => OwnThread.Run(() =>
    {
        MakePlace();
        var walker = Walker(new Vector3(30, 0, 30));
        // A goal out of reach still gives true; the status tells that the way ends short of it,
        // here at x = 50.
        Assert.True(walker.SetDestination(new Vector3(80, 0, 30)));
        Assert.Equal(PathStatus.Partial, walker.Path.Status);
        Walk(walker, 100);
        Assert.Equal(new Vector3(50, 0, 30), walker.Transform.Position);

        Assert.False(Ground.Path(default, new Vector3(0, 0, 200), new GroundPath()));
        Assert.True(Ground.Blocked(new Vector3(30, 0, 30), new Vector3(80, 0, 30)));
        // Height counts towards the reach: 3 across and 3 down make 4.24, within 4.9, while 3 and
        // 4 make 5 and find nothing.
        Assert.True(Ground.Nearest(new Vector3(57, 3, 0), 4.9f, out var hit));
        Assert.Equal(new Vector3(60, 0, 0), hit);
        Assert.False(Ground.Nearest(new Vector3(57, 4, 0), 4.9f, out _));
    });

    [Fact]
    public void Steered_by_hand_it_slides_and_two_seconds_carry_it_through_no_wall() => OwnThread.Run(() =>
    {
        MakePlace();
        var walker = Walker(new Vector3(0, 0, -20));
        walker.Velocity = new Vector3(0, 0, 100);
        Ground.Turn(2);
        Assert.Equal(-1, walker.NextPosition.Z, 0.01f);

        // The wall stops the Z part, but the whole speed of 5 · √2 is turned along X, so two
        // seconds give 14.14 and not 10.
        walker.Velocity = new Vector3(5, 0, 5);
        Ground.Turn(2);
        Assert.Equal(new Vector3(10 * MathF.Sqrt(2), 0, -1), walker.NextPosition, Close);
        Assert.Equal(new Vector3(5 * MathF.Sqrt(2), 0, 0), walker.Velocity, Close);

        // No velocity is set before this turn: one given by hand lasts a single turn.
        Ground.Turn(2);
        Assert.Equal(default, walker.Velocity);
    });

    /// <summary>In a chase a tree costs a bend, not speed.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(-2)]
    [InlineData(3)]
    public void Steered_straight_at_a_tree_it_runs_round_it_without_losing_speed(float aside) => OwnThread.Run(() =>
    {
        const float speed = 20;
        new SceneObject().Add<GroundArea>(static area => area.width = area.depth = 100);
        // Radius and margin make a round of 4.2, so all three starts, at most 3 aside, head into
        // it. At 0 neither side is the shorter.
        new SceneObject().Add<GroundBlocker>(static tree => (tree.radius, tree.margin) = (1.2f, 3));
        var walker = Walker(new Vector3(aside, 0, -15));
        for (var frame = 0; frame < 120 && walker.NextPosition.Z < 10; frame++)
        {
            var before = walker.NextPosition;
            walker.Velocity = speed * Vector3.UnitZ;
            Ground.Turn(1 / 60f);
            Assert.InRange(Vector3.Distance(before, walker.NextPosition) * 60, 0.8f * speed, 1.01f * speed);
        }

        Assert.True(walker.NextPosition.Z >= 10);
    });

    [Fact]
    public void What_is_built_on_a_walker_moves_it_aside_and_ten_houses_rebuild_once() => OwnThread.Run(() =>
    {
        MakePlace();
        var walker = Walker(new Vector3(0, 0, -30));
        // Lets the ground take in the place before the count is read, or its first build would be
        // mixed up with that for the houses.
        Frame.Turn(0.1);
        var builds = Ground.Builds;
        for (var i = 0; i < 10; i++)
        {
            var house = new SceneObject();
            house.Transform.Position = new Vector3(i * 4 - 1, 0, -31);
            house.Add<CircleCollider>(collider => collider.radius = 3);
            house.Add<GroundBlocker>();
            // Asking after each house would raise the count ten times if a query rebuilt the
            // ground after every change.
            Ground.Nearest(default, 1, out _);
        }

        for (var i = 0; i < 30; i++) Frame.Turn(0.01);
        Assert.Equal(builds + 1, Ground.Builds);
        Assert.InRange(Vector3.Distance(walker.NextPosition, new Vector3(-1, 0, -31)), 3.8f, 4.1f);
    });

    [Fact]
    public void Walkers_give_way_and_still_arrive() => OwnThread.Run(() =>
    {
        MakePlace();
        // Opposite rows are 1 apart and the walkers 1.5 in radius, so they must give way. ToList
        // creates them now; left lazy, the query would make them only in the final check, after
        // the frames.
        var walkers = Enumerable.Range(0, 10).Select(i =>
        {
            var walker = Walker(new Vector3(i % 2 == 0 ? -30 : 30, 0, -20 - i));
            walker.radius = 1.5f;
            walker.SetDestination(new Vector3(i % 2 == 0 ? 30 : -30, 0, -20 - i));
            return walker;
        }).ToList();
        for (var i = 0; i < 600; i++) Frame.Turn(1 / 60.0);
        Assert.All(walkers, walker => Assert.InRange(walker.RemainingDistance, 0, 0.1f));
    });

    /// <summary>
    /// The wall's three pieces meet at x = -6 and 6. The middle one is returned, to serve as the
    /// door.
    /// </summary>
    static SceneObject MakePlace()
    {
        new SceneObject().Add<GroundArea>(area => (area.width, area.depth) = (100, 100));
        new SceneObject { Transform = { Position = new Vector3(80, 0, 0) } }.Add<GroundArea>(area => area.points = [new(-20, -50), new(20, -50), new(20, 50), new(-20, 50)]);
        Wall(-18, 24);
        Wall(18, 24);
        return Wall(0, 12);
    }

    static SceneObject Wall(float x, float width)
    {
        var wall = new SceneObject();
        wall.Transform.Position = new Vector3(x, 0, 0);
        wall.Add<SegmentCollider>(segment => (segment.from, segment.to) = (new Vector2(-width / 2, 0), new Vector2(width / 2, 0)));
        wall.Add<GroundBlocker>();
        return wall;
    }

    static NavAgent Walker(Vector3 at)
    {
        var one = new SceneObject();
        one.Transform.Position = at;
        return one.Add<NavAgent>();
    }

    /// <summary>
    /// Adds up straight moves per turn, so a corner passed within a turn is cut and the sum may
    /// fall slightly below the path's length.
    /// </summary>
    static float Walk(NavAgent walker, int frames)
    {
        var travelled = 0f;
        for (var i = 0; i < frames; i++)
        {
            var before = walker.Transform.Position;
            Frame.Turn(0.1);
            travelled += Vector3.Distance(before, walker.Transform.Position);
        }

        return travelled;
    }

    static bool Close(Vector3 one, Vector3 other) => Vector3.Distance(one, other) < 0.01f;
}
