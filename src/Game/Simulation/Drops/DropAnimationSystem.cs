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
    readonly List<string?> playing = []; // the next page may open while the last one still closes

    public bool HasAnimation(string? key) => Find(key) is not null;

    public void PlayAnimation(string? key)
    {
        playing.Add(key);
        Show();
        Find(key)?.Get<Animator>()?.Rewind();
    }

    public void StopAnimation(string? key)
    {
        playing.Remove(key);
        Show();
    }

    public override void Dispose() => playing.Clear();

    SceneObject? Find(string? key)
    {
        foreach (var animation in animations)
            if (animation.Get<DropAnimationComponent>() is var one && one.key == key)
                return one.root;
        return null;
    }

    void Show()
    {
        foreach (var camera in cameras) camera.Get<DropAnimationCameraComponent>().camera.Enabled = playing.Count > 0;
        foreach (var animation in animations)
        {
            var root = animation.Get<DropAnimationComponent>().root;
            root.Active = playing.Exists(key => Find(key) == root);
        }
    }
}
