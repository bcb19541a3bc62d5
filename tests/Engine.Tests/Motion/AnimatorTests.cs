/*
 * Plays keyed clips on small objects built from XML and reads the transforms after a known number
 * of frames. Animator tests go through Play, which builds the hopper, hands over its animator,
 * body and eye, and fails if anything was logged as an error. Turn then moves time on in steps of
 * 0.05 s. The animator picks its clips by flags, triggers or name, whereas the SequencePlayer in
 * the last test is also set to a time and evaluated by hand.
 */
using System.Numerics;

namespace Grellix.Engine.Tests;

public class AnimatorTests
{
    /// <summary>
    /// Two layers, so Body and Eye can be animated side by side. breathe has no condition and fills
    /// in when hop, which needs moving without caught, does not apply. blink and open finish with
    /// an empty key, which gives the eye back; close ends on a key with a scale and so holds the
    /// eye shut. Linear curves and mostly zero fades keep the expected values easy to work out.
    /// </summary>
    const string hopper = """
        <Object>
          <Object name="Body" at="0 1 0"/>
          <Object name="Eye"/>
          <Animator layers="Body; Eye">
            <Clip name="breathe" seconds="1" loop="true" fade="0" curve="linear"><Key of="Body" time="0.5" scale="1 2 1"/></Clip>
            <Clip name="hop" while="moving !caught" seconds="0.4" loop="true" fade="0" speedBy="pace" curve="linear">
              <Key of="Body" time="0.2" at="0 3 0" notify="up"/>
              <Key time="0.4" notify="step"/>
            </Clip>
            <Clip name="blink" on="blink" layer="Eye" fade="0" curve="linear"><Key of="Eye" time="0.1" scale="1 0 1"/><Key time="0.2"/></Clip>
            <Clip name="close" on="sleep" layer="Eye" fade="0" curve="linear"><Key of="Eye" time="0.2" scale="1 0 1"/></Clip>
            <Clip name="open" on="wake" layer="Eye" fade="0.4" curve="linear"><Key time="0.4"/></Clip>
          </Animator>
        </Object>
        """;

    static void Play(Action<Animator, Transform, Transform> test) => OwnThread.Run(() =>
    {
        using var errors = new LoggedErrors();
        using var content = new SomeContent(("objects/Hopper.xml", hopper));
        var one = Template.At("Hopper").Instantiate();
        // Faults in the template are looked for before the test runs, so that they are not taken
        // for wrong motion.
        Assert.Empty(errors.All);
        test(one.Get<Animator>()!, one.Find("Body")!.Transform, one.Find("Eye")!.Transform);
        Assert.Empty(errors.All);
    });

    static void Turn(float seconds)
    {
        // Rounding guards the frame count: a product such as 0.55f * 20 may miss 11 by a hair, and
        // a loop up to slightly more than 11 would play a twelfth frame.
        for (var i = 0; i < MathF.Round(seconds * 20); i++) Frame.Turn(0.05);
    }

    [Fact]
    public void A_triggered_clip_that_is_broken_off_leaves_nothing_behind() => Play((animator, _, eye) =>
    {
        animator.SetTrigger("sleep");
        Turn(0.15f);
        // Three frames show 0, 0.05 and 0.1 s, which is half of the way to the key at 0.2 s, so
        // the scale is near 0.5.
        Assert.InRange(eye.LocalScale.Y, 0, 0.6f);
        // wake was not triggered, so ending it must leave the closing eye alone. End takes the
        // trigger's name, not that of the clip.
        animator.End("wake");
        Turn(0.05f);
        Assert.InRange(eye.LocalScale.Y, 0, 0.3f);
        animator.End("sleep");
        Turn(0.05f);
        // Breaking off drops the hold as well: the eye is back at its scale of 1 in a single
        // frame.
        Assert.Equal(1, eye.LocalScale.Y);
    });

    [Fact]
    public void Flags_choose_a_clip_and_numbers_its_pace() => Play((animator, body, _) =>
    {
        var heard = new List<string>();
        animator.Notified += heard.Add;
        Turn(0.55f); // the first frame shows the beginning
        // Eleven frames bring breathe to 0.5 s and its key. It does not move the body, which stays
        // at its own height of 1.
        Assert.Equal((2f, 1f), (MathF.Round(body.LocalScale.Y, 3), body.LocalPosition.Y));

        animator.SetFlag("moving", true);
        animator.SetNumber("pace", 1);
        Turn(0.15f);
        // hop is at 0.1 s, halfway from height 1 to 3. The scale is back at 1 because hop does not
        // key it.
        Assert.Equal((1f, 2f), (body.LocalScale.Y, MathF.Round(body.LocalPosition.Y, 3)));
        animator.SetNumber("pace", 2);
        // At pace 2 one frame covers 0.1 s and lands on the key at 0.2 s.
        Turn(0.05f);
        Assert.Equal(3, body.LocalPosition.Y, 0.001f);
        Turn(0.15f);
        Assert.Equal(["up", "step"], heard);

        animator.notifies = false;
        animator.SetFlag("caught", true);
        // With caught set breathe takes over, and the height that nobody keys any more returns to
        // 1.
        Turn(0.05f);
        Assert.Equal(1, body.LocalPosition.Y);
        Turn(0.5f);
        Assert.Equal((2, 2), (MathF.Round(body.LocalScale.Y, 3), heard.Count));
    });

    [Fact]
    public void Triggers_play_once_and_keep_what_the_last_key_holds() => Play((animator, _, eye) =>
    {
        animator.SetTrigger("blink");
        Turn(0.15f);
        Assert.Equal(0, eye.LocalScale.Y, 0.001f);
        Turn(0.15f);
        Assert.Equal(1, eye.LocalScale.Y);
        eye.LocalScale = new Vector3(7); // nobody animates it any more
        Turn(0.5f);
        // The finished blink has let go of the eye, so a value set from outside stays.
        Assert.Equal(7, eye.LocalScale.Y);

        animator.SetTrigger("sleep");
        Turn(1);
        Assert.Equal(0, eye.LocalScale.Y, 0.001f);
        animator.SetTrigger("wake");
        Turn(0.25f);
        // Five frames reach 0.2 s of the 0.4 s fade, halfway from the held 0 to 1. The 7 set
        // earlier has not become the resting scale, or this would be 3.5.
        Assert.Equal(0.5f, eye.LocalScale.Y, 0.001f);
        Turn(0.25f);
        Assert.Equal(1, eye.LocalScale.Y);
    });

    [Fact]
    public void Clips_are_played_by_name_layers_weigh_and_all_can_be_rewound() => Play((animator, body, eye) =>
    {
        Assert.Equal((0.4f, 0f, 1, -1), (animator.LengthOf("hop"), animator.LengthOf("fly"), animator.IndexOfLayer("Eye"), animator.IndexOfLayer("Tail")));
        animator.SetNumber("pace", 1);
        // Layer 1 is Eye. At half weight the closed scale of 0 and the resting 1 give 0.5.
        animator.SetWeight(1, 0.5f);
        animator.Play("close");
        // Played by name, hop runs although moving is not set.
        animator.Play("hop");
        Turn(0.25f);
        Assert.Equal((3, 0.5f), (MathF.Round(body.LocalPosition.Y, 3), MathF.Round(eye.LocalScale.Y, 3)));
        Turn(0.3f);
        Assert.Equal(0.5f, eye.LocalScale.Y, 0.001f);

        animator.Rewind();
        // No frame is turned in between: Rewind itself puts the resting values back.
        Assert.Equal((1, 1), (body.LocalPosition.Y, eye.LocalScale.Y));
    });

    [Fact]
    public void A_sequence_is_played_by_hand_and_can_have_a_stand_in() => OwnThread.Run(() =>
    {
        using var content = new SomeContent(("objects/Film.xml", """
            <Object>
              <Object name="Hero"/>
              <Object name="Door" active="false"/>
              <SequencePlayer seconds="3" curve="linear">
                <Key of="Hero" time="2" at="0 0 4" notify="there"/>
                <Key of="Hero" time="3" at="0 0 4"/>
                <Key of="Door" time="1" active="true"/>
                <Key of="Door" time="3" active="true"/>
              </SequencePlayer>
            </Object>
            """));
        var film = Template.At("Film").Instantiate();
        var player = film.Get<SequencePlayer>()!;
        // The door starts inactive, so Find has to be told to look among inactive objects too.
        var (hero, door) = (film.Find("Hero")!, film.Find("Door", inactive: true)!);
        var heard = "";
        player.Notified += key => heard += key;
        player.Stopped += () => heard += " end";

        player.Time = 1;
        player.Evaluate();
        // Setting the time does not start the player. At 1 s the hero is halfway to its key at 2
        // s.
        Assert.Equal((3f, false, 2f, true), (player.Length, player.IsPlaying, hero.Transform.LocalPosition.Z, door.Active));

        var standIn = new SceneObject("Other");
        standIn.Transform.LocalPosition = new Vector3(0, 0, 8);
        player.Bind(hero, standIn);
        player.Time = 0;
        player.Evaluate();
        Assert.False(door.Active);
        player.Play();
        Turn(1);
        // Twenty frames make a full second here, so Play moves on in its first frame, unlike the
        // animator. Halfway from 8 to 4 is 6.
        Assert.Equal((6, 2f, true), (MathF.Round(standIn.Transform.LocalPosition.Z, 3), hero.Transform.LocalPosition.Z, player.IsPlaying));
        Turn(2.1f);
        // Past 3 s the player stops by itself and leaves the last values in place.
        Assert.Equal((4f, true, false, "there end"), (standIn.Transform.LocalPosition.Z, door.Active, player.IsPlaying, heard));
    });
}
