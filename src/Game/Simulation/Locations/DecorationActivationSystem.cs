using System.Numerics;

namespace Grellix.Game;

/// <summary>A hook for the decoration of a type that is chosen at the moment.</summary>
public struct DecorationRootComponent
{
    public Transform root;
    public string type;
}

/// <summary>What hangs there.</summary>
public struct DecorationComponent
{
    public string decorationKey;
    public SceneObject decorationObject;
}

public sealed class DecorationRootProvider : EntityProvider<DecorationRootComponent>
{
    protected override void OnCreated() => component.root ??= Transform;
}

/// <summary>Puts the chosen decorations in their places. A change takes two frames: the old one goes, the new one comes.</summary>
public sealed class DecorationActivationSystem(World world, DecorationsModel decorations, TemplateCache templates) : GameSystem
{
    readonly Filter free = world.Filter.With<DecorationRootComponent>().Without<DecorationComponent>().Build();
    readonly Filter taken = world.Filter.With<DecorationRootComponent>().With<DecorationComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in free)
        {
            var hook = entity.Get<DecorationRootComponent>();
            if (!decorations.TryGetSelected(hook.type, out var chosen)) continue;
            var one = templates.Get(chosen.Template).Instantiate(hook.root.Position, Quaternion.Identity, hook.root);
            entity.Set(new DecorationComponent { decorationKey = chosen.Key, decorationObject = one });
        }

        foreach (var entity in taken)
        {
            var shown = entity.Get<DecorationComponent>();
            if (decorations.TryGetSelected(entity.Get<DecorationRootComponent>().type, out var chosen) && chosen.Key == shown.decorationKey) continue;
            if (shown.decorationObject.IsAlive) shown.decorationObject.Destroy();
            entity.Remove<DecorationComponent>();
        }
    }
}
