/*
 * Feeds a single GrellixLeg with small time steps and checks where its foot, its size and its
 * bones end up. xUnit makes a new object of this class for each case, so body, root and config
 * start anew and a test may change them at will. The usual path is to build the leg from config,
 * let time go by with Pass, move or turn the body, let time go by again and compare Foot before
 * and after. Two ways of use are covered: legs that step by themselves (autoStep) and legs that
 * only reach for a target handed to Pass.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>A leg of nine bones at a body that looks ahead. It takes a fifth of a second to draw in or to grow out.</summary>
public class LegTests
{
    readonly SceneObject body = new("Body"), root = new("Leg");
    GrellixLegComponent config;

    /// <summary>
    /// The percentages i / 8 run from 0 for the first bone to 1 for the ninth, so the last one lies
    /// at the foot. Tests lean on the numbers here: at a speed of 5 a pass of 0.25 s is enough to
    /// reach size 1, and 4 is the distance that body positions are chosen around.
    /// </summary>
    public LegTests() => config = new GrellixLegComponent
    {
        origin = body.Transform,
        legsOrigin = body.Transform,
        rootTransform = root.Transform,
        bones = [.. Enumerable.Range(0, 9).Select(_ => new SceneObject("Bone", root.Transform).Transform)],
        bonesPercentage = [.. Enumerable.Range(0, 9).Select(static i => i / 8f)],
        originOffset = new Vector3(0, 3, 0),
        autoStep = true,
        maxDistanceToBreak = 4,
        legCollapseSpeed = 5,
        legExpandSpeed = 5,
    };

    [Fact]
    public void It_sways_as_smoothly_after_a_month()
    {
        const double Month = 30 * 24 * 60 * 60, Step = 1 / 60.0;
        // After a month the time is about 2.6 million seconds, where neighbouring floats lie 0.25
        // apart, far more than a frame of 1/60 s. Hence the time is a double here, and each frame
        // must advance the phase by 5 / 60, about 0.083.
        var steps = Enumerable.Range(0, 100).Select(static frame => GrellixLeg.SwayPhase(Month + (frame + 1) * Step, 5) - GrellixLeg.SwayPhase(Month + frame * Step, 5));
        Assert.All(steps, static step => Assert.Equal(5 / 60f, step, 0.001f));
    }

    [Fact]
    public void It_steps_when_its_foot_is_left_behind() => OwnThread.Run(() =>
    {
        var leg = new GrellixLeg(config, new GrellixLegGroup());
        Pass(leg, 0.25f);
        Assert.Equal(1, leg.Size);
        var foot = leg.Foot;
        Assert.True(foot.Length() <= 4 && foot.Y == 0);
        Assert.True(Vector3.Distance(config.bones[^1].Position, foot) < 0.01f);

        // The sum is foot + (0, 0, 3.9), just within the 4 that the leg may stretch. One unit more
        // makes 4.9, and it has to step.
        body.Transform.Position = new Vector3(0, 0, foot.Z + 3.9f) + foot with { Z = 0 };
        Pass(leg, 1);
        Assert.Equal(foot, leg.Foot);
        body.Transform.Position += Vector3.UnitZ;
        Pass(leg, 1);
        Assert.NotEqual(foot, leg.Foot);
        Assert.True(Vector3.Distance(body.Transform.Position, leg.Foot) <= 4.01f);

        foot = leg.Foot;
        // The foot is now 4.7 ahead, more than 4, and is still kept: ahead the leg reaches further
        // than behind. At 5.7 it lets go too.
        body.Transform.Position = new Vector3(0, 0, foot.Z - 4.7f) + foot with { Z = 0 }; // ahead of it, and the body stands
        Pass(leg, 1);
        Assert.Equal(foot, leg.Foot);
        body.Transform.Position -= Vector3.UnitZ;
        Pass(leg, 1);
        Assert.NotEqual(foot, leg.Foot);
    });

    /// <summary>Where frames come slowly, all others are on their way whenever it looks.</summary>
    [Fact]
    public void It_waits_for_others_but_not_long() => OwnThread.Run(() =>
    {
        var (leg, _) = BeginWhileOthersStep();
        var foot = leg.Foot;
        // 4.5 is too far behind, so the leg wants to step at once, but Stepping is 4. The test
        // doesn't lower that number, so the step within the next second comes from the end of the
        // wait.
        body.Transform.Position = foot + Vector3.UnitZ * 4.5f;
        Pass(leg, 0.2f);
        Assert.Equal(foot, leg.Foot);
        Pass(leg, 1);
        Assert.NotEqual(foot, leg.Foot);
    });

    [Fact]
    public void It_steps_after_its_wait_also_if_the_body_has_turned() => OwnThread.Run(() =>
    {
        var (leg, group) = BeginWhileOthersStep();
        var foot = leg.Foot;
        body.Transform.Position = foot + Vector3.UnitZ * 4.4f;
        Pass(leg, 0.1f);
        Assert.Equal(foot, leg.Foot);
        // Half a turn puts the foot 4.4 ahead of the body instead of behind it, a distance at
        // which a leg would otherwise stay. It must step all the same, because its wish to do so
        // dates from before the turn.
        body.Transform.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.PI);
        group.Stepping = 0;
        Pass(leg, 1);
        Assert.NotEqual(foot, leg.Foot);
    });

    (GrellixLeg Leg, GrellixLegGroup Group) BeginWhileOthersStep()
    {
        // The leg finds its first foothold before Stepping is raised, or it would have to wait for
        // that one as well.
        var group = new GrellixLegGroup();
        var leg = new GrellixLeg(config, group);
        Pass(leg, 0.25f);
        group.Stepping = 4;
        return (leg, group);
    }

    /// <summary>Small ones run fastest for their size.</summary>
    [Theory]
    [InlineData(22, 1)]
    [InlineData(50, 0.4f)]
    [InlineData(90, 0.4f)]
    public void It_is_no_longer_at_a_fast_run(float speed, float scale) => OwnThread.Run(() =>
    {
        body.Transform.LocalScale = new Vector3(scale);
        config.stepExtrapolationPower = 0.34f;
        config.extrapolationBody = new NavAgent { Velocity = new Vector3(0, 0, speed) };
        var leg = new GrellixLeg(config, new GrellixLegGroup());
        var steps = 0;
        for (var frame = 0; frame < 300; frame++)
        {
            var foot = leg.Foot;
            Pass(leg, 0.01f);
            // The foot takes a new place within one update, so a leap of more than 4 * scale
            // counts as a step. At speed 90 and scale 0.4 that is 1.6, while the body goes only
            // 0.9 per update.
            if (leg.Foot.Z - foot.Z > 4 * scale) steps++;
            Assert.InRange(Vector3.Distance(leg.Foot, body.Transform.Position) / scale, 0, 5.01f);
            // The body moves after the check, so that the distance is taken from the place which
            // the leg knew in its last update.
            body.Transform.Position += new Vector3(0, 0, speed * 0.01f);
        }

        Assert.InRange(steps, 3, 10);
    });

    [Fact]
    public void It_draws_in_before_it_reaches_and_follows_what_it_holds() => OwnThread.Run(() =>
    {
        (config.autoStep, config.maxDistanceToBreak) = (false, 1000);
        var leg = new GrellixLeg(config, new GrellixLegGroup());
        Pass(leg, 1);
        Assert.Equal(0, leg.Size); // nothing to reach for

        var prey = new Vector3(5, 0, 5);
        Pass(leg, 0.25f, prey);
        Assert.Equal((1, prey), (leg.Size, leg.Foot));
        prey += Vector3.UnitX;
        Pass(leg, 0.02f, prey);
        Assert.Equal(prey, leg.Foot);

        // Without a target it shrinks by 0.1 * 5 = 0.5, and the foot stays where the prey was last
        // until the leg is gone.
        Pass(leg, 0.1f);
        Assert.Equal(0.5f, leg.Size, 0.01f);
        Assert.Equal(prey, leg.Foot);
        Pass(leg, 1);
        Assert.Equal(0, leg.Size);

        // Collapsing a leg that is already at size 0 must not linger: with a new target it grows
        // at once.
        leg.Collapse();
        Pass(leg, 0.02f, prey);
        Assert.False(leg.IsShrinking);
    });

    /// <summary>Mouth and eyes are above it, and in the middle.</summary>
    [Theory]
    [InlineData(7)]
    [InlineData(25)]
    public void What_it_holds_ahead_it_holds_from_beside_the_chin(float distance) => OwnThread.Run(() =>
    {
        (config.autoStep, config.besideFace, config.handle1, config.handle2) = (false, new Vector3(3, -0.5f, 1.6f), new Vector3(0, 1.5f, 0), new Vector3(0, 4.5f, 0));
        var leg = new GrellixLeg(config, new GrellixLegGroup());
        var prey = new Vector3(1, 0, distance);
        Pass(leg, 1, prey);
        AssertBegins(1);

        // Ahead is now about (0.48, 0, 0.88) and right about (0.88, 0, -0.48). For the prey at (1,
        // 0, 7) that gives 0.88 - 3.36, which is negative, so it lies on the left.
        body.Transform.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, 0.5f); // now it is on the other side
        Pass(leg, 1, prey);
        AssertBegins(-1);

        void AssertBegins(int side)
        {
            var right = Vector3.Cross(Vector3.UnitY, body.Transform.Forward);
            Assert.InRange(side * Vector3.Dot(right, config.bones[0].Position), 2, 4);
            Assert.All(config.bones, static bone => Assert.InRange(bone.Position.Y, -0.1f, 4));
        }
    });

    [Fact]
    public void Asleep_it_hangs_and_then_steps_anew() => OwnThread.Run(() =>
    {
        var leg = new GrellixLeg(config, new GrellixLegGroup());
        Pass(leg, 0.25f);
        leg.FallAsleep();
        // The leg hangs from 2 above the body and is 6 long, so its foot is at 2 - 6 = -4. Hanging
        // straight down is where a rotation could become NaN, hence the look at the bones.
        Pass(leg, 1, sleep: new GrellixLegIdleConfig { legOriginYOffset = 2, legDropLength = 6 });
        Assert.Equal(new Vector3(0, -4, 0), leg.Foot);
        Assert.All(config.bones, static bone => Assert.False(float.IsNaN(bone.Rotation.X)));

        leg.WakeUp();
        Pass(leg, 0.1f);
        Assert.Equal(new Vector3(0, -4, 0), leg.Foot);
        Pass(leg, 1);
        Assert.Equal((1, 0), (leg.Size, leg.Foot.Y));
    });

    void Pass(GrellixLeg leg, float seconds, Vector3? target = null, GrellixLegIdleConfig? sleep = null)
    {
        // Sums of 0.01f drift a little. Without the 1e-4 a pass could get one update too many,
        // which matters where a size is compared after 0.1 s.
        for (var time = 0f; time < seconds - 1e-4f; time += 0.01f) leg.Update(ref config, target, sleep, 0.01f);
    }
}
