/*
 * Builds small scenes by hand and checks what the world learns from them. One test follows a key
 * of an animation through the messenger to the event stream, the other a touch between two
 * colliders to the entities behind them. Frames are turned before anything is read.
 */
namespace Grellix.Game.Tests;

/// <summary>What the scene tells the world.</summary>
public class SceneEventTests
{
    [Fact]
    public void Steps_of_an_animation_are_heard_in_the_next_frame() => OwnThread.Run(() =>
    {
        var giant = new SceneObject();
        giant.Add<Animator>(animator => animator.clips = [new Clip { seconds = 1, keys = [new Key { time = 0.15f, notify = "step_left" }] }]);
        var messenger = giant.Add<AnimationEventsMessengerProvider>();
        var steps = World.Default.Events<AnimationEventData>();
        var heard = new List<string>();
        for (var frame = 0; frame < 6; frame++)
        {
            Frame.Turn(0.1);
            foreach (var step in steps) heard.Add($"{frame} {step.animationKey} {step.animatorEntity == messenger.Entity}");
        }

        // Six frames of 0.1 pass the key at 0.15 only once, as the clip lasts a second.
        Assert.Equal(["3 step_left True"], heard);
        // A destroyed entity sends nothing more, and notifying it doesn't throw.
        messenger.Entity.Destroy();
        messenger.Notify("step_right");
        Frame.Turn(0.1);
        Assert.True(steps.IsEmpty);
    });

    [Fact]
    public void A_contact_names_whose_body_it_was() => OwnThread.Run(() =>
    {
        var shot = new SceneObject();
        shot.Add<CircleCollider>(collider => collider.trigger = true);
        var own = shot.Add<CollisionTriggerEnterProvider>();
        Frame.Turn(0.1);
        Assert.False(own.Entity.Has<CollisionEnterComponent>());

        // Nothing is moved, so both colliders lie at the same place and touch.
        var hero = new SceneObject();
        var body = hero.Add<TransformProvider>();
        hero.Add<HitBox>(box => box.provider = body);
        var collider = hero.Add<CircleCollider>();
        Frame.Turn(0.1);
        var contact = own.Entity.Get<CollisionEnterComponent>();
        Assert.Equal((own.Entity, body.Entity, collider), (contact.colliderEntity, contact.otherEntity, contact.other));
    });
}
