/*
 * Checks which view a camera brain shows and how it passes from one to the next. Make sets up a
 * view, Show advances the brain and returns its place, and Expect does the same while checking the
 * step. The checks build on each other, so their order matters.
 */
using System.Numerics;

namespace Grellix.Engine.Tests;

public class CameraTests
{
    [Fact]
    public void The_newest_view_is_shown_and_blends_never_jump() => OwnThread.Run(() =>
    {
        var brain = new SceneObject().Add<CameraBrain>();
        var goal = new SceneObject();
        var player = Make(0, goal);
        Assert.Equal(new Vector3(0, 90, -70), Show(brain, 0.1f));
        Assert.True(Vector3.Distance(Vector3.Normalize(new Vector3(0, -90, 70)), brain.Transform.Forward) < 1e-4f);

        // With nothing to follow, a view stays at its own place, here (100, 0, 0). The blend
        // begins at the old view, so the first step shows no movement yet.
        var focus = Make(100, null);
        var last = Show(brain, 0.1f);
        Assert.Equal(new Vector3(0, 90, -70), last);
        for (var i = 0; i < 10; i++) last = Expect(brain, last);
        Assert.InRange(last.X, 60, 99);

        // The way back starts in the middle of a blend and must not jump either.
        focus.Object.Active = false;
        for (var i = 0; i < 30; i++) last = Expect(brain, last);
        Assert.Equal(new Vector3(0, 90, -70), last);

        brain.DefaultBlend = new CameraBlend(CameraBlendKind.Cut, 1);
        focus.Object.Active = true;
        Assert.Equal(new Vector3(100, 0, 0), Show(brain, 0.1f));
        focus.Object.Destroy();
        goal.Transform.Position = new Vector3(5, 0, 0);
        Assert.Equal(new Vector3(5, 90, -70), Show(brain, 0.1f));

        player.shakeAmplitude = 2;
        var steps = Enumerable.Range(0, 100).Select(_ => Vector3.Distance(Show(brain, 1 / 60f), new Vector3(5, 90, -70))).ToList();
        // The shake has to be visible, but stay near the view.
        Assert.InRange(steps.Max(), 0.5f, 3);
    });

    static Vector3 Expect(CameraBrain brain, Vector3 last)
    {
        var next = Show(brain, 0.1f);
        Assert.InRange(Vector3.Distance(next, last), 0, 25);
        return next;
    }

    static Vector3 Show(CameraBrain brain, float seconds)
    {
        brain.Update(seconds);
        return brain.Transform.Position;
    }

    static VirtualCamera Make(float x, SceneObject? follow)
    {
        var one = new SceneObject();
        one.Transform.Position = new Vector3(x, 0, 0);
        var camera = one.Add<VirtualCamera>();
        (camera.follow, camera.lookAt, camera.followOffset) = (follow?.Transform, follow?.Transform, new Vector3(0, 90, -70));
        return camera;
    }
}
