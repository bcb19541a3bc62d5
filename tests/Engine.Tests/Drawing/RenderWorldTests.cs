/*
 * Tests what RenderWorld hands over for drawing: how still things are merged, in which order flat
 * shapes lie, what is left out, and what becomes transparent because it hides the creature. A test
 * places scripts with Make, lets time pass with Frame.Turn, and reads the DrawList that Look
 * returns. Look updates the world but doesn't advance the time, so anything that fades needs both
 * calls. Expectations are mostly read from vertices: their positions, packed colours and picture
 * coordinates. The tests run inside OwnThread.Run and share the current world through
 * RenderWorld.Current.
 */
using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Engine.Tests;

public class RenderWorldTests
{
    [Theory]
    [InlineData(0)]
    [InlineData(40)]
    public void A_camera_looks_ahead_and_back_through_its_picture(float height) => OwnThread.Run(() =>
    {
        var camera = MakeCamera(height);
        var point = new Vector3(6, 2, 5);
        // Viewport coordinates have their middle at 0.5 and grow to the right and upwards.
        var seen = camera.ToViewport(point);
        Assert.InRange(seen.X, 0.55f, 1); // to the right of the middle

        var ray = camera.RayThrough(new Vector2(seen.X, seen.Y));
        // The foot of the perpendicular from the point to the ray. It comes out right only if
        // Direction has length 1, so that is tested along with it.
        var nearest = ray.At(Vector3.Dot(point - ray.Origin, ray.Direction));
        Assert.True(Vector3.Distance(nearest, point) < 0.01f, $"{nearest}");
        Assert.True(camera.ToViewport(new Vector3(0, 0, 20)).Y > camera.ToViewport(Vector3.Zero).Y); // farther is higher up
    });

    [Fact]
    public void Still_things_are_merged_until_they_change() => OwnThread.Run(() =>
    {
        MakeCamera();
        var still = Enumerable.Range(0, 20).Select(number => Make<Ball>(new Vector3(1 + number * 0.4f, 0, 5), true)).ToList();
        for (var i = 0; i < 20; i++) Make<Ball>(new Vector3(i - 10, 0, -5), false);
        // Twenty still balls are one merged mesh drawn once; the twenty others share a mesh that
        // is drawn twenty times.
        Assert.Equal([1, 20], Copies());

        still[0].Transform.Position += Vector3.UnitX;
        // The moved ball leaves the merged mesh and joins the loose ones, 20 + 1. The other
        // nineteen are still one mesh.
        Assert.Equal([1, 21], Copies()); // now on its own
        // No time is turned here: repeated updates alone must suffice for the ball to count as
        // still again.
        for (var i = 0; i < 20; i++) Look();
        Assert.Equal([1, 20], Copies()); // it rests again

        foreach (var one in still) one.Object.Active = false;
        // A merged mesh of which nothing is active any more must vanish from the list, not stay as
        // an empty call.
        Assert.Equal([20], Copies());
    });

    [Fact]
    public void Flat_shapes_lie_in_their_order_and_shadows_over_all() => OwnThread.Run(() =>
    {
        MakeCamera();
        // Made first and yet expected last, as shadows lie over the other flat shapes.
        Make<Shadow>(default, true);
        var first = Make<Disc>(default, true, disc => disc.color = new Color(1, 0, 0));
        Make<Disc>(default, true, disc => disc.color = new Color(0, 1, 0));
        // Switching a shape off and on may not move it to the end of the order; red is still
        // expected below green.
        first.Object.Active = false;
        first.Object.Active = true;

        var call = Assert.Single(Look().Grounds);
        var colors = new List<uint>();
        // Triangles are painted in the order of the indices, so noting each change of colour along
        // them gives the layers from bottom to top.
        foreach (var index in call.Mesh.UsedIndices)
            if (colors.Count == 0 || colors[^1] != call.Mesh.Vertices[index].Color)
                colors.Add(call.Mesh.Vertices[index].Color);
        // Packed colours have alpha in the highest byte and red in the lowest, so 0xff0000ff is
        // opaque red.
        Assert.Equal([0xff0000ff, 0xff00ff00, RenderWorld.Current.Values.GetColor("_ShadowColor").Packed], colors);
    });

    [Fact]
    public void The_shadows_of_a_crowd_are_no_darker_than_one_and_those_beside_it_no_lighter() => OwnThread.Run(() =>
    {
        MakeCamera();
        var one = RenderWorld.Current.Values.GetColor("_ShadowColor").A;
        for (var i = 0; i < 5; i++) Make<Shadow>(default, false);
        Make<Shadow>(new Vector3(6, 0, 0), false);
        var corners = Assert.Single(Look().Grounds).Mesh.UsedVertices;
        var light = 1f;
        // A shadow has four corners, so i * 4 is the first corner of shadow i. What the five let
        // through multiplies, and together they must darken as much as a single one. With a
        // strength of 0.4 and equal shares, each would have about 0.097, as 0.903 to the fifth
        // power is 0.6.
        for (var i = 0; i < 5; i++) light *= 1 - Of(corners[i * 4]);
        Assert.Equal(one, 1 - light, 0.01f);
        // Corner 20 begins the sixth shadow, which stands apart and keeps its full strength.
        Assert.Equal(one, Of(corners[20]), 0.01f);

        static float Of(Vertex corner) => (corner.Color >> 24) / 255f;
    });

    [Fact]
    public void What_nothing_may_hide_is_drawn_by_itself() => OwnThread.Run(() =>
    {
        MakeCamera();
        Make<Disc>(default, false, static disc => disc.above = true);
        Make<Disc>(default, false);
        var list = Look();
        Assert.Equal((1, 1), (list.Marks.Length, list.Grounds.Count));
        // If the disc were in both lists, or both discs in one, the counts would differ.
        Assert.Equal(list.Grounds[0].IndexCount, list.Marks[0].IndexCount); // one disc each
    });

    /// <summary>One wants to see a house beside which he stands. The numbers of a board fade with it.</summary>
    [Theory]
    [InlineData(1, 4.75f, -0.1f, 3.2f, false)] // a paddle over his side
    [InlineData(5, 0, 5, -8, false)] // a roof that hides his arms
    [InlineData(5, 0, 11, -8, true)]
    public void What_hides_most_of_his_body_is_seen_through_and_its_writing_goes_along(float radius, float x, float y, float z, bool isClear) => OwnThread.Run(() =>
    {
        var camera = MakeCamera();
        // 92 up and 69 back is a slope of about 53 degrees, so this camera looks straight at the
        // origin, where the creature stands. The direction from there to the camera is (0, 0.8,
        // -0.6). A ball at (0, 11, -8) has its middle only 0.2 from that line, one at (0, 5, -8)
        // has it 3.4 away.
        camera.Transform.Position = new Vector3(0, 92, -69);
        camera.Transform.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitX, 53 * MathF.PI / 180);
        Make<KeptInSight>(default, false);
        var thing = new SceneObject("Thing");
        thing.Add<Scenery>();
        new SceneObject("Wall", thing.Transform).Add<Ball>(ball => ball.radius = radius).Transform.Position = new Vector3(x, y, z);
        var writing = new SceneObject("Writing", thing.Transform).Add<Label>(static label => label.text = "25");
        writing.Transform.Position = new Vector3(9, 3, 0);
        // It touches nothing of the line of sight itself. It is still expected to fade with the
        // thing before it, and to stay solid when that does.
        var hedge = Make<Ball>(new Vector3(x, 1, z + radius + 1), true); // at its back: it would look like its inside
        // One second in all, enough for a fade to be finished, so that Clearness can be compared
        // with exactly 0 or 1.
        for (var i = 0; i < 10; i++)
        {
            Frame.Turn(0.1);
            RenderWorld.Current.Update();
        }

        Assert.Equal(isClear ? 1 : 0, RenderWorld.Current.Clearness);
        Assert.Equal(isClear, RenderWorld.Current.IsSeenThrough(hedge.Object));
        var seen = RenderWorld.Current.See(camera);
        // The label hangs below the thing and must take its transparency: 0.6 of 255 is 153,
        // inside the lower range.
        Assert.All(seen.Overlays[0].UsedVertices.ToArray(), corner => Assert.InRange(corner.Color >> 24, isClear ? 120u : 200u, isClear ? 160u : 255u)); // as faint as the thing
    });

    [Theory]
    [InlineData(5, 1.5f, 4, -3)]
    [InlineData(6.2f, 0, 2.2f, -3.7f)] // the lower half of it
    public void What_only_hides_an_eye_at_his_side_is_seen_through(float side, float x, float y, float z) => OwnThread.Run(() =>
    {
        var camera = MakeCamera();
        camera.Transform.Position = new Vector3(0, 92, -69);
        camera.Transform.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitX, 53 * MathF.PI / 180);
        var creature = Make<KeptInSight>(default, false);
        var eye = new SceneObject("Eye").Transform;
        eye.Position = new Vector3(side, 3, 2);
        // The ball's middle passes the line from eye to camera at about 1.7 in the first case and
        // 1.5 in the second, with a radius of only 0.5. An eye therefore has to count as something
        // with a size, not as a point.
        Make<Ball>(eye.Position + new Vector3(x, y, z), true).radius = 0.5f;
        Look();
        Frame.Turn(0.2);
        Look();
        // The creature's body is not hidden, and the eye isn't known to it yet, so the ball must
        // stay solid. Only the assignment below makes the difference.
        Assert.Equal(0, RenderWorld.Current.Clearness);

        creature.eyes = [eye];
        Frame.Turn(0.2);
        Look();
        Assert.Equal(1, RenderWorld.Current.Clearness);
        // The creature still lists the destroyed eye; the next update has to cope with that.
        eye.Object.Destroy(); // he puts on another costume
        Look();
    });

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void One_sees_evenly_through_all_of_what_hides_the_creature(bool isStill) => OwnThread.Run(() =>
    {
        var camera = MakeCamera();
        camera.Transform.Position = new Vector3(0, 92, -69);
        camera.Transform.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitX, 53 * MathF.PI / 180);
        var creature = Make<KeptInSight>(default, false);
        var tree = new SceneObject("Tree") { IsStill = isStill };
        if (!isStill) tree.Add<Scenery>();
        // Only the upper, large ball hides the creature. The small one is almost 6 away from the
        // line of sight and must fade nevertheless, being part of the same tree.
        foreach (var (height, radius) in new[] { (1, 0.5f), (11, 5f) })
            new SceneObject("Part", tree.Transform).Add<Ball>(ball => ball.radius = radius).Transform.Position = new Vector3(0, height, -8);
        Make<Ball>(new Vector3(0, 3, 12), isStill); // behind it

        // A single step of 0.05 seconds leads about halfway into the fade. The number of triangles
        // is kept to compare it with the finished one.
        var triangles = Fading(1).TriangleCount;
        Assert.InRange(RenderWorld.Current.Clearness, 0.4f, 0.6f);
        Fading(10);
        Assert.Equal(1, RenderWorld.Current.Clearness);
        // Fading moves parts from one list to another; a part drawn twice or forgotten on the way
        // would change the sum.
        Assert.Equal(triangles, Fading(1).TriangleCount); // neither more nor fewer parts
        AssertEven(Look());
        AssertEven(Fading(30)); // merged again, if it is still

        creature.Transform.Position = new Vector3(40, 0, 0);
        Fading(2);
        // Coming back is slower than fading: two steps lead only halfway, where one was enough
        // before.
        Assert.InRange(RenderWorld.Current.Clearness, 0.4f, 0.6f);
        Assert.Empty(Fading(3).Faded);

        creature.Transform.Position = default;
        // The tree hides the creature again, but what is KeptWhole is excepted from fading until
        // this is set back to null.
        RenderWorld.Current.KeptWhole = tree;
        Assert.Empty(Fading(10).Faded);
        RenderWorld.Current.KeptWhole = null;
        Assert.NotEmpty(Fading(2).Faded);

        static void AssertEven(DrawList list)
        {
            foreach (var call in list.Faded)
                foreach (var corner in call.Mesh.UsedVertices.ToArray())
                    Assert.Equal(0.6f, (corner.Color >> 24) / 255f * (call.Instances[0].Color >> 24) / 255f, 0.01f);
        }

        static DrawList Fading(int steps)
        {
            for (var i = 0; i < steps; i++)
            {
                // Time must move before the look, since a look alone adds nothing to a fade.
                Frame.Turn(0.05);
                Look();
            }

            return Look();
        }
    });

    [Fact]
    public void What_sways_bends_alike_at_rest_and_while_it_is_seen_through() => OwnThread.Run(() =>
    {
        var camera = MakeCamera();
        camera.Transform.Position = new Vector3(0, 92, -69);
        camera.Transform.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitX, 53 * MathF.PI / 180);
        var tree = new SceneObject("Tree") { IsStill = true };
        tree.Add<Swaying>(swaying => swaying.far = 2);
        new SceneObject("Crown", tree.Transform).Add<Ball>(ball => ball.radius = 5).Transform.Position = new Vector3(0, 5, -2);
        Assert.Equal(2, FarthestOf(Look().Solids), 1);

        Make<KeptInSight>(default, false);
        // A quarter of a second in small steps, so that the crown is caught both during the fade
        // and after it.
        for (var i = 0; i < 5; i++)
        {
            Frame.Turn(0.05); // it fades, rests, and is merged again
            // The crown may be in either list depending on the step, so both are searched. The
            // comparison is to one decimal.
            Assert.Equal(2, FarthestOf([.. Look().Solids, .. Look().Faded]), 1);
        }

        // The sway is carried in Picture.X of the corners. Its largest value should equal 'far'
        // whichever way the mesh was built.
        static float FarthestOf(List<DrawCall> calls) => calls.Max(static call => call.Mesh.UsedVertices.ToArray().Max(static vertex => vertex.Picture.X));
    });

    [Fact]
    public void Whom_he_hunts_is_seen_through_a_thing_too() => OwnThread.Run(() =>
    {
        var camera = MakeCamera();
        camera.Transform.Position = new Vector3(0, 92, -69);
        camera.Transform.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitX, 53 * MathF.PI / 180);
        var creature = Make<KeptInSight>(default, false);
        Make<Ball>(new Vector3(25, 8, -8), true).radius = 5;
        // With the prey at 40, the line to the camera passes the ball's middle at about 11, well
        // outside its radius of 5. At 25 it passes at about 3.4 and the prey is hidden. The
        // creature itself stands free at the origin both times, so only the prey can cause the
        // fade.
        foreach (var (east, clearness) in new[] { (40, 0), (25, 1) })
        {
            // Prey is cleared and filled anew for each case, or the first position would still
            // count in the second.
            creature.Prey.Clear();
            creature.Prey.Add(new Vector4(east, 2, 0, 2));
            for (var i = 0; i < 3; i++)
            {
                Frame.Turn(0.2);
                Look();
            }

            Assert.Equal(clearness, RenderWorld.Current.Clearness);
        }
    });

    [Fact]
    public void Who_runs_is_seen_through_a_thing_as_soon_as_it_hides_him() => OwnThread.Run(() =>
    {
        var camera = MakeCamera();
        camera.Transform.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitX, 53 * MathF.PI / 180);
        var creature = Make<KeptInSight>(default, false);
        var tree = Make<Ball>(new Vector3(0, 11, -8), true);
        tree.radius = 5;
        // He arrives 4 beside the middle of a tree with radius 5, so he has been behind it for
        // only the last few steps. The fade must be at least half done by then.
        RunTo(-4);
        Assert.InRange(RenderWorld.Current.Clearness, 0.5f, 1);
        RunTo(-12);
        // Half a second of standing 12 beside the tree. Whatever was cleared on account of his
        // running has to be solid again.
        for (var i = 0; i < 30; i++) Stand(-12);
        Assert.Equal(0, RenderWorld.Current.Clearness); // nothing hides who only stands there

        void RunTo(float east)
        {
            // Sixty-one places a third apart: he runs 20 units to the east at 20 units a second
            // and ends exactly at the given place.
            for (var i = 60; i >= 0; i--) Stand(east - i / 3f);
        }

        void Stand(float east)
        {
            creature.Transform.Position = new Vector3(east, 0, 0);
            // The camera moves along with him, so his place in the picture stays the same and only
            // the tree passes by.
            camera.Transform.Position = new Vector3(east, 92, -69);
            Frame.Turn(1 / 60.0);
            Look();
        }
    });

    /// <summary>Also if nobody looks meanwhile.</summary>
    [Fact]
    public void Evening_comes_and_goes_in_its_time() => OwnThread.Run(() =>
    {
        var world = RenderWorld.Current;
        var dusk = Make<Dusk>(default, false, static dusk => (dusk.color, dusk.seconds) = (new Color(0.5f, 0.5f, 1), 2));
        // From white to 0.5 in two seconds: 0.75 after one, 0.5 after two, and then it holds.
        // Switched off before the fourth second, it takes the same two seconds back to 1.
        float[] expected = [0.75f, 0.5f, 0.5f, 0.75f, 1, 1];
        for (var second = 0; second < expected.Length; second++)
        {
            if (second == 3) dusk.Object.Active = false;
            // Ten turns go by without an update, and the one after them must make up for the whole
            // second.
            for (var i = 0; i < 10; i++) Frame.Turn(0.1);
            world.Update();
            Assert.Equal(expected[second], world.Daylight.R, 0.02f);
        }
    });

    /// <summary>Each circle as x, z and radius. The line runs everywhere around them, and nowhere inside.</summary>
    [Theory]
    [InlineData("0 0 4")]
    [InlineData("-3 0 4; 3 0 4; 0 3 5")]
    [InlineData("3 0 4; -3 1 4; -3 -1 4")] // others cover its left end, where the angles begin anew
    [InlineData("0 0 5; 1 0 2; 0 0 5")] // one inside, and the same twice
    [InlineData("-6 0 2; 6 0 2")]
    public void One_line_runs_around_circles_that_flow_together(string text) => OwnThread.Run(() =>
    {
        MakeCamera();
        var circles = text.Split(';').Select(static one => one.Trim().Split(' ').Select(float.Parse).ToArray()).Select(static one => (Middle: new Vector2(one[0], one[1]), Radius: one[2])).ToList();
        Make<JoinedRings>(default, false, line =>
        {
            (line.width, line.soft) = (0.1f, 0);
            line.Circles.AddRange(circles);
        });
        var drawn = Look().Grounds.SelectMany(static call => call.Mesh.UsedVertices.ToArray()).Select(static corner => new Vector2(corner.Position.X, corner.Position.Z)).ToList();
        // A corner may lie inside a circle by the width of the line, 0.1, and no deeper.
        Assert.DoesNotContain(drawn, point => circles.Exists(circle => Vector2.Distance(point, circle.Middle) < circle.Radius - 0.1f));

        for (var degree = 0; degree < 360; degree += 5)
            foreach (var (middle, radius) in circles)
            {
                var point = middle + new Vector2(MathF.Cos(degree * MathF.PI / 180), MathF.Sin(degree * MathF.PI / 180)) * radius;
                // Points that another circle covers have no line. The margin of 0.01 keeps points
                // on the rim itself, so a circle that stands twice doesn't excuse its twin from
                // being drawn.
                if (circles.Exists(circle => Vector2.Distance(point, circle.Middle) < circle.Radius - 0.01f)) continue;
                // 0.15 of the radius is about 8.6 degrees along the rim. It leaves room for the
                // spacing of the corners but not for a missing piece.
                Assert.True(drawn.Exists(other => Vector2.Distance(point, other) < radius * 0.15f), $"Nothing at {point}");
            }
    });

    /// <summary>Else it would lie on the water, or in the sky beside a planet.</summary>
    [Fact]
    public void A_circle_on_land_ends_at_the_shore() => OwnThread.Run(() =>
    {
        MakeCamera();
        new SceneObject().Add<GroundArea>(static area => area.width = area.depth = 20);
        Frame.Turn(0.1);
        Make<Disc>(new Vector3(6, 0, 0), false, static disc => (disc.radius, disc.soft, disc.onLand) = (12, 0.1f, true));
        Make<Ring>(new Vector3(6, 0, 0), false, static ring => (ring.radius, ring.width, ring.soft, ring.onLand) = (12, 1, 0.1f, true));
        var corners = Look().Grounds.SelectMany(static call => call.Mesh.UsedVertices.ToArray()).Select(static corner => corner.Position).ToList();
        // The land is 20 wide and ends at 10, the beach at 14. Uncut, the disc and the ring would
        // reach to 18 and beyond.
        Assert.InRange(corners.Max(static corner => corner.X), 12.5f, 14.5f); // the beach is 4 wide
        // On this side the circle ends at 6 - 12 = -6, within the land. The ring adds half its
        // width and its soft rim, which gives about -6.6.
        Assert.InRange(corners.Min(static corner => corner.X), -6.7f, -6); // there it is whole
    });

    /// <summary>A pond closes the ground, too, but the line doesn't end there.</summary>
    [Fact]
    public void A_line_around_circles_goes_on_over_a_pond_and_ends_at_the_sea() => OwnThread.Run(() =>
    {
        MakeCamera();
        new SceneObject().Add<GroundArea>(static area => (area.width, area.depth) = (60, 20));
        // The circle below crosses the x axis at -6 + 18 = 12, right in the middle of this pond.
        new SceneObject { Transform = { Position = new Vector3(12, 0, 0) } }.Add<GroundBlocker>(static pond => pond.radius = 7);
        Frame.Turn(0.1);
        Make<JoinedRings>(default, false, static line =>
        {
            (line.width, line.soft, line.onLand) = (0.5f, 0, true);
            line.Circles.Add((new Vector2(-6, 0), 18));
        });
        var drawn = Look().Grounds.SelectMany(static call => call.Mesh.UsedVertices.ToArray()).Select(static corner => corner.Position).ToList();
        Assert.Contains(drawn, static corner => Vector3.Distance(corner, new Vector3(12, 0, 0)) < 1.5f);
        // The land ends at 10 to either side. The whole circle would reach 18, so a largest value
        // of up to 15 shows that it was cut near the shore.
        Assert.InRange(drawn.Max(static corner => MathF.Abs(corner.Z)), 8, 15);
    });

    /// <summary>All of it that the camera sees, and little else.</summary>
    [Fact]
    public void Of_a_long_coast_only_what_is_near_the_picture_is_drawn() => OwnThread.Run(() =>
    {
        MakeCamera();
        // Still ground may be drawn in parts, ground that moves is drawn whole. The second drawing
        // thus serves as the measure for the first.
        var (part, seen) = Draw(isStill: true);
        var (whole, allSeen) = Draw(isStill: false);
        Assert.NotEmpty(seen);
        // The triangles are compared by the exact places of their corners, so leaving parts out
        // may not shift or divide what is in the picture.
        Assert.Equal(allSeen, seen);
        // At least all that is seen has to be drawn, but no more than half of the whole coast.
        Assert.InRange(part, seen.Count, whole / 2);

        static (int Count, HashSet<(Vector3, Vector3, Vector3)> Seen) Draw(bool isStill)
        {
            var coast = Make<Patch>(new Vector3(0, 0, 200), isStill, static patch =>
            {
                patch.waves = 2;
                // Forty points around a circle whose radius alternates between 200 and 212. With
                // the middle 200 away, its edge passes close to the origin, which the camera looks
                // at, and most of it is far outside the picture.
                patch.points = [.. Enumerable.Range(0, 40).Select(static i => new Vector2(MathF.Cos(i * MathF.Tau / 40), MathF.Sin(i * MathF.Tau / 40)) * (200 + i % 2 * 12))];
            });
            var list = Look();
            var (count, seen) = (0, new HashSet<(Vector3, Vector3, Vector3)>());
            foreach (var call in list.Grounds)
                for (var i = call.FirstIndex; i < call.FirstIndex + call.IndexCount; i += 3, count++)
                {
                    var (a, b, c) = (At(i), At(i + 1), At(i + 2));
                    if (list.Sees(Bounds.None.With(a).With(b).With(c))) seen.Add((a, b, c));

                    Vector3 At(int corner) => call.Mesh.Vertices[call.Mesh.Indices[corner]].Position;
                }

            // Without this, the coast of the first drawing would be counted in the second.
            coast.Object.Destroy();
            return (count, seen);
        }
    });

    /// <summary>A corner between them is filled up to a curve, not farther. Ways of other colours only cross.</summary>
    [Theory]
    [InlineData(true), InlineData(false)]
    public void Ways_of_one_colour_flow_together(bool areAlike) => OwnThread.Run(() =>
    {
        MakeCamera();
        Make<Shapes.Path>(default, true, static way => (way.points, way.width, way.rough) = ([new(-15, 0, 0), new(15, 0, 0)], 4, 0));
        Make<Shapes.Path>(default, true, way => (way.points, way.width, way.rough, way.color) = ([new(0, 0, 0), new(0, 0, 15)], 4, 0, areAlike ? Color.White : new Color(1, 0, 0)));
        // The second way leaves the first in a T, and taking the absolute x lays its left and
        // right corner over each other.
        var corners = Look().Grounds.SelectMany(static call => call.Mesh.UsedVertices.ToArray()).Select(static corner => new Vector2(MathF.Abs(corner.Position.X), corner.Position.Z)).ToList();
        // Both ways reach 2 to either side of their middle, so a corner beyond 3 in both
        // directions can only come from the filling between them.
        Assert.Equal(areAlike, corners.Exists(static at => at is { X: > 3, Y: > 3 }));
        Assert.DoesNotContain(corners, static at => at is { X: > 5.5f, Y: > 5.5f });
    });

    [Fact]
    public void A_way_that_opens_later_lies_below_those_that_come_after_it_and_flows_into_them() => OwnThread.Run(() =>
    {
        MakeCamera();
        // Made first, so it belongs below the other way, but it is switched on only after that one
        // has been drawn.
        var later = new SceneObject { IsStill = true, Active = false };
        later.Add<Shapes.Path>(static way => (way.points, way.width, way.rough) = ([new(-15, 0, 0), new(15, 0, 0)], 4, 0));
        Make<Shapes.Path>(default, true, static way => (way.points, way.width, way.rough) = ([new(0, 0, 0), new(0, 0, 15)], 4, 0));
        Look();
        later.Active = true;
        var corners = Look().Grounds.SelectMany(static call => call.Mesh.UsedVertices.ToArray()).Select(static corner => corner.Position).ToList();
        Assert.Contains(corners, static at => at is { X: > 3, Z: > 3 });
        // Corners are stored in drawing order. The far end of the earlier way must come before the
        // far end of the other; if either is missing, its index is -1 and the check fails too.
        Assert.InRange(corners.FindIndex(static at => at.X > 14), 0, corners.FindIndex(static at => at.Z > 14));
    });

    [Fact]
    public void A_way_fades_as_far_out_at_its_ends_as_beside_it() => OwnThread.Run(() =>
    {
        MakeCamera();
        Make<Shapes.Path>(default, true, static way => (way.points, way.width, way.rough, way.soft) = ([new(-5, 0, 0), new(5, 0, 0)], 2.8f, 0, 2.4f));
        foreach (var corner in Look().Grounds.SelectMany(static call => call.Mesh.UsedVertices.ToArray()))
        {
            // Clamping x to the way's ends gives the nearest point of its middle line, so the
            // distance is measured alike beside the way and around its ends.
            var away = Vector3.Distance(corner.Position, new Vector3(Math.Clamp(corner.Position.X, -5, 5), 0, 0));
            // Half the width is 1.4 and half the soft rim 1.2. The full colour therefore ends at
            // 1.4 - 1.2 = 0.2 and the fade at 1.4 + 1.2 = 2.6. A Picture of zero marks the inner
            // corners.
            Assert.Equal(corner.Picture == default ? 0.2f : 2.6f, away, 0.01f);
        }
    });

    [Fact]
    public void Ground_under_other_ground_is_left_out_until_it_comes_to_light() => OwnThread.Run(() =>
    {
        MakeCamera();
        var color = new Color(1, 0, 0);
        Make<Disc>(default, true, disc => (disc.radius, disc.color) = (20, color));
        var whole = Area();
        // A circle of radius 20 has an area of 1257; one made of triangles has slightly less.
        Assert.InRange(whole, 1200, 1280);

        var upper = Make<Disc>(new Vector3(4, 0, 0), true, disc => disc.radius = 12);
        // The upper disc lies wholly inside the lower one and covers 452. No more than that may
        // go, or a gap would show, while a little may remain hidden at its rim.
        Assert.InRange(whole - Area(), 380, 452);

        // What is slightly transparent hides nothing, so the ground below has to come back in
        // full.
        upper.color = Color.White.WithAlpha(0.9f);
        Assert.Equal(whole, Area(), 1f);
        upper.color = Color.White;
        Assert.InRange(whole - Area(), 380, 452);
        upper.Object.Destroy();
        Assert.Equal(whole, Area(), 1f);

        float Area()
        {
            var area = 0f;
            foreach (var call in Look().Grounds)
                for (var i = call.FirstIndex; i < call.FirstIndex + call.IndexCount; i += 3)
                {
                    var (a, b, c) = (Corner(i), Corner(i + 1), Corner(i + 2));
                    // Counts the triangles of the lower disc alone, told by their colour, each as
                    // half the length of the cross product.
                    if (a.Color == color.Packed) area += Vector3.Cross(b.Position - a.Position, c.Position - a.Position).Length() / 2;
                    Vertex Corner(int number) => call.Mesh.Vertices[call.Mesh.Indices[number]];
                }

            return area;
        }
    });

    [Fact]
    public void Ground_that_is_put_into_the_picture_is_soon_seen_there() => OwnThread.Run(() =>
    {
        MakeCamera();
        var disc = Make<Disc>(new Vector3(500, 0, 0), true);
        Assert.Empty(Look().Grounds);

        disc.Transform.Position = default;
        // Still ground needn't follow a move in the same update; eight looks are the delay that is
        // allowed.
        for (var i = 0; i < 8; i++) Look();
        Assert.Single(Look().Grounds);
    });

    /// <summary>Shapes that move are painted whole, one over the other.</summary>
    [Fact]
    public void Still_ground_looks_as_if_all_of_it_were_painted() => OwnThread.Run(() =>
    {
        MakeCamera(200);
        // Marks a sample too close to an edge to be compared. It can't be mistaken for a shape, as
        // their packed colours have full alpha in the highest byte, nor for 0, which means no
        // ground.
        const uint OnEdge = 1;
        for (var seed = 0; seed < 6; seed++)
        {
            // The same seed gives the same shapes and the same sample points, so the two lists can
            // be compared entry by entry.
            var (still, moving) = (ColorsAt(seed, true), ColorsAt(seed, false));
            // Guards against a test that passes because the samples hit hardly anything.
            Assert.True(moving.Distinct().Count() > 8);
            for (var i = 0; i < moving.Count; i++) Assert.True(still[i] == moving[i] || still[i] == OnEdge || moving[i] == OnEdge, $"Point {i} of {seed}");
        }

        static List<uint> ColorsAt(int seed, bool still)
        {
            // Shapes and sample points draw from this one generator in turn. Any further call to
            // it must happen alike for still and moving shapes, or the two runs no longer match.
            var random = new Random(seed);
            var shapes = new List<FlatShape>();
            for (var i = 0; i < 40; i++)
            {
                var at = new Vector3(Any(-40, 40), 0, Any(-40, 40));
                shapes.Add((i % 4) switch
                {
                    0 => Make<Disc>(at, still, disc => disc.radius = Any(2, 20)),
                    1 => Make<Shapes.Path>(at, still, path => (path.width, path.points) = (Any(2, 9), [.. Enumerable.Range(0, 4).Select(_ => new Vector3(Any(-30, 30), 0, Any(-30, 30)))])),
                    2 => Make<Ring>(at, still, ring => (ring.radius, ring.width) = (Any(4, 20), Any(1, 4))),
                    _ => Make<Patch>(at, still, patch => (patch.size, patch.seed) = (new Vector2(Any(4, 50), Any(4, 50)), i)),
                });
                // The colour tells the shapes apart: each has its own share of red.
                shapes[i].color = new Color(i / 40f, 0, 0);
            }

            var calls = Look().Grounds;
            var colors = new List<uint>();
            for (var i = 0; i < 80; i++)
            {
                var at = new Vector2(Any(-50, 50), Any(-50, 50));
                var color = ColorAt(calls, at);
                // Cut and whole shapes may differ a little along their edges, so a sample counts
                // only if four points 0.05 to its sides show the same colour.
                var isSame = ColorAt(calls, at + new Vector2(0.05f, 0.05f)) == color && ColorAt(calls, at + new Vector2(-0.05f, 0.05f)) == color
                    && ColorAt(calls, at + new Vector2(0.05f, -0.05f)) == color && ColorAt(calls, at + new Vector2(-0.05f, -0.05f)) == color;
                colors.Add(isSame ? color : OnEdge);
            }

            foreach (var shape in shapes) shape.Object.Destroy();
            return colors;

            float Any(float from, float to) => from + (to - from) * random.NextSingle();
        }

        // Of the last triangle there. Edges don't count: they let through what is below.
        static uint ColorAt(List<GroundCall> calls, Vector2 at)
        {
            var color = 0u;
            foreach (var call in calls)
                for (var i = call.FirstIndex; i < call.FirstIndex + call.IndexCount; i += 3)
                {
                    var (a, b, c) = (Corner(i), Corner(i + 1), Corner(i + 2));
                    var (ab, bc, ca) = (Side(a, b), Side(b, c), Side(c, a));
                    // A point is inside if it lies on the same side of all three edges, whichever
                    // way the triangle is wound. Later triangles overwrite the colour, just as
                    // they are painted over earlier ones. A Picture other than zero marks the soft
                    // rim.
                    if (a.Picture + b.Picture + c.Picture == default && (ab > 0 && bc > 0 && ca > 0 || ab < 0 && bc < 0 && ca < 0)) color = a.Color;
                    Vertex Corner(int number) => call.Mesh.Vertices[call.Mesh.Indices[number]];
                }

            return color;

            // The sign tells on which side of the line through both corners the point lies; on the
            // line itself it is 0, and the point counts for neither triangle.
            float Side(in Vertex from, in Vertex to) =>
                (to.Position.X - from.Position.X) * (at.Y - from.Position.Z) - (to.Position.Z - from.Position.Z) * (at.X - from.Position.X);
        }
    });

    [Fact]
    public void Only_what_a_camera_shows_is_drawn() => OwnThread.Run(() =>
    {
        var camera = MakeCamera();
        Make<Ball>(default, false).Object.Layer = "Secret";
        Make<Ball>(new Vector3(500, 0, 0), false);
        var glass = Make<Ball>(default, false, ball => ball.color = Color.White.WithAlpha(0.5f));
        var list = Look();
        // With no layers named, the camera shows the ball of layer Secret as well. It is the one
        // solid here, since the ball at 500 is out of the picture.
        Assert.Equal((1, 1), (Assert.Single(list.Solids).Count, Assert.Single(list.Glasses).Count));

        camera.layers = ["Secret"];
        glass.Enabled = false;
        Assert.Empty(Look().Glasses);
        Assert.Single(Look().Solids);
    });

    [Fact]
    public void What_grows_out_of_a_ball_leaves_it_in_its_light_and_colour() => OwnThread.Run(() =>
    {
        MakeCamera();
        var (red, orange) = (new Color(1, 0, 0), new Color(1, 0.2f, 0));
        // Inactive until hand and body are both set up, so the body first wakes with 'grows'
        // filled.
        var body = new SceneObject { Active = false };
        var hands = new SceneObject("Hands", body.Transform);
        // Placed 2 from the middle of a ball of radius 2, so half of the hand is inside the body.
        new SceneObject("Hand", hands.Transform) { Transform = { LocalPosition = new Vector3(2, 0, 0) } }.Add<Ball>(hand => hand.color = orange);
        body.Add<Ball>(ball => (ball.radius, ball.color, ball.grows) = (2, red, [hands.Transform]));
        body.Active = true;

        var drawn = Look().Solids;
        Assert.Equal(2, drawn.Count);
        var hand = drawn[1].Mesh;
        Assert.True(hand.TriangleCount < drawn[0].Mesh.TriangleCount); // what is inside is left out
        foreach (var corner in hand.UsedVertices)
        {
            // How far the corner is above the surface of the body. Below 0 it must look like the
            // body and beyond 0.6 like the hand; the transition between isn't checked.
            var height = corner.Position.Length() - 2;
            if (height < 0) Assert.Equal(red.Packed, corner.Color);
            // 0.95 allows the normal to lean by about 18 degrees from that of the body.
            if (height < 0) Assert.True(Vector3.Dot(corner.Normal, Vector3.Normalize(corner.Position)) > 0.95f, $"{corner.Position}: {corner.Normal}");
            if (height > 0.6f) Assert.Equal(orange.Packed, corner.Color);
            if (height > 0.6f) Assert.True(Vector3.Dot(corner.Normal, Vector3.Normalize(corner.Position - new Vector3(2, 0, 0))) > 0.95f, $"{corner.Position}: {corner.Normal}");
        }
    });

    [Fact]
    public void A_flash_is_for_one_renderer_unless_its_material_is_shared() => OwnThread.Run(() =>
    {
        MakeCamera();
        var (one, other) = (Make<Ball>(default, false), Make<Ball>(Vector3.UnitX, false));
        Assert.True(one.SharedMaterial.Has("_Emission"));
        // Going through Material affects this ball alone, although both began with the same look
        // and are drawn in one call.
        one.Material.Set("_Emission", new Color(1, 0, 0, 0));
        Assert.Equal([0xffu, 0u], Look().Solids[0].Instances.ToArray().Select(instance => instance.Glow));

        // From here on both use the material that was just changed, so the glow is expected on
        // both.
        other.SharedMaterial = one.SharedMaterial;
        Assert.Equal([0xffu, 0xffu], Look().Solids[0].Instances.ToArray().Select(instance => instance.Glow));
    });

    [Fact]
    public void Particles_fly_fall_and_end() => OwnThread.Run(() =>
    {
        MakeCamera();
        var fountain = Make<Particles>(default, false, one => (one.burst, one.rate, one.seconds, one.life) = (10, 20, 1, new Vector2(0.5f, 0.5f)));
        Assert.Equal(10, fountain.Count);
        Frame.Turn(0.2);
        // Ten from the burst and 0.2 seconds at 20 a second make 14; none has reached its life of
        // 0.5 seconds yet.
        Assert.Equal(14, fountain.Count);
        // Two triangles for each particle.
        Assert.Equal(28, Look().Overlays[0].TriangleCount);

        // Two more seconds: nothing new comes after the first second, and the last particle is
        // gone half a second later.
        for (var i = 0; i < 20; i++) Frame.Turn(0.1);
        Assert.Equal((0, false), (fountain.Count, fountain.IsPlaying));
        fountain.Emit(3);
        Assert.Equal(3, fountain.Count);
    });

    [Fact]
    public void A_full_sheet_of_pictures_begins_anew() => OwnThread.Run(() =>
    {
        MakeCamera();
        var label = Make<Label>(default, false, one => one.text = "0");
        var generation = WorldPictures.Generation;
        // Each new text takes up more of the sheet until it is full and Generation changes. The
        // range check below ends the loop if that never happens.
        for (var number = 0; WorldPictures.Generation == generation; number++)
        {
            Assert.InRange(number, 0, 5000);
            label.text = $"{number} coins and a long text";
            // One label is two triangles. As the loop's condition is tested afterwards, this also
            // covers the very look in which the sheet begins anew.
            Assert.Equal(2, Look().Overlays[0].TriangleCount);
        }
    });

    /// <summary>Copies of each mesh that is drawn, the merged ones first.</summary>
    static IEnumerable<int> Copies() => Look().Solids.Select(call => call.Count).Order();

    /// <summary>
    /// The update has to come first, because See reads what it has prepared. Needs a main camera,
    /// so a test calls MakeCamera before this.
    /// </summary>
    static DrawList Look()
    {
        RenderWorld.Current.Update();
        return RenderWorld.Current.See(Camera.Main!);
    }

    static Camera MakeCamera(float height = 0)
    {
        var camera = Make<Camera>(new Vector3(0, 30, -30), false, one => one.height = height);
        // Down and ahead at 45 degrees from (0, 30, -30), so the origin is in the middle of the
        // picture.
        camera.Transform.Forward = new Vector3(0, -1, 1);
        return camera;
    }

    /// <summary>
    /// Stillness and place are set before the script is added, so it starts out with them. What
    /// must be there from the beginning belongs into setUp; a value assigned to the returned script
    /// is a later change that the world has to notice.
    /// </summary>
    static T Make<T>(Vector3 at, bool still, Action<T>? setUp = null) where T : Script, new()
    {
        var one = new SceneObject { IsStill = still };
        one.Transform.Position = at;
        return one.Add(setUp);
    }
}
