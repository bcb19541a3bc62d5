/*
 * Steers a figure through a small test field with keys, stick and direct calls, and checks where
 * the figure, the camera, the arrows and the ground data end up. Every test goes through Play,
 * which gives the app a location, enters the scene on a thread of its own and demands afterwards
 * that nothing was logged. The tests find the door, the figures and the camera by their names in
 * the scene, so renaming one there breaks them. Input and published events take effect in a later
 * frame, so a Turn or Wait must come before each look at the result.
 */
using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game.Tests;

/// <summary>Plays the test field, as a player would.</summary>
public class FieldTests
{
    [Fact]
    public void The_figure_walks_slides_and_passes_only_the_open_door() => Play(place =>
    {
        // He starts at Z = -20 and covers about 20 a second, so without the shut door he would be
        // far beyond 7.5 after three seconds.
        place.Hold(KeyCode.W);
        place.Wait(3);
        Assert.Equal(new Vector3(0, 0, 7.5f), place.PositionOf("Player"), Close);

        // Pushing at a slant against the wall must carry him along it: X grows while Z stays at
        // 7.5.
        place.Hold(KeyCode.W, KeyCode.D);
        place.Wait(1);
        Assert.Equal(new Vector3(19.33f, 0, 7.5f), place.PositionOf("Player"), Close);

        // With the door gone, A brings him back before the opening at X = 0 and W takes him
        // through it to 27.
        Scenes.Find("Door")!.Active = false;
        place.Hold(KeyCode.A);
        place.Wait(1);
        place.Hold(KeyCode.W);
        place.Wait(1);
        Assert.Equal(new Vector3(0, 0, 27), place.PositionOf("Player"), Close);
        // The place kept by the entity and the one of the object in the scene must agree.
        Assert.Equal(place.PositionOf("Player"), Scenes.Find("Player")!.Transform.Position, Close);
    });

    [Fact]
    public void The_camera_follows_and_shows_what_is_focused() => Play(place =>
    {
        var camera = Scenes.Find("Camera")!.Transform;
        place.Hold(KeyCode.D);
        place.Wait(1);
        Assert.Equal(place.PositionOf("Player") + new Vector3(0, 90, -70), camera.Position, Close);

        var focus = place.System<CameraFocusSystem>();
        var flyer = place.EntityOf("Flyer");
        // Three rounds of focusing and letting go show that the second and third work like the
        // first, and that the number of focus cameras doesn't grow with them.
        for (var round = 0; round < 3; round++)
        {
            focus.FocusOn(flyer);
            var before = camera.Position;
            place.Turn();
            // In the first frame the camera may move by 2 at most: it glides to its new target and
            // doesn't jump. After 2.1 seconds it must have arrived, at half the usual distance.
            Assert.InRange(Vector3.Distance(before, camera.Position), 0, 2);
            place.Wait(2.1);
            Assert.Equal(place.PositionOf("Flyer") + new Vector3(0, 45, -35), camera.Position, Close);

            focus.Unfocus(flyer);
            place.Wait(2.1);
            Assert.Equal(place.PositionOf("Player") + new Vector3(0, 90, -70), camera.Position, Close);
        }

        // One waits for its release, the other is used again and again.
        Assert.Equal(2, Scenes.GetAll<FocusCameraProvider>(inactive: true).Count);
    });

    [Fact]
    public void The_camera_sees_the_ground_around_the_player() => Play(place =>
    {
        place.Turn(2);
        var view = place.EntityOf("Camera").Get<MainCameraComponent>();
        Assert.InRange(view.boundsMin.Z, -70, -40);
        Assert.InRange(view.boundsMax.Z, 30, 90);
        Assert.InRange(view.boundsMax.X - view.boundsMin.X, 60, 110);
        // The seen area is measured on the ground, so its height is 0.
        Assert.Equal(0, view.boundsMax.Y, 0.01);
    });

    [Fact]
    public void The_same_seed_and_input_give_the_same_positions()
    {
        string[] names = ["Player", "Walker", "Flyer"];
        var runs = new List<Vector3[]>();
        for (var run = 0; run < 2; run++)
            Play(place =>
            {
                // Made anew within each run with the same seed, so both runs hold the same keys in
                // the same frames.
                var keys = new Random(5);
                KeyCode[] all = [KeyCode.W, KeyCode.A, KeyCode.S, KeyCode.D];
                place.Turn(10_000, frame =>
                {
                    if (frame % 40 == 0) place.Hold(all[keys.Next(4)], all[keys.Next(4)]);
                    // The door opens and shuts every 700 frames. It must be looked for among
                    // inactive objects too, or it couldn't be found to be switched on again.
                    if (frame % 700 == 0) Scenes.Find("Door", inactive: true)!.Active ^= true;
                });
                runs.Add([.. names.Select(place.PositionOf)]);
            });

        // Compared exactly and not with Close, since even a small difference would mean that
        // something outside seed and input has a say.
        Assert.Equal(runs[0], runs[1]);
        // Two runs in which the figure never left its start would be equal as well, so it must
        // have moved.
        Assert.NotEqual(runs[0][0], new Vector3(0, 0, -20));
    }

    [Fact]
    public void A_place_can_be_left_and_entered_again() => Play(place =>
    {
        var counts = new List<(int, int, int)>();
        for (var round = 0; round < 3; round++)
        {
            // The place is left while the camera is still focused on somebody, so that this is
            // cleared away too. Entities, agents and colliders must then have the same number
            // after every return.
            place.System<CameraFocusSystem>().FocusOn(place.EntityOf("Walker"));
            place.Wait(1);
            place.Enter("scenes/Field");
            place.Turn();
            counts.Add((place.World.EntityCount, place.World.Ground.Agents.Count, place.World.Physics.Colliders.Count));
        }

        Assert.Single(counts.Distinct());
    });

    [Fact]
    public void Whether_the_far_side_can_be_reached_is_answered_for_a_while() => Play(place =>
    {
        var asking = place.EntityOf("Player");
        // No marker means no answer, which Ask gives as null. The next question is answered with
        // true, and that marker then answers for any target until its second is over.
        Assert.Null(Ask(new Vector3(100, 0, 0)));
        Assert.Equal(true, Ask(new Vector3(0, 0, 30)));
        Assert.Equal(true, Ask(new Vector3(100, 0, 0))); // the former answer still holds
        place.Wait(1.1);
        Assert.False(asking.Has<NavigationReachableMarker>());

        bool? Ask(Vector3 to)
        {
            // The event is delivered in the next frame, so two frames pass before the marker is
            // read.
            place.World.PublishNextFrame(new NavigationReachableCheckRequestedEvent { checkEntity = asking, from = place.PositionOf("Player"), to = to, disposeTime = 1 });
            place.Turn(2);
            return asking.TryGet<NavigationReachableMarker>(out var answer) ? answer.isReachable : null;
        }
    });

    [Fact]
    public void Arrows_lead_to_the_nearest_place_until_one_is_there() => Play(place =>
    {
        foreach (var walker in new[] { "Walker", "Flyer" }) Scenes.Find(walker)!.Active = false;
        var arrows = place.System<PlayerNavAidSystem>();
        arrows.Show("behind", new Vector3(0, 0, 30), 30, false, null, 10);
        arrows.Show("far", new Vector3(-50, 0, -50), 30, false, null, 10);
        arrows.Show("far", new Vector3(0, 0, 0), 30, false, null, 10);
        place.Turn(2);
        var lines = Scenes.GetAll<Line>();
        // Three calls make two lines, so the second one with "far" starts no line of its own.
        Assert.Equal(2, lines.Count);
        Assert.Empty(lines[1].points);

        // Round the wall, at the height of the arrows, with free ends, and without points that a straight line doesn't need.
        var way = lines[0].points;
        Assert.All(way, point => Assert.Equal(2, point.Y, 0.01));
        // Straight ahead X would stay near 0. A point more than 40 to the side shows that the way
        // goes round the wall.
        Assert.InRange(way.Max(point => Math.Abs(point.X)), 40, 50);
        Assert.InRange(way.Count, 8, 50);
        Assert.True(Math.Abs(way[0].Z + 20) > 2.25f || Math.Abs(way[0].X) > 2.25f);
        Assert.InRange(Vector3.Distance(way[^1], new Vector3(0, 2, 30)), 2.25f, 8);

        var searches = place.World.Ground.Searches;
        // Nothing moves for a second, so the way mustn't be searched for again.
        place.Turn(60);
        Assert.Equal(searches, place.World.Ground.Searches);

        Scenes.Find("Door")!.Active = false;
        place.Turn(30); // the ground without it is worked out meanwhile
        // The variable still holds the line's own list, which is filled anew, so the shorter way
        // shows here without fetching the line again.
        Assert.True(way.Max(point => Math.Abs(point.X)) < 1);
        place.Hold(KeyCode.W);
        // The arrows vanish at 8, are still gone at 10.6 and come back about 2 farther on. The gap
        // between both limits keeps them from flickering when he stands at the edge.
        AssertShown(1.9, true); // from 50 away to 12
        AssertShown(0.2, false); // 8
        place.Hold(KeyCode.S);
        AssertShown(0.12, false); // 10.6: not yet
        AssertShown(0.1, true);

        arrows.Hide("behind");
        // Hiding the same name twice must change nothing more. The line that is left had no points
        // before, and now that the first is gone it has some.
        arrows.Hide("behind");
        place.Turn();
        Assert.NotEmpty(Assert.Single(Scenes.GetAll<Line>()).points);

        void AssertShown(double seconds, bool isShown)
        {
            place.Wait(seconds);
            Assert.Equal(isShown, way.Count > 0);
        }
    });

    [Fact]
    public void Input_is_blocked_and_the_stick_overrides_the_keys() => Play(place =>
    {
        var (block, stick) = (place.System<BlockInputSystem>(), place.System<JoystickInputSystem>());
        place.Hold(KeyCode.D);
        Assert.Equal(Vector3.UnitX, Input());
        stick.OnJoystickMove(new Vector2(-0.5f, 0.5f));
        Assert.Equal(new Vector3(-0.5f, 0, 0.5f), Input());
        // So slight a push of the stick counts as none, and the key that is still held has its say
        // again.
        stick.OnJoystickMove(new Vector2(0.05f, 0.05f));
        Assert.Equal(Vector3.UnitX, Input());

        block.BlockInput();
        // Blocking is a switch and not a count: after two calls a single release sets the input
        // free.
        block.BlockInput();
        Assert.Equal(default, Input());
        block.UnblockInput();
        Assert.Equal(Vector3.UnitX, Input());

        Vector3 Input()
        {
            // The component is filled while a frame runs, so one has to pass before it is read.
            place.Turn();
            return place.EntityOf("Player").Get<InputComponent>().input;
        }
    });

    static void Play(Action<PlayedPlace> test) => OwnThread.Run(() =>
    {
        using var log = new LogCapture();
        // The inner block ends the place before the log is checked, so messages logged while it is
        // torn down count as well.
        using (var place = new PlayedPlace("field", setUp: GiveName))
        {
            place.Enter("scenes/Field");
            test(place);
        }

        Assert.Empty(log.Messages);
    });

    static void GiveName(TestApp<GameData> app)
    {
        // The location needs both its definition and its saved record under the same key, and both
        // must exist before the scene is entered.
        app.Provide(new LookupCollection<LocationDef>([new LocationDef { key = "Main" }], static def => def.key));
        app.Write(static data => data.Locations.Lookup.GetOrCreate("Main", out _));
    }

    /// <summary>
    /// At about 20 a second he covers 0.33 in a frame, so this allows for about two frames more or
    /// less.
    /// </summary>
    static bool Close(Vector3 one, Vector3 other) => Vector3.Distance(one, other) < 0.7f;
}
