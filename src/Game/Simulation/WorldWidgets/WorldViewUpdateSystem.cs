using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>An element of the interface that stays over a point of the world. Its pivot stays there; it is anchored in the middle of its canvas.</summary>
public struct WorldViewComponent
{
    public Element transform;
    public Func<Vector3> targetFunc;
    public Element canvas;

    /// <summary>Keeps away from the edges of the screen, and from what stands at its top.</summary>
    public bool staysInside;
}

/// <summary>Keeps signs over their things.</summary>
public sealed class WorldViewUpdateSystem(World world) : GameSystem
{
    const float Margin = 30, TopBar = 150;

    readonly Filter views = world.Filter.With<WorldViewComponent>().Build();

    public override void Update(float dt)
    {
        if (views.IsEmpty || Camera.Main is not { } camera) return;
        foreach (var entity in views)
        {
            ref var view = ref entity.Get<WorldViewComponent>();
            var seen = camera.ToViewport(view.targetFunc());
            var size = view.canvas.Bounds.Size;
            var at = new Vector2(size.Width * (seen.X - 0.5f), size.Height * (0.5f - seen.Y)) + view.transform.Size * (new Vector2(0.5f) - view.transform.pivot);
            if (view.staysInside && !Showing.IsViewAway) // else it would lie over what is shown
            {
                var room = MathF.Max((size.Width - view.transform.Size.X) / 2 - Margin, 0);
                at.X = Math.Clamp(at.X, -room, room);
                var (top, bottom) = (TopBar + (view.transform.Size.Y - size.Height) / 2, (size.Height - view.transform.Size.Y) / 2 - Margin);
                at.Y = Math.Clamp(at.Y, top, MathF.Max(top, bottom));
            }

            if (at == view.transform.at) continue;
            view.transform.at = at;
            view.transform.ChangeLook();
        }
    }
}
