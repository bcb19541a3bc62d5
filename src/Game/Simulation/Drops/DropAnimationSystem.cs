namespace Grellix.Game;

/// <summary>A set piece that opens with rewards of this key. Several keys may show the same one.</summary>
public struct DropAnimationComponent
{
    public string key;
    public SceneObject root;
}

/// <summary>The camera that shows the set pieces over the place.</summary>
public struct DropAnimationCameraComponent
{
    public Camera camera;
}

public sealed class DropAnimationProvider : EntityProvider<DropAnimationComponent>;

public sealed class DropAnimationCameraProvider : EntityProvider<DropAnimationCameraComponent>
{
    protected override void OnCreated() => component.camera ??= Object.Get<Camera>()!;
}

/// <summary>Shows a set piece while the page of its reward is open.</summary>
public sealed class DropAnimationSystem(World world) : GameSystem
{
    readonly Filter animations = world.Filter.With<DropAnimationComponent>().Build();
    readonly Filter cameras = world.Filter.With<DropAnimationCameraComponent>().Build();

    public Filter GetAnimationEntities() => animations;

    public bool HasAnimation(string? key)
    {
        foreach (var animation in animations)
            if (animation.Get<DropAnimationComponent>().key == key)
                return true;
        return false;
    }

    public void PlayAnimation(string? key)
    {
        ShowCamera(true);
        Show(key, true);
    }

    public void StopAnimation(string? key)
    {
        Show(key, false);
        ShowCamera(false);
    }

    void Show(string? key, bool isShown)
    {
        foreach (var animation in animations)
        {
            var one = animation.Get<DropAnimationComponent>();
            if (one.key != key) continue;
            one.root.Active = isShown;
            if (isShown) one.root.Get<Animator>()?.Rewind();
        }
    }

    void ShowCamera(bool isShown)
    {
        foreach (var camera in cameras) camera.Get<DropAnimationCameraComponent>().camera.Enabled = isShown;
    }
}
