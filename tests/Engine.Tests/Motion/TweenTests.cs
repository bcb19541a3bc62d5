/*
 * Turns frames of known length and compares what tweens have written with values worked out by
 * hand. Tween.To reads and writes a plain Thing through the delegates it is given, while the
 * extension methods on transforms move scene objects. A tween is set up by chained calls and
 * advances only when Frame.Turn runs. Sequences string tweens together, and the handle can be
 * awaited, stopped, completed or restarted.
 */
using System.Numerics;

namespace Grellix.Engine.Tests;

public class TweenTests
{
    /// <summary>
    /// No scene object, so a tween reaches it only through its getter and setter. The calls that
    /// work on everything of one target find it by the object itself.
    /// </summary>
    sealed class Thing
    {
        public float Value;
        public Color Color = Color.White;
    }

    // Frames of 0.25 s, linear, from 0 to 8 in a second.
    public static readonly TheoryData<string, float[]> Courses = new()
    {
        { "plain", [2, 4, 6, 8, 8, 8, 8, 8, 8] },
        { "delayed", [0, 0, 2, 4, 6, 8, 8, 8, 8] },
        { "restart twice", [2, 4, 6, 0, 2, 4, 6, 8, 8] },
        { "yoyo twice", [2, 4, 6, 8, 6, 4, 2, 0, 0] },
        { "yoyo without end", [2, 4, 6, 8, 6, 4, 2, 0, 2] },
        { "incremental twice", [2, 4, 6, 8, 10, 12, 14, 16, 16] },
        { "out quad", [3.5f, 6, 7.5f, 8, 8, 8, 8, 8, 8] },
        { "at half speed", [1, 2, 3, 4, 5, 6, 7, 8, 8] },
        { "at half speed, unscaled", [2, 4, 6, 8, 8, 8, 8, 8, 8] },
        { "completed after a frame", [2, 8, 8, 8, 8, 8, 8, 8, 8] },
        { "stopped after a frame", [2, 2, 2, 2, 2, 2, 2, 2, 2] },
        { "restarted after a frame", [2, 2, 4, 6, 8, 8, 8, 8, 8] },
        { "kept and restarted at the end", [2, 4, 6, 8, 2, 4, 6, 8, 8] },
    };

    [Theory]
    [MemberData(nameof(Courses))]
    public void A_tween_takes_its_course(string kind, float[] course) => OwnThread.Run(() =>
    {
        var thing = new Thing();
        var tween = Tween.To(thing, static one => one.Value, static (one, value) => one.Value = value, 8, 1).With(Curves.Linear);
        switch (kind)
        {
            case "delayed": tween.After(0.5f); break;
            // The end of a pass is also the beginning of the next: the fourth frame shows 0
            // instead of 8. Only the last pass stops on the goal.
            case "restart twice": tween.Loop(2); break;
            // Forth and back count as two passes, so the value ends at 0 where it began.
            case "yoyo twice": tween.Loop(2, LoopKind.Yoyo); break;
            case "yoyo without end": tween.Loop(kind: LoopKind.Yoyo); break;
            // The second pass sets out from the goal of the first and adds the same 8 again,
            // ending at 16.
            case "incremental twice": tween.Loop(2, LoopKind.Incremental); break;
            case "out quad": tween.With(Curves.OutQuad); break;
            case "at half speed": TimeScale.DeveloperFactor = 0.5f; break;
            case "at half speed, unscaled": TimeScale.DeveloperFactor = 0.5f; tween.Unscaled(); break;
            // Without Keep the tween would be given up at its end, and the Restart after the
            // fourth frame would have nothing to start.
            case "kept and restarted at the end": tween.Keep(); break;
        }

        var seen = new List<float>();
        for (var i = 0; i < course.Length; i++)
        {
            Frame.Turn(0.25);
            // The value is noted before the handle is used, so the effect of completing, stopping
            // or restarting shows from the next entry on.
            seen.Add(thing.Value);
            if (i == 0 && kind.StartsWith("completed")) tween.Complete();
            if (i == 0 && kind.StartsWith("stopped")) tween.Stop();
            if (i == 0 && kind.StartsWith("restarted") || i == 3 && kind.StartsWith("kept")) tween.Restart();
        }

        Assert.Equal(course, seen, static (one, other) => MathF.Abs(one - other) < 0.001f);
    });

    [Fact]
    public void A_sequence_plays_after_and_beside_and_backwards() => OwnThread.Run(() =>
    {
        var (one, other) = (new Thing(), new Thing());
        var calls = 0;
        // Join starts together with the tween appended before it. Forwards, one rises to 4 in the
        // first second, the pause lasts until 1.5 s, then the call comes and one falls back to 0
        // by 2 s. That fall needs its start value read when its turn comes, since one is still 0
        // while the chain is built.
        Tween.Sequence()
            .Append(To(one, 4, 1))
            .Join(To(other, 2, 0.5f))
            .Pause(0.5f)
            .Call(() => calls++)
            .Append(To(one, 0, 0.5f))
            .Loop(2, LoopKind.Yoyo);

        var seen = new List<(float, float, int)>();
        for (var i = 1; i <= 16; i++)
        {
            Frame.Turn(0.25);
            if (i % 2 == 0) seen.Add((one.Value, other.Value, calls));
        }

        // One entry for each half second. The second pass runs the whole backwards, and the call
        // is not made again on the way.
        Assert.Equal([(2, 2, 0), (4, 2, 0), (4, 2, 1), (0, 2, 1), (4, 2, 1), (4, 2, 1), (2, 2, 1), (0, 0, 1)], seen);

        static Tween To(Thing thing, float goal, float seconds) =>
            Tween.To(thing, static one => one.Value, static (one, value) => one.Value = value, goal, seconds).With(Curves.Linear);
    });

    [Fact]
    public void Who_awaits_a_tween_hears_whether_it_was_completed() => OwnThread.Run(() =>
    {
        var thing = new Thing();
        var heard = new List<bool>();
        var (first, second) = (Start(), Start());
        Hear(first).Forget();
        Hear(second).Forget();
        Frame.Turn(0.1);
        second.Stop();
        Frame.Turn(0.1);
        // Listed in the order in which the tweens ended: the second was stopped and gives false,
        // the first ran its 0.2 s and gives true.
        Assert.Equal([false, true], heard);

        // The handle of an old tween must not touch the one that took its place.
        var third = Start();
        first.Stop();
        second.Complete();
        // Both old handles are used up, and neither Stop nor Complete on them may reach the third
        // tween.
        Assert.True(third.IsRunning);
        Assert.False(first.IsRunning);

        Tween Start() => Tween.To(thing, static one => one.Value, static (one, value) => one.Value = value, 8, 0.2f);
        async Task Hear(Tween tween) => heard.Add(await tween);
    });

    [Fact]
    public void Tweens_end_with_their_object_and_are_found_from_above() => OwnThread.Run(() =>
    {
        var house = new SceneObject("House");
        var door = new SceneObject("Door", house.Transform);
        var other = new SceneObject("Tree");
        var completed = 0;
        door.Transform.TurnBy(new Vector3(0, 90, 0), 1).OnCompleted(() => completed++);
        other.Transform.ScaleTo(2, 1);

        Tween.CompleteAll(house);
        // The tween belongs to the door, and without andBelow only tweens of the house itself are
        // completed.
        Assert.Equal(0, completed);
        Tween.CompleteAll(house, andBelow: true);
        Assert.Equal(1, completed);
        Assert.Equal(90, Turns.ToDegrees(door.Transform.LocalRotation).Y, 0.01f);

        // Loop without a count goes on without end, so these two can only leave the loop because
        // their object is destroyed.
        door.Transform.MoveTo(Vector3.One, 1).Loop();
        Tween.Sequence().Append(door.Transform.ScaleTo(2, 1)).Loop();
        house.Destroy();
        Frame.Turn(0.1);
        // Destroying the house takes the door with it, and the sequence goes too, although its
        // target is only known through the tween inside. What is left is the tree, 0.1 s into its
        // second.
        Assert.Equal(1, TweenLoop.Current.Count);
    });

    [Fact]
    public void Things_come_to_rest_where_they_shall() => OwnThread.Run(() =>
    {
        var things = Enumerable.Range(0, 4).Select(i => new SceneObject($"{i}").Transform).ToArray();
        var (goal, highest, widest) = (new Vector3(4, 0, 8), 0f, 0f);
        things[0].JumpTo(goal, 5, 2, 1);
        things[1].MoveAlong(1, new Vector3(0, 3, 0), goal);
        things[2].PunchScale(new Vector3(0.5f), 1);
        // 450 degrees is more than a full turn, which a blend between two rotations would lose by
        // taking the short way.
        things[3].TurnBy(new Vector3(0, 450, 0), 1).With(Curves.Linear);
        for (var i = 0; i < 60; i++)
        {
            Frame.Turn(1 / 60.0);
            highest = MathF.Max(highest, things[0].Position.Y);
            widest = MathF.Max(widest, things[2].LocalScale.X);
            // After 30 of 60 frames the turn is at 225 degrees, which reads as -135.
            if (i == 29) Assert.Equal(225 - 360, Turns.ToDegrees(things[3].Rotation).Y, 0.5f);
        }

        // Compared without tolerance: the ends must be met exactly, and a punch must leave no
        // trace of itself.
        Assert.Equal((goal, goal, Vector3.One), (things[0].Position, things[1].Position, things[2].LocalScale));
        Assert.Equal(90, Turns.ToDegrees(things[3].Rotation).Y, 0.01f);
        // Frames only sample the arc and the punch, so the highest value seen may fall a little
        // short of the full 5 and 1.5.
        Assert.InRange(highest, 4.8f, 5);
        Assert.InRange(widest, 1.4f, 1.5f);
    });

    [Fact]
    public void Colours_and_several_properties_of_one_thing_move_together() => OwnThread.Run(() =>
    {
        var thing = new Thing();
        Tween.To(thing, static one => one.Color, static (one, value) => one.Color = value, new Color(0, 0, 1, 0), 0.5f).With(Curves.Linear);
        Tween.To(thing, static one => one.Value, static (one, value) => one.Value = value, 4, 0.5f).With(Curves.Linear);
        Frame.Turn(0.25);
        // Halfway from white to (0, 0, 1, 0). Blue is 1 at both ends and alpha fades along with
        // the rest.
        Assert.Equal((new Color(0.5f, 0.5f, 1, 0.5f), 2), (thing.Color, thing.Value));
        Assert.True(Tween.IsAnyRunning(thing));
        Tween.CompleteAll(thing);
        Assert.Equal((new Color(0, 0, 1, 0), 4, false), (thing.Color, thing.Value, Tween.IsAnyRunning(thing)));
    });

    [Fact]
    public void A_failing_tween_is_logged_and_stopped() => OwnThread.Run(() =>
    {
        using var errors = new LoggedErrors();
        var others = 0f;
        Tween.Number(0, 1, 1, _ => throw new InvalidOperationException("broken"));
        Tween.Number(0, 1, 1, value => others = value);
        Frame.Turn(0.1);
        // The second frame is what tells a stopped tween from one that throws again: there must
        // still be a single error.
        Frame.Turn(0.1);
        Assert.Single(errors.All);
        Assert.True(others > 0);
    });
}
