/*
 * Checks the life of scene objects and their scripts, how they are found, and the arithmetic of
 * their transforms. The life tests attach Diary, which writes every callback as "object:event"
 * into one list, and then compare the whole text, so both a missing and an additional callback
 * fail. Time passes only through Frame.Turn, whose argument is the length of the frame in seconds.
 * The transform tests compare through Near, which allows for rounding.
 */
using System.Numerics;

namespace Grellix.Engine.Tests;

public class SceneObjectTests
{
    /// <summary>Writes down what happens to it.</summary>
    sealed class Diary : Script
    {
        /// <summary>
        /// Kept per thread, so tests on different threads don't mix their lines. An initializer on
        /// a thread-static field would run for one thread only, which is why the list starts as
        /// null and Write creates it.
        /// </summary>
        [ThreadStatic] public static List<string>? Lines;

        public static string Text => string.Join(" ", Lines ?? []);

        protected override void OnCreated() => Write("created");
        protected override void OnEnabled() => Write("enabled");
        protected override void OnStarted() => Write("started");
        protected override void OnFrame() => Write("frame");
        protected override void OnDisabled() => Write("disabled");
        protected override void OnDestroyed() => Write("destroyed");
        protected override void OnPaused(bool paused) => Write(paused ? "paused" : "resumed");
        protected override void OnQuitting() => Write("quitting");

        /// <summary>
        /// The name is read when the event happens, so the line shows what the object was called at
        /// that moment.
        /// </summary>
        void Write(string what) => (Lines ??= []).Add($"{Object.Name}:{what}");
    }

    sealed class Broken : Script
    {
        protected override void OnFrame() => throw new InvalidOperationException("no lamp oil");
    }

    [Fact]
    public void Scripts_live_in_the_promised_order() => OwnThread.Run(() =>
    {
        var lamp = new SceneObject("a");
        var diary = lamp.Add<Diary>();
        var light = new SceneObject("b", lamp.Transform);
        // Hidden before the script is added, so the diary of "b" has no "created" until the object
        // is shown further down.
        light.Active = false;
        light.Add<Diary>();
        Assert.Equal("a:created a:enabled", Diary.Text);

        Frame.Turn(0.1);
        light.Active = true;
        diary.Enabled = false;
        Frame.Turn(0.1);
        Scenes.Pause(true);
        lamp.Active = false;
        lamp.Destroy();
        lamp.Destroy();
        // The second frame gives "a" nothing, as its script is disabled, yet the pause still
        // reaches it. Hiding the lamp disables "b" alone, because "a" was disabled before. On
        // destruction the child goes before its parent, and the second Destroy adds no line.
        Assert.Equal("a:created a:enabled a:started a:frame b:created b:enabled a:disabled b:started b:frame "
            + "a:paused b:paused b:disabled b:destroyed a:destroyed", Diary.Text);
    });

    [Fact]
    public void What_is_made_after_the_scripts_still_starts_before_it_is_drawn() => OwnThread.Run(() =>
    {
        using var once = new LifetimeController();
        Frame.On(FrameStep.Systems, once.Lifetime, () =>
        {
            // Ends its own registration on the first call, so the object is made in the first
            // frame and not again in the second.
            once.End();
            new SceneObject("a").Add<Diary>();
        });
        // Lines exists by now, because the script made in the Systems step has already written to
        // it when Draw runs.
        Frame.On(FrameStep.Draw, Lifetime.Eternal, () => Diary.Lines!.Add("drawn"));
        Frame.Turn(0.1);
        Frame.Turn(0.1);
        // In the frame that makes it the script is started but gets no "frame"; that comes with
        // the second turn, before the drawing.
        Assert.Equal("a:created a:enabled a:started drawn a:frame drawn", Diary.Text);
    });

    [Fact]
    public void A_script_that_throws_is_named_and_the_others_go_on() => OwnThread.Run(() =>
    {
        using var errors = new LoggedErrors();
        var lamp = new SceneObject("lamp", new SceneObject("house").Transform);
        lamp.Add<Broken>();
        lamp.Add<Diary>();
        Frame.Turn(0.1);
        // The error has to carry the path from the root, as "lamp" alone would not tell which
        // object failed.
        Assert.Contains("house/lamp", Assert.Single(errors.All));
        Assert.EndsWith("lamp:frame", Diary.Text);
    });

    [Fact]
    public void Tokens_and_lifetimes_end_with_the_script() => OwnThread.Run(() =>
    {
        var lamp = new SceneObject();
        var script = lamp.Add<Diary>();
        // The tokens are taken before the change, because WhileEnabled gives a different token
        // after the script is enabled again. While the script is disabled, asking anew still
        // yields a cancelled one.
        var (enabled, alive, object_) = (script.WhileEnabled, script.WhileAlive, lamp.Lifetime);
        script.Enabled = false;
        Assert.True(enabled.IsCancellationRequested);
        Assert.True(script.WhileEnabled.IsCancellationRequested);
        Assert.False(alive.IsCancellationRequested);

        script.Enabled = true;
        Assert.False(script.WhileEnabled.IsCancellationRequested);
        lamp.Destroy();
        Assert.True(alive.IsCancellationRequested && object_.IsEnded && script.WhileEnabled.IsCancellationRequested);
    });

    [Fact]
    public void Objects_are_destroyed_after_scaled_seconds() => OwnThread.Run(() =>
    {
        var lamp = new SceneObject("lamp");
        // 0.3 seconds lie between the two turns: after 0.2 the lamp is alive, after 0.4 it is
        // gone.
        lamp.Destroy(0.3f);
        Frame.Turn(0.2);
        Assert.True(lamp.IsAlive);
        Frame.Turn(0.2);
        Assert.False(lamp.IsAlive);
        Assert.Null(Scenes.Find("lamp"));
    });

    [Fact]
    public void Objects_are_found_by_name_path_tag_and_script() => OwnThread.Run(() =>
    {
        var house = new SceneObject("house");
        var left = new SceneObject("left", house.Transform);
        var right = new SceneObject("right", house.Transform);
        new SceneObject("lamp", left.Transform);
        // Two objects are called "lamp", so the name alone is ambiguous: house.Find takes the one
        // below "left", the earlier child, and the path "right/lamp" is needed for the other.
        var lamp = new SceneObject("lamp", right.Transform) { Tag = "light" };
        var diary = lamp.Add<Diary>();

        Assert.Same(lamp, Scenes.Find("right/lamp"));
        Assert.Same(left.Transform.Children[0].Object, house.Find("lamp"));
        Assert.Same(lamp, Scenes.FindTagged("light"));
        Assert.Same(diary, house.GetBelow<Diary>());
        Assert.Same(diary, Scenes.Get<Diary>());
        // Get looks at the object itself, whereas GetBelow above found the same script two levels
        // down.
        Assert.Null(house.Get<Diary>());

        // Hiding the parent is enough to take the lamp and its script out of the ordinary
        // searches, though the lamp's own switch was not touched.
        right.Active = false;
        Assert.Null(Scenes.Find("right/lamp"));
        Assert.Same(lamp, Scenes.Find("right/lamp", inactive: true));
        Assert.Empty(Scenes.GetAll<Diary>());
        Assert.Single(Scenes.GetAll<Diary>(inactive: true));
        Assert.Same(diary, lamp.GetAbove<Diary>());
    });

    [Fact]
    public void Siblings_keep_their_order() => OwnThread.Run(() =>
    {
        var house = new SceneObject("house").Transform;
        var (a, b, c) = (new SceneObject("a", house).Transform, new SceneObject("b", house).Transform, new SceneObject("c", house).Transform);
        // From a b c this makes c a b, and the next line c b a.
        c.SetAsFirst();
        a.SetAsLast();
        Assert.Equal([c, b, a], [house.Children[0], house.Children[1], house.Children[2]]);
        // "a" is a child of the house, so this would close a circle in which no object is the
        // root.
        Assert.Throws<InvalidOperationException>(() => house.Parent = a);
    });

    [Fact]
    public void Transforms_work_out_the_world() => OwnThread.Run(() =>
    {
        var house = new SceneObject("house").Transform;
        var lamp = new SceneObject("lamp", house).Transform;
        lamp.LocalPosition = new Vector3(0, 0, 2);
        house.LocalPosition = new Vector3(10, 0, 0);
        house.LocalScale = new Vector3(2);
        house.LocalRotation = Turns.ToRotation(new Vector3(0, 90, 0));
        // Worked from the inside out: (0, 0, 2) scaled by 2 is (0, 0, 4), turned by 90 degrees it
        // is (4, 0, 0), and moved by 10 it is (14, 0, 0).
        Near(new Vector3(14, 0, 0), lamp.Position); // clockwise from above: forward becomes right
        Near(Vector3.UnitX, lamp.Forward);
        Near(new Vector3(0, 0, 2), house.ToLocal(lamp.Position));

        var version = lamp.Version;
        house.Position += Vector3.UnitY;
        // The lamp itself was not touched; its version has to change with its parent's, or whoever
        // compares versions would keep an outdated place.
        Assert.NotEqual(version, lamp.Version);

        // Setting Parent keeps the place in the world, so the local values take over what the
        // house contributed: its scale of 2 and its step up by 1.
        lamp.Parent = null;
        Near(new Vector3(14, 1, 0), lamp.LocalPosition);
        Near(new Vector3(2), lamp.LocalScale);
        // Without keepPlace the local numbers stay and the lamp jumps. The next line then puts it
        // on the house's own position, which is zero in local terms.
        lamp.SetParent(house, keepPlace: false);
        lamp.Position = new Vector3(10, 1, 0);
        Near(Vector3.Zero, lamp.LocalPosition);

        lamp.Forward = new Vector3(0, -1, 1);
        Near(Vector3.Normalize(new Vector3(0, -1, 1)), lamp.Forward);
        // A direction without length can't be turned towards, so the former one has to remain.
        lamp.Forward = Vector3.Zero;
        Near(Vector3.Normalize(new Vector3(0, -1, 1)), lamp.Forward);
    });

    [Fact]
    public void Something_scaled_to_nothing_stays_a_number() => OwnThread.Run(() =>
    {
        var house = new SceneObject().Transform;
        var lamp = new SceneObject("", house).Transform;
        // With a scale of zero the way from world to local would divide by zero; both setting the
        // position and leaving the parent go that way.
        house.LocalScale = Vector3.Zero;
        lamp.Position = new Vector3(1, 2, 3);
        lamp.Parent = null;
        Assert.True(float.IsFinite(lamp.Position.LengthSquared()) && float.IsFinite(lamp.LocalScale.LengthSquared()));
    });

    /// <summary>
    /// At x = 90 the turns about the other two axes fall together and can't be told apart, so that
    /// row has z = 0 and expects the whole turn in y.
    /// </summary>
    [Theory]
    [InlineData(20, 100, -30)]
    [InlineData(90, 40, 0)]
    [InlineData(-35, -170, 80)]
    public void Turns_are_read_back(float x, float y, float z) =>
        Near(new Vector3(x, y, z), Turns.ToDegrees(Turns.ToRotation(new Vector3(x, y, z))), 0.05f);

    static void Near(Vector3 expected, Vector3 actual, float by = 0.0001f) =>
        Assert.True(Vector3.Distance(expected, actual) < by, $"{actual} instead of {expected}");
}
