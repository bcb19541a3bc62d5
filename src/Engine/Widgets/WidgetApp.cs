using Grellix.Engine.Templates;

namespace Grellix.Engine;

/// <summary>Keeps a tree of widgets on the screen until the lifetime ends.</summary>
public sealed class WidgetApp
{
    readonly WidgetState root;

    /// <param name="widget">The root.</param>
    /// <param name="lifetime">How long it is shown.</param>
    /// <param name="order">Which layers it covers.</param>
    public WidgetApp(Widget widget, Lifetime lifetime, int order = 0)
    {
        root = WidgetTree.MakeRoot(widget);
        Layer = new ElementLayer(order, lifetime);
        var slot = new Slot { width = Extent.Fill, height = Extent.Fill };
        Layer.Root.Add(slot);
        lifetime.Register(root.End);
        new ViewPanel(slot, new ViewScope(lifetime, 0)).Render(root);
    }

    public ElementLayer Layer { get; }

    public WidgetState Root => root;
}
