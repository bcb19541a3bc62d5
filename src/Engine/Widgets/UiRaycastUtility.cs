using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Engine;

public static class UiRaycastUtility
{
    /// <summary>The topmost element at a point of the canvas that the filter accepts, or what stands around it.</summary>
    public static bool Raycast(Vector2 position, [NotNullWhen(true)] out Element? hitObject, Func<Element, bool>? filter = null)
    {
        for (var i = ScreenLayers.All.Count - 1; i >= 0; i--)
            for (hitObject = (ScreenLayers.All[i] as ElementLayer)?.Root.Hit(position); hitObject is not null; hitObject = hitObject.Parent)
                if (filter?.Invoke(hitObject) != false)
                    return true;
        hitObject = null;
        return false;
    }
}
