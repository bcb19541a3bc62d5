namespace Grellix.Game;

public struct AnimatorComponent
{
    public Animator animator;
}

/// <summary>The world hears what the animators of this entity call out.</summary>
public struct AnimationEventsMessengerComponent;

/// <summary>An animation has come to a point that others wait for: "step_left", for one.</summary>
public struct AnimationEventData
{
    public string animationKey;
    public Entity animatorEntity;
}

public sealed class AnimatorProvider : EntityProvider<AnimatorComponent>
{
    protected override void OnCreated() => component.animator ??= Object.Get<Animator>()!;
}

public sealed class AnimationEventsMessengerProvider : EntityProvider<AnimationEventsMessengerComponent>
{
    protected override void OnCreated()
    {
        foreach (var animator in Object.GetAllBelow<Animator>()) animator.Notified += Notify;
    }

    public void Notify(string animationKey)
    {
        if (!Entity.IsAlive) return;
        if (string.IsNullOrEmpty(animationKey)) Log.Error($"No animation event key - {animationKey}");
        else World.Default.PublishNextFrame(new AnimationEventData { animationKey = animationKey, animatorEntity = Entity });
    }
}

/// <summary>Animators call out their keys only where somebody passes them on.</summary>
public sealed class AnimationEventsSystem(World world) : GameSystem
{
    readonly Filter heard = world.Filter.With<AnimatorComponent>().With<AnimationEventsMessengerComponent>().Build();
    readonly Filter unheard = world.Filter.With<AnimatorComponent>().Without<AnimationEventsMessengerComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in unheard) entity.Get<AnimatorComponent>().animator.notifies = false;
        foreach (var entity in heard) entity.Get<AnimatorComponent>().animator.notifies = true;
    }
}
