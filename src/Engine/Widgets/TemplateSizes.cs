using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Engine;

/// <summary>The sizes that templates have before anything is shown in them.</summary>
static class TemplateSizes
{
    // A view without a template is a card about as large as this.
    static readonly WidgetSize unknown = WidgetSize.Fixed(900, 400);

    [ThreadStatic] static Dictionary<string, WidgetSize>? sizes;
    [ThreadStatic] static int version;

    public static WidgetSize Of(string? address)
    {
        if (string.IsNullOrEmpty(address)) return WidgetSize.Zero;
        if (sizes is null || version != Assets.Version) (sizes, version) = ([], Assets.Version);
        if (sizes.TryGetValue(address, out var known)) return known;

        if (ViewTemplate.Find(address)?.Make() is not { } element) return sizes[address] = unknown;
        var size = element.Measure(new Vector2(ScreenLayers.LeastWidth, float.PositiveInfinity));
        return sizes[address] = new WidgetSize(size, size).Stretch(element.Width.Fills, element.Height.Fills);
    }
}
